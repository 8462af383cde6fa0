/*
 * Plays the part of an ad provider with a placeholder that covers the screen. A show request
 * decides at once between showing and failing, but its events come in later frames, through
 * Answers. Open marks an ad as showing, draws the cover and may hold game time; a queued answer
 * calls Close once shownFor seconds of real time have passed.
 */
#include "engine/services/Ads.h"

#include "engine/Engine.h"
#include "engine/panels/Panels.h"
#include "engine/window/Screen.h"

static const EngineHook clear(Engine::Moment::ClearState, [] { Ads::Clear(); });

void Ads::Start(const std::string&) {
    started = true;
    if (standIn == StandIn::Works) Answers::Later([] { rewardedAvailable.RaiseGuarded(AdInfo{"", "placeholder", "rewarded"}); });
}

bool Ads::RewardedAvailable() { return started && !paused && !showing && standIn != StandIn::Refuses; }

// The placeholder covers the screen and takes every press, as an ad does.
static void Cover() {
    Panel::Banner("This could be an ad", {0, 0, static_cast<float>(Screen::width), static_cast<float>(Screen::height)}, 48, Color::White);
}

AdInfo Ads::Open(const char* format) {
    showing = true;
    cover = Panels::drawing.Add(&Cover);
    if (pausesGame) hold.Begin(0);
    return {"auction-" + std::to_string(++auctions), "placeholder", format, "placeholder", "default", "estimated", 0.0};
}

void Ads::Close() {
    showing = false;
    Panels::drawing.Remove(cover);
    hold.End();
}

void Ads::ShowRewarded() {
    if (standIn == StandIn::Silent) return;
    // Silent has left above without an event, so Fails and a missing ad both end in
    // rewardedFailed.
    if (!RewardedAvailable() || standIn == StandIn::Fails) {
        Answers::Later([] { rewardedFailed.RaiseGuarded("there is no ad to show", AdInfo{"", "placeholder", "rewarded"}); });
        return;
    }
    AdInfo ad = Open("rewarded");
    Answers::Later([ad] {
        rewardedOpened.RaiseGuarded(ad);
        impression.RaiseGuarded(ad);
    });
    Answers::Later(
        [ad] {
            // The reward comes while showing is still set. Close has to run before rewardedClosed,
            // so that its listeners can already ask for the next ad.
            rewarded.RaiseGuarded(ad.placement, ad);
            Close();
            rewardedClosed.RaiseGuarded(ad);
        },
        shownFor);
}

void Ads::ShowInterstitial() {
    if (standIn == StandIn::Silent) return;
    // A refused request raises interstitialClosed too, so a game that waits for it goes on.
    if (!started || paused || showing || standIn != StandIn::Works) {
        Answers::Later([] { interstitialClosed.RaiseGuarded(AdInfo{"", "placeholder", "interstitial"}); });
        return;
    }
    AdInfo ad = Open("interstitial");
    Answers::Later([ad] { impression.RaiseGuarded(ad); });
    Answers::Later(
        [ad] {
            Close();
            interstitialClosed.RaiseGuarded(ad);
        },
        shownFor);
}

void Ads::Clear() {
    standIn = StandIn::Refuses;
    shownFor = 2;
    started = paused = pausesGame = showing = false;
    for (auto* event : {&rewardedAvailable, &rewardedOpened, &rewardedClosed, &interstitialClosed, &impression}) event->Clear();
    rewarded.Clear();
    rewardedFailed.Clear();
}
