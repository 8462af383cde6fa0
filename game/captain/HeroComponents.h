#pragma once

#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "engine/object/Event.h"
#include "engine/physics/Layers.h"

class Animator;
class Body;
class FeedbackPlayer;
class Material;
class MyFunction;
class SpringPose;
struct Contact;

// Turns its object's top towards where it flies.
class FlyingCharacterController : public Component {
public:
    float rotationSpeed = 10;       // part of the turn a second
    Ref<Body> rb;
    void Start();
    void Update();

private:
    Vector2 lastPosition;
};

// Things that wobble when the hero brushes past.
class OnTrigerPlayFeedback : public Component {
public:
    Ref<FeedbackPlayer> feedbackPlayer;
    Ref<SpringPose> springRotation, springRotation2;
    LayerMask MaskiNaKtoreReaguje;
    float IntensywnoscSEt = 10;     // degrees a second for each unit a second
    std::string Tag = "Player";
    void OnTriggerBegin(const Contact& contact);
};

// Its object is the hero, for everybody.
class OnEnableAddToPlayer : public Component {
public:
    Ref<MyFunction> myFunction;
    void OnEnable();
};

// How warm his lamp makes the ground of a planet: much in a cave, little under the sky. Outlines stay dark in it.
class HeadLamp : public Component {
public:
    std::vector<Ref<Material>> ground;       // what it shines on
    float inCaves = 1, outside = 0.3f;       // 0 to 1
    void Update();
    void OnDisable();

private:
    void Shine();
    float bright = 0;
};

// Holds a hero's animator, for whoever moves him.
class AnimSkrypt : public Component {
public:
    Ref<Animator> Anim;
};

struct PlayerActions {
    static inline Event<Vector2> Jump;   // how fast the hero jumps off, units/s
};
