/*
 * Turns motion into what the animator shows. Each Update settles one velocity, measured from the
 * way really gone for a steered character or taken from the path agent, and then checks the
 * ground, since both blends depend on isGrounded. Running, flying and facing follow from the two.
 * The flight pose ticks before FlightBlend and UpdateDirection, which read its velocity. While
 * Stop is set none of this runs; PlayAnimation uses that to keep one clip undisturbed until "Idle"
 * returns.
 */
#include "game/captain/CharacterAnimationController.h"

#include "engine/ai/PathAgent.h"
#include "engine/animation/Animator.h"
#include "engine/animation/Skeleton.h"
#include "engine/data/Log.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/time/Time.h"
#include "game/captain/CharacterFaceController.h"
#include "game/captain/PlayerFlightPose.h"
#include "game/captain/PlayerStateMenager.h"
#include "game/captain/UfoControll.h"
#include "game/combat/guns/PlayerWeapon.h"

DESCRIBE(CharacterAnimationController, SterowanieUfoControlem, Stop, UpdateDirectionB, animator, container, characterCollider,
         GroundcontactFilter2D, GroundCheckDistance, WalkSpeed, RunSpeed, WslizgSpeed, MinFlySpeed, FastFlySpeedFrom, DashEfekt,
         EfektTrail, BoneAim, PozCzegos, GunEfektEasingu, IsGrounded, IsFlying, IsFlyingDashEfekt, GroundSmoke, DashSmoke, OnGroudedTrue,
         OnGroudedFalse, SetKier, WlaczEfektDash, WylaczEfektDash, ZmianaKierunkuSwipu, BedzieStrzlaal, softPlayerFlight, softPlayerFlightStrength)

CharacterAnimationController::CharacterAnimationController() = default;
// Defaulted here and not in the header, because the unique_ptr can delete PlayerFlightPose only
// where its full type is known.
CharacterAnimationController::~CharacterAnimationController() = default;

void CharacterAnimationController::OnEnable() {
    // Without this Stop would stay true, Update would go on returning at once, and a gun hidden
    // for the clip would not come back.
    if (playsOne) StopPlayedAnimAndPlayIdle(hidesGun);   // it was cut off
    // He may have been moved while disabled; measured against the old position, that would look
    // like one very fast frame.
    ResetMeasurement();
    if (playerFlightPose) playerFlightPose->Enable();
}

void CharacterAnimationController::OnDisable() {
    if (FaceController) FaceController->EndWorkReaction();
    if (playerFlightPose) playerFlightPose->Disable();
}

void CharacterAnimationController::Start() {
    ufoControl = object->Get<UfoControll>();
    pathAgent = object->Get<PathAgent>();
    if (!animator) animator = object->GetBelow<Animator>();
    FaceController = CharacterFaceController::GetOrCreate(animator);
    if (!characterCollider) characterCollider = object->Get<Collider>();
    ResetMeasurement();
    MakeFlightPose();
    // Listeners get the side once at the start, 0 if nothing has turned him yet.
    SetKier.Raise(KiernkTempT);
}

// Only a player with a skeleton below him gets a pose. It is enabled here because an OnEnable
// before Start found none to enable.
void CharacterAnimationController::MakeFlightPose() {
    Ref<PlayerStateMenager> state = object->Get<PlayerStateMenager>();
    Ref<Skeleton> figure = object->GetBelow<Skeleton>();
    if (!state || !state->isPlayer || !figure) return;
    playerFlightPose = std::make_unique<PlayerFlightPose>(*this, state, figure);
    playerFlightPose->Enable();
}

bool CharacterAnimationController::AllowsSoftFlight() const {
    return softPlayerFlight && softPlayerFlightStrength > 0 && ActiveAndEnabled() && !Stop && !isGrounded && UpdateDirectionB &&
           SterowanieUfoControlem && ufoControl && !ufoControl->WylaczSterowanie;
}

bool CharacterAnimationController::UsesSoftFlight() const { return playerFlightPose && playerFlightPose->IsActive(); }

// Clearing the flag makes the next frame fall back on the told velocity, and the time far in the
// past means that no old measurement is held over.
void CharacterAnimationController::ResetMeasurement() {
    previousAnimationPosition = object->Position().XY();
    hasPreviousAnimationPosition = false;
    lastMeasuredMovementVelocity = {};
    lastMeasuredMovementTime = -1e9;
}

void CharacterAnimationController::Update() {
    if (Stop || !animator) return;
    if (SterowanieUfoControlem) VelocityObj = ControlledVelocity();
    else VelocityObj = pathAgent && pathAgent->ActiveAndEnabled() ? pathAgent->Velocity() : Vector2();
    VelocitySmoth = SmoothDamp(VelocitySmoth, VelocityObj, velocitySmoothRef, 0.1f, Time::Delta());
    speed = VelocityObj.Length();

    CheckGround();
    animator->SetBool("Grounded", isGrounded);
    animator->SetBool("IdleFly", !isGrounded);
    MovementBlend();
    if (playerFlightPose) playerFlightPose->Tick(VelocityObj, MinFlySpeed, FastFlySpeedFrom, Time::Delta());
    if (!isGrounded) FlightBlend();
    if (UpdateDirectionB) UpdateDirection();
}

// The way he really went counts; what he was told only in frames between two steps. Whom a wall stops doesn't lean into it.
Vector2 CharacterAnimationController::ControlledVelocity() {
    Vector2 told = ufoControl ? ufoControl->MyVelocity.XY() : Vector2();
    Vector2 now = object->Position().XY();
    // The new position is stored even when the told velocity is returned below, so the next frame
    // measures only its own way.
    Vector2 way = now - std::exchange(previousAnimationPosition, now);
    // After a reset there is nothing to compare with, and a frame of almost no length would blow
    // the quotient up.
    if (!std::exchange(hasPreviousAnimationPosition, true) || Time::Delta() <= 1e-4f) return told;
    // The square of 0.001 units; less counts as standing still.
    if (way.LengthSquared() > 1e-6f) {
        lastMeasuredMovementTime = Time::RealNow();
        return lastMeasuredMovementVelocity = way / Time::Delta();
    }
    // Against a wall with 5 units/s told, he still reports 5 for the first 0.1 s without motion,
    // which bridges frames between two steps, and zero after that.
    if (Time::RealNow() - lastMeasuredMovementTime > MovementVelocityHoldTime) return {};
    return told.LengthSquared() > 1e-6f ? told : lastMeasuredMovementVelocity;
}

void CharacterAnimationController::CheckGround() {
    if (!characterCollider) return;
    // From the middle of the body, so that a wall he leans on doesn't count, nor a corner beside his soles.
    constexpr float Inset = 0.05f, Sunk = 0.05f;
    Bounds bounds = characterCollider->GetBounds();
    float left = bounds.Min().x + Inset, right = bounds.Max().x - Inset;
    ContactFilter ground(GroundcontactFilter2D, false);
    IleDotyka = 0;
    for (float x : {left, right, bounds.center.x}) {
        // Each ray starts at half height and reaches GroundCheckDistance below the soles.
        RayHit hit = Physics::Ray({x, bounds.center.y}, {0, -1}, bounds.extents.y + GroundCheckDistance, ground);
        // A hit higher than 0.05 above the lower edge doesn't count: with the soles at 0, ground
        // at 0.04 carries him, a ledge at 0.2 doesn't.
        IleDotyka += hit && hit.point.y <= bounds.Min().y + Sunk;
    }
    // A ladder counts as ground although no ray may touch, so who climbs isn't shown flying.
    const bool climbs = !SterowanieUfoControlem && pathAgent && pathAgent->ActiveAndEnabled() && pathAgent->OnLadder();
    constexpr float OnTwoRungs = 4;   // units/s at which hands and feet stay on them
    animator->SetBool("Climbs", climbs);
    animator->SetFloat("ClimbPace", std::fabs(VelocityObj.y) / OnTwoRungs);
    isGrounded = IleDotyka > 0 || climbs;
    animator->SetBool("NaKrawedzi", IleDotyka == 1);
    // From here on only changes are told. isGrundedTemp starts as false, so who begins in the air
    // announces nothing until he lands.
    if (isGrounded == isGrundedTemp) return;
    isGrundedTemp = isGrounded;
    (isGrounded ? OnGroudedTrue : OnGroudedFalse).Raise();
    IsGrounded.Raise(isGrounded);
    IsFlying.Raise(!isGrounded);
    if (DashEfekt) IsFlyingDashEfekt.Raise(!isGrounded);
    // The smoothed velocity lags behind, so it still holds the fall when the feet touch.
    if (isGrounded && VelocitySmoth.y < -8) GroundSmoke.Raise(true);
}

void CharacterAnimationController::MovementBlend() {
    float pace = isGrounded ? std::fabs(VelocityObj.x) : speed;   // who lands doesn't run
    animator->SetBool("Run", pace >= WalkSpeed);
    // With the default speeds a pace of 4 gives 0, 7 gives 0.5 and 12 gives 1. The min drops the
    // middle step if WslizgSpeed is set below RunSpeed.
    float blend = pace < std::min(RunSpeed, WslizgSpeed) ? 0 : pace < WslizgSpeed ? 0.5f : 1;
    RunBlendSmoth = SmoothDamp(RunBlendSmoth, blend, VelSmoth, 0.1f, Time::Delta());
    animator->SetFloat("RunBlend", RunBlendSmoth);
    constexpr float Jog = 4, Sprint = 8.4f;   // at which the feet of these clips stand still on the ground
    // The divisor reaches Sprint already at a blend of 0.5: a pace of 6 then plays at 6 / 8.4,
    // about 0.71. Standing gives the lower bound of 0.5.
    animator->SetFloat("Pace", Clamp(pace / Lerp(Jog, Sprint, Clamp01(2 * RunBlendSmoth)), 0.5f, 1.5f));
}

void CharacterAnimationController::FlightBlend() {
    bool soft = UsesSoftFlight();
    Vector2 flight = soft ? playerFlightPose->Velocity() : works ? Vector2() : VelocityObj;   // who works stays upright
    float fast = flight.Length(), full = soft ? FastFlySpeedFrom : FastFlySpeedFrom / 2;
    // With the defaults a speed of 3 gives (3 - 1) / (5 - 1) = 0.5, but in soft flight (3 - 1) /
    // (10 - 1), about 0.22. The max keeps the divisor above zero when both speeds are set alike.
    float blend = Clamp01((fast - MinFlySpeed) / std::max(full - MinFlySpeed, 0.01f));
    FlyBlendRightSmoth = SmoothDamp(FlyBlendRightSmoth, blend, FlyRightVelSmoth, 0.2f, Time::Delta());
    animator->SetFloat("FlyRightBlend", FlyBlendRightSmoth < 0.1f ? 0 : FlyBlendRightSmoth);
    Vector2 direction = fast > 1e-5f ? flight / fast : Vector2();
    // Soft flight sets the direction directly; a leftover rate would jerk it when the damping
    // takes over again.
    if (soft) SmothDirVel = {};
    DirSmot = soft ? direction : SmoothDamp(DirSmot, direction, SmothDirVel, 0.1f, Time::Delta());
    animator->SetFloat("FlyBlendX", DirSmot.x);
    animator->SetFloat("FlyBlendY", DirSmot.y);
    animator->SetBool("Backwards", !UpdateDirectionB && DirSmot.x * static_cast<float>(KiernkTempT) < -0.2f);   // he faces whom he shoots at
}

// --- Facing

void CharacterAnimationController::UpdateDirection() {
    float way = UsesSoftFlight() ? playerFlightPose->Velocity().x : VelocityObj.x;
    // Between -0.5 and 0.5 he keeps his side, so slow drifting doesn't flip him to and fro.
    int side = way > 0.5f ? 1 : way < -0.5f ? -1 : KiernkTempT;
    if (side != KiernkTempT) Turn(side);
}

void CharacterAnimationController::Turn(int side) {
    SetKierunek(side);
    SetKier.Raise(side);
}

void CharacterAnimationController::SetKierunek(int side) {
    KiernkTempT = side;
    // Any side but 1 is shown turned by 180 degrees, 0 included.
    if (container) container->SetLocalEulerAngles({0, side == 1 ? 0.0f : 180.0f, 0});
}

void CharacterAnimationController::BedzieStrzlaal(Vector3 Cel) {
    // Who moves sideways this fast keeps the side of his way.
    if (std::fabs(VelocityObj.x) >= 0.5f) return;
    int side = Cel.x < object->Position().x ? -1 : 1;
    if (side != KiernkTempT) Turn(side);
}

void CharacterAnimationController::ZmianaKierunkuSwipu() {
    if (SterowanieUfoControlem && DashEfekt && ufoControl && ufoControl->isSwiping && VelocitySmoth.Length() > 15) DashSmoke.Raise(true);
}

// --- One animation

Ref<PlayerWeapon> CharacterAnimationController::Weapon() {
    if (!PlayerWeaponSkr) PlayerWeaponSkr = object->GetBelow<PlayerWeapon>();
    return PlayerWeaponSkr;
}

void CharacterAnimationController::PlayAnimation(const std::string& KlipName, bool WylaczBron) {
    PlayAnimaEnumE.Stop();
    PlayAnimaEnumE = StartRoutine(PlayAnimaEnum(KlipName, WylaczBron));
}

// The name is taken by value: the routine outlives the call, and a reference could dangle after
// the wait.
Routine CharacterAnimationController::PlayAnimaEnum(std::string clip, bool hideGun) {
    if (hideGun && Weapon()) Weapon()->HideGun();
    Stop = playsOne = true;
    hidesGun = hideGun;
    if (animator) {
        animator->Play(clip, -1, 0);
        co_await Seconds(animator->Current().length);
    }
    StopPlayedAnimAndPlayIdle(hideGun);
}

// Ends a clip both when it has run out and when it is broken off. WylaczBron says that the gun was
// hidden for it and has to come back, so it must match what PlayAnimation was given.
void CharacterAnimationController::StopPlayedAnimAndPlayIdle(bool WylaczBron) {
    PlayAnimaEnumE.Stop();
    if (WylaczBron && Weapon()) Weapon()->HideGunOff();
    if (animator) animator->CrossFadeSeconds("Idle", 0.1f, 0);
    Stop = playsOne = false;
}
