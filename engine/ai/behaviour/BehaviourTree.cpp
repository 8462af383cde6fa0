/*
 * Builds live tasks from JSON for one owner and runs them from the root. Reading an asset only
 * checks its root; LoadedTree's constructor creates the tasks, taking the owner's values before
 * the file's variables because the first start given to a name stays. Each frame Update hands the
 * root to Run, which starts, ticks and ends a task. Stopping sets `over` and ends what still runs,
 * and a Run still on the stack then returns Inactive. A task may stop or swap its own tree, so
 * callers hold a shared_ptr to the loaded tree while they work on it.
 */
#include "engine/ai/behaviour/BehaviourTree.h"

#include "engine/data/Content.h"
#include "engine/data/Log.h"
#include "engine/object/Describe.h"
#include "engine/scene/ObjectFile.h"

DESCRIBE(TreeAsset, variables, root)
DESCRIBE(BehaviourTree, tree, startsAtOnce, repeats, values, StartTree, StopTree, PauseTree, ResumeTree)
DESCRIBE_ENUM(TreeAbort, None, Self, LowerPriority, Both)
DESCRIBE_ENUM(TaskStatus, Inactive, Failure, Success, Running)

namespace {

constexpr const char* OtherTree = "Tree";

// The one member of { "Name": fields }, or a bare name.
std::string TaskName(const Json& json, Json& fields) {
    // `fields` stays as the caller made it, missing, so a bare name brings neither fields nor
    // children.
    if (json.IsString()) return std::string(json.AsString());
    for (auto [name, value] : json.Members()) {
        if (name == "note") continue;
        fields = value;
        return std::string(name);
    }
    // An empty object ends here, and so does one that holds nothing but a note.
    throw JsonError(json, "a task's name is expected");
}

// The engine's own tasks are called without their "Tree" in front.
const Type& TaskType(const std::string& name, const Json& json) {
    // "Wait" is looked up as "TreeWait" first, so an engine task hides another type that is
    // plainly called "Wait".
    const Type* type = Type::Find("Tree" + name);
    if (!type) type = Type::Find(name);
    // Build casts what create() returns to TreeTask without asking again, so the kind of the type
    // has to be settled here.
    if (!type || !type->create || !type->Is(Type::Of(typeid(TreeTask)))) throw JsonError(json, "there is no task \"" + name + "\"");
    return *type;
}

class TreeSourceValue : public ValueType {
public:
    TreeSourceValue() : ValueType(typeid(TreeSource), sizeof(TreeSource), false) {}
    void Copy(void*, const void*) const override {}
    void Write(JsonWriter& to, const void*) const override { to.Null(); }
    void Read(const Json& from, void*, Reading&) const override {}
};

// Writes a parsed value out again, level by level, so that it can become a text of its own. A
// missing value turns into null, which keeps the written JSON complete.
void Repeat(JsonWriter& to, const Json& from) {
    switch (from.GetKind()) {
        case Json::Kind::Missing:
        case Json::Kind::Null: return to.Null();
        case Json::Kind::Bool: return to.Value(from.AsBool());
        case Json::Kind::Integer: return to.Value(from.AsInt64());
        case Json::Kind::Number: return to.Value(from.AsDouble());
        case Json::Kind::String: return to.Value(from.AsString());
        case Json::Kind::Array:
            to.StartArray();
            for (Json item : from.Items()) Repeat(to, item);
            return to.EndArray();
        case Json::Kind::Object:
            to.StartObject();
            for (auto [name, value] : from.Members()) {
                to.Key(name);
                Repeat(to, value);
            }
            return to.EndObject();
    }
}

}

// A template changes single values of the one it is built on.
class TreeValuesValue : public ValueType {
public:
    TreeValuesValue() : ValueType(typeid(TreeValues), sizeof(TreeValues), false) {}
    void Copy(void* to, const void* from) const override { At(to) = At(from); }
    void Write(JsonWriter& to, const void* value) const override {
        to.StartObject();
        for (const auto& [name, text] : At(value).given) {
            to.Key(name);
            Repeat(to, text.Top());
        }
        to.EndObject();
    }
    void Read(const Json& from, void* value, Reading& reading) const override {
        // Names that are not given keep what they had: over { "Jump": [7, 12], "Speed": 3 }, a
        // template with { "Speed": 5 } leaves Jump at [7, 12] and sets Speed to 5.
        for (auto [name, given] : from.Members()) {
            JsonWriter text;
            Repeat(text, given);
            At(value).given[std::string(name)] = JsonText::Parse(text.Take(), reading.file);
        }
    }

private:
    static TreeValues& At(void* value) { return *static_cast<TreeValues*>(value); }
    static const TreeValues& At(const void* value) { return *static_cast<const TreeValues*>(value); }
};

namespace {

// Looks through the tasks, so that a wrong name shows when the asset is read and not when the first enemy comes.
class TreeRootValue : public ValueType {
public:
    TreeRootValue() : ValueType(typeid(TreeRoot), sizeof(TreeRoot), false) {}
    void Copy(void*, const void*) const override {}
    void Write(JsonWriter& to, const void*) const override { to.Null(); }
    void Read(const Json& from, void* value, Reading& reading) const override {
        Json fields;
        std::string task = TaskName(from, fields);
        // The name is checked, but this walk does not go on into the other tree's tasks.
        if (task == OtherTree) {
            if (!Assets::Find<TreeAsset>(std::string(fields.AsString()))) reading.Complain(fields, "there is no such tree");
            return;
        }
        const Type& type = TaskType(task, from);
        Json children = fields.IsArray() ? fields : Json();
        if (fields.IsObject()) {
            for (auto [name, given] : fields.Members()) {
                // An unknown field is complained about and the walk goes on, while an unknown task
                // throws and ends it. Children are accepted under any task here; whether it can
                // have them shows in Build.
                if (name == "children") children = given;
                else if (name != "note" && !type.FindField(name)) reading.Complain(given, type.name + " has no field \"" + std::string(name) + "\"");
            }
        }
        if (children.IsMissing()) return;
        for (Json child : children.Items()) Read(child, value, reading);
    }
};

}

const ValueType& TreeSource::OwnValue() {
    // Made on the first call, so it does not matter in which order the statics of different files
    // are set up.
    static const TreeSourceValue type;
    return type;
}

const ValueType& TreeValues::OwnValue() {
    static const TreeValuesValue type;
    return type;
}

const ValueType& TreeRoot::OwnValue() {
    static const TreeRootValue type;
    return type;
}

std::string TreeText(const Entity* target) {
    if (!target) return "null";
    if (const auto* object = dynamic_cast<const Object*>(target)) return object->name;
    if (const auto* component = dynamic_cast<const Component*>(target)) return component->object->name;
    const auto* asset = dynamic_cast<const Asset*>(target);
    return asset ? asset->name : std::to_string(target->Id());
}

std::string TreeText(const ValueType& type, const void* value) {
    JsonWriter writer;
    type.Write(writer, value);
    return writer.Take();
}

std::shared_ptr<TreeVariables::Slot> TreeVariables::Find(const std::string& name) {
    for (const auto& slot : slots) {
        if (slot->name == name) return slot;
    }
    // An unknown name gets an empty slot, so the result is never null and a task may name a
    // variable before a start is known. Whoever holds the slot keeps it when the list grows.
    return slots.emplace_back(std::make_shared<Slot>(Slot{name, nullptr, {}, nullptr}));
}

// --- Assets

Ref<TreeAsset> TreeAsset::FromText(const std::string& text, const std::string& name) {
    auto* asset = new TreeAsset;
    asset->name = name;
    asset->text = JsonText::Parse(text, name);
    // Keeps Top() from looking for a file of this name and replacing the text.
    asset->read = true;
    return asset;
}

Json TreeAsset::Top() {
    if (!read) {
        // Set before reading, so the file is tried once; if it is missing, later calls answer from
        // the empty text.
        read = true;
        std::string file = "data/" + name + ".json", content;
        if (Content::Read(file, content)) text = JsonText::Parse(content, file);
    }
    return text.Top();
}

// --- One tree on one owner

LoadedTree::LoadedTree(BehaviourTree& owner, TreeAsset& asset) : owner(owner) {
    Json top = asset.Top();
    Reading reading;
    reading.file = asset.name;
    reading.holder = reading.top = owner.object;
    // Lookups through `loading` reach this tree's variables while its fields are read. The former
    // pointer is put back below, also after a caught error, so a tree loaded in the middle of
    // another's loading does not disturb it.
    TreeVariables* outer = std::exchange(TreeVariables::loading, &variables);
    try {
        // These come before the file's variables: with "Speed": 5 here and "Speed": 3 in the file,
        // Speed starts at 5.
        for (const auto& [name, text] : owner.values.given) {
            auto slot = variables.Find(name);
            slot->start = text.Top();
            slot->owner = owner.object;
        }
        TakeVariables(top);
        root = Build(top["root"], reading);
        reading.Finish();
    } catch (const std::exception& error) {
        Log::Error(std::string("The tree ") + asset.name + " cannot run: " + error.what(), &owner);
        // Without a root StartTree leaves `running` false, but the variables can still be read and
        // set by name.
        root = nullptr;
    }
    TreeVariables::loading = outer;
}

LoadedTree::~LoadedTree() = default;

// What stands already counts.
void LoadedTree::TakeVariables(const Json& top) {
    Json given = top["variables"];
    if (given.IsMissing()) return;
    for (auto [name, value] : given.Members()) {
        auto slot = variables.Find(std::string(name));
        // An outer tree is taken before those it refers to, so its start wins over theirs. A slot
        // that has neither a variable nor a start yet still takes this one.
        if (slot->now || !slot->start.IsMissing()) continue;
        slot->start = value;
        slot->owner = owner.object;
    }
}

TreeTask* LoadedTree::Build(const Json& json, Reading& reading) {
    Json fields;
    std::string name = TaskName(json, fields);
    // The other tree's root goes straight into the parent's children; no task stands for the
    // reference itself, and both trees share one set of variables.
    if (name == OtherTree) {
        Json other = Assets::Find<TreeAsset>(std::string(fields.AsString()))->Top();
        TakeVariables(other);
        return Build(other["root"], reading);
    }
    const Type& type = TaskType(name, json);
    auto* task = static_cast<TreeTask*>(type.create());
    // Owned at once, so that an error further down does not leak it. Parents also come before
    // their children in this list, which is the order of OnAwake.
    tasks.emplace_back(task);
    task->tree = &owner;
    task->object = owner.object;
    auto* parent = dynamic_cast<TreeParent*>(task);
    Json children = fields.IsArray() ? fields : Json();
    if (fields.IsObject()) {
        for (auto [name, value] : fields.Members()) {
            // For a task that is no parent, "children" is looked up like any other field.
            if (name == "children" && parent) {
                children = value;
                continue;
            }
            if (name == "note") continue;
            const Field* field = type.FindField(name);
            if (!field) {
                reading.Complain(value, type.name + " has no field \"" + std::string(name) + "\"");
                continue;
            }
            try {
                // The offset is added to the TreeTask pointer, so TreeTask must lie at the very
                // start of the task's object.
                field->value->Read(value, reinterpret_cast<std::byte*>(task) + field->offset, reading);
            } catch (const JsonError& error) {
                reading.Complain(value, type.name + "." + field->name + ": " + error.what());
            }
        }
    }
    if (!children.IsMissing()) {
        // A bare list under a task that is no parent gets here and stops the whole tree from
        // loading.
        if (!parent) throw JsonError(children, type.name + " cannot have children");
        for (Json child : children.Items()) parent->children.push_back(Build(child, reading));
    }
    return task;
}

// What goes wrong in one step of a task is logged; the tree goes on.
template <class Step>
bool LoadedTree::Guarded(Step&& step) {
    try {
        step();
        return true;
    } catch (const std::exception& error) {
        Log::Exception(error, &owner);
        return false;
    }
}

// A task that throws fails.
TaskStatus LoadedTree::Run(TreeTask& task) {
    TaskStatus status = TaskStatus::Failure;
    bool well = true;
    if (task.status != TaskStatus::Running) {
        // Set before OnStart, so that a tree stopped from within it still gives this task its
        // OnEnd.
        task.status = TaskStatus::Running;
        task.EachChild([](TreeTask& child) { child.status = TaskStatus::Inactive; });
        well = Guarded([&] { task.OnStart(); });
        // BreakOff has already ended the task; going on would call OnEnd a second time.
        if (over) return TaskStatus::Inactive;
    }
    // If OnStart threw, Tick is left out and the status stays Failure, but OnEnd still follows. A
    // task that answers Running keeps that status, so the next frame goes straight to Tick.
    if (well && !Guarded([&] { status = task.Tick(*this); })) status = TaskStatus::Failure;
    if (over) return TaskStatus::Inactive;
    if (status == TaskStatus::Running) return status;
    // No longer Running before OnEnd is called, so stopping the tree from there does not end this
    // task again.
    task.status = status;
    Guarded([&] { task.OnEnd(); });
    return over ? TaskStatus::Inactive : status;
}

void LoadedTree::BreakOff(TreeTask& task) {
    if (task.status != TaskStatus::Running) return;
    // Children end before their parent, whose OnEnd thus finds them stopped.
    task.EachChild([this](TreeTask& child) { BreakOff(child); });
    task.status = TaskStatus::Inactive;
    Guarded([&] { task.OnEnd(); });
}

void LoadedTree::BreakOffAll() {
    if (over) return;
    // Set first, so that an OnEnd which stops the tree once more returns above.
    over = true;
    if (root) BreakOff(*root);
}

void LoadedTree::PhysicsStep(TreeTask& task) {
    if (over || task.status != TaskStatus::Running) return;
    Guarded([&] { task.OnPhysicsStep(); });
    task.EachChild([this](TreeTask& child) { PhysicsStep(child); });
}

// Asks for OnUpdate alone, without OnStart or OnEnd, and leaves the task's own status as it was. A
// condition that throws counts as Failure.
TaskStatus LoadedTree::Reevaluate(TreeTask& condition) {
    TaskStatus status = TaskStatus::Failure;
    Guarded([&] { status = condition.OnUpdate(); });
    return status;
}

RoutineHandle TreeTask::StartRoutine(Routine routine) {
    // The tree's tasks stay in memory until the routine is done.
    struct Keeper {
        // Both come by value, so the coroutine holds its own copies; references would dangle once
        // StartRoutine has returned.
        static Routine Keep(std::shared_ptr<LoadedTree> tree, Routine inner) { co_await std::move(inner); }
    };
    return tree->StartRoutine(Keeper::Keep(tree->Loaded(), std::move(routine)));
}

// --- The component

void BehaviourTree::Load() {
    loaded = nullptr;
    if (!tree) return;
    // Stored before the tasks awake, so that they can already reach the tree and its variables
    // through the component.
    loaded = std::make_shared<LoadedTree>(*this, *tree);
    fresh = true;
    auto mine = loaded;
    for (const auto& task : mine->tasks) {
        if (mine->Over()) return;
        mine->Guarded([&] { task->OnAwake(); });
    }
}

void BehaviourTree::SetTree(Ref<TreeAsset> asset) {
    // Must come before `loaded` is dropped, so that running tasks get their OnEnd.
    StopTree();
    loaded = nullptr;
    tree = asset;
}

void BehaviourTree::StartTree() {
    // Values may have been set before the start.
    if (!fresh) {
        // A tree that has run, or was stopped, is built anew, and values set on the old one are
        // lost with it. A fresh one is kept together with its values.
        StopTree();
        Load();
    }
    paused = false;
    running = loaded && loaded->root;
}

void BehaviourTree::StopTree() {
    // Cleared before the tasks end, so that Running() is already false in their OnEnd. The loaded
    // tree stays, and its variables can be read until the next load.
    running = fresh = false;
    last = TaskStatus::Inactive;
    if (auto mine = loaded) mine->BreakOffAll();
}

std::shared_ptr<TreeVariables::Slot> BehaviourTree::Slot(const std::string& name) {
    // Loading on demand lets code set values before StartTree, which then keeps this tree because
    // it is fresh.
    if (!loaded) Load();
    if (!loaded) throw std::runtime_error("there is no tree to have a variable " + name);
    return loaded->variables.Find(name);
}

void BehaviourTree::Start() {
    // If code has started the tree before this, it is not started a second time.
    if (startsAtOnce && !running) StartTree();
}

void BehaviourTree::OnTaken(Pool&) {
    if (startsAtOnce) StartTree();
}

void BehaviourTree::Update() {
    if (!Running()) return;
    auto mine = loaded;   // a task may put another tree in its place
    // Cleared before the tasks run, so that a task calling StartTree gets a newly built tree and
    // not this one again.
    fresh = false;
    TaskStatus status = mine->Run(*mine->root);
    // The flags may by now belong to a new tree that a task has started, so they are left alone.
    if (mine->Over()) return;
    last = status;
    // With `repeats`, the next frame finds the root no longer Running and starts it again, with
    // the same tasks and the variables as they stand.
    if (status != TaskStatus::Running && !repeats) running = false;
}

void BehaviourTree::PhysicsStep() {
    if (!Running()) return;
    auto mine = loaded;
    mine->PhysicsStep(*mine->root);
}

void BehaviourTree::OnDestroy() { StopTree(); }
