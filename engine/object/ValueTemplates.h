/*
 * These are the member templates of the reference, map, set and shared kinds of value. Each casts
 * its untyped pointer to the concrete type and passes keys, items or contents on to their own
 * ValueType, so nested containers are handled by recursion. A deep copy takes two passes: Copy
 * builds the twin, then Redirect turns the references held in it. Writing shared content keeps a
 * stack of open targets in the JsonWriter, which maps consult to leave out references back to
 * them.
 */
#pragma once

// The parts of Value.h that need Json and the objects; Describe.h brings them in.

#include "engine/data/Json.h"
#include "engine/object/Asset.h"
#include "engine/object/Object.h"

template <class T>
const Entity* RefValue<T>::Target(const void* value) const {
    T* target = At(value).get();
    if constexpr (std::is_base_of_v<Entity, T>) return target;
    else return dynamic_cast<const Entity*>(target);
}

// Null is accepted and clears the reference. A target of another type also leaves the reference
// null, but returns false, so the caller can tell the two apart.
template <class T>
bool RefValue<T>::Set(void* value, Entity* target) const {
    T* typed = dynamic_cast<T*>(target);
    At(value) = typed;
    return typed || !target;
}

template <class T>
Entity* RefValue<T>::FindAsset(const std::string& name) const {
    if constexpr (std::is_base_of_v<Asset, T>) return Assets::Find<T>(name).get();
    else return nullptr;
}

template <class T>
Entity* RefValue<T>::FindOn(Object& object) const {
    if constexpr (std::is_same_v<T, Object> || std::is_same_v<T, Entity>) {
        return &object;
    } else if constexpr (std::is_base_of_v<Asset, T>) {
        return nullptr;
    } else {
        // T need not derive from Entity, as with an interface that a component implements; the
        // cast below then finds the Entity in the same object.
        T* found = object.Get<T>().get();
        if constexpr (std::is_base_of_v<Entity, T>) return found;
        else return dynamic_cast<Entity*>(found);
    }
}

template <class K, class V>
void MapValue<K, V>::Copy(void* to, const void* from) const {
    auto& target = *static_cast<Map<K, V>*>(to);
    target.Clear();
    for (const auto& [k, v] : *static_cast<const Map<K, V>*>(from)) item.Copy(&target[k], &v);
}

template <class K, class V>
void MapValue<K, V>::Redirect(void* value) const {
    auto& map = *static_cast<Map<K, V>*>(value);
    if (key.refers) {
        // Keys decide where an entry is found and cannot be changed in place, so the map is built
        // anew under the redirected keys. Should two keys lead to the same twin, the later item
        // replaces the earlier one.
        Map<K, V> led;
        for (auto& [k, v] : map) {
            K twin = k;
            key.Redirect(&twin);
            led[twin] = std::move(v);
        }
        map = std::move(led);
    }
    if (item.refers) {
        for (auto& [k, v] : map) item.Redirect(&v);
    }
}

template <class K, class V>
void MapValue<K, V>::Write(JsonWriter& to, const void* value) const {
    to.StartObject();
    for (const auto& [k, v] : *static_cast<const Map<K, V>*>(value)) {
        // This must come before the key is written, or the key would stand without a value.
        if (item.shared && to.IsOpen(item.SharedTarget(&v))) continue;
        if constexpr (std::is_same_v<K, std::string>) to.Key(k);
        else to.Key(key.KeyText(&k));
        item.Write(to, &v);
    }
    to.EndObject();
}

template <class K, class V>
void MapValue<K, V>::Read(const Json& from, void* value, Reading& reading) const {
    auto& map = *static_cast<Map<K, V>*>(value);
    map.Clear();
    for (auto [text, json] : from.Members()) {
        K k{};
        key.ReadKey(text, &k);
        item.Read(json, &map[k], reading);
    }
}

template <class T>
void SetValue<T>::Write(JsonWriter& to, const void* value) const {
    to.StartArray();
    for (const T& one : *static_cast<const Set<T>*>(value)) ValueTypeOf<T>().Write(to, &one);
    to.EndArray();
}

template <class T>
void SetValue<T>::Read(const Json& from, void* value, Reading& reading) const {
    auto& set = *static_cast<Set<T>*>(value);
    set.Clear();
    for (Json json : from.Items()) {
        T one{};
        ValueTypeOf<T>().Read(json, &one, reading);
        set.Add(one);
    }
}

template <class T>
void SharedValue<T>::Copy(void* to, const void* from) const {
    const auto& source = *static_cast<const Shared<T>*>(from);
    auto& target = *static_cast<Shared<T>*>(to);
    // Letting go first leaves alone whatever the target shared with others, and an empty source
    // then yields null. Two references to one source each get a copy of their own.
    target = nullptr;
    if (!source) return;
    target = Shared<T>::New();
    ValueTypeOf<T>().Copy(&*target, &*source);
}

template <class T>
void SharedValue<T>::Redirect(void* value) const {
    auto& shared = *static_cast<Shared<T>*>(value);
    if (shared && ValueTypeOf<T>().refers) ValueTypeOf<T>().Redirect(&*shared);
}

template <class T>
void SharedValue<T>::Write(JsonWriter& to, const void* value) const {
    const auto& shared = *static_cast<const Shared<T>*>(value);
    if (!shared) return to.Null();
    // While its contents are being written the target counts as open, which is what
    // MapValue::Write asks about through IsOpen.
    to.open.push_back(&*shared);
    ValueTypeOf<T>().Write(to, &*shared);
    to.open.pop_back();
}

template <class T>
void SharedValue<T>::Read(const Json& from, void* value, Reading& reading) const {
    auto& shared = *static_cast<Shared<T>*>(value);
    if (from.IsNull()) {
        shared = nullptr;
        return;
    }
    // Contents that already exist are read into in place, so other holders see the new values too.
    if (!shared) shared = Shared<T>::New();
    ValueTypeOf<T>().Read(from, &*shared, reading);
}
