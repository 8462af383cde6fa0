/*
 * Finds a walking route by trying standing places along the ground one step at a time, then steers
 * the creature from each to the next. GetSteering is the way in: a leap or flight under way comes
 * first, then the destination is taken, a build goes on over several calls, and Walk follows the
 * points once there are some. When not even the first step succeeds, a path may be asked for, and
 * its points are tried on the ground in the same manner. Raising the generation makes answers to
 * older requests stale, and the budget of samples is shared by all instances.
 */
#include "game/enemies/mechs/ways/CreatureQztWalkPath2D.h"

#include "engine/ai/Paths.h"
#include "engine/object/Describe.h"
#include "engine/time/ProfilerSample.h"
#include "engine/time/Time.h"
#include "game/common/Actions.h"
#include "game/creatures2d/body/CreatureMath2D.h"
#include "game/creatures2d/body/ProceduralCreature2D.h"
#include "game/creatures2d/mind/CreatureAgent2D.h"
#include "game/creatures2d/mind/CreatureAgentLife2D.h"
#include "game/creatures2d/motion/CreatureAgentMotor2D.h"
#include "game/enemies/mechs/gun/CreatureQztPlayerSensor2D.h"
#include "game/enemies/mechs/ways/CreatureQztTransit2D.h"

using Status = CreatureNavStatus2D;

DESCRIBE_FROM(CreatureQztWalkPath2D, CreatureNavigationProvider2D, replanInterval, destinationThreshold, safetyInterval, maximumRouteDistance)

namespace {

// Wait after a failed or used-up partial route; until it is over, Step answers with Fallback
// instead of building.
constexpr float RetryAfterFailure = 1.8f;   // s

}

// Life, brain and transit are tested before use but motor is not, so the object must have a
// CreatureAgentMotor2D.
void CreatureQztWalkPath2D::OnCreate() {
    creature = object->Get<ProceduralCreature2D>();
    life = object->Get<CreatureAgentLife2D>();
    motor = object->Get<CreatureAgentMotor2D>();
    brain = object->Get<CreatureAgent2D>();
    transit = object->Get<CreatureQztTransit2D>();
}

void CreatureQztWalkPath2D::OnEnable() {
    Actions::CellIsDestroy.Add(this, &CreatureQztWalkPath2D::CellDestroyed);
    // Gives a delay of 0 to 0.2 s: an id of 25 leaves 3, so the first build waits 0.06 s and Step
    // answers Pending until then.
    nextBuildAt = Time::Now() + static_cast<float>(std::abs(object->Id()) % 11) * 0.02f;   // not all in one step
}

void CreatureQztWalkPath2D::OnDisable() {
    Actions::CellIsDestroy.Remove(this, &CreatureQztWalkPath2D::CellDestroyed);
    ResetNavigation();
}

// Without a brain this and Patrolling are both false, so the creature counts as one that wants to
// reach its destination.
bool CreatureQztWalkPath2D::Searching() const { return brain && brain->State == CreatureAgentState2D::Investigate; }
bool CreatureQztWalkPath2D::Patrolling() const { return brain && brain->State == CreatureAgentState2D::Patrol; }

bool CreatureQztWalkPath2D::Leaping() const { return transit && transit->Leaping(); }

// Forgets the route but leaves nextBuildAt alone, so frequent resets can't force builds ahead of
// time. A request still under way also stays outstanding; the raised generation makes its answer
// stale.
void CreatureQztWalkPath2D::ResetNavigation() {
    ++generation;
    if (transit) transit->ResetTransit();
    candidate = nullptr;
    nextGuardAt = 0;
    count = cursor = candidateIndex = 0;
    tryingAstar = haveGoal = building = failed = segmented = partialRoute = localWalkBlocked = truncatedPatrolPrefix = StoppedAtSearchEdge = endsWhereSafe = false;
}

// --- Where it can stand -----------------------------------------------------------------------------------------------

bool CreatureQztWalkPath2D::ReserveSample() {
    // The exchange stores this frame and gives back the last one, so the first caller in a frame
    // refills the budget of 16. Four mechs that take 4 samples each use it up, and the rest wait
    // for the next frame.
    if (std::exchange(sampleFrame, Time::Frame()) != Time::Frame()) samplesLeft = SamplesAFrame;
    return samplesLeft > 0 && samplesLeft-- > 0;
}

bool CreatureQztWalkPath2D::StepClear(Vector2 from, Vector2 to) {
    return queries.CorridorClear(*creature, from, to, motor->obstacles, 0.02f * creature->SizeScale());
}

// The reference is the height of the creature's middle, not of the ground. The centre may already
// be written when this returns false, so use it only on success.
bool CreatureQztWalkPath2D::TrySurface(float x, float referenceY, Vector2& centre) {
    const CreatureTuning& t = *creature->tuning;
    const float margin = 0.05f * creature->SizeScale();
    if (t.IsMech()) {
        CreatureWorldQueries2D::Stand stand;
        if (!queries.TryMechWalkSurface(*creature, x, referenceY, creature->groundMask, stand)) return false;
        centre = stand.centre;
        return queries.BodyClear(*creature, centre, motor->obstacles, margin, 0);
    }
    // With a step of 0.45, a stand height of 1 and a reference of 5, the ray starts at 5.45 and is
    // 1.9 long. The slope is compared by cosine: for a limit of 60 degrees the normal's y must be
    // at least 0.5.
    const float step = t.maxStepUp + margin, steepest = std::cos(t.maxSlope * DegToRad);
    RayHit ground;
    if (!queries.GroundRay({x, referenceY + step}, 2 * step + t.standHeight, creature->groundMask, creature.get(), ground) || ground.normal.y < steepest) return false;
    centre = ground.point + Vector2(0, margin + t.standHeight);
    if (std::abs(centre.y - referenceY) > step || !queries.BodyClear(*creature, centre, motor->obstacles, margin, 0)) return false;
    // Ground under the middle isn't enough: both feet need it too, no steeper and within one step
    // of the same height, or it would stand over an edge.
    for (float side : {-1.0f, 1.0f}) {
        RayHit foot;
        if (!queries.GroundRay(centre + Vector2(side * t.footSpread, margin), 2 * margin + t.legLength, creature->groundMask, creature.get(), foot)) return false;
        if (foot.normal.y < steepest || std::abs(foot.point.y - ground.point.y) > step) return false;
    }
    return true;
}

// --- One step of the way ----------------------------------------------------------------------------------------------

CreatureSteering2D CreatureQztWalkPath2D::GetSteering(const CreatureNavigationRequest2D& request, float) {
    static ProfilerSample sample("QZT.DUV.WalkRoute");
    auto running = sample.Begin();
    return Step(request);
}

void CreatureQztWalkPath2D::Fail(const char* why) {
    failed = true;
    Reason = why;
    nextBuildAt = Time::Now() + RetryAfterFailure;
}

void CreatureQztWalkPath2D::TakeGoal(Vector2 destination) {
    // Small moves are measured from the goal that is held, not from the last request, so slow
    // drift adds up: with a threshold of 1, goals at 10, 10.6 and 11.2 lead to a new one at 11.2.
    const bool moved = !haveGoal || Distance(destination, goal) > destinationThreshold;
    if (!moved) return;
    // During the wait after a failure the new goal is taken without a reset. A reset would clear
    // the failure, and Step would answer Pending where it now uses Fallback.
    if (!haveGoal || !failed || Time::Now() >= nextBuildAt) ResetNavigation();
    haveGoal = true;
    goal = destination;
}

CreatureSteering2D CreatureQztWalkPath2D::Step(const CreatureNavigationRequest2D& request) {
    const CreatureSteering2D pending = CreatureSteering2D::Stop(Status::Pending);
    if (!creature || !creature->Ready || CreatureQztPlayerSensor2D::Paused() || !life || !life->Alive) return pending;
    // Comes before the goal is taken, because a new goal resets navigation and with it the
    // transit, which would cut off a leap or flight halfway.
    if (transit && transit->Active()) return transit->Steer(request);
    // A NaN distance compares false, so TakeGoal would take such a destination for one that hasn't
    // moved.
    if (!CreatureMath2D::Finite(request.destination)) {
        Reason = "nieprawidłowy cel";
        return CreatureSteering2D::Stop(Status::Unreachable);
    }
    if (transit && transit->DirectFlightRequested()) {
        if (transit->TryBegin(request)) return transit->Steer(request);
        Reason = "czeka na krótki przelot odwrotu";
        return CreatureSteering2D::Stop(Status::Blocked);
    }
    if (endsWhereSafe && !Searching() && !Patrolling()) ResetNavigation();   // now it wants to get there
    TakeGoal(request.destination);

    if (outstanding && Time::Now() - requestAt > 2) {   // nobody answers: on by what it sees itself
        // If the request belongs to an older generation its answer is stale already, and it is
        // enough to clear the flag so that a new one can be sent.
        if (WaitsForPath()) {
            ++generation;                               // a late answer is stale
            Fail("timeout A*");
        }
        outstanding = false;
    }
    if (building) AdvanceBuild();
    if (tryingAstar) StartCandidatePath();
    if (Waits()) return pending;
    if (count == 0) {
        if (failed && Time::Now() < nextBuildAt) return Fallback(request);
        if (Time::Now() < nextBuildAt) return pending;
        // The first samples are taken in the same call, so a short route can be walked at once.
        BeginBuild();
        AdvanceBuild();
        if (Waits()) return pending;
        if (failed) return Fallback(request);
    }
    return Walk(request);
}

CreatureSteering2D CreatureQztWalkPath2D::Walk(const CreatureNavigationRequest2D& request) {
    const float s = creature->SizeScale();
    // A patrol that stops before an edge must really get to its last point. With an arrival radius
    // of 0.5, points that lie 0.3 apart would count as reached too early.
    const float radius = truncatedPatrolPrefix ? std::min(request.arrivalRadius, 0.06f * s) : request.arrivalRadius;
    while (cursor < count) {
        const Vector2 next = points[static_cast<size_t>(cursor)];
        const CreatureSteering2D steering = CreatureSteeringMath2D::Toward(*creature, {next}, radius);
        if (steering.status == Status::Arrived) {
            // Makes the guard below check the next point at once, before any steering towards it
            // is returned.
            nextGuardAt = 0;
            ++cursor;
            continue;
        }
        if (Time::Now() >= nextGuardAt) {
            nextGuardAt = Time::Now() + safetyInterval;
            Vector2 now;
            // The ground may have changed since the build, so the point ahead is tried again: it
            // must still hold the creature, at nearly the same place, with a clear way to it.
            if (!TrySurface(next.x, next.y, now) || Distance(now, next) > 0.2f * s || !StepClear(creature->Position(), next)) {
                const Vector2 wanted = goal;
                ResetNavigation();
                // The reset dropped the goal and the failure. Both are set again after it, or the
                // next TakeGoal would reset once more and end the wait.
                haveGoal = true;
                goal = wanted;
                Fail("zmiana podparcia / prześwitu");
                return Fallback(request);
            }
        }
        if (motor->Blocked && (partialRoute || StoppedAtSearchEdge)) return Fallback(request);
        return steering;
    }
    return EndOfRoute(request);
}

CreatureSteering2D CreatureQztWalkPath2D::EndOfRoute(const CreatureNavigationRequest2D& request) {
    if (partialRoute) {
        // With no points left and the failure set, Step keeps to Fallback until the wait is over,
        // then builds again from where the creature stands.
        count = cursor = 0;
        partialRoute = false;
        failed = true;
        nextBuildAt = Time::Now() + RetryAfterFailure;
        return Fallback(request);
    }
    if (segmented) {
        // One piece is walked. Building may go on at once, so the next Step plans the following
        // piece from here.
        ResetNavigation();
        haveGoal = true;
        goal = request.destination;
        Reason = "kolejny odcinek pościgu";
        nextBuildAt = Time::Now();
        return CreatureSteering2D::Stop(Status::Pending);
    }
    // The cursor stays at the end, so later calls arrive here again until the goal moves or
    // navigation is reset.
    Reason = "dotarł";
    return CreatureSteering2D::Stop(Status::Arrived);
}

// Without a route: those who only look about turn round, others take a short step, a leap or a flight.
CreatureSteering2D CreatureQztWalkPath2D::Fallback(const CreatureNavigationRequest2D& request) {
    if (Patrolling() || Searching()) {
        StoppedAtSearchEdge = Searching();
        return CreatureSteering2D::Stop(Status::Arrived);
    }
    // Stays set until the next build or reset; otherwise it would go back to short steps as soon
    // as the motor is no longer blocked, and not get to the leap or flight below.
    if (motor->Blocked) localWalkBlocked = true;
    const Vector2 at = creature->Position();
    const float s = creature->SizeScale(), way = request.destination.x - at.x;
    if (!localWalkBlocked && std::abs(way) > request.arrivalRadius) {
        if (!ReserveSample()) return CreatureSteering2D::Stop(Status::Pending);
        Vector2 next;
        if (TrySurface(at.x + Sign(way) * 0.3f * s, at.y, next) && StepClear(at, next)) {
            Reason = "chód do rzeczywistej przeszkody";
            return CreatureSteeringMath2D::Toward(*creature, {next}, 0.05f * s);
        }
    }
    if (transit && transit->TryBegin(request)) return transit->Steer(request);
    return CreatureSteering2D::Stop(Status::Unreachable);
}

// --- Finding a route --------------------------------------------------------------------------------------------------

void CreatureQztWalkPath2D::BeginBuild() {
    count = cursor = 0;
    localWalkBlocked = truncatedPatrolPrefix = failed = false;
    building = true;
    buildPosition = creature->Position();
    ++Builds;
    // With a candidate the segment's goal and flag stay as the straight attempt set them, since
    // the path was asked for that same piece.
    if (!candidate) {
        segmentGoal = goal;
        // By default a piece is 19.2 long, which at scale 1 is 64 steps of 0.3, as many as there
        // are points. A way of 50 is cut at 19.2 and 38.4, and 11.6 remain.
        const float way = goal.x - buildPosition.x, longest = 0.8f * maximumRouteDistance;
        if (std::abs(way) > longest) {
            segmentGoal.x = buildPosition.x + Sign(way) * longest;
            segmented = true;
        }
    }
    Reason = "sprawdza powierzchnię";
    nextBuildAt = Time::Now() + replanInterval;
}

void CreatureQztWalkPath2D::AdvanceBuild() {
    for (int samples = 0; building && samples < SamplesAStep;) {
        const float targetX = candidate ? candidate->points[static_cast<size_t>(candidateIndex)].x : segmentGoal.x;
        // Only the x of a candidate's points is used; heights come from the ground. Going on to
        // its next point costs no sample.
        if (std::abs(buildPosition.x - targetX) <= 0.03f) {
            if (candidate && candidateIndex + 1 < static_cast<int>(candidate->points.size())) {
                ++candidateIndex;
                continue;
            }
            CompleteBuild("bezpieczna trasa Walk");
            return;
        }
        // With no samples left the build stays open and the next Step goes on from buildPosition.
        if (!ReserveSample()) return;
        ++samples;
        if (!AddSample(targetX)) EndOfGround();
    }
}

bool CreatureQztWalkPath2D::AddSample(float targetX) {
    if (count >= MostPoints) return false;
    const float step = 0.3f * creature->SizeScale(), way = targetX - buildPosition.x;
    Vector2 centre;
    // The last step is shortened to end on the target: 0.7 at scale 1 is tried at 0.3, 0.6 and
    // 0.7. Each height is sought from the step before, so the route can follow a slope.
    if (!TrySurface(std::abs(way) <= step ? targetX : buildPosition.x + Sign(way) * step, buildPosition.y, centre) || !StepClear(buildPosition, centre)) return false;
    buildPosition = points[static_cast<size_t>(count++)] = centre;
    hemmedIn = false;
    return true;
}

void CreatureQztWalkPath2D::CompleteBuild(const char* why) {
    building = false;
    candidate = nullptr;
    candidateIndex = 0;
    Reason = why;
    // When it already stands at the goal its own place becomes the only point, because a count of
    // zero means that there is no route.
    if (count == 0) points[static_cast<size_t>(count++)] = buildPosition;
}

bool CreatureQztWalkPath2D::NoRoomHere() {
    const Vector2 at = creature->Position();
    const float step = 0.3f * creature->SizeScale();
    Vector2 centre;
    return !queries.BodyClear(*creature, at, motor->obstacles, 0, 0) && !TrySurface(at.x - step, at.y, centre) && !TrySurface(at.x + step, at.y, centre);
}

// The next step isn't safe.
void CreatureQztWalkPath2D::EndOfGround() {
    // Judged only when the very first step fails; a later sample that succeeds clears it.
    if (count == 0) hemmedIn = NoRoomHere();
    const bool searching = Searching(), patrolling = Patrolling();
    // Those who look about are content with what was found, even with nothing; others walk the
    // part that was found. Only without a single point does it go on to ask for a path.
    if (patrolling || searching || count > 0) {
        segmented = false;
        endsWhereSafe = patrolling || searching;
        partialRoute = !patrolling && !searching;
        truncatedPatrolPrefix = patrolling && count > 0;
        StoppedAtSearchEdge = searching;
        buildPosition = creature->Position();
        return CompleteBuild(searching    ? "szuka przy ostatnim bezpiecznym podparciu"
                             : patrolling ? "patrol zawraca przed krawędzią / przeszkodą"
                                          : "chód po bezpiecznym odcinku");
    }
    building = false;
    // A candidate that fails on its first step leads to a failure, not to another request, so the
    // two can't go round in a circle.
    if (!candidate && Paths::Active() && Time::Now() >= astarRetryAt) {
        Reason = "prosi QZT A* o kandydat trasy";
        tryingAstar = true;
        return;
    }
    candidate = nullptr;
    Fail("brak bezpiecznej trasy Walk");
}

void CreatureQztWalkPath2D::StartCandidatePath() {
    // One request at a time for this mech and one a frame for all. tryingAstar stays set, so the
    // next Step tries again.
    if (outstanding || astarFrame == Time::Frame()) return;
    tryingAstar = false;
    Ref<Paths> service = Paths::Active();
    Vector2 end;
    if (!service || service->Scanning() || !TrySurface(segmentGoal.x, creature->Position().y, end)) return Fail("brak bezpiecznego celu A*");
    astarFrame = Time::Frame();
    // Set before the call, so that an answer given within Find would still meet the right state.
    outstanding = true;
    requestGeneration = generation;
    requestAt = Time::Now();
    astarRetryAt = Time::Now() + 2.5f;
    ++AstarRequests;
    Paths::Find(creature->Position(), end, [self = Ref<CreatureQztWalkPath2D>(this), asked = generation, life = life->LifeVersion](const std::shared_ptr<Path>& answer) {
        if (self) self->CandidateAnswered(answer, asked, life);
    });
}

void CreatureQztWalkPath2D::CandidateAnswered(const std::shared_ptr<Path>& answer, uint32_t askedBy, uint32_t lifeVersion) {
    const bool stale = !ActiveAndEnabled() || askedBy != generation || !life || !life->Alive || life->LifeVersion != lifeVersion ||
                       CreatureQztPlayerSensor2D::Paused() || motor->ControlOwner != CreatureControlOwner2D::Autonomous;
    // A late answer to an older request must not clear the flag of a newer one.
    if (askedBy == requestGeneration) outstanding = false;
    if (stale) {
        ++StaleCallbacks;
        return;
    }
    if (answer->error || answer->points.empty() || answer->points.size() > MostPoints) return Fail("QZT A* nie znalazł kandydata");
    candidate = answer;
    candidateIndex = 0;
    // The path is only a suggestion: its way is sampled like the straight one before anything
    // walks on it.
    BeginBuild();
}
