/*
 * Animates the crawler's feet as pictures; nothing here moves the body. On each physics step
 * UpdateFeet lets a foot dangle, hold its contact, continue a swing or look for a new place.
 * Contacts are stored in the support's space, so planted feet and the goals of swings follow
 * moving ground. Feet take turns through the count of swinging feet and preferredGroup, which
 * WantsStep consults before a new step begins.
 */
#include <algorithm>

#include "engine/object/Object.h"
#include "engine/physics/Collider.h"
#include "game/devtools/walkers/SurfaceWalker3602D.h"
#include "game/devtools/walkers/WalkerMaths.h"

using namespace WalkerMaths;

namespace {
constexpr float OverReach = 0.95f;   // of the leg's reach: then a foot must step

// Needs a live support; the stored normal turns with it.
Vector2 NormalOf(const SurfaceWalker3602D::Foot& foot) {
    return foot.support->object->DirectionToWorld(foot.localNormal).XY().Normalized();
}
}

void SurfaceWalker3602D::ClearFootContacts() {
    for (Foot& foot : feet) {
        foot.support = nullptr;
        foot.planted = foot.swinging = false;
    }
}

// Soles look at the surface.
void SurfaceWalker3602D::ShowFoot(const Foot& foot, Vector2 at) {
    foot.target->SetPosition(Vector3(at, foot.target->Position().z));
    // A floor's normal points at 90 degrees, so subtracting 90 leaves the foot level there.
    // Without a normal the old angle stays.
    if (foot.normal.LengthSquared() > 0.1f) foot.target->SetAngle(AngleOf(foot.normal) - 90);
}

void SurfaceWalker3602D::UpdateFeet(Vector2 position, float angle, float dt) {
    // Grows as steps begin within this pass, so later feet see earlier ones. A swing that ends in
    // this pass still counts until the next.
    auto swinging = std::ranges::count_if(feet, [](const Foot& foot) { return foot.swinging; });
    for (Foot& foot : feet) {
        const Vector2 hip = position + Rotate(foot.hipLocal, angle);
        if (!Attached) {
            Dangle(foot, hip, dt);
            continue;
        }
        if ((foot.planted || foot.swinging) && !IsGround(foot.support)) {
            foot.support = nullptr;
            foot.planted = foot.swinging = false;
        }
        // Comes before WantsStep, which reads the target's position and must see it already
        // carried along by the support.
        if (foot.planted) HoldFoot(foot);
        if (foot.swinging) {
            SwingFoot(foot, hip, dt);
            continue;
        }
        if (!WantsStep(foot, position, hip, swinging > 0)) continue;
        const Vector2 from = foot.target->Position();
        Surface place;
        if (!FindFoot(foot, position, hip, place)) {
            // With no place in reach, a loose foot drifts below its hip, while a planted one keeps
            // its hold.
            if (!foot.planted) ShowFoot(foot, MoveTowards(from, hip - up * (0.75f * maxLegReach), U(4) * dt));
            continue;
        }
        foot.support = place.collider;
        foot.localPoint = ToSupport(place.collider, place.point);
        foot.localNormal = place.collider->object->DirectionToLocal(place.normal);
        foot.start = from;
        foot.end = place.point;
        foot.startNormal = foot.normal.LengthSquared() > 0.1f ? foot.normal : up;
        foot.normal = place.normal;
        foot.age = 0;
        // The first pass after the start or a reset plants feet directly; from then on they swing.
        foot.planted = !feetInitialized;
        foot.swinging = feetInitialized;
        if (foot.planted) {
            HoldFoot(foot);
        } else {
            preferredGroup = foot.group;
            ++swinging;
        }
    }
    feetInitialized = true;
}

// In the air it hangs below and beside its hip.
void SurfaceWalker3602D::Dangle(Foot& foot, Vector2 hip, float dt) {
    foot.support = nullptr;
    foot.planted = foot.swinging = false;
    foot.normal = up;
    const float side = foot.restX < 0 ? -1.0f : 1.0f;
    ShowFoot(foot, MoveTowards(foot.target->Position().XY(), hip - up * U(0.72f) + Tangent(up) * (side * U(0.3f)), U(7) * dt));
}

void SurfaceWalker3602D::HoldFoot(Foot& foot) {
    foot.normal = NormalOf(foot);
    ShowFoot(foot, FromSupport(foot.support, foot.localPoint));
}

void SurfaceWalker3602D::SwingFoot(Foot& foot, Vector2 hip, float dt) {
    foot.age += dt;
    const float progress = Clamp01(foot.age / stepSeconds), way = Smooth01(progress);
    // Worked out anew each step, as the support may have moved since the swing began.
    foot.end = FromSupport(foot.support, foot.localPoint);
    const Vector2 endNormal = NormalOf(foot);
    foot.normal = (foot.startNormal + (endNormal - foot.startNormal) * way).Normalized();
    // Opposite normals, as from floor to ceiling, cancel out halfway and leave no direction.
    if (foot.normal.LengthSquared() < 0.1f) foot.normal = up;
    // The sine is 0 at both ends and 1 at half time, so the foot rises by the full stepLift midway
    // and lands without a jump.
    const Vector2 at = Lerp(foot.start, foot.end, way) + foot.normal * (std::sin(Pi * progress) * stepLift);
    ShowFoot(foot, hip + ClampLength(at - hip, maxLegReach));
    if (progress < 1) return;
    foot.planted = true;
    foot.swinging = false;
    foot.normal = endNormal;
}

bool SurfaceWalker3602D::WantsStep(const Foot& foot, Vector2 position, Vector2 hip, bool othersSwing) const {
    const Vector2 at = foot.target->Position();
    // At the default reach this is beyond 1.805 units. It overrides the turns, since the leg can
    // hardly stretch further.
    const bool overReached = Distance(at, hip) > OverReach * maxLegReach;
    if (overReached) return true;
    if (othersSwing && foot.group != preferredGroup) return false;
    // A foot with restX 0.5 that now lies 0.15 along has drifted 0.35, more than the default 0.32,
    // so it steps.
    return !foot.planted || std::fabs(Dot(at - position, Tangent(up)) - foot.restX) > stepDistance;
}

// The best place near where the foot rests, a little ahead of the walk.
bool SurfaceWalker3602D::FindFoot(const Foot& foot, Vector2 position, Vector2 hip, Surface& place) {
    const Vector2 rest = position + Tangent(up) * (foot.restX + moveInput * U(0.2f)), wanted = rest - up * bodyHeight;
    float least = Infinity;
    // Straight down comes first and ends the search if it finds a place; otherwise the slanted
    // rays compete by cost.
    for (float angle : {0.0f, -30.0f, 30.0f, -65.0f, 65.0f}) {
        ++QueryCountLastTick;
        const int count = Physics::Ray(rest + up * U(0.3f), Rotate(-up, angle), maxLegReach + bodyHeight, filter, rayHits);
        if (count == static_cast<int>(rayHits.size())) {
            BufferWarning();
            continue;
        }
        for (int i = 0; i < count; ++i) {
            const RayHit& hit = rayHits[static_cast<size_t>(i)];
            // Lifted off the surface by the foot's radius, so this is the foot's centre.
            const Vector2 point = hit.point + hit.normal * footRadius;
            const float facing = Dot(hit.normal, up);
            // Drops rays that began inside a collider and surfaces facing well away from up; walls
            // at right angles still pass.
            if (hit.distance <= 0 || facing < -0.2f || Distance(point, hip) > maxLegReach || !IsGround(hit.collider)) continue;
            // Squared distance needs the scale twice. At scale 1 a wall at right angles costs 0.12
            // extra, as much as lying about 0.35 units off.
            const float cost = (point - wanted).LengthSquared() + U(U(0.12f)) * (1 - facing);
            if (cost >= least) continue;
            least = cost;
            place = {point, hit.normal, hit.collider, hit.distance};
        }
        if (angle == 0 && least < Infinity) break;
    }
    return least < Infinity;
}
