#pragma once

#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"

class GeneratorPlanety;
class Tile;
class Tilemap;

// What stands behind a planet's surface: a mossy stone at the foot of each step, and every screen or two
// one large thing. Nobody bumps into them. The generator's events call it, after GroundLook's.
class SurfaceSights : public Component {
public:
    Ref<GeneratorPlanety> ground;
    Ref<Tilemap> banks, sights;
    std::vector<Ref<Tile>> bankTiles;    // with the wall to their right, to their left
    std::vector<Ref<Tile>> sightTiles;                       // they take turns

    void Dress();
    void Undress();
    void PlaceSights();
    static void GiveRoom(Cell cell);   // something stands on it
    static void KeepClearOf(Vector3 lander);   // nothing large is near
    void CellIsDestroy(Cell cell);

    void OnEnable();
    void OnDisable();

private:
    static Ref<SurfaceSights> Here();
    void LeanBank(Cell foot);
    bool Stands(Cell at) const;
};
