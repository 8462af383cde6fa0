#pragma once

#include <vector>

#include "engine/object/Component.h"
#include "engine/object/Object.h"
#include "game/common/fights/Contracts.h"
#include "game/common/IUsun.h"
#include "game/ship/layout/ShipRooms.h"

class AsortymentStatkuSO;
class FeedbackPlayer;
class IMaszyna;
class MyFunction;

// Small components that tell the hub what its objects are.

// Out of sight while the player builds, and during an attack.
class OnEnablAddToRzToHideWhenBudowanie : public Component {
public:
    Ref<MyFunction> myFunction;
    void OnEnable();
    void OnDestroy();
};

// Out of sight while the ship jumps to the next zone.
class OnEnableAddToRzeczyDoWylGdyEfektPrzejscia : public Component {
public:
    Ref<MyFunction> myFunction;
    void OnEnable();
    void OnDestroy();
};

// The machine beside it belongs to the ship's assortment, if the crew works at such a one: in a boiler room or a greenhouse.
class OnEnableAdddIMaszynaToList : public Component, public IUsun {
public:
    ShipRooms::RodzajCzesciStatku jakaCzesciaJestem = ShipRooms::RodzajCzesciStatku::None;   // of the room
    Ref<AsortymentStatkuSO> asortyment;
    Ref<IMaszyna> MyIMaszyna;

    void UsunTenObiektGdyWPrieview() override { Destroy(Ref<Component>(this)); }
    void UsunZmienneTegoObiektu() override { Destroy(Ref<Component>(this)); }
    void OnCreate();
    void OnEnable();
    void OnDisable();

private:
    std::vector<Ref<IMaszyna>>* Machines() const;   // none for other rooms
};

// Shows that a device is in use: somebody has taken its seat.
class OnTurnOnFeedback : public Component, public I_TurnOn_TurnOff {
public:
    Ref<FeedbackPlayer> OnWlaczony, OnWylaczony;
    void TurnOn() override;
    void TurnOff() override;
};
