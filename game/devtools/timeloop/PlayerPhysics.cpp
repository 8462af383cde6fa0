/*
 * Moves the hero by contact. Each physics step probes with rays for walls, then a ceiling, then
 * ground, and turns what they hit into speeds, forces, animator flags and a lean, which Update
 * smooths into the visible tilt. The order matters: the later probes read the mOnWall that the
 * wall probe has just set, while the wall probe reads mOnGround from the step before. WallMove and
 * LetGo change this state from outside. A second component lets heroes through a floor from below.
 */
#include "game/devtools/timeloop/PlayerPhysics.h"

#include <array>
#include <utility>

#include "engine/animation/Animator.h"
#include "engine/audio/SoundSource.h"
#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Joint.h"
#include "engine/time/Time.h"
#include "game/captain/HeroComponents.h"
#include "game/devtools/timeloop/Player.h"

DESCRIBE(PlayerSkrypt::PlayerPhysics, PlayerSkr, AnimSkr, Kontener, MaskaGround, MaskaScian, WalkSpeed, AudioSFriction)
DESCRIBE(PlayerSkrypt::OneSidedFloor, Heroes)

namespace PlayerSkrypt {

void PlayerPhysics::OnEnable() {
    if (MyCollider) ResetParametry();
}

void PlayerPhysics::Start() {
    MyCollider = object->Get<Collider>();
    RecalcBounds();
}

// Called only from Start: width and height stay as measured there, while GetBottomCenter and
// GetUpCenter take the collider's current centre.
void PlayerPhysics::RecalcBounds() {
    const Vector2 size = MyCollider->GetBounds().Size().XY();
    mCharacterWidth = size.x;
    mCharacterHeight = size.y;
}

Vector2 PlayerPhysics::GetBottomCenter() const { return MyCollider->GetBounds().center.XY() - Vector2(0, mCharacterHeight / 2); }
Vector2 PlayerPhysics::GetUpCenter() const { return MyCollider->GetBounds().center.XY() + Vector2(0, mCharacterHeight / 2); }

void PlayerPhysics::ResetParametry() {
    mOnGround = mOnWall = false;
    for (const char* one : {"Grounded", "OnWall", "Wslizg", "NaLinie"}) AnimSkr->Anim->SetBool(one, false);
}

// In flight he leans along his way, up with his head and down with his feet first; else as what he touches wants it.
void PlayerPhysics::Update() {
    constexpr float Smooth = 0.1f;
    const Animator::StateInfo state = AnimSkr->Anim->Current();
    const Vector2 velocity = PlayerSkr->Rig->Velocity();
    // Flying straight up gives 90 - 90 = 0 and falling straight down -90 + 90 = 0, so either way
    // he is upright.
    const float wanted = state.Is("JumpStart") ? AngleOf(velocity) - 90 : state.Is("JumpDown") ? AngleOf(velocity) + 90 : lean;
    AngleSm = SmoothDampAngle(AngleSm, wanted, VSm, Smooth, Time::Delta());
    Kontener->SetAngle(AngleSm);
    AnimSkr->Anim->SetBool("JumpUp", !mOnGround && velocity.y > 0);
    TimeWhenLastChangeKier += Time::Delta();
}

void PlayerPhysics::PhysicsStep() {
    if (!MyCollider) return;
    lean = 0;
    UpdateWallInfo();
    UpdateSufitInfo();
    UpdateGroundInfo();
}

// Not what he is in the middle of, as on his way up through a floor.
RayHit PlayerPhysics::Feel(Vector2 from, Vector2 way, float length, LayerMask layers) const {
    const RayHit hit = Physics::Ray(from, way, length, ContactFilter(layers, false));
    // A hit at distance 0, as from a start inside a collider, comes back as an empty RayHit, which
    // callers take for no hit.
    return hit.distance > 0 ? hit : RayHit();
}

// --- Walls ------------------------------------------------------------------------------------------------------------

void PlayerPhysics::UpdateWallInfo() {
    const Vector2 foot = GetBottomCenter();
    const float reach = mCharacterWidth / 2 + 0.1f;
    for (const float side : {1.0f, -1.0f}) {
        const RayHit low = Feel(foot + Vector2(0, 0.2f * mCharacterHeight), {side, 0}, reach, MaskaScian);
        const RayHit high = Feel(foot + Vector2(0, 0.8f * mCharacterHeight), {side, 0}, reach, MaskaScian);
        // Both heights must hit, so a low step is no wall. The right side goes first and returns,
        // so between two walls the left one is ignored. A vertical wall gives 90 - 90 = 0, no
        // lean.
        if (low && high) return HitWall(side > 0, AngleOf(high.point - low.point) - 90);
    }
    if (std::exchange(mOnWall, false)) {
        StopWallMove();
        TimeWallJump = 0;
        AnimSkr->Anim->SetBool("OnWall", false);
    }
    // StopWallMove leaves BylWallJump set, so a climb leads over the edge even if its quarter
    // second ran out before the wall did.
    if (BylWallJump && !mOnGround) {
        BylWallJump = false;
        WspinaniesieNaKraweczi = true;
        TimeWspianie = TimeWallJump = 0;
    }
    if (WspinaniesieNaKraweczi) ClimbOver();
}

void PlayerPhysics::StopWallMove() {
    WallJump = false;
    KierunekOnWall = 0;
    SpeedWallClimb = 0;
}

void PlayerPhysics::ClimbOver() {
    constexpr float Lasts = 0.25f;
    WallJump = false;
    TimeWspianie += Time::FixedStep();
    const float forward = 2 * static_cast<float>(PlayerSkr->Kierunek());
    // 0.25 s at 8 lifts him about 2 units and carries him half a unit forward; then one gentler
    // speed is set, unless he has just jumped.
    if (TimeWspianie < Lasts) return PlayerSkr->Rig->SetVelocity({forward, 8});
    WspinaniesieNaKraweczi = false;
    if (!PlayerSkr->bylSkok) PlayerSkr->Rig->SetVelocity({forward, 1});
}

void PlayerPhysics::HitWall(bool onRightSide, float Angle) {
    constexpr float Back = 3, Pause = 0.5f, Lasts = 0.25f;
    Body& body = *PlayerSkr->Rig;
    const int side = onRightSide ? 1 : -1;
    if (!PlayerSkr->NaLinie) lean = Angle;
    if (mOnGround && PlayerSkr->SpeedWalk > 0 && PlayerSkr->Kierunek() == side) {   // he turns back
        PlayerSkr->SetKierunek(-side);
        if (!PlayerSkr->BlokujSterowanie) PlayerSkr->KierunekWalk = -side;
        body.SetVelocity({-Back * static_cast<float>(side), body.Velocity().y});
        // Starts the half second in which a wall met in the air doesn't hold him.
        TimeWhenLastChangeKier = 0;
        return;
    }
    if (mOnGround || TimeWhenLastChangeKier <= Pause) return;
    if (!std::exchange(mOnWall, true)) {
        AnimSkr->Anim->SetBool("OnWall", true);
        PlayerSkr->SetKierunek(side);
    }
    // Overwrites his speed each step, so without a WallMove he hangs still against gravity. During
    // one he goes 12 up or 10 down and, from its second step on, is pressed to the wall at 5. A
    // fresh jump is exempt, or its speed would be lost here.
    if (!PlayerSkr->bylSkok) body.SetVelocity({TimeWallJump > 0 ? 5.0f * static_cast<float>(side) : 0, SpeedWallClimb * static_cast<float>(KierunekOnWall)});
    if (!WallJump) return;
    TimeWallJump += Time::FixedStep();
    if (TimeWallJump >= Lasts) StopWallMove();
}

// Only sets the state from which HitWall makes speed. In a quarter second 12 gives about 3 units
// up, 10 about 2.5 down; a call during a move starts the time anew.
void PlayerPhysics::WallMove(bool up) {
    TimeWallJump = 0;
    WallJump = true;
    BylWallJump |= up;
    KierunekOnWall = up ? 1 : -1;
    SpeedWallClimb = up ? 12 : 10;
    if (up) AnimSkr->Anim->CrossFade("WallClimb", 0.01f, 0);
}

// --- Ceilings ---------------------------------------------------------------------------------------------------------

void PlayerPhysics::UpdateSufitInfo() {
    constexpr float Reach = 0.2f;
    const RayHit above = Feel(GetUpCenter(), {0, 1}, Reach, MaskaScian);
    if (!above) {
        if (std::exchange(NaSuficie, false)) AnimSkr->Anim->SetBool("NaSuficie", false);
    } else if (!PlayerSkr->bylSkok && PlayerSkr->BedeChwytSufit && !mOnWall) {
        HitSufit(above);
    }
}

void PlayerPhysics::HitSufit(const RayHit& Hit) {
    if (std::exchange(NaSuficie, true)) return;
    AnimSkr->Anim->SetBool("NaSuficie", true);
    // The joint can outlast NaSuficie, which UpdateSufitInfo clears by itself, so a second one
    // isn't added.
    if (FixJont) return;
    FixJont = object->Add<FixedJoint>();
    FixJont->connected = Hit.body;
}

void PlayerPhysics::LetGo() {
    // Otherwise UpdateWallInfo would take the lost wall for the end of a climb and replace his
    // speed with that of ClimbOver.
    BylWallJump = WspinaniesieNaKraweczi = false;
    StopWallMove();
    if (FixJont) {
        FixJont->SetEnabled(false);
        Destroy(Ref<Component>(std::exchange(FixJont, nullptr)));
    }
    NaSuficie = false;
    AnimSkr->Anim->SetBool("NaSuficie", false);
}

// --- Ground -----------------------------------------------------------------------------------------------------------

void PlayerPhysics::UpdateGroundInfo() {
    Animator& anim = *AnimSkr->Anim;
    // The rays start above his soles, since Feel drops a hit from inside the floor. At width 1 and
    // height 2 they start 0.3 above the bottom and, 0.8 long, reach 0.5 below it.
    const Vector2 foot = GetBottomCenter() + Vector2(0, 0.15f * mCharacterHeight), aside(0.45f * mCharacterWidth, 0);
    const RayHit left = Feel(foot - aside, {0, -1}, 0.8f * mCharacterWidth, MaskaGround);
    const RayHit right = Feel(foot + aside, {0, -1}, 0.8f * mCharacterWidth, MaskaGround);
    if (left && right) {
        if (!mOnWall && !PlayerSkr->NaLinie) lean = AngleOf(right.point - left.point);
        HitGround(false);
    } else if (left || right) {
        if (!mOnWall) HitGround(true);
    } else if (!mOnWall && std::exchange(mOnGround, false)) {
        // Only in the step in which both feet lose the ground; landing sets SlizgamSie anew from
        // his speed.
        SlizgamSie = true;
        for (const char* one : {"Run", "Grounded", "Wslizg"}) anim.SetBool(one, false);
        Edge(false);
    }
    if (!AudioSFriction) return;
    const bool heard = anim.GetBool("Wslizg") || WallJump;
    AudioSFriction->volume = heard ? 1 : 0;
    AudioSFriction->pitch = std::max(1.8f, 0.25f * std::fabs(PlayerSkr->Rig->Velocity().x));
}

void PlayerPhysics::Edge(bool on) {
    if (std::exchange(NaKrawedzi, on) == on) return;
    AnimSkr->Anim->SetBool("NaKrawedzi", on);
    AnimSkr->Anim->SetFloat("BlendIdle", on ? 1 : 0);
}

void PlayerPhysics::HitGround(bool JednaNoga) {
    constexpr float LandsSliding = 4, Slow = 1, ShortSlide = 0.2f;
    Animator& anim = *AnimSkr->Anim;
    const float speed = PlayerSkr->Rig->Velocity().x, fast = std::fabs(speed);
    // Until the exchange below, mOnGround still tells of the step before, so false here means that
    // he is just landing.
    if (!mOnGround || fast < Slow) anim.SetBool("Wslizg", false);
    if (mOnGround && fast > 3 && !anim.Current().Is("JumpStart") && !mOnWall) PlayerSkr->SetKierunek(speed < 0 ? -1 : 1);
    Edge(JednaNoga);
    if (mOnGround) Walk(speed);
    // Time counts only while he slides. After more than 0.2 s, and once slower than 1, he may walk
    // again, with his push set to 3.
    if (SlizgamSie && (jakDlugoWSlizgu += Time::FixedStep()) > ShortSlide && fast < Slow) {
        SlizgamSie = false;
        SpedWalT = 3;
    }
    if (std::exchange(mOnGround, true)) return;
    jakDlugoWSlizgu = 0;                             // he lands
    SlizgamSie = fast > LandsSliding;
    WallJump = false;
    anim.SetBool("Wslizg", SlizgamSie);
    anim.SetBool("Grounded", true);
}

void PlayerPhysics::Walk(float speed) {
    constexpr float Hardest = 10;
    if (PlayerSkr->bylSkok || PlayerSkr->KierunekWalk == 0 || mOnWall || SlizgamSie) return;
    const bool tooFast = std::fabs(speed) >= WalkSpeed;
    AnimSkr->Anim->SetBool("Wslizg", tooFast);
    if (tooFast) return;
    // Grows by 2 a second: from 3 to 10 takes 3.5 s, and the force goes from 30 to 100.
    if (SpedWalT < Hardest) SpedWalT += 2 * Time::FixedStep();
    AnimSkr->Anim->SetBool("Run", std::fabs(speed) > 0.3f);
    PlayerSkr->Rig->AddForce({SpedWalT * static_cast<float>(PlayerSkr->KierunekWalk) * 10, 0});
}

// --- A floor from below -----------------------------------------------------------------------------------------------

void OneSidedFloor::PhysicsStep() {
    constexpr float Around = 8, Sunk = 0.15f;
    const Ref<Collider> floor = object->Get<Collider>();
    const Bounds box = floor->GetBounds();
    std::array<Ref<Collider>, 32> near;
    // The box reaches 4 further on each side, so the pair is settled before he touches the floor.
    // At most 32 colliders fit.
    const int count = Physics::OverlapBox(box.center.XY(), box.Size().XY() + Vector2(Around, Around), 0, ContactFilter(Heroes, false), near);
    for (int i = 0; i < count; ++i) {
        const Collider& hero = *near[static_cast<size_t>(i)];
        // With the top at 5, he passes while his lowest point is under 4.85 and is held once it is
        // above. Set anew each step, for this hero and this floor only.
        Physics::Ignore(*floor, hero, hero.GetBounds().Min().y < box.Max().y - Sunk);
    }
}

}
