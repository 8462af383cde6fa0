#pragma once

#include "engine/object/Component.h"
#include "engine/physics/Layers.h"
#include "engine/tiles/Tile.h"

struct Gesture;

// A rule tile that leaves its neighbours alone while this is off: for many changes at once, after which all are refreshed.
class CustonRuleTiles : public RuleTile {
public:
    bool DopasujKrztalt = true;
    void RefreshTile(Cell cell, Tilemap& map) override;
};

// Takes ground away where it is touched.
class DestuctOnMaouseClick : public Component {
public:
    LayerMask MaskaZiemi = LayerMask(0);   // of ground
    void OnEnable();
    void OnDisable();

private:
    void Touched(const Gesture& touch);
};
