/*
 * Runs a countdown on two repeating calls: one drains the bar every tenth of a second, the other
 * rewrites the number every second and, at zero, stops both and raises the signal for the wave.
 * Enabling it starts from the full time again.
 */
#include "game/hud/bars/UI_WaveTimer.h"

#include "engine/animation/Spring.h"
#include "engine/object/Describe.h"
#include "engine/ui/ProgressBar.h"
#include "game/common/Actions.h"
#include "game/places/landing/Fontanna.h"

DESCRIBE(UI_WaveTimer, progressBar, SpringEfektText, MaxCzas, Tick, TickSecond)

void UI_WaveTimer::UpdateText(const std::string& text) { progressBar->SetText(text); }

void UI_WaveTimer::LeaveRoomForBosses() { progressBar->object->SetActive(!Fontanna::ShowsBosses()); }

void UI_WaveTimer::OnEnable() {
    LeaveRoomForBosses();
    ObecnyCzas = MaxCzas;
    UpdateText(std::to_string(RoundToInt(MaxCzas)));
    progressBar->SetRange(0, MaxCzas);
    progressBar->Set(MaxCzas);
    CallLater("Tick", 0.1f, 0.1f);
    CallLater("TickSecond", 1, 1);
}

void UI_WaveTimer::Tick() {
    LeaveRoomForBosses();
    ObecnyCzas -= 0.1f;
    progressBar->Set(ObecnyCzas);
}

void UI_WaveTimer::TickSecond() {
    // Steps of 0.1 miss whole seconds slightly in floating point; rounded, 0.00002 s left counts
    // as 0.
    int left = RoundToInt(ObecnyCzas);
    UpdateText(std::to_string(left));
    SpringEfektText->Bump({20, 20, 0});
    if (left > 0) return;
    CancelCalls();
    Actions::StartSpamingWave.Raise();
}
