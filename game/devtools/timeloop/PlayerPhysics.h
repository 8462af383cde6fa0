#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "engine/physics/Physics.h"

class AnimSkrypt;
class Collider;
class FixedJoint;
class SoundSource;

namespace PlayerSkrypt {

class Player;

// Feels with short rays what the hero touches, and what follows from it: he walks, slides, sticks to walls, climbs over
// their edge and hangs from ceilings.
class PlayerPhysics : public Component {
public:
    Ref<Player> PlayerSkr;
    Ref<AnimSkrypt> AnimSkr;
    Ref<Object> Kontener;                        // what is seen of him; it leans
    LayerMask MaskaGround, MaskaScian;           // what he stands on; what he climbs and hangs from
    float WalkSpeed = 15;                        // units/s; above it he slides
    Ref<SoundSource> AudioSFriction;             // a loop, heard while he slides

    bool mOnGround = false, mOnWall = false;
    bool NaSuficie = false;                      // he hangs from the ceiling
    bool NaKrawedzi = false;                     // one foot stands over the edge
    bool SlizgamSie = false;                     // he slides

    void WallMove(bool up);                      // a quarter of a second up or down the wall
    void LetGo();                                // of whatever he holds

    void Start();
    void Update();
    void PhysicsStep();
    void OnEnable();

private:
    RayHit Feel(Vector2 from, Vector2 way, float length, LayerMask layers) const;
    void RecalcBounds();
    Vector2 GetBottomCenter() const;
    Vector2 GetUpCenter() const;
    void ResetParametry();
    void UpdateWallInfo();
    void UpdateSufitInfo();
    void UpdateGroundInfo();
    void HitWall(bool onRightSide, float Angle);
    void HitSufit(const RayHit& Hit);
    void HitGround(bool JednaNoga);
    void Edge(bool on);
    void Walk(float speed);
    void ClimbOver();
    void StopWallMove();

    Ref<Collider> MyCollider;
    Ref<FixedJoint> FixJont;                     // holds him at a ceiling
    float mCharacterHeight = 0, mCharacterWidth = 0;
    float SpedWalT = 0;                          // how hard he runs, 0 to 10
    float jakDlugoWSlizgu = 0;
    int KierunekOnWall = 0;                      // -1 down, 1 up
    float SpeedWallClimb = 0;
    bool WallJump = false, BylWallJump = false;  // he moves on a wall; he began to climb one
    float TimeWallJump = 0;
    bool WspinaniesieNaKraweczi = false;         // he climbs over an edge
    float TimeWspianie = 0;
    float TimeWhenLastChangeKier = 1;            // s since a wall turned him back
    float lean = 0, AngleSm = 0, VSm = 0;        // degrees; what it is on its way to, where it is
};

// A floor that lets heroes pass from below.
class OneSidedFloor : public Component {
public:
    LayerMask Heroes;
    void PhysicsStep();
};

}
