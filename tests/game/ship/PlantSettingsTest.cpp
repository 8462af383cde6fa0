/*
 * Pins the curve from water amount to growth multiplier on a bare object whose settings are left
 * as they come.
 */
#include <gtest/gtest.h>

#include <cmath>

#include "engine/object/Object.h"
#include "game/ship/plants/PlantGrowthPrefabSettings.h"
#include "tests/support/Play.h"

TEST(PlantSettings, APlantGrowsFasterTheMoreWaterItHas) {
    Play play;
    Ref<PlantGrowthPrefabSettings> vine = Object::Create("Vine")->Add<PlantGrowthPrefabSettings>();
    EXPECT_EQ(vine->GetWaterGrowthMultiplier(0.05f), 0);
    EXPECT_NEAR(vine->GetWaterGrowthMultiplier(0.0501f), 0.15f, 0.001f);
    // 5.025 lies midway between 0.05 and 10, so a straight ramp gives (0.15 + 1) / 2 = 0.575.
    EXPECT_NEAR(vine->GetWaterGrowthMultiplier(5.025f), 0.575f, 0.001f);
    EXPECT_FLOAT_EQ(vine->GetWaterGrowthMultiplier(10), 1);
    EXPECT_FLOAT_EQ(vine->GetWaterGrowthMultiplier(50), 1);
    EXPECT_EQ(vine->GetWaterGrowthMultiplier(std::nanf("")), 0);
}
