/*
 * Shows on the map what was won since it was last seen, and opens the next area when the present
 * one is finished. Each step is a routine that waits for the animation before it, so the saved
 * marks, the bar and the icons change one after the other. The saved game carries the state
 * between the steps: one entry for a place, one bar level for an area, and the current stage.
 * While a routine runs, actsByItself is set; each way out clears it and then gives the controls
 * back, flies on or leaves the map.
 */
#include <algorithm>
#include <optional>
#include <utility>

#include "engine/time/Time.h"
#include "game/common/AudioEvent_.h"
#include "game/flow/Interlude.h"
#include "game/interface/texts/OknoZOpisem.h"
#include "game/interface/Themes.h"
#include "game/map/Celownik_Input.h"
#include "game/map/EfektPrzejsciaDoNastArea.h"
#include "game/map/Gen_Mapy_Swiata.h"
#include "game/map/Iko_NaMapie.h"
#include "game/map/Panels.h"
#include "game/map/UI_Space.h"
#include "game/map/route/MapRouteChoiceController.h"
#include "game/places/Dane_O_Miejscu.h"
#include "game/planet/visit/MiningPlanet.h"
#include "game/save/DataCr.h"

static PlayerData& Saved() { return *DataCr::instance->InstDataKlas; }

// --- How far the area is

// All its places are taken, or its last one.
bool UI_Space::CzyDanyAreaZostalUkonczony(int Level) const {
    // The second test reads the level that the bar was last sent to, not a fresh count. With 4 of
    // 5 stages marked it is 0.8 and the area stays unfinished; it becomes 1 when
    // EfektNabijaniaPrelPrzejsciaDoNextArea has stored 5 of 5. An area other than the saved
    // current one is not reported as finished, however full its bar is.
    return Level == Saved().Level && (DataCr::instance->LoadBool(GameMenager::AreaWon) || Saved().PoziomZdobyciaArea->Get(Level) >= 1);
}

// The first place that was taken while nobody looked at the map.
static Shared<Dane_O_Miejscu> NotYetShown(const Gen_Mapy_Swiata::ObszarComp* area) {
    // An entry has three states: absent means not taken, false means taken but not yet marked on
    // the map, true means marked. Find gives a pointer, which keeps absent and false apart. An
    // unknown area is treated as an empty list.
    for (const Shared<Dane_O_Miejscu>& place : area ? area->ListaObiektow : std::vector<Shared<Dane_O_Miejscu>>()) {
        const bool* shown = Saved().MiejsceZdobyte->Find(place->NamePlanety);
        if (shown && !*shown) return place;
    }
    return nullptr;
}

bool UI_Space::JesliCosJestZdobyte() const { return CzyDanyAreaZostalUkonczony(KtoryLevel) || NotYetShown(GenMapySwiata->Area(KtoryLevel)); }

// Counts entries that are true. A place that still waits for its mark does not count, so the bar
// moves after the mark and not before it.
int UI_Space::IleZdobytychMiejsc(int Level) const {
    const std::vector<Shared<Dane_O_Miejscu>> places = GenMapySwiata->GetActivePlaces(Level);
    return static_cast<int>(std::ranges::count_if(places, [](const Shared<Dane_O_Miejscu>& place) { return Saved().MiejsceZdobyte->Get(place->NamePlanety); }));
}

// Divides by the number of stages, not of places: 3 marked places in an area of 5 stages give 0.6.
// An unknown area or one without stages gives 0, which also avoids dividing by zero.
float UI_Space::OkreslenieSkaliWykonaniaTegoArea() const {
    const Gen_Mapy_Swiata::ObszarComp* area = GenMapySwiata->Area(KtoryLevel);
    return area && area->StageCount > 0 ? static_cast<float>(IleZdobytychMiejsc(KtoryLevel)) / static_cast<float>(area->StageCount) : 0;
}

// --- The map was opened from the ship: what was taken since is marked, place by place

void UI_Space::SprawdzamCzyCosJestZdobyte() {
    actsByItself = true;
    GenMapySwiata->RouteChoice->BeginCompletion();
    HideAllButonosOnMapSide();
    const bool leapt = GameMenager::instance && GameMenager::instance->PolecialDoNowejGalaktyki;   // he waits for the new area
    StartRoutine(leapt ? OdblokujNowaAreaEfekt() : ShowWhatWasTaken());
}

// Waits until an operation calls back.
static RoutineWait Done(const std::shared_ptr<bool>& done) {
    // The flag is shared by the callback and the waiting routine, so it stays alive for whichever
    // of them ends last, and a callback that comes before the wait begins is not lost.
    return Until([done] { return *done; });
}

Routine UI_Space::ShowWhatWasTaken() {
    // The loop comes to an end because the animation routine sets the entry to true; without that,
    // NotYetShown would find the same place again.
    while (Shared<Dane_O_Miejscu> place = NotYetShown(GenMapySwiata->Area(KtoryLevel))) {
        co_await Seconds(0.5f);
        co_await OdpalAnimacjeZdobywaniaMiejsca(place);
        co_await EfektNabijaniaPrelPrzejsciaDoNextArea();
    }
    co_await Seconds(1);
    if (CzyDanyAreaZostalUkonczony(KtoryLevel)) {
        co_await OdblokujNowaAreaEfekt();
        co_return;
    }
    EfektPrzejsciaDoNastAreaSkr->Schowaj();
    NaKoniecNiabiciaMiejsca();
}

// The place is taken by value, since the routine still needs it after its wait. The entry becomes
// true when the animation has called back; a map closed before that finds the place unmarked next
// time and shows it again.
Routine UI_Space::OdpalAnimacjeZdobywaniaMiejsca(Shared<Dane_O_Miejscu> place) {
    auto marked = std::make_shared<bool>(false);
    GenMapySwiata->ZaznaczJakoZdobyta(place, true, [marked] { *marked = true; });
    co_await Done(marked);
    Saved().MiejsceZdobyte[place->NamePlanety] = true;
}

// The player's turn again: the next place that isn't taken is chosen for him.
void UI_Space::NaKoniecNiabiciaMiejsca() {
    actsByItself = false;
    GenMapySwiata->ZaznaczKolejneMiejsceNaTymArea();
    ShowAllButonosOnMapSide();
}

// From where the bar was when it was last seen.
Routine UI_Space::EfektNabijaniaPrelPrzejsciaDoNextArea() {
    // With 2 of 5 stages shown before and a third just marked, the bar starts at 0.4 and fills to
    // 0.6. The new level is stored before the wait, so the reference into the saved data is not
    // used after it, and CzyDanyAreaZostalUkonczony sees the new value.
    const float target = OkreslenieSkaliWykonaniaTegoArea();
    float& level = Saved().PoziomZdobyciaArea[KtoryLevel];
    EfektPrzejsciaDoNastAreaSkr->UpdatePoziomImidiatly(Clamp01(level));
    level = target;
    auto filled = std::make_shared<bool>(false);
    EfektPrzejsciaDoNastAreaSkr->StartNabijDoPoziomu(target, [filled] { *filled = true; });
    co_await Done(filled);
}

// --- A place was just won: the map marks it and flies on

Routine UI_Space::GoOnToNextStage() {
    Gen_Mapy_Swiata& map = *GenMapySwiata;
    const int stage = Saved().Stage;
    map.RouteChoice->BeginCompletion();
    map.Odznacz();
    ZaznaczStageJakosKonczony();
    co_await Seconds(0.5f);   // until the map is seen
    if (Shared<Dane_O_Miejscu> place = map.GetStagePlace(KtoryLevel, stage)) {
        co_await OdpalAnimacjeZdobywaniaMiejsca(place);
        // Comes after the entry was set to true, so that the mark is part of what is saved.
        DataCr::instance->SaveZmienne(true);
    }
    co_await EfektNabijaniaPrelPrzejsciaDoNextArea();
    if (!map.CzyTakieStageJest(KtoryLevel, stage + 1)) {
        co_await Seconds(1);
        if (CzyDanyAreaZostalUkonczony(KtoryLevel)) {
            co_await OdblokujNowaAreaEfekt();
            co_return;
        }
        GiveBackControls();   // it names a stage that nobody survived
        co_return;
    }
    // There are three outcomes: a fork leaves the choice to the player, a route that advanced
    // without a choice goes straight to the flight, and where the route did not advance the next
    // stage is chosen here.
    if (map.RouteChoice->AdvanceAfterCompletion()) {
        if (map.RouteChoice->IsChoosing()) {   // the player's turn
            EfektPrzejsciaDoNastAreaSkr->Schowaj();
            GiveBackControls();
            co_return;
        }
    } else {
        map.ZaznaczNaKtorymStaguPlanecieJestem(KtoryLevel, stage + 1);
    }
    co_await Seconds(1.5f);   // to read how far it is
    EfektPrzejsciaDoNastAreaSkr->Schowaj();
    // Cleared before the flight is asked for, since ActsByItself would otherwise still say that
    // nothing can be pressed.
    actsByItself = false;
    BtnGoToPlanet();
}

// The stages before this one.
void UI_Space::ZaznaczStageJakosKonczony() {
    // At stage 3 this marks stages 0, 1 and 2 without animation. The stage that was just won is
    // left out, as GoOnToNextStage marks it with one.
    for (int stage = 0; stage < Saved().Stage; ++stage) GenMapySwiata->ZaznaczJakoZdobyta(GenMapySwiata->GetStagePlace(KtoryLevel, stage), false, nullptr);
}

void UI_Space::GiveBackControls() {
    actsByItself = false;
    Celownik->object->SetActive(true);
    ShowAllButonosOnMapSide();
}

// --- The next area opens

Routine UI_Space::OdblokujNowaAreaEfekt() {
    // Kept in an optional so that reset can end it before the last wait, rather than at the end of
    // the routine.
    std::optional<Interlude> opens(std::in_place, Saved().Level > 1);
    Gen_Mapy_Swiata& map = *GenMapySwiata;
    DataCr& store = *DataCr::instance;
    for (const Shared<Dane_O_Miejscu>& place : map.Area(KtoryLevel)->ListaObiektow) {
        store.UsunPlanetData(place->NamePlanety);
        store.UsunDaneMiejsca(place->NamePlanety);
        // An entry that is still false is set to true and its place marked without animation, so
        // nothing of the old area is left for NotYetShown. An absent entry stays absent: the place
        // was passed by, not taken.
        if (bool* shown = Saved().MiejsceZdobyte->Find(place->NamePlanety); shown && !std::exchange(*shown, true)) map.ZaznaczJakoZdobyta(place, false, nullptr);
    }
    EfektPrzejsciaDoNastAreaSkr->Schowaj();
    if (SoundWhip) SoundWhip->Play(1, 1);
    map.Odznacz();
    map.DaneZaznaczanego = nullptr;
    map.MoveToArea(Saved().Level + 1);   // while it is still locked

    GameMenager& flow = *GameMenager::instance;
    flow.NewLewelOdblkowany();
    flow.PolecialDoNowejGalaktyki = false;
    Saved().Stage = 0;
    // Taken back before saving. Left true, it would make the area that is current from now on
    // count as finished at once.
    store.SaveBool(GameMenager::AreaWon, false);
    MiningPlanet::PrunePreviousAreas(Saved());
    map.GnerujArea(KtoryLevel);          // its mining planet remembers how it began
    store.SaveZmienne(true);

    auto burst = std::make_shared<bool>(false);
    map.EfektOdlokowaniaDanegoArea([burst] { *burst = true; });
    co_await opens->Until([burst] { return *burst; });
    flow.BylEfektOdblNowejArea = true;
    for (const Shared<Dane_O_Miejscu>& place : map.Area(KtoryLevel)->AllPlaces()) {
        place->ZespIkonkaNaMapie->SetAsUnlocked();
        if (place->IsMiningPlanet()) MiningPlanet::RefreshIcon(*place);
    }
    map.UpdateWyswietlacz(KtoryLevel);
    map.RefreshSelectableIcons();
    opens.reset();
    Panels::Show(KtoryLevelObj);
    const float read = Time::Now() + 3;   // where he is
    co_await Until([read] { return Time::Now() >= read || ControlSystemManager::WantsToGoOn(); });
    actsByItself = false;
    Btn_WlaczSwojaPlanete();
}
