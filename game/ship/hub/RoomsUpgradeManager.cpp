/*
 * Gathers the room's upgradeable devices and the parts that show while it is selected, on creation
 * and again whenever Inicjalizacja is called. Selecting the room is passed on to each gathered
 * part. Deselecting first asks ShipRooms_Manager to show the room's mark again and then tells the
 * same parts.
 */
#include "game/ship/hub/RoomsUpgradeManager.h"

#include "engine/object/Describe.h"
#include "game/interiors/Room.h"
#include "game/ship/hub/IUpgradeable.h"
#include "game/ship/hub/I_ShowOnSelected.h"
#include "game/ship/hub/ShipRooms_Manager.h"
#include "game/ship/walls/Room_DestrManager.h"

DESCRIBE(RoomsUpgradeManager, Inicjalizacja, OnSelected, Deselected)

void RoomsUpgradeManager::OnCreate() {
    room = object->Get<Room>();
    roomDestroyedManager = object->Get<Room_DestrManager>();
    Inicjalizacja();
}

void RoomsUpgradeManager::Inicjalizacja() {
    isInitialized = true;
    UpgradableObjects = object->GetAllBelow<IUpgradeable>();
    ShowOnSelectedObjects = object->GetAllBelow<I_ShowOnSelected>();
}

void RoomsUpgradeManager::OnSelected() {
    // The list is as old as the last Inicjalizacja: a part destroyed since is skipped, one added
    // since is not told.
    for (const Ref<I_ShowOnSelected>& part : ShowOnSelectedObjects) {
        if (part) part->OnSelected();
    }
}

void RoomsUpgradeManager::Deselected() {
    if (ShipRooms_Manager::instance) ShipRooms_Manager::instance->WlaczIkoStacMnieNaTo(object);   // the selection frame had hidden it
    for (const Ref<I_ShowOnSelected>& part : ShowOnSelectedObjects) {
        if (part) part->OnDeselected();
    }
}

void RoomsUpgradeManager::UsunTenObiektGdyWPrieview() { Destroy(Ref<Component>(this)); }
void RoomsUpgradeManager::UsunZmienneTegoObiektu() { Destroy(Ref<Component>(this)); }
