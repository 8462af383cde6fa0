#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "game/sky/planet/PlanetBackgroundGround.h"
#include "game/sky/planet/PlanetBackgroundSettings.h"

class GeneratorPlanety;
class KolorystykaPlanet;
class Material;
class Mesh;
class MyFunction;
class Parallaxa;
class Renderer;
class Shader;
class SO_SetPlanety;

// Far hills with cities and mountains behind a planet, in the colours of its sky. It stands beside the planet's generator.
// The same planet, seed and settings give the same scenery.
class PlanetBackgroundGenerator : public Component {
public:
    // Makes all anew. `backdrop`: the sky's layer, whose pace it takes up; may be none. Throws without shader, colours, planet.
    void Generate(const Ref<GeneratorPlanety>& planet, const Ref<KolorystykaPlanet>& colors, int seed, const PlanetBackgroundSettings& settings,
                  const std::vector<PlanetBackgroundBuilding>& buildings, const Ref<Shader>& shader, const Ref<MyFunction>& cameraService, const Ref<Parallaxa>& backdrop);
    void ApplyPresentation(const PlanetBackgroundSettings& settings);   // looks and paces, nothing is made
    void PlayEntrance(const PlanetBackgroundSettings& settings);
    void ClearLayers();

    // How much of the camera's way a layer goes along; 3: the mountains.
    Vector2 GetLayerCameraFollow(const PlanetBackgroundSettings& settings, int index) const;

    bool HasGenerated() const { return !layers.empty(); }
    int GeneratedSeed = 0, BuildingCount = 0;      // of the last time
    std::string Fingerprint;                       // equal ones look the same

    void OnDestroy();

private:
    struct Layer {
        Ref<Object> Root, Content;                 // the second rises into view
        Ref<::Mesh> Mesh;
        Ref<::Material> Material, BuildingMaterial;   // of the ground, of buildings
        Ref<Parallaxa> Parallax;
    };
    Layer MakeLayer(const std::string& name, const Ref<MyFunction>& cameraService, Vector2 follow);
    void BuildMountains(const PlanetBackgroundSettings& settings, const Ref<Shader>& shader, const Ref<MyFunction>& cameraService, int seed);
    void ConfigureMaterial(Material& material, float tint, float brightness, int index, const PlanetBackgroundSettings& settings) const;
    Color GetDistantSkyColor() const;
    Routine AnimateEntrance(float distance, float duration, float stagger);
    static void Release(Layer& layer);
    void AddHash(uint32_t value) { hash = (hash ^ value) * 16777619u; }
    void AddHash(float value);
    void AddHash(const Mesh& mesh, bool withColors);

    std::vector<Layer> layers, mountains;          // mountains: one or none
    std::vector<std::pair<Ref<Renderer>, bool>> originalRenderers;   // the planet's back wall, which gives way, with its switch
    GroundProfile source;
    Ref<KolorystykaPlanet> palette;
    Ref<SO_SetPlanety> atmospherePreset;
    Vector3 cameraOrigin;
    bool cameraOriginCaptured = false;
    Ref<Parallaxa> backdropReference;
    RoutineHandle entranceRoutine;
    uint32_t hash = 0;
};
