#pragma once

#include <functional>
#include <string>

#include "engine/object/Component.h"

struct AdInfo;

// The one way to ads. They start once the player's consent allows them; every refusal runs the given failure or end
// action, so that the window that asked goes on.
class ObslugaReklam : public Component {
public:
    static inline Ref<ObslugaReklam> instance;

    std::string appKey = "47508312b";    // of the ad service
    bool interstitialAdsEnabled = true;  // rewarded ads don't depend on it
    std::function<void()> NaKoniecReklamy;   // when the interstitial closes
    std::function<void()> OnAdComplete;      // the reward of the open request

    void InitializeAds();                // once
    void InitializeAfterConsent();
    static void RefreshPrivacyState();   // pauses or resumes ads as consent and the program stand
    bool CanUseAds() const;
    static void ResetSession() { _mediationInitializedThisSession = false; }   // when the program starts
    static bool HasInitializedThisSession() { return _mediationInitializedThisSession; }

    bool CzyPokazacInterstitial() const { return false; }   // none is ever due
    void ShowInterstitial(std::function<void()> NaKoniec);
    bool CzyReklamaDostepna() const;     // a rewarded one
    // `onComplete` runs once the reward is confirmed, `onFailed` when there is no ad or no reward. False: refused at once.
    bool PokazReklameZNagroda(std::function<void()> onComplete, std::function<void()> onFailed);

    void ReklamaDostepnoscZmiana(const AdInfo& ad);
    void RewardedEarned(const std::string& placement, const AdInfo& ad);
    void RewardedOpened(const AdInfo& ad);
    void RewardedClosed(const AdInfo& ad);
    void PokazanieReklamyNieudane(const std::string& error, const AdInfo& ad);
    void ReklamaZakonczonaZNagroda(const std::string& placement, const std::string& auctionId);
    void ReklamaZamknieta();             // the interstitial

    void OnCreate();
    void OnDestroy();

private:
    void OnPaused(bool paused);
    void OnFocusChanged(bool focused);
    Routine FinishStart();
    Routine WaitForReward();
    void DrawBanner();
    bool Concerns(const AdInfo& ad) const;

    static inline bool _mediationInitializedThisSession = false;
    bool _adsInitialized = false, _eventsRegistered = false, _applicationPaused = false;
    std::function<void()> _onRewardedAdFailed;
    bool rewardedRequestOpen = false;
    std::string rewardedAuctionId;   // empty until the ad opens
    RoutineHandle rewardedCloseWait;
    uint64_t interstitialToken = 0;
    double bannerUntil = 0;          // s of real time
};

// Takes the ad service's notice that an interstitial closed, which may come from anywhere, to the next frame.
class MyDispacher : public Component {
public:
    static inline Ref<MyDispacher> instance;
    static inline bool otrzymanoNagrode = false;    // a reward came
    static inline bool zamknietoReklame = false;    // an interstitial closed
    static inline std::string rewardedPlacement;

    static void AClosedRegister(const AdInfo& ad);
    static void RewardRegister(const std::string& placement, const AdInfo& ad);

    void OnCreate();
    void Update();
};
