#include "game/ui/title/MainMenuParallaxView.h"

#include "engine/input/Controllers.h"
#include "engine/language/Language.h"
#include "engine/object/Describe.h"
#include "engine/time/Time.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/TermLabel.h"
#include "game/flow/startup/MyGooglePlayServices.h"
#include "game/presentation/AudioEvent_.h"
#include "game/save/PlayerData.h"
#include "game/ui/SettingsDialogController.h"
#include "game/ui/title/ParallaxLayers.h"
#include "game/ui/title/SaveSlotCard.h"
#include "game/ui/title/SaveSlotMenuController.h"
#include "game/ui/title/SaveSlotMenuPresenter.h"
#include "game/ui/title/SaveSlotRenameDialog.h"

DESCRIBE(MainMenuParallaxView, gameplayBootstrapScene, screenTransitionDuration, selectionSound, clickSound, selectionVolume, clickVolume, Layers,
         Menu, SaveSlots, ScreenFade, Logo, Buttons, SlotPanel, FirstButton, FirstSelected, BackButton, Cards, ShowSaveSlots, HandleBackButton,
         ShowSettings, ShowAchievements, ShowLeaderboards, PlayClickSound, PlaySelectionSound)

// --- Life

void MainMenuParallaxView::OnCreate() {
    _saveSlotController = std::make_unique<SaveSlotMenuController>(gameplayBootstrapScene, _googleCloudReader, [this] { RefreshSaveSlotState(); });
    for (int slot = 0; slot < static_cast<int>(Cards.size()); ++slot) {
        SaveSlotCard& card = *Cards[static_cast<size_t>(slot)];
        card.chosen.Add([this, slot] { HandleSaveSlotVisualClick(slot); });
        card.opened.Add([this, slot] { HandleSlotMoreClick(slot); });
        card.renamed.Add([this, slot] { HandleRenameSaveSlotClick(slot); });
        card.deleted.Add([this, slot] { HandleDeleteSaveSlotClick(slot); });
    }
}

void MainMenuParallaxView::OnEnable() {
    SetScreenImmediate(false);
    ScreenFade->SetAlpha(0);
    ScreenFade->SetBlocksPointers(false);
    Language::changed.Add(this, &MainMenuParallaxView::RefreshSaveSlotState);
    MyGooglePlayServices::AuthenticationChanged.Add(this, &MainMenuParallaxView::OnAuthentication);
    EnsureGooglePlayServices();
    RefreshSaveSlotState();
}

void MainMenuParallaxView::OnDisable() {
    Language::changed.Remove(this, &MainMenuParallaxView::RefreshSaveSlotState);
    MyGooglePlayServices::AuthenticationChanged.Remove(this, &MainMenuParallaxView::OnAuthentication);
    _googleCloudReader.CancelPendingReads();
}

void MainMenuParallaxView::Update() {
    Vector2 view = RectTransform::Of(*object)->Size();
    if (view != laidOutFor) ApplyResponsiveLayout(laidOutFor = view);
    const InputPlayer* player = Controllers::Player(0);
    // The same press may just have closed a dialog.
    if (busy) busyFrame = Time::Frame();
    else if (_showingSlots && player && player->WentDown("UICancel") && Time::Frame() > busyFrame + 1) HandleBackButton();
}

// Beside the figures on a wide screen; above and below them on a tall one.
void MainMenuParallaxView::ApplyResponsiveLayout(Vector2 view) {
    constexpr float LogoHeight = 330.0f / 1030;   // of its width
    bool tall = view.x / view.y < 1.2f;
    float edge = tall ? 40 : 50;
    float width = tall ? view.x - 2 * edge : std::min(view.x * 0.56f, view.y);
    Logo->SetSizeDelta({width, width * LogoHeight});
    Logo->Pin(tall ? Vector2(0.5f, 1) : Vector2(0, 1), {tall ? 0 : edge - 26, tall ? -view.y * 0.06f : -24});
    Buttons->Pin(tall ? Vector2(0.5f, 0) : Vector2(0, 0), {tall ? 0 : edge + 18, tall ? view.y * 0.05f : view.y * 0.1f});
    Buttons->SetSizeDelta({tall ? std::min(view.x - 2 * edge, 560.0f) : 400, Buttons->SizeDelta().y});
    SlotPanel->SetSizeDelta({std::min(view.x - 2 * edge, 860.0f), SlotPanel->SizeDelta().y});
}

// --- The two screens

static void Switch(OpacityGroup& group, bool visible) {
    group.object->SetActive(visible);
    group.SetAlpha(visible ? 1 : 0);
}

void MainMenuParallaxView::SetScreenImmediate(bool showSlots) {
    _showingSlots = showSlots;
    Switch(*Menu, !showSlots);
    Switch(*SaveSlots, showSlots);
    Layers->ApplyParallaxScreenVariant(showSlots);
    SetInputEnabled(true);
    if (!showSlots) return;
    for (size_t i = 0; i < Cards.size(); ++i) Cards[i]->PlayReveal(static_cast<float>(i) * 0.055f);
}

void MainMenuParallaxView::SetInputEnabled(bool enabled) {
    for (const Ref<OpacityGroup>& group : {Menu, SaveSlots}) {
        group->SetInteractable(enabled);
        group->SetBlocksPointers(enabled);
    }
}

void MainMenuParallaxView::ShowSaveSlots() {
    PlayClickSound();
    StartScreenTransition(true);
}

void MainMenuParallaxView::HandleBackButton() {
    PlayClickSound();
    StartScreenTransition(false);
}

void MainMenuParallaxView::StartScreenTransition(bool showSlots) {
    if (!_transitionRoutine && showSlots != _showingSlots && !busy) _transitionRoutine = StartRoutine(TransitionScreen(showSlots));
}

Routine MainMenuParallaxView::TransitionScreen(bool showSlots) {
    SetInputEnabled(false);
    ScreenFade->SetBlocksPointers(true);
    float half = std::max(screenTransitionDuration / 2, 0.05f);
    co_await FadeOverlay(0, 1, half);
    _armedDeleteSlot = -1;
    SetScreenImmediate(showSlots);
    RefreshSaveSlotState();
    co_await FadeOverlay(1, 0, half);
    ScreenFade->SetBlocksPointers(false);
    if (Ref<EventSystem> events = EventSystem::Current(); events && EventSystem::KeysInUse()) {
        events->Select(showSlots ? Ref<Object>(Cards.front()->Choose->object) : FirstSelected);
    }
}

Routine MainMenuParallaxView::FadeOverlay(float from, float to, float duration) {
    for (float passed = 0; passed < duration; passed += Time::RealDelta()) {
        ScreenFade->SetAlpha(Lerp(from, to, passed / duration));
        co_await NextFrame();
    }
    ScreenFade->SetAlpha(to);
}

// --- The menu

void MainMenuParallaxView::PlayClickSound() {
    if (clickSound) clickSound->Play(1, clickVolume);
}
void MainMenuParallaxView::PlaySelectionSound() {
    if (selectionSound) selectionSound->Play(1, selectionVolume);
}

void MainMenuParallaxView::ShowSettings() {
    PlayClickSound();
    SettingsDialogController::Show();
}

void MainMenuParallaxView::ShowAchievements() {
    PlayClickSound();
    if (MyGooglePlayServices::instance) MyGooglePlayServices::instance->showAchievements();
}

void MainMenuParallaxView::ShowLeaderboards() {
    PlayClickSound();
    if (MyGooglePlayServices::instance) MyGooglePlayServices::instance->showLeaderboards();
}

// --- The saved games

bool MainMenuParallaxView::Holds(int slotIndex) const {
    auto copy = _googleCloudReader.State(slotIndex);
    return SaveSlotService::InspectSlot(slotIndex).Exists || copy == GooglePlaySaveSlotReader::CloudCopy::Readable ||
           copy == GooglePlaySaveSlotReader::CloudCopy::Unreadable;
}

void MainMenuParallaxView::RefreshSaveSlotState() {
    bool any = false;
    for (int slot = 0; slot < static_cast<int>(Cards.size()); ++slot) {
        Shared<PlayerData> copy = _googleCloudReader.GetCloudData(slot);
        bool holds = Holds(slot);
        any |= holds;
        bool unreadable = _googleCloudReader.State(slot) == GooglePlaySaveSlotReader::CloudCopy::Unreadable;
        Cards[static_cast<size_t>(slot)]->Show(
            SaveSlotMenuPresenter::Create(SaveSlotService::InspectSlot(slot), copy, copy || unreadable, _googleCloudReader.IsReadPending(slot)), !holds,
            holds && slot == _armedDeleteSlot);
    }
    FirstButton->SetTerm(any ? "CONTINUE" : "NEW GAME");
}

bool MainMenuParallaxView::Begin() {
    if (busy || _transitionRoutine) return false;
    PlayClickSound();
    return busy = true;
}

void MainMenuParallaxView::End() {
    busy = false;
    busyFrame = Time::Frame();
    if (ActiveAndEnabled()) RefreshSaveSlotState();
}

void MainMenuParallaxView::HandleSlotMoreClick(int slotIndex) {
    if (busy) return;
    PlayClickSound();
    _armedDeleteSlot = slotIndex;
    RefreshSaveSlotState();
    if (Ref<EventSystem> events = EventSystem::Current(); events && EventSystem::KeysInUse()) {
        events->Select(Cards[static_cast<size_t>(slotIndex)]->Rename->object);
    }
}

Task<> MainMenuParallaxView::HandleSaveSlotVisualClick(int slotIndex) {
    if (!Begin()) co_return;
    co_await _saveSlotController->SelectSlotAsync(slotIndex);
    End();
}

Task<> MainMenuParallaxView::HandleDeleteSaveSlotClick(int slotIndex) {
    if (!Begin()) co_return;
    co_await _saveSlotController->DeleteSlotAsync(slotIndex);
    _armedDeleteSlot = -1;
    End();
}

Task<> MainMenuParallaxView::HandleRenameSaveSlotClick(int slotIndex) {
    if (!Begin()) co_return;
    co_await SaveSlotRenameDialog::ShowAsync(slotIndex);
    _armedDeleteSlot = -1;
    End();
}

// --- Their copies in the cloud

void MainMenuParallaxView::EnsureGooglePlayServices() {
    if (!MyGooglePlayServices::instance) {
        Object::Create("[Google Play Services]")->Add<MyGooglePlayServices>();   // signs in, and tells
        return;
    }
    MyGooglePlayServices& services = *MyGooglePlayServices::instance;
    if (services.isSignedIn() || services.AuthenticationFinished()) HandleGoogleAuthenticationChanged(services.isSignedIn());
}

Task<> MainMenuParallaxView::HandleGoogleAuthenticationChanged(bool authenticated) {
    _googleCloudReader.SetAuthentication(authenticated);
    RefreshSaveSlotState();
    if (!authenticated) co_return;
    co_await _saveSlotController->RetryPendingCloudDeletionsAsync();
    if (!_googleCloudRefreshRoutine && ActiveAndEnabled()) {
        _googleCloudRefreshRoutine = StartRoutine(_googleCloudReader.RefreshAll([this] { RefreshSaveSlotState(); }));
    }
}
