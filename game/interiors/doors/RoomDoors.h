#pragma once

#include "engine/object/Component.h"
#include "engine/object/Object.h"
#include "game/interiors/doors/Doors.h"

class ConnectionPoint;
class DungeonCrator;
class MyFunction;
class Room;

// When it is switched on, its connection point opens, unless that is the interior's way in: then a thing goes instead.
class EnableDorrConnectionActivator : public Component {
public:
    Ref<ConnectionPoint> ConnectionPointSkr;
    Ref<Object> WylaczJesliToWejscie;
    void Activate();
    void OnEnable() { Activate(); }
};

// When it is switched on, its connection point gets a door that opens in this way.
class EnableWlaczDorr : public Component {
public:
    Ref<ConnectionPoint> ConnectionPointSkr;
    Dorr_AutoOpenTriger::Rodzaj RodzajOtwierania = Dorr_AutoOpenTriger::Rodzaj::AutoOpen;
    void OnEnable();
};

// Shuts the door out of its room for good as soon as the captain stands in the room before.
class ZatrzasnijDrzwi : public Component {
public:
    Ref<Room> MyRoom;
    Ref<MyFunction> MyFunctionSkr;
    Ref<Room> RoomToCheck;                 // the one before; in the first room of a chain, this one
    Ref<DungeonCrator> DungeonCratorSkr;

    void CreateLootsInDungeon(Ref<DungeonCrator> dungeonCrator);
    void SprawdzajCzyPlayerJestWNastepnymPokoju();
    void ZatrzasnijDrzwiF();

    void OnEnable();
    void OnDisable();
};
