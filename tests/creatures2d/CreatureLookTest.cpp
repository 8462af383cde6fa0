/*
 * Checks that what is drawn agrees with what is simulated: sprites against the ground and the leg
 * bones, drawn movement against velocity, and cannons against their aim. Creatures come either
 * from the templates, complete with a visual rig, or from the scene's own Make where the body is
 * enough. They are given time to settle before anything is measured, since rig, aim and recoil
 * follow over frames and steps. Stretching of sliced sprites is plain arithmetic and is tested
 * with numbers alone.
 */
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/ObjectFile.h"
#include "game/creatures2d/look/CreatureAim2D.h"
#include "game/creatures2d/look/CreatureLegPose2D.h"
#include "game/creatures2d/look/CreatureVisualRig2D.h"
#include "game/creatures2d/look/RaiderSpriteLayout2D.h"
#include "tests/creatures2d/CreatureScene.h"

namespace {

class CreatureLook : public CreatureScene {
protected:
    static Ref<ProceduralCreature2D> FromTemplate(const std::string& name, Vector2 at, float size = 1) {
        Ref<Object> source = Templates::Find("Creatures/" + name);
        // The size is written to the source before copying, and on each call, so a size left there
        // by an earlier call doesn't matter.
        source->Get<ProceduralCreature2D>()->sizeScale = size;
        return Copy(source, at)->Get<ProceduralCreature2D>();
    }
};

constexpr const char* All[] = {"MossRunner",  "ReedStrider",    "PebbleCrawler",   "LanternSkimmer",
                               "ScoutBiped",  "HoundQuadruped", "SpiderQuadruped", "TowerWalker"};

TEST_F(CreatureLook, DrawnFeetStandOnTheGround) {
    Ground();
    for (const char* name : All) {
        for (float size : {1.0f, 2.0f}) {
            for (float way : {-1.0f, 1.0f}) {
                // Start height grows with the size, and so do the tolerances below: at size 2 a
                // foot's lowest edge may lie between -0.14 and 0.06.
                Ref<ProceduralCreature2D> creature = FromTemplate(name, {0, 2.3f * size}, size);
                play.Run(1.5f);
                // Turned after it has settled, with half a second to finish, since a mirrored
                // sprite could hang lower than the unmirrored one.
                creature->SetFacing(way);
                play.Run(0.5f);
                for (const Ref<CreatureRigPart2D>& part : creature->object->Get<CreatureVisualRig2D>()->parts) {
                    const float lowest = part->spriteRenderer->WorldBounds().Min().y;
                    if (part->kind == CreaturePartKind2D::Foot) EXPECT_NEAR(lowest, -0.02f * size, 0.05f * size) << name << part->index;
                    if (part->kind == CreaturePartKind2D::Body || part->kind == CreaturePartKind2D::Head) EXPECT_GT(lowest, 0) << name;
                }
                DestroyNow(creature->object);
            }
        }
    }
}

TEST_F(CreatureLook, PartsLieOnTheBones) {
    Ground();
    Ref<ProceduralCreature2D> creature = FromTemplate("HoundQuadruped", {0, 1});
    Ref<CreatureVisualRig2D> rig = creature->object->Get<CreatureVisualRig2D>();
    // Walks to the left so that the bones are compared in motion and in the mirrored pose.
    creature->SetCommand({-1, 0}, false, false);
    play.Run(1.2f);
    const auto leg = CreatureLegPose2D::Sample(*creature, creature->Legs[2], 1, true);
    Ref<CreatureRigPart2D> thigh = rig->GetPart(CreaturePartKind2D::UpperLeg, 2);
    EXPECT_NEAR(Distance(thigh->object->Position().XY(), leg.hip), 0, 0.06f);
    EXPECT_NEAR(thigh->SegmentLength, Distance(leg.hip, leg.knee), 0.001f);
    // Facing left flips the part across its length, not along it, so the thigh still runs from hip
    // to knee.
    EXPECT_EQ(thigh->mirror->LocalScale().y, -1);

    Vector3 muzzle, direction;
    ASSERT_TRUE(rig->TryGetMuzzle(1, muzzle, direction));
    EXPECT_NEAR(Distance(muzzle.XY(), creature->Aim->Cannons()[1].muzzle), 0, 0.01f);
    EXPECT_LT(direction.x, -0.9f);
    // With one cannon left, index 1 must be refused like index 2. The frame in between lets the
    // rig take up the changed count.
    creature->tuning->cannonCount = 1;
    play.Frame();
    EXPECT_FALSE(rig->TryGetMuzzle(1, muzzle, direction));
    EXPECT_FALSE(rig->TryGetMuzzle(2, muzzle, direction));
}

TEST_F(CreatureLook, SlicedArtStretchesBetweenItsEnds) {
    Vector2 size;
    float scale, left;
    RaiderSpriteLayout2D::SolveSlice(0.1f, 9, {1, 0.5f}, {0.1f, 0, 0.1f, 0}, 0, 0, false, size, scale, left);
    // The ends take 0.1 + 0.1 = 0.2 of the width, and a hair more is kept between them. A length
    // of 0.1 therefore shrinks the whole sprite to 0.1 / 0.201, about 0.4975.
    EXPECT_NEAR(scale, 0.1f / 0.201f, 0.0001f);                 // never squeezed below its ends
    RaiderSpriteLayout2D::SolveSlice(2, 0.5f, {1, 0.5f}, {0.3f, 0, 0.3f, 0}, 0.25f, 0.25f, true, size, scale, left);
    EXPECT_FLOAT_EQ(scale, 1);
    // A bone of 2 with 0.25 added at both ends gives 2.5, and the sprite starts 0.25 before the
    // first joint.
    EXPECT_FLOAT_EQ(size.x, 2.5f);                              // from joint to joint, and a rim beyond each
    EXPECT_FLOAT_EQ(left, -0.25f);
}

TEST_F(CreatureLook, MovesSmoothlyBetweenPhysicsSteps) {
    Ground();
    Ref<ProceduralCreature2D> creature = Make(CreatureSpecies::PebbleCrawler, {0, 1});
    creature->SetCommand({1, 0}, false, false);
    play.Run(1.5f);
    float last = creature->VisualPosition().x;
    std::vector<Vector2> feet(6);
    // Starting as Free keeps the first frame from comparing feet with the zeros they were filled
    // with.
    std::vector<FootPhase> phases(6, FootPhase::Free);
    for (int frame = 0; frame < 120; ++frame) {
        play.Frame(1 / 144.0f);                                 // more frames than steps
        const float x = creature->VisualPosition().x;
        // The drawn body should move by its speed times the frame's length. Without blending
        // between steps it would stand still in some frames and jump in others.
        EXPECT_NEAR(x - last, creature->Velocity().x / 144, 0.006f);
        last = x;
        for (size_t i = 0; i < 6; ++i) {
            const ProceduralLeg2D& leg = creature->Legs[i];
            const Vector2 foot = creature->RenderFoot(leg, 1);
            // Compared only when planted in this frame and the one before; a foot in swing is
            // meant to move, but one on the ground must not slide.
            if (leg.phase == FootPhase::Planted && phases[i] == FootPhase::Planted) EXPECT_LT(Distance(foot, feet[i]), 0.0001f);
            phases[i] = leg.phase;
            feet[i] = foot;
        }
    }
}

TEST_F(CreatureLook, AimsWithinLimits) {
    Ground();
    Ref<ProceduralCreature2D> creature = Make(CreatureSpecies::ScoutBiped, {0, 1.4f});
    play.Run(1);
    Ref<CreatureAim2D> aim = creature->Aim;
    EXPECT_FALSE(aim->Locked);
    aim->SetAimPoint({5, 6});
    play.Run(0.05f);
    EXPECT_FALSE(aim->Locked);                                  // still turning
    play.Run(1);
    EXPECT_TRUE(aim->Locked);
    EXPECT_LT(aim->Cannons()[0].angleError, 1);
    EXPECT_TRUE(aim->FireVisualShot());
    // The second shot comes at once and is refused; the recoil below belongs to the first.
    EXPECT_FALSE(aim->FireVisualShot());
    play.Frame();
    EXPECT_EQ(aim->Recoil, 1);
    // Five units against the creature's axis from the pivot. Even after two seconds of turning the
    // cannon can't get there, so the lock must go.
    aim->SetAimPoint(aim->Cannons()[0].pivot - creature->Axis() * 5);   // right behind
    play.Run(2);
    EXPECT_FALSE(aim->Cannons()[0].withinLimit);
    EXPECT_FALSE(aim->Locked);
}

}
