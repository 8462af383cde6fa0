#pragma once

#include <array>
#include <unordered_map>
#include <vector>

#include "engine/math/Color.h"
#include "engine/object/Asset.h"
#include "engine/render/Renderer.h"

class Camera;
class Sprite;
class Tilemap;

// How dark it is where no light falls. White: no darkness at all.
class LightingProfile : public Asset {
public:
    Color darkness;
};

// The lighting of the world. Lit surfaces show their colour times (darkness colour + lights).
class LightingManager : public Component {
public:
    struct Slot {
        Ref<Camera> camera;
        bool on = true;
    };
    // Without a slot that is on and has a camera nothing is darkened. Every camera that draws lit things gets the lights
    // of its own view, however large the slot's camera is.
    std::vector<Slot> cameras;
    Ref<LightingProfile> profile;

    static Ref<LightingManager> Instance();   // none when no scene has one
    static Color Darkness();                  // white without a manager or profile
    static void SetDarkness(Color color);

    void OnEnable();
    void OnDisable();
};

// A light in the shape of a sprite.
class LightSprite : public Renderer {
public:
    LightSprite() { isLight = true; }

    Ref<Sprite> sprite;
    Color color;                 // parts may exceed 1; alpha is the strength
    Vector2 size{1, 1};          // times the sprite's own size
    bool blocked = false;        // by LightBlockers
    float intoWalls = 0.6f;      // how far it reaches into what blocks it, world units

    void Refresh() { version = -1; }   // takes every change at once, also of blockers that wait

    Bounds LocalBounds() override;
    void Draw(DrawList& list) override;

private:
    void Cut(Rect area);
    std::vector<Vertex> vertices;
    std::vector<uint32_t> triangles;
    int version = -1;
    const Sprite* cutFor = nullptr;
    Rect cutArea;
    Matrix cutAt;
};

// The solid tiles or the collider's box of its object keep light out. Switch it off and on, or call Rebuild, after the
// object changed.
class LightBlocker : public Component {
public:
    // An edge of something solid, its open side on the left on the way from a to b.
    struct Edge {
        Vector2 a, b;   // world
    };
    void Rebuild();
    void OnEnable();
    void OnDisable();

    static int Version();        // another one after each change
    static void Near(const Bounds& area, std::vector<Edge>& edges);

private:
    struct Part {                // a chunk of the map, or all of something else
        uint32_t version = 0;
        std::vector<Edge> edges;
        Vector2 low, high;       // around them
        void Add(Edge edge);
    };
    static void Outline(const Tilemap& map, Cell low, Part& part);

    std::unordered_map<Cell, Part> parts;
    std::array<Vector3, 3> builtAt;   // where three cells of the map lay
};
