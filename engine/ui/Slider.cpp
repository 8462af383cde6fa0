/*
 * Maps a value in a range to a place along a line and back. Pointer and direction input work out a
 * wanted value and give it to Set(), which fits it to the range, draws it through Show() and tells
 * listeners only of a real change. Show() works through anchors alone, so fill and handle keep
 * their place when the parent changes size.
 */
#include "engine/ui/Slider.h"

#include "engine/object/Describe.h"
#include "engine/ui/EventSystem.h"

DESCRIBE_ENUM(Slider::Direction, LeftToRight, RightToLeft, BottomToTop, TopToBottom)
DESCRIBE_FROM(Slider, Control, changed, value, low, high, wholeNumbers, direction, fill, handle)

float Slider::Fitting(float wanted) const {
    wanted = Clamp(wanted, low, high);
    return wholeNumbers ? Round(wanted) : wanted;
}

void Slider::SetQuietly(float newValue) {
    value = Fitting(newValue);
    Show();
}

void Slider::Set(float newValue) {
    float before = value;
    SetQuietly(newValue);
    // Compared after fitting, so pushing on against an end of the range raises nothing.
    if (value != before) changed.Raise(value);
}

void Slider::SetRange(float newLow, float newHigh) {
    low = newLow;
    high = std::max(newLow, newHigh);
    // The old value is fitted to the new range. Even when it stays the same, Set() redraws, since
    // its share of the range may differ.
    Set(value);
}

void Slider::SetWholeNumbers(bool on) {
    wholeNumbers = on;
    Set(value);
}

void Slider::SetParts(Ref<RectTransform> newFill, Ref<RectTransform> newHandle) {
    fill = newFill;
    handle = newHandle;
    Show();
}

void Slider::OnEnable() {
    Control::OnEnable();
    Show();
}

void Slider::Show() {
    float at = Reversed() ? 1 - Part() : Part();
    if (fill) {
        Vector2 min(0, 0), max(1, 1);
        // The fill grows from the side where the value is lowest. At 0.3 from right to left, at is
        // 0.7 and becomes the left edge, so the right 30 percent is filled.
        float& end = Reversed() ? (Upright() ? min.y : min.x) : (Upright() ? max.y : max.x);
        end = at;
        fill->SetAnchors(min, max);
    }
    if (handle) {
        Vector2 min = handle->AnchorMin(), max = handle->AnchorMax();
        (Upright() ? min.y : min.x) = (Upright() ? max.y : max.x) = at;
        handle->SetAnchors(min, max);
    }
}

void Slider::Follow(const PointerEvent& event) {
    // The handle's parent is the line it slides on; without a handle that of the fill.
    Ref<RectTransform> part = handle ? handle : fill;
    RectTransform* line = part ? part->ParentRect() : RectTransform::Of(*object);
    Vector2 local;
    if (!line || !line->ScreenToLocal(event.position, local)) return;
    Rect area = line->GetRect();
    float length = Upright() ? area.height : area.width;
    if (length <= 0) return;
    // On a line from -100 to 100, a pointer at 50 gives 150 / 200 = 0.75, which in a range of 0 to
    // 10 sets 7.5.
    float at = Clamp01((Upright() ? local.y - grip.y - area.y : local.x - grip.x - area.x) / length);
    Set(low + (high - low) * (Reversed() ? 1 - at : at));
}

void Slider::OnPointerDown(PointerEvent& event) {
    Control::OnPointerDown(event);
    if (!event.Left() || !Usable()) return;
    // Cleared first, or a press beside the handle would still carry the offset of an earlier grip.
    grip = {};
    Vector2 local;
    bool onHandle = handle && handle->ScreenToLocal(event.position, local) && handle->GetRect().Contains(local);
    if (onHandle)
        grip = local - handle->GetRect().Center();   // taken aside of its middle, it doesn't jump
    else
        Follow(event);
}

void Slider::OnDragBegin(PointerEvent&) {}
void Slider::OnDrag(PointerEvent& event) {
    if (event.Left() && Usable()) Follow(event);
}

void Slider::OnMove(SelectEvent& event) {
    bool along = Upright() ? event.direction == MoveDirection::Up || event.direction == MoveDirection::Down
                           : event.direction == MoveDirection::Left || event.direction == MoveDirection::Right;
    // A direction across the line stays unused. One along it counts as used even when the value is
    // already at its end.
    if (!along || !Usable()) return;
    event.used = true;
    bool more = event.direction == MoveDirection::Right || event.direction == MoveDirection::Up;
    // A twentieth of the range, but at least 1 for whole numbers: 0 to 100 goes by 5, 0 to 10 by
    // 1.
    float step = wholeNumbers ? std::max(1.0f, Round((high - low) / 20)) : (high - low) / 20;
    Set(value + (more != Reversed() ? step : -step));
}
