#include "game/ship/hazards/RoomHazards.h"

#include <algorithm>
#include <cmath>

#include "engine/animation/Animator.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/object/Record.h"
#include "engine/render/SpriteRenderer.h"
#include "game/interiors/Room.h"
#include "game/planet/placed/ObiektZapisywalny.h"
#include "game/progress/GameplayMilestones.h"
#include "game/save/Actions.h"
#include "game/save/Dane_Miejsca_Manager.h"
#include "game/scenery/doors/Doors.h"
#include "game/ship/hazards/ShipFireSoot.h"
#include "game/ship/hazards/ShipHazardScheduler.h"
#include "game/ship/hazards/ShipHazardSettings.h"
#include "game/ship/hazards/ShipHazardView.h"
#include "game/ship/layout/BuildableShipExit.h"
#include "game/ship/walls/Room_DestrManager.h"
#include "game/sound/AudioEvent_.h"

DESCRIBE(CableDamageState, Cell, IgnitionRemaining, RepairProgress, HasIgnited)
DESCRIBE(FireCellState, Cell, SpreadRemaining, InteriorSpreadElapsed, ExtinguishProgress, PlantBurnElapsed, PlantSpreadRemaining, PlantFuel)
DESCRIBE(RoomHazardState, Version, FireElapsed, PlantHeatElapsed, Cables, Fires)
DESCRIBE(RoomHazards)

// --- Its life ----------------------------------------------------------------------------------------------------------

void RoomHazards::Start() {
    room = object->Get<Room>();
    Vector2 size = room->GetBoundry();
    Columns = std::max(1, FloorToInt(size.x));
    Rows = std::max(1, FloorToInt(size.y));
    Ref<ObiektZapisywalny> saved = object->Get<ObiektZapisywalny>();
    saveKey = (saved ? saved->Nazwa : object->name) + "__RoomHazardsV1";
    if (!ShipHazardScheduler::instance || !ShipHazardScheduler::instance->Settings || !Dane_Miejsca_Manager::instance) return;
    Load();
    initialized = true;
    for (const CableDamageState& cable : State.Cables) ShowCable(cable);
    for (const FireCellState& fire : State.Fires) ShowFire(fire);
    reportedFirePresence = HasFire();
    ShipHazardScheduler::instance->Register(this);
}

// Is it a number from 0 up to `most`? What a damaged saved game holds may be anything.
static bool InRange(float value, float most) { return std::isfinite(value) && value >= 0 && value <= most; }

// Forgets cells that the room doesn't have, and all records of a cell but the first.
template <class State> static void KeepSensible(std::vector<State>& states, const RoomHazards& room) {
    std::vector<int> known;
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
        if (Shared<RoomHazardState> read = FromJson<RoomHazardState>(saved, saveKey)) State = *read;
    } catch (const std::exception&) {
        Log::Warning("Invalid hazard state: " + saveKey, this);
    }
    if (!State.Cables) State.Cables = New;
    if (!State.Fires) State.Fires = New;
    KeepSensible(*State.Cables, *this);
    KeepSensible(*State.Fires, *this);
    const ShipHazardSettings& settings = Settings();
    if (!InRange(State.FireElapsed, Infinity)) State.FireElapsed = 0;
    if (!InRange(State.PlantHeatElapsed, Infinity)) State.PlantHeatElapsed = 0;
    for (CableDamageState& cable : State.Cables) {
        if (!(cable.IgnitionRemaining <= settings.IgnitionDelay.y) || std::isinf(cable.IgnitionRemaining)) cable.IgnitionRemaining = ShipHazardSettings::Roll(settings.IgnitionDelay);
        if (!InRange(cable.RepairProgress, settings.RepairSeconds)) cable.RepairProgress = 0;
    }
    for (FireCellState& fire : State.Fires) {
        if (!InRange(fire.SpreadRemaining, settings.SpreadSeconds)) fire.SpreadRemaining = settings.SpreadSeconds;
        if (!InRange(fire.InteriorSpreadElapsed, settings.InteriorSpreadSeconds)) fire.InteriorSpreadElapsed = 0;
        if (!InRange(fire.ExtinguishProgress, settings.ExtinguishSeconds)) fire.ExtinguishProgress = 0;
    }
}

void RoomHazards::OnEnable() {
    activeRooms.emplace_back(this);
    Actions::BeforeSaveZmienne.Add(this, &RoomHazards::SaveState);
    if (initialized && ShipHazardScheduler::instance) ShipHazardScheduler::instance->Register(this);
}

void RoomHazards::OnDisable() {
    std::erase(activeRooms, Ref<RoomHazards>(this));
    Actions::BeforeSaveZmienne.Remove(this, &RoomHazards::SaveState);
    SaveState();
    fuelExplosionWaves.clear();
    if (ShipHazardScheduler::instance) ShipHazardScheduler::instance->Unregister(this);
}

void RoomHazards::SaveState() {
    const Ref<Dane_Miejsca_Manager>& place = Dane_Miejsca_Manager::instance;
    if (initialized && place && place->NameMiejsca == "MyShip") place->SaveString(saveKey, ToJson(State));
}

void RoomHazards::UsunZmienneTegoObiektu() {
    if (!initialized) return;
    initialized = false;   // it keeps nothing from now on
    Dane_Miejsca_Manager::instance->UsunDaneZString(saveKey);
}

void RoomHazards::Changed() {
    SaveState();
    if (HasFire() != reportedFirePresence) {
        reportedFirePresence = !reportedFirePresence;
        FirePresenceChanged.Raise();
    }
    ShipHazardScheduler::instance->RequestSave();
}

const ShipHazardSettings& RoomHazards::Settings() const { return *ShipHazardScheduler::instance->Settings; }
bool RoomHazards::IsSimulating() const { return initialized && ActiveAndEnabled() && ShipHazardScheduler::instance && ShipHazardScheduler::instance->IsSimulating(); }
bool RoomHazards::HasFire() const { return initialized && ActiveAndEnabled() && State.Fires.size() > 0; }

// --- Open to space -----------------------------------------------------------------------------------------------------

bool RoomHazards::IsDirectlyVentingToSpace() const {
    Ref<Room_DestrManager> walls = object->Get<Room_DestrManager>();
    if (walls && walls->CzySaJakiesRozwaloneSciany()) return true;
    Ref<BuildableShipExit> exit = object->Get<BuildableShipExit>();   // its outer door stands open
    Ref<ConnectionPoint> outer = exit ? exit->ExternalConnectionPoint() : nullptr;
    if (!outer || outer->ConnectedConnectionPoint || !outer->Door || !outer->Door->ActiveAndEnabled()) return false;
    return outer->Door->Anim && outer->Door->Anim->GetBool("Open");
}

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
    int column = cell % Columns, row = cell / Columns;
    return ValidCell(cell) && (column == 0 || column == Columns - 1 || row == 0 || row == Rows - 1);
}

Vector3 RoomHazards::CellWorld(int cell) const {
    Vector2 size = room->GetBoundry();
    float column = static_cast<float>(cell % Columns) + 0.5f, row = static_cast<float>(cell / Columns) + 0.5f;
    return room->GetBounds().Min() + Vector3(column * size.x / static_cast<float>(Columns), row * size.y / static_cast<float>(Rows), 0);
}

Vector3 RoomHazards::FireWorld(int cell) const {
    uint32_t hash = 2166136261u;
    for (char letter : saveKey) hash = (hash ^ static_cast<uint8_t>(letter)) * 16777619u;
    hash = (hash ^ static_cast<uint32_t>(cell)) * 16777619u;
    hash ^= hash >> 16;
    hash *= 2146121005u;
    hash ^= hash >> 15;
    auto away = [&](uint32_t part) { return (static_cast<float>(part) / 65535 * 2 - 1) * Settings().FirePositionJitter; };
    return CellWorld(cell) + Vector3(away(hash & 65535), away(hash >> 16), 0);
}

int RoomHazards::EntryCell(Vector3 world) const {
    Vector3 local = world - room->GetBounds().Min();
    Vector2 size = room->GetBoundry();
    int column = Clamp(FloorToInt(local.x / size.x * static_cast<float>(Columns)), 0, Columns - 1);
    int row = Clamp(FloorToInt(local.y / size.y * static_cast<float>(Rows)), 0, Rows - 1);
    return row * Columns + column;
}

bool RoomHazards::ContainsWorldPosition(Vector3 world) const {
    return initialized && room->Contains(world.XY());
}

std::vector<HazardWay> RoomHazards::Ways() const {
    std::vector<HazardWay> ways;
    for (const Ref<ConnectionPoint>& point : room->ConnectionPoints) {
        Ref<ConnectionPoint> other = point ? point->ConnectedConnectionPoint : nullptr;
        Ref<RoomHazards> beyond = other && other->RoomSkr ? other->RoomSkr->object->Get<RoomHazards>() : nullptr;
        if (!beyond) continue;
        Vector3 place = point->object->Position();
        constexpr float AboveFloor = 0.5f;
        if (!point->Vertical()) place.y = room->GetBounds().Min().y + AboveFloor;
        ways.push_back({place, beyond});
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
            if (view && (view->object->Position() - position).XY().Length() <= radius) return true;
        }
    }
    return false;
}

static Ref<ShipHazardView> Nearest(const Map<int, Ref<ShipHazardView>>& views, Vector3 playerPosition) {
    Ref<ShipHazardView> nearest;
    float best = Infinity;
    for (const auto& [cell, view] : views) {
        if (!view || !view->CanInteractFrom(playerPosition)) continue;
        float distance = (view->object->Position() - playerPosition).Length();
        if (distance < best) best = distance, nearest = view;
    }
    return nearest;
}

Ref<ShipHazardView> RoomHazards::FindNearestFire(Vector3 playerPosition) const { return Nearest(fires, playerPosition); }

// --- What happens ------------------------------------------------------------------------------------------------------

void RoomHazards::Tick(float delta) {
    if (!IsSimulating()) return;
    if (HasFire() && IsVentingToSpace()) {
        while (State.Fires.size() > 0) ExtinguishCell(State.Fires->back().Cell, Settings().ExtinguishSeconds, false);
    }
    for (auto& [cell, left] : foamProtection) left -= delta;
    TryExplodeStoredFuel();
    TickFuelExplosions(delta);
    for (size_t i = State.Cables.size(); i-- > 0;) {
        CableDamageState& cable = (*State.Cables)[i];
        if (cable.HasIgnited || (cable.IgnitionRemaining -= delta) > 0) continue;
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
    float inward = std::max(0.0f, State.FireElapsed - settings.InteriorIgnitionDelay) - std::max(0.0f, before - settings.InteriorIgnitionDelay);
    for (size_t i = 0; i < count; ++i) {
        FireCellState& fire = (*State.Fires)[i];
        int cell = fire.Cell;
        fire.SpreadRemaining -= delta;
        fire.InteriorSpreadElapsed += inward;
        bool along = fire.SpreadRemaining <= 0, inside = fire.InteriorSpreadElapsed >= settings.InteriorSpreadSeconds;
        if (along) fire.SpreadRemaining = settings.SpreadSeconds;
        if (inside) fire.InteriorSpreadElapsed = 0;
        if (along) Spread(cell, false);   // from here on `fire` may have moved
        if (inside) Spread(cell, true);
    }
}

bool RoomHazards::Ignite(int cell) {
    const float* foam = foamProtection.Find(cell);
    if (!IsSimulating() || !ValidCell(cell) || fires.Find(cell) || (foam && *foam > 0) || IsVentingToSpace()) return false;
    if (State.Fires.size() == 0) State.FireElapsed = State.PlantHeatElapsed = 0;
    FireCellState fire;
    fire.Cell = cell;
    fire.SpreadRemaining = Settings().SpreadSeconds;
    State.Fires->push_back(fire);
    ShowFire(fire);
    Changed();
    TryExplodeStoredFuel();
    return true;
}

void RoomHazards::Spread(int cell, bool interior) {
    auto catches = [&](bool fromEdge, bool toEdge) { return interior ? !(fromEdge && toEdge) : fromEdge && toEdge; };
    int column = cell % Columns;
    bool edge = IsEdgeCell(cell);
    const std::pair<bool, int> neighbours[] = {
        {column > 0, cell - 1}, {column + 1 < Columns, cell + 1}, {cell >= Columns, cell - Columns}, {ValidCell(cell + Columns), cell + Columns}};
    for (auto [there, next] : neighbours) {
        if (there && catches(edge, IsEdgeCell(next))) Ignite(next);
    }
    for (const HazardWay& way : Ways()) {
        if (!way.beyond->IsSimulating() || EntryCell(way.place) != cell) continue;
        int entry = way.beyond->EntryCell(way.place);
        if (catches(edge, way.beyond->IsEdgeCell(entry))) way.beyond->Ignite(entry);
    }
}

void RoomHazards::Extinguish(int cell, float amount, bool useFoam) {
    if (IsSimulating()) ExtinguishCell(cell, amount, useFoam);
}

void RoomHazards::ExtinguishCell(int cell, float amount, bool useFoam) {
    auto fire = std::find_if(State.Fires->begin(), State.Fires->end(), [&](const FireCellState& one) { return one.Cell == cell; });
    if (fire == State.Fires->end()) return;
    fire->ExtinguishProgress += amount;
    Ref<ShipHazardView> view = fires.Get(cell);
    if (view) view->SetFireStrength(1 - Progress(cell, true));
    if (fire->ExtinguishProgress < Settings().ExtinguishSeconds) return;
    std::erase_if(*State.Fires, [cell](const FireCellState& one) { return one.Cell == cell; });
    fires.Remove(cell);
    ShareGlow();
    if (State.Fires.size() == 0) State.FireElapsed = State.PlantHeatElapsed = 0;
    if (useFoam) foamProtection[cell] = Settings().FoamProtectionSeconds;
    if (Settings().FireExtinguishedSound) Settings().FireExtinguishedSound->PlayInPoz(CellWorld(cell), 2, 1);
    ShipFireSoot::LeaveMark(this, cell);
    if (view) view->Extinguished();
    Changed();
    if (std::any_of(activeRooms.begin(), activeRooms.end(), [](const Ref<RoomHazards>& one) { return one && one->HasFire(); })) return;
    GameplayMilestones::Report(MilestoneKind::ShipEmergencyResolved, this);
    AllShipFiresExtinguished.Raise();
}

void RoomHazards::ExtinguishAllFires() {
    fuelExplosionWaves.clear();
    while (HasFire()) ExtinguishCell(State.Fires->back().Cell, Settings().ExtinguishSeconds, true);
}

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

// --- Cables ------------------------------------------------------------------------------------------------------------

void RoomHazards::Repair(int cell, float delta) {
    auto cable = std::find_if(State.Cables->begin(), State.Cables->end(), [&](const CableDamageState& one) { return one.Cell == cell; });
    if (!IsSimulating() || cable == State.Cables->end() || (cable->RepairProgress += delta) < Settings().RepairSeconds) return;
    std::erase_if(*State.Cables, [cell](const CableDamageState& one) { return one.Cell == cell; });
    if (Ref<ShipHazardView> view = cables.Get(cell)) view->Repaired();
    cables.Remove(cell);
    Changed();
    bool more = std::any_of(activeRooms.begin(), activeRooms.end(), [](const Ref<RoomHazards>& one) { return one && one->State.Cables.size() > 0; });
    if (!more) GameplayMilestones::Report(MilestoneKind::ShipEmergencyResolved, this);
}

void RoomHazards::RepairAll() {
    while (IsSimulating() && State.Cables.size() > 0) Repair(State.Cables->back().Cell, Settings().RepairSeconds);
}

bool RoomHazards::CanPlaceCable(int cell) const {
    for (int c = cell; c <= cell + 2; ++c) {
        if (fires.Find(c)) return false;
        for (const CableDamageState& cable : State.Cables) {
            if (c >= cable.Cell && c <= cable.Cell + 2) return false;
        }
        for (const HazardWay& way : Ways()) {
            int entry = EntryCell(way.place);
            if (std::abs(entry % Columns - c % Columns) <= 0 && entry / Columns == c / Columns) return false;
        }
    }
    return true;
}

const std::vector<int>& RoomHazards::FindCableSites() {
    sites.clear();
    int ceiling = (Rows - 1) * Columns;
    for (int column = 0; column + 2 < Columns; ++column) {
        if (CanPlaceCable(ceiling + column)) sites.push_back(ceiling + column);
    }
    return sites;
}

bool RoomHazards::SpawnRandomCable() {
    if (!IsSimulating() || FindCableSites().empty()) return false;
    CableDamageState cable;
    cable.Cell = sites[static_cast<size_t>(Random::Range(0, static_cast<int>(sites.size())))];
    cable.IgnitionRemaining = ShipHazardSettings::Roll(Settings().IgnitionDelay);
    State.Cables->push_back(cable);
    ShowCable(cable);
    Changed();
    return true;
}
