/*
 * Opens and closes a room's walls by rewriting tiles, puts doors into them and lays out a room
 * template from its size. Cells come from the world bounds of RoomBoundry or from a point's
 * position; a null tile opens a cell, the room's rule tile closes it. Floor and ceiling share one
 * map, while side walls are written to two maps together. Points carry state between the calls:
 * isUsed_ tells of an opening, and a door at the linked neighbour decides how high a side opening
 * is, so points need their links before walls are opened.
 */
#include "game/interiors/Room.h"

#include <algorithm>
#include <cmath>
#include <cstdlib>

#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/tiles/Tilemap.h"

using Side = ConnectionPoint::ConnectionDirection;

DESCRIBE_ENUM(RoomAcousticsProfile, Automatic, Dry, SmallRoom, LargeRoom, Hangar)
DESCRIBE(Room, Width, Height, Tyl, TylMaska, RoomBoundry, ConnectionPoints, EnterConnectionPoints, ExitConnectionPoints, ConnectonDirection, UseTilemaps,
         TileRulePodloga, Podloga, TileRule_ScianaFront_, ScianyFront, TileRule_ScianaTyl_, ScianyTyl, NieMoznaUsuwacZeStatku, SzablonyDrzwiPoziome,
         SzablonyDrzwiPionowe, MiejDrzwi, PlantGrowth, AcousticsProfile, FindConnectionsPoints, UpdateSize, UpdatTileMap, CleanAllGrids)

Bounds Room::GetBounds() const { return RoomBoundry->WorldBounds(); }

bool Room::Contains(Vector2 place) const {
    // Depth is dropped, so only x and y decide.
    Bounds bounds = GetBounds();
    return Rect::FromCorners(bounds.Min().XY(), bounds.Max().XY()).Contains(place);
}

bool Room::HasInside(Vector2 place, float part) const {
    const Bounds room = GetBounds();
    const Vector2 from = place - room.center.XY() - Vector2(1, 0);   // its left wall takes a column of cells
    return std::fabs(from.x) <= room.extents.x * part && std::fabs(from.y) <= room.extents.y * part;
}

Vector2 Room::GetBoundry() const { return GetBounds().Size().XY(); }

void Room::PoWygenerowaniu() { RoomBoundry->object->SetActive(false); }

// --- Openings ------------------------------------------------------------------------------------------------------------

namespace {

// A room may lack a map, so callers needn't check before they write.
void Put(const Ref<Tilemap>& map, const std::vector<Cell>& cells, const Ref<Tile>& tile) {
    if (map && !cells.empty()) map->SetTiles(cells, tile);
}

void SetFloor(Room& room, const std::vector<Cell>& cells, bool open) { Put(room.Podloga, cells, open ? nullptr : room.TileRulePodloga); }

void SetSide(Room& room, const std::vector<Cell>& cells, bool open) {
    Put(room.ScianyFront, cells, open ? nullptr : room.TileRule_ScianaFront_);
    Put(room.ScianyTyl, cells, open ? nullptr : room.TileRule_ScianaTyl_);
}

// An opening in a floor or ceiling is three cells wide, centred on its point. Opening and closing
// both use this, so they touch the same cells.
std::vector<Cell> FloorAround(Cell middle) { return {middle + Cell(-1, 0, 0), middle, middle + Cell(1, 0, 0)}; }

// The whole floor or ceiling, or the whole side wall, that the point lies in, corners included.
std::vector<Cell> WholeWall(const Room& room, const ConnectionPoint& point) {
    // The map is needed here for its grid, even though Put would tolerate a missing one.
    const Tilemap& map = point.Vertical() ? *room.Podloga : *room.ScianyFront;
    Bounds bounds = room.GetBounds();
    Cell low = map.WorldToCell(bounds.Min()), high = map.WorldToCell(bounds.Max());
    std::vector<Cell> cells;
    if (point.Vertical()) {
        // With cells of one unit and bounds from (0, 0) to (10, 6), the ceiling is row 5, the
        // floor row -1, and both span columns 0 to 10. The last column is that of the right wall.
        int row = point.connectionDirection == Side::Up ? high.y - 1 : low.y - 1;
        for (int x = low.x; x <= high.x; ++x) cells.emplace_back(x, row, low.z);
    } else {
        // The column comes from the point itself, so the point must lie in the wall's column. Rows
        // run from the floor's to the ceiling's, -1 to 5 in a room 6 high.
        int column = map.WorldToCell(point.object->Position()).x;
        for (int y = low.y - 1; y < high.y; ++y) cells.emplace_back(column, y, low.z);
    }
    return cells;
}

void SetWholeWall(Room& room, const Ref<ConnectionPoint>& point, bool open) {
    if (!point) return;
    // The flag is set along with the tiles, for floors and side walls alike.
    point->isUsed_ = open;
    if (point->Vertical()) SetFloor(room, WholeWall(room, *point), open);
    else SetSide(room, WholeWall(room, *point), open);
}

// Changes the cells strictly between two points on the same side, in whichever order they are
// given. Columns 2 and 7 give 3 to 6; neighbouring or equal points give none, and nothing is
// written. The cells of the points themselves and their isUsed_ stay as they are.
void SetBetween(Room& room, const Ref<ConnectionPoint>& first, const Ref<ConnectionPoint>& second, bool open) {
    if (!first || !second || first->connectionDirection != second->connectionDirection) return;
    std::vector<Cell> cells;
    if (first->Vertical()) {
        Cell from = room.PobierzSrodekPoziomejSciany(first), to = room.PobierzSrodekPoziomejSciany(second);
        for (int x = std::min(from.x, to.x) + 1; x < std::max(from.x, to.x); ++x) cells.emplace_back(x, from.y, from.z);
        SetFloor(room, cells, open);
    } else {
        Cell from = room.ScianyFront->WorldToCell(first->object->Position()), to = room.ScianyFront->WorldToCell(second->object->Position());
        for (int y = std::min(from.y, to.y) + 1; y < std::max(from.y, to.y); ++y) cells.emplace_back(from.x, y, from.z);
        SetSide(room, cells, open);
    }
}

// Looks at the neighbour's door, not the point's own. An unlinked point counts as having none.
bool DoorBeyond(const ConnectionPoint& point) { return point.ConnectedConnectionPoint && point.ConnectedConnectionPoint->Door; }

}

// Takes the column from the point but the row from the room's bounds, so the point's own height
// doesn't matter. One row down from the edge gives the top row for a ceiling and the row just
// below the room for a floor: with unit cells and heights 0 to 6, rows 5 and -1, as in WholeWall.
Cell Room::PobierzSrodekPoziomejSciany(const Ref<ConnectionPoint>& connectionPoint) const {
    Bounds bounds = GetBounds();
    Vector3 at = connectionPoint->object->Position();
    at.y = connectionPoint->connectionDirection == Side::Up ? bounds.Max().y : bounds.Min().y;
    return Podloga->WorldToCell(at) + Cell(0, -1, 0);
}

void Room::WylaczSciane(const Ref<ConnectionPoint>& c_dorr) {
    if (!c_dorr) return;
    c_dorr->isUsed_ = true;
    if (c_dorr->Vertical()) return SetFloor(*this, FloorAround(PobierzSrodekPoziomejSciany(c_dorr)), true);
    Cell side = ScianyFront->WorldToCell(c_dorr->object->Position());
    // A side point marks the row above a door's opening. With the point in row 3, a door gets rows
    // 2 and 1, and a passage gets row 3 too.
    std::vector<Cell> cells{side + Cell(0, -1, 0), side + Cell(0, -2, 0)};
    if (!DoorBeyond(*c_dorr)) cells.push_back(side);   // a passage is higher than a door
    SetSide(*this, cells, true);
}

void Room::WlaczSciane(const Ref<ConnectionPoint>& c_dorr) {
    if (!c_dorr) return;
    c_dorr->isUsed_ = false;
    if (c_dorr->Vertical()) return SetFloor(*this, FloorAround(PobierzSrodekPoziomejSciany(c_dorr)), false);
    Cell side = ScianyFront->WorldToCell(c_dorr->object->Position());
    std::vector<Cell> cells{side + Cell(0, -1, 0), side + Cell(0, -2, 0)};
    // Without a door beyond, the point's row and the one above are filled as well, rows 1 to 4 for
    // a point in row 3. With a door beyond, those upper two are left untouched.
    if (!DoorBeyond(*c_dorr)) cells.insert(cells.end(), {side, side + Cell(0, 1, 0)});
    SetSide(*this, cells, false);
}

// Makes an opening of door height whatever lies beyond: two rows are cleared, and the two above
// them are filled in case a higher passage was there. In a floor or ceiling it is the usual three
// cells.
void Room::PrzygotujScianePodZewnetrzneDrzwi(const Ref<ConnectionPoint>& connectionPoint) {
    if (!connectionPoint) return;
    connectionPoint->isUsed_ = true;
    if (connectionPoint->Vertical()) return OtworzPoziomePrzejscieWyjscia(connectionPoint);
    Cell side = ScianyFront->WorldToCell(connectionPoint->object->Position());
    SetSide(*this, {side + Cell(0, -1, 0), side + Cell(0, -2, 0)}, true);
    SetSide(*this, {side, side + Cell(0, 1, 0)}, false);
}

// Changes tiles only; isUsed_ is left to the caller. Points on side walls are ignored.
void Room::OtworzPoziomePrzejscieWyjscia(const Ref<ConnectionPoint>& connectionPoint) {
    if (connectionPoint && connectionPoint->Vertical()) SetFloor(*this, FloorAround(PobierzSrodekPoziomejSciany(connectionPoint)), true);
}

void Room::OtworzCalaSciane(const Ref<ConnectionPoint>& connectionPoint) { SetWholeWall(*this, connectionPoint, true); }
void Room::ZamknijCalaSciane(const Ref<ConnectionPoint>& connectionPoint) { SetWholeWall(*this, connectionPoint, false); }
void Room::OtworzCalaPoziomaSciane(const Ref<ConnectionPoint>& connectionPoint) {
    // The check keeps a point on a side wall from opening that whole wall.
    if (connectionPoint && connectionPoint->Vertical()) SetWholeWall(*this, connectionPoint, true);
}
void Room::ZamknijCalaPoziomaSciane(const Ref<ConnectionPoint>& connectionPoint) {
    if (connectionPoint && connectionPoint->Vertical()) SetWholeWall(*this, connectionPoint, false);
}

void Room::OtworzScianePomiedzyPunktami(const Ref<ConnectionPoint>& pierwszy, const Ref<ConnectionPoint>& drugi) { SetBetween(*this, pierwszy, drugi, true); }
void Room::ZamknijScianePomiedzyPunktami(const Ref<ConnectionPoint>& pierwszy, const Ref<ConnectionPoint>& drugi) { SetBetween(*this, pierwszy, drugi, false); }

// --- Doors and neighbours --------------------------------------------------------------------------------------------------

Ref<Object> Room::ZespamujDorr(const Ref<ConnectionPoint>& c_dorr) {
    if (!c_dorr) return nullptr;
    // The door becomes a child of the point's own room when that is known, though the tiles
    // changed below are this room's.
    const Ref<Object>& home = c_dorr->RoomSkr ? c_dorr->RoomSkr->object : object;
    // A hatch changes no tiles and isn't entered in ZespamowaneDrzwiPionowe; its opening has to be
    // made separately.
    if (c_dorr->Vertical()) {
        if (!SzablonyDrzwiPoziome) return nullptr;
        // A hatch's frame reaches one unit beyond its opening.
        Vector3 place = ScianyFront->CellToWorld(PobierzSrodekPoziomejSciany(c_dorr) + Cell(-1, 1, 0)) - Vector3(1, 0, 0);
        return Copy(SzablonyDrzwiPoziome, place, {}, home);
    }
    Cell side = ScianyFront->WorldToCell(c_dorr->object->Position());
    // The wall above the door is closed before the template is looked for, so this happens even
    // when no door can be made.
    SetSide(*this, {side, side + Cell(0, 1, 0)}, false);
    if (!SzablonyDrzwiPionowe) return nullptr;
    // The door is placed at the lowest cell of its opening, two rows below the point.
    Ref<Object> door = Copy(SzablonyDrzwiPionowe, ScianyFront->CellToWorld(side + Cell(0, -2, 0)), {}, home);
    // Entries whose door is gone are dropped before the new one is added, which keeps the rest in
    // the order they were made.
    std::erase_if(ZespamowaneDrzwiPionowe, [](const Ref<Object>& one) { return !one; });
    ZespamowaneDrzwiPionowe.push_back(door);
    return door;
}

// Both points must exist here, unlike in the methods for openings. It sets the link that
// DoorBeyond follows, but neither ConnectedRoom nor tiles.
void Room::PolaczonyZ(const Ref<ConnectionPoint>& Moje, const Ref<ConnectionPoint>& Obce) {
    Moje->ConnectedConnectionPoint = Obce;
    Obce->ConnectedConnectionPoint = Moje;
}

// The door and the point are matched merely by being first in their lists, so the door made first
// must belong to the template's first point. The entry is erased at once, and the next door
// becomes the first.
void Room::WylaczLeweDrzwiIWlaczSciany() {
    if (ZespamowaneDrzwiPionowe.empty() || ConnectionPoints.empty()) return;
    Destroy(ZespamowaneDrzwiPionowe.front());
    ZespamowaneDrzwiPionowe.erase(ZespamowaneDrzwiPionowe.begin());
    WlaczSciane(ConnectionPoints.front());
}

// --- For whoever makes templates -------------------------------------------------------------------------------------------

void Room::FindConnectionsPoints() {
    ConnectionPoints = object->GetAllBelow<ConnectionPoint>(true);
    // Replaces a room set earlier, whereas the point's own OnCreate keeps it.
    for (const Ref<ConnectionPoint>& point : ConnectionPoints) point->RoomSkr = this;
}

void Room::UpdateSize() {
    Vector2 size(static_cast<float>(Width), static_cast<float>(Height));
    // The boundary picture is centred, so a room of 10 x 6 has it at (5, 3), scaled by (10, 6).
    // This comes first because the tiles are laid from its bounds.
    RoomBoundry->object->SetLocalPosition({size.x / 2, size.y / 2, 0});
    RoomBoundry->object->SetLocalScale(Vector3(size.x, size.y, 1));
    for (const Ref<SpriteRenderer>& plate : {Tyl, TylMaska}) {
        if (!plate) continue;
        plate->object->SetLocalPosition({});
        plate->object->SetLocalScale(1);
        // The plates get their size from slicing and keep a scale of 1, which leaves their borders
        // unstretched.
        plate->mode = SpriteRenderer::Mode::Sliced;
        plate->size = size;
    }
    if (Ref<BoxCollider> box = Tyl ? Tyl->object->Get<BoxCollider>() : nullptr) {
        box->SetOffset(size / 2);
        box->SetSize(size);
    }
    if (UseTilemaps) UpdatTileMap();
}

void Room::UpdatTileMap() {
    // Tiles of a former size would otherwise remain outside the new walls. Openings vanish too, as
    // every wall is laid closed, while the isUsed_ of the points stays.
    CleanAllGrids();
    Bounds bounds = GetBounds();
    Cell low = Podloga->WorldToCell(bounds.Min()), high = Podloga->WorldToCell(bounds.Max());
    std::vector<Cell> floors, sides;
    for (int x = low.x; x <= high.x; ++x) floors.insert(floors.end(), {Cell(x, low.y - 1, low.z), Cell(x, high.y - 1, low.z)});
    // The side walls include the rows of floor and ceiling, so the corners are filled in the floor
    // map and in both wall maps.
    for (int y = low.y - 1; y < high.y; ++y) sides.insert(sides.end(), {Cell(low.x, y, low.z), Cell(high.x, y, low.z)});
    SetFloor(*this, floors, false);
    SetSide(*this, sides, false);
}

void Room::CleanAllGrids() {
    for (const Ref<Tilemap>& map : {Podloga, ScianyFront, ScianyTyl}) {
        if (map) map->ClearAll();
    }
}
