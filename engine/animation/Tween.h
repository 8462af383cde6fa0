#pragma once

#include <functional>
#include <memory>
#include <type_traits>
#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Curve.h"
#include "engine/object/Object.h"

struct TweenState;

enum class LoopKind : uint8_t { Restart, ThereAndBack, GoOn /* each round adds to the last */ };
enum class TweenTime : uint8_t { Game, Real, PhysicsStep };

// A value on its way to another. The handle is light; everything set on it counts from the next frame on. A tween whose
// target died ends quietly.
class Tween {
public:
    Tween() = default;
    bool Active() const;    // not ended, not killed
    explicit operator bool() const { return Active(); }

    Tween& SetEase(Ease ease, float overshoot = 1.70158f);
    Tween& SetEase(Curve curve);
    Tween& SetDelay(float seconds);            // the start value is read when it ends
    Tween& SetLoops(int rounds, LoopKind kind = LoopKind::Restart);   // -1: endless
    Tween& SetRelative(bool on = true);        // the goal is a distance
    Tween& SetTime(TweenTime time);
    Tween& SetRealTime(bool on = true) { return SetTime(on ? TweenTime::Real : TweenTime::Game); }
    Tween& SetTarget(Ref<Entity> target);      // it dies with it, and is found by it
    Tween& OnStart(std::function<void()> call);      // after the delay
    Tween& OnStep(std::function<void()> call);       // after each change
    Tween& OnComplete(std::function<void()> call);

    // Leaves the value where it is and calls nothing; or jumps to the end and completes now.
    void Kill(bool complete = false);
    void Complete() { Kill(true); }
    void Pause(bool on = true);
    float Duration() const;   // one round, without delay
    float Elapsed() const;

private:
    friend class Tweens;
    friend class TweenSequence;
    explicit Tween(std::shared_ptr<TweenState> state) : state(std::move(state)) {}
    std::shared_ptr<TweenState> state;
};

// Tweens one after the other, side by side, and calls between them. It runs as soon as it is made; its members follow it.
class TweenSequence : public Tween {
public:
    TweenSequence();
    TweenSequence& Append(Tween tween);                  // after all that is there
    TweenSequence& Join(Tween tween);                    // beside the last one appended
    TweenSequence& Insert(float at, Tween tween);
    TweenSequence& AppendPause(float seconds);
    TweenSequence& AppendCall(std::function<void()> call);
    TweenSequence& InsertCall(float at, std::function<void()> call);

private:
    float last = 0;   // where the last appended one begins
};

class Tweens {
public:
    // Any number, vector or colour, through a getter and a setter.
    template <class Get, class Set, class T = std::invoke_result_t<Get>>
    static Tween To(Ref<Entity> target, Get get, Set set, std::type_identity_t<T> goal, float duration) {
        struct Way {
            T from{}, to{};
        };
        auto way = std::make_shared<Way>();
        return Make(
            target, duration,
            [way, get, goal](bool relative) {
                way->from = get();
                way->to = relative ? way->from + goal : goal;
            },
            [way, set](float t) { set(way->from + (way->to - way->from) * t); });
    }
    // A member of something that lives as long as the target.
    template <class T>
    static Tween To(Ref<Entity> target, T& value, std::type_identity_t<T> goal, float duration) {
        return To(target, [&value] { return value; }, [&value](T now) { value = now; }, goal, duration);
    }
    // `begin` reads the start value, `apply` gets the eased way from 0 to 1.
    static Tween Make(Ref<Entity> target, float duration, std::function<void(bool relative)> begin, std::function<void(float)> apply);
    static Tween Wait(float seconds, std::function<void()> then);   // real or game time, as set

    // With TweenTime::PhysicsStep a body travels, and touches what is on its way.
    static Tween Move(Ref<Object> object, Vector3 goal, float duration);        // in the world
    static Tween MoveX(Ref<Object> object, float goal, float duration);
    static Tween MoveLocal(Ref<Object> object, Vector3 goal, float duration);
    static Tween Rotate(Ref<Object> object, Vector3 eulerAngles, float duration);        // the shorter way
    static Tween RotateLocal(Ref<Object> object, Vector3 eulerAngles, float duration);   // relative: full turns count
    static Tween Scale(Ref<Object> object, Vector3 goal, float duration);
    static Tween Scale(Ref<Object> object, float goal, float duration) { return Scale(object, Vector3(goal, goal, goal), duration); }
    // Through all points, smoothly and at an even pace; turning along the way if asked.
    static Tween Path(Ref<Object> object, std::vector<Vector3> points, float duration, bool facing = false);

    // Swings about where the value is and ends there, also when killed on the way.
    static Tween PunchPosition(Ref<Object> object, Vector3 strength, float duration, int vibrations = 10, float elasticity = 1);
    static Tween PunchRotation(Ref<Object> object, Vector3 strength, float duration, int vibrations = 10, float elasticity = 1);
    static Tween PunchScale(Ref<Object> object, Vector3 strength, float duration, int vibrations = 10, float elasticity = 1);
    static Tween ShakePosition(Ref<Object> object, Vector3 strength, float duration, int vibrations = 10, float randomness = 90, bool fading = true);
    static Tween ShakeRotation(Ref<Object> object, Vector3 strength, float duration, int vibrations = 10, float randomness = 90, bool fading = true);

    static int Kill(Ref<Entity> target, bool complete = false);   // all of this target; how many
    static void KillBelow(Object& top);                           // of the object, its components and all below

    static void Advance(TweenTime time, float seconds);   // the engine's side
    static void Clear();
};
