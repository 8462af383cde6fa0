#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Component.h"

class ParticleSystem;
class RoomHazards;

// The foam that leaves the extinguisher. Every fire in its cone gets some.
class ShipExtinguisherSpray : public Component {
public:
    Ref<ParticleSystem> system;

    void Initialize(Ref<RoomHazards> owner) { room = owner; }
    void AimAt(Vector3 origin, Vector3 target, float delta);   // turns there over `delta` s; at once the first time
    Vector3 AimPosition() const;                               // a point ahead of it
    void ApplyFoam(float delta);
    void End();                                                // foam that is in the air stays until it has sunk
    void LateUpdate();

private:
    Ref<RoomHazards> room;
    float angle = 0;      // degrees
    float elapsed = 0;    // s since the last foam
    bool aimed = false;
};
