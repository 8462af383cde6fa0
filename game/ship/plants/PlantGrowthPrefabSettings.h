#pragma once

#include <string>

#include "engine/math/Color.h"
#include "engine/math/Vector.h"
#include "engine/object/Component.h"

class EfektRozw;
class Object;
class Texture;

// How one kind of plant grows, looks, drinks and bears fruit. It stands on the template that a room's
// RoomPlantGrowthSettings::PlantPrefab names. Times are seconds in which the plant is watched; fruit ripens by the clock.
class PlantGrowthPrefabSettings : public Component {
public:
    // --- Looks
    Ref<Object> VisualRoot;                       // template of what grows on each cell
    bool UseVisualRootOnNodes = true;             // else a picture of NodeTexture does
    ::Color Color{0.2f, 0.85f, 0.25f, 1};
    float CellScale = 0.6f, Jitter = 0.12f;       // parts of a cell
    float ScaleJitter = 0.15f, RotationJitter = 20;   // a part of its size; degrees
    float CeilingHeight = 0;                      // world units at the top of each room that it leaves free
    int VisualSeed = 173;
    std::string SortingLayerName = "Default";
    int SortingOrder = 5;
    bool GenerateStems = true;
    Ref<Texture> StemTexture, NodeTexture;
    ::Color StemTint, NodeTint;
    float StemWidth = 0.22f, NodeSize = 0.85f;    // parts of a cell's smaller side
    float CurveAmount = 0.12f;                    // how far a stem bends, in cells
    int CurveSegments = 2;
    Ref<Texture> LeafTexture;                     // a leaf and a flower side by side, that grow along the stems
    float LeafSize = 0.6f;                        // part of a cell's smaller side
    float CutRadiusInCells = 0.45f;

    // --- Growth
    float SecondsBetweenSteps = 4, InitialDelay = 1;
    float SecondsBetweenLateSteps = 30;           // once it covers enough to spread
    int MaxStepsPerFrame = 1;
    bool UseGrowthBursts = true;                  // some steps in a row, then a pause
    int MinStepsPerBurst = 2, MaxStepsPerBurst = 3;
    float MinBurstPause = 25, MaxBurstPause = 40;
    float LongPauseChance = 0.3f, MinLongPause = 60, MaxLongPause = 90;
    float MinCoverageBeforeSpread = 0.3f, MaxCoverageBeforeSpread = 0.6f;   // parts of a room; each room has its own in between
    float MinSpreadCooldown = 45, MaxSpreadCooldown = 75;
    bool GrowDiagonally = true;                   // wherever it can
    int EdgeGrowthWeight = 5;                     // how much rather it grows along walls, floor and ceiling

    // --- Fruit
    Ref<Object> FruitPrefab;                      // template; none: it bears no fruit
    float MinFruitDelaySeconds = 300, MaxFruitDelaySeconds = 480;
    float FruitCheckIntervalSeconds = 1;
    int MaxFruitSpawnsPerCheck = 4;
    int FruitAmount = 1;
    float FruitScale = 1;
    Vector2 FruitLocalOffset{0, 0.25f};
    float FruitPositionJitter = 0.12f;
    bool CutNodeAfterFruitCollected = false;

    // --- Water
    float MaxWater = 10, InitialWater = 10;
    float WaterPerUse = 2;                        // that a unit of the ship's water gives
    float AutoWaterDistance = 3.5f, AutoWaterInterval = 0.25f;   // from the captain; s from unit to unit
    float WaterLifetimeSeconds = 300;             // in which a full tank empties
    float WaterConsumptionTickInterval = 1;
    float MinimumWaterToGrow = 0.05f, LowWaterGrowthSpeed = 0.15f;   // no growth up to there; the speed just above it

    // --- Withering
    float DetachedTurnBrownSeconds = 10, DetachedBrownHoldSeconds = 10;     // of what was cut off
    float DroughtTurnBlackSeconds = 180, DroughtBlackHoldSeconds = 180;
    float DroughtRecoverySeconds = 3;
    float DroughtCutIntervalSeconds = 1;
    int MaxDroughtCutsPerTick = 1;
    float WitherVisualRefreshInterval = 1;
    ::Color WitherColor{0.35f, 0.18f, 0.07f, 1}, DroughtColor{0.025f, 0.02f, 0.015f, 1};

    // --- The gauge
    Vector2 WaterIndicatorLocalOffset{0, 1.25f};  // from the seed
    float WaterIndicatorScale = 1;
    std::string WaterIndicatorSortingLayerName = "UI_Top";
    int WaterIndicatorSortingOrder = 1000;
    ::Color WaterFullColor{0.25f, 1, 0.45f, 1}, WaterBackgroundColor{0.05f, 0.45f, 0.55f, 0.4f}, WaterEmptyColor{1, 0.12f, 0.08f, 1};
    float EmptyWaterPulseSpeed = 3.5f, EmptyWaterWarningInterval = 3;
    Ref<EfektRozw> EmptyWaterWarningEffectPrefab;
    float WaterReceivePunchStrength = 0.22f, WaterReceivePunchDuration = 0.35f;
    int WaterReceivePunchVibrato = 5;
    Ref<EfektRozw> WaterReceiveEffectPrefab;

    float GetWaterGrowthMultiplier(float waterAmount) const;   // how fast it grows with so much water: 0 to 1
};
