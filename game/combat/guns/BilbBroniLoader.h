#pragma once

#include "engine/object/Component.h"

class BiblioBroni;
class SO_Equipment_Item;

// Gives the captain the two weapons that he wears, and nothing else: for places without the whole arsenal, where he carries
// this instead of BiblBroniLoaderVer2. Shots are counted with the equipment.
class BilbBroniLoader : public Component {
public:
    static constexpr int Order = -10;   // before he takes one of them
    Ref<BiblioBroni> MyBilbBroni;
    bool isPlayer = true;

    void LoadWeapons();
    void SaveStanBroni();
    void OnCreate();
    void OnDisable();
};
