#pragma once

#include "game/flow/MyEventManager.h"

// An attack on the ship: it begins once the captain is on his feet aboard and nothing else is open.
class OdpalAtakNaStatek : public MyEvent {
public:
    void StartEvent(MyEventManager& myEventManager) override;
    void CancelEvent() override {}

private:
    static bool CzyMogeSwyswietlicEvent();
    static Routine Begin(Ref<MyEventManager> manager, const MyEvent* self);
};
