/*
 * Tests the creatures' decisions: patrol, pursuit, firing, travel, and handing control between
 * their own brain and the game. Live builds a whole creature whose brain steers through the motor
 * and whose shots end in a gun that only records them, so a test can run the scene and then read
 * states, counters and shots. Most scenes wait for a condition with a time limit, because the
 * moment of a decision isn't fixed. Further down, route search, paths answered from outside and
 * the flight budget are tested on their own, without a brain.
 */
#include "engine/object/Describe.h"
#include "game/creatures2d/body/CreatureImpactReceiver2D.h"
#include "game/creatures2d/look/CreatureAim2D.h"
#include "game/creatures2d/mind/CreatureAgent2D.h"
#include "game/creatures2d/mind/CreatureAgentLife2D.h"
#include "game/creatures2d/mind/CreatureCombatDriver2D.h"
#include "game/creatures2d/mind/CreatureGameBridge2D.h"
#include "game/creatures2d/mind/CreatureGraphNavigator2D.h"
#include "game/creatures2d/mind/CreatureRouteRecovery2D.h"
#include "game/creatures2d/motion/CreatureAgentMotor2D.h"
#include "game/creatures2d/motion/CreatureJetpack2D.h"
#include "tests/creatures2d/CreatureScene.h"

// Fires nothing, writes everything down.
class PaperGun : public CreatureWeaponPort2D {
public:
    // Accepted requests in the order they came; refused ones aren't kept.
    std::vector<CreatureShotRequest2D> shots;
    bool refuses = false;
    bool TryFire(const CreatureShotRequest2D& request) override {
        if (!refuses) shots.push_back(request);
        return !refuses;
    }
};
DESCRIBE_FROM(PaperGun, CreatureWeaponPort2D)

namespace {

using States = CreatureAgentState2D;
using Status = CreatureNavStatus2D;

class CreatureMind : public CreatureScene {
protected:
    // Flat ground is there for all tests of this fixture, so they add just their obstacles.
    CreatureMind() { Ground(); }

    // A whole creature with a brain of its own.
    Ref<CreatureAgent2D> Live(CreatureSpecies species, Vector2 at, int team) {
        Ref<ProceduralCreature2D> body =
            Make<CreatureImpactReceiver2D, CreatureAgentLife2D, CreatureTargetMarker2D, CreatureRegistrySensor2D, CreatureGraphNavigator2D,
                 CreatureJetpack2D, CreatureAgentMotor2D, CreatureCombatDriver2D, PaperGun, CreatureGameBridge2D, CreatureAgent2D>(species, at);
        Ref<CreatureAgent2D> brain = body->object->Get<CreatureAgent2D>();
        // The team is set in two places, on the brain and on the marker, and before Spawn, so that
        // both are right when its life begins.
        brain->team = team;
        body->object->Get<CreatureTargetMarker2D>()->team = team;
        body->object->Get<CreatureAgentLife2D>()->Spawn(at);
        return brain;
    }
    template <class T>
    static Ref<T> Of(const Ref<CreatureAgent2D>& brain) {
        return brain->object->Get<T>();
    }
    static Vector2 Where(const Ref<CreatureAgent2D>& brain) { return Of<ProceduralCreature2D>(brain)->Position(); }
};

TEST_F(CreatureMind, PatrolsClosesInAndFiresInBursts) {
    Ref<CreatureAgent2D> hunter = Live(CreatureSpecies::HoundQuadruped, {0, 1}, 1);
    float left = 0, right = 0;
    // Keeps the furthest points of 20 s of walking, since the position at the end wouldn't show
    // that it had been on both sides.
    for (int i = 0; i < 40; ++i) {
        play.Run(0.5f);
        left = std::min(left, Where(hunter).x);
        right = std::max(right, Where(hunter).x);
    }
    EXPECT_LT(left, -2);
    EXPECT_GT(right, 2);
    EXPECT_EQ(hunter->State, States::Patrol);

    Ref<CreatureAgent2D> prey = Live(CreatureSpecies::MossRunner, {Where(hunter).x + 11, 1}, 2);
    // No patrol and no will of its own: the prey stays put, so the distance checked below is the
    // hunter's doing.
    prey->patrolHalfWidth = 0;
    prey->SetAutonomous(false);
    int windups = 0;
    hunter->onWindup.Add([&] { ++windups; });
    EXPECT_TRUE(play.RunUntil([&] { return Of<PaperGun>(hunter)->shots.size() >= 6; }, 20));
    const float distance = Distance(Where(hunter), Where(prey));
    EXPECT_LE(distance, 6);
    EXPECT_GT(distance, 3);
    // Two windups for six shots: a windup announces a burst, not a single shot.
    EXPECT_EQ(windups, 2);
    for (const CreatureShotRequest2D& shot : Of<PaperGun>(hunter)->shots) {
        EXPECT_EQ(shot.target, prey->object);
        // Shots may stray from the line between muzzle and target point by up to 7 degrees, with a
        // little room for rounding.
        EXPECT_LT(AngleBetween(shot.direction, shot.targetPoint - shot.muzzle), 7.01f);
    }
    EXPECT_NE(Of<PaperGun>(hunter)->shots[0].attackId, Of<PaperGun>(hunter)->shots[1].attackId);

    int lost = 0;
    hunter->onTargetLost.Add([&] { ++lost; });
    Of<CreatureAgentLife2D>(prey)->Die({});
    play.Run(0.5f);
    EXPECT_EQ(lost, 1);
    // Counted half a second after the death, when the loss has been noticed; from then on not one
    // more shot may follow.
    const size_t shots = Of<PaperGun>(hunter)->shots.size();
    play.Run(4);
    EXPECT_EQ(Of<PaperGun>(hunter)->shots.size(), shots);
    EXPECT_FALSE(prey->object->Active());   // the corpse is gone
}

TEST_F(CreatureMind, FliesOverAWallOnlyAfterTryingOnFoot) {
    // The wall spans x 4.5 to 5.5 and is 1.8 high, right in the way to x 12.
    Ground({5, 0.9f}, {1, 1.8f});
    Ref<CreatureAgent2D> agent = Live(CreatureSpecies::MossRunner, {0, 1}, 1);
    play.Run(1);
    agent->TravelTo({12, 1});
    play.Run(2);
    // Two seconds into the journey it must still be trying on foot.
    EXPECT_EQ(agent->FlightStarts(), 0);
    // Being near the goal isn't enough: it must also have left the Travel state, which shows that
    // it counts itself as arrived.
    EXPECT_TRUE(play.RunUntil([&] { return Where(agent).x > 11 && agent->State != States::Travel; }, 40));
    EXPECT_GE(agent->FlightStarts(), 1);
    play.Run(2);
    EXPECT_TRUE(agent->GroundedStowed());
}

TEST_F(CreatureMind, GivesTheMotorToTheGameAndTakesItBack) {
    Ref<CreatureAgent2D> agent = Live(CreatureSpecies::MossRunner, {0, 1}, 1);
    Ref<CreatureGameBridge2D> game = Of<CreatureGameBridge2D>(agent);
    play.Run(0.5f);
    game->Move({-1, 0}, false, false, false, false);
    // Its own brain holds the motor, so the game's command is turned away and counted.
    EXPECT_EQ(Of<CreatureAgentMotor2D>(agent)->RejectedCommands, 1);
    game->UseExternalBrain();
    // The game has to repeat its command at each step, as a single one would lapse long before the
    // 100 steps are over.
    for (int i = 0; i < 100; ++i) {
        game->Move({-1, 0}, false, false, false, false);
        Steps(1);
    }
    EXPECT_LT(Where(agent).x, -3.5f);
    EXPECT_EQ(agent->State, States::Manual);
    // Setting the flag is enough: the brain takes the motor back while running, without a call to
    // the bridge.
    agent->autonomous = true;
    play.Run(0.2f);
    EXPECT_EQ(agent->State, States::Patrol);

    // Taken over in front of an enemy, it looks where the game says.
    Live(CreatureSpecies::MossRunner, Where(agent) + Vector2(4, 0), 2)->SetAutonomous(false);
    ASSERT_TRUE(play.RunUntil([&] { return agent->Observation().visible; }, 10));
    play.Run(0.3f);
    game->UseExternalBrain();
    play.Run(0.5f);
    // The enemy is on the right. Aim left over from the brain would turn the creature back towards
    // it within the next half second.
    Of<ProceduralCreature2D>(agent)->SetFacing(-1);
    play.Run(0.5f);
    EXPECT_EQ(Of<ProceduralCreature2D>(agent)->Facing, -1);
}

TEST_F(CreatureMind, LivesCountAndCorpsesAreTakenBack) {
    Ref<CreatureAgent2D> agent = Live(CreatureSpecies::SpiderQuadruped, {0, 1}, 1);
    Ref<CreatureAgentLife2D> life = Of<CreatureAgentLife2D>(agent);
    EXPECT_EQ(life->LifeVersion, 1u);
    play.Run(1);
    int asked = 0;
    // With a listener, the life just asks for the corpse to be taken back and leaves the object
    // active. Without one, as with the prey in the patrol test, the object is switched off.
    const auto token = life->ReturnRequested.Add([&](CreatureAgentLife2D&) { ++asked; });
    life->Die({2, 1});
    EXPECT_EQ(agent->State, States::Dead);
    play.Run(4);
    EXPECT_EQ(asked, 1);
    EXPECT_TRUE(agent->object->Active());
    // The listener refers to a local counter and has done its work. Despawn and Spawn are called
    // by hand from here, as an owner of reusable creatures would.
    life->ReturnRequested.Remove(token);
    life->Despawn();
    // One life from spawn to despawn raises the number by one, so references to the earlier life
    // can be told from the next.
    EXPECT_EQ(life->LifeVersion, 2u);
    // Without a patrol the reborn creature stays near x 5, where it is looked for below.
    agent->patrolHalfWidth = 0;
    life->Spawn({5, 1});
    play.Run(1);
    EXPECT_EQ(Of<ProceduralCreature2D>(agent)->SupportCount, 4);
    EXPECT_NEAR(Where(agent).x, 5, 1.5f);
    // A position that is no number is refused with an exception.
    EXPECT_THROW(life->Spawn({NAN, 0}), std::invalid_argument);
}

TEST_F(CreatureMind, GateNamesWhatForbidsAShot) {
    Ref<CreatureAgent2D> agent = Live(CreatureSpecies::ScoutBiped, {0, 1.4f}, 1);
    agent->SetAutonomous(false);
    Ref<CreatureCombatDriver2D> gate = Of<CreatureCombatDriver2D>(agent);
    Ref<CreatureGameBridge2D> game = Of<CreatureGameBridge2D>(agent);
    Ref<Object> target = Object::Create("target");
    target->SetPosition({6, 1.5f});
    game->AimAt(target, nullptr);
    // Asks for one shot, lets a frame handle it and returns the reason noted by the gate. The
    // cases below build on each other: each changes the scene left by the one before, so their
    // order matters.
    auto fire = [&] {
        game->RequestFire(target, target->Position(), 0);
        play.Frame();
        return gate->LastBlock;
    };
    using enum CreatureShotBlock2D;
    // Just spawned, it hangs in the air with no foot on the ground.
    EXPECT_EQ(fire(), NoSupport);
    play.Run(1.5f);
    EXPECT_EQ(fire(), None);
    EXPECT_EQ(fire(), CoolingDown);
    // Waits out the cooldown, which would otherwise hide the wall as the reason.
    play.Run(0.5f);
    Ref<BoxCollider> wall = Ground({3, 1.5f}, {0.2f, 3});
    EXPECT_EQ(fire(), Obstructed);
    DestroyNow(wall->object);
    target->SetPosition({30, 1.5f});
    EXPECT_EQ(fire(), OutOfRange);
    target->SetPosition({-6, 1.5f});
    EXPECT_EQ(fire(), AimLimit);
    target->SetPosition({6, 1.5f});
    // Time for the aim to swing back from behind before the gun itself is tested.
    play.Run(0.5f);
    Of<PaperGun>(agent)->refuses = true;
    EXPECT_EQ(fire(), WeaponRefused);
    // Still the one shot from the start: a shot refused by the weapon doesn't count as accepted.
    EXPECT_EQ(gate->AcceptedShots, 1);
    Of<ProceduralCreature2D>(agent)->ApplyImpact(CreaturePartKind2D::Body, 0, Where(agent), {8, 0}, 0);
    Steps(2);
    // The gun still refuses, yet the stagger from the blow is named, so that is checked before the
    // weapon is asked.
    EXPECT_EQ(fire(), Staggered);
}

TEST_F(CreatureMind, GivesUpOnWhatItCannotReachAndTriesAgainLater) {
    // The wall's top is at 4, and flying is switched off below, so there is no way past it.
    Ground({5, 1.5f}, {1, 5});
    Ref<CreatureAgent2D> agent = Live(CreatureSpecies::HoundQuadruped, {0, 1}, 1);
    agent->allowAutomaticFlight = false;
    play.Run(0.5f);
    agent->TravelTo({12, 1});
    EXPECT_TRUE(play.RunUntil([&] { return agent->State == States::WaitingForRoute; }, 25));
    // It has tried to free itself at least twice before it gives up.
    EXPECT_GE(agent->recovery->RecoveryCount, 2);
    // Waiting isn't final: within 4 s it sets out again by itself, with no new call to TravelTo.
    EXPECT_TRUE(play.RunUntil([&] { return agent->State == States::Travel; }, 4));
}

// --- Ways -------------------------------------------------------------------------------------------------------------

class CreatureWays : public CreatureMind {
protected:
    // Ground on the left, a ledge on the right, and a long way round.
    static Ref<CreatureWaypointGraph2D> Graph() {
        Ref<CreatureWaypointGraph2D> graph = Object::Create("graph")->Add<CreatureWaypointGraph2D>();
        graph->nodes = {{.label = "start", .position = {0, 0}},
                        {.label = "air", .position = {4, 5}, .air = true},
                        {.label = "ledge", .position = {8, 0}},
                        {.label = "round", .position = {4, -9}}};
        using enum CreatureTravelMode2D;
        // By length, the way through the air is 6.4 + 6.4 = 12.8 and the way round 9.85 + 9.85 =
        // 19.7. The last number, 0.7, is the width of the passage up to the ledge.
        graph->links = {{0, 1, true, Fly}, {1, 2, true, Fly}, {0, 3, true, Walk}, {3, 2, true, Walk, 1, 0.7f}};
        return graph;
    }
    static std::vector<int> Route(const CreatureWaypointGraph2D& graph, CreatureGraphSearch2D::Query query) {
        CreatureGraphSearch2D search;
        std::vector<int> route(8);
        // Stays zero if nothing is found, which makes the returned route empty. Eight places are
        // enough for a graph of four nodes.
        int count = 0;
        search.Find(&graph, query, route, count);
        route.resize(static_cast<size_t>(count));
        return route;
    }
};

TEST_F(CreatureWays, SearchWeighsFlightAgainstWalking) {
    Ref<CreatureWaypointGraph2D> graph = Graph();
    using Way = std::vector<int>;
    EXPECT_EQ(Route(*graph, {.start = 0, .goal = 2, .canFly = false}), (Way{0, 3, 2}));
    EXPECT_EQ(Route(*graph, {.start = 0, .goal = 2, .canFly = true}), (Way{0, 1, 2}));
    // Three times 12.8 and 4 for the takeoff make 42.4, more than the 19.7 on foot, so walking
    // wins although flying is allowed.
    EXPECT_EQ(Route(*graph, {.start = 0, .goal = 2, .canFly = true, .flightCostMultiplier = 3, .takeoffCost = 4}), (Way{0, 3, 2}));
    EXPECT_EQ(Route(*graph, {.start = 0, .goal = 2, .canFly = false, .diameter = 0.8f}), Way{});   // too wide
    // The link is stored as 3 to 2 and avoided as 2 to 3: the pair counts in both directions.
    EXPECT_EQ(Route(*graph, {.start = 0, .goal = 2, .canFly = false, .avoidFrom = 2, .avoidTo = 3}), Way{});
    EXPECT_EQ(Route(*graph, {.start = 2, .goal = 2}), Way{2});
    // The node now demands an anchor and has none, which closes the way round.
    graph->nodes[3].requireAnchor = true;                                                          // closed
    EXPECT_EQ(Route(*graph, {.start = 0, .goal = 2, .canFly = false}), Way{});
}

TEST_F(CreatureWays, ExternalPathsHaveTickets) {
    Ref<ProceduralCreature2D> creature = Make<CreatureExternalPath2D>(CreatureSpecies::MossRunner, {0, 1});
    play.Run(0.5f);
    Ref<CreatureExternalPath2D> paths = creature->object->Get<CreatureExternalPath2D>();
    paths->Bind(creature);
    CreatureNavigationRequest2D request{.destination = {5, 1}, .arrivalRadius = 0.4f};
    int asked = 0;
    paths->PathRequested.Add([&](CreatureExternalPath2D&, uint32_t, Vector2, Vector2, bool) { ++asked; });
    // The first call for steering sends out the question; until it is answered there is no
    // direction to give.
    EXPECT_EQ(paths->GetSteering(request, 0.02f).status, Status::Pending);
    EXPECT_EQ(asked, 1);
    const CreatureRoutePoint2D walk[] = {{{3, 1}}, {{5, 1}}}, fly[] = {{{3, 1}, CreatureTravelMode2D::Fly}};
    EXPECT_FALSE(paths->CompletePath(paths->Ticket() - 1, walk));   // an old question's
    EXPECT_TRUE(paths->CompletePath(paths->Ticket(), walk));
    EXPECT_GT(paths->GetSteering(request, 0.02f).intent.input.x, 0.9f);

    request.destination = {-5, 1};
    // The second argument is the time that has passed. A moved goal and a full second are enough
    // for a new question, which also gets a new ticket.
    paths->GetSteering(request, 1);
    EXPECT_EQ(asked, 2);
    EXPECT_FALSE(paths->CompletePath(paths->Ticket(), fly));        // it may not fly
    // Refusing the path answers the question too: the goal counts as unreachable until it asks
    // again.
    EXPECT_EQ(paths->GetSteering(request, 0.02f).status, Status::Unreachable);
    paths->GetSteering(request, 1);                                 // asks again
    EXPECT_EQ(asked, 3);
    // Four seconds without an answer; the open question has to run out and be asked anew instead
    // of staying pending.
    for (int i = 0; i < 40; ++i) paths->GetSteering(request, 0.1f);
    EXPECT_GE(asked, 4);                                            // the answer never came
}

TEST(CreatureBudget, PermitsFlightAfterRestAndABlockedWay) {
    const CreatureEconomicalFlightSettings2D settings;
    CreatureFlightBudget2D budget;
    budget.Reset(settings);
    EXPECT_FALSE(budget.TryPermit(true, true, settings));           // walking isn't blocked
    // A full second of being blocked on foot, gathered in tenths, opens the way to a flight.
    for (int i = 0; i < 10; ++i) budget.ObserveGroundBlock(0.1f, true, false);
    // The second flag must be true as well; being blocked for long enough isn't sufficient.
    EXPECT_FALSE(budget.TryPermit(true, false, settings));
    EXPECT_TRUE(budget.TryPermit(true, true, settings));
    for (int i = 0; i < 30; ++i) budget.Tick(0.1f, true, false, settings);
    EXPECT_EQ(budget.Starts, 1);
    EXPECT_NEAR(budget.AirSeconds, 3, 0.01f);
    // Touching down ends the permission, so the next flight has to be earned again.
    budget.Tick(0.1f, false, true, settings);
    EXPECT_FALSE(budget.Permitted);
    for (int i = 0; i < 10; ++i) budget.ObserveGroundBlock(0.1f, true, false);
    EXPECT_FALSE(budget.TryPermit(true, true, settings));           // it has to rest
    // Four seconds of rest on the ground. The blocked second observed before still counts, as it
    // isn't observed again before the permission is given.
    for (int i = 0; i < 40; ++i) budget.Tick(0.1f, false, true, settings);
    EXPECT_TRUE(budget.TryPermit(true, true, settings));
}

}
