#pragma once

#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "engine/ui/Layout.h"
#include "game/dialogs/data/DialogRequest.h"

class DialogTheme;
class DialogView;
class SoundClip;
class SoundSource;

// Shows several dialogs as cards side by side, or one below the other, as one modal. One card's button at a time runs.
class DialogGroupView : public Component {
public:
    using CloseRequested = std::function<void(const DialogResult&)>;

    static Ref<DialogGroupView> Create(Ref<Object> parent, Ref<DialogTheme> theme);

    void Show(Shared<DialogGroupRequest> request, CloseRequested onCloseRequested);
    void Hide(std::function<void()> onHidden, bool animate);
    void ShowPreview(Shared<DialogGroupRequest> request);   // a still picture
    void RequestClose(const DialogResult& result);          // of cards, backdrop, Escape and time

    bool TryAcquireCardActionGate();
    void ReleaseCardActionGate();

    void Update();

private:
    void Build(Ref<DialogTheme> withTheme);
    void Place(const DialogGroupRequest& request);
    void AddCard(const Shared<DialogRequest>& dialog, bool preview);
    void ClearCards();
    void RefreshLayoutMode(bool force);
    void SetLayoutMode(bool vertical);
    RectTransform& ActiveRoot() const;
    float ResolvedSpacing(const DialogGroupRequest& request) const;
    float ResolvedPadding(const DialogGroupRequest& request) const;
    void SetGroupInteractionEnabled(bool enabled, bool keepActionGateState = false);
    void FinishHide(const std::function<void()>& onHidden);
    Routine AutoClose(float seconds);
    Routine SelectInitialNextFrame();

    // --- DialogGroupMotion.cpp
    void PlayOpenAnimation();
    void EndOpening();
    Routine AnimateOpenTogether(bool animatePanel, bool animateBackdrop);
    Routine AnimateStaggeredOpen(DialogGroupOpenMode mode, bool animatePanel, bool animateBackdrop);
    Routine AnimateClose(std::function<void()> onHidden);
    Routine AnimateCascadeClose(int selectedIndex, std::function<void()> onHidden);
    std::vector<float> BuildOpenStartTimes(DialogGroupOpenMode mode, int count) const;
    float ResolveOpenCascadeDelay() const;
    void ResolveOpenRandomDelayRange(float& minDelay, float& maxDelay) const;
    float ResolveCascadeDelay() const;

    Ref<DialogTheme> theme;
    Ref<Object> visualRoot;                            // inactive while no group is shown
    Ref<RectTransform> safeArea, groupRoot;            // groupRoot: moved by the animations of the whole group
    Ref<RectTransform> horizontalRoot, verticalRoot;   // one of them is active and holds the cards
    Ref<OpacityGroup> groupCanvasGroup, backdropCanvasGroup;
    Ref<Button> backdropButton;
    std::vector<Ref<DialogView>> cards;   // in order of the request
    std::vector<std::string> cardDialogIds;
    Shared<DialogGroupRequest> currentRequest;
    CloseRequested closeRequested;
    RoutineHandle animationRoutine, autoCloseRoutine, selectionRoutine;
    Ref<SoundSource> audioSource;
    bool isClosing = false, inputLocked = false, actionGateHeld = false;
    Vector2 lastSafeSize;
    DialogCloseReason lastCloseReason = DialogCloseReason::CancelledByCode;
    std::string lastResultDialogId;
};
