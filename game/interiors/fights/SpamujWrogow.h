#pragma once

#include <vector>

#include "engine/object/AuthoredEvent.h"
#include "engine/object/Component.h"
#include "game/combat/waves/Bibl_Wrogow.h"

class MyFunction;

// The first enemies inside an interior. The same stage, place and level always give the same ones at the same points.
class SpamujWrogow : public Component {
public:
    Ref<Bibl_Wrogow> bibl_Wrogow;
    std::vector<CompWroga> ListaWrogowDoZesp;              // who was composed
    std::vector<Ref<Object>> ZespamowaniWrogowie;          // who stands there
    AuthoredEvent<std::vector<Ref<Object>>&> OnSpawnedEnemys;

    void Spamuj(std::vector<Ref<Object>>& ListaPoz, int stage, int level);
    void UsunZespamowanyWrgoow();

    void OnEnable();
    void OnDisable();
};

// Those outside, on its hull: one for each stage that was reached.
class SpamujWrogowOutside : public Component {
public:
    Ref<MyFunction> MyFunctionSkr;
    std::vector<Ref<Object>> Wrogowie;                     // templates
    std::vector<Ref<Object>> ZespamowaniWrogowie;
    AuthoredEvent<std::vector<Ref<Object>>&> OnSpawnedEnemys;

    void SpamujOutside(std::vector<Ref<Object>>& ListaPoz, int stage, int level);
    void UsunZespamowanyWrgoow();

    void OnEnable();
    void OnDisable();
};
