#pragma once

#include "engine/math/Color.h"
#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "engine/object/Describe.h"

class Material;
class Mesh;
class MeshRenderer;
class MobileFlagMotion;

// A flag on a pole. All waving happens in its shader, which gets four values from here.
class MobileFlag2D : public Component {
public:
    static constexpr bool OnlyOne = true;
    using Needs = Types<MeshRenderer>;

    Ref<Material> flagMaterial;
    bool includePole = true;
    float windStrength = 0.75f;    // 0 to 2
    float windSpeed = 4.5f;        // 0 to 12
    float frequency = 5.5f;        // 0.5 to 10
    float flutter = 0.25f;         // 0 to 0.5
    float bend = 0;                // -0.18 to 0.18
    float phase = 0;
    bool randomizePhase = true;    // no two flags wave alike
    Color tint;
    int sortingLayerID = 0, orderInLayer = 0;

    float WindStrength() const { return windStrength; }
    void SetWindStrength(float value);
    Ref<MeshRenderer> FlagRenderer() const { return cachedRenderer; }

    void ApplySettings();
    // How the cloth answers its carrier. Directions: 1 streams along the flag's x axis, -1 the other way.
    void SetMotionResponse(float windBoost, float verticalBend);
    void SetDirectionalResponse(float nearDirection, float tailDirection, float verticalOffset, float fold, float windBoost);
    void ClearMotionResponse();
    float MotionWind() const { return motionWind; }
    float MotionBend() const { return motionBend; }
    Vector4 DirectionalResponse() const { return directionalResponse; }

    void OnEnable();
    void OnDestroy();
    void OnSeen();
    void OnUnseen();

private:
    Ref<MeshRenderer> cachedRenderer;
    Ref<Mesh> fallbackMesh;
    float motionWind = 0, motionBend = 0;
    Vector4 directionalResponse{1, 1, 0, 0};
};

// The flag's mesh: cloth of 7 by 3 corners, with or without its pole.
struct MobileFlagMesh {
    static constexpr int Columns = 7, Rows = 3;
    static constexpr float Width = 2, ClothHeight = 1.5420561f, PoleHeight = 1.8224299f;
    static Ref<Mesh> Create(bool includePole);
};

// A damped spring, solved exactly: stable however long a step is.
struct MobileFlagSpring {
    float Position = 0, Velocity = 0;

    void Reset(float position) { *this = {position, 0}; }
    void Step(float target, float angularFrequency, float damping, float dt);
    void Limit(float minimum, float maximum);
};

// Lets the cloth answer the movement of whoever carries it.
class MobileFlagMotion : public Component {
public:
    static constexpr int Order = 10000;   // after the carrier has moved
    static constexpr bool OnlyOne = true;
    using Needs = Types<MobileFlag2D>;

    Ref<Object> movementSource;           // none: the flag itself
    float movementInfluence = 1;
    Vector2 localWind{0.45f, 0};
    bool allowDirectionFlip = true;       // the cloth may swing to the pole's other side
    float verticalInfluence = 0.1f;
    float rotationInfluence = 0.35f;
    float smoothingTime = 0.22f;          // s, 0.1 to 0.7
    float damping = 0.58f;                // 0.2 to 0.95
    float inertia = 0.35f;
    float speedInfluence = 0.1f;
    float accelerationInfluence = 0.008f;
    float sampleRate = 60;                // 15 to 60 a second
    bool sleepOffscreen = true;
    float teleportDistance = 4;           // world units; a longer jump is no movement

    bool IsSleeping() const { return visibilitySuspended; }
    float TailDirection() const { return tipDirection.Position; }
    Vector3 MeasuredWorldVelocity() const { return filteredVelocity; }
    void SetMovementSource(Ref<Object> source);
    void SetSleepOffscreen(bool on);

    void ResetMotion();                   // after its carrier was mirrored, moved away or rebuilt
    void AddImpulse(float strength);
    void AddImpulse(Vector2 worldImpulse);

    void SuspendForVisibility();          // the flag's side
    void ResumeForVisibility();

    void OnEnable();
    void OnDisable();
    void LateUpdate();

private:
    Object& Source() const;
    bool FlagIsSeen() const;
    bool CanReceiveImpulse() const;
    void RestartSampling();
    void ApplyResponse();
    void Axes(Vector3& right, Vector3& up) const;

    Ref<MobileFlag2D> flag;
    Ref<Object> sampledSource;
    Vector3 lastPosition, filteredVelocity, lastRight, lastUp;
    MobileFlagSpring nearDirection, tipDirection, verticalBend;
    float elapsed = 0, flutterBoost = 0, flutterImpulse = 0, preferredSide = 1;
    bool hasVelocity = false, visibilitySuspended = false, initialized = false;
};
