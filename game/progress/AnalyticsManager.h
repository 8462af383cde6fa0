#pragma once

#include <deque>
#include <functional>
#include <mutex>
#include <string>
#include <unordered_set>
#include <vector>

#include "engine/object/Component.h"
#include "engine/services/Ads.h"

struct GameplayMilestone;

// Sends a handful of product events: the way through the beginning of the game, rooms built, ads. It makes itself before
// the first scene. What happens before the analytics service is ready waits; some events are sent once a device.
class AnalyticsManager : public Component {
public:
    static constexpr size_t MaxPending = 128, MaxAuctions = 512;

    // Without a manager these do nothing.
    static void OnboardingStep(const std::string& id, int index);
    static void FirstExpeditionCompleted();
    static void RewardedAdCompleted(const std::string& placement);

    static void StartTelemetry();

    void OnCreate();
    void Update();
    void OnDestroy();

private:
    using Action = std::function<void()>;
    void Enqueue(Action log);
    void EnqueueOnce(const std::string& receipt, Action log);
    void FirstOnly(const std::string& eventName, const std::string& receipt);
    void OnMilestone(const GameplayMilestone& fact);
    void OnImpressionDataReady(const AdInfo& ad);   // from any thread
    void LogImpression(const AdInfo& ad);

    static inline Ref<AnalyticsManager> instance;
    std::deque<Action> pending;
    std::unordered_set<std::string> scheduledReceipts;   // their events are on the way
    bool ready = false;
    std::mutex guard;
    std::vector<AdInfo> impressions;
    std::unordered_set<std::string> seenAuctions;
    std::deque<std::string> auctionOrder;
};
