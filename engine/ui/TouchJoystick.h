#pragma once

#include "engine/object/AuthoredEvent.h"
#include "engine/ui/Graphic.h"

class OpacityGroup;
struct PointerEvent;

// A stick for a thumb on the screen: it stands where the finger goes down, anywhere in its rectangle, and springs home
// when it lifts, clear of notches. Background and knob are children of its object.
class TouchJoystick : public Graphic {
public:
    Ref<RectTransform> background, knob;
    bool horizontal = true, vertical = true;
    float range = 0;   // canvas units the knob moves at most; 0: half the background's width
    float restOpacity = 0.6f, pressedOpacity = 1;

    Vector2 RawValue;   // 1 long at most
    Vector2 NormalizedValue() const { return RawValue.Normalized(); }
    float Magnitude() const { return RawValue.Length(); }
    float ComputedMaxRange() const;

    AuthoredEvent<> pressed, dragged, released;
    AuthoredEvent<Vector2> valueChanged;   // every frame

    void Build(GraphicMesh&, Rect, float) override {}   // a place to touch, nothing to see

    void OnEnable();
    void Update();
    void OnDisable();
    void OnPointerDown(PointerEvent& event);
    void OnPointerUp(PointerEvent& event);
    void OnDrag(PointerEvent&) {}   // lists around it don't scroll

protected:
    static constexpr int NoPointer = -2147483647 - 1;

    // Places are in its own space.
    virtual void Down(int pointer, Vector2 place);
    virtual void Move(Vector2 place);
    virtual void Up(int pointer);
    void Reset();   // knob and values at rest
    Vector2 Home() const;   // where they rest
    void MoveKnob(Vector2 from, Vector2 by);

    int activePointer = NoPointer;
    Vector2 neutral;   // where the knob rests

private:
    Vector2 authored;   // where the background stands, from the lower left corner
    float opacity = 0;
};
