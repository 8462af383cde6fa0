#pragma once

#include <vector>

#include "engine/object/Component.h"
#include "game/creatures2d/body/CreatureSignal2D.h"

class CapsuleCollider;

// A capsule over one part of a creature. The game's damage code finds it by physics questions and tells it of hits.
class CreatureHitbox2D : public Component {
public:
    CreaturePartKind2D part = CreaturePartKind2D::Body;
    int index = 0;                          // of the leg
    Ref<CreatureImpactReceiver2D> receiver; // none: the one above it
    Ref<CapsuleCollider> shape;             // none: the one on its object
    bool autoFit = true;                    // sized to the part, times the multiplier
    Vector2 sizeMultiplier{1, 1};
    Vector2 localOffset;                    // along the part and across it, at size 1
    float angleOffset = 0;                  // degrees
    Vector2 manualSize{0.5f, 0.25f};        // at size 1

    bool IsActive() const;
    bool ApplyImpact(Vector2 point, Vector2 impulse, int64_t attackId);
    void Bind();
    void Pose(Vector2 center, Vector2 forward, float facing, Vector2 fitSize, float scale, bool active);

    void OnCreate() { Bind(); }
    void OnDisable();
};

// Keeps the capsules of a creature on its moving parts.
class CreatureHitboxRig2D : public Component {
public:
    static constexpr int Order = CreatureOrder::Hitboxes;

    Ref<Body> proxyBody;                    // carries the capsules through the physics world
    std::vector<Ref<CreatureHitbox2D>> hitboxes;

    void Rebind();
    void UpdatePhysicsPose();

    void OnCreate() { Rebind(); }
    void OnEnable();
    void PhysicsStep();
    void OnDisable();

private:
    int steps = 0;
    Ref<ProceduralCreature2D> creature;
};
