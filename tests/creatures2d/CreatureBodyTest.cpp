/*
 * Sets creatures on simple ground, lets them settle for a while, then compares body height, feet
 * and speed with the values in their own tuning. Most tests go through the species one after
 * another and destroy each creature before making the next, so that none meets the one before it.
 * Time passes through play.Run where only the outcome counts, and through Steps where something
 * must hold at single physics steps. Limits on lengths often grow with the creature's size or leg
 * length, so one test fits small and large bodies.
 */
#include "game/creatures2d/body/CreatureCorpsePose2D.h"
#include "game/creatures2d/look/CreatureLegPose2D.h"
#include "tests/creatures2d/CreatureScene.h"

namespace {

class CreatureBody : public CreatureScene {};
// Species are made by casting 0 to 7, so this has to keep pace with the enumeration.
constexpr int AllSpecies = 8;

// Returns copies, so the feet of an earlier moment can be compared with the legs as they are
// later.
std::vector<Vector2> Feet(const ProceduralCreature2D& creature) {
    std::vector<Vector2> feet;
    for (const ProceduralLeg2D& leg : creature.Legs) feet.push_back(leg.position);
    return feet;
}

TEST_F(CreatureBody, StandsStill) {
    Ground();
    for (int species = 0; species < AllSpecies; ++species) {
        for (float size : {0.5f, 1.0f, 2.5f}) {
            // The starting height grows with the size, as do the limits for height and jitter:
            // size 2.5 starts at 5.5 and may stand 0.3 off its standHeight.
            Ref<ProceduralCreature2D> creature = Make(static_cast<CreatureSpecies>(species), {0, 2.2f * size}, size);
            play.Run(3);
            const std::string what = "species " + std::to_string(species) + " size " + std::to_string(size);
            EXPECT_EQ(creature->SupportCount, creature->tuning->legCount) << what;
            EXPECT_NEAR(creature->Position().y, creature->tuning->standHeight, 0.12f * size) << what;
            const Vector2 at = creature->Position();
            const std::vector<Vector2> feet = Feet(*creature);
            float jitter = 0;
            for (int i = 0; i < 100; ++i) {
                Steps(1);
                // Measured from the first position and not from step to step, so a slow drift
                // counts as well as a tremble.
                jitter = std::max(jitter, Distance(creature->Position(), at));
            }
            EXPECT_LT(jitter, 0.003f * size) << what;
            for (size_t i = 0; i < feet.size(); ++i) EXPECT_LT(Distance(creature->Legs[i].position, feet[i]), 0.0001f) << what;
            DestroyNow(creature->object);
        }
    }
}

TEST_F(CreatureBody, WalksOnFeetThatDoNotSlide) {
    Ground();
    for (int species = 0; species < AllSpecies; ++species) {
        for (float way : {-1.0f, 1.0f}) {
            Ref<ProceduralCreature2D> creature = Make(static_cast<CreatureSpecies>(species), {0, 2.2f});
            play.Run(1);
            creature->SetCommand({way, 0}, false, false);
            // Half a second to get going, so that the start from rest isn't part of the measured
            // way.
            play.Run(0.5f);
            const float start = creature->Position().x;
            int supported = 0;
            for (int i = 0; i < 200; ++i) {
                // A copy of all legs, because the step changes them in place.
                const std::vector<ProceduralLeg2D> before = creature->Legs;
                Steps(1);
                supported += creature->SupportCount > 0;
                for (size_t leg = 0; leg < before.size(); ++leg) {
                    // Only a foot that is planted both before and after the step has to stay put;
                    // one that lifts or comes down in it may move.
                    if (before[leg].phase != FootPhase::Planted || creature->Legs[leg].phase != FootPhase::Planted) continue;
                    ASSERT_LT(Distance(before[leg].position, creature->Legs[leg].position), 0.0001f);
                }
                ASSERT_NEAR(creature->Position().y, creature->tuning->standHeight, 0.25f) << species;
            }
            // Multiplying by way makes progress positive in both directions: from -1 to -5 with
            // way -1 gives 4. The 200 steps of 0.02 s last 4 s, and 35% of the full speed over
            // that time is enough.
            EXPECT_GT((creature->Position().x - start) * way, 0.35f * creature->tuning->speed * 4) << species;
            EXPECT_GT(supported, 150) << species;
            EXPECT_EQ(creature->Facing, way);
            DestroyNow(creature->object);
        }
    }
}

TEST_F(CreatureBody, ClimbsSlopesAndSteps) {
    Ground();
    Ground({11.5f, 0.5f}, {12, 2}, 20);                                            // a ramp
    // Each block lies one unit further left and 0.2 higher than the last; their tops are at 0.1,
    // 0.3, 0.5 and 0.7. Walking left meets these stairs, walking right the ramp.
    for (int step = 0; step < 4; ++step) Ground({-8.0f - static_cast<float>(step), -0.9f + 0.2f * static_cast<float>(step)}, {2, 2});
    for (float way : {-1.0f, 1.0f}) {
        Ref<ProceduralCreature2D> creature = Make(CreatureSpecies::MossRunner, {0, 1});
        play.Run(0.5f);
        creature->SetCommand({way, 0}, false, false);
        play.Run(3);
        EXPECT_GT(creature->Position().y, 1.2f) << way;
        DestroyNow(creature->object);
    }
}

TEST_F(CreatureBody, RidesAMovingPlatform) {
    Ref<Body> platform = Ground({0, -0.5f}, {6, 1})->object->Add<Body>();
    platform->SetKind(BodyKind::Kinematic);
    Ref<ProceduralCreature2D> creature = Make(CreatureSpecies::HoundQuadruped, {0, 1});
    play.Run(1);
    platform->SetVelocity({1.5f, 0.4f});
    play.Run(0.7f);
    // Taken only after 0.7 s, when the creature has caught up with the platform's speed. In the
    // next 2 s the platform goes 3 to the right and 0.8 up, while this offset may change by less
    // than 0.05.
    const Vector2 offset = creature->Position() - platform->Position();
    play.Run(2);
    EXPECT_LT(Distance(creature->Position() - platform->Position(), offset), 0.05f);
    EXPECT_EQ(creature->SupportCount, 4);
}

TEST_F(CreatureBody, JumpsOffItsFeetAndComesBack) {
    Ground();
    Ref<ProceduralCreature2D> creature = Make(CreatureSpecies::MossRunner, {0, 1});
    play.Run(1);
    const float standing = creature->Position().y;
    creature->SetCommand({}, true, false);
    Steps(12);
    EXPECT_EQ(creature->SupportCount, 0);
    EXPECT_GT(creature->Position().y, standing + 0.4f);
    // The jump command is never taken back, so standing at the old height again also shows that
    // one command doesn't keep it hopping.
    play.Run(2);
    EXPECT_NEAR(creature->Position().y, standing, 0.01f);
}

TEST_F(CreatureBody, FeetDoNotSinkIntoTheGroundWhenItDrops) {
    Ground();
    for (int species = 0; species < AllSpecies; ++species) {
        Ref<ProceduralCreature2D> creature = Make(static_cast<CreatureSpecies>(species), {0, 6});
        float deepest = 0;
        for (int i = 0; i < 100; ++i) {
            Steps(1);
            // Starts from 0, the height of the ground, so only feet below it leave a trace.
            for (const ProceduralLeg2D& leg : creature->Legs) deepest = std::min(deepest, leg.position.y);
        }
        EXPECT_GT(deepest, -0.02f) << species;
        EXPECT_GT(creature->SupportCount, 1) << species;
        DestroyNow(creature->object);
    }
}

TEST_F(CreatureBody, GrowsWhereItStands) {
    Ground();
    Ref<ProceduralCreature2D> creature = Make(CreatureSpecies::ReedStrider, {0, 2});
    play.Run(1);
    creature->sizeScale = 2;   // as an editor would write it
    play.Run(1.5f);
    EXPECT_EQ(creature->SupportCount, 2);
    // 1.53 and 2.05 are this species' standing height and leg length at size 1; at size 2 they
    // become 3.06 and 4.1.
    EXPECT_NEAR(creature->Position().y, 2 * 1.53f, 0.2f);
    EXPECT_FLOAT_EQ(creature->tuning->legLength, 2 * 2.05f);
}

TEST_F(CreatureBody, TakesOffWhenItWantsUpAndLandsWhenItSinks) {
    Ground();
    Ref<ProceduralCreature2D> creature = Make(CreatureSpecies::LanternSkimmer, {0, 1});
    play.Run(1);
    creature->SetCommand({0, 1}, false, false);
    play.Run(1);
    EXPECT_TRUE(creature->Flying);
    creature->SetCommand({}, false, false);
    // The climb needs time to die down before the height is read that it should then keep.
    play.Run(0.8f);
    const float height = creature->Position().y;
    EXPECT_GT(height, 2);
    play.Run(1);
    EXPECT_NEAR(creature->Position().y, height, 0.1f);   // hovers
    creature->SetCommand({0, -0.6f}, false, false);
    play.Run(3);
    EXPECT_FALSE(creature->Flying);
    EXPECT_EQ(creature->SupportCount, 4);
}

TEST_F(CreatureBody, WalksEvenly) {
    Ground();
    for (int species = 0; species < AllSpecies; ++species) {
        Ref<ProceduralCreature2D> creature = Make(static_cast<CreatureSpecies>(species), {0, 2.2f});
        play.Run(1);
        float slowest = Infinity, fastest = 0;
        for (int i = 0; i < 200; ++i) {
            creature->SetCommand({1, 0}, false, false);
            Steps(1);
            // The first 80 steps, 1.6 s, are left out because it is still gathering speed.
            if (i < 80) continue;
            slowest = std::min(slowest, creature->Velocity().x);
            fastest = std::max(fastest, creature->Velocity().x);
        }
        // If the slowest is 2, the fastest must stay below 2.5. A creature that stops or turns
        // back fails too, since the right side is then zero or less while fastest never falls
        // below 0.
        EXPECT_LT(fastest, slowest * 1.25f) << species;
        DestroyNow(creature->object);
    }
}

// Wherever the edge of a lift comes down on it, also between its two chunks.
TEST_F(CreatureBody, SlipsOutFromUnderALift) {
    Ground();
    for (int species = 0; species < AllSpecies; ++species) {
        for (float edge : {-0.2f, 0.0f, 0.2f}) {
            Ref<ProceduralCreature2D> creature = Make(static_cast<CreatureSpecies>(species), {0, 2.2f});
            play.Run(1);
            Ref<Object> lift = Object::Create("lift");
            // The lift is 4 wide, so adding 2 puts its left edge at the creature's x plus edge.
            // That leaves a short way out on the left.
            lift->SetPosition(creature->Position() + Vector2(edge + 2, 4));
            lift->Add<BoxCollider>()->SetSize({4, 0.6f});
            Ref<Body> moving = lift->Add<Body>();
            moving->SetKind(BodyKind::Kinematic);
            moving->SetVelocity({0, -1.5f});
            // The lift is 0.6 thick: at 0.4 its underside is 0.1 above the ground, too low for
            // anything to stay under it.
            play.RunUntil([&] { return lift->Position().y < 0.4f; }, 10);
            moving->SetVelocity({});
            play.Run(1);
            const float left = lift->Position().x - 2;
            EXPECT_LT(std::max(creature->Rear->Position().x, creature->Front->Position().x), left) << species << " at " << edge;
            EXPECT_GT(creature->Position().y, 0.5f) << species << " at " << edge;
            DestroyNow(creature->object);
            DestroyNow(lift);
        }
    }
}

TEST_F(CreatureBody, FallsWhenItDiesAndLiesOnTheGround) {
    Ground({0, -1}, {200, 2}, 8);
    for (int species = 0; species < AllSpecies; ++species) {
        Ref<ProceduralCreature2D> creature = Make<CreatureCorpsePose2D>(static_cast<CreatureSpecies>(species), {0, 2.2f});
        play.Run(1);
        creature->SetCommand({1, 0}, false, false);
        play.Run(0.7f);
        std::vector<Vector2> knees;
        for (const ProceduralLeg2D& leg : creature->Legs) knees.push_back(CreatureLegPose2D::Sample(*creature, leg, 1, false).knee);
        creature->SetMotorEnabled(false);
        creature->BeginCorpsePose();
        // Short enough that the knees are still near where they were in life; a leg that folded
        // the other way would exceed the limit.
        play.Run(0.05f);
        for (size_t i = 0; i < knees.size(); ++i) {   // no knee jumps over to the other side
            const Vector2 knee = CreatureLegPose2D::Sample(*creature, creature->Legs[i], 1, false).knee;
            EXPECT_LT(Distance(knee, knees[i]), 0.3f * creature->tuning->legLength) << species << " leg " << i;
        }
        play.Run(4);
        EXPECT_LT(creature->Velocity().Length(), 0.02f) << species;
        const Vector2 slopeUp = Direction(98);
        // The ground's box is 2 thick, is centred at (0, -1) and is tilted by 8 degrees, so its
        // upward normal points to 98. The centre's distance along that normal plus the half
        // thickness gives the surface, here -0.990 + 1 = about 0.010. A joint whose own distance
        // is less lies in the ground.
        const float surface = Dot(slopeUp, Vector2(0, -1)) + 1;
        for (const ProceduralLeg2D& leg : creature->Legs) {
            const auto pose = CreatureLegPose2D::Sample(*creature, leg, 1, true);
            for (Vector2 joint : {pose.hip, pose.knee, pose.ankle, pose.contact}) {
                EXPECT_GT(Dot(slopeUp, joint), surface - 0.01f) << species;
            }
        }
        DestroyNow(creature->object);
    }
}

}
