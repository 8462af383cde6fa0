/*
 * Turns the creature's pose of this frame into transforms of its drawn parts. Rebind sorts the
 * listed parts into slots by kind and index; ApplyPose then reads body, aim, legs and tail and
 * hands the present parts a point, a direction and a length through Drive. Tail pieces get no
 * slot: they are searched in the list and their ends asked from the skin. The value -1 in
 * poseFrame means that no pose stands, which makes the next ApplyPose skip the creature's own
 * schedule.
 */
#include "game/creatures2d/look/CreatureVisualRig2D.h"

#include "engine/object/Describe.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/time/Time.h"
#include "game/creatures2d/body/CreatureMath2D.h"
#include "game/creatures2d/body/ProceduralCreature2D.h"
#include "game/creatures2d/look/CreatureAim2D.h"
#include "game/creatures2d/look/CreatureLegPose2D.h"
#include "game/creatures2d/look/CreatureSkin2D.h"

DESCRIBE_ENUM(CreatureRigRenderMode2D, ProceduralMeshWithAttachments, Sprites)
DESCRIBE(CreatureRigPart2D, kind, index, mirror, recoilOffset, visualOffset, spriteRenderer, socket, socketOffset,
         socketAngleOffset, mirrorWithFacing)
DESCRIBE(CreatureVisualRig2D, renderMode, parts)

// --- A part -----------------------------------------------------------------------------------------------------------

void CreatureRigPart2D::Drive(Vector2 point, Vector2 forward, float facing, float length, float recoil, Vector2 socketLocal,
                              float socketAngle, float size) {
    // Takes the authored offset at the first drive, so that a later restore has something to go
    // back to. A part without visualOffset stays uncaptured, and the question is asked again next
    // time.
    if (!captured) CaptureOffsetRestPose();
    // When both ends of a bone fall on one spot there is no direction to turn to, so the part lies
    // along +x.
    if (forward.LengthSquared() < 1e-6f) forward = {1, 0};
    const float s = CreatureScaleUtility2D::ValidScale(size);
    // Written only when it is off by 1e-5 or more, so a steady size leaves the transform alone.
    if ((object->LocalScale() - Vector3(s, s, 1)).LengthSquared() >= 1e-10f) object->SetLocalScale(Vector3(s, s, 1));
    // The object's own z is kept, so the depth order of the parts survives the pose.
    object->SetPose({point, object->Position().z}, Quaternion::AroundZ(AngleOf(forward)));
    // A creature facing left has its parts turned by 180 degrees, which would leave the art upside
    // down. Flipping y first cures that: up (0, 1) becomes (0, -1) by the flip and (0, 1) again by
    // the turn.
    if (mirror) mirror->SetLocalScale(Vector3(1, mirrorWithFacing && facing < 0 ? -1 : 1, 1));
    // Recoil is a world length, but it is set below an object scaled by s. At scale 2 a kick of
    // 0.1 is stored as 0.05 and shows as 0.1.
    if (recoilOffset) recoilOffset->SetLocalPosition({-recoil / s, 0});
    SegmentLength = length;
    if (!socket) return;
    // socketLocal is a world length and is divided in the same way; socketOffset is not, so it
    // grows with the creature.
    socket->SetLocalPosition(socketLocal / s + socketOffset);
    socket->SetLocalRotation(Quaternion::AroundZ(socketAngleOffset + socketAngle));
}

void CreatureRigPart2D::SetPresent(bool value) {
    if (object->ActiveSelf() != value) object->SetActive(value);
}

void CreatureRigPart2D::CaptureOffsetRestPose() {
    if (!visualOffset) return;
    captured = true;
    restPosition = visualOffset->LocalPosition();
    restScale = visualOffset->LocalScale();
    restAngle = visualOffset->LocalEulerAngles().z;
}

void CreatureRigPart2D::RestoreOffsetRestPose() {
    // Without a capture the rest fields hold only their defaults, which must not overwrite the
    // authored offset.
    if (!captured) return;
    if (visualOffset) {
        visualOffset->SetLocalPosition(restPosition);
        visualOffset->SetLocalScale(restScale);
        visualOffset->SetLocalRotation(Quaternion::AroundZ(restAngle));
    }
    if (recoilOffset) recoilOffset->SetLocalPosition({});
}

void CreatureRigPart2D::CopyRestOffsetTo(CreatureRigPart2D& destination) {
    // The captured rest pose comes before the current one, so an offset that is displaced at this
    // moment is not copied as the authored one.
    if (visualOffset && destination.visualOffset) {
        destination.visualOffset->SetLocalPosition(captured ? restPosition : visualOffset->LocalPosition());
        destination.visualOffset->SetLocalScale(captured ? restScale : visualOffset->LocalScale());
        destination.visualOffset->SetLocalRotation(captured ? Quaternion::AroundZ(restAngle) : visualOffset->LocalRotation());
    }
    if (destination.recoilOffset) destination.recoilOffset->SetLocalPosition({});
}

// --- The rig ----------------------------------------------------------------------------------------------------------

void CreatureVisualRig2D::OnEnable() {
    if (!bound) Rebind();
    if (creature) creature->PresentationReset.Add(this, &CreatureVisualRig2D::RestoreOffsets);
}

void CreatureVisualRig2D::OnDisable() {
    if (creature) creature->PresentationReset.Remove(this, &CreatureVisualRig2D::RestoreOffsets);
}

void CreatureVisualRig2D::Rebind() {
    creature = object->Get<ProceduralCreature2D>();
    body = head = neck = nullptr;
    for (auto* slots : {&upper, &lower, &feet}) slots->fill(nullptr);
    weapons.fill(nullptr);
    // A negative index becomes a huge size_t and fails the same test as one past the end. When two
    // parts claim one slot the later in the list wins, while GetPart returns the first.
    auto place = [](auto& slots, const Ref<CreatureRigPart2D>& part) {
        const size_t index = static_cast<size_t>(part->index);
        if (index < slots.size()) slots[index] = part;
    };
    for (const Ref<CreatureRigPart2D>& part : parts) {
        if (!part) continue;
        switch (part->kind) {
        case CreaturePartKind2D::Body: body = part; break;
        case CreaturePartKind2D::Head: head = part; break;
        case CreaturePartKind2D::Neck: neck = part; break;
        case CreaturePartKind2D::UpperLeg: place(upper, part); break;
        case CreaturePartKind2D::LowerLeg: place(lower, part); break;
        case CreaturePartKind2D::Foot: place(feet, part); break;
        case CreaturePartKind2D::Weapon: place(weapons, part); break;
        case CreaturePartKind2D::Tail: break;
        }
    }
    bound = true;
    poseFrame = -1;
}

Ref<CreatureRigPart2D> CreatureVisualRig2D::GetPart(CreaturePartKind2D kind, int index) const {
    for (const Ref<CreatureRigPart2D>& part : parts) {
        if (part && part->kind == kind && part->index == index) return part;
    }
    return nullptr;
}

bool CreatureVisualRig2D::TryGetMuzzle(int index, Vector3& point, Vector3& direction) const {
    // Both results are set before the checks, so a caller that gets false still holds defined
    // values.
    point = {};
    direction = {1, 0, 0};
    if (index < 0 || index >= static_cast<int>(weapons.size())) return false;
    const Ref<CreatureRigPart2D>& part = weapons[static_cast<size_t>(index)];
    if (!part || !part->object->Active() || !part->socket) return false;
    point = part->socket->Position();
    direction = part->socket->ToWorld().right.Normalized();
    return true;
}

void CreatureVisualRig2D::RestoreOffsets() {
    for (const Ref<CreatureRigPart2D>& part : parts) {
        if (part) part->RestoreOffsetRestPose();
    }
    // Forces a fresh pose even if this frame already had one, since the restore has just cleared
    // the recoil.
    poseFrame = -1;
}

void CreatureVisualRig2D::ApplyPose() {
    if (!bound) Rebind();
    // The first call in a frame does the work and further ones return here. After that first pose,
    // the creature's Due decides which frames count.
    if (!creature || !creature->Ready || poseFrame == Time::Frame()) return;
    if (poseFrame >= 0 && !creature->Due(Time::Frame())) return;
    poseFrame = Time::Frame();
    const float alpha = CreatureMath2D::StepFraction();
    if (body) {
        // The axis is multiplied by Facing so that the part's x points where the creature looks;
        // Drive then undoes the upside-down turn.
        body->Drive(creature->VisualPosition(), creature->VisualAxis() * creature->Facing, creature->Facing,
                    creature->tuning->bodyLength, 0, {}, 0, creature->SizeScale());
    }
    if (creature->Aim) {
        PoseHead();
        PoseWeapons();
    }
    PoseLegs(alpha);
    PoseTail(alpha);
}

void CreatureVisualRig2D::PoseHead() {
    const CreatureAim2D& aim = *creature->Aim;
    const CreatureTuning& t = *creature->tuning;
    const float size = creature->SizeScale();
    if (head) {
        head->Drive(aim.HeadPosition, aim.HeadForward, creature->Facing, 2 * t.bodyRadius * t.headScale, 0, {}, 0, size);
    }
    if (!neck) return;
    neck->SetPresent(t.showNeck);
    if (!t.showNeck) return;
    // The neck spans from its root to the head, and its socket sits at the far end. A way of no
    // length is caught in Drive.
    const Vector2 way = aim.HeadPosition - aim.NeckRoot;
    neck->Drive(aim.NeckRoot, way, creature->Facing, way.Length(), 0, {way.Length(), 0}, 0, size);
}

void CreatureVisualRig2D::PoseWeapons() {
    const CreatureAim2D& aim = *creature->Aim;
    const CreatureTuning& t = *creature->tuning;
    for (size_t i = 0; i < weapons.size(); ++i) {
        if (!weapons[i]) continue;
        // Slots beyond cannonCount are hidden before the cannon's pose is read.
        const bool present = static_cast<int>(i) < t.cannonCount;
        weapons[i]->SetPresent(present);
        if (!present) continue;
        const CannonPose2D& cannon = aim.Cannons()[i];
        weapons[i]->Drive(cannon.pivot, cannon.direction, creature->Facing, t.cannonLength, aim.Recoil * t.visualRecoil,
                          {t.cannonLength, 0}, 0, creature->SizeScale());
    }
}

void CreatureVisualRig2D::PoseLegs(float alpha) {
    const float size = creature->SizeScale(), facing = creature->Facing;
    for (size_t i = 0; i < upper.size(); ++i) {
        const bool present = i < creature->Legs.size();
        // Slots without a leg are switched off, so a creature with fewer legs shows no leftover
        // pieces.
        for (const Ref<CreatureRigPart2D>& part : {upper[i], lower[i], feet[i]}) {
            if (part) part->SetPresent(present);
        }
        if (!present || (!upper[i] && !lower[i] && !feet[i])) continue;
        const auto pose = CreatureLegPose2D::Sample(*creature, creature->Legs[i], alpha, true);
        auto lay = [&](const Ref<CreatureRigPart2D>& part, Vector2 from, Vector2 to) {
            const float length = Distance(from, to);
            if (part) part->Drive(from, to - from, facing, length, 0, {length, 0}, 0, size);
        };
        lay(upper[i], pose.hip, pose.knee);
        lay(lower[i], pose.knee, pose.ankle);
        if (!feet[i]) continue;
        // The ground normal turned by a quarter gives the sole's direction: (0, 1) yields (1, 0),
        // or (-1, 0) when facing left. The socket goes to the contact point, measured from the
        // ankle along and across that direction.
        const Vector2 forward = Vector2(pose.normal.y, -pose.normal.x) * facing, contact = pose.contact - pose.ankle;
        // The sign follows facing to cancel the flip that a mirrored foot gives to what hangs
        // below its mirror.
        const float across = Dot(contact, forward.Perpendicular()) * (feet[i]->mirrorWithFacing ? facing : 1);
        feet[i]->Drive(pose.ankle, forward, facing, 2 * creature->tuning->footPadLength, 0, {Dot(contact, forward), across}, 0, size);
    }
}

void CreatureVisualRig2D::PoseTail(float alpha) {
    if (!skin) skin = object->Get<CreatureSkin2D>();   // the body makes it when it is made itself
    for (const Ref<CreatureRigPart2D>& part : parts) {
        if (!part || part->kind != CreaturePartKind2D::Tail) continue;
        Vector2 from, to;
        // The skin decides how many pieces the tail has; a part whose index it refuses, or any
        // tail part without a skin, is hidden.
        const bool present = skin && skin->TryGetTailSegment(part->index, alpha, from, to);
        part->SetPresent(present);
        if (!present) continue;
        const float length = Distance(from, to);
        part->Drive(from, to - from, creature->Facing, length, 0, {length, 0}, 0, creature->SizeScale());
    }
}
