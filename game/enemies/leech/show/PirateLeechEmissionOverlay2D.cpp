/*
 * Keeps the glow and lamps in step with a segment's picture. LateUpdate copies sprite, flips and
 * visibility from source to emission, then reads from the start of the sprite's name which kind of
 * picture it is. That decides whether the lamps are lit and whether two or three pairs show.
 * LayOut moves the pairs when a lit picture changes, and Blink runs a small timer whose result,
 * blinkingLamp, dims one pair and, off the armour, the emission too.
 */
#include "game/enemies/leech/show/PirateLeechEmissionOverlay2D.h"

#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/time/Time.h"

DESCRIBE(PirateLeechEmissionOverlay2D, source, emission, shieldLamps)

void PirateLeechEmissionOverlay2D::OnEnable() {
    blinkingLamp = -1;
    nextBlink = Time::Now() + Random::Range(2.0f, 10.0f);
}

void PirateLeechEmissionOverlay2D::LateUpdate() {
    if (!source || !emission) return;
    const Ref<Sprite>& shown = source->sprite;
    emission->sprite = shown;
    emission->SetEnabled(source->Enabled() && shown);
    emission->flipX = source->flipX;
    emission->flipY = source->flipY;

    // A name without a slash stays whole: rfind then gives npos, and npos + 1 wraps round to 0.
    const std::string picture = shown ? shown->name.substr(shown->name.rfind('/') + 1) : "";   // without its folder
    const bool armour = picture.starts_with("Tarcza"), twoLamps = picture.starts_with("Bebech3");
    const bool lit = source->Enabled() && (armour || twoLamps || picture.starts_with("Bebech1"));
    const int lamps = twoLamps ? 2 : 3;
    if (shieldLamps.empty()) return;
    if (!lit) {
        // Darkness ends a flicker under way, so emission goes back to full strength further down.
        blinkingLamp = -1;
    } else {
        // Sprites are compared rather than names, so the lamp transforms are written on a change
        // of picture and not in each frame.
        if (shown != laidOutSprite) LayOut(picture);
        laidOutSprite = shown;
        Blink(lamps);
    }
    for (size_t i = 0; i < shieldLamps.size(); ++i) {
        const Ref<SpriteRenderer>& lamp = shieldLamps[i];
        if (!lamp) continue;
        // Lamps 0 and 1 make pair 0, lamps 2 and 3 pair 1, and so on. Even ones are the wide glow,
        // odd ones the bright core.
        const int pair = static_cast<int>(i) / 2;
        lamp->SetEnabled(lit && pair < lamps);
        const float bright = pair == blinkingLamp ? 0.08f : 1;
        lamp->color = i % 2 ? Color(1, 0.78f, 0.24f, bright) : Color(1, 0.35f, 0.05f, 0.42f * bright);
    }
    emission->color = Color(1, 1, 1, blinkingLamp >= 0 && !armour ? 0.65f : 1);
}

void PirateLeechEmissionOverlay2D::Blink(int lamps) {
    const float now = Time::Now();
    if (blinkingLamp < 0 && now >= nextBlink) {
        blinkingLamp = Random::Range(0, lamps);
        blinkUntil = now + Random::Range(0.08f, 0.24f);
    } else if (blinkingLamp >= 0 && now >= blinkUntil) {
        blinkingLamp = -1;
        nextBlink = now + Random::Range(5.0f, 16.0f);
    }
}

// Every picture has its lamps elsewhere.
void PirateLeechEmissionOverlay2D::LayOut(const std::string& picture) {
    if (shieldLamps.size() != 6) return;
    for (int pair = 0; pair < 3; ++pair) {
        const float p = static_cast<float>(pair);
        Vector2 place, glow, core;
        float turn = 0;
        if (picture.starts_with("Tarcza1")) {
            place = {0.39f, 0.34f - 0.28f * p}, glow = {0.73f, 0.25f}, core = {0.53f, 0.08f};
        } else if (picture.starts_with("Tarcza")) {
            place = {-0.55f + 0.28f * p, 0.58f}, glow = {0.25f, 0.59f}, core = {0.08f, 0.34f};
        } else if (picture.starts_with("Bebech1")) {
            constexpr Vector2 Places[] = {{-1.36f, 0.8f}, {0.3f, 0.2f}, {0, -0.8f}};
            place = Places[pair], glow = {0.82f, 0.31f}, core = {0.53f, 0.13f}, turn = pair == 0 ? -62 : -25;
        } else {
            // Two lamps show here, at x -0.73 and -0.35. The third pair is placed as well, but
            // LateUpdate keeps it switched off.
            place = {-0.73f + 0.38f * p, 0.2f}, glow = {0.27f, 1.23f}, core = {0.1f, 0.89f};
        }
        for (size_t i : {size_t(0), size_t(1)}) {
            const Ref<SpriteRenderer>& lamp = shieldLamps[static_cast<size_t>(pair) * 2 + i];
            if (!lamp || !lamp->sprite) continue;
            // The wanted size is in local units, hence the division by the sprite's own size: a
            // glow 0.82 wide from a sprite 2 wide gets scale 0.41.
            const Vector2 wanted = i == 0 ? glow : core, size = lamp->sprite->Size();
            lamp->object->SetLocalPosition(place);
            lamp->object->SetLocalRotation(Quaternion::AroundZ(turn));
            lamp->object->SetLocalScale({wanted.x / size.x, wanted.y / size.y, 1});
        }
    }
}
