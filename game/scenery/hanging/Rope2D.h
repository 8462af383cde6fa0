#pragma once

#include <string>
#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Matrix.h"
#include "engine/object/Component.h"
#include "engine/object/Describe.h"
#include "engine/object/Event.h"

class Camera;
class Collider;
class EfektRozw;
class LineRenderer;
class Material;

// A rope to look at: a chain of points that swings at 30 steps a second, drawn as a line. It pushes nothing, but lets
// itself be pushed aside. It rests while no camera sees it.
class Rope2D : public Component {
public:
    static constexpr int Order = 10000;          // after whatever carries it has moved
    static constexpr bool OnlyOne = true;
    static constexpr float Step = 0.033333335f;  // s
    using Needs = Types<LineRenderer>;

    // Points and lengths are in the rope's own space unless it says "world".
    Vector3 StartPoint, EndPoint{1, 0, 0};
    bool PinEnd = true;                          // off: the end hangs free
    Ref<Object> StartAnchor, EndAnchor;          // followed, if set
    float AnchorMotionInfluence = 0.85f;         // 0 to 1: how much it lags behind its anchors
    float AnchorTeleportDistance = 2;            // world; a longer jump builds the rope anew. 0: never
    float Length = 2;
    int PointCount = 18;                         // 4 to 48
    int ConstraintIterations = 8;                // 2 to 20; more are stiffer
    float Damping = 0.97f;                       // of the speed, each step
    Vector2 Gravity{0, -9.81f};                  // world units/s²
    float ContactRadius = 0.035f;
    Ref<Camera> SimulationCamera;                // who must see it; none: the main camera
    bool SimulationEnabled = true;

    float SwayAcceleration = 0;                  // units/s² to the side
    float SwayFrequency = 0;                     // a second
    float SwayPhase = 0;                         // radians
    float TransformMotionInfluence = 0;          // like that of anchors, when it has none
    float MaxTransformMotionPerFrame = 1;        // world units that it lags behind at most; 0: no limit

    Event<Vector3> Contacted;                    // world; the first point that was pushed in a step

    bool IsSimulating() const { return simulating; }
    int SimulationSteps() const { return steps; }
    Vector3 CurrentEndWorldPosition() const;

    void ResetRope();                            // builds it anew from the settings
    void BeginRetraction();
    void SetRetractionProgress(float progress);  // 0 to 1: all of it at the start
    void AddImpulse(Vector3 worldPoint, Vector2 velocity, float radius);
    void SetInteractors(std::vector<Ref<Collider>> colliders) { interactors = std::move(colliders); }
    const std::vector<Vector3>& Points() const { return positions; }

    void OnEnable();
    void OnDisable();
    void Start();
    void LateUpdate();

private:
    bool Pinned(size_t point) const { return point == 0 || (PinEnd && point + 1 == positions.size()); }
    bool HasAnchor() const { return StartAnchor || EndAnchor; }
    void FollowAnchors();
    void SampleAnchors();
    bool AnchorsJumped();
    void PinEnds();
    bool CarryAlong();
    void Simulate();
    void Touch();
    bool Seen();
    void Rest();
    void Show();

    std::vector<Vector3> positions, previous, retractionStart;
    std::vector<Ref<Collider>> interactors;
    Ref<LineRenderer> line;
    float spacing = 0, accumulator = 0;
    Matrix lastPlace;
    Vector3 lastStartWorld, lastEndWorld, lastScale;
    bool hasTransformSample = false, anchorSample = false, resetOnResume = false, simulating = false;
    int steps = 0;
};

// One block of settings for a cable that hangs about: with a free end that may spark, or between two points.
class ConfigurableHangingCable : public Component {
public:
    static constexpr bool OnlyOne = true;
    using Needs = Types<LineRenderer, Rope2D>;
    enum class AttachmentMode { OneEndFree = 0, TwoEndsPinned = 1 };

    AttachmentMode Mode = AttachmentMode::OneEndFree;
    Vector3 StartPoint, EndPoint{1.5f, 0, 0};
    float Length = 2;
    int PointCount = 16, ConstraintIterations = 5;
    float Damping = 0.97f;
    Vector2 Gravity{0, -9.81f};
    Ref<Material> CableMaterial;
    Color StartColor{0.16f, 0.18f, 0.2f, 1}, EndColor{0.07f, 0.08f, 0.09f, 1};
    float Width = 0.04f;
    int CapVertices = 2, CornerVertices = 1;
    int ObjectLayer = 0;
    std::string SortingLayerName = "Default";
    int SortingOrder = 0;
    float SwayStrength = 0.55f, SwayFrequency = 0.35f;
    bool RandomizeSwayPhase = true;
    float MountMotionInfluence = 0.85f, MaxMountMotionPerFrame = 1.25f;
    bool PlayEndEffect = false;
    Ref<EfektRozw> EndEffect;
    Vector2 EndEffectInterval{0.6f, 1.2f};       // s, from and to
    Ref<Camera> SimulationCamera;

    Ref<Rope2D> Rope() const { return rope; }
    Vector3 CurrentFreeEndWorldPosition() const;
    void ApplySettingsAndReset();

    void OnCreate();
    void OnEnable() { ApplySettingsAndReset(); }
    void OnDisable();
    void Update();

private:
    void Normalise();
    void RollNextEffect();
    Ref<Rope2D> rope;
    Ref<LineRenderer> line;
    float nextEffect = 0;                        // s
};

// Keeps a cable equally thick, and its pattern equally long, however its object is scaled.
class MechCableAppearance : public Component {
public:
    static constexpr int Order = 9000;
    using Needs = Types<LineRenderer>;
    float Width = 0.065f, TileLength = 0.26f;    // world units at scale 1
    void OnEnable();
    void LateUpdate() { OnEnable(); }

private:
    Ref<LineRenderer> line;
};
