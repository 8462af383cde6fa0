#pragma once

#include <memory>
#include <string>

#include "engine/math/Vector.h"
#include "engine/object/AuthoredEvent.h"
#include "engine/object/Component.h"
#include "engine/physics/Layers.h"

class Animator;
class CharacterFaceController;
class Collider;
class PathAgent;
class PlayerFlightPose;
class PlayerWeapon;
class UfoControll;

// Shows how a character moves: measures the speed, looks for ground under the feet, and from that drives the animator's
// parameters and the side the character faces. Speeds are world units a second.
class CharacterAnimationController : public Component {
public:
    static constexpr float FeetBelow = 1.15f;                // the middle of the body, where its object stands
    static constexpr float MovementVelocityHoldTime = 0.1f;   // s a measured velocity outlives a frame without motion

    bool SterowanieUfoControlem = true;   // steered by the player; else led by a path agent
    bool Stop = false;                    // others own the animator now
    bool UpdateDirectionB = true;         // turns where the character goes
    Ref<Animator> animator;               // the first one below
    Ref<Object> container;                // what is turned to the other side
    Ref<Collider> characterCollider;      // its bounds are where the feet are
    LayerMask GroundcontactFilter2D;      // what counts as ground
    float GroundCheckDistance = 0.1f;
    float WalkSpeed = 2, RunSpeed = 5, WslizgSpeed = 10;
    float MinFlySpeed = 1, FastFlySpeedFrom = 10;
    bool DashEfekt = true;
    bool softPlayerFlight = true;         // the captain bends where he flies
    float softPlayerFlightStrength = 1;

    Vector2 VelocityObj;                  // of this frame
    Vector2 VelocitySmoth;
    float speed = 0;
    bool isGrounded = false;
    int IleDotyka = 0;                    // how many of the three rays down from the feet touch
    int KiernkTempT = 0;                  // 1 looks right, -1 left; 0 has not turned yet

    // What others hang on or switch.
    Ref<Object> EfektTrail, BoneAim, PozCzegos, GunEfektEasingu;

    AuthoredEvent<bool> IsGrounded, IsFlying, IsFlyingDashEfekt, GroundSmoke, DashSmoke;
    AuthoredEvent<> OnGroudedTrue, OnGroudedFalse;
    AuthoredEvent<int> SetKier;

    Ref<CharacterFaceController> FaceController;

    CharacterAnimationController();
    ~CharacterAnimationController();

    bool IsCurrentlyGrounded() const { return isGrounded; }
    bool AllowsSoftFlight() const;        // he floats, and nobody else moves him or plays animations
    bool UsesSoftFlight() const;
    int Kierunek() const { return KiernkTempT; }
    void Turn(int side);                  // and tells
    void SetKierunek(int side);           // without telling
    void BedzieStrzlaal(Vector3 Cel);     // turns towards it, unless he walks
    void ZmianaKierunkuSwipu();           // a fast swipe turned
    void WlaczEfektDashPoSekundzie() { CallLater("WlaczEfektDash", 0.1f); }
    void WylaczEfektDashPoSekundzie() { CallLater("WylaczEfektDash", 0.1f); }
    void WlaczEfektDash() { DashEfekt = true; }
    void WylaczEfektDash() {
        DashEfekt = false;
        IsFlyingDashEfekt.Raise(false);
    }
    void WorksHere(bool on) {             // others turn him meanwhile, and he draws nothing behind him
        works = on;
        UpdateDirectionB = !on;
        on ? WylaczEfektDashPoSekundzie() : WlaczEfektDashPoSekundzie();
    }

    // One state of the animator, once; then "Idle" again. Without the gun in his hands if wanted.
    void PlayAnimation(const std::string& KlipName, bool WylaczBron);
    void StopPlayedAnimAndPlayIdle(bool WylaczBron);
    void StopAnimaEnumF() {   // `Stop` stays as it is
        PlayAnimaEnumE.Stop();
        playsOne = false;
    }

    void OnEnable();
    void Start();
    void Update();
    void OnDisable();

private:
    void ResetMeasurement();
    void MakeFlightPose();
    Vector2 ControlledVelocity();
    void CheckGround();
    void MovementBlend();
    void FlightBlend();
    void UpdateDirection();
    Ref<PlayerWeapon> Weapon();
    Routine PlayAnimaEnum(std::string clip, bool hideGun);

    std::unique_ptr<PlayerFlightPose> playerFlightPose;   // the captain's; none for others
    Ref<PathAgent> pathAgent;
    Ref<UfoControll> ufoControl;
    Ref<PlayerWeapon> PlayerWeaponSkr;
    RoutineHandle PlayAnimaEnumE;
    bool works = false;
    bool playsOne = false, hidesGun = false;   // one animation, without his gun
    bool isGrundedTemp = false;           // as last announced
    Vector2 velocitySmoothRef;
    Vector2 previousAnimationPosition, lastMeasuredMovementVelocity;
    bool hasPreviousAnimationPosition = false;
    double lastMeasuredMovementTime = -1e9;
    float RunBlendSmoth = 0, VelSmoth = 0, FlyBlendRightSmoth = 0, FlyRightVelSmoth = 0;
    Vector2 DirSmot, SmothDirVel;
};
