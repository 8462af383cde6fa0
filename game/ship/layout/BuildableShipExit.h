#pragma once

#include "engine/object/Component.h"
#include "game/interiors/ConnectionPoint.h"

class Room;

// On a room that the player builds as a way out of the ship. Its outer door lies opposite the room it was built on; between
// two rooms it is a passage.
class BuildableShipExit : public Component {
public:
    using Direction = ConnectionPoint::ConnectionDirection;

    static Ref<BuildableShipExit> Of(const Ref<Room>& room);              // none: it is no way out

    const Ref<ConnectionPoint>& ExternalConnectionPoint() const { return _externalConnectionPoint; }   // the outer door's; may be none
    bool CzyToWyjscieZewnetrzne(const Ref<ConnectionPoint>& connectionPoint) const { return connectionPoint && connectionPoint == _externalConnectionPoint; }
    bool KonfigurujWyjscie();                                             // after every change of the ship; false: it leads nowhere
    void PrzywrocKierunekWyjscia(Direction direction);                    // as it was saved
    void ResetujKonfiguracjePoOdlaczeniu() { _externalConnectionPoint = nullptr; }

private:
    static void UsunDrzwiJesliSa(const Ref<ConnectionPoint>& point);
    Ref<ConnectionPoint> PointTo(Direction direction) const;

    Ref<Room> _room;
    Ref<ConnectionPoint> _externalConnectionPoint;
};
