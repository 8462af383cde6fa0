#pragma once

#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/AuthoredEvent.h"
#include "engine/object/Component.h"
#include "engine/object/Object.h"
#include "engine/physics/Layers.h"
#include "game/common/OnLayer.h"
#include "game/interiors/ConnectionPoint.h"
#include "game/interiors/rooms/CoBedzieWRoomie.h"

class Doors;
class DungeonCrator;
class Room;

// Gives an interior its way in: a door that faces open space, with a garage or a teleport room before it if one is asked
// for. Then it moves the place's `SpamPlayerPoz` there and tells the place.
class DorrSpawner : public Component {
public:
    bool enableFeature = true;
    LayerMask MaskiPlatform = LayerMask::Of({OnLayer::Platforms});             // what closes a way
    AuthoredEvent<Vector3, Vector2, Ref<DorrSpawner>> DorrSpawnerEvent;   // where he comes in, and the way out from there
    Ref<Object> ExtraRoom;                                     // template of the room before the door; may be none
    CoBedzieWRoomie::Rodzaj RodzajExtraRoom = CoBedzieWRoomie::Rodzaj::None;
    Ref<Object> ZespExtraRoom;                                 // that room, once it stands
    Ref<DungeonCrator> dungeonCrator;                          // the one on the same object
    Ref<Doors> DrzwiWejscioweDoGarazu;                         // the garage's gate
    Vector2 Kierunek;                                          // out of the door
    Ref<ConnectionPoint> DrzwiT;                               // the door; none: this interior has no way in

    void OnDungeonCreated(std::vector<Ref<Room>>& ZespamowanePokoje);
    void WlaczOzdobyNaGarazu();

    // Nothing on these layers lies before the point, however far off.
    static bool SeesOpenSpace(const ConnectionPoint& point, LayerMask walls);

private:
    bool SprCzyJestScianaWDorr(const Ref<ConnectionPoint>& point) const;   // it is closed off
    void Open(const Ref<ConnectionPoint>& point, std::vector<Ref<Room>>& rooms);
    bool PrubujeZespamowacGaraz(const Ref<ConnectionPoint>& point, std::vector<Ref<Room>>& rooms);
    bool UstalamZKtorejStronyBedzieWejscieDoGarazu(const Ref<Room>& garage, Vector2& direction);
    void WlaczamDrzwi(const Ref<ConnectionPoint>& point);
    static void MoveSpawnMarker(const Ref<Object>& parent, Vector3 place);
};

// Switches on a few of the inner doors that rooms carry. Enemies come out of these.
class InsideDorrWlaczanie : public Component {
public:
    bool EnableInsideDorr = true;
    Ref<DungeonCrator> DungeonCratorSkr;
    std::vector<Ref<Doors>> WlaczoneInsideDorrsy;              // those that are on
    void OnDungeonCreated(std::vector<Ref<Room>>& ZespamowanePokoje);
};
