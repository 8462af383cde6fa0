/*
 * Holds the device's settings as Setting values which read and write themselves in the preferences
 * under a common prefix. Getters pass through Get and setters through Set, and both load
 * everything at first use, so callers need no order of their own. Some setters also copy their
 * value into the saved game, if there is one; MigrateLegacyIfNeeded carries values the other way
 * until the version key exists. Only Save flushes the preferences.
 */
#include "game/save/GameSettingsService.h"

#include "engine/Engine.h"
#include "engine/data/Preferences.h"
#include "engine/math/Math.h"
#include "game/save/DataCr.h"
#include "game/save/SavedKeys.h"

namespace {

// Changing this or a setting's name makes the values already stored unfindable, and the standards
// come back. It must stand above VersionKey, which is built from it at start.
const std::string Prefix = "Velmor.Settings.";
const std::string VersionKey = Prefix + "Version";
constexpr const char* SavedLanguage = "Jezyk";   // in saved games

// One setting: its key, its value now, and how it lies in the preferences.
template <class T>
struct Setting {
    const char* name;
    T standard;
    float low = 0, high = 0;   // of numbers with a range
    T value = standard;

    std::string Key() const { return Prefix + name; }
    // Only floats are held to their range: a music volume of 0 becomes 0.001 and one of 2 becomes
    // 1. Other types pass unchanged, so their low and high mean nothing.
    T Fit(T wanted) const {
        if constexpr (std::is_same_v<T, float>) return Clamp(wanted, low, high);
        else return wanted;
    }
    // Floats are fitted on reading as well, so a stored number outside the present range can't get
    // in. Switches lie there as whole numbers, 0 for false.
    void Load() {
        if constexpr (std::is_same_v<T, float>) value = Fit(Preferences::GetFloat(Key(), standard));
        else if constexpr (std::is_same_v<T, std::string>) value = Preferences::GetString(Key(), standard);
        else value = static_cast<T>(Preferences::GetInt(Key(), standard));
    }
    void Store() const {
        if constexpr (std::is_same_v<T, float>) Preferences::SetFloat(Key(), value);
        else if constexpr (std::is_same_v<T, std::string>) Preferences::SetString(Key(), value);
        else Preferences::SetInt(Key(), value);
    }
    // The fitted value goes to memory and to the preferences, but isn't flushed.
    void Set(T wanted) {
        GameSettingsService::EnsureLoaded();
        value = Fit(std::move(wanted));
        Store();
    }
};

using Service = GameSettingsService;

Setting<float> music{"Music", 0.3f, 0.001f, 1};
Setting<float> sfx{"Sfx", 1, 0.001f, 1};
Setting<bool> vibration{"Vibration", true};
Setting<bool> voiceReactions{"VoiceReactions", true};
Setting<bool> cameraShake{"CameraShake", true};
Setting<bool> roomAcoustics{"RoomAcoustics", true};
// -1 is no control type, so HasPreferredControlType stays false until one is set or taken over.
Setting<int> controlType{"ControlType", -1};
Setting<bool> controlTypeChosen{"ControlTypeChosen", false};
// The standard, 1.5, is also the upper end, so a player can only go down from it, to 0.75 at the
// least.
Setting<float> dragSensitivity{"ScreenRelativeDragSensitivity", Service::DefaultScreenRelativeDragSensitivity,
                               Service::MinScreenRelativeDragSensitivity, Service::MaxScreenRelativeDragSensitivity};
Setting<float> keyboardMomentum{"KeyboardPhysicalAirMomentum", Service::DefaultKeyboardPhysicalAirMomentum, Service::MinAirMomentum,
                                Service::MaxAirMomentum};
Setting<float> joystickMomentum{"VirtualJoystickAirMomentum", Service::DefaultVirtualJoystickAirMomentum, Service::MinAirMomentum,
                                Service::MaxAirMomentum};
Setting<bool> physicalJoystick{"AllowPhysicalJoystick", false};
Setting<std::string> language{"LanguageCode", ""};
bool loaded = false;

// The settings differ in type, so a generic call takes the place of a loop over an array. A new
// setting must be added here, or it is never loaded and starts with its standard each time.
void ForEach(auto call) {
    call(music), call(sfx), call(vibration), call(voiceReactions), call(cameraShake), call(roomAcoustics), call(controlType), call(controlTypeChosen),
        call(dragSensitivity), call(keyboardMomentum), call(joystickMomentum), call(physicalJoystick), call(language);
}

// KeyboardMouseV2 counts as the last type: one added behind it would be refused until this bound
// moves.
bool IsControlType(int number) { return number >= 0 && number <= static_cast<int>(ControlType::KeyboardMouseV2); }

// None without a store or a record. Use the pointer at once and don't keep it, as the record is
// replaced as a whole.
PlayerData* SavedGame() { return DataCr::instance ? DataCr::instance->InstDataKlas.get() : nullptr; }

template <class T>
const T& Get(const Setting<T>& setting) {
    Service::EnsureLoaded();
    return setting.value;
}

// Lowering the flag is enough: the next access reads all values again from the preferences.
const EngineHook clear(Engine::Moment::ClearState, [] { loaded = false; });

}

void GameSettingsService::EnsureLoaded() {
    if (loaded) return;
    loaded = true;
    ForEach([](auto& setting) { setting.Load(); });
}

// Writing the version key also ends the taking over from saved games, so MigrateLegacyIfNeeded has
// to come before the first Save.
void GameSettingsService::Save() {
    EnsureLoaded();
    Preferences::SetInt(VersionKey, CurrentVersion);
    ForEach([](auto& setting) { setting.Store(); });
    Preferences::Flush();
    SyncToLegacyData();
}

void GameSettingsService::MigrateLegacyIfNeeded() {
    EnsureLoaded();
    const PlayerData* data = SavedGame();
    // Without a saved game the version key stays unwritten, so a later call can still take the
    // values over.
    if (Preferences::Has(VersionKey) || !data) return SyncToLegacyData();
    music.value = music.Fit(data->MuzykaValume);
    sfx.value = sfx.Fit(data->SoundValume);
    vibration.value = data->Vibrations;
    // The saved game holds this one and the next turned round: VoiceReactionOff true gives
    // voiceReactions false.
    voiceReactions.value = !data->VoiceReactionOff;
    cameraShake.value = !data->CameraShakeOff;
    // A missing key or a number out of range leaves the present value. ControlTypeChosen isn't
    // touched: a type taken over doesn't count as the player's own choice.
    if (const int* number = data->IntDict->Find(SavedKeys::ControlType); number && IsControlType(*number)) controlType.value = *number;
    if (const bool* allowed = data->BoolDict->Find(SavedKeys::JoystickOnPhone)) physicalJoystick.value = *allowed;
    if (const Text* code = data->StringDict->Find(SavedLanguage)) language.value = code->value_or("");
    Save();
}

void GameSettingsService::ApplyAudioAndHaptics() { VolumesChanged.Raise(); }

// Changes the record in memory only and asks for no save. Control type, physical joystick and
// language aren't among these, as their setters write them under keys of their own.
void GameSettingsService::SyncToLegacyData() {
    EnsureLoaded();
    PlayerData* data = SavedGame();
    if (!data) return;
    data->MuzykaValume = music.value;
    data->SoundValume = sfx.value;
    data->Vibrations = vibration.value;
    data->VoiceReactionOff = !voiceReactions.value;
    data->CameraShakeOff = !cameraShake.value;
}

float GameSettingsService::MusicVolume() { return Get(music); }
float GameSettingsService::SfxVolume() { return Get(sfx); }
bool GameSettingsService::VibrationEnabled() { return Get(vibration); }
bool GameSettingsService::VoiceReactionsEnabled() { return Get(voiceReactions); }
bool GameSettingsService::CameraShakeEnabled() { return Get(cameraShake); }
bool GameSettingsService::RoomAcousticsEnabled() { return Get(roomAcoustics); }
bool GameSettingsService::AllowPhysicalJoystickOnMobile() { return Get(physicalJoystick); }
float GameSettingsService::ScreenRelativeDragSensitivity() { return Get(dragSensitivity); }
std::string GameSettingsService::LanguageCode() { return Get(language); }
bool GameSettingsService::HasPreferredControlType() { return IsControlType(Get(controlType)); }
bool GameSettingsService::ControlTypeChosen() { return Get(controlTypeChosen); }
// 0 is also a valid type; ask HasPreferredControlType to tell it from no choice.
int GameSettingsService::PreferredControlType() { return HasPreferredControlType() ? controlType.value : 0; }
// Every type but VirtualJoystickV2 shares the keyboard's value, here and in SetAirMomentum.
float GameSettingsService::GetAirMomentum(ControlType type) {
    return Get(type == ControlType::VirtualJoystickV2 ? joystickMomentum : keyboardMomentum);
}

void GameSettingsService::SetMusicVolume(float value) {
    // Set comes before the event, which carries no value: listeners that ask for the volume then
    // get the new one.
    music.Set(value);
    ApplyAudioAndHaptics();
    SyncToLegacyData();
}

void GameSettingsService::SetSfxVolume(float value) {
    sfx.Set(value);
    ApplyAudioAndHaptics();
    SyncToLegacyData();
}

void GameSettingsService::SetVibrationEnabled(bool value) {
    vibration.Set(value);
    ApplyAudioAndHaptics();
    SyncToLegacyData();
}

void GameSettingsService::SetVoiceReactionsEnabled(bool value) {
    voiceReactions.Set(value);
    SyncToLegacyData();
}

void GameSettingsService::SetCameraShakeEnabled(bool value) {
    cameraShake.Set(value);
    SyncToLegacyData();
}

void GameSettingsService::SetRoomAcousticsEnabled(bool value) {
    roomAcoustics.Set(value);
    // The value goes out with the event; the saved game has no copy of it.
    RoomAcousticsChanged.Raise(value);
}

void GameSettingsService::SetAllowPhysicalJoystickOnMobile(bool value) {
    physicalJoystick.Set(value);
    if (DataCr::instance) DataCr::instance->SaveBool(SavedKeys::JoystickOnPhone, value);
}

void GameSettingsService::SetScreenRelativeDragSensitivity(float value) { dragSensitivity.Set(value); }

void GameSettingsService::SetLanguageCode(const std::string& value) {
    language.Set(value);
    if (DataCr::instance) DataCr::instance->SaveString(SavedLanguage, value);
}

void GameSettingsService::SetPreferredControlType(ControlType value) {
    controlType.Set(static_cast<int>(value));
    if (DataCr::instance) DataCr::instance->SaveInt(SavedKeys::ControlType, static_cast<int>(value));
}

// Marks the choice as the player's own, which SetPreferredControlType alone does not.
void GameSettingsService::ChooseControlType(ControlType value) {
    controlTypeChosen.Set(true);
    SetPreferredControlType(value);
}

void GameSettingsService::SetAirMomentum(ControlType type, float value) {
    (type == ControlType::VirtualJoystickV2 ? joystickMomentum : keyboardMomentum).Set(value);
}
