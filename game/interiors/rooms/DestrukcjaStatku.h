#pragma once

#include <vector>

#include "engine/object/Component.h"
#include "engine/object/Object.h"

class BoxLife;
class DungeonCrator;
class EfektRozw;
class Room;
class TloForDestr;

// Blows up an interior: every 0.3 s the next room of the chain begins to burst, back wall and walls, and when its walls
// are gone it vanishes.
class DestrukcjaStatku : public Component {
public:
    Ref<DungeonCrator> DungeonCratorSkr;
    std::vector<Ref<Room>> RoomList;             // of the interior that was built last
    Ref<EfektRozw> SmallExpli, BigExpli;         // here and there
    Ref<EfektRozw> WylaczeniePokoju;             // a room vanishes

    void Rozwal() { StartRoutine(RoomByRoom()); }
    void OnDungeonCreated(Ref<DungeonCrator> dungeonCrator);

    void OnEnable();
    void OnDisable();

private:
    Routine RoomByRoom();
    Routine BurstBackWall(std::vector<Ref<TloForDestr>> plates);
    Routine SmashWalls(std::vector<Ref<BoxLife>> blocks, Ref<Room> room);
    void MaybeExplode(Vector3 place);
};
