#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Asset.h"
#include "engine/object/Object.h"

class AudioEvent_;
class SoundClip;
class Sprite;

// How fires and torn cables behave. Times are seconds, ranges are drawn from evenly.
class ShipHazardSettings : public Asset {
public:
    Vector2 DamageInterval{90, 180};   // between two torn cables
    Vector2 IgnitionDelay{60, 180};    // from a torn cable to a fire
    Vector2 SparkInterval{1, 2};
    float RepairSeconds = 1;
    float ExtinguishSeconds = 1.5f;
    float FoamProtectionSeconds = 30;   // a foamed cell doesn't catch fire
    float ExtinguishedSmokeSeconds = 1.2f;
    float ExtinguisherTurnSpeed = 180;  // degrees a second
    float FoamConeAngle = 14;           // degrees, half of it
    float FoamWidth = 0.6f;             // world units beside the cone
    float FoamPower = 2.5f;             // of ExtinguishSeconds, a second
    float ExtinguisherDistance = 8;     // world units, like the next ones
    float InteractionDistance = 4;      // to a cable
    float SpreadSeconds = 8;
    float InteriorIgnitionDelay = 30;   // a room burns along its edge first
    float InteriorSpreadSeconds = 20;
    float RoomPlantIgnitionSeconds = 15;   // a hot room sets its plant on fire that often
    float PlantSpreadSeconds = 0.45f, PlantBurnSeconds = 1.5f;   // flames run along a plant, and eat a cell of it
    float FirePositionJitter = 0.2f;    // part of a cell
    float FuelExplosionRadius = 6;      // world units
    float FuelExplosionSeconds = 1;     // until it has run so far
    float CarriedFuelIgnitionDistance = 5;   // world units from a flame
    Ref<Object> FuelExplosionEffect;    // template with an EfektRozw
    int MaxCableDamage = 4;             // on the whole ship
    int CrewDamagePerSecond = 1;        // of one touch
    float CrewDamageInterval = 3;
    Ref<Object> CablePrefab, FirePrefab, ExtinguisherPrefab, CableRepairRewardPrefab;   // templates
    Vector2 CableRepairRewardOffset{0, -2};
    Ref<Sprite> Soot;                   // left on the wall where a fire was put out
    float SootHoldSeconds = 10, SootFadeSeconds = 3;
    float SootOpacity = 0.95f;
    Ref<SoundClip> FireSound;           // of a burning room, again and again
    float FireVolume = 0.45f;
    Ref<AudioEvent_> FireExtinguishedSound, RepairSound;

    static float Roll(Vector2 range);   // at least 0.1
};
