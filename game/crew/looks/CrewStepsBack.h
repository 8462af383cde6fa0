#pragma once

#include "engine/object/Component.h"

class Material;

// While the captain fights on a trip, his crew fades into the dusk: he, his enemies and their warnings stand out,
// and arrows no longer make way for it.
class CrewStepsBack : public Component {
public:
    Ref<Material> crew;   // what companions are drawn with
    void Update();

private:
    float back = 0;       // 0 to 1
};
