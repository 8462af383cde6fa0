#pragma once

#include "engine/animation/Tween.h"
#include "engine/math/Curve.h"
#include "engine/object/AuthoredEvent.h"
#include "engine/object/Component.h"
#include "engine/physics/Layers.h"

class FeedbackPlayer;
class Vector3Var;
struct Contact;

// Throws whoever steps on it: a geyser.
class OnTrigerAddForce : public Component {
public:
    LayerMask Wrog;
    Vector2 Kierunek;               // speed that it gives, in its own directions
    Ref<FeedbackPlayer> feedback;
    void OnTriggerBegin(const Contact& contact);
};

// A part of it shies away from what touches it, and springs back.
class OnTriggerEnterAnimTweenObj : public Component {
public:
    LayerMask MaskaKtoraWidzi;
    Ref<Object> BoneToAnim;
    Ref<FeedbackPlayer> _feedbackPlayer;
    float DystToMove = 1;
    float TimeSpeed = 2.5f;         // s that it stays away
    ::Curve Curve;
    void Start();
    void OnTriggerBegin(const Contact& contact);

private:
    Vector2 LokalStartPoz;
    Tween tween;
};

// Bounces its body off walls and ceilings that it hits fast enough: a captain whom a blast or a geyser has thrown. The ground
// under him is no wall.
class WallCollisionHandler : public Component {
public:
    AuthoredEvent<> OnBegin, OnEnd;   // of a bounce
    LayerMask MaskaScian = LayerMask(0);
    float MinVelocity = 1;            // he must be faster, units/s
    float ForceBounds = 1;            // how fast he comes off, units/s
    float Delay = 0.1f;               // s until he stops
    Ref<Vector3Var> PlayerSpeed;      // how fast he was before the impact
    void OnCollisionBegin(const Contact& contact);
    void AddForce();
};
