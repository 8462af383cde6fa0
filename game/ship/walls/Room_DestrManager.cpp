#include "game/ship/walls/Room_DestrManager.h"

#include "engine/object/Describe.h"
#include "game/interiors/Room.h"
#include "game/save/Dane_Miejsca_Manager.h"
#include "game/ship/walls/BoxLife.h"
#include "game/ship/walls/RoomInfo.h"

DESCRIBE(Room_DestrManager, PrefabForix)

void Room_DestrManager::OnCreate() {
    room = object->Get<Room>();
    roomInfo = object->Get<RoomInfo>();
}

bool Room_DestrManager::CzySaJakiesRozwaloneSciany() const { return !ScianyKtoreSaRozwaloneID->empty(); }

void Room_DestrManager::UsunTenObiektGdyWPrieview() { Destroy(Ref<Component>(this)); }
void Room_DestrManager::UsunZmienneTegoObiektu() { Destroy(Ref<Component>(this)); }
