#pragma once

#include "engine/object/Component.h"

class Material;

// While the captain fights on a trip, his crew fades into the dusk, and arrows no longer make way for it. On planets so do enemies who
// aren't near him, and the dead at once. He, who is next to bite and its warnings stand out.
class OthersStepBack : public Component {
public:
    Ref<Material> crew, enemies, dead;   // what they are drawn with
    void Update();

private:
    void FadeEnemies(Color dusk);
    float back = 0;       // 0 to 1
    float clear = 0;      // world units round him in which enemies have their full colours
};
