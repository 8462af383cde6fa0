/*
 * Keeps a clock that is either a stored time moved on by one second a tick or the device's, and
 * runs actions once that clock reaches their end time. TimeManager reads the clock through
 * TimeFromSerwer::instance, so that component must exist before the first tick or query.
 */
#include "game/common/TimeManager.h"

#include "engine/Engine.h"
#include "engine/data/Json.h"
#include "engine/data/Log.h"
#include "engine/object/Describe.h"
#include "engine/object/Record.h"

DESCRIBE(TimeFromSerwer::TimeApiResponse, datetime)
DESCRIBE(TimeFromSerwer, MyUpdate)
DESCRIBE(TimeManager, MyUpdate)

void TimeFromSerwer::OnCreate() {
    instance = this;
    Engine::focusChanged.Add(this, &TimeFromSerwer::OnFocus);
    AktualnyCzasZSerwera(nullptr);
    CallLater("MyUpdate", 1, 1);
}

void TimeFromSerwer::OnDestroy() { Engine::focusChanged.Remove(this, &TimeFromSerwer::OnFocus); }

void TimeFromSerwer::OnFocus(bool focused) {
    if (focused) AktualnyCzasZSerwera(nullptr);
}

void TimeFromSerwer::MyUpdate() {
    if (serverTime) serverTime = *serverTime + TimeSpan::FromSeconds(1);
}

// Any failure, be it bad JSON or no date-time in it, is logged and thrown on, so callers have to
// catch.
DateTime TimeFromSerwer::ExtractDateTimeFromJson(const std::string& json) {
    try {
        Shared<TimeApiResponse> reply = FromJson<TimeApiResponse>(json, "time service");
        std::optional<DateTime> time = DateTime::Parse(reply ? reply->datetime : "");
        if (!time) throw JsonError("the reply holds no date-time");
        return *time;
    } catch (const std::exception& error) {
        Log::Error("Błąd parsowania JSON: " + std::string(error.what()));
        throw;
    }
}

void TimeManager::OnCreate() {
    instance = this;
    CallLater("MyUpdate", 1, 1);
}

void TimeManager::SheduleEvent(std::function<void()> Ready, DateTime endTime, std::function<void(TimeSpan left)> onTick) {
    events.push_back({std::move(Ready), endTime, std::move(onTick)});
}

void TimeManager::MyUpdate() {
    DateTime now = GetAktualnyCzas();
    // What an action schedules comes behind and has its turn at the next tick.
    for (size_t i = events.size(); i-- > 0;) {
        // A copy, because OnTick or the action may schedule more, and a growing vector moves its
        // entries.
        TimedEvent event = events[i];
        if (now < event.EndTime) {
            if (event.OnTick) event.OnTick(event.EndTime - now);
            continue;
        }
        // Erased before the action runs, while the index still fits. Going backwards, an erase
        // shifts just entries already visited: with three events, removing 1 moves 2 down to 1,
        // and 0 comes next.
        events.erase(events.begin() + static_cast<std::ptrdiff_t>(i));
        event.ReadyAction();
    }
}
