#include "game/captain/AnimationCompanions.h"

#include "engine/input/Gestures.h"
#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/time/Time.h"
#include "game/captain/CharacterAnimationController.h"
#include "game/captain/UfoControll.h"
#include "game/controls/ControlSystemManager.h"
#include "game/sound/AudioEvent_.h"

DESCRIBE_ENUM(SoundFromCharacterAnimation::RodzajMaterialu, None, Metal)
DESCRIBE(SoundFromCharacterAnimation, AudioWhip, FootA, LandFoot, FootAMetal, LandFootMetal, KilofSoundA, MaskaZiemi, PoCzymChodze, Fut, Land,
         WhipSound, KilofSound, SprawdzPodloge)
DESCRIBE(Walk, UfoControll, SeedWalk, WylaczChodzenie, SetKierunek, IsGroudedCheck)
DESCRIBE(WeaponFollow, target, smoothTime)
DESCRIBE(WlaczGdyJestWRuchu, characterAnimationController, MaxPredkosc, WylaczGdyPrzekraczaPredkosc)

void SoundFromCharacterAnimation::Play(const Ref<AudioEvent_>& sound) {
    if (sound) sound->PlayInPoz(object->Position(), 1, 1);
}

void SoundFromCharacterAnimation::SprawdzPodloge() {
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
    if (!isGrund) StrtWalk = false;
}

bool Walk::SwipesSteer() const {
    if (!ControlSystemManager::Instance || !UfoControll || UfoControll->WylaczSterowanie) return false;
    ControlType type = ControlSystemManager::Instance->ActiveControlType;
    return type == ControlType::Drag || type == ControlType::ScreenRelativeDrag;
}

void Walk::OnSwipe(const Gesture& gesture) {
    if (!SwipesSteer() || gesture.overInterface) return;
    BylSwipe = true;
    StrtWalk = gesture.direction != SwipeDirection::Down || !IsGrounded;
}

void Walk::OnTouchUp(const Gesture& gesture) {
    if (!SwipesSteer() || gesture.overInterface) return;
    constexpr float Rests = 1;   // units/s
    if (!std::exchange(BylSwipe, false) || UfoControll->MyVelocity.Length() < Rests) StrtWalk = false;
}

void Walk::PhysicsStep() {
    if (!SwipesSteer()) StrtWalk = BylSwipe = false;
    if (WylaczChodzenie || !StrtWalk || BylSwipe || !IsGrounded || !_rigidbody2D) return;
    constexpr float Patience = 0.4f;   // s
    held = UfoControll->MyVelocity.Length() < 0.5f ? held + Time::Delta() : 0;
    if (held > Patience) {
        held = 0;
        StrtWalk = false;
    }
    if (UfoControll->MyVelocity.Length() < SeedWalk) _rigidbody2D->AddForce({40.0f * static_cast<float>(Kierunek), 0});
}

// --- Small ones

void WeaponFollow::LateUpdate() {
    if (target) object->SetPosition(SmoothDamp(object->Position(), target->Position(), velocity, smoothTime, Time::Delta()));
}

void WlaczGdyJestWRuchu::Update() {
    if (!characterAnimationController || !WylaczGdyPrzekraczaPredkosc) return;
    WylaczGdyPrzekraczaPredkosc->SetActive(characterAnimationController->VelocityObj.Length() >= MaxPredkosc);
}
