#pragma once

#include "engine/ui/Control.h"

// A value that is set along a line. The handle slides in its parent's rectangle, and so does the end of the fill.
class Slider : public Control {
public:
    enum class Direction : uint8_t { LeftToRight, RightToLeft, BottomToTop, TopToBottom };

    AuthoredEvent<float> changed;

    float Value() const { return value; }
    void Set(float newValue);   // kept in its range; tells listeners when it changes
    void SetQuietly(float newValue);
    float Low() const { return low; }
    float High() const { return high; }
    void SetRange(float newLow, float newHigh);
    void SetWholeNumbers(bool on);
    void SetParts(Ref<RectTransform> newFill, Ref<RectTransform> newHandle);   // each may be none

    float Part() const { return high == low ? 0 : Clamp01((value - low) / (high - low)); }   // 0 to 1 of its range

    void OnEnable();
    void OnPointerDown(PointerEvent& event);
    void OnDragBegin(PointerEvent& event);
    void OnDrag(PointerEvent& event);
    void OnMove(SelectEvent& event);

private:
    float Fitting(float wanted) const;
    void Follow(const PointerEvent& event);
    void Show();
    bool Upright() const { return direction == Direction::BottomToTop || direction == Direction::TopToBottom; }
    bool Reversed() const { return direction == Direction::RightToLeft || direction == Direction::TopToBottom; }

    float value = 0, low = 0, high = 1;
    bool wholeNumbers = false;
    Direction direction = Direction::LeftToRight;
    Ref<RectTransform> fill, handle;
    Vector2 grip;   // where on the handle it was taken
};
