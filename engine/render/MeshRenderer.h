#pragma once

#include <vector>

#include "engine/render/Renderer.h"

// Shows a mesh. Each of the mesh's parts has a material of its own: the first one `material`, the others `more`.
class MeshRenderer : public Renderer {
public:
    Ref<Mesh> mesh;
    std::vector<Ref<Material>> more;

    Bounds LocalBounds() override;
    void Draw(DrawList& list) override;
};
