#pragma once

#include <vector>

#include "engine/math/Spline.h"
#include "engine/render/Renderer.h"

class Sprite;

// A closed shape through points that may be moved at any time: filled, with a line around it. An OutlineCollider on the
// same object follows it.
class OutlineShape : public Renderer {
public:
    std::vector<Vector3> points;      // in the object's space
    bool smooth = true;               // corners are rounded
    int steps = 6;                    // pieces of line between two points when smooth
    Color fill, line{0.14f, 0.1f, 0.24f, 1};
    Ref<Texture> fillTexture;         // repeated, one for each `textureSize`
    float textureSize = 4;            // world units
    float lineWidth = 0.08f;

    void SetPoint(size_t index, Vector3 position);
    void Changed() { built = false; }

    Bounds LocalBounds() override;
    void Draw(DrawList& list) override;
    void OnEnable();

private:
    void Build();
    bool built = false;
    Bounds bounds;
    std::vector<Vertex> inside, around;
    std::vector<uint32_t> insideTriangles, aroundTriangles;
};

// Cuts a polygon without crossings into triangles, whichever way round it goes.
void Triangulate(const std::vector<Vector3>& polygon, std::vector<uint32_t>& triangles);
