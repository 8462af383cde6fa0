#pragma once

#include <memory>
#include <string>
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

// On a window that an event opens: what it is to show.
class IMyEvent {
public:
    virtual void OnEventReceived(std::shared_ptr<MyEvent> myEvent) = 0;

protected:
    ~IMyEvent() = default;
};

// Runs the ship's big moments one after the other.
class MyEventManager : public Component {
public:
    static inline Ref<MyEventManager> instance;

    Ref<MyFunction> myFunctionSkr;
    Ref<Label> TextInTheMiddle;                   // large, on a plate, for the number of a new zone
    Ref<InGameUILoader> BudorawnieUI_ScenaLoader;   // the build menu
    std::vector<std::shared_ptr<MyEvent>> EventsInQue;   // the first is the present or the next one
    bool isEventRunning = false;

    void ShowInTheMiddle(const std::string& text);   // empty: nothing any more
    void AddEvent(std::shared_ptr<MyEvent> myEvent);
    void TryRunNextEvent();
    void EventCompleted(const MyEvent* myEvent);
    bool LetOthersGoFirst();   // the first one still waits for its moment, and starts anew later; false: nobody else waits
    bool CzyTegoRodzajuEventJestWQue(std::type_index type) const;   // of exactly this class

    void OnCreate() { instance = this; }
    void Update() { over.clear(); }

private:
    std::shared_ptr<MyEvent> started;              // the last one, which may wait for its moment
    std::vector<std::shared_ptr<MyEvent>> over;
};
