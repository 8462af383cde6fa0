/*
 * Lists the settings of a plant for the engine and turns its amount of water into a speed of
 * growth.
 */
#include "game/ship/plants/PlantGrowthPrefabSettings.h"

#include <algorithm>

#include "engine/object/Describe.h"
#include "engine/render/Texture.h"
#include "game/effects/EfektRozw.h"

DESCRIBE(PlantGrowthPrefabSettings, VisualRoot, UseVisualRootOnNodes, Color, CellScale, Jitter, ScaleJitter, RotationJitter, CeilingHeight, VisualSeed, SortingLayerName, SortingOrder,
         GenerateStems, StemTexture, NodeTexture, StemTint, NodeTint, StemWidth, NodeSize, CurveAmount, LeafTexture, LeafSize, CurveSegments, CutRadiusInCells, SecondsBetweenSteps, InitialDelay,
         SecondsBetweenLateSteps, MaxStepsPerFrame, UseGrowthBursts, MinStepsPerBurst, MaxStepsPerBurst, MinBurstPause, MaxBurstPause, LongPauseChance, MinLongPause, MaxLongPause,
         MinCoverageBeforeSpread, MaxCoverageBeforeSpread, MinSpreadCooldown, MaxSpreadCooldown, GrowDiagonally, EdgeGrowthWeight, FruitPrefab, MinFruitDelaySeconds,
         MaxFruitDelaySeconds, FruitCheckIntervalSeconds, MaxFruitSpawnsPerCheck, FruitAmount, FruitScale, FruitLocalOffset, FruitPositionJitter, CutNodeAfterFruitCollected,
         MaxWater, InitialWater, WaterPerUse, AutoWaterDistance, AutoWaterInterval, WaterLifetimeSeconds, WaterConsumptionTickInterval, MinimumWaterToGrow, LowWaterGrowthSpeed,
         DetachedTurnBrownSeconds, DetachedBrownHoldSeconds, DroughtTurnBlackSeconds, DroughtBlackHoldSeconds, DroughtRecoverySeconds, DroughtCutIntervalSeconds,
         MaxDroughtCutsPerTick, WitherVisualRefreshInterval, WitherColor, DroughtColor, WaterIndicatorLocalOffset, WaterIndicatorScale, WaterIndicatorSortingLayerName,
         WaterIndicatorSortingOrder, WaterFullColor, WaterBackgroundColor, WaterEmptyColor, EmptyWaterPulseSpeed, EmptyWaterWarningInterval, EmptyWaterWarningEffectPrefab,
         WaterReceivePunchStrength, WaterReceivePunchDuration, WaterReceivePunchVibrato, WaterReceiveEffectPrefab)

float PlantGrowthPrefabSettings::GetWaterGrowthMultiplier(float waterAmount) const {
    // Puts odd settings right first: most stays at least 0.01 above least, so the division below
    // is not by zero, and low is at least 0.02, so a plant with a little water does not stand
    // still.
    const float least = std::max(MinimumWaterToGrow, 0.0f), most = std::max(MaxWater, least + 0.01f), low = std::clamp(LowWaterGrowthSpeed, 0.02f, 1.0f);
    // The form with ! matters: a comparison with NaN is false, so a plain <= would let it through.
    if (!(waterAmount > least)) return 0;   // nor with what is no number
    // More water than the tank holds counts as a full one.
    const float t = std::min((waterAmount - least) / (most - least), 1.0f);
    // A smooth step from low to 1, flat at both ends. With the default settings, 5.025 of water
    // gives t = 0.5 and a speed of 0.15 + 0.85 * 0.5 = 0.575.
    return low + (1 - low) * t * t * (3 - 2 * t);
}
