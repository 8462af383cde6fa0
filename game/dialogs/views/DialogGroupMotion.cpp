/*
 * Animates a group of cards in and out, frame by frame, on real elapsed time. PlayOpenAnimation
 * chooses between moving the whole group and starting the cards one after another; both routines
 * finish in EndOpening, which gives input back. The two closing routines begin from the poses
 * found at that moment, so a half finished opening doesn't jump, and they end in FinishHide. The
 * running routine is kept in animationRoutine, and the delays come from the current request or
 * else the theme.
 */
#include <algorithm>

#include "engine/math/Random.h"
#include "engine/time/Time.h"
#include "game/dialogs/themes/DialogTheme.h"
#include "game/dialogs/views/DialogGroupView.h"
#include "game/dialogs/views/DialogMotion.h"
#include "game/dialogs/views/DialogView.h"

// How a group of cards comes and goes: all at once, or card by card. Everything runs on real time.

namespace {

// What a staggered routine needs for one card. The start is in seconds since the routine began;
// the angle serves opening and the pose serves closing.
struct CardParts {
    Ref<RectTransform> rect;
    Ref<OpacityGroup> group;
    float start = 0, angle = 0;
    DialogMotion::Pose pose;
};

// Empty entries are skipped, so the result can be shorter than cards. Later loops check the
// references again, since a card can disappear between frames.
std::vector<CardParts> PartsOf(const std::vector<Ref<DialogView>>& cards) {
    std::vector<CardParts> parts;
    for (const Ref<DialogView>& card : cards) {
        if (card) parts.push_back({RectTransform::Of(*card->object), card->object->Get<OpacityGroup>(), 0, 0, {}});
    }
    return parts;
}

}

// Stops the routine before it and shows everything in full first, so that nothing more is needed
// when neither panel nor backdrop is animated.
void DialogGroupView::PlayOpenAnimation() {
    animationRoutine.Stop();
    DialogMotion::ApplyFullPose(*groupRoot, groupCanvasGroup);
    backdropCanvasGroup->SetAlpha(1);
    DialogGroupOpenMode mode = currentRequest->OverrideOpenMode ? currentRequest->OpenMode : theme->GroupOpenMode;
    bool animatePanel = theme->OpenAnimation != DialogOpenAnimation::None && theme->OpenDuration > 0;
    bool animateBackdrop = theme->AnimateBackdrop && theme->BackdropFadeDuration > 0;
    // A single card has nothing to be staggered against and opens as a whole group.
    bool staggered = mode != DialogGroupOpenMode::Together && cards.size() > 1;
    bool animates = animatePanel || animateBackdrop;
    SetGroupInteractionEnabled(!theme->LockInputDuringAnimations || !animates);
    if (!animates) return;
    animationRoutine = staggered ? StartRoutine(AnimateStaggeredOpen(mode, animatePanel, animateBackdrop))
                                 : StartRoutine(AnimateOpenTogether(animatePanel, animateBackdrop));
}

// Input stays off if closing has begun or the action gate is held, as otherwise finishing the
// opening would unlock a group that is meant to be locked.
void DialogGroupView::EndOpening() {
    backdropCanvasGroup->SetAlpha(1);
    animationRoutine = {};
    if (!isClosing && !actionGateHeld) SetGroupInteractionEnabled(true);
}

Routine DialogGroupView::AnimateOpenTogether(bool animatePanel, bool animateBackdrop) {
    float panelTime = animatePanel ? std::max(0.01f, theme->OpenDuration) : 0;
    float backdropTime = animateBackdrop ? std::max(0.01f, theme->BackdropFadeDuration) : 0;
    // Chosen once before the loop, so that the frames turn back from the same angle.
    float angle = DialogMotion::InitialOpenAngle(*theme);
    groupCanvasGroup->SetAlpha(animatePanel && DialogMotion::OpensTransparent(*theme) ? 0 : 1);
    backdropCanvasGroup->SetAlpha(animateBackdrop ? 0 : 1);
    if (animatePanel) DialogMotion::ApplyInitialPose(*groupRoot, *theme, angle);
    // Runs for the longer of the two times: 0.26 for the panel and 0.15 for the backdrop give
    // 0.26. Time is added before drawing, so the first frame already shows progress.
    for (float elapsed = 0; elapsed < std::max(panelTime, backdropTime);) {
        elapsed += Time::RealDelta();
        if (animateBackdrop) backdropCanvasGroup->SetAlpha(DialogMotion::Smooth01(elapsed / backdropTime));
        if (animatePanel)
            DialogMotion::ApplyOpenPose(*groupRoot, groupCanvasGroup, *theme, Clamp01(elapsed / panelTime), angle);
        co_await NextFrame();
    }
    // Sets the exact end pose, whatever the last frame came to.
    DialogMotion::ApplyFullPose(*groupRoot, groupCanvasGroup);
    EndOpening();
}

Routine DialogGroupView::AnimateStaggeredOpen(DialogGroupOpenMode mode, bool animatePanel, bool animateBackdrop) {
    std::vector<CardParts> parts = PartsOf(cards);
    std::vector<float> starts = BuildOpenStartTimes(mode, static_cast<int>(parts.size()));
    float panelTime = animatePanel ? std::max(0.01f, theme->OpenDuration) : 0;
    float backdropTime = animateBackdrop ? std::max(0.01f, theme->BackdropFadeDuration) : 0, total = backdropTime;
    for (size_t i = 0; i < parts.size(); ++i) {
        parts[i].start = starts[i];
        parts[i].angle = DialogMotion::InitialOpenAngle(*theme);
        // The end is that of the last card to finish: starts of 0, 0.07 and 0.14 with a panel time
        // of 0.26 give 0.40, or the backdrop's time if that is longer.
        total = std::max(total, starts[i] + panelTime);
        // Cards are invisible until their start comes, even when the panel isn't animated; then
        // they appear at once in their full pose.
        if (parts[i].group) parts[i].group->SetAlpha(0);
        DialogMotion::ApplyInitialPose(*parts[i].rect, *theme, parts[i].angle);
    }
    backdropCanvasGroup->SetAlpha(animateBackdrop ? 0 : 1);
    for (float elapsed = 0; elapsed < total;) {
        elapsed += Time::RealDelta();
        if (animateBackdrop) backdropCanvasGroup->SetAlpha(DialogMotion::Smooth01(elapsed / backdropTime));
        for (const CardParts& card : parts) {
            if (!card.rect || elapsed < card.start) continue;
            if (animatePanel)
                DialogMotion::ApplyOpenPose(*card.rect, card.group, *theme, Clamp01((elapsed - card.start) / panelTime),
                                            card.angle);
            else
                DialogMotion::ApplyFullPose(*card.rect, card.group);
        }
        co_await NextFrame();
    }
    for (const CardParts& card : parts) {
        if (card.rect) DialogMotion::ApplyFullPose(*card.rect, card.group);
    }
    EndOpening();
}

Routine DialogGroupView::AnimateClose(std::function<void()> onHidden) {
    bool animatePanel = theme->CloseAnimation != DialogCloseAnimation::None && theme->CloseDuration > 0;
    bool animateBackdrop = theme->AnimateBackdrop && theme->BackdropFadeDuration > 0;
    float panelTime = std::max(0.01f, theme->CloseDuration),
          backdropTime = std::max(0.01f, theme->BackdropFadeDuration);
    // The floor of 0.01 lets the loop run at least once, so a frame passes before FinishHide even
    // without any animation.
    float total = std::max(animatePanel ? panelTime : 0.01f, animateBackdrop ? backdropTime : 0.01f);
    DialogMotion::Pose start = DialogMotion::Pose::Of(*groupRoot, groupCanvasGroup);
    float backdropAlpha = backdropCanvasGroup->Alpha();
    // Without a panel animation the cards vanish at once while the backdrop may still fade.
    if (!animatePanel) groupCanvasGroup->SetAlpha(0);
    for (float elapsed = 0; elapsed < total;) {
        // Progress isn't limited here: if the backdrop takes 0.15 and the panel 0.12, the closing
        // pose is given up to 1.25 and more.
        elapsed += Time::RealDelta();
        if (animatePanel)
            DialogMotion::ApplyClosePose(*groupRoot, groupCanvasGroup, *theme, start, elapsed / panelTime);
        if (animateBackdrop)
            backdropCanvasGroup->SetAlpha(backdropAlpha * (1 - DialogMotion::Smooth01(elapsed / backdropTime)));
        co_await NextFrame();
    }
    // Cleared before FinishHide, so that a routine started from there would not lose its handle.
    animationRoutine = {};
    FinishHide(onHidden);
}

// The chosen card first, then the others in their order, then the backdrop.
Routine DialogGroupView::AnimateCascadeClose(int selectedIndex, std::function<void()> onHidden) {
    std::vector<CardParts> parts = PartsOf(cards);
    bool animatePanel = theme->CloseAnimation != DialogCloseAnimation::None && theme->CloseDuration > 0;
    float panelTime = animatePanel ? std::max(0.01f, theme->CloseDuration) : 0, delay = ResolveCascadeDelay(),
          end = panelTime;
    int others = 0;
    for (size_t i = 0; i < parts.size(); ++i) {
        // The chosen card keeps a start of 0 and the others count up. With three cards, index 1
        // chosen and a delay of 0.06, the starts are 0.06, 0 and 0.12. An index that matches no
        // card delays them all.
        if (static_cast<int>(i) != selectedIndex) parts[i].start = delay * static_cast<float>(++others);
        parts[i].pose = DialogMotion::Pose::Of(*parts[i].rect, parts[i].group);
        end = std::max(end, parts[i].start + panelTime);
    }
    for (float elapsed = 0; elapsed < end;) {
        elapsed += Time::RealDelta();
        for (const CardParts& card : parts) {
            if (!card.rect || elapsed < card.start) continue;
            if (animatePanel)
                DialogMotion::ApplyClosePose(*card.rect, card.group, *theme, card.pose,
                                             (elapsed - card.start) / panelTime);
            else if (card.group)
                card.group->SetAlpha(0);
        }
        co_await NextFrame();
    }
    // Hides cards the loop didn't reach, such as when neither delay nor panel time leaves it a
    // frame to run.
    for (const CardParts& card : parts) {
        if (card.group) card.group->SetAlpha(0);
    }
    if (theme->AnimateBackdrop && theme->BackdropFadeDuration > 0) {
        // Begins after the last card is gone, so its time adds to theirs: 0.24 for the cards and
        // 0.15 here make 0.39.
        float duration = std::max(0.01f, theme->BackdropFadeDuration), from = backdropCanvasGroup->Alpha();
        for (float elapsed = 0; elapsed < duration;) {
            elapsed += Time::RealDelta();
            backdropCanvasGroup->SetAlpha(from * (1 - DialogMotion::Smooth01(elapsed / duration)));
            co_await NextFrame();
        }
    }
    animationRoutine = {};
    FinishHide(onHidden);
}

// --- Delays: the request's, else the theme's

std::vector<float> DialogGroupView::BuildOpenStartTimes(DialogGroupOpenMode mode, int count) const {
    // Zeros stand for starting together, which is also the answer for fewer than two cards. From
    // left to right the starts are multiples of the delay; otherwise each card draws its own from
    // the range.
    std::vector<float> starts(static_cast<size_t>(count), 0);
    if (count < 2 || mode == DialogGroupOpenMode::Together) return starts;
    float low = 0, high = 0, delay = ResolveOpenCascadeDelay();
    ResolveOpenRandomDelayRange(low, high);
    for (size_t i = 0; i < starts.size(); ++i)
        starts[i] = mode == DialogGroupOpenMode::LeftToRight ? static_cast<float>(i) * delay : Random::Range(low, high);
    return starts;
}

// A negative delay in the request means not given, while 0 is a valid choice that removes the
// stagger.
float DialogGroupView::ResolveOpenCascadeDelay() const {
    return currentRequest->OpenCascadeDelay >= 0 ? currentRequest->OpenCascadeDelay
                                                 : std::max(0.0f, theme->GroupOpenCascadeDelay);
}

// The request's range counts when both ends are given; one alone is ignored in favour of the
// theme's pair. A range of 0.2 to 0.1 becomes 0.2 to 0.2, so the maximum is never below the
// minimum.
void DialogGroupView::ResolveOpenRandomDelayRange(float& minDelay, float& maxDelay) const {
    bool own = currentRequest->OpenRandomDelayMin >= 0 && currentRequest->OpenRandomDelayMax >= 0;
    minDelay = std::max(0.0f, own ? currentRequest->OpenRandomDelayMin : theme->GroupOpenRandomDelayMin);
    maxDelay = std::max(minDelay, own ? currentRequest->OpenRandomDelayMax : theme->GroupOpenRandomDelayMax);
}

float DialogGroupView::ResolveCascadeDelay() const {
    return currentRequest->CloseCascadeDelay >= 0 ? currentRequest->CloseCascadeDelay
                                                  : std::max(0.0f, theme->GroupCloseCascadeDelay);
}
