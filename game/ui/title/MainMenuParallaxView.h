#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "engine/time/Task.h"
#include "game/ui/title/GooglePlaySaveSlotReader.h"

class AudioEvent_;
class OpacityGroup;
class ParallaxLayers;
class RectTransform;
class SaveSlotCard;
class SaveSlotMenuController;
class TermLabel;

// The title screen: the menu, and behind its first button the saved games. It changes between them through black.
class MainMenuParallaxView : public Component {
public:
    std::string gameplayBootstrapScene = "Loading";
    float screenTransitionDuration = 0.58f;            // s of real time, there and back
    Ref<AudioEvent_> selectionSound, clickSound;
    float selectionVolume = 0.72f, clickVolume = 0.9f;

    Ref<ParallaxLayers> Layers;
    Ref<OpacityGroup> Menu, SaveSlots, ScreenFade;
    Ref<RectTransform> Logo, Buttons;                  // of the menu
    Ref<RectTransform> SlotPanel;
    Ref<TermLabel> FirstButton;                        // "continue", or "new game" when there is none
    Ref<Object> FirstSelected, BackButton;
    std::vector<Ref<SaveSlotCard>> Cards;              // one for each slot

    void ShowSaveSlots();
    void HandleBackButton();
    void ShowSettings();
    void ShowAchievements();
    void ShowLeaderboards();
    void PlayClickSound();
    void PlaySelectionSound();
    void RefreshSaveSlotState();                       // the cards anew

    void OnCreate();
    void OnEnable();
    void Update();
    void OnDisable();

private:
    void ApplyResponsiveLayout(Vector2 view);
    void SetScreenImmediate(bool showSlots);
    void SetInputEnabled(bool enabled);
    void StartScreenTransition(bool showSlots);
    Routine TransitionScreen(bool showSlots);
    Routine FadeOverlay(float from, float to, float duration);

    void HandleSlotMoreClick(int slotIndex);
    Task<> HandleSaveSlotVisualClick(int slotIndex);
    Task<> HandleDeleteSaveSlotClick(int slotIndex);
    Task<> HandleRenameSaveSlotClick(int slotIndex);
    bool Begin();                                      // false while a dialog is open
    void End();
    bool Holds(int slotIndex) const;                   // a saved game, here or in the cloud

    void EnsureGooglePlayServices();
    void OnAuthentication(bool authenticated) { HandleGoogleAuthenticationChanged(authenticated); }
    Task<> HandleGoogleAuthenticationChanged(bool authenticated);

    GooglePlaySaveSlotReader _googleCloudReader;
    std::unique_ptr<SaveSlotMenuController> _saveSlotController;
    RoutineHandle _transitionRoutine, _googleCloudRefreshRoutine;
    Vector2 laidOutFor;
    bool _showingSlots = false, busy = false;
    int busyFrame = 0;                                 // the last one
    int _armedDeleteSlot = -1;                         // the card that is opened up
};
