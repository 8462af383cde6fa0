/*
 * Start holds the run and fills the cards once, while Update fits their rows to the screen on each
 * frame. Two ways lead out: BtnExit hands the controls back, and BtnGoHome ends the run and saves,
 * after a question if EndsATrip says so. OnDestroy ends the standstill for both.
 */
#include "game/ui/windows/Pause_UI.h"

#include <algorithm>

#include "engine/input/Input.h"
#include "engine/language/Language.h"
#include "engine/object/Describe.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Layout.h"
#include "engine/ui/TermLabel.h"
#include "engine/window/Screen.h"
#include "game/captain/carrying/ToCoCiagnieNaLinie.h"
#include "game/flow/GameMenager.h"
#include "game/interface/InGameUILoader.h"
#include "game/interface/Rows.h"
#include "game/items/loot/ZbieraczZasobow.h"
#include "game/items/perks/PerkData.h"
#include "game/items/perks/Perks_Ikon.h"
#include "game/save/DataCr.h"
#include "game/save/SavedKeys.h"
#include "game/ui/settings/SettingsDialogController.h"
#include "game/ui/windows/WindowTwoBtn_UI.h"

DESCRIBE(Pause_UI, MojaScenaLoader, panel, perkData, PerkPauzaIkonPrefab, CrewKartaPrefab, KontenerNaPerki, KontenerNaCrewKarty, goHome, BtnExit,
         AskToGoHome, BtnSettings)

// Not from the mine or his own planet.
static bool EndsATrip() { return GameMenager::instance && GameMenager::instance->JestemNaInnejPlnecie && DataCr::instance->LoadBool(SavedKeys::RunUnfinished); }

void Pause_UI::Start() {
    standstill.Begin();
    // Otherwise the button keeps the term it has from the scene.
    if (!EndsATrip()) goHome->SetTerm("Back to the ship");
    ShowCards();
    // The cards above are shown even in a scene without the game's manager; only the pause flag
    // and the controls need it.
    if (!GameMenager::instance) return;
    GameMenager::instance->Pauza = true;
    GameMenager::instance->StopSterowanieZajaca();
}

// A row without cards takes no room.
void Pause_UI::ShowCards() {
    CardRows::ShowPerks(*KontenerNaPerki, PerkPauzaIkonPrefab, perkData->Used_perks_List, true);
    CardRows::ShowCrew(KontenerNaCrewKarty, CrewKartaPrefab);
    // It hides the row's parent, so whatever else stands in there goes with it.
    for (const Ref<Object>& row : {Ref<Object>(KontenerNaPerki->object), KontenerNaCrewKarty}) row->Parent()->SetActive(row->ChildCount() > 0);
    FitCrew();
}

// As many rows as there is room for. Of the next one so much can be seen that one knows of it.
void Pause_UI::FitCrew() const {
    constexpr float Most = 300, MostUpright = 880;   // canvas units
    const float needed = Layout::Preferred(*RectTransform::Of(*KontenerNaCrewKarty), Axis::Y);
    const float room = Screen::Upright() ? MostUpright : Most;
    // Lying, a crew of 200 units gets 200 and needs no scrolling; one of 500 gets 300, and the
    // keys are let in to move it.
    KontenerNaCrewKarty->Parent()->Get<LayoutElement>()->SetPreferred(Axis::Y, std::min(needed, room));
    CardRows::LetKeysIn(*KontenerNaCrewKarty, needed > room);
}

// A row a little too long shrinks; a longer one is pushed along.
void Pause_UI::FitPerks() const {
    constexpr float Smallest = 0.8f;
    KontenerNaPerki->LayoutElements();
    const RectTransform& row = *RectTransform::Of(*KontenerNaPerki->object);
    // A row of 1000 in a parent of 900 shrinks to 0.9. One of 1200 would need 0.75, less than
    // Smallest, so it keeps its full size and sticks out. The bound of 1 keeps an empty row from
    // dividing by zero.
    const float scale = row.ParentRect()->Size().x / std::max(row.Size().x, 1.0f);
    row.object->SetLocalScale(scale < Smallest ? 1 : std::min(scale, 1.0f));
}

void Pause_UI::Update() {
    FitCrew();   // a turned phone
    FitPerks();
    panel->SetAlpha(SettingsDialogController::IsOpen ? 0 : 1);   // it would stick out behind them
    // Escape belongs to whatever lies on top: with the settings or another window over this one,
    // it doesn't close the pause.
    if (Input::WentDown(Key::Escape) && MojaScenaLoader->CzyScenaJestNajwyzsza() && !SettingsDialogController::IsOpen) BtnExit();
}

void Pause_UI::BtnExit() {
    if (GameMenager::instance) {
        GameMenager::instance->Pauza = false;
        GameMenager::instance->StartSterowanieZajaca();
    }
    MojaScenaLoader->UnloadUI();
}

void Pause_UI::AskToGoHome() {
    if (!EndsATrip()) return BtnGoHome();
    // Holds a Ref instead of a bare this, since the pause screen may be gone by the time he
    // answers.
    const auto yes = [me = Ref<Pause_UI>(this)] {
        if (me) me->BtnGoHome();
    };
    GameMenager::instance->Window2ButtonsInfo(Language::Text("Go home"), Language::Text("Go home/Price"), Language::Text("Yes"), Language::Text("No"),
                                             yes, nullptr, nullptr, true);
}

void Pause_UI::BtnGoHome() {
    // The order matters: what is towed or still lying about is taken in while the run lasts, then
    // the run ends, and the save comes last so that it holds the outcome of both.
    ToCoCiagnieNaLinie::WszyscyOddaja();   // what is towed comes along
    if (const Ref<ShipDistanceResourceHandler> rescue = FindAny<ShipDistanceResourceHandler>()) rescue->TakeAllIn();
    GameMenager::instance->Pauza = false;
    GameMenager::instance->BtnKoniecGry();
    DataCr::instance->SaveZmienne(true);
    MojaScenaLoader->UnloadUI();
}

void Pause_UI::OnDestroy() {
    standstill.End();
    if (WindowTwoBtn_UI::instance) WindowTwoBtn_UI::instance->UsunOkno();   // the place has ended behind the question
}

void Pause_UI::BtnSettings() { SettingsDialogController::Show(); }
