/*
 * Plays a planet's air down to its end in two ways: by the counter running low, and by calls that
 * end it early. Both tests start on a planet, switch off "Touch" and then steer the shared
 * UI_Tlen_Pasek by writing ObecnyCzas and Pauzuj between stretches of play. Both close alike:
 * counting stops, a perk is taken and UI_Space opens.
 */
#include <gtest/gtest.h>

#include "engine/language/Language.h"
#include "engine/scene/ObjectFile.h"
#include "game/captain/lander/Statek.h"
#include "game/combat/damage/DeathEffectManager.h"
#include "game/hud/bars/UI_Tlen_Pasek.h"
#include "tests/support/Way.h"

// The air of a planet lasts for a while; then the ground quakes, and the lander takes the captain on unhurt.
TEST(Air, RunsOutWithAWarningAndTheLanderComes) {
    Play play;
    ASSERT_TRUE(BeginOnAPlanet(play));
    play.Run(2);
    play.Find("Touch")->SetActive(false);   // the lander would take in who only stands there
    Captain()->Get<DeathEffectManager>()->Niesmiertelny = true;   // nor beasts end his trip
    UI_Tlen_Pasek& air = *UI_Tlen_Pasek::Instance;
    ASSERT_TRUE(air.Counting());
    EXPECT_GT(air.ObecnyCzas, 40);
    play.Picture("air");
    air.Pauzuj = true;
    float left = air.ObecnyCzas;
    play.Run(1);
    EXPECT_EQ(air.ObecnyCzas, left);
    // Low enough to set off the quake, as the same value does further down, so here nothing but
    // the pause can hold it back.
    air.ObecnyCzas = 26;
    play.Run(1.5f);
    EXPECT_FALSE(air.RozwalPlanete) << "not while it stands still";
    // Put back before the pause ends, or the clock would go on from 26 and the quake would come
    // too soon.
    air.ObecnyCzas = left;
    air.Pauzuj = false;
    Ref<Statek> lander = MyFunction::Shared()->StatekPlayer->Get<Statek>();
    lander->PlayerIsOnShip = true;
    play.Run(1);
    EXPECT_EQ(air.ObecnyCzas, left);

    const auto told = [] { return LastTold() == Language::Text("AirRunsOut"); };
    // He still sits in the lander. That held the number a moment ago, yet at 26 the quake starts
    // all the same and just goes untold until he gets out.
    air.ObecnyCzas = 26;
    play.Run(2);
    EXPECT_TRUE(air.RozwalPlanete);
    EXPECT_FALSE(told()) << "he sits in it already";
    lander->PlayerIsOnShip = false;
    play.Run(2.5f);
    EXPECT_TRUE(told());
    play.Picture("air-quake");
    play.Run(20);
    const auto cells = [] { return Place_Manager::instance->generatorPlanety->TmapContrZiemia->GridCellsDict.size(); };
    const size_t before = cells();
    lander->PlayerIsOnShip = true;
    play.Run(5);
    // Up to 49 lost cells are let pass: from 1000, 951 are enough and 950 are not.
    EXPECT_GT(cells() + 50, before) << "the ground holds as long as he sits in it";
    lander->PlayerIsOnShip = false;
    EXPECT_TRUE(air.Counting());
    EXPECT_TRUE(play.IsOpen("Planeta"));
    ASSERT_TRUE(play.RunUntil([&] { return !air.Counting(); }, 6));
    EXPECT_TRUE(TakePerk(play));
    EXPECT_TRUE(play.RunUntil([&] { return play.IsOpen("UI_Space"); }, 20));
    EXPECT_TRUE(play.log.empty());
}

TEST(Air, TheEndCanComeEarlyButOnce) {
    Play play;
    ASSERT_TRUE(BeginOnAPlanet(play));
    play.Find("Touch")->SetActive(false);   // the lander would take in who only stands there
    UI_Tlen_Pasek& air = *UI_Tlen_Pasek::Instance;
    ASSERT_TRUE(play.RunUntil([&] { return air.Counting(); }, 8));
    const Ref<Object> fountain = Copy(Templates::Find("Planets/Fountain"), Captain()->Position() - Vector3(3, 8));
    air.WczesniejszeRozwalniePlanety();
    play.Run(6);
    // A second call must not cut the time again: 11 seconds after the first one the air still
    // counts.
    air.WczesniejszeRozwalniePlanety();
    play.Run(5);
    EXPECT_TRUE(air.Counting());
    EXPECT_TRUE(fountain->Active());
    air.Pauzuj = true;   // he just fell
    play.Run(3);
    for (int i = 0; i < 2; ++i) Place_Manager::instance->generatorPlanety->TmapContrZiemia->RozwalPlanete();
    EXPECT_TRUE(play.RunUntil([&] { return !fountain->Active(); }, 5)) << "it doesn't hang on in the empty sky";
    EXPECT_TRUE(air.Counting());
    // About 11 seconds of running clock went by before the pause, so the early end is due some
    // 12.5 seconds after the first call, pause not counted.
    air.Pauzuj = false;
    play.Run(1.5f);
    EXPECT_FALSE(air.Counting());
    EXPECT_TRUE(TakePerk(play));
    EXPECT_TRUE(play.RunUntil([&] { return play.IsOpen("UI_Space"); }, 20));
}
