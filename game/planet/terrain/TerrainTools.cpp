/*
 * Lets a rule tile skip its refresh during bulk changes, and turns a touch on the ground into the
 * breaking of the cell beneath it.
 */
#include "game/planet/terrain/TerrainTools.h"

#include "engine/input/Gestures.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/render/Sprite.h"
#include "game/planet/terrain/TilemapControl.h"

DESCRIBE_FROM(CustonRuleTiles, RuleTile, DopasujKrztalt)
DESCRIBE(DestuctOnMaouseClick, MaskaZiemi)

void CustonRuleTiles::RefreshTile(Cell cell, Tilemap& map) {
    if (DopasujKrztalt) RuleTile::RefreshTile(cell, map);
}

// Paired with OnDisable, so touches count only while the component is enabled.
void DestuctOnMaouseClick::OnEnable() { Gestures::touchStarted.Add(this, &DestuctOnMaouseClick::Touched); }
void DestuctOnMaouseClick::OnDisable() { Gestures::touchStarted.Remove(this, &DestuctOnMaouseClick::Touched); }

void DestuctOnMaouseClick::Touched(const Gesture& touch) {
    if (touch.overInterface) return;
    Vector3 point = Camera::Main()->ScreenToPlane(touch.position);
    Ref<Collider> ground = Physics::OverlapPoint(point.XY(), ContactFilter(MaskaZiemi));
    Ref<TilemapControl> layer = ground ? ground->object->Get<TilemapControl>() : nullptr;
    // The touched collider decides which layer is asked. UsunKomorke looks at neither life nor
    // hardness, so one touch breaks even a cell that blows can't.
    if (Shared<PlanetCell> cell = layer ? layer->GetPlanetCellFromWorldPos(point) : nullptr) layer->UsunKomorke(cell->PozycjaNaGridzie(), true);
}
