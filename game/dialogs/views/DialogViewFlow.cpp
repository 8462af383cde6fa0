/*
 * Carries a dialog from request to screen and off again. Show, ShowEmbedded and ShowPreview store
 * the request and let Fill build the content; Refresh does so for a dialog already open. Escape,
 * backdrop, auto-close timer and button actions meet in RequestClose, which hands the reason to
 * the owner's callback. Hide locks the panel, and FinishHide, at once or after an animation,
 * clears the state. Animations, selection and auto-close are routines over several frames, so they
 * coordinate through currentRequest, inputLocked and isClosing.
 */
#include <algorithm>

#include "engine/audio/SoundSource.h"
#include "engine/data/Text.h"
#include "engine/time/Time.h"
#include "engine/ui/EventSystem.h"
#include "game/dialogs/themes/DialogTheme.h"
#include "game/dialogs/views/DialogButtonView.h"
#include "game/dialogs/views/DialogMotion.h"
#include "game/dialogs/views/DialogNavigationUtility.h"
#include "game/dialogs/views/DialogView.h"

// How a dialog comes, is used and goes.

void DialogView::Fill(const Shared<DialogRequest>& request, bool resetScroll) {
    ConfigureHeader(*request);
    // Emptied before sections and buttons are built; emptied later, the registry would lose the
    // buttons registered in between.
    ResetActionButtons();
    BuildSections(request);
    BuildButtons(*request);
    ConfigureCloseButton(*request);
    ApplyPresentation(*request);
    ConfigureContentScrolling(*request, resetScroll);
}

// --- Show, refresh, hide

void DialogView::Begin(const Shared<DialogRequest>& request, CloseRequested onCloseRequested) {
    previewMode = false;
    // Saved tints go back before Fill, while the list still matches the controls in the panel.
    SetOpeningColorsPreserved(false);
    if (request->RequireChoice) DialogRules::RequireChoice(*request);
    currentRequest = request;
    closeRequested = std::move(onCloseRequested);
    isClosing = inputLocked = actionInProgress = false;
    lastCloseReason = DialogCloseReason::CancelledByCode;
    Fill(request, true);
}

// The root is active before measuring and selection, since IsShown is false without it. The
// selection may be scheduled before PlayOpenAnimation sets the lock, because its routine waits a
// frame before it looks at inputLocked.
void DialogView::Show(Shared<DialogRequest> request, CloseRequested onCloseRequested) {
    FollowTheme();
    Begin(request, std::move(onCloseRequested));
    ConfigureBackdropClicks();
    visualRoot->SetActive(true);
    RefreshPreferredSize();
    if (request->BlockRaycasts) {
        DialogNavigationUtility::EnsureEventSystem(object);
        ScheduleInitialSelection();
    }
    PlaySound(theme->OpenSound);
    PlayOpenAnimation();
    RestartAutoClose();
}

// Touches no backdrop, as a card has none. Sound, animation, auto-close and initial selection are
// left out too, so the panel goes straight to its full pose.
void DialogView::ShowEmbedded(Shared<DialogRequest> request, CloseRequested onCloseRequested) {
    Begin(request, std::move(onCloseRequested));
    object->SetActive(true);
    RefreshPreferredSize();
    DialogMotion::ApplyFullPose(*panel, panelCanvasGroup);
}

void DialogView::ShowPreview(Shared<DialogRequest> request) {
    // Checked before the first change of state, so a refused preview leaves the view as it was.
    for (const Section& section : request->Sections) {
        if (section && section->Prefab)
            throw std::logic_error("Prefab sections require a separately audited isolated preview.");
    }
    // While this is set, RequestClose, RunButtonActionAsync, Update and PlaySound do nothing.
    previewMode = true;
    if (request->RequireChoice) DialogRules::RequireChoice(*request);
    currentRequest = request;
    closeRequested = nullptr;
    lastCloseReason = DialogCloseReason::CancelledByCode;
    isClosing = false;
    Fill(request, false);
    if (backdropButton) {
        backdropButton->clicked.RemoveAllCode();
        backdropButton->SetInteractable(false);
        backdropCanvasGroup->SetAlpha(1);
    }
    inputLocked = true;
    panelCanvasGroup->SetInteractable(false);
    panelCanvasGroup->SetBlocksPointers(false);
    closeButton->SetInteractable(false);
    visualRoot->SetActive(true);
    RefreshPreferredSize();
    DialogMotion::ApplyFullPose(*panel, panelCanvasGroup);
}

// Returns false, with nothing changed, for a null request, a card, or a dialog that is hidden or
// closing. Otherwise the content is rebuilt in place: the owner's callback and a running animation
// or action are kept, while the auto-close delay starts over.
bool DialogView::Refresh(Shared<DialogRequest> request) {
    if (!request || embedded || !IsShown()) return false;
    if (previewMode) {
        ShowPreview(request);
        return true;
    }
    // True while the opening animation holds the lock. A lock held by an action does not count, so
    // the tints are then left alone.
    bool opening = inputLocked && animationRoutine.Running() && !actionInProgress;
    SetOpeningColorsPreserved(false);
    if (request->RequireChoice) DialogRules::RequireChoice(*request);
    currentRequest = request;
    selectionRoutine.Stop();
    autoCloseRoutine.Stop();
    // The rebuild replaces controls, so the selection is kept as a path. An empty result does not
    // overwrite an older path: when a second refresh comes before the selection routine has run,
    // the first path is still wanted.
    if (std::string place = PlaceOfSelection(); !place.empty()) selectedBefore = place;
    FollowTheme();
    Fill(request, false);
    if (opening) SetOpeningColorsPreserved(true);
    ConfigureBackdropClicks();
    RefreshPreferredSize();
    if (request->BlockRaycasts) {
        DialogNavigationUtility::EnsureEventSystem(object);
        ScheduleInitialSelection();
    }
    RestartAutoClose();
    return true;
}

void DialogView::ConfigureBackdropClicks() {
    // Cleared first because Refresh comes here again; otherwise handlers would pile up and one
    // click would ask several times.
    backdropButton->clicked.RemoveAllCode();
    bool closes = currentRequest->BlockRaycasts && currentRequest->Behavior->CloseOnBackdrop;
    backdropButton->SetInteractable(closes);
    if (closes) backdropButton->clicked.Add(this, [this] { RequestClose("", DialogCloseReason::Backdrop); });
}

void DialogView::Hide(std::function<void()> onHidden, bool animate) {
    autoCloseRoutine.Stop();
    selectionRoutine.Stop();
    backdropButton->clicked.RemoveAllCode();
    backdropButton->SetInteractable(false);
    inputLocked = true;
    panelCanvasGroup->SetInteractable(false);
    panelCanvasGroup->SetBlocksPointers(false);
    closeButton->clicked.RemoveAllCode();
    closeButton->SetInteractable(false);
    // RunButtonActionAsync has already played the button sound if a button closed the dialog, so
    // the close sound would be a second one.
    bool alreadySounded = lastCloseReason == DialogCloseReason::Button && theme->ButtonSound;
    if (!alreadySounded) PlaySound(theme->CloseSound);
    isClosing = true;

    bool animatePanel = theme->CloseAnimation != DialogCloseAnimation::None && theme->CloseDuration > 0;
    bool animateBackdrop = theme->AnimateBackdrop && theme->BackdropFadeDuration > 0;
    // On this path onHidden runs before Hide returns.
    if (!animate || !visualRoot->Active() || (!animatePanel && !animateBackdrop)) return FinishHide(onHidden);
    // The dialog may still be opening, and two routines would then write the same pose.
    animationRoutine.Stop();
    animationRoutine = StartRoutine(AnimateClose(std::move(onHidden)));
}

void DialogView::FinishHide(const std::function<void()>& onHidden) {
    animationRoutine.Stop();
    DialogMotion::ApplyFullPose(*panel, panelCanvasGroup);
    backdropCanvasGroup->SetAlpha(1);
    visualRoot->SetActive(false);
    SetOpeningColorsPreserved(false);
    currentRequest = nullptr;
    closeRequested = nullptr;
    ++showing;
    isClosing = inputLocked = actionInProgress = false;
    ExternalActionGateAcquire = nullptr;
    ExternalActionGateRelease = nullptr;
    // Called last, when the view is reset: the callback may show the next dialog here, and a reset
    // after it would wipe that one.
    if (onHidden) onHidden();
}

// --- Input

void DialogView::SetInteractionEnabled(bool enabled) {
    inputLocked = !enabled;
    // With BlockRaycasts off the panel takes no input even when unlocked. inputLocked still
    // becomes false, so Update can react to Escape.
    bool takesInput = enabled && (!currentRequest || currentRequest->BlockRaycasts);
    panelCanvasGroup->SetInteractable(takesInput);
    panelCanvasGroup->SetBlocksPointers(takesInput);
    if (!embedded)
        backdropButton->SetInteractable(takesInput && currentRequest && currentRequest->Behavior->CloseOnBackdrop);
}

// A panel that opens is locked, but must not look it.
void DialogView::SetOpeningColorsPreserved(bool preserve) {
    if (preserve) {
        for (const Ref<Control>& control : panel->object->GetAllBelow<Control>(true)) {
            // A control saved earlier now has its normal tint as the disabled one; saving it again
            // would lose the original. Controls that are off themselves keep their disabled look.
            bool saved = std::any_of(openingDisabledColors.begin(), openingDisabledColors.end(),
                                     [&](const auto& one) { return one.first == control; });
            if (!control->Interactable() || saved) continue;
            ControlColors colors = control->Colors();
            openingDisabledColors.emplace_back(control, colors.disabled);
            colors.disabled = colors.normal;
            control->SetColors(colors);
        }
        return;
    }
    for (const auto& [control, disabled] : std::exchange(openingDisabledColors, {})) {
        if (!control) continue;
        ControlColors colors = control->Colors();
        colors.disabled = disabled;
        control->SetColors(colors);
    }
}

void DialogView::Update() {
    if (embedded || previewMode || !currentRequest || inputLocked || !IsShown() ||
        !currentRequest->Behavior->CloseOnEscape)
        return;
    // The cancel button goes first, and if it could be clicked, its own action decides about
    // closing. Otherwise, for example with an empty CancelButtonId, the view itself asks to close.
    if (!DialogNavigationUtility::IsCancelPressedThisFrame() || TryInvokeCancelButton()) return;
    RequestClose("", currentRequest->ShowCloseButton ? DialogCloseReason::CloseButton : DialogCloseReason::Escape);
}

void DialogView::LateUpdate() {
    if (!embedded && currentRequest && visualRoot->Active() && !(safeArea->Size() == settledRoom))
        RefreshPreferredSize();
}

void DialogView::RequestClose(const std::string& buttonId, DialogCloseReason reason) {
    if (previewMode || !currentRequest || isClosing) return;
    // Recorded before the owner is asked, because Hide, which may run inside that call, chooses
    // its sound by it.
    lastCloseReason = reason;
    // Calls a copy, since the owner may hide the dialog during the call and FinishHide clears
    // closeRequested.
    if (CloseRequested ask = closeRequested) ask({currentRequest->Id, buttonId, reason});
}

void DialogView::PlaySound(const Ref<SoundClip>& clip) {
    if (!previewMode) PlayOnce(audioSource, *theme, clip);
}

// --- Movement, on real time

void DialogView::PlayOpenAnimation() {
    animationRoutine.Stop();
    DialogMotion::ApplyFullPose(*panel, panelCanvasGroup);
    backdropCanvasGroup->SetAlpha(1);
    bool animatePanel = theme->OpenAnimation != DialogOpenAnimation::None && theme->OpenDuration > 0;
    bool animateBackdrop = theme->AnimateBackdrop && theme->BackdropFadeDuration > 0;
    bool lock = theme->LockInputDuringAnimations && (animatePanel || animateBackdrop);
    // Tints are swapped before the lock, so that the controls do not turn to their disabled look
    // in between.
    SetOpeningColorsPreserved(lock);
    SetInteractionEnabled(!lock);
    if (animatePanel || animateBackdrop) animationRoutine = StartRoutine(AnimateOpen(animatePanel, animateBackdrop));
}

Routine DialogView::AnimateOpen(bool animatePanel, bool animateBackdrop) {
    // An animated part lasts at least 0.01 seconds, which keeps the divisors away from zero; a
    // part that is not animated gets 0 and is not divided by. With 0.3 for the panel and 0.2 for
    // the backdrop the loop runs to 0.3; at 0.15 the panel is at 0.5 of its time, the backdrop at
    // 0.75.
    float panelTime = animatePanel ? std::max(0.01f, theme->OpenDuration) : 0;
    float backdropTime = animateBackdrop ? std::max(0.01f, theme->BackdropFadeDuration) : 0;
    float startRotation = DialogMotion::InitialOpenAngle(*theme);
    panelCanvasGroup->SetAlpha(animatePanel && DialogMotion::OpensTransparent(*theme) ? 0 : 1);
    backdropCanvasGroup->SetAlpha(animateBackdrop ? 0 : 1);
    if (animatePanel) DialogMotion::ApplyInitialPose(*panel, *theme, startRotation);
    for (float elapsed = 0; elapsed < std::max(panelTime, backdropTime);) {
        elapsed += Time::RealDelta();
        if (animateBackdrop) backdropCanvasGroup->SetAlpha(DialogMotion::Smooth01(elapsed / backdropTime));
        if (animatePanel)
            DialogMotion::ApplyOpenPose(*panel, panelCanvasGroup, *theme, Clamp01(elapsed / panelTime), startRotation);
        co_await NextFrame();
    }
    DialogMotion::ApplyFullPose(*panel, panelCanvasGroup);
    backdropCanvasGroup->SetAlpha(1);
    animationRoutine = {};
    // Unlocked before the tints return, or the controls could flash in their disabled colors.
    if (!isClosing) SetInteractionEnabled(true);
    SetOpeningColorsPreserved(false);
}

Routine DialogView::AnimateClose(std::function<void()> onHidden) {
    bool animatePanel = theme->CloseAnimation != DialogCloseAnimation::None && theme->CloseDuration > 0;
    bool animateBackdrop = theme->AnimateBackdrop && theme->BackdropFadeDuration > 0;
    float panelTime = std::max(0.01f, theme->CloseDuration),
          backdropTime = std::max(0.01f, theme->BackdropFadeDuration);
    float duration = std::max(animatePanel ? panelTime : 0, animateBackdrop ? backdropTime : 0);
    // Starts from the present pose and opacity, so a dialog hidden while opening does not jump. A
    // backdrop at 0.6 is at 0.3 when the smoothed time is 0.5: 0.6 * (1 - 0.5).
    DialogMotion::Pose start = DialogMotion::Pose::Of(*panel, panelCanvasGroup);
    float backdropAlpha = backdropCanvasGroup->Alpha();
    if (!animatePanel) panelCanvasGroup->SetAlpha(0);
    for (float elapsed = 0; elapsed < duration;) {
        elapsed += Time::RealDelta();
        if (animatePanel) DialogMotion::ApplyClosePose(*panel, panelCanvasGroup, *theme, start, elapsed / panelTime);
        if (animateBackdrop)
            backdropCanvasGroup->SetAlpha(backdropAlpha * (1 - DialogMotion::Smooth01(elapsed / backdropTime)));
        co_await NextFrame();
    }
    // The handle is dropped first, so that the Stop in FinishHide does not hit this routine, which
    // is still running and owns onHidden.
    animationRoutine = {};
    FinishHide(onHidden);
}

void DialogView::RestartAutoClose() {
    autoCloseRoutine.Stop();
    float delay = currentRequest->Behavior->AutoCloseDelay;
    // Zero or less means no auto-close. The opening animation counts: a delay of 3 seconds with an
    // opening of 0.5 leaves 2.5 after it.
    if (delay > 0) autoCloseRoutine = StartRoutine(AutoClose(delay));
}

Routine DialogView::AutoClose(float seconds) {
    co_await RealSeconds(seconds);
    // Dropped before asking, as the owner's Hide stops autoCloseRoutine and would otherwise stop
    // the routine it is called from.
    autoCloseRoutine = {};
    RequestClose("", DialogCloseReason::AutoClose);
}

// --- Selection for keys and gamepads

void DialogView::ScheduleInitialSelection() {
    selectionRoutine.Stop();
    selectionRoutine = StartRoutine(SelectInitialNextFrame());
}

Routine DialogView::SelectInitialNextFrame() {
    // Waits at least one frame, then for as long as the lock lasts. A dialog that is hidden or
    // closing ends the wait too, and nothing is selected.
    do {
        co_await NextFrame();
    } while (inputLocked && IsShown());
    selectionRoutine = {};
    // Looks up the old path among the new controls. If that one is unusable, its siblings are
    // tried from the first on: with three children, the last one selected and off, the loop tries
    // 0, 1 and 2, then ends with null and the preferred control is taken.
    Ref<Object> wanted = selectedBefore.empty() ? nullptr : panel->object->FindChild(selectedBefore);
    selectedBefore.clear();
    auto usable = [](const Ref<Object>& object) {
        Ref<Control> control = object ? object->Get<Control>() : nullptr;
        return control && control->Usable();
    };
    // At the last option an arrow is off; then the other one.
    for (int i = 0; wanted && !usable(wanted); ++i)
        wanted = i < wanted->Parent()->ChildCount() ? wanted->Parent()->Child(i) : nullptr;
    if (IsShown()) DialogNavigationUtility::Select(wanted ? wanted : GetPreferredSelectableGameObject());
}

std::string DialogView::PlaceOfSelection() const {
    Ref<EventSystem> events = EventSystem::Current();
    Ref<Object> selected = events ? events->Selected() : nullptr;
    if (!selected || selected == panel->object || !selected->IsBelow(*panel->object)) return "";
    // Climbs from the selection and puts names in front, leaving out the panel: Next in Row in
    // Body gives "Body/Row/Next". The IsBelow test ensures that the climb meets the panel.
    std::string place = selected->name;
    for (Ref<Object> above = selected->Parent(); above != panel->object; above = above->Parent())
        place = above->name + "/" + place;
    return place;
}

// Tries the default button, then action buttons in order of registration, then other controls, and
// the close button last. A blank DefaultButtonId matches nothing, as blank ids are not registered.
Ref<Object> DialogView::GetPreferredSelectableGameObject() const {
    auto good = [](const Ref<Control>& control) {
        return control && control->object->Active() && control->Interactable() && control->takesKeys;
    };
    if (currentRequest) {
        auto chosen = actionButtons.find(currentRequest->DefaultButtonId);
        if (chosen != actionButtons.end() && good(chosen->second)) return chosen->second->object;
    }
    for (const Ref<Button>& button : actionButtonOrder) {
        if (good(button)) return button->object;
    }
    for (const Ref<Control>& control : panel->object->GetAllBelow<Control>()) {
        if (good(control) && control != closeButton) return control->object;
    }
    return good(closeButton) ? closeButton->object : nullptr;
}

bool DialogView::ContainsSelectable(const Ref<Object>& selected) const {
    return selected && selected->IsBelow(*object);
}

// --- Action buttons

void DialogView::ResetActionButtons() {
    actionButtons.clear();
    actionButtonOrder.clear();
}

void DialogView::RegisterActionButton(const DialogButtonSpec& spec, const Ref<DialogButtonView>& view) {
    if (!view || !view->UIButton()) return;
    actionButtonOrder.push_back(view->UIButton());
    // A button without an id can be selected but not invoked by id. For a repeated id the map
    // keeps the later button, while the list keeps both.
    if (!IsBlank(spec.Id)) actionButtons[spec.Id] = view->UIButton();
}

bool DialogView::TryInvokeActionButton(const std::string& buttonId) {
    auto found = actionButtons.find(buttonId);
    if (buttonId.empty() || found == actionButtons.end()) return false;
    const Ref<Button>& button = found->second;
    // A hidden or disabled button refuses, as it would a pointer. inputLocked is not tested here;
    // Update does that before it calls.
    if (!button || !button->object->Active() || !button->Interactable()) return false;
    button->clicked();
    return true;
}

bool DialogView::TryInvokeCancelButton() {
    return currentRequest && currentRequest->Behavior->CloseOnEscape &&
           TryInvokeActionButton(currentRequest->CancelButtonId);
}

// The returned function shares ownership of the spec but holds the view by plain pointer, so the
// view must outlive it.
std::function<Task<>()> DialogView::ActionOf(Shared<DialogButtonSpec> spec) {
    return [this, spec] { return RunButtonActionAsync(spec); };
}

// With SingleActionAtATime, the view's own flag and the group's gate are tested before anything
// changes, so a refused click has nothing to undo. Without it nothing is locked and actions may
// overlap.
Task<> DialogView::RunButtonActionAsync(Shared<DialogButtonSpec> spec) {
    if (previewMode || !currentRequest || isClosing) co_return;
    bool single = theme->SingleActionAtATime, gateHeld = false;
    // FinishHide raises this counter. An action begun at 4 that finds 5 after its wait neither
    // closes nor unlocks what is there now.
    int asked = showing;
    if (single) {
        if (actionInProgress) co_return;
        if (ExternalActionGateAcquire && !ExternalActionGateAcquire()) co_return;
        // Remembered for the release below, since FinishHide can clear the gate functions while
        // the action is awaited.
        gateHeld = static_cast<bool>(ExternalActionGateAcquire);
        actionInProgress = true;
        SetInteractionEnabled(false);
    }
    PlaySound(theme->ButtonSound);
    std::exception_ptr failure;
    try {
        // OnClickAsync wins when both callbacks are set; OnClick is then not called.
        if (spec->OnClickAsync)
            co_await DialogCallbackUtility::InvokeAsync(spec->OnClickAsync);
        else
            DialogCallbackUtility::Invoke(spec->OnClick);
    } catch (...) {
        // Held back so that the unlocking below still happens, then rethrown at the end. A failed
        // action does not close the dialog.
        failure = std::current_exception();
    }
    if (asked != showing) {
        // Its dialog was closed meanwhile; what is open now is none of its business.
    } else if (!failure && spec->CloseDialogOnClick) {
        // A lock taken above stays on, so there is no second click while the dialog goes;
        // FinishHide lifts it.
        RequestClose(spec->Id, DialogCloseReason::Button);
    } else if (single && object->Active()) {
        actionInProgress = false;
        if (gateHeld && ExternalActionGateRelease) ExternalActionGateRelease();
        if (!isClosing) SetInteractionEnabled(true);
    }
    if (failure) std::rethrow_exception(failure);
}
