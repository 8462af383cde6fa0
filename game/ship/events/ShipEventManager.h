#pragma once

#include <memory>
#include <string>
#include <vector>

#include "engine/data/Shared.h"
#include "engine/object/Component.h"
#include "engine/object/Event.h"
#include "game/ship/events/ShipEvent.h"

struct PlayerData;

// All troubles and chances aboard that last just now, in the order in which they came. Whoever begins one goes through
// ShipEventGameplayBridge. All answers are false when nothing changed. By itself it tells once an area, after a minute
// aboard, of the uninhabited planet that nobody has explored yet.
class ShipEventManager : public Component {
public:
    using Held = std::shared_ptr<ShipEvent>;
    static inline Ref<ShipEventManager> Instance;
    static Ref<ShipEventManager> GetOrCreate();

    Event<const Held&> EventAdded, EventUpdated, EventRemoved;
    Event<> EventsChanged;                                  // after each of them

    const std::vector<Held>& ActiveEvents() const { return activeEvents; }
    Held TryGetEvent(const std::string& eventId) const;     // none: there is none
    bool TryRegister(const Held& event);
    bool TryFinish(const std::string& eventId, ShipEventState finalState);
    bool TryResolve(const std::string& eventId) { return TryFinish(eventId, ShipEventState::Resolved); }
    bool TryFail(const std::string& eventId) { return TryFinish(eventId, ShipEventState::Failed); }
    bool TryAddSource(const std::string& eventId, const Ref<Object>& source);
    bool TryRemoveSource(const std::string& eventId, const Ref<Object>& source, bool resolveWhenEmpty);
    bool PruneInvalidSources(const std::string& eventId, bool resolveWhenEmpty);
    bool TrySetRemainingSeconds(const std::string& eventId, std::optional<int> seconds);
    bool TrySetRemainingRewards(const std::string& eventId, std::optional<int> rewards);
    void ClearAll(ShipEventState finalState);

    void OnCreate();
    void OnEnable();
    void Update();
    void OnDisable();

private:
    void OnLanguageChanged();
    bool NotifyUpdated(const Held& event);
    void ForgetMiningReminder();
    Routine RegisterMiningReminderAfterDelay();

    std::vector<Held> activeEvents;
    std::string miningReminderId;            // of the planet that is told of, now or soon
    Shared<PlayerData> miningReminderData;   // for which game
    RoutineHandle miningReminderDelay;
};
