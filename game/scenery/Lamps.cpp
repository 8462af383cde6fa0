/*
 * Runs two kinds of flickering light. For the lamps painted on a sprite, LateUpdate calls Tick,
 * which first lays the overlays over their pixel rectangles, then runs each lamp's timer, moves
 * its brightness towards the wanted state and has Apply write that to the overlay. The timers draw
 * from a generator seeded in OnEnable, so that must run before the first Tick. The blinking light
 * is a routine that waits, picks an alpha and fades one sprite to it, over and over.
 */
#include "game/scenery/Lamps.h"

#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/time/Time.h"

DESCRIBE(SpriteEmissionController2D::Lamp, overlay, pixelRect, weaponWarning, remaining, brightness, on, flickerTransitions)
DESCRIBE(SpriteEmissionController2D, source, referenceSpritePixels, lamps, offSeconds, onSeconds, flickerSeconds, flickerChance, fadeSeconds)
DESCRIBE(RandomBlikingLights, spriteRenderer, randomMode, minBlinkInterval, maxBlinkInterval, minAlpha, maxAlpha, fixedBlinkInterval, fixedAlpha,
         transitionDuration)

// --- Its own chance: an object repeats its pattern each time it is switched on

uint32_t SpriteEmissionController2D::Step() {
    // A xorshift step: a state of 0 would stay 0 for good, which is why OnEnable replaces it.
    randomState ^= randomState << 13;
    randomState ^= randomState >> 17;
    randomState ^= randomState << 5;
    // The low 24 bits give at most 16777215, which a float holds exactly, so dividing by that
    // yields 0 to 1.
    return randomState & 0xFFFFFF;
}

float SpriteEmissionController2D::Next(Vector2 range) {
    // Both ends are raised to at least 0.02 s, so a range of zeros can't make a lamp switch on
    // every frame. With 0.15 to 0.65 and a draw halfway, the result is 0.4.
    float way = std::min(1.0f, static_cast<float>(Step()) / 16777215.0f), low = std::max(range.x, 0.02f), high = std::max(range.y, 0.02f);
    return low + (high - low) * way;
}

float SpriteEmissionController2D::Chance() { return std::min(1.0f, static_cast<float>(Step()) / 16777215.0f) * 0.98f + 0.02f; }

void SpriteEmissionController2D::OnEnable() {
    randomState = static_cast<uint32_t>(Id()) * 747796405u + 1;
    if (randomState == 0) randomState = 1;
    for (Lamp& lamp : lamps) {
        lamp.flickerTransitions = 0;
        lamp.brightness = 0;
        // Ordinary lamps start dark but wanted on, so they fade in. Warning lamps stay off until
        // SetWeaponWarning.
        lamp.on = !lamp.weaponWarning;
        lamp.remaining = Next(lamp.weaponWarning ? offSeconds : onSeconds);
        if (lamp.overlay) lamp.overlay->SetEnabled(false);
    }
    AlignAll();
}

void SpriteEmissionController2D::OnDisable() {
    for (const Lamp& lamp : lamps) {
        if (lamp.overlay) lamp.overlay->SetEnabled(false);
    }
}

void SpriteEmissionController2D::LateUpdate() { Tick(Time::Delta()); }

// --- Where they lie

float SpriteEmissionController2D::Map(float value, float native, float target, float near, float far) {
    // Maps a place along one axis of the native sprite to the drawn one: borders keep their size
    // and the middle stretches. With native 4, target 10 and borders of 1, 0.5 stays 0.5, 3.5
    // becomes 9.5 and 2 becomes 5. Borders that don't fit shrink together: a target of 1 gives k =
    // 0.5.
    float k = near + far > target ? target / std::max(near + far, 1e-4f) : 1;
    if (value <= near) return k * value;
    if (value >= native - far) return target - (native - value) * k;
    return k * near + (value - near) / std::max(native - near - far, 1e-4f) * std::max(target - (near + far) * k, 0.0f);
}

void SpriteEmissionController2D::AlignAll() {
    const Sprite* sprite = source ? source->sprite.get() : nullptr;
    if (!sprite) return;
    float ppu = sprite->pixelsPerUnit;
    Vector2 pixels = sprite->rect.Size(), native = pixels / ppu;
    // A simple sprite is drawn at its native size; with no borders Map then returns its input
    // unchanged.
    bool own = source->mode != SpriteRenderer::Mode::Simple;
    Vector2 drawn = own ? source->size : native;
    SpriteBorders border = own ? sprite->borders : SpriteBorders();
    // Rectangles measured on a picture 512 wide are halved for a sprite 256 wide.
    Vector2 scale(referenceSpritePixels.x > 0 ? pixels.x / referenceSpritePixels.x : 1, referenceSpritePixels.y > 0 ? pixels.y / referenceSpritePixels.y : 1);
    // The pivot is kept in pixels, so it is rescaled to the drawn size: pixel 32 of 64 on a width
    // of 10 lies at 5.
    Vector2 pivot(drawn.x * sprite->pivot.x / pixels.x, drawn.y * sprite->pivot.y / pixels.y);
    for (const Lamp& lamp : lamps) {
        const Sprite* glow = lamp.overlay ? lamp.overlay->sprite.get() : nullptr;
        if (!glow) continue;
        auto x = [&](float at) { return Map(at * scale.x / ppu, native.x, drawn.x, border.left / ppu, border.right / ppu); };
        auto y = [&](float at) { return Map(at * scale.y / ppu, native.y, drawn.y, border.bottom / ppu, border.top / ppu); };
        Vector2 low(x(lamp.pixelRect.x), y(lamp.pixelRect.y));
        Vector2 high(x(lamp.pixelRect.x + lamp.pixelRect.width), y(lamp.pixelRect.y + lamp.pixelRect.height));
        Vector2 place = (low + high) / 2 - pivot;
        Object& shown = *lamp.overlay->object;
        // Flipping mirrors the picture about its pivot, the origin of these offsets, so only the
        // sign changes.
        shown.SetLocalPosition({source->flipX ? -place.x : place.x, source->flipY ? -place.y : place.y, 0});
        shown.SetLocalRotation({});
        // Dividing by the glow's own size makes any glow fill the rectangle: 2 units over a glow
        // of 0.5 give a scale of 4.
        shown.SetLocalScale({(high.x - low.x) / glow->Size().x, (high.y - low.y) / glow->Size().y, 1});
        lamp.overlay->flipX = source->flipX;
        lamp.overlay->flipY = source->flipY;
        lamp.overlay->sortingLayer = source->sortingLayer;
        lamp.overlay->order = source->order + 1;
        lamp.overlay->masking = source->masking;
    }
}

// --- When they shine

void SpriteEmissionController2D::Tick(float delta) {
    AlignAll();
    for (Lamp& lamp : lamps) {
        if (!lamp.overlay) continue;
        // Warning lamps skip the timer but still take part in the fade below.
        if (!lamp.weaponWarning) {
            lamp.remaining -= delta;
            if (lamp.remaining <= 0) {
                // In a burst each expiry flips the lamp and counts down. Starting from 3 it goes
                // on (2), off (1), on (0), and that last lit period lasts a full onSeconds.
                if (lamp.flickerTransitions != 0) {
                    lamp.on = !lamp.on;
                    if (lamp.flickerTransitions >= 1) --lamp.flickerTransitions;
                    lamp.remaining = Next(lamp.flickerTransitions > 0 ? flickerSeconds : lamp.on ? onSeconds : offSeconds);
                } else if (!lamp.on) {
                    lamp.on = true;
                    lamp.remaining = Next(onSeconds);
                } else {
                    lamp.on = false;
                    bool burst = Chance() < flickerChance;
                    // The switch-off just made counts as the first of 4 or 6, hence the minus one.
                    // The even total makes the burst end lit.
                    if (burst) lamp.flickerTransitions = (Chance() < 0.5f ? 4 : 6) - 1;
                    lamp.remaining = Next(burst ? flickerSeconds : offSeconds);
                }
            }
        }
        // With 0.04 s to fade, a frame of 0.016 s moves brightness by 0.4, so full light takes
        // three frames. The floor of 0.01 prevents a division by zero.
        lamp.brightness = MoveTowards(lamp.brightness, lamp.on ? 1 : 0, delta / std::max(fadeSeconds, 0.01f));
        Apply(lamp, lamp.brightness);
    }
}

void SpriteEmissionController2D::Apply(Lamp& lamp, float brightness) {
    if (!lamp.overlay) return;
    // An overlay has its own enabled state, so it must be hidden here when its source is missing
    // or switched off.
    bool shown = source && source->sprite && source->ActiveAndEnabled() && brightness > 0.001f;
    lamp.overlay->SetEnabled(shown);
    lamp.overlay->color = Color(1, 1, 1, brightness * (source ? source->color.a : 1));
}

void SpriteEmissionController2D::SetWeaponWarning(int index, bool on) {
    if (index < 0 || index >= static_cast<int>(lamps.size())) return;
    Lamp& lamp = lamps[static_cast<size_t>(index)];
    if (!lamp.weaponWarning) return;
    lamp.on = on;
    // Switching on leaves the fade to Tick; switching off goes dark at once.
    if (on) return;
    lamp.brightness = 0;
    Apply(lamp, 0);
}

void SpriteEmissionController2D::PreviewAll(bool on) {
    AlignAll();
    // Stored brightness and timers stay untouched, so the next Tick replaces the preview.
    for (Lamp& lamp : lamps) Apply(lamp, on ? 1 : 0);
}

// --- Blinking

void RandomBlikingLights::OnCreate() {
    if (!spriteRenderer) spriteRenderer = object->Get<SpriteRenderer>();
    originalAlpha = spriteRenderer->color.a;
}

void RandomBlikingLights::OnEnable() { StartRoutine(Blink()); }

Routine RandomBlikingLights::Blink() {
    while (true) {
        float pause = randomMode ? Random::Range(minBlinkInterval, maxBlinkInterval) : fixedBlinkInterval;
        // Fixed mode swaps between the two alphas: with an original of 1 and a fixed 0.5 it goes
        // 1, 0.5, 1. The exact comparison works because each fade ends by writing its target.
        float alpha = randomMode ? Random::Range(minAlpha, maxAlpha) : spriteRenderer->color.a == fixedAlpha ? originalAlpha : fixedAlpha;
        co_await Seconds(pause);
        // Read after the pause, so a colour changed meanwhile is where the fade begins.
        Color from = spriteRenderer->color, to = from.WithAlpha(alpha);
        for (float time = 0; time < transitionDuration;) {
            time += Time::Delta();
            spriteRenderer->color = Lerp(from, to, time / transitionDuration);
            co_await NextFrame();
        }
        // The last step may pass the duration, and a duration of 0 skips the loop, so the target
        // is set exactly here.
        spriteRenderer->color = to;
    }
}
