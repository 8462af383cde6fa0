#pragma once

#include "engine/data/Map.h"
#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "game/common/goods/Zasoby.h"

class Object;
class ToCoNiose;

// While the captain carries something aboard, arrows lead him to the shelves that want what lies on top.
class MyShipCarryDestinationHints : public Component {
public:
    static constexpr float RefreshInterval = 0.2f;      // s of real time
    static constexpr float MarkerWorldOffsetY = 1.15f;  // above the shelf
    static constexpr float ScreenEdgeMargin = 0.075f;

    void RefreshHints();
    void ClearHints();
    size_t Count() const { return _activeHints.size(); }

    void OnEnable() { _nextRefreshTime = 0; }
    void Update();
    void OnDisable();

private:
    Zasoby::ItemType WhatIsOnTop() const;               // None: no hints now
    void RefreshPlayerReference();
    void OnCarriedItemsChanged() { _nextRefreshTime = 0; }
    void CreateHint(const Ref<Object>& shelf);

    Map<Ref<Object>, Ref<Object>> _activeHints;         // a marker over each shelf
    Ref<ToCoNiose> _carriedItems;                       // of the captain
    double _nextRefreshTime = 0;                        // real time
};
