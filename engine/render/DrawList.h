#pragma once

#include <cstdint>
#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Matrix.h"
#include "engine/math/Rect.h"
#include "engine/render/Mesh.h"
#include "engine/render/SortingLayer.h"

class Material;
class ShaderValues;
class Sight;
class SortingGroup;
class Texture;

// How a surface takes part in the picture beyond its texture and colour.
struct Look {
    Color32 overlay{0, 0, 0, 0};          // laid over it, alpha is the strength
    uint8_t saturation = 128;             // 128 is normal
    uint8_t brightness = 128;
    uint8_t lit = 0;                      // 255: as dark or bright as the place it stands in
    uint8_t additive = 0;                 // 255: light that is added to what is behind
    bool operator==(const Look&) const = default;
};

// Whether sprite masks cut it.
enum class Masking : uint8_t { Ignored, ShownInside, ShownOutside };

// One thing to draw, whoever draws it. Whatever it points to must stay until the frame is drawn.
struct DrawItem {
    const Vertex* vertices = nullptr;     // in the space of `matrix`
    const uint32_t* triangles = nullptr;  // three corners each
    uint32_t vertexCount = 0, triangleCount = 0;   // triangleCount: numbers in `triangles`
    const Mesh* mesh = nullptr;           // set: vertices and triangles are (part of) this mesh; large ones stay on the graphics card
    const Matrix* matrix = nullptr;       // to the world, or to the screen for overlays; none: there already
    const Texture* texture = nullptr;     // none: the material's, else white
    const Material* material = nullptr;   // none: the plain one
    const ShaderValues* values = nullptr; // the renderer's own
    Color color;                          // times the vertices' colours
    Look look;
    int clip = -1;                        // from DrawList::AddClip
    Masking masking = Masking::Ignored;
    // Shapes that cut others: draw the shape with maskStep 1, then what it cuts with a maskLevel one higher, then the
    // shape again with -1. Masks nest.
    static constexpr int8_t WorldMask = 2;   // the shape of a sprite mask
    int8_t maskStep = 0;
    uint8_t maskLevel = 0;

    // Its place: layer, order, then the farther first, then the id. Equal ones keep the order in which they were added.
    int layer = 0, order = 0;
    float distance = 0;                   // along the view axis
    int id = 0;
    const SortingGroup* group = nullptr;

    void Show(const Mesh& whole, size_t part = 0);
    void Show(const std::vector<Vertex>& corners, const std::vector<uint32_t>& threeEach) {
        vertices = corners.data();
        vertexCount = static_cast<uint32_t>(corners.size());
        triangles = threeEach.data();
        triangleCount = static_cast<uint32_t>(threeEach.size());
    }
};

// Everything that one camera or canvas draws.
class DrawList {
public:
    // A new item, good until the next one is added.
    DrawItem& Add() { return items.emplace_back(); }
    // Cuts to a rectangle in the list's space (the world's for cameras, pixels for overlays) that stands upright there.
    int AddClip(Rect area, float depth = 0) {   // depth: z of the plane it lies in
        clips.push_back({area, depth});
        return static_cast<int>(clips.size()) - 1;
    }
    struct ClipArea {
        Rect area;
        float depth;
    };
    const ClipArea& Clip(int index) const { return clips[static_cast<size_t>(index)]; }
    void Clear() {
        items.clear();
        clips.clear();
    }

    Vector3 eye, forward{0, 0, 1};        // of the view, for what turns towards it
    const Sight* sight = nullptr;         // for what draws only the pieces in view; none: all of it
    void Sort();                          // by place
    void KeepOrder();                     // as they were added
    std::vector<DrawItem> items;
    std::vector<uint32_t> sorted;         // places in `items`, back to front

private:
    std::vector<ClipArea> clips;
    struct Key {
        uint64_t high, low;
        uint32_t item, at;   // at: the place it had before
    };
    std::vector<Key> keys;
};
