#include "game/hud/HandInSight.h"

#include "engine/object/Describe.h"
#include "engine/ui/RectTransform.h"

DESCRIBE(HandInSight)

void HandInSight::LateUpdate() {
    constexpr float Reach = 1.36f, Tilt = 60;            // of its height, when it has breathed in; degrees
    static constexpr Vector2 BesideTheWords(37, -65);   // canvas units along the tilted hand
    const RectTransform& box = *object->Get<RectTransform>();
    RectTransform& look = *object->Child(0)->Get<RectTransform>();
    if (!usual) usual = look.AnchoredPosition(), height = box.WorldRect().height;
    const bool low = object->Position().y < Reach * height;
    object->SetRotation(Quaternion::Euler({0, 0, low ? Tilt : 0}));
    const Ref<Object> key = object->Parent()->FindChild("Key/Cap");   // of the gamepad, below a round button: it points at that
    const Rect sign = key && key->Active() ? key->Get<RectTransform>()->WorldRect() : Rect();
    const bool hides = sign.height > 0 && sign.Max().y < object->Position().y;
    const float lower = hides ? (sign.y - object->Position().y) * box.Size().y / height : usual->y;
    look.SetAnchoredPosition(low ? BesideTheWords : Vector2(usual->x, lower));
}
