#pragma once

#include <vector>

#include "game/flow/MyEventManager.h"

class SO_StoreShipPart;

// New rooms can be built: the build menu opens and presents them, when he opens it or as soon as he is on his feet.
class NowaCzescStatkuOdbl : public MyEvent {
public:
    std::vector<Ref<SO_StoreShipPart>> shipParts;

    explicit NowaCzescStatkuOdbl(std::vector<Ref<SO_StoreShipPart>> shipParts) : shipParts(std::move(shipParts)) {}
    void StartEvent(MyEventManager& myEventManager) override;
    void CancelEvent() override {}

private:
    static bool CzyMogeSwyswietlicEvent();
    static bool IsOnHisFeet();
    static Routine Present(Ref<MyEventManager> manager, std::shared_ptr<MyEvent> self);
};
