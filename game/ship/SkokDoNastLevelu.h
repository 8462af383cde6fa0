#pragma once

#include "game/flow/MyEventManager.h"

// The ship leaps into the next zone: seen from afar it races through space, the crew cheers, the zone's number stands in the
// middle. It ends on the map, which opens the zone. Other moments wait until the player is back aboard.
class SkokDoNastLevelu : public MyEvent {
public:
    void StartEvent(MyEventManager& myEventManager) override;
    void CancelEvent() override;
};
