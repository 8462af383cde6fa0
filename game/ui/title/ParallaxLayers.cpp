/*
 * Fits a stack of pictures to the view, shifts them against the pointer and moves the figures.
 * Each frame Update smooths the pointer, chooses one scale and rest position for the whole stack,
 * and then gives each layer its own shift. Sharing scale and rest keeps the layers in register.
 */
#include "game/ui/title/ParallaxLayers.h"

#include "engine/Engine.h"
#include "engine/input/Input.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/time/Time.h"
#include "engine/ui/RectTransform.h"
#include "engine/window/Screen.h"

DESCRIBE(ParallaxLayerSettings, layer, parallaxStrength, hideInSaveSlots)
DESCRIBE(ParallaxLayers, parallaxLayers, page, drawn, figures, figuresWidth, movementMultiplier, smoothing)
DESCRIBE(TitleActor, breath, sway, turn, seconds, phase, closedEyes)

void ParallaxLayers::ApplyParallaxScreenVariant(bool showingSaveSlots) {
    for (const ParallaxLayerSettings& one : parallaxLayers) one.layer->object->SetActive(!showingSaveSlots || !one.hideInSaveSlots);
}

// -1 to 1 on each axis; the middle of the screen is 0. Fingers only press: on a phone the layers stay at rest.
Vector2 ParallaxLayers::ReadParallaxInput() const {
    if (Engine::IsPhone()) return {};
    // A pointer at 480 of 1920 gives 480 / 1920 * 2 - 1 = -0.5. One outside the window counts as
    // at its edge, and a size of 0 is not divided by.
    auto part = [](float at, int size) { return Clamp(at / static_cast<float>(std::max(size, 1)) * 2 - 1, -1.0f, 1.0f); };
    return {part(Input::Pointer().x, Screen::width), part(Input::Pointer().y, Screen::height)};
}

void ParallaxLayers::Update() {
    // The exponential keeps the speed the same at any frame rate: with smoothing 7, a frame of
    // 1/60 s covers about 11 % of the way left.
    _smoothedPointer = Lerp(_smoothedPointer, ReadParallaxInput(), 1 - std::exp(-smoothing * std::max(Time::RealDelta(), 0.001f)));
    RectTransform* area = RectTransform::Of(*object);
    Vector2 view = area->Size();
    if (view.x <= 1 || view.y <= 1) return;

    // A tall view shows no more than the figures side by side, any other one at least the page.
    bool tall = view.x < view.y * 1.2f;
    // The smaller ratio keeps both lengths in view: 1920 x 1080 gives 1.2 from the page, 1080 x
    // 1920 gives min(2.13, 1.08) = 1.08 from the figures.
    float scale = std::min(view.y / page.y, view.x / (tall ? figuresWidth : page.x));
    // The whole view, the way the layers move included, must lie on what is drawn.
    float margin = 0;
    // The strongest movement on either axis sets the margin for all, since they share one scale.
    for (const ParallaxLayerSettings& one : parallaxLayers) margin = std::max({margin, std::fabs(one.parallaxStrength.x), std::fabs(one.parallaxStrength.y)});
    margin = margin * movementMultiplier + 2;
    scale = std::max({scale, (view.x + 2 * margin) / drawn.x, (view.y + 2 * margin) / drawn.y});
    Vector2 middle = tall ? Vector2(figures.x, (page.y / 2 + figures.y) / 2) : page / 2;
    Vector2 room = (drawn * scale - view) / 2 - Vector2(margin, margin);
    // `middle` is measured downward from the upper left corner, so y has the opposite sign to x.
    // At scale 1.08 figures at x 1035 give (800 - 1035) * 1.08 = -253.8, which brings them to the
    // middle.
    Vector2 rest((page.x / 2 - middle.x) * scale, (middle.y - page.y / 2) * scale);
    // Rest may use only the room left beside the margin, or an edge of the drawing would show.
    // Rounding can put room just below 0; max then keeps the clamp's bounds in order.
    rest = {Clamp(rest.x, -std::max(room.x, 0.0f), std::max(room.x, 0.0f)), Clamp(rest.y, -std::max(room.y, 0.0f), std::max(room.y, 0.0f))};
    for (const ParallaxLayerSettings& one : parallaxLayers) {
        one.layer->object->SetLocalScale({scale, scale, 1});
        one.layer->SetAnchoredPosition(rest - one.parallaxStrength * movementMultiplier * _smoothedPointer);
    }
}

// --- Figures

void TitleActor::OnCreate() {
    place = RectTransform::Of(*object)->AnchoredPosition();
    if (closedEyes) closedEyes->SetActive(false);
}

void TitleActor::Update() {
    float now = static_cast<float>(Time::RealNow());
    float wave = std::sin((now / seconds + phase) * 2 * Pi);
    RectTransform::Of(*object)->SetAnchoredPosition(place + sway * wave);
    object->SetLocalScale({1 - breath * wave * 0.4f, 1 + breath * wave, 1});
    if (turn != 0) object->SetLocalEulerAngles({0, 0, turn * wave});
    if (!closedEyes || now < nextBlink) return;
    bool close = !closedEyes->ActiveSelf();
    closedEyes->SetActive(close);
    nextBlink = now + (close ? 0.12f : Random::Range(1.5f, 4.5f));
}
