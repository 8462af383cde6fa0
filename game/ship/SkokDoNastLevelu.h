#pragma once

#include "game/flow/MyEventManager.h"

// The ship leaps into the next zone: space glows, the zone's number stands in the middle, the crew cheers.
class SkokDoNastLevelu : public MyEvent {
public:
    void StartEvent(MyEventManager& myEventManager) override;
    void CancelEvent() override {}
};
