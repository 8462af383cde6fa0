/*
 * Builds and runs a modal that holds several dialog cards in one row or one column. Show resets
 * the state, Place prepares the two layout roots, AddCard fills the active one, and
 * RefreshLayoutMode measures the cards to choose direction and scale. Closing takes two steps:
 * cards, backdrop, Escape and timer call RequestClose, which asks the owner, and the group goes
 * away once Hide is called, which ends in FinishHide at once or hands over to a closing routine.
 * The flags isClosing, inputLocked and actionGateHeld link these parts and decide whether input,
 * close requests and card actions still count.
 */
#include "game/dialogs/views/DialogGroupView.h"

#include <algorithm>

#include "engine/audio/SoundSource.h"
#include "engine/object/Describe.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Picture.h"
#include "game/dialogs/themes/DialogTheme.h"
#include "game/dialogs/views/DialogMotion.h"
#include "game/dialogs/views/DialogNavigationUtility.h"
#include "game/dialogs/views/DialogSizing.h"
#include "game/dialogs/views/DialogView.h"

DESCRIBE(DialogGroupView)

Ref<DialogGroupView> DialogGroupView::Create(Ref<Object> parent, Ref<DialogTheme> theme) {
    Ref<DialogGroupView> view =
        DialogView::CreateUIObject<DialogGroupView>("UniversalDialogGroupView", parent)->Get<DialogGroupView>();
    view->Build(theme);
    return view;
}

void DialogGroupView::Build(Ref<DialogTheme> withTheme) {
    theme = withTheme;
    audioSource = DialogView::AddAudio(*object);
    DialogView::SetStretch(object);
    Ref<Object> canvasObject = DialogView::CreateUIObject<Canvas>("Canvas", object);
    Ref<Canvas> canvas = canvasObject->Get<Canvas>();
    canvas->order = theme->SortingOrder;
    canvas->referenceSize = theme->ReferenceResolution;
    canvas->match = theme->MatchWidthOrHeight;
    DialogView::SetStretch(canvasObject);
    visualRoot = DialogView::CreateUIObject<>("VisualRoot", canvasObject);
    DialogView::SetStretch(visualRoot);

    Ref<Object> backdrop = DialogView::CreateUIObject<Picture, Button, OpacityGroup>("Backdrop", visualRoot);
    DialogView::SetStretch(backdrop);
    backdrop->Get<Picture>()->SetColor(theme->BackdropColor);
    backdropButton = backdrop->Get<Button>();
    backdropButton->SetTransition(Control::Transition::None);
    backdropButton->takesKeys = false;
    backdropCanvasGroup = backdrop->Get<OpacityGroup>();

    Ref<Object> safe = DialogView::CreateUIObject<DialogSafeAreaFitter>("SafeArea", visualRoot);
    safeArea = RectTransform::Of(*safe);
    safe->Get<DialogSafeAreaFitter>()->Configure(theme->UseSafeArea, theme->SafeAreaExtraPadding);
    Ref<Object> group = DialogView::CreateUIObject<OpacityGroup>("DialogGroup", safe);
    DialogView::SetStretch(group);
    groupRoot = RectTransform::Of(*group);
    groupCanvasGroup = group->Get<OpacityGroup>();

    // Both roots sit in the middle of the group with no size of their own; the SizeFitter lets
    // them grow with the cards, so their Size can later be compared with the safe area.
    auto prepare = [&](const Ref<Object>& root) {
        RectTransform::Of(*root)->Pin({0.5f, 0.5f});
        RectTransform::Of(*root)->SetSizeDelta({0, 0});
        root->Get<LineLayout>()->SetChildAlignment(Alignment::Center);
        root->Get<SizeFitter>()->Set(SizeFitter::Fit::Preferred, SizeFitter::Fit::Preferred);
        return RectTransform::Of(*root);
    };
    horizontalRoot = prepare(DialogView::CreateUIObject<RowLayout, SizeFitter>("HorizontalLayout", group));
    verticalRoot = prepare(DialogView::CreateUIObject<ColumnLayout, SizeFitter>("VerticalLayout", group));
    // Exactly one root is meant to be active, since ActiveRoot tells the direction from this flag
    // alone.
    verticalRoot->object->SetActive(false);
    visualRoot->SetActive(false);
}

// --- Cards and their places

float DialogGroupView::ResolvedSpacing(const DialogGroupRequest& request) const {
    // A negative value means "take the theme's"; 0 is a real choice and gives cards that touch.
    return request.Spacing >= 0 ? request.Spacing : theme->GroupSpacing;
}
float DialogGroupView::ResolvedPadding(const DialogGroupRequest& request) const {
    // The theme's padding may itself be negative, so the result is limited once more.
    return std::max(0.0f, request.Padding >= 0 ? request.Padding : theme->GroupOuterPadding);
}
RectTransform& DialogGroupView::ActiveRoot() const {
    // Asks for the root's own flag, so the answer is right even while visualRoot above it is
    // inactive.
    return verticalRoot->object->ActiveSelf() ? *verticalRoot : *horizontalRoot;
}

// Cards may have moved from one root to the other since they were made, so both are emptied along
// with the two lists.
void DialogGroupView::ClearCards() {
    cards.clear();
    cardDialogIds.clear();
    DialogView::ClearChildren(horizontalRoot->object);
    DialogView::ClearChildren(verticalRoot->object);
}

// Must run before AddCard: it removes the previous cards and decides which root is active, and new
// cards are created under that one. Both roots get padding and spacing, so a later change of
// direction has nothing to set.
void DialogGroupView::Place(const DialogGroupRequest& request) {
    ClearCards();
    for (const Ref<RectTransform>& root : {horizontalRoot, verticalRoot}) {
        Ref<LineLayout> layout = root->object->Get<LineLayout>();
        layout->SetPadding(Padding(RoundToInt(ResolvedPadding(request))));
        layout->SetSpacing(ResolvedSpacing(request));
    }
    SetLayoutMode(request.Layout == DialogGroupLayout::Vertical);
    // The backdrop starts dead for each request. Show wires it up again if the request allows it,
    // and without the removal the handlers of earlier requests would pile up.
    backdropButton->SetInteractable(false);
    backdropButton->clicked.RemoveAllCode();
    // Has to be active before the cards are measured, because DialogView::RefreshEmbeddedLayout
    // does nothing on an inactive object.
    visualRoot->SetActive(true);
    Layout::UpdateAll();
}

void DialogGroupView::AddCard(const Shared<DialogRequest>& dialog, bool preview) {
    // An empty entry is skipped in both lists, so an index in cards and in cardDialogIds means the
    // same card, though not necessarily the same position in the request.
    if (!dialog) return;
    if (currentRequest->RequireChoice) DialogRules::RequireChoiceOfCard(*dialog);
    Ref<DialogView> card = DialogView::CreateEmbedded(ActiveRoot().object, theme);
    // Preview cards get neither the gate nor a close handler, so their buttons have no way back
    // into this group.
    if (!preview) {
        card->ExternalActionGateAcquire = [this] { return TryAcquireCardActionGate(); };
        card->ExternalActionGateRelease = [this] { ReleaseCardActionGate(); };
    }
    cards.push_back(card);
    cardDialogIds.push_back(dialog->Id);
    DialogView::CloseRequested onClose;
    if (!preview) onClose = [this](const DialogResult& result) { RequestClose(result); };
    card->ShowEmbedded(dialog, onClose);
}

// Cards are moved, not rebuilt, so they keep their state when the direction changes while the
// group is open.
void DialogGroupView::SetLayoutMode(bool vertical) {
    const Ref<RectTransform>& to = vertical ? verticalRoot : horizontalRoot;
    const Ref<RectTransform>& from = vertical ? horizontalRoot : verticalRoot;
    from->object->SetActive(false);
    to->object->SetActive(true);
    for (const Ref<DialogView>& card : cards) {
        if (card && card->object->Parent() != to->object) card->object->SetParent(to->object, false);
    }
}

void DialogGroupView::RefreshLayoutMode(bool force) {
    if (!currentRequest || cards.empty()) return;
    Vector2 safeSize = safeArea->Size();
    // Changes of less than one unit in length are ignored: (0.6, 0.6) gives 0.72 and is skipped,
    // (1, 0) gives 1 and counts. As lastSafeSize stays as it was on a skip, slow small changes add
    // up and are noticed in the end.
    if (!force && (safeSize - lastSafeSize).LengthSquared() < 1) return;
    lastSafeSize = safeSize;

    // What a row and a column of the cards would take.
    float around =
        2 * ResolvedPadding(*currentRequest) + ResolvedSpacing(*currentRequest) * static_cast<float>(cards.size() - 1);
    Vector2 row(around, 0), column(0, around);
    for (const Ref<DialogView>& card : cards) {
        if (!card) continue;
        RectTransform& rect = *RectTransform::Of(*card->object);
        Vector2 size(std::max(1.0f, Layout::Preferred(rect, Axis::X)), Layout::Preferred(rect, Axis::Y));
        row = {row.x + size.x, std::max(row.y, size.y)};
        column = {std::max(column.x, size.x), column.y + size.y};
    }
    // The scale at which the given size fits both ways, at most 1 so that nothing is enlarged:
    // 1200 x 600 in a room of 800 x 600 gives about 0.67.
    auto fitting = [&](Vector2 needed) {
        return std::min({1.0f, safeSize.x / std::max(needed.x, 1.0f), safeSize.y / std::max(needed.y, 1.0f)});
    };
    bool vertical = currentRequest->Layout == DialogGroupLayout::Vertical;
    if (!vertical && currentRequest->AutoStackOnNarrowScreen) {
        // Three cards of 300 x 200 with 60 around them make a row of 960 x 200 and a column of 300
        // x 660. In a room of 900 x 500 the row is too wide, but it fits at 0.94 and the column
        // only at 0.76, so the row stays.
        bool tooNarrow =
            safeSize.x < theme->GroupStackBelowWidth || row.x > std::max(1.0f, safeSize.x - 2 * theme->ScreenMargin);
        vertical = tooNarrow && fitting(column) >= fitting(row);   // on a low screen a column would be smaller still
    }
    SetLayoutMode(vertical);
    // The scale below is taken from the root's size, which is out of date until the new
    // arrangement has been laid out.
    Layout::Rebuild(&ActiveRoot());
    Layout::UpdateAll();
    // Cards for which there is no room are shown smaller, so that every button can be reached.
    ActiveRoot().object->SetLocalScale(fitting(ActiveRoot().Size()));
}

// --- Show and hide

void DialogGroupView::Show(Shared<DialogGroupRequest> request, CloseRequested onCloseRequested) {
    // Runs before CloseOnBackdrop and AutoCloseDelay are read below, so whatever it changes in the
    // behaviour takes effect. The request and its Behavior must not be null.
    if (request->RequireChoice) DialogRules::NoOtherWayOut(*request->Behavior);
    currentRequest = request;
    closeRequested = std::move(onCloseRequested);
    // The flags can still be set if the previous group was on its way out when this one is shown.
    isClosing = inputLocked = actionGateHeld = false;
    lastCloseReason = DialogCloseReason::CancelledByCode;
    lastResultDialogId.clear();
    Place(*request);
    for (const Shared<DialogRequest>& dialog : request->Dialogs) AddCard(dialog, false);

    bool closes = request->Behavior->CloseOnBackdrop;
    backdropButton->SetInteractable(closes);
    if (closes)
        backdropButton->clicked.Add(this, [this, request] {
            RequestClose({request->Id, "", DialogCloseReason::Backdrop});
        });
    // The order matters: the first pass gives the cards their places, then each card works out its
    // size, the second pass takes in those sizes, and only then can row and column be compared.
    Layout::UpdateAll();
    for (const Ref<DialogView>& card : cards) card->RefreshEmbeddedLayout();
    Layout::UpdateAll();
    RefreshLayoutMode(true);

    DialogNavigationUtility::EnsureEventSystem(object);
    selectionRoutine.Stop();
    selectionRoutine = StartRoutine(SelectInitialNextFrame());
    DialogView::PlayOnce(audioSource, *theme, theme->OpenSound);
    PlayOpenAnimation();
    autoCloseRoutine.Stop();
    // A delay of 0 or less means that the group stays until something else closes it.
    if (request->Behavior->AutoCloseDelay > 0)
        autoCloseRoutine = StartRoutine(AutoClose(request->Behavior->AutoCloseDelay));
}

// Goes straight to the final pose, without sound, routines or a callback, and leaves the group
// deaf to input. FinishHide switches the input on again.
void DialogGroupView::ShowPreview(Shared<DialogGroupRequest> request) {
    currentRequest = request;
    closeRequested = nullptr;
    isClosing = false;
    Place(*request);
    for (const Shared<DialogRequest>& dialog : request->Dialogs) AddCard(dialog, true);
    RefreshLayoutMode(true);
    DialogMotion::ApplyFullPose(*groupRoot, groupCanvasGroup);
    groupCanvasGroup->SetInteractable(false);
    groupCanvasGroup->SetBlocksPointers(false);
    backdropCanvasGroup->SetAlpha(1);
}

// Does not tell closeRequested anything; it is the answer to a request or a decision of the owner.
// onHidden is called at the very end, by FinishHide when there is nothing to animate.
void DialogGroupView::Hide(std::function<void()> onHidden, bool animate) {
    autoCloseRoutine.Stop();
    selectionRoutine.Stop();
    backdropButton->clicked.RemoveAllCode();
    backdropButton->SetInteractable(false);
    // With all three set, RequestClose and Update return early and no card gets the gate, even if
    // a running action releases it during the animation.
    isClosing = inputLocked = actionGateHeld = true;
    groupCanvasGroup->SetInteractable(false);
    groupCanvasGroup->SetBlocksPointers(false);
    // A close by button stays silent here if the theme has a ButtonSound; every other reason gets
    // the close sound.
    if (lastCloseReason != DialogCloseReason::Button || !theme->ButtonSound)
        DialogView::PlayOnce(audioSource, *theme, theme->CloseSound);

    bool animatePanel = theme->CloseAnimation != DialogCloseAnimation::None && theme->CloseDuration > 0;
    bool animateBackdrop = theme->AnimateBackdrop && theme->BackdropFadeDuration > 0;
    if (!animate || !visualRoot->Active() || (!animatePanel && !animateBackdrop)) return FinishHide(onHidden);
    animationRoutine.Stop();
    DialogGroupCloseMode mode =
        currentRequest && currentRequest->OverrideCloseMode ? currentRequest->CloseMode : theme->GroupCloseMode;
    // With the ids a, b, c and a result from b the cascade starts at index 1. An id that belongs
    // to no card, or an empty one, closes the group as a whole, and so does a group of a single
    // card.
    auto selected = std::find(cardDialogIds.begin(), cardDialogIds.end(), lastResultDialogId);
    bool cascade = mode == DialogGroupCloseMode::SelectedFirst && cards.size() > 1 && !lastResultDialogId.empty() &&
                   selected != cardDialogIds.end();
    animationRoutine =
        cascade
            ? StartRoutine(AnimateCascadeClose(static_cast<int>(selected - cardDialogIds.begin()), std::move(onHidden)))
            : StartRoutine(AnimateClose(std::move(onHidden)));
}

// Puts pose, opacity, flags and input back to their resting values, because the same objects serve
// the next request. The callback comes last, so it may call Show without the lines above wiping
// out the new group.
void DialogGroupView::FinishHide(const std::function<void()>& onHidden) {
    animationRoutine.Stop();
    ClearCards();
    DialogMotion::ApplyFullPose(*groupRoot, groupCanvasGroup);
    backdropCanvasGroup->SetAlpha(1);
    visualRoot->SetActive(false);
    currentRequest = nullptr;
    closeRequested = nullptr;
    lastResultDialogId.clear();
    isClosing = inputLocked = actionGateHeld = false;
    groupCanvasGroup->SetInteractable(true);
    groupCanvasGroup->SetBlocksPointers(true);
    if (onHidden) onHidden();
}

// Only records the result and passes it on; Hide later reads the reason for its sound and the id
// for its cascade. Requests without a group or during closing are dropped.
void DialogGroupView::RequestClose(const DialogResult& result) {
    if (!currentRequest || isClosing) return;
    lastResultDialogId = result.DialogId;
    lastCloseReason = result.CloseReason;
    // Called through a copy, since the owner may hide the group right away and FinishHide then
    // clears closeRequested while it is still running.
    if (CloseRequested ask = closeRequested) ask(result);
}

Routine DialogGroupView::AutoClose(float seconds) {
    co_await RealSeconds(seconds);
    // The handle is let go first: the request can lead to Hide, which stops autoCloseRoutine and
    // would otherwise stop the very routine that is calling it.
    autoCloseRoutine = {};
    RequestClose({currentRequest ? currentRequest->Id : "dialog_group", "", DialogCloseReason::AutoClose});
}

Routine DialogGroupView::SelectInitialNextFrame() {
    co_await NextFrame();
    selectionRoutine = {};
    // The group may have been closed or hidden during the frame of waiting. After that the first
    // card that offers something selectable wins.
    if (!currentRequest || isClosing || !visualRoot->Active()) co_return;
    for (const Ref<DialogView>& card : cards) {
        Ref<Object> wanted = card ? card->GetPreferredSelectableGameObject() : nullptr;
        if (!wanted) continue;
        DialogNavigationUtility::Select(wanted);
        break;
    }
}

void DialogGroupView::Update() {
    // While a card's action has locked the input, neither the layout nor Escape is looked at.
    if (!currentRequest || isClosing || inputLocked || !visualRoot->Active()) return;
    RefreshLayoutMode(false);
    if (!currentRequest->Behavior->CloseOnEscape || !DialogNavigationUtility::IsCancelPressedThisFrame()) return;
    Ref<EventSystem> events = EventSystem::Current();
    Ref<Object> selected = events ? events->Selected() : nullptr;
    // Escape first goes to the cancel button of the card that holds the selection, and closes the
    // group only if no such button took it. The loop runs over a copy because that button can
    // close the group and empty cards.
    for (const Ref<DialogView>& card : std::vector<Ref<DialogView>>(cards)) {
        if (card && card->ContainsSelectable(selected) && card->TryInvokeCancelButton()) return;
    }
    RequestClose({currentRequest->Id, "", DialogCloseReason::Escape});
}

// --- One card's action at a time

void DialogGroupView::SetGroupInteractionEnabled(bool enabled, bool keepActionGateState) {
    // keepActionGateState matters only when enabling; disabling leaves the gate as it is. The
    // backdrop comes back only if the request lets it close the group.
    inputLocked = !enabled;
    groupCanvasGroup->SetInteractable(enabled);
    groupCanvasGroup->SetBlocksPointers(enabled);
    backdropButton->SetInteractable(enabled && currentRequest && currentRequest->Behavior->CloseOnBackdrop);
    if (enabled && !keepActionGateState) actionGateHeld = false;
}

// With SingleActionAtATime the first card to ask gets the gate and the whole group is locked until
// ReleaseCardActionGate; others get false meanwhile. Without it every card may act as long as the
// group is not closing, and nothing is locked.
bool DialogGroupView::TryAcquireCardActionGate() {
    if (!theme->SingleActionAtATime) return !isClosing;
    if (actionGateHeld || isClosing || inputLocked) return false;
    actionGateHeld = true;
    SetGroupInteractionEnabled(false, true);
    return true;
}

void DialogGroupView::ReleaseCardActionGate() {
    actionGateHeld = false;
    // After Hide has begun the input must stay off, so a late release clears just the gate.
    if (!isClosing && currentRequest) SetGroupInteractionEnabled(true);
}
