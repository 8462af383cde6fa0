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
    if (!shape) shape = object->Get<CapsuleCollider>();
    if (!receiver) receiver = object->GetAbove<CreatureImpactReceiver2D>(true);
}

bool CreatureHitbox2D::IsActive() const { return ActiveAndEnabled() && shape && shape->ActiveAndEnabled(); }

bool CreatureHitbox2D::ApplyImpact(Vector2 point, Vector2 impulse, int64_t attackId) {
    return IsActive() && receiver && receiver->ApplyImpact({part, index, point, impulse, attackId});
}

void CreatureHitbox2D::OnDisable() {
    if (shape) shape->SetEnabled(false);
}

void CreatureHitbox2D::Pose(Vector2 center, Vector2 forward, float facing, Vector2 fitSize, float scale, bool active) {
    if (!shape) return;
    if (shape->Enabled() != active) shape->SetEnabled(active);
    if (!active) return;
    if (!shape->Trigger()) shape->SetTrigger(true);

    const Vector2 at = center + forward * (localOffset.x * scale) + forward.Perpendicular() * (facing * localOffset.y * scale);
    object->SetPose({at, object->Position().z}, Quaternion::AroundZ(AngleOf(forward) + angleOffset * facing));
    Vector2 size = autoFit ? fitSize * sizeMultiplier : manualSize * scale;
    size = {std::max(size.x, 0.015f * scale), std::max(size.y, 0.015f * scale)};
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

void CreatureHitboxRig2D::UpdatePhysicsPose() {
    if (!creature || !creature->Ready || !proxyBody) return;
    const CreatureTuning& t = *creature->tuning;
    const float s = creature->SizeScale();
    const Vector2 forward = creature->Axis() * creature->Facing;
    proxyBody->SetPosition(creature->Position());
    proxyBody->SetAngle(0);
    for (const Ref<CreatureHitbox2D>& box : hitboxes) {
        if (!box || !box->ActiveAndEnabled()) continue;
        switch (box->part) {
        case CreaturePartKind2D::Body:
            box->Pose(creature->Position(), forward, creature->Facing, {t.bodyLength + 1.8f * t.bodyRadius, 2 * t.bodyRadius}, s, true);
            break;
        case CreaturePartKind2D::Head: {
            const float radius = t.bodyRadius * t.headScale;
            const CreatureAim2D* aim = creature->Aim.get();
            box->Pose(aim ? aim->PhysicsHeadPosition : Vector2(), aim ? aim->PhysicsHeadForward : forward, creature->Facing,
                      {2.2f * radius, 1.65f * radius}, s, aim);
            break;
        }
        case CreaturePartKind2D::UpperLeg:
        case CreaturePartKind2D::LowerLeg: PoseLeg(*box); break;
        default: box->Pose({}, forward, creature->Facing, {}, s, false);
        }
    }
}

void CreatureHitboxRig2D::PoseLeg(CreatureHitbox2D& box) {
    const float s = creature->SizeScale();
    if (box.index < 0 || box.index >= static_cast<int>(creature->Legs.size())) {
        box.Pose({}, {1, 0}, creature->Facing, {}, s, false);
        return;
    }
    const auto pose = CreatureLegPose2D::Sample(*creature, creature->Legs[static_cast<size_t>(box.index)], 1, false);
    const bool upper = box.part == CreaturePartKind2D::UpperLeg;
    const Vector2 from = upper ? pose.hip : pose.knee, to = upper ? pose.knee : pose.ankle;
    const float thickness = s * std::max(0.14f * creature->tuning->legThickness, 0.1f);
    box.Pose((from + to) * 0.5f, (to - from).Normalized(), creature->Facing, {Distance(from, to), thickness}, s, true);
}
