/*
 * Hands each listed material to the painter when the component is created, with true for sprites
 * and false for shapes.
 */
#include "engine/render/ReadyMaterials.h"

#include "engine/object/Describe.h"
#include "engine/render/Material.h"
#include "engine/render/Painter.h"

DESCRIBE(ReadyMaterials, sprites, shapes)

void ReadyMaterials::OnCreate() {
    for (const Ref<Material>& material : sprites) Painter::Prepare(*material, true);
    for (const Ref<Material>& material : shapes) Painter::Prepare(*material, false);
}
