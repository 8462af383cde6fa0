#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/animation/Tween.h"
#include "engine/math/Color.h"
#include "engine/math/Vector.h"
#include "engine/object/AuthoredEvent.h"
#include "engine/object/Component.h"
#include "game/flow/components/SecondOrderDynamics.h"

class Animator;
class Camera;
class FeedbackPlayer;
class MyFunction;
class Renderer;
class Skeleton;
class SpriteRenderer;

// Lets the game flow switch another object off while that is far outside the view.
class AddTuTurnOffWhenOffScreen : public Component {
public:
    Ref<MyFunction> MyFunctionSkr;
    Ref<Object> ObiektDoSprawdzenia;   // the one to switch; not this component's own
    void OnEnable();
    void OnDisable();
};

// Its up axis points at a target.
class AimToTarget : public Component {
public:
    Ref<Object> target;
    float Offset = 0;                  // degrees
    void Update();
};

// Named animations for timelines and authored events: three of an animator, three of a skeleton.
class AnimFromTimeline : public Component {
public:
    Ref<Skeleton> skeleton;
    Ref<Animator> Anim;
    std::string AnimName1, AnimName2, AnimName3, AnimName4, AnimName5, AnimName6;
    Ref<FeedbackPlayer> fedback1;
    void PlayAnim1();
    void PlayAnim2();
    void PlayAnim3();
    void PlayAnim4();
    void PlayAnim5();
    void PlayAnim6();
    void PlayFeedback1();
};

// A point that springs towards a target that comes near, and never goes far.
class AttractPoint : public Component {
public:
    Ref<Object> target;
    float attractStartDistance = 5, maxAttractDistance = 3;   // world units
    float frequency = 0.5f, damping = 0.5f, attractStrength = 2;
    void Start();
    void Update();

private:
    std::optional<SecondOrderDynamics> follower;
    Vector2 home;
};

// Blinks faster and faster, then goes back to its pool.
class BlinkAndDespawn : public Component {
public:
    Ref<SpriteRenderer> ObjToBlink;
    std::string PoolName = "P";
    float BlinkDuration = 2, StartBlinkingAfter = 5;   // s
    void OnEnable() { StartRoutine(BlinkAndDespawnRoutine()); }

private:
    Routine BlinkAndDespawnRoutine();
};

// On another physics layer while a finger touches the screen.
class ChangeLayerWhenTouching : public Component {
public:
    int MyDefaultLayer = 0, MyNewLayer = 0;
    void Update();
    void OnDisable();

private:
    bool touched = false;
};

// Tints renderers without touching their materials.
class ColorChanger : public Component {
public:
    std::vector<Ref<Renderer>> renderers;
    void ChangeColor(Color color) { UpdateColor(color); }
    void UpdateColor(Color color);
    void TweenColor(Color startColor, Color endColor, float duration);

private:
    Color shown;
};

// Switches objects off while this one is on.
class OnEnableDisable_Event : public Component {
public:
    bool WlaczNaDisableToCoWlaczone = true;   // and on again afterwards
    std::vector<Ref<Object>> WylaczNaOnEnable;
    AuthoredEvent<> OnEnableEvent, OnDisableEvent;
    void OnEnable();
    void OnDisable();
};

// Keeps the lighting camera as large as the main one's view.
class FixCameraLight2d : public Component {
public:
    static constexpr int Order = 500;
    Ref<Object> MainKam;
    Ref<Camera> cam2D;
    float Mnoznik = 2.7f;              // the main camera's distance for each unit of half height
    void FixCam2dIsHome(bool IsHome) { Mnoznik = IsHome ? 2 : 2.7f; }
    void OnEnable() { LateUpdate(); }
    void LateUpdate();
};
