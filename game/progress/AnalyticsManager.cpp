/*
 * Turns milestones, finished ads and calls from elsewhere into analytics events. Each event
 * becomes a closure that runs at once when the service is ready and waits in a bounded queue until
 * then; the answer to CheckReady either runs that queue or throws it away. Events meant for one
 * sending are guarded by a stored preference and by a set of receipts already under way. Ad
 * revenue data may arrive on another thread, so it is parked under a lock and turned into events
 * in Update.
 */
#include "game/progress/AnalyticsManager.h"

#include "engine/Engine.h"
#include "engine/data/Preferences.h"
#include "engine/object/Describe.h"
#include "engine/scene/Scene.h"
#include "engine/services/Ads.h"
#include "engine/services/Analytics.h"
#include "game/common/GameplayMilestones.h"

DESCRIBE(AnalyticsManager)

namespace {

const EngineHook start(Engine::Moment::BeforeFirstScene, AnalyticsManager::StartTelemetry);

// A broken event must not stop the game.
void SafeLog(const std::function<void()>& log) {
    try {
        log();
    } catch (const std::exception&) {
    }
}

}

void AnalyticsManager::StartTelemetry() {
    if (!instance) Object::Create("AnalyticsManager")->Add<AnalyticsManager>();
}

// A second manager destroys itself before it subscribes to anything, and OnDestroy skips it
// because it was never the instance.
void AnalyticsManager::OnCreate() {
    if (instance) {
        Destroy(Ref<Object>(object));
        return;
    }
    instance = this;
    Scenes::Keep(object);
    GameplayMilestones::Raised.Add(this, &AnalyticsManager::OnMilestone);
    Ads::impression.Add(this, &AnalyticsManager::OnImpressionDataReady);
    // The answer may come after the manager is gone, so the callback holds a Ref and tests it.
    // Dropping the waiting events also drops their receipts, otherwise EnqueueOnce would refuse
    // them for the rest of the run.
    Analytics::CheckReady([self = Ref<AnalyticsManager>(this)](bool usable) {
        if (!self) return;
        self->ready = usable;
        if (usable) {
            for (const Action& log : self->pending) SafeLog(log);
        } else {
            self->scheduledReceipts.clear();
        }
        self->pending.clear();
    });
}

void AnalyticsManager::OnDestroy() {
    if (instance != this) return;
    instance = nullptr;
    GameplayMilestones::Raised.Remove(this, &AnalyticsManager::OnMilestone);
    Ads::impression.Remove(this, &AnalyticsManager::OnImpressionDataReady);
}

// Before the service is ready at most MaxPending events wait; the 129th is dropped.
void AnalyticsManager::Enqueue(Action log) {
    if (ready) SafeLog(log);
    else if (pending.size() < MaxPending) pending.push_back(std::move(log));
}

// The preference stops events sent in an earlier run, the set stops a second copy while the first
// still waits in the queue.
void AnalyticsManager::EnqueueOnce(const std::string& receipt, Action log) {
    if (Preferences::GetInt(receipt) != 0 || !scheduledReceipts.insert(receipt).second) return;
    Enqueue([this, receipt, log] {
        log();
        // Written only after the log call has returned. If that throws, SafeLog swallows it and
        // the preference stays unset, so a later run can try again.
        Preferences::SetInt(receipt, 1);
        Preferences::Flush();
        scheduledReceipts.erase(receipt);
    });
}

void AnalyticsManager::FirstOnly(const std::string& eventName, const std::string& receipt) {
    EnqueueOnce(receipt, [eventName] { Analytics::LogEvent(eventName); });
}

void AnalyticsManager::OnboardingStep(const std::string& id, int index) {
    if (!instance || id.empty()) return;
    instance->EnqueueOnce("qzt_analytics_onboarding_" + id, [id, index] {
        Analytics::LogEvent("onboarding_step", {{"step_id", id}, {"step_index", static_cast<int64_t>(index)}});
    });
}

void AnalyticsManager::FirstExpeditionCompleted() {
    if (!instance) return;
    instance->FirstOnly("expedition_complete", "qzt_analytics_first_expedition");
    OnboardingStep("first_expedition_complete", 9);
}

void AnalyticsManager::RewardedAdCompleted(const std::string& placement) {
    if (!instance) return;
    instance->Enqueue([placement] {
        Analytics::LogEvent("rewarded_ad_completed", {{"placement", placement.empty() ? "unknown" : placement}});
    });
}

// Every built module is logged, while a landing counts only the first time, under two separate
// receipts.
void AnalyticsManager::OnMilestone(const GameplayMilestone& fact) {
    if (fact.Kind == MilestoneKind::ModuleBuilt) Enqueue([] { Analytics::LogEvent("module_built"); });
    if (fact.Kind != MilestoneKind::PlanetLanded) return;
    FirstOnly("first_planet_landing", "qzt_analytics_first_landing");
    OnboardingStep("first_planet_landing", 8);
}

void AnalyticsManager::OnImpressionDataReady(const AdInfo& ad) {
    std::lock_guard lock(guard);
    impressions.push_back(ad);
}

void AnalyticsManager::Update() {
    std::vector<AdInfo> now;
    {
        // The swap keeps the lock short: logging happens outside it, so the ad thread never waits
        // for analytics.
        std::lock_guard lock(guard);
        now.swap(impressions);
    }
    for (const AdInfo& ad : now) LogImpression(ad);
}

void AnalyticsManager::LogImpression(const AdInfo& ad) {
    // An auction reported twice is logged once. The deque keeps the order of arrival for the set,
    // so the 513th id pushes out the first; both must change together. Data without an id can't be
    // compared and goes on.
    if (!ad.auctionId.empty()) {
        if (!seenAuctions.insert(ad.auctionId).second) return;
        auctionOrder.push_back(ad.auctionId);
        if (auctionOrder.size() > MaxAuctions) {
            seenAuctions.erase(auctionOrder.front());
            auctionOrder.pop_front();
        }
    }
    // Zero revenue is logged; missing, negative, infinite or NaN revenue is not.
    if (!ad.revenue || !std::isfinite(*ad.revenue) || *ad.revenue < 0) return;
    Analytics::Parameters parameters{{"value", *ad.revenue}, {"currency", "USD"}, {"ad_platform", Ads::ServiceName}, {"revenue_origin", "placeholder"}};
    const std::pair<const char*, const std::string*> more[] = {{"ad_source", &ad.network},
                                                               {"ad_format", &ad.format},
                                                               {"ad_unit_name", &ad.unit},
                                                               {"placement", &ad.placement},
                                                               {"revenue_precision", &ad.precision}};
    for (auto [key, value] : more) {
        if (!value->empty()) parameters.emplace_back(key, *value);
    }
    Enqueue([parameters] { Analytics::LogEvent("ad_impression", parameters); });
}
