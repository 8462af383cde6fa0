#pragma once

#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Rect.h"
#include "engine/object/Component.h"
#include "engine/physics/Layers.h"

// Looks along its object's forward axis (z, away from the viewer). The world's camera is a perspective one at negative
// z, looks at the plane z = 0 and zooms by moving along z.
class Camera : public Component {
public:
    enum class Kind : uint8_t { Perspective, Orthographic };
    enum class Clear : uint8_t { Color, DepthOnly, Nothing };

    Kind kind = Kind::Perspective;
    float fieldOfView = 40.6f;   // vertical, degrees
    float halfHeight = 5;        // world units shown above the middle, when orthographic
    float nearDistance = 0.3f, farDistance = 1000;
    int depth = 0;               // lower ones are drawn first
    LayerMask layers = LayerMask::All();   // of objects that it draws
    LayerMask layersLeftByOthers;          // of these, it draws only what no other enabled camera draws
    bool darkened = true;        // lit things show the darkness; off for interfaces
    Clear clear = Clear::Color;
    Color background{0.07f, 0.05f, 0.2f, 1};
    float aspect = 0;            // 0: the screen's

    static Ref<Camera> Main();                  // enabled, on an object tagged "MainCamera"; none without one
    static std::vector<Ref<Camera>> All();      // enabled ones by depth

    static void Collect(std::vector<Camera*>& byDepth);   // the renderer's side: All, without an allocation

    float Aspect() const;
    // Half the height shown at the plane z = 0 (perspective) or at any depth (orthographic), in world units.
    float ShownHalfHeight() const;
    void ShowHalfHeight(float worldUnits);       // by moving along z, or by its half height
    Vector2 ShownSize() const;                   // full width and height at the plane z = 0
    Rect ShownRect() const;                      // of the plane z = 0

    // Viewport: 0 to 1 across the view, z the distance in front (0 or less: behind). Screen: pixels, origin lower left.
    Vector3 WorldToViewport(Vector3 world) const;
    Vector3 ViewportToWorld(Vector3 viewport) const;   // z: distance in front
    Vector3 WorldToScreen(Vector3 world) const;
    Vector3 ScreenToWorld(Vector3 screen) const;
    Vector3 ScreenToPlane(Vector2 screen, float z = 0) const;   // where the line of sight meets the plane

    void OnEnable();
    void OnDisable();
};
