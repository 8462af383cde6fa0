/*
 * Aims and throws a bomb by finger, pointer or stick, while the camera draws back to show where it
 * comes down. Update chooses the aim of the frame and shows its path, and Launch sends off the
 * bomb. A throw, a cancel, a timeout and being disabled all lead to End, which releases the camera
 * and destroys the launcher. The ThrowCamera on the rig lives on until its share has faded, then
 * removes itself.
 */
#include "game/items/loot/BombaLauncher.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/input/Controllers.h"
#include "engine/input/Gestures.h"
#include "engine/input/Input.h"
#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "engine/physics/Body.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/time/Time.h"
#include "game/combat/guns/CzyWidzeWroga_Ufo.h"
#include "game/combat/guns/UfoGunControll.h"
#include "game/common/fights/EnemyAimPoints.h"
#include "game/common/GameplayMilestones.h"
#include "game/common/MyFunction.h"
#include "game/controls/ControlSystemManager.h"
#include "game/flow/GameMenager.h"
#include "game/items/loot/ExtraWeapons.h"

DESCRIBE(BombaLauncher, bombaPrefab, aim)
DESCRIBE(ThrowCamera)

// --- The view

float ThrowCamera::OverrideHalfHeight(float wanted, float) {
    constexpr float Comes = 0.3f, Goes = 1.2f, Farthest = 26, Margin = 5;   // s; world units
    const float real = Time::RealDelta();
    // Comes in within 0.3 s and goes within 1.2 s of real time. A missing end also lets it fade,
    // but it is removed only after the release, so it can come back while he still aims.
    share = Clamp01(share + (released || !end ? -real / Goes : real / Comes));
    if (released && share <= 0) Destroy(Ref<Component>(this));
    if (thrower && end && end->Active()) {
        Vector2 way = (end->Position() - thrower->Position()).XY();
        if (way.Length() > Farthest) way = way.Normalized() * Farthest;
        // Closes in on the end step by step; the cap of 1 keeps a long frame from overshooting.
        // Once the end is gone the last value stays, so the view fades from where it was.
        ahead += (way - ahead) * std::min(1.0f, 8 * real);
    }
    const Vector2 screen = object->Get<CameraRig>()->ScreenSize();
    const float aspect = screen.y > 0 ? screen.x / screen.y : 1;
    // Thrower and end lie half the way from the middle, hence the division. With ahead (20, 4) and
    // an aspect of 2 that is 10 / 2 + 5 = 10; the view never gets smaller than wanted.
    const float needed = std::max(std::abs(ahead.y), std::abs(ahead.x) / aspect) / 2 + Margin;
    return wanted + std::max(0.0f, needed - wanted) * share;
}

// The rig goes on from where this leaves it.
Vector2 ThrowCamera::OverridePosition(Vector2 wanted, float) {
    if (!thrower) return wanted;
    const Vector2 middle = thrower->Position().XY() + ahead / 2;
    return wanted + (middle - wanted) * std::min(1.0f, 6 * share * Time::RealDelta());
}

// --- The throw

void BombaLauncher::OnCreate() {
    instance = this;
    aim->LaunchEvent.Add(this, &BombaLauncher::Launch);
    Ref<CameraRig> rig = MyFunction::Shared()->CameraRig();
    // Without a rig there is no view and the throw works all the same, which is why the other
    // methods test it.
    if (!rig) return;
    view = rig->object->Add<ThrowCamera>();
    view->thrower = object;
}

static constexpr float Weakest = 8;   // units/s; less was a tap by an unsteady thumb

void BombaLauncher::PressedOnButton(const Gesture& gesture) {
    onButton = true;
    // Settles whether a mere tap throws at once, as Launch reads it: yes if the aim was already
    // open for a frame, or with the virtual joystick.
    tapThrows = waited > 0 || ControlSystemManager::UsesVirtualJoystick();
    aim->OnTouchStarted(gesture);
}

// The right one aims as his gun does, the left one will do. The cross opens the aim, and must not turn it.
static Vector2 Tilt(const InputPlayer& player) {
    constexpr float Meant = 0.3f;
    const Vector2 look(player.Axis("Look Horizontal"), player.Axis("Look Vertical")), way(player.Axis("Stick Horizontal"), player.Axis("Stick Vertical"));
    if (look.Length() > Meant) return look;
    return way.Length() > Meant ? way : Vector2();
}

void BombaLauncher::Steer(Vector2 way) {
    constexpr float Turn = 3, Stronger = 18;   // per s of real time
    // The first tilt starts halfway up on its side, at 16 units/s. The aim is kept from then on,
    // also when the stick is let go.
    if (!byStick) byStick = {way.x < 0 ? 135.0f : 45.0f, 16};
    // Turns by three times the difference per second, at most 180 degrees: 20 degrees off gives 60
    // degrees/s, so it slows down as it arrives.
    byStick->Angle += Turn * Clamp(DeltaAngle(byStick->Angle, AngleOf(way)), -60, 60) * Time::RealDelta();
    // Grows while the stick is tilted, from 16 to 26 in about 0.56 s, and doesn't fall again.
    byStick->Velocity = Clamp(byStick->Velocity + Stronger * Time::RealDelta(), Weakest, 26);
}

void BombaLauncher::Update() {
    constexpr float Longest = 6;   // s of real time
    const MyFunction& board = *MyFunction::Shared();
    const InputPlayer* player = Controllers::Player(0);
    if (ended || !player) return;
    // Zero in the first frame alone, so the press that opened the aim cannot also throw.
    const bool justBegun = std::exchange(waited, waited + Time::RealDelta()) == 0;   // by the same key
    const Ref<ControlSystemManager>& controls = ControlSystemManager::Instance;
    const bool window = (GameMenager::instance && GameMenager::instance->IsPlayerInputStopped()) || (controls && controls->IsVirtualJoystickBlocked());
    if (board.PlayerIsDead || window || player->WentDown("UICancel") || waited > Longest) return End();
    const bool byPointer = ControlSystemManager::UsesKeyboardMouse(), drawn = aim->Holds() && aim->Velocity >= Weakest;
    if (view) view->end = byPointer && !drawn ? nullptr : aim->ObjNaKoncu;   // a view that moves would take the pointer along
    if (aim->Holds()) {
        // Shows what Launch would do with a tap in the world, or by itself otherwise, as long as
        // the pull is too weak to count.
        if (!drawn) Show(aim->inWorld ? Towards(PlaceAt(aim->StartPoz)) : ByItself());
        return;
    }
    if (onButton) return End();   // the window lost the finger
    if (const Vector2 way = Tilt(*player); way != Vector2()) Steer(way);
    const LaunchParametr byHand = byStick ? *byStick : ByItself();
    const LaunchParametr aimed = byPointer && !Gestures::OverInterface(Input::Pointer()) ? Towards(PlaceAt(Input::Pointer())) : byHand;
    Show(aimed);
    if (!justBegun && (player->WentDown("Gadget") || player->WentDown("Fire"))) Launch(aimed);
}

void BombaLauncher::Show(const LaunchParametr& aimed) {
    aim->trajektoria->object->SetActive(true);
    aim->trajektoria->velocity = aimed.Velocity;
    aim->trajektoria->object->SetAngle(aimed.Angle);
    const Vector3 end = aim->trajektoria->LastPoz;
    const bool unseen = view && !view->end && !MyFunction::Shared()->CzyWKamerze(end);   // he reads how to throw where he points
    if (aim->ObjNaKoncu) aim->ObjNaKoncu->SetPosition(unseen ? Vector3(PlaceAt(Input::Pointer()), end.z) : end);
}

Vector2 BombaLauncher::PlaceAt(Vector2 pixel) const { return Camera::Main()->ScreenToPlane(pixel, object->Position().z).XY(); }

// A throw that comes down at a place.
LaunchParametr BombaLauncher::Towards(Vector2 place) const {
    constexpr float Fast = 16, Soonest = 0.35f, Latest = 1.3f, Strongest = 40;   // units/s, s in the air
    const Vector2 way = place - object->Position().XY();
    const float flies = Clamp(way.Length() / Fast, Soonest, Latest);
    // From way = speed * t + gravity * t * t / 2, solved for the speed. For 8 units to the right
    // and a downward pull of 10, it flies 0.5 s at (16, 2.5).
    const Vector2 speed = way / flies - Physics::Gravity() * (aim->trajektoria->MnoznikGrawitacji * flies / 2);
    // The lower bound also ends the recursion in Launch, which calls itself with this result for a
    // tap. At the upper bound the bomb may fall short of the place.
    return {AngleOf(speed), Clamp(speed.Length(), Weakest, Strongest)};
}

LaunchParametr BombaLauncher::ByItself() const {
    constexpr float Ahead = 9;   // world units
    const Object& captain = *MyFunction::Shared()->Player;
    const Ref<CzyWidzeWroga_Ufo> sight = captain.Get<CzyWidzeWroga_Ufo>();
    // An enemy in sight goes first; otherwise the throw goes 9 units along the gun, or to the
    // right without one.
    if (sight && sight->CzyWidze) return Towards(EnemyAimPoints::PlaceOf(sight->WybranyWrogTenDoKtoregoCeluje).XY());
    const Ref<UfoGunControll> gun = captain.Get<UfoGunControll>();
    return Towards(object->Position().XY() + (gun ? gun->AimObjLookAt->Right().XY() : Vector2(1, 0)) * Ahead);
}

void BombaLauncher::Launch(const LaunchParametr& launchParametr) {
    if (ended) return;
    // Too weak means a tap: in the world it throws at the touched place, on the button by itself
    // if tapThrows allows it. Otherwise nothing is thrown and the aim stays open.
    if (launchParametr.Velocity < Weakest) {
        if (std::exchange(aim->inWorld, false)) Launch(Towards(PlaceAt(aim->StartPoz)));
        else if (std::exchange(onButton, false) && tapThrows) Launch(ByItself());
        return;
    }
    Ref<Object> bomb = Pools::Get("P").Take(bombaPrefab, object->Position(), Quaternion::AroundZ(launchParametr.Angle));
    bomb->Get<Body>()->SetVelocity(Direction(launchParametr.Angle) * launchParametr.Velocity);
    // Set before End, so the fading view follows the bomb and not the end of the drawn path.
    if (view) view->end = bomb;
    GameplayMilestones::Report(MilestoneKind::PlayerDefense);
    bombLauncherSo->used.Raise();
    End();
}

void BombaLauncher::End() {
    // Destroying the object leads to OnDisable, which calls this again; the flag makes the second
    // call do nothing.
    if (std::exchange(ended, true)) return;
    if (view) {
        view->released = true;
        // The view outlasts this object, so it needs someone else to measure from.
        view->thrower = MyFunction::Shared()->Player;
    }
    if (bombLauncherSo) bombLauncherSo->Deactivate(MyFunction::Shared()->Player);
    Destroy(Ref<Object>(object));
}

void BombaLauncher::OnDisable() { End(); }
