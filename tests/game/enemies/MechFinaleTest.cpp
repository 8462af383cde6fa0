/*
 * Checks the mech battle that closes an area, from the seeded choice of mechs to the end of the
 * fight. The roster is tested alone first, then a finale is built twice in the place lab and
 * compared record by record before its mechs are destroyed. The last test takes the campaign's own
 * way to a planet and leaves early, which must not count as a win.
 */
#include <gtest/gtest.h>

#include "engine/scene/ObjectFile.h"
#include "game/combat/damage/Life.h"
#include "game/common/Actions.h"
#include "game/common/MyFunction.h"
#include "game/devtools/places/PlaceDebuggerController.h"
#include "game/enemies/mechs/body/CreatureQztEnemyBridge.h"
#include "game/enemies/mechs/finale/CreatureMechPlanetTrial.h"
#include "game/enemies/ships/BitwaKontroler.h"
#include "game/flow/GameMenager.h"
#include "game/hints/Hints.h"
#include "game/hints/PointerManager.h"
#include "game/places/landing/EnterExitFromPlanet.h"
#include "tests/support/Way.h"

TEST(MechFinale, TheSamePlanetAlwaysGetsTheSameMechs) {
    // Even a seed made of two zeros starts from a state other than zero.
    EXPECT_EQ(CreatureMechSeed2D(0, 0).state, 0x6D2B79F5u);
    CreatureMechSeed2D seed(1100, 0x46494E41);
    EXPECT_EQ(seed.state, 0x27681AD2u);
    // Braces evaluate their elements from left to right, so the three draws come in a fixed order;
    // as function arguments they would not. The outer parentheses keep the macro from splitting at
    // the commas.
    EXPECT_EQ((std::vector{seed.Next(4), seed.Next(4), seed.Next(4)}), (std::vector{3, 0, 2}));

    Play play("MechYard");
    Ref<CreatureMechEnemyLibrary> library = Assets::Find<CreatureMechEnemyLibrary>(CreatureMechEnemyLibrary::RuntimeResourcePath);
    ASSERT_EQ(library->ValidEntries().size(), 4u);
    struct Case {
        int planet;
        size_t mechs;
    };
    // The sizes fit 2 plus one for each full 400 above 700, held between 2 and 5: 1099 gives 2,
    // 1100 gives 3, 1500 gives 4, and 2300 would give 6 but stays at 5.
    for (Case one : {Case{-300, 2}, {0, 2}, {700, 2}, {1099, 2}, {1100, 3}, {1500, 4}, {1900, 5}, {2300, 5}}) EXPECT_EQ(library->BuildFinaleRoster(one.planet).size(), one.mechs) << one.planet;
    // One entry has a name but no template, the other a template but a blank name; neither may
    // enter a roster.
    library->Entries = {{"A", nullptr}, {" ", Templates::Find("Mechs/Scout")}};
    EXPECT_TRUE(library->BuildFinaleRoster(700).empty());
}

// The last planet of area 7: left in the middle, it is found as it was; when the last mech has gone up, the lander comes.
TEST(MechFinale, ClosesAnArea) {
    Play play("TestowanieMiejsc");
    Ref<PlaceDebuggerController> lab = play.FindA<PlaceDebuggerController>();
    ASSERT_TRUE(play.RunUntil([&] { return lab->IsReadyForPlanetTest(); }, 10)) << lab->status;
    lab->level = 7;
    lab->GenerateNextCampaignFinale();
    std::vector<CreatureMechPlanetTrial::SpawnRecord> before;
    Ref<CreatureMechPlanetTrial> trial;
    for (int visit = 0; visit < 2; ++visit) {
        // The first visit uses the finale generated above; the second generates again without
        // asking for the next finale, so both must yield the same place.
        if (visit == 1) lab->Generate();
        ASSERT_TRUE(play.RunUntil([&] { return lab->IsReadyForPlanetTest() && Scenes::IsLoaded("Planeta"); }, 10)) << lab->status;
        trial = play.FindA<CreatureMechPlanetTrial>();
        ASSERT_TRUE(play.RunUntil([&] { return trial->IsComplete; }, 20));
        ASSERT_EQ(trial->SpawnedCount(), 2) << trial->Status;
        EXPECT_LE(trial->MaximumFrameQueries, CreatureMechPlanetTrial::MaximumPhysicsQueriesPerFrame);
        ASSERT_TRUE(StepOut(play));
        EXPECT_TRUE(BitwaKontroler::Instance->BossBattle);
        EXPECT_EQ(BitwaKontroler::Instance->RemainingMechs(), 2);
        int arrows = 0;   // to mechs; none is left of the first visit
        for (const auto& [target, pointer] : PointerManager::instance->pointers) arrows += target && target->GetAbove<CreatureQztEnemyBridge>(true) ? 1 : 0;
        EXPECT_EQ(arrows, 2);
        // Nothing is compared on the first visit, as before is still empty. On the second,
        // positions must match exactly, with no tolerance.
        for (size_t i = 0; i < before.size(); ++i) {
            EXPECT_EQ(trial->SpawnRecords()[i].ModelId, before[i].ModelId);
            EXPECT_TRUE(trial->SpawnRecords()[i].Position == before[i].Position);
        }
        before = trial->SpawnRecords();
    }
    GameMenager::instance->DebugPlaceMode = false;   // in the lab no battle ends
    MyFunction::Shared()->Player->Get<Life>()->LifeT = 1000;   // he only looks on
    bool fetched = false;
    // Stores whether the battle was over at the moment the event came, not merely that it came.
    Event<>::Token token = Actions::OnShipIsFullEvent.Add([&] { fetched = BitwaKontroler::Instance->KoniecBitwy; });   // soon after he may be at home
    // Walks over a copy of the list, so that mechs dying during the loop cannot disturb it. The
    // check at the top of the second pass shows that one dead mech is not enough to bring the
    // lander.
    for (const Ref<Object>& mech : std::vector(trial->SpawnedRoots())) {
        EXPECT_FALSE(fetched);
        DamageInfo end(play.Find("Place lab"), 100000, 1, {1, 0}, 3, DamageType::Pocisk);
        mech->Get<CreatureQztEnemyBridge>()->TakeDamage(end);
        play.Run(7);
    }
    // The handler writes to a local variable, so it must be gone before the test returns.
    Actions::OnShipIsFullEvent.Remove(token);
    EXPECT_TRUE(fetched);
}

// Neither a full lander nor a flight through the gate wins the area. What he found comes along, and the mechs wait for him.
TEST(MechFinale, WhoeverFliesOffLeavesTheAreaAsItWas) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    DataCr& store = *DataCr::instance;
    const PlayerData& data = *store.InstDataKlas;
    // Progress is set before the flight, and the 4 is looked for again at the end as the last
    // sector.
    ReachZone(7, 4);
    ASSERT_TRUE(GoToAPlanet(play) && StepOut(play));
    ASSERT_TRUE(BitwaKontroler::Rages());
    MyFunction::Shared()->Player->Get<Life>()->LifeT = 1000;
    EXPECT_TRUE(play.RunUntil([] { return Hints::Tells("Mechs"); }, 3)) << "what he has to do here";
    play.Run(1.5f);
    play.Picture("mechs-told");
    // Raised by hand while the mechs still live: a full lander alone must not make the planet
    // count as left.
    Actions::OnShipIsFullEvent.Raise();
    play.Run(3);
    EXPECT_FALSE(MojaPlaneta::instance->JuzOdlecialem);

    const Ref<Object> lander = MyFunction::Shared()->StatekPlayer, gate = MojaPlaneta::instance->EnterExitFromPlanetSkr->object;
    lander->Get<Statek>()->WsiadlDoStatku(true);
    EXPECT_TRUE(play.RunUntil([&] {
        // Puts the lander back at the gate on every poll until the ship's scene is loaded; it may
        // vanish during the change of scene, hence the test.
        if (lander) lander->SetPosition(gate->Position());
        return Scenes::IsLoaded("MyShip");
    }, 12));
    EXPECT_FALSE(store.LoadBool(GameMenager::AreaWon));
    EXPECT_TRUE(data.MiejsceZdobyte->Empty());
    EXPECT_EQ(store.LoadInt(SavedKeys::LastSector), 4);
}
