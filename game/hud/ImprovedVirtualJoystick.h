#pragma once

#include "engine/ui/TouchJoystick.h"

// The on-screen joystick. Under the control type VirtualJoystickV2 its base follows the finger, small movements count as
// none and strength grows along a curve; under others it is a plain one.
class ImprovedVirtualJoystick : public TouchJoystick {
public:
    float radialDeadZone = 0.12f;    // part of the range without an answer
    float rangeMultiplier = 0.65f;
    float responseExponent = 1.2f;
    float opacityOverThings = 0.3f;  // at rest, while something of the world lies below it
    float opacityOverMarks = 0.1f;   // while that is the captain, an enemy or what he looks for

    bool IsImprovedMode() const;
    bool IsInputBlocked() const;     // a window covers the game; touches go through then
    float EffectiveMaxRange() const { return std::max(ComputedMaxRange() * rangeMultiplier, 0.0001f); }
    void CancelImprovedTouch(bool invokePointerUpEvent);

    bool Hit(Vector2 local) override;   // buttons of the world below it are free
    void OnEnable();
    void Update();
    void OnDisable();

protected:
    void Down(int pointer, Vector2 place) override;
    void Move(Vector2 place) override;

private:
    float OpacityOverWorld() const;
    float opacityOverNothing = 0;
    void OnFocusChanged(bool focused);
};
