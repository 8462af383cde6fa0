/*
 * Writes one colour to the shader values of several renderers, at once or at each step of a tween.
 */
#include "game/effects/ColorChanger.h"

#include "engine/animation/Tween.h"
#include "engine/object/Describe.h"
#include "engine/render/Material.h"
#include "engine/render/Renderer.h"

DESCRIBE(ColorChanger, renderers, ChangeColor, UpdateColor, TweenColor)

void ColorChanger::UpdateColor(Color color) {
    static const ShaderName Tint("_Color");
    for (const Ref<Renderer>& renderer : renderers) {
        // The values are read first and written back, so that others set on this renderer stay.
        ShaderValues values = renderer->Values();
        values.Set(Tint, color);
        renderer->SetValues(values);
    }
}

void ColorChanger::TweenColor(Color startColor, Color endColor, float duration) {
    shown = startColor;
    Tweens::To(this, shown, endColor, duration).OnStep([this] { UpdateColor(shown); });
}
