/*
 * Takes an interior apart with coroutines. Its rooms are collected when it is built; when the ship
 * is to blow up, one routine walks through them and starts two more for each, one for the plates
 * and one for the walls. These run side by side and may overlap with those of later rooms. Things
 * can vanish during a wait, so a reference is tested again after it.
 */
#include "game/interiors/rooms/DestrukcjaStatku.h"

#include "engine/object/Describe.h"
#include "game/common/Actions.h"
#include "game/common/ExtRandom.h"
#include "game/effects/EfektRozw.h"
#include "game/interiors/Room.h"
#include "game/interiors/chain/DungeonCrator.h"
#include "game/interiors/rooms/TloForDestr.h"
#include "game/ship/walls/BoxLife.h"

DESCRIBE(DestrukcjaStatku, SmallExpli, BigExpli, WylaczeniePokoju, Rozwal)

void DestrukcjaStatku::OnEnable() {
    Actions::CreateLootsInDungeon.Add(this, &DestrukcjaStatku::OnDungeonCreated);
    Actions::WysadzStatek.Add(this, &DestrukcjaStatku::Rozwal);
}

void DestrukcjaStatku::OnDisable() {
    Actions::CreateLootsInDungeon.Remove(this, &DestrukcjaStatku::OnDungeonCreated);
    Actions::WysadzStatek.Remove(this, &DestrukcjaStatku::Rozwal);
}

void DestrukcjaStatku::OnDungeonCreated(Ref<DungeonCrator> dungeonCrator) {
    DungeonCratorSkr = dungeonCrator;
    RoomList = dungeonCrator->spawnedRoomKotytarze;
    // Appended behind the others, so these rooms burst last.
    RoomList.insert(RoomList.end(), dungeonCrator->spawnedDodatkoweRoomy.begin(), dungeonCrator->spawnedDodatkoweRoomy.end());
}

Routine DestrukcjaStatku::RoomByRoom() {
    // A copy, since OnDungeonCreated may replace RoomList while this routine waits between rooms.
    const std::vector<Ref<Room>> rooms = RoomList;
    for (const Ref<Room>& room : rooms) {
        co_await Seconds(0.3f);
        if (!room) continue;
        StartRoutine(BurstBackWall(room->object->GetAllBelow<TloForDestr>()));
        StartRoutine(SmashWalls(room->object->GetAllBelow<BoxLife>(), room));
    }
}

Routine DestrukcjaStatku::BurstBackWall(std::vector<Ref<TloForDestr>> plates) {
    co_await NextFrame();
    for (const Ref<TloForDestr>& plate : plates) {
        // Tested before the wait, so plates that are already gone cost no time.
        if (!plate || !plate->object->Active()) continue;
        co_await Seconds(0.05f);
        if (!plate) continue;
        plate->Rozwal(Ref<Object>(object));
        MaybeExplode(plate->object->Position());
    }
}

Routine DestrukcjaStatku::SmashWalls(std::vector<Ref<BoxLife>> blocks, Ref<Room> room) {
    constexpr int Everything = 10000;
    for (const Ref<BoxLife>& block : blocks) {
        if (!block || !block->object->Active()) continue;
        co_await Seconds(0.01f);
        if (!block) continue;
        DamageInfo end(object, Everything, 0, DamageType::Pocisk);
        block->TakeDamage(end);
        MaybeExplode(block->object->Position());
    }
    if (!room) co_return;
    const Vector3 middle = room->GetBounds().center;
    // The room goes after its last block. At 0.01 s a block, 40 blocks take at least 0.4 s,
    // whether or not the plates, at 0.05 s each, are through by then.
    room->object->SetActive(false);
    if (WylaczeniePokoju) WylaczeniePokoju->RozwalTo(middle, Vector3(0, 1, 0));
}

void DestrukcjaStatku::MaybeExplode(Vector3 place) {
    // Two draws: the first decides whether there is a blast, at 1 in 10, the second which one, at
    // 1 in 5 for the big. Of 100 pieces about 2 burst big and 8 small.
    if (!ExtRandom<int>::Chance(1, 10)) return;
    const Ref<EfektRozw>& blast = ExtRandom<int>::Chance(1, 5) ? BigExpli : SmallExpli;
    if (blast) blast->RozwalTo(place, Vector3(0, 1, 0));
}
