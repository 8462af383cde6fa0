/*
 * Answers what a creature can see, fit through and stand on, by casting rays, circles and capsules
 * into the physics world and leaving out its own colliders. The queries share result buffers, so
 * results must be used before the next query overwrites them. A filled buffer may lack some hits,
 * so it counts as blocked, occupied or without ground. For walking mechs, the height of the ground
 * ahead is found first, then several leanings of the body are tried until feet on both sides find
 * holds at a height that the legs allow.
 */
#include "game/creatures2d/motion/CreatureWorldQueries2D.h"

#include "engine/object/Object.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "game/creatures2d/body/CreatureMath2D.h"
#include "game/creatures2d/body/ProceduralCreature2D.h"

namespace {

constexpr Vector2 Up{0, 1};
constexpr float Started = 1e-5f;   // a fraction up to this means that the cast began inside

// The smallest upward part of a walkable normal; steeper ground has less. A maximum slope of 60
// degrees gives 0.5.
float FlattestWalkable(const CreatureTuning& t) { return std::cos(t.maxSlope * DegToRad); }
float StepUp(const ProceduralCreature2D& owner) { return owner.tuning->maxStepUp + 0.05f * owner.SizeScale(); }
float HipDrop(const CreatureTuning& t) { return 0.18f * t.bodyRadius; }   // from the middle of the body
Vector2 CapsuleSize(const CreatureTuning& t, float margin) {
    // The length includes both round ends: body length 1, radius 0.3 and margin 0.06 give 1.72 by
    // 0.72.
    return {t.bodyLength + 2 * t.bodyRadius + 2 * margin, 2 * t.bodyRadius + 2 * margin};
}

}

bool CreatureLandingEscapeRules2D::Separating(Vector2 outward, Vector2 delta, float tolerance) {
    if (!CreatureMath2D::Finite(outward) || !CreatureMath2D::Finite(delta)) return false;
    // Vectors this short have no dependable direction. A centre that lies inside the collider can
    // end up here and then counts as not separating.
    if (outward.LengthSquared() < 1e-6f || delta.LengthSquared() < 1e-6f) return false;
    // Only the outward vector is normalized, so the tolerance is a distance: how far the whole
    // movement may go inwards. It lets a slide along a surface pass despite rounding.
    return Dot(delta, outward.Normalized()) >= -std::max(tolerance, 0.0f);
}

bool CreatureWorldQueries2D::IsSelf(const Ref<Collider>& collider, const ProceduralCreature2D* owner) {
    return collider && owner && collider->object->IsBelow(*owner->object);
}

bool CreatureWorldQueries2D::IsTarget(const Ref<Collider>& collider, const Object* target) {
    return collider && target && collider->object->IsBelow(*target);
}

// Belongs after each physics call, once, because it also keeps the counts. A buffer filled exactly
// counts as full, since further hits can't be ruled out.
bool CreatureWorldQueries2D::Full(int count) {
    ++Queries;
    if (count < static_cast<int>(hits.size())) return false;
    ++SaturatedQueries;
    return true;
}

bool CreatureWorldQueries2D::Ray(Vector2 from, Vector2 direction, float distance, LayerMask mask, const ProceduralCreature2D* owner,
                                 bool includeTriggers, RayHit& hit, const Object* ignoredTarget) {
    hit = {};
    if (distance <= 0 || direction.LengthSquared() < 1e-5f) return false;
    const int count = Physics::Ray(from, direction.Normalized(), distance, Filter(mask, includeTriggers), hits);
    // A full buffer doesn't stop the search here; LineClear notices it by the count.
    Full(count);
    for (int i = 0; i < count; ++i) {
        // The first hit that isn't skipped is taken as the nearest, so this relies on hits in
        // order of distance.
        if (!hits[i].collider || IsSelf(hits[i].collider, owner) || IsTarget(hits[i].collider, ignoredTarget)) continue;
        hit = hits[i];
        return true;
    }
    return false;
}

bool CreatureWorldQueries2D::LineClear(Vector2 from, Vector2 to, LayerMask mask, const ProceduralCreature2D* owner, const Object* target) {
    // Ray alone can't tell a free line from one whose obstacle was lost in a full buffer. If the
    // count has risen, the line isn't clear.
    const int saturated = SaturatedQueries;
    RayHit hit;
    return !Ray(from, to - from, Distance(from, to), mask, owner, false, hit, target) && saturated == SaturatedQueries;
}

bool CreatureWorldQueries2D::GroundRay(Vector2 from, float distance, LayerMask mask, const ProceduralCreature2D* owner, RayHit& hit) {
    hit = {};
    if (distance <= 0) return false;
    const int count = Physics::Ray(from, -Up, distance, Filter(mask, false), hits);
    if (Full(count)) return false;
    for (int i = 0; i < count; ++i) {
        // Chunks don't count as ground; the ray looks on through them.
        if (!hits[i].collider || IsSelf(hits[i].collider, owner) || CreatureChunk2D::IsOn(hits[i].body)) continue;
        // A ray that begins inside something has no surface to stand on there, and whatever lies
        // below is not taken instead.
        if (hits[i].fraction <= Started) return false;
        hit = hits[i];
        return true;
    }
    return false;
}

// --- Room -------------------------------------------------------------------------------------------------------------

bool CreatureWorldQueries2D::BodyClear(const ProceduralCreature2D& owner, Vector2 at, LayerMask mask, float margin, float angle) {
    const int count = Physics::OverlapCapsule(at, CapsuleSize(*owner.tuning, margin), angle, Filter(mask, false), overlaps);
    if (Full(count)) return false;
    return std::all_of(overlaps.begin(), overlaps.begin() + count,
                       [&](const Ref<Collider>& collider) { return !collider || IsSelf(collider, &owner); });
}

bool CreatureWorldQueries2D::CorridorClear(const ProceduralCreature2D& owner, Vector2 from, Vector2 to, LayerMask mask, float margin) {
    const Vector2 way = to - from;
    // Too short a way for a cast with a usable direction.
    if (way.Length() < 0.005f) return true;
    const int count = Physics::CapsuleCast(from, CapsuleSize(*owner.tuning, margin), 0, way, way.Length(), Filter(mask, false), hits);
    if (Full(count)) return false;
    bool leaving = false;
    for (int i = 0; i < count; ++i) {
        const RayHit& hit = hits[i];
        if (!hit.collider || IsSelf(hit.collider, &owner)) continue;
        const Vector2 outward = from - hit.collider->ClosestPoint(from);
        // Something met on the way blocks it. Something touched at the start blocks it only when
        // the body would move into it.
        if (hit.fraction > Started || !CreatureLandingEscapeRules2D::Separating(outward, way, 0.001f)) return false;
        leaving = leaving || !CreatureChunk2D::IsOn(hit.body);   // ground may lie in the way once more, another creature can't
    }
    // It leans on something and moves away from it or along it: then its bare body must get through.
    const float bare = -0.05f * owner.SizeScale();
    // The second pass has exactly the bare margin, so it can't call itself again; if it too starts
    // in contact with ground, the way is blocked. At size 1, a margin of 0.06 becomes -0.05.
    return !leaving || (margin > bare && CorridorClear(owner, from, to, mask, bare));
}

bool CreatureWorldQueries2D::FlightStepClear(const ProceduralCreature2D* owner, Vector2 delta, LayerMask mask) {
    if (!owner || !owner->Ready || !CreatureMath2D::Finite(delta)) return false;
    if (delta.LengthSquared() < 1e-6f) return true;
    // The circles are a little smaller than the body, so that resting against a wall isn't taken
    // for a hit. Radius 0.3 at size 1 gives 0.294 at the rear and 0.252 at the front.
    const float skin = 0.006f * owner->SizeScale(), radius = owner->tuning->bodyRadius;
    return CircleStepClear(*owner, owner->Rear->Position(), std::max(radius - skin, 0.002f), delta, mask, skin) &&
           CircleStepClear(*owner, owner->Front->Position(), std::max(0.86f * radius - skin, 0.002f), delta, mask, skin);
}

// A circle that already touches something may still move away from it or along it.
bool CreatureWorldQueries2D::CircleStepClear(const ProceduralCreature2D& owner, Vector2 origin, float radius, Vector2 delta,
                                             LayerMask mask, float skin) {
    const float length = delta.Length(), tolerance = 0.2f * skin;
    const int count = Physics::CircleCast(origin, radius, delta, length, Filter(mask, false), hits);
    if (Full(count)) return false;
    Vector2 push;
    bool touching = false;
    for (int i = 0; i < count; ++i) {
        const RayHit& hit = hits[i];
        if (!hit.collider || IsSelf(hit.collider, &owner)) continue;
        // Reached only after some free movement, so it is a new obstacle and not a present
        // contact.
        if (hit.fraction > Started) return false;
        touching = true;
        const Vector2 outward = origin - hit.collider->ClosestPoint(origin), target = origin + delta;
        if (!CreatureLandingEscapeRules2D::Separating(outward, delta, tolerance)) return false;
        // The direction alone doesn't suffice: another part of the same collider may lie closer to
        // the end of the step. The distance may not shrink by more than the tolerance.
        if (Distance(target, hit.collider->ClosestPoint(target)) + tolerance < outward.Length()) return false;
        // Just enough to free the circle with a skin to spare: radius 0.294, distance 0.29 and
        // skin 0.006 give 0.01.
        push += outward.Normalized() * std::max(radius - outward.Length() + skin, skin);
    }
    if (!touching) return true;
    // A push longer than the radius means that it is stuck too deep. One near zero means that
    // contacts on opposite sides cancel out.
    if (push.LengthSquared() > radius * radius || push.LengthSquared() < 1e-7f) return false;
    // Repeats the step from the freed position, where not even a touch at the start is allowed.
    // This finds obstacles that the first contact might have hidden.
    const int again = Physics::CircleCast(origin + push, radius, delta, length, Filter(mask, false), contactHits);
    if (Full(again)) return false;
    return std::all_of(contactHits.begin(), contactHits.begin() + again,
                       [&](const RayHit& hit) { return !hit.collider || IsSelf(hit.collider, &owner); });
}

bool CreatureWorldQueries2D::PointOccupied(Vector2 point, float radius, LayerMask mask, const ProceduralCreature2D* owner) {
    const int count = Physics::OverlapCircle(point, radius, Filter(mask, false), overlaps);
    if (Full(count)) return true;
    return std::any_of(overlaps.begin(), overlaps.begin() + count,
                       [&](const Ref<Collider>& collider) { return collider && !IsSelf(collider, owner); });
}

// --- Ground -----------------------------------------------------------------------------------------------------------

bool CreatureWorldQueries2D::HasSafeFootingAhead(const ProceduralCreature2D& owner, float direction, LayerMask mask, float lookAhead) {
    Stand stand;
    return HasSafeFootingAhead(owner, direction, mask, lookAhead, stand);
}

bool CreatureWorldQueries2D::HasSafeFootingAhead(const ProceduralCreature2D& owner, float direction, LayerMask mask, float lookAhead,
                                                 Stand& stand) {
    const CreatureTuning& t = *owner.tuning;
    const float s = owner.SizeScale();
    const Vector2 centre = owner.Position();
    stand = {centre};
    // Without a direction or without support there is no step to judge, so nothing holds the
    // creature back.
    if (std::fabs(direction) < 0.03f || owner.SupportCount == 0) return true;
    if (t.IsMech()) {
        // A mech judges its next stand, at most 0.35 of its size ahead, and uses its own ground
        // mask instead of the one passed in.
        const float x = centre.x + Sign(direction) * std::min(0.35f * s, lookAhead);
        return TryMechWalkSurface(owner, x, centre.y, owner.groundMask, stand, true);
    }
    const float step = t.maxStepUp, drop = 0.45f * s, flattest = FlattestWalkable(t);
    RayHit hit;
    // Starts a step above the body's middle and ends 0.45 of the size below its usual standing
    // ground. A hit decides at once, even when it is too steep.
    if (GroundRay(centre + Vector2(Sign(direction) * lookAhead, step), t.standHeight + step + drop, mask, &owner, hit)) {
        return hit.normal.y >= flattest;
    }
    // A way down a slope looks like a ledge from afar: follow the ground in small steps.
    const Vector2 way(Sign(direction) * lookAhead / 4, step);
    // Begins at the ground under the body. The cap keeps the start near the feet when the measured
    // distance is large.
    Vector2 at = centre - Vector2(0, std::min(owner.GroundDistance, 1.6f * t.standHeight)), normal = owner.GroundNormal;
    for (int i = 0; i < 4; ++i) {
        // Lengthens the ray by what the last slope is expected to fall: a normal of (0.5, 0.87)
        // and a step of 0.25 add 0.14. Rising ground adds nothing.
        const float descent = std::max(way.x * normal.x / std::max(normal.y, flattest), 0.0f);
        if (!GroundRay(at + way, step + drop + descent, mask, &owner, hit) || hit.normal.y < flattest) return false;
        at = hit.point;
        normal = hit.normal;
    }
    return true;
}

bool CreatureWorldQueries2D::FindBank(const ProceduralCreature2D& owner, float x, float y, float offset, LayerMask mask,
                                      float minimumNormalY, RayHit& hit) {
    const float step = StepUp(owner);
    // The nearer spot is tried first, so the bank closest to the gap's middle is preferred.
    for (float part : {0.5f, 1.0f}) {
        if (GroundRay({x + part * offset, y + step}, 2 * step + owner.tuning->standHeight, mask, &owner, hit) && hit.normal.y >= minimumNormalY) {
            return true;
        }
    }
    hit = {};
    return false;
}

bool CreatureWorldQueries2D::TryLandingSurface(const ProceduralCreature2D& owner, LayerMask mask, RayHit& hit) {
    // Looks no deeper than 2.8 leg lengths below the body's middle.
    return GroundRay(owner.Position(), 2.8f * owner.tuning->legLength, mask, &owner, hit) &&
           hit.normal.y >= FlattestWalkable(*owner.tuning);
}

bool CreatureWorldQueries2D::SupportBand(const ProceduralCreature2D& owner, float clearance, float& lower, float& upper) const {
    // Narrows the limits passed in, so the caller must set them first. A leg that holds keeps the
    // body low enough to reach its foot and high enough to leave the clearance.
    const float limit = owner.FootRetentionLimit();
    for (const ProceduralLeg2D& leg : owner.Legs) {
        if (!leg.Holds()) continue;
        const Vector2 hip = owner.Hip(leg), foot = leg.anchor.Point();
        // Height left for the hip by Pythagoras: with limit 1 and the foot 0.6 aside, room is 0.64
        // and the hip may be 0.8 above the foot. The offset turns hip height into body height.
        const float room = limit * limit - (hip.x - foot.x) * (hip.x - foot.x), offset = owner.Position().y - hip.y;
        // The foot is too far aside to be held at whatever height.
        if (room <= 0) return false;
        upper = std::min(upper, foot.y + std::sqrt(room) + offset - 0.005f * owner.SizeScale());
        lower = std::max(lower, foot.y + clearance + offset);
    }
    return true;
}

bool CreatureWorldQueries2D::FootholdsDiffer(const ProceduralCreature2D& owner, float height) {
    return std::any_of(owner.Legs.begin(), owner.Legs.end(), [&](const ProceduralLeg2D& leg) {
        // A foot in motion is judged by where it will land, a planted one by where it stands.
        const SurfaceAnchor2D& foothold = leg.phase == FootPhase::Planted ? leg.anchor : leg.landing;
        if (leg.phase == FootPhase::Free || !foothold.Valid()) return false;
        // Takes off the contact offset, so that the surface itself is compared with the ground
        // height.
        const float y = foothold.Point().y - SurfaceAnchor2D::ContactOffset * foothold.Normal().y;
        return std::fabs(y - height) > 0.03f * owner.SizeScale();
    });
}

bool CreatureWorldQueries2D::TryMechWalkSurface(const ProceduralCreature2D& owner, float x, float referenceY, LayerMask mask, Stand& stand,
                                                bool includeCurrentSupports) {
    stand = {};
    const CreatureTuning& t = *owner.tuning;
    const float s = owner.SizeScale(), step = StepUp(owner), reach = owner.FootSearchReach(), walkable = FlattestWalkable(t);

    // The height of the ground there, or between the banks of a gap. The ray reaches as deep as the body may follow; on a slope
    // the ground lies deeper below it.
    RayHit hit;
    float ground;
    // The normal scaled to height 1, so its length is the vertical distance per unit of stand
    // height. A normal of (-0.6, 0.8) becomes (-0.75, 1) with length 1.25, as long as such a slope
    // is walkable.
    const Vector2 under = owner.GroundNormal / std::max(owner.GroundNormal.y, walkable);
    const float depth = t.standHeight * under.Length() + std::fabs(under.x * (x - owner.Position().x)) + HipDrop(t) + 2 * step + 0.02f * s;
    if (GroundRay({x, referenceY + step}, depth, mask, &owner, hit) && hit.normal.y >= walkable) {
        ground = hit.point.y;
    } else {
        RayHit left, right;
        // A gap can be crossed only if there is a bank within reach on both sides and their
        // heights differ by no more than a step.
        if (reach < 0.1f * s || !FindBank(owner, x, referenceY, -reach, mask, walkable, left) ||
            !FindBank(owner, x, referenceY, reach, mask, walkable, right) || std::fabs(left.point.y - right.point.y) > step) {
            return false;
        }
        ground = (left.point.y + right.point.y) / 2;
    }
    // It leans with the ground there, stands level, or leans as it does now, between two slopes in between.
    const float there = -hit.normal.x / std::max(hit.normal.y, walkable), here = -under.x;
    // Only the level stand takes the feet now holding into account; the leaning ones pass false
    // and are bound by the new footholds alone.
    if (std::fabs(there) > 0.1f && TryStand(owner, {x, ground}, there, referenceY, mask, stand, false)) return true;
    if (TryStand(owner, {x, ground}, 0, referenceY, mask, stand, includeCurrentSupports)) return true;
    return std::fabs(there - here) > 0.1f && (TryStand(owner, {x, ground}, (there + here) / 2, referenceY, mask, stand, false) ||
                                              TryStand(owner, {x, ground}, here, referenceY, mask, stand, false));
}

// Whether both sides find footholds when the body stands level, or leans with ground that rises by `slope` for each unit. On
// a slope all heights are taken from the plane of the ground.
bool CreatureWorldQueries2D::TryStand(const ProceduralCreature2D& owner, Vector2 on, float slope, float referenceY, LayerMask mask,
                                      Stand& stand, bool includeCurrentSupports) {
    const CreatureTuning& t = *owner.tuning;
    const float s = owner.SizeScale(), step = StepUp(owner), reach = owner.FootSearchReach(), walkable = FlattestWalkable(t);
    const float hipDrop = HipDrop(t), x = on.x, ground = on.y;
    RayHit hit;
    // On a slope the stand height is measured at right angles to the ground, so the vertical
    // distance grows: by a quarter for a slope of 0.75.
    const float hipY = ground + t.standHeight * std::sqrt(1 + slope * slope) + SurfaceAnchor2D::ContactOffset;
    // Height that the slope itself adds on the way there; it is allowed on top of a normal step.
    const float climb = std::fabs(slope * (x - owner.Position().x));
    // Written before the checks are done, so the stand means something only when the result is
    // true.
    stand.centre = {x, hipY + hipDrop};
    if (std::fabs(stand.centre.y - referenceY) > step + climb) return false;

    const float clearance = std::max(0.08f * s, std::min(t.standHeight, 0.55f * t.legLength));
    // An endless band leaves the new footholds as the only limit when the current feet aren't
    // considered.
    float bandLower = -Infinity, bandUpper = Infinity;
    if (includeCurrentSupports && !SupportBand(owner, clearance, bandLower, bandUpper)) return false;

    // Feet on both sides, tried around where the legs would put them.
    const bool biped = t.legCount == 2;
    const float hipAside = t.bodyLength * (biped ? 0.1f : 0.4f), extraSpread = (biped ? 0.03f : 0.12f) * s;
    const float limit = owner.FootPlacementLimit(), uneven = std::min(step, 0.4f * t.legLength);
    auto heightOver = [&](float hipX, Vector2 foot) {   // of the hip, with the leg stretched
        return foot.y + std::sqrt(std::max(limit * limit - (hipX - foot.x) * (hipX - foot.x), 0.0f));
    };
    size_t found[2] = {0, 0};
    for (int sample = 0; sample < 5; ++sample) {
        bool level[2] = {false, false};
        for (size_t side = 0; side < 2; ++side) {
            const float sign = side == 0 ? -1 : 1, hipX = x + sign * hipAside;
            const float desired = hipX + Clamp(sign * (t.footSpread + extraSpread), -reach, reach);
            const float rayX = owner.FootSearchX({hipX, hipY}, desired, sample);
            const float rise = slope * (rayX - x);
            // The ray follows the slope, and the rise is taken off the hit again. From here on the
            // heights compare as if the ground were level.
            if (!GroundRay({rayX, hipY + rise + step}, 0.25f * s + 2 * step + t.legLength, mask, &owner, hit)) continue;
            hit.point.y -= rise;
            if (hit.normal.y < walkable || std::fabs(hit.point.y - ground) > step) continue;
            // Each side has five places, rear from 0 and front from 5, which matches the five
            // samples.
            walkFeet[side * 5 + found[side]++] = hit.point;
            level[side] = std::fabs(hit.point.y - ground) <= 0.02f * s && hit.point.y <= hipY - 0.08f * s &&
                          Distance(hit.point, {hipX, hipY}) <= limit;
        }
        // Only the first sample can settle the matter early, when both feet rest at ground height.
        // Both sides then have an entry, at 0 and 5, which the lines below read.
        if (sample > 0 || !level[0] || !level[1]) continue;
        if (std::fabs(stand.centre.y - referenceY) > uneven + climb) return false;
        stand.minimumY = ground + clearance + hipDrop;
        stand.maximumY = hipDrop + std::min(heightOver(x - hipAside, walkFeet[0]), heightOver(x + hipAside, walkFeet[5]));
        const float low = std::max(stand.minimumY, bandLower), high = std::min(stand.maximumY, bandUpper);
        // The new feet and those now holding allow no common height, so the other samples may
        // still offer a pair.
        if (low > high) continue;
        stand.centre.y = Clamp(stand.centre.y, low, high);
        // Marks a level stand whose height changes noticeably or whose present footholds lie at
        // another height than this ground.
        stand.adjusted = slope == 0 && (std::fabs(stand.centre.y - referenceY) > 0.03f * s || FootholdsDiffer(owner, ground));
        return true;
    }

    // Uneven ground: the pair of footholds that needs the least change of height. The body comes as near to its plain
    // standing height as they allow; one that kept its height would end too high at the foot of a flight of stairs.
    const float plain = stand.centre.y;
    float cheapest = Infinity;
    for (size_t r = 0; r < found[0]; ++r) {
        for (size_t f = 0; f < found[1]; ++f) {
            const Vector2 rear = walkFeet[r], front = walkFeet[5 + f];
            const float rearX = std::fabs(x - hipAside - rear.x), frontX = std::fabs(x + hipAside - front.x);
            // Beyond the limit a leg couldn't reach its foothold even when stretched, where
            // heightOver would only return the foot's own height.
            if (std::fabs(rear.y - front.y) > uneven || rearX >= limit || frontX >= limit) continue;
            const float lower = hipDrop + clearance + std::max(rear.y, front.y);
            const float upper = hipDrop + std::min(heightOver(x - hipAside, rear), heightOver(x + hipAside, front));
            const float low = std::max(lower, bandLower), high = std::min(upper, bandUpper);
            if (low > high) continue;
            const float y = Clamp(plain, low, high), move = std::fabs(y - referenceY);
            // Height weighs fifty times as much as sideways reach: 0.2 and 0.3 aside with a change
            // of 0.1 cost 0.11.
            const float cost = 0.02f * (rearX + frontX) + move;
            if (move > step + climb || cost >= cheapest) continue;
            cheapest = cost;
            // The stored limits come from the new footholds alone; the band of the current feet
            // has only shaped the chosen height.
            stand = {{x, y}, true, lower, upper};
        }
    }
    // Still infinite when no pair was possible, also when one side found no foothold at all.
    return cheapest < Infinity;
}
