#pragma once

#include "engine/object/Component.h"
#include "game/items/Perk.h"

class Button;
class Label;
class Picture;

// A card that shows a perk, or one of the crew.
class Perks_Ikon : public Component {
public:
    Ref<Perk> perk;
    Ref<Button> button;
    Ref<Picture> icon;
    Ref<Label> nameText;

    void Show(Ref<Perk> shown);
};
