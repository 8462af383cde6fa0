/*
 * Moves a content rectangle behind a view and keeps it within its bounds. Pointer, wheel and
 * callers mostly leave a wish behind (velocity, rolled or revealed), and LateUpdate() turns it
 * into movement frame by frame; a drag and SetPosition() move the content at once. Excess() is the
 * one measure of the bounds, and the steps subtract it from a planned movement to stay inside.
 * Each change of place goes through Move(), which drops the axes that are switched off and raises
 * scrolled.
 */
#include "engine/ui/ScrollView.h"

#include "engine/object/Describe.h"
#include "engine/time/Time.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Layout.h"

DESCRIBE_ENUM(ScrollView::Movement, Free, Elastic, Clamped)
DESCRIBE(ScrollView, viewport, content, horizontal, vertical, movement, inertia, sensitivity, scrolled)

namespace {

constexpr float Slowing = 0.135f;    // part of the speed that is left after a second
constexpr float ReturnTime = 0.1f;   // s an overstretched content takes to come back

// Beyond its end the content follows the finger less and less, by at most the length of the view.
float Stretched(float beyond, float view) {
    // Pulled 400 beyond the end of a view of 400, the content gives way by (1 - 1 / 1.55) * 400,
    // about 142. The result approaches the view's length but never reaches it.
    return (1 - 1 / (std::fabs(beyond) * 0.55f / std::max(view, 1.0f) + 1)) * view * Sign(beyond);
}

}

RectTransform& ScrollView::View() const { return viewport ? *viewport : *RectTransform::Of(*object); }

void ScrollView::OnEnable() { Stop(); }
void ScrollView::OnDisable() {
    Stop();
    dragging = false;
}

Rect ScrollView::ContentArea() const {
    Rect own = content->GetRect();
    // The content's rectangle is measured from its pivot, so the pivot is brought into the view's
    // space and the scaled edges are added to it.
    Vector2 origin = View().object->PointToLocal(content->object->Position());
    Vector3 scale = content->object->LocalScale();
    return {origin.x + own.x * scale.x, origin.y + own.y * scale.y, own.width * scale.x, own.height * scale.y};
}

// The result is signed, so that subtracting it from the movement ends exactly at the bound. With a
// view from 0 to 400 and a content from -500 to 500, moving up by 550 puts the lower edge at 50:
// the excess is 50 and 500 remains.
Vector2 ScrollView::Excess(Vector2 moved) const {
    if (movement == Movement::Free) return {};
    Rect view = View().GetRect(), area = ContentArea();
    // Short contents stay at their upper left.
    auto beyond = [](float low, float length, float viewLow, float viewLength, bool fromTop) {
        if (length <= viewLength + 0.01f) return fromTop ? low + length - (viewLow + viewLength) : low - viewLow;
        if (low > viewLow) return low - viewLow;
        if (low + length < viewLow + viewLength) return low + length - (viewLow + viewLength);
        return 0.0f;
    };
    return {horizontal ? beyond(area.x + moved.x, area.width, view.x, view.width, false) : 0,
            vertical ? beyond(area.y + moved.y, area.height, view.y, view.height, true) : 0};
}

void ScrollView::Move(Vector2 by) {
    if (!horizontal) by.x = 0;
    if (!vertical) by.y = 0;
    if (by.x == 0 && by.y == 0) return;
    content->SetAnchoredPosition(content->AnchoredPosition() + by);
    // Raised after the content has moved, so a listener that asks for Position() gets the same
    // value.
    scrolled.Raise(Position());
}

Vector2 ScrollView::Position() const {
    if (!content) return {};
    Rect view = View().GetRect(), area = ContentArea();
    auto part = [](float low, float length, float viewLow, float viewLength) {
        // A content that fits has no way to divide by, so it counts as being at one end or the
        // other.
        if (length <= viewLength) return viewLow > low ? 1.0f : 0.0f;
        return (viewLow - low) / (length - viewLength);
    };
    return {part(area.x, area.width, view.x, view.width), part(area.y, area.height, view.y, view.height)};
}

void ScrollView::SetPosition(Vector2 position) {
    if (!content) return;
    velocity = {};
    // The content's size may be out of date, and the position is a share of that size.
    Layout::Rebuild(content);
    Rect view = View().GetRect(), area = ContentArea();
    // With a content of 1000 in a view of 400, position 1 puts the lower edge 600 below the
    // view's, so the top is seen; 0 lets the lower edges meet.
    Vector2 target = view.Min() - position * (area.Size() - view.Size());
    Vector2 by = target - area.Min();
    if (area.height <= view.height) by.y = view.y + view.height - area.y - area.height;
    if (area.width <= view.width) by.x = view.x - area.x;
    Move(by);
    // Otherwise a drag under way would take this jump for speed.
    before = content->AnchoredPosition();
}

void ScrollView::Reveal(const RectTransform& element) {
    Stop();
    revealed = const_cast<RectTransform*>(&element);
}

bool ScrollView::ScrollOn(bool up) {
    if (!content || !vertical) return false;
    Rect view = View().GetRect(), area = ContentArea();
    float hidden = up ? area.y + area.height - view.y - view.height : view.y - area.y;
    if (hidden < 1) return false;
    float way = std::min(hidden, view.height / 2) * (up ? -1.0f : 1.0f);
    revealed = nullptr;
    // A speed that falls to Slowing of itself each second covers speed / -ln(Slowing) in all. So a
    // way of 200 needs a start of about 400 a second, and the glide ends close to the wanted
    // place.
    if (inertia) velocity.y = way * -std::log(Slowing);   // it slows down on the way
    else Move({0, way});
    return true;
}

void ScrollView::OnPointerDown(PointerEvent& event) {
    if (event.Left()) velocity = rolled = {};   // a finger stops it
}

void ScrollView::OnDragBegin(PointerEvent& event) {
    if (!event.Left() || !content) return;
    velocity = rolled = {};
    if (const Ref<EventSystem> events = EventSystem::Current()) events->LookAt(*this);
    // A pointer that can't be brought into the view's space starts no drag, and OnDrag() then does
    // nothing.
    dragging = View().ScreenToLocal(event.position, grip);
    start = before = content->AnchoredPosition();
}

void ScrollView::OnDrag(PointerEvent& event) {
    Vector2 now;
    if (!dragging || !content || !View().ScreenToLocal(event.position, now)) return;
    // Reckoned from where the drag began and not from the last event, so the damping beyond an end
    // doesn't add up and the content comes back in step with the finger.
    Vector2 by = start + (now - grip) - content->AnchoredPosition();
    Vector2 beyond = Excess(by);
    by -= beyond;
    if (movement == Movement::Elastic) {
        Vector2 view = View().Size();
        by += {Stretched(beyond.x, view.x), Stretched(beyond.y, view.y)};
    }
    Move(by);
}

void ScrollView::OnDragEnd(PointerEvent&) { dragging = false; }

void ScrollView::OnScroll(PointerEvent& event) {
    if (!content) return;
    Vector2 by = {event.scroll.x * sensitivity, -event.scroll.y * sensitivity};
    if (!vertical && by.x == 0) by = {-by.y, 0};   // a wheel turns rows as well
    // Further notches the same way add to what is still to go; a turn back drops it. It has to be
    // read before Stop() clears it.
    const Vector2 left = Dot(by, rolled) > 0 ? rolled : Vector2();
    Stop();
    rolled = by + left;
    if (const Ref<EventSystem> events = EventSystem::Current()) events->LookAt(*this);
}

// The wheel turns by notches; the eye follows a list that slides.
void ScrollView::Roll(float dt) {
    constexpr float Speed = 16;   // 1/s
    if (rolled == Vector2() || dt <= 0) return;
    // Each frame takes a share of the rest: at 60 frames a second, 100 units give about 27, then
    // 20, and so on. The last piece under one unit goes at once, or it would never end.
    const Vector2 by = rolled.Length() < 1 ? rolled : rolled * std::min(dt * Speed, 1.0f), allowed = by - Excess(by);
    // When a bound cut the step short, the rest of the turn is dropped, so the wheel doesn't keep
    // pushing against the end.
    rolled = allowed == by ? rolled - by : Vector2();
    Move(allowed);
}

void ScrollView::ShowFades() const {
    constexpr float Longest = 40;
    Ref<RectMask> mask = vertical ? View().object->Get<RectMask>() : nullptr;
    if (!mask) return;
    Rect view = View().GetRect(), area = ContentArea();
    // Each fade is as long as what is hidden on its side, up to Longest, so it shrinks away as
    // that end comes near.
    mask->SetFades(Clamp(Round(view.y - area.y), 0, Longest),
                   Clamp(Round(area.y + area.height - view.y - view.height), 0, Longest));
}

void ScrollView::LateUpdate() {
    if (!content) return;
    ShowFades();
    float dt = Time::RealDelta();
    Roll(dt);
    if (revealed && dt > 0) {
        Rect view = View().GetRect(), own = revealed->GetRect();
        Vector2 low = View().object->PointToLocal(revealed->object->PointToWorld(own.Min()));
        Vector2 high = View().object->PointToLocal(revealed->object->PointToWorld(own.Max()));
        auto needed = [](float low, float high, float viewLow, float viewHigh) {
            // Up to 20 units of air are kept around the element, less when it nearly fills the
            // view: 380 in a view of 400 gets 10 on each side.
            float air = std::min(20.0f, std::max((viewHigh - viewLow - (high - low)) / 2, 0.0f));
            return high > viewHigh - air ? viewHigh - air - high : low < viewLow + air ? viewLow + air - low : 0.0f;
        };
        Vector2 by(horizontal ? needed(low.x, high.x, view.x, view.x + view.width) : 0,
                   vertical ? needed(low.y, high.y, view.y, view.y + view.height) : 0);
        by -= Excess(by);
        Move(by * std::min(dt * 18, 1.0f));
        // The bounds were taken off before, so an element at the very end of the content, where
        // there is no room for the air, finishes as well.
        if (by.Length() < 0.5f) revealed = nullptr;
        before = content->AnchoredPosition();
        return;
    }
    if (dragging) {
        revealed = nullptr;
        // The speed is smoothed over several frames. Holding the finger still lets it fade, so
        // letting go after a pause throws nothing.
        if (inertia && dt > 0)
            velocity = Lerp(velocity, (content->AnchoredPosition() - before) / dt, std::min(dt * 10, 1.0f));
        before = content->AnchoredPosition();
        return;
    }
    Vector2 beyond = Excess({});
    if (beyond.LengthSquared() < 0.01f && velocity.LengthSquared() == 0) {
        before = content->AnchoredPosition();
        return;
    }
    Vector2 by;
    // Each axis takes one of four ways: an elastic content springs back, any other one beyond its
    // bounds returns at once, one within them glides on with inertia, and without inertia it
    // stops.
    auto advance = [&](float beyondHere, float& speed, float& way) {
        if (beyondHere != 0 && movement == Movement::Elastic) {
            way = SmoothDamp(beyondHere, 0, speed, ReturnTime, dt) - beyondHere;
            if (std::fabs(beyondHere + way) < 0.5f) way = -beyondHere, speed = 0;
        } else if (beyondHere != 0) {
            way = -beyondHere;
            speed = 0;
        } else if (inertia) {
            // The power of dt makes the slowing the same at any frame rate.
            speed *= std::pow(Slowing, dt);
            if (std::fabs(speed) < 5) speed = 0;
            way = speed * dt;
        } else {
            speed = 0;
        }
    };
    advance(beyond.x, velocity.x, by.x);
    advance(beyond.y, velocity.y, by.y);
    // A glide may pass the end within this frame. An elastic content is let through and springs
    // back from the next frame on.
    if (movement == Movement::Clamped) by -= Excess(by);
    Move(by);
    before = content->AnchoredPosition();
}
