/*
 * Builds the title screen in code and runs it: a moving picture behind, a menu and a slot screen
 * that share one canvas, and a black sheet for the change between them. Enabling the view prepares
 * the layers, builds once and subscribes to language, focus and sign-in; Update then follows the
 * size of the screen, moves the layers and handles the cancel key. _showingSlots tells which
 * screen is active, and _transitionRoutine blocks a second change during a fade. News of the
 * account passes to the cloud reader, whose progress refreshes the slots.
 */
#include "game/ui/title/MainMenuParallaxView.h"

#include "engine/Engine.h"
#include "engine/audio/SoundSource.h"
#include "engine/data/Log.h"
#include "engine/input/Controllers.h"
#include "engine/language/Language.h"
#include "engine/object/Describe.h"
#include "engine/render/Material.h"
#include "engine/render/Sprite.h"
#include "engine/time/Time.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "engine/ui/TermLabel.h"
#include "game/dialogs/core/Dialogs.h"
#include "game/interface/Themes.h"
#include "game/save/cloud/MyGooglePlayServices.h"
#include "game/save/records/PlayerData.h"
#include "game/sound/AudioManager.h"
#include "game/sound/SimpleAudioEvent.h"
#include "game/ui/title/MenuVisuals.h"
#include "game/ui/title/SaveSlotMenuController.h"

DESCRIBE_ENUM(MenuSpacingMode, Auto, Desktop, Mobile)
DESCRIBE(MainMenuParallaxView, gameplayBootstrapScene, screenTransitionDuration, selectionSound, clickSound, audioSourceGroup,
         selectionVolume, clickVolume, menuFontTerm, parallaxLayers, movementMultiplier, smoothing, useLayeredPsdArtwork,
         layeredPsdResourcePath, layeredPsdDocumentSize, psdBackgroundLayerName, psdForegroundLayerName, psdCharacterLayerNames,
         useMobileTilt, mobileTiltSensitivity, mobileTiltDeadZone, mobileTiltRangeDegrees, swapMobileTiltAxes, invertMobileTiltX,
         invertMobileTiltY, menuButtonPrefab, continueIcon, settingsIcon, platformAchievementsIcon, platformLeaderboardsIcon,
         platformButtonSpacing, spacingMode, desktopVerticalSpread, mobileVerticalSpread, verticalEdgePadding, desktopButtonSpacing,
         mobileButtonSpacing, desktopLogoMenuSpacing, mobileLogoMenuSpacing, desktopMenuWidth, mobileMenuWidth, desktopMenuButtonHeight,
         mobileMenuButtonHeight, saveSlotPrefab, backButtonIcon, slotPictures, desktopSlotListWidth, mobileSlotListWidth,
         desktopSlotHeight, mobileSlotHeight, desktopSlotSpacing, mobileSlotSpacing, ShowSaveSlots, ShowMainMenu, HandleBackButton)

// --- Life

void MainMenuParallaxView::OnCreate() {
    // The functions below capture this reference and run long after the method has ended. That
    // works because it names a member of the view, which also owns the controller.
    GooglePlaySaveSlotReader& cloud = _googleCloudReader;
    _saveSlotController = std::make_unique<SaveSlotMenuController>(
        gameplayBootstrapScene, [&cloud](int slot) { return cloud.GetCloudData(slot); },
        [&cloud](int slot) { return cloud.HasCloudValue(slot); }, [&cloud](int slot) { return cloud.GetReadError(slot); },
        [&cloud](int slot) { return cloud.IsReadCompleted(slot); }, [&cloud] { return cloud.IsAuthenticated; },
        [] {
            if (MyGooglePlayServices::instance) MyGooglePlayServices::instance->AuthAllways();
        },
        [&cloud](int slot) { cloud.ForgetSlot(slot); },
        [this] {
            // A hidden view skips this; OnEnable refreshes the slots anyway.
            if (ActiveAndEnabled()) RefreshSaveSlotState();
        });
}

void MainMenuParallaxView::OnEnable() {
    InitializeMobileTiltSensor();
    // Has to precede the building, which makes layers from this list and keeps pointers into it.
    EnsureDefaultLayerSettings();
    EnsureBuilt();
    // The screen may have changed its shape while the view was disabled.
    if (_previewRoot) ApplyResponsiveLayout();
    Language::changed.Add(this, &MainMenuParallaxView::RefreshSaveSlotState);
    Engine::focusChanged.Add(this, &MainMenuParallaxView::OnFocusChanged);
    MyGooglePlayServices::AuthenticationChanged.Add(this, &MainMenuParallaxView::OnAuthentication);
    // Comes after subscribing, so that an answer of a newly made service isn't missed. One that
    // had finished before is asked directly.
    EnsureGooglePlayServices();
    RefreshSaveSlotState();
}

void MainMenuParallaxView::OnDisable() {
    Language::changed.Remove(this, &MainMenuParallaxView::RefreshSaveSlotState);
    Engine::focusChanged.Remove(this, &MainMenuParallaxView::OnFocusChanged);
    MyGooglePlayServices::AuthenticationChanged.Remove(this, &MainMenuParallaxView::OnAuthentication);
    // A reading under way notices the new number at its next check and ends, without writing or
    // reporting any more.
    _googleCloudReader.CancelPendingReads();
}

void MainMenuParallaxView::OnFocusChanged(bool focused) {
    if (focused) InitializeMobileTiltSensor();
}

void MainMenuParallaxView::Update() {
    // Tried again in each frame, because BuildPreview gives up as long as the logo's sprite
    // doesn't exist.
    EnsureBuilt();
    if (!_previewRoot) return;
    bool turned = _lastScreenWidth != Screen::width || _lastScreenHeight != Screen::height;
    // Compares squares, so the view must differ by more than half a unit: 0.4 is ignored, 0.6 lays
    // everything out anew.
    if (turned || (GetParallaxViewportSize() - _lastParallaxViewportSize).LengthSquared() > 0.25f) ApplyResponsiveLayout();
    MoveLayers();
    ShowSelectionToGamepads();

    const InputPlayer* player = Controllers::Player(0);
    if (!player || !player->WentDown("UICancel")) return;
    // A dialog in front takes the key.
    Ref<Object> within = _showingSlots ? _backButton->object : _menuCustomButtons[SettingsButtonIndex]->object;
    // A button of the current screen serves as the probe: if it can't be reached, something lies
    // over it.
    Ref<Button> inFront = within->GetBelow<Button>();
    if (!inFront || !EventSystem::Reachable(*inFront)) return;
    // Stands before the question for the phone, so the key leads back from the slots there too.
    if (_showingSlots) return HandleBackButton();
    if (Engine::IsPhone()) return;   // the system closes games there
    // "No" is both the default and the cancel answer, so leaving the game takes a deliberate
    // choice.
    Dialogs::Create("quit")
        .Title(Language::Text("Quit"))
        .Text(Language::Text("Are you sure?"))
        .Button("yes", Language::Text("Yes"), Engine::Quit)
        .Button("no", Language::Text("No"), {}, DialogButtonStyle::Cancel)
        .DefaultButton("no")
        .CancelButton("no")
        .Show();
}

// --- What it is made of

void MainMenuParallaxView::EnsureBuilt() {
    if (!_previewRoot) BuildPreview();
}

Ref<RectTransform> MainMenuParallaxView::CreateRect(const std::string& name, Ref<Object> parent) {
    Ref<RectTransform> rect = RectTransform::Create(name, parent);
    // Children take over the parent's layer, so the parent must exist.
    rect->object->layer = parent->layer;
    return rect;
}

void MainMenuParallaxView::BuildPreview() {
    constexpr const char* LogoPath = "MainMenuParallax/Logo_Gry";
    // Leaves before anything is created, so _previewRoot stays empty and the next attempt starts
    // afresh.
    if (!Sprite::Exists(LogoPath)) return Log::Warning("Main menu preview is waiting for its sprites to finish importing.", this);

    _previewRoot = CreateRect(PreviewRootName, object)->object;
    // Off until the canvas has its order and reference size, so that it doesn't become active with
    // other values.
    _previewRoot->SetActive(false);
    Ref<Canvas> canvas = _previewRoot->Add<Canvas>();
    canvas->order = 500;
    canvas->referenceSize = {1920, 1080};
    canvas->match = 0.5f;
    _previewRoot->SetActive(true);

    auto stretched = [](const std::string& name, const Ref<Object>& parent) {
        Ref<RectTransform> rect = CreateRect(name, parent);
        rect->Stretch();
        return rect;
    };
    CreateParallaxLayers(stretched("ParallaxLayers", _previewRoot));

    Ref<Object> interface = stretched("Interface", _previewRoot)->object;
    _logo = CreateRect("Logo", interface);
    Ref<Picture> logo = _logo->object->Add<Picture>();
    logo->SetSprite(Sprite::Load(LogoPath));
    logo->SetKeepsAspect(true);
    logo->pointerTarget = false;
    logo->SetMaterial(Assets::Find<Material>("MainMenuParallax/LogoShimmer"));
    _logoGroup = _logo->object->Add<OpacityGroup>();

    _menu = CreateRect("Menu", interface);
    _menuGroup = _menu->object->Add<OpacityGroup>();
    CreateMenuButtons();
    // Empty if the template for the buttons is missing.
    if (_menuCustomButtons[0]) canvas->firstSelected = _menuCustomButtons[0]->_button;

    _slotGroup = stretched("SaveSlots", interface)->object->Add<OpacityGroup>();
    BuildSlotScreenContents();
    CreateFadeOverlay();
    // The scene may have brought one along; only without it does the title make its own.
    if (!EventSystem::Current()) CreateRect("EventSystem", _previewRoot)->object->Add<EventSystem>();
    // Sizes the menu, the slot screen and the layers, so all of them must have been built by now.
    ApplyResponsiveLayout();
    SetScreenImmediate(false);
}

void MainMenuParallaxView::CreateFadeOverlay() {
    Ref<RectTransform> overlay = CreateRect("ScreenFade", _previewRoot);
    overlay->Stretch();
    overlay->object->Add<Picture>()->SetColor(Color::Black);
    _fadeGroup = overlay->object->Add<OpacityGroup>();
    _fadeGroup->SetAlpha(0);
    _fadeGroup->SetInteractable(false);
    // Starts invisible and lets pointers through; FadeOverlay makes it a barrier while it runs.
    _fadeGroup->SetBlocksPointers(false);
}

// --- The two screens

void MainMenuParallaxView::SetCanvasGroupState(OpacityGroup& group, bool visible) {
    group.SetAlpha(visible ? 1 : 0);
    group.SetInteractable(visible);
    group.SetBlocksPointers(visible);
}

void MainMenuParallaxView::SetScreenImmediate(bool showSlots) {
    // Comes with the change itself, since SetInputEnabled reads it to decide which screen may
    // react.
    _showingSlots = showSlots;
    SetCanvasGroupState(*_logoGroup, !showSlots);
    SetCanvasGroupState(*_menuGroup, !showSlots);
    SetCanvasGroupState(*_slotGroup, showSlots);
    ApplyParallaxScreenVariant(showSlots);
    if (!showSlots) return;
    // The slots appear one after the other: the third begins after 0.11 seconds.
    for (size_t i = 0; i < _slots.size(); ++i) PlayReveal(_slots[i].button, static_cast<float>(i) * 0.055f);
}

// Enables the current screen only; the other one stays shut either way. The logo has nothing to
// press, so just its blocking of pointers is switched.
void MainMenuParallaxView::SetInputEnabled(bool enabled) {
    bool menu = enabled && !_showingSlots, slots = enabled && _showingSlots;
    _logoGroup->SetBlocksPointers(menu);
    _menuGroup->SetInteractable(menu);
    _menuGroup->SetBlocksPointers(menu);
    _slotGroup->SetInteractable(slots);
    _slotGroup->SetBlocksPointers(slots);
}

void MainMenuParallaxView::ShowSaveSlots() {
    if (_showingSlots || _transitionRoutine) return;
    // A deletion that was armed on an earlier visit must not still be armed now.
    _armedDeleteSlot = -1;
    // Done before the fade, so the slots are up to date when they come into view.
    RefreshSaveSlotState();
    StartScreenTransition(true);
}

void MainMenuParallaxView::ShowMainMenu() {
    if (_showingSlots && !_transitionRoutine) StartScreenTransition(false);
}

void MainMenuParallaxView::HandleBackButton() {
    PlayClickSound();
    ShowMainMenu();
}

void MainMenuParallaxView::StartScreenTransition(bool showSlots) { _transitionRoutine = StartRoutine(TransitionScreen(showSlots)); }

Routine MainMenuParallaxView::TransitionScreen(bool showSlots) {
    SetInputEnabled(false);
    // Each of the two fades gets half the time, but at least 0.05 seconds: 0.4 gives 0.2 each,
    // 0.06 gives 0.05 each.
    float half = std::max(screenTransitionDuration / 2, 0.05f);
    co_await FadeOverlay(0, 1, half);
    // Swapped while the sheet is fully black, so the jump isn't seen.
    SetScreenImmediate(showSlots);
    co_await FadeOverlay(1, 0, half);
    // Only now, with _showingSlots already changed, does this open the new screen.
    SetInputEnabled(true);
    Ref<Button> first = showSlots ? _slots[static_cast<size_t>(SaveSlotService::ActiveSlotIndex())].button : _menuCustomButtons[0]->_button;   // the game he played last
    _previewRoot->Get<Canvas>()->firstSelected = first;
    SelectForKeys(first->object);
}

Routine MainMenuParallaxView::FadeOverlay(float from, float to, float duration) {
    _fadeGroup->SetBlocksPointers(true);
    for (float elapsed = 0; elapsed < duration; elapsed += Time::RealDelta()) {
        float t = elapsed / duration;
        // Starts and ends gently: after a quarter of the time only about 16% of the way is done,
        // after half of it 50%.
        _fadeGroup->SetAlpha(Lerp(from, to, t * t * (3 - 2 * t)));
        co_await NextFrame();
    }
    // The loop ends without reaching t = 1, so the final value is set here.
    _fadeGroup->SetAlpha(to);
    // A black sheet keeps catching pointers, which covers the moment between the two fades; a
    // clear one lets them through again.
    _fadeGroup->SetBlocksPointers(to > 0.001f);
}

// After mouse or finger nothing is selected: what they pressed may be hidden now, and arrow keys would start from there.
void MainMenuParallaxView::SelectForKeys(const Ref<Object>& control) const {
    if (Ref<EventSystem> events = EventSystem::Current()) events->Select(EventSystem::KeysInUse() ? control : nullptr);
}

// Whoever has a gamepad sees where he is before he has pressed anything.
void MainMenuParallaxView::ShowSelectionToGamepads() {
    const Ref<EventSystem> events = EventSystem::Current();
    // With the last gamepad gone, the next one to be connected is greeted anew.
    if (Controllers::Joysticks().empty()) _gamepadMet = false;
    if (_gamepadMet || !events || _transitionRoutine || Controllers::Joysticks().empty()) return;
    if (!events->Selected()) events->SelectFirst();
    // Nothing could be selected yet, so _gamepadMet stays false and the next frame tries again.
    if (!events->Selected()) return;
    _gamepadMet = true;
    EventSystem::ExpectKeys();
    // Selects the same control once more, now that keys are expected, as the first selection was
    // made before that.
    events->Select(events->Selected());
}

// --- Sounds and texts

void MainMenuParallaxView::PlayMenuSound(const Ref<SimpleAudioEvent>& audioEvent, float volume) {
    if (!audioEvent) return;
    // The group is forced into 1 to 4, so 0 becomes 1 and 7 becomes 4. Without an AudioManager the
    // view plays through a source on its own object, made at the first need.
    if (AudioManager::instance) return audioEvent->Play(Clamp(audioSourceGroup, 1, 4), volume);
    if (!_menuAudioSource) _menuAudioSource = object->GetOrAdd<SoundSource>();
    audioEvent->PlayTest(_menuAudioSource, volume);
}

std::function<void()> MainMenuParallaxView::PlaySelectionSound() {
    // Reads sound and volume when it is called, so later changes to these fields still count.
    return [this] { PlayMenuSound(selectionSound, selectionVolume); };
}

std::string MainMenuParallaxView::LocalizedUpper(const std::string& term) {
    std::string text = Language::Text(term);
    // A term without a translation is shown itself, so a button isn't left blank.
    return UpperCase(IsBlank(text) ? term : text);
}

void MainMenuParallaxView::ConfigureLocalizedText(const Ref<Label>& label, const std::string& term) const {
    if (!label) return;
    Ref<TermLabel> binding = label->object->GetOrAdd<TermLabel>();
    binding->fontTerm = menuFontTerm;
    binding->SetTerm(term);
    // Every term but "-" is shown in capitals, also after the language has changed.
    if (term != "-") label->SetUpperCase(true);
}

// --- The player's account

void MainMenuParallaxView::EnsureGooglePlayServices() {
    if (!MyGooglePlayServices::instance) {
        Object::Create("[Google Play Services]")->Add<MyGooglePlayServices>();   // signs in, and tells
        return;
    }
    MyGooglePlayServices& services = *MyGooglePlayServices::instance;
    bool signedIn = services.isSignedIn();
    // Passes on a known result at once. While signing in is still under way nothing happens here,
    // and AuthenticationChanged brings the answer.
    if (signedIn || services.AuthenticationFinished()) HandleGoogleAuthenticationChanged(signedIn);
}

Task<> MainMenuParallaxView::HandleGoogleAuthenticationChanged(bool authenticated) {
    _googleCloudReader.SetAuthentication(authenticated);
    RefreshSaveSlotState();
    if (!authenticated) co_return;
    // Pending deletions go first, so that the reading afterwards finds their state settled as far
    // as possible; slots still waiting for deletion are skipped by RefreshAll.
    co_await _saveSlotController->RetryPendingCloudDeletionsAsync();
    // Checked after the wait, since the view may have been disabled meanwhile or another call may
    // have started a reading. Only one is kept going at a time.
    if (!_googleCloudRefreshRoutine && ActiveAndEnabled()) {
        _googleCloudRefreshRoutine = StartRoutine(_googleCloudReader.RefreshAll([this] { RefreshSaveSlotState(); }));
    }
}
