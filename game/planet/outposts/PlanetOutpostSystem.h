#pragma once

#include <vector>

#include "engine/data/Shared.h"
#include "engine/math/Vector.h"
#include "engine/object/Asset.h"
#include "engine/object/Component.h"
#include "game/combat/damage/DeviceDamage.h"

class EfektRozw;
class GeneratorPlanety;
class Place_Manager;
struct PlanetOutpostState;
struct PlanetaData;

// How the outposts of a family of planets are.
class PlanetOutpostSettings : public Asset {
public:
    std::vector<Ref<Object>> Houses;                // templates with a PlanetOutpostHouse
    int HouseCount = 5, MinimumHouseCount = 3;      // with fewer the ground may be worse
    float HouseWidth = 8, MinimumSpacing = 5;       // world units
    int FoundationDepth = 1, FallbackFoundationDepth = 4;   // cells below a house that are filled
    float ActivationRange = 16;                     // world units; nearer captains are attacked
    Vector2 WaveInterval{12, 20};                   // s, from and to
    Cell EnemiesPerWave{2, 3};
    int WavesPerHouse = 3;
    int MaximumLivingEnemies = 10;                  // of all houses together
    Ref<EfektRozw> DestroyEffect;                   // for houses without one of their own
    float TurretRange = 20;                         // world units
    float ShotInterval = 0.9f;                      // s
    DeviceDamage BulletDamage = 1;
};

// The enemy's houses on the planet that is visited: where they stand, and how many they have sent.
class PlanetOutpostSystem : public Component {
public:
    Ref<PlanetOutpostSettings> Settings;
    Ref<GeneratorPlanety> Ground;

    static void Generate(Place_Manager& place);     // when the preset has them and the seed says so

    bool Solid(Cell cell) const;
    bool Supported(const PlanetOutpostState& state) const;   // all of its ground is there
    bool HasCapacity();                             // one more enemy may come
    void Track(Ref<Object> enemy);
    void PlayDestroyEffect(Vector3 position) const;

    void OnEnable();
    void OnDisable();

private:
    void Build(Place_Manager& place);
    void Plan(PlanetaData& record, int seed, int width, int height, int gap);
    void FillFoundation(const PlanetOutpostState& state, PlanetaData& record, int depth);
    void PutUp(const Shared<PlanetOutpostState>& state, int seed);
    bool TryGroundHeight(Vector3 center, float width, float& height) const;
    void WrogZabity(Ref<Object> enemy) { std::erase(alive, enemy); }
    std::vector<Cell> TerrainCells() const;

    std::vector<Ref<Object>> alive;
};
