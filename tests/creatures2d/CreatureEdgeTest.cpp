/*
 * Feeds the creature's parts with values and moments at their limits: input that is no number,
 * sizes out of range, targets that vanish, requests that come too soon. Each scene test starts on
 * the ground laid by the fixture, names the components it needs in Make and fetches them from the
 * creature's object. Signals and shots are queued first and take effect with a frame, so those
 * tests call play.Frame between asking and counting. Several checks come in pairs, just before and
 * just after a limit, to pin down where it lies.
 */
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "game/creatures2d/body/CreatureFeedbackBridge2D.h"
#include "game/creatures2d/body/CreatureImpactReceiver2D.h"
#include "game/creatures2d/look/CreatureAim2D.h"
#include "game/creatures2d/look/CreatureVisualRig2D.h"
#include "game/creatures2d/mind/CreatureAgent2D.h"
#include "game/creatures2d/mind/CreatureAgentLife2D.h"
#include "game/creatures2d/mind/CreatureCombatDriver2D.h"
#include "game/creatures2d/mind/CreatureGraphNavigator2D.h"
#include "game/creatures2d/mind/CreatureRouteRecovery2D.h"
#include "game/creatures2d/motion/CreatureAgentMotor2D.h"
#include "game/creatures2d/motion/CreatureJetpack2D.h"
#include "tests/creatures2d/CreatureScene.h"

// Accepts every shot and does nothing with it, so a refusal in a test can't come from the gun.
class BlankGun : public CreatureWeaponPort2D {
public:
    bool TryFire(const CreatureShotRequest2D&) override { return true; }
};
DESCRIBE_FROM(BlankGun, CreatureWeaponPort2D)

// What happens at the edges of what the library allows.
namespace {

class CreatureEdges : public CreatureScene {
protected:
    CreatureEdges() { Ground(); }
};

TEST_F(CreatureEdges, CommandsAndSizesAreBroughtIntoBounds) {
    Ref<ProceduralCreature2D> creature = Make(CreatureSpecies::PebbleCrawler, {0, 1.2f});
    creature->SetCommand({3, 4}, false, false);
    // A command longer than 1 is cut to length 1 and keeps its direction: (3, 4) has length 5 and
    // becomes (0.6, 0.8). One that is no number is dropped, and the last good one stays.
    EXPECT_EQ(creature->MoveInput(), Vector2(0.6f, 0.8f));
    creature->SetCommand({NAN, 0}, false, false);
    EXPECT_EQ(creature->MoveInput(), Vector2(0.6f, 0.8f));
    creature->SetCommand({}, false, false);
    // -0.02 is enough to turn it round, 0.005 is too little to turn it back.
    creature->SetFacing(-0.02f);
    EXPECT_EQ(creature->Facing, -1);
    creature->SetFacing(0.005f);
    EXPECT_EQ(creature->Facing, -1);
    play.Run(1);

    // Both are copied before the size changes, since tuning follows the scale.
    const float height = creature->Position().y, stand = creature->tuning->standHeight;
    creature->sizeScale = 2;                       // counts from the next step on
    Steps(1);
    // Twice the size stands twice as high, so the body goes up by one old standHeight, and does so
    // in a single step.
    EXPECT_NEAR(creature->Position().y, height + stand, 0.05f);
    EXPECT_EQ(creature->SupportCount, 0);          // for 0.08 s
    // With the one before, that makes 7 steps or 0.14 s, past the 0.08 s without support.
    Steps(6);
    EXPECT_GT(creature->SupportCount, 0);
    // Too small and too large go to the nearest bound, 0.25 or 10; no number at all gives the
    // plain size 1.
    for (auto [given, kept] : {std::pair(0.0f, 0.25f), {50.0f, 10.0f}, {NAN, 1.0f}}) {
        creature->SetSize(given);
        EXPECT_EQ(creature->SizeScale(), kept);
    }
}

TEST_F(CreatureEdges, AnchorsTurnWithTheirPlatformAndEndWithIt) {
    Ref<Object> platform = Object::Create("platform");
    platform->SetPosition({20, 5});
    Ref<Body> body = platform->Add<Body>();
    body->SetKind(BodyKind::Kinematic);
    Ref<BoxCollider> box = platform->Add<BoxCollider>();
    box->SetSize({4, 2});
    play.Frame(0.02f);
    std::array<RayHit, 4> hits;
    ASSERT_EQ(Physics::Ray({21, 9}, {0, -1}, 5, {}, hits), 1);
    const SurfaceAnchor2D anchor = SurfaceAnchor2D::FromHit(hits[0]);
    // The box reaches from y 4 to 6, so the ray meets it at (21, 6). The anchor keeps its point
    // 0.009 outside the surface, along the normal.
    EXPECT_LT(Distance(anchor.Point(), {21, 6.009f}), 0.001f);
    body->SetAngle(90);
    play.Frame(0.02f);
    // Seen from the centre (20, 5) the point was at (1, 1.009). A quarter turn makes that (-1.009,
    // 1), which is (18.991, 6) in the world; the normal turns from up to left.
    EXPECT_LT(Distance(anchor.Point(), {18.991f, 6}), 0.001f);
    EXPECT_LT(Distance(anchor.Normal(), {-1, 0}), 0.001f);
    // A trigger can't be stood on, so the anchor ends although the box still exists. It then
    // answers with the origin and a normal pointing up, not with its last values.
    box->SetTrigger(true);
    EXPECT_FALSE(anchor.Valid());
    EXPECT_EQ(anchor.Point(), Vector2());
    EXPECT_EQ(anchor.Normal(), Vector2(0, 1));
}

TEST_F(CreatureEdges, SignalsOfOneFootKeepTheirDistance) {
    Ref<ProceduralCreature2D> creature = Make<CreatureFeedbackBridge2D>(CreatureSpecies::MossRunner, {0, 1});
    play.Run(1);
    Ref<CreatureFeedbackBridge2D> bridge = creature->object->Get<CreatureFeedbackBridge2D>();
    int heard = 0;
    bridge->FeedbackDispatched.Add([&](const CreatureSignal2D&) { ++heard; });
    using enum CreatureSignalKind2D;
    auto step = [&](CreatureSignalKind2D kind, int foot) {
        // Every signal borrows the anchor of leg 0; what tells them apart here is the kind and the
        // foot's number.
        bridge->Enqueue(CreatureSignal2D::Contact(creature, kind, foot, creature->Legs[0].anchor, 1));
    };
    step(FootPlanted, 0);
    play.Frame(0.05f);
    step(FootPlanted, 0);                          // too soon
    step(FootPlanted, 1);
    play.Frame(0.02f);
    // The first signal of foot 0 and the one of foot 1. The spacing is kept for each foot, so foot
    // 1 needn't wait for foot 0.
    EXPECT_EQ(heard, 2);
    // Long enough for the spacing to run out, so that the four steps below are held back by the
    // landing alone.
    play.Run(0.2f);
    heard = 0;
    for (int i = 0; i < 4; ++i) step(FootPlanted, i);
    step(Landed, -1);                              // drowns the feet
    play.Frame(0.02f);
    EXPECT_EQ(heard, 1);
    EXPECT_EQ(bridge->LastSignal.kind, Landed);
}

TEST_F(CreatureEdges, HeadAndGunsWithoutATarget) {
    Ref<ProceduralCreature2D> creature = Make(CreatureSpecies::HoundQuadruped, {0, 1});
    play.Run(1);
    Ref<CreatureAim2D> aim = creature->Aim;
    EXPECT_FALSE(aim->Locked);
    // Without a target it looks at a point 8 ahead of itself.
    EXPECT_NEAR(aim->AimPoint.x - creature->VisualPosition().x, 8, 0.1f);
    EXPECT_GT(aim->Cannons()[0].direction.x, 0.98f);
    // A wide limit still leaves a gap of 5 degrees on either side of straight back, and the point
    // 9 behind it lies in that gap.
    creature->tuning->cannonYawLimit = 175;
    aim->SetAimPoint(creature->Position() - Vector2(9, 0));
    play.Run(3);
    EXPECT_FALSE(aim->Locked);                     // straight behind it
    aim->PresentAcceptedShot(5, {1, 2}, {1, 0});
    // The shot was handed over with 5 and is found at index 1, so a number beyond the cannons is
    // brought into their range.
    EXPECT_EQ(aim->ShotStart(1), Vector2(1, 2));
}

TEST_F(CreatureEdges, JetpackTiresAndRests) {
    Ref<ProceduralCreature2D> creature = Make<CreatureJetpack2D, CreatureAgentMotor2D>(CreatureSpecies::HoundQuadruped, {0, 1});
    Ref<CreatureJetpack2D> jetpack = creature->object->Get<CreatureJetpack2D>();
    Ref<CreatureAgentMotor2D> motor = creature->object->Get<CreatureAgentMotor2D>();
    jetpack->maximumFlightSeconds = 2;
    play.Run(1);
    int shutdowns = 0;
    jetpack->onShutdown.Add([&] { ++shutdowns; });
    auto fly = [&](float seconds) {
        for (float t = 0; t < seconds; t += 0.02f) {
            // Submitted anew before every step, the way a held key would do it.
            motor->Submit({{0.3f, 0.5f}, CreatureTravelMode2D::Fly});
            Steps(1);
        }
    };
    fly(0.2f);
    EXPECT_EQ(jetpack->State, CreatureJetpackState2D::Deploying);
    EXPECT_EQ(creature->MoveInput(), Vector2());   // it gets ready
    // Together with the first 0.2 s this makes 2.5 s, more than the 2 s it may fly.
    fly(2.3f);
    EXPECT_TRUE(jetpack->Exhausted);
    fly(4);                                        // holding the key doesn't help
    EXPECT_FALSE(jetpack->Exhausted);
    // One landing and one shutdown, although the intent to fly never stopped: it came down, rested
    // and didn't count anything twice.
    EXPECT_EQ(jetpack->CompletedLandings, 1);
    EXPECT_EQ(shutdowns, 1);
    jetpack->ResetForSpawn(true);
    EXPECT_EQ(shutdowns, 1);                       // it wasn't running
}

TEST_F(CreatureEdges, SensesHaveABackAndAMemory) {
    Ref<ProceduralCreature2D> creature = Make<CreatureRegistrySensor2D>(CreatureSpecies::HoundQuadruped, {0, 1});
    play.Run(0.5f);
    Ref<CreatureRegistrySensor2D> eyes = creature->object->Get<CreatureRegistrySensor2D>();
    auto marker = [&](Vector2 way, int team = 2) {
        Ref<Object> object = Object::Create("marker");
        object->SetPosition(creature->Position() + way);
        Ref<CreatureTargetMarker2D> added = object->Add<CreatureTargetMarker2D>();
        added->team = team;
        return added;
    };
    CreatureObservation2D seen;
    auto look = [&](Ref<Object> previous = nullptr) {
        // Turns a failed look into null; otherwise seen might still hold the one from an earlier
        // call.
        return eyes->TryObserve({creature, 1, creature->Position(), previous}, seen) ? seen.identity : nullptr;
    };
    Ref<CreatureTargetMarker2D> behind = marker({-6, 0.5f});
    EXPECT_FALSE(look());
    eyes->fieldOfView = 360;
    EXPECT_EQ(look(), behind->object);
    // Stands closest of all, but has the same team as the observer, the 1 in the request, and so
    // is passed over.
    marker({1, 1}, 1);                             // a friend
    // About 5.6 away against 6 for the one behind. That is enough to be chosen afresh, but not to
    // draw the eye from a target it already has.
    Ref<CreatureTargetMarker2D> nearer = marker({5.6f, 0.5f});
    EXPECT_EQ(look(), nearer->object);
    EXPECT_EQ(look(behind->object), behind->object);
    nearer->object->SetPosition(creature->Position() + Vector2(4, 0.5f));
    // At about 4 away the gain is large enough, and the nearer one wins even against the previous
    // target.
    EXPECT_EQ(look(behind->object), nearer->object);
    EXPECT_TRUE(seen.Valid());
    nearer->SetEnabled(false);
    EXPECT_FALSE(seen.Valid());
    nearer->SetEnabled(true);
    // An observation made before the marker was switched off doesn't come back to life with it; it
    // takes a new look.
    EXPECT_FALSE(seen.Valid());                    // another one by now
}

TEST_F(CreatureEdges, CorpsesWithoutAKeeperGoByThemselves) {
    Ref<ProceduralCreature2D> creature = Make<CreatureAgentLife2D>(CreatureSpecies::MossRunner, {0, 1});
    Ref<CreatureAgentLife2D> life = creature->object->Get<CreatureAgentLife2D>();
    EXPECT_TRUE(life->Alive);
    EXPECT_EQ(life->LifeVersion, 0u);
    life->Spawn({0, 1});
    play.Run(0.5f);
    // A push that is no number must not keep it from dying or spoil the next life.
    life->Die({NAN, 0});
    EXPECT_FALSE(life->Alive);
    // The body is still there after 1.6 s and gone after 2 s, so the time it lies lasts somewhere
    // between the two.
    play.Run(1.6f);
    EXPECT_TRUE(creature->object->Active());
    play.Run(0.4f);
    EXPECT_FALSE(creature->object->Active());
    life->Spawn({3, 1});
    EXPECT_TRUE(creature->object->Active());
    // Spawn, Die and Spawn again each count one up from 0, so both the start and the end of a life
    // change the version.
    EXPECT_EQ(life->LifeVersion, 3u);
}

TEST_F(CreatureEdges, BigOnesRecoverSlowly) {
    Ref<ProceduralCreature2D> creature = Make<CreatureImpactReceiver2D>(CreatureSpecies::TowerWalker, {0, 9}, 4);
    play.Run(2);
    // The push is scaled by the mass, so it changes the speed by 9 however heavy the creature is.
    creature->ApplyImpact(CreaturePartKind2D::Body, 0, creature->Position(), Vector2(1, 0) * (creature->tuning->mass * 9), 0);
    Steps(1);
    EXPECT_NEAR(creature->Impacts->Stagger, 1, 0.05f);
    Steps(36);
    // 37 steps after the push are 0.74 s and 40 are 0.8 s; the stagger has to end between them.
    EXPECT_GT(creature->Impacts->Stagger, 0);
    Steps(3);
    EXPECT_EQ(creature->Impacts->Stagger, 0);      // after 0.76 s
}

TEST_F(CreatureEdges, LandingPlacesAreRefusedByName) {
    Ref<ProceduralCreature2D> creature = Make<CreatureLandingPlanner2D>(CreatureSpecies::PebbleCrawler, {0, 1.2f});
    play.Run(0.5f);
    Ref<CreatureLandingPlanner2D> planner = creature->object->Get<CreatureLandingPlanner2D>();
    planner->Bind(creature);
    const float stand = creature->tuning->standHeight;
    auto judge = [&](Vector2 ground) {
        // Takes a point on the ground and lifts it by the standing height, because the planner
        // judges where the body would be. Success is turned into None, so each case compares one
        // value.
        CreatureLandingSite2D site;
        CreatureLandingIssue2D why;
        return planner->TryEvaluateAt(ground + Vector2(0, stand), LayerMask::All(), site, why) ? CreatureLandingIssue2D::None : why;
    };
    using enum CreatureLandingIssue2D;
    EXPECT_EQ(judge({10, 0}), None);
    Ground({10, 2}, {0.8f, 0.4f});
    EXPECT_EQ(judge({10, 2.2f}), TooNarrow);
    Ground({20, 2}, {4, 0.4f});
    // The same spot is judged again after the step is added, so the step alone accounts for the
    // second answer.
    EXPECT_EQ(judge({20, 2.2f}), None);
    // Its top is at 2.4, 0.2 above the platform, and it reaches from x 20.35 to 20.85: one side
    // stands higher than the other.
    Ground({20.6f, 2.2f}, {0.5f, 0.4f});           // a step under one foot
    EXPECT_EQ(judge({20, 2.2f}), UnevenSupport);
    Ground({30, 2}, {6, 0.4f}, 70);
    EXPECT_EQ(judge({30, 2.3f}), TooSteep);
    EXPECT_EQ(judge({0, 50}), NoSurface);
    Ground({40, 2}, {6, 0.4f});
    // The block ends at 2.8, 0.6 above the platform's top at 2.2. The ground below is as good as
    // in the case at 20; it is the body that has no room.
    Ground({40.95f, 3.2f}, {0.2f, 0.8f});          // something hangs into it
    EXPECT_EQ(judge({40, 2.2f}), BodyBlocked);
}

TEST_F(CreatureEdges, ShotsAreForgottenWhenNobodyDispatchesThem) {
    Ref<ProceduralCreature2D> creature =
        Make<CreatureAgentMotor2D, CreatureCombatDriver2D, BlankGun>(CreatureSpecies::HoundQuadruped, {0, 1});
    Ref<CreatureCombatDriver2D> gate = creature->object->Get<CreatureCombatDriver2D>();
    Ref<CreatureAgentMotor2D> motor = creature->object->Get<CreatureAgentMotor2D>();
    Ref<Object> target = Object::Create("target");
    target->SetPosition({5, 1});
    creature->SetAimTarget(target);
    const CreatureObservation2D seen{target, {5, 1}, {5, 1}, {}, true};
    // After a reset the gate settles for a while before it takes requests; this second lets that
    // pass.
    play.Run(1);
    using enum CreatureShotBlock2D;

    // True only means that the shot is waiting. It counts as accepted with the next frame, and
    // Cancel comes before that.
    EXPECT_TRUE(gate->RequestShot(seen, 0, nullptr));
    gate->Cancel();
    play.Frame();
    EXPECT_EQ(gate->AcceptedShots, 0);
    EXPECT_TRUE(gate->RequestShot(seen, 0, nullptr));
    // A new owner of the controls also ends a shot that is waiting, so the old owner's request
    // doesn't go off under the new one.
    motor->ClaimControl(CreatureControlOwner2D::External);
    play.Frame();
    EXPECT_EQ(gate->AcceptedShots, 0);
    play.Run(0.5f);
    EXPECT_TRUE(gate->RequestShot(seen, 0, nullptr));
    play.Frame();
    EXPECT_EQ(gate->AcceptedShots, 1);
    EXPECT_FALSE(gate->RequestShot(seen, 0, nullptr));
    EXPECT_EQ(gate->LastBlock, CoolingDown);

    gate->ResetCombat();
    // Settling is reported although a shot was fired just before: the reset starts a new wait, and
    // the count of accepted shots begins again at 0.
    EXPECT_FALSE(gate->RequestShot(seen, 0, nullptr));
    EXPECT_EQ(gate->LastBlock, Settling);
    play.Run(0.3f);
    EXPECT_TRUE(gate->RequestShot(seen, 0, nullptr));
    // The cannons are taken away between request and frame. The gate looks again when it
    // dispatches, and the waiting shot comes to nothing.
    creature->tuning->cannonCount = 0;
    play.Frame();
    EXPECT_EQ(gate->AcceptedShots, 0);             // of this life
}

TEST_F(CreatureEdges, NobodyGetsStuckForever) {
    Ground({4, 2}, {1, 4});
    Ref<ProceduralCreature2D> creature = Make<CreatureAgentMotor2D, CreatureRouteRecovery2D>(CreatureSpecies::SpiderQuadruped, {0, 1});
    Ref<CreatureRouteRecovery2D> recovery = creature->object->Get<CreatureRouteRecovery2D>();
    // Bound without a navigator, so recovery has to manage with the body and the motor.
    recovery->Bind(creature, creature->object->Get<CreatureAgentMotor2D>(), nullptr);
    play.Run(1);
    const CreatureNavigationRequest2D request{.destination = {9, 1}, .arrivalRadius = 0.4f};
    float started = 0, failed = 0;
    for (float t = 0; t < 20 && failed == 0; t += 0.02f) {
        CreatureSteering2D answer{{{1, 0}}, CreatureNavStatus2D::Moving, {9, 1}};
        // The answer is never passed on to the motor, so the creature makes no progress while it
        // is told to move right.
        answer = recovery->Filter(answer, request, 0.02f);   // stands still all the while
        if (recovery->RecoveryCount > 0 && started == 0) started = t;
        if (answer.status == CreatureNavStatus2D::Unreachable) failed = t;
        Steps(1);
    }
    // After about 1.3 s without progress the first recovery begins. Two attempts take until after
    // 4 s, and then the goal is given up as Unreachable. The loop's limit of 20 s only ends a run
    // in which that never happens.
    EXPECT_NEAR(started, 1.3f, 0.05f);
    EXPECT_GT(failed, 4);
    EXPECT_EQ(recovery->Attempts, 2);
    EXPECT_EQ(recovery->Reason, CreatureRecoveryReason2D::AttemptLimit);
}

TEST_F(CreatureEdges, BrainsKnowWhatTheyCannotDo) {
    Ref<ProceduralCreature2D> body = Make<CreatureAgentLife2D, CreatureGraphNavigator2D, CreatureJetpack2D, CreatureAgentMotor2D,
                                          CreatureAgent2D>(CreatureSpecies::MossRunner, {0, 1});
    Ref<CreatureAgent2D> brain = body->object->Get<CreatureAgent2D>();
    body->object->Get<CreatureAgentLife2D>()->Spawn({0, 1});
    // With no width to patrol it stays where it is, so movement further down comes from travelling
    // alone.
    brain->patrolHalfWidth = 0;
    play.Run(2);
    EXPECT_LT(std::fabs(body->Position().x), 0.2f);   // stands
    // A goal that is no number is refused, and the brain goes on with what it was doing.
    brain->TravelTo({NAN, 1});
    EXPECT_EQ(brain->State, CreatureAgentState2D::Patrol);

    Ref<Object> raft = Object::Create("raft");
    raft->SetPosition({6, 0});
    // The goal is a place relative to the raft, so it ends with the raft. The brain must then
    // report Unreachable and stop, not walk on to where the raft last was.
    brain->TravelTo(raft, {0, 1});
    play.Run(0.6f);
    EXPECT_EQ(brain->State, CreatureAgentState2D::Travel);
    EXPECT_GT(body->Position().x, 0.4f);
    DestroyNow(raft);
    play.Run(1);
    EXPECT_EQ(brain->NavigationStatus, CreatureNavStatus2D::Unreachable);
    EXPECT_LT(std::fabs(body->Velocity().x), 0.1f);
    // A lost goal doesn't block the next one, and on arrival the brain goes back to its patrol by
    // itself.
    brain->TravelTo({2, 1});
    play.Run(3);
    EXPECT_NEAR(body->Position().x, 2, 0.8f);
    EXPECT_EQ(brain->State, CreatureAgentState2D::Patrol);

    body->object->Get<CreatureAgentLife2D>()->Die({});
    // Dead stays dead: an order to travel doesn't bring back another state.
    brain->TravelTo({9, 1});
    EXPECT_EQ(brain->State, CreatureAgentState2D::Dead);
}

TEST_F(CreatureEdges, PatrolsOnSlopesAndWhereItWasDropped) {
    Ground({60, 0}, {30, 4}, 25);
    for (Vector2 at : {Vector2(0, 4), Vector2(60, 3)}) {
        Ref<ProceduralCreature2D> body = Make<CreatureAgentLife2D, CreatureGraphNavigator2D, CreatureAgentMotor2D, CreatureAgent2D>(
            CreatureSpecies::HoundQuadruped, at);
        body->object->Get<CreatureAgentLife2D>()->Spawn(at);
        float left = 0, right = 0;
        for (int i = 0; i < 60; ++i) {
            // 60 times 0.25 s are 15 s, time enough to go more than 2 to either side of where it
            // was set down.
            play.Run(0.25f);
            left = std::min(left, body->Position().x - at.x);
            right = std::max(right, body->Position().x - at.x);
        }
        EXPECT_LT(left, -2) << at.x;
        EXPECT_GT(right, 2) << at.x;
    }
}

TEST_F(CreatureEdges, SurvivesAnyHandlingOnRoughGround) {
    // 19 slabs, 3 wide and 7 apart. i & 3 gives heights from 0 to 0.3, also for negative i, and
    // the square modulo 19 gives tilts up to 17 degrees: i = -9 stands at 0.3 with a tilt of 81 %
    // 19 = 5.
    for (int i = -9; i <= 9; ++i) Ground({i * 7.0f, 0.1f * static_cast<float>(i & 3)}, {3, 0.4f}, static_cast<float>(i * i % 19));
    for (int species = 0; species < 8; ++species) {
        Ref<ProceduralCreature2D> creature =
            Make<CreatureImpactReceiver2D, CreatureJetpack2D, CreatureAgentMotor2D>(static_cast<CreatureSpecies>(species), {3, 3});
        int ignitions = 0;
        creature->object->Get<CreatureJetpack2D>()->onIgnition.Add([&] { ++ignitions; });
        for (int command = 0; command < 15; ++command) {
            const CreatureMoveIntent2D move{.input = {Random::Range(-1.0f, 1.0f), Random::Range(-1.0f, 1.0f)},
                                            .mode = static_cast<CreatureTravelMode2D>(Random::Range(0, 3)),
                                            .jump = command % 4 == 0};
            const Vector2 push(Random::Range(-5.0f, 5.0f), Random::Range(-2.0f, 5.0f));
            // Every third command brings a push. Multiplied by the mass, it means the same change
            // of speed for light and heavy species.
            if (command % 3 == 0) creature->ApplyImpact(CreaturePartKind2D::Body, 0, creature->Position(), push * creature->tuning->mass, 0);
            // Each command is held for 100 steps, 2 s, so a species goes through 30 s of handling.
            for (int i = 0; i < 100; ++i) {
                creature->object->Get<CreatureAgentMotor2D>()->Submit(move);
                Steps(1);
                ASSERT_GT(creature->Position().y, 0) << species;   // also when it is no number
            }
        }
        // One start for each command at most, even though the intent is submitted 100 times for
        // each.
        EXPECT_LE(ignitions, 15) << species;       // the engine doesn't flicker
        DestroyNow(creature->object);
    }
}

TEST(CreatureFlightPolicy, IsBroughtIntoBounds) {
    CreatureEconomicalFlightSettings2D settings;
    // No number gives 12, a cost below zero becomes 0, and 500 is cut to 120. The second call
    // shows that settings can be changed and brought into bounds again.
    settings.maximumContinuousFlight = NAN;
    settings.takeoffCost = -1;
    settings.Sanitize();
    EXPECT_EQ(settings.maximumContinuousFlight, 12);
    EXPECT_EQ(settings.takeoffCost, 0);
    settings.maximumContinuousFlight = 500;
    settings.Sanitize();
    EXPECT_EQ(settings.maximumContinuousFlight, 120);
}

}
