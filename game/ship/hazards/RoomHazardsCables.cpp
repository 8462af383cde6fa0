/*
 * Tears cables out of a room's ceiling, counts up their repair and drops those whose ceiling is
 * gone. CanPlaceCable is the one test behind finding a site, keeping a cable and explaining a
 * refusal. FindCableSites fills `sites`, from which TrySpawnRandomCable draws. State.Cables holds
 * the data and `cables` the views, both by a cable's first cell, so whatever changes one must
 * change the other and then call Changed().
 */
#include <algorithm>
#include <cmath>

#include "engine/language/Language.h"
#include "engine/math/Random.h"
#include "engine/object/EnumNames.h"
#include "engine/object/Object.h"
#include "engine/tiles/Tilemap.h"
#include "engine/time/Time.h"
#include "game/interiors/doors/Doors.h"
#include "game/interiors/Room.h"
#include "game/save/Dane_Miejsca_Manager.h"
#include "game/ship/hazards/RoomHazards.h"
#include "game/ship/hazards/ShipHazardScheduler.h"
#include "game/ship/hazards/ShipHazardSettings.h"
#include "game/ship/hazards/ShipHazardView.h"
#include "game/ship/hub/MyShip_Manager.h"

// Cables that tear out of a room's ceiling, each from three cells of it.

static constexpr int CableCells = 3;

// `cell` must be the cable's first one: a cable on 30-32 is not found by 31. Progress is added
// inside the condition, after the other checks, so none builds up while the room is not
// simulating. If RepairSeconds were 3, six calls with 0.5 would finish the job.
void RoomHazards::Repair(int cell, float delta) {
    auto cable = std::ranges::find(*State.Cables, cell, &CableDamageState::Cell);
    if (!IsSimulating() || cable == State.Cables->end() || (cable->RepairProgress += delta) < Settings().RepairSeconds) return;
    // The iterator `cable` is invalid from here on, so the rest goes by `cell`.
    std::erase_if(*State.Cables, [cell](const CableDamageState& one) { return one.Cell == cell; });
    if (Ref<ShipHazardView> view = cables.Get(cell)) view->Repaired();
    cables.Remove(cell);
    Changed();
    // This room's cable is already erased, so the report goes out only when no active room has one
    // left.
    bool more = std::ranges::any_of(activeRooms, [](const Ref<RoomHazards>& one) { return one && one->State.Cables.size() > 0; });
    if (!more) ReportResolved("cable");
}

// Rooms are built and torn apart around it.
void RoomHazards::ForgetCablesWithoutCeiling(float delta) {
    constexpr float Every = 1;   // s
    // The timer starts at 0, so the first call checks at once and later ones about once a second.
    if ((geometryTimer -= delta) > 0) return;
    geometryTimer = Every;
    const size_t gone = std::erase_if(*State.Cables, [this](const CableDamageState& cable) {
        // Occupancy must be left out here: a cable would find itself in State.Cables and be
        // dropped as overlapping.
        if (CanPlaceCable(cable.Cell, false)) return false;
        // Nobody mended this one, so its view is destroyed without Repaired(), and nothing is
        // reported as resolved.
        if (const Ref<ShipHazardView> view = cables.Get(cable.Cell)) Destroy(view->object);
        cables.Remove(cable.Cell);
        return true;
    });
    if (gone > 0) Changed();
}

// --- Where one may tear ------------------------------------------------------------------------------------------------

static std::string PlaceText(Vector3 place) { return Format("({0:0.##}, {1:0.##})", {place.x, place.y}); }

// Tests the three cells from left to right and stops at the first obstacle, so `diagnostic` gets
// one reason at most. The text is appended, not assigned; the caller passes an empty string for
// each site.
bool RoomHazards::CanPlaceCable(int cell, bool checkOccupied, std::string* diagnostic) const {
    auto no = [diagnostic](std::string_view pattern, std::initializer_list<FormatValue> values) {
        if (diagnostic) *diagnostic += Format(pattern, values);
        return false;
    };
    // With 10 columns and 4 rows the ceiling row is 30-39. Cell 37 fits, as 7 + 3 = 10; 38 does
    // not, as its third cell would lie beyond the row.
    if (!initialized || !ValidCell(cell) || cell / Columns() != Rows() - 1 || cell % Columns() + CableCells > Columns()) return no("invalid three-cell footprint in the ceiling row", {});
    for (int c = cell; c < cell + CableCells; ++c) {
        if (room->UseTilemaps && room->Podloga) {
            // The cell gives only the position along the room. The height is replaced in the
            // room's local space by the room's own, and the tile one below that point is the one
            // that must exist.
            Vector3 top = room->object->PointToLocal(CellWorld(c));
            top.y = static_cast<float>(room->Height);
            top = room->object->PointToWorld(top);
            const Cell tile = room->Podloga->WorldToCell(top) - Cell(0, 1);
            if (!room->Podloga->GetTile(tile)) {
                return no("cell {0}: missing ceiling tile {1} in '{2}', sampled world position {3}", {c, Format("({0}, {1})", {tile.x, tile.y}), room->Podloga->object->name, PlaceText(top)});
            }
        }
        for (const Ref<ConnectionPoint>& point : room->ConnectionPoints) {
            // A connection point with neither a neighbour nor a door is no opening, so the ceiling
            // there counts as whole.
            if (!point || (!point->ConnectedConnectionPoint && !point->Door)) continue;
            const Vector3 place = point->object->Position();
            // A vertical entrance also blocks the cells around its entry cell, any other only that
            // cell itself. With a vertical one at column 5 of the ceiling row, columns 4 to 6 are
            // barred, so footprints starting at 2 to 6 all fail.
            const int entry = EntryCell(place), near = point->Vertical() ? 1 : 0;
            const int dx = std::abs(entry % Columns() - c % Columns()), dy = std::abs(entry / Columns() - c / Columns());
            if (dx > near || dy > near) continue;
            return no("cell {0}: entrance '{1}' ({2}), entry cell {3}, distance in cells dx={4}, dy={5}, world position {6}",
                      {c, point->object->name, NameOf(point->connectionDirection), entry, dx, dy, PlaceText(place)});
        }
        if (!checkOccupied) continue;
        if (fires.Find(c)) return no("cell {0}: occupied by fire", {c});
        for (const CableDamageState& cable : State.Cables) {
            // Both ends count: beside a cable on 32-34 a new one may start at 35, but not at 30,
            // whose last cell is 32.
            const int last = cable.Cell + CableCells - 1;
            if (c >= cable.Cell && c <= last) return no("cell {0}: overlaps existing cable at {1}-{2}", {c, cable.Cell, last});
        }
    }
    return true;
}

// The list is rebuilt on every call, so the returned reference shows the newest result, not a
// snapshot. Ten columns give eight starts to try, 0 to 7; fewer than three give none.
const std::vector<int>& RoomHazards::FindCableSites() {
    sites.clear();
    const int ceiling = (Rows() - 1) * Columns();
    for (int column = 0; column + CableCells <= Columns(); ++column) {
        if (CanPlaceCable(ceiling + column, true)) sites.push_back(ceiling + column);
    }
    return sites;
}

bool RoomHazards::TrySpawnRandomCable(bool logResult) {
    // FindCableSites does double duty: it answers whether there is room and fills `sites` for the
    // draw below. It is skipped when the room is not simulating, but then the method returns
    // before `sites` is read.
    const bool free = IsSimulating() && !FindCableSites().empty();
    if (!free && logResult) {
        const std::string why = IsSimulating() ? "no free three-cell ceiling site. \n" + CableSpawnDiagnostics() : ManualSpawnBlockReason();
        Log::Warning("[ShipHazards] Cannot spawn cable in '" + object->name + "': " + why, this);
    }
    if (!free) return false;
    CableDamageState cable;
    cable.Cell = Random::Of(sites);
    cable.IgnitionRemaining = ShipHazardSettings::Roll(Settings().IgnitionDelay);
    State.Cables->push_back(cable);
    // ShowCable makes sure that `cables` has an entry for this cell, which the next line uses
    // without a check.
    ShowCable(cable);
    cables[cable.Cell]->PlaySpawnEffect();
    Changed();
    if (logResult) Log::Message(Format("[ShipHazards] Spawned cable in '{0}' at cells {1}-{2}.", {object->name, cable.Cell, cable.Cell + CableCells - 1}), this);
    return true;
}

// --- For developers ----------------------------------------------------------------------------------------------------

static constexpr const char* NotYet = "RoomHazards has not been initialized yet.";

// Gives the first reason that applies, so the order counts: `scheduler` is checked before its
// Settings are read. A room that is not initialized but has a scheduler is taken for a deleted
// one.
std::string RoomHazards::ManualSpawnBlockReason() const {
    const Ref<MyShip_Manager>& ship = MyShip_Manager::instance;
    const Ref<Dane_Miejsca_Manager>& place = Dane_Miejsca_Manager::instance;
    if (!initialized) return scheduler ? "the room has been deleted." : NotYet;
    if (!ActiveAndEnabled()) return "the room or its RoomHazards is switched off.";
    if (!scheduler) return "ShipHazardScheduler is missing.";
    if (!scheduler->Settings) return "ShipHazardSettings is missing.";
    if (Time::Scale() <= 0) return "the game is paused (time scale 0).";
    if (!ship) return "MyShip_Manager is missing.";
    if (ship->ObecnyStanInterfacu() == MyShip_Manager::StanInterfacu::WtrakcieBudowania) return "the ship is in build mode.";
    if (!place || place->NameMiejsca != "MyShip") return "the active place is not MyShip.";
    return "ship hazard simulation is not active.";
}

// Asks CanPlaceCable about the same starts as FindCableSites, so the text agrees with what a spawn
// would find, but leaves `sites` alone.
std::string RoomHazards::CableSpawnDiagnostics() const {
    if (!initialized) return NotYet;
    std::string text = Format("Grid {0}x{1}, cell size {2:0.###}x{3:0.###}, room {4}x{5}, tilemaps={6}.",
                              {Columns(), Rows(), Layout.CellWidth(), Layout.CellHeight(), room->Width, room->Height, room->UseTilemaps ? "True" : "False"});
    if (Columns() < CableCells) return text + " Fewer than three columns: no footprint can fit.";
    const int ceiling = (Rows() - 1) * Columns();
    for (int start = ceiling; start + CableCells <= ceiling + Columns(); ++start) {
        std::string reason;
        text += Format("\nCells {0}-{1}: ", {start, start + CableCells - 1}) + (CanPlaceCable(start, true, &reason) ? "OK" : reason);
    }
    return text;
}

void RoomHazards::DiagnoseCableSites() const { Log::Message("[ShipHazards] Cable sites in '" + object->name + "':\n" + CableSpawnDiagnostics(), this); }
