#pragma once

#include "engine/math/Rect.h"
#include "engine/object/Component.h"
#include "engine/object/Object.h"

class Camera;
class Canvas;

template <class... T>
struct Types;

enum class Axis : uint8_t { X, Y };

// Where an interface element stands in its parent. Its edges hang on two anchors, given as parts of the parent's size;
// y points up, lengths are canvas units. Every value follows at once when another one, the parent or the screen
// changes. It stays as long as its object does.
class RectTransform : public Component, public PoseSource {
public:
    static constexpr bool OnlyOne = true;

    // A new object with a rectangle, in the middle of its parent.
    static Ref<RectTransform> Create(std::string_view name, Ref<Object> parent);
    static RectTransform* Of(const Object& object);   // none without one

    Vector2 AnchorMin() const { return anchorMin; }
    Vector2 AnchorMax() const { return anchorMax; }
    void SetAnchors(Vector2 min, Vector2 max);
    void SetAnchors(Vector2 both) { SetAnchors(both, both); }
    Vector2 Pivot() const { return pivot; }   // parts of its own size: turns and grows around it
    void SetPivot(Vector2 newPivot);
    Vector2 AnchoredPosition() const { return anchoredPosition; }   // of the pivot, from its place between the anchors
    void SetAnchoredPosition(Vector2 position);
    Vector2 SizeDelta() const { return sizeDelta; }   // its size minus the distance of the anchors
    void SetSizeDelta(Vector2 size);
    Vector2 OffsetMin() const {
        return anchoredPosition - pivot * sizeDelta;
    }   // lower left corner from the lower anchor
    Vector2 OffsetMax() const { return anchoredPosition + (Vector2(1, 1) - pivot) * sizeDelta; }
    void SetOffsets(Vector2 min, Vector2 max);

    // Covers its parent but for these margins.
    void Stretch(float left = 0, float bottom = 0, float right = 0, float top = 0);
    // Anchors and pivot in one: (1, 1) hangs the upper right corner on the parent's.
    void Pin(Vector2 corner, Vector2 position = {});

    // At this distance from the parent's left or upper edge, and this long.
    void PlaceFromEdge(Axis axis, float at, float length);

    Vector2 Size() const;
    void SetSize(Vector2 size) {
        SetSizeDelta(size - ParentSize() * (anchorMax - anchorMin));
    }   // whatever the anchors
    void SetSize(Axis axis, float length);
    Rect GetRect() const {
        return Rect::FromCorners(pivot * Size() * -1, (Vector2(1, 1) - pivot) * Size());
    }   // around the pivot

    Rect WorldRect() const;   // upright, around all corners; pixels on overlay canvases
    Vector3 WorldCenter() const { return object->PointToWorld(GetRect().Center()); }
    // Where a point of the screen (pixels) lies in it; the pivot is the origin. False when the camera looks past its
    // plane.
    bool ScreenToLocal(Vector2 screen, const Camera* camera, Vector2& local) const;
    bool ScreenToLocal(Vector2 screen, Vector2& local) const;   // through its canvas's camera

    Canvas* GetCanvas() const;   // the nearest above, or on its object; may be none
    RectTransform* ParentRect() const;

    void Redraw() const;   // its canvas draws anew, once, later in this frame

    // --- Place of the object
    Vector3 LocalPosition() override;
    void SetLocalPosition(Vector3 position) override;
    void ParentChanged() override;
    void TurnedOrScaled() override { Redraw(); }

    void Attached() override;
    void OnEnable();
    void OnDisable();
    void OnChildrenChanged();

private:
    friend class Canvas;
    friend class Layout;
    Vector2 ParentSize() const;
    Vector2 AnchorPlace() const;   // between the anchors, from the parent's pivot
    void Moved();
    void Resized();
    void Drive(Vector2 size, Vector3 position);   // canvases that follow the screen

    Vector2 anchorMin{0.5f, 0.5f}, anchorMax{0.5f, 0.5f}, pivot{0.5f, 0.5f}, anchoredPosition, sizeDelta{100, 100};
    float depth = 0;   // local z
    bool driven = false;
    mutable bool sizeKnown = false;   // if it isn't, it isn't for those below that are stretched either
    bool waitsForLayout = false;
    mutable Vector2 size;
    Vector2 toldSize{-1, -1};      // the one that OnRectChanged last told of
    Canvas* ownCanvas = nullptr;   // on the same object
    mutable const Object* knownParent = nullptr;
    mutable RectTransform* parentRect = nullptr;
};
