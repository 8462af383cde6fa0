#pragma once

#include <vector>

#include "engine/math/Color.h"
#include "engine/object/Asset.h"
#include "game/common/goods/Zasoby.h"

class Material;
class Object;
class Sprite;

// What one kind of deposit looks like in the ground, where it may lie, and what comes out of it.
class SO_Resource_Planet : public Asset {
public:
    Zasoby::ItemType Typ = Zasoby::Empty;

    std::vector<Ref<Sprite>> sprajty;        // one of them is shown
    Ref<::Material> material;                // none: as usual
    float Skala = 1;
    bool KolorujSprajty = false;
    Color KolorSprajtow;                     // tint, when that is on
    Color chips;                             // what flies off at a blow
    bool RandObracajSpr = false;             // turned at random
    Ref<Object> Prefab;                      // template: comes with it; may be none
    bool Ukryte = false;                     // behind the ground until its cell comes to light

    float HeightTreashold = 0.5f;            // it may lie where its noise reaches this
    float NoiseResolution = 0.1f, NoiseOffset = 0.1f;

    Ref<Object> PrefabLootDoCiagniecia;      // template: what jumps out
};

// All kinds, each once.
class So_Bibl_ResourcePlanet : public Asset {
public:
    std::vector<Ref<SO_Resource_Planet>> WszystkieZasoby;
    Ref<SO_Resource_Planet> GetResourceData(Zasoby::ItemType typ) const;   // none: there is no such deposit
};
