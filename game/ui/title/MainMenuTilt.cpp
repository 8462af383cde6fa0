// What moves the title's picture: the pointer, or on a phone its tilt.
#include "engine/Engine.h"
#include "engine/input/Input.h"
#include "engine/time/Time.h"
#include "game/ui/title/MainMenuParallaxView.h"

// -1 to 1 on each axis; 0 in the middle of the screen, or held level.
Vector2 MainMenuParallaxView::ReadParallaxInput() {
    // A window without a size would mean a division by zero below.
    if (Screen::width < 1 || Screen::height < 1) return {};
    if (Engine::IsPhone() && useMobileTilt) return ReadMobileTilt();
    // A pointer at 1440 of 1920 gives 0.75 * 2 - 1 = 0.5; beyond the window's edge it stays at -1
    // or 1.
    auto part = [](float at, int size) { return Clamp(at / static_cast<float>(size) * 2 - 1, -1.0f, 1.0f); };
    return {part(Input::Pointer().x, Screen::width), part(Input::Pointer().y, Screen::height)};
}

Vector2 MainMenuParallaxView::ReadMobileTilt() {
    // The neutral position was stored in the axes of the former orientation and means nothing in
    // the new one.
    if (Screen::orientation != _mobileSensorOrientation) ResetMobileTiltCalibration();
    Vector2 acceleration = ReadAccelerometerTilt(), rotation = ReadGyroscopeTilt();
    // The stronger reading is taken whole, never a blend. A sensor without a usable value returns
    // zero and so gives way to the other.
    Vector2 tilt = acceleration.LengthSquared() > rotation.LengthSquared() ? acceleration : rotation;
    // The swap comes first, so the two inversions apply to the axes as they are after it.
    if (swapMobileTiltAxes) std::swap(tilt.x, tilt.y);
    if (invertMobileTiltX) tilt.x = -tilt.x;
    if (invertMobileTiltY) tilt.y = -tilt.y;
    return {ApplyDeadZone(tilt.x, mobileTiltDeadZone), ApplyDeadZone(tilt.y, mobileTiltDeadZone)};
}

// What is left beyond the dead zone, stretched to the whole way again.
float MainMenuParallaxView::ApplyDeadZone(float value, float deadZone) {
    float size = std::min(std::fabs(value), 1.0f);
    // A dead zone of 1 or more would leave nothing to divide by. With 0.025, a value of 0.5125
    // becomes 0.4875 / 0.975 = 0.5, and one of 0.02 becomes 0.
    if (size <= deadZone || deadZone >= 1) return 0;
    return std::copysign(Clamp01((size - deadZone) / (1 - deadZone)), value);
}

Vector2 MainMenuParallaxView::ReadAccelerometerTilt() {
    Vector3 acceleration = Input::Accelerometer().value_or(Vector3());
    if (acceleration.LengthSquared() < 0.01f) return {};
    Vector2 tilt = RemapSensorAxesToScreen(acceleration);
    // The first usable reading becomes the neutral one, so the tilt starts at zero.
    if (!std::exchange(_mobileTiltCalibrated, true)) _mobileTiltNeutral = tilt;
    return (tilt - _mobileTiltNeutral) * mobileTiltSensitivity;
}

Vector2 MainMenuParallaxView::ReadGyroscopeTilt() {
    std::optional<Quaternion> attitude = Input::Attitude();
    // The attitude is ignored for the first 0.2 s, so that an early reading does not become the
    // neutral one.
    bool settling = Time::RealNow() - _mobileSensorStartedAt < 0.2;
    // A rotation has a squared length of 1; far less than that is no real attitude.
    if (!attitude || settling || Vector3(attitude->x, attitude->y, attitude->z).LengthSquared() + attitude->w * attitude->w < 0.5f)
        return {};
    Quaternion turned = ConvertGyroscopeAttitude(*attitude);
    if (!std::exchange(_mobileAttitudeCalibrated, true)) _mobileAttitudeNeutral = turned;
    Quaternion since = _mobileAttitudeNeutral.Inverse() * turned;
    // A quaternion and its negative are the same rotation; with w at 0 or above the angle is at
    // most 180 degrees.
    if (since.w < 0) since = {-since.x, -since.y, -since.z, -since.w};   // the short way round
    Vector3 sine(since.x, since.y, since.z);
    float degrees = 2 * std::atan2(sine.Length(), since.w) * 180 / Pi;
    // The axis times the angle gives degrees about each axis. With a range of 18 and a sensitivity
    // of 2, a turn of 9 degrees already goes the whole way. The floor of 5 keeps a tiny range from
    // dividing by nearly nothing.
    return RemapRotationToScreen(sine.Normalized() * degrees) / std::max(mobileTiltRangeDegrees, 5.0f) * mobileTiltSensitivity;
}

// The sensor counts with a z axis that points the other way.
Quaternion MainMenuParallaxView::ConvertGyroscopeAttitude(const Quaternion& attitude) {
    return {attitude.x, attitude.y, -attitude.z, -attitude.w};
}

Vector2 MainMenuParallaxView::RemapSensorAxesToScreen(Vector2 deviceAxes) {
    auto [x, y] = deviceAxes;
    switch (Screen::orientation) {
        case ScreenOrientation::PortraitUpsideDown:
            return {-x, -y};
        case ScreenOrientation::LandscapeLeft:
            return {-y, x};
        case ScreenOrientation::LandscapeRight:
            return {y, -x};
        default:
            return {x, y};
    }
}

Vector2 MainMenuParallaxView::RemapRotationToScreen(Vector3 deviceRotation) {
    float x = deviceRotation.x, y = deviceRotation.y;
    switch (Screen::orientation) {
        case ScreenOrientation::PortraitUpsideDown:
            return {-y, x};
        case ScreenOrientation::LandscapeLeft:
            return {-x, -y};
        case ScreenOrientation::LandscapeRight:
            return {x, y};
        default:
            return {y, -x};
    }
}

void MainMenuParallaxView::InitializeMobileTiltSensor() {
    _mobileSensorStartedAt = Time::RealNow();
    ResetMobileTiltCalibration();
}

// However the phone is held next counts as level.
void MainMenuParallaxView::ResetMobileTiltCalibration() {
    // Remembered so that ReadMobileTilt resets once per change of orientation.
    _mobileSensorOrientation = Screen::orientation;
    _mobileTiltCalibrated = _mobileAttitudeCalibrated = false;
    _mobileTiltNeutral = _smoothedPointer = {};
    _mobileAttitudeNeutral = {};
}
