/*
 * Fits doors to the connection points of rooms, and shuts one behind the captain. The two
 * activators work once whenever they are enabled. The trap waits for the loot event, finds the
 * room before its own in the chain, then looks several times a second until the captain is inside
 * that room.
 */
#include "game/interiors/doors/RoomDoors.h"

#include <algorithm>
#include <iterator>

#include "engine/data/Log.h"
#include "engine/object/Describe.h"
#include "game/common/Actions.h"
#include "game/common/MyFunction.h"
#include "game/common/Values.h"
#include "game/interiors/Room.h"
#include "game/interiors/chain/DungeonCrator.h"

DESCRIBE(EnableDorrConnectionActivator, ConnectionPointSkr, WylaczJesliToWejscie)
DESCRIBE(EnableWlaczDorr, ConnectionPointSkr, RodzajOtwierania)
DESCRIBE(ZatrzasnijDrzwi, MyRoom, MyFunctionSkr, RoomToCheck, SprawdzajCzyPlayerJestWNastepnymPokoju)

// Its door takes the place of a window.
static void Open(ConnectionPoint& point) {
    point.Wybrany();
    if (point.Okno) point.Okno->SetActive(false);
}

void EnableDorrConnectionActivator::Activate() {
    if (!ConnectionPointSkr->WejscieDoDungeonu) Open(*ConnectionPointSkr);
    else if (WylaczJesliToWejscie) WylaczJesliToWejscie->SetActive(false);
}

void EnableWlaczDorr::OnEnable() {
    Open(*ConnectionPointSkr);
    const Ref<Doors>& door = ConnectionPointSkr->Door;
    if (!door) return;
    door->object->SetActive(true);
    if (const Ref<Dorr_AutoOpenTriger> zone = door->Opener()) zone->SetRodzaj(RodzajOtwierania);
    // Hack ends by unlocking the door; opening by coming near never does, so a lock set in that
    // mode would stay.
    if (RodzajOtwierania == Dorr_AutoOpenTriger::Rodzaj::CountToOpen) door->SetLock();
}

// --- The trap door

void ZatrzasnijDrzwi::OnEnable() { Actions::CreateLootsInDungeon.Add(this, &ZatrzasnijDrzwi::CreateLootsInDungeon); }

void ZatrzasnijDrzwi::OnDisable() {
    Actions::CreateLootsInDungeon.Remove(this, &ZatrzasnijDrzwi::CreateLootsInDungeon);
    CancelCalls();
}

void ZatrzasnijDrzwi::CreateLootsInDungeon(Ref<DungeonCrator> dungeonCrator) {
    DungeonCratorSkr = dungeonCrator;
    // The event may come again; without this two rows of checks would run.
    CancelCalls();
    CallLater("SprawdzajCzyPlayerJestWNastepnymPokoju", 1, 0.2f);
    const auto& rooms = dungeonCrator->spawnedRooms;
    auto mine = std::ranges::find(rooms, MyRoom);
    // Of rooms A, B, C, the trap in B watches A. The first has none before it, so RoomToCheck
    // keeps what it was given.
    if (mine != rooms.end() && mine != rooms.begin()) RoomToCheck = *std::prev(mine);
}

void ZatrzasnijDrzwi::SprawdzajCzyPlayerJestWNastepnymPokoju() {
    if (!RoomToCheck || !MyFunctionSkr->Player || !MyFunctionSkr->Player->Active()) return;
    if (!RoomToCheck->HasInside(MyFunctionSkr->PlayerPoz->position.XY(), 0.8f)) return;
    ZatrzasnijDrzwiF();
    CancelCalls();
}

void ZatrzasnijDrzwi::ZatrzasnijDrzwiF() {
    Log::Message("ZatrzasnijDrzwiF", this);
    const Ref<ConnectionPoint>& exit = MyRoom->ExitConnectionPoints;
    const Ref<Doors> door = exit ? exit->Door : nullptr;
    if (!door) return;
    // Shut here, because the next step stops the routine that would have done so.
    door->SetClose();
    if (const Ref<Dorr_AutoOpenTriger> zone = door->Opener()) zone->SetRodzaj(Dorr_AutoOpenTriger::Rodzaj::WylaczOtwieranie);
    door->SetLock();
}
