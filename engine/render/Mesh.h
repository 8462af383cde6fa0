#pragma once

#include <cstdint>
#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Rect.h"
#include "engine/object/Asset.h"

struct Vertex {
    Vector3 position;
    Vector2 uv;
    Color32 color;
    Vector2 extra;   // a second pair of values for shaders
};

// Triangles in space. Write to its lists, then call Changed.
class Mesh : public Asset {
public:
    std::vector<Vertex> vertices;
    std::vector<uint32_t> triangles;   // three corners each, drawn in this order; both faces show

    struct Part {
        uint32_t first = 0, count = 0;   // of `triangles`, drawn with the renderer's material of the same place
    };
    std::vector<Part> parts;           // none: all is one part

    static Ref<Mesh> Make(const std::string& name = "");   // free it with Discard
    ~Mesh() override;

    void Clear();
    void Quad(Rect area, Rect uv = {0, 0, 1, 1}, Color32 color = {});
    void Changed(bool withBounds = true) {
        ++version;
        if (withBounds) RecomputeBounds();
    }
    void RecomputeBounds();
    Bounds bounds;                     // set by hand for meshes that their shader moves

    // --- The renderer's side
    struct Device {
        uint32_t vertices = 0, triangles = 0, array = 0;
        int version = -1, sent = -1;
    };
    Device& OnDevice() const { return device; }
    int Version() const { return version; }

private:
    int version = 0;
    mutable Device device;
};
