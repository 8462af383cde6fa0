#pragma once

#include <string>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "game/common/goods/Zasoby.h"

class CustomHorizontalLayoutGroup;
class Picture;
class Sprite;
class TextSize;

// An amount beside the icon of its resource.
class IleTextAndIcon : public Component {
public:
    Ref<Picture> icon;
    Ref<Sprite> coins;                               // shown for coins: the picture of who owns them; may be none
    Ref<Sprite> plate, plateWhenMissed;              // what it lies on; may be none
    Ref<TextSize> textS;
    Ref<CustomHorizontalLayoutGroup> horizontalLayGroupCustom;
    Zasoby::ItemType WczytanaIkona = Zasoby::None;   // whose icon it shows
    Vector2 SizeOdIcon;                              // as authored; every icon gets this width
    bool FirstTime = false;                          // it was updated before
    bool BylaZmiana = false;                         // an update changed its size; the owner clears it

    void ShowMissed(bool on);                        // somebody needs it, and there is none
    static std::string HereOrOnAPhone(const std::string& term);   // some are good for something else there
    void TellWhatFor();                              // what the resource is used for, and where more of it is
    void UpdateText(Zasoby::ItemType Jaki, const std::string& Ile);

private:
    bool missed = false;
};
