/*
 * Holds process-wide switches and the values that go with some of them; being static, they outlive
 * a planet and keep what was last written until Reset restores the initial state.
 */
#pragma once

#include "game/planet/SO_SetPlanety.h"

// What developers force upon the next planet.
struct PlanetGenerationDebugOverrides {
    static inline bool ForceShape = false;
    static inline SO_SetPlanety::TypPlanety ForcedShape = SO_SetPlanety::TypPlanety::Okragla;
    static inline bool ForceRadius = false;
    static inline int ForcedRadius = 20;      // world units
    static inline bool ForceFountain = false;

    static void Reset() {
        ForceShape = ForceRadius = ForceFountain = false;
        ForcedShape = SO_SetPlanety::TypPlanety::Okragla;
        ForcedRadius = 20;
    }
};
