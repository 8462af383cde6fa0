#pragma once

#include <memory>
#include <vector>

#include "engine/ai/behaviour/TreeValue.h"
#include "engine/object/Object.h"

class BehaviourTree;
class LoadedTree;

enum class TaskStatus : uint8_t { Inactive = 0, Failure = 1, Success = 2, Running = 3 };

// A node of a behaviour tree. Game tasks derive from TreeAction or TreeCondition, write the steps they need and name
// their fields with DESCRIBE. Fields keep their values from run to run, as long as the tree is loaded.
class TreeTask : public Entity {
public:
    BehaviourTree* tree = nullptr;
    Object* object = nullptr;             // that has the tree

    ~TreeTask() override = default;

    virtual void OnAwake() {}             // once, when the tree is loaded
    virtual void OnStart() {}             // each time it is entered
    virtual TaskStatus OnUpdate() { return TaskStatus::Success; }   // each frame while it runs
    virtual void OnPhysicsStep() {}       // each physics step while it runs
    virtual void OnEnd() {}               // after success, failure or being broken off

    TaskStatus Status() const { return status; }
    Vector3 Position() const { return object->Position(); }
    template <class T>
    Ref<T> Get() const {
        return object->Get<T>();
    }
    // Runs on the tree's component and may outlive the task's turn, even the tree.
    RoutineHandle StartRoutine(Routine routine);

protected:
    friend class LoadedTree;
    friend class TreeParent;

    // Runs what it is for one frame; parents run their children.
    virtual TaskStatus Tick(LoadedTree& run) { return OnUpdate(); }
    virtual bool IsCondition() const { return false; }
    virtual void EachChild(const std::function<void(TreeTask&)>&) {}

private:
    TaskStatus status = TaskStatus::Inactive;
};

class TreeAction : public TreeTask {};

// Tests something. It may answer Running and so hold its branch.
class TreeCondition : public TreeTask {
protected:
    bool IsCondition() const override { return true; }
};

// When a condition among a parent's children, answered before, answers otherwise by now, its parent starts again there.
enum class TreeAbort : uint8_t {
    None,
    Self,            // while a later child of the same parent runs
    LowerPriority,   // while a later brother of the parent runs
    Both
};

// A node with children: sequences, selectors, decorators.
class TreeParent : public TreeTask {
public:
    TreeAbort abort = TreeAbort::None;
    const std::vector<TreeTask*>& Children() const { return children; }

protected:
    friend class LoadedTree;
    void EachChild(const std::function<void(TreeTask&)>& call) override {
        for (TreeTask* child : children) call(*child);
    }
    // Whether a condition that counts for `abort` has changed its answer; then the child it stands in.
    int ChangedCondition(LoadedTree& run, size_t before);
    virtual bool ChangesAnswer() const { return false; }   // of its one child
    static bool Changed(LoadedTree& run, TreeTask& task);

    std::vector<TreeTask*> children;
};
