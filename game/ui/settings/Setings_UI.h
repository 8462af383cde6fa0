#pragma once

#include <array>
#include <utility>
#include <vector>

#include "engine/object/Component.h"
#include "game/common/ControlType.h"
#include "game/ui/windows/Standstill.h"

class InGameUILoader;
class Slider;
class Toggle;

// The settings as they once were, all in one window. Only the sample scene "OldSettings" still shows it; players get
// SettingsDialogController. Both change the same settings.
class Setings_UI : public Component {
public:
    static inline Ref<Setings_UI> instance;

    Ref<Slider> MusicSlider, SfxSlider;
    Ref<Toggle> VibrTogle, VoiceReactionToggle, CameraShakeToggle;
    Ref<Toggle> ControlType_Touch, ControlType_PhysicalJpystick, ControlType_KeyboradAndMouse, ControlType_VirtualJoystick;   // old ways to steer
    float musicVolume = 1, sfxVolume = 1;   // as last set, 0.001 to 1
    Ref<InGameUILoader> MyLoader;
    Ref<Object> LanguageWindow;

    void SetMusicVolume(float value);       // of the slider's range
    void SetSFXVolume(float value);
    void OnControlTypeBtnClicked();         // the next way to steer
    static ControlType GetNextControlType(ControlType current);

    void BtnExit();
    void BtnExitToMainMenu();               // the game is saved first; what can't be saved is not left
    void BtnCloudSave();
    void BtnResetAllData();                 // asks first
    void LanguageBtn();
    void FeedbackBtn();
    void RateApp();
    void Privacy();
    void TermOfUse();

    void OnCreate() { instance = this; }
    void Start();
    void Update();
    void OnDestroy();

private:
    std::array<std::pair<Ref<Toggle>, ControlType>, 4> Schemes() const;
    void LoadDane();
    void UpdateToggleInteractivity(const std::vector<ControlType>& available);
    void UpdateTogglesCheckedState();
    void GoOn();                            // the game behind it
    Standstill standstill;
};
