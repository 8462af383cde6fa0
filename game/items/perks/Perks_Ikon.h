#pragma once

#include <vector>

#include "engine/object/Component.h"
#include "game/items/perks/Perk.h"

class Button;
class CustomHorizontalLayoutGroup;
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
    void Tell(bool above = false) const;   // in a line at the bottom or at the top of the screen, what the perk does
};

// Cards, copies of a template.
namespace CardRows {
void ShowPerks(CustomHorizontalLayoutGroup& row, const Ref<Object>& card, const std::vector<Ref<Perk>>& perks, bool tellAbove = false);   // touched, they tell what they do
void ShowCrew(const Ref<Object>& place, const Ref<Object>& card);   // whoever calls lays them out
void LetKeysIn(Object& crew, bool hidden);   // only to look at: keys lead through them while some of them are out of sight
}
