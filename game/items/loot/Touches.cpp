/*
 * Reacts to physics contacts that pass a layer mask. A geyser throws whoever enters it, and a
 * bounce off a wall throws its own object; both use UfoControll::Throw for a captain and an
 * impulse for other bodies. That impulse is multiplied by the mass, so heavy and light bodies gain
 * the same speed. The part that shies away moves by tweens alone.
 */
#include "game/items/loot/Touches.h"

#include "engine/animation/Feedback.h"
#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/physics/Contact.h"
#include "game/captain/UfoControll.h"
#include "game/common/Values.h"

DESCRIBE(OnTrigerAddForce, Wrog, Kierunek, feedback)
DESCRIBE(OnTriggerEnterAnimTweenObj, MaskaKtoraWidzi, BoneToAnim, _feedbackPlayer, DystToMove, TimeSpeed, Curve)
DESCRIBE(WallCollisionHandler, OnBegin, OnEnd, MaskaScian, MinVelocity, ForceBounds, Delay, PlayerSpeed, AddForce)

void OnTrigerAddForce::OnTriggerBegin(const Contact& contact) {
    if (!Wrog.Has(contact.Layer()) || !contact.body) return;
    Vector2 speed = object->DirectionToWorld(Kierunek).XY();
    if (Ref<UfoControll> captain = contact.body->object->Get<UfoControll>()) captain->Throw(speed, 0.4f);
    else contact.body->AddImpulse(speed * contact.body->Mass());
    if (feedback) feedback->Play();
}

void OnTriggerEnterAnimTweenObj::Start() {
    if (BoneToAnim) LokalStartPoz = BoneToAnim->LocalPosition().XY();
}

void OnTriggerEnterAnimTweenObj::OnTriggerBegin(const Contact& contact) {
    if (!MaskaKtoraWidzi.Has(contact.Layer())) return;
    if (_feedbackPlayer) _feedbackPlayer->Play();
    if (!BoneToAnim) return;
    Vector2 away = object->DirectionToLocal(object->Position() - contact.object->Position()).XY().Normalized();
    // A touch may come while the part still moves, and two tweens would pull it both ways. The
    // target counts from the start position, so repeated touches don't add up.
    tween.Kill();
    tween = Tweens::MoveLocal(BoneToAnim, LokalStartPoz + away * DystToMove, TimeSpeed).SetEase(Curve).OnComplete([this] {
        tween = Tweens::MoveLocal(BoneToAnim, LokalStartPoz, 0.1f).SetEase(Ease::InOutQuad);
    });
}

void WallCollisionHandler::OnCollisionBegin(const Contact& contact) {
    const Vector2 speed = PlayerSpeed->position.XY();
    constexpr float Ground = 0.7f;
    if (!MaskaScian.Has(contact.Layer()) || speed.Length() <= MinVelocity || contact.normal.y > Ground) return;
    constexpr float Grazes = 0.5f;   // who dives along a wall
    if (std::fabs(Dot(speed.Normalized(), contact.normal)) < Grazes) return;
    // Mirrors the direction at the wall: (1, 0) against a normal of (-1, 0) has a dot product of
    // -1 and bounces to (-1, 0).
    const Vector2 way = speed.Normalized(), bounce = way - contact.normal * (2 * Dot(way, contact.normal));
    OnBegin.Raise();
    // A second hit within Delay starts the wait anew; the earlier call would otherwise end this
    // bounce too soon.
    CancelCalls("AddForce");
    CallLater("AddForce", Delay);
    if (Ref<UfoControll> captain = object->Get<UfoControll>()) captain->Throw(bounce * ForceBounds, Delay);
    else object->Get<Body>()->AddImpulse(bounce * (ForceBounds * object->Get<Body>()->Mass()));
}

void WallCollisionHandler::AddForce() {
    OnEnd.Raise();
    object->Get<Body>()->SetVelocity({});
}
