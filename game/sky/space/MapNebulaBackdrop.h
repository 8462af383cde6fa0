#pragma once

#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Vector.h"
#include "engine/object/Component.h"

class Material;
class PlanetNebula;
class SpriteRenderer;

// A glowing cloud for a piece of the map's background, in the colours of the flat clouds ("plazma") that the piece was
// drawn with. Where it lies follows from the piece's place, so that an area always has the same sky.
class MapNebulaBackdrop : public Component {
public:
    Ref<Material> nebulaMaterial;      // none: the flat clouds stay

    bool TryGetAsteroidPalette(Color& palette, Vector3& position) const;   // for rocks near it; false: there is no cloud

    void OnEnable();
    void OnDisable();

private:
    Routine ComposeOnceMore();
    void ComposePlacement();
    struct LegacyCloud {
        Ref<SpriteRenderer> picture;
        bool enabled;                  // before it was hidden
    };
    std::vector<LegacyCloud> legacyClouds;
    Ref<PlanetNebula> nebula;
    Color asteroidPalette;
};
