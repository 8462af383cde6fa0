/*
 * Moves a kinematic body over surfaces by asking the physics where ground is, then placing the
 * centre bodyHeight away along the surface normal. Update gathers input each frame; PhysicsStep
 * spends it, working on a local position that each stage may change and that reaches the body
 * once, at the end. The stages share up, support and Attached: while attached the walker rides and
 * walks, otherwise it flies and looks for a landing. Feet are updated last, from the final
 * position and angle.
 */
#include "game/devtools/walkers/SurfaceWalker3602D.h"

#include "engine/data/Log.h"
#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/time/Time.h"
#include "game/devtools/walkers/WalkerMaths.h"

DESCRIBE(SurfaceWalker3602D::Foot, name, target, hipLocal, restX, group)
DESCRIBE(SurfaceWalker3602D, rigGeometryScale, feet, groundMask, keyboardControl, moveSpeed, bodyHeight, surfaceSearchSlack, rotationSpeed,
         maxTravelPerSubstep, projectionIterations, maxLegReach, stepDistance, stepSeconds, stepLift, footRadius, jumpSpeed, reattachDelay,
         airGravityScale)

using namespace WalkerMaths;

// --- Set-up -----------------------------------------------------------------------------------------------------------

void SurfaceWalker3602D::OnCreate() {
    // A rejected set-up leaves ready false, so Update, PhysicsStep and ResetToSpawn do nothing
    // from then on.
    if (const std::string wrong = WhatIsWrong(); !wrong.empty()) {
        Log::Error("[Walker Lab 360] " + wrong, this);
        SetEnabled(false);
        return;
    }
    body = object->Get<::Body>();
    circle = object->Get<CircleCollider>();
    // BodyRadius reads circle, so the collider has to be fetched before the limits are applied.
    KeepInBounds();
    body->SetKind(BodyKind::Kinematic);
    body->gravityScale = 0;
    body->freezeX = body->freezeY = body->freezeRotation = false;
    body->fullKinematicContacts = body->interpolate = body->continuous = true;
    filter = ContactFilter(groundMask, false);
    spawnPosition = body->Position();
    spawnAngle = body->Angle();
    up = Rotate({0, 1}, spawnAngle);
    ready = true;
}

std::string SurfaceWalker3602D::WhatIsWrong() const {
    if (feet.size() != 4) return "Assign four visual foot targets.";
    for (const Foot& foot : feet) {
        if (!foot.target || foot.target->Get<::Body>()) return "The four feet must be assigned and must not carry a rigid body.";
    }
    return "";
}

void SurfaceWalker3602D::KeepInBounds() {
    moveSpeed = Clamp(moveSpeed, U(0.1f), U(5));
    // The centre must ride higher than the radius, or the body would touch the very surface it
    // follows and BodyFree would refuse each place.
    bodyHeight = std::max({bodyHeight, U(0.3f), BodyRadius() + U(0.12f)});
    surfaceSearchSlack = std::max(surfaceSearchSlack, U(0.1f));
    maxTravelPerSubstep = Clamp(maxTravelPerSubstep, U(0.01f), U(0.1f));
    projectionIterations = Clamp(projectionIterations, 2, 8);
    maxLegReach = std::max(maxLegReach, U(0.3f));
    stepSeconds = std::max(stepSeconds, 0.05f);
}

float SurfaceWalker3602D::BodyRadius() const {
    const Vector3 scale = object->WorldScale();
    return circle->Radius() * std::max(std::fabs(scale.x), std::fabs(scale.y));
}

// With feetInitialized cleared and no air lock, a landing in the very next physics step plants the
// feet at once instead of swinging them there.
void SurfaceWalker3602D::ResetToSpawn() {
    if (!ready) return;
    body->SetPosition(spawnPosition);
    body->SetAngle(spawnAngle);
    up = Rotate({0, 1}, spawnAngle);
    Attached = jumpQueued = feetInitialized = false;
    support = nullptr;
    airVelocity = {};
    airLock = 0;
    ClearFootContacts();
    for (const Foot& foot : feet) foot.target->SetPosition(spawnPosition + Tangent(up) * foot.restX - up * bodyHeight);
}

void SurfaceWalker3602D::OnDisable() {
    // OnCreate may disable the component before body is set.
    if (!body) return;
    body->SetVelocity({});
    body->SetAngularVelocity(0);
}

// --- Questions to the physics; one that finds more than it can hold is answered with no -------------------------------

void SurfaceWalker3602D::BufferWarning() {
    if (!std::exchange(warnedBuffer, true))
        Log::Warning("[Walker Lab 360] Query buffer full. Narrow Ground Mask. Query rejected for safety.", this);
}

bool SurfaceWalker3602D::IsGround(const Ref<Collider>& collider) const {
    if (!Usable(collider) || collider->Trigger() || collider == circle || !groundMask.Has(collider->object->layer)) return false;
    const Ref<::Body> carrier = collider->GetBody();
    return !carrier || carrier != body;
}

// Of two surfaces equally near, as in a corner, the one that faces the walker wins.
bool SurfaceWalker3602D::Nearest(Vector2 from, Vector2 forward, Surface& surface) {
    surface = {from, up, nullptr, Infinity};
    ++QueryCountLastTick;
    const int count = Physics::OverlapCircle(from, bodyHeight + surfaceSearchSlack, filter, overlaps);
    // A full buffer looks the same whether 32 colliders were found or more, so exactly 32 counts
    // as too many.
    if (count == static_cast<int>(overlaps.size())) {
        BufferWarning();
        return false;
    }
    const float equal = U(0.002f);
    for (int i = 0; i < count; ++i) {
        const Ref<Collider>& collider = overlaps[static_cast<size_t>(i)];
        if (!IsGround(collider)) continue;
        const Vector2 point = collider->ClosestPoint(from);
        const float distance = Distance(from, point);
        // A centre inside a collider has no direction to its surface. The distance of 0 makes
        // TryToLand and Project refuse the result.
        if (distance < 0.0001f) {
            surface = {from, up, collider, 0};
            return true;
        }
        const Vector2 normal = (from - point) / distance;
        const bool nearer = distance < surface.distance - equal;
        // At an inner corner, walking right along (1, 0), the floor's normal (0, 1) gives 0 and
        // the wall's (-1, 0) gives -1, so the wall wins and the walker climbs it.
        const bool asNear = distance <= surface.distance + equal && Dot(forward, normal) < Dot(forward, surface.normal);
        if (nearer || asNear) surface = {point, normal, collider, distance};
    }
    return surface.collider.Alive();
}

// Asks for slightly more room than the body fills. Only ground counts as an obstacle.
bool SurfaceWalker3602D::BodyFree(Vector2 at) {
    ++QueryCountLastTick;
    const int count = Physics::OverlapCircle(at, BodyRadius() + U(0.008f), filter, overlaps);
    if (count == static_cast<int>(overlaps.size())) {
        BufferWarning();
        return false;
    }
    for (int i = 0; i < count; ++i) {
        if (IsGround(overlaps[static_cast<size_t>(i)])) return false;
    }
    return true;
}

// Whether the body gets there; `safe` is how far it may go.
bool SurfaceWalker3602D::SafeSweep(Vector2 start, Vector2 end, Vector2& safe) {
    safe = end;
    const Vector2 move = end - start;
    const float length = move.Length(), skin = U(0.012f);
    if (length < 0.00001f) return true;
    ++QueryCountLastTick;
    // Looks a little past the end, but a hit beyond the full length does not stop the move.
    float allowed = length + U(0.01f);
    const int count = Physics::CircleCast(start, BodyRadius(), move, allowed, filter, rayHits);
    if (count == static_cast<int>(rayHits.size())) {
        BufferWarning();
        safe = start;
        return false;
    }
    for (int i = 0; i < count; ++i) {
        const RayHit& hit = rayHits[static_cast<size_t>(i)];
        // Ground already touching the body is ignored unless the move presses into it; otherwise
        // the walker could neither slide along it nor leave it.
        const bool slidesAlong = hit.distance < skin && Dot(move, hit.normal) >= U(-0.001f);
        if (!slidesAlong && IsGround(hit.collider)) allowed = std::min(allowed, hit.distance);
    }
    if (length <= allowed) return true;
    // Stops a skin short of the hit: at scale 1, a move of 0.06 with ground at 0.04 ends after
    // 0.028.
    safe = start + move / length * std::max(0.0f, allowed - skin);
    return false;
}

// --- The physics step -------------------------------------------------------------------------------------------------

void SurfaceWalker3602D::Update() {
    if (!ready) return;
    moveInput = keyboardControl ? WalkerInput::Horizontal() : externalInput;
    if (!keyboardControl) return;
    // Held until the next physics step, since a frame may pass without one.
    if (WalkerInput::JumpPressed()) jumpQueued = true;
    if (WalkerInput::ResetPressed()) ResetToSpawn();
}

void SurfaceWalker3602D::PhysicsStep() {
    if (!ready) return;
    const float dt = Time::Delta();
    QueryCountLastTick = 0;
    Blocked = false;
    airLock = std::max(0.0f, airLock - dt);
    const Vector2 origin = body->Position();
    Vector2 at = origin;

    RideSupport(at);
    // The request is cleared even in the air, so an early press is dropped, not saved for the
    // landing.
    if (std::exchange(jumpQueued, false) && Attached) JumpOff();
    if (!Attached && airLock <= 0) TryToLand(at);
    // Walk can lose the surface and clear Attached; then Fly moves the body within the same step.
    if (Attached) Walk(at);
    if (!Attached) Fly(at);

    Travelled += Distance(at, origin);
    body->MoveTo(at);
    // An up of (0, 1) gives 0 degrees and (-1, 0) gives 90. Only the body's shown angle lags
    // behind; movement uses up directly.
    const float turn = DeltaAngle(body->Angle(), std::atan2(-up.x, up.y) * RadToDeg), most = rotationSpeed * dt;
    const float angle = body->Angle() + Clamp(turn, -most, most);
    body->TurnTo(angle);
    // Kept in both spaces so that RideSupport can tell, one step later, how far the support has
    // carried this point, turning included.
    if (Attached && IsGround(support)) {
        supportLocalBody = ToSupport(support, at);
        lastSupportPoint = at;
    }
    UpdateFeet(at, angle, dt);
}

// Goes along with what it stands on, unless that leapt away.
void SurfaceWalker3602D::RideSupport(Vector2& at) {
    if (!Attached) return;
    Attached = IsGround(support);
    if (!Attached) return;
    const Vector2 carried = FromSupport(support, supportLocalBody) - lastSupportPoint;
    if (carried.Length() < U(1)) at += carried;
    else Attached = false;
}

void SurfaceWalker3602D::JumpOff() {
    Attached = false;
    // Without this pause TryToLand could catch the same surface again right after the leap.
    airLock = reattachDelay;
    airVelocity = up * jumpSpeed + Tangent(up) * (moveInput * moveSpeed);
    ClearFootContacts();
}

void SurfaceWalker3602D::TryToLand(Vector2& at) {
    Surface surface;
    if (!Nearest(at, Tangent(up) * moveInput, surface)) return;
    // With the default height, a surface farther than 1.01 is not caught yet; one too close to the
    // centre is refused.
    if (surface.distance <= 0.45f * BodyRadius() || surface.distance > bodyHeight + U(0.06f)) return;
    // Moving away from the surface faster than this is no landing.
    if (Dot(airVelocity, surface.normal) > U(0.5f)) return;
    const Vector2 place = surface.point + surface.normal * bodyHeight;
    Vector2 safe;
    // Nothing has been changed up to here, so a refused landing leaves the flight as it was.
    if (!BodyFree(place) || !SafeSweep(at, place, safe)) return;
    support = surface.collider;
    up = surface.normal;
    Attached = true;
    airVelocity = {};
    ++Landings;
    at = place;
}

void SurfaceWalker3602D::Walk(Vector2& at) {
    constexpr int MostParts = 12;
    constexpr float Corner = 35;
    const float travel = moveInput * moveSpeed * Time::Delta();
    // At speed 5 and 0.02 s the travel of 0.1 becomes two parts of 0.05. Without input one part
    // still runs, which keeps a standing walker at the right height. Beyond twelve parts, each
    // grows longer than maxTravelPerSubstep.
    const int parts = Clamp(CeilToInt(std::fabs(travel) / maxTravelPerSubstep), 1, MostParts);
    for (int i = 0; i < parts; ++i) {
        const Vector2 forward = Tangent(up) * Sign(moveInput);
        Vector2 next = at + Tangent(up) * (travel / static_cast<float>(parts));
        Surface surface;
        if (!Project(next, forward, surface)) {
            Attached = false;
            // Falls with its walking speed, from the last part that succeeded.
            airVelocity = Tangent(up) * (moveInput * moveSpeed);
            return;
        }
        Surface last;
        // Project measured its surface before its last shift, so the nearest one is asked for
        // again at the final place. If that is clearly closer than bodyHeight, the gap is too
        // narrow and the walker stops.
        const bool found = Nearest(next, forward, last);
        if (found) surface = last;
        Vector2 safe;
        if ((found && last.distance < bodyHeight - U(0.035f)) || !BodyFree(next) || !SafeSweep(at, next, safe)) {
            // Earlier parts stay in force: at, up and support still describe the last accepted
            // place.
            Blocked = true;
            return;
        }
        if (AngleBetween(surface.normal, up) > Corner) ++CornerCount;
        up = surface.normal;
        support = surface.collider;
        at = next;
    }
}

// Brings a point to the right height above the nearest surface. False when there is none.
bool SurfaceWalker3602D::Project(Vector2& candidate, Vector2 forward, Surface& surface) {
    // Repeated because a shift may bring another surface nearest. A candidate 1.05 away with a
    // height of 0.95 moves 0.1 towards the surface.
    for (int i = 0; i < projectionIterations; ++i) {
        if (!Nearest(candidate, forward, surface)) return false;
        if (surface.distance < 0.0001f || surface.distance > bodyHeight + surfaceSearchSlack) return false;
        candidate += surface.normal * (bodyHeight - surface.distance);
    }
    return true;
}

void SurfaceWalker3602D::Fly(Vector2& at) {
    const float dt = Time::Delta();
    airVelocity += Physics::Gravity() * (airGravityScale * dt);
    Vector2 safe;
    // Any hit ends the whole velocity, not just the part into the ground; gravity builds it up
    // anew from the next step.
    if (!SafeSweep(at, at + airVelocity * dt, safe)) airVelocity = {};
    at = safe;
}
