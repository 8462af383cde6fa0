/*
 * Small components that go with a character: sounds by floor material, walking by swipes, a
 * swaying pose in the air, a following object and one switched by speed. Walk gathers flags from
 * gesture events and acts on them in PhysicsStep, which pushes the body. OwnBearing adds turns to
 * the bones after the animation's pose and takes the same turns off before the next one, so that
 * they do not pile up.
 */
#include "game/captain/AnimationCompanions.h"

#include "engine/animation/Skeleton.h"
#include "engine/input/Gestures.h"
#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/time/Time.h"
#include "game/captain/CharacterAnimationController.h"
#include "game/captain/UfoControll.h"
#include "game/common/AudioEvent_.h"
#include "game/controls/ControlSystemManager.h"

DESCRIBE_ENUM(SoundFromCharacterAnimation::RodzajMaterialu, None, Metal)
DESCRIBE(SoundFromCharacterAnimation, AudioWhip, FootA, LandFoot, FootAMetal, LandFootMetal, KilofSoundA, MaskaZiemi, PoCzymChodze, Fut, Land,
         WhipSound, KilofSound, SprawdzPodloge)
DESCRIBE(Walk, UfoControll, SeedWalk, WylaczChodzenie, SetKierunek, IsGroudedCheck)
DESCRIBE(WeaponFollow, target, smoothTime)
DESCRIBE(OwnBearing, walker, tilt, swing)
DESCRIBE(WlaczGdyJestWRuchu, characterAnimationController, MaxPredkosc, WylaczGdyPrzekraczaPredkosc)

void SoundFromCharacterAnimation::Play(const Ref<AudioEvent_>& sound) {
    if (sound) sound->PlayInPoz(object->Position(), 1, 1);
}

void SoundFromCharacterAnimation::SprawdzPodloge() {
    // Begins 0.1 above the object's position, so that a floor level with it is still hit. Without
    // a hit the last material stays.
    RayHit floor = Physics::Ray(object->Position().XY() + Vector2(0, 0.1f), {0, -1}, 2, MaskaZiemi);
    if (floor) PoCzymChodze = floor.collider->object->tag == "Metal" ? RodzajMaterialu::Metal : RodzajMaterialu::None;
}

// --- Walking by swipes

void Walk::OnCreate() { _rigidbody2D = object->Get<Body>(); }

void Walk::OnEnable() {
    StrtWalk = false;
    Gestures::swiped.Add(this, &Walk::OnSwipe);
    Gestures::touchEnded.Add(this, &Walk::OnTouchUp);
}

void Walk::OnDisable() {
    Gestures::swiped.Remove(this, &Walk::OnSwipe);
    Gestures::touchEnded.Remove(this, &Walk::OnTouchUp);
}

void Walk::IsGroudedCheck(bool isGrund) {
    IsGrounded = isGrund;
    // Losing the ground ends the walk; landing alone does not resume it.
    if (!isGrund) StrtWalk = false;
}

bool Walk::SwipesSteer() const {
    if (!UfoControll || UfoControll->WylaczSterowanie) return false;
    const ControlType type = ControlSystemManager::ActiveType();
    return type == ControlType::Drag || type == ControlType::ScreenRelativeDrag;
}

void Walk::OnSwipe(const Gesture& gesture) {
    if (!SwipesSteer() || gesture.overInterface) return;
    BylSwipe = true;
    // Down means stop while on the ground. In the air each direction sets the flag, but
    // PhysicsStep pushes only once there is ground.
    StrtWalk = gesture.direction != SwipeDirection::Down || !IsGrounded;
}

void Walk::OnTouchUp(const Gesture& gesture) {
    if (!SwipesSteer() || gesture.overInterface) return;
    constexpr float Rests = 1;   // units/s
    // The exchange also clears the swipe for the next touch. A touch without a swipe stops the
    // walk, and so does one that ends while the character is slower than 1 unit/s.
    if (!std::exchange(BylSwipe, false) || UfoControll->MyVelocity.Length() < Rests) StrtWalk = false;
}

void Walk::PhysicsStep() {
    // The controls may change during a walk; old flags must not act when swipes steer again.
    if (!SwipesSteer()) StrtWalk = BylSwipe = false;
    if (WylaczChodzenie || !StrtWalk || BylSwipe || !IsGrounded || !_rigidbody2D) return;
    constexpr float Patience = 0.4f;   // s
    // Steps below 0.5 units/s add up and a faster one sets the sum to 0, so a walker stuck at a
    // wall gives up after a little over 0.4 s.
    held = UfoControll->MyVelocity.Length() < 0.5f ? held + Time::Delta() : 0;
    if (held > Patience) {
        held = 0;
        StrtWalk = false;
    }
    if (UfoControll->MyVelocity.Length() < SeedWalk) _rigidbody2D->AddForce({40.0f * static_cast<float>(Kierunek), 0});
}

// --- Hovering

void OwnBearing::OnCreate() {
    static int made = 0;
    own = static_cast<float>(made++ % 8) * 2.4f;   // each far from those before him
}

void OwnBearing::OnEnable() {
    const Ref<Skeleton> figure = object->Get<Skeleton>();
    figure->beforeAnimation.Add(this, &OwnBearing::Straighten);
    figure->afterLocalPose.Add(this, &OwnBearing::Bend);
    figure->rebuilt.Add(this, &OwnBearing::Forget);
}

void OwnBearing::OnDisable() {
    const Ref<Skeleton> figure = object->Get<Skeleton>();
    // Nothing would take off the last turns once the listeners are gone.
    Straighten(*figure);
    figure->beforeAnimation.Remove(this, &OwnBearing::Straighten);
    figure->afterLocalPose.Remove(this, &OwnBearing::Bend);
    figure->rebuilt.Remove(this, &OwnBearing::Forget);
}

void OwnBearing::Turn(Skeleton& figure, const char* bone, float degrees) {
    Bone* found = figure.FindBone(bone);
    if (!found) return;
    found->local.rotation += degrees;
    // The degrees are noted as added, since weight and time will have moved on when they are taken
    // off.
    turned[count++] = {found, degrees};
}

void OwnBearing::Straighten(Skeleton&) {
    while (count > 0) {
        const auto& [bone, degrees] = turned[--count];
        bone->local.rotation -= degrees;
    }
}

void OwnBearing::Bend(Skeleton& figure) {
    constexpr float Settles = 4;   // 1/s
    // From 0 to full takes 0.25 s after leaving the ground, and as long back after landing;
    // without a walker it sinks to 0.
    weight = Clamp(weight + (walker && !walker->IsCurrentlyGrounded() ? 1 : -1) * Settles * Time::Delta(), 0, 1);
    if (weight == 0) return;
    // 1.3 to 1.7 radians a second depending on own, which also shifts the phase, so that a group
    // does not sway in step.
    const float now = Time::Now() * (1.5f + 0.2f * std::sin(own)) + own;
    // A lasting lean of up to 0.7 and a sway of up to 0.3 together stay within tilt.
    Turn(figure, "hips", weight * tilt * (0.7f * std::sin(own) + 0.3f * std::sin(now)));
    Turn(figure, "head", weight * tilt * 0.6f * std::sin(now * 0.6f));
    Turn(figure, "leg_near", weight * swing * std::sin(now));
    Turn(figure, "leg_far", weight * swing * std::sin(now + 2));
    Turn(figure, "arm_near", weight * swing * 2 * std::sin(now * 0.7f + 1));
}

// --- Small ones

void WeaponFollow::LateUpdate() {
    if (target) object->SetPosition(SmoothDamp(object->Position(), target->Position(), velocity, smoothTime, Time::Delta()));
}

void WlaczGdyJestWRuchu::Update() {
    if (!characterAnimationController || !WylaczGdyPrzekraczaPredkosc) return;
    // Active from MaxPredkosc upward, that speed included.
    WylaczGdyPrzekraczaPredkosc->SetActive(characterAnimationController->VelocityObj.Length() >= MaxPredkosc);
}
