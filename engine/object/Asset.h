#pragma once

#include <string>
#include <vector>

#include "engine/object/Ref.h"
#include "engine/object/Type.h"

// Shared data that people author: tuning, libraries, themes, pictures, sounds. One live object a process: it starts
// from the authored values, many may change it, nothing is written back.
class Asset : public Entity {
public:
    std::string name;   // its path below content/data

    ~Asset() override = default;
};

// Frees what was made at run time: meshes, textures, sprites, copies of materials. References to it read as none.
inline void Discard(const Ref<Asset>& asset) { delete asset.get(); }

namespace Assets {

// content/data/<name>.json, loaded once. None when it is missing or of another type; that is no error.
Ref<Asset> Find(const std::string& name, const Type& type);

// Types with `static Ref<T> Load(const std::string&)` (pictures, sounds, fonts) bring their own source.
template <class T>
Ref<T> Find(const std::string& name) {
    if constexpr (requires { T::Load(name); }) return T::Load(name);
    else return static_cast<T*>(Find(name, TypeOf<T>()).get());
}

// Every asset of the type in a folder below content/data, by name.
std::vector<Ref<Asset>> FindAll(const std::string& folder, const Type& type);
template <class T>
std::vector<Ref<T>> FindAll(const std::string& folder) {
    std::vector<Ref<T>> result;
    for (const Ref<Asset>& asset : FindAll(folder, TypeOf<T>())) result.emplace_back(static_cast<T*>(asset.get()));
    return result;
}

// Another one with the same values, made at run time.
Ref<Asset> Copy(const Asset& source);
template <class T>
Ref<T> Copy(const Ref<T>& source) {
    return static_cast<T*>(Copy(static_cast<const Asset&>(*source)).get());
}

void CopyValues(const Asset& from, Asset& to);   // of one type; the name stays

// Gives loaded assets their authored values again, those that DESCRIBE names: before another saved game starts, and
// between tests.
void Restore();

}
