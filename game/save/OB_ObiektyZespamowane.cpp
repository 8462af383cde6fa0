/*
 * Keeps the records of objects put down in a place and builds the objects from them. Place
 * registers a new record and then builds; Restore builds from a record that exists already and
 * lists the result in ObiektyZespamowane. Both build through Make. Objects from Place are not in
 * that second list, so GetObiektByPrefabName doesn't find them.
 */
#include "game/save/OB_ObiektyZespamowane.h"

#include <algorithm>

#include "engine/data/Log.h"
#include "engine/object/Describe.h"
#include "game/save/ObiektZapisywalny.h"

DESCRIBE(OB_ObiektyZespamowane, ComposeObiekty, UsunWszystkieZespamowaneObiekty, ClearAllSO)

Ref<Object> OB_ObiektyZespamowane::Place(const Ref<Object>& prefab, const std::string& prefabName, Vector3 position, const Quaternion& rotation,
                                         const Ref<Object>& parent) {
    ComposeObiekt record(ObiektZapisywalny::NameDoZapisu(prefabName, position), prefabName, position, rotation, prefab->LocalScale());
    // AddObiekt returns nothing, so the length tells: from 2 to 3 the object is made, still 2
    // means the name was taken.
    size_t before = ComposeObiekty->size();
    AddObiekt(record.Name, prefabName, position, rotation, record.Scale());
    return ComposeObiekty->size() > before ? Make(prefab, record, parent) : nullptr;
}

// Adds no record, but one more entry to ObiektyZespamowane at each call, even for the same record.
Ref<Object> OB_ObiektyZespamowane::Restore(const ComposeObiekt& record, const Ref<Object>& prefab, const Ref<Object>& parent) {
    Ref<Object> made = Make(prefab, record, parent);
    ObiektyZespamowane.emplace_back(ComposeNames{record.Name, record.PrefabName}, made);
    return made;
}

Ref<Object> OB_ObiektyZespamowane::Make(const Ref<Object>& prefab, const ComposeObiekt& record, const Ref<Object>& parent) {
    // Kept inactive until pose, name and owner are set, so that its components find them when they
    // wake.
    Ref<Object> made = CopyInactive(prefab, parent);
    made->SetPose(record.Position(), record.Rotation());
    made->SetLocalScale(record.Scale());
    Ref<ObiektZapisywalny> identity = made->GetOrAdd<ObiektZapisywalny>();
    identity->Nazwa = record.Name;
    identity->NazwaPrefabu = record.PrefabName;
    identity->BazaZespamowanaycn = this;
    made->SetActive(true);
    return made;
}

void OB_ObiektyZespamowane::AddObiekt(const std::string& Name, const std::string& PrefabName, Vector3 Position, const Quaternion& Rotation, Vector3 Scale) {
    if (SprawdzCZyJuzTakiJest(Name)) return Log::Error("Taki obiekt juz istnieje: " + Name);
    ComposeObiekty->push_back(Shared<ComposeObiekt>::New(Name, PrefabName, Position, Rotation, Scale));
}

bool OB_ObiektyZespamowane::SprawdzCZyJuzTakiJest(const std::string& Name) const {
    return std::ranges::any_of(*ComposeObiekty, [&](const auto& one) { return one->Name == Name; });
}

bool OB_ObiektyZespamowane::CzyJestObiektOImieniu(const std::string& PrefabName) const { return IleTakichJest(PrefabName) > 0; }

int OB_ObiektyZespamowane::IleTakichJest(const std::string& PrefabName) const {
    return static_cast<int>(std::ranges::count_if(*ComposeObiekty, [&](const auto& one) { return one->PrefabName == PrefabName; }));
}

// Takes out the record alone and so frees its name; the object itself stays. An unknown name
// changes nothing.
void OB_ObiektyZespamowane::UsunObiekt(const ObiektZapisywalny& obiektZapisywalny) {
    auto found = std::ranges::find_if(*ComposeObiekty, [&](const auto& one) { return one->Name == obiektZapisywalny.Nazwa; });
    if (found != ComposeObiekty->end()) ComposeObiekty->erase(found);
}

Ref<Object> OB_ObiektyZespamowane::GetObiektByPrefabName(const std::string& PrefabName) const {
    for (const auto& [names, placed] : ObiektyZespamowane) {
        if (names.PrefabName == PrefabName) return placed;
    }
    return nullptr;
}

void OB_ObiektyZespamowane::UsunWszystkieZespamowaneObiekty() {
    for (const auto& [names, placed] : ObiektyZespamowane) {
        if (placed) Destroy(placed);
    }
    // Empties the list in place, so whoever shares it, such as the saved game, loses the records
    // too.
    ComposeObiekty->clear();
}

void OB_ObiektyZespamowane::ClearAllSO() {
    // A new list instead of clearing, which would empty the shared one.
    ComposeObiekty = New;
    ObiektyZespamowane.clear();
}
