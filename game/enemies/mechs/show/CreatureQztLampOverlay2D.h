#pragma once

#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "game/enemies/mechs/Mechs.h"

class Sprite;
class SpriteRenderer;

// Small lamps on a mech's body. Some blink, some burn while it warns. Each lies exactly on its place in the picture below it,
// however that is drawn.
class CreatureQztLampOverlay2D : public Component {
public:
    static constexpr int Order = MechOrder::Show;

    struct Lamp {
        Ref<SpriteRenderer> source, overlay;   // the body's picture, and the lamp, a child of it
        Ref<Sprite> sourceSprite;              // it shines on this one alone
        bool weaponWarning = false;
        Vector2 sourceCenter;                  // in that sprite's drawing, from its lower left corner
        float remaining = 0;                   // s
        float brightness = 0;                  // 0 to 1
        bool on = false;
    };

    std::vector<Lamp> lamps;
    float fadeSeconds = 0.07f;
    Vector2 blinkOnSeconds{0.18f, 0.55f}, blinkOffSeconds{0.8f, 2.8f};   // from, to

    void ResetForSpawn();
    void Clear();
    void Hide();
    float Next(Vector2 range);                 // another one for each mech and life

    void OnCreate();
    void LateUpdate();
    void OnDisable() { Clear(); }

private:
    void Blink(Lamp& lamp, bool warned);
    void Align(const Lamp& lamp) const;

    Ref<CreatureAgentLife2D> life;
    Ref<CreatureQztAttackWarning2D> warning;
    uint32_t randomState = 1;
};
