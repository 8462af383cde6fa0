/*
 * Marks the shelves that can take the item on top of the captain's load. At each interval Update
 * finds the captain's hands again, then compares the shelves wanted now with the markers in
 * _activeHints: outdated ones go, new ones are made, the rest are moved. A marker must be taken
 * from the PointerManager before it is destroyed. OnDisable removes all markers and both event
 * subscriptions.
 */
#include "game/ship/stores/MyShipCarryDestinationHints.h"

#include <algorithm>
#include <vector>

#include "engine/object/Describe.h"
#include "engine/time/Time.h"
#include "game/captain/carrying/ToCoNiose.h"
#include "game/common/MyFunction.h"
#include "game/common/OfCaptain.h"
#include "game/hints/ArrowSign.h"
#include "game/hints/PointerManager.h"
#include "game/save/DataCr.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/machines/MaszynaPrzetwarzajaca.h"
#include "game/ship/stores/AsortymentStatkuSO.h"
#include "game/ship/stores/Pulki.h"
#include "game/ship/stores/StatekPaliwo.h"

DESCRIBE(MyShipCarryDestinationHints)

void MyShipCarryDestinationHints::Update() {
    // Real time, so the interval does not depend on the speed of the game's clock.
    if (Time::RealNow() < _nextRefreshTime) return;
    _nextRefreshTime = Time::RealNow() + RefreshInterval;
    RefreshPlayerReference();
    RefreshHints();
}

void MyShipCarryDestinationHints::RefreshPlayerReference() {
    Ref<ToCoNiose> carried = OfCaptain<ToCoNiose>();
    if (carried == _carriedItems) return;
    // The old hands are unsubscribed before the reference is overwritten; afterwards they could no
    // longer be reached.
    if (_carriedItems) {
        _carriedItems->PrzyjalNowaRzecz.Remove(this, &MyShipCarryDestinationHints::OnCarriedItemsChanged);
        _carriedItems->UsunalRzecz.Remove(this, &MyShipCarryDestinationHints::OnCarriedItemsChanged);
    }
    _carriedItems = carried;
    if (!carried) return;
    carried->PrzyjalNowaRzecz.Add(this, &MyShipCarryDestinationHints::OnCarriedItemsChanged);
    carried->UsunalRzecz.Add(this, &MyShipCarryDestinationHints::OnCarriedItemsChanged);
}

Zasoby::ItemType MyShipCarryDestinationHints::WhatIsOnTop() const {
    constexpr int FromLevel = 2;
    const Ref<MyShip_Manager>& ship = MyShip_Manager::instance;
    bool steers = ship && ship->ObecnyStanInterfacu() == MyShip_Manager::StanInterfacu::SterujLudkiem;
    // None covers every reason to show nothing: the captain is not being steered, a manager is
    // missing, or the level is below 2. RefreshHints then clears the markers.
    if (!steers || !PointerManager::instance || !DataCr::instance || DataCr::instance->InstDataKlas->Level < FromLevel) return Zasoby::None;
    // Only the last item counts. With fuel below and a potato on top, only shelves that take
    // potatoes are marked.
    return _carriedItems && _carriedItems->ActiveAndEnabled() && !_carriedItems->items.empty() ? _carriedItems->items.back().typ : Zasoby::None;
}

// The funnel of the lander's tank is high up already. A boiler takes potatoes from whoever stands before it, and its shelf is
// easily overlooked.
static Vector3 MarkerPlace(const Ref<Object>& shelf) {
    const Ref<StatekPaliwo>& tank = StatekPaliwo::instance;
    const bool funnel = tank && tank->InputPulki->object == shelf;
    if (std::ranges::count(StatekPaliwo::TraysOfBoilers(), shelf, [](const Ref<Pulki>& tray) { return tray->GetTransform(); }) > 0) return shelf->GetAbove<MaszynaPrzetwarzajaca>()->object->Position();
    // Other shelves get their marker raised by the offset; the funnel gets it at its own height.
    return shelf->Position() + Vector3(0, funnel ? 0 : MyShipCarryDestinationHints::MarkerWorldOffsetY);
}

void MyShipCarryDestinationHints::RefreshHints() {
    Zasoby::ItemType type = WhatIsOnTop();
    if (type == Zasoby::None) return ClearHints();
    std::vector<Ref<Object>> wanted;
    for (const Ref<IShelf>& shelf : Assets::Find<AsortymentStatkuSO>("Ship/Assortment")->PolkiDoUzupelniania) {
        // A shelf that is inactive or has no room for one more drops out here, and so loses its
        // marker in the same pass.
        if (shelf && shelf->GetTransform()->Active() && shelf->CzyMogePrzyjacZasob(type)) wanted.push_back(shelf->GetTransform());
    }
    // Collected first and removed in a second loop, so that the map does not change while it is
    // being walked.
    std::vector<Ref<Object>> gone;
    for (const auto& [shelf, marker] : _activeHints) {
        // An entry whose marker has vanished counts as gone, too. If its shelf is still wanted,
        // the last loop makes a new one.
        if (!shelf || !marker || std::find(wanted.begin(), wanted.end(), shelf) == wanted.end()) gone.push_back(shelf);
    }
    for (const Ref<Object>& shelf : gone) {
        Ref<Object> marker = _activeHints.At(shelf);
        if (marker) PointerManager::instance->RemovePointer(marker);
        Destroy(marker);
        _activeHints.Remove(shelf);
    }
    for (const Ref<Object>& shelf : wanted) {
        if (!_activeHints.Contains(shelf)) CreateHint(shelf);
        else _activeHints.At(shelf)->SetPosition(MarkerPlace(shelf));
    }
}

void MyShipCarryDestinationHints::CreateHint(const Ref<Object>& shelf) {
    PointerManager& pointers = *PointerManager::instance;
    Ref<Object> marker = Object::Create("CarryHint_" + shelf->name, object);
    marker->SetPosition(MarkerPlace(shelf));
    // The picture is chosen before the marker is handed to the pointers.
    marker->Add<ArrowSign>()->picture = ArrowSign::PictureOf(*shelf);
    pointers.AddPointer(marker, pointers.GetCarryDestinationArrow(), true, true, true, ScreenEdgeMargin, false, true);
    // Entered under the shelf, which is how the next pass finds it and avoids a second marker.
    _activeHints[shelf] = marker;
}

void MyShipCarryDestinationHints::ClearHints() {
    for (const auto& [shelf, marker] : _activeHints) {
        // The PointerManager may already be gone here, for instance when the scene ends; the
        // markers are destroyed all the same.
        if (marker && PointerManager::instance) PointerManager::instance->RemovePointer(marker);
        Destroy(marker);
    }
    _activeHints = {};
}

void MyShipCarryDestinationHints::OnDisable() {
    ClearHints();
    if (!_carriedItems) return;
    _carriedItems->PrzyjalNowaRzecz.Remove(this, &MyShipCarryDestinationHints::OnCarriedItemsChanged);
    _carriedItems->UsunalRzecz.Remove(this, &MyShipCarryDestinationHints::OnCarriedItemsChanged);
    // Forgotten, so that after enabling again RefreshPlayerReference sees a change and subscribes
    // anew, even to the same hands.
    _carriedItems = nullptr;
}
