#pragma once

#include <array>
#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Random.h"
#include "engine/math/Rect.h"
#include "engine/object/Component.h"

class BacgroundScroller;
class Camera;
class Material;
class Mesh;
class MeshRenderer;
class Objekt_Bg;
class ParticleSystem;
class PlanetNebula;
class ShipRooms;
class SpriteRenderer;

// The ship flies: the flat clouds of the scroller beside it glow, dust drifts past, and rocks cross the view before the
// ship. They are gone while they would cover a room or the captain, and while he fights.
class MyShipSpaceBackdrop : public Component {
public:
    static constexpr int Order = 120;         // after the camera and the background
    static constexpr int DustCount = 40;

    Ref<Material> nebulaMaterial, asteroidMaterial;   // the second with a picture of three by two rocks
    float nebulaBrightness = 0.8f;
    float nebulaScale = 1.3f;                 // times the flat cloud's size
    float foregroundParallax = 0.65f;         // of the nearest rocks
    float asteroidScreenSize = 0.23f;         // of the view's height
    bool showForegroundAsteroids = true;
    float dustSpeed = 0.035f;                 // view widths a second

    bool PlayerInsideShip() const { return playerInsideShip; }
    float ShipClearanceAlpha(Vector3 position, float diameter, float width, float height) const;   // 0: over a room, or him

    void OnEnable();
    void OnDisable();
    void LateUpdate();
    void OnDestroy();

private:
    struct Cloud {
        Ref<Objekt_Bg> Segment;
        Ref<SpriteRenderer> Source;           // the flat one
        Ref<PlanetNebula> Nebula;
        bool WasEnabled;
    };
    struct Rock {
        Ref<MeshRenderer> Renderer;
        Ref<::Mesh> Mesh;
        Vector3 Position;
        float Delay = 0, Age = 0, Lifetime = 0;   // s
        float Diameter = 0, DriftSpeed = 0;
        float Nearness = 0;                   // 0 to 1
        float CoverageAlpha = 1;
        Color Palette, TargetPalette;
        float PaletteBlend = 0, TargetPaletteBlend = 0;
    };
    struct Sight {                            // the plane of the ship, as it is seen
        float depth, width, height;
        Vector3 low;                          // its lower left corner
    };
    void RefreshClouds();
    void AddCloud(const Ref<Objekt_Bg>& segment);
    void RefreshAsteroidPalettes();
    Color ResolveAsteroidPalette(Vector3 position, bool& found) const;
    void UpdateShipBounds();
    void UpdateDust(const Sight& sight);
    bool MakeDust();
    void UpdateRock(int index, const Sight& sight, Vector3 cameraDelta, Vector3 parentDelta, bool jumped);
    void MakeRock(int index);
    void Show(int index, const Sight& sight);

    std::vector<Cloud> clouds;
    std::array<Rock, 6> rocks;
    std::vector<Rect> roomScreenBounds;       // what no rock covers, in the viewport
    bool playerInsideShip = false;
    Ref<ParticleSystem> dust;
    Vector2 dustOffset;                       // of the grid
    float dustCellSize = 1, dustWorldSpeed = 0, dustWorldSize = 0;
    Vector3 previousDustLayer;
    bool dustPositioned = false;
    Ref<BacgroundScroller> scroller;
    Ref<Camera> view;
    Vector3 previousCamera, previousParent;
    bool tracking = false;                    // the two are known
    double nextScan = 0;
    SeededRandom random{731};
};
