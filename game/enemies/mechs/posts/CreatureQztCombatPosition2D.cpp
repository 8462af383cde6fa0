/*
 * Turns a wish for a new standing place into a goal over several frames. The five public requests,
 * or AutoRequest for a combat place, go through Request, which stores the wish and starts a
 * search. Tick then drives Scan, which ranks markers in slices and examines the kept candidates
 * one at a time, until Finish leaves either a ready result or a pause. The mover takes the result
 * with TakeGoal and reports back with NotifyMoveFinished. Wish, marker list and best site are
 * shared by all these steps, so a new wish starts from a cleared selection.
 */
#include "game/enemies/mechs/posts/CreatureQztCombatPosition2D.h"

#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/time/ProfilerSample.h"
#include "engine/time/Time.h"
#include "game/common/Actions.h"
#include "game/creatures2d/body/CreatureMath2D.h"
#include "game/creatures2d/body/ProceduralCreature2D.h"
#include "game/creatures2d/mind/CreatureAgent2D.h"
#include "game/creatures2d/mind/CreatureCombatDriver2D.h"
#include "game/creatures2d/motion/CreatureAgentMotor2D.h"
#include "game/enemies/mechs/gun/CreatureQztPlayerSensor2D.h"
#include "game/enemies/mechs/ways/CreatureQztTransit2D.h"
#include "game/planet/terrain/SpamPozNaPlanecie.h"

DESCRIBE(CreatureQztCombatPosition2D, burstsBeforeMove, flankPreference, failedAimSeconds, moveCooldown, minimumMoveAtSizeOne,
         minimumCombatMoveAtSizeOne, maximumDistance)

namespace {

// Null while there is no marker object. Request turns an empty list into null as well, so the rest
// tests for one case.
List<Vector3> PlanetMarkers() { return SpamPozNaPlanecie::instance ? SpamPozNaPlanecie::instance->DostepnePoycjeWordPos : nullptr; }

}

void CreatureQztCombatPosition2D::OnCreate() {
    core = object->Get<ProceduralCreature2D>();
    brain = object->Get<CreatureAgent2D>();
    motor = object->Get<CreatureAgentMotor2D>();
    combat = object->Get<CreatureCombatDriver2D>();
    landing = object->Get<CreatureLandingPlanner2D>();
    transit = object->Get<CreatureQztTransit2D>();
    sensor = object->Get<CreatureQztPlayerSensor2D>();
}

void CreatureQztCombatPosition2D::OnEnable() { Actions::CellIsDestroy.Add(this, &CreatureQztCombatPosition2D::CellDestroyed); }

void CreatureQztCombatPosition2D::OnDisable() {
    Actions::CellIsDestroy.Remove(this, &CreatureQztCombatPosition2D::CellDestroyed);
    Cancel();
}

// Any destroyed cell may have changed the ground, so a running search or an untaken result is
// dropped, and spots rejected for recovery get another chance. The burst count stays.
void CreatureQztCombatPosition2D::CellDestroyed(Cell) {
    CancelSelection();
    rejectedCount = rejectedCursor = 0;
}

// --- State

Vector2 CreatureQztCombatPosition2D::Goal() const { return !Ready() ? Vector2() : landingSelection() ? bestLandingHint : best.BodyPoint(); }

// A place is worth ranking only if one flight or hop can cover it, whichever this mech may use.
float CreatureQztCombatPosition2D::Reach() const {
    return std::min(maximumDistance, brain->allowAutomaticFlight ? transit->maximumFlightDistance : transit->maximumHopDistance);
}

// In units of size 1; callers multiply by the size scale. With the defaults, combat and retreat
// ask for 2.2, the others for 1.2.
float CreatureQztCombatPosition2D::MoveMinimum() const {
    return Is(Wish::Combat) || Is(Wish::Retreat) ? std::max(minimumMoveAtSizeOne, minimumCombatMoveAtSizeOne) : minimumMoveAtSizeOne;
}

// Ready() asks this too, so a finished search, patrol, retreat or landing result stops being ready
// when the planet's list changes. Retreat and landing can start without markers and then have
// nothing to compare. Combat and recovery pass here; Scan checks their list while they search.
bool CreatureQztCombatPosition2D::SearchMarkersCurrent() const {
    const bool needed = Is(Wish::Search) || Is(Wish::Patrol) || ((Is(Wish::Retreat) || Is(Wish::Landing)) && markers);
    return !needed || (markers && markers == PlanetMarkers() && static_cast<int>(markers.size()) >= scanCount);
}

// --- Asking

bool CreatureQztCombatPosition2D::Request(Wish what, Vector2 point) {
    if (!Idle() || !core->Ready || !transit || !CreatureMath2D::Finite(point)) return false;
    // Retreat and landing can't wait for the cooldown of an earlier move.
    if (what != Wish::Retreat && what != Wish::Landing && Time::Now() < nextRequest) return false;
    if (!landing) landing = object->Get<CreatureLandingPlanner2D>();
    if (!landing) return false;
    markers = PlanetMarkers();
    if (markers && markers->empty()) markers = nullptr;
    // Recovery, retreat and landing go on without markers, because SeedAround gives them points of
    // their own.
    if (!markers && (what == Wish::Combat || what == Wish::Search || what == Wish::Patrol)) {
        Reason = "brak znaczników planety";
        nextRequest = Time::Now() + 2;
        return false;
    }
    wish = what;
    if (what == Wish::Retreat) RememberPlayer();
    threat = point;
    origin = core->Position();
    NoSafePosition = false;

    const int all = markers ? static_cast<int>(markers.size()) : 0;
    scanCount = std::min(all, what == Wish::Landing ? MostLandingMarkers : MostMarkers);
    // Successive requests walk round the list. With 3000 markers the first looks at 0 to 1023, the
    // second starts at 1024, the third at 2048 and wraps round to 71, so the fourth starts at 72.
    startIndex = all > 0 ? rotation % all : 0;
    rotation = all > 0 ? (rotation + scanCount) % all : 0;   // the next request looks at others
    count = checkedCount = scanned = 0;
    // No real frame, so the first slice isn't taken for one already done.
    scanFrame = -1;
    best = {};
    // The first site that passes examination beats this.
    bestScore = Infinity;
    stalledFor = 0;
    selecting = true;
    ready = false;
    deadline = Time::Now() + (what == Wish::Landing ? 3.0f : 10.0f);
    static constexpr const char* Texts[] = {"wybiera nowe stanowisko", "szuka półki do odzyskania podparcia", "wybiera platformę do dalszych poszukiwań",
                                            "szuka platformy do odwrotu", "szuka zastępczej półki do lądowania", "wybiera kolejną półkę patrolu"};
    Reason = Texts[static_cast<size_t>(what)];
    // Must come last: Rank reads the wish, threat, origin and count set above.
    SeedAround();
    return true;
}

void CreatureQztCombatPosition2D::RememberPlayer() {
    const CreatureObservation2D& seen = brain->Observation();
    // An old or blinded sighting doesn't count; FarEnough then leaves the player out of a retreat.
    haveRetreatPlayer = sensor && !sensor->BlindActive() && seen.visible && sensor->IsObservationCurrent(seen);
    retreatPlayerPoint = haveRetreatPlayer ? seen.position : Vector2();
}

// Some places need no markers: a few points to both sides.
void CreatureQztCombatPosition2D::SeedAround() {
    const float s = core->SizeScale(), stride = 1.6f * core->tuning->bodyLength, height = core->tuning->standHeight;
    if (Is(Wish::Landing)) {
        // At foot height, below the body and to both sides. With reach 13, size 1 and body length
        // 2 the side points lie 3.2 away.
        const float aside = std::min(0.75f * Reach(), std::max(stride, 3 * s));
        for (float k : {-1.0f, 0.0f, 1.0f}) Rank({origin.x + k * aside, origin.y - height});
    }
    if (Is(Wish::Recovery)) {
        ++RecoveryRequests;
        // Rejected spots are kept while the mech asks from about the same place, so repeated
        // requests move on to other ground.
        if (Distance(origin, rejectedOrigin) > 0.5f * s) rejectedCount = rejectedCursor = 0;
        rejectedOrigin = origin;
    }
    if (!Is(Wish::Recovery) && !Is(Wish::Retreat)) return;
    // Three distances a side, the last just inside Reach so that Allowed takes its width. With
    // reach 13, size 1 and body length 2 they are 3.3, 10.4 and 12.8.
    const float near = std::max(stride, minimumMoveAtSizeOne * s) + 0.1f * s;
    for (float side : {-1.0f, 1.0f}) {
        for (float aside : {near, 0.8f * Reach(), Reach() - 0.2f * s}) Rank({origin.x + side * aside, origin.y + 4 - height});
    }
}

bool CreatureQztCombatPosition2D::RequestRecovery(Vector2 clue) {
    // The wait is tested before cancelling, so a request that comes too early leaves the present
    // selection alone.
    if (!ActiveAndEnabled() || Time::Now() < nextRequest) return false;
    CancelSelection();
    return Request(Wish::Recovery, clue);
}

bool CreatureQztCombatPosition2D::RequestRetreat(Vector2 clue) {
    // A retreat is always flown, see CanGetTo, so without automatic flight it is pointless. Past
    // this line the old selection is lost even if Request refuses.
    if (!ActiveAndEnabled() || !brain->allowAutomaticFlight || !CreatureMath2D::Finite(clue)) return false;
    CancelSelection();
    if (!Request(Wish::Retreat, clue)) return false;
    ++RetreatRequests;
    return true;
}

bool CreatureQztCombatPosition2D::RequestSearch(Vector2 clue, float minimumRange, float maximumRange) {
    // Unlike recovery, retreat and landing, a search doesn't push out a pending selection. The sum
    // is finite only if both ranges are.
    if (!ActiveAndEnabled() || Pending() || !std::isfinite(minimumRange + maximumRange) || minimumRange < 0 || maximumRange < minimumRange) return false;
    searchMinimumRange = minimumRange;
    searchMaximumRange = maximumRange;
    if (!Request(Wish::Search, clue)) return false;
    ++SearchRequests;
    return true;
}

bool CreatureQztCombatPosition2D::RequestPatrol(float minimumRange, float maximumRange, float direction) {
    if (!ActiveAndEnabled() || Pending() || !std::isfinite(minimumRange + maximumRange + direction) || minimumRange < 0 || maximumRange < minimumRange) return false;
    patrolMinimumRange = minimumRange;
    patrolMaximumRange = maximumRange;
    // Drawn anew for each patrol, so the preferred shelf isn't always equally far.
    patrolPreferredRange = Random::Range(minimumRange, maximumRange);
    patrolDirection = Sign(direction);
    if (!Request(Wish::Patrol, core->Position())) return false;
    ++PatrolRequests;
    return true;
}

bool CreatureQztCombatPosition2D::RequestLanding(Vector2 failedGoal) {
    // The failed goal becomes the threat point, and FarEnough keeps the new place away from it.
    if (!ActiveAndEnabled() || !brain->CanRedirectLanding() || !CreatureMath2D::Finite(failedGoal)) return false;
    CancelSelection();
    if (!Request(Wish::Landing, failedGoal)) return false;
    ++LandingRequests;
    return true;
}

// --- Each step

void CreatureQztCombatPosition2D::Tick(bool contact, Vector2 observedPoint, bool busy) {
    if (!ActiveAndEnabled()) return;
    // Combat is also the resting wish, so without contact nothing below runs unless another wish
    // is active. Bursts are forgotten once the last one is older than the mech's memory.
    if (!contact && Is(Wish::Combat)) {
        CancelSelection();
        if (Time::Now() - lastBurstAt > brain->lastSeenMemory) bursts = 0;
        return;
    }
    if (!SearchMarkersCurrent()) {
        Cancel();
        Reason = "znaczniki poszukiwania zmieniły się";
        return;
    }
    AutoRequest(observedPoint, busy);
    if (selecting) Scan();
}

// After some bursts from one place, or when it can't get a shot there, it wants another one.
void CreatureQztCombatPosition2D::AutoRequest(Vector2 observedPoint, bool busy) {
    // At least one burst is needed, even with a setting of 0. A failed retreat or landing keeps
    // its wish until the selection is cancelled, and until then no combat place is asked for.
    if (Idle() && !Is(Wish::Retreat) && !Is(Wish::Landing) && bursts >= std::max(burstsBeforeMove, 1)) Request(Wish::Combat, observedPoint);
    if (busy) {
        stalledFor = 0;
    } else if (!selecting && !ready && !Is(Wish::Retreat) && !Is(Wish::Landing) && !Is(Wish::Patrol)) {
        stalledFor += Time::FixedStep();
        // If Request refuses, the time stays above the limit and the next idle step asks again.
        if (stalledFor >= failedAimSeconds) Request(Wish::Combat, observedPoint);
    }
}

void CreatureQztCombatPosition2D::Scan() {
    static ProfilerSample sample("QZT.DUV.CombatPosition");
    auto running = sample.Begin();
    const bool listChanged = markers && (markers != PlanetMarkers() || static_cast<int>(markers.size()) < scanCount);
    if (listChanged || Time::Now() > deadline) {
        // These two can use the best site examined so far, since their result no longer depends on
        // the list.
        if (Is(Wish::Combat) || Is(Wish::Recovery)) return Finish();
        Cancel();
        Reason = "znaczniki zmieniły się";
        return;
    }
    if (scanned < scanCount) {
        // Several physics steps can fall into one frame; only the first ranks a slice. At 24
        // markers a frame, 1024 take 43 frames and 144 take 6.
        if (std::exchange(scanFrame, Time::Frame()) == Time::Frame()) return;
        const size_t all = markers.size();
        for (int i = 0; i < MarkersAFrame && scanned < scanCount; ++i) Rank(markers[static_cast<size_t>(startIndex + scanned++) % all]);
        return;
    }
    if (checkedCount >= count) return Finish();
    // The frame number is shared by all mechs. If another has used this frame, this one waits
    // while its deadline runs on.
    if (evaluationFrame == Time::Frame()) return;
    evaluationFrame = LastEvaluationFrame = Time::Frame();
    const size_t next = static_cast<size_t>(checkedCount++);
    Evaluate(candidates[next], scores[next]);
    if (checkedCount >= count) Finish();
}

void CreatureQztCombatPosition2D::Finish() {
    selecting = false;
    ready = best.Valid();
    NoSafePosition = !ready;
    // The other wishes keep the list, so that a change is noticed while the result waits.
    if (!ready || Is(Wish::Combat) || Is(Wish::Recovery)) markers = nullptr;
    if (ready) {
        ++Selections;
        Reason = "stanowisko sprawdzone";
        return;
    }
    Reason = "brak bezpiecznego stanowiska";
    // Without these resets and the pause, AutoRequest would start the same hopeless search at
    // once.
    bursts = 0;
    stalledFor = 0;
    nextRequest = Time::Now() + 2.5f;
}

// --- What comes of it

void CreatureQztCombatPosition2D::NotifyBurst(Vector2 observedPoint) {
    threat = observedPoint;
    lastBurstAt = Time::Now();
    ++bursts;
    stalledFor = 0;
}

bool CreatureQztCombatPosition2D::TakeGoal(Vector2& goal, Vector2& observedPoint) {
    // Read before CancelSelection, which clears the site and the wish that Goal depends on.
    goal = Goal();
    observedPoint = threat;
    // Asking too early also ends a search still running, so check Ready() first.
    if (!Ready()) {
        CancelSelection();
        return false;
    }
    // ScoreOf uses this to keep the mech from going straight back.
    previousOrigin = origin;
    havePrevious = true;
    LastMarker = bestMarker;
    CancelSelection();
    ++Moves;
    bursts = 0;
    nextRequest = Time::Now() + moveCooldown;
    Reason = "przechodzi na nowe stanowisko";
    return true;
}

void CreatureQztCombatPosition2D::NotifyMoveFinished(bool arrived) {
    if (arrived) ++Arrivals;
    stalledFor = 0;
    // The cooldown starts again here, so the time spent moving doesn't use it up.
    nextRequest = Time::Now() + moveCooldown;
}

void CreatureQztCombatPosition2D::DelaySelection(float seconds) {
    Cancel();
    // A longer wait already set is not shortened.
    nextRequest = std::max(nextRequest, Time::Now() + seconds);
}

void CreatureQztCombatPosition2D::Cancel() {
    CancelSelection();
    bursts = 0;
}

// Also clears NoSafePosition, so read that first. Bursts, the next request time and the rejected
// spots survive.
void CreatureQztCombatPosition2D::CancelSelection() {
    markers = nullptr;
    NoSafePosition = selecting = ready = haveRetreatPlayer = false;
    wish = Wish::Combat;
    best = {};
    stalledFor = 0;
    retreatPlayerPoint = {};
}

void CreatureQztCombatPosition2D::ResetForSpawn() {
    Cancel();
    // A new life may ask at once. The marker rotation is left as it is.
    nextRequest = lastBurstAt = 0;
    rejectedCount = rejectedCursor = 0;
    havePrevious = false;
    PatrolRequests = LandingRequests = RetreatRequests = SearchRequests = RecoveryRequests = 0;
    Selections = Moves = Arrivals = RejectedCandidates = 0;
    searchMinimumRange = searchMaximumRange = 0;
    LastMarker = {};
    LastEvaluationFrame = -1;
    Reason = "czeka na zmianę stanowiska";
}
