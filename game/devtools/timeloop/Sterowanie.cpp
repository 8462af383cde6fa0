/*
 * Turns one finger's touch into a jump, a move on a wall, or starting and stopping. Touching slows
 * time; held events pass the drawn way to Trajectory, whose Update decides in NieBedzieSkoku
 * whether lifting the finger means a jump or a wall move. Celuje ties the events together: without
 * it, held and ended touches do nothing.
 */
#include "game/devtools/timeloop/Sterowanie.h"

#include "engine/input/Gestures.h"
#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "game/captain/HeroComponents.h"
#include "game/common/MyFunction.h"
#include "game/devtools/timeloop/Player.h"
#include "game/devtools/timeloop/PlayerPhysics.h"
#include "game/devtools/timeloop/Trajectory.h"

DESCRIBE(PlayerSkrypt::Sterowanie, PlayerSkr, PlayerPhysSkr, TrajectorySkr, ForceJump)

namespace PlayerSkrypt {

static constexpr float SlowTime = 0.1f, Change = 0.06f;   // scale, s

void Sterowanie::OnEnable() {
    Gestures::touchStarted.Add(this, &Sterowanie::OnTouchStarted);
    Gestures::touchHeld.Add(this, &Sterowanie::OnTouchHeld);
    Gestures::touchEnded.Add(this, &Sterowanie::OnTouchEnded);
}

void Sterowanie::OnDisable() {
    Gestures::touchStarted.Remove(this, &Sterowanie::OnTouchStarted);
    Gestures::touchHeld.Remove(this, &Sterowanie::OnTouchHeld);
    Gestures::touchEnded.Remove(this, &Sterowanie::OnTouchEnded);
    // Once unsubscribed he no longer hears the touch end, so without this, time would stay slow.
    if (!Celuje) return;
    EndAiming();
    MyFunction::Shared()->EndSlowMotion();
}

void Sterowanie::OnTouchStarted(const Gesture& gesture) {
    if (gesture.finger != 0 || gesture.overInterface || PlayerSkr->BlokujSterowanie) return;
    // Trajectory sets BedeChwytSufit again if the new aim ends at a ceiling.
    PlayerSkr->BedeChwytSufit = ReadyToJump = false;
    RealStartPoz = gesture.position;
    drawn = {};
    Celuje = true;
    MyFunction::Shared()->SlowMooo(SlowTime, Change);
}

void Sterowanie::OnTouchHeld(const Gesture& gesture) {
    constexpr float PixelsForOne = 10, Slowest = 2;
    if (!Celuje || gesture.finger != 0 || PlayerSkr->BlokujSterowanie) return;
    drawn = gesture.position - RealStartPoz;
    ReadyToJump = drawn.Length() > 1;
    TrajectorySkr->Drawn = drawn.x;
    // 50 pixels give 5; below 20 it stays 2, and from 200 on it is ForceJump, at its default of
    // 20.
    TrajectorySkr->velocity = Clamp(drawn.Length() / PixelsForOne, Slowest, ForceJump);
    TrajectorySkr->object->SetAngle(AngleOf(drawn));
    if (ReadyToJump) TrajectorySkr->object->SetActive(true);
}

void Sterowanie::EndAiming() {
    Celuje = false;
    TrajectorySkr->object->SetActive(false);
}

// Any finger that lifts ends the aiming.
void Sterowanie::OnTouchEnded(const Gesture& gesture) {
    if (!Celuje) return;
    EndAiming();
    MyFunction::Shared()->SlowMooo(1, Change);
    if (gesture.finger != 0 || gesture.cancelled || PlayerSkr->BlokujSterowanie) return;
    if (!ReadyToJump) {
        if (!PlayerPhysSkr->mOnGround) return;
        if (PlayerSkr->KierunekWalk == 0) {
            PlayerSkr->KierunekWalk = PlayerSkr->Kierunek();
        } else {
            PlayerSkr->Rig->SetVelocity({0, PlayerSkr->Rig->Velocity().y});
            PlayerSkr->WalkStop();
        }
    } else if (!TrajectorySkr->NieBedzieSkoku) {
        Skok();
    } else if (drawn.y < 0 || drawn.x * static_cast<float>(PlayerSkr->Kierunek()) >= 0) {
        // Drawn down he slides; drawn up towards the wall that he faces he climbs. Up and away
        // from it does nothing.
        PlayerPhysSkr->WallMove(drawn.y > 0);
    }
}

void Sterowanie::Skok() {
    constexpr float Stronger = 1.5f;   // than the arc is drawn, and he falls as much faster
    const Vector2 launch = Direction(AngleOf(drawn)) * ((TrajectorySkr->velocity + TrajectorySkr->ExtraVelocity) * Stronger);
    // Raised before SkokF, so KlonZajaca records where he is and which way he walks before the
    // jump begins.
    PlayerActions::Jump.Raise(launch);
    PlayerSkr->SkokF(launch);
}

}
