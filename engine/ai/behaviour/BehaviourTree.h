#pragma once

#include <memory>
#include <string>

#include "engine/ai/behaviour/TreeTask.h"
#include "engine/data/Json.h"
#include "engine/data/Map.h"
#include "engine/object/Asset.h"

// Takes any JSON; the tree reads it itself, once for each owner.
struct TreeSource {
    static const ValueType& OwnValue();
};
struct TreeRoot {
    static const ValueType& OwnValue();
};

// An authored tree: content/data/<name>.json.
//     { "type": "TreeAsset",
//       "variables": { "Speed": 3, "Target": null },
//       "root": { "Selector": [
//           { "Sequence": { "abort": "Both", "children": [ { "SeesHero": { "range": 8 } }, { "Chase": { "speed": "$Speed" } } ] } },
//           { "Wait": { "seconds": 2 } } ] } }
// { "Tree": "Minds/Hurt" } stands for another tree's root; variables of the same name are one and the same.
// A task is its type's name with its fields; parents may have a bare list of children; a task without fields is a text.
class TreeAsset : public Asset {
public:
    TreeSource variables;
    TreeRoot root;

    static Ref<TreeAsset> FromText(const std::string& text, const std::string& name);   // made by code
    Json Top();

private:
    JsonText text;
    bool read = false;
};

// What a tree's variables begin with on one kind of owner: "BehaviourTree": { "tree": "Minds/Hops", "values": { "Jump": [7, 12] } }
class TreeValues {
public:
    static const ValueType& OwnValue();

private:
    friend class LoadedTree;
    friend class TreeValuesValue;
    Map<std::string, JsonText> given;
};

// A tree as it runs on one owner.
class LoadedTree : public std::enable_shared_from_this<LoadedTree> {
public:
    LoadedTree(BehaviourTree& owner, TreeAsset& asset);
    ~LoadedTree();

    TaskStatus Run(TreeTask& task);       // one frame of it
    void BreakOff(TreeTask& task);        // it and what runs below it
    void BreakOffAll();
    bool Over() const { return over; }    // the tree was swapped or stopped from inside; everybody returns at once
    void PhysicsStep(TreeTask& task);
    TaskStatus Reevaluate(TreeTask& condition);

    TreeVariables variables;
    TreeTask* root = nullptr;

private:
    friend class BehaviourTree;
    void TakeVariables(const Json& top);
    TreeTask* Build(const Json& json, Reading& reading);
    template <class Step>
    bool Guarded(Step&& step);

    BehaviourTree& owner;
    std::vector<std::unique_ptr<TreeTask>> tasks;
    bool over = false;
};

// Runs a behaviour tree on its object, a step each frame. It starts over after it ended. Switching the component off and
// on only pauses it; an object taken from a pool starts with a freshly loaded tree.
class BehaviourTree : public Component {
public:
    bool startsAtOnce = true;
    bool repeats = true;
    TreeValues values;                    // in the place of what the tree's file says

    Ref<TreeAsset> Tree() const { return tree; }
    void SetTree(Ref<TreeAsset> asset);   // stops the present one; StartTree runs the new one
    void StartTree();                     // from the start, with new tasks
    void StopTree();
    void PauseTree() { paused = true; }
    void ResumeTree() { paused = false; }
    bool Running() const { return running && !paused; }
    TaskStatus LastStatus() const { return last; }

    // Variables by name, for code outside the tree.
    template <class T>
    T Value(const std::string& name) {
        return TreeVariables::In<T>(*Slot(name)).value;
    }
    template <class T>
    void SetValue(const std::string& name, T value) {
        TreeVariables::In<T>(*Slot(name)).value = std::move(value);
    }
    // Puts another variable in its place; tasks bound to the name see the new one.
    void SetVariable(const std::string& name, std::shared_ptr<AnyTreeVariable> variable) { Slot(name)->now = std::move(variable); }

    template <class T>
    T* FindTask() {                       // the first one of a type; none before the tree is loaded
        if (!loaded) return nullptr;
        for (const auto& task : loaded->tasks) {
            if (T* found = dynamic_cast<T*>(task.get())) return found;
        }
        return nullptr;
    }

    const std::shared_ptr<LoadedTree>& Loaded() const { return loaded; }

    void Start();
    void OnTaken(Pool&);
    void Update();
    void PhysicsStep();
    void OnDestroy();

private:
    void Load();
    std::shared_ptr<TreeVariables::Slot> Slot(const std::string& name);

    Ref<TreeAsset> tree;
    std::shared_ptr<LoadedTree> loaded;
    bool running = false, paused = false;
    bool fresh = false;                   // loaded, but not run yet
    TaskStatus last = TaskStatus::Inactive;
};
