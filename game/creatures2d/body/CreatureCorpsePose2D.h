#pragma once

#include <array>
#include <vector>

#include "engine/object/Component.h"
#include "engine/physics/Physics.h"
#include "game/creatures2d/Creatures2D.h"
#include "game/creatures2d/body/SurfaceAnchor2D.h"

// Keeps the legs of a dead creature believable: feet rest on the ground with the knee bent away from it, or dangle, and
// nothing sinks in. It poses legs only; the chunks fall by themselves.
class CreatureCorpsePose2D : public Component {
public:
    static constexpr int Order = CreatureOrder::Body;

    float soleClearance = 0.018f;     // for size 1
    float kneeClearance = 0.065f;     // for size 1
    float limbGravity = 0.8f;         // share of the world's gravity
    float airDrag = 2.5f;             // 1/s
    float danglingResponse = 3;       // pull towards the relaxed pose, 1/s²
    bool skipSleepingStaticPose = true;

    bool Active = false;
    int GroundedFeet = 0;
    int QueryCount = 0, ConstrainedKnees = 0, UnsupportedCorrections = 0;   // since the pose began

    void Begin(Ref<ProceduralCreature2D> creature);
    void ResetState();
    void Simulate(float dt);
    bool TrySample(const ProceduralLeg2D& leg, float alpha, bool visual, CreatureLegPose2D& pose) const;

    void OnEnable();
    void OnDisable();

private:
    struct LegState {
        Vector2 contact, previousContact, knee, previousKnee, ankle, previousAnkle;
        Vector2 velocity;             // of a dangling foot
        Vector2 hip, normal{0, 1};
        SurfaceAnchor2D anchor;
        float bend = 1;
    };
    struct Limb;                      // what one step of one leg needs

    Ref<ProceduralCreature2D> owner;
    float age = 0;
    std::vector<LegState> states;
    ContactFilter filter;
    std::array<RayHit, 24> hits;

    bool Resting() const;
    bool TryFloor(float x, float above, float distance, SurfaceAnchor2D& surface);
    Vector2 SweepPoint(Vector2 from, Vector2 to, float radius);
    void StepLeg(const ProceduralLeg2D& leg, LegState& state, float dt);
    bool KeepRest(const Limb& limb, LegState& state) const;
    bool Dangle(const Limb& limb, LegState& state, float dt, Vector2& contact);
    bool FitToGround(const Limb& limb, LegState& state, Vector2 contact);
    void Hang(const Limb& limb, LegState& state, Vector2 contact);
    void KeepKneeOut(const Limb& limb, LegState& state);
};

namespace CreatureCorpseMath2D {

float Clearance(Vector2 point, Vector2 planePoint, Vector2 normal);
// Moves a foot along its plane until the leg reaches it with the knee clear of the plane. False: there is no such place.
bool FitContactToPlane(Vector2 hip, Vector2 contact, Vector2 normal, float upper, float lower, float ankleLift, float side,
                       float kneeClearance, Vector2& adjusted, Vector2& knee, Vector2& ankle, float& bend);

}
