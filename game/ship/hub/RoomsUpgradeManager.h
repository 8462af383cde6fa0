#pragma once

#include <vector>

#include "engine/object/Component.h"
#include "game/common/IUsun.h"

class I_ShowOnSelected;
class IUpgradeable;
class Room;
class Room_DestrManager;

// On a room: its devices that can be upgraded, and its parts that show themselves while it is selected.
class RoomsUpgradeManager : public Component, public IUsun {
public:
    Ref<Room> room;
    Ref<Room_DestrManager> roomDestroyedManager;
    std::vector<Ref<IUpgradeable>> UpgradableObjects;           // in their order in the room
    std::vector<Ref<I_ShowOnSelected>> ShowOnSelectedObjects;
    bool isInitialized = false;

    void Inicjalizacja();   // looks for them anew
    void OnSelected();
    void Deselected();

    void UsunTenObiektGdyWPrieview() override;
    void UsunZmienneTegoObiektu() override;

    void OnCreate();
};
