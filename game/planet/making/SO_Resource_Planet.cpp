/*
 * Lists the fields of both assets through DESCRIBE and finds a deposit by walking the list: empty
 * entries are skipped, the first match wins, and a kind without an entry gives nullptr.
 */
#include "game/planet/making/SO_Resource_Planet.h"

#include "engine/object/Describe.h"
#include "engine/render/Material.h"
#include "engine/render/Sprite.h"

DESCRIBE(SO_Resource_Planet, Typ, sprajty, material, Skala, KolorujSprajty, KolorSprajtow, chips, RandObracajSpr, Prefab, Ukryte, HeightTreashold,
         NoiseResolution, NoiseOffset, PrefabLootDoCiagniecia)
DESCRIBE(So_Bibl_ResourcePlanet, WszystkieZasoby)

Ref<SO_Resource_Planet> So_Bibl_ResourcePlanet::GetResourceData(Zasoby::ItemType typ) const {
    for (const Ref<SO_Resource_Planet>& one : WszystkieZasoby) {
        if (one && one->Typ == typ) return one;
    }
    return nullptr;
}
