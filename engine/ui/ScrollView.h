#pragma once

#include "engine/object/AuthoredEvent.h"
#include "engine/object/Component.h"
#include "engine/ui/RectTransform.h"

struct PointerEvent;

// Moves its content behind a window: by dragging, by the wheel, and on by itself when it is let go.
class ScrollView : public Component {
public:
    using Needs = Types<RectTransform>;
    enum class Movement : uint8_t { Free, Elastic, Clamped };

    AuthoredEvent<Vector2> scrolled;   // the new position

    Ref<RectTransform> viewport;   // none: its own rectangle; a RectMask on it cuts the content
    Ref<RectTransform> content;
    bool horizontal = false, vertical = true;
    Movement movement = Movement::Elastic;
    bool inertia = true;
    float sensitivity = 100;   // canvas units a notch of the wheel: about a row

    // 0 is the left or the bottom of the content, 1 its right or top.
    Vector2 Position() const;
    void SetPosition(Vector2 position);
    float VerticalPosition() const { return Position().y; }
    float HorizontalPosition() const { return Position().x; }
    void SetHorizontalPosition(float at) { SetPosition({at, Position().y}); }

    void Stop() {   // also on its way to an element that was selected
        velocity = rolled = {};
        revealed = nullptr;
    }
    void Reveal(const RectTransform& element);   // scrolls until all of it can be seen
    bool ScrollOn(bool up);                      // by half a view; false: nothing more lies that way

    void OnEnable();
    void OnDisable();
    void OnPointerDown(PointerEvent& event);
    void OnDragBegin(PointerEvent& event);
    void OnDrag(PointerEvent& event);
    void OnDragEnd(PointerEvent& event);
    void OnScroll(PointerEvent& event);
    void LateUpdate();

private:
    RectTransform& View() const;
    Rect ContentArea() const;              // in the viewport's space
    Vector2 Excess(Vector2 moved) const;   // how far the content would stand beyond its bounds after moving
    void Move(Vector2 by);
    void Roll(float dt);
    void ShowFades() const;   // towards what lies above and below the view

    Vector2 velocity;      // canvas units a second of real time
    Vector2 rolled;        // way that is left after the wheel was turned
    Vector2 grip, start;   // the pointer and the content when the drag began
    bool dragging = false;
    Vector2 before;                // content's place in the last frame
    Ref<RectTransform> revealed;   // once the layout is settled
};
