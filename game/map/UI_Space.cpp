/*
 * Runs the front page, the settings and the map, and the ways out of them. A page change leaves
 * the old page, notes the new one and builds it; two of the three map pages then go on without the
 * player, which actsByItself marks. The buttons for launch, ship, hub and arena pass through
 * BeginToLeave, which lets one of them begin and sets launchPending; from then on page changes and
 * the cancel key do nothing. StartGenerowanieMiejsca takes over the camera, UsuwanieMiejsca gives
 * it back. Update polls for what can change meanwhile, such as a turned screen, closed settings or
 * the fuel.
 */
#include "game/map/UI_Space.h"

#include <algorithm>

#include "engine/camera/CameraRig.h"
#include "engine/input/Input.h"
#include "engine/language/Language.h"
#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/window/Screen.h"
#include "game/common/AudioEvent_.h"
#include "game/common/MyFunction.h"
#include "game/crew/roster/ZalogaManager.h"
#include "game/dialogs/views/DialogNavigationUtility.h"
#include "game/flow/startup/GameResetManager.h"
#include "game/hints/MagaerKomunikatow.h"
#include "game/hints/UI_ShortInfo.h"
#include "game/interface/InGameUILoader.h"
#include "game/interface/texts/OknoZOpisem.h"
#include "game/interface/texts/TextSize.h"
#include "game/interface/Themes.h"
#include "game/map/Celownik_Input.h"
#include "game/map/EfektPrzejsciaDoNastArea.h"
#include "game/map/Gen_Mapy_Swiata.h"
#include "game/map/Iko_NaMapie.h"
#include "game/map/Panels.h"
#include "game/map/route/MapNodePreview.h"
#include "game/map/route/MapRouteChoiceController.h"
#include "game/places/Dane_O_Miejscu.h"
#include "game/planet/visit/MiningPlanet.h"
#include "game/save/DataCr.h"
#include "game/save/SavedKeys.h"
#include "game/scenery/Parallaxa.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/sky/space/BacgroundScroller.h"
#include "game/ui/settings/SettingsDialogController.h"

DESCRIBE_FROM(UI_Space, Generowanie_Miejsca, GenMapySwiata, ObszarPoruszaniaToMove, KontAnim, Celownik, MyFunctionSkr, Sky, StronaGlownaPoz, LogoGry,
              LogoGryWorldPosytion, DolneButtonyStrGlowna, BtnSetings, KtoryLevelObj, BtnBackToMyPlanet, BtnGotOPlanet, backKey, noFuel, BtnRight, BtnLeft,
              BtnStronaGlowna, OknoBoczne, RoutePreviewPrefab, EfektPrzejsciaDoNastAreaSkr, Napis_NewAreaOnlock, IskryOdblkowane, DebugSetings, MapBtnPage, SoundWhip,
              SoundUnlockMiejsce, SoundUnlockArea, SoundUnlockArea2, SoundSelectPlanet, GameStateToTest, halfHeight, BtnGoToPlanet, Btn_WlaczSwojaPlanete, BtnGoToMyShip,
              BtnMojaPlaneta, BtnArena, BtnMapa, BtnGoToStronaGlowna, Btn_WlaczSetings, Testing, TestingDwa,
              ZaznaczPierwszyStage, ZacznijOdNowa)

static PlayerData& Saved() { return *DataCr::instance->InstDataKlas; }

static bool IsMap(GameMenager::GameState page) {
    using enum GameMenager::GameState;
    return page == MapaLeveli || page == MapaLeveliStartRozgrywki || page == MapaLeveliPrzejscieDoNextStaga;
}

// --- It opens

void UI_Space::OnCreate() {
    instance = this;
    GenMapySwiata->InitializeRouteChoice(this);
    for (const Ref<Object>& panel : {DebugSetings, MapBtnPage}) panel->SetActive(MyFunctionSkr->DebugMode);
}

void UI_Space::StartGenerowanieMiejsca(int, int Lewel) {
    // Without a GameMenager the page set for testing is opened, so the map can run by itself.
    const GameState page = GameMenager::instance ? GameMenager::instance->CurrentGameState() : GameStateToTest;
    KtoryLevel = Lewel;
    GenMapySwiata->InitializeCoordinateOrigin(Lewel);
    // Levels count from 1, what the sky begins with from 0: level 1 gives 0.
    if (Sky) Sky->BeginWith(Lewel - 1);
    SetKamOnStart(IsMap(page) ? GenMapySwiata->CentralnaPozycjaObszaru(Lewel) : GenMapySwiata->PozycjaMenu(Lewel));
    SetCurrentGameState(page);
}

// Puts the camera at the position at once instead of letting it travel there. The boundaries are
// switched off until UsuwanieMiejsca. Targets and height have to be set before the rig is centred
// on them, and the start position is read last, when the rig has arrived.
void UI_Space::SetKamOnStart(Vector3 position) {
    if (const Ref<GameMenager>& flow = GameMenager::instance) {
        flow->BylEfektOdblNowejArea = false;
        flow->KamPoz->SetPosition(position);
        if (flow->CameraPosrPoc_Disable) flow->CameraPosrPoc_Disable->SetActive(true);
    }
    const Ref<::CameraRig> rig = MyFunctionSkr->CameraRig();
    if (!rig) return;
    MyFunctionSkr->WylaczZoomToFitTarget();
    if (Ref<CameraBoundaries> limits = rig->object->Get<CameraBoundaries>()) limits->SetEnabled(false);
    ObszarPoruszaniaToMove->SetPosition(position);
    rig->RemoveAllTargets();
    rig->AddTarget(KontAnim);
    rig->AddTarget(Celownik->object);
    ShowHeight();
    rig->CentreOnTargets();
    rig->ResetMovement();
    CameraStartPozystion = rig->object->Position();
}

// Things are as large on an upright screen as on a flat one: it shows more sky above and below.
void UI_Space::ShowHeight() {
    upright = Screen::Upright();
    // Dividing by the aspect keeps the width: a half height of 5 at an aspect of 0.5 becomes 10,
    // and 10 * 0.5 is a half width of 5 again.
    if (const Ref<::CameraRig> rig = MyFunctionSkr->CameraRig()) rig->SetHalfHeight(upright ? halfHeight / Screen::Aspect() : halfHeight);
}

// The counterpart of SetKamOnStart: targets go, boundaries come back. The route choice closes
// first, even where there is no rig.
void UI_Space::UsuwanieMiejsca() {
    GenMapySwiata->RouteChoice->Close();
    if (const Ref<GameMenager>& flow = GameMenager::instance; flow && flow->CameraPosrPoc_Disable) flow->CameraPosrPoc_Disable->SetActive(false);
    const Ref<::CameraRig> rig = MyFunctionSkr->CameraRig();
    if (!rig) return;
    rig->RemoveAllTargets();
    if (Ref<CameraBoundaries> limits = rig->object->Get<CameraBoundaries>()) limits->SetEnabled(true);
}

// --- Pages

void UI_Space::SetCurrentGameState(GameState page) {
    // After a departure has begun the page stays as it is, even if something like closed settings
    // asks for another.
    if (launchPending) return;
    // This goes by the page that is being left, so it has to run before CurrentGameStateT is
    // overwritten.
    LeavePage();
    CurrentGameStateT = page;
    if (page == GameState::StronaGlowna) StronaGlowna();
    if (page == GameState::Setings) SettingsDialogController::Show();
    if (!IsMap(page)) return;
    // Set before the map is built, because building it asks this flag whether to show the buttons
    // and whether to serve a request for the mining planet.
    actsByItself = page != GameState::MapaLeveli;
    StronaMapaLeveli();
    if (page == GameState::MapaLeveli) return;
    // StronaMapaLeveli switched the sight on; on a page that runs by itself the player has nothing
    // to aim at.
    Celownik->object->SetActive(false);
    HideAllButonosOnMapSide();
    StartRoutine(page == GameState::MapaLeveliStartRozgrywki ? FlyAtOnce() : GoOnToNextStage());
}

void UI_Space::LeavePage() {
    if (IsMap(CurrentGameStateT)) {
        GenMapySwiata->RouteChoice->Close();
        HideAllButonosOnMapSide();
    }
    if (CurrentGameStateT == GameState::StronaGlowna) {
        if (LogoGry) LogoGry->SetActive(false);
        // StronaGlowna hid the areas, so leaving it has to bring them back before a map page
        // builds on them.
        GenMapySwiata->ShowAreas(true);
        Panels::Hide(DolneButtonyStrGlowna);
    }
}

void UI_Space::StronaGlowna() {
    GenMapySwiata->UstawKamereNaMenu(KtoryLevel);
    StronaGlownaPoz->SetPosition(GenMapySwiata->PozycjaMenu(KtoryLevel));
    GenMapySwiata->ShowAreas(false);
    Panels::Show(DolneButtonyStrGlowna);
    BtnSetings->SetActive(true);
    GenMapySwiata->HideSelectionFrame();
    Celownik->object->SetLocalPosition({});
    Celownik->object->SetActive(false);
    EfektPrzejsciaDoNastAreaSkr->Schowaj();
    if (!LogoGry || !LogoGryWorldPosytion) return;
    // It drifts with the layer of the farthest icons.
    const Ref<Parallaxa>& layer = GenMapySwiata->Plany.at(0);
    LogoGry->SetActive(true);
    LogoGry->SetParent(layer->object, false);
    LogoGry->SetLocalPosition(layer->GetAdjustedPosition(LogoGryWorldPosytion->Position()));
}

// As large as authored, or as an upright screen is wide.
void UI_Space::FitLogo() {
    constexpr float Share = 0.88f;   // of the view's width
    const Ref<SpriteRenderer> logo = LogoGry ? LogoGry->Get<SpriteRenderer>() : nullptr;
    if (!logo || !Camera::Main()) return;
    // The authored scale is kept at the first call, since the next line overwrites it on the
    // object. Zero stands for not yet read.
    if (logoScale == 0) logoScale = LogoGry->LocalScale().x;
    // A logo 16 wide with an authored scale of 0.8 gets 0.88 * 10 / 16 = 0.55 in a view 10 wide.
    // In a view 20 wide 1.1 would fit, and it stays at 0.8.
    LogoGry->SetLocalScale(std::min(logoScale, Share * Camera::Main()->ShownSize().x / logo->LocalBounds().Size().x));
}

// The area must exist, as its stage count is read unasked. Without a GameMenager the way begins at
// 0.
int UI_Space::StartingStage(int area) const {
    const int stages = GenMapySwiata->Area(area)->StageCount;
    return GameMenager::instance ? GameMenager::instance->GetStartingStageForArea(area, stages) : 0;
}

// Whoever fell aboard and isn't revived before he flies is lost.
static void TellWhoWouldStay() {
    constexpr float Shown = 6;   // s
    // The same test decides whether the message is given and goes along with it as the condition
    // it holds under.
    const auto lies = [] { return std::ranges::any_of(Saved().DeathZaloganci, ZalogaManager::CanReviveCrew); };
    if (lies() && MagaerKomunikatow::instance) MagaerKomunikatow::instance->Tell({.text = [] { return Language::Text("CrewLies"); }, .seconds = Shown, .holds = lies});
}

void UI_Space::StronaMapaLeveli() {
    Gen_Mapy_Swiata& map = *GenMapySwiata;
    const bool goesOn = CurrentGameStateT == GameState::MapaLeveliPrzejscieDoNextStaga;
    if (MyShip_Manager::instance) TellWhoWouldStay();
    BtnSetings->SetActive(false);
    Napis_NewAreaOnlock->SetActive(false);
    KtoryLevel = Saved().Level;
    map.GnerujArea(KtoryLevel);
    // The saved stage is set anew when the map is opened, but not on the way to the next stage,
    // where it tells how far he has come. Debug mode keeps it too. The area is generated above,
    // before its stage count is asked for here.
    if (!goesOn && !MyFunctionSkr->DebugMode) Saved().Stage = StartingStage(KtoryLevel);
    map.UstawKamereNaObszarze(KtoryLevel);
    Celownik->object->SetActive(true);
    Celownik->object->SetLocalPosition({});
    map.RouteChoice->Open(KtoryLevel);
    map.RefreshSelectableIcons();
    map.UpdateWyswietlacz(KtoryLevel);
    // While a route is still to be chosen, no place is marked in advance.
    if (!map.RouteChoice->IsChoosing()) map.ZaznaczNaKtorymStaguPlanecieJestem(KtoryLevel, Saved().Stage);
    ShowAllButonosOnMapSide();
    // The marking is refreshed after the selection and the buttons are settled, as both go before
    // it.
    map.OdswiezZaznaczenie();
    if (CurrentGameStateT == GameState::MapaLeveli && JesliCosJestZdobyte()) SprawdzamCzyCosJestZdobyte();
    ServeMiningPlanetRequest();
    if (MagaerKomunikatow::instance && DataCr::instance->LoadBool(SavedKeys::FellOnTheWay)) {
        // Cleared before the warning is given, so that it comes once for each fall and not at
        // every opening of the map.
        DataCr::instance->SaveBool(SavedKeys::FellOnTheWay, false);
        const auto seesZone = [] { return UI_Space::instance && UI_Space::instance->CurrentGameState() != GameState::StronaGlowna; };
        MagaerKomunikatow::instance->Warn(Language::Text("Fell/Again"), 6, seesZone);
    }
}

void UI_Space::HideAllButonosOnMapSide() {
    Panels::Hide(KtoryLevelObj);
    Panels::Hide(BtnBackToMyPlanet);
    Panels::Hide(BtnGotOPlanet);
    Panels::Hide(BtnStronaGlowna);
    Panels::Hide(OknoBoczne);
    Panels::Hide(BtnRight);
    Panels::Hide(BtnLeft);
}

void UI_Space::ShowAllButonosOnMapSide() {
    // While the map acts by itself the buttons stay hidden, as the player could otherwise
    // interfere with the flight.
    if (actsByItself) return;
    Panels::Show(KtoryLevelObj);
    Panels::Show(BtnBackToMyPlanet);
    Panels::Show(BtnGotOPlanet);
    Panels::Show(BtnStronaGlowna);
    Panels::Show(BtnRight);
    // Area 1 has nothing to its left. The button isn't hidden here; that was done when the
    // previous map page was left.
    if (GenMapySwiata->WybranyObszar > 1) Panels::Show(BtnLeft);
    GenMapySwiata->RouteChoice->EnforceButtons();
    const Ref<UI_ShortInfo>& told = UI_ShortInfo::instance;   // of a perk that he chose before he flew off
    if (told && told->OpisTextSizeDown->object->Active()) told->Usun();   // it would lie over them
}

// --- The mining planet is asked for from aboard

void UI_Space::RequestMiningPlanetSelection() {
    // The player data is remembered as well as the area, so that the request can be told from one
    // made in another game.
    miningSelectionData = DataCr::instance->InstDataKlas;
    miningSelectionArea = miningSelectionData->Level;
}

void UI_Space::ServeMiningPlanetRequest() {
    // Taken out whatever follows, so a request is served or dropped at the next opening of the map
    // and never lingers. It is dropped if other player data is loaded by now, if the level has
    // changed, or if the map acts by itself.
    const Shared<PlayerData> data = std::exchange(miningSelectionData, nullptr);
    if (!data || data != DataCr::instance->InstDataKlas || miningSelectionArea != KtoryLevel || actsByItself) return;
    const Gen_Mapy_Swiata::ObszarComp* area = GenMapySwiata->Area(KtoryLevel);
    if (area && area->MiningPlanet) GenMapySwiata->SelectDestinationFromInput(area->MiningPlanet->ZespIkonkaNaMapie->object);
}

// --- Away from here; only one way can begin

bool UI_Space::BeginToLeave() { return !actsByItself && !std::exchange(launchPending, true); }

// The ship waits below the map. It has to be gone before a place begins, where everybody would still believe to be aboard.
static void LeaveWithoutShip(std::function<void()> then) {
    // The steps are nested because each has to be finished before the next: first out of the map,
    // then the ship unloaded, then what the caller wants.
    GameMenager::instance->WyjscieZUI_Space([then] { GameMenager::instance->MyShipScenLoader->UnloadUI(then); });
}

bool UI_Space::HasFuel() const {
    constexpr int NotEnough = 2;   // units; a flight takes one more
    // 3 units are enough, 2 are not. Without a ship, or in debug mode, fuel doesn't matter.
    return !MyShip_Manager::instance || MyFunctionSkr->DebugMode || DataCr::instance->LoadInt(SavedKeys::FuelAboard) > NotEnough;
}

Style UI_Space::LaunchStyle() const {
    const Shared<Dane_O_Miejscu>& chosen = GenMapySwiata->DaneZaznaczanego;
    const bool mine = chosen && chosen->IsMiningPlanet() && chosen->Zaznaczony;
    // A lack of fuel disables the button for any place, a destroyed mining planet only while it is
    // the chosen one.
    if (!HasFuel() || (mine && MiningPlanet::IsDestroyed(chosen->NamePlanety))) return Style::Disable;
    return mine ? Style::Secondary : Style::Primary;
}

void UI_Space::BtnGoToPlanet() {
    MapRouteChoiceController& choice = *GenMapySwiata->RouteChoice;
    if (launchPending || !GameMenager::instance) return;
    // Asked once and kept, since confirming the preview below may change the answer.
    const bool forked = choice.HasRoutePreview();
    const Shared<Dane_O_Miejscu> selected = GenMapySwiata->DaneZaznaczanego;
    // With a previewed route the destination is settled later; without one there must be a
    // selected place that can be flown to.
    if (!forked && (!selected || !choice.CanLaunch(selected))) {
        if (selected && selected->IsMiningPlanet()) MiningPlanet::ShowDescription(*this, *selected);   // nothing is left of it
        return;
    }
    // Fuel comes before the confirmation, so that a press that can't lead to a flight doesn't
    // settle the route.
    if (!HasFuel()) return MagaerKomunikatow::instance->Warn(Language::Text("Nie mamy paliwa"), 8, [] { return instance && !instance->HasFuel(); });
    if (forked && !choice.ConfirmPreviewForLaunch()) return;

    // Read again instead of using what was selected above: confirming a route may have chosen
    // another place.
    const Shared<Dane_O_Miejscu> destination = GenMapySwiata->DaneZaznaczanego;
    const Gen_Mapy_Swiata::ObszarComp* area = GenMapySwiata->AreaOf(destination);
    // The last test that can stop the flight. Were BeginToLeave asked first, a place without an
    // area would leave launchPending set and the buttons dead.
    if (!area || !BeginToLeave()) return;
    GameMenager& flow = *GameMenager::instance;
    // A visit to the mining planet is no stage of the way, so the saved stage and the number of
    // stages stay as they are.
    if (!destination->IsMiningPlanet()) {
        flow.TrackExpeditionPlaces(area->ID, area->ListaObiektow);
        Saved().Stage = destination->RouteOrder;
        Saved().IleStageow = area->StageCount;
    }
    flow.WybraneMiejsceNaMapie = destination;
    flow.NowaGra();
    // The lambda holds its own share of the destination, which therefore outlives the map it was
    // chosen on.
    LeaveWithoutShip([destination] { GameMenager::instance->LoadPlaneta(destination); });
}

Routine UI_Space::FlyAtOnce() {
    Saved().Stage = StartingStage(GenMapySwiata->WybranyObszar);
    GenMapySwiata->ZaznaczNaKtorymStaguPlanecieJestem(GenMapySwiata->WybranyObszar, Saved().Stage);
    co_await Seconds(1);
    // BeginToLeave refuses while this is set, so it has to be cleared before the launch is pressed
    // on the player's behalf.
    actsByItself = false;
    BtnGoToPlanet();
}

void UI_Space::Btn_WlaczSwojaPlanete() {
    if (!GameMenager::instance || !BeginToLeave()) return;
    GameMenager::instance->WyjscieZUI_Space([] {
        GameMenager& flow = *GameMenager::instance;
        // Back to where he came from: his planet if he was there before, else the ship, whose map
        // is switched off if it is loaded and which is loaded if not.
        if (flow.GdzieWczesniejBylem == GameMenager::Podstrona::MojaPlaneta) return flow.GoToMyPlanet();
        if (MyShip_Manager::instance) MyShip_Manager::instance->WylaczMape();
        else flow.LoadMyShip();
    });
}

void UI_Space::BtnGoToMyShip() {
    // Handed on before BeginToLeave is asked here; the other method asks it itself and would be
    // refused the second time.
    if (MyShip_Manager::instance) return Btn_WlaczSwojaPlanete();
    if (!GameMenager::instance || !BeginToLeave()) return;
    GameMenager::instance->WybraneMiejsceNaMapie = GenMapySwiata->DaneZaznaczanego;
    GameMenager::instance->WyjscieZUI_Space([] { GameMenager::instance->LoadMyShip(); });
}

void UI_Space::BtnMojaPlaneta() {
    if (!GameMenager::instance || !BeginToLeave()) return;
    LeaveWithoutShip([] {
        GameMenager& flow = *GameMenager::instance;
        flow.SetCurrentGameState(GameState::GamePlay);
        flow.StartMojHub();
    });
}

void UI_Space::BtnArena() {
    if (!GameMenager::instance || !BeginToLeave()) return;
    LeaveWithoutShip([] {
        // The arena is no place on the map, so the one chosen earlier must not be carried along.
        GameMenager::instance->WybraneMiejsceNaMapie = nullptr;
        GameMenager::instance->StartGryLataJakUfo();
    });
}

// --- Every frame

void UI_Space::Update() {
    if (upright != Screen::Upright()) ShowHeight();
    // The dialog isn't a page of its own making here; its closing is noticed by asking each frame,
    // and the front page follows.
    if (CurrentGameStateT == GameState::Setings && !SettingsDialogController::IsOpen) SetCurrentGameState(GameState::StronaGlowna);
    if (CurrentGameStateT == GameState::StronaGlowna) FitLogo();   // the phone may be turned
    noFuel->SetActive(!HasFuel());
    backKey->SetActive(!GenMapySwiata->RouteChoice->HasRoutePreview());   // B closes that first
    // The style is worked out each frame but applied when it differs, which spares the button
    // needless changes.
    if (const Style launch = LaunchStyle(); BtnGotOPlanet->style != launch) BtnGotOPlanet->ChangeStyle(launch);
    if (actsByItself || launchPending || SettingsDialogController::IsOpen || !DialogNavigationUtility::IsCancelPressedThisFrame()) return;
    if (!InGameUILoader::IsInFront("UI_Space")) return;
    // From the front page, cancel leads on to the map. There it closes a previewed route first;
    // without one, Escape asks about leaving the game, and another cancel key, such as a
    // gamepad's, goes back to ship or planet.
    if (CurrentGameStateT == GameState::StronaGlowna) BtnMapa();
    else if (GenMapySwiata->RouteChoice->HasRoutePreview()) GenMapySwiata->RouteChoice->ClosePreview();
    else if (Input::WentDown(Key::Escape)) GameMenager::instance->OknoExitGame();
    else Btn_WlaczSwojaPlanete();
}

// --- For developers

void UI_Space::Testing() {
    Saved().MiejsceZdobyte->Clear();
    Saved().Level = Saved().OdblokowanyLevel = KtoryLevel = 1;
}

void UI_Space::TestingDwa() {
    const Gen_Mapy_Swiata::ObszarComp* area = GenMapySwiata->Area(KtoryLevel);
    // The first four places, or fewer if the area has fewer. The area is tested in the condition
    // before its list is read, so a missing one ends the loop at once.
    for (size_t i = 0; area && i < std::min<size_t>(4, area->ListaObiektow.size()); ++i) Saved().MiejsceZdobyte[area->ListaObiektow[i]->NamePlanety] = false;
}

void UI_Space::ZaznaczPierwszyStage() { GenMapySwiata->ZaznaczNaKtorymStaguPlanecieJestem(GenMapySwiata->WybranyObszar, 0); }

void UI_Space::ZacznijOdNowa() {
    // The saved data is wiped before the game is reset, so that the new start doesn't find the old
    // progress.
    GameMenager::instance->ResetujGreWymazWszystkieDane();
    if (GameResetManager::Instance()) GameResetManager::Instance()->ResetGame();
}
