#pragma once

#include <limits>
#include <string>

#include "engine/math/Matrix.h"
#include "engine/object/AuthoredEvent.h"
#include "engine/object/Component.h"
#include "game/controls/IStopSterowanie.h"

class InputPlayer;
class MyFunction;
struct Gesture;

// Turns a target smoothly towards each swipe; a double tap points it away from the tap.
class RotZBaseSwipe : public Component, public IStopSterowanie {
public:
    bool WylaczSterowanie = false;   // switched off
    Ref<MyFunction> MyFunctionSkr;
    Ref<Object> TargetToRot;         // none: only the tap counts
    float AngleSmoth = 0, AngleSmothV = 0;   // degrees, degrees/s

    void iSterowanie(bool off) override { WylaczSterowanie = off; }
    void OnEnable();
    void OnDisable();

private:
    void OnSwiped(const Gesture& gesture);
    void OnDoubleTapped(const Gesture& gesture);
};

// Points a target in one of eight directions: by swipes under touch controls, else by the movement input.
class RotZBaseSwipe2 : public Component, public IStopSterowanie {
public:
    Ref<Object> TargetToRot;
    float AngleSmoth = 0, AngleSmothV = 0;
    Quaternion targetRotation;
    float rotationSpeed = 10;   // 1/s
    float lastDirectionAngle = std::numeric_limits<float>::quiet_NaN();   // so that the first one counts
    Ref<MyFunction> MyFunctionSkr;
    bool StopSreowanieTT = false;   // switched off

    void iSterowanie(bool off) override { StopSreowanieTT = off; }
    void OnEnable();
    void Update();
    void OnDisable();

private:
    void OnSwiped(const Gesture& gesture);
    bool TurnTo(Vector2 direction);   // false while it is the same eighth

    InputPlayer* player = nullptr;
};

// Faces where it is moving.
class RotZBaseOnVelocity : public Component {
public:
    Vector3 lastPos, LastPosSmoth, lastPosSmothV, velocity;

    void OnEnable();
    void PhysicsStep();
};

// Moves the follow camera nearer and farther on pinches.
class PitchSterowanieKamera : public Component {
public:
    Ref<MyFunction> myFunction;

    void OnEnable();
    void OnDisable();

private:
    void OnPinched(const Gesture& gesture);
};

// Makes an object of the world a button under a finger.
class OnSimpleTapBtn : public Component {
public:
    AuthoredEvent<> OnSimpleTap;
    std::string action;   // input that does the same as a tap; may be none
    static bool IsAt(Vector2 screen);

    void OnEnable();
    void Update();
    void OnDisable();

private:
    void OnTouchStarted(const Gesture& gesture);
    void OnTouchEnded(const Gesture& gesture);
    void OnSimpleTapped(const Gesture& gesture);
};
