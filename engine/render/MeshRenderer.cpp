#include "engine/render/MeshRenderer.h"

#include "engine/object/Describe.h"
#include "engine/render/Mesh.h"

DESCRIBE_FROM(MeshRenderer, Renderer, mesh)

Bounds MeshRenderer::LocalBounds() { return mesh ? mesh->bounds : Bounds(); }

void MeshRenderer::Draw(DrawList& list) {
    if (mesh && !mesh->triangles.empty()) AddItem(list).Show(*mesh);
}
