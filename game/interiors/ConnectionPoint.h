#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "game/common/ConnectionDirection.h"

class Doors;
class Room;

// A place on a room's side where a door or a passage to the next room can be. It lies directly below the room: on a
// left or right side 3 above the floor, above and below at whole cells.
class ConnectionPoint : public Component {
public:
    enum class Typ { None, Enter, Exit };
    using ConnectionDirection = ::ConnectionDirection;

    Typ JakieTyp = Typ::None;
    Ref<Room> RoomSkr;                                  // its room; it finds it by itself
    Ref<Object> WlaczGdyWybrany, WylaczGdyWybrany;      // shown while it is open, and while it is closed
    ConnectionDirection connectionDirection = ConnectionDirection::Up;   // the side on which it lies
    bool isUsed_ = false;                               // there is an opening
    bool WejscieDoDungeonu = false;                     // the way in from outside
    Ref<Object> TrigWejscieDoDungeonu;                  // notices who comes in there
    bool NieZamykajBoUzywamTego = false;                // stays open
    Ref<Room> ConnectedRoom;                            // beyond it
    Ref<ConnectionPoint> ConnectedConnectionPoint;
    Ref<Doors> Door;                                    // none: an open passage
    Ref<Object> Okno, Sciana;                           // a window, and the wall in its place
    bool ZawszeSpamujDrzwi = false;                     // aboard it always gets a door

    Vector3 GetDirectionVector() const;                 // out of the room
    Vector3 GetOppositeDirectionVector() const { return GetDirectionVector() * -1.0f; }
    static ConnectionDirection PobierzPrzeciwnyKierunek(ConnectionDirection direction);
    bool Vertical() const { return connectionDirection == ConnectionDirection::Up || connectionDirection == ConnectionDirection::Down; }

    void Wybrany();
    void NieWybrany();

    void OnCreate();
};
