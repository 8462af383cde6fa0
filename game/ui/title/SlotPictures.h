#pragma once

#include <functional>
#include <string>

#include "engine/math/Color.h"
#include "engine/math/Vector.h"
#include "engine/object/Ref.h"

class Sprite;
class Texture;

// The frames and signs of the save-slot cards, painted pixel by pixel when they are first asked for.
class SlotPictures {
public:
    ~SlotPictures();

    Ref<Sprite> GetSlotFrameSprite(bool icon);   // of a card, or of the icon on it; their corners keep their size
    Ref<Sprite> GetSlotRenameSprite();           // a pencil
    Ref<Sprite> GetSlotDeleteSprite();           // a bin

    // From a point to the edge of a rounded rectangle around the origin; negative inside.
    static float RoundedBoxDistance(Vector2 point, Vector2 halfSize, float radius);

private:
    struct Painted {
        Ref<Texture> texture;
        Ref<Sprite> sprite;
    };
    using Paint = std::function<Color(Vector2 point)>;   // from the middle, y up
    static Ref<Sprite> Make(Painted& kept, const std::string& name, int size, float border, const Paint& paint);

    Painted _slotFrame, _slotIconFrame, _slotRename, _slotDelete;
};
