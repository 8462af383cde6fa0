#pragma once

#include <vector>

#include "engine/object/Component.h"
#include "game/save/records/InventoryData.h"

class BiblioBroni;

// Gives the captain the weapons of the saved game, and writes them back when he goes.
class BiblBroniLoaderVer2 : public Component {
public:
    static constexpr int Order = -10;   // before he takes one of them
    Ref<BiblioBroni> AllBilibWeapons, MyBilbBroni;   // all there are; his own
    bool isPlayer = true;

    void LoadWeapons();
    void SaveStanBroni();
    void TakeInHand();   // the weapon that was chosen in the equipment window; once it is empty, an endless one
    void OnCreate();
    void OnEnable();
    void OnDisable();

private:
    std::vector<WeaponComoser> unknown;   // saved weapons that this version lacks: they are written back as they were
};
