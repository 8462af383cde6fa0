#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Component.h"

class Doors;

// Between two decks: lets the captain through when he is steered up there, or down for a moment, and closes behind him. Who
// walks across it or sets down on it stays above. The crew comes through, too.
class FloorHatch : public Component {
public:
    Ref<Doors> doors;
    float width = 4.5f;   // of the opening. Its middle is here, at the height of the upper floor
    bool forEnemies = false;   // it lets them through, too
    Ref<Object> step;          // holds up the captain alone, whoever opens it below him

    static bool LeadsDown(Vector2 push);   // who is steered so means a hatch below him

    void Update();

private:
    static constexpr float Meant = 0.4f;   // s that he is steered down
    float pressed = 0;
    bool ComesThrough(const Ref<Object>& member) const;
    bool FloatsInIt(const Ref<Object>& companion) const;
};
