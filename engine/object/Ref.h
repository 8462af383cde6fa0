#pragma once

#include <concepts>
#include <cstddef>
#include <cstdint>
#include <functional>
#include <stdexcept>
#include <type_traits>

// Whatever a Ref can point to: objects, components and data assets.
class Entity {
public:
    Entity(const Entity&) = delete;
    Entity& operator=(const Entity&) = delete;

    int Id() const { return id; }   // unique for its life; ids count up by one

protected:
    Entity();
    virtual ~Entity();
    void EndLife();   // from now on every Ref to it reads as none

private:
    friend struct Living;
    int id;
    uint32_t slot;
    Entity* twin = nullptr;   // its copy, while the tree it stands in is being copied
};

// Which entity lives in which slot. A slot is used again, an id never.
struct Living {
    static constexpr uint32_t Most = 1u << 22;
    static int ids[Most];
    static Entity* entities[Most];

    static uint32_t Slot(const Entity& entity) { return entity.slot; }
    static Entity*& Twin(Entity& entity) { return entity.twin; }
};

// Thrown when an empty reference is used. The engine logs it at the edge of the callback it left.
class MissingReference : public std::runtime_error {
public:
    explicit MissingReference(const std::type_info& wanted);
};

// A checked reference: reads as none as soon as its target is destroyed. T is an entity or an interface that a
// component implements; it may be incomplete where the reference is only kept.
template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}   // NOLINT: meant to convert

    template <class U>
        requires std::convertible_to<U*, T*>
    Ref(U* target) : target(target) {   // NOLINT: meant to convert
        if (!target) return;
        const Entity* entity;
        if constexpr (std::is_base_of_v<Entity, U>) entity = target;
        else entity = dynamic_cast<const Entity*>(target);
        slot = entity ? Living::Slot(*entity) : 0;
        id = entity ? entity->Id() : 0;
    }

    template <class U>
        requires(!std::same_as<T, U> && std::convertible_to<U*, T*>)
    Ref(const Ref<U>& other) : target(other.get()), slot(other.slot), id(other.id) {}   // NOLINT: meant to convert

    T* get() const { return Alive() ? target : nullptr; }
    bool Alive() const { return target && Living::ids[slot] == id; }
    explicit operator bool() const { return Alive(); }

    T* operator->() const {
        if (!Alive()) throw MissingReference(typeid(T));
        return target;
    }
    T& operator*() const { return *operator->(); }

    // The id the target has, or had while it lived. Maps find entries of dead keys by it.
    int Id() const { return id; }

private:
    template <class U>
    friend class Ref;
    friend class AnyRefValue;
    T* target = nullptr;
    uint32_t slot = 0;
    int id = 0;
};

template <class T, class U>
    requires std::convertible_to<U*, T*> || std::convertible_to<T*, U*>
bool operator==(const Ref<T>& a, const Ref<U>& b) {
    return a.get() == b.get();
}
template <class T>
bool operator==(const Ref<T>& a, std::nullptr_t) {
    return !a.Alive();
}
template <class T, class U>
    requires std::convertible_to<U*, T*> || std::convertible_to<T*, U*>
bool operator==(const Ref<T>& a, U* b) {
    return a.get() == b;
}

// As map keys, references go by id, so that an entry whose key died is still found and can be removed.
template <class T>
struct std::hash<Ref<T>> {
    size_t operator()(const Ref<T>& ref) const noexcept { return static_cast<size_t>(ref.Id()) * 0x9E3779B97F4A7C15ull; }
};
template <class T>
struct std::equal_to<Ref<T>> {
    bool operator()(const Ref<T>& a, const Ref<T>& b) const noexcept { return a.Id() == b.Id(); }
};
