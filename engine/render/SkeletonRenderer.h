#pragma once

#include <vector>

#include "engine/render/Renderer.h"

class Skeleton;
class Sprite;

// Draws the skeleton on its object with the pictures of its figure.
class SkeletonRenderer : public Renderer {
public:
    Bounds LocalBounds() override;
    void Draw(DrawList& list) override;

private:
    void Build();
    struct Run {              // parts on one texture
        const Texture* texture;
        uint32_t firstVertex, firstTriangle;
    };
    struct Part {             // of the drawing, found once
        std::string name;
        Ref<Sprite> sprite;
        Vector2 fromBone;     // in the figure at rest
    };
    Ref<Skeleton> skeleton;
    int version = -1;
    std::vector<Part> parts;  // by slot
    std::vector<Vertex> vertices;
    std::vector<uint32_t> triangles;
    std::vector<Run> runs;
    Bounds bounds;
};
