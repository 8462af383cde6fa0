/*
 * Names the fields of the hazard settings for the engine and draws random durations from their
 * ranges.
 */
#include "game/ship/hazards/ShipHazardSettings.h"

#include <algorithm>

#include "engine/audio/SoundClip.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/render/Sprite.h"
#include "game/common/AudioEvent_.h"

DESCRIBE(ShipHazardSettings, DamageInterval, IgnitionDelay, SparkInterval, RepairSeconds, ExtinguishSeconds, FoamProtectionSeconds, ExtinguishedSmokeSeconds, ExtinguisherTurnSpeed,
         FoamConeAngle, FoamWidth, FoamPower, ExtinguisherDistance, InteractionDistance, SpreadSeconds, InteriorIgnitionDelay,
         InteriorSpreadSeconds, RoomPlantIgnitionSeconds, PlantSpreadSeconds, PlantBurnSeconds, FirePositionJitter, MaxCableDamage, CrewDamagePerSecond, CrewDamageInterval, CablePrefab, FirePrefab, ExtinguisherPrefab,
         CableRepairRewardPrefab, CableRepairRewardOffset, Soot, SootHoldSeconds, SootFadeSeconds, SootOpacity, FuelExplosionRadius, FuelExplosionSeconds,
         CarriedFuelIgnitionDistance, FuelExplosionEffect, FireSound, FireVolume, FireExtinguishedSound, RepairSound)

float ShipHazardSettings::Roll(Vector2 range) {
    constexpr float Least = 0.1f;
    // The ends may come in either order: {180, 90} draws from 90 to 180. Each end is raised to 0.1
    // by itself, so {0, 0} gives 0.1 and {0, 2} draws from 0.1 to 2; a timer rolled here never
    // starts at zero.
    return Random::Range(std::max(Least, std::min(range.x, range.y)), std::max(Least, std::max(range.x, range.y)));
}
