#pragma once

#include <vector>

#include "engine/data/Map.h"
#include "engine/object/Component.h"
#include "engine/object/Object.h"
#include "game/combat/damage/DamageInfo.h"

class EfektRozw;
class Tile;
class Tilemap;

// Terrain that can be dug: cells have a life, and what lies in them comes out.
class TilemapControl : public Component {
public:
    Ref<Tilemap> tilemap;                  // none: the one on its object
    Ref<Tilemap> back;                     // what is seen behind dug cells
    std::vector<Ref<Tilemap>> cover;       // what lies on top of them and goes with them
    Ref<Tile> dug;                         // for `back`
    Ref<Object> deposits;                  // below it lies loot that is thrown out when its cell breaks
    std::vector<Ref<EfektRozw>> EfektNaHit, EfektNaRozwalony;
    Ref<EfektRozw> EfeknNaRozwPlanetyPiach;   // sand that a quake throws up
    int cellLife = 3;                      // blows of the hammer
    int border = 1;                        // cells at the left, right and lower edge that nothing breaks

    bool MogeKopac(Vector3 PozHit) const;
    Vector3 GetPozOfCell(Vector3 PozHit) const;   // the middle of the cell there
    // A blow at a point of the world. False: there is nothing to dig.
    bool TryMineCellAt(Vector3 worldPoint, const DamageInfo& damageInfo, Vector3& cellCenter, bool& destroyed);

    void PrzedRozwalEfekt();               // a quake, about the captain

    void OnCreate();

private:
    Routine Quake();
    void ZabijKomorke(Cell cell, Vector3 center);
    Map<Cell, int> lives;                  // of those that were hit
};
