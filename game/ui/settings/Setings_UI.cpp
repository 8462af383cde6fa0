/*
 * Ties the controls of one window to the settings data, the ControlSystemManager and the running
 * game. Start stops the steering, fills the controls and then listens to them, so that filling
 * them writes nothing back. A slider or switch goes straight to Data(); a steering toggle goes to
 * the manager, whose events return to mark and hide the toggles. The ways out of the window go
 * through GoOn, which undoes what Start did to the game.
 */
#include "game/ui/settings/Setings_UI.h"

#include <algorithm>

#include "engine/input/Input.h"
#include "engine/language/Language.h"
#include "engine/math/Math.h"
#include "engine/object/Describe.h"
#include "engine/services/Web.h"
#include "engine/ui/Control.h"
#include "engine/ui/Slider.h"
#include "game/controls/ControlSystemManager.h"
#include "game/dialogs/core/Dialogs.h"
#include "game/flow/GameMenager.h"
#include "game/interface/InGameUILoader.h"
#include "game/save/DataCr.h"
#include "game/ui/pieces/Makers.h"
#include "game/ui/settings/SettingsDialogController.h"
#include "game/ui/settings/SettingsDialogData.h"

DESCRIBE(Setings_UI, MusicSlider, SfxSlider, VibrTogle, VoiceReactionToggle, CameraShakeToggle, ControlType_Touch, ControlType_PhysicalJpystick,
         ControlType_KeyboradAndMouse, ControlType_VirtualJoystick, MyLoader, LanguageWindow, OnControlTypeBtnClicked, BtnExit, BtnExitToMainMenu, BtnCloudSave,
         BtnResetAllData, LanguageBtn, FeedbackBtn, RateApp, Privacy, TermOfUse)

static ISettingsDialogData& Data() { return *SettingsDialogData::Current; }

void Setings_UI::Start() {
    if (GameMenager::instance) GameMenager::instance->StopSterowanieZajaca();
    standstill.Begin(0.001f);
    LoadDane();
    MusicSlider->changed.Add(this, &Setings_UI::SetMusicVolume);
    SfxSlider->changed.Add(this, &Setings_UI::SetSFXVolume);
    VibrTogle->changed.Add([](bool on) { Data().SetVibrationEnabled(on); });
    VoiceReactionToggle->changed.Add([](bool on) { Data().SetVoiceReactionsEnabled(on); });
    CameraShakeToggle->changed.Add([](bool on) { Data().SetCameraShakeEnabled(on); });
    const Ref<ControlSystemManager>& controls = ControlSystemManager::Instance;
    // Without a manager the list is empty, so the four steering rows are hidden and nothing below
    // is hooked up.
    UpdateToggleInteractivity(controls ? controls->GetAvailableControlTypes() : std::vector<ControlType>());
    if (!controls) return;
    controls->OnControlTypeChanged.Add(this, &Setings_UI::UpdateTogglesCheckedState);
    controls->OnAvailableControlTypesChanged.Add(this, &Setings_UI::UpdateToggleInteractivity);
    // Marked before the toggles get their handlers below, so the first marking can't ask for a
    // switch of its own.
    UpdateTogglesCheckedState();
    for (const auto& [toggle, type] : Schemes()) {
        toggle->changed.Add([type](bool on) {
            if (on && ControlSystemManager::Instance) ControlSystemManager::Instance->SwitchSterowanie(type);
        });
    }
}

void Setings_UI::OnDestroy() {
    // GoOn may have ended it before, so End has to bear being called twice.
    standstill.End();
    const Ref<ControlSystemManager>& controls = ControlSystemManager::Instance;
    if (!controls) return;
    controls->OnControlTypeChanged.Remove(this, &Setings_UI::UpdateTogglesCheckedState);
    controls->OnAvailableControlTypesChanged.Remove(this, &Setings_UI::UpdateToggleInteractivity);
}

void Setings_UI::Update() {
    if (Input::WentDown(Key::Escape) && MyLoader->CzyScenaJestNajwyzsza()) BtnExit();
}

// --- Sound, play

void Setings_UI::LoadDane() {
    musicVolume = Data().MusicVolume();
    sfxVolume = Data().SfxVolume();
    // The stored volume is a share of the slider's range: with High() at 10, a volume of 0.4 puts
    // the slider at 4. Volume() is the way back.
    MusicSlider->SetQuietly(MusicSlider->High() * musicVolume);
    SfxSlider->SetQuietly(SfxSlider->High() * sfxVolume);
    VibrTogle->SetQuietly(Data().VibrationEnabled());
    VoiceReactionToggle->SetQuietly(Data().VoiceReactionsEnabled());
    CameraShakeToggle->SetQuietly(Data().CameraShakeEnabled());
}

// With High() at 10, 4 gives 0.4 and 0 gives 0.001: the lowest volume handed on stays just above
// zero.
static float Volume(const Slider& slider, float value) { return Clamp(value / slider.High(), 0.001f, 1); }

void Setings_UI::SetMusicVolume(float value) { Data().SetMusicVolume(musicVolume = Volume(*MusicSlider, value)); }
void Setings_UI::SetSFXVolume(float value) { Data().SetSfxVolume(sfxVolume = Volume(*SfxSlider, value)); }

// --- Ways to steer

std::array<std::pair<Ref<Toggle>, ControlType>, 4> Setings_UI::Schemes() const {
    return {{{ControlType_Touch, ControlType::Drag},
             {ControlType_PhysicalJpystick, ControlType::PhysicJoystick},
             {ControlType_KeyboradAndMouse, ControlType::KeyboardMouse},
             {ControlType_VirtualJoystick, ControlType::VirtualJoystick}}};
}

// The toggle's parent is switched off with it. With Drag alone available, the touch row stays and
// the other three vanish.
void Setings_UI::UpdateToggleInteractivity(const std::vector<ControlType>& available) {
    for (const auto& [toggle, type] : Schemes()) {
        bool can = std::ranges::find(available, type) != available.end();
        toggle->SetInteractable(can);
        toggle->object->Parent()->SetActive(can);   // its row
    }
}

// Needs a manager: Start calls it after checking for one, later it runs on the manager's own
// event. A way outside Schemes(), such as KeyboardMouseV2, leaves all four unmarked.
void Setings_UI::UpdateTogglesCheckedState() {
    for (const auto& [toggle, type] : Schemes()) toggle->SetQuietly(ControlSystemManager::Instance->ActiveControlType == type);
}

// Rests on KeyboardMouseV2 being the last value and the numbers running from 0 without gaps. Were
// it number 6, Count would be 7 and 6 would lead to 7 % 7 = 0, the first again. A number outside
// the range starts over at Drag.
ControlType Setings_UI::GetNextControlType(ControlType current) {
    constexpr int Count = static_cast<int>(ControlType::KeyboardMouseV2) + 1;
    const int number = static_cast<int>(current);
    return number < 0 || number >= Count ? ControlType::Drag : static_cast<ControlType>((number + 1) % Count);
}

void Setings_UI::OnControlTypeBtnClicked() {
    const Ref<ControlSystemManager>& controls = ControlSystemManager::Instance;
    if (!controls) return;
    const ControlType next = GetNextControlType(controls->ActiveControlType);
    controls->SwitchSterowanie(next);
    if (DataCr::instance) DataCr::instance->SaveInt(ControlSystemManager::SaveKeyActiveControlType, static_cast<int>(next));   // as asked for
}

// --- Out of it

void Setings_UI::GoOn() {
    standstill.End();
    if (GameMenager::instance) GameMenager::instance->StartSterowanieZajaca();
}

void Setings_UI::BtnExit() {
    // GoOn comes first: after UnloadUI this component may be gone.
    GoOn();
    MyLoader->UnloadUI();
}

void Setings_UI::BtnExitToMainMenu() {
    if (DataCr::instance) {
        // The save comes before GoOn: when it fails, the window stays and the game behind it is
        // held as before. With no DataCr nothing is saved and the way out is free.
        DataCr::instance->SaveZmienne(true);
        if (!DataCr::instance->LastLocalSaveSucceeded()) {
            DataCr::instance->TakeFailure();
            Log::Error("Nie otwarto menu glownego, poniewaz zapis gry sie nie powiodl.");
            return Dialogs::Message("SAVE ERROR", "The game could not be saved. Please try again before returning to the main menu.");
        }
    }
    GoOn();
    Data().ReturnToMainMenu();
}

void Setings_UI::BtnCloudSave() {
    if (GameMenager::instance) GameMenager::instance->WindowOneButtonOneText(Language::Text("Cloud Save"), Language::Text("CloudSaveOpis"), Language::Text("Ok"), nullptr);
}

void Setings_UI::BtnResetAllData() {
    if (!GameMenager::instance) return;
    // Nothing is wiped yet; the question window gets this to call. SaveZmienne comes after
    // RestujDane, so it writes the state the reset left. The captured this is for GoOn, so the
    // component has to outlive the question.
    auto reset = [this] {
        GoOn();
        DataCr::instance->RestujDane();
        DataCr::instance->SaveZmienne(false);
        DataCr::instance->SkasujCloudDate();
        GameMenager::instance->ResetujGreWymazWszystkieDane();
        Data().RestartGame();
    };
    GameMenager::instance->Window2ButtonsInfo(Language::Text("Are you sure?"), Language::Text("Reset data opis"), Language::Text("Yes"), Language::Text("No"),
                                             reset, nullptr, nullptr, true);
}

// --- Pages

void Setings_UI::LanguageBtn() { LanguageWindow->SetActive(true); }
void Setings_UI::FeedbackBtn() { SettingsDialogController::OpenFeedbackEmail(); }
void Setings_UI::RateApp() { SettingsDialogController::RateApp(); }
void Setings_UI::Privacy() { Web::OpenPage(Makers::Ours().privacyPage); }
void Setings_UI::TermOfUse() { Web::OpenPage(Makers::Ours().termsPage); }
