#pragma once

#include <array>
#include <climits>
#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Vector.h"
#include "engine/object/Component.h"

class BacgroundScroller;
class Camera;
class Material;
class Mesh;
class MeshRenderer;
class UI_Space;

// Rocks before the map, ten to an area at three depths. They slide past faster than the map does, and take their colour
// from the nearest cloud.
class MapForegroundAsteroids : public Component {
public:
    static constexpr int Order = 120;        // after the camera and the background

    Ref<UI_Space> map;
    Ref<Material> asteroidMaterial;          // with a picture of three by two rocks
    Ref<BacgroundScroller> paletteSource;    // whose pieces carry the clouds
    Color tint{0.8f, 0.8f, 0.8f, 0.9f};
    float driftSpeed = 1;

    void LateUpdate();
    void OnDisable() { HideBands(); }
    void OnDestroy();

private:
    static constexpr int Depths = 3;
    struct Band {
        Ref<::Mesh> Mesh;
        Ref<MeshRenderer> Renderer;
    };
    struct Zone {                            // one of the three areas around the camera
        int Id = INT_MIN;
        std::array<Band, Depths> Bands;
        Color Palette, TargetPalette;
        bool HasPalette = false;
    };
    struct View {                            // what all rocks of a frame need
        Vector3 cameraDelta;                 // from the area's middle
        float referenceWidth, uiWidth, uiHeight;
    };
    bool Initialize();
    void AssignZone(Zone& zone, int id);
    void RefreshPalette(Zone& zone) const;
    void UpdateBand(const Zone& zone, int depth, const View& seen) const;
    void HideBands();
    void FindIcons(int area);
    float Clearness(Vector2 place, float radius) const;      // 0: a rock there would hide an icon
    Vector3 ProjectCameraRelative(Vector3 relative) const;   // to the viewport; z: how far in front

    std::array<Zone, 3> zones;
    std::vector<Vector3> icons;              // of the area that is drawn: place in the view, and radius in parts of its height
    Ref<Camera> view;
    Ref<Object> renderRoot;
    float referenceHeight = 0;               // of the map in view, world units
    float age = 0;
    double nextPaletteTime = 0;
};
