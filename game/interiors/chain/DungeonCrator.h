#pragma once

#include <vector>

#include "engine/math/Matrix.h"
#include "engine/object/AuthoredEvent.h"
#include "engine/object/Component.h"
#include "game/interiors/ConnectionPoint.h"
#include "game/interiors/rooms/CoBedzieWRoomie.h"

class Room;
class RoomListContener;

// Builds an interior: a start room, then one room out of each set of a plan, each joined to the open exit of the one
// before, wherever there is room for it. The same seed gives the same interior.
//
//     generator->RoomListContener = Assets::Find<RoomListContener>("Pirates/Arenas1");
//     generator->Seed = seed;
//     generator->CreateDungeon();          // done when it returns; its lower left corner lies at the generator's place
//
// Rooms, here and in its events, come in the order in which they were built, the start room first. Who dresses them
// listens to `DungeonWasCreated` (authored, in the order of the scene), then `Actions::CreateLootsInDungeon`, and a
// frame later `DungeonCratorAcions::DungeonWasCreated_Yield2`.
class DungeonCrator : public Component {
public:
    enum class PivotPosition { LeftBottom, CenterBottom, RightBottom };

    bool UzyjWybranegoPokojuNaStart = false;          // begin with this room instead of one out of the first set
    CoBedzieWRoomie::Rodzaj rodzajPokojuStartowego = CoBedzieWRoomie::Rodzaj::None;
    Ref<Object> WybranyPokojStartowy;                 // template of that room
    Ref<::RoomListContener> RoomListContener;         // the plan
    std::vector<Ref<Room>> spawnedDodatkoweRoomy;     // more rooms that count as part of the interior
    std::vector<Ref<Room>> spawnedRoomKotytarze;      // the chain as it was built, without a garage
    std::vector<Ref<Room>> spawnedRooms;              // the chain
    AuthoredEvent<std::vector<Ref<Room>>&> DungeonWasCreated;
    Ref<ConnectionPoint> lastConnectionPoint;         // where the next room joins; may be none
    Ref<Room> potentialRoomT;                         // the template that was tried last
    std::vector<Ref<Object>> PivotsBottom;            // three marks below the chain: left, middle, right
    int Seed = 8;
    bool TrybMartwegoWraku = false;                   // a dead wreck: bare rooms, and nobody is told
    bool GenerujNaStart = false;                      // builds by itself
    AuthoredEvent<> DungenIsCreared;                  // a frame after a build

    void CreateDungeon();                             // takes away what it built before
    Bounds GetShipBoundaries(float padding) const;    // around all rooms, wider by this on each side
    // Would this template lie over a room that stands, if it were joined there?
    bool IsRoomOverlapping(const Ref<Room>& potentialRoom, const Ref<ConnectionPoint>& lastConnectionPoint, const Ref<ConnectionPoint>& potentialRoomConnection) const;
    static bool AreDirectionsOpposite(ConnectionPoint::ConnectionDirection dir1, ConnectionPoint::ConnectionDirection dir2);

    void Start();

private:
    struct Draws;
    void ClearDungeon();
    Ref<Room> SpawnRoom(const Ref<Room>& source, const Ref<ConnectionPoint>& existingConnectionPoint, const Ref<ConnectionPoint>& newRoomConnectionPoint,
                        CoBedzieWRoomie::Rodzaj rodzajPokoju);
    bool Extend(size_t set, Draws& draws);
    bool TryToJoin(const Ref<Room>& source, CoBedzieWRoomie::Rodzaj kind, Draws& draws);
    void TakeAnotherExit(Draws& draws);
    void SettleExits();
    static void SetExitConnectionPoint(Room& room);
    void CreatePivotBuilding(PivotPosition position);
    void StandOnTheOrigin();
    Routine PoWygenerowaniu();
};

// Starts a generator with its scene.
class StartDungeon : public Component {
public:
    Ref<::DungeonCrator> DungeonCrator;
    void Start() { DungeonCrator->CreateDungeon(); }
};

// On every room of a chain: who built it.
class RoomDungInfo : public Component {
public:
    Ref<DungeonCrator> DungeonCratorSkr;
};

struct DungeonCratorAcions {
    static inline Event<> DungeonWasCreated_Yield2;   // an interior was built a frame ago, and its doors and windows stand
};
