#pragma once

#include <vector>

#include "engine/object/Component.h"

class Material;

// Has the programs of these materials compiled while its scene loads, so that no frame of play waits for them.
class ReadyMaterials : public Component {
public:
    std::vector<Ref<Material>> sprites;   // on pictures of an atlas
    std::vector<Ref<Material>> shapes;    // on meshes, lines and cables

    void OnCreate();
};
