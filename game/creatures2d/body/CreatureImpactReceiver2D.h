#pragma once

#include <array>

#include "engine/object/Component.h"
#include "engine/object/Event.h"
#include "game/creatures2d/body/CreatureSignal2D.h"

// Makes a creature feel its hits: they push the chunks, stagger it, tear feet off the ground and shake the head. Damage
// is the game's business.
class CreatureImpactReceiver2D : public Component {
public:
    static constexpr int Order = CreatureOrder::Body;

    float impulseMultiplier = 1;
    float maximumDeltaSpeed = 9;          // all hits of one step together change the speed this much at most
    float maximumAngularDelta = 7;        // the same for turning, radians/s
    float recoverySeconds = 0.38f;        // from full stagger, at size 1
    float fullStaggerDeltaSpeed = 3;
    float minimumDrive = 0.12f, minimumStability = 0.18f;   // what a full stagger leaves
    float legReleaseDeltaSpeed = 1.1f;    // a hit on a leg this hard tears it off the ground
    float allFeetReleaseDeltaSpeed = 5;
    float legReleaseSeconds = 0.24f;
    float headSpringFrequency = 18;
    float headResponse = 0.6f;
    float maximumHeadShift = 0.35f;       // head diameters
    float maximumHeadAngle = 20;          // degrees
    float duplicateWindow = 0.5f;         // s in which the same attack counts once

    Event<const CreatureImpact2D&> ImpactApplied;
    float Stagger = 0;                    // 0 to 1
    int AppliedCount = 0, RejectedCount = 0;
    CreatureImpact2D LastImpact;

    // The hit counts in the next physics step. False: refused.
    bool ApplyImpact(const CreatureImpact2D& hit);
    bool ApplyImpact(CreaturePartKind2D part, int index, Vector2 point, Vector2 impulse, int64_t attackId);
    void Simulate(float dt);
    void ResetReactions();

    int PendingCount() const { return pendingCount; }
    float DriveFactor() const { return Lerp(1, minimumDrive, Stagger); }
    float StabilityFactor() const { return Lerp(1, minimumStability, Stagger); }
    Vector2 HeadShift(bool interpolate) const;
    float HeadAngle(bool interpolate) const;              // degrees
    Vector2 LegKick(int leg) const;

    void OnEnable();
    void OnDisable();

private:
    static constexpr int MostPending = 16;
    Ref<ProceduralCreature2D> creature;
    Ref<CreatureFeedbackBridge2D> feedback;
    std::array<CreatureImpact2D, MostPending> pending, processing;
    int pendingCount = 0;
    std::array<int64_t, 64> seenIds{};
    std::array<float, 64> seenTime{};
    size_t seenCursor = 0;
    int resetVersion = 0;
    std::array<Vector2, 8> legKick{};
    Vector2 headShift, headVelocity, previousHeadShift;
    Vector2 headTilt, headTiltVelocity, previousHeadTilt;   // degrees, in x

    struct Budget {
        float push, turn;
    };
    bool Repeated(int64_t attackId);
    void Apply(CreatureImpact2D hit, Budget& budget);
    void React(const CreatureImpact2D& hit, float speed);
};

namespace CreatureImpactMath2D {

inline float Cross(Vector2 a, Vector2 b) { return ::Cross(a, b); }
// Shares an impulse between the two chunks so that it pushes and turns the pair as it would one body.
void Split(Vector2 rear, Vector2 front, float rearMass, float frontMass, Vector2 hit, Vector2 impulse,
           float maxAngularDelta, Vector2& rearImpulse, Vector2& frontImpulse);
// One exact step of a critically damped spring towards zero.
void Spring(Vector2& x, Vector2& velocity, float frequency, float dt);

}
