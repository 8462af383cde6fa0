#pragma once

#include "engine/render/Renderer.h"

class Mesh;

// Shows a mesh.
class MeshRenderer : public Renderer {
public:
    Ref<Mesh> mesh;

    Bounds LocalBounds() override;
    void Draw(DrawList& list) override;
};
