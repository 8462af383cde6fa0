/*
 * Replaces a background piece's flat clouds with one nebula while the component is enabled, and
 * gives them back when it is disabled. OnEnable takes colour and sorting from the most opaque flat
 * cloud, makes the nebula on first use and places it. TryGetAsteroidPalette hands its colour and
 * position to others.
 */
#include "game/sky/space/MapNebulaBackdrop.h"

#include <cmath>

#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/SpriteRenderer.h"
#include "game/sky/space/PlanetNebula.h"

DESCRIBE(MapNebulaBackdrop, nebulaMaterial)

void MapNebulaBackdrop::OnEnable() {
    if (!nebulaMaterial) return;
    // Gathered only once; later activations reuse the list.
    if (legacyClouds.empty()) {
        for (const Ref<SpriteRenderer>& picture : object->GetAllBelow<SpriteRenderer>(true)) {
            const std::string& name = picture->object->name;
            if (name == "plazma" || name.starts_with("plazma (")) legacyClouds.push_back({picture, picture->Enabled()});
        }
    }
    Ref<SpriteRenderer> model;   // the densest one
    for (const LegacyCloud& one : legacyClouds) {
        if (one.picture && (!model || one.picture->color.a > model->color.a)) model = one.picture;
    }
    // Without a flat cloud to copy, nothing is hidden or made.
    if (!model) return;

    constexpr float Size = 44;   // world units
    float hue, saturation, value;
    RgbToHsv(model->color, hue, saturation, value);
    asteroidPalette = HsvToRgb(hue, 0.8f * saturation, 1);
    if (!nebula) {
        nebula = PlanetNebula::Create(object, object->Position(), 1, nebulaMaterial, 1, 0);
        nebula->object->name = "Map Nebula";
        nebula->object->SetLocalScale(Size);
    }
    nebula->Look()->sortingLayer = model->sortingLayer;
    nebula->Look()->order = model->order;
    nebula->SetValue("_ShadowColor", HsvToRgb(hue, 0.8f * saturation, 0.035f));
    nebula->SetValue("_BodyColor", HsvToRgb(hue, saturation, 0.5f));
    nebula->SetValue("_CoreColor", HsvToRgb(hue, 0.7f * saturation, 0.85f));
    nebula->SetValue("_Brightness", 1.25f);
    nebula->SetValue("_Opacity", 0.5f);
    nebula->SetValue("_Softness", 0.8f);
    nebula->object->SetActive(true);
    ComposePlacement();
    StartRoutine(ComposeOnceMore());
    for (LegacyCloud& one : legacyClouds) {
        if (!one.picture) continue;
        // Read again just before hiding, since OnDisable restores exactly this state.
        one.enabled = one.picture->Enabled();
        one.picture->SetEnabled(false);
    }
}

void MapNebulaBackdrop::OnDisable() {
    if (nebula) nebula->object->SetActive(false);
    for (const LegacyCloud& one : legacyClouds) {
        if (one.picture) one.picture->SetEnabled(one.enabled);
    }
}

// Whoever activates a piece may move it to its place only then.
Routine MapNebulaBackdrop::ComposeOnceMore() {
    co_await NextFrame();
    ComposePlacement();
}

void MapNebulaBackdrop::ComposePlacement() {
    constexpr float SegmentWidth = 84;   // world units
    if (!nebula) return;
    // Rounded, so that small offsets do not change the sky: x = 170 is still segment 2.
    const int segment = static_cast<int>(std::nearbyint(object->LocalPosition().x / SegmentWidth));
    // Multiplied without a sign, because there an overflow wraps around in a defined way.
    SeededRandom random(static_cast<int32_t>(static_cast<uint32_t>(segment) * 73856093u + 19349663u));
    const float a = static_cast<float>(random.Sample()), b = static_cast<float>(random.Sample()), c = static_cast<float>(random.Sample());
    // The remainder of a negative number is negative in C++; segment -1 becomes 2 this way.
    // Neighbours thus lie to the left, in the middle and to the right in turn.
    const int third = ((segment % 3) + 3) % 3;
    nebula->object->SetLocalPosition({(a - 0.5f) * 3 + static_cast<float>(third - 1) * 8, (b - 0.5f) * 4 - 8, 0});
    nebula->object->SetLocalRotation(Quaternion::AroundZ(c * 360));
    nebula->SetValue("_Place", Color(a, b, 0, 0));   // another piece of the pattern for each
}

// Both outputs are written even when it returns false, so only the result tells whether they
// count.
bool MapNebulaBackdrop::TryGetAsteroidPalette(Color& palette, Vector3& position) const {
    palette = asteroidPalette;
    position = nebula ? nebula->object->Position() : object->Position();
    return ActiveAndEnabled() && nebula && nebula->object->Active();
}
