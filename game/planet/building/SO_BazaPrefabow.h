#pragma once

#include <string>
#include <vector>

#include "engine/object/Asset.h"

class Object;

struct PrefabComposition {
    std::string Nazwa;    // that saved games know it by: it stays for ever
    Ref<Object> Prefab;   // template
};

// Templates by the names that saved games hold.
class SO_BazaPrefabow : public Asset {
public:
    std::vector<PrefabComposition> Prefabs;

    // One listed under the name, else one that calls itself so: as an object, or as a saved one.
    bool TryGetPrefab(const std::string& name, Ref<Object>& result) const;
    Ref<Object> GetPrefab(const std::string& Nazwa) const;                     // the same; a missing one is logged
    std::string GetPrefabName(const std::string& Nazwa) const;                 // the name, when it is listed
    std::string GetPrefabNameByPrefObj(const Ref<Object>& Obj) const;          // empty: it isn't listed
};
