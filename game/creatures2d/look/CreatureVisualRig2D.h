#pragma once

#include <array>
#include <vector>

#include "engine/object/Component.h"
#include "game/creatures2d/Creatures2D.h"
#include "game/creatures2d/body/CreatureSignal2D.h"

class SpriteRenderer;

enum class CreatureRigRenderMode2D {
    ProceduralMeshWithAttachments,   // the ink skin draws the creature, parts are hung on it
    Sprites                          // the parts are the creature's picture
};

// One drawn piece of a creature: an object that the rig lays along its bone. Its art hangs below it, in children that
// mirror it, kick it back and hold its authored offset.
class CreatureRigPart2D : public Component {
public:
    CreaturePartKind2D kind = CreaturePartKind2D::Body;
    int index = 0;                       // of the leg, weapon or piece of the tail
    Ref<Object> mirror, recoilOffset, visualOffset;
    Ref<SpriteRenderer> spriteRenderer;
    Ref<Object> socket;                  // muzzle, contact of a foot, end of a bone
    Vector2 socketOffset;
    float socketAngleOffset = 0;         // degrees
    bool mirrorWithFacing = true;

    float SegmentLength = 0;             // of its bone, world units

    void Drive(Vector2 point, Vector2 forward, float facing, float length, float recoil, Vector2 socketLocal, float socketAngle,
               float size);
    void SetPresent(bool value);
    void CaptureOffsetRestPose();
    void RestoreOffsetRestPose();
    void CopyRestOffsetTo(CreatureRigPart2D& destination);

private:
    bool captured = false;
    Vector3 restPosition, restScale{1, 1, 1};
    float restAngle = 0;
};

// Lays a creature's drawn parts along its bones, once a frame.
class CreatureVisualRig2D : public Component {
public:
    static constexpr int Order = CreatureOrder::Rig;

    CreatureRigRenderMode2D renderMode = CreatureRigRenderMode2D::ProceduralMeshWithAttachments;
    std::vector<Ref<CreatureRigPart2D>> parts;

    const Ref<ProceduralCreature2D>& Creature() const { return creature; }
    void Rebind();
    Ref<CreatureRigPart2D> GetPart(CreaturePartKind2D kind, int index) const;
    // Where the weapon's shots start and whereto; false when the weapon has no drawn muzzle.
    bool TryGetMuzzle(int index, Vector3& point, Vector3& direction) const;
    void ApplyPose();
    void RestoreOffsets();

    void OnCreate() { Rebind(); }
    void OnEnable();
    void LateUpdate() { ApplyPose(); }
    void OnDisable();

private:
    Ref<ProceduralCreature2D> creature;
    Ref<CreatureSkin2D> skin;
    Ref<CreatureRigPart2D> body, head, neck;
    std::array<Ref<CreatureRigPart2D>, 8> upper, lower, feet;
    std::array<Ref<CreatureRigPart2D>, 2> weapons;
    bool bound = false;
    int poseFrame = -1;

    void PoseHead();
    void PoseWeapons();
    void PoseLegs(float alpha);
    void PoseTail(float alpha);
};
