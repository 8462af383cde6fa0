#pragma once

#include "engine/object/Ref.h"

class Object;
class OnEnablAddMagazineShelf;
class ToCoNiose;

// Leads newcomers to what the lander's tank lacks: to cans, to a boiler that cooks some, or with potatoes to one that could.
class FuelGuide {
public:
    static bool IsTaught();                  // he is a newcomer
    static void Answer();                    // he asks what the tank lacks
    void Update(bool ready);                 // each frame; ready: it lacks nothing

private:
    bool Fetches(const ToCoNiose& hands);
    Ref<Object> NextGoal(const ToCoNiose& hands, bool onHisWay) const;
    void Send(const Ref<Object>& place, const char* hint);
    void KeepForHim(const Ref<Object>& place);

    Ref<Object> goal;
    const char* told = nullptr;              // the hint that leads there
    // Seconds of game time.
    float sentAt = -100, walkedAt = -100, besideGoalSince = 0;
    Ref<OnEnablAddMagazineShelf> kept;       // the crew takes nothing there
};
