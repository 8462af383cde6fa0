/*
 * Runs one room's plant: it loads or plants it, repairs its lists, and moves growth, thirst, fruit
 * and withering forward in time. Initialize must come first, as it sizes cells from the layout,
 * and until then the tick and the refreshes do nothing. The state holds the occupied cells and
 * their parents as two lists in step, and cells mirrors them for lookup by number. The scheduler
 * drives SchedulerTick while ShouldSchedulerRun finds work, and Show passes the state to the view.
 */
#include "game/ship/plants/RoomPlantGrowth.h"

#include <algorithm>
#include <cstdlib>
#include <utility>

#include "engine/data/Text.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Layers.h"
#include "engine/render/SpriteRenderer.h"
#include "game/common/Actions.h"
#include "game/interaction/OnEnableAddToObiektyInteractable.h"
#include "game/interiors/Room.h"
#include "game/save/ObiektZapisywalny.h"
#include "game/ship/plants/PlantGrowthPrefabSettings.h"
#include "game/ship/plants/PlantGrowthView.h"
#include "game/ship/plants/PlantRoomInteractable.h"
#include "game/ship/plants/PlantWater.h"
#include "game/ship/plants/ShipPlantGrowthScheduler.h"
#include "game/ship/stores/Pulki.h"

DESCRIBE(RoomPlantGrowth)

// --- Setting up --------------------------------------------------------------------------------------------------------------

void RoomPlantGrowth::Initialize(const Ref<Room>& ofRoom, const Ref<ObiektZapisywalny>& saved, const Ref<ShipPlantGrowthScheduler>& clock, const Ref<Grid>& shipGrid, bool isNewlyBuilt) {
    room = ofRoom;
    persistentObject = saved;
    scheduler = clock;
    // Points into the room instead of copying, so it is valid only as long as the room is.
    settings = &room->PlantGrowth;
    shelves = room->object->GetAllBelow<Pulki>(true);
    profile = settings->PlantPrefab ? settings->PlantPrefab->Get<PlantGrowthPrefabSettings>() : nullptr;
    layout = settings->ResolveLayout(room, shipGrid);
    cells.assign(static_cast<size_t>(layout.CellCount()), {});
    for (int cell = 0; cell < layout.CellCount(); ++cell) cells[static_cast<size_t>(cell)].excluded = settings->IsCellExcluded(cell);
    // Counts the cells that aren't excluded. The phase is judged against this number, not against
    // the whole grid.
    growable = static_cast<int>(std::ranges::count(cells, false, &CellInfo::excluded));
    initialized = true;

    const int seed = GetSeedCellIndex();
    const bool known = LoadState();
    int newlyGrown = -1;
    // A loaded room without a plant stays empty unless its seed is permanent. A room with no saved
    // state gets a seed only if newly built, or again if the seed is permanent.
    const bool plants = (!known && isNewlyBuilt) || settings->SeedIsPermanent;
    if (settings->StartsWithSeed && plants && !HasPlant() && !cells[static_cast<size_t>(seed)].excluded) {
        Plant(seed);
        newlyGrown = seed;
        if (profile) state.WaterAmount = profile->InitialWater;
    }
    // Must precede the normalizing, which takes the phase from the number of occupied cells and so
    // needs the list without duplicates and invalid cells.
    RebuildOccupancyCache();
    NormalizeLoadedState();
    NormalizeFruitState();
    NormalizeWitheringState();
    constexpr int WithLastingWater = 7;   // the version since which water is kept
    // State of a lower version takes the profile's initial water in place of the loaded amount,
    // and is marked for saving.
    if (settings->StartsWithSeed && profile && loadedVersion < WithLastingWater) {
        state.WaterAmount = std::clamp(profile->InitialWater, 0.0f, MaxWater());
        dirty = true;
    }
    if (HasPlant()) Show(newlyGrown);
    if (scheduler) scheduler->Track(this);
    lushPlant = room->object->FindChild("Roslina");
    witheredPlant = room->object->FindChild("RoslinaUschnieta");
    for (const Ref<Object>& potted : {lushPlant, witheredPlant}) {
        if (!potted) continue;
        for (const Ref<SpriteRenderer>& picture : potted->GetAllBelow<SpriteRenderer>(true)) pottedColors.emplace_back(picture, picture->color);
    }
    RefreshWaterObjects();
    // Comes last because it judges by the phase and the water settled above. It also creates the
    // object the captain interacts with.
    RefreshSchedulerRegistration();
}

void RoomPlantGrowth::OnEnable() {
    Actions::BeforeSaveZmienne.Add(this, &RoomPlantGrowth::SaveIfDirty);
    // The component may be enabled before Initialize. The save listener is added even then,
    // matching its removal in OnDisable.
    if (!initialized) return;
    if (scheduler) scheduler->Track(this);
    RequestReach();
    RefreshWaterObjects();
    RefreshSchedulerRegistration();
}

void RoomPlantGrowth::OnDisable() {
    Actions::BeforeSaveZmienne.Remove(this, &RoomPlantGrowth::SaveIfDirty);
    if (!initialized) return;
    SaveIfDirty();   // the ship may be left before the next save
    if (scheduler) scheduler->Untrack(this);
    DespawnAllFruitInstances();
    // The handle is an object of its own below the room, so disabling this component wouldn't
    // switch it off.
    if (handle) handle->object->SetActive(false);
    if (gauge) gauge->object->SetActive(false);
    if (waterTrigger) waterTrigger->object->SetActive(false);
}

void RoomPlantGrowth::SetPlacementPreviewPaused(bool on) {
    paused = on;
    if (paused) DespawnAllFruitInstances();   // it doesn't hang on the room and would stay behind
    RequestReach();
    RefreshWaterObjects();
    RefreshSchedulerRegistration();
}

void RoomPlantGrowth::UsunTenObiektGdyWPrieview() {
    // OnDisable skips these steps if Initialize hasn't run, so they are done here in either case.
    if (scheduler) scheduler->Untrack(this);
    DespawnAllFruitInstances();
    SetEnabled(false);
}

int RoomPlantGrowth::GetSeedCellIndex() const { return layout.GetCellIndex(settings->SeedPosition01); }
bool RoomPlantGrowth::HasRootSeed() const { return IsWaterRoot() && Grown(GetSeedCellIndex()); }
Vector3 RoomPlantGrowth::GetCellCenter(int cell) const { return layout.CellCenter(cell); }

// Until there is a view the plain cell centre is used, turned from the room's space into the
// world's.
Vector3 RoomPlantGrowth::GetNodePosition(int cell) const { return view ? view->GetNodeWorldPosition(cell) : room->object->PointToWorld(GetCellCenter(cell)); }

// The first cell of a plant.
void RoomPlantGrowth::Plant(int cell) {
    state.OccupiedCells.push_back(cell);
    // Each entry belongs to the cell at the same index, so both lists must grow together. A parent
    // of -1 marks a root, which is not the same as NotGrown.
    state.ParentCells.push_back(-1);
    cells[static_cast<size_t>(cell)].grown = true;
    cells[static_cast<size_t>(cell)].parent = -1;
    // If only one cell can grow, the seed already fills the room and no growth step is ever due.
    state.Phase = growable == 1 ? PlantGrowthPhase::InteriorFull : PlantGrowthPhase::GrowingInterior;
    state.RandomState = CreateInitialRandomState();
    state.TimeUntilNextStep = InitialDelay();
    state.StepsRemainingInBurst = RollBurstStepCount();
    state.SpreadCooldownRemaining = 0;
    ScheduleFruitForCell(cell);
    dirty = true;
}

void RoomPlantGrowth::Show(int newlyGrownCell) {
    // The view is made at the first Show that has a plant. Once it exists it is rebuilt even for
    // an empty plant, so that what was cut disappears.
    if (!view) {
        if (!HasPlant()) return;
        view = object->GetOrAdd<PlantGrowthView>();
        view->Initialize(*settings, layout, this);
    }
    view->Rebuild(state, newlyGrownCell);
}

void RoomPlantGrowth::RequestReach() {
    if (scheduler) scheduler->RequestConnectivityRefresh();
}

// --- Random numbers ----------------------------------------------------------------------------------------------------------

static constexpr uint32_t InPlaceOfZero = 2738958700u;

uint32_t RoomPlantGrowth::CreateInitialRandomState() const {
    uint32_t hash = 2166136261u;
    // An FNV-1a hash over the name's UTF-16 units: the same name and visual seed begin the same
    // series in every run.
    for (char16_t unit : ToUtf16(persistentObject ? persistentObject->Nazwa : object->name)) hash = (hash ^ unit) * 16777619u;
    const uint32_t seed = hash ^ static_cast<uint32_t>(profile ? profile->VisualSeed : settings->VisualSeed);
    // Xorshift never leaves 0, and a RandomState of 0 is also read as not yet set, so 0 is
    // replaced.
    return seed ? seed : InPlaceOfZero;
}

uint32_t RoomPlantGrowth::NextRandom() {
    // The new value is stored in the state, so the series goes on from there at the next draw.
    uint32_t x = state.RandomState ? state.RandomState : CreateInitialRandomState();
    x ^= x << 13;
    x ^= x >> 17;
    x ^= x << 5;
    return state.RandomState = x ? x : InPlaceOfZero;
}

float RoomPlantGrowth::RollRange(float first, float second) {
    // The bounds may come in either order and negative ones are raised to 0: 5 and 2 give 2 to 5,
    // -1 and 4 give 0 to 4, and -3 and -1 give 0.
    const float low = std::max(std::min(first, second), 0.0f), high = std::max({first, second, low});
    return low + (high - low) * NextRandom01();
}

// --- Time --------------------------------------------------------------------------------------------------------------------

bool RoomPlantGrowth::SchedulerTick(float deltaTime) {
    if (!initialized || paused) return false;
    if (HasRootSeed() && profile && state.WaterAmount > 0) {
        thirstTime += deltaTime;
        // All the time gathered is handed over, not just one interval: with an interval of 1, two
        // ticks of 0.7 pass on 1.4 and the count restarts at 0.
        if (thirstTime >= std::max(profile->WaterConsumptionTickInterval, 0.1f)) ConsumeWaterForElapsedTime(std::exchange(thirstTime, 0.0f), true);
    }
    if (state.Phase == PlantGrowthPhase::GrowingInterior) {
        // Water sets the pace: with a multiplier of 0.5, a tick of 2 s takes 1 s off the wait. At
        // 0 the growth stands still.
        const float growth = GetWaterGrowthMultiplier() * deltaTime;
        state.TimeUntilNextStep -= growth;
        state.SpreadCooldownRemaining = std::max(state.SpreadCooldownRemaining - growth, 0.0f);
        dirty = true;
        const int limit = std::max(profile ? profile->MaxStepsPerFrame : settings->MaxStepsPerFrame, 1);
        // Overdue steps are caught up within the limit. At -5 with delays of 2 the wait goes to
        // -3, -1 and 1, so three steps are made. What the limit cuts off stays as debt for the
        // next tick, because the delay is added and not set.
        for (int steps = 0; steps < limit && state.TimeUntilNextStep <= 0 && !IsInteriorFull(); ++steps) {
            if (!TryGrowOneStep()) {
                // A failed step sets the wait instead of adding to it. That drops the debt and
                // keeps a plant that can't grow from trying at every tick.
                state.TimeUntilNextStep = std::max(CurrentInterval(), 1.0f);
                break;
            }
            state.TimeUntilNextStep += GetDelayAfterSuccessfulStep();
        }
    }
    // The countdown falls only if there is a fruit prefab, since the conditions before it are
    // checked first.
    if (profile && profile->FruitPrefab && (fruitCheckCountdown -= deltaTime) <= 0) {
        fruitCheckCountdown = std::max(profile->FruitCheckIntervalSeconds, 0.1f);
        UpdateFruitMaturation();
    }
    TickWithering(deltaTime);
    // Asked again after the work, because the steps above may have filled the room or used up the
    // water.
    return ShouldSchedulerRun();
}

bool RoomPlantGrowth::ShouldSchedulerRun() const {
    if (paused) return false;
    // A growing plant whose multiplier is 0 has no reason to tick for growth. Water, fruit,
    // withering or a drought at its source can still keep it running.
    if (state.Phase == PlantGrowthPhase::GrowingInterior && GetWaterGrowthMultiplier() > 0) return true;
    if (HasRootSeed() && state.WaterAmount > 0) return true;
    return pendingFruit || !state.WitheringCells.empty() || (waterSource && (waterSource->state.DroughtActive || waterSource->Recovers()));
}

void RoomPlantGrowth::RefreshSchedulerRegistration() {
    if (!initialized) return;
    if (scheduler && ShouldSchedulerRun()) scheduler->Register(this);
    else if (scheduler) scheduler->Unregister(this);
    RefreshInteractionProxy();
}

// What the captain's eye finds: it stands on the nearest fruit, else on a branch that can be cut.
void RoomPlantGrowth::RefreshInteractionProxy() {
    if (!initialized || !room) return;
    // A single permanent seed gives nothing to cut. Reading the first cell needs a plant, so
    // HasPlant has to be tested before this is called.
    const auto givesSomething = [&] { return !fruits.empty() || state.OccupiedCells.size() > 1 || !IsPermanentSeed(state.OccupiedCells.front()); };
    const bool wanted = !paused && ActiveAndEnabled() && HasPlant() && givesSomething();
    if (!handle) {
        if (!wanted) return;
        Ref<Object> made = Object::Create("PlantInteractionProxy", room->object);
        // Stays inactive while it is put together, so its components are first enabled at the end,
        // when the interactable already knows its plant.
        made->SetActive(false);
        made->SetLocalPosition({});
        made->layer = Layers::Find("Usable");
        Ref<CircleCollider> reach = made->Add<CircleCollider>();
        reach->SetRadius(0.4f);
        reach->SetTrigger(true);
        handle = made->Add<PlantRoomInteractable>();
        made->Add<OnEnableAddToObiektyInteractable>()->Dystans = 0.5f;   // who stands at a leaf: the next one is never far
        handle->Initialize(this);
    }
    if (handle->object->ActiveSelf() != wanted) handle->object->SetActive(wanted);
}

// --- The branches ------------------------------------------------------------------------------------------------------------

// Repairs the lists, and notes who grew from whom. Whose parent is gone hangs on the newest neighbour that is older than it.
void RoomPlantGrowth::RebuildOccupancyCache() {
    for (CellInfo& cell : cells) {
        cell.grown = false;
        cell.parent = NotGrown;
    }
    std::vector<int>&occupied = state.OccupiedCells, &parents = state.ParentCells;
    // Noted before anything is erased: lists of different length can't be matched entry by entry,
    // so then all parents are found anew.
    const bool mismatch = parents.size() != occupied.size();
    // Going backwards keeps the indices still to come valid while erasing. Of duplicates the last
    // stays: 4, 7, 4 becomes 7, 4.
    for (size_t i = occupied.size(); i-- > 0;) {
        const int cell = occupied[i];
        if (Valid(cell) && !cells[static_cast<size_t>(cell)].excluded && !Grown(cell)) {
            cells[static_cast<size_t>(cell)].grown = true;
            continue;
        }
        occupied.erase(occupied.begin() + static_cast<ptrdiff_t>(i));
        if (!mismatch) parents.erase(parents.begin() + static_cast<ptrdiff_t>(i));
        dirty = true;
    }
    if (mismatch) {
        parents.resize(occupied.size());
        for (size_t i = 0; i < occupied.size(); ++i) parents[i] = FindEarlierNeighbour(i);
    }
    for (size_t i = 0; i < occupied.size(); ++i) {
        int& parent = parents[i];
        // Runs after the first pass, when grown is final for all cells. A parent that is the cell
        // itself, beyond the grid or not grown is replaced, while a negative one is left, so a
        // root stays a root.
        if (parent == occupied[i] || parent >= layout.CellCount() || (parent >= 0 && !Grown(parent))) parent = FindEarlierNeighbour(i);
        cells[static_cast<size_t>(occupied[i])].parent = parent;
    }
}

int RoomPlantGrowth::FindEarlierNeighbour(size_t entry) const {
    const int cell = state.OccupiedCells[entry], columns = layout.Columns;
    // Looks only at entries before this one, so a parent found here is always older than its
    // child.
    for (size_t i = entry; i-- > 0;) {
        const int other = state.OccupiedCells[i];
        // Rows and columns are compared apart, diagonals included. With 5 columns, 7 and 13 are
        // neighbours, but 4 and 5 are not, as they lie at opposite ends of two rows.
        if (std::abs(other % columns - cell % columns) <= 1 && std::abs(other / columns - cell / columns) <= 1) return other;
    }
    return -1;
}

// A saved figure may be anything, also no number.
static float Within(float value, float most) { return value >= 0 ? std::min(value, std::max(most, 0.0f)) : 0; }

void RoomPlantGrowth::NormalizeLoadedState() {
    if (state.RandomState == 0) state.RandomState = CreateInitialRandomState();
    if (state.StepsRemainingInBurst < 1) state.StepsRemainingInBurst = RollBurstStepCount();
    const int grown = static_cast<int>(state.OccupiedCells.size());
    // The phase is worked out from the count, not taken from the save. With 12 growable cells, 0
    // is empty, 5 is growing and 12 is full.
    state.Phase = grown == 0 ? PlantGrowthPhase::Empty : grown < growable ? PlantGrowthPhase::GrowingInterior : PlantGrowthPhase::InteriorFull;
    const float longest = profile ? std::max({profile->InitialDelay, profile->SecondsBetweenLateSteps, profile->MaxBurstPause, profile->MaxLongPause})
                                  : std::max(settings->SecondsBetweenSteps, settings->InitialDelay);
    // A wait above the longest configured one is cut down to it, so settings made shorter since
    // the save take effect. Negative values and NaN become 0, which makes the step due at once.
    state.TimeUntilNextStep = Within(state.TimeUntilNextStep, longest);
    state.SpreadCooldownRemaining = Within(state.SpreadCooldownRemaining, profile ? std::max(profile->MinSpreadCooldown, profile->MaxSpreadCooldown) : 75);
    state.WaterAmount = Within(state.WaterAmount, MaxWater());
}
