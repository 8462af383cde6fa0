/*
 * Places a rectangle of tiles in the world and answers where its corner, middle, top and bounds
 * lie. The positions start from the world place of cell (0, 0) on the engine grid, to which the
 * rectangle's size in tiles times the tile size is added. Setting a new size just stores it, so
 * SetGridMaterial has to run afterwards for the drawn lines to follow, and GetBounds for the
 * stored bounds.
 */
#include "game/planet/grid/GridManager.h"

#include "engine/object/Describe.h"
#include "engine/render/Material.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/tiles/Grid.h"

DESCRIBE(GridMaterial, spriteRenderer)
DESCRIBE(GridManager, width, height, tileSize, grid, GridVizualization)
DESCRIBE(GridManager::Tile, sprajt, Selekted, Deselekted)
DESCRIBE(MyGlobalGrid, grid)

void GridMaterial::SetGridSize(Vector2 cells) {
    // The renderer's present values are read first and set back with one changed, so that the
    // others it holds are kept.
    ShaderValues values = spriteRenderer->Values();
    values.Set("_GridSize", Vector4(cells.x, cells.y, 0, 0));
    spriteRenderer->SetValues(values);
}

void GridMaterial::SetColor(Color color) { spriteRenderer->color = color; }

void GridManager::Tile::Selekted() { sprajt->color.a = 0.4f; }
void GridManager::Tile::Deselekted() { sprajt->color.a = 0.1f; }

void GridManager::Start() {
    StartPoz = GetBottmLeftOfGridInWorldPoz();
    SetGridMaterial();
}

void GridManager::SetSizeOFGrud(Cell size) {
    width = size.x;
    height = size.y;
}

Vector3 GridManager::GetBottmLeftOfGridInWorldPoz() const { return grid->CellToWorld({0, 0}); }

// Half the size in world units, from corner to middle: 60 tiles of 3 units give 60 * 1.5 = 90.
static Vector3 Half(const GridManager& of) { return Vector3(static_cast<float>(of.width), static_cast<float>(of.height)) * (of.tileSize * 0.5f); }

Vector3 GridManager::GetCenterOfGridInWorldPoz() {
    LeftBottomPoz = GetBottmLeftOfGridInWorldPoz();
    return Vector3(LeftBottomPoz.x, LeftBottomPoz.y) + Half(*this);
}

// Being const, it reads the corner that GetCenterOfGridInWorldPoz last stored, so that has to have
// run since the grid last moved.
Vector3 GridManager::GetCenterTopInWorldPoz() const {
    Vector3 half = Half(*this);
    return {LeftBottomPoz.x + half.x, LeftBottomPoz.y + half.y * 2, 0};
}

void GridManager::SetBoundsOfWorld() { BoundsOfWorld = Bounds(GetCenterOfGridInWorldPoz(), Half(*this) * 2); }

Bounds GridManager::GetBounds() {
    SetBoundsOfWorld();
    return BoundsOfWorld;
}

bool GridManager::ifPozIsOnGrid(Vector3 position) const { return GridVizualization->spriteRenderer->WorldBounds().Contains(position); }

Vector3 GridManager::GetSelectedMapPosition(Vector3 position) {
    if (ifPozIsOnGrid(position)) LastPoz = position;
    return LastPoz;
}

void GridManager::SetGridMaterial() {
    if (!GridVizualization) return;
    GridVizualization->object->SetPosition(GetCenterOfGridInWorldPoz());
    Vector3 size = Half(*this) * 2;
    Bounds sprite = GridVizualization->spriteRenderer->LocalBounds();
    // Dividing by the sprite's own size makes it cover the grid whatever its picture measures: 180
    // units over a sprite 2 units wide give a scale of 90.
    GridVizualization->object->SetLocalScale({size.x / sprite.Size().x, size.y / sprite.Size().y, 1});
    GridVizualization->SetGridSize({static_cast<float>(width), static_cast<float>(height)});
}
