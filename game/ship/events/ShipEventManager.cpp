/*
 * Holds the list of active events and is the place where they are added, changed and finished.
 * Each change is made first and announced after, by the signal for its kind and then by
 * EventsChanged, so listeners already find the new state. Events are looked up by id, and no two
 * in the list share one. A finished event leaves the list in the same call.
 */
#include "game/ship/events/ShipEventManager.h"

#include <algorithm>
#include <stdexcept>

#include "engine/language/Language.h"
#include "engine/object/Describe.h"

DESCRIBE(ShipEventManager)

Ref<ShipEventManager> ShipEventManager::GetOrCreate() { return Instance ? Instance : Object::Create("ShipEventManager")->Add<ShipEventManager>(); }

void ShipEventManager::OnCreate() {
    // The first one made becomes Instance. A later one leaves it alone and switches itself off.
    if (!Instance) {
        Instance = this;
        return;
    }
    Log::Error("Only one ShipEventManager can be active at a time.", this);
    SetEnabled(false);
}

void ShipEventManager::OnEnable() { Language::changed.Add(this, &ShipEventManager::OnLanguageChanged); }
void ShipEventManager::OnDisable() { Language::changed.Remove(this, &ShipEventManager::OnLanguageChanged); }

void ShipEventManager::OnLanguageChanged() {
    // Goes through a copy, because a listener may add or finish events while it is told, which
    // would spoil a walk over the list itself.
    for (const Held& event : std::vector(activeEvents)) {
        ShipEventFactory::Localize(*event);
        NotifyUpdated(event);
    }
}

ShipEventManager::Held ShipEventManager::TryGetEvent(const std::string& eventId) const {
    auto found = std::ranges::find_if(activeEvents, [&](const Held& event) { return event->EventId == eventId; });
    return found == activeEvents.end() ? nullptr : *found;
}

bool ShipEventManager::NotifyUpdated(const Held& event) {
    EventUpdated.Raise(event);
    EventsChanged.Raise();
    // The constant answer lets callers put this at the end of an && chain.
    return true;
}

bool ShipEventManager::TryRegister(const Held& event) {
    // Refuses null, an event that has already ended, and an id that is already in the list.
    if (!event || event->State() != ShipEventState::Active || TryGetEvent(event->EventId)) return false;
    activeEvents.push_back(event);
    EventAdded.Raise(event);
    EventsChanged.Raise();
    return true;
}

bool ShipEventManager::TryFinish(const std::string& eventId, ShipEventState finalState) {
    Held event = TryGetEvent(eventId);
    // The event changes its own state first; if it refuses, the list stays as it is. Listeners
    // then get an event that is no longer Active and that TryGetEvent no longer finds.
    if (!event || !event->TryFinish(finalState)) return false;
    std::erase(activeEvents, event);
    EventRemoved.Raise(event);
    EventsChanged.Raise();
    return true;
}

bool ShipEventManager::TryAddSource(const std::string& eventId, const Ref<Object>& source) {
    Held event = TryGetEvent(eventId);
    return event && event->TryAddSource(source) && NotifyUpdated(event);
}

bool ShipEventManager::TryRemoveSource(const std::string& eventId, const Ref<Object>& source, bool resolveWhenEmpty) {
    Held event = TryGetEvent(eventId);
    if (!event || !event->TryRemoveSource(source)) return false;
    // Tells one thing, not two: with two fires, putting out the first is an update with one source
    // left, putting out the second is a removal without an update before it.
    return resolveWhenEmpty && event->SourceCount() == 0 ? TryResolve(eventId) : NotifyUpdated(event);
}

bool ShipEventManager::PruneInvalidSources(const std::string& eventId, bool resolveWhenEmpty) {
    Held event = TryGetEvent(eventId);
    if (!event) return false;
    bool any = event->PruneInvalidSources();
    // Unlike TryRemoveSource this also resolves an event that had no sources to begin with, even
    // when nothing was pruned.
    if (resolveWhenEmpty && event->SourceCount() == 0) return TryResolve(eventId);
    return any && NotifyUpdated(event);
}

bool ShipEventManager::TrySetRemainingSeconds(const std::string& eventId, std::optional<int> seconds) {
    Held event = TryGetEvent(eventId);
    return event && event->SetRemainingSeconds(seconds) && NotifyUpdated(event);
}

bool ShipEventManager::TrySetRemainingRewards(const std::string& eventId, std::optional<int> rewards) {
    Held event = TryGetEvent(eventId);
    return event && event->SetRemainingRewards(rewards) && NotifyUpdated(event);
}

void ShipEventManager::ClearAll(ShipEventState finalState) {
    if (finalState == ShipEventState::Active) throw std::invalid_argument("ClearAll requires a final event state. (finalState)");
    // Newest first. The list is read again on each pass and one entry is dropped whatever
    // TryFinish answers, so an event that a listener adds meanwhile is cleared too. EventsChanged
    // comes once at the end, even if the list was empty.
    while (!activeEvents.empty()) {
        Held event = activeEvents.back();
        event->TryFinish(finalState);
        activeEvents.pop_back();
        EventRemoved.Raise(event);
    }
    EventsChanged.Raise();
}
