/*
 * Small helpers for things that hang on a mech or break off it. The flag mount sways and leans its
 * flag about a pivot held at the mast, the cable helper turns reset requests into one rope reset
 * in LateUpdate, and the wreck fragment starts at rest and without collisions for a moment. All
 * three set themselves up again when enabled, so they can be reused.
 */
#include "game/enemies/mechs/body/MechAttachments.h"

#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/time/Time.h"
#include "game/creatures2d/body/ProceduralCreature2D.h"
#include "game/flow/GameMenager.h"
#include "game/scenery/hanging/MobileFlag2D.h"
#include "game/scenery/hanging/Rope2D.h"

DESCRIBE(CreatureFlagMount2D, mastSocket, anchor, swayPivot, swayAmplitude, swayPeriod, movementLean)
DESCRIBE(CreatureMechCableLifecycle2D, RequestReset)
DESCRIBE(CreatureMechWreckFragment2D, EnableWorldContacts)

// --- The flag

void CreatureFlagMount2D::OnCreate() {
    creature = object->GetAbove<ProceduralCreature2D>(true);
    motion = object->Get<MobileFlagMotion>();
}

void CreatureFlagMount2D::OnEnable() {
    ResetSway();
    // Neither facing is 0, so the first LateUpdate with a ready creature also resets the cloth's
    // motion.
    lastFacing = 0;
}

void CreatureFlagMount2D::ResetSway() { lean = SwayDegrees = swayPhase = 0; }

void CreatureFlagMount2D::LateUpdate() {
    if (!creature || !creature->Ready) return;
    const float side = Sign(creature->Facing), dt = Time::Delta();
    if (dt > 0 && !(GameMenager::instance && GameMenager::instance->Pauza)) {
        swayPhase = Repeat(swayPhase + dt * 2 * Pi / std::max(swayPeriod, 0.5f), 2 * Pi);
        // The flag leans against the direction of travel, by at most movementLean degrees.
        const float wanted = Clamp(-creature->Velocity().x, -movementLean, movementLean);
        // Easing by an exponential gives the same lean at any frame rate: a quarter of a second
        // covers about 63 percent of the way.
        lean += (wanted - lean) * Clamp01(1 - std::exp(-4 * dt));
        SwayDegrees = std::sin(swayPhase) * swayAmplitude + lean;
    }
    const Quaternion still = Quaternion::AroundZ(side < 0 ? 180.0f : 0.0f), turned = still * Quaternion::AroundZ(SwayDegrees);
    const Vector3 scale = object->LocalScale(), pivot(swayPivot.x * scale.x, swayPivot.y * scale.y, swayPivot.z * scale.z);
    // The point that must not move, in the parent's space: the mast socket if there is one, else
    // the anchor, mirrored in y when the creature faces left.
    const Vector3 held = mastSocket && object->Parent() ? object->Parent()->PointToLocal(mastSocket->Position())
                                                        : Vector3(anchor.x, side * anchor.y, anchor.z) + still * pivot;
    // Taking off the turned pivot makes the flag swing about its pivot instead of its own origin.
    object->SetLocalPosition(held - turned * pivot);
    object->SetLocalRotation(turned);
    if (std::exchange(lastFacing, side) != side && motion) motion->ResetMotion();
}

// --- The cable

void CreatureMechCableLifecycle2D::OnEnable() {
    rope = object->Get<Rope2D>();
    creature = object->GetAbove<ProceduralCreature2D>(true);
    if (creature) creature->PresentationReset.Add(this, &CreatureMechCableLifecycle2D::RequestReset);
    RequestReset();
}

void CreatureMechCableLifecycle2D::OnDisable() {
    if (creature) creature->PresentationReset.Remove(this, &CreatureMechCableLifecycle2D::RequestReset);
    pendingReset = false;
}

void CreatureMechCableLifecycle2D::LateUpdate() {
    // Clearing the mark first lets several requests in a frame end in a single reset.
    if (std::exchange(pendingReset, false) && rope) rope->ResetRope();
}

// --- A piece of wreck

void CreatureMechWreckFragment2D::OnCreate() {
    body = object->Get<Body>();
    shape = object->Get<Collider>();
}

void CreatureMechWreckFragment2D::Stop() {
    if (!body) return;
    body->SetVelocity({});
    body->SetAngularVelocity(0);
}

void CreatureMechWreckFragment2D::OnEnable() {
    // A reused piece would otherwise start with the speed and spin of its last use.
    Stop();
    if (!shape) shape = object->Get<Collider>();
    if (shape) shape->SetEnabled(false);
    // For 0.18 s the piece touches nothing, which gives it time to get clear of what it broke
    // from.
    CallLater("EnableWorldContacts", 0.18f);
}

void CreatureMechWreckFragment2D::OnDisable() {
    // The pending call goes first, or it could switch the collider on too early in the next use.
    CancelCalls();
    EnableWorldContacts();
    Stop();
}

void CreatureMechWreckFragment2D::EnableWorldContacts() {
    if (shape) shape->SetEnabled(true);
}
