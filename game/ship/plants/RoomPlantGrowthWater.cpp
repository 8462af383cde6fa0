/*
 * Runs the tank, the drought that follows when it is empty, and the decay of cells cut off from
 * water. The room with the root holds the water and the drought clock; other rooms read both
 * through waterSource. Using or adding water leads to UpdateDroughtState, which switches between
 * drought and recovery. TickWithering moves the clocks on, redraws and drops cells. WitheringCells
 * and WitherElapsedSeconds run side by side, so whatever changes one must change the other at the
 * same position.
 */
#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/render/SpriteRenderer.h"
#include "game/common/Actions.h"
#include "game/interiors/Room.h"
#include "game/items/loot/ZasobyEmiter.h"
#include "game/ship/plants/PlantGrowthPrefabSettings.h"
#include "game/ship/plants/PlantWater.h"
#include "game/ship/plants/RoomPlantGrowth.h"
#include "game/ship/plants/ShipPlantGrowthScheduler.h"
#include "game/ship/stores/ZasobyNaStatku.h"

static constexpr float Trace = 0.001f;   // so little water, or darkness, is none

// The whole must be above zero; callers see to that with a lower limit of their own.
static float Part(float value, float whole) { return std::clamp(value / whole, 0.0f, 1.0f); }

// --- The tank

float RoomPlantGrowth::MaxWater() const { return profile ? std::max(profile->MaxWater, 1.0f) : 0; }
float RoomPlantGrowth::WaterNormalized() const { return IsWaterRoot() && profile ? Part(state.WaterAmount, MaxWater()) : 0; }
bool RoomPlantGrowth::NeedsWater() const { return HasRootSeed() && profile && state.WaterAmount < MaxWater() - 0.01f; }

// Only once all of a unit fits in: who stays beside it would pour one away each second.
bool RoomPlantGrowth::CanWaterFromShip() const {
    // With a tank of 10 and 2 per use, watering is possible at 8 but not yet at 8.5.
    return NeedsWater() && state.WaterAmount + profile->WaterPerUse <= MaxWater() && ZasobyNaStatku::instance && ZasobyNaStatku::instance->CzyMamToWZasobach(Zasoby::Water, 1);
}

float RoomPlantGrowth::AutoWaterDistance() const { return profile ? std::max(profile->AutoWaterDistance, 0.1f) : 3.5f; }
float RoomPlantGrowth::AutoWaterInterval() const { return profile ? std::max(profile->AutoWaterInterval, 0.05f) : 0.25f; }

float RoomPlantGrowth::GetWaterGrowthMultiplier() const {
    // The tank asked is the source's, so a far room slows down along with the root. During
    // recovery nothing grows at all.
    if (!waterSource || !waterSource->profile || waterSource->Recovers()) return 0;
    return waterSource->profile->GetWaterGrowthMultiplier(waterSource->state.WaterAmount);
}

void RoomPlantGrowth::ConsumeWaterForElapsedTime(float elapsed, bool refresh) {
    if (!HasRootSeed() || !profile || elapsed <= 0 || state.WaterAmount <= 0) return;
    // A full tank lasts the set lifetime whatever its size: with 10 units and 100 seconds, 5
    // seconds use 0.5.
    state.WaterAmount = std::max(state.WaterAmount - MaxWater() / std::max(profile->WaterLifetimeSeconds, 1.0f) * elapsed, 0.0f);
    dirty = true;
    UpdateDroughtState();
    // SaveIfDirty stops here: it needs the numbers brought up to date, not the objects or the
    // reach.
    if (!refresh) return;
    RefreshWaterObjects();
    RefreshSchedulerRegistration();
    RequestReach();
}

bool RoomPlantGrowth::TryWaterFromShip(const Ref<Object>& player) {
    if (!CanWaterFromShip()) return false;
    ZasobyNaStatku::instance->PobierzZasoby(Zasoby::Water, 1);
    state.WaterAmount = std::min(state.WaterAmount + std::max(profile->WaterPerUse, 0.1f), MaxWater());
    // Comes after the water is added, as the new amount is what ends a drought.
    UpdateDroughtState();
    state.TimeUntilNextStep = std::min(state.TimeUntilNextStep, 0.25f);
    // A plant that filled its room and then lost cells would otherwise stay marked as full and
    // never regrow them.
    if (static_cast<int>(state.OccupiedCells.size()) < growable) state.Phase = PlantGrowthPhase::GrowingInterior;
    dirty = true;
    if (ZasobyEmiter::instance) {
        // The callback holds the gauge by a reference of its own, so it doesn't depend on this
        // plant when it runs.
        const Ref<PlantWaterIndicator> shown = gauge;
        const Ref<Object> from = player ? player : room->object, to = gauge ? gauge->object : room->object;
        ZasobyEmiter::instance->SpamujZasony(from->Position(), Zasoby::Water, to, SposobPrzenoszenia::Niewidoczny, 1, 0.1f, true, {0, 1},
                                             [shown](int) { if (shown) shown->PlayReceiveFeedback(); }, {}, true);
    }
    RefreshWaterObjects();
    RequestReach();
    RefreshSchedulerRegistration();
    Actions::SprawdzNaCoMnieStac.Raise();
    return true;
}

// --- Drought: the whole plant darkens, then loses its ends

float RoomPlantGrowth::BlackSeconds() const { return std::max(profile ? profile->DroughtTurnBlackSeconds : 180, 1.0f); }
float RoomPlantGrowth::RecoverySeconds() const { return std::max(profile ? profile->DroughtRecoverySeconds : 3, 0.1f); }

float RoomPlantGrowth::GetRoomPlantWitherProgress() const {
    // Fades from the darkness at which recovery began: with 1.5 of 3 seconds left and a start of
    // 0.8, it is 0.4.
    if (Recovers()) return Part(state.DroughtRecoveryRemainingSeconds, RecoverySeconds()) * std::clamp(state.DroughtRecoveryStartProgress, 0.0f, 1.0f);
    return state.DroughtActive ? Part(state.DroughtElapsedSeconds, BlackSeconds()) : 0;
}

void RoomPlantGrowth::UpdateDroughtState() {
    if (!IsWaterRoot() || !profile) return;
    if (state.WaterAmount > Trace) {
        // Already recovering, or nothing left of a drought. Going on would restart the recovery at
        // each call.
        if (!state.DroughtActive && (Recovers() || (state.DroughtElapsedSeconds <= 0 && state.DroughtCutCountdown <= 0))) return;
        const float darkness = Part(state.DroughtElapsedSeconds, BlackSeconds());
        const bool recovers = darkness > Trace;
        state.DroughtActive = false;
        state.DroughtCutCountdown = 0;
        // DroughtElapsedSeconds stays as it is during a recovery; AddActiveDecayTime clears it at
        // the end. Only a plant too little darkened to show it is reset at once.
        state.DroughtRecoveryStartProgress = recovers ? darkness : 0;
        state.DroughtRecoveryRemainingSeconds = recovers ? RecoverySeconds() : 0;
        if (!recovers) state.DroughtElapsedSeconds = 0;
    } else {
        if (state.DroughtActive || !HasRootSeed()) return;
        // Must come before the recovery values are cleared, since the progress is worked out from
        // them. A recovery broken off at 0.4, with 180 seconds to black, goes on from 72 seconds.
        if (Recovers()) state.DroughtElapsedSeconds = GetRoomPlantWitherProgress() * BlackSeconds();   // it goes on from there
        state.DroughtRecoveryRemainingSeconds = state.DroughtRecoveryStartProgress = state.DroughtCutCountdown = 0;
        state.DroughtActive = true;
    }
    dirty = true;
}

void RoomPlantGrowth::ProcessDroughtRemoval(float elapsed) {
    const float hold = profile ? profile->DroughtBlackHoldSeconds : 180;
    // Cutting waits until the plant is fully black and has stayed so: with 180 seconds for each,
    // 360 in all.
    if (!IsWaterRoot() || !state.DroughtActive || !scheduler || state.DroughtElapsedSeconds < std::max(BlackSeconds() + hold, 1.0f)) return;
    const float interval = std::max(profile ? profile->DroughtCutIntervalSeconds : 1, 1.0f);
    int cuts = std::max(profile ? profile->MaxDroughtCutsPerTick : 1, 1);
    // The countdown may go below zero, and the debt is worked off later. After 3.5 seconds from 0,
    // with an interval of 1 and one cut a tick, it stands at -2.5 and the next tick cuts again.
    state.DroughtCutCountdown -= std::max(elapsed, 0.0f);
    while (state.DroughtCutCountdown <= 0) {
        if (!scheduler->TryRemoveFarthestHydratedNode(this)) {
            // With nothing to remove, a full interval is set; otherwise the failed search would be
            // repeated at each tick.
            state.DroughtCutCountdown = interval;
            break;
        }
        state.DroughtCutCountdown += interval;
        if (--cuts <= 0) break;
    }
    dirty = true;
}

// --- Withering of what water doesn't reach

void RoomPlantGrowth::StartWithering(int cell) {
    // Called in each pass for a dry cell, so one already listed keeps the time it has.
    if (std::ranges::find(state.WitheringCells, cell) != state.WitheringCells.end()) return;
    state.WitheringCells.push_back(cell);
    state.WitherElapsedSeconds.push_back(0);
    RemoveFruitForCell(cell);
    dirty = reachChanged = true;
}

void RoomPlantGrowth::CancelWithering(int cell) {
    if (!RemoveWitheringForCell(cell)) return;
    // StartWithering took the fruit away, so a new one is scheduled unless one hangs there or is
    // already waiting.
    if (!HasLiveFruit(cell) && std::ranges::find(state.FruitCells, cell) == state.FruitCells.end()) ScheduleFruitForCell(cell);
    dirty = reachChanged = true;
}

bool RoomPlantGrowth::RemoveWitheringForCell(int cell) {
    const auto found = std::ranges::find(state.WitheringCells, cell);
    if (found == state.WitheringCells.end()) return false;
    // The time goes first, because erasing the cell makes the iterator unusable for finding its
    // position.
    state.WitherElapsedSeconds.erase(state.WitherElapsedSeconds.begin() + (found - state.WitheringCells.begin()));
    state.WitheringCells.erase(found);
    return true;
}

void RoomPlantGrowth::TickWithering(float deltaTime) {
    const bool withering = !state.WitheringCells.empty(), recovering = IsDroughtRecoveryActive() && HasPlant(), drought = IsDroughtActive() && HasPlant();
    if (!withering && !drought && !recovering) return;
    // Time is gathered until the countdown runs out, so redrawing and the searches don't happen
    // each frame. Recovery lasts seconds rather than minutes by default and gets the shorter
    // interval of 0.1.
    witherCountdown -= deltaTime;
    decayTime += std::max(deltaTime, 0.0f);
    if (witherCountdown > 0) return;
    witherCountdown = recovering ? 0.1f : std::max(profile ? profile->WitherVisualRefreshInterval : 1, 0.1f);
    const float elapsed = std::exchange(decayTime, 0.0f);
    // Before the drawing and the removals, so that both see the new times.
    AddActiveDecayTime(elapsed);
    Show();
    RefreshRoomPlantVisual();
    // One cell a refresh, so a cut-off branch crumbles bit by bit instead of vanishing at once.
    if (const int ready = withering ? FarthestReadyDetachedCell() : -1; ready >= 0) RemoveSingleCell(ready, false);
    if (waterSource.get() == this && state.DroughtActive) ProcessDroughtRemoval(elapsed);
}

void RoomPlantGrowth::AddActiveDecayTime(float elapsed) {
    if (elapsed <= 0) return;
    for (float& passed : state.WitherElapsedSeconds) passed += elapsed;
    dirty |= !state.WitherElapsedSeconds.empty();
    // Past this point only the plant that is its own source goes on, so a drought shared by
    // several rooms is counted once.
    if (waterSource.get() != this) return;
    if (state.DroughtActive) {
        state.DroughtElapsedSeconds += elapsed;
        dirty = true;
    } else if (Recovers()) {
        state.DroughtRecoveryRemainingSeconds = std::max(state.DroughtRecoveryRemainingSeconds - elapsed, 0.0f);
        dirty = true;
        if (Recovers()) return;
        state.DroughtRecoveryRemainingSeconds = state.DroughtElapsedSeconds = state.DroughtRecoveryStartProgress = 0;
        // Leaves a short pause between turning green and the next growth step.
        state.TimeUntilNextStep = std::max(state.TimeUntilNextStep, 0.25f);
    }
}

// Branches fall off from their ends.
int RoomPlantGrowth::FarthestReadyDetachedCell() const {
    // Fully brown, then held for a while; the sum is rounded up to whole seconds, so 12.3 means
    // 13.
    const float hold = profile ? profile->DetachedTurnBrownSeconds + profile->DetachedBrownHoldSeconds : 20;
    int farthest = -1, found = -1;
    for (size_t i = 0; i < state.WitheringCells.size(); ++i) {
        if (!Grown(state.WitheringCells[i]) || state.WitherElapsedSeconds[i] < std::max(std::ceil(hold), 1.0f)) continue;
        int depth = 0;
        // Counts the steps up to the root of the branch. The limit ends the walk even if parents
        // form a ring.
        for (int at = cells[static_cast<size_t>(state.WitheringCells[i])].parent; Grown(at) && depth < layout.CellCount(); at = cells[static_cast<size_t>(at)].parent) ++depth;
        if (depth <= farthest) continue;
        farthest = depth;
        found = state.WitheringCells[i];
    }
    return found;
}

void RoomPlantGrowth::NormalizeWitheringState() {
    std::vector<int>& withering = state.WitheringCells;
    state.WitherElapsedSeconds.resize(withering.size(), 0);
    // Runs backwards, so an erasure doesn't move the entries still to be checked. Of duplicates
    // the last stays: 4, 7, 4 becomes 7, 4.
    for (size_t i = withering.size(); i-- > 0;) {
        const auto later = withering.begin() + static_cast<ptrdiff_t>(i) + 1;
        if (Grown(withering[i]) && std::find(later, withering.end(), withering[i]) == withering.end()) continue;
        withering.erase(later - 1);
        state.WitherElapsedSeconds.erase(state.WitherElapsedSeconds.begin() + static_cast<ptrdiff_t>(i));
        dirty = true;
    }
    auto positive = [](float value) { return value >= 0 && std::isfinite(value) ? value : 0; };   // nor what is no number
    state.DroughtElapsedSeconds = positive(state.DroughtElapsedSeconds);
    state.DroughtCutCountdown = positive(state.DroughtCutCountdown);
    // The limits can have changed since the state was saved, so a longer remainder is cut to the
    // present one.
    state.DroughtRecoveryRemainingSeconds = std::min(positive(state.DroughtRecoveryRemainingSeconds), RecoverySeconds());
    state.DroughtRecoveryStartProgress = std::min(positive(state.DroughtRecoveryStartProgress), 1.0f);
}

// --- How it looks

float RoomPlantGrowth::GetWitherProgress(int cell) const {
    // Scorching comes before withering, and withering before the drought. GetWitherTargetColor
    // asks in the same order; if the two differed, a cell would fade towards the wrong colour.
    if (const auto burning = scorch.find(cell); burning != scorch.end()) return burning->second;
    const auto found = std::ranges::find(state.WitheringCells, cell);
    if (found != state.WitheringCells.end()) {
        const float seconds = profile ? profile->DetachedTurnBrownSeconds : 10;
        return Part(state.WitherElapsedSeconds[static_cast<size_t>(found - state.WitheringCells.begin())], std::max(seconds, 1.0f));
    }
    // A watered cell in any room takes its darkness from the source, so joined rooms darken
    // together.
    return waterSource && Hydrated(cell) ? waterSource->GetRoomPlantWitherProgress() : 0;
}

Color RoomPlantGrowth::GetWitherTargetColor(int cell) const {
    if (scorch.contains(cell)) return {0.16f, 0.075f, 0.025f, 1};
    if (std::ranges::find(state.WitheringCells, cell) != state.WitheringCells.end()) return profile ? profile->WitherColor : Color(0.35f, 0.18f, 0.07f, 1);
    return waterSource && waterSource->profile ? waterSource->profile->DroughtColor : Color(0.025f, 0.02f, 0.015f, 1);
}

// The lush one darkens halfway; the withered one takes its place and brightens.
void RoomPlantGrowth::RefreshRoomPlantVisual() {
    if (!lushPlant || !witheredPlant || !profile) return;
    const float darkness = HasRootSeed() ? GetRoomPlantWitherProgress() : 0;
    // The tint is 0 at both ends and 0.5 in the middle: darkness 0.25 and 0.75 both give 0.25.
    // Both pictures are equally dark at the swap. Mixing starts from the stored colour, so
    // repeated calls don't add up.
    for (const auto& [picture, color] : pottedColors) picture->color = Lerp(color, profile->DroughtColor, (1 - std::abs(2 * darkness - 1)) * 0.5f);
    lushPlant->SetActive(darkness < 0.5f);
    witheredPlant->SetActive(darkness >= 0.5f);
}

void RoomPlantGrowth::RefreshWaterObjects() {
    if (!IsWaterRoot() || !room || !profile) return;
    const bool show = !paused && ActiveAndEnabled() && HasRootSeed();
    const Vector3 seed = GetCellCenter(GetSeedCellIndex());
    // Gauge and trigger are made at the first call that needs them and only updated after that, so
    // this can be called after any change.
    if (!gauge) {
        Ref<Object> made = Object::Create("PlantWaterIndicator", room->object);
        made->SetLocalPosition(seed + Vector3(profile->WaterIndicatorLocalOffset.x, profile->WaterIndicatorLocalOffset.y));
        made->SetLocalScale(std::max(profile->WaterIndicatorScale, 0.1f));
        gauge = made->Add<PlantWaterIndicator>();
        const std::string& layer = profile->WaterIndicatorSortingLayerName.empty() ? profile->SortingLayerName : profile->WaterIndicatorSortingLayerName;
        gauge->Initialize(profile, layer, profile->WaterIndicatorSortingOrder);
    }
    if (!waterTrigger) {
        Ref<Object> made = Object::Create("PlantWaterInteractionProxy", room->object);
        // Starts switched off; the end of the method turns it on only while the plant is shown and
        // has room for water.
        made->SetActive(false);
        made->SetLocalPosition(seed);
        waterTrigger = made->Add<PlantWaterInteractable>();
        waterTrigger->Initialize(this);
    }
    gauge->object->SetActive(show);
    gauge->SetFill(WaterNormalized());
    waterTrigger->object->SetActive(show && NeedsWater());
    RefreshRoomPlantVisual();
}
