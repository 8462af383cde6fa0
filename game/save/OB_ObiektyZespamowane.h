#pragma once

#include <string>
#include <utility>
#include <vector>

#include "engine/data/Shared.h"
#include "engine/math/Matrix.h"
#include "engine/object/Asset.h"
#include "game/save/records/ComposeObiekt.h"

class ObiektZapisywalny;
class Object;

struct ComposeNames {
    std::string Name, PrefabName;
};

// The saved objects of one place: buildings, plants, rooms. A visit or a ship shares its list of records with the saved
// game, so what is put down here comes back.
class OB_ObiektyZespamowane : public Asset {
public:
    List<Shared<ComposeObiekt>> ComposeObiekty = New;
    std::vector<std::pair<ComposeNames, Ref<Object>>> ObiektyZespamowane;   // those in the scene that were brought back

    // Puts a copy of the template there and registers it. Its name is given before it wakes. None, and nothing is made,
    // when this very name is taken: one of its kind stands on that spot.
    Ref<Object> Place(const Ref<Object>& prefab, const std::string& prefabName, Vector3 position, const Quaternion& rotation = {},
                      const Ref<Object>& parent = nullptr);
    // A copy of the template as the record tells, under its saved name, which it has before it wakes.
    Ref<Object> Restore(const ComposeObiekt& record, const Ref<Object>& prefab, const Ref<Object>& parent = nullptr);

    void AddObiekt(const std::string& Name, const std::string& PrefabName, Vector3 Position, const Quaternion& Rotation, Vector3 Scale);
    bool SprawdzCZyJuzTakiJest(const std::string& Name) const;         // is this name taken?
    bool CzyJestObiektOImieniu(const std::string& PrefabName) const;   // is there one made from this template?
    int IleTakichJest(const std::string& PrefabName) const;            // how many are made from it
    void UsunObiekt(const ObiektZapisywalny& obiektZapisywalny);       // its record
    Ref<Object> GetObiektByPrefabName(const std::string& PrefabName) const;   // the first one brought back

    void UsunWszystkieZespamowaneObiekty();   // out of the scene, and their records
    void ClearAllSO();                        // new lists; whoever shares the old ones keeps them

private:
    Ref<Object> Make(const Ref<Object>& prefab, const ComposeObiekt& record, const Ref<Object>& parent);
};
