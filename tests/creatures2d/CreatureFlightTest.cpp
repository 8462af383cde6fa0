/*
 * Drives simulated creatures through flying, landing and walking, then checks where they end up
 * and what their jetpack and motor report. A test lays ground, spawns a creature and feeds
 * movement intents to the motor step by step; results are read back from the body, the jetpack and
 * the motor. The fixture holds handles to the current creature, so loops over species destroy the
 * old one before the next is spawned. The walking tests reuse the same helpers, and the last test
 * steps the flight motion state without a scene.
 */
#include <random>

#include "game/creatures2d/motion/CreatureAgentMotor2D.h"
#include "game/creatures2d/motion/CreatureJetpack2D.h"
#include "tests/creatures2d/CreatureScene.h"

namespace {

using enum CreatureTravelMode2D;
using Jets = CreatureJetpackState2D;

class CreatureFlight : public CreatureScene {
protected:
    // The start position grows with the size: {0, 1.4} at size 2 becomes {0, 2.8}. The run at the
    // end gives the creature 1.5 s to drop and settle before the test sends its first command.
    void Spawn(CreatureSpecies species, Vector2 at = {0, 1.4f}, float size = 1) {
        Ground();
        creature = Make<CreatureJetpack2D, CreatureAgentMotor2D>(species, at * size, size);
        jetpack = creature->object->Get<CreatureJetpack2D>();
        motor = creature->object->Get<CreatureAgentMotor2D>();
        play.Run(1.5f);
    }
    // Keeps asking for it, as whoever steers does.
    void Hold(float seconds, const CreatureMoveIntent2D& move) {
        // A command lapses when it isn't renewed, so it is submitted again before each step. Time
        // counts in steps of 0.02 s: one second is about 50 steps, and a positive time below 0.02
        // s still gives one step.
        for (float t = 0; t < seconds; t += 0.02f) {
            motor->Submit(move);
            Steps(1);
        }
    }
    void Fly(float seconds, Vector2 input) { Hold(seconds, {input, CreatureTravelMode2D::Fly}); }

    // Handles to the creature spawned last. Hold steers through motor, so a test that builds its
    // creature without Spawn has to set motor itself.
    Ref<ProceduralCreature2D> creature;
    Ref<CreatureJetpack2D> jetpack;
    Ref<CreatureAgentMotor2D> motor;
};

TEST_F(CreatureFlight, TakesOffHoversAndLandsOnALedge) {
    // Centre and size: the ledge reaches from x 3.5 to 8.5 with its top at 2.5.
    Ground({6, 1}, {5, 3});
    for (CreatureSpecies species : {CreatureSpecies::MossRunner, CreatureSpecies::HoundQuadruped, CreatureSpecies::ScoutBiped}) {
        Spawn(species);
        Fly(2.2f, {0, 1});
        EXPECT_EQ(jetpack->State, Jets::Flying);
        EXPECT_GT(jetpack->Thrust, 0.5f);
        Fly(1, {0, 0.1f});
        const Vector2 hovering = creature->Position();
        // No direction is given here, so keepAirborne alone has to hold the place; drifting half a
        // unit within the second fails.
        Hold(1, {.mode = CreatureTravelMode2D::Fly, .keepAirborne = true});
        EXPECT_LT(Distance(creature->Position(), hovering), 0.5f);
        Fly(1, {1, 0.1f});
        Fly(0.5f, {0.4f, 0.1f});
        Hold(8, {.mode = Land, .hasLandingPoint = true, .landingPoint = {6, 3.4f}});
        EXPECT_EQ(jetpack->State, Jets::Stowed) << static_cast<int>(species);
        EXPECT_EQ(jetpack->CompletedLandings, 1);
        // The ledge's top is 2.5, so a body above 3.1 stands on the ledge and not on the ground
        // beside it.
        EXPECT_GT(creature->Position().y, 2.5f + 0.6f);
        EXPECT_GE(creature->SupportCount, 2);
        DestroyNow(creature->object);
    }
}

TEST_F(CreatureFlight, StaysDownWithoutRoomAbove) {
    // A ceiling with its underside at 2.35 - 0.5 = 1.85, too low to take off beneath.
    Ground({0, 2.35f}, {20, 1});
    Spawn(CreatureSpecies::MossRunner, {0, 1});
    int blocked = 0;
    jetpack->onTakeoffBlocked.Add([&] { ++blocked; });
    Fly(2, {0.5f, 1});
    EXPECT_FALSE(creature->Flying);
    // Two seconds hold about 2 / 0.7 = 2.9 tries; the tolerance of one allows for when the first
    // falls.
    EXPECT_NEAR(blocked, 3, 1);                    // one try in 0.7 s
    EXPECT_GT(creature->Position().x, 1);          // it walks on meanwhile
}

TEST_F(CreatureFlight, LooksForAnotherPlaceWhenItsPlatformGoes) {
    Ref<BoxCollider> platform = Ground({0, 2}, {6, 0.5f});
    // A second platform from x -8 to -4, separated from the first, which ends at -3, by a gap of
    // one unit.
    Ground({-6, 2}, {4, 0.5f});
    Spawn(CreatureSpecies::LanternSkimmer, {3.9f, 1});
    // Spawned beside the platform, whose edge is at x 3, and only then put above it, so that the
    // flight begins over the place it shall land on.
    creature->Respawn({0, 5});
    Fly(2, {0, 0.6f});
    ASSERT_EQ(jetpack->State, Jets::Flying);
    const CreatureMoveIntent2D land{.mode = Land, .hasLandingPoint = true, .landingPoint = {0, 3}};
    Hold(0.8f, land);
    // Without a chosen site the checks below would prove nothing, so the test stops here if there
    // is none.
    ASSERT_TRUE(jetpack->landingPlanner->HasSite());
    DestroyNow(platform->object);
    Hold(0.1f, land);
    EXPECT_FALSE(jetpack->landingPlanner->HasSite());
    EXPECT_EQ(jetpack->AbortedApproaches, 1);
    Hold(9, land);
    // Which ground it found instead is left open: stowed, with two feet or more supported, is
    // enough.
    EXPECT_EQ(jetpack->State, Jets::Stowed);
    EXPECT_GE(creature->SupportCount, 2);
}

TEST_F(CreatureFlight, LandsByItselfAndNeedsANewWishToFlyAgain) {
    Spawn(CreatureSpecies::MossRunner);
    Fly(1.6f, {0, 1});
    Fly(8, {0, -0.5f});                            // sinks with the key still held
    EXPECT_EQ(jetpack->State, Jets::Stowed);
    // The held key still sends Fly, yet it must not lift off again. The push upwards below, after
    // the one downwards, counts as a new wish.
    EXPECT_TRUE(jetpack->AwaitingNewFlightCommand());
    Fly(0.5f, {0, 1});
    EXPECT_NE(jetpack->State, Jets::Stowed);
}

TEST_F(CreatureFlight, LandsOnMovingGroundFromHighAbove) {
    Spawn(CreatureSpecies::MossRunner);
    Ref<Object> platform = Object::Create("platform");
    platform->SetPosition({0, 5});
    Ref<Body> body = platform->Add<Body>();
    body->SetKind(BodyKind::Kinematic);
    platform->Add<BoxCollider>()->SetSize({7, 0.5f});
    creature->Respawn({0, 15});
    Fly(1.2f, {0, 0.3f});
    ASSERT_EQ(jetpack->State, Jets::Flying);
    // Steps of 0.014 radians over 700 rounds make 9.8, about one and a half swings. The platform
    // is 7 wide and its centre moves 2 to either side, so the stretch from -1.5 to 1.5 stays
    // covered.
    for (int i = 0; i < 700; ++i) {
        body->MoveTo({2 * std::sin(static_cast<float>(i) * 0.014f), 5});
        // One step for each move of the platform, as 0.01 s is less than a step. A longer hold
        // would let the platform lag behind its curve.
        Hold(0.01f, {.mode = Land});
    }
    EXPECT_EQ(jetpack->State, Jets::Stowed);
    // The platform's top is at 5.25, so this height rules out a landing on the ground below.
    EXPECT_GT(creature->Position().y, 5.5f);
    EXPECT_EQ(creature->SupportCount, 4);
}

TEST_F(CreatureFlight, ClimbsOutOfALandingOnRequest) {
    Spawn(CreatureSpecies::MossRunner);
    Fly(2.5f, {0, 1});
    Hold(0.6f, {.mode = Land});
    // The landing must still be under way, or there would be nothing to cancel; a longer hold
    // above could let it finish.
    ASSERT_EQ(jetpack->State, Jets::Landing);
    Fly(0.1f, {0, 0.5f});
    EXPECT_EQ(jetpack->State, Jets::Flying);
    EXPECT_EQ(jetpack->ManualLandingCancels, 1);
}

// Adds nothing to the flight fixture; it gives the walking tests a group name of their own.
class CreatureMotor : public CreatureFlight {};

TEST_F(CreatureMotor, StopsBeforeLedgesAndWalls) {
    Ground({0, 4}, {10, 2});                       // a table: its edges at -5 and 5
    Ground({-3, 6}, {1, 2});                       // with a wall
    for (int species = 0; species < 8; ++species) {
        Spawn(static_cast<CreatureSpecies>(species), {0, 7.5f});
        Hold(6, {.input = {1, 0}});
        // Holds from both sides: past 2.5 it didn't stop far too early, and above y 5, the table's
        // top, it didn't fall off.
        EXPECT_GT(creature->Position().x, 2.5f) << species;
        EXPECT_GT(creature->Position().y, 5) << species;
        EXPECT_TRUE(motor->Blocked) << species;
        Hold(8, {.input = {-1, 0}});
        EXPECT_LT(creature->Position().x, 0) << species;
        // The wall's right face is at -2.5; a tenth more is allowed for leaning against it.
        EXPECT_GT(creature->Position().x, -2.6f) << species;
        DestroyNow(creature->object);
    }
}

TEST_F(CreatureMotor, TakesSlopesForNoLedges) {
    Ref<PolygonCollider> hill = Object::Create("hill")->Add<PolygonCollider>();
    hill->SetPoints({{4, -1}, {4, 0}, {7.5f, 2}, {11, 0}, {11, -1}});   // 30 degrees up, and down again
    for (int species = 0; species < 8; ++species) {
        Spawn(static_cast<CreatureSpecies>(species), {0, 2.3f});
        // Stops as soon as it is past the hill, which ends at x 11, so the 20 s are a limit for
        // slow species and not a fixed walk.
        for (int i = 0; i < 20 && creature->Position().x < 13; ++i) Hold(1, {.input = {1, 0}});
        EXPECT_GT(creature->Position().x, 13) << species;
        DestroyNow(creature->object);
    }
}

TEST_F(CreatureMotor, LeansIntoStairs) {
    // Tops rise from 0.1 by 0.2 a step: for i = 7 the centre is at 0.3 and the height 2.4, which
    // gives 1.5. That equals the top of the platform below, which begins at x 8 where the last
    // step ends.
    for (int i = 0; i < 8; ++i) Ground({4.25f + 0.5f * static_cast<float>(i), 0.1f * static_cast<float>(i) - 0.4f}, {0.5f, 1 + 0.2f * static_cast<float>(i)});
    Ground({18, 0.3f}, {20, 2.4f});
    for (int species = 0; species < 8; ++species) {
        Spawn(static_cast<CreatureSpecies>(species), {0, 2.3f});
        for (int i = 0; i < 25 && creature->Position().x < 10; ++i) Hold(1, {.input = {1, 0}});
        EXPECT_GT(creature->Position().x, 10) << species;
        for (int i = 0; i < 25 && creature->Position().x > 2; ++i) Hold(1, {.input = {-1, 0}});
        EXPECT_LT(creature->Position().x, 2) << species;
        DestroyNow(creature->object);
    }
}

TEST_F(CreatureMotor, WalksOnOverRoughGround) {
    for (uint32_t seed : {15, 16, 21, 29, 43}) {
        std::mt19937 chance(seed);
        // The generator's numbers are fixed by its seed, but the distribution's are up to the
        // standard library, so another library may build other ground from the same seed.
        const auto between = [&](float low, float high) { return std::uniform_real_distribution(low, high)(chance); };
        Vector2 corner(3, 0);
        std::vector<Vector2> outline{{-8, -9}, {-8, 0}, corner};
        for (corner.x = 3.5f; corner.x < 25; corner.x += between(0.5f, 1.6f)) {
            // Height is drawn before the loop draws the next distance. Swapping the draws changes
            // the ground for all seeds. The steepest edge possible climbs 0.45 over 0.5, about 42
            // degrees.
            corner.y += between(-0.45f, 0.45f);
            outline.push_back(corner);
        }
        outline.insert(outline.end(), {{60, corner.y}, {60, -9}});
        Ref<PolygonCollider> ground = Object::Create("ground")->Add<PolygonCollider>();
        ground->SetPoints(outline);
        for (CreatureSpecies species : {CreatureSpecies::ScoutBiped, CreatureSpecies::HoundQuadruped}) {
            // Made without a jetpack, so it has to get across on foot. Both handles are set here
            // because Hold uses motor.
            creature = Make<CreatureAgentMotor2D>(species, {0, 2.3f});
            motor = creature->object->Get<CreatureAgentMotor2D>();
            for (int i = 0; i < 40 && creature->Position().x < 24; ++i) Hold(1, {.input = {1, 0}});
            EXPECT_GT(creature->Position().x, 24) << "seed " << seed << ", " << creature->tuning->legCount << " legs";
            DestroyNow(creature->object);
        }
        DestroyNow(ground->object);
    }
}

TEST_F(CreatureMotor, ObeysOneAtATimeAndForgetsOldCommands) {
    Spawn(CreatureSpecies::MossRunner);
    EXPECT_TRUE(motor->TrySubmit({.input = {3, 4}}, CreatureControlOwner2D::External));
    // Inputs longer than one are cut to length one: {3, 4} has length 5 and becomes {0.6, 0.8}.
    EXPECT_EQ(motor->LastRequested().input, Vector2(0.6f, 0.8f));
    // The external owner's command is still fresh, so the other owner is turned away and the
    // refusal counted.
    EXPECT_FALSE(motor->TrySubmit({.input = {-1, 0}}, CreatureControlOwner2D::Autonomous));
    EXPECT_EQ(motor->RejectedCommands, 1);
    play.Run(0.3f);
    EXPECT_GT(creature->MoveInput().x, 0);
    // Half a second after the command in all: it still worked at 0.3 s and must have lapsed by
    // now.
    play.Run(0.2f);
    EXPECT_EQ(creature->MoveInput(), Vector2());
    const uint32_t epoch = motor->ControlEpoch;
    motor->ClaimControl(CreatureControlOwner2D::Autonomous);
    EXPECT_EQ(motor->ControlEpoch, epoch + 1);
}

TEST(CreatureFlightFeel, SurvivesNonsense) {
    CreatureFlightMotionSettings2D settings;
    settings.maximumPitch = 50;
    settings.hoverHeight = NAN;
    CreatureFlightMotionState2D state;
    state.Begin(0, 7, 1, true);
    const CreatureFlightSample2D still{.flightSpeed = 4, .climbSpeed = 3, .groundDistance = 5, .standHeight = 1};
    EXPECT_FALSE(state.Step(settings, still, 0.2f).valid);   // too long a step
    // A refused step leaves the state as it was, so no time has passed for it.
    EXPECT_EQ(state.Age, 0);
    EXPECT_TRUE(state.Step(settings, still, 0.02f).valid);
    // Stepping corrects the caller's settings in place: a pitch of 50 comes down to 35, and a
    // height that is no number becomes 0.025.
    EXPECT_EQ(settings.maximumPitch, 35);
    EXPECT_FLOAT_EQ(settings.hoverHeight, 0.025f);
    CreatureFlightSample2D broken = still;
    broken.velocity.x = NAN;
    EXPECT_FALSE(state.Step(settings, broken, 0.02f).valid);
}

}
