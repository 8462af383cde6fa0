#pragma once

#include <array>

#include "engine/object/Component.h"
#include "engine/object/Event.h"
#include "game/creatures2d/Creatures2D.h"
#include "game/creatures2d/body/CreatureSignal2D.h"

struct CreatureTuning;

struct CannonPose2D {
    Vector2 pivot;
    Vector2 direction{1, 0};     // of the barrel
    Vector2 muzzle;
    float angleError = 0;        // degrees to where it should point
    bool withinLimit = false;    // it can turn there at all
};

// A creature's head and guns: where it looks, where its cannons point, whether they are on target. It fires nothing; the
// combat gate does, and has the shot shown here.
class CreatureAim2D : public Component {
public:
    static constexpr int Order = CreatureOrder::Aim;

    Ref<Object> lookTarget, weaponTarget;
    bool enableDemoRecoil = true, enableDemoFlash = true;
    bool useWorldLookPoint = false, useWorldAimPoint = false;
    Vector2 worldLookPoint, worldAimPoint;
    Event<const CreatureSignal2D&> VisualShotFired;

    // The head as drawn in this frame. "Up" is its top side.
    Vector2 HeadPosition, NeckRoot, HeadForward{1, 0}, HeadUp{0, 1}, EyeDirection{1, 0};
    Vector2 LookPoint, AimPoint;
    bool HasLookTarget = false, HasAimTarget = false;
    bool Locked = false;                     // every cannon is on target
    float Recoil = 0, Flash = 0;             // 0 to 1
    int ShotsFired = 0;
    // The head of the last physics step: what is hit, and from where the creature sees.
    Vector2 PhysicsHeadPosition, PhysicsHeadForward{1, 0}, PhysicsNeckRoot;

    const std::array<CannonPose2D, 2>& Cannons() const { return cannons; }
    float FacingBlend() const { return facingBlend; }

    void Initialize(Ref<ProceduralCreature2D> owner);
    void ResetPose();
    void SetLookTarget(Ref<Object> target);
    void SetAimTarget(Ref<Object> target);
    void SetLookPoint(Vector2 point);
    void SetAimPoint(Vector2 point);
    void ClearTargets();

    bool FireVisualShot();                   // for creatures without a combat gate
    void PresentAcceptedShot(int index, Vector2 worldMuzzle, Vector2 direction);
    void CancelPendingShots();
    Vector2 ShotStart(int index) const { return shotStart[index > 0]; }
    Vector2 ShotEnd(int index) const { return shotEnd[index > 0]; }

    // A point given in body lengths along the body and body radii across it.
    static Vector2 OffsetPoint(Vector2 center, Vector2 axis, float facing, float bodyLength, float bodyRadius, Vector2 offset);
    static Vector2 Direction(float degrees, Vector2 forward, Vector2 up);
    static float LocalAngle(Vector2 direction, Vector2 forward, Vector2 up);
    static Vector2 SafeDirection(Vector2 v, Vector2 fallback);
    static bool Active(const Ref<Object>& object);

    void PhysicsStep();
    void LateUpdate();
    void OnDisable() { shotPending = false; }

private:
    Ref<ProceduralCreature2D> creature;
    Ref<CreatureVisualRig2D> visualRig;
    std::array<CannonPose2D, 2> cannons;
    std::array<float, 2> cannonAngles{};
    std::array<Vector2, 2> shotStart, shotEnd;
    Vector2 headVelocity, baseHeadPosition, physicsBaseHead, physicsHeadVelocity;
    float physicsHeadAngle = 0, physicsFacing = 1, headAngle = 0, facingBlend = 1, nextShot = 0;
    bool initialized = false, shotPending = false;

    bool FindOwner();
    bool Looking(Vector2& point) const;
    float HeadTurn(Vector2 from, Vector2 lookPoint, Vector2 forward, Vector2 across) const;
    Vector2 IdleBob(Vector2 across) const;
    void UpdatePhysicsHead(float dt, bool snap);
    void UpdatePresentation(float dt, bool snap);
    void UpdateCannons(Vector2 mount, Vector2 forward, Vector2 across, float dt, bool snap);
    void KickBack();
    void EmitVisualShots();
};
