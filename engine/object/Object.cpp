/*
 * Keeps the tree of objects, their places in space and their components, and searches through
 * them. A move only marks an object and what is below it; the world matrix is computed when
 * somebody asks for it, parents first. The same marking puts watched objects into one list per
 * watcher, which TakeMoved hands out and empties. Changes of parent or activity pass through
 * LifeCycle, which runs the handlers. Searches by C++ type share a table of where a part lies in
 * each component type, while searches by name ask Type.
 */
#include "engine/object/Object.h"

#include <algorithm>
#include <unordered_map>
#include <utility>

#include "engine/data/Log.h"
#include "engine/object/LifeCycle.h"
#include "engine/scene/Scene.h"

// An entity is alive while the id in its slot equals its own; 0 marks a free slot, which is why
// nextId starts at 1.
int Living::ids[Living::Most];
Entity* Living::entities[Living::Most];

namespace {

int nextId = 1;
uint32_t slotsUsed = 1;   // slot 0 is nobody's
std::vector<uint32_t> freeSlots;

// One list per watcher. An object stands in a list at most once, and its pending bit for that
// watcher tells that it does.
std::vector<Object*> movedLists[static_cast<size_t>(Watcher::Count)];

// Where T's part lies in a component of one type: found once by dynamic_cast, then known for all of its kind.
constexpr std::ptrdiff_t NotThere = std::numeric_limits<std::ptrdiff_t>::min();
std::unordered_map<const std::type_info*, std::vector<std::ptrdiff_t>> partsOf;
constexpr std::ptrdiff_t Unknown = NotThere + 1;

// Saves repeated dynamic_casts: if T's part was found 16 bytes into one component, the next
// component of the same type just gets 16 added. The reference to the table stays valid while
// partsOf grows, since an unordered_map doesn't move its elements.
class PartFinder {
public:
    PartFinder(const std::type_info& wanted, void* (*cast)(Component*)) : cast(cast), known(partsOf[&wanted]) {
        // Filled at the first search for this T, one entry per type known by then; the numbers of
        // the types index it.
        if (known.empty()) known.assign(Type::All().size(), Unknown);
    }
    void* In(Component* component) const {
        std::ptrdiff_t& distance = known[static_cast<size_t>(component->GetType().number)];
        if (distance == Unknown) {
            void* part = cast(component);
            distance = part ? static_cast<std::byte*>(part) - reinterpret_cast<std::byte*>(component) : NotThere;
        }
        return distance == NotThere ? nullptr : reinterpret_cast<std::byte*>(component) + distance;
    }

private:
    void* (*cast)(Component*);
    std::vector<std::ptrdiff_t>& known;
};

}

MissingReference::MissingReference(const std::type_info& wanted)
    : std::runtime_error("an empty reference was used where this was expected: " + ReadableName(wanted)) {}

// Slots are used again, the last freed first, but ids go on counting, so a newcomer in an old slot
// is not mistaken for its predecessor. With slot 0 left out, at most Most - 1 entities live at
// once.
Entity::Entity() : id(nextId++) {
    if (freeSlots.empty()) {
        if (slotsUsed == Living::Most) throw std::bad_alloc();
        slot = slotsUsed++;
    } else {
        slot = freeSlots.back();
        freeSlots.pop_back();
    }
    Living::ids[slot] = id;
    Living::entities[slot] = this;
}

Entity::~Entity() { EndLife(); }

void Entity::EndLife() {
    // Makes a second call harmless: the slot may already belong to another entity, whose id
    // differs.
    if (Living::ids[slot] != id) return;
    Living::ids[slot] = 0;
    Living::entities[slot] = nullptr;
    freeSlots.push_back(slot);
}

Object::~Object() {
    // The moved lists hold plain pointers, so TakeMoved would touch freed memory if this one
    // stayed in them.
    if (!pending) return;
    for (auto& list : movedLists) std::erase(list, this);
}

Ref<Object> Object::Create(std::string_view name, Ref<Object> parent) {
    auto* object = new Object;
    object->name = name;
    if (parent) object->layer = parent->layer;
    object->Attach(parent.get(), parent ? parent->scene : Scenes::Active());
    object->isTemplate = parent && parent->isTemplate;
    // Written directly, without LifeCycle: a new object has no components yet whose handlers would
    // have to run.
    object->active = !parent || parent->active;
    if (parent && parent->active) parent->Notify(Callback::OnChildrenChanged);
    return object;
}

// --- Activity and hierarchy

void Object::SetActive(bool on) {
    if (activeSelf == on || dying) return;
    activeSelf = on;
    if (on) LifeCycle::Activate({this});
    else LifeCycle::Deactivate(*this);
}

Ref<Object> Object::Root() {
    Object* top = this;
    while (top->parent) top = top->parent;
    return top;
}

// Sets the flag straight on the whole tree, so no disable handlers run here.
void Object::MarkTemplate() {
    isTemplate = true;
    active = false;
    for (Object* child : children) child->MarkTemplate();
}

// Only adds to the new list of siblings; an object that already stands somewhere must go through
// Detach first. Everything below an object shares its scene, so an unchanged scene ends the work
// early.
void Object::Attach(Object* newParent, Scene* newScene) {
    parent = newParent;
    ++treeVersion;
    auto& siblings = parent ? parent->children : newScene ? newScene->roots : Scenes::Loose();
    siblings.push_back(this);
    if (scene == newScene) return;
    std::vector<Object*> all{this};
    // Goes by index because the list grows, and may be reallocated, during the walk.
    for (size_t i = 0; i < all.size(); ++i) {
        all[i]->scene = newScene;
        all.insert(all.end(), all[i]->children.begin(), all[i]->children.end());
    }
}

void Object::Detach() {
    std::erase(parent ? parent->children : scene ? scene->roots : Scenes::Loose(), this);
    Object* former = std::exchange(parent, nullptr);
    // Told last, so that the handlers of the former parent find the object already gone from its
    // children.
    if (former && former->active) former->Notify(Callback::OnChildrenChanged);
}

void Object::SetParent(Ref<Object> wanted, bool keepWorldPose) {
    // An object without parent and scene goes on even when no parent is wanted: that brings it
    // into the active scene.
    if (parent == wanted.get() && (parent || !scene)) return;
    if (dying || (wanted && wanted->dying)) return;   // a tree that is being destroyed stays as it is
    if (wanted && wanted->IsBelow(*this)) {
        Log::Error("An object cannot stand below itself: " + name, this);
        return;
    }
    Vector3 worldPosition, worldScale;
    Quaternion worldRotation;
    // Must be read before Detach, as afterwards the new parent would enter into the result.
    if (keepWorldPose) {
        worldPosition = Position();
        worldRotation = Rotation();
        worldScale = WorldScale();
    }
    Scene* home = wanted ? wanted->scene : scene ? scene : Scenes::Active();
    Detach();
    Attach(wanted.get(), home);
    if (pose) pose->ParentChanged();
    if (keepWorldPose) {
        Vector3 outer = parent ? parent->WorldScale() : Vector3(1, 1, 1);
        // World scale 6 below a parent of scale 2 gives a local 3. Where the parent's scale is 0
        // nothing can be divided, and the world value is taken as it is.
        auto ratio = [](float mine, float outer) { return outer != 0 ? mine / outer : mine; };
        rotation = parent ? parent->Rotation().Inverse() * worldRotation : worldRotation;
        scale = {ratio(worldScale.x, outer.x), ratio(worldScale.y, outer.y), ratio(worldScale.z, outer.z)};
        SetPosition(worldPosition);
    }
    // Needed without keepWorldPose too: the local pose is the same, but the place in the world is
    // not.
    MarkMoved();
    // Comes after the tree and the pose are settled, so that the handlers see the new parent and
    // place.
    bool nowActive = activeSelf && !isTemplate && (!parent || parent->active);
    if (nowActive != active) {
        if (nowActive) LifeCycle::Activate({this});
        else LifeCycle::Deactivate(*this);
    }
    if (parent && parent->active) parent->Notify(Callback::OnChildrenChanged);
}

int Object::SiblingIndex() const {
    const auto& siblings = parent ? parent->children : scene ? scene->roots : Scenes::Loose();
    return static_cast<int>(std::find(siblings.begin(), siblings.end(), this) - siblings.begin());
}

void Object::SetSiblingIndex(int index) {
    auto& siblings = parent ? parent->children : scene ? scene->roots : Scenes::Loose();
    // Taken out first, so the index counts among the others: A of A, B, C moved to 1 gives B, A,
    // C. Too large an index ends up last.
    std::erase(siblings, this);
    siblings.insert(siblings.begin() + Clamp(index, 0, static_cast<int>(siblings.size())), this);
    if (parent && parent->active) parent->Notify(Callback::OnChildrenChanged);
}

bool Object::IsBelow(const Object& other) const {
    for (const Object* at = this; at; at = at->parent) {
        if (at == &other) return true;
    }
    return false;
}

// Takes one step of the path at a time; an empty path gives the object itself, and ".." above the
// top gives none. Of several children with the same name the first is taken, with no return to the
// others if the rest of the path fails there.
Ref<Object> Object::FindChild(std::string_view path) const {
    const Object* at = this;
    while (at && !path.empty()) {
        size_t slash = std::min(path.find('/'), path.size());
        std::string_view step = path.substr(0, slash);
        path.remove_prefix(std::min(slash + 1, path.size()));
        if (step == "." || step.empty()) continue;
        if (step == "..") {
            at = at->parent;
            continue;
        }
        auto found = std::find_if(at->children.begin(), at->children.end(), [&](Object* child) { return child->name == step; });
        at = found == at->children.end() ? nullptr : *found;
    }
    return const_cast<Object*>(at);
}

// --- Place in space

void Object::MarkTreeMoved(uint8_t except) {
    // A watcher stays untold only if every move since the last matrix left it out. If Physics
    // moves the object itself, quiet holds its bit; a later move with except 0 clears it.
    quiet = moved ? quiet & except : except;
    moved = true;
    if (uint8_t fresh = watched & ~pending & ~except) {
        pending |= fresh;
        for (size_t i = 0; i < std::size(movedLists); ++i) {
            if (fresh >> i & 1) movedLists[i].push_back(this);
        }
    }
    // MarkMoved stops at a child that is already marked and has nobody new to tell, which keeps
    // repeated moves cheap.
    for (Object* child : children) child->MarkMoved(except);
}

void Object::UpdateMatrix() const {
    Matrix local = Matrix::FromPose(LocalPosition(), rotation, scale);
    // Brings all parents up to date as well, so an object whose matrix is valid never has a parent
    // marked as moved.
    toWorld = parent ? parent->ToWorld() * local : local;
    moved = false;
}

void Object::Watch(Watcher watcher, bool on) {
    watched = on ? watched | Bit(watcher) : watched & ~Bit(watcher);
    // Lists the object at once, so the watcher learns its present place without waiting for a
    // move. After switching off, an entry may remain; TakeMoved drops it.
    if (on) MarkTreeMoved(0);
}

void Object::TakeMoved(Watcher watcher, std::vector<Ref<Object>>& result) {
    result.clear();
    const uint8_t bit = Bit(watcher);
    auto& list = movedLists[static_cast<size_t>(watcher)];
    for (Object* object : list) {
        object->pending &= ~bit;
        // This also clears the mark on all parents. A parent still marked, with nobody new to
        // tell, would end the next MarkMoved before it came down to this object.
        object->ToWorld();   // so that the next move is noticed
        if (object->watched & bit) result.emplace_back(object);
    }
    list.clear();
}

// The source is not owned and must be taken off before it goes. Without it the stored position
// counts again, which SetLocalPosition did not write in the meantime.
void Object::SetPoseSource(PoseSource* source) {
    pose = source;
    MarkMoved();
}

bool Object::InInterface() const {
    for (const Object* at = this; at; at = at->parent) {
        if (at->pose) return true;
    }
    return false;
}

void Object::SetLocalPosition(Vector3 local) {
    if (pose) pose->SetLocalPosition(local);
    else position = local;
    MarkMoved();
}

void Object::SetPosition(Vector3 world) { SetLocalPosition(parent ? parent->PointToLocal(world) : world); }

// Multiplied up the tree, not read from the matrix, so scales don't distort it.
Quaternion Object::Rotation() const { return parent ? parent->Rotation() * rotation : rotation; }

void Object::SetLocalRotation(const Quaternion& local) {
    rotation = local;
    if (pose) pose->TurnedOrScaled();
    MarkMoved();
}

void Object::SetRotation(const Quaternion& world) {
    // Normalized because rounding errors would otherwise add up over many turns.
    SetLocalRotation(parent ? (parent->Rotation().Inverse() * world).Normalized() : world);
}

void Object::SetLocalScale(Vector3 factors) {
    scale = factors;
    if (pose) pose->TurnedOrScaled();
    MarkMoved();
}

Vector3 Object::WorldScale() const {
    if (!parent) return scale;
    Vector3 outer = parent->WorldScale();
    return {outer.x * scale.x, outer.y * scale.y, outer.z * scale.z};
}

void Object::SetPose(Vector3 worldPosition, const Quaternion& worldRotation) {
    SetRotation(worldRotation);
    SetPosition(worldPosition);
}

// The caller has made sure that there is a parent or a pose source, so past the first line the
// parent exists. With a pose source, the watcher named is told like the others.
void Object::SetPoseBelow(Vector3 worldPosition, const Quaternion& worldRotation, Watcher by) {
    if (pose) return SetPose(worldPosition, worldRotation);
    position = parent->PointToLocal(worldPosition);
    rotation = (parent->Rotation().Inverse() * worldRotation).Normalized();
    MarkMoved(Bit(by));
}

// --- Components

Ref<Component> Object::Add(const Type& type) {
    if (!type.create || !type.isComponent) {
        Log::Error(type.name + " cannot be added to an object", this);
        return nullptr;
    }
    if (type.onlyOne) {
        for (Component* present : components) {
            // Compares the exact type: a component of a derived type doesn't count as present
            // here, though it does for the needs below.
            if (present->engineSide.type == &type) return present;
        }
    }
    // Companions come first, in the list and in being enabled, and bring their own needs along.
    // Types must not need each other in a circle, or this would never end.
    for (const std::type_info* needed : type.needs) {
        const Type& companion = Type::Of(*needed);
        bool present = std::any_of(components.begin(), components.end(), [&](Component* c) { return c->engineSide.type->Is(companion); });
        if (!present) Add(companion);
    }
    Component* component = MakeComponent(type);
    // On an inactive object the component is only attached; enabling is left to the object's
    // activation.
    if (active) LifeCycle::EnableComponent(*component);
    return component;
}

// Sets type and object before Attached, which may then rely on both. Running the created and
// enabled handlers is up to the caller.
Component* Object::MakeComponent(const Type& type) {
    auto* component = static_cast<Component*>(type.create());
    component->engineSide.type = &type;
    component->object = this;
    components.push_back(component);
    ++componentsVersion;
    component->Attached();
    return component;
}

Ref<Component> Object::Get(std::string_view typeName) const {
    const Type* wanted = Type::Find(typeName);
    if (!wanted) return nullptr;
    for (Component* component : components) {
        if (component->engineSide.type->Is(*wanted)) return component;
    }
    return nullptr;
}

Ref<Component> Object::GetBelow(std::string_view typeName, bool withInactive) const {
    std::vector<Ref<Component>> found = GetAllBelow(typeName, withInactive);
    return found.empty() ? nullptr : found.front();
}

std::vector<Ref<Component>> Object::GetAllBelow(std::string_view typeName, bool withInactive) const {
    const Type* wanted = Type::Find(typeName);
    if (!wanted) return {};
    std::vector<Ref<Component>> found = GetAllBelow<Component>(withInactive);
    std::erase_if(found, [wanted](const Ref<Component>& one) { return !one->GetType().Is(*wanted); });
    return found;
}

Ref<Component> Object::GetAbove(std::string_view typeName, bool withInactive) const {
    for (const Object* at = this; at; at = at->parent) {
        // Passes over inactive objects but goes on upwards, since a parent of an inactive object
        // may be active.
        if (!withInactive && !at->active) continue;
        if (Ref<Component> found = at->Get(typeName)) return found;
    }
    return nullptr;
}

Object::Hit Object::FindOn(const std::type_info& wanted, CastTo cast) const {
    PartFinder parts(wanted, cast);
    for (Component* component : components) {
        if (void* part = parts.In(component)) return {component, part};
    }
    return {};
}

Object::Hit Object::FindBelow(const std::type_info& wanted, CastTo cast, bool withInactive) const {
    // Inactivity ends the whole branch, as nothing below can be active. Templates are never
    // active, so they are searched as if they were.
    if (!withInactive && !active && !isTemplate) return {};
    if (Hit hit = FindOn(wanted, cast); hit.part) return hit;
    for (Object* child : children) {
        if (Hit hit = child->FindBelow(wanted, cast, withInactive); hit.part) return hit;
    }
    return {};
}

void Object::Collect(const std::type_info& wanted, CastTo cast, bool below, bool withInactive,
                     std::vector<void*>& found) const {
    if (!withInactive && !active && !isTemplate) return;
    PartFinder parts(wanted, cast);
    for (Component* component : components) {
        if (void* part = parts.In(component)) found.push_back(part);
    }
    if (!below) return;
    for (Object* child : children) child->Collect(wanted, cast, below, withInactive, found);
}

void Object::Notify(Callback callback, void* argument) {
    // Walks through a copy because handlers may add or remove components. Each one's state is
    // asked just before its call, so one disabled by an earlier handler is left out, and one added
    // meanwhile isn't called.
    for (const Component* component : std::vector<Component*>(components)) {
        Ref<Component> still = const_cast<Component*>(component);
        if (still && still->ActiveAndEnabled()) still->Notify(callback, argument);
    }
}

// --- Looking through all scenes

std::vector<Ref<Object>> AllRoots() {
    std::vector<Ref<Object>> roots;
    for (Scene* scene : Scenes::All()) roots.insert(roots.end(), scene->roots.begin(), scene->roots.end());
    return roots;
}

std::vector<Ref<Component>> FindAll(std::string_view typeName, bool withInactive) {
    std::vector<Ref<Component>> result;
    for (const Ref<Object>& root : AllRoots()) {
        auto below = root->GetAllBelow(typeName, withInactive);
        result.insert(result.end(), below.begin(), below.end());
    }
    return result;
}

namespace {

// Visits active objects depth first, parents before children; an inactive one hides all below it.
// When test returns false the entire walk ends, not just that branch.
template <class Test>
void Visit(const std::vector<Ref<Object>>& tops, Test&& test) {
    for (const Ref<Object>& top : tops) {
        std::vector<Object*> open{top.get()};
        while (!open.empty()) {
            Object* object = open.back();
            open.pop_back();
            if (!object->Active()) continue;
            if (!test(*object)) return;
            // Pushed in reverse, so that the first child is taken from the end of the stack first.
            open.insert(open.end(), object->Children().rbegin(), object->Children().rend());
        }
    }
}

}

std::vector<Ref<Object>> FindObjectsWithTag(std::string_view tag) {
    std::vector<Ref<Object>> found;
    Visit(AllRoots(), [&](Object& object) {
        if (object.tag == tag) found.emplace_back(&object);
        return true;
    });
    return found;
}

Ref<Object> FindObjectWithTag(std::string_view tag) {
    Ref<Object> found;
    Visit(AllRoots(), [&](Object& object) {
        if (object.tag == tag) found = &object;
        return !found;
    });
    return found;
}

// For "Arm/Hand", looks at any depth for an active Arm and asks it for Hand, which may be
// inactive. If one Arm has no Hand, the walk goes on to the next Arm.
Ref<Object> FindObject(std::string_view path) {
    size_t slash = std::min(path.find('/'), path.size());
    std::string_view first = path.substr(0, slash), rest = path.substr(std::min(slash + 1, path.size()));
    Ref<Object> found;
    Visit(AllRoots(), [&](Object& object) {
        if (object.name == first) found = rest.empty() ? Ref<Object>(&object) : object.FindChild(rest);
        return !found;
    });
    return found;
}
