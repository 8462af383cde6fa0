/*
 * Keeps the ship's outline tiles, path grid and shared floor collision in step with its rooms. For
 * the outline it notes which rooms have a tile at each cell of Grid_Mapa, takes out the lone ones
 * and remembers them for putting back. For the paths it sizes a node grid around the rooms and,
 * once scanning is over, tags the nodes as outside, at the hull or inside. Changed wall blocks
 * gather in zmienioneSegmentyKolizji and go to SharedFloorCollision together in LateUpdate; a full
 * rebuild empties that list, as it covers them anyway.
 */
#include <algorithm>
#include <cmath>
#include <limits>

#include "engine/ai/Paths.h"
#include "engine/object/Object.h"
#include "engine/tiles/Grid.h"
#include "engine/tiles/Tilemap.h"
#include "game/captain/CharacterAnimationController.h"
#include "game/common/Actions.h"
#include "game/interiors/Room.h"
#include "game/places/MyPathFinder.h"
#include "game/ship/hub/MyShipPage.h"
#include "game/ship/layout/BuildableShipExit.h"
#include "game/ship/layout/MyShip_Spamer.h"
#include "game/ship/layout/SharedFloorCollision.h"
#include "game/ship/walls/BoxLife.h"

// --- Walls left over ---------------------------------------------------------------------------------------------------------
// Where a room without doors meets another one, their walls open wide. A tile that then hangs free in the middle of the ship is
// taken away until the rooms change again.

namespace {

constexpr Cell KierunkiSasiadowKafla[] = {{-1, 0, 0}, {1, 0, 0}, {0, 1, 0}, {0, -1, 0}};

// Empty for a room that is inactive or uses no tilemaps, so such a room takes no part in the
// search for lone tiles.
std::vector<Ref<Tilemap>> MapsOf(const Room& room) {
    if (!room.object->Active() || !room.UseTilemaps) return {};
    return {room.Podloga, room.ScianyFront, room.ScianyTyl};
}

template <class Call>
void EachTile(const Ref<Tilemap>& map, Call&& call) {
    if (!map) return;
    map->Bounds().Each([&](Cell cell) {
        if (map->HasTile(cell)) call(cell);
    });
}

}

void MyShip_Spamer::DodajKafleTilemapy(const Ref<Room>& room, const Ref<Tilemap>& tilemap) {
    EachTile(tilemap, [&](Cell cell) {
        // Cells of a room's map go through the world into cells of Grid_Mapa, the one key under
        // which tiles of different rooms can be compared.
        PodsumowanieKaflaObrysu& summary = _kafleObrysu[Grid_Mapa->WorldToCell(tilemap->CellCenter(cell))];
        if (!summary.PierwszyPokoj) summary.PierwszyPokoj = room;
        // The first room was set just before, so several maps of one room on the same cell still
        // count as one room.
        summary.NalezyDoWieluPokoi |= summary.PierwszyPokoj != room;
        summary.MaPokojBezDrzwi |= !room->MiejDrzwi;
    });
}

// A hatch holds on to the floor beside it.
void MyShip_Spamer::DodajKafleRamPoziomychDrzwi(const Room& room) {
    if (!room.MiejDrzwi || !room.Podloga) return;
    for (const Point& point : room.ConnectionPoints) {
        if (!point || !point->isUsed_ || !point->Vertical()) continue;
        // The frame lies two cells to each side of the middle: for a middle at x = 10, cells 8 and
        // 12. These cells are later spared from removal.
        Cell middle = room.PobierzSrodekPoziomejSciany(point);
        for (Cell frame : {middle + Cell(-2, 0, 0), middle + Cell(2, 0, 0)}) {
            if (room.Podloga->HasTile(frame)) _kafleRamPoziomychDrzwi.insert(Grid_Mapa->WorldToCell(room.Podloga->CellCenter(frame)));
        }
    }
}

void MyShip_Spamer::DodajKafleObrysuPokoju(const Ref<Room>& room) {
    if (!room) return;
    std::vector<Ref<Tilemap>> maps = MapsOf(*room);
    for (const Ref<Tilemap>& map : maps) DodajKafleTilemapy(room, map);
    if (!maps.empty()) DodajKafleRamPoziomychDrzwi(*room);
}

// The cell and its eight neighbours must all have tiles in Tilemap_Mapa. One gap means the edge of
// the ship, where a lone tile stays.
bool MyShip_Spamer::CzyKafelJestWewnatrzStatku(Cell komorka) const {
    for (int x = -1; x <= 1; ++x) {
        for (int y = -1; y <= 1; ++y) {
            if (!Tilemap_Mapa->HasTile(komorka + Cell(x, y, 0))) return false;
        }
    }
    return true;
}

void MyShip_Spamer::UsunKafleObrysuPokoju(const Room& room) {
    for (const Ref<Tilemap>& map : MapsOf(room)) {
        std::vector<Cell> gone;
        EachTile(map, [&](Cell cell) {
            if (!_izolowaneKafleObrysu.contains(Grid_Mapa->WorldToCell(map->CellCenter(cell)))) return;
            // The tile is noted before it is cleared, or there would be nothing to put back.
            // Clearing waits for the end of the walk, so the map does not change underneath it.
            _usunieteKafleObrysu.push_back({map, cell, map->GetTile(cell)});
            gone.push_back(cell);
        });
        if (!gone.empty()) map->SetTiles(gone, nullptr);
    }
}

void MyShip_Spamer::UsunIzolowaneKafleNaLaczeniachPokoi() {
    if (!Grid_Mapa) return;
    _kafleObrysu.clear();
    _izolowaneKafleObrysu.clear();
    _kafleRamPoziomychDrzwi.clear();
    // All rooms are entered before a cell is judged, since a later room can still make it shared
    // or give it a neighbour.
    for (const Ref<Room>& room : ListaZespRooms) DodajKafleObrysuPokoju(room);
    DodajKafleObrysuPokoju(ExitRoomZesp);
    for (const auto& [cell, summary] : _kafleObrysu) {
        if (!summary.NalezyDoWieluPokoi || !summary.MaPokojBezDrzwi || _kafleRamPoziomychDrzwi.contains(cell) || !CzyKafelJestWewnatrzStatku(cell)) continue;
        // A tile of any room on one of the four sides keeps this one in place; a tile that touches
        // it only at a corner does not.
        bool alone = std::ranges::none_of(KierunkiSasiadowKafla, [&](Cell step) { return _kafleObrysu.contains(cell + step); });
        if (alone) _izolowaneKafleObrysu.insert(cell);
    }
    if (_izolowaneKafleObrysu.empty()) return;
    for (const Ref<Room>& room : ListaZespRooms) UsunKafleObrysuPokoju(*room);
    if (ExitRoomZesp) UsunKafleObrysuPokoju(*ExitRoomZesp);
}

void MyShip_Spamer::PrzywrocUsunieteKafleObrysu() {
    for (const UsunietyKafelObrysu& gone : _usunieteKafleObrysu) {
        // A tile laid here in the meantime wins over the remembered one.
        if (gone.Tilemap && !gone.Tilemap->HasTile(gone.Komorka)) gone.Tilemap->SetTile(gone.Komorka, gone.Kafel);
    }
    _usunieteKafleObrysu.clear();
}

// --- How large the ship is -----------------------------------------------------------------------------------------------------

Bounds MyShip_Spamer::GetTilemapBoundsWithMargin(int margin) const {
    // The limits start the wrong way round, so the first tile replaces them all. If no tile comes,
    // low stays above high and the result is empty bounds.
    Cell low(std::numeric_limits<int>::max(), std::numeric_limits<int>::max(), 0), high(std::numeric_limits<int>::min(), std::numeric_limits<int>::min(), 0);
    EachTile(Tilemap_Mapa, [&](Cell cell) {
        low = {std::min(low.x, cell.x), std::min(low.y, cell.y), 0};
        high = {std::max(high.x, cell.x), std::max(high.y, cell.y), 0};
    });
    if (low.x > high.x) return {};
    return Bounds::FromCorners(Grid_Mapa->CellToWorld(low - Cell(margin, margin, 0)), Grid_Mapa->CellToWorld(high + Cell(margin, margin, 0)));
}

void MyShip_Spamer::UpdatePAthfinding() {
    for (const Ref<Room>& room : ListaZespRooms) {
        if (Ref<BuildableShipExit> exit = BuildableShipExit::Of(room)) exit->KonfigurujWyjscie();
    }
    if (MyShipPage::instance) MyShipPage::instance->UpdateNumericBoundsOnCamera();   // lays them, too
    else LayPaths();
}

void MyShip_Spamer::LayPaths() {
    Ref<Paths> ways = Paths::Active();
    if (ListaZespRooms.empty() || !MyPathFinder::instance || !ways || ways->graphs.empty()) return;   // the ship on its own
    constexpr float Least = 100, Around = 20;   // nodes on each side of the middle, and beyond the ends of a long ship
    const float node = ways->graphs.front().nodeSize, floor = ListaZespRooms.front()->GetBounds().Min().y;
    // The middle of the grid is the mean of the room centres, moved to the middle of a node: a
    // mean of 12.3 with nodes of 0.5 gives 24.6, then 24.5, then x = 12.25.
    float sum = 0;
    for (const Ref<Room>& room : ListaZespRooms) sum += room->GetBounds().center.x;
    // In each ship the nodes lie in the same places of a hatch.
    const float x = (std::floor(sum / static_cast<float>(ListaZespRooms.size()) / node) + 0.5f) * node;
    float reach = Least;
    for (const Ref<Room>& room : ListaZespRooms) {
        const Bounds bounds = room->GetBounds();
        // Counted in nodes: a room 60 away with a half width of 10 needs 70 / 0.5 + 20 = 160 nodes
        // of size 0.5, more than Least, so the grid grows to both sides.
        reach = std::max(reach, (std::fabs(bounds.center.x - x) + bounds.extents.x) / node + Around);
    }
    MyPathFinder::instance->SetGridToSize({x, floor + CharacterAnimationController::FeetBelow + node / 2, 0}, -std::ceil(reach), std::ceil(reach), Least, -Least);
    // While the ship is disabled the tags have to wait; OnEnable then starts the same routine.
    if (ActiveAndEnabled()) StartRoutine(MarkSpaceOutside());
}

Routine MyShip_Spamer::MarkSpaceOutside() {
    constexpr int Inside = 0, Outside = 1, AtTheHull = 2;
    constexpr Vector2 Clear{2, 2};   // world units: who flies outside keeps off its walls
    Ref<Paths> ways;
    do {
        co_await NextFrame();
        // Fetched anew after each frame, since the active paths may be others by then, or none.
        ways = Paths::Active();
    } while (ways && ways->Scanning());
    if (!ways) co_return;
    GridGraph& graph = ways->graphs.front();
    graph.SetTag(graph.Area(), Outside);
    // Later tags overwrite earlier ones, so the wide margin of every room comes before the inside
    // of any; otherwise one room's margin would cover its neighbour's inside. A room from x = 0 to
    // 10 gets AtTheHull from -2 to 12, then Inside from 0 to 10.
    for (const auto& [tag, margin] : {std::pair(AtTheHull, Clear), {Inside, Vector2()}}) {
        for (const Ref<Room>& room : ListaZespRooms) {
            if (!room) continue;
            Bounds bounds = room->GetBounds();
            graph.SetTag(Rect::FromCorners(bounds.Min().XY() - margin, bounds.Max().XY() + margin), tag);
        }
    }
}

// --- Floors that two rooms share -------------------------------------------------------------------------------------------------

void MyShip_Spamer::OdswiezKolizjeWspolnejPodlogi() {
    zmienioneSegmentyKolizji.clear();
    SharedFloorCollision::Rebuild(ListaZespRooms, ExitRoomZesp);
}

void MyShip_Spamer::OdswiezKolizjeWspolnejPodlogi(const Ref<BoxLife>& changed) {
    // Only noted here, and once per block, so many hits in one frame cost a single refresh in
    // LateUpdate.
    if (changed && std::ranges::find(zmienioneSegmentyKolizji, changed) == zmienioneSegmentyKolizji.end()) zmienioneSegmentyKolizji.push_back(changed);
}

void MyShip_Spamer::LateUpdate() {
    if (zmienioneSegmentyKolizji.empty()) return;
    SharedFloorCollision::RefreshAround(ListaZespRooms, ExitRoomZesp, zmienioneSegmentyKolizji);
    zmienioneSegmentyKolizji.clear();
}

void MyShip_Spamer::ZaplanujOdswiezenieKolizjiWspolnejPodlogi() {
    // One waiting rebuild serves all requests made before it runs.
    if (!ActiveAndEnabled() || odswiezenieKolizjiPodlogiZaplanowane) return;
    odswiezenieKolizjiPodlogiZaplanowane = true;
    StartRoutine(RefreshFloorsInNextFrame());
}

Routine MyShip_Spamer::RefreshFloorsInNextFrame() {
    co_await NextFrame();
    odswiezenieKolizjiPodlogiZaplanowane = false;
    OdswiezKolizjeWspolnejPodlogi();
}

void MyShip_Spamer::UpdatInfoS() {
    Actions::UpdateInfoSciany.Raise();
    // Rebuilt at once, and again in the next frame to take in what still changes during this one.
    OdswiezKolizjeWspolnejPodlogi();
    ZaplanujOdswiezenieKolizjiWspolnejPodlogi();
}

void MyShip_Spamer::OnEnable() {
    if (!ListaZespRooms.empty()) StartRoutine(MarkSpaceOutside());   // the map may have come over the last time
}

void MyShip_Spamer::OnDisable() {
    AnulujPrzesuwanie();
    // A flag left standing would turn away each later request for a rebuild.
    odswiezenieKolizjiPodlogiZaplanowane = false;
    zmienioneSegmentyKolizji.clear();
}
