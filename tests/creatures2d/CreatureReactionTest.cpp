/*
 * Pushes simulated creatures and makes them walk and land, then checks how their motion changes
 * and which feedback signals come out. ApplyImpact only queues a hit and a later physics step
 * applies it, so checks on the effects come after Steps or Run. Both fixtures attach the companion
 * components before the creature becomes active and let it stand for a second before a test
 * begins. Signals go from the bridge through its channels to a witness component, which keeps
 * copies for counting.
 */
#include "engine/object/Describe.h"
#include "game/creatures2d/body/CreatureFeedbackBridge2D.h"
#include "game/creatures2d/body/CreatureHitboxRig2D.h"
#include "game/creatures2d/body/CreatureImpactReceiver2D.h"
#include "game/creatures2d/look/CreatureAim2D.h"
#include "game/creatures2d/look/CreatureLegPose2D.h"
#include "tests/creatures2d/CreatureScene.h"

class SignalWitness : public CreatureFeedbackReceiver2D {
public:
    std::vector<CreatureSignal2D> played;
    void Play(const CreatureSignal2D& signal) override { played.push_back(signal); }
};
DESCRIBE_FROM(SignalWitness, CreatureFeedbackReceiver2D)

namespace {

using enum CreaturePartKind2D;

class CreatureImpacts : public CreatureScene {
protected:
    void SetUp() override {
        Ground();
        creature = Make<CreatureImpactReceiver2D, CreatureFeedbackBridge2D>(CreatureSpecies::HoundQuadruped, {0, 1});
        hits = creature->Impacts;
        play.Run(1);
    }
    // An impulse that changes the speed by this much.
    Vector2 Push(float x, float y = 0) const { return Vector2(x, y) * creature->tuning->mass; }

    Ref<ProceduralCreature2D> creature;
    Ref<CreatureImpactReceiver2D> hits;
};

TEST_F(CreatureImpacts, PushStaggerAndRecover) {
    EXPECT_TRUE(creature->ApplyImpact(Body, 0, creature->Position(), Push(2), 0));
    Steps(1);
    EXPECT_NEAR(creature->Velocity().x, 2, 0.5f);
    // Push multiplies by the mass, so the speed changes by 2 whatever the creature weighs. That
    // change gives a stagger of 2 / 3, about 0.67, and a second later it has to be exactly zero.
    EXPECT_NEAR(hits->Stagger, 2.0f / 3, 0.01f);
    EXPECT_LT(creature->DriveFactor(), 0.5f);
    play.Run(1);
    EXPECT_EQ(hits->Stagger, 0);
    EXPECT_EQ(creature->SupportCount, 4);
}

TEST_F(CreatureImpacts, HardOnesTearFeetOffTheGround) {
    creature->ApplyImpact(LowerLeg, 2, creature->Legs[2].position, Push(1.5f), 0);
    Steps(2);
    EXPECT_EQ(creature->Legs[2].phase, FootPhase::Free);
    EXPECT_EQ(creature->SupportCount, 3);
    // The lighter push on one lower leg freed that foot alone. This one changes the body's speed
    // by 6 and has to free all four.
    creature->ApplyImpact(Body, 0, creature->Position(), Push(6), 0);
    Steps(2);
    EXPECT_EQ(creature->SupportCount, 0);
    play.Run(3);
    EXPECT_EQ(creature->SupportCount, 4);
}

TEST_F(CreatureImpacts, ShakeTheHeadWithinLimits) {
    // Measured from the body, so that a movement of the whole creature doesn't count as a shift of
    // the head.
    const Vector2 rest = creature->Aim->PhysicsHeadPosition - creature->Position();
    creature->ApplyImpact(Head, 0, creature->Aim->PhysicsHeadPosition, Push(500), 0);
    float farthest = 0;
    for (int i = 0; i < 20; ++i) {
        Steps(1);
        farthest = std::max(farthest, hits->HeadShift(false).Length());
        EXPECT_LE(std::fabs(hits->HeadAngle(false)), 20.001f);
    }
    EXPECT_GT(farthest, 0.02f);
    EXPECT_LE(farthest, 0.35f * 2 * creature->tuning->bodyRadius * creature->tuning->headScale + 0.0001f);
    play.Run(3);
    EXPECT_LT(Distance(creature->Aim->PhysicsHeadPosition - creature->Position(), rest), 0.02f);
}

TEST_F(CreatureImpacts, CountOncePerAttackAndShareOneBudget) {
    EXPECT_TRUE(hits->ApplyImpact(Body, 0, {}, Push(0.1f), 7));
    EXPECT_FALSE(hits->ApplyImpact(Body, 0, {}, Push(0.1f), 7));
    play.Run(0.6f);
    EXPECT_TRUE(hits->ApplyImpact(Body, 0, {}, Push(0.1f), 7));
    // This step empties the queue, so the 20 hits below find all 16 places free. They carry id 0,
    // which is not checked for repeats; under one ordinary id only the first would be taken.
    Steps(1);

    int queued = 0;
    for (int i = 0; i < 20; ++i) queued += hits->ApplyImpact(Body, 0, creature->Position(), Push(3), 0);
    EXPECT_EQ(queued, 16);
    const int applied = hits->AppliedCount;
    Steps(1);
    EXPECT_EQ(hits->AppliedCount, applied + 3);   // 9 units/s altogether
    EXPECT_LT(creature->Velocity().x, 9.5f);
}

TEST_F(CreatureImpacts, ReachItThroughCapsulesOnItsParts) {
    Ref<Object> proxy = Object::Create("Hitboxes", creature->object);
    Ref<CreatureHitboxRig2D> rig = creature->object->Add<CreatureHitboxRig2D>();
    // The enumerator Body hides the engine's class of that name in this namespace, so the type
    // needs the leading colons.
    rig->proxyBody = proxy->Add<::Body>();
    rig->proxyBody->SetKind(BodyKind::Kinematic);
    for (auto [part, index] : {std::pair(Body, 0), {Head, 0}, {UpperLeg, 1}, {LowerLeg, 3}, {Foot, 0}}) {
        Ref<Object> box = Object::Create("hitbox", proxy);
        box->Add<CapsuleCollider>();
        rig->hitboxes.push_back(box->Add<CreatureHitbox2D>());
        rig->hitboxes.back()->part = part;
        rig->hitboxes.back()->index = index;
    }
    rig->Rebind();
    creature->SetCommand({-1, 0}, false, false);
    play.Run(1.5f);

    const auto leg = CreatureLegPose2D::Sample(*creature, creature->Legs[3], 1, false);
    // The places follow the order of the hitboxes. The third stays empty because no place is
    // worked out for the upper leg, and the loop below leaves out index 2.
    const Vector2 places[] = {creature->Position(), creature->Aim->PhysicsHeadPosition, {}, (leg.knee + leg.ankle) * 0.5f};
    for (size_t i : {0, 1, 3}) EXPECT_TRUE(rig->hitboxes[i]->shape->Contains(places[i])) << i;
    EXPECT_FALSE(rig->hitboxes[4]->IsActive());
    EXPECT_TRUE(rig->hitboxes[3]->ApplyImpact(places[3], Push(0.5f), 0));
    Steps(1);
    EXPECT_EQ(hits->LastImpact.part, LowerLeg);
    EXPECT_EQ(creature->SupportCount > 0, true);   // its own capsules don't carry it or stop it
}

class CreatureFeedback : public CreatureScene {
protected:
    void SetUp() override {
        Ground();
        creature = Make<CreatureFeedbackBridge2D, SignalWitness>(CreatureSpecies::MossRunner, {0, 1});
        bridge = creature->object->Get<CreatureFeedbackBridge2D>();
        witness = creature->object->Get<SignalWitness>();
        for (auto* channel : {&bridge->footPlanted, &bridge->landed, &bridge->impact, &bridge->weaponFired}) {
            channel->receivers.push_back(witness);
        }
        play.Run(1);
        // What the creature signalled while it settled must not be counted by the tests.
        witness->played.clear();
    }
    int Played(CreatureSignalKind2D kind) const {
        return static_cast<int>(std::count_if(witness->played.begin(), witness->played.end(), [&](auto& s) { return s.kind == kind; }));
    }
    Ref<ProceduralCreature2D> creature;
    Ref<CreatureFeedbackBridge2D> bridge;
    Ref<SignalWitness> witness;
};

TEST_F(CreatureFeedback, TellsOfStepsAndLandings) {
    creature->SetCommand({1, 0}, false, false);
    play.Run(1);
    EXPECT_GT(Played(CreatureSignalKind2D::FootPlanted), 5);
    creature->SetCommand({}, false, false);
    play.Run(1);
    witness->played.clear();
    play.Run(1);
    EXPECT_TRUE(witness->played.empty());   // standing is silent
    creature->SetCommand({}, true, false);
    play.Run(2);
    EXPECT_EQ(Played(CreatureSignalKind2D::Landed), 1);
    // The ground is 2 high with its centre at -1, so its top lies at 0 and the landing has to be
    // reported there, not below it.
    EXPECT_GT(witness->played.back().position.y, -0.1f);
}

TEST_F(CreatureFeedback, LimitsWhatOneFrameBrings) {
    // Each of the 70 signals names a different pair of part and index, so none repeats another.
    // The first 64 fit and 6 are dropped at once.
    for (int i = 0; i < 70; ++i) bridge->Enqueue(CreatureSignal2D::Impact(creature, {static_cast<CreaturePartKind2D>(i % 8), i / 8}, 1));
    EXPECT_EQ(bridge->DroppedEvents, 6);    // the queue holds 64
    play.Frame();
    EXPECT_EQ(Played(CreatureSignalKind2D::Impact), 16);
    // One frame plays 16 of the 64 waiting signals and drops the other 48 instead of keeping them
    // for later, which makes 54 in all.
    EXPECT_EQ(bridge->DroppedEvents, 6 + 48);

    // The receiver's filter lets through only index 1 of the three shots. The direction is passed
    // as zero and arrives as a unit vector to the right.
    witness->onlyPartIndex = 1;
    witness->played.clear();
    for (int i = 0; i < 3; ++i) bridge->NotifyWeaponFired(i, {}, {}, 1);
    play.Frame();
    ASSERT_EQ(witness->played.size(), 1u);
    EXPECT_EQ(witness->played[0].direction, Vector3(1, 0, 0));
}

}
