#pragma once

#include "engine/math/Vector.h"
#include "engine/object/AuthoredEvent.h"
#include "engine/object/Component.h"
#include "engine/physics/Layers.h"
#include "game/controls/IStopSterowanie.h"

class Body;
class InputPlayer;
class MyFunction;
class TargetJoint;
struct Gesture;

// Flies the lander: a joint pulls it after a dot that a finger leads, to a tapped place, or ahead along a stick.
class UseTargetJointToMove : public Component, public IStopSterowanie {
public:
    Ref<MyFunction> MyFunctionSkr;
    Ref<Object> PrefKropka;                          // template of the dot; none: it can't be seen
    Ref<TargetJoint> TargetJoint2D;
    LayerMask MaskaBudynkow = LayerMask(0);          // slows down before these
    int PlayerId = 0;
    float MaxSpeed = 12;                             // world units/s; a dot pulls no faster
    float tapArrivalDistance = 0.75f, tapBraking = 0.85f;
    float accelerationTime = 0.1f;                   // s
    float MaxJoystickSpeed = 6;
    AuthoredEvent<bool, bool> IsTouchIsWylaczamSterowanie;   // the joint pulls, steering is off
    bool WylaczSterowanie = false;

    void iSterowanie(bool Stop) override;
    void Sterowanie(bool value);                     // for scenes; true: off, and soon it settles where it was led last
    void ZadokujPoChwili();
    void OnCreate();
    void OnEnable();
    void OnDisable();
    void PhysicsStep();

private:
    void OnTouchStarted(const Gesture& gesture);
    void OnTouched(const Gesture& gesture);
    void OnSwiped(const Gesture& gesture);
    void OnTouchEnded(const Gesture& gesture);
    void Released();
    void OnGotOut();
    bool Ignores(const Gesture& gesture) const;
    bool SetTap(const Gesture& gesture);             // false: another kind of control
    void BeginHere();
    void Pull(bool on);
    void FollowStick();
    void FollowDot();
    void StayInPlace();
    void Sink();
    void Hover();
    void WaitInTheAir(bool on, Vector2 place);
    Ref<Body> Rig;
    Ref<Object> ZespanowanaKropka;
    Vector2 StartPoz, StartPozStartku, joystickVelocity, velocitySmoothRef;
    bool ResetujRuch = false, tapTargetActive = false;
    bool hovers = false;                             // it waits for him
    Vector2 stoodAt{Infinity, Infinity};             // on the ground, without him
    bool steered = false;                            // since he sat down in it; before that it waits, or sinks gently to where he arrives
    bool beenOut = false;                            // he has arrived
};

// Keeps the lander upright: it leans into its flight and stands flat on the ground.
class StatekRotDoGround : public Component, public IStopSterowanie {
public:
    LayerMask MaskaZiemi = LayerMask(0);
    float Dyst = 4;                                  // from where on it minds the ground, world units
    bool StopSterowanie = false;                     // something else moves it

    void iSterowanie(bool Stop) override { StopSterowanie = Stop; }
    void OnCreate();
    void OnEnable();
    void PhysicsStep();

private:
    Ref<Body> Rig;
    Vector3 OldPoz;
    float AngleSmothVel = 0, VelXSmmoth = 0, VelXVel = 0, SmothAngle = 0;
};

// A simpler way to fly a lander, in place of the first one above: each swipe pushes it.
class StatekMover : public Component {
public:
    float MaxSpeed = 12;         // world units/s; it brakes above that
    float Accleration = 60;      // force of a push

    void OnEnable();
    void OnDisable();

private:
    void OnSwiped(const Gesture& gesture);
    void OnTouchEnded(const Gesture& gesture);
};
