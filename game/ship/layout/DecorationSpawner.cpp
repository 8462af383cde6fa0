/*
 * Dresses the outside of the ship each time NaZbudowanieStatku is raised. SpamujOzdoby removes the
 * old ornaments, collects the cells around the hull and puts each kind wherever its neighbours
 * match. The set of taken cells runs through it all: it starts with the hull, the cells over low
 * rooms and the space kept for guns and airlocks, and grows with each ornament, so kinds earlier
 * in PrefabOzdobny have first choice. At the end RoundCorners gives the hull plates' shader the
 * radius of each corner.
 */
#include "game/ship/layout/DecorationSpawner.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <vector>

#include "engine/data/Log.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/render/Lighting.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/tiles/Tilemap.h"
#include "game/common/Actions.h"
#include "game/interiors/Room.h"
#include "game/ship/guns/Dzialko.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/layout/MyShip_Spamer.h"
#include "game/ship/layout/ShipRooms.h"

DESCRIBE(DecorationPrefab, SO_Statku, prefab, size, MaSasiadaZLewej, MaSasiadaZPrawej, MaSasiadaZGory, MaSasiadaZDolu, over, onlyThere, endsDeck, spawnOffset)
DESCRIBE(DecorationSpawner, SO_Statku, TilemapStatku, PrefabOzdobny, SeedUzyty, Zespamowane, SpamujOzdoby)

namespace {

constexpr int Deck = 4;   // cells from one to the next
// Moves a room's corners inwards before they are turned into cells; a corner right on a border
// could otherwise land in the next cell.
constexpr Vector3 Inside{0.1f, 0.1f, 0};   // a room's edge

// Whether all of so many cells in a row belong to the ship, or none of them, as wanted.
bool Beside(const Tilemap& ship, Cell first, Cell step, int count, bool wanted) {
    for (int i = 0; i < count; ++i) {
        if (ship.HasTile(first + Cell(step.x * i, step.y * i)) != wanted) return false;
    }
    return true;
}

bool Fits(const Tilemap& ship, const std::unordered_set<Cell>& taken, const DecorationPrefab& kind, Cell at) {
    for (int x = 0; x < kind.size.x; ++x) {
        for (int y = 0; y < kind.size.y; ++y) {
            // Every cell has to be free, not only the first: the set also holds ornaments placed
            // earlier in the same run.
            if (taken.contains(at + Cell(x, y))) return false;
        }
    }
    Cell up(0, 1), right(1, 0);
    // Each flag is strict: false demands that no hull is there. A kind of size (2, 1) at (5, 3)
    // asks (4, 3) on its left, (7, 3) on its right, (5, 4) and (6, 4) above, (5, 2) and (6, 2)
    // below. Only the tilemap is asked, so other ornaments do not count as neighbours.
    return Beside(ship, at - right, up, kind.size.y, kind.MaSasiadaZLewej) && Beside(ship, at + Cell(kind.size.x, 0), up, kind.size.y, kind.MaSasiadaZPrawej) &&
           Beside(ship, at + Cell(0, kind.size.y), right, kind.size.x, kind.MaSasiadaZGory) && Beside(ship, at - up, right, kind.size.x, kind.MaSasiadaZDolu);
}

bool Joins(const ShipRooms& rooms, const Tilemap& ship, const DecorationPrefab& kind, Cell at) {
    constexpr float Near = 0.3f;
    const Ref<Object> joint = kind.prefab->FindChild("Joined");
    if (!joint) return false;
    // A point 0.3 beyond the ornament's edge, and so inside the room it touches: above it if it
    // hangs from hull, otherwise below.
    const Vector3 edge = kind.MaSasiadaZGory ? ship.CellToWorld(at + Cell(0, kind.size.y)) + Vector3(0, Near) : ship.CellToWorld(at) - Vector3(0, Near);
    const Vector3 middle = edge + Vector3(joint->LocalPosition().x, 0);
    return std::ranges::any_of(rooms.AllRoomsStatku, [&](const Ref<Room>& room) {
        if (!room || room->object->Get<JakaCzesciaJestem>()->JakiRodzajCZesci != kind.over) return false;
        const Bounds bounds = room->GetBounds();
        // The joint has to meet the room's middle, give or take 0.3, not just any part of it.
        return std::fabs(bounds.center.x - middle.x) < Near && middle.y > bounds.Min().y && middle.y < bounds.Max().y;
    });
}

// Where a cell comes in the draw. It depends on nothing else, so that a new room at one end moves nothing at the other.
uint64_t Rank(uint32_t seed, Cell cell) {
    // Both halves go through 32 bits unsigned; a negative y would otherwise spill ones over the
    // half that holds x.
    uint64_t mixed = (static_cast<uint64_t>(static_cast<uint32_t>(cell.x)) << 32 | static_cast<uint32_t>(cell.y)) + seed * 0x9E3779B97F4A7C15ull;
    mixed = (mixed ^ mixed >> 30) * 0xBF58476D1CE4E5B9ull;
    mixed = (mixed ^ mixed >> 27) * 0x94D049BB133111EBull;
    // Each step can be undone, so for one seed two cells cannot share a rank and the order has no
    // ties.
    return mixed ^ mixed >> 31;
}

}

void DecorationSpawner::OnEnable() { Actions::NaZbudowanieStatku.Add(this, &DecorationSpawner::SpamujOzdoby); }
void DecorationSpawner::OnDisable() { Actions::NaZbudowanieStatku.Remove(this, &DecorationSpawner::SpamujOzdoby); }

void DecorationSpawner::UsunOzdoby() {
    // Emptied along with the ornaments; SpamujOzdoby fills it again from the new ones.
    SO_Statku->LightSprajtStatku.clear();
    for (const Ref<Object>& old : Zespamowane) {
        if (!old) continue;
        old->SetActive(false);
        Destroy(old);
    }
    Zespamowane.clear();
}

static std::vector<Ref<Room>> RoomsAndAirlock(const ShipRooms& ship) {
    std::vector<Ref<Room>> rooms = ship.AllRoomsStatku;
    // The airlock is not taken from the list of rooms but from the spawner, and may be none; those
    // who go through the result skip it then.
    if (MyShip_Manager::instance && MyShip_Manager::instance->MyShipSpamer) rooms.push_back(MyShip_Manager::instance->MyShipSpamer->ExitRoomZesp);
    return rooms;
}

// The hull over an airlock is as high as the deck beside it.
std::unordered_set<Cell> DecorationSpawner::OverLowRooms() const {
    std::unordered_set<Cell> covered;
    auto cover = [&](const Ref<Room>& room) {
        if (!room) return;
        const Bounds bounds = room->GetBounds();
        const Cell low = TilemapStatku->WorldToCell(bounds.Min() + Inside), high = TilemapStatku->WorldToCell(bounds.Max() - Inside);
        for (int x = low.x; x <= high.x; ++x) {
            // An airlock on rows 0 and 1 gets rows 2 and 3 covered. For a room of full height,
            // rows 0 to 3, the loop does not run.
            for (int y = high.y + 1; y < low.y + Deck; ++y) covered.insert({x, y});
        }
    };
    std::ranges::for_each(RoomsAndAirlock(*SO_Statku), cover);
    return covered;
}

// What works out there needs room: guns to turn, and whoever steps out of an airlock.
void DecorationSpawner::LeaveRoom(std::unordered_set<Cell>& taken) const {
    constexpr int BeforeTheDoor = 6;   // cells; an engine's flame reaches that far
    constexpr Cell Above(0, 1);   // a gun's foot: there its roof may have a rim, but nothing higher
    auto take = [&](Cell low, Cell high) {
        for (int x = low.x; x <= high.x; ++x) {
            for (int y = low.y; y <= high.y; ++y) taken.insert({x, y});
        }
    };
    auto look = [&](const Ref<Room>& room) {
        if (!room) return;
        if (const Ref<ShipGuns::Dzialko> gun = room->object->GetBelow<ShipGuns::Dzialko>()) {
            taken.insert(TilemapStatku->WorldToCell(gun->object->Position()) + Above);
        }
        const Bounds bounds = room->GetBounds();
        const Cell low = TilemapStatku->WorldToCell(bounds.Min() + Inside), high = TilemapStatku->WorldToCell(bounds.Max() - Inside);
        if (high.y - low.y + 1 >= Deck) return;   // only airlocks are lower
        for (int way : {-1, 1}) {
            Cell next(way < 0 ? low.x - 1 : high.x + 1, low.y);
            // From an airlock that begins at x = 10, the columns 9 down to 4 are kept free to the
            // left, each four cells high. It stops sooner at the first hull cell in the bottom
            // row.
            for (int i = 0; i < BeforeTheDoor && !TilemapStatku->HasTile(next); ++i, next.x += way) take(next, next + Cell(0, Deck - 1));
        }
    };
    std::ranges::for_each(RoomsAndAirlock(*SO_Statku), look);
}

void DecorationSpawner::SpamujOzdoby() {
    UsunOzdoby();
    // Comes after the removal, so a ship without cells still loses its old ornaments.
    if (TilemapStatku->Count() == 0) return;
    CellBounds around = TilemapStatku->Bounds();
    constexpr int Margin = 10;
    std::vector<Cell> places;
    std::unordered_set<Cell> taken;
    // The margin leaves space for ornaments that stand out from the hull: one that starts at x = 5
    // and is 20 wide is searched from -5 to 34.
    for (int x = -Margin; x < around.size.x + Margin; ++x) {
        for (int y = -Margin; y < around.size.y + Margin; ++y) {
            Cell cell(around.low.x + x, around.low.y + y);
            if (TilemapStatku->HasTile(cell)) taken.insert(cell);
            else places.push_back(cell);
        }
    }
    const std::unordered_set<Cell> covered = OverLowRooms();
    taken.insert(covered.begin(), covered.end());
    LeaveRoom(taken);
    // A SeedUzyty of 0 gives a new look each time; any other value repeats the same one for the
    // same ship and kinds.
    uint32_t seed = SeedUzyty ? static_cast<uint32_t>(SeedUzyty) : Random::Bits();
    for (const DecorationPrefab& kind : PrefabOzdobny) {
        // Without this, every kind would draw the cells in the same order.
        ++seed;
        std::sort(places.begin(), places.end(), [seed](Cell a, Cell b) { return Rank(seed, a) < Rank(seed, b); });
        const auto joined = [&](Cell cell) { return Joins(*SO_Statku, *TilemapStatku, kind, cell); };
        // Cells where the joint meets a fitting room are tried first. Stable, so that the drawn
        // order holds within both groups.
        std::ranges::stable_partition(places, joined);
        for (Cell cell : places) {
            // Asked for each cell in turn, since an ornament placed a moment ago may have taken
            // this one.
            if (!Fits(*TilemapStatku, taken, kind, cell)) continue;
            if (kind.onlyThere && !joined(cell)) continue;
            // Hull diagonally below to the left means that the deck goes on there and does not end
            // at this cell.
            if (kind.endsDeck && TilemapStatku->HasTile(cell - Cell(1, 1))) continue;
            Vector3 place = TilemapStatku->CellToWorld(cell) + Vector3(kind.spawnOffset.x, kind.spawnOffset.y, 0);
            Ref<Object> placed = Copy(kind.prefab, place, {}, object);
            Zespamowane.push_back(placed);
            // The joint is shown only where it really meets a room; elsewhere the same ornament
            // stands without it.
            if (const Ref<Object> joint = placed->FindChild("Joined")) joint->SetActive(joined(cell));
            for (Object* part : placed->Children()) {
                if (Ref<LightSprite> light = part->Get<LightSprite>()) SO_Statku->LightSprajtStatku.push_back(light);
            }
            for (int x = 0; x < kind.size.x; ++x) {
                for (int y = 0; y < kind.size.y; ++y) taken.insert(cell + Cell(x, y));
            }
        }
    }
    // Gets the covered cells and not all taken ones, because ornaments must not count as hull when
    // corners are judged.
    RoundCorners(covered);
    Log::Message("Spamowanie ozdób zakończone.", this);
}

void DecorationSpawner::RoundCorners(const std::unordered_set<Cell>& covered) const {
    auto isHull = [&](Cell cell) { return TilemapStatku->HasTile(cell) || covered.contains(cell); };
    constexpr float Outline = 2.3f;   // radius of the rearmost plate; those before it keep within it
    constexpr float BesideStep[] = {1.06f, 1.5f};   // the next deck begins one or two cells further in: the fillet there needs the rest
    static const ShaderName Plate("_HullPlate"), Round("_HullRound");
    for (const Ref<Room>& room : SO_Statku->AllRoomsStatku) {
        if (!room) continue;
        const Bounds bounds = room->GetBounds();
        // The upper corner is reckoned at full deck height even for an airlock, whose upper cells
        // count as hull through covered.
        const Cell low = TilemapStatku->WorldToCell(bounds.Min() + Inside), high(TilemapStatku->WorldToCell(bounds.Max() - Inside).x, low.y + Deck - 1);
        auto radius = [&](Cell corner, int x, int y) {
            bool alone = true;   // two cells around
            // Goes through a square of three by three cells that starts at the corner and leads
            // outwards; the corner itself, i = 0, is left out. For the upper left corner (4, 3)
            // these are x from 2 to 4 and y from 3 to 5.
            for (int i = 0; i < 9; ++i) alone = alone && (i == 0 || !isHull(corner + Cell(x * (i % 3), y * (i / 3))));
            if (!alone) return 0.0f;
            for (int i = 0; i < 2; ++i) {
                // Looks along the next row, back over the room: for the same corner, hull at (5,
                // 4) gives 1.06, hull at (6, 4) gives 1.5, and none at either gives the full
                // Outline.
                if (isHull(corner + Cell(-x * (i + 1), y))) return BesideStep[i];
            }
            return Outline;
        };
        const bool bow = static_cast<bool>(room->object->FindChild("Nose"));   // round by itself
        if (bow) {
            // True where the neighbouring deck ends flush with the bow's right edge; only there is
            // the matching piece shown.
            auto endsHere = [&](int y) { return TilemapStatku->HasTile({high.x, y}) && !TilemapStatku->HasTile({high.x + 1, y}); };
            room->object->FindChild("Deck above")->SetActive(endsHere(high.y + 1));
            room->object->FindChild("Deck below")->SetActive(endsHere(low.y - 1));
        }
        // The order is upper left, upper right, lower right, lower left; the insets further down
        // have to follow it.
        const Vector4 radii(radius({low.x, high.y}, -1, 1), bow ? 0 : radius(high, 1, 1), bow ? 0 : radius({high.x, low.y}, 1, -1), radius(low, -1, -1));
        std::optional<Bounds> outline;
        for (Object* part : room->object->Children()) {
            const Ref<SpriteRenderer> plate = part->tag == "Hull" ? part->Get<SpriteRenderer>() : nullptr;
            if (!plate || plate->mode != SpriteRenderer::Mode::Sliced) continue;
            const Bounds own = plate->WorldBounds();
            // The first sliced plate among the children sets the outline from which the others are
            // measured, so their order matters.
            if (!outline) outline = own;
            const float left = own.Min().x - outline->Min().x, below = own.Min().y - outline->Min().y, right = outline->Max().x - own.Max().x, above = outline->Max().y - own.Max().y;
            // Takes off the mean of both insets, so that inner curves run along the outer one: 2.3
            // with insets of 0.2 and 0.4 leaves 2.0. A square corner stays 0.
            auto within = [](float whole, float x, float y) { return whole > 0 ? whole - (x + y) / 2 : 0; };
            ShaderValues values = plate->Values();
            values.Set(Plate, Vector4(own.Min().x, own.Min().y, own.Max().x, own.Max().y));
            values.Set(Round, Vector4(within(radii.x, left, above), within(radii.y, right, above), within(radii.z, right, below), within(radii.w, left, below)));
            plate->SetValues(values);
        }
    }
}
