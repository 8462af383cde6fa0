/*
 * Finds templates by name and names by template, by going through the list from the front, so the
 * first match wins. TryGetPrefab does the search and GetPrefab adds a log entry on failure; the
 * two name lookups look only at the listed names and yield an empty string when nothing fits.
 */
#include "game/planet/building/SO_BazaPrefabow.h"

#include <algorithm>

#include "engine/data/Log.h"
#include "engine/object/Describe.h"
#include "game/save/ObiektZapisywalny.h"

DESCRIBE(PrefabComposition, Nazwa, Prefab)
DESCRIBE(SO_BazaPrefabow, Prefabs)

static bool MatchesSavedName(const Object& prefab, const std::string& name) {
    if (prefab.name == name) return true;
    Ref<ObiektZapisywalny> identity = prefab.Get<ObiektZapisywalny>();
    return identity && identity->NazwaPrefabu == name;
}

bool SO_BazaPrefabow::TryGetPrefab(const std::string& name, Ref<Object>& result) const {
    // Cleared first, so a failed search never leaves the caller with an older template.
    result = nullptr;
    if (name.empty()) return false;
    for (const PrefabComposition& one : Prefabs) {
        if (one.Nazwa != name || !one.Prefab) continue;
        result = one.Prefab;
        return true;
    }
    // A second pass of its own, so that a listed name beats a template further up that merely
    // calls itself so.
    for (const PrefabComposition& one : Prefabs) {
        if (!one.Prefab || !MatchesSavedName(*one.Prefab, name)) continue;
        result = one.Prefab;
        return true;
    }
    return false;
}

Ref<Object> SO_BazaPrefabow::GetPrefab(const std::string& Nazwa) const {
    Ref<Object> result;
    if (!TryGetPrefab(Nazwa, result)) Log::Error("Nie znaleziono prefabu o nazwie: " + Nazwa);
    return result;
}

std::string SO_BazaPrefabow::GetPrefabName(const std::string& Nazwa) const {
    // Stricter than TryGetPrefab: a template's own name doesn't count here, yet a listed name does
    // even if its entry has no template.
    if (std::ranges::count(Prefabs, Nazwa, &PrefabComposition::Nazwa) > 0) return Nazwa;
    Log::Error("Nie znaleziono prefabu o nazwie: " + Nazwa);
    return "";
}

std::string SO_BazaPrefabow::GetPrefabNameByPrefObj(const Ref<Object>& Obj) const {
    for (const PrefabComposition& one : Prefabs) {
        // Empty entries are passed over, so a null Obj gives an empty name and not that of an
        // unfilled entry.
        if (one.Prefab && one.Prefab == Obj) return one.Nazwa;
    }
    return "";
}
