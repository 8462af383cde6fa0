#pragma once

#include <optional>
#include <vector>

#include "engine/data/Map.h"
#include "engine/math/Rect.h"
#include "engine/object/Component.h"

class MyFunction;
class OpacityGroup;
class RectTransform;
class Sprite;

// Points the player at things: an arrow over each while it is on the screen, at the edge in its direction while it isn't.
// Who is outside his ship is led to a door first, and who is aboard to one when he has to go out.
// Arrows point to the right in their templates and come from the pool "GUI".
class PointerManager : public Component {
public:
    struct Pointer {
        Ref<Object> PointerZesp;                     // the arrow
        bool Rotate = false;                         // towards the target
        bool IndicateDirectionIfOffScreen = false;   // else it waits in the middle of the screen
        bool ShowPointerWhenOnScreen = false;
        float OffsetFromEdge = 0.04f;                // part of the screen
        bool PowiekszajGdyPozaEkranem = false;       // twice as large at the edge
        bool RespectSafeArea = false;
        Ref<Object> Template;                        // of the arrow
    };
    static inline Ref<PointerManager> instance;
    Ref<MyFunction> myFunction;
    Ref<Object> RegularArrow, SmallArrow, SmallArrowRed, ShipArrow, EnemyArrow, Celowniczek /* crosshair */, CarryDestinationArrow;
    Map<Ref<Object>, Pointer> pointers;   // by target

    void AddPointer(Ref<Object> target, Ref<Object> pointerPrefab, bool rotate, bool indicateDirectionIfOffScreen, bool showPointerWhenOnScreen,
                    float offsetFromEdgeT, bool PowiekszajGdyPozaEkranem, bool respectSafeArea);
    void RemovePointer(Ref<Object> target);
    bool IsThisTargetOnTheList(Ref<Object> target) const { return pointers.Find(target) != nullptr; }
    bool IsSeen(const Ref<Object>& target) const;   // its arrow
    bool ShowsWhereItBelongs() const;             // what he carries
    static bool HasErrandNear(float within, const Ref<Object>& but = {});   // of the captain, world units; not counting what that belongs to
    std::optional<Vector2> GuidesTo(Vector2 near, Vector2 pixel) const;   // where one sends him who taps there, or on the arrow: to a thing, or to the door on the way to it
    Ref<Object> GetCarryDestinationArrow() const { return CarryDestinationArrow; }

    // Parts of the screen, from the lower left; `margin` inside.
    static Rect GetViewportRect(bool respectSafeArea, float margin);

    void OnCreate() { instance = this; }
    void LateUpdate();

private:
    struct Aim;
    void Place(const Ref<Object>& target, const Pointer& pointer) const;
    bool IsOfNoUse(const Ref<Object>& target, const Pointer& pointer, bool onScreen) const;   // now: it would only hide something
    float Bearing(const Aim& aim) const;
    void PlaceLook(const Aim& aim, Vector2 tip) const;
    void HideCrowded() const;
    bool BehindHull(const Ref<Object>& target) const;   // he has to pass the door first
    bool IsEnemy(const Ref<Object>& target) const;
    std::vector<Ref<Object>> toRemove;
    std::optional<Vector3> door;   // of the ship, nearest to the captain
    bool aboard = false;           // he is on this side of it
    bool handsFull = false;        // first he is led to where that belongs
};

// How an arrow to this thing looks, or to what belongs to it.
class ArrowSign : public Component {
public:
    enum class Side {
        Any,           // between him and the thing, or over it
        Above, Below,
        Left, Right,   // the other one, where this one lies beyond the hull or the screen
        AwayFromHim    // left or right
    };
    Ref<Sprite> picture;   // at the arrow that leads here from beyond the screen's edge; none: that of the room
    Ref<Object> at;        // what it points at; none: the thing's own place
    Side side = Side::Any;
    float rim = 0;         // world units from there to where the arrow ends; 0: as large as its collider

    static Ref<Sprite> PictureOf(const Object& thing);
};

// The older, plainer way to ask for an arrow: it is always shown, near the edge, and as large as it is.
class Pointer_Manager : public Component {
public:
    void AddPointer(Ref<Object> target, Ref<Object> pointerPrefab, bool rotate, bool indicateDirectionIfOffScreen);
    void RemovePointer(Ref<Object> target) { PointerManager::instance->RemovePointer(target); }
    bool IsThisTargetOnTheList(Ref<Object> target) const { return PointerManager::instance->IsThisTargetOnTheList(target); }
};

// A hand that points from below, or from the right where the screen ends too soon.
class HandInSight : public Component {
public:
    void LateUpdate();

private:
    std::optional<Vector2> usual;   // place of its picture
    float height = 0;               // pixels
};

// A mark that breathes, also while the game stands still.
class DestinationHintPulse : public Component {
public:
    Ref<RectTransform> pulsujacyElement;   // none: the first child
    Ref<OpacityGroup> canvasGroup;         // none: its own
    float pulsePeriod = 0.9f;              // s
    float scaleAmount = 0.09f, minimumAlpha = 0.72f, maximumAlpha = 0.96f;

    void OnEnable();
    void Update();
    void OnDisable();

private:
    void Apply(float pulse);
    Vector3 baseScale{1, 1, 1};
};
