/*
 * Runs whole sample scenes for many simulated seconds and checks only the outcome: distance
 * covered, landings, shots and an empty log. Each test starts its own Play with a scene's name,
 * finds the creatures or their components in it, and then lets time pass, with pointer or key
 * input only where a test needs it.
 */
#include "engine/input/Input.h"
#include "game/creatures2d/mind/CreatureCombatDriver2D.h"
#include "game/creatures2d/motion/CreatureJetpack2D.h"
#include "tests/creatures2d/CreatureScene.h"

namespace {

// The three scenes that show the creatures, as a player would see them without touching anything.
class CreatureSamples : public testing::Test {};

TEST_F(CreatureSamples, AllEightCrossTheCourse) {
    Play play("CreaturesCourse");
    std::vector<Ref<ProceduralCreature2D>> herd = FindAll<ProceduralCreature2D>();
    ASSERT_EQ(herd.size(), 8u);
    std::vector<float> start;
    for (const auto& creature : herd) start.push_back(creature->Position().x);
    play.Run(20);
    for (size_t i = 0; i < herd.size(); ++i) {
        EXPECT_GT(herd[i]->Position().x, start[i] + 9) << herd[i]->object->name;
        EXPECT_GT(herd[i]->Position().y, -1) << herd[i]->object->name << " fell into a gap";
    }
    Input::PointerMovedTo(Vector2(10, 200));      // the pointer calls them back
    play.Run(5);
    for (const auto& creature : herd) EXPECT_LE(creature->MoveInput().x, 0.5f);
    // The message after << is evaluated only when the check fails, and then the log has a first
    // entry to show.
    EXPECT_TRUE(play.log.empty()) << play.log[0];
}

TEST_F(CreatureSamples, PilotLandsOnTheLedgeAndObeysKeys) {
    Play play("CreaturesFlight");
    Ref<ProceduralCreature2D> creature = play.FindA<ProceduralCreature2D>();
    Ref<CreatureJetpack2D> jetpack = play.FindA<CreatureJetpack2D>();
    EXPECT_TRUE(play.RunUntil([&] { return jetpack->State == CreatureJetpackState2D::Flying; }, 5));
    // The second wait starts where the first ended, so flying may take up to 5 s to begin and the
    // landing up to 10 s more.
    EXPECT_TRUE(play.RunUntil([&] { return jetpack->CompletedLandings == 1; }, 10));
    EXPECT_NEAR(creature->Position().y, 4.3f, 0.3f);
    const float x = creature->Position().x;
    Input::KeyChanged(Key::Left, true);
    play.Run(0.7f);
    EXPECT_LT(creature->Position().x, x - 0.5f);
    EXPECT_TRUE(play.log.empty()) << play.log[0];
}

TEST_F(CreatureSamples, TeamsFight) {
    Play play("CreaturesFight");
    std::vector<Ref<CreatureCombatDriver2D>> guns = FindAll<CreatureCombatDriver2D>();
    int shots = 0, flights = 0;
    for (const auto& gun : guns) {
        gun->ShotAccepted.Add([&](const CreatureShotRequest2D&) { ++shots; });
        // Every object with a combat driver must also carry a jetpack, since the result is used
        // without a check. The listeners are added before time runs, so no shot or ignition of the
        // 30 s is missed.
        gun->object->Get<CreatureJetpack2D>()->onIgnition.Add([&] { ++flights; });
    }
    play.Run(30);
    EXPECT_GT(shots, 8);
    EXPECT_GT(flights, 0);
    EXPECT_TRUE(play.log.empty()) << play.log[0];
}

// Two of a team that land in one place part again: none stands on the other's back.
TEST_F(CreatureSamples, NoFighterHoldsUpAnother) {
    // A fixed seed makes the run repeatable, so the same fighters meet in the same places.
    Play play("CreaturesFight", {.seed = 16});
    play.Run(9);
    struct Fighter {
        Ref<CreatureCombatDriver2D> gun;
        Vector2 place;
        int shots;
    };
    std::vector<Fighter> idle;
    auto placeOf = [](const Ref<CreatureCombatDriver2D>& gun) { return gun->object->Get<ProceduralCreature2D>()->Position(); };
    for (const auto& gun : FindAll<CreatureCombatDriver2D>()) idle.push_back({gun, placeOf(gun), gun->AcceptedShots});
    EXPECT_TRUE(play.RunUntil([&] {
        // A fighter leaves the list for good once it has fired or moved more than 0.6 from where
        // it stood at 9 s. It needn't do so at the moment the others do; the wait ends when nobody
        // is left.
        std::erase_if(idle, [&](const Fighter& one) { return one.gun->AcceptedShots != one.shots || Distance(placeOf(one.gun), one.place) > 0.6f; });
        return idle.empty();
    }, 11)) << idle.size() << " of them stand still";
}

}
