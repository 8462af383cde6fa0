/*
 * Adds one draw item for each part of a mesh, or a single one when it lists no parts.
 */
#include "engine/render/MeshRenderer.h"

#include "engine/object/Describe.h"

DESCRIBE_FROM(MeshRenderer, Renderer, mesh, more)

Bounds MeshRenderer::LocalBounds() { return mesh ? mesh->bounds : Bounds(); }

void MeshRenderer::Draw(DrawList& list) {
    const Mesh* shown = mesh.get();
    if (!shown) return;
    size_t parts = std::max<size_t>(shown->parts.size(), 1);
    for (size_t part = 0; part < parts; ++part) {
        // Part 1 takes more[0]. Part 0 and parts past the end of more pass null.
        const Material* own = part > 0 && part <= more.size() ? more[part - 1].get() : nullptr;
        AddItem(list, own).Show(*shown, part);
    }
}
