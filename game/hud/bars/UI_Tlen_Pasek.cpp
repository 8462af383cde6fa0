/*
 * Runs the clock of a visit to a planet and the quakes that end it. WlaczOdliczanie starts two
 * repeating calls: Tick takes off time, TickSecond shows it, starts the quakes near the end and
 * asks for the level to end at zero. Breaking ground can start a shorter run of quakes early. All
 * of them wait while the clock is paused or the lander holds the captain, and Wylacz stops the
 * lot.
 */
#include "game/hud/bars/UI_Tlen_Pasek.h"

#include <algorithm>

#include "engine/animation/Feedback.h"
#include "engine/animation/Spring.h"
#include "engine/object/Describe.h"
#include "engine/time/Time.h"
#include "engine/ui/Label.h"
#include "engine/ui/ProgressBar.h"
#include "game/captain/lander/Statek.h"
#include "game/common/Actions.h"
#include "game/enemies/ships/BitwaKontroler.h"
#include "game/hints/Hints.h"
#include "game/planet/making/GeneratorPlanety.h"
#include "game/planet/terrain/TilemapControl.h"
#include "game/planet/visit/MiningPlanet.h"
#include "game/planet/visit/Place_Manager.h"
#include "game/save/DataCr.h"

DESCRIBE(UI_Tlen_Pasek, FeedbackCraks, progressBar, SpringEfektText, KontKtorySektor, KontZegar, TextSektorCyfry, TextTime, MaxCzas, Tick, TickSecond, WylaczLewel)

static constexpr int Last = 26;   // s that the quakes take, and one more

void UI_Tlen_Pasek::OnEnable() {
    RozwalPlanete = false;
    Actions::OnGameIsBegin.Add(this, &UI_Tlen_Pasek::OnGameIsBegin);
}

void UI_Tlen_Pasek::OnDisable() {
    CancelCalls();
    Actions::OnGameIsBegin.Remove(this, &UI_Tlen_Pasek::OnGameIsBegin);
}

void UI_Tlen_Pasek::OnGameIsBegin() {
    CancelCalls();
    StopRoutines();
    RozwalPlanete = false;
}

// --- On and off

void UI_Tlen_Pasek::WlaczOdliczanie() {
    if (BitwaKontroler::Rages()) return;   // nobody's air runs out while a pirate ship hangs above him
    // Clears the calls and quakes of an earlier start; otherwise two sets of ticks would run and
    // time would pass twice as fast.
    Wylacz();
    Pauzuj = RozwalPlanete = false;
    if (MiningPlanet::IsActive()) return;
    const PlayerData& saved = *DataCr::instance->InstDataKlas;
    TextSektorCyfry->SetText(Format("{0}<size=50%><voffset=0.2em> / </voffset><size=100%>{1}", {saved.Stage + 1, saved.IleStageow}));
    for (const Ref<Object>& part : {KontKtorySektor, KontZegar}) part->SetActive(true);
    ObecnyCzas = MaxCzas;
    progressBar->SetRange(0, MaxCzas);
    progressBar->Set(ObecnyCzas);
    progressBar->Show();
    ShowTime();
    CallLater("Tick", 0.1f, 0.1f);
    CallLater("TickSecond", 1, 1);
}

void UI_Tlen_Pasek::Wylacz() {
    progressBar->Hide();
    for (const Ref<Object>& part : {KontKtorySektor, KontZegar}) part->SetActive(false);
    CancelCalls();
    StopRoutines();
}

// The pending Tick stands for the running clock, also while it is paused, since Tick goes on being
// called and merely takes nothing off.
bool UI_Tlen_Pasek::Counting() const { return CallPending("Tick"); }

void UI_Tlen_Pasek::UpdateText(const std::string& text) { progressBar->SetText(text); }

// --- It runs

bool UI_Tlen_Pasek::StandsStill() const { return Pauzuj || Statek::HoldsCaptain(); }

void UI_Tlen_Pasek::Tick() {
    if (StandsStill()) return;
    ObecnyCzas -= 0.1f;
    progressBar->Set(ObecnyCzas);
}

void UI_Tlen_Pasek::ShowTime() {
    const int left = std::max(RoundToInt(ObecnyCzas), 0);
    UpdateText(std::to_string(left));
    TextTime->SetText(Format("{0:00}:{1:00}", {left / 60, left % 60}));
}

void UI_Tlen_Pasek::TickSecond() {
    const int left = RoundToInt(ObecnyCzas);
    ShowTime();
    SpringEfektText->Bump({20, 20, 0});
    if (left > Last) return;
    // Starts once, as Quakes sets the flag. If the lander holds him it may start, but Pass then
    // lets no time go by.
    if (!RozwalPlanete && !Pauzuj) StartRoutine(Quakes(false));
    // The time is rounded, so this holds from just under half a second; it asks again each second
    // until the level can end.
    if (left < 1) WylaczLewel();
}

void UI_Tlen_Pasek::WylaczLewel() {
    // Leaves at most one call waiting, however often it is asked.
    CancelCalls("WylaczLewel");                              // the clock and an early quake may both ask
    if (StandsStill()) return CallLater("WylaczLewel", 1);   // nobody can be fetched now
    Wylacz();
    Actions::OnShipIsFullEvent.Raise();
}

// --- The end of the planet

static Ref<TilemapControl> Ground() {
    const Ref<Place_Manager>& visit = Place_Manager::instance;
    return visit ? visit->generatorPlanety->TmapContrZiemia : nullptr;
}

static void Sand() {
    Ref<TilemapControl> ground = Ground();
    for (int i = 0; ground && i < 2; ++i) ground->PrzedRozwalEfekt();
}

// Not while he sits in the lander: there it needn't fetch him.
Routine UI_Tlen_Pasek::TellHim(bool early) {
    while (Statek::HoldsCaptain()) co_await NextFrame();
    Hints::Tell(early ? "GroundGivesWay" : "AirRunsOut", [] { return !Statek::HoldsCaptain(); });
}

Routine UI_Tlen_Pasek::Pass(float seconds) {
    for (; seconds > 0; co_await NextFrame()) {
        // Counts only time in which the clock runs too, so that the quakes keep in step with it. A
        // plain wait in seconds would run ahead during a pause.
        if (!StandsStill()) seconds -= Time::Delta();
    }
}

Routine UI_Tlen_Pasek::Quakes(bool early) {
    RozwalPlanete = true;
    StartRoutine(TellHim(early));
    // The early run skips this first part and takes 10 + 1 + 1 = 12 s.
    if (!early) {
        co_await Pass(1);
        FeedbackCraks->Play();
        co_await Pass(1);
        Sand();
        co_await Pass(10);
        FeedbackCraks->Play();
        co_await Pass(1);
    }
    Sand();
    co_await Pass(10);
    FeedbackCraks->Play();
    co_await Pass(1);
    Sand();
    co_await Pass(1);
    Ref<TilemapControl> ground = Ground();
    for (int i = 0; ground && i < 2; ++i) ground->RozwalPlanete();   // nothing holds it together any more
    // After the late run TickSecond ends the level. The early one has to do it itself, as the
    // clock may have minutes left, and does so last, because Wylacz stops the routines.
    if (early) WylaczLewel();
}

void UI_Tlen_Pasek::WczesniejszeRozwalniePlanety() {
    if (BitwaKontroler::Rages() || !Counting() || Pauzuj || RozwalPlanete || MiningPlanet::IsActive()) return;   // the next cell that breaks asks again
    StartRoutine(Quakes(true));
}
