#pragma once

#include <span>
#include <vector>

#include "engine/math/Curve.h"
#include "engine/render/Gradient.h"
#include "engine/render/Renderer.h"

// The look of a band along points: lines and trails.
struct Ribbon {
    enum class TextureMode : uint8_t { Stretched, Repeated };

    float startWidth = 0.1f, endWidth = 0.1f, widthMultiplier = 1;   // world units
    Curve width;                  // along the way from 0 to 1, instead of the two widths when it has keys
    Gradient gradient;
    int capVertices = 0, cornerVertices = 0;   // more make ends and corners rounder
    TextureMode textureMode = TextureMode::Stretched;   // once over the whole length, or once for each unit
    float textureScale = 1;       // more often, by this factor

    float WidthAt(float way) const;
    void Build(std::span<const Vector3> points, bool closed, Vector3 viewDirection, std::vector<Vertex>& vertices,
               std::vector<uint32_t>& triangles) const;
};

// A line through points.
class LineRenderer : public Renderer {
public:
    std::vector<Vector3> points;
    bool worldSpace = true;       // the points' space: the world's, or the object's own
    bool closed = false;
    Ribbon look;

    void SetPoint(size_t index, Vector3 position) { points.at(index) = position; }
    void SetColors(Color start, Color end) { look.gradient = Gradient(start, end); }
    void TakeLookOf(const LineRenderer& other);   // all but its points

    Bounds LocalBounds() override;
    Bounds WorldBounds() override;
    void Draw(DrawList& list) override;

private:
    Bounds Around() const;        // in the points' space
    std::vector<Vertex> vertices;
    std::vector<uint32_t> triangles;
};

// A band that its object draws behind itself.
class TrailRenderer : public Renderer {
public:
    static constexpr int Order = 9500;   // after everything has moved
    float seconds = 1;            // how long a piece of it stays
    float shortestStep = 0.1f;    // world units between its points
    bool emitting = true;
    Ribbon look;

    void Clear();
    size_t PointCount() const { return points.size(); }

    Bounds LocalBounds() override;
    Bounds WorldBounds() override;
    void Draw(DrawList& list) override;
    void OnEnable();
    void LateUpdate();

private:
    std::vector<Vector3> points;  // the newest one last; it follows the object
    std::vector<double> born;
    bool wasEmitting = false;
    std::vector<Vertex> vertices;
    std::vector<uint32_t> triangles;
};
