#pragma once

#include <string>
#include <vector>

#include "engine/object/Component.h"

class Sprite;
class SpriteRenderer;

// Glow and lamps over a segment's picture. They follow whichever picture it shows; now and then a lamp flickers.
class PirateLeechEmissionOverlay2D : public Component {
public:
    Ref<SpriteRenderer> source, emission;
    std::vector<Ref<SpriteRenderer>> shieldLamps;    // six: a wide glow and a narrow core for each lamp

    void OnEnable();
    void LateUpdate();

private:
    void LayOut(const std::string& picture);
    void Blink(int lamps);

    Ref<Sprite> laidOutSprite;
    float nextBlink = 0, blinkUntil = 0;
    int blinkingLamp = -1;
};
