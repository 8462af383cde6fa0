/*
 * Finds the picture for an arrow and the direction it points in, with y growing upwards.
 */
#include "game/hints/ArrowSign.h"

#include "engine/object/Describe.h"
#include "engine/render/Sprite.h"
#include "game/common/MyFunction.h"

DESCRIBE_ENUM(ArrowSign::Side, Above, Below, Left, Right, AwayFromHim)
DESCRIBE(ArrowSign, picture, at, side, rim)

Ref<Sprite> ArrowSign::PictureOf(const Object& thing) {
    // A sign without a picture hands the search on to its object's parent; null if none has one.
    Ref<ArrowSign> sign = thing.GetAbove<ArrowSign>();
    while (sign && !sign->picture) sign = sign->object->Parent() ? sign->object->Parent()->GetAbove<ArrowSign>() : nullptr;
    return sign ? sign->picture : nullptr;
}

Vector2 ArrowSign::WayAt(const Ref<ArrowSign>& sign, Vector2 thing) {
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    // A captain at x 2 and a thing at 5 give {-1, 0}; without a captain it is {1, 0}.
    const bool isLeft = captain && captain->Position().x < thing.x;
    switch (sign ? sign->side : Side::Above) {
        case Side::Above: return {0, -1};
        case Side::Below: return {0, 1};
        case Side::Left: return {1, 0};
        case Side::Right: return {-1, 0};
        case Side::AwayFromHim: return {isLeft ? -1.0f : 1.0f, 0};
    }
    return {0, -1};
}
