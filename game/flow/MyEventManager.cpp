/*
 * Keeps events in a queue and starts the one at the front. AddEvent, EventCompleted and
 * LetOthersGoFirst all change the queue and then call TryRunNextEvent, which does nothing while an
 * event is running or the front one has already been started.
 */
#include "game/flow/MyEventManager.h"

#include <algorithm>

#include "engine/data/Log.h"
#include "engine/object/Describe.h"
#include "engine/ui/Label.h"
#include "game/common/MyFunction.h"
#include "game/interface/InGameUILoader.h"

DESCRIBE(MyEventManager, myFunctionSkr, TextInTheMiddle, BudorawnieUI_ScenaLoader, TryRunNextEvent)

void MyEventManager::ShowInTheMiddle(const std::string& text) {
    if (!text.empty()) TextInTheMiddle->SetText(text);
    TextInTheMiddle->object->Parent()->SetActive(!text.empty());
}

void MyEventManager::AddEvent(std::shared_ptr<MyEvent> myEvent) {
    Log::Message("AddEvent");
    EventsInQue.push_back(std::move(myEvent));
    TryRunNextEvent();
}

void MyEventManager::TryRunNextEvent() {
    // The comparison with started matters when another queued event completes: that clears
    // isEventRunning, yet the waiting front event must not start twice.
    if (isEventRunning || EventsInQue.empty() || EventsInQue.front()->isRunning || EventsInQue.front() == started) return;
    isEventRunning = true;
    std::shared_ptr<MyEvent> next = started = EventsInQue.front();   // it may be over before it returns
    next->StartEvent(*this);
}

void MyEventManager::EventCompleted(const MyEvent* myEvent) {
    auto found = std::find_if(EventsInQue.begin(), EventsInQue.end(), [&](const auto& one) { return one.get() == myEvent; });
    if (found != EventsInQue.end()) {
        // The reference kept here lets the calling event finish its own method; Update drops it
        // later.
        over.push_back(*found);   // it is the one that calls
        EventsInQue.erase(found);
    }
    isEventRunning = false;
    TryRunNextEvent();
}

bool MyEventManager::LetOthersGoFirst() {
    if (EventsInQue.size() < 2) return false;
    // A, B, C becomes B, C, A, so the postponed event goes to the very end.
    std::ranges::rotate(EventsInQue, EventsInQue.begin() + 1);
    EventsInQue.back()->isRunning = isEventRunning = false;
    started = nullptr;
    TryRunNextEvent();
    return true;
}

bool MyEventManager::CzyTegoRodzajuEventJestWQue(std::type_index type) const {
    return std::any_of(EventsInQue.begin(), EventsInQue.end(), [&](const auto& one) {
        const MyEvent& event = *one;
        return std::type_index(typeid(event)) == type;
    });
}
