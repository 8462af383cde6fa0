/*
 * Works out an element's size and local position from its anchors, pivot and parent. Sizes are
 * computed when asked for and cached; a change drops the cache here and in stretched children,
 * then tells the object that its pose changed and the canvas that it must draw anew. A driven
 * element skips the anchors and uses its stored size and position directly.
 */
#include "engine/ui/RectTransform.h"

#include <algorithm>

#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Layout.h"

DESCRIBE(RectTransform, anchorMin, anchorMax, pivot, anchoredPosition, sizeDelta, depth)

Ref<RectTransform> RectTransform::Create(std::string_view name, Ref<Object> parent) {
    return Object::Create(name, parent)->Add<RectTransform>();
}

RectTransform* RectTransform::Of(const Object& object) {
    static const Type* const own = &TypeOf<RectTransform>();
    for (Component* component : object.Components()) {
        // Compares the exact type, so a component of a derived class would not be found.
        if (&component->GetType() == own) return static_cast<RectTransform*>(component);
    }
    return nullptr;
}

void RectTransform::Attached() {
    object->SetPoseSource(this);
    for (Object* child : object->Children()) {
        // The children may have remembered this object as a parent without a rectangle. Its
        // pointer is still the same, so only forgetting it makes ParentRect look again.
        if (RectTransform* rect = Of(*child)) rect->knownParent = nullptr;
    }
}

RectTransform* RectTransform::ParentRect() const {
    const Object* parent = object->Parent().get();
    if (parent != knownParent) {
        knownParent = parent;
        parentRect = parent ? Of(*parent) : nullptr;
    }
    return parentRect;
}

Canvas* RectTransform::GetCanvas() const {
    for (const RectTransform* rect = this; rect; rect = rect->ParentRect()) {
        // The own object counts first. The walk ends at the first ancestor without a rectangle,
        // even if a canvas stands higher up.
        if (rect->ownCanvas) return rect->ownCanvas;
    }
    return nullptr;
}

void RectTransform::Redraw() const {
    if (Canvas* canvas = GetCanvas()) canvas->MarkChanged();
}

Vector2 RectTransform::ParentSize() const {
    const RectTransform* parent = ParentRect();
    return parent ? parent->Size() : Vector2();
}

Vector2 RectTransform::Size() const {
    if (!sizeKnown) {
        // Asks up the parents as far as needed. In a parent 800 wide, anchors at 0.25 and 0.75
        // with a delta of -20 give 800 * 0.5 - 20 = 380.
        size = driven ? sizeDelta : ParentSize() * (anchorMax - anchorMin) + sizeDelta;
        sizeKnown = true;
    }
    return size;
}

void RectTransform::SetSize(Axis axis, float length) {
    Vector2 wanted = Size();
    (axis == Axis::X ? wanted.x : wanted.y) = length;
    SetSize(wanted);
}

// --- Changes

void RectTransform::Moved() {
    object->PoseChanged();
    Redraw();
}

void RectTransform::Resized() {
    // Nobody has read the size since it was last dropped. Stretched children compute theirs
    // through this one, so they have nothing to drop either, and the walk can stop here.
    if (!sizeKnown) return;
    sizeKnown = false;
    Layout::SizeChanged(*this);
    for (Object* child : object->Children()) {
        RectTransform* rect = Of(*child);
        if (!rect) continue;
        // Each child's place hangs on this size, but only one with separate anchors changes its
        // own size with it.
        child->PoseChanged();
        if (!(rect->anchorMin == rect->anchorMax)) rect->Resized();
    }
}

void RectTransform::SetAnchors(Vector2 min, Vector2 max) {
    if (min == anchorMin && max == anchorMax) return;
    anchorMin = min;
    anchorMax = max;
    Resized();
    Moved();
}

void RectTransform::SetPivot(Vector2 newPivot) {
    if (newPivot == pivot) return;
    pivot = newPivot;
    // AnchorPlace counts from the parent's pivot, so the children's local positions shift although
    // no size changes.
    for (Object* child : object->Children()) child->PoseChanged();
    Moved();
}

void RectTransform::SetAnchoredPosition(Vector2 position) {
    if (position.x == anchoredPosition.x && position.y == anchoredPosition.y) return;
    anchoredPosition = position;
    Moved();
}

void RectTransform::SetSizeDelta(Vector2 newSize) {
    if (driven || (newSize.x == sizeDelta.x && newSize.y == sizeDelta.y)) return;
    sizeDelta = newSize;
    Resized();
    Moved();
}

void RectTransform::SetOffsets(Vector2 min, Vector2 max) {
    SetSizeDelta(max - min);
    // With pivot 0.5, offsets 10 and -30 give a delta of -40 and a position of 10 - 20 = -10.
    SetAnchoredPosition(min + pivot * (max - min));
}

void RectTransform::Stretch(float left, float bottom, float right, float top) {
    SetAnchors({0, 0}, {1, 1});
    // Offsets grow to the right and upwards, so the right and top margins turn negative.
    SetOffsets({left, bottom}, {-right, -top});
}

void RectTransform::Pin(Vector2 corner, Vector2 position) {
    SetAnchors(corner);
    SetPivot(corner);
    SetAnchoredPosition(position);
}

void RectTransform::PlaceFromEdge(Axis axis, float at, float length) {
    Vector2 min = anchorMin, max = anchorMax, size = sizeDelta, position = anchoredPosition;
    if (axis == Axis::X) {
        // With both anchors on the edge, the delta is the length itself. At 10 and 50 long, with
        // pivot 0.5, the position is 35; on the other axis it is -35, as y points up. The axis not
        // asked for keeps its values.
        min.x = max.x = 0;
        size.x = length;
        position.x = at + length * pivot.x;
    } else {
        min.y = max.y = 1;
        size.y = length;
        position.y = -at - length * (1 - pivot.y);
    }
    SetAnchors(min, max);
    SetSizeDelta(size);
    SetAnchoredPosition(position);
}

void RectTransform::Drive(Vector2 newSize, Vector3 position) {
    // Compared before the fields are overwritten; the first call counts as both moved and resized,
    // since until then the same numbers meant something relative to anchors.
    bool moved = !driven || !(anchoredPosition == position.XY()) || depth != position.z;
    bool resized = !driven || !(sizeDelta == newSize);
    driven = true;
    anchoredPosition = position;
    depth = position.z;
    sizeDelta = newSize;
    if (resized) {
        Resized();
        Redraw();
    }
    if (moved || resized) object->PoseChanged();   // what it shows keeps its place in it
}

// --- The object's place

Vector2 RectTransform::AnchorPlace() const {
    const RectTransform* parent = ParentRect();
    if (!parent) return {};
    // In a parent 400 wide with its pivot in the middle, both anchors at 1 give (1 - 0.5) * 400 =
    // 200.
    return (anchorMin + (anchorMax - anchorMin) * pivot - parent->pivot) * parent->Size();
}

Vector3 RectTransform::LocalPosition() { return {driven ? anchoredPosition : AnchorPlace() + anchoredPosition, depth}; }

void RectTransform::SetLocalPosition(Vector3 position) {
    if (driven) return;
    depth = position.z;
    // The inverse of LocalPosition: the anchors stay and the offset from them takes up the
    // difference.
    anchoredPosition = position.XY() - AnchorPlace();
    Redraw();
}

void RectTransform::ParentChanged() {
    knownParent = nullptr;
    Resized();
    Moved();
}

Rect RectTransform::WorldRect() const {
    Rect own = GetRect();
    const Matrix& toWorld = object->ToWorld();
    Vector2 low(Infinity, Infinity), high(-Infinity, -Infinity);
    // All four are needed, as a turned rectangle can have any of them outermost.
    for (Vector2 corner :
         {own.Min(), own.Max(), Vector2(own.x, own.y + own.height), Vector2(own.x + own.width, own.y)}) {
        Vector3 at = toWorld.Point(corner);
        low = {std::min(low.x, at.x), std::min(low.y, at.y)};
        high = {std::max(high.x, at.x), std::max(high.y, at.y)};
    }
    return Rect::FromCorners(low, high);
}

bool RectTransform::ScreenToLocal(Vector2 screen, const Camera* camera, Vector2& local) const {
    Matrix toLocal = object->ToLocal();
    if (!camera) {
        local = toLocal.Point(screen);
        return true;
    }
    // Two depths under the same pixel give a ray, which is cut with the element's plane z = 0.
    // From z 4 with a step of -2 it goes two steps on. A ray along the plane returns false and
    // leaves `local` untouched.
    Vector3 from = toLocal.Point(camera->ScreenToWorld({screen.x, screen.y, 1}));
    Vector3 way = toLocal.Point(camera->ScreenToWorld({screen.x, screen.y, 2})) - from;
    if (std::fabs(way.z) < 1e-9f) return false;
    local = from - way * (from.z / way.z);
    return true;
}

bool RectTransform::ScreenToLocal(Vector2 screen, Vector2& local) const {
    const Canvas* canvas = GetCanvas();
    return ScreenToLocal(screen, canvas ? canvas->ViewCamera().get() : nullptr, local);
}

// --- Its canvas and its layout hear of it

void RectTransform::OnEnable() {
    // A group places only active children, so the parent has to arrange the others anew when one
    // comes or goes.
    Layout::MarkParent(*this);
    Redraw();
}

void RectTransform::OnDisable() {
    Layout::MarkParent(*this);
    Redraw();
}

void RectTransform::OnChildrenChanged() {
    Layout::Mark(*this);
    Redraw();
}
