/*
 * Lays lamp sprites over body sprites, lights them and keeps them in place however the body is
 * stretched or flipped. Each frame LateUpdate lets Blink set the brightness, checks that the body
 * shows the right sprite, then aligns the lamp and copies its drawing settings. Hide only switches
 * the renderers off, while Clear forgets the brightness as well; a pause uses Hide, so lamps go on
 * where they were. The blink times come from a private random state that ResetForSpawn seeds
 * before it draws the first ones.
 */
#include "game/enemies/mechs/show/CreatureQztLampOverlay2D.h"

#include "engine/object/Describe.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/time/Time.h"
#include "game/creatures2d/mind/CreatureAgentLife2D.h"
#include "game/enemies/mechs/gun/CreatureQztAttackWarning2D.h"
#include "game/enemies/mechs/gun/CreatureQztPlayerSensor2D.h"

using Lamp = CreatureQztLampOverlay2D::Lamp;

DESCRIBE(Lamp, source, overlay, sourceSprite, weaponWarning, sourceCenter, remaining, brightness, on)
DESCRIBE(CreatureQztLampOverlay2D, lamps, fadeSeconds, blinkOnSeconds, blinkOffSeconds)

void CreatureQztLampOverlay2D::OnCreate() {
    life = object->Get<CreatureAgentLife2D>();
    warning = object->Get<CreatureQztAttackWarning2D>();
    if (life) {
        life->onSpawned.Add(this, &CreatureQztLampOverlay2D::ResetForSpawn);
        life->onDied.Add(this, &CreatureQztLampOverlay2D::Clear);
        life->onDespawned.Add(this, &CreatureQztLampOverlay2D::Clear);
    }
    ResetForSpawn();
}

// --- Chance of its own, so that lamps don't change what happens in play

float CreatureQztLampOverlay2D::Next(Vector2 range) {
    // A xorshift step: it never turns a state other than zero into zero, but could never leave
    // zero either.
    randomState ^= randomState << 13;
    randomState ^= randomState >> 17;
    randomState ^= randomState << 5;
    const float low = std::max(range.x, 0.02f), high = std::max(range.y, 0.02f);
    // The low 24 bits fit a float exactly, and dividing by their largest value gives 0 to 1 with
    // both ends included. Halfway, a range of 0.8 to 2.8 gives 1.8.
    return low + (high - low) * static_cast<float>(randomState & 0xFFFFFF) / 16777215;
}

void CreatureQztLampOverlay2D::ResetForSpawn() {
    // Id and life version together give each mech and each life its own sequence. The sum may wrap
    // round to zero, which the next line catches.
    randomState = static_cast<uint32_t>(Id()) * 747796405u + (life ? life->LifeVersion : 0) + 1;
    if (randomState == 0) randomState = 1;
    Clear();
    // All lamps start dark with waits of their own, so they don't blink in step.
    for (Lamp& lamp : lamps) lamp.remaining = Next(blinkOffSeconds);
}

void CreatureQztLampOverlay2D::Hide() {
    for (const Lamp& lamp : lamps) {
        if (lamp.overlay && lamp.overlay->Enabled()) lamp.overlay->SetEnabled(false);
    }
}

void CreatureQztLampOverlay2D::Clear() {
    Hide();
    for (Lamp& lamp : lamps) {
        lamp.on = false;
        lamp.brightness = 0;
    }
}

// --- After each frame

void CreatureQztLampOverlay2D::LateUpdate() {
    if (!life || !life->Alive) return Clear();
    if (CreatureQztPlayerSensor2D::Paused()) return Hide();
    const bool warned = warning && warning->Committed() && warning->Visible();
    for (Lamp& lamp : lamps) {
        if (!lamp.source || !lamp.overlay) continue;
        // Runs even when the body's picture is hidden or a different one, so the rhythm goes on
        // unseen.
        Blink(lamp, warned);
        // Compares the start of the name, so a variant with something added to the end of it still
        // matches.
        const bool shows = lamp.brightness > 0.001f && lamp.source->ActiveAndEnabled() && lamp.source->sprite && lamp.sourceSprite &&
                           lamp.source->sprite->name.starts_with(lamp.sourceSprite->name);   // or drawn larger
        if (lamp.overlay->Enabled() != shows) lamp.overlay->SetEnabled(shows);
        if (!shows) continue;
        Align(lamp);
        lamp.overlay->sortingLayer = lamp.source->sortingLayer;
        // One above the body's picture, and copied each frame in case that one changes.
        lamp.overlay->order = lamp.source->order + 1;
        lamp.overlay->masking = lamp.source->masking;
        lamp.overlay->color = Color::White.WithAlpha(lamp.brightness * lamp.source->color.a);
    }
}

void CreatureQztLampOverlay2D::Blink(Lamp& lamp, bool warned) {
    if (lamp.weaponWarning) {
        lamp.on = warned;
        // A warning lamp fades in but goes dark at once, without the fade that blinking lamps
        // have.
        if (!warned) lamp.brightness = 0;
    } else {
        lamp.remaining -= Time::Delta();
        if (lamp.remaining <= 0) {
            lamp.on = !lamp.on;
            lamp.remaining = Next(lamp.on ? blinkOnSeconds : blinkOffSeconds);
        }
    }
    // From dark to full takes fadeSeconds; the floor avoids a division by zero.
    lamp.brightness = MoveTowards(lamp.brightness, lamp.on ? 1 : 0, Time::Delta() / std::max(fadeSeconds, 0.02f));
}

namespace {

// Where a place along one side of a sprite lies when it is drawn longer: borders keep their length, the middle stretches.
float Stretched(float value, float length, float drawn, float near, float far) {
    const float borders = near + far, shrink = drawn < borders ? drawn / std::max(borders, 0.0001f) : 1;
    if (value <= near) return shrink * value;
    if (value >= length - far) return drawn - (length - value) * shrink;
    return shrink * near + (value - near) / std::max(length - borders, 0.0001f) * std::max(drawn - borders * shrink, 0.0f);
}

}

// Maps the lamp's two opposite corners on their own; their middle gives its place and their
// distance its scale, so a lamp in the stretched part stretches too.
void CreatureQztLampOverlay2D::Align(const Lamp& lamp) const {
    SpriteRenderer &source = *lamp.source, &overlay = *lamp.overlay;
    if (!source.sprite || !overlay.sprite) return;
    const Sprite& sprite = *source.sprite;
    const bool resized = source.mode != SpriteRenderer::Mode::Simple;
    const Vector2 native = sprite.Size(), drawn = resized ? source.size : native, half = overlay.sprite->Size() / 2;
    constexpr float DrawnUnits = 100;   // of a drawing in one of the world; its pixels are fewer on small devices
    const Vector2 centre = lamp.sourceCenter / DrawnUnits, pivot = sprite.pivot / sprite.pixelsPerUnit;
    // In simple mode there are no borders and drawn equals native, so map returns its input
    // unchanged.
    const SpriteBorders borders = resized ? sprite.borders : SpriteBorders();
    auto map = [&](float x, float y) {
        return Vector2(Stretched(x, native.x, drawn.x, borders.left / sprite.pixelsPerUnit, borders.right / sprite.pixelsPerUnit),
                       Stretched(y, native.y, drawn.y, borders.bottom / sprite.pixelsPerUnit, borders.top / sprite.pixelsPerUnit));
    };
    const Vector2 low = map(centre.x - half.x, centre.y - half.y), high = map(centre.x + half.x, centre.y + half.y);
    // The lamp is placed from the body's pivot, which moves in proportion to the drawn size. Flips
    // mirror about that pivot, hence the change of sign below comes after this step.
    Vector2 at = (low + high) / 2 - Vector2(pivot.x / native.x * drawn.x, pivot.y / native.y * drawn.y);
    if (source.flipX) at.x = -at.x;
    if (source.flipY) at.y = -at.y;
    const Vector3 scale((high.x - low.x) / (2 * half.x), (high.y - low.y) / (2 * half.y), 1);
    // Writes position and scale only when they differ, so a lamp at rest leaves its object
    // untouched.
    if (!(overlay.object->LocalPosition() == Vector3(at))) overlay.object->SetLocalPosition(at);
    if (!(overlay.object->LocalScale() == scale)) overlay.object->SetLocalScale(scale);
    overlay.flipX = source.flipX;
    overlay.flipY = source.flipY;
}
