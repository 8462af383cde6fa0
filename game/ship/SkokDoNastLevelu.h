#pragma once

#include "engine/object/Component.h"
#include "game/flow/MyEventManager.h"

class MyFunction;

// The ship leaps into the next zone: space glows, the zone's number stands in the middle, the crew cheers.
class SkokDoNastLevelu : public MyEvent {
public:
    void StartEvent(MyEventManager& myEventManager) override;
    void CancelEvent() override {}
};

// Its object is out of sight while the ship leaps.
class OnEnableAddToRzeczyDoWylGdyEfektPrzejscia : public Component {
public:
    Ref<MyFunction> myFunction;
    void OnEnable();
    void OnDestroy();
};
