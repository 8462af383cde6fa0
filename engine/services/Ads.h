#pragma once

#include <optional>
#include <string>

#include "engine/object/Event.h"
#include "engine/services/Answers.h"
#include "engine/time/TimeScale.h"

struct AdInfo {
    std::string auctionId, network, format, unit, placement, precision;
    std::optional<double> revenue;   // dollars
    std::string ToText() const { return format + " " + auctionId; }
};

// Ads: a stand-in that has none to show, so that requests fail and the game goes on. `Works` shows a placeholder instead,
// which opens, rewards and closes.
class Ads {
public:
    static constexpr const char* ServiceName = "Placeholder";
    static inline StandIn standIn = StandIn::Refuses;
    static inline float shownFor = 2;   // s of real time a placeholder is open

    static void Start(const std::string& appKey);
    static void SetPaused(bool on) { paused = on; }
    static void PauseGameWhileShown(bool on) { pausesGame = on; }

    static bool RewardedAvailable();
    static void ShowRewarded();                // fails without an available one
    static void LoadInterstitial() {}          // a placeholder is always at hand
    static void ShowInterstitial();            // closes at once without one

    static inline Event<const AdInfo&> rewardedAvailable, rewardedOpened, rewardedClosed, interstitialClosed;
    static inline Event<const std::string& /* placement */, const AdInfo&> rewarded;
    static inline Event<const std::string& /* error */, const AdInfo&> rewardedFailed;
    static inline Event<const AdInfo&> impression;

    static void Clear();

private:
    static AdInfo Open(const char* format);
    static void Close();
    static inline bool started = false, paused = false, pausesGame = false, showing = false;
    static inline int auctions = 0;
    static inline TimeHold hold;
    static inline uint64_t cover = 0;   // of Panels::drawing
};
