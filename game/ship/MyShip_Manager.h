#pragma once

#include "engine/object/Component.h"

class CameraDrag;
class ShipRooms;

// The hub of the player's ship.
class MyShip_Manager : public Component {
public:
    enum class StanInterfacu {
        SterujLudkiem,    // the player steers the captain
        SterujStatkiem,   // and here the view of the ship
        WtrakcieBudowania,
        TylkoResourcyNaGorze,
        None
    };

    static inline Ref<MyShip_Manager> instance;

    StanInterfacu ObecnyStanInterfacuT = StanInterfacu::SterujLudkiem;
    Ref<CameraDrag> KamDrag;   // the free view of the ship
    Ref<ShipRooms> SO_ShipRooms;

    void OnCreate() { instance = this; }
};
