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

    enum class StanStatku { None, WLocieDoNastepnejGalaktyki, TutorialWylaczonyInterface, AtakNaStatek, RozladowywanieZdobytychZasobow };

    static inline Ref<MyShip_Manager> instance;

    StanInterfacu ObecnyStanInterfacuT = StanInterfacu::SterujLudkiem;
    StanStatku StanStatkuTemp = StanStatku::None;   // what the ship goes through
    Ref<CameraDrag> KamDrag;   // the free view of the ship
    Ref<ShipRooms> SO_ShipRooms;

    Ref<Object> PunktStartu;    // where the captain wakes up

    void OnCreate() { instance = this; }
    void Start();
    void OnDestroy();

private:
    Ref<Object> captain;
};
