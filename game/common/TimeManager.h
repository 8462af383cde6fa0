#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "engine/data/DateTime.h"
#include "engine/object/Component.h"

// Tells what time it is: that of a time service if one was asked, else the device's. Today nobody asks one.
class TimeFromSerwer : public Component {
public:
    struct TimeApiResponse {
        std::string datetime;
    };

    static inline Ref<TimeFromSerwer> instance;

    std::optional<DateTime> serverTime;

    DateTime GetAktualnyCzas() const { return serverTime.value_or(DateTime::UtcNow()); }
    void AktualnyCzasZSerwera(std::function<void(DateTime)> NaKoniecSprawdzania) { CheckServerTime(NaKoniecSprawdzania, 0); }
    void CheckServerTime(const std::function<void(DateTime)>& callback, int retries) { serverTime.reset(); }
    static DateTime ExtractDateTimeFromJson(const std::string& json);   // of a service's reply; throws when it has none

    void OnCreate();
    void OnDestroy();
    void MyUpdate();   // once a second

private:
    void OnFocus(bool focused);
};

// Calls back at a date-time, however long the game was closed or paused in between. Looks once a second of game time.
class TimeManager : public Component {
public:
    struct TimedEvent {
        std::function<void()> ReadyAction;
        DateTime EndTime;
        std::function<void(TimeSpan left)> OnTick;   // may be none
    };

    static inline Ref<TimeManager> instance;

    std::vector<TimedEvent> events;

    void SheduleEvent(std::function<void()> Ready, DateTime endTime, std::function<void(TimeSpan left)> onTick = nullptr);
    static DateTime GetAktualnyCzas() { return TimeFromSerwer::instance->GetAktualnyCzas(); }   // UTC

    void OnCreate();
    void MyUpdate();
};
