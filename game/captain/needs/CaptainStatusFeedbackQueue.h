#pragma once

#include <functional>
#include <memory>
#include <vector>

#include "engine/object/Ref.h"

class FeedbackPlayer;

// What the captain's body wants to tell, one picture over his head at a time.
class CaptainStatusFeedbackQueue {
public:
    static constexpr float GapBetweenIcons = 0.25f;   // s
    ~CaptainStatusFeedbackQueue() { Clear(); }

    // Shown when its turn comes, and only while `isRelevant` (none: always). With priority it interrupts, and what it
    // interrupted comes after it.
    void Request(const Ref<FeedbackPlayer>& feedback, std::function<bool()> isRelevant = {}, std::function<void()> onStarted = {}, bool priority = false);
    void Cancel(const Ref<FeedbackPlayer>& feedback);
    void Clear();
    void Tick(float now, bool suspended);             // each frame; nothing is shown while suspended
    Ref<FeedbackPlayer> ActiveFeedback() const;       // may be none
    size_t PendingCount() const { return pending.size(); }

private:
    struct Notice {
        Ref<FeedbackPlayer> Feedback;
        std::function<bool()> IsRelevant;
        std::function<void()> OnStarted;
        bool CanShow() const;
    };
    void StopCurrent(bool comesBack);
    std::vector<Notice> pending;
    std::unique_ptr<Notice> current;
    float finishesAt = 0, nextStartsAt = 0;           // game time
};
