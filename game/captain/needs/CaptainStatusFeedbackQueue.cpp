/*
 * Shows notices one at a time, with a gap between them. Request puts them in a row, and Tick ends
 * the current one when its time is up or its reason is gone, then starts the next that still
 * applies. A suspended notice returns to the front and later plays from its start.
 */
#include "game/captain/needs/CaptainStatusFeedbackQueue.h"

#include <algorithm>
#include <utility>

#include "engine/animation/Feedback.h"
#include "engine/time/Time.h"

bool CaptainStatusFeedbackQueue::Notice::CanShow() const { return Feedback && (!IsRelevant || IsRelevant()); }

Ref<FeedbackPlayer> CaptainStatusFeedbackQueue::ActiveFeedback() const { return current ? current->Feedback : nullptr; }

void CaptainStatusFeedbackQueue::Request(const Ref<FeedbackPlayer>& feedback, std::function<bool()> isRelevant, std::function<void()> onStarted, bool priority) {
    // One that already shows or waits is not added again; its first condition and callback stay.
    if (!feedback || ActiveFeedback() == feedback || std::ranges::count(pending, feedback, &Notice::Feedback) > 0) return;
    if (priority && current) {
        StopCurrent(true);
        // Cancels the gap that StopCurrent has just set. With A showing and B waiting, an urgent C
        // gives the row C, A, B.
        nextStartsAt = Time::Now();
    }
    pending.insert(priority ? pending.begin() : pending.end(), Notice{feedback, std::move(isRelevant), std::move(onStarted)});
}

void CaptainStatusFeedbackQueue::Cancel(const Ref<FeedbackPlayer>& feedback) {
    std::erase_if(pending, [&](const Notice& notice) { return notice.Feedback == feedback; });
    if (feedback && ActiveFeedback() == feedback) StopCurrent(false);
}

void CaptainStatusFeedbackQueue::Clear() {
    StopCurrent(false);
    pending.clear();
    // After StopCurrent, which would otherwise leave its gap behind.
    nextStartsAt = 0;
}

void CaptainStatusFeedbackQueue::StopCurrent(bool comesBack) {
    if (!current) return;
    std::unique_ptr<Notice> stopped = std::move(current);
    nextStartsAt = Time::Now() + GapBetweenIcons;
    if (stopped->Feedback) stopped->Feedback->Stop();
    if (comesBack && stopped->CanShow()) pending.insert(pending.begin(), std::move(*stopped));
}

void CaptainStatusFeedbackQueue::Tick(float now, bool suspended) {
    constexpr float Shortest = 0.5f, After = 0.1f;   // s
    if (suspended) return StopCurrent(true);
    if (current && (now >= finishesAt || !current->CanShow())) StopCurrent(false);
    if (current || now < nextStartsAt) return;
    while (!pending.empty() && !current) {
        Notice next = std::move(pending.front());
        pending.erase(pending.begin());
        if (next.CanShow()) current = std::make_unique<Notice>(std::move(next));
    }
    if (!current) return;
    // A feedback of 0.2 s counts as 0.5 and ends after 0.6 s.
    finishesAt = now + std::max(current->Feedback->Duration(), Shortest) + After;
    current->Feedback->Play();
    if (current->OnStarted) current->OnStarted();
}
