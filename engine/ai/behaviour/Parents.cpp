#include "engine/ai/behaviour/BehaviourTree.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"

DESCRIBE(TreeTask)
DESCRIBE_FROM(TreeParent, TreeTask, abort)

// Changes the answer of its one child; a condition in it counts as if it stood in its place.
class TreeAnswer : public TreeParent {
protected:
    bool ChangesAnswer() const override { return true; }
    virtual TaskStatus Change(TaskStatus answer) const = 0;
    TaskStatus Tick(LoadedTree& run) override {
        TaskStatus status = children.empty() ? TaskStatus::Success : run.Run(*children[0]);
        return status == TaskStatus::Success || status == TaskStatus::Failure ? Change(status) : status;
    }
};

// Whether a condition that was answered in this round answers otherwise by now.
bool TreeParent::Changed(LoadedTree& run, TreeTask& task) {
    if (task.status == TaskStatus::Inactive) return false;
    auto* parent = dynamic_cast<TreeParent*>(&task);
    if (parent) return parent->ChangesAnswer() && !parent->children.empty() && Changed(run, *parent->children[0]);
    return task.IsCondition() && run.Reevaluate(task) != task.status;
}

// Finds a condition among the children before `before` whose answer is another one by now. Conditions that stand right
// below a parent that watches for its later brothers count as well.
int TreeParent::ChangedCondition(LoadedTree& run, size_t before) {
    for (size_t i = 0; i < before && i < children.size(); ++i) {
        TreeTask* child = children[i];
        if (abort == TreeAbort::Self || abort == TreeAbort::Both) {
            if (Changed(run, *child)) return static_cast<int>(i);
            if (run.Over()) return -1;
        }
        auto* parent = dynamic_cast<TreeParent*>(child);
        if (!parent || (parent->abort != TreeAbort::LowerPriority && parent->abort != TreeAbort::Both)) continue;
        for (TreeTask* inner : parent->children) {
            if (Changed(run, *inner)) return static_cast<int>(i);
            if (run.Over()) return -1;
        }
    }
    return -1;
}

namespace {

// Runs children one after the other until one answers `Stop`.
template <TaskStatus Stop>
class InTurn : public TreeParent {
public:
    void OnStart() override {
        at = 0;
        Arrange();
    }

protected:
    virtual void Arrange() {}
    TaskStatus Tick(LoadedTree& run) override {
        if (at > 0) {
            int changed = ChangedCondition(run, at);
            if (run.Over()) return TaskStatus::Inactive;
            if (changed >= 0) {
                run.BreakOff(*children[at]);
                at = static_cast<size_t>(changed);
            }
        }
        for (; at < children.size(); ++at) {
            TaskStatus status = run.Run(*children[at]);
            if (run.Over()) return TaskStatus::Inactive;
            if (status == TaskStatus::Running || status == Stop) return status;
        }
        return Stop == TaskStatus::Failure ? TaskStatus::Success : TaskStatus::Failure;
    }

private:
    size_t at = 0;
};

void Shuffle(std::vector<TreeTask*>& tasks) {
    for (size_t i = tasks.size(); i > 1; --i) std::swap(tasks[i - 1], tasks[static_cast<size_t>(Random::Range(0, static_cast<int>(i)))]);
}

}

// All in order; the first failure ends it.
class TreeSequence : public InTurn<TaskStatus::Failure> {};
// The first that does not fail.
class TreeSelector : public InTurn<TaskStatus::Success> {};
class TreeRandomSequence : public TreeSequence {
protected:
    void Arrange() override { Shuffle(children); }
};
class TreeRandomSelector : public TreeSelector {
protected:
    void Arrange() override { Shuffle(children); }
};

// All at once. It fails with the first failure and succeeds when all have; as a race it succeeds with the first success
// and fails when all have.
class TreeParallel : public TreeParent {
public:
    bool race = false;

protected:
    void OnStart() override { done.assign(children.size(), false); }
    TaskStatus Tick(LoadedTree& run) override {
        TaskStatus decides = race ? TaskStatus::Success : TaskStatus::Failure;
        bool all = true;
        for (size_t i = 0; i < children.size(); ++i) {
            if (done[i]) continue;
            TaskStatus status = run.Run(*children[i]);
            if (run.Over()) return TaskStatus::Inactive;
            if (status == TaskStatus::Running) {
                all = false;
                continue;
            }
            done[i] = true;
            if (status != decides) continue;
            for (TreeTask* child : children) run.BreakOff(*child);
            return decides;
        }
        return !all ? TaskStatus::Running : race ? TaskStatus::Failure : TaskStatus::Success;
    }

private:
    std::vector<bool> done;
};

class TreeInverter : public TreeAnswer {
protected:
    TaskStatus Change(TaskStatus answer) const override {
        return answer == TaskStatus::Success ? TaskStatus::Failure : TaskStatus::Success;
    }
};
class TreeReturnSuccess : public TreeAnswer {
protected:
    TaskStatus Change(TaskStatus) const override { return TaskStatus::Success; }
};
class TreeReturnFailure : public TreeAnswer {
protected:
    TaskStatus Change(TaskStatus) const override { return TaskStatus::Failure; }
};

// Runs its child again and again, once a frame at most.
class TreeRepeater : public TreeParent {
public:
    TreeValue<int> count = 0;            // 0: for ever
    TreeValue<bool> untilFailure = false;
    TreeValue<bool> untilSuccess = false;

protected:
    void OnStart() override { rounds = 0; }
    TaskStatus Tick(LoadedTree& run) override {
        if (children.empty()) return TaskStatus::Success;
        TaskStatus status = run.Run(*children[0]);
        if (run.Over() || status == TaskStatus::Running) return status;
        if (untilFailure && status == TaskStatus::Failure) return TaskStatus::Success;
        if (untilSuccess && status == TaskStatus::Success) return TaskStatus::Success;
        return count > 0 && ++rounds >= count ? status : TaskStatus::Running;
    }

private:
    int rounds = 0;
};

DESCRIBE_FROM(TreeSequence, TreeParent)
DESCRIBE_FROM(TreeSelector, TreeParent)
DESCRIBE_FROM(TreeRandomSequence, TreeParent)
DESCRIBE_FROM(TreeRandomSelector, TreeParent)
DESCRIBE_FROM(TreeParallel, TreeParent, race)
DESCRIBE_FROM(TreeInverter, TreeParent)
DESCRIBE_FROM(TreeReturnSuccess, TreeParent)
DESCRIBE_FROM(TreeReturnFailure, TreeParent)
DESCRIBE_FROM(TreeRepeater, TreeParent, count, untilFailure, untilSuccess)
