#pragma once

#include "engine/object/Component.h"

enum class RenderOdKategoria : int { Default = 0, Sciany = 1 /* walls */, Podogi = 2 /* floors */ };

// Keeps tilemaps of a kind apart: each is drawn over those that came before it. The first one after all were gone begins
// anew at 0.
class TilemapLayerOrder : public Component {
public:
    RenderOdKategoria category = RenderOdKategoria::Default;
    void OnEnable();
    void OnDisable();
};
