#pragma once

#include "engine/object/Object.h"
#include "game/planet/terrain/TilemapControl.h"

class Tile;

// Ground that was written by hand, with a life for every cell and loot lying in it.
class TrainingGround : public TilemapControl {
public:
    Ref<Tilemap> back;                     // what is seen behind dug cells
    std::vector<Ref<Tilemap>> cover;       // what lies on top of them and goes with them
    Ref<Tile> dug;                         // for `back`
    Ref<Object> deposits;                  // below it lies loot that is thrown out when its cell breaks
    int cellLife = 3;                      // blows of the hammer
    int border = 1;                        // cells at the left, right and lower edge that nothing breaks

    bool MogeKopac(Vector3 PozHit) const override;
    Vector3 GetPozOfCell(Vector3 PozHit) const override;
    bool TryMineCellAt(Vector3 worldPoint, const DamageInfo& damageInfo, Vector3& cellCenter, bool& destroyed) override;
    void PrzedRozwalEfekt() override;

private:
    Routine Quake();
    void BreakCell(Cell cell, Vector3 center);
    Map<Cell, int> lives;                  // of those that were hit
};
