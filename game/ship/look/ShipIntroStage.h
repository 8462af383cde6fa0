#pragma once

#include <vector>

#include "engine/math/Rect.h"
#include "engine/math/Vector.h"
#include "engine/object/Asset.h"
#include "engine/object/Component.h"
#include "engine/render/Lighting.h"

class Camera;
class CameraStarfield;
class Material;
class Mesh;
class ParticleSystem;

// What the stage of the ship's miniature is made of ("ShipIntro/Atmosphere").
class ShipIntroAtmosphere : public Asset {
public:
    Ref<Material> Nebula;
    Ref<Material> Asteroids;        // six rocks on one texture, three in a row
    Ref<Material> Particles;        // stars and streaks
    Ref<Material> HullLit;          // of the ship, where lights shine on it
    Ref<Material> GradientHalo;
    Ref<::LightingProfile> LightingProfile;
    Ref<Object> ExampleShip;        // template: for a stage that stands alone in a scene
};

// The ship's miniature in flight: clouds, stars, asteroids and streaks pass by. All of it lies on a layer that only its own
// camera draws, and it moves in real time.
class ShipIntroStage : public Component {
public:
    static constexpr int Order = 95;   // before the stars

    void Initialize(const Ref<Object>& illustration, const Ref<ShipIntroAtmosphere>& atmosphere, bool lighting);
    void ToggleDistance() { closeUp = !closeUp; }
    bool CloseUp() const { return closeUp; }
    const Ref<Camera>& ViewCamera() const { return camera; }
    void RestoreLighting();            // of the game, as it was before the stage

    void LateUpdate();
    void OnDisable() { RestoreLighting(); }
    void OnDestroy();

private:
    struct Rock {
        Ref<Object> Transform;
        Vector2 UV;                    // where it begins across the view, and its height in it
        float Speed = 0, Diameter = 0, Phase = 0;
    };
    struct Cloud {
        Ref<Object> nebula, halo;
        Vector2 position, size;        // of half the view
    };
    Ref<Object> Child(const std::string& name);
    void CreateCamera();
    void CreateCloud(int i);
    Ref<Object> CreateWorld(const std::string& name, const char* picture, int order);
    Ref<Object> CreateHalo(int i);
    Ref<ParticleSystem> NewParticles(const std::string& name, int limit, int order);
    void CreateStars();
    void CreateDust();
    void CreateRock(int i);
    void BindLighting();
    void AddLight(const std::string& name, Vector2 position, float size, Color color);
    void SetFraming(bool immediate);
    void Tick(float seconds);
    void UpdateDust(float halfWidth, float halfHeight);

    std::vector<Rock> rocks;
    std::vector<Cloud> clouds;
    Ref<Object> worldBelow, worldBehind;
    std::vector<Ref<Mesh>> meshes;
    Ref<CameraStarfield> stars;
    Ref<Object> starLayer, model;
    std::vector<Ref<Object>> flames;
    Ref<ParticleSystem> dust;
    Ref<Camera> camera;
    Ref<ShipIntroAtmosphere> settings;
    Bounds modelBounds;
    Vector3 modelCenter;               // where it rests
    float clock = 0, farSize = 1, zoom = 1;
    bool closeUp = false, initialized = false;

    Ref<LightingManager> manager;      // bound to the stage, and what it had before
    std::vector<LightingManager::Slot> originalCameras;
    Ref<LightingProfile> originalProfile;
};
