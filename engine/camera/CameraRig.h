#pragma once

#include <memory>
#include <vector>

#include "engine/math/Curve.h"
#include "engine/math/Vector.h"
#include "engine/object/Asset.h"
#include "engine/object/Component.h"
#include "engine/object/Event.h"

class Camera;
class PostVolume;

// Something the camera follows. Weights pull, 0 lists it without pull; a dead target may stay listed.
struct CameraTarget {
    Ref<Object> target;
    float weightX = 1, weightY = 1;   // 0 to 100
    Vector2 offset;

private:
    friend class CameraRig;
    float presence = 1, change = 0;   // blends in and out; per second
};

// Changes where the camera goes or how much it shows, after the rig's own wish. Lower orders come first.
class CameraOverrider {
public:
    virtual int OverrideOrder() const { return 0; }
    virtual Vector2 OverridePosition(Vector2 wanted, float seconds) { return wanted; }
    virtual float OverrideHalfHeight(float wanted, float seconds) { return wanted; }

protected:
    ~CameraOverrider() = default;
};

// The follow camera on the object of a Camera: keeps its targets in view, softly. Sizes are read as full heights and
// widths in world units, but set and zoomed as half heights.
class CameraRig : public Component {
public:
    static constexpr int Order = -1000;   // before parallax layers, markers and bars look at the camera

    float smoothnessX = 0.15f, smoothnessY = 0.15f;   // s it lags behind; 0: none
    float offsetX = 0, offsetY = 0;
    float lowest = 0;                                 // part of the height below which whoever pulls most never sinks
    float inner = 0;                                  // part of the picture, around its middle, that he never leaves; 0: all of it
    std::vector<std::shared_ptr<CameraTarget>> targets;
    Event<Vector2> moved;                             // after each move, with the way it went

    std::shared_ptr<CameraTarget> AddTarget(Ref<Object> target, float weightX = 1, float weightY = 1, float blendTime = 0,
                                            Vector2 offset = {});
    void RemoveTarget(Ref<Object> target, float blendTime = 0);
    void RemoveAllTargets(float blendTime = 0);
    bool HasTarget(Ref<Object> target) const;

    Vector2 ScreenSize() const;                        // width and height now, full
    Vector2 StartScreenSize() const { return startSize; }
    void ResetStartScreenSize(Vector2 full) { startSize = full; }
    void SetHalfHeight(float worldUnits);              // at once; stops a running zoom
    void Zoom(float amount, float time, Ease ease = Ease::InOutQuad);   // adds to the half height; positive widens
    void ZoomTo(float halfHeight, float time, Ease ease = Ease::InOutQuad);
    void StopZoom() { zoomTime = 0; }
    // For extensions that take over the size and give it back.
    float LeaveSize();                                 // its own becomes the start's; answers it
    void TakeSize(float shownHalfHeight);              // a zoom under way goes on from there to its end
    float HalfHeight() const { return halfHeight; }

    void CentreOnTargets();                            // at once
    void ResetMovement() { velocity = {}; }
    void MoveTo(Vector2 position);                     // at once
    void FadeFromBlack(float seconds = 2);             // the picture is black at once and comes up; real time
    Vector2 Wanted() const { return wanted; }          // where the targets pull it

    void OnCreate();
    void OnEnable();
    void LateUpdate();

private:
    void Blend(float seconds);
    Vector2 Pull() const;
    float Narrow() const;                              // 1, or less on a phone held upright
    const CameraTarget* First() const;
    void KeepUp(float seconds);
    float catchingUp = 0;                              // units/s, with what has sunk too low

    Ref<Camera> camera;
    Vector2 position, velocity, wanted, shaken;        // shaken: what shakes added last
    Vector2 startSize;
    float halfHeight = 0, zoomFrom = 0, zoomBy = 0, zoomTime = 0, zoomPassed = 0;
    Ease zoomEase = Ease::Linear;
    float blackness = 0, blackFor = 0, blackPassed = 0;
    Ref<PostVolume> cover;                             // what makes the picture black
};

// Widens the view until all targets fit, for those without a pull only a little.
class CameraZoomToFit : public Component, public CameraOverrider {
public:
    float border = 3;             // world units around the targets
    float least = 0, most = 0;    // half heights; 0: the rig's start size, `widest` times as much
    float widest = 2;
    float glimpse = 1;            // times as much for targets without a pull
    float smoothness = 0.6f;      // s
    float patience = 0;           // s for which a wider view must be needed before it comes; it goes after twice as long
    void ResetSize() { fresh = true; }   // starts anew from the rig's size
    int OverrideOrder() const override { return 0; }
    float OverrideHalfHeight(float wanted, float seconds) override;
    void OnEnable() { ResetSize(); }
    void OnDisable();                    // the view stays as wide as it is

private:
    float current = 0, velocity = 0, goal = 0;
    float needed = 0, spare = 0;         // s for which more than that has been needed, or less was enough
    float base = 0, shown = 0;           // the rig's own size meanwhile; what it showed last
    bool fresh = true;
};

// Widens the view while the camera moves fast.
class CameraSpeedZoom : public Component, public CameraOverrider {
public:
    float fullSpeed = 25;     // world units/s at which it is at its widest
    float amount = 2;         // half height added there
    float smoothness = 0.8f;  // s
    int OverrideOrder() const override { return 10; }
    Vector2 OverridePosition(Vector2 wanted, float seconds) override;
    float OverrideHalfHeight(float wanted, float seconds) override;

private:
    Vector2 last;
    float speed = 0, added = 0, velocity = 0;
    bool known = false;
};

// Stops the edges of the view at four limits, each with a switch; centred when the range is too narrow.
class CameraBoundaries : public Component, public CameraOverrider {
public:
    bool useLeft = false, useRight = false, useTop = false, useBottom = false;
    float left = 0, right = 0, top = 0, bottom = 0;
    Vector2 beyond;   // parts of the view that may show what lies beyond: beside the limits, and below them
    int OverrideOrder() const override { return 1000; }
    Vector2 OverridePosition(Vector2 wanted, float seconds) override;
};

struct ShakePreset {
    float duration = 0.5f;
    Vector2 strength{1, 1};
    int vibrations = 10;         // per second
    float randomness = 0.2f;     // 0 to 1
    float firstAngle = -1;       // degrees; -1: any
    float rotation = 0;          // degrees
    float smoothness = 0.1f;     // s until it swings fully; 0: it starts with a kick
    bool ignoreTimeScale = false;
};

class ShakePresetAsset : public Asset {
public:
    ShakePreset shake;
};

class CameraShake : public Component {
public:
    void Shake(const ShakePreset& preset, float scale = 1);
    void ShakeNamed(const std::string& preset);       // an asset's name; for authored events
    void StopShaking() { shakes.clear(); }
    Vector2 Offset(float& rotation, float seconds, float realSeconds);   // the rig asks once a frame

private:
    struct Running {
        ShakePreset preset;
        float time = 0, angle = 0;
        float scale = 1;
    };
    std::vector<Running> shakes;
};
