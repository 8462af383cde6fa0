/*
 * Starts the ad service once consent allows it, shows interstitial and rewarded ads, and calls the
 * game back afterwards. The service starts once a session, while each component that initializes
 * registers for its events. A rewarded ad is one open request: opening records its auction id, and
 * a reward, a failure or a close without reward decides which callback runs. A closed interstitial
 * only sets a flag, which MyDispacher handles in its Update. Both kinds of show ask CanUseAds
 * first, and the service's pause follows the app's pause as well as the privacy state.
 */
#include "game/flow/startup/ObslugaReklam.h"

#include "engine/Engine.h"
#include "engine/audio/Sound.h"
#include "engine/language/Language.h"
#include "engine/object/Describe.h"
#include "engine/panels/Panels.h"
#include "engine/scene/Scene.h"
#include "engine/services/Ads.h"
#include "engine/time/Time.h"
#include "engine/window/Screen.h"
#include "game/flow/GameMenager.h"
#include "game/flow/startup/AdLifecycleDiagnostics.h"
#include "game/flow/startup/GDPR_Script.h"
#include "game/progress/AnalyticsManager.h"

DESCRIBE(ObslugaReklam, appKey, interstitialAdsEnabled)
DESCRIBE(MyDispacher)

namespace {

std::string Flag(bool value) { return value ? "True" : "False"; }

const EngineHook reset(Engine::Moment::BeforeFirstScene, [] {
    ObslugaReklam::ResetSession();
    MyDispacher::otrzymanoNagrode = MyDispacher::zamknietoReklame = false;
});

void Run(std::function<void()> action) {   // by value: it may replace the one it was taken from
    if (action) action();
}

}

// --- Life ------------------------------------------------------------------------------------------------------------

void ObslugaReklam::OnCreate() {
    instance = this;
    AdLifecycleDiagnostics::Log("ads_awake");
    Engine::paused.Add(this, &ObslugaReklam::OnPaused);
    Engine::focusChanged.Add(this, &ObslugaReklam::OnFocusChanged);
    // The rest of the method is only the warning for interstitials that are switched off: a log
    // line and a banner for three seconds of real time.
    if (interstitialAdsEnabled) return;
    Log::Warning(
        "[Ads] INTERSTITIALE SĄ WYŁĄCZONE. Włącz 'Interstitial Ads Enabled' w komponencie ObslugaReklam przed buildem produkcyjnym.");
    bannerUntil = Time::RealNow() + 3;
    Panels::drawing.Add(this, &ObslugaReklam::DrawBanner);
}

void ObslugaReklam::OnDestroy() {
    if (instance == this) instance = nullptr;
    Engine::paused.Remove(this, &ObslugaReklam::OnPaused);
    Engine::focusChanged.Remove(this, &ObslugaReklam::OnFocusChanged);
    Panels::drawing.Remove(this, &ObslugaReklam::DrawBanner);
    // The service's events are added in InitializeAds, which may not have run for this component.
    if (!_eventsRegistered) return;
    Ads::rewardedAvailable.Remove(this, &ObslugaReklam::ReklamaDostepnoscZmiana);
    Ads::rewarded.Remove(this, &ObslugaReklam::RewardedEarned);
    Ads::rewardedOpened.Remove(this, &ObslugaReklam::RewardedOpened);
    Ads::rewardedClosed.Remove(this, &ObslugaReklam::RewardedClosed);
    Ads::rewardedFailed.Remove(this, &ObslugaReklam::PokazanieReklamyNieudane);
    Ads::interstitialClosed.Remove(interstitialToken);
}

void ObslugaReklam::DrawBanner() {
    if (Time::RealNow() > bannerUntil) {
        Panels::drawing.Remove(this, &ObslugaReklam::DrawBanner);
        return;
    }
    auto width = static_cast<float>(Screen::width), height = static_cast<float>(Screen::height);
    // Keeps the banner below the notch and within the width. On a 1080 by 2000 screen whose safe
    // area ends at 1900, the notch is 100, so the banner starts at y 112, is 900 wide from x 90,
    // and its height of 180 is cut to 110.
    float notch = height - Screen::safeArea.Max().y, across = std::min(width - 32, 900.0f);
    Panel::Banner("UWAGA: REKLAMY INTERSTITIAL SĄ WYŁĄCZONE!",
                  {(width - across) / 2, std::max(12.0f, notch + 12), across, Clamp(height * 0.09f, 64, 110)},
                  Clamp(Round(height * 0.035f), 18, 48), {1, 0.92f, 0.016f, 1});
}

void ObslugaReklam::OnPaused(bool paused) {
    // Remembered even before the ads are initialized, because RefreshPrivacyState reads it later.
    _applicationPaused = paused;
    AdLifecycleDiagnostics::Log("pause=" + Flag(paused) + " rewarded_pending=" + Flag(rewardedRequestOpen));
    if (!_adsInitialized) return;
    Log::Message("[Ads] Application paused: " + Flag(paused));
    // Coming back to the app does not resume the ads while privacy still blocks them.
    Ads::SetPaused(paused || !GDPR_Script::CanUseAds());
}

void ObslugaReklam::OnFocusChanged(bool focused) {
    AdLifecycleDiagnostics::Log("focus=" + Flag(focused) + " rewarded_pending=" + Flag(rewardedRequestOpen));
}

// --- Start -----------------------------------------------------------------------------------------------------------

void ObslugaReklam::InitializeAfterConsent() {
    if (GDPR_Script::CanUseAds()) InitializeAds();
}

void ObslugaReklam::InitializeAds() {
    // Several paths lead here, after consent and after the privacy options, so a second call must
    // do nothing.
    if (_adsInitialized) return;
    _adsInitialized = true;
    if (!_eventsRegistered) {
        _eventsRegistered = true;
        Ads::rewardedAvailable.Add(this, &ObslugaReklam::ReklamaDostepnoscZmiana);
        Ads::rewarded.Add(this, &ObslugaReklam::RewardedEarned);
        Ads::rewardedOpened.Add(this, &ObslugaReklam::RewardedOpened);
        Ads::rewardedClosed.Add(this, &ObslugaReklam::RewardedClosed);
        Ads::rewardedFailed.Add(this, &ObslugaReklam::PokazanieReklamyNieudane);
        interstitialToken = Ads::interstitialClosed.Add(MyDispacher::AClosedRegister);
    }
    // A component of a later scene needs its own handlers, added above, but must not start the
    // service again.
    if (_mediationInitializedThisSession) {
        Log::Message("[Ads] The ad service is already initialized in this session.");
        return;
    }
    _mediationInitializedThisSession = true;
    Ads::Start(appKey);
    Ads::PauseGameWhileShown(true);
    StartRoutine(FinishStart());
    Log::Message("[Ads] Consent allows ads; initializing the ad service.");
}

Routine ObslugaReklam::FinishStart() {
    co_await RealSeconds(1);
    // The consent may have changed during the second of waiting, so it is asked again before
    // anything is loaded.
    if (!CanUseAds()) co_return;
    Ads::LoadInterstitial();
    Log::Message("Reklamy zainicjalizowane");
}

void ObslugaReklam::RefreshPrivacyState() {
    if (!_mediationInitializedThisSession) return;
    // Also works while there is no component: then only the privacy state decides. Before the
    // service has started, the method does nothing.
    Ads::SetPaused((instance && instance->_applicationPaused) || !GDPR_Script::CanUseAds());
}

bool ObslugaReklam::CanUseAds() const { return _adsInitialized && GDPR_Script::CanUseAds(); }
bool ObslugaReklam::CzyReklamaDostepna() const { return CanUseAds() && Ads::RewardedAvailable(); }

// --- Between activities ----------------------------------------------------------------------------------------------

void ObslugaReklam::ShowInterstitial(std::function<void()> NaKoniec) {
    if (interstitialAdsEnabled && CanUseAds()) {
        // Kept until the close has been registered and ReklamaZamknieta runs it. A skipped ad runs
        // it at once below, so the caller goes on in that case too.
        NaKoniecReklamy = std::move(NaKoniec);
        Ads::ShowInterstitial();
        return;
    }
    if (interstitialAdsEnabled) Log::Message("[Ads] Interstitial show skipped: ads are not initialized or privacy currently blocks ads.");
    Run(NaKoniec);
}

void ObslugaReklam::ReklamaZamknieta() {
    Log::Message("[Ads] volume " + std::to_string(Sound::volume));
    Sound::volume = 1;   // ads mute the game
    Log::Message("ReklamaZamknieta");
    // Called after the volume is back, so what follows the ad starts with sound.
    Run(NaKoniecReklamy);
    Log::Message("[Ads] volume " + std::to_string(Sound::volume));
}

// --- For a reward ----------------------------------------------------------------------------------------------------

static void SayThereIsNone() {
    if (GameMenager::instance) GameMenager::instance->OpenShowInfoOpisDown(Language::Text("NoFilm"), true);
}

bool ObslugaReklam::PokazReklameZNagroda(std::function<void()> onComplete, std::function<void()> onFailed) {
    // Both refusals tell the player, run onFailed before returning and leave the state of an
    // earlier request alone. A result of true means only that the ad was asked for, not that it
    // was shown or rewarded.
    if (!CanUseAds()) {
        SayThereIsNone();
        Log::Message("[Ads] Rewarded ad show skipped. initialized=" + Flag(_adsInitialized) +
                     ", startupCompleted=" + Flag(GDPR_Script::StartupCompleted) +
                     ", privacyOptionsOpen=" + Flag(GDPR_Script::PrivacyOptionsOpen) + ", privacyAllowsAds=" + Flag(GDPR_Script::CanUseAds()));
        Run(onFailed);
        return false;
    }
    if (!Ads::RewardedAvailable()) {
        SayThereIsNone();
        Log::Message("[Ads] Rewarded ad show skipped: no ad is currently available.");
        Run(onFailed);
        return false;
    }
    OnAdComplete = std::move(onComplete);
    _onRewardedAdFailed = std::move(onFailed);
    // The new ad's id is known only when it opens.
    rewardedAuctionId.clear();
    // A wait left from the ad before would otherwise run this request's failure callback.
    rewardedCloseWait.Stop();
    // Set before the show, because the handlers ignore events while no request is open.
    rewardedRequestOpen = true;
    AdLifecycleDiagnostics::Log("rewarded_show_requested");
    try {
        Ads::ShowRewarded();
        return true;
    } catch (const std::exception& error) {
        // Undoes the request, so that a late event finds nothing open.
        rewardedRequestOpen = false;
        OnAdComplete = nullptr;
        AdLifecycleDiagnostics::Log("rewarded_show_exception=" + ReadableName(typeid(error)));
        // The member is emptied before the callback runs, so the callback can ask for another ad
        // without losing the new one's callbacks.
        Run(std::exchange(_onRewardedAdFailed, nullptr));
        return false;
    }
}

bool ObslugaReklam::Concerns(const AdInfo& ad) const {
    // Until the ad has opened, any ad's event counts, so a failure before the opening still ends
    // the request. Afterwards only the same auction does.
    return rewardedRequestOpen && (rewardedAuctionId.empty() || ad.auctionId == rewardedAuctionId);
}

void ObslugaReklam::ReklamaDostepnoscZmiana(const AdInfo& ad) { Log::Message("Dostępność reklamy: " + ad.ToText()); }

void ObslugaReklam::RewardedOpened(const AdInfo& ad) {
    if (!rewardedRequestOpen) return;
    rewardedAuctionId = ad.auctionId;
    AdLifecycleDiagnostics::Log("rewarded_opened");
}

void ObslugaReklam::RewardedEarned(const std::string& placement, const AdInfo& ad) { ReklamaZakonczonaZNagroda(placement, ad.auctionId); }

void ObslugaReklam::ReklamaZakonczonaZNagroda(const std::string& placement, const std::string& auctionId) {
    // Stricter than Concerns: the id must match. A second report of the same reward stops here
    // too, because the first one closed the request.
    if (!rewardedRequestOpen || auctionId != rewardedAuctionId) {
        AdLifecycleDiagnostics::Log("reward_ignored_stale_or_duplicate");
        return;
    }
    // Closed before the reward is paid, so that a repeated report pays nothing and the reward
    // itself may ask for the next ad.
    rewardedRequestOpen = false;
    rewardedCloseWait.Stop();
    AdLifecycleDiagnostics::Log("reward_confirmed");
    Log::Message("NAGRODA - wywołanie akcji");
    Sound::volume = 1;
    // Dropped unused, since the request has succeeded. After a long wait it has already run and is
    // empty.
    _onRewardedAdFailed = nullptr;
    std::function<void()> reward = std::exchange(OnAdComplete, nullptr);
    // Without a callback nothing is paid, and the analytics are not told either.
    if (!reward) return;
    reward();
    AnalyticsManager::RewardedAdCompleted(placement);
}

void ObslugaReklam::RewardedClosed(const AdInfo& ad) {
    AdLifecycleDiagnostics::Log("rewarded_closed pending=" + Flag(rewardedRequestOpen));
    if (!Concerns(ad)) return;
    // A repeated close starts the wait afresh instead of leaving two running.
    rewardedCloseWait.Stop();
    rewardedCloseWait = StartRoutine(WaitForReward());
}

// The reward may come a little after the ad has closed. Even later it still counts.
Routine ObslugaReklam::WaitForReward() {
    co_await RealSeconds(3);
    // The reward or a failure has ended the request in the meantime.
    if (!rewardedRequestOpen) co_return;
    AdLifecycleDiagnostics::Log("rewarded_closed_without_reward_resume_ui");
    // Only the failure callback goes. The request stays open and OnAdComplete stays set, so a
    // reward after, say, five seconds is still paid, although the caller has already been told of
    // a failure.
    Run(std::exchange(_onRewardedAdFailed, nullptr));
}

void ObslugaReklam::PokazanieReklamyNieudane(const std::string& error, const AdInfo& ad) {
    if (!Concerns(ad)) return;
    // Unlike a close without reward, a failure ends the request, so a reward reported later is
    // ignored.
    rewardedRequestOpen = false;
    rewardedCloseWait.Stop();
    AdLifecycleDiagnostics::Log("rewarded_show_failed");
    Log::Message("Nie udało się pokazać reklamy: " + error + " | Info: " + ad.ToText());
    OnAdComplete = nullptr;
    Run(std::exchange(_onRewardedAdFailed, nullptr));
}

// --- To the next frame -----------------------------------------------------------------------------------------------

void MyDispacher::OnCreate() {
    // The first one lives on across scenes; one that comes with a later scene removes its own
    // object.
    if (instance) {
        Destroy(Ref<Object>(object));
        return;
    }
    Scenes::Keep(object);
    instance = this;
}

void MyDispacher::AClosedRegister(const AdInfo&) {
    Log::Message("REKLAMA ZAMKNIĘTA - zarejestrowano");
    // Only noted here; Update does the work within the game's own frame.
    zamknietoReklame = true;
}

void MyDispacher::RewardRegister(const std::string& placement, const AdInfo&) {
    Log::Message("NAGRODA - zarejestrowano");
    rewardedPlacement = placement;
    otrzymanoNagrode = true;
}

void MyDispacher::Update() {
    // Reading and clearing the flag in one step handles each event once. A reward is handled
    // before a close noted in the same frame.
    if (std::exchange(otrzymanoNagrode, false)) {
        if (ObslugaReklam::instance) ObslugaReklam::instance->ReklamaZakonczonaZNagroda(rewardedPlacement, "");
        rewardedPlacement.clear();
    }
    // The flag is cleared first, so a close without a component to handle it is dropped rather
    // than kept for the next one.
    if (std::exchange(zamknietoReklame, false) && ObslugaReklam::instance) ObslugaReklam::instance->ReklamaZamknieta();
}
