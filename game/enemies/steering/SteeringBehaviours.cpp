/*
 * The voters and the eyes of the steering. Detectors fill the targets and obstacles of AIData;
 * behaviours read these, the list of enemies or their own rays, and raise votes for or against the
 * eight directions. SeekBehaviour and FleeBehaviour also write back: they drop currentTarget when
 * they are near enough to their point. Some count standing still by calls and not by the clock, so
 * their limits depend on how often the driver asks for votes.
 */
#include "game/enemies/steering/SteeringBehaviours.h"

#include <algorithm>

#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/time/Time.h"
#include "game/common/MyFunction.h"

DESCRIBE_FROM(SeekBehaviour, SteeringBehaviour, targetRechedThreshold, JakDlugoMozeBycBezRuchu)
DESCRIBE_FROM(FleeBehaviour, SteeringBehaviour, targetReachedThreshold, approachingSpeed, OrbitSpeed, RaydDistance, jakDlugoMozeBycBezRuchu, Kierunek,
              MaskaSciany, MyKol)
DESCRIBE_FROM(ObstacleAvoidanceBehaviour, SteeringBehaviour, radius, agentColliderSize)
DESCRIBE_FROM(ObstacleAvoidanceBehaviourWithRaycasts, SteeringBehaviour, detectionRadius, stuckTimeThreshold, obstacleLayer, MyKol)
DESCRIBE_FROM(GroupCollisionAvoidanceBehaviour, SteeringBehaviour, avoidanceRadius, avoidanceStrength, MyFunctionsSkr)
DESCRIBE_FROM(SurroundBehaviour, SteeringBehaviour, surroundRadius, weight, MyFunctionsSkr)
DESCRIBE_FROM(TargetDetector, Detector, targetDetectionRange, playerLayerMask, obstacleLayerMask)
DESCRIBE_FROM(ObstacleDetector, Detector, detectionRadius, layerMask)

// For, or against, whatever lies about this way.
static void Vote(Votes& votes, Vector2 way, float weight = 1) {
    Vector2 direction = way.Normalized();
    // A vote spreads to the neighbours: straight right with weight 1 gives 1 to the right, about
    // 0.71 to both slants beside it and 0 to up and down. The stronger vote stays, so votes do not
    // add up.
    for (size_t i = 0; i < votes.size(); ++i) votes[i] = std::max(votes[i], weight * Dot(direction, EightDirections()[i]));
}

// --- For

void SeekBehaviour::GetSteering(Votes&, Votes& interest, AIData& aiData) {
    Vector2 here = object->Position().XY();
    // True at first, so the first vote already picks a target.
    if (reachedLastTarget) {
        aiData.currentTarget = nullptr;
        float nearest = Infinity;
        for (const Ref<Object>& target : aiData.targets) {
            // An empty entry counts as infinitely far, and the next line then skips it.
            float distance = target ? Distance(here, target->Position().XY()) : Infinity;
            if (distance >= nearest) continue;
            nearest = distance;
            aiData.currentTarget = target;
        }
        if (!aiData.currentTarget) return;
        reachedLastTarget = false;
    }
    bool known = aiData.currentTarget && std::ranges::find(aiData.targets, aiData.currentTarget) != aiData.targets.end();
    // When the target is no longer listed, the goal stays where it was last seen, and the flier
    // goes on to that place.
    if (known) goal = aiData.currentTarget->Position().XY();
    // On arrival it casts no vote; the next call picks the nearest target again.
    if (Distance(here, goal) < targetRechedThreshold) {
        aiData.currentTarget = nullptr;
        reachedLastTarget = true;
        return;
    }
    Vector2 way = goal - here;
    Watch();
    if (still > JakDlugoMozeBycBezRuchu) way = {static_cast<float>(Random::Range(-1, 1)), static_cast<float>(Random::Range(-1, 1))};
    Vote(interest, way);
}

void SeekBehaviour::Watch() {
    Vector2 here = object->Position().XY();
    // Counts calls, not time: with a limit of 2 it takes about twenty calls in a row without
    // moving, which is some 1.2 s at EnemyAI's default of 0.06 s.
    still = Distance(here, last) < 0.01f ? still + 0.1f : 0;
    last = here;
}

void FleeBehaviour::GetSteering(Votes&, Votes& interest, AIData& aiData) {
    Vector2 here = object->Position().XY(), away = (here - aiData.PozycjaTargetu).Normalized();
    if (Distance(here, aiData.PozycjaTargetu) < targetReachedThreshold) {
        aiData.currentTarget = nullptr;
        return;
    }
    // The way out turned by a quarter: for (1, 0) it is (0, 1) when Kierunek is 1, otherwise (0,
    // -1).
    Vector2 aside = Kierunek == 1 ? Vector2(-away.y, away.x) : Vector2(away.y, -away.x);
    // Only the ratio of the two weights counts, since the sum is normalized; equal ones lead
    // outwards on a slant.
    Vector2 wanted = (away * approachingSpeed + aside * OrbitSpeed).Normalized();
    // A wall ahead turns the circle round for later votes, and the reflected way serves for this
    // one.
    if (RayHit wall = Physics::Ray(here, wanted, RaydDistance, ContactFilter(MaskaSciany, false)); wall && wall.collider != MyKol) {
        Kierunek = -Kierunek;
        wanted = Reflect(wanted, wall.normal);
    }
    // Measured from the spot where it last got 0.1 units away, so trembling does not count as
    // moving. After a turn the time starts again, or it would turn at each vote.
    if (Distance(here, last) >= 0.1f) {
        since = Time::Now();
        last = here;
    } else if (Time::Now() - since > jakDlugoMozeBycBezRuchu) {
        since = Time::Now();
        Kierunek = -Kierunek;
    }
    Vote(interest, wanted);
}

void SurroundBehaviour::GetSteering(Votes&, Votes& interest, AIData& aiData) {
    const std::vector<Ref<Object>>& all = MyFunctionsSkr->EnemyList;
    if (!aiData.currentTarget || all.empty()) return;
    Vector2 here = object->Position().XY(), target = aiData.currentTarget->Position().XY();
    auto found = std::ranges::find(all, Ref<Object>(aiData.object));
    // The place in the list sets the angle, clockwise from straight up: the second of four gets 90
    // degrees, to the right. Who is not listed gets -1, which is the same angle as the last one's.
    // The angles shift when the list changes.
    float number = found == all.end() ? -1 : static_cast<float>(found - all.begin());
    float angle = 360 / static_cast<float>(all.size()) * number * DegToRad;
    Vector2 place = target + (target - here).Normalized() * surroundRadius + Vector2(std::sin(angle), std::cos(angle)) * surroundRadius;
    Vote(interest, place - here, weight);
}

// --- Against

void ObstacleAvoidanceBehaviour::GetSteering(Votes& danger, Votes&, AIData& aiData) {
    Vector2 here = object->Position().XY();
    for (const Ref<Collider>& obstacle : aiData.obstacles) {
        if (!obstacle) continue;
        Vector2 way = obstacle->ClosestPoint(here) - here;
        float distance = way.Length();
        // Full weight up to agentColliderSize, then less with distance: with a radius of 5, an
        // obstacle 2 units away weighs 0.6.
        Vote(danger, way, distance <= agentColliderSize ? 1 : (radius - distance) / radius);
    }
}

void ObstacleAvoidanceBehaviourWithRaycasts::GetSteering(Votes& danger, Votes&, AIData&) {
    for (size_t i = 0; i < danger.size(); ++i) {
        RayHit hit = Physics::Ray(object->Position().XY(), EightDirections()[i], detectionRadius, ContactFilter(obstacleLayer, false));
        // Each ray speaks for its own direction only, without spreading to the neighbours: a wall
        // at 2 of 5 units gives 0.6.
        if (hit && hit.collider != MyKol) danger[i] = std::max(danger[i], 1 - hit.distance / detectionRadius);
    }
    WatchForStanding();
}

void ObstacleAvoidanceBehaviourWithRaycasts::WatchForStanding() {
    constexpr float Still = 0.01f, BetweenVotes = 0.1f;   // world units, s
    const Vector2 here = object->Position().XY();
    const bool stands = Distance(here, stoodAt) < Still;
    standsFor = stands ? standsFor + BetweenVotes : 0;
    isStuck = standsFor > stuckTimeThreshold;
    // The spot stays the same while it stands, so a slow drift adds up and ends the standing;
    // SeekBehaviour compares with the previous call instead.
    if (!stands) stoodAt = here;
}

void GroupCollisionAvoidanceBehaviour::GetSteering(Votes& danger, Votes&, AIData& aiData) {
    for (const Ref<Object>& other : MyFunctionsSkr->EnemyList) {
        if (!other || other.get() == aiData.object) continue;
        Vector2 way = (other->Position() - object->Position()).XY();
        // The strength is applied after the clamp, so above 1 it can outweigh full interest. With
        // radius and strength 1, a neighbour at 0.25 weighs 0.75.
        if (way.Length() <= avoidanceRadius) Vote(danger, way, avoidanceStrength * Clamp01((avoidanceRadius - way.Length()) / avoidanceRadius));
    }
}

// --- Eyes

void TargetDetector::Detect(AIData& aiData) {
    std::erase_if(aiData.targets, [](const Ref<Object>& target) { return !target || !target->Active(); });   // who fell
    const Ref<Object> target = Find();
    // With nobody in sight the whole list goes, and SeekBehaviour is left with its last goal.
    if (!target) return aiData.targets.clear();
    // Somebody new is added behind those seen before: EnemyAI takes the first of the list,
    // SeekBehaviour the nearest.
    if (std::ranges::find(aiData.targets, target) == aiData.targets.end()) aiData.targets.push_back(target);
}

// The captain before his companions: who stops at them never gets to him.
Ref<Object> TargetDetector::Find() const {
    const Vector2 here = object->Position().XY();
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    const bool near = captain && captain->Active() && playerLayerMask.Has(captain->layer) && Distance(here, captain->Position().XY()) < targetDetectionRange;
    if (near && Sees(captain->Position().XY())) return captain;
    // One collider is all it gets: if that one is hidden, nobody is found, even if another in the
    // circle could be seen.
    const Ref<Collider> found = Physics::OverlapCircle(here, targetDetectionRange, ContactFilter(playerLayerMask, false));
    return found && Sees(found->object->Position().XY()) ? Ref<Object>(found->object) : nullptr;
}

bool TargetDetector::Sees(Vector2 place) const {
    const Vector2 here = object->Position().XY();
    // The first thing hit must be on a player layer, so obstacleLayerMask has to contain those
    // layers as well as the walls. A ray that hits nothing means not seen.
    const RayHit hit = Physics::Ray(here, place - here, targetDetectionRange, ContactFilter(obstacleLayerMask, false));
    return hit && playerLayerMask.Has(hit.collider->object->layer);
}

void ObstacleDetector::Detect(AIData& aiData) {
    auto& found = aiData.obstacles;
    int count = 0;
    for (size_t room = std::max<size_t>(found.size(), 16);; room *= 2) {
        found.resize(room);
        count = Physics::OverlapCircle(object->Position().XY(), detectionRadius, layerMask, found);
        // A full buffer may have cut some off, so it asks again with twice the room: 16 hits lead
        // to a second query with 32.
        if (count < static_cast<int>(room)) break;
    }
    // Cut to the count, so that no unused slots pass for obstacles.
    found.resize(static_cast<size_t>(count));
}
