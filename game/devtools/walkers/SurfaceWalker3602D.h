#pragma once

#include <array>
#include <string>
#include <vector>

#include "engine/object/Component.h"
#include "engine/physics/Physics.h"
#include "game/common/OnLayer.h"

class CircleCollider;

// A round crawler that holds on to whatever it stands on: floors, walls, ceilings, and round their corners. It moves its
// kinematic body itself, step by step and only where there is room. Its feet are pictures that step over the surface.
class SurfaceWalker3602D : public Component {
public:
    struct FootState {
        Ref<Collider> support;             // what it stands on or steps to
        Vector2 localPoint, localNormal;   // in the support's space
        Vector2 normal;
        Vector2 start, end, startNormal;   // of a step
        bool planted = false, swinging = false;
        float age = 0;                     // of the step
    };
    struct Foot : FootState {
        std::string name;
        Ref<Object> target;                // a picture without a body
        Vector2 hipLocal;                  // turned with the body
        float restX = 0;                   // where it rests along the surface
        int group = 0;
    };

    float rigGeometryScale = 1;            // of all built-in distances
    std::vector<Foot> feet;                // 4
    LayerMask groundMask = LayerMask::Of({OnLayer::Default});
    bool keyboardControl = true;
    float moveSpeed = 2.2f;
    float bodyHeight = 0.95f;              // of its centre above the surface
    float surfaceSearchSlack = 0.55f;      // a surface this much farther away is still followed
    float rotationSpeed = 360;             // degrees/s
    float maxTravelPerSubstep = 0.06f;
    int projectionIterations = 4;
    float maxLegReach = 1.9f;
    float stepDistance = 0.32f, stepSeconds = 0.19f, stepLift = 0.24f;
    float footRadius = 0.07f;
    float jumpSpeed = 5;
    float reattachDelay = 0.35f;           // s after a jump
    float airGravityScale = 1.35f;

    bool Attached = false;
    bool Blocked = false;                  // something stopped it in the last step
    float Travelled = 0;
    int CornerCount = 0, Landings = 0;
    int QueryCountLastTick = 0;            // questions to the physics

    void SetMoveInput(float value) { externalInput = Clamp(value, -1, 1); }
    void SetKeyboardControl(bool on) { keyboardControl = on; }
    void Jump() { jumpQueued = true; }
    void ResetToSpawn();

    const Ref<::Body>& Body() const { return body; }
    bool IsReady() const { return ready; }
    Vector2 SurfaceUp() const { return up; }
    int FootCount() const { return static_cast<int>(feet.size()); }
    float SurfaceHeight() const { return bodyHeight; }
    float BodyRadius() const;
    const Ref<Object>& GetFoot(int index) const { return feet.at(static_cast<size_t>(index)).target; }
    bool IsGround(const Ref<Collider>& collider) const;

    void OnCreate();
    void Update();
    void PhysicsStep();
    void OnDisable();

private:
    struct Surface {
        Vector2 point, normal;
        Ref<Collider> collider;
        float distance = Infinity;
    };

    float U(float value) const { return rigGeometryScale * value; }
    static Vector2 Tangent(Vector2 normal) { return {normal.y, -normal.x}; }   // to the right on a floor
    void KeepInBounds();
    std::string WhatIsWrong() const;

    bool Nearest(Vector2 from, Vector2 forward, Surface& surface);
    bool BodyFree(Vector2 at);
    bool SafeSweep(Vector2 start, Vector2 end, Vector2& safe);
    void BufferWarning();

    void RideSupport(Vector2& at);
    void JumpOff();
    void TryToLand(Vector2& at);
    void Walk(Vector2& at);
    bool Project(Vector2& candidate, Vector2 forward, Surface& surface);
    void Fly(Vector2& at);

    void UpdateFeet(Vector2 position, float angle, float dt);
    void Dangle(Foot& foot, Vector2 hip, float dt);
    void HoldFoot(Foot& foot);
    void SwingFoot(Foot& foot, Vector2 hip, float dt);
    bool WantsStep(const Foot& foot, Vector2 position, Vector2 hip, bool othersSwing) const;
    bool FindFoot(const Foot& foot, Vector2 position, Vector2 hip, Surface& place);
    void ClearFootContacts();
    static void ShowFoot(const Foot& foot, Vector2 at);

    Ref<::Body> body;
    Ref<CircleCollider> circle;
    ContactFilter filter;
    std::array<Ref<Collider>, 32> overlaps;
    std::array<RayHit, 32> rayHits;

    Vector2 up{0, 1};                      // away from the surface
    Vector2 airVelocity;
    Vector2 spawnPosition;
    float spawnAngle = 0;
    float moveInput = 0, externalInput = 0;
    float airLock = 0;
    Ref<Collider> support;
    Vector2 supportLocalBody, lastSupportPoint;   // where it stood on it: in its space, in the world
    bool jumpQueued = false, ready = false, feetInitialized = false, warnedBuffer = false;
    int preferredGroup = 0;
};
