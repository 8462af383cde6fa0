#include <gtest/gtest.h>

#include "engine/data/Files.h"
#include "engine/data/Preferences.h"
#include "engine/services/Ads.h"
#include "engine/services/Consent.h"
#include "engine/ui/Control.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Label.h"
#include "engine/ui/RectTransform.h"
#include "game/flow/GameMenager.h"
#include "game/flow/startup/AdLifecycleDiagnostics.h"
#include "game/flow/startup/GDPR_Script.h"
#include "game/flow/startup/ObslugaReklam.h"
#include "game/flow/startup/TermsOfUse.h"
#include "game/interface/InGameUILoader.h"
#include "game/interface/Themes.h"
#include "game/progress/AnalyticsManager.h"
#include "game/save/DataCr.h"
#include "game/save/SaveSlotService.h"
#include "game/ui/pieces/Makers.h"
#include "game/ui/windows/WindowTwoBtn_UI.h"
#include "tests/support/Play.h"

namespace {

// The ending chooses between the current file and the one put aside, ".previous".
std::string Diagnostics(const char* ending = "") { return Files::Read(std::string("ad-lifecycle.log") + ending); }

// Consent given, ads started.
Ref<ObslugaReklam> StartAds(Play& play) {
    Object::Create("Dispatcher")->Add<MyDispacher>();
    Ref<ObslugaReklam> ads = Object::Create("Ads")->Add<ObslugaReklam>();
    Ref<GDPR_Script> consent = Object::Create("Consent")->Add<GDPR_Script>();
    RoutineHandle flow = consent->StartRoutine(consent->PrepareAds());
    // The routine has to end before the ads are initialized, as they depend on its answer.
    EXPECT_TRUE(play.RunUntil([&] { return !flow.Running(); }));
    ads->InitializeAfterConsent();
    return ads;
}

}

TEST(AdDiagnostics, TheFileIsPutAsideWhenItIsFull) {
    Play play;
    // One character over the limit, so the next entry has to move the file. The old one keeps its
    // 131073 characters with nothing added.
    Files::Write("ad-lifecycle.log", std::string(AdLifecycleDiagnostics::LongestFile + 1, 'x'));
    AdLifecycleDiagnostics::Log("first");
    AdLifecycleDiagnostics::RecordError(Log::Kind::Error, std::string(5000, 'e'));
    AdLifecycleDiagnostics::RecordError(Log::Kind::Warning, "not this");
    EXPECT_EQ(Diagnostics(".previous").size(), 131073u);
    std::string now = Diagnostics();
    EXPECT_NE(now.find(" session=" + AdLifecycleDiagnostics::Session() + " uptime="), std::string::npos);
    EXPECT_NE(now.find(" slot=0 scene="), std::string::npos);
    // The error of 5000 characters is cut to 1000. As it must also be the end of the file, the
    // warning logged after it was not written.
    EXPECT_TRUE(now.ends_with(" managed_error " + std::string(1000, 'e') + "\n"));
}

TEST(ConsentFlow, EveryoneWaitingGetsOneAnswer) {
    Play play;
    Ref<GDPR_Script> consent = Object::Create("Consent")->Add<GDPR_Script>();
    std::vector<bool> answers;
    // Two ask before any frame has run. Neither gets an answer within the call, and later both get
    // the same one.
    for (int i = 0; i < 2; ++i) consent->StartConsentProcess([&](bool allowed) { answers.push_back(allowed); });
    EXPECT_TRUE(answers.empty());
    play.Run(0.2f);
    EXPECT_EQ(answers, (std::vector{true, true}));
    EXPECT_FALSE(GDPR_Script::CanUseAds());   // that takes the start-up flow
}

TEST(ConsentFlow, ASilentServiceMeansNoAdsUntilTheNextScene) {
    Play play;
    Consent::standIn = StandIn::Silent;
    Ref<GDPR_Script> consent = Object::Create("Consent")->Add<GDPR_Script>();
    RoutineHandle flow = consent->StartRoutine(consent->PrepareAds());
    // The limit lies between 29 and 31 seconds: still waiting at the first check, given up by the
    // second.
    play.Run(29);
    EXPECT_TRUE(flow.Running());
    play.Run(2);
    EXPECT_FALSE(flow.Running());
    EXPECT_FALSE(GDPR_Script::CanUseAds());
    EXPECT_TRUE(play.LogHas("timed out"));

    Consent::standIn = StandIn::Works;
    // A new consent object stands for the next scene; the failed attempt must not keep it from
    // asking again.
    DestroyNow(consent->object);
    consent = Object::Create("Consent")->Add<GDPR_Script>();
    consent->StartRoutine(consent->PrepareAds());
    play.Run(0.2f);
    EXPECT_TRUE(GDPR_Script::CanUseAds());

    bool completed = false;
    Consent::privacyOptions = true;
    GDPR_Script::ShowPrivacyOptionsAsync([&](bool done) { completed = done; });
    // While the choice is open again the earlier consent does not hold, so no ad may be shown
    // until it is completed.
    EXPECT_FALSE(GDPR_Script::CanUseAds());
    play.Run(0.2f);
    EXPECT_TRUE(completed && GDPR_Script::CanUseAds());
}

TEST(RewardedAds, EveryRequestEnds) {
    Play play;
    Ref<ObslugaReklam> ads = StartAds(play);
    int rewards = 0, failures = 0;
    auto ask = [&] { return ads->PokazReklameZNagroda([&] { ++rewards; }, [&] { ++failures; }); };
    EXPECT_FALSE(ask());
    EXPECT_EQ(failures, 1);

    Ads::standIn = StandIn::Works;
    EXPECT_TRUE(ask());
    play.Run(6);
    EXPECT_EQ(rewards, 1);
    EXPECT_EQ(failures, 1);

    Ads::standIn = StandIn::Fails;
    // Accepted and then failed: true means just that the request was taken, and the failure
    // follows through the callback.
    EXPECT_TRUE(ask());
    play.Run(0.1f);
    EXPECT_EQ(failures, 2);
}

TEST(RewardedAds, OnlyTheOpenedAdRewardsAndLateRewardsCount) {
    Play play;
    Ref<ObslugaReklam> ads = StartAds(play);
    // The service says nothing by itself, so the test can send the events by hand and in an
    // awkward order.
    Ads::standIn = StandIn::Silent;
    int rewards = 0, failures = 0;
    ASSERT_TRUE(ads->PokazReklameZNagroda([&] { ++rewards; }, [&] { ++failures; }));
    AdInfo mine{"mine"}, other{"other"};
    ads->RewardedOpened(mine);
    ads->RewardedEarned("chest", other);
    ads->RewardedClosed(other);
    ads->RewardedClosed(mine);
    // After closing, a reward may still be on its way. 2.5 seconds later the request is still
    // open, and by 3.5 it counts as failed.
    play.Run(2.5f);
    EXPECT_EQ(failures, 0);
    play.Run(1);
    EXPECT_EQ(failures, 1);
    // A reward that comes after the failure is still paid, but the second report of the same one
    // is not.
    ads->RewardedEarned("chest", mine);
    ads->RewardedEarned("chest", mine);
    EXPECT_EQ(rewards, 1);
}

TEST(Interstitials, TheGameGoesOnWithOrWithoutOne) {
    Play play;
    Ref<ObslugaReklam> ads = StartAds(play);
    int ends = 0;
    // Whether an ad is refused or shown, the game gets its one callback within three seconds.
    for (StandIn standIn : {StandIn::Refuses, StandIn::Works}) {
        Ads::standIn = standIn;
        ads->ShowInterstitial([&] { ++ends; });
        play.Run(3);
    }
    EXPECT_EQ(ends, 2);
    ads->interstitialAdsEnabled = false;
    ads->ShowInterstitial([&] { ++ends; });
    // With interstitials switched off the callback comes within the call, with no frame in
    // between.
    EXPECT_EQ(ends, 3);
}

TEST(ProductEvents, AreSentOnceADeviceAndNotBeforeTheServiceIsReady) {
    Play play;
    std::vector<std::string> sent;
    uint64_t token = Log::AddHandler([&](Log::Kind, const std::string& line) {
        // The prefix is 11 characters long, so what is kept is the event's name and its
        // parameters.
        if (line.starts_with("analytics: ")) sent.push_back(line.substr(11));
    });
    AnalyticsManager::OnboardingStep("tutorial_start", 0);
    AnalyticsManager::OnboardingStep("tutorial_start", 0);
    EXPECT_TRUE(sent.empty());
    play.Frame();
    // A third try, now that the service is ready, must add nothing. Three steps, one reward and
    // two equal impressions come to three events.
    AnalyticsManager::OnboardingStep("tutorial_start", 0);
    AnalyticsManager::RewardedAdCompleted("");
    AdInfo ad{"auction", "net", "rewarded", "", "", "", 0.5};
    Ads::impression.Raise(ad);
    Ads::impression.Raise(ad);
    play.Frame();
    Log::RemoveHandler(token);
    EXPECT_EQ(sent.size(), 3u);
    EXPECT_EQ(sent[0], R"(onboarding_step {"step_id":"tutorial_start","step_index":0})");
    // An empty placement is sent under a name of its own instead of as a blank.
    EXPECT_EQ(sent[1], R"(rewarded_ad_completed {"placement":"unknown"})");
    EXPECT_TRUE(sent[2].starts_with(R"(ad_impression {"value":0.5,"currency":"USD")"));
}

TEST(TermsOfUse, AreAskedForUntilAccepted) {
    Engine::Options phone;
    phone.phone = true;
    Play play("", phone);
    Object::Create("Events")->Add<EventSystem>();
    Ref<GameMenager> flow = Object::Create("Flow")->Add<GameMenager>();
    flow->WindowTwoBtn_UI = flow->object->Add<InGameUILoader>();
    flow->WindowTwoBtn_UI->ScenName = "WindowTwoBtn_UI";
    Ref<MediationConsentForIOS> terms = flow->object->Add<MediationConsentForIOS>();
    RoutineHandle asking = terms->StartRoutine(terms->ShowTermsOfUsePanel());
    play.Run(0.2f);
    EXPECT_TRUE(play.IsOpen("WindowTwoBtn_UI"));
    EXPECT_TRUE(play.Picture("terms"));
    // Escape must not count as an answer; the window stays and the routine goes on waiting.
    play.Press(Key::Escape);
    play.Run(1);
    EXPECT_TRUE(play.IsOpen("WindowTwoBtn_UI"));
    EXPECT_TRUE(asking.Running());

    // Both pages can be read first.
    std::vector<std::string> opened;
    uint64_t token = Log::AddHandler([&opened](Log::Kind, const std::string& line) {
        if (line.starts_with("opens ")) opened.push_back(line);
    });
    Ref<Label> text = play.Find("WindowTwoBtn_UI/Panel/Text")->Get<Label>();
    for (int link : {0, 1}) {
        const Rect area = text->Rectangle().WorldRect();
        // The label is searched in steps of 4, along a row and then on to the next, until the
        // wanted link lies under the point. If none is found the tap misses and the list below
        // comes out short.
        Vector2 there = area.Min();
        while (text->LinkAt(there) != link && there.y < area.Max().y) there = there.x < area.Max().x ? there + Vector2(4, 0) : Vector2(area.x, there.y + 4);
        play.Tap(there);
        play.Run(0.1f);
    }
    Log::RemoveHandler(token);
    EXPECT_EQ(opened, (std::vector<std::string>{"opens " + Makers::Ours().termsPage, "opens " + Makers::Ours().privacyPage}));

    WindowTwoBtn_UI::instance->BtnRight->_button->clicked.Raise();
    play.Run(0.2f);
    EXPECT_FALSE(asking.Running());
    EXPECT_EQ(Preferences::GetInt("Velmor.Legal.TermsAcceptedVersion"), 1);

    // Once the acceptance is stored, asking again ends without opening the window.
    asking = terms->StartRoutine(terms->ShowTermsOfUsePanel());
    play.Run(0.2f);
    EXPECT_FALSE(asking.Running() || play.IsOpen("WindowTwoBtn_UI"));
}

TEST(TermsOfUse, AnOldSavedGameMayHoldThem) {
    Play play;
    EXPECT_FALSE(LegalConsentService::MigrateLegacyAcceptanceFromSaveSlots());
    // Finding nothing must leave no trace, or an absent answer could later pass for a stored one.
    EXPECT_FALSE(Preferences::Has(LegalConsentService::AcceptedTermsVersionKey));
    ASSERT_TRUE(SaveSlotService::TrySelectSlot(2));
    Ref<DataCr> data = Object::Create("Data")->Add<DataCr>();
    data->SaveBool("TermsOfUseAccepted", true);
    data->SaveZmienne(false);
    // The migration looks into saved games, so the flag has to be on disk before it is tried
    // again.
    EXPECT_TRUE(data->LastLocalSaveSucceeded());
    EXPECT_TRUE(LegalConsentService::MigrateLegacyAcceptanceFromSaveSlots());
    EXPECT_EQ(LegalConsentService::AcceptedTermsVersion(), 1);
}
