/*
 * Lays sliced sprites as shade below stretches of room floor with no floor directly beneath.
 * LateUpdate compares the ship with the state saved at the last rebuild and calls Rebuild only
 * when something differs. Rebuild gathers the floors, brings their tiles into cells of the ship's
 * own grid, finds the open stretches there and gives them one band apiece. Bands stay in a list
 * and are used again, so objects are created only when there are more stretches than bands.
 */
#include "game/ship/look/ShipFloorShadow.h"

#include <algorithm>
#include <cmath>
#include <tuple>

#include "engine/object/Describe.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/tiles/Grid.h"
#include "engine/tiles/Tilemap.h"
#include "game/interiors/Room.h"

DESCRIBE(ShipFloorShadow, shadowSprite, shadowMaterial, shadowHeight, topOffset, opacity)

static bool Same(const Matrix& a, const Matrix& b) { return a.right == b.right && a.up == b.up && a.forward == b.forward && a.origin == b.origin; }

void ShipFloorShadow::OnEnable() {
    shipGrid = object->GetBelow<Tilemap>(true);
    Tilemap::tilesChanged.Add(this, &ShipFloorShadow::OnTilesChanged);
    dirty = true;
}

void ShipFloorShadow::OnDisable() {
    Tilemap::tilesChanged.Remove(this, &ShipFloorShadow::OnTilesChanged);
    if (shadowRoot) {
        shadowRoot->SetActive(false);
        Destroy(shadowRoot);
        shadowRoot = nullptr;
    }
    shadows.clear();
    sources.clear();
}

void ShipFloorShadow::OnTilesChanged(const Ref<Tilemap>& map) {
    if (map != shipGrid && map->object->IsBelow(*object)) dirty = true;
}

void ShipFloorShadow::LateUpdate() {
    // A room more or less: the shades' own container is a child too.
    int now = object->ChildCount() - (shadowRoot ? 1 : 0);
    Matrix toShip = object->ToLocal();
    bool moved = std::any_of(sources.begin(), sources.end(), [&toShip](const FloorState& one) {
        if (!one.Room || !one.Floor || one.Room->Podloga != one.Floor) return true;
        bool active = one.Room->UseTilemaps && one.Floor->object->Active();
        // Floors are compared by their place relative to the ship, so a room shifted within it
        // counts, wherever the ship itself is.
        return one.Active != active || !Same(one.ToShip, toShip * one.Floor->object->ToWorld());
    });
    if (!dirty && now == children && !moved) return;
    children = now;
    Rebuild();
}

std::vector<ShipFloorShadow::FloorState> ShipFloorShadow::Floors() const {
    std::vector<FloorState> floors;
    Matrix toShip = object->ToLocal();
    for (const Ref<Room>& room : object->GetAllBelow<Room>(true)) {
        if (!room->Podloga) continue;
        // Floors that are switched off are recorded as well, so that LateUpdate notices when they
        // are switched on.
        floors.push_back({room, room->Podloga, toShip * room->Podloga->object->ToWorld(), room->UseTilemaps && room->Podloga->object->Active()});
    }
    return floors;
}

void ShipFloorShadow::Rebuild() {
    dirty = false;
    if (!shipGrid) shipGrid = object->GetBelow<Tilemap>(true);
    sources = Floors();
    std::unordered_set<Cell> cells;
    for (const FloorState& one : sources) {
        if (!one.Active) continue;
        one.Floor->Bounds().Each([&](Cell cell) {
            // The way through world space puts the floors of all rooms on one grid, where
            // neighbouring rooms form one stretch and cells found twice count once.
            if (one.Floor->HasTile(cell)) cells.insert(shipGrid->WorldToCell(one.Floor->CellCenter(cell)));
        });
    }
    auto exposed = [&cells](Cell cell) { return cells.contains(cell) && !cells.contains(cell - Cell(0, 1)); };
    std::vector<Cell> starts;
    for (Cell cell : cells) {
        // A stretch starts where the cell to the left isn't exposed. With floor at x 2 to 5 and
        // one tile below x 4, the starts are 2 and 5, and the bands run from 2 to 4 and from 5 to
        // 6.
        if (exposed(cell) && !exposed(cell - Cell(1, 0))) starts.push_back(cell);
    }
    // The set has no fixed order; sorted, the same floors get the same bands at each rebuild.
    std::sort(starts.begin(), starts.end(), [](Cell a, Cell b) { return std::tie(a.z, a.y, a.x) < std::tie(b.z, b.y, b.x); });

    if (!shadowSprite) starts.clear();
    Vector3 pitch = shipGrid->Pitch();
    for (size_t i = 0; i < starts.size(); ++i) {
        Cell end = starts[i];
        while (exposed(end)) ++end.x;
        Vector3 low(static_cast<float>(starts[i].x) * pitch.x, static_cast<float>(starts[i].y) * pitch.y, static_cast<float>(starts[i].z) * pitch.z);
        float right = static_cast<float>(end.x) * pitch.x;
        Ref<SpriteRenderer> band = Band(i);
        band->sprite = shadowSprite;
        band->material = shadowMaterial;
        band->mode = SpriteRenderer::Mode::Sliced;
        band->size = {std::fabs(right - low.x), shadowHeight};
        band->color = Color(1, 1, 1, opacity);
        band->sortingLayer = "TloMyShip";
        band->order = 10000;
        // With a pitch of 1, the default sizes and a centred sprite, a floor in row 0 gets its
        // band's middle at 0.5 + 0.08 - 1.5 = -0.92.
        band->object->SetLocalPosition({(low.x + right) / 2, low.y + pitch.y / 2 + topOffset - shadowHeight / 2, low.z});
        band->object->SetActive(true);
    }
    // Bands left over are hidden, not destroyed, and Band hands them out again when the stretches
    // increase.
    for (size_t i = starts.size(); i < shadows.size(); ++i) {
        if (shadows[i]) shadows[i]->object->SetActive(false);
    }
}

Ref<SpriteRenderer> ShipFloorShadow::Band(size_t index) {
    if (index < shadows.size() && shadows[index]) return shadows[index];
    if (!shadowRoot) shadowRoot = Object::Create("CieniePodlogStatku", object);
    Ref<Object> band = Object::Create("CienStatek_" + std::to_string(index), shadowRoot);
    band->layer = object->layer;
    if (index >= shadows.size()) shadows.resize(index + 1);
    return shadows[index] = band->Add<SpriteRenderer>();
}
