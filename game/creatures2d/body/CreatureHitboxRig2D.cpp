/*
 * Lays trigger capsules over the body, head and legs and passes hits on them to an impact
 * receiver. Rebind finds the creature and binds the boxes; until the creature is known, the
 * physics step does nothing. On steps the creature declares due, the rig samples the legs, moves
 * the proxy body and then poses each box by its part and index. A box turns an accepted hit into
 * an impact that carries the same part and index.
 */
#include "game/creatures2d/body/CreatureHitboxRig2D.h"

#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "game/creatures2d/body/CreatureImpactReceiver2D.h"
#include "game/creatures2d/body/ProceduralCreature2D.h"
#include "game/creatures2d/look/CreatureAim2D.h"
#include "game/creatures2d/look/CreatureLegPose2D.h"

DESCRIBE(CreatureHitbox2D, part, index, receiver, shape, autoFit, sizeMultiplier, localOffset, angleOffset, manualSize)
DESCRIBE(CreatureHitboxRig2D, proxyBody, hitboxes)

void CreatureHitbox2D::Bind() {
    // Fills only what is empty, so a shape or receiver assigned by hand is kept.
    if (!shape) shape = object->Get<CapsuleCollider>();
    if (!receiver) receiver = object->GetAbove<CreatureImpactReceiver2D>(true);
}

bool CreatureHitbox2D::IsActive() const { return ActiveAndEnabled() && shape && shape->ActiveAndEnabled(); }

bool CreatureHitbox2D::ApplyImpact(Vector2 point, Vector2 impulse, int64_t attackId) {
    return IsActive() && receiver && receiver->ApplyImpact({part, index, point, impulse, attackId});
}

// The rig skips a disabled box and would leave its capsule on, so the box switches it off itself.
// The next Pose switches it on again.
void CreatureHitbox2D::OnDisable() {
    if (shape) shape->SetEnabled(false);
}

void CreatureHitbox2D::Pose(Vector2 center, Vector2 forward, float facing, Vector2 fitSize, float scale, bool active) {
    if (!shape) return;
    if (shape->Enabled() != active) shape->SetEnabled(active);
    if (!active) return;
    if (!shape->Trigger()) shape->SetTrigger(true);

    // For a body turned round, forward and its perpendicular both flip. Multiplying by facing
    // flips the second one back, so a positive localOffset.y points to the same side of the body
    // either way.
    const Vector2 at = center + forward * (localOffset.x * scale) + forward.Perpendicular() * (facing * localOffset.y * scale);
    object->SetPose({at, object->Position().z}, Quaternion::AroundZ(AngleOf(forward) + angleOffset * facing));
    // A fitted size already has the creature's scale; a manual one is meant for size 1 and gets it
    // here.
    Vector2 size = autoFit ? fitSize * sizeMultiplier : manualSize * scale;
    size = {std::max(size.x, 0.015f * scale), std::max(size.y, 0.015f * scale)};
    // Resizes only for a difference above 0.0001, the root of 1e-8, so a steady pose leaves the
    // shape alone.
    if ((shape->Size() - size).LengthSquared() > 1e-8f) shape->SetSize(size);
}

void CreatureHitboxRig2D::Rebind() {
    creature = object->Get<ProceduralCreature2D>();
    for (const Ref<CreatureHitbox2D>& box : hitboxes) {
        if (box) box->Bind();
    }
}

void CreatureHitboxRig2D::OnEnable() {
    if (proxyBody) proxyBody->SetSimulated(true);
}

void CreatureHitboxRig2D::OnDisable() {
    if (proxyBody) proxyBody->SetSimulated(false);
}

void CreatureHitboxRig2D::PhysicsStep() {
    // Steps are counted even when no update is due, since the creature decides by that number.
    if (creature && creature->Due(++steps)) UpdatePhysicsPose();
}

void CreatureHitboxRig2D::UpdatePhysicsPose() {
    if (!creature || !creature->Ready || !proxyBody) return;
    const CreatureTuning& t = *creature->tuning;
    const float s = creature->SizeScale(), facing = creature->Facing;
    // Thin legs still get a capsule that can be hit: at size 1 a legThickness of 0.5 would give
    // 0.07 and is raised to 0.1.
    const float thickness = s * std::max(0.14f * t.legThickness, 0.1f), headRadius = t.bodyRadius * t.headScale;
    const Vector2 center = creature->Position(), forward = creature->Axis() * facing;
    const CreatureAim2D* aim = creature->Aim.get();
    // All questions come first: after each capsule that moved, the physics world would have to look anew.
    std::array<CreatureLegPose2D, 8> legs;
    // Legs beyond the eighth are not sampled, and boxes that name them are switched off below.
    const size_t legCount = std::min(creature->Legs.size(), legs.size());
    for (size_t i = 0; i < legCount; ++i) legs[i] = CreatureLegPose2D::Sample(*creature, creature->Legs[i], 1, false);

    proxyBody->SetPosition(center);
    proxyBody->SetAngle(0);
    for (const Ref<CreatureHitbox2D>& box : hitboxes) {
        if (!box || !box->ActiveAndEnabled()) continue;
        // A negative index becomes huge and so counts as having no leg.
        const size_t index = static_cast<size_t>(box->index);
        // Centres the capsule between two joints, as long as their distance: from (0, 1) to (0,
        // 0.4) it sits at (0, 0.7) with length 0.6.
        auto cover = [&](Vector2 from, Vector2 to) {
            box->Pose((from + to) * 0.5f, (to - from).Normalized(), facing, {Distance(from, to), thickness}, s, true);
        };
        const bool hasLeg = index < legCount;
        if (box->part == CreaturePartKind2D::Body) {
            // A length of 1 and a radius of 0.3 give a capsule of 1.54 by 0.6, so the rounded ends
            // reach past the chunks' centres.
            box->Pose(center, forward, facing, {t.bodyLength + 1.8f * t.bodyRadius, 2 * t.bodyRadius}, s, true);
        } else if (box->part == CreaturePartKind2D::Head && aim) {
            box->Pose(aim->PhysicsHeadPosition, aim->PhysicsHeadForward, facing, {2.2f * headRadius, 1.65f * headRadius}, s, true);
        } else if (box->part == CreaturePartKind2D::UpperLeg && hasLeg) {
            cover(legs[index].hip, legs[index].knee);
        } else if (box->part == CreaturePartKind2D::LowerLeg && hasLeg) {
            cover(legs[index].knee, legs[index].ankle);
        } else {
            // A head without an aim, a leg that does not exist or another part: the capsule goes
            // off, and Pose returns before it uses the empty values.
            box->Pose({}, forward, facing, {}, s, false);
        }
    }
}
