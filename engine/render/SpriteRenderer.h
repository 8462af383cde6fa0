#pragma once

#include <vector>

#include "engine/render/Renderer.h"

class Sprite;

// Shows a sprite. Sliced and tiled ones have a size of their own, apart from the object's scale.
class SpriteRenderer : public Renderer {
public:
    enum class Mode : uint8_t { Simple, Sliced, Tiled };

    Ref<Sprite> sprite;
    Color color;
    bool flipX = false, flipY = false;
    Mode mode = Mode::Simple;
    Vector2 size{1, 1};           // world units before the scale; sliced and tiled only

    Bounds LocalBounds() override;
    void Draw(DrawList& list) override;

private:
    struct Shown {                // what the corners were made for
        const Sprite* sprite = nullptr;
        Mode mode = Mode::Simple;
        bool flipX = false, flipY = false;
        Vector2 size;
        bool operator==(const Shown&) const = default;
    } shown;
    Vertex corners[4];
    std::vector<Vertex> vertices;      // sliced and tiled
    std::vector<uint32_t> triangles;
};

// The corners of a sprite drawn over an area: simple (4 of them), sliced with fixed borders, or tiled. Also for canvases.
struct SpriteShape {
    static void Simple(const Sprite& sprite, Rect area, Vertex* fourCorners);   // triangles: QuadTriangles
    static void Sliced(const Sprite& sprite, Rect area, std::vector<Vertex>& vertices, std::vector<uint32_t>& triangles,
                       float unitsPerPixel, bool withMiddle = true);
    static void Tiled(const Sprite& sprite, Rect area, std::vector<Vertex>& vertices, std::vector<uint32_t>& triangles,
                      float unitsPerPixel);
    static const uint32_t QuadTriangles[6];
};

// Its sprite cuts what asks for it with `masking`.
class SpriteMask : public Renderer {
public:
    SpriteMask() { isMask = true; }
    Ref<Sprite> sprite;           // none: what the object's other renderer shows, a tilemap for one, forced off or not

    Bounds LocalBounds() override;
    void Draw(DrawList& list) override;

private:
    Vertex corners[4];
};
