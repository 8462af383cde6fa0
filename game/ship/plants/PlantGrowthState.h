#pragma once

#include <cstdint>
#include <vector>

enum class PlantGrowthPhase : int { Empty = 0, GrowingInterior = 1, InteriorFull = 2 };   // saved

// What a room's plant keeps. Lists of one length belong together.
struct PlantGrowthState {
    std::vector<int> OccupiedCells;          // in the order in which they grew
    std::vector<int> ParentCells;            // the cell that each grew from; -1: none
    PlantGrowthPhase Phase = PlantGrowthPhase::Empty;
    uint32_t RandomState = 0;                // 0: not begun
    float TimeUntilNextStep = 0;             // s of growth
    int StepsRemainingInBurst = 0;
    float SpreadCooldownRemaining = 0;       // s of growth
    std::vector<int> FruitCells, FruitReadyAtUnix;
    float WaterAmount = 0;                   // from here on up to the withering cells: of a room with a seed
    bool DroughtActive = false;
    float DroughtElapsedSeconds = 0, DroughtCutCountdown = 0;
    float DroughtRecoveryRemainingSeconds = 0, DroughtRecoveryStartProgress = 0;
    std::vector<int> WitheringCells;         // that no water reaches
    std::vector<float> WitherElapsedSeconds;
};
