#include "engine/ai/behaviour/BehaviourTree.h"
#include "engine/animation/Animator.h"
#include "engine/math/Random.h"
#include "engine/object/AuthoredEvent.h"
#include "engine/object/Describe.h"
#include "engine/time/Time.h"

// Leaves that serve any tree.

// Lets some game time pass.
class TreeWait : public TreeAction {
public:
    TreeValue<float> seconds = 1.0f;
    TreeValue<float> atMost = 0.0f;      // above `seconds`: any time between the two

    void OnStart() override { until = Time::NowExact() + (atMost > seconds ? Random::Range(seconds.Get(), atMost.Get()) : seconds.Get()); }
    TaskStatus OnUpdate() override { return Time::NowExact() >= until ? TaskStatus::Success : TaskStatus::Running; }

private:
    double until = 0;
};

// Stays until something else takes over.
class TreeIdle : public TreeAction {
public:
    TaskStatus OnUpdate() override { return TaskStatus::Running; }
};

// Compares a variable of the tree.
class TreeIsTrue : public TreeCondition {
public:
    TreeValue<bool> value;
    TaskStatus OnUpdate() override { return value ? TaskStatus::Success : TaskStatus::Failure; }
};
class TreeSetTrue : public TreeAction {
public:
    TreeValue<bool> value;
    bool to = true;
    TaskStatus OnUpdate() override {
        value = to;
        return TaskStatus::Success;
    }
};

// Tests a number of the tree: { "Compare": { "value": "$Distance", "is": "Less", "than": 3 } }. CompareWhole is for
// variables that hold whole numbers.
enum class TreeComparison : uint8_t { Less, LessOrEqual, Equal, NotEqual, GreaterOrEqual, Greater };

template <class Number>
class TreeComparing : public TreeCondition {
public:
    TreeValue<Number> value, than;
    TreeComparison is = TreeComparison::Less;
    TaskStatus OnUpdate() override { return Holds(value, than) ? TaskStatus::Success : TaskStatus::Failure; }

private:
    bool Holds(Number a, Number b) const {
        switch (is) {
            case TreeComparison::Less: return a < b;
            case TreeComparison::LessOrEqual: return a <= b;
            case TreeComparison::Equal: return a == b;
            case TreeComparison::NotEqual: return a != b;
            case TreeComparison::GreaterOrEqual: return a >= b;
            case TreeComparison::Greater: return a > b;
        }
        return false;
    }
};
class TreeCompare : public TreeComparing<float> {};
class TreeCompareWhole : public TreeComparing<int> {};

// Plays a state of an animator from its beginning and runs until it has ended, or until another one took its place. It
// fails when there is no such state.
class TreePlayState : public TreeAction {
public:
    TreeValue<Ref<Animator>> animator;   // none: the one on the tree's object or below it
    TreeValue<std::string> state;
    int layer = 0;
    float fade = 0.1f;                   // s
    bool waits = true;                   // off: it has only to begin. A state that loops never ends

    void OnStart() override {
        playing = animator.Get() ? animator.Get() : object->GetBelow<Animator>(true);
        found = playing && playing->HasState(layer, state.Get());
        if (!found) return;
        if (fade > 0) playing->CrossFadeSeconds(state.Get(), fade, layer);
        else playing->Play(state.Get(), layer, 0);
    }
    TaskStatus OnUpdate() override {
        if (!found || !playing) return TaskStatus::Failure;
        if (!waits) return TaskStatus::Success;
        Animator::StateInfo now = playing->Fading(layer) ? playing->Next(layer) : playing->Current(layer);
        return now.Is(state.Get()) && (now.loop || now.normalizedTime < 1) ? TaskStatus::Running : TaskStatus::Success;
    }

private:
    Ref<Animator> playing;
    bool found = false;
};

// Calls operations of components: { "Call": { "calls": [ { "target": "Muzzle", "call": "FireBullet.Fire" } ] } }
class TreeCall : public TreeAction {
public:
    AuthoredEvent<> calls;
    TaskStatus OnUpdate() override {
        calls.Raise();
        return TaskStatus::Success;
    }
};

DESCRIBE_ENUM(TreeComparison, Less, LessOrEqual, Equal, NotEqual, GreaterOrEqual, Greater)
DESCRIBE_FROM(TreeWait, TreeTask, seconds, atMost)
DESCRIBE_FROM(TreeIdle, TreeTask)
DESCRIBE_FROM(TreeIsTrue, TreeTask, value)
DESCRIBE_FROM(TreeSetTrue, TreeTask, value, to)
DESCRIBE_FROM(TreeCompare, TreeTask, value, is, than)
DESCRIBE_FROM(TreeCompareWhole, TreeTask, value, is, than)
DESCRIBE_FROM(TreePlayState, TreeTask, animator, state, layer, fade, waits)
DESCRIBE_FROM(TreeCall, TreeTask, calls)
