/*
 * Moves the time loop's hero between walking, jumping and hanging on a rope, keeping the body, the
 * animation and the facing in step. Jumps and rope releases also raise short flags, bylSkok and
 * bylNaLinie, which routines lower after Moment.
 */
#include "game/devtools/timeloop/Player.h"

#include <utility>

#include "engine/animation/Animator.h"
#include "engine/animation/Skeleton.h"
#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/physics/Joint.h"
#include "game/captain/HeroComponents.h"
#include "game/common/Values.h"
#include "game/devtools/timeloop/PlayerPhysics.h"

DESCRIBE(PlayerSkrypt::Player, PlayerPoz, AnimSkryptSkr, PlayerPhysicsSkr, Rig, SkelAnim, SpeedWalk, KierunekT, BlokujSterowanie)

namespace PlayerSkrypt {

static constexpr float Moment = 0.2f;   // s

Animator& Player::Anim() const { return *AnimSkryptSkr->Anim; }

void Player::Update() {
    if (PlayerPoz) PlayerPoz->position = object->Position();
}

void Player::SetKierunek(int value) {
    KierunekT = value;
    SkelAnim->flipX = value < 0;
}

void Player::WalkStop() {
    KierunekWalk = 0;
    Anim().SetBool("Run", false);
}

void Player::SkokF(Vector2 Vel) {
    PlayerPhysicsSkr->LetGo();
    if (std::fabs(Vel.x) > 0.1f) SetKierunek(Vel.x < 0 ? -1 : 1);
    JestSkokD.Raise(Vector3(Vel));
    Rig->SetVelocity(Vel);
    StartRoutine(PoSkoku());
}

Routine Player::PoSkoku() {
    // Lets the latest jump alone lower the flag. With jumps at 0 and 0.1 s, the first timer wakes
    // at 0.2, sees skoki at 2 and leaves it; the second clears it at 0.3.
    const int mine = ++skoki;
    bylSkok = true;
    co_await Seconds(Moment);
    if (mine == skoki) bylSkok = false;
}

void Player::Odczepienie() {
    PlayerPhysicsSkr->SetEnabled(true);
    if (HingJointT) Destroy(Ref<Component>(std::exchange(HingJointT, nullptr)));
    UchwytRig = nullptr;
    // Set upright before rotation is frozen, or the body would keep the lean it had on the rope.
    Rig->SetAngle(0);
    Rig->freezeRotation = true;
    NaLinie = false;
    Anim().SetBool("NaLinie", false);
    StartRoutine(PoLinie());
}

Routine Player::PoLinie() {
    bylNaLinie = true;
    co_await Seconds(Moment);
    bylNaLinie = false;
    Rig->SetAngle(0);
}

}
