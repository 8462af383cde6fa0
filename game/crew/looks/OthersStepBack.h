#pragma once

#include "engine/object/Component.h"

class Material;

// On a trip a golden light lies on the captain's crew, stronger while he fights; then arrows no longer make way for it. On planets
// enemies who aren't near him lose light meanwhile, and the dead fade into the dusk at once. He, who is next to bite and its warnings
// stand out.
class OthersStepBack : public Component {
public:
    Ref<Material> crew, enemies, dead;   // what they are drawn with
    void Update();

private:
    void FadeEnemies(Color dusk);
    float back = 0;       // enemies, 0 to 1
    float lamp = 0.3f;    // how strong it is, 0 to 1
    float clear = 0;      // world units round him in which enemies have their full colours
};
