/*
 * Holds the active control type, changes it when the player, a controller or a stored setting
 * asks, and answers what the player wants under it. Switches go through SwitchSterowanieInternal,
 * which clears away the old type, tells the listeners and stores the new one. Off the phone a
 * gamepad counts as soon as it is listed; on a phone Update waits for real input first. The
 * on-screen joystick is a scene that comes and goes with a delay, so flags hold what is wanted and
 * what is under way until the scene events settle it.
 */
#include "game/controls/ControlSystemManager.h"

#include <strings.h>

#include <algorithm>

#include "engine/Engine.h"
#include "engine/data/Text.h"
#include "engine/input/Controllers.h"
#include "engine/input/Gestures.h"
#include "engine/input/Input.h"
#include "engine/object/Describe.h"
#include "engine/object/EnumNames.h"
#include "engine/scene/Scene.h"
#include "engine/time/Time.h"
#include "game/common/Moment.h"
#include "game/common/MyFunction.h"
#include "game/interface/InGameUILoader.h"
#include "game/interface/SettingsWindow.h"
#include "game/save/DataCr.h"
#include "game/save/GameSettingsService.h"

DESCRIBE_ENUM(ControlType, Drag, VirtualJoystick, PhysicJoystick, KeyboardMouse, TapToMove, ScreenRelativeDrag, VirtualJoystickV2,
              PhysicJoystickV2, KeyboardMouseV2)
DESCRIBE(ControlSystemManager, VirtualJoystickScenLoader, myFunction, MobilePhysicalJoystickAxisConfirmThreshold,
         MobilePhysicalJoystickPollInterval, MobilePhysicalJoystickV2PairingDuration, SetFromToggle)

using enum ControlType;

namespace {

bool SameIgnoringCase(const std::string& a, const std::string& b) { return strcasecmp(a.c_str(), b.c_str()) == 0; }

std::string Flag(bool value) { return value ? "True" : "False"; }

}

// --- Control types ---------------------------------------------------------------------------------------------------

bool ControlSystemManager::UsesVirtualJoystick(ControlType type) { return type == VirtualJoystick || type == VirtualJoystickV2; }
bool ControlSystemManager::UsesPhysicalJoystick(ControlType type) { return type == PhysicJoystick || type == PhysicJoystickV2; }
bool ControlSystemManager::UsesKeyboardMouse(ControlType type) { return type == KeyboardMouse || type == KeyboardMouseV2; }
bool ControlSystemManager::SupportsAirMomentum(ControlType type) {
    return type == VirtualJoystickV2 || type == PhysicJoystickV2 || type == KeyboardMouseV2;
}

bool ControlSystemManager::IsMobile() { return Engine::IsPhone(); }
ControlType ControlSystemManager::GetDefaultControlType() { return IsMobile() ? VirtualJoystickV2 : KeyboardMouseV2; }

// On a phone the list is fixed and offers PhysicJoystickV2 before any gamepad is there, because
// choosing it is what starts the pairing. Elsewhere it follows IsPhysicalJoystickConnected, so
// that flag must be refreshed before the list is announced.
std::vector<ControlType> ControlSystemManager::GetAvailableControlTypes() const {
    Log::Message("GetAvailableControlTypes IsMobile=" + Flag(IsMobile()) +
                 " IsPhysicalJoystickConnected=" + Flag(IsPhysicalJoystickConnected) +
                 " AllowPhysicalJoystickOnMobile=" + Flag(AllowPhysicalJoystickOnMobile) +
                 " HasConfirmedPhysicalJoystickOnMobile=" + Flag(HasConfirmedPhysicalJoystickOnMobile));
    if (IsMobile()) return {VirtualJoystickV2, ScreenRelativeDrag, PhysicJoystickV2};
    if (IsPhysicalJoystickConnected) return {KeyboardMouseV2, PhysicJoystickV2};
    return {KeyboardMouseV2};
}

// Both gamepad types become PhysicJoystickV2 on any device. The two drag types become
// ScreenRelativeDrag, but only on a phone. All else takes the device's default: TapToMove gives
// VirtualJoystickV2 on a phone and KeyboardMouseV2 elsewhere.
ControlType ControlSystemManager::GetFinalControlType(ControlType type) const {
    if (UsesPhysicalJoystick(type)) return PhysicJoystickV2;
    if (IsMobile() && (type == Drag || type == ScreenRelativeDrag)) return ScreenRelativeDrag;
    return GetDefaultControlType();
}

bool ControlSystemManager::CanActivateControlTypeNow(ControlType type) const {
    switch (type) {
        case Drag:
        case TapToMove:
        case ScreenRelativeDrag: return true;
        case VirtualJoystick:
        case VirtualJoystickV2: return IsMobile();
        case KeyboardMouse:
        case KeyboardMouseV2: return CanUseKeyboardMouseInCurrentEnvironment();
        case PhysicJoystick:
            return IsMobile() ? AllowPhysicalJoystickOnMobile && HasConfirmedPhysicalJoystickOnMobile : IsPhysicalJoystickConnected;
        // On a phone the flag alone isn't enough: the paired joystick must still be connected at
        // this moment. The older type above needs no particular joystick, only the permission and
        // one confirmed input.
        case PhysicJoystickV2:
            return IsMobile() ? HasConfirmedPhysicalJoystickV2OnMobile && IsConfirmedPhysicalJoystickV2Connected()
                              : IsPhysicalJoystickConnected;
    }
    return false;
}

// On a phone both gamepad types take the way of a request, which may leave the active type as it
// is until a joystick has proved itself. The requests come back here only off the phone, so the
// two can't call each other in a circle.
void ControlSystemManager::SwitchSterowanie(ControlType newType) {
    if (IsMobile() && newType == PhysicJoystick) return RequestPhysicalJoystickSelection();
    if (IsMobile() && newType == PhysicJoystickV2) return RequestPhysicalJoystickV2Selection();
    SwitchSterowanieInternal(CanActivateControlTypeNow(newType) ? newType : GetDefaultControlType());
}

void ControlSystemManager::SwitchSterowanieInternal(ControlType newType) {
    // The old type is cleared away while ActiveControlType still names it. Going from
    // VirtualJoystickV2 to itself therefore starts an unload, and the refresh below only notes
    // that the joystick is wanted again; OnSceneUnloaded then loads it anew.
    if (UsesVirtualJoystick(ActiveControlType) || UsesPhysicalJoystick(ActiveControlType)) TryUnloadVirtualJoystickUI();
    if (UsesVirtualJoystick(ActiveControlType) || ActiveControlType == Drag || ActiveControlType == ScreenRelativeDrag) {
        ShowOnBlackboard(false);
    }
    // Set before the refresh and the event, since RefreshVirtualJoystickVisibility reads it and
    // listeners such as hints ask for the active type.
    ActiveControlType = newType;
    Log::Message("SwitchSterowanie: " + NameOf(newType));
    if (UsesVirtualJoystick(newType)) RefreshVirtualJoystickVisibility();
    OnControlTypeChanged.Raise();
    if (DataCr::instance) DataCr::instance->SaveInt(SaveKeyActiveControlType, static_cast<int>(newType));
    // Stored at each switch, also at one the player didn't ask for. Callers that mean a switch for
    // the moment go through SwitchForNow, which puts the chosen type back.
    GameSettingsService::SetPreferredControlType(newType);
}

// The saved flag keeps the toggle as it was set, even if the switch ends elsewhere: off the phone,
// turning it on gives KeyboardMouseV2, because VirtualJoystickV2 can't be activated there.
void ControlSystemManager::SetFromToggle(bool joystickToggleIsOn) {
    if (DataCr::instance && DataCr::instance->InstDataKlas) DataCr::instance->InstDataKlas->VirtualJoystickOn = joystickToggleIsOn;
    SwitchSterowanie(joystickToggleIsOn ? VirtualJoystickV2 : ScreenRelativeDrag);
}

void ControlSystemManager::LoadSettings() { AllowPhysicalJoystickOnMobile = GameSettingsService::AllowPhysicalJoystickOnMobile(); }

void ControlSystemManager::SaveAllowPhysicalJoystickOnMobile() {
    GameSettingsService::SetAllowPhysicalJoystickOnMobile(AllowPhysicalJoystickOnMobile);
    if (DataCr::instance) DataCr::instance->SaveBool(SaveKeyAllowPhysJoystickMobile, AllowPhysicalJoystickOnMobile);
}

// --- Life ------------------------------------------------------------------------------------------------------------

void ControlSystemManager::OnCreate() {
    // A second manager gives up its own object and subscribes to nothing. Start and Update compare
    // themselves with Instance, so a duplicate that still gets called does no work.
    if (Instance) {
        Destroy(Ref<Object>(object));
        return;
    }
    Instance = this;
    Scenes::Keep(object);
    if (Controllers::Ready()) {
        player = Controllers::Player(0);
        player->lastActiveChanged.Add(this, &ControlSystemManager::OnControllerChange);
        Controllers::disconnected.Add(this, &ControlSystemManager::OnControllerDisconnected);
    }
    LoadSettings();
    Scenes::loaded.Add(this, &ControlSystemManager::OnSceneLoaded);
    Scenes::unloaded.Add(this, &ControlSystemManager::OnSceneUnloaded);
}

// What the player chose himself stays his choice.
static void SwitchForNow(ControlSystemManager& manager, ControlType type) {
    // Read before the switch, because SwitchSterowanieInternal overwrites the preference. If
    // PhysicJoystickV2 was chosen and the last gamepad goes, KeyboardMouseV2 becomes active while
    // the preference returns to PhysicJoystickV2. Without a choice of the player's the passing
    // type stays stored.
    const auto liked = static_cast<ControlType>(GameSettingsService::PreferredControlType());
    manager.SwitchSterowanieInternal(type);
    if (GameSettingsService::ControlTypeChosen()) GameSettingsService::SetPreferredControlType(liked);
}

void ControlSystemManager::Start() {
    if (Instance != this) return;
    // The order counts: old settings are carried over before anything reads them, LoadSettings
    // runs again to pick up the result, and the connection state is fresh before
    // CanActivateControlTypeNow relies on it.
    GameSettingsService::MigrateLegacyIfNeeded();
    LoadSettings();
    RefreshPhysicalJoystickConnectionState();
    ControlType first = GameSettingsService::HasPreferredControlType()
                            ? static_cast<ControlType>(GameSettingsService::PreferredControlType())
                            : GetDefaultControlType();
    const Controller* inHand = player ? player->LastActive() : nullptr;
    const bool joystick = inHand && inHand->kind == ControllerKind::Joystick;
    // A gamepad in hand decides only for a player who has never chosen a type; a choice is
    // overruled at most for the session, further down.
    if (joystick && !GameSettingsService::ControlTypeChosen()) first = PhysicJoystickV2;
    first = GetFinalControlType(first);
    // On a phone a stored PhysicJoystickV2 can't be activated yet, since the pairing isn't kept in
    // the settings. The game then begins with VirtualJoystickV2, and SwitchForNow leaves a chosen
    // type in place.
    SwitchForNow(*this, CanActivateControlTypeNow(first) ? first : GetDefaultControlType());
    // Who comes from the title with a gamepad in his hands goes on with it, for today.
    if (joystick && !IsMobile() && ActiveControlType != PhysicJoystickV2 && CanActivateControlTypeNow(PhysicJoystickV2)) SwitchForNow(*this, PhysicJoystickV2);
    AnnounceAvailable();
}

void ControlSystemManager::Update() {
    if (Instance != this) return;
    UpdateMobilePhysicalJoystickDetection();
    UpdateMobilePhysicalJoystickV2Detection();
}

void ControlSystemManager::OnDestroy() {
    if (player) player->lastActiveChanged.Remove(this, &ControlSystemManager::OnControllerChange);
    Controllers::disconnected.Remove(this, &ControlSystemManager::OnControllerDisconnected);
    Scenes::loaded.Remove(this, &ControlSystemManager::OnSceneLoaded);
    Scenes::unloaded.Remove(this, &ControlSystemManager::OnSceneUnloaded);
    // Only the manager that Instance names clears it. The end of a duplicate must not take the
    // living one from everybody who asks.
    if (Instance == this) Instance = nullptr;
}

// --- Joysticks one can hold ------------------------------------------------------------------------------------------

void ControlSystemManager::RefreshPhysicalJoystickConnectionState() {
    // Off the phone one listed joystick is enough. On a phone the list proves nothing, so the flag
    // means allowed and confirmed by input; a V2 pairing has its own flag and doesn't count here.
    IsPhysicalJoystickConnected = Controllers::Ready() && (IsMobile() ? AllowPhysicalJoystickOnMobile && HasConfirmedPhysicalJoystickOnMobile
                                                                      : !Controllers::Joysticks().empty());
}

// Follows the device that was used last, off the phone only. With KeyboardMouseV2 active and
// nothing chosen, a button on the gamepad switches to PhysicJoystickV2, a mouse movement
// afterwards changes nothing, and a key on the keyboard switches back.
void ControlSystemManager::OnControllerChange(const Controller& controller) {
    RefreshPhysicalJoystickConnectionState();
    if (!IsMobile()) {
        Log::Message("OnControllerChange: " + controller.name);
        const bool joystick = controller.kind == ControllerKind::Joystick;
        const ControlType wanted = joystick && IsPhysicalJoystickConnected ? PhysicJoystickV2 : KeyboardMouseV2;
        if (ActiveControlType == PhysicJoystickV2 || ActiveControlType == KeyboardMouseV2) {
            // Whoever begins with a gamepad must be able to steer with it. A mouse that is bumped takes it from nobody.
            if (wanted == ActiveControlType || controller.kind == ControllerKind::Mouse) return;
            // Between the two current types a chosen one can be returned to but not left this way:
            // with KeyboardMouseV2 chosen, touching a gamepad doesn't switch.
            if (GameSettingsService::ControlTypeChosen() && GameSettingsService::PreferredControlType() != static_cast<int>(wanted)) return;
        }
        // A joystick that isn't counted as connected makes wanted KeyboardMouseV2, and its own
        // input must not cause that switch.
        if (!joystick || IsPhysicalJoystickConnected) SwitchSterowanieInternal(wanted);
    }
    AnnounceAvailable();
}

void ControlSystemManager::OnControllerDisconnected(const Controller& controller) {
    if (IsMobile()) {
        // Only the paired joystick matters on a phone. Without a pairing the stored id is -1, and
        // other joysticks may come and go unnoticed.
        if (controller.id == _confirmedPhysicalJoystickV2Id) ResetPhysicalJoystickV2Confirmation(true);
        return;
    }
    RefreshPhysicalJoystickConnectionState();
    // Falls back only when no joystick is left: with two connected, losing one keeps the gamepad
    // type. The preference survives, so the next Start can take the gamepad up again.
    if (UsesPhysicalJoystick(ActiveControlType) && !IsPhysicalJoystickConnected) SwitchForNow(*this, GetDefaultControlType());
    AnnounceAvailable();
}

void ControlSystemManager::RequestPhysicalJoystickSelection() {
    if (!IsMobile()) return SwitchSterowanie(PhysicJoystick);
    if (!AllowPhysicalJoystickOnMobile) {
        AllowPhysicalJoystickOnMobile = true;
        SaveAllowPhysicalJoystickOnMobile();
    }
    // Zero lets the next Update poll at once instead of waiting out the interval.
    _mobilePhysJoystickPollTimer = 0;
    RefreshPhysicalJoystickConnectionState();
    AnnounceAvailable();
    // Switches only if an input was confirmed earlier. Otherwise the polling begins, and its
    // success is announced without switching, so the type has to be asked for again.
    if (HasConfirmedPhysicalJoystickOnMobile) SwitchSterowanieInternal(PhysicJoystick);
}

void ControlSystemManager::UpdateMobilePhysicalJoystickDetection() {
    // Polling ends for good with the first confirmation, and it rests during a V2 pairing, whose
    // button press is meant for the pairing alone.
    if (!IsMobile() || IsPhysicalJoystickV2Pairing || !AllowPhysicalJoystickOnMobile || HasConfirmedPhysicalJoystickOnMobile ||
        !Controllers::Ready()) {
        return;
    }
    _mobilePhysJoystickPollTimer -= Time::RealDelta();
    if (_mobilePhysJoystickPollTimer > 0) return;
    // The floor keeps a tiny or zero interval from polling in each frame: 0.15 stays 0.15, while 0
    // becomes 0.05.
    _mobilePhysJoystickPollTimer = std::max(MobilePhysicalJoystickPollInterval, 0.05f);
    if (!TryConfirmPhysicalJoystickOnMobile()) return;
    HasConfirmedPhysicalJoystickOnMobile = true;
    RefreshPhysicalJoystickConnectionState();
    Log::Message("[ControlSystemManager] Mobile physical joystick confirmed by real input.");
    AnnounceAvailable();
}

// Phones report joysticks that nobody holds: only what a hand does counts.
bool ControlSystemManager::TryConfirmPhysicalJoystickOnMobile() const {
    for (const Controller* joystick : Controllers::Joysticks()) {
        if (joystick->AnyButtonHeld()) {
            Log::Message("[ControlSystemManager] Mobile joystick confirmed by button: " + joystick->name);
            return true;
        }
        for (size_t i = 0; i < joystick->axes.size(); ++i) {
            float value = joystick->axes[i];
            // The sign doesn't matter and the threshold itself counts: with 0.6, a value of -0.7
            // confirms, 0.59 doesn't. This keeps a stick that rests a little off its centre from
            // passing as a hand.
            if (std::fabs(value) < MobilePhysicalJoystickAxisConfirmThreshold) continue;
            Log::Message("[ControlSystemManager] Mobile joystick confirmed by axis: " + joystick->name + " axis=" + std::to_string(i) +
                         " value=" + std::to_string(value));
            return true;
        }
    }
    return false;
}

void ControlSystemManager::RequestPhysicalJoystickV2Selection() {
    if (!IsMobile()) return SwitchSterowanie(PhysicJoystickV2);
    // A joystick that is paired and still there is taken at once. In any other case the old
    // pairing is dropped and a new wait begins, during which the active type stays. Asking again
    // while waiting starts the time over.
    if (HasConfirmedPhysicalJoystickV2OnMobile && IsConfirmedPhysicalJoystickV2Connected()) {
        AssignConfirmedPhysicalJoystickV2ToPlayer();
        return SwitchSterowanieInternal(PhysicJoystickV2);
    }
    HasConfirmedPhysicalJoystickV2OnMobile = false;
    _confirmedPhysicalJoystickV2Id = -1;
    IsPhysicalJoystickV2Pairing = true;
    // At least one second, whatever is set: 15 stays 15, and 0 becomes 1, so the pairing can't end
    // before anyone could press a button.
    _mobilePhysJoystickV2PairingTimeLeft = std::max(MobilePhysicalJoystickV2PairingDuration, 1.0f);
    Log::Message("[ControlSystemManager] Physical joystick V2 pairing started. Waiting for a button press.");
    AnnounceAvailable();
}

// Also the way a wait ends when its time is up. The active type isn't touched, as it never changed
// during the wait; the announcement tells listeners that the pairing is over.
void ControlSystemManager::CancelPhysicalJoystickV2Pairing() {
    if (!IsPhysicalJoystickV2Pairing) return;
    IsPhysicalJoystickV2Pairing = false;
    _mobilePhysJoystickV2PairingTimeLeft = 0;
    Log::Message("[ControlSystemManager] Physical joystick V2 pairing cancelled.");
    AnnounceAvailable();
}

void ControlSystemManager::UpdateMobilePhysicalJoystickV2Detection() {
    if (!IsMobile() || !Controllers::Ready()) return;
    // The loss is noticed here as well as by the disconnect event. Whichever comes first clears
    // the id and the flag, so the other finds nothing left to reset.
    if (HasConfirmedPhysicalJoystickV2OnMobile && !IsConfirmedPhysicalJoystickV2Connected()) {
        return ResetPhysicalJoystickV2Confirmation(true);
    }
    if (!IsPhysicalJoystickV2Pairing) return;
    _mobilePhysJoystickV2PairingTimeLeft -= Time::RealDelta();
    if (_mobilePhysJoystickV2PairingTimeLeft <= 0) return CancelPhysicalJoystickV2Pairing();

    for (const Controller* joystick : Controllers::Joysticks()) {
        // Only a press within the wait pairs, not a button held since before it. If two joysticks
        // are pressed in the same frame, the first in the list wins.
        if (!joystick->AnyButtonWentDown()) continue;
        IsPhysicalJoystickV2Pairing = false;
        HasConfirmedPhysicalJoystickV2OnMobile = true;
        // The id must be set before AssignConfirmedPhysicalJoystickV2ToPlayer, which does nothing
        // without a connected joystick of that id. The switch comes last, so its listeners find
        // the pairing complete.
        _confirmedPhysicalJoystickV2Id = joystick->id;
        _mobilePhysJoystickV2PairingTimeLeft = 0;
        AssignConfirmedPhysicalJoystickV2ToPlayer();
        Log::Message("[ControlSystemManager] Physical joystick V2 paired: " + joystick->name + " id=" + std::to_string(joystick->id));
        SwitchSterowanieInternal(PhysicJoystickV2);
        AnnounceAvailable();
        return;
    }
}

bool ControlSystemManager::IsConfirmedPhysicalJoystickV2Connected() const {
    // Zero is a valid id; -1 stands for no pairing.
    return Controllers::Ready() && _confirmedPhysicalJoystickV2Id >= 0 && Controllers::Joystick(_confirmedPhysicalJoystickV2Id);
}

void ControlSystemManager::AssignConfirmedPhysicalJoystickV2ToPlayer() {
    if (!IsConfirmedPhysicalJoystickV2Connected()) return;
    if (!player) player = Controllers::Player(0);
    // The player lets go of his other joysticks first, so that the paired one alone steers and no
    // phantom joystick mixes in.
    player->DropJoysticks();
    player->Take(*Controllers::Joystick(_confirmedPhysicalJoystickV2Id));
}

void ControlSystemManager::ResetPhysicalJoystickV2Confirmation(bool useSafeFallback) {
    // The state is cleared before the switch, so listeners of OnControlTypeChanged no longer see a
    // paired joystick. Without useSafeFallback the active type stays as it is.
    HasConfirmedPhysicalJoystickV2OnMobile = IsPhysicalJoystickV2Pairing = false;
    _confirmedPhysicalJoystickV2Id = -1;
    _mobilePhysJoystickV2PairingTimeLeft = 0;
    if (ActiveControlType == PhysicJoystickV2 && useSafeFallback) SwitchSterowanieInternal(GetDefaultControlType());
    AnnounceAvailable();
}

// --- The joystick on the screen --------------------------------------------------------------------------------------

void ControlSystemManager::ShowOnBlackboard(bool joystickOn) {
    if (myFunction) myFunction->VirtualJoystickControolOn = joystickOn;
}

void ControlSystemManager::PushVirtualJoystickBlock() {
    // A count, not a flag, because covering screens can lie over each other: two pushes give 2,
    // the first pop leaves 1 and the joystick stays away, the second gives 0 and brings it back.
    ++_virtualJoystickUiBlockCount;
    Log::Message("[ControlSystemManager] PushVirtualJoystickBlock -> " + std::to_string(_virtualJoystickUiBlockCount));
    RefreshVirtualJoystickVisibility();
}

void ControlSystemManager::PopVirtualJoystickBlock() {
    // Never below zero: at -1 the next push would only reach 0, and the joystick would show
    // through an open screen.
    _virtualJoystickUiBlockCount = std::max(_virtualJoystickUiBlockCount - 1, 0);
    Log::Message("[ControlSystemManager] PopVirtualJoystickBlock -> " + std::to_string(_virtualJoystickUiBlockCount));
    RefreshVirtualJoystickVisibility();
}

void ControlSystemManager::RefreshVirtualJoystickVisibility() {
    bool wanted = UsesVirtualJoystick(ActiveControlType) && !IsVirtualJoystickBlocked();
    if (wanted) TryLoadVirtualJoystickUI();
    else TryUnloadVirtualJoystickUI();
    ShowOnBlackboard(wanted);
}

// Loads and unloads end in a later frame. What is wanted meanwhile is settled when they do.
void ControlSystemManager::TryLoadVirtualJoystickUI() {
    // The wish is noted before any return, so a call that can do nothing now still counts when the
    // running load or unload ends.
    _virtualJoystickUiShouldBeLoaded = true;
    if (!VirtualJoystickScenLoader) return;
    if (VirtualJoystickScenLoader->CzyTakaScenaJestJuzWczytana()) {
        // The scene is still there but on its way out. OnSceneUnloaded reads the wish and loads it
        // again.
        if (_virtualJoystickUiUnloadPending) return;
        _virtualJoystickUiLoadPending = false;
        Log::Message("[ControlSystemManager] Virtual joystick UI already loaded - skip.");
        return;
    }
    // One operation at a time: a second load would stack another copy, and a load during an unload
    // would cross it.
    if (_virtualJoystickUiLoadPending || _virtualJoystickUiUnloadPending) return;
    _virtualJoystickUiLoadPending = true;
    Log::Message("[ControlSystemManager] Loading virtual joystick UI.");
    VirtualJoystickScenLoader->LoadUI();
}

void ControlSystemManager::TryUnloadVirtualJoystickUI() {
    _virtualJoystickUiShouldBeLoaded = false;
    if (!VirtualJoystickScenLoader) return;
    if (!VirtualJoystickScenLoader->CzyTakaScenaJestJuzWczytana()) {
        // Not loaded can mean that a load is still running. Then only the wish changes, and
        // OnSceneLoaded unloads the scene as soon as it arrives. If nothing is loading either, a
        // leftover unload mark is cleared.
        if (!_virtualJoystickUiLoadPending) _virtualJoystickUiUnloadPending = false;
        return;
    }
    _virtualJoystickUiLoadPending = false;
    if (_virtualJoystickUiUnloadPending) return;
    _virtualJoystickUiUnloadPending = true;
    Log::Message("[ControlSystemManager] Unloading virtual joystick UI.");
    VirtualJoystickScenLoader->UnloadUI();
}

// Reduces the loader's path to a bare scene name before comparing: "UI\Stick.json" becomes
// "UI/Stick.json", then "Stick.json", then "Stick", which matches a scene called "stick".
bool ControlSystemManager::IsVirtualJoystickScene(const std::string& name) const {
    if (!VirtualJoystickScenLoader) return false;
    std::string wanted = VirtualJoystickScenLoader->ScenName;
    std::replace(wanted.begin(), wanted.end(), '\\', '/');
    while (wanted.ends_with('/')) wanted.pop_back();
    // Without a slash rfind gives npos, and adding 1 wraps it to 0, so nothing is erased.
    wanted.erase(0, wanted.rfind('/') + 1);
    const std::string ending = ".json";
    if (wanted.size() > ending.size() && SameIgnoringCase(wanted.substr(wanted.size() - ending.size()), ending)) {
        wanted.resize(wanted.size() - ending.size());
    }
    // A blank name matches nothing, or a scene without a name would be taken for the joystick.
    return !IsBlank(wanted) && SameIgnoringCase(wanted, name);
}

void ControlSystemManager::OnSceneLoaded(Scene* scene, LoadMode) {
    if (!IsVirtualJoystickScene(scene->name)) return;
    // Both marks go first: with the unload mark still set, TryUnloadVirtualJoystickUI below would
    // return without unloading. It is needed when a screen covered the game while the scene was
    // loading.
    _virtualJoystickUiLoadPending = _virtualJoystickUiUnloadPending = false;
    Log::Message("[ControlSystemManager] Virtual joystick UI load completed.");
    if (!_virtualJoystickUiShouldBeLoaded) TryUnloadVirtualJoystickUI();
}

void ControlSystemManager::OnSceneUnloaded(const std::string& name) {
    if (!IsVirtualJoystickScene(name)) return;
    // The mirror of OnSceneLoaded: TryLoadVirtualJoystickUI would stop at a mark that is still
    // set. It brings the joystick back if the covering screen closed during the unload.
    _virtualJoystickUiLoadPending = _virtualJoystickUiUnloadPending = false;
    Log::Message("[ControlSystemManager] Virtual joystick UI unload completed.");
    if (_virtualJoystickUiShouldBeLoaded) TryLoadVirtualJoystickUI();
}

// --- What the player wants -------------------------------------------------------------------------------------------

bool ControlSystemManager::IsKeyboardMouseV2Active() { return ActiveType() == KeyboardMouseV2; }

bool ControlSystemManager::IsVirtualJoystickV2InputActive() {
    // Instance can be used here, because ActiveType answers KeyboardMouse when there is no manager
    // and the first test then fails.
    return ActiveType() == VirtualJoystickV2 && !Instance->IsVirtualJoystickBlocked();
}

bool ControlSystemManager::IsKeyboardMouseV2GameplayInputBlocked() {
    if (!IsKeyboardMouseV2Active()) return false;
    return SettingsWindow::IsOpen || Moment::IsFrozen();
}

Vector2 ControlSystemManager::GetMovementInput(const InputPlayer* player) {
    // KeyboardMouseV2 alone reads the keys directly; the other types, the older KeyboardMouse
    // among them, go through the player's mapped axes, whose values pass unchanged.
    if (!IsKeyboardMouseV2Active()) {
        return player ? Vector2(player->Axis("Move Horizontal"), player->Axis("Move Vertical")) : Vector2();
    }
    auto held = [](Key a, Key b) { return Input::Held(a) || Input::Held(b) ? 1.0f : 0.0f; };
    Vector2 way(held(Key::D, Key::Right) - held(Key::A, Key::Left), held(Key::W, Key::Up) - held(Key::S, Key::Down));
    // Opposite keys cancel out. W and D together give (1, 1), whose squared length 2 is cut to
    // about (0.71, 0.71), so a diagonal isn't faster than a straight way; a single key stays at
    // length 1.
    return way.LengthSquared() > 1 ? way.Normalized() : way;
}

bool ControlSystemManager::WantsToGoOn() {
    // Works under any control type and takes the first player itself. Only beginnings count, so a
    // finger or button that is still down from before doesn't skip the next screen.
    const InputPlayer* player = Controllers::Player(0);
    if (player && (player->WentDown("Use") || player->WentDown("Fire") || player->WentDown("UISubmit"))) return true;
    return std::ranges::any_of(Input::Touches(), [](const Touch& touch) { return touch.phase == TouchPhase::Began; });
}

bool ControlSystemManager::GetFireButton(const InputPlayer* player) {
    if (!IsKeyboardMouseV2Active()) return player && player->Held("Fire");
    if (IsKeyboardMouseV2GameplayInputBlocked()) return false;
    // A click on the interface must not fire as well, so the mouse counts only away from it.
    // LeftCtrl fires wherever the pointer is.
    return (Input::Held(MouseButton::Left) && !Gestures::OverInterface(Input::Pointer())) || Input::Held(Key::LeftCtrl);
}

bool ControlSystemManager::GetNextWeaponButtonDown(const InputPlayer* player) {
    if (!IsKeyboardMouseV2Active()) return player && player->WentDown("Reload");
    return Input::WentDown(Key::Q) || Input::WentDown(MouseButton::Right);
}

bool ControlSystemManager::GetOptionsButtonDown(const InputPlayer* player) {
    // A gamepad leads to the settings also while it doesn't steer yet: there it is chosen.
    return (player && player->WentDown("Options")) || (IsKeyboardMouseV2Active() && Input::WentDown(Key::Escape));
}

bool ControlSystemManager::GetInventoryButtonDown(const InputPlayer* player) {
    if (!IsKeyboardMouseV2Active()) return player && player->WentDown("Inventory");
    return Input::WentDown(Key::I) || Input::WentDown(Key::Tab) || Input::WentDown(Key::LeftShift);
}
