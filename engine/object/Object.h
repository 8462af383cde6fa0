#pragma once

#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

#include "engine/math/Matrix.h"
#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "engine/object/Type.h"

class Scene;

// Rooms of the engine that must follow moved objects without looking at each one every frame.
enum class Watcher : uint8_t { Physics, Render, Sound, Interface, Count };

// An object's layer, used like a number. Physics looks through all objects only after one of them changed.
class ObjectLayer {
public:
    ObjectLayer() = default;
    ObjectLayer(const ObjectLayer&) = default;
    ObjectLayer& operator=(const ObjectLayer& other) { return *this = other.number; }
    ObjectLayer& operator=(int value) {
        if (value != number) ++changes;
        number = value;
        return *this;
    }
    operator int() const { return number; }
    static int Changes() { return changes; }   // so far, of all objects

private:
    int number = 0;
    static inline int changes = 0;
};

// Computes an object's local position on demand, as interface rectangles do.
class PoseSource {
public:
    virtual Vector3 LocalPosition() = 0;
    virtual void SetLocalPosition(Vector3 position) = 0;
    virtual void ParentChanged() {}
    virtual void TurnedOrScaled() {}

protected:
    ~PoseSource() = default;
};

// A thing in a scene: a place in space and in the tree of objects, and the components that make it do something.
class Object final : public Entity {
public:
    std::string name;
    std::string tag;
    ObjectLayer layer;   // 0 to 31

    // Without a parent it stands at the top of the active scene.
    static Ref<Object> Create(std::string_view name, Ref<Object> parent = nullptr);

    // --- Activity
    bool ActiveSelf() const { return activeSelf; }
    bool Active() const { return active; }   // its own flag and those of all parents
    void SetActive(bool on);

    // --- Hierarchy
    Ref<Object> Parent() const { return parent; }
    Ref<Object> Root();
    Scene* GetScene() const { return scene; }
    void SetParent(Ref<Object> parent, bool keepWorldPose = true);
    int ChildCount() const { return static_cast<int>(children.size()); }
    Ref<Object> Child(int index) const { return children.at(static_cast<size_t>(index)); }
    const std::vector<Object*>& Children() const { return children; }   // don't keep; copy it to change it on the way
    int SiblingIndex() const;
    void SetSiblingIndex(int index);
    void SetLastSibling() { SetSiblingIndex(1 << 30); }
    bool IsBelow(const Object& other) const;                // or the same
    Ref<Object> FindChild(std::string_view path) const;     // "Arm/Hand", inactive ones too; ".." leads up

    // --- Place in space
    Vector3 Position() { return ToWorld().origin; }
    void SetPosition(Vector3 world);
    Vector3 LocalPosition() const { return pose ? pose->LocalPosition() : position; }
    void SetLocalPosition(Vector3 local);
    Quaternion Rotation() const;
    void SetRotation(const Quaternion& world);
    const Quaternion& LocalRotation() const { return rotation; }
    void SetLocalRotation(const Quaternion& local);
    Vector3 EulerAngles() const { return Rotation().ToEuler(); }   // each 0 to 360
    void SetEulerAngles(Vector3 degrees) { SetRotation(Quaternion::Euler(degrees)); }
    Vector3 LocalEulerAngles() const { return rotation.ToEuler(); }
    void SetLocalEulerAngles(Vector3 degrees) { SetLocalRotation(Quaternion::Euler(degrees)); }
    float Angle() const { return EulerAngles().z; }                // in the plane
    void SetAngle(float degrees) { SetRotation(Quaternion::AroundZ(degrees)); }
    Vector3 LocalScale() const { return scale; }
    void SetLocalScale(Vector3 factors);
    void SetLocalScale(float factor) { SetLocalScale(Vector3(factor, factor, factor)); }
    Vector3 WorldScale() const;   // per axis; skew from turned parents is left out
    void SetPose(Vector3 worldPosition, const Quaternion& worldRotation);
    // The same by a room of the engine that need not hear of it, nor of what moves along.
    void SetPose(Vector3 worldPosition, const Quaternion& worldRotation, Watcher by) {
        if (parent || pose) return SetPoseBelow(worldPosition, worldRotation, by);
        position = worldPosition;
        rotation = worldRotation;
        MarkMoved(Bit(by));
    }

    const Matrix& ToWorld() const {
        if (moved) UpdateMatrix();
        return toWorld;
    }
    Matrix ToLocal() const { return ToWorld().Inverse(); }
    Vector3 PointToWorld(Vector3 local) const { return ToWorld().Point(local); }
    Vector3 PointToLocal(Vector3 world) const { return ToLocal().Point(world); }
    Vector3 DirectionToWorld(Vector3 local) const { return Rotation() * local; }
    Vector3 DirectionToLocal(Vector3 world) const { return Rotation().Inverse() * world; }
    Vector3 Right() const { return Rotation() * Vector3(1, 0, 0); }   // unit axes in the world
    Vector3 Up() const { return Rotation() * Vector3(0, 1, 0); }
    Vector3 Forward() const { return Rotation() * Vector3(0, 0, 1); }

    // --- Components; T is a component type or an interface that components implement
    template <class T>
    Ref<T> Get() const {
        return Found<T>(FindOn(typeid(T), Caster<T>()));
    }
    template <class T>
    Ref<T> GetOrAdd();
    template <class T>
    Ref<T> Add();
    Ref<Component> Add(const Type& type);
    Ref<Component> Get(std::string_view typeName) const;
    // Itself and all below it, parents before children.
    template <class T>
    Ref<T> GetBelow(bool withInactive = false) const;
    template <class T>
    std::vector<Ref<T>> GetAllBelow(bool withInactive = false) const;
    template <class T>
    std::vector<Ref<T>> GetAll() const;
    template <class T>
    Ref<T> GetAbove(bool withInactive = false) const;   // itself, then the nearest parent that has one
    // The same by the type's name.
    Ref<Component> GetBelow(std::string_view typeName, bool withInactive = false) const;
    std::vector<Ref<Component>> GetAllBelow(std::string_view typeName, bool withInactive = false) const;
    Ref<Component> GetAbove(std::string_view typeName, bool withInactive = false) const;
    const std::vector<Component*>& Components() const { return components; }

    // Calls every live component here that has this callback.
    void Notify(Callback callback, void* argument = nullptr);

    // --- For rooms of the engine
    // From now on it is in the list of Moved whenever its place in the world changed.
    void Watch(Watcher watcher, bool on = true);
    // Those that moved since the last call, their matrices up to date.
    static void TakeMoved(Watcher watcher, std::vector<Ref<Object>>& moved);
    static int TreeVersion() { return treeVersion; }   // another one whenever any object got another parent
    static int ComponentsVersion() { return componentsVersion; }   // or other components
    void MarkTemplate();   // it and all below it never run, only copies do
    void SetPoseSource(PoseSource* source);
    void PoseChanged() { MarkMoved(); }
    bool InInterface() const;   // its place, or that of a parent, comes from a pose source

private:
    friend class Scene;
    friend class Scenes;
    friend class ObjectFile;
    friend struct LifeCycle;
    friend struct Copying;

    // Turns a component into T's part of it, or none.
    using CastTo = void* (*)(Component*);
    struct Hit {
        Component* component = nullptr;
        void* part = nullptr;
    };
    template <class T>
    static CastTo Caster() {
        return [](Component* component) -> void* { return dynamic_cast<T*>(component); };
    }
    template <class T>
    static Ref<T> Found(Hit hit) {
        return static_cast<T*>(hit.part);
    }
    Hit FindOn(const std::type_info& wanted, CastTo cast) const;
    Hit FindBelow(const std::type_info& wanted, CastTo cast, bool withInactive) const;
    void Collect(const std::type_info& wanted, CastTo cast, bool below, bool withInactive, std::vector<void*>& found) const;

    Object() = default;
    ~Object() override;
    static constexpr uint8_t Bit(Watcher watcher) { return static_cast<uint8_t>(1u << static_cast<unsigned>(watcher)); }
    void SetPoseBelow(Vector3 worldPosition, const Quaternion& worldRotation, Watcher by);
    void MarkMoved(uint8_t except = 0) {
        if (!moved || ((quiet | (watched & ~pending)) & ~except)) MarkTreeMoved(except);
    }
    void MarkTreeMoved(uint8_t except);
    void UpdateMatrix() const;
    Component* MakeComponent(const Type& type);
    void Attach(Object* newParent, Scene* newScene);
    void Detach();

    static inline int treeVersion = 0, componentsVersion = 0;
    // What every move reads and writes stands together, beside the layer.
    Object* parent = nullptr;
    PoseSource* pose = nullptr;
    mutable bool moved = true;   // the matrix is out of date; then so are those of all below
    uint8_t watched = 0, pending = 0;
    uint8_t quiet = 0;   // watchers that were not told that it moved, and what is below with it
    Vector3 position;
    Quaternion rotation;
    Vector3 scale{1, 1, 1};
    mutable Matrix toWorld;
    bool activeSelf = true, active = false, dying = false, isTemplate = false;
    Scene* scene = nullptr;
    std::vector<Object*> children;
    std::vector<Component*> components;
};

// Takes effect at the end of the frame; until then the object is present. Also for a single component.
void Destroy(Ref<Object> object, float delay = 0);
void Destroy(Ref<Component> component, float delay = 0);
void DestroyNow(Ref<Object> object);

// Copies a template or a live object with everything below it. References inside the source lead to the same places in
// the copy; "(Clone)" is appended to its name. Created and enabled callbacks run inside the call.
Ref<Object> Copy(Ref<Object> source, Ref<Object> parent = nullptr);   // keeps the source's local pose
Ref<Object> Copy(Ref<Object> source, Vector3 position, const Quaternion& rotation = {}, Ref<Object> parent = nullptr);
// A copy whose own flag is off: write what its callbacks will read, then activate it.
Ref<Object> CopyInactive(Ref<Object> source, Ref<Object> parent = nullptr);

// Of all loaded scenes.
std::vector<Ref<Object>> FindObjectsWithTag(std::string_view tag);
Ref<Object> FindObjectWithTag(std::string_view tag);
Ref<Object> FindObject(std::string_view nameOrPath);   // active ones
template <class T>
std::vector<Ref<T>> FindAll(bool withInactive = false);
template <class T>
Ref<T> FindAny(bool withInactive = false);
std::vector<Ref<Component>> FindAll(std::string_view typeName, bool withInactive = false);

// --- Templates --------------------------------------------------------------------------------------------------------

template <class T>
Ref<T> Object::Add() {
    return static_cast<T*>(Add(Type::Of(typeid(T))).get());
}

template <class T>
Ref<T> Object::GetOrAdd() {
    Ref<T> found = Get<T>();
    return found ? found : Add<T>();
}

template <class T>
Ref<T> Object::GetBelow(bool withInactive) const {
    return Found<T>(FindBelow(typeid(T), Caster<T>(), withInactive));
}

template <class T>
std::vector<Ref<T>> Object::GetAll() const {
    std::vector<void*> found;
    Collect(typeid(T), Caster<T>(), false, true, found);
    std::vector<Ref<T>> result;
    for (void* part : found) result.emplace_back(static_cast<T*>(part));
    return result;
}

template <class T>
std::vector<Ref<T>> Object::GetAllBelow(bool withInactive) const {
    std::vector<void*> found;
    Collect(typeid(T), Caster<T>(), true, withInactive, found);
    std::vector<Ref<T>> result;
    for (void* part : found) result.emplace_back(static_cast<T*>(part));
    return result;
}

template <class T>
Ref<T> Object::GetAbove(bool withInactive) const {
    for (const Object* at = this; at; at = at->parent) {
        if (!withInactive && !at->active) continue;
        if (Ref<T> found = at->Get<T>()) return found;
    }
    return nullptr;
}

std::vector<Ref<Object>> AllRoots();   // of all loaded scenes, in order

template <class T>
std::vector<Ref<T>> FindAll(bool withInactive) {
    std::vector<Ref<T>> result;
    for (const Ref<Object>& root : AllRoots()) {
        auto below = root->template GetAllBelow<T>(withInactive);
        result.insert(result.end(), below.begin(), below.end());
    }
    return result;
}

template <class T>
Ref<T> FindAny(bool withInactive) {
    for (const Ref<Object>& root : AllRoots()) {
        if (Ref<T> found = root->template GetBelow<T>(withInactive)) return found;
    }
    return nullptr;
}
