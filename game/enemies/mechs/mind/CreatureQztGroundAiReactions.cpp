// What a mech does at once: it flinches, turns to the shots, steps back, looks about.
#include "engine/time/Time.h"
#include "game/creatures2d/body/ProceduralCreature2D.h"
#include "game/creatures2d/look/CreatureAim2D.h"
#include "game/creatures2d/mind/CreatureAgent2D.h"
#include "game/creatures2d/mind/CreatureAgentLife2D.h"
#include "game/creatures2d/mind/CreatureCombatDriver2D.h"
#include "game/creatures2d/motion/CreatureAgentMotor2D.h"
#include "game/enemies/mechs/gun/CreatureQztAttackWarning2D.h"
#include "game/enemies/mechs/gun/CreatureQztPlayerSensor2D.h"
#include "game/enemies/mechs/mind/CreatureQztGroundAi2D.h"
#include "game/enemies/mechs/mind/CreatureQztTactics2D.h"
#include "game/enemies/mechs/posts/CreatureQztCombatPosition2D.h"
#include "game/enemies/mechs/ways/CreatureQztWalkPath2D.h"

using States = CreatureAgentState2D;

// --- Hits

void CreatureQztGroundAi2D::NotifyIncomingHit(Vector2 direction, Vector2 point) {
    // The direction is the way the shot travels, so its sign points away from the shooter. One hit
    // can start two separate things here: a turn to the shots, which TickThreat carries out, and a
    // short run, which TickFlinch carries out.
    if (!ActiveAndEnabled() || !autonomous || !life->Alive || CreatureQztPlayerSensor2D::Paused()) return;
    if (tactics && (tactics->FaultPending() || tactics->FaultActive || sensor->BlindActive())) return;
    // A nearly vertical shot says nothing about sides, so the side is then taken from where the
    // hit lies relative to the body.
    const float now = Time::Now(), across = std::abs(direction.x) > 0.1f ? direction.x : Position().x - point.x;
    const float away = Sign(across);
    // A shot flying right has away = 1, so the mech should face -1. If it faces 1, the turn is set
    // up.
    if (std::abs(across) > 0.1f && Sign(creature->Facing) != -away) {   // from behind: it will turn to the shots
        threatFacing = -away;
        // The exchange starts the 0.45 s delay on the first hit only. Later hits may change the
        // side, but under steady fire they can't keep putting the turn off.
        if (!std::exchange(threatPending, true)) threatReadyAt = now + 0.45f;
    }
    // From here on only the run is decided. A mech busy with its own attack keeps its ground,
    // though the turn set up above stays pending.
    if ((warning && warning->Committed()) || HoldingAttack() || (VisibleTarget() && TargetOutsideBlindSpot())) return;
    if (unstickActive || retreatRequested || (tactics && tactics->RetreatPending()) || SupportCount() == 1 || recoveryRequested || moving || hitPending) return;
    if (now < nextEvadeAt) return;
    combat->Cancel();
    // With no clear side it backs off, against its facing.
    awayFromHit = std::abs(across) > 0.1f ? away : -creature->Facing;
    hitPending = true;
    hitReadyAt = now + 0.25f;
    // The run may start between 0.25 s and 2 s after the hit. Past that TickFlinch only turns the
    // mech.
    hitExpiresAt = now + 2;
    burstStepPending = false;
    Reaction = "przestraszył się trafienia";
}

void CreatureQztGroundAi2D::TickThreat() {
    // The turn isn't lost while the mech can't stand: it stays pending and happens on the first
    // standing tick.
    if (!threatPending || Time::Now() < threatReadyAt || !Standing()) return;
    // facePending goes too, or TickTurnAfterMove could turn the mech back to an older side.
    threatPending = facePending = false;
    ++ThreatTurns;
    creature->SetFacing(threatFacing);
    sensor->RevokeContactForThreat();
    brain->NotifyTargetUnavailable(nullptr);
    Reaction = "sprawdza kierunek ostrzału";
}

void CreatureQztGroundAi2D::TickTurnAfterMove() {
    if (!facePending) return;
    // The facing is set again on each tick that allows it, until the time runs out or the sensor
    // has a current observation. One SetFacing doesn't end the wait.
    if (Time::Now() > faceUntil || sensor->IsObservationCurrent(brain->Observation())) {
        facePending = false;
    } else if (!creature->Flying && SupportCount() > 0 && std::abs(motor->LastApplied.input.x) < 0.1f) {
        creature->SetFacing(faceAfterMove);
    }
}

// True means the flinch owns this tick, either waiting for its moment or starting the run. False
// leaves the tick to other behaviour.
bool CreatureQztGroundAi2D::TickFlinch() {
    if (!hitPending) return false;
    if (HoldingAttack() || (VisibleTarget() && TargetOutsideBlindSpot())) return hitPending = false;
    // This comes before the standing check, so a mech that can't get its footing doesn't wait
    // forever.
    if (Time::Now() > hitExpiresAt) {   // too late to run: it looks to where the hit came from
        hitPending = false;
        facePending = true;
        faceAfterMove = -awayFromHit;
        faceUntil = Time::Now() + 2;
        return false;
    }
    if (!Standing() || Time::Now() < hitReadyAt) return true;
    // The cooldown counts from the start of the run, not from the hit.
    nextEvadeAt = Time::Now() + evadeCooldown;
    ++Evades;
    BeginMove(awayFromHit, evadeDistance * Size(), "ucieka po trafieniu");
    return true;
}

// --- Short steps

void CreatureQztGroundAi2D::BeginMove(float away, float distance, const char* reason) {
    // A new step replaces whatever was being chosen or awaited, so old progress, looking about and
    // the pending hit are all cleared before the travel order goes out.
    if (positions) positions->CancelSelection();
    moveProgress = nextSearchTurn = 0;
    moving = true;
    // It ends up facing what it stepped away from.
    faceAfterMove = -away;
    facePending = LookingAround = burstSeen = burstStepPending = hitPending = false;
    // The time allowed is the walking time with some slack: a distance of 2 at speed 2 gives 2 / 2
    // * 1.6 + 0.9 = 2.5 s. The floor of 0.1 keeps a zero speed from dividing by zero, and the next
    // line caps the result at 4 s.
    const float time = distance / std::max(creature->tuning->speed, 0.1f) * 1.6f + 0.9f;
    moveUntil = Time::Now() + std::min(4.0f, std::max(moveSeconds, time));
    // The step is to be walked, so automatic flight is off and its old value is kept aside.
    savedFlightPermission = std::exchange(brain->allowAutomaticFlight, false);
    Reaction = reason;
    combat->Cancel();
    combat->ResetPosture();
    brain->TravelTo(Position() + Vector2(away * distance, 0));
}

// Two that stand in each other step apart.
bool CreatureQztGroundAi2D::MakeRoom() {
    if (Time::Now() < nextRoomAt || !Standing()) return false;
    const auto half = [](const ProceduralCreature2D& body) { return body.tuning->bodyLength / 2 + body.tuning->bodyRadius; };
    for (const Ref<CreatureQztGroundAi2D>& other : Present) {
        if (other == this || !other->life->Alive) continue;
        const Vector2 way = other->Position() - Position();
        // This is how far the two bodies overlap: halves of 1 and 1.2 with centres 1.5 apart give
        // 0.7. Zero or less means they don't touch.
        const float room = half(*creature) + half(*other->creature) - std::abs(way.x);
        // A mech further up or down than the standing height is on another level and isn't in the
        // way.
        if (room <= 0 || std::abs(way.y) > creature->tuning->standHeight) continue;
        nextRoomAt = Time::Now() + 2;
        // At exactly the same x the lower id goes left and the higher goes right, so the two don't
        // pick the same side.
        const bool left = way.x != 0 ? way.x > 0 : Id() < other->Id();
        BeginMove(left ? -1 : 1, std::max(room, evadeDistance * Size()), "robi miejsce drugiemu");
        return true;
    }
    return false;
}

void CreatureQztGroundAi2D::TickMove() {
    if (positionMove) return TickPositionMove();
    // Arrival or timeout doesn't end the step in the middle of a hop, but 2.7 s past the limit it
    // ends anyway.
    const bool done = !HopActive() && (brain->NavigationStatus == CreatureNavStatus2D::Arrived || Time::Now() >= moveUntil);
    if (done || Time::Now() >= moveUntil + 2.7f) FinishMove();
}

// --- Looking about

// It stands still for a moment before it goes on with its patrol.
void CreatureQztGroundAi2D::Centre() {
    centeringPatrol = true;
    centerUntil = Time::Now() + 0.8f;
    savedFlightPermission = std::exchange(brain->allowAutomaticFlight, false);
    // Travelling to its own position is what holds it in place.
    brain->TravelTo(Position());
}

bool CreatureQztGroundAi2D::TickSearchEnd() {
    if (VisibleTarget()) return wasSearching = false;
    if (searchRequested || Behaviour() == CreatureQztBehaviour2D::Search) {
        wasSearching = true;
        return false;
    }
    // wasSearching outlives the search until the mech stands, so the pause comes once, on the
    // first standing tick after it.
    if (!wasSearching || !Standing()) return false;
    LookingAround = wasSearching = false;
    nextSearchTurn = 0;
    Centre();
    DescribeState();
    return true;
}

void CreatureQztGroundAi2D::UpdateSearch() {
    const bool looks = !VisibleTarget() && Standing() && !facePending && brain->State == States::Investigate &&
                       brain->NavigationStatus == CreatureNavStatus2D::Arrived && std::abs(motor->LastApplied.input.x) < 0.1f;
    // Any break in the conditions resets the timers, so the next look starts from the full first
    // wait.
    if (!looks) {
        LookingAround = false;
        searchLookFor = nextSearchTurn = 0;
        return;
    }
    searchLookFor += Time::FixedStep();
    // The first turn comes 0.8 s after it starts looking, the later ones 1.25 s apart.
    if (!std::exchange(LookingAround, true)) nextSearchTurn = Time::Now() + 0.8f;
    if (Time::Now() < nextSearchTurn) return;
    creature->SetFacing(-creature->Facing);
    ++SearchTurns;
    nextSearchTurn = Time::Now() + 1.25f;
}

// Its head goes up and down while nothing happens.
void CreatureQztGroundAi2D::LateUpdate() {
    if (!autonomous || !life->Alive || !creature->Ready || CreatureQztPlayerSensor2D::Paused() || !creature->Aim) return;
    if (moving || hitPending || facePending || VisibleTarget()) return;
    if (brain->State != States::Patrol && brain->State != States::Investigate) return;
    // One full swing takes patrolLookPeriod seconds.
    lookPhase += Time::Delta() * 2 * Pi / std::max(patrolLookPeriod, 0.1f);
    // At a search edge the swing is wide and tilted down, from -57 to 33 degrees. Elsewhere it is
    // even, patrolLookAngle each way.
    PatrolLookDegrees = LookingAround && routes->StoppedAtSearchEdge ? std::sin(lookPhase) * 45 - 12 : std::sin(lookPhase) * patrolLookAngle;
    const Vector2 axis = creature->VisualAxis(), forward = axis * creature->Facing;
    const Vector2 eye = CreatureAim2D::OffsetPoint(creature->VisualPosition(), axis, creature->Facing, creature->tuning->bodyLength, creature->tuning->bodyRadius,
                                                   creature->tuning->headOffset);
    // The angle is measured from the body's own axis, so the look tilts with the body on a slope.
    creature->Aim->SetLookPoint(eye + CreatureAim2D::Direction(PatrolLookDegrees, forward, axis.Perpendicular()) * (3 * Size()));
}
