#pragma once

#include <string>
#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "engine/object/Event.h"
#include "game/common/ControlType.h"
#include "game/save/SavedKeys.h"

class Controller;
class InGameUILoader;
class InputPlayer;
class MyFunction;
class Scene;
enum class LoadMode : uint8_t;

// How the player steers: which control types this device offers, which one is active, and what the player wants at this
// moment. Whoever moves, fires or opens something on the player's command asks here, never the keyboard itself.
class ControlSystemManager : public Component {
public:
    static constexpr const char* SaveKeyActiveControlType = SavedKeys::ControlType;
    static constexpr const char* SaveKeyAllowPhysJoystickMobile = SavedKeys::JoystickOnPhone;

    static inline Ref<ControlSystemManager> Instance;   // survives scene changes

    ControlType ActiveControlType = ControlType::Drag;
    Event<> OnControlTypeChanged;                                                  // after every switch
    Event<const std::vector<ControlType>&> OnAvailableControlTypesChanged;         // also when it may have changed only

    Ref<InGameUILoader> VirtualJoystickScenLoader;   // of the on-screen joystick
    Ref<MyFunction> myFunction;
    InputPlayer* player = nullptr;

    bool IsPhysicalJoystickConnected = false;   // one that can be used
    bool AllowPhysicalJoystickOnMobile = false, HasConfirmedPhysicalJoystickOnMobile = false;
    float MobilePhysicalJoystickAxisConfirmThreshold = 0.6f;
    float MobilePhysicalJoystickPollInterval = 0.15f;       // s
    bool HasConfirmedPhysicalJoystickV2OnMobile = false;    // one was paired
    float MobilePhysicalJoystickV2PairingDuration = 15;     // s
    bool IsPhysicalJoystickV2Pairing = false;               // a button press pairs its joystick

    // --- Control types
    static ControlType ActiveType() { return Instance ? Instance->ActiveControlType : ControlType::KeyboardMouse; }   // also when no manager exists
    static bool UsesVirtualJoystick(ControlType type = ActiveType());
    static bool UsesPhysicalJoystick(ControlType type = ActiveType());
    static bool UsesKeyboardMouse(ControlType type = ActiveType());
    static bool UsesTouch(ControlType type = ActiveType()) { return !UsesKeyboardMouse(type) && !UsesPhysicalJoystick(type); }
    static bool SupportsAirMomentum(ControlType type);
    static bool IsMobile();
    static ControlType GetDefaultControlType();
    static bool CanUseKeyboardMouseInCurrentEnvironment() { return !IsMobile(); }

    std::vector<ControlType> GetAvailableControlTypes() const;
    ControlType GetFinalControlType(ControlType type) const;   // the current type that stands for an older one
    bool CanActivateControlTypeNow(ControlType type) const;

    void SwitchSterowanie(ControlType newType);           // as the player asks; what can't be becomes the default
    void SwitchSterowanieInternal(ControlType newType);   // in any case
    void SetFromToggle(bool joystickToggleIsOn);          // the settings' switch between joystick and drag
    void RequestPhysicalJoystickSelection();
    void RequestPhysicalJoystickV2Selection();            // on phones a joystick is paired by a button press first
    void CancelPhysicalJoystickV2Pairing();
    void LoadSettings();
    void SaveAllowPhysicalJoystickOnMobile();

    // A screen that covers the game takes the on-screen joystick away and gives it back.
    void PushVirtualJoystickBlock();
    void PopVirtualJoystickBlock();
    bool IsVirtualJoystickBlocked() const { return _virtualJoystickUiBlockCount > 0; }

    // --- What the player wants, also when no manager exists. Without a player mapped actions answer nothing.
    static bool IsKeyboardMouseV2Active();
    static bool IsVirtualJoystickV2InputActive();
    static bool IsKeyboardMouseV2GameplayInputBlocked();   // by the settings, or while the hero is frozen
    static Vector2 GetMovementInput(const InputPlayer* player);
    static bool WantsToGoOn();   // past what is shown: fires, uses, confirms or touches the screen, in this frame
    static bool GetFireButton(const InputPlayer* player);              // held
    static bool GetNextWeaponButtonDown(const InputPlayer* player);    // since the last frame, like the next two
    static bool GetOptionsButtonDown(const InputPlayer* player);
    static bool GetInventoryButtonDown(const InputPlayer* player);

    void OnCreate();
    void Start();
    void Update();
    void OnDestroy();

private:
    void RefreshPhysicalJoystickConnectionState();
    void AnnounceAvailable() { OnAvailableControlTypesChanged.Raise(GetAvailableControlTypes()); }
    void OnControllerChange(const Controller& controller);
    void OnControllerDisconnected(const Controller& controller);

    void UpdateMobilePhysicalJoystickDetection();
    bool TryConfirmPhysicalJoystickOnMobile() const;
    void UpdateMobilePhysicalJoystickV2Detection();
    bool IsConfirmedPhysicalJoystickV2Connected() const;
    void AssignConfirmedPhysicalJoystickV2ToPlayer();
    void ResetPhysicalJoystickV2Confirmation(bool useSafeFallback);

    void RefreshVirtualJoystickVisibility();
    void TryLoadVirtualJoystickUI();
    void TryUnloadVirtualJoystickUI();
    bool IsVirtualJoystickScene(const std::string& name) const;
    void OnSceneLoaded(Scene* scene, LoadMode mode);
    void OnSceneUnloaded(const std::string& name);
    void ShowOnBlackboard(bool joystickOn);

    int _virtualJoystickUiBlockCount = 0;   // open screens that cover the game
    bool _virtualJoystickUiShouldBeLoaded = false, _virtualJoystickUiLoadPending = false, _virtualJoystickUiUnloadPending = false;
    float _mobilePhysJoystickPollTimer = 0;
    int _confirmedPhysicalJoystickV2Id = -1;
    float _mobilePhysJoystickV2PairingTimeLeft = 0;
};
