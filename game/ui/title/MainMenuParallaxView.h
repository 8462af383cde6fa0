#pragma once

#include <array>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/math/Matrix.h"
#include "engine/math/Rect.h"
#include "engine/object/Component.h"
#include "engine/time/Task.h"
#include "engine/window/Screen.h"
#include "game/ui/title/GooglePlaySaveSlotReader.h"
#include "game/ui/title/ParallaxLayerSettings.h"
#include "game/ui/title/SlotPictures.h"

class Button;
class ColumnLayout;
class CustomButton;
class Label;
class LayoutElement;
class MainMenuSlotVisual;
class OpacityGroup;
class Picture;
class RectTransform;
class RowLayout;
class SaveSlotMenuController;
class SimpleAudioEvent;
class SoundSource;
class SpriteRenderer;

enum class MenuSpacingMode { Auto, Desktop, Mobile };   // Auto: as the screen's shape asks

// The title screen, built when it appears: a picture in layers that drift with the pointer or the tilt of the phone, the
// logo, the menu, and behind its first button the saved games. It changes between the two screens through black.
class MainMenuParallaxView : public Component {
public:
    static constexpr const char* PreviewRootName = "__GeneratedMainMenuPreview";

    // --- Lengths are canvas units; the screen counts as 1920 by 1080.
    std::string gameplayBootstrapScene = "Loading";
    float screenTransitionDuration = 0.58f;   // s of real time, there and back
    Ref<SimpleAudioEvent> selectionSound, clickSound;
    int audioSourceGroup = 1;   // pool of the audio service
    float selectionVolume = 0.72f, clickVolume = 0.9f;
    std::string menuFontTerm = "Lilita_One_UI";

    // The picture, back to front
    std::vector<ParallaxLayerSettings> parallaxLayers;   // none: stars, cave, crew and foreground
    float movementMultiplier = 1;
    float smoothing = 7;   // 1/s
    bool useLayeredPsdArtwork = true;
    std::string layeredPsdResourcePath = "MainMenuParallax/PSD-paralaxa/startowa_warstwy";   // a template
    Vector2 layeredPsdDocumentSize{2690, 1564};                                              // pixels; as wide as its background
    std::string psdBackgroundLayerName = "tlo_paralaksa", psdForegroundLayerName = "Front";
    std::vector<std::string> psdCharacterLayerNames{"ludek3", "ludek1", "skalka"};

    // On phones its tilt takes the place of the pointer
    bool useMobileTilt = true;
    float mobileTiltSensitivity = 2;
    float mobileTiltDeadZone = 0.025f;   // of the whole way
    float mobileTiltRangeDegrees = 18;   // for the whole way, before the sensitivity
    bool swapMobileTiltAxes = true, invertMobileTiltX = false, invertMobileTiltY = false;

    // The menu
    Ref<CustomButton> menuButtonPrefab;
    Ref<Sprite> continueIcon, settingsIcon, platformAchievementsIcon, platformLeaderboardsIcon;
    float platformButtonSpacing = 20;
    MenuSpacingMode spacingMode = MenuSpacingMode::Auto;
    float desktopVerticalSpread = 0.12f, mobileVerticalSpread = 0.85f;   // part of the spare height that gaps get
    float verticalEdgePadding = 48;
    float desktopButtonSpacing = 4, mobileButtonSpacing = 30;
    float desktopLogoMenuSpacing = 24, mobileLogoMenuSpacing = 100;
    float desktopMenuWidth = 500, mobileMenuWidth = 540;
    float desktopMenuButtonHeight = 82, mobileMenuButtonHeight = 92;

    // The saved games
    Ref<RectTransform> saveSlotPrefab;
    Ref<Sprite> backButtonIcon;              // where the buttons' theme has none
    std::vector<Ref<Sprite>> slotPictures;
    float desktopSlotListWidth = 700, mobileSlotListWidth = 920;
    float desktopSlotHeight = 138, mobileSlotHeight = 174;
    float desktopSlotSpacing = 22, mobileSlotSpacing = 16;

    void ShowSaveSlots();
    void ShowMainMenu();
    void HandleBackButton();
    void RefreshSaveSlotState();   // the cards anew, and the first button

    void OnCreate();
    void OnEnable();
    void Update();
    void OnDisable();

    // --- Reading the sensors of a phone (MainMenuTilt.cpp)
    static float ApplyDeadZone(float value, float deadZone);
    static Vector2 RemapSensorAxesToScreen(Vector2 deviceAxes);
    static Vector2 RemapRotationToScreen(Vector3 deviceRotation);
    static Quaternion ConvertGyroscopeAttitude(const Quaternion& attitude);

private:
    // --- The screens and what happens between them (MainMenuParallaxView.cpp)
    void EnsureBuilt();
    void BuildPreview();
    static Ref<RectTransform> CreateRect(const std::string& name, Ref<Object> parent);
    static void SetCanvasGroupState(OpacityGroup& group, bool visible);
    void CreateFadeOverlay();
    void SetScreenImmediate(bool showSlots);
    void SetInputEnabled(bool enabled);
    void StartScreenTransition(bool showSlots);
    Routine TransitionScreen(bool showSlots);
    Routine FadeOverlay(float from, float to, float duration);
    void SelectForKeys(const Ref<Object>& control) const;
    void ShowSelectionToGamepads();
    bool _gamepadMet = false;
    void OnFocusChanged(bool focused);

    void PlayMenuSound(const Ref<SimpleAudioEvent>& audioEvent, float volume);
    void PlayClickSound() { PlayMenuSound(clickSound, clickVolume); }
    std::function<void()> PlaySelectionSound();
    static std::string LocalizedUpper(const std::string& term);
    void ConfigureLocalizedText(const Ref<Label>& label, const std::string& term) const;
    void ConfigureLocalizedFont(const Ref<Label>& label) const { ConfigureLocalizedText(label, "-"); }

    void EnsureGooglePlayServices();
    void OnAuthentication(bool authenticated) { HandleGoogleAuthenticationChanged(authenticated); }
    Task<> HandleGoogleAuthenticationChanged(bool authenticated);

    // --- The picture (MainMenuLayers.cpp)
    struct Layer {
        Ref<RectTransform> rect;
        ParallaxLayerSettings* settings;
        Vector2 rest;   // its place while nothing moves it
    };
    struct PsdDocument {
        Ref<Object> source;
        Vector2 origin, size;   // its lower left corner in the source, and how large it is there
    };
    void EnsureDefaultLayerSettings();
    void CreateParallaxLayers(const Ref<RectTransform>& parent);
    bool TryCreatePsdArtwork(const Ref<Object>& artwork, const ParallaxLayerSettings& settings);
    std::vector<Ref<SpriteRenderer>> FindPsdRenderers(const ParallaxLayerSettings& settings);
    bool RendererBelongsToPlane(const std::string& name, PsdArtworkPlane plane) const;
    const PsdDocument& LoadLayeredPsdSource();
    void CreatePsdImage(const Ref<Object>& artwork, const SpriteRenderer& renderer, const std::string& name);
    void ApplyParallaxScreenVariant(bool showingSaveSlots);
    void ApplyLayerSizing();
    Vector2 GetLayerMovementMargin(const ParallaxLayerSettings& settings) const;
    Rect GetLayerCoverageRect(const Layer& layer) const;
    Vector2 GetLayerRestPosition(const Layer& layer) const;
    Vector2 GetParallaxViewportSize() const;
    void MoveLayers();

    // --- Pointer and tilt (MainMenuTilt.cpp)
    Vector2 ReadParallaxInput();
    Vector2 ReadMobileTilt();
    Vector2 ReadAccelerometerTilt();
    Vector2 ReadGyroscopeTilt();
    void InitializeMobileTiltSensor();
    void ResetMobileTiltCalibration();

    // --- The menu (MainMenuButtons.cpp)
    static constexpr int ContinueButtonIndex = 0, SettingsButtonIndex = 1, AchievementsButtonIndex = 2, LeaderboardsButtonIndex = 3;
    void CreateMenuButtons();
    void ConfigureMenuButton(CustomButton& button, int index);
    Ref<CustomButton> InstantiateMenuButtonPrefab(const std::string& name, const Ref<Object>& parent) const;
    void ConfigureButtonText(CustomButton& button, const std::string& term, float size, float smallest, float largest);
    void HandleMainMenuButton(int buttonIndex);
    void ApplyResponsiveLayout();
    static void ApplyPlatformIconSize(CustomButton& button, float buttonHeight);

    // --- The saved games (MainMenuSlots.cpp)
    struct SlotCard {
        Ref<Object> object;
        Ref<Button> button, more, remove;
        Ref<Label> title, subtitle, icon;
        Ref<Picture> moreFrame, picture;
        Ref<LayoutElement> layoutElement;
    };
    void BuildSlotScreenContents();
    void CreateSaveSlot(int index);
    void ConfigureSlotMoreButton(SlotCard& card, int index);
    void ConfigureSlotDeleteButton(SlotCard& card, int index);
    void ConfigureBackButton();
    void ApplySlotScreenLayout(bool mobile);
    void MakeRoomForBin();
    void ShowCard(int slot);
    static void PlayReveal(const Ref<Component>& part, float delay);
    Task<> HandleSaveSlotVisualClick(int slotIndex);
    void HandleSlotMoreClick(int slotIndex);
    Task<> HandleDeleteSaveSlotClick(int slotIndex);
    Task<> HandleRenameSaveSlotClick(int slotIndex);

    Ref<Object> _previewRoot;
    Ref<RectTransform> _logo, _menu;
    Ref<OpacityGroup> _logoGroup, _menuGroup, _slotGroup, _fadeGroup;
    Ref<SoundSource> _menuAudioSource;   // where there is no audio service
    RoutineHandle _transitionRoutine, _googleCloudRefreshRoutine;
    bool _showingSlots = false;
    std::unique_ptr<SaveSlotMenuController> _saveSlotController;
    GooglePlaySaveSlotReader _googleCloudReader;

    std::vector<Layer> _layers;
    PsdDocument _layeredPsdSource;
    Vector2 _smoothedPointer, _lastParallaxViewportSize;
    int _lastScreenWidth = 0, _lastScreenHeight = 0;

    // How the phone is held when the picture is at rest.
    bool _mobileTiltCalibrated = false, _mobileAttitudeCalibrated = false;
    Vector2 _mobileTiltNeutral;
    Quaternion _mobileAttitudeNeutral;
    double _mobileSensorStartedAt = 0;   // s of real time
    ScreenOrientation _mobileSensorOrientation = ScreenOrientation::Portrait;

    Ref<ColumnLayout> _menuLayout;
    Ref<RowLayout> _platformButtonsLayout;
    Ref<LayoutElement> _platformButtonsRowElement;
    std::array<Ref<CustomButton>, 4> _menuCustomButtons;

    std::array<SlotCard, SaveSlotService::SlotCount> _slots;
    Ref<RectTransform> _slotTitle, _slotList, _backButton;
    Ref<Label> _slotTitleLabel;
    Ref<ColumnLayout> _slotLayout;
    SlotPictures _slotArtwork;
    float _roomForBin = 0;       // canvas units
    int _armedDeleteSlot = -1;   // the card that shows how to rename and delete it
    bool _renamingSlot = false;
};
