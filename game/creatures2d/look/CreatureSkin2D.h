#pragma once

#include <memory>
#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "game/creatures2d/Creatures2D.h"

class InkMesh2D;
class Material;
class SoftChain2D;

// Draws a creature in ink: one mesh of flat shapes around its bones, with a tail that trails behind. Gives way when the
// creature has a rig of sprites.
class CreatureSkin2D : public Component {
public:
    static constexpr int Order = CreatureOrder::Skin;
    static constexpr Color outline{0.055f, 0.085f, 0.11f, 1};

    CreatureSkin2D();
    ~CreatureSkin2D() override;

    void Initialize(Ref<ProceduralCreature2D> owner, Ref<Material> material);
    void ResetDynamics();
    Vector2 TailRoot(bool visual) const;
    // The piece of the tail behind point `index`; false when there is none.
    bool TryGetTailSegment(int index, float alpha, Vector2& a, Vector2& b) const;

    void PhysicsStep();
    void LateUpdate();
    void OnDisable();

private:
    struct Pencil;   // what the shapes of one frame have in common
    Ref<ProceduralCreature2D> creature;
    Ref<CreatureAim2D> aim;
    Ref<CreatureVisualRig2D> visualRig;
    Ref<Material> skinMaterial;
    std::unique_ptr<InkMesh2D> ink;
    std::unique_ptr<SoftChain2D> tail;
    std::vector<Vector2> tailRender;
    float facingBlend = 1;

    bool DrawsSprites() const;
    bool HasTail() const;
    void DrawOrganic(const Pencil& p);
    void DrawTail(const Pencil& p);
    void DrawLegs(const Pencil& p, bool near, Color fill) const;
    void DrawWings(const Pencil& p) const;
    void DrawBody(const Pencil& p) const;
    void DrawHead(const Pencil& p) const;
    void DrawFeelers(const Pencil& p, Vector2 head, Vector2 forward, Vector2 up) const;
    void DrawDebug(float alpha) const;
};
