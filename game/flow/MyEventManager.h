#pragma once

#include <memory>
#include <typeindex>
#include <vector>

#include "engine/object/Component.h"

class InGameUILoader;
class Label;
class MyEventManager;
class MyFunction;

// A big moment of the ship, such as an attack. It may begin at once or wait until the ship allows it, and tells the
// manager when it is over.
class MyEvent {
public:
    virtual ~MyEvent() = default;
    bool isRunning = false;   // it has begun its work
    virtual void StartEvent(MyEventManager& myEventManager) = 0;
    virtual void CancelEvent() = 0;
};

// Runs the ship's big moments one after the other.
class MyEventManager : public Component {
public:
    static inline Ref<MyEventManager> instance;

    Ref<MyFunction> myFunctionSkr;
    Ref<Label> TextInTheMiddle;                   // large, for the number of a new zone
    Ref<InGameUILoader> BudorawnieUI_ScenaLoader;   // the build menu
    std::vector<std::shared_ptr<MyEvent>> EventsInQue;   // the first is the present or the next one
    bool isEventRunning = false;

    void AddEvent(std::shared_ptr<MyEvent> myEvent);
    void TryRunNextEvent();
    void EventCompleted(const MyEvent* myEvent);
    bool CzyTegoRodzajuEventJestWQue(std::type_index type) const;   // of exactly this class

    void OnCreate() { instance = this; }
    void Update() { over.clear(); }

private:
    std::vector<std::shared_ptr<MyEvent>> over;
};
