/*
 * Tests with casts whether body and feet can move without hitting ground, and starts the steps
 * that pass. TryStartClimb scans the ground ahead, lets ValidateClimbPath judge each promising
 * landing and hands the cheapest to BeginStep; TryClearanceStep does the like for a plain step
 * that would hit something. The casts share the buffer rayHits, so a hit must be copied before the
 * next cast, and a full buffer counts as blocked since hits may be missing. FootPathClear reads
 * its corners from pathPoints, which must be filled first.
 */
#include "engine/physics/Body.h"
#include "engine/object/Object.h"
#include "engine/physics/Collider.h"
#include "game/devtools/walkers/GroundFoot2D.h"
#include "game/devtools/walkers/GroundWalker2D.h"
#include "game/devtools/walkers/WalkerMaths.h"

using namespace WalkerMaths;

// --- Is the way free? -------------------------------------------------------------------------------------------------

// A little smaller than the body, so that what it touches is not in the way.
Vector2 GroundWalker2D::QueryBodySize() const {
    constexpr float Slimmer = 0.92f;
    const auto* box = dynamic_cast<const BoxCollider*>(bodyCollider.get());
    if (!box) return bodyCollider->GetBounds().Size().XY() * Slimmer;
    const Vector3 scale = object->WorldScale();
    return box->Size() * Vector2(std::fabs(scale.x), std::fabs(scale.y)) * Slimmer;
}

bool GroundWalker2D::BodySegmentClear(Vector2 start, Vector2 end) {
    const Vector2 way = end - start;
    if (way.LengthSquared() < 0.00001f) return true;
    const int count = Physics::BoxCast(start, QueryBodySize(), body->Angle(), way, way.Length(), groundFilter, rayHits);
    if (count == static_cast<int>(rayHits.size())) return false;
    for (int i = 0; i < count; ++i) {
        if (IsGround(rayHits[static_cast<size_t>(i)].collider)) return false;
    }
    return true;
}

// Gives how far the body can go sideways: 0 when the buffer is full, the whole `distance` when no
// ground is hit. With distance 1 and ground at 0.4 it returns 0.4.
float GroundWalker2D::BodyObstacleDistance(float direction, float distance) {
    const int count = Physics::BoxCast(body->Position(), QueryBodySize(), body->Angle(), {direction, 0}, distance, groundFilter, rayHits);
    if (count == static_cast<int>(rayHits.size())) return 0;
    for (int i = 0; i < count; ++i) {   // nearest first
        const RayHit& hit = rayHits[static_cast<size_t>(i)];
        if (IsGround(hit.collider)) return std::min(hit.distance, distance);
    }
    return distance;
}

bool GroundWalker2D::FootSegmentClear(const Leg& leg, Vector2 start, Vector2 end, bool leavingSupport) {
    const Vector2 way = end - start;
    const float length = way.Length();
    if (length < 0.001f) return true;
    // The circle is thinner than the foot, so that ground it merely rests on or grazes does not
    // count as a hit.
    const int count = Physics::CircleCast(start, 0.84f * leg.foot->Radius(), way, length, groundFilter, rayHits);
    if (count == static_cast<int>(rayHits.size())) return false;
    for (int i = 0; i < count; ++i) {
        const RayHit& hit = rayHits[static_cast<size_t>(i)];
        // A foot that lifts off starts close to its support, which could block it at once. That
        // collider is passed over only on a rising way and within U(0.03); met further on, it
        // still blocks.
        const bool leaves = leavingSupport && way.y > 0 && hit.collider == leg.foot->Support && hit.distance < U(0.03f);
        if (!leaves && IsGround(hit.collider)) return false;
    }
    return true;
}

// Up, across and down along `pathPoints`.
bool GroundWalker2D::FootPathClear(const Leg& leg) {
    return FootSegmentClear(leg, pathPoints[0], pathPoints[1], true) && FootSegmentClear(leg, pathPoints[1], pathPoints[2]) &&
           FootSegmentClear(leg, pathPoints[2], pathPoints[3]);
}

// --- Climbing ---------------------------------------------------------------------------------------------------------

// Looks ahead for a higher place that a foot can reach and the body can follow, and sends the nearest foot there.
bool GroundWalker2D::TryStartClimb() {
    const float ground = SupportGroundY(), forward = Sign(moveInput), bodyX = body->Position().x;
    // The stride grows with walkSpeed: taking U(v) as v, a speed of 2 gives 0.2 + 0.28 = 0.48, and
    // from about 4.2 on it stays at 0.78.
    const float lead = std::min(U(0.78f), U(0.2f) + 0.14f * walkSpeed);
    const int planted = PinnedCount();
    Leg* best = nullptr;
    RayHit bestHit;
    Vector2 bestLanding;
    float least = Infinity;
    for (Leg& leg : legs) {
        if (leg.rescue.phase != FootRescuePhase::None || leg.stepping || timeNow < leg.retryAfter) continue;
        // The feet that stay must carry the body by themselves, so a planted candidate is not
        // counted.
        if (planted - (leg.planted ? 1 : 0) < RequiredClimbSupports()) continue;
        constexpr int NearColumns = 7, AllColumns = 18;
        const bool front = forward * leg.restX > 0;
        const float base = bodyX + leg.restX + forward * lead;
        const Vector2 foot = leg.foot->Body()->Position();
        for (int i = 0; i < (front ? AllColumns : NearColumns); ++i) {
            const auto column = static_cast<float>(i);
            // Seven columns lie round the base, from U(0.3) behind it (i = 0) to U(0.6) past it (i
            // = 6). A front leg tries eleven more, counted from the body: U(0.8) ahead at i = 7,
            // and obstacleLookAhead further at i = 17.
            const float x = i < NearColumns ? base + forward * (U(0.15f) * column - U(0.3f))
                                            : bodyX + forward * (U(0.8f) + obstacleLookAhead * (column - NearColumns) / 10);
            RayHit hit;
            if (!GroundRay(x, hit)) continue;
            const Vector2 landing = LandingOn(leg, hit);
            const float rise = landing.y - foot.y;
            if (rise < climbMinRise || hit.point.y > ground + maxStepUp || forward * (landing.x - foot.x) < U(0.08f)) continue;
            const float cost = std::fabs(x - base) + 0.12f * rise + (front ? 0 : U(0.18f));
            if (cost >= least || !ValidateClimbPath(leg, hit, landing)) continue;
            least = cost;
            best = &leg;
            bestHit = hit;
            bestLanding = landing;
        }
    }
    if (!best) return false;
    BeginStep(*best, bestHit, bestLanding, true);
    groupCooldown = 0.04f;
    return true;
}

bool GroundWalker2D::ValidateClimbPath(const Leg& leg, const RayHit& hit, Vector2 target) {
    if (!hit.collider || hit.normal.y < minGroundNormalY || hit.point.y > SupportGroundY() + maxStepUp) return false;
    for (float side : {-0.9f, 0.9f}) {   // flat enough for the whole foot
        RayHit beside;
        if (!GroundRay(hit.point.x + side * leg.foot->Radius(), beside) || std::fabs(beside.point.y - hit.point.y) > U(0.22f)) return false;
    }
    const Vector2 at = body->Position();
    const float onwards = U(0.18f) * Sign(Moving() ? moveInput : target.x - at.x);

    // The other feet must let the body rise high enough, and the leg must reach from there.
    float top = std::min(hit.point.y + bodyHeight, SupportHeightCap(&leg, at.x + onwards, RequiredClimbSupports()));
    // The body's underside has to clear the step by U(0.08). Taking U(v) as v, a body 0.6 high
    // over a step at 0.5 needs its centre at 0.5 + 0.3 + 0.08 = 0.88 or more.
    if (top < hit.point.y + bodyCollider->GetBounds().Size().y / 2 + U(0.08f)) return false;
    // Reach is measured from a hip halfway through the rise: a body that goes from 1.0 to 1.4
    // lifts the hip by 0.2 here.
    const Vector2 hip = HipOf(leg) + Vector2(onwards, std::max(0.0f, top - at.y) / 2);
    if (Distance(target, hip) > 0.96f * maxLegReach) return false;

    top = std::max(top, at.y);
    if (!BodySegmentClear(at, {at.x, top}) || !BodySegmentClear({at.x, top}, {at.x + onwards, top})) return false;

    const Vector2 foot = leg.foot->Body()->Position();
    // BeginStep works out apexY by the same formula, so the path tested here matches the one the
    // foot is guided along; change both together.
    const float apex = footClearance + std::max(target.y, foot.y);
    pathPoints = {foot + Vector2(0, U(0.018f)), {foot.x, apex}, {target.x, apex}, target};
    return FootPathClear(leg);
}

// --- Over small things ------------------------------------------------------------------------------------------------

bool GroundWalker2D::OrdinaryArcClear(const Leg& leg, Vector2 landing) {
    constexpr int Parts = 3;
    const Vector2 from = leg.foot->Body()->Position();
    Vector2 at = from + Vector2(0, U(0.02f));
    for (int i = 1; i <= Parts; ++i) {
        const float t = static_cast<float>(i) / Parts;
        // These are points of the low curve in GuideStep at t = 1/3, 2/3 and 1, joined by straight
        // casts. The first two lie sin(60°) = 0.87 of stepHeight above the direct way.
        const Vector2 next = from + (landing - from) * Smooth01(t) + Vector2(0, std::sin(Pi * t) * stepHeight);
        if (!FootSegmentClear(leg, at, next, i == 1)) return false;
        at = next;
    }
    return true;
}

bool GroundWalker2D::TryClearanceStep(Leg& leg, const RayHit& hit, Vector2 landing) {
    if (PinnedCount() - (leg.planted ? 1 : 0) < 1) return false;
    const Vector2 foot = leg.foot->Body()->Position(), hip = HipOf(leg);
    const float reach = 0.96f * maxLegReach;
    for (int i = 0; i < 3; ++i) {
        // Three heights are tried, U(0.18) apart and lowest first; one that the hip cannot reach
        // is skipped.
        const float apex = std::max(landing.y, foot.y) + footClearance + U(0.18f) * static_cast<float>(i);
        if (Distance(hip, {foot.x, apex}) > reach || Distance(hip, {landing.x, apex}) > reach) continue;
        pathPoints = {foot + Vector2(0, U(0.018f)), {foot.x, apex}, {landing.x, apex}, landing};
        if (!FootPathClear(leg)) continue;
        BeginStep(leg, hit, landing, true);
        // BeginStep has set apexY to the lowest apex, so the height that was found clear must be
        // put in after it.
        leg.apexY = apex;
        return true;
    }
    return false;
}
