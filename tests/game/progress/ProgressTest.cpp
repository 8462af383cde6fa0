/*
 * Follows play into achievements and expedition records, first on bare trackers and then through
 * the reports that the running game sends. The tracker tests hand every event over directly and
 * read the state after it, so the order of their calls is the scenario. The two Progress tests put
 * a DataCr into the world, report milestones or blow up barrels, and read the outcome from its
 * InstDataKlas.
 */
#include <gtest/gtest.h>

#include "engine/object/Pool.h"
#include "engine/physics/Body.h"
#include "engine/scene/ObjectFile.h"
#include "engine/services/GamesServices.h"
#include "game/combat/damage/DeathEffectManager.h"
#include "game/common/GameplayMilestones.h"
#include "game/progress/AchievementManager.h"
#include "game/progress/AchievementTracker.h"
#include "game/progress/LeaderboardManager.h"
#include "game/progress/PlanetResourceAchievements.h"
#include "game/save/cloud/MyGooglePlayServices.h"
#include "game/save/DataCr.h"
#include "tests/support/Play.h"

namespace {

using enum AchievementId;

// Starts with fresh state and two module names. Kuchnia alone leaves ShipArchitect locked; with
// Radar added it unlocks.
struct Tracked : AchievementTracker {
    Tracked() : AchievementTracker(New, {"Kuchnia", "Radar"}) {}
    bool Has(AchievementId id) const { return State->Unlocked->Contains(id); }
};

}

TEST(AchievementTracker, CountsEachThingOnce) {
    Play play;
    Tracked tracker;
    int unlocked = 0;
    tracker.Unlocked.Add([&](AchievementId) { ++unlocked; });
    // The first argument is the thing, the second its kind: the same id twice is one module.
    tracker.ModuleBuilt("Kuchnia_1", "Kuchnia");
    tracker.ModuleBuilt("Kuchnia_1", "Kuchnia");
    EXPECT_EQ(tracker.State->ModulesBuilt, 1);
    EXPECT_TRUE(tracker.Has(HomeSweetHome) && !tracker.Has(ShipArchitect));
    EXPECT_EQ(unlocked, 1);
    tracker.ModuleBuilt("Radar_1", "Radar");
    EXPECT_TRUE(tracker.Has(ShipArchitect));

    // i % 24 names k0 to k23 and then k0 again, so 25 calls make 24 kills. The next new id is the
    // 25th and brings PirateHunter.
    for (int i = 0; i < 25; ++i) tracker.EnemyKilled("k" + std::to_string(i % 24), true, false, true, false);
    EXPECT_EQ(tracker.State->PiratesKilled, 24);
    EXPECT_TRUE(tracker.Has(PirateTrouble) && !tracker.Has(PirateHunter));
    tracker.EnemyKilled("last", true, false, false, false);
    EXPECT_TRUE(tracker.Has(PirateHunter));

    // The whole-number division gives 1, 1, 2, 2 up to 15, 15: thirty calls but fifteen different
    // dates.
    for (int day = 1; day <= 30; ++day) tracker.RecordCalendarDay(DateTime(2026, 3, (day + 1) / 2));
    EXPECT_EQ(tracker.State->Day, 15);
    tracker.DayReached(30);
    EXPECT_TRUE(tracker.Has(VeteranCaptain));
}

TEST(AchievementTracker, VisitsAndAttacksEndWhenTheyEnd) {
    Play play;
    Tracked tracker;
    tracker.BeginVisit("Zefir", "v1");
    // "old" is not the visit begun above, so its 10 pieces of meat are left out.
    tracker.Collect("old", "r0", true, false, 10);
    EXPECT_EQ(tracker.State->VisitMeat, 0);
    // The same piece r1 comes twice and counts as 6. Counted twice it would be 12, and ten are
    // enough for IronFever in the saved game test below.
    tracker.Collect("v1", "r1", false, true, 6);
    tracker.Collect("v1", "r1", false, true, 6);
    EXPECT_FALSE(tracker.Has(IronFever));
    tracker.Collect("v1", "r2", true, false, 25);
    EXPECT_TRUE(tracker.Has(BigHunt));
    tracker.EndVisit();
    // The visit is over: its id is still right, but the 6 from before do not grow to 16.
    tracker.Collect("v1", "r3", false, true, 10);
    EXPECT_FALSE(tracker.Has(IronFever));

    tracker.RegisterPlanetResources("Zefir", {"1:1:0", "1:2:0"});
    tracker.RegisterPlanetResources("Boreasz", {"5:5:0"});
    tracker.CollectPlanetResource("Zefir", "1:1:0");
    // A place that was not registered does not stand in for "1:2:0", which is still to be
    // collected.
    tracker.CollectPlanetResource("Zefir", "9:9:0");
    EXPECT_FALSE(tracker.Has(NothingLeft));
    tracker.CollectPlanetResource("Zefir", "1:2:0");
    EXPECT_TRUE(tracker.Has(NothingLeft) && tracker.State->PlanetResources->Empty());

    tracker.BeginAttack("a1");
    tracker.PlayerDefenseAction();
    // An attack is finished by its own id; another id leaves a1 open, with the defence already
    // noted.
    tracker.FinishAttack("other", true);
    EXPECT_FALSE(tracker.Has(UnderAttack));
    tracker.FinishAttack("a1", true);
    EXPECT_TRUE(tracker.Has(UnderAttack) && !tracker.Has(NotMyProblem));
    // A tank that was full before earns nothing: 100 to 100 fails, 90 to 100 counts.
    tracker.Refuel(100, 100, 100, true);
    EXPECT_FALSE(tracker.Has(FullTank));
    tracker.Refuel(90, 100, 100, true);
    EXPECT_TRUE(tracker.Has(FullTank));
    // The limit includes 5 of 100; 6 is already too much.
    tracker.MissionCompleted(6, 100);
    EXPECT_FALSE(tracker.Has(CloseCall));
    tracker.MissionCompleted(5, 100);
    EXPECT_TRUE(tracker.Has(CloseCall));
}

TEST(LeaderboardTracker, KeepsTheBestOfAllExpeditions) {
    Play play;
    Shared<LeaderboardState> state = New;
    LeaderboardTracker tracker(state);
    state->DeepestJourney = 2;
    tracker.BeginExpedition(true, 3, "e1");
    EXPECT_TRUE(tracker.RecordKill("k1"));
    EXPECT_FALSE(tracker.RecordKill("k1"));
    // The same id again goes on with the running expedition: the zone stays 3 and the kill is
    // kept, though 2 is passed here.
    tracker.BeginExpedition(false, 2, "e1");
    LeaderboardResult result = tracker.FinalizeExpedition(0);
    EXPECT_TRUE(result.DeepestJourneyNewBest && result.BeastwatchNewBest);
    EXPECT_EQ(result.Zone, 3);
    EXPECT_EQ(result.ExpeditionKills, 1);
    result = tracker.FinalizeExpedition(0);
    EXPECT_FALSE(result.DeepestJourneyNewBest || result.BeastwatchNewBest);
    EXPECT_FALSE(tracker.RecordKill("k2"));
    // Zone 3 equals the record by now, and a tie is no new best.
    tracker.BeginExpedition(true, 3, "e2");
    EXPECT_FALSE(tracker.FinalizeExpedition(0).DeepestJourneyNewBest);
}

// From a landing and a kill to the games service, once it is signed in.
TEST(Progress, ReachesTheSavedGameAndTheGamesService) {
    Play play;
    Object::Create("Services")->Add<MyGooglePlayServices>();
    Ref<DataCr> store = Object::Create("Store")->Add<DataCr>();
    play.Run(1);
    LeaderboardManager::Instance->BeginExpedition(true, 2, 1, "P");
    GameplayMilestones::Report(MilestoneKind::PlanetReady, nullptr, "Zefir");
    GameplayMilestones::Report(MilestoneKind::PlanetLanded);
    Ref<Object> bug = Object::Create("Pajak(Clone)");
    Ref<DeathEffectManager> life = bug->Add<DeathEffectManager>();
    life->LeaderboardKillReceipt = LeaderboardManager::Instance->RegisterEnemySpawn(life.get());
    // The receipt carries the 2, the 1 and the "P" given to BeginExpedition, then the object's
    // name without "(Clone)".
    EXPECT_TRUE(life->LeaderboardKillReceipt.ends_with("|z2|s1|P|Pajak|1"));
    for (int i = 0; i < 2; ++i) GameplayMilestones::Report(MilestoneKind::EnemyDied, life, "life");
    EXPECT_EQ(store->InstDataKlas->Leaderboards->CurrentExpeditionKills, 1);
    EXPECT_EQ(store->InstDataKlas->Achievements->PiratesKilled, 0);   // on a planet it is none
    const Ref<Object> ore = Object::Create("Ore");
    // CaptureCollection hands back a function, which is called at once with the amount. Ten names
    // for ten pieces, as a repeated one could count once.
    for (int i = 0; i < 10; ++i) PlanetResourceAchievements::CaptureCollection(*ore, Zasoby::Ruda, "piece " + std::to_string(i))(1);
    EXPECT_TRUE(store->InstDataKlas->Achievements->Unlocked->Contains(IronFever));
    GameplayMilestones::Report(MilestoneKind::LeaveExpedition);
    EXPECT_EQ(store->InstDataKlas->Leaderboards->BestBeastwatchKills, 1);
    play.Run(40);
    EXPECT_EQ(store->InstDataKlas->Leaderboards->SubmittedBeastwatchKills, 1);
    EXPECT_EQ(store->InstDataKlas->Leaderboards->SubmittedDeepestJourney, 2);
    EXPECT_TRUE(store->InstDataKlas->Achievements->Unlocked->Contains(FirstContact));
    EXPECT_TRUE(play.log.empty()) << play.log[0];
}

TEST(Progress, ThreeBarrelsOfOneChainAreABlast) {
    Play play;
    Ref<DataCr> store = Object::Create("Store")->Add<DataCr>();
    play.Run(1);
    GameplayMilestones::Report(MilestoneKind::PlanetReady, nullptr, "Zefir");
    // Sets barrels along x without gravity, hits the first alone and leaves the rest to the fire.
    // The groups lie 40 apart, the barrels of one group 2.5.
    auto blowUpAt = [&](std::initializer_list<float> places) {
        std::vector<Ref<Object>> barrels;
        for (float x : places) {
            barrels.push_back(Copy(Templates::Find("Props/FireBarrel"), Vector3(x, 0, 0)));
            barrels.back()->Get<Body>()->gravityScale = 0;
        }
        DamageInfo hit(nullptr, 1, 1, {1, 0}, 1, DamageType::Pocisk);
        barrels[0]->Get<ITakeDamage>()->TakeDamage(hit);
        play.Run(5);   // each burns down first
        return store->InstDataKlas->Achievements->Unlocked->Contains(WhatABlast);
    };
    EXPECT_FALSE(blowUpAt({0, 2.5f}));
    // Four barrels have gone up by now, but two in each chain. The count must not run on from one
    // chain to the next.
    EXPECT_FALSE(blowUpAt({40, 42.5f}));   // another chain
    EXPECT_TRUE(blowUpAt({80, 82.5f, 85}));
}
