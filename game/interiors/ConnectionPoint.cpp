/*
 * Describes an opening on a room's side: which way it faces, which room it belongs to and which
 * objects show its state. Rooms and doors read and write its fields directly. Wybrany and
 * NieWybrany are exact opposites, so calling one undoes the other.
 */
#include "game/interiors/ConnectionPoint.h"

#include "engine/object/Describe.h"
#include "game/interiors/doors/Doors.h"
#include "game/interiors/Room.h"

DESCRIBE_ENUM(ConnectionPoint::Typ, None, Enter, Exit)
DESCRIBE(ConnectionPoint, JakieTyp, RoomSkr, WlaczGdyWybrany, WylaczGdyWybrany, connectionDirection, isUsed_, WejscieDoDungeonu, TrigWejscieDoDungeonu,
         NieZamykajBoUzywamTego, ConnectedRoom, ConnectedConnectionPoint, Door, Okno, Sciana, ZawszeSpamujDrzwi, Wybrany, NieWybrany)

void ConnectionPoint::OnCreate() {
    // A room set beforehand is kept; otherwise the search goes up through the objects above.
    if (!RoomSkr) RoomSkr = object->GetAbove<Room>(true);
}

Vector3 ConnectionPoint::GetDirectionVector() const {
    switch (connectionDirection) {
        case ConnectionDirection::Up: return {0, 1, 0};
        case ConnectionDirection::Down: return {0, -1, 0};
        case ConnectionDirection::Left: return {-1, 0, 0};
        case ConnectionDirection::Right: return {1, 0, 0};
    }
    // Reached only by a number outside the four sides; the zero vector then points nowhere.
    return {};
}

ConnectionPoint::ConnectionDirection ConnectionPoint::PobierzPrzeciwnyKierunek(ConnectionDirection direction) {
    switch (direction) {
        case ConnectionDirection::Up: return ConnectionDirection::Down;
        case ConnectionDirection::Down: return ConnectionDirection::Up;
        case ConnectionDirection::Left: return ConnectionDirection::Right;
        // Stands for Right, and for a number outside the four sides.
        default: return ConnectionDirection::Left;
    }
}

void ConnectionPoint::Wybrany() {
    if (WlaczGdyWybrany) WlaczGdyWybrany->SetActive(true);
    if (WylaczGdyWybrany) WylaczGdyWybrany->SetActive(false);
}

void ConnectionPoint::NieWybrany() {
    // Either object may be missing; the other is still switched.
    if (WlaczGdyWybrany) WlaczGdyWybrany->SetActive(false);
    if (WylaczGdyWybrany) WylaczGdyWybrany->SetActive(true);
}
