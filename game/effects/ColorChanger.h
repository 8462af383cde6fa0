/*
 * Declares a tinting component that shares one colour between its tween and its renderers.
 */
#pragma once

#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Vector.h"
#include "engine/object/Component.h"

class Renderer;

// Tints renderers without touching their materials.
class ColorChanger : public Component {
public:
    std::vector<Ref<Renderer>> renderers;
    void ChangeColor(Color color) { UpdateColor(color); }
    void UpdateColor(Color color);
    void TweenColor(Color startColor, Color endColor, float duration);

private:
    // The tween changes this, and each step passes it on.
    Color shown;
};
