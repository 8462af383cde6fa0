/*
 * Brings about situations that should or should not unlock an achievement, and looks at the
 * unlocked set of the save data afterwards. Apart from the check of the planet lists, the tests
 * start a game with Play and then cause the event through the game's own objects. Achieved reads
 * the current save and Meet needs a captain, so both come after the game has begun.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "engine/object/Pool.h"
#include "engine/scene/ObjectFile.h"
#include "game/captain/carrying/MagazynStatku.h"
#include "game/combat/damage/DeathEffectManager.h"
#include "game/combat/damage/Life.h"
#include "game/enemies/worm/SegmentedWorm2D.h"
#include "game/enemies/worm/SegmentedWormFamily2D.h"
#include "game/items/loot/PickUps.h"
#include "game/places/Bibl_SetPlanet.h"
#include "game/planet/SO_SetPlanety.h"
#include "game/progress/AchievementManager.h"
#include "game/save/records/AchievementState.h"
#include "tests/support/Way.h"

// Each as a player would come by it.

static AchievementState& Achieved() { return *DataCr::instance->InstDataKlas->Achievements; }
static bool Has(AchievementId id) { return Achieved().Unlocked->Contains(id); }

static Ref<Object> Meet(const char* enemy) { return Pools::Get("P").Take(Templates::Find(enemy), Captain()->Position() + Vector3(12, 4)); }

// The enemy gets one frame in the game before it dies, and its death 0.2 s to take effect before
// the test goes on.
static void Beat(Play& play, const char* enemy) {
    const Ref<Object> one = Meet(enemy);
    play.Frame();
    one->Get<DeathEffectManager>()->TestDeath();
    play.Run(0.2f);
}

// What a list names at most "one of, but without the last" never grew: nobody could hunt a cactus tree.
TEST(Achievements, PlanetsHaveAllThatTheirListsName) {
    const Bibl_SetPlanet& all = *Assets::Find<Bibl_SetPlanet>("Planets/All");
    std::vector<Ref<SO_SetPlanety>> presets = all.ZestawPlanet;
    std::ranges::copy(all.ZestawPlanetNiezamieszkanych, std::back_inserter(presets));
    for (const Ref<SO_SetPlanety>& preset : presets) {
        for (const auto* list : {&preset->Rosliny, &preset->ObiektyWPlanecie}) {
            for (const SO_SetPlanety::ComposePref& one : *list) {
                // The upper bound is not drawn, so y - 1 is the most it can give: 0 to 1 yields
                // none and fails, 0 to 2 yields one at best and passes.
                EXPECT_GT(std::max(one.IleNaPlanecieMinMa.x, one.IleNaPlanecieMinMa.y - 1), 0) << one.Prefab->name << " on " << preset->name;
            }
        }
    }
}

// In the zones where none lies about, too.
TEST(Achievements, CrawlersWithMeatAreABigHunt) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    for (int i = 0; i < 10; ++i) Beat(play, "Enemies/RobalZMiesem");
    for (const Ref<PickUp_Zasob>& one : FindAll<PickUp_Zasob>()) {
        if (one->JakiItem == Zasoby::Mieso) one->Collect(Captain());
    }
    EXPECT_TRUE(Has(AchievementId::BigHunt)) << Achieved().VisitMeat << " pieces of meat";
}

TEST(Achievements, AYoungWormIsNoBigGame) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    Captain()->Get<DeathEffectManager>()->Niesmiertelny = true;
    // The order matters, as both worms belong to one game: the young one has to leave the
    // achievement locked before the medium one unlocks it.
    for (const char* kind : {"Worm/Borer", "Worm/Medium"}) {
        const Ref<SegmentedWormFamily2D> worm = Meet(kind)->Get<SegmentedWormFamily2D>();
        play.Run(2);
        ASSERT_TRUE(play.RunUntil([&] {
            // Goes over a copy, since a hit that kills may change the list while it is walked.
            for (const Ref<SegmentedWorm2D>& head : std::vector(worm->Living())) {
                DamageInfo hit(nullptr, 50, 1, {1, 0}, 0, DamageType::Pocisk, head->object->Position().XY());
                head->object->Get<ITakeDamage>()->TakeDamage(hit);
            }
            return worm->Living().empty();
        }, 60));
        EXPECT_EQ(Has(AchievementId::BigGameHunter), std::string_view(kind) == "Worm/Medium") << kind;
    }
}

TEST(Achievements, ASleeperIsARecruitThoughTheMapOpensAmidTheUnloading) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    ASSERT_TRUE(GoToAPlanet(play) && StepOut(play));
    MagazynStatku& hold = *GameMenager::instance->MagazynStatkuOB;
    hold.Dodanie(Zasoby::KomoraHiber, 1);
    hold.Dodanie(Zasoby::Ruda, 40);   // these come out first
    GameMenager::instance->GotToMyShipPoWalce();
    ASSERT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("MyShip"); }, 8));
    // Waits until the unloading is under way but not done. With the ore ahead of the sleeper, the
    // map opens while he is still in the hold.
    ASSERT_TRUE(play.RunUntil([&] { return hold.CoNaStatku.size() < 35; }, 15));
    ASSERT_TRUE(OpenMap(play));
    EXPECT_TRUE(Has(AchievementId::NewRecruit));
}

TEST(Achievements, AThrownBombBeginsAChain) {
    Play play;
    ASSERT_TRUE(HideInEarth(play));
    Captain()->Get<DeathEffectManager>()->Niesmiertelny = true;
    const Tilemap& earth = *Place_Manager::instance->generatorPlanety->TmapContrZiemia->tilemap;
    const Cell buried = earth.WorldToCell(Captain()->Position()) + Cell(2, -1);
    // Two lie side by side in the earth; the third appears in the cell above the left one and is
    // thrown down at it, so one throw has to set off the chain.
    for (int x : {0, 1}) Copy(Templates::Find("Planets/BombaWSkale"), earth.CellToWorld(buried + Cell(x, 0)));
    play.Run(0.5f);
    const Ref<Object> bomb = Pools::Get("P").Take(Templates::Find("Shots/Bomb"), earth.CellCenter(buried + Cell(0, 1)));
    bomb->Get<Body>()->SetVelocity({0, -9});
    EXPECT_TRUE(play.RunUntil([] { return Has(AchievementId::WhatABlast); }, 8));
}

// He closes the lid in the evening and opens it in the morning: nobody tells the game, and its own clocks stood still.
TEST(Achievements, ADayCountsAlsoWhenTheComputerSleptBefore) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    const int before = Achieved().Day;
    constexpr int64_t Day = 86'400'000'000;   // microseconds
    // Moves the UTC clock by 24 h of 3600 s, without a day of play; the 61 s after it are the time
    // the game has to notice.
    Time::SetUtcMicroseconds(Time::UtcMicroseconds() + Day);
    play.Run(61);
    EXPECT_EQ(Achieved().Day, before + 1);
}
