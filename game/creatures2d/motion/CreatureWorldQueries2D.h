#pragma once

#include <array>

#include "engine/physics/Physics.h"
#include "game/creatures2d/Creatures2D.h"

// What creatures ask the world before they move, without running into themselves. Whoever asks keeps an instance of its
// own. More hits than its buffers hold count as "blocked", except for plain rays. Triggers are air.
class CreatureWorldQueries2D {
public:
    int Queries = 0;               // asked so far
    int SaturatedQueries = 0;      // of these, answered with a full buffer

    static ContactFilter Filter(LayerMask mask, bool triggers) { return {mask, triggers}; }
    static bool IsSelf(const Ref<Collider>& collider, const ProceduralCreature2D* owner);
    static bool IsTarget(const Ref<Collider>& collider, const Object* target);

    // The nearest thing on the way that is neither the owner nor the target; both may be none.
    bool Ray(Vector2 from, Vector2 direction, float distance, LayerMask mask, const ProceduralCreature2D* owner,
             bool includeTriggers, RayHit& hit, const Object* ignoredTarget = nullptr);
    bool LineClear(Vector2 from, Vector2 to, LayerMask mask, const ProceduralCreature2D* owner, const Object* target = nullptr);
    // Straight down. Nobody takes another creature's back for ground.
    bool GroundRay(Vector2 from, float distance, LayerMask mask, const ProceduralCreature2D* owner, RayHit& hit);

    // Room for the body at a place, along a way, or for one step of flight.
    bool BodyClear(const ProceduralCreature2D& owner, Vector2 at, LayerMask mask, float margin, float angle);
    bool CorridorClear(const ProceduralCreature2D& owner, Vector2 from, Vector2 to, LayerMask mask, float margin);
    bool FlightStepClear(const ProceduralCreature2D* owner, Vector2 delta, LayerMask mask);
    bool CircleStepClear(const ProceduralCreature2D& owner, Vector2 origin, float radius, Vector2 delta, LayerMask mask, float skin);
    bool PointOccupied(Vector2 point, float radius, LayerMask mask, const ProceduralCreature2D* owner);

    // Where a mech's middle would be, and between which heights it may be.
    struct Stand {
        Vector2 centre;
        bool adjusted = false;     // other than the plain standing height
        float minimumY = -Infinity, maximumY = Infinity;
    };
    bool HasSafeFootingAhead(const ProceduralCreature2D& owner, float direction, LayerMask mask, float lookAhead, Stand& stand);
    bool HasSafeFootingAhead(const ProceduralCreature2D& owner, float direction, LayerMask mask, float lookAhead);
    bool TryMechWalkSurface(const ProceduralCreature2D& owner, float x, float referenceY, LayerMask mask, Stand& stand,
                            bool includeCurrentSupports = false);
    bool FindBank(const ProceduralCreature2D& owner, float x, float y, float offset, LayerMask mask, float minimumNormalY, RayHit& hit);
    bool TryLandingSurface(const ProceduralCreature2D& owner, LayerMask mask, RayHit& hit);

private:
    std::array<RayHit, 32> hits, contactHits;
    std::array<Ref<Collider>, 32> overlaps;
    std::array<Vector2, 10> walkFeet;   // 0-4 on the rear side, 5-9 on the front side

    bool Full(int count);
    bool TryStand(const ProceduralCreature2D& owner, Vector2 on, float slope, float referenceY, LayerMask mask, Stand& stand,
                  bool includeCurrentSupports);
    // Heights between which every planted foot keeps its hold.
    bool SupportBand(const ProceduralCreature2D& owner, float clearance, float& lower, float& upper) const;
    static bool FootholdsDiffer(const ProceduralCreature2D& owner, float height);
};

namespace CreatureLandingEscapeRules2D {
// A move that leads away from something touched, or along it.
bool Separating(Vector2 outward, Vector2 delta, float tolerance);
}
