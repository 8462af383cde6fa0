/*
 * Keeps the fires and torn cables of one room: it restores them from the saved game, moves them on
 * with Tick, and saves them again when something changes. State holds the records, while `fires`
 * holds the views of burning cells, so a cell that catches or goes out must change in both. Flames
 * pass to neighbouring rooms through Ways, where the other room's own Ignite decides. Enabled
 * rooms stand in the shared list activeRooms, which answers questions about the whole ship. Until
 * Initialize has succeeded a room has no fire and doesn't simulate.
 */
#include "game/ship/hazards/RoomHazards.h"

#include <algorithm>
#include <cmath>

#include "engine/animation/Animator.h"
#include "engine/data/Guid.h"
#include "engine/data/Text.h"
#include "engine/object/Describe.h"
#include "engine/object/Record.h"
#include "engine/render/SpriteRenderer.h"
#include "game/common/Actions.h"
#include "game/common/AudioEvent_.h"
#include "game/common/GameplayMilestones.h"
#include "game/interiors/doors/Doors.h"
#include "game/interiors/Room.h"
#include "game/save/Dane_Miejsca_Manager.h"
#include "game/save/ObiektZapisywalny.h"
#include "game/ship/hazards/ShipFireSoot.h"
#include "game/ship/hazards/ShipHazardScheduler.h"
#include "game/ship/hazards/ShipHazardSettings.h"
#include "game/ship/hazards/ShipHazardView.h"
#include "game/ship/layout/BuildableShipExit.h"
#include "game/ship/plants/RoomPlantGrowth.h"
#include "game/ship/walls/Room_DestrManager.h"

DESCRIBE(CableDamageState, Cell, IgnitionRemaining, RepairProgress, HasIgnited)
DESCRIBE(FireCellState, Cell, SpreadRemaining, InteriorSpreadElapsed, ExtinguishProgress, PlantBurnElapsed, PlantSpreadRemaining, PlantFuel)
DESCRIBE(RoomHazardState, Version, FireElapsed, PlantHeatElapsed, Cables, Fires)
DESCRIBE(RoomHazards)

// --- Its life ----------------------------------------------------------------------------------------------------------

void RoomHazards::Initialize(const Ref<Room>& owner, const Ref<ObiektZapisywalny>& persistent, const Ref<Grid>& grid, const Ref<ShipHazardScheduler>& clock) {
    room = owner;
    Layout = room->PlantGrowth.ResolveLayout(room, grid);
    // Without these the room stays uninitialized: HasFire and IsSimulating answer false, and
    // nothing is saved.
    if (!persistent || !clock || !clock->Settings || !Dane_Miejsca_Manager::instance) return;
    plant = object->Get<RoomPlantGrowth>();
    scheduler = clock;
    saveKey = persistent->Nazwa + "__RoomHazardsV1";
    // Goes into the ids that ReportResolved builds, so that its counter may start over in a new
    // session without repeating an old id.
    achievementHazardSession = Guid::New();
    Load();
    // Has to come before HasFire is asked below, which answers false until then. Otherwise loaded
    // fires would count as unreported, and the next change would announce them as new.
    initialized = true;
    for (const CableDamageState& cable : State.Cables) ShowCable(cable);
    for (const FireCellState& fire : State.Fires) ShowFire(fire);
    reportedFirePresence = HasFire();
    scheduler->Register(this);
}

// Is it a number from 0 up to `most`? What a damaged saved game holds may be anything.
static bool InRange(float value, float most) { return std::isfinite(value) && value >= 0 && value <= most; }

// Forgets cells that the room doesn't have, and all records of a cell but the first.
template <class State> static void KeepSensible(std::vector<State>& states, const RoomHazards& room) {
    std::vector<int> known;
    // `known` is captured by reference, so the list holds even if the algorithm copies the
    // predicate. Of the cells 4, 7, 4 the last is dropped.
    std::erase_if(states, [&](const State& state) {
        if (!room.ValidCell(state.Cell) || std::ranges::find(known, state.Cell) != known.end()) return true;
        known.push_back(state.Cell);
        return false;
    });
}

void RoomHazards::Load() {
    std::string saved = Dane_Miejsca_Manager::instance->LoadString(saveKey);
    if (saved.empty()) return;
    try {
        // If reading fails, State keeps its defaults, and the room starts without hazards.
        if (Shared<RoomHazardState> read = FromJson<RoomHazardState>(saved, saveKey)) State = *read;
    } catch (const std::exception&) {
        Log::Warning("Invalid hazard state: " + saveKey, this);
    }
    if (!State.Cables) State.Cables = New;
    if (!State.Fires) State.Fires = New;
    KeepSensible(*State.Cables, *this);
    KeepSensible(*State.Fires, *this);
    const ShipHazardSettings& settings = Settings();
    // Infinity as the limit lets any finite number from 0 up pass; negative ones, NaN and the
    // infinities fall back to 0.
    if (!InRange(State.FireElapsed, Infinity)) State.FireElapsed = 0;
    if (!InRange(State.PlantHeatElapsed, Infinity)) State.PlantHeatElapsed = 0;
    for (CableDamageState& cable : State.Cables) {
        // Written as a negated `<=` so that NaN is caught as well. Finite numbers below zero are
        // kept on purpose: the countdown ends there once a cable is due.
        if (!(cable.IgnitionRemaining <= settings.IgnitionDelay.y) || std::isinf(cable.IgnitionRemaining)) cable.IgnitionRemaining = ShipHazardSettings::Roll(settings.IgnitionDelay);
        if (!InRange(cable.RepairProgress, settings.RepairSeconds)) cable.RepairProgress = 0;
    }
    for (FireCellState& fire : State.Fires) {
        // Zero or more is enough here, because Tick refills this countdown in the same step in
        // which it runs out.
        if (!InRange(fire.SpreadRemaining, settings.SpreadSeconds)) fire.SpreadRemaining = settings.SpreadSeconds;
        if (!InRange(fire.InteriorSpreadElapsed, settings.InteriorSpreadSeconds)) fire.InteriorSpreadElapsed = 0;
        if (!InRange(fire.ExtinguishProgress, settings.ExtinguishSeconds)) fire.ExtinguishProgress = 0;
    }
}

void RoomHazards::OnEnable() {
    activeRooms.emplace_back(this);
    Actions::BeforeSaveZmienne.Add(this, &RoomHazards::SaveState);
    // At the first enabling there may be no scheduler yet; Initialize registers the room then.
    // This serves a room that is switched on again.
    if (initialized && scheduler) scheduler->Register(this);
}

void RoomHazards::OnDisable() {
    std::erase(activeRooms, Ref<RoomHazards>(this));
    Actions::BeforeSaveZmienne.Remove(this, &RoomHazards::SaveState);
    // Saves on its own, as it no longer hears BeforeSaveZmienne from here on.
    SaveState();
    fuelExplosionWaves.clear();
    if (scheduler) scheduler->Unregister(this);
}

void RoomHazards::SaveState() {
    const Ref<Dane_Miejsca_Manager>& place = Dane_Miejsca_Manager::instance;
    // The place must be MyShip, or this room's key would be written among the data of another
    // place.
    if (initialized && place && place->NameMiejsca == "MyShip") place->SaveString(saveKey, ToJson(State));
}

void RoomHazards::UsunZmienneTegoObiektu() {
    if (!initialized) return;
    // Asked before `initialized` is cleared, since HasFire answers false afterwards.
    const bool burned = HasFire();
    initialized = false;   // it keeps nothing from now on
    Dane_Miejsca_Manager::instance->UsunDaneZString(saveKey);
    if (burned && !ShipBurns()) AllShipFiresExtinguished.Raise();   // the last ones went with it
}

void RoomHazards::Changed() {
    SaveState();
    // Raised only when the room goes from no fire to some or back; a second burning cell raises
    // nothing.
    if (HasFire() != reportedFirePresence) {
        reportedFirePresence = !reportedFirePresence;
        FirePresenceChanged.Raise();
    }
    scheduler->RequestSave();
}

// Needs a successful Initialize: that is where `scheduler` is set and its Settings are tested.
const ShipHazardSettings& RoomHazards::Settings() const { return *scheduler->Settings; }
bool RoomHazards::IsSimulating() const { return initialized && ActiveAndEnabled() && scheduler && scheduler->IsSimulating(); }
bool RoomHazards::ShipBurns() {
    return std::ranges::any_of(activeRooms, [](const Ref<RoomHazards>& one) { return one && one->HasFire(); });
}
// The fires of a disabled room stay in State but don't count, neither here nor in ShipBurns.
bool RoomHazards::HasFire() const { return initialized && ActiveAndEnabled() && State.Fires.size() > 0; }

// --- Open to space -----------------------------------------------------------------------------------------------------

bool RoomHazards::IsDirectlyVentingToSpace() const {
    Ref<Room_DestrManager> walls = object->Get<Room_DestrManager>();
    if (walls && walls->CzySaJakiesRozwaloneSciany()) return true;
    Ref<BuildableShipExit> exit = object->Get<BuildableShipExit>();   // its outer door stands open
    Ref<ConnectionPoint> outer = exit ? exit->ExternalConnectionPoint() : nullptr;
    // Something connected to the outer point means that it doesn't lead into space. A missing or
    // disabled door doesn't count as open.
    if (!outer || outer->ConnectedConnectionPoint || !outer->Door || !outer->Door->ActiveAndEnabled()) return false;
    return outer->Door->Anim && outer->Door->Anim->GetBool("Open");
}

// Looks one room further, where no door stands on either side, and asks that room only about
// itself, so the search can't run in circles. With A, B and C in a row and a hole in C, B vents
// but A doesn't.
bool RoomHazards::IsVentingToSpace() const {
    if (IsDirectlyVentingToSpace()) return true;
    return std::ranges::any_of(room->ConnectionPoints, [](const Ref<ConnectionPoint>& point) {
        Ref<ConnectionPoint> other = point && !point->Door ? point->ConnectedConnectionPoint : nullptr;
        Ref<RoomHazards> beyond = other && !other->Door && other->RoomSkr ? other->RoomSkr->object->Get<RoomHazards>() : nullptr;
        return beyond && beyond->ActiveAndEnabled() && beyond->IsDirectlyVentingToSpace();
    });
}

// --- Cells -------------------------------------------------------------------------------------------------------------

bool RoomHazards::IsEdgeCell(int cell) const {
    // In a grid of 5 columns and 4 rows, cell 7 is column 2, row 1 and lies inside; cell 5 is
    // column 0 and lies on the edge.
    int column = cell % Columns(), row = cell / Columns();
    return ValidCell(cell) && (column == 0 || column == Columns() - 1 || row == 0 || row == Rows() - 1);
}

Vector3 RoomHazards::CellWorld(int cell) const { return room->object->PointToWorld(Vector3(Layout.CellCenter(cell))); }

// Moves the flames off the cell's centre by an amount hashed from the save key and the cell, so
// they stand in the same place after loading without being saved. The lower 16 bits shift them
// sideways and the upper 16 up or down: 0 gives -FirePositionJitter, 65535 gives
// +FirePositionJitter, as shares of the cell's size.
Vector3 RoomHazards::FireWorld(int cell) const {
    uint32_t hash = 2166136261u;
    for (char16_t letter : ToUtf16(saveKey)) hash = (hash ^ letter) * 16777619u;
    hash = (hash ^ static_cast<uint32_t>(cell)) * 16777619u;
    hash ^= hash >> 16;
    hash *= 2146121005u;
    hash ^= hash >> 15;
    auto away = [&](uint32_t part) { return (static_cast<float>(part) / 65535 * 2 - 1) * Settings().FirePositionJitter; };
    return CellWorld(cell) + Vector3(away(hash & 65535) * Layout.CellWidth(), away(hash >> 16) * Layout.CellHeight(), 0);
}

// Takes the nearest cell, so a doorway on the room's rim gets one as well.
int RoomHazards::EntryCell(Vector3 world) const { return Layout.GetNearestCellIndex(room->object->PointToLocal(world).XY()); }

bool RoomHazards::ContainsWorldPosition(Vector3 world) const {
    return initialized && room->Contains(world.XY());
}

// The connections that lead to a room with hazards of its own. Unlike in IsVentingToSpace, doors
// aren't considered here, so they don't hold fire back.
std::vector<HazardWay> RoomHazards::Ways() const {
    std::vector<HazardWay> ways;
    for (const Ref<ConnectionPoint>& point : room->ConnectionPoints) {
        Ref<ConnectionPoint> other = point ? point->ConnectedConnectionPoint : nullptr;
        Ref<RoomHazards> beyond = other && other->RoomSkr ? other->RoomSkr->object->Get<RoomHazards>() : nullptr;
        if (!beyond) continue;
        ways.push_back({point->object->Position(), beyond});
    }
    return ways;
}

bool RoomHazards::CanInteractFrom(Vector3 playerPosition, bool includeConnectedRoom) const {
    if (ContainsWorldPosition(playerPosition)) return true;
    return includeConnectedRoom && std::ranges::any_of(Ways(), [&](const HazardWay& way) { return way.beyond->ContainsWorldPosition(playerPosition); });
}

bool RoomHazards::IsPositionNearFlames(Vector3 position, float radius) {
    for (const Ref<RoomHazards>& one : activeRooms) {
        if (!one || !one->HasFire()) continue;
        for (const auto& [cell, view] : one->fires) {
            // Measured to where the flames are shown and without depth, so a different z doesn't
            // matter.
            if (view && (view->object->Position() - position).XY().Length() <= radius) return true;
        }
    }
    return false;
}

bool RoomHazards::IsPositionOnFire(Vector3 position) {
    return std::isfinite(position.x) &&
           std::ranges::any_of(activeRooms, [&](const Ref<RoomHazards>& one) { return one && one->HasFire() && one->ContainsWorldPosition(position); });
}

bool RoomHazards::IsTargetOnFire(const Ref<Object>& target) {
    if (!target) return false;
    // The room above it in the object tree decides, even if it stands elsewhere. Its position
    // counts only when there is no such room.
    const Ref<RoomHazards> room = target->GetAbove<RoomHazards>();
    return room ? room->HasFire() : IsPositionOnFire(target->Position());
}

static Ref<ShipHazardView> Nearest(const Map<int, Ref<ShipHazardView>>& views, Vector3 playerPosition) {
    Ref<ShipHazardView> nearest;
    float best = Infinity;
    for (const auto& [cell, view] : views) {
        if (!view || !view->CanInteractFrom(playerPosition)) continue;
        float distance = (view->object->Position() - playerPosition).Length();
        // Strictly less, so of two equally near ones the first stays. Null comes back if he can
        // reach none.
        if (distance < best) best = distance, nearest = view;
    }
    return nearest;
}

Ref<ShipHazardView> RoomHazards::FindNearestFire(Vector3 playerPosition) const { return Nearest(fires, playerPosition); }

// --- What happens ------------------------------------------------------------------------------------------------------

void RoomHazards::Tick(float delta) {
    if (!IsSimulating()) return;
    // In the open all fires go out in one step. The full ExtinguishSeconds remove a record
    // whatever its progress was, so the loop ends; no foam is used, so the cells aren't protected
    // afterwards.
    if (HasFire() && IsVentingToSpace()) {
        while (State.Fires.size() > 0) ExtinguishCell(State.Fires->back().Cell, Settings().ExtinguishSeconds, false);
    }
    // Entries that have run out stay in the map below zero; Ignite and IgnitePlantFromRoomHeat
    // therefore test for more than 0.
    for (auto& [cell, left] : foamProtection) left -= delta;
    TryExplodeStoredFuel();
    TickFuelExplosions(delta);
    ForgetCablesWithoutCeiling(delta);
    for (size_t i = State.Cables.size(); i-- > 0;) {
        CableDamageState& cable = (*State.Cables)[i];
        // An ignited cable no longer counts down. One that is due but couldn't ignite stays at or
        // below zero and tries again at the next step.
        if (cable.HasIgnited || (cable.IgnitionRemaining -= delta) > 0) continue;
        // Cell is the leftmost of three, so a cable at 4 lights cell 5. If that one burns already,
        // the cable counts as having ignited.
        if (fires.Find(cable.Cell + 1) || Ignite(cable.Cell + 1)) {
            (*State.Cables)[i].HasIgnited = true;
            Changed();
        }
    }
    size_t count = State.Fires.size();   // what catches now burns from the next step on
    if (count == 0) return;
    const ShipHazardSettings& settings = Settings();
    float before = State.FireElapsed;
    State.FireElapsed += delta;
    if ((State.PlantHeatElapsed += delta) >= settings.RoomPlantIgnitionSeconds) {
        // Starts over even if no plant catches, so the next try comes after another full
        // RoomPlantIgnitionSeconds.
        State.PlantHeatElapsed = 0;
        IgnitePlantFromRoomHeat();
    }
    // The part of this step that lies beyond the delay. With a delay of 10 s, a step from 9.5 to
    // 10.5 gives 0.5 s, so no time is counted too early.
    float inward = std::max(0.0f, State.FireElapsed - settings.InteriorIgnitionDelay) - std::max(0.0f, before - settings.InteriorIgnitionDelay);
    bool scorched = false;
    for (size_t i = 0; i < count; ++i) {
        // With `||` in place of `|=`, the plant would stop burning in the remaining cells once one
        // had answered true.
        scorched |= BurnPlant(i, delta);
        // Taken after BurnPlant, which may spread the fire, lengthen the list and so move its
        // records.
        FireCellState& fire = (*State.Fires)[i];
        int cell = fire.Cell;
        fire.SpreadRemaining -= delta;
        fire.InteriorSpreadElapsed += inward;
        // Both answers are worked out and both clocks reset before the first Spread, because a new
        // fire may move the records.
        bool along = fire.SpreadRemaining <= 0, inside = fire.InteriorSpreadElapsed >= settings.InteriorSpreadSeconds;
        if (along) fire.SpreadRemaining = settings.SpreadSeconds;
        if (inside) fire.InteriorSpreadElapsed = 0;
        if (along) Spread(cell, Way::AlongTheEdge);   // from here on `fire` may have moved
        if (inside) Spread(cell, Way::Inwards);
    }
    // `scorched` is true only if BurnPlant found a plant, so `plant` can't be null here. One
    // refresh serves all the cells of this step.
    if (scorched && plant->HasPlant()) plant->RefreshFireScorchVisuals();
}

// --- Its plant burns, too

bool RoomHazards::HasPlant(int cell) const { return plant && std::ranges::count(plant->State().OccupiedCells, cell) > 0; }

// Flames run along it, cell after cell, and leave nothing of it but a permanent seed.
bool RoomHazards::BurnPlant(size_t index, float delta) {
    FireCellState* fire = &(*State.Fires)[index];
    const int cell = fire->Cell;
    if (!HasPlant(cell)) return false;
    const ShipHazardSettings& settings = Settings();
    fire->PlantFuel = true;
    fire->PlantBurnElapsed += delta;
    plant->SetFireScorch(cell, fire->PlantBurnElapsed / settings.PlantBurnSeconds);
    // Ignite leaves this countdown at 0, so flames run on along the plant in the first step, and
    // then once per PlantSpreadSeconds.
    if ((fire->PlantSpreadRemaining -= delta) <= 0) {
        fire->PlantSpreadRemaining = settings.PlantSpreadSeconds;
        Spread(cell, Way::AlongThePlant);
        // Spread may have moved the list, which makes the old pointer useless.
        fire = &(*State.Fires)[index];
    }
    // Saves only if something was really taken away; a cell that can't be burned away would
    // otherwise ask for a save at each step.
    if (fire->PlantBurnElapsed >= settings.PlantBurnSeconds && plant->BurnSingleCell(cell) > 0) Changed();
    return true;
}

// In a hot room it catches where it is nearest to the flames.
void RoomHazards::IgnitePlantFromRoomHeat() {
    if (!plant) return;
    int nearest = -1;
    float least = Infinity;
    for (int cell : plant->State().OccupiedCells) {
        const float* foam = foamProtection.Find(cell);
        // Leaves out cells that Ignite would refuse; one of them as the nearest would waste this
        // try.
        if (!ValidCell(cell) || fires.Find(cell) || (foam && *foam > 0)) continue;
        for (const FireCellState& fire : State.Fires) {
            float away = Distance(CellWorld(cell), CellWorld(fire.Cell));
            if (away >= least) continue;
            least = away;
            nearest = cell;
        }
    }
    if (nearest >= 0) Ignite(nearest);
}

// Answers true only if a new fire was recorded. A cell that burns already gives false, which is
// why Tick looks for that first.
bool RoomHazards::Ignite(int cell) {
    const float* foam = foamProtection.Find(cell);
    if (!IsSimulating() || !ValidCell(cell) || fires.Find(cell) || (foam && *foam > 0) || IsVentingToSpace()) return false;
    // The first fire starts the room's clocks anew, so the delay before spreading inwards applies
    // in full.
    if (State.Fires.size() == 0) State.FireElapsed = State.PlantHeatElapsed = 0;
    FireCellState fire;
    fire.Cell = cell;
    fire.SpreadRemaining = Settings().SpreadSeconds;
    fire.PlantFuel = HasPlant(cell);
    // Recorded before Changed runs, which compares HasFire with what was last reported and saves
    // State.
    State.Fires->push_back(fire);
    ShowFire(fire);
    Changed();
    TryExplodeStoredFuel();
    return true;
}

void RoomHazards::Spread(int cell, Way how) {
    const bool edge = IsEdgeCell(cell);
    auto reach = [&](RoomHazards& there, int next) {
        bool both = edge && there.IsEdgeCell(next);
        // AlongTheEdge needs both cells on the edge, Inwards takes the other pairs, also from
        // inside out to the edge, and AlongThePlant asks only for a plant in the next cell.
        if (how == Way::AlongThePlant ? there.HasPlant(next) : how == Way::Inwards ? !both : both) there.Ignite(next);
    };
    int column = cell % Columns();
    std::vector<int> next;
    // The column tests keep it in its row: with 5 columns, cell 5 doesn't pass to 4, which ends
    // the row before. Cell 7 gives 6, 8, 2 and 12, if the grid reaches that far.
    if (column > 0) next.push_back(cell - 1);
    if (column + 1 < Columns()) next.push_back(cell + 1);
    if (cell >= Columns()) next.push_back(cell - Columns());
    if (ValidCell(cell + Columns())) next.push_back(cell + Columns());
    if (how == Way::AlongThePlant && plant) {   // also along branches that grew across a corner
        const PlantGrowthState& grown = plant->State();
        // The two lists belong together by index, and the shorter one sets the limit. Fire runs
        // both ways, to the cells that grew from this one and back to its parent; a negative
        // parent means none.
        for (size_t i = 0; i < std::min(grown.OccupiedCells.size(), grown.ParentCells.size()); ++i) {
            if (grown.ParentCells[i] == cell) next.push_back(grown.OccupiedCells[i]);
            if (grown.OccupiedCells[i] == cell && grown.ParentCells[i] >= 0) next.push_back(grown.ParentCells[i]);
        }
    }
    // A cell may be listed twice, as neighbour and as branch; the second Ignite refuses it.
    for (int one : next) reach(*this, one);
    for (const HazardWay& way : Ways()) {
        // Fire passes only from the cell nearest to the connection, and arrives in the cell of the
        // other room nearest to the same place. The rule of `how` holds across rooms too.
        if (way.beyond->IsSimulating() && EntryCell(way.place) == cell) reach(*way.beyond, way.beyond->EntryCell(way.place));
    }
}

// Does nothing while the room isn't simulating. Tick and ExtinguishAllFires call ExtinguishCell
// directly.
void RoomHazards::Extinguish(int cell, float amount, bool useFoam) {
    if (IsSimulating()) ExtinguishCell(cell, amount, useFoam);
}

void RoomHazards::ExtinguishCell(int cell, float amount, bool useFoam) {
    auto fire = std::find_if(State.Fires->begin(), State.Fires->end(), [&](const FireCellState& one) { return one.Cell == cell; });
    if (fire == State.Fires->end()) return;
    fire->ExtinguishProgress += amount;
    // Held here because the map lets go of it below, before Extinguished is called on it.
    Ref<ShipHazardView> view = fires.Get(cell);
    // With 3 of 4 s done, a strength of 0.25 is left.
    if (view) view->SetFireStrength(1 - Progress(cell, true));
    if (fire->ExtinguishProgress < Settings().ExtinguishSeconds) return;
    std::erase_if(*State.Fires, [cell](const FireCellState& one) { return one.Cell == cell; });
    fires.Remove(cell);
    ShareGlow();
    if (State.Fires.size() == 0) State.FireElapsed = State.PlantHeatElapsed = 0;
    if (useFoam) foamProtection[cell] = Settings().FoamProtectionSeconds;
    if (Settings().FireExtinguishedSound) Settings().FireExtinguishedSound->PlayInPoz(CellWorld(cell), 2, 1, this);
    if (plant) plant->ClearFireScorch(cell);
    ShipFireSoot::LeaveMark(this, cell);
    if (view) view->Extinguished();
    Changed();
    // Only the last fire of all enabled rooms gets past this, so the milestone and the event come
    // once for the whole ship and not once per room.
    if (ShipBurns()) return;
    ReportResolved("fire");
    AllShipFiresExtinguished.Raise();
}

void RoomHazards::ReportResolved(const char* what) {
    // Counted up before use, so the first id of a session ends in 1 and later ones differ from it.
    GameplayMilestones::Report(MilestoneKind::ShipEmergencyResolved, this, achievementHazardSession + ":" + what + ":" + std::to_string(++achievementHazardsResolved));
}

void RoomHazards::ExtinguishAllFires() {
    // Pending fuel explosions are dropped first. The cells are then put out as if by foam, so they
    // are protected from catching again for a while, unlike after venting.
    fuelExplosionWaves.clear();
    while (HasFire()) ExtinguishCell(State.Fires->back().Cell, Settings().ExtinguishSeconds, true);
}

// A share of the work done, from the record of that cell. A cable is found only under its leftmost
// cell: one at 4 isn't found under 5. A cell without a record gives 0, the same as one not yet
// worked on.
float RoomHazards::Progress(int cell, bool isFire) const {
    if (isFire) {
        for (const FireCellState& fire : State.Fires) {
            if (fire.Cell == cell) return fire.ExtinguishProgress / Settings().ExtinguishSeconds;
        }
    } else {
        for (const CableDamageState& cable : State.Cables) {
            if (cable.Cell == cell) return cable.RepairProgress / Settings().RepairSeconds;
        }
    }
    return 0;
}
