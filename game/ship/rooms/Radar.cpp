/*
 * Turns the time left until the next attack into a filling bar and a warning. OnEnable sets the
 * bar at once and schedules OnTick, which moves it on and compares the countdown with the
 * threshold. Whether the warning is playing is the only record of an alarm already raised.
 */
#include "game/ship/rooms/Radar.h"

#include "engine/animation/Feedback.h"
#include "engine/math/Math.h"
#include "engine/object/Describe.h"
#include "engine/ui/ProgressBar.h"
#include "game/common/Actions.h"
#include "game/common/Values.h"
#include "game/ship/attacks/ManagerEventowyNaStatku.h"

DESCRIBE(Radar, IleCzasuPozsotalo, progressBar, FeedbackGdyJestJuzBlisko, OnTick)

void Radar::OnEnable() {
    CallLater("OnTick", 1, 1);
    if (ManagerEventowyNaStatku::instance) progressBar->Set(Passed());
}

float Radar::Passed() const {
    const auto whole = static_cast<float>(ManagerEventowyNaStatku::instance->CoIleAtakNaStatek);
    // With 30 s left of 120 this gives 1 - 0.25 = 0.75; a countdown longer than the whole interval
    // gives 0.
    return Clamp01(1 - static_cast<float>(IleCzasuPozsotalo->Value) / whole);
}

void Radar::OnTick() {
    if (!ManagerEventowyNaStatku::instance) return;
    progressBar->MoveTo(Passed());
    FeedbackPlayer& warning = *FeedbackGdyJestJuzBlisko;
    // A long attack outlasts the countdown. It is the same one: nobody is called again.
    const bool close = IleCzasuPozsotalo->Value < ManagerEventowyNaStatku::Close && !ManagerEventowyNaStatku::ShipIsAttacked();
    // Nothing happens until the state changes, so the alarm is raised once for each approach and
    // not on each tick.
    if (close == warning.IsPlaying()) return;
    if (!close) return warning.Stop();
    Actions::AlarmBroncieStatku.Raise();
    warning.Play();
}
