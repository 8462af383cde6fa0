#pragma once

#include <optional>
#include <vector>

#include "engine/data/Map.h"
#include "engine/math/Rect.h"
#include "engine/object/Component.h"
#include "game/common/WayThere.h"

class ArrowSign;
class MyFunction;

// Points the player at things: an arrow over each while it is on the screen, at the edge in its direction while it isn't.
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
        std::optional<WayThere> hatch;               // the first one on his way there
        double looksAgain = 0;                       // for it; real time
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
    std::optional<Vector2> GuidesTo(Vector2 near, Vector2 pixel) const;   // where one sends him who taps there, or on the arrow
    Ref<Object> GetCarryDestinationArrow() const { return CarryDestinationArrow; }

    // Parts of the screen, from the lower left; `margin` inside.
    static Rect GetViewportRect(bool respectSafeArea, float margin);

    void OnCreate() { instance = this; }
    void LateUpdate();

private:
    bool Leads(const Pointer& pointer) const;   // him to it; others only tell where somebody or something is
    void Place(const Ref<Object>& target, Pointer& pointer);
    void LookForHatch(const Ref<Object>& target, Pointer& pointer, Vector2 place);   // on his way to that place aboard
    void PlaceInSight(const Object& target, Object& arrow, const WayThere& way, const Ref<ArrowSign>& sign) const;
    void PlaceAtEdge(const Pointer& pointer, Vector2 view) const;   // towards that part of the screen
    void HideCrowded() const;
    std::vector<Ref<Object>> toRemove;
};

// The older, plainer way to ask for an arrow: it is always shown, near the edge, and as large as it is.
class Pointer_Manager : public Component {
public:
    void AddPointer(Ref<Object> target, Ref<Object> pointerPrefab, bool rotate, bool indicateDirectionIfOffScreen);
    void RemovePointer(Ref<Object> target) { PointerManager::instance->RemovePointer(target); }
    bool IsThisTargetOnTheList(Ref<Object> target) const { return PointerManager::instance->IsThisTargetOnTheList(target); }
};
