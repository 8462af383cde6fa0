#pragma once

#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "engine/render/ParticleSystem.h"

class Camera;
class Objekt_Bg;
class Parallaxa_new;

// Stars around the camera, however far it travels. They stand on an endless grid that moves with a layer: who comes back
// finds the same ones.
class CameraStarfield : public Component {
public:
    static constexpr int Order = 110;             // after the camera and the layers have moved
    static constexpr int MaxVisibleStars = 512;

    Ref<ParticleSystem> appearanceSource;         // how a star looks and sorts, and how far behind the layer it lies
    int starCount = 200;                          // in view
    uint32_t pattern = 0xAD;                      // another one: other stars
    float viewportMargin = 0.15f;                 // more than the view, on each axis
    Vector2 sizeRange{0.04f, 0.13f};              // world units
    Color dimColor{0.55f, 0.65f, 0.9f, 0.35f}, brightColor{0.9f, 0.95f, 1, 0.85f};
    Vector2 haze{-2, -2};                         // they come out of it from the first to the second height in the view, -1 to 1

    void Configure(const Ref<ParticleSystem>& source, const Ref<Camera>& camera, const Ref<Object>& layer);   // layer: whose moves they follow
    void ConfigureScreenAppearance(Vector2 pixelRange, int count, Color dim, Color bright);   // sizes in pixels from now on
    void SuppressSegment(const Ref<Objekt_Bg>& segment);   // its own stars go out while this shines
    int VisibleCount() const { return visibleCount; }

    void OnEnable();
    void OnDisable();
    void LateUpdate();

private:
    bool Initialize();
    void MakeSystem();
    Vector2 GetHalfSize() const;
    void KeepStar(const Particle& particle, uint32_t priority);

    struct SegmentState {
        Ref<ParticleSystem> System;
        bool RendererEnabled, WasPlaying;
    };
    std::vector<SegmentState> suppressed;
    Ref<ParticleSystem> stars;
    std::vector<Particle> particles;              // a heap: the one that gives way first on top
    std::vector<uint32_t> priorities;
    float cellSize = 1;
    Vector2 fieldOffset;                          // of the grid
    int visibleCount = 0;
    Ref<Camera> viewCamera, configuredCamera;
    Ref<Parallaxa_new> parallax;
    Ref<Object> movementLayer;
    Vector3 previousLayerPosition;
    float depth = 0;
    bool initialized = false, screenSized = false;
    Vector2 screenPixelRange;
};
