/*
 * Ties renderers and sorting groups to Rendering as they are switched on and off, and fills in
 * draw items. AddItem gives a subclass's Draw an item with place, material, look and sorting set;
 * look and tint are worked out again only when the material or the shader values have changed.
 */
#include "engine/render/Renderer.h"

#include "engine/object/Describe.h"
#include "engine/render/Rendering.h"
#include "engine/render/Sight.h"

DESCRIBE_ENUM(Masking, Ignored, ShownInside, ShownOutside)
DESCRIBE(Renderer, material, sortingLayer, order, forceOff, lit, masking, values)
DESCRIBE(SortingGroup, sortingLayer, order, apart)

void Renderer::OnEnable() { Rendering::Join(*this); }
void Renderer::OnDisable() { Rendering::Leave(*this); }
void SortingGroup::OnEnable() { Rendering::GroupsChanged(); }
void SortingGroup::OnDisable() { Rendering::GroupsChanged(); }

Bounds Renderer::WorldBounds() { return ToWorld(object->ToWorld(), LocalBounds()); }

// What the common shader values amount to.
static Look LookOf(const Material& material, const ShaderValues& own) {
    static const ShaderName Overlay("_OverlayColor"), Saturation("_Saturation"), Brightness("_Brightness"), Lit("_Lit");
    // The renderer's own entry wins over the material's value.
    auto value = [&](ShaderName name) {
        const ShaderValues::Entry* entry = own.Find(name);
        return entry ? entry->value : material.Value(name);
    };
    // Rounds to the nearest step and clamps. With 128 for one, a saturation of 1 becomes 128, and
    // 2 would be 256, so it stops at 255.
    auto byte = [](float part, float one) { return static_cast<uint8_t>(Clamp(part * one + 0.5f, 0.0f, 255.0f)); };
    Look look;
    Vector4 overlay = value(Overlay);
    look.overlay = Color(overlay.x, overlay.y, overlay.z, overlay.w);
    look.saturation = byte(value(Saturation).x, 128);
    look.brightness = byte(value(Brightness).x, 128);
    look.lit = byte(value(Lit).x, 255);
    look.additive = material.additive ? 255 : 0;
    return look;
}

DrawItem& Renderer::AddItem(DrawList& list, const Material* instead) {
    static const ShaderName Tint("_Color");
    const Material* drawn = instead ? instead : material.get();
    if (!drawn) drawn = Material::Plain().get();
    // Both version numbers and the material itself are compared, as two materials may have the
    // same version.
    if (lookVersion != values.Version() || lookMaterial != drawn->values.Version() || lookOf != drawn) {
        look = LookOf(*drawn, values);
        const ShaderValues::Entry* entry = values.Find(Tint);
        Vector4 value = entry ? entry->value : drawn->Value(Tint);
        tint = {value.x, value.y, value.z, value.w};
        lookVersion = values.Version();
        lookMaterial = drawn->values.Version();
        lookOf = drawn;
    }
    DrawItem& item = list.Add();
    // The item points to the object's matrix and to this renderer's values, so both must outlive
    // the drawing of the list.
    item.matrix = &object->ToWorld();
    item.material = drawn;
    item.values = &values;
    item.color = tint;
    item.look = look;
    // Changed on the item, not in the kept look, so that switching `lit` works at once.
    if (!lit) item.look.lit = 0;
    item.masking = masking;
    item.layer = sortingLayer.number;
    item.order = order;
    // Depth along the view direction, not the straight distance to the eye.
    item.distance = Dot(item.matrix->origin - list.eye, list.forward);
    item.id = Id();
    item.group = group;
    return item;
}
