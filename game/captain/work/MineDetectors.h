#pragma once

#include <string>

#include "engine/object/Component.h"
#include "engine/physics/Layers.h"

class Collider;
class PlayerStateMenager;
class SpriteRenderer;
struct Contact;

// Two other ways to notice terrain that can be dug, for characters whose tool is an object of its own. The captain has the
// one that minds his push: New_Triger_Mine.

// Begins to dig whatever its trigger touches, and ends when that is gone. It blinks, to feel anew what lies there.
class Triger_Mine : public Component {
public:
    Ref<PlayerStateMenager> playerStateMenager;
    std::string TagToCheck = "Resource";
    LayerMask MaskiZasobow = LayerMask(0);

    void OnEnable();
    void OnDisable() { StopRoutines(); }
    void OnTriggerBegin(const Contact& contact);
    void OnTriggerEnd(const Contact& contact);

private:
    bool Minds(const Contact& contact) const;
    Routine Blink();
    Routine BlinkAfterwards();
    Ref<Collider> col;
};

// Looks in each frame, and shows a mark where there is something to dig. It ends in a fight.
class MineWitnhAim : public Component {
public:
    Ref<PlayerStateMenager> playerStateMenager;
    LayerMask MaskiZasobow = LayerMask(0);
    Ref<Collider> Kol;                 // its trigger
    Ref<SpriteRenderer> WykrylSprite;
    float JakDlugoWKopaniu = 0;        // s since it told last what lies there

    void Update();

private:
    void TellWhatLiesThere();
};
