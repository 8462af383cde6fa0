#pragma once

#include "engine/animation/Tween.h"
#include "engine/math/Curve.h"
#include "engine/object/Component.h"
#include "engine/physics/Layers.h"

class FeedbackPlayer;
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
