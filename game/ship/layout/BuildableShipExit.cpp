/*
 * Chooses the side on which a built exit opens to the outside, and puts the door there.
 * KonfigurujWyjscie goes by the room's connected points: with none the door is taken away, with
 * one it goes opposite. The choice stays in _externalConnectionPoint, so later calls keep it until
 * a room is joined there.
 */
#include "game/ship/layout/BuildableShipExit.h"

#include <algorithm>

#include "engine/object/Describe.h"
#include "game/interiors/doors/Doors.h"
#include "game/interiors/Room.h"
#include "game/ship/walls/Room_DestrManager.h"

DESCRIBE(BuildableShipExit)

Ref<BuildableShipExit> BuildableShipExit::Of(const Ref<Room>& room) {
    Ref<BuildableShipExit> found = room ? room->object->Get<BuildableShipExit>() : nullptr;
    return found && found->Enabled() ? found : nullptr;
}

Ref<ConnectionPoint> BuildableShipExit::PointTo(Direction direction) const {
    Ref<Room> room = object->Get<Room>();
    for (const Ref<ConnectionPoint>& point : room->ConnectionPoints) {
        if (point && point->connectionDirection == direction) return point;
    }
    return nullptr;
}

void BuildableShipExit::PrzywrocKierunekWyjscia(Direction direction) { _externalConnectionPoint = PointTo(direction); }

void BuildableShipExit::UsunDrzwiJesliSa(const Ref<ConnectionPoint>& point) {
    if (!point->Door) return;
    point->Door->object->SetActive(false);
    Destroy(point->Door->object);
    // Forgotten at once, because KonfigurujWyjscie makes a new door only where none is entered.
    point->Door = nullptr;
}

bool BuildableShipExit::KonfigurujWyjscie() {
    if (!_room) _room = object->Get<Room>();
    if (!_room) return false;
    std::vector<Ref<ConnectionPoint>> connected;
    for (const Ref<ConnectionPoint>& point : _room->ConnectionPoints) {
        if (point && point->ConnectedConnectionPoint) connected.push_back(point);
    }
    Ref<ConnectionPoint>& outer = _externalConnectionPoint;
    if (connected.empty()) {
        if (outer) {
            UsunDrzwiJesliSa(outer);
            _room->WlaczSciane(outer);
        }
        outer = nullptr;
        return false;
    }
    // Something was built where the door led, so the side is chosen anew or the room becomes a
    // passage.
    if (outer && outer->ConnectedConnectionPoint) outer = nullptr;
    if (connected.size() > 1 && !outer) return true;   // a passage
    // Joined by its left side only, the room gets its door on the right.
    if (!outer) outer = PointTo(ConnectionPoint::PobierzPrzeciwnyKierunek(connected.front()->connectionDirection));
    if (!outer) {
        Log::Error("Budowane wyjscie nie ma punktu po przeciwnej stronie.", this);
        return false;
    }
    for (const Ref<ConnectionPoint>& point : _room->ConnectionPoints) {
        // Free sides other than the chosen one lose their doors, so that one way out remains.
        if (point && point != outer && !point->ConnectedConnectionPoint) UsunDrzwiJesliSa(point);
    }
    outer->ZawszeSpamujDrzwi = false;
    object->Get<Room_DestrManager>()->OpenFor([&] { _room->PrzygotujScianePodZewnetrzneDrzwi(outer); });
    if (!outer->Door) {
        Ref<Object> door = _room->ZespamujDorr(outer);
        outer->Door = door ? door->GetBelow<Doors>(true) : nullptr;
    }
    // False too when no door could be made.
    return outer->Door.Alive();
}
