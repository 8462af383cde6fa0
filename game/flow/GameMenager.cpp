/*
 * Runs the top level of the game: it prepares a scene when the manager is created, switches the
 * panels for the current state, reads the pause and hub keys and freezes or frees the hero.
 * OnCreate picks the first state, and Start then loads what the saved game holds.
 * SetCurrentGameState records the state in CurrentGameStateT, and Update reads it in each frame to
 * choose which keys count. Pause and the hero's controls each keep a plain flag beside what they
 * switch, so both must be changed through their methods here.
 */
#include "game/flow/GameMenager.h"

#include <algorithm>

#include "engine/animation/Feedback.h"
#include "engine/animation/Tween.h"
#include "engine/audio/SoundMixer.h"
#include "engine/camera/CameraRig.h"
#include "engine/input/Controllers.h"
#include "engine/input/Gestures.h"
#include "engine/input/Input.h"
#include "engine/language/Language.h"
#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/render/Lighting.h"
#include "engine/time/Time.h"
#include "engine/time/TimeScale.h"
#include "engine/ui/Canvas.h"
#include "game/captain/Player_Data.h"
#include "game/captain/carrying/MagazynStatku.h"
#include "game/combat/damage/DeathEffectManager.h"
#include "game/combat/guns/BiblBroniLoaderVer2.h"
#include "game/common/Actions.h"
#include "game/common/AudioEvent_.h"
#include "game/common/MyFunction.h"
#include "game/common/Values.h"
#include "game/controls/ControlSystemManager.h"
#include "game/controls/IStopSterowanie.h"
#include "game/crew/CharacterManager.h"
#include "game/crew/roster/ZalogaManager.h"
#include "game/dialogs/core/Dialogs.h"
#include "game/flow/camera/CameraControll.h"
#include "game/flow/camera/CameraEffects.h"
#include "game/flow/startup/GameLaunchFlow.h"
#include "game/hud/counters/TextResources_Manager.h"
#include "game/interface/InGameUILoader.h"
#include "game/items/loot/BombaLauncher.h"
#include "game/items/perks/PerkData.h"
#include "game/places/ScenaMiejsceLoader.h"
#include "game/planet/building/BuildPlanetManager.h"
#include "game/progress/tutorials/Tu_LecPoZasobyDoNaprStatku.h"
#include "game/save/DataCr.h"
#include "game/save/SavedKeys.h"
#include "game/scenery/Anchors.h"
#include "game/scenery/OffScreen.h"
#include "game/ship/guns/ObslugaDzialek.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/sound/AudioManager.h"
#include "game/ui/windows/Pause_UI.h"
#include "game/ui/windows/Team_UI.h"
#include "game/ui/windows/UI_Inventory.h"
#include "game/ui/settings/SettingsDialogController.h"

DESCRIBE_ENUM(GameMenager::GameState, StronaGlowna, Menu, GamePlay, Setings, MapaLeveli, MapaLeveliStartRozgrywki,
              MapaLeveliPrzejscieDoNextStaga, ShowOnlyKasa)
DESCRIBE(GameMenager, StartFromState, continueFromLastStage, MyFunctionSkr, Player_DataSO, MagazynStatkuOB, PerkDataSO, SO_ShipRooms,
         GameStageManager, isTouching, UI_Menu, Canvas_OnlyKasa, Canvas_Game, Canvas_UIPool_Raycast, CanvasWorldSpace, WskaznikJoystick, RekaTutorial, RekaTutorialWorldAnim, HowToMoveKontrols, KoncowkaNAIntro, WnetrzeKapsulDoIntro, KomorHiberIntro, WeaponPickUpIntro, OknoPauza,
         TextResources_Manager_MyShip, TextResources_Manager_InMiniShip, CharacterManagerSkr, CameraPosrPoc_Disable, PostProcessVolume,
         PostProcessVolume2, PostProcessVolume3, Camera2dFix, Players, FeedbackPlayerHurt, FeedbackPlayerDead, FeedbackNARevivePlayera, MuzykaStatek, MuzykaMapa, MuzykaWalka, MuzykaWalka2, MuzykaWalkaSlow, MuzkaPlaneta,
         MuzkaStatekPiracki, MuzaIntro, KamZoomNAStart, KamZoomNAStart2, KamZoomNAStart2_Time, PlayerAddToKameraDuration, ZoomResetTime,
         WlaczZoomToFitTarget, PauseUILoader, GameOverUI, Revive_UI, WindowTwoBtn_UI, UI_ShowInfoLoader, NeedMoney_UI, Reward_Page_UI,
         ComercialBreak_UI, Coins_Page, MyShipScenLoader, InventoryUI, UI_Team, ScenaMiejsceLoaderSkr, ScenLoaderSkr, BtnPauza, BtnPauzaOff,
         GoToMyPlanet, StartGryLataJakUfo, StartGryJakWQuorvanelach, StartGryZaloga, NextPlanetOrStage, BtnKoniecGry, BtnKoniecGryPoSukcesie, LoadMyShip, OknoExitGame, RevivePlayer,
         RevivePlayerPartTwo, RevivePlayerPartThree, Wczytaj_UI_Space, BtnAddLevel, BtnMinusLevel, AddRudeToShip, ResetAllData,
         TextGameOverTEst, TestInfoText)

static void Show(const Ref<Object>& panel, bool on) {
    // Panels are authored with the scene and may be left empty, so an empty one is skipped and
    // callers needn't test for it.
    if (panel) panel->SetActive(on);
}

// --- Beginning

void GameMenager::OnCreate() {
    instance = this;
    MyFunctionSkr->CurrentGameState = MyFunction::GameState::Menu;
    KamPoz = Object::Create("KamPoz");
    // The leading :: is needed: inside this class the bare name means the member, which hides the
    // component type of the same name.
    KamPoz->Add<::KamPoz>();
    MyFunctionSkr->ResetNaKazdymLewelu();
    // The static flag is set before this object exists. Copied into the member, it still holds for
    // this manager after ResetDebugPlaceBootstrapMode has cleared it.
    if (DebugPlaceBootstrapMode) DebugPlaceMode = true;
    bool straightOn = DebugPlaceMode || GameLaunchFlow::ShouldEnterMyShipAfterGameplayLoad();
    SetCurrentGameState(straightOn ? GameState::Menu : StartFromState);
    // This must come after the state is set, since entering Menu shows UI_Menu. Going straight on
    // keeps the state Menu but hides its panel.
    if (straightOn) Show(UI_Menu, false);
    Time::SetFixedStep(Time::BaseFixedStep);
    Time::SetLargestDelta(Time::BaseLargestDelta);
    MyFunctionSkr->Inicjalize();
    // May give nothing yet; Update asks again until there is a player.
    inputPlayer = Controllers::Player(0);
}

void GameMenager::Start() {
    Gestures::touchStarted.Add(this, &GameMenager::OnTouchStarted);
    Gestures::touchEnded.Add(this, &GameMenager::OnTouchEnded);
    DataCr& store = *DataCr::instance;
    store.InstDataKlas->Stage = 0;
    // Games of the days before there was an opening have it behind them.
    if (store.InstDataKlas->OdblokowanyLevel > 1 || !store.InstDataKlas->MiejsceZdobyte->Empty()) store.SaveBool(Tu_LecPoZasobyDoNaprStatku::Done, true);
    // Begun but not done means that he left midway. It is only noted here and acted on after the
    // cargo and the weapons are loaded, because the reset empties the cargo list that the loading
    // fills.
    bool leftTheFirstTutorial = store.LoadBool(SavedKeys::OpeningBegun) && !store.LoadBool(SavedKeys::OpeningDone);
    // These outlive the scene, and may still hold what another saved game left in them.
    Player_DataSO->ResetLife();
    const bool known = store.InstDataKlas->StringListDict->Contains(MagazynStatku::Now);   // games of earlier days have one list
    MagazynStatkuOB->LoadToCoMialemNaStatku(known ? MagazynStatku::Now : MagazynStatku::AtStart);
    MagazynStatkuOB->SentAhead.clear();
    // The weapons are loaded into the first hero template, not into a hero in play. Without
    // templates, or without a loader on the first, nothing is loaded.
    if (Ref<BiblBroniLoaderVer2> guns = Players.empty() ? nullptr : Players.front()->Get<BiblBroniLoaderVer2>()) guns->LoadWeapons();
    if (leftTheFirstTutorial && !MyFunctionSkr->DebugMode) JesliTutorialNieZostalZrionyResetujePewneDane();
    PerkDataSO->LoadPerki();
    SO_ShipRooms->SetBylNaMisji(false);
    TimeScale::Reset();
}

// The tutorial begins again: with an empty ship and without the crew it had brought.
void GameMenager::JesliTutorialNieZostalZrionyResetujePewneDane() {
    Log::Message("JesliTutorialNieZostalZrionyResetujePewneDane");
    if (ZalogaManager::instance) ZalogaManager::instance->UsuwamZEspamowaneZalogantowIKasuje();
    MagazynStatkuOB->CoNaStatku.clear();
    // Saved after the clearing, so that the empty list replaces what the broken-off tutorial had
    // stored. The other order would keep the old cargo in the saved game.
    MagazynStatkuOB->SaveToCoMam();
    DataCr& store = *DataCr::instance;
    store.UsunWszystkieDaneMiejsc();
    store.UsunWszystkieDaneOStatku();
    store.InstDataKlas->DictMyZaloganci = New;
}

void GameMenager::OnGameIsBegin() { Log::Message("OnGameIsBegin!!!!"); }

void GameMenager::OnEnable() {
    // Each subscription here has its counterpart in OnDisable. One added here alone would go on
    // calling a manager that is switched off.
    Actions::OnGameIsBegin.Add(this, &GameMenager::OnGameIsBegin);
    Actions::TriggerLevelComplete.Add(this, &GameMenager::TriggerLevelComplete);
    Actions::PlayerIsDead.Add(this, &GameMenager::PlayerIsDead);
    Actions::PlayerGetHurth.Add(this, &GameMenager::PlayerGetHurth);
    Actions::WyjscieZGamePlajuGry.Add(this, &GameMenager::WyjscieZGamePlajuGry);
}

void GameMenager::OnDisable() {
    Actions::OnGameIsBegin.Remove(this, &GameMenager::OnGameIsBegin);
    Actions::TriggerLevelComplete.Remove(this, &GameMenager::TriggerLevelComplete);
    Actions::PlayerIsDead.Remove(this, &GameMenager::PlayerIsDead);
    Actions::PlayerGetHurth.Remove(this, &GameMenager::PlayerGetHurth);
    Actions::WyjscieZGamePlajuGry.Remove(this, &GameMenager::WyjscieZGamePlajuGry);
    Gestures::touchStarted.Remove(this, &GameMenager::OnTouchStarted);
    Gestures::touchEnded.Remove(this, &GameMenager::OnTouchEnded);
}

// The on-screen joystick keeps its touches to itself.
void GameMenager::OnTouchStarted(const Gesture&) {
    if (!ControlSystemManager::IsVirtualJoystickV2InputActive()) isTouching->Value = true;
}
void GameMenager::OnTouchEnded(const Gesture&) {
    if (!ControlSystemManager::IsVirtualJoystickV2InputActive()) isTouching->Value = false;
}

// --- States

void GameMenager::SetCurrentGameState(GameState state) {
    // Each case switches just the panels it names; the others stay as the last state left them. A
    // new panel therefore has to be hidden in each state that can follow the one showing it.
    switch (state) {
        case GameState::StronaGlowna:
            // The flag keeps a second call from asking for the map again while the first is on its
            // way. It is set here but not cleared here.
            if (!Wczytuje_UI_Space) CallLater("Wczytaj_UI_Space", 0.01f);
            Wczytuje_UI_Space = true;
            for (const Ref<Object>& panel : {UI_Menu, Canvas_Game, Canvas_OnlyKasa}) Show(panel, false);
            break;
        case GameState::Menu:
            for (const Ref<Object>& panel : {Canvas_OnlyKasa, Canvas_Game, Canvas_UIPool_Raycast}) Show(panel, false);
            Show(UI_Menu, true);
            break;
        case GameState::GamePlay:
            Show(Canvas_OnlyKasa, false);
            if (TextResources_Manager_InMiniShip) TextResources_Manager_InMiniShip->ArramhChildDelley();
            Show(Canvas_Game, true);
            Show(Canvas_UIPool_Raycast, true);
            break;
        case GameState::Setings:
        // Only recorded: the panels stay as they were.
        case GameState::MapaLeveliStartRozgrywki: break;
        case GameState::MapaLeveli:
            Show(Canvas_OnlyKasa, false);
            Wczytaj_UI_Space();
            break;
        case GameState::MapaLeveliPrzejscieDoNextStaga: Wczytaj_UI_Space(); break;
        case GameState::ShowOnlyKasa:
            Show(UI_Menu, false);
            Show(Canvas_Game, false);
            Show(Canvas_UIPool_Raycast, true);
            Show(Canvas_OnlyKasa, true);
            break;
    }
    // Recorded last, so whatever the cases call still finds the old state in CurrentGameStateT,
    // and a state set from within such a call would be overwritten here.
    CurrentGameStateT = state;
}

// --- Every frame

void GameMenager::Update() {
    if (!inputPlayer) inputPlayer = Controllers::Player(0);
    if (DataCr::instance && DataCr::instance->TakeFailure()) OpenShowInfoOpisTop(Language::Text("Settings save error description"), false);
    // The two readers answer to different states: this one to GamePlay, ReadHubInput to
    // StronaGlowna and ShowOnlyKasa. In other states neither reads a key.
    if (CurrentGameStateT == GameState::GamePlay) ReadPauseInput();
    // False ends the frame here, so the off-screen pass and its clock stand still as well.
    if (!ReadHubInput()) return;
    SwitchOffWhatIsFarAway();
}

// An open window holds the game by itself, and takes the keys.
static bool AWindowIsOpen() {
    if (Dialogs::HoldsKeys()) return true;
    for (const Scene* scene : Scenes::Loaded()) {
        for (Object* root : scene->roots) {
            // Only a root that has both the loader and a canvas counts, and only while that canvas
            // takes pointers. One that is merely shown doesn't hold the keys.
            Ref<Canvas> canvas = root && root->Get<InGameUILoader>() ? root->Get<Canvas>() : nullptr;
            if (canvas && canvas->takesPointers) return true;
        }
    }
    return false;
}

void GameMenager::ReadPauseInput() {
    bool open = PauseUILoader->CzyTakaScenaJestJuzWczytana();
    // Other windows are looked for only while the pause window is closed. Otherwise the pause
    // window could count as an open one itself, and the button that should close it would be
    // ignored.
    if (SettingsDialogController::IsOpen || PlayerIsDeadB || (!open && AWindowIsOpen())) return;
    // Leaves the method altogether, so the same press can't also reach the options button below
    // and open the pause.
    if ((BombaLauncher::instance || BuildPlanetManager::TakesCancelKey()) && Input::WentDown(Key::Escape)) return;   // he only puts the bomb or the building away
    if (!ControlSystemManager::IsKeyboardMouseV2Active() && Input::WentDown(Key::Escape) && !open) PauseUILoader->LoadUI();
    if (CurrentGameStateT != GameState::GamePlay || !ControlSystemManager::GetOptionsButtonDown(inputPlayer)) return;
    Log::Message("Options Button Pressed");
    // Decides only about closing: with a gamepad the button that opened the pause also closes it,
    // provided its scene is on top. With keyboard and mouse an open pause is left alone here.
    ControlType type = ControlSystemManager::Instance->ActiveControlType;
    if (!open) PauseUILoader->LoadUI();
    else if (!ControlSystemManager::UsesKeyboardMouse(type) && Pause_UI::instance && PauseUILoader->CzyScenaJestNajwyzsza()) Pause_UI::instance->BtnExit();
}

bool GameMenager::ReadHubInput() {
    if (CurrentGameStateT != GameState::StronaGlowna && CurrentGameStateT != GameState::ShowOnlyKasa) return true;
    Ref<MyShip_Manager> ship = MyShip_Manager::instance;
    // While he steers the ship, looks at the team or sits at a gun, the hub's keys are not read at
    // all.
    if (ship && (ship->ObecnyStanInterfacu() == MyShip_Manager::StanInterfacu::SterujStatkiem || Team_UI::instance || ObslugaDzialek::HoldsCaptain())) return false;
    // On Escape the open dialog closes itself, and a room that waits for its place is put away.
    const bool taken = SettingsDialogController::IsOpen ? ControlSystemManager::IsKeyboardMouseV2Active() : ship && ship->TakesCancelKey();
    // Only Escape is held back, not other options buttons. With the settings open on keyboard and
    // mouse, Escape is left to the dialog; on a gamepad `taken` is false, and the button closes
    // the settings below.
    const bool itsOwnKey = taken && Input::WentDown(Key::Escape);
    if (!itsOwnKey && ControlSystemManager::GetOptionsButtonDown(inputPlayer)) {
        Log::Message("Options Button Pressed");
        if (SettingsDialogController::IsOpen) SettingsDialogController::Close();
        else if (!AWindowIsOpen()) SettingsDialogController::Show();
    }
    if (!ControlSystemManager::GetInventoryButtonDown(inputPlayer) || !ship) return true;
    // Asked before the test for open windows, so the key that opens the inventory can close it
    // again. The frame ends there, and the same press can't reopen it.
    if (UI_Inventory::instance) {
        UI_Inventory::instance->BtnExit();
        return false;
    }
    if (!SettingsDialogController::IsOpen && !AWindowIsOpen()) ship->BtnInventoryClick();
    return true;
}

void GameMenager::SwitchOffWhatIsFarAway() {
    KiedySpradzalem += Time::Delta();
    // One pass in a little over a second. With frames of 0.25 s the sum is 1.0 after the fourth,
    // which isn't enough, and the pass comes with the fifth. What lies over is dropped.
    if (KiedySpradzalem <= 1) return;
    KiedySpradzalem = 0;
    constexpr float Margin = 0.5f;   // in views
    // Goes through a copy: switching an object on or off can run code that changes the list, which
    // would break a loop over the list itself.
    for (const Ref<AddTuTurnOffWhenOffScreen>& one : std::vector(MyFunctionSkr->ObjToTurnOffWhenOffScreen)) {
        if (!one || !one->ObiektDoSprawdzenia) continue;
        Vector2 place = MyFunctionSkr->PozWKamerze(one->ObiektDoSprawdzenia->Position());
        // On the screen both coordinates run from 0 to 1, so the limits are -0.5 and 1.5. An
        // object at x = 1.4 stays on, one at x = -0.6 goes off, and it comes on again by the same
        // test once it is near.
        bool near = place.x >= -Margin && place.x <= 1 + Margin && place.y >= -Margin && place.y <= 1 + Margin;
        one->ObiektDoSprawdzenia->SetActive(near);
    }
}

// --- Pause

void GameMenager::BtnPauza() {
    // A second call does nothing, so the hold on time begins once and the single End in
    // BtnPauzaOff is enough.
    if (Pauza) return;
    Pauza = true;
    pauseHold.Begin(0.01f);
    Show(OknoPauza, true);
    if (AudioManager::instance) AudioManager::instance->SnapShotPausa->TransitionTo(0.001f);
    DataCr::instance->SaveZmienne(true);
}

void GameMenager::BtnPauzaOff() {
    if (!Pauza) return;
    Pauza = false;
    pauseHold.End();
    Show(OknoPauza, false);
    if (AudioManager::instance) AudioManager::instance->SnapNomral->TransitionTo(0.001f);
}

// --- The hero's and the lander's controls

static void SwitchControls(const Ref<Object>& whose, bool off) {
    if (!whose) return;
    // `off` is handed on as it is: true takes the steering away, false gives it back.
    for (const Ref<IStopSterowanie>& control : whose->GetAllBelow<IStopSterowanie>(true)) control->iSterowanie(off);
}

void GameMenager::SetHeroControls(bool off) {
    Ref<Object> hero = MyFunctionSkr->Player;
    // Without a hero nothing changes, not even the flag, and nobody is told. A freeze asked for
    // before he exists therefore doesn't wait for him.
    if (!hero) return;
    StopSterowanieZajacaaB = off;
    if (Ref<DeathEffectManager> intake = hero->Get<DeathEffectManager>()) intake->notSteered = off;
    SwitchControls(hero, off);
    // Raised last, so that listeners who look at the flag or the controls find them already
    // switched.
    Actions::WylaczSterowanieZajaca.Raise(off);
}

void GameMenager::StopSterowanieZajaca() { SetHeroControls(true); }
void GameMenager::StartSterowanieZajaca() { SetHeroControls(false); }
// The lander has no flag and raises no event: only its own controls are switched, and the hero's
// state stays untouched.
void GameMenager::StopSterowanieStatkiem() { SwitchControls(MyFunctionSkr->StatekPlayer, true); }
void GameMenager::StartSterowanieStatkiem() { SwitchControls(MyFunctionSkr->StatekPlayer, false); }

void GameMenager::KameraNaZajaca() {
    using enum GameState;
    // In the three states of the space map the camera is not taken to the hero.
    if (CurrentGameStateT == MapaLeveli || CurrentGameStateT == MapaLeveliStartRozgrywki || CurrentGameStateT == MapaLeveliPrzejscieDoNextStaga) return;
    Ref<::CameraRig> rig = MyFunctionSkr->CameraRig();
    if (!rig || !MyFunctionSkr->Player) return;
    // The old targets go first, which leaves the hero as the one the rig follows. His ground point
    // may join him below.
    rig->RemoveAllTargets(0.2f);
    rig->AddTarget(MyFunctionSkr->Player, 1, 1, 0.2f);
    MyFunctionSkr->WlaczZoomToFitTarget();
    if (Ref<PlayerGroundPoint> ground = MyFunctionSkr->Player->Get<PlayerGroundPoint>()) ground->DodajDOKamery();
}

void GameMenager::PokazPlayeraIAktywujGoPo(float sek) { StartRoutine(ShowHeroLater(sek)); }

Routine GameMenager::ShowHeroLater(float sek) {
    co_await Seconds(sek);
    // Asked after the wait, not before it: he may have gone, or have been made, in the meantime.
    if (!MyFunctionSkr->Player) co_return;
    MyFunctionSkr->KameraBackToPlayer(0.1f);
    StartSterowanieZajaca();
}

void GameMenager::WylaczZbedneGuiGdyBudouje() { Show(Canvas_Game, false); }
void GameMenager::WlaczZbedneGuiGdyKonczeBudowac() { Show(Canvas_Game, true); }

void GameMenager::WlaczMuzeWalka() {
    if (AudioManager::instance) AudioManager::instance->LoadMusic(MuzykaWalka, 0);
}
void GameMenager::StopMuzeWalka() {
    if (AudioManager::instance) AudioManager::instance->WylaczMuzeZa(1);
}

void GameMenager::PlaySundWithDeley(Ref<AudioEvent_> Clip, float Delley, int Source, float Vel) {
    // The lambda holds copies, because the parameters are gone by the time it runs. The tween is
    // bound to this manager.
    Tweens::Wait(Delley, [=] { Clip->Play(Source, Vel); }).SetTarget(this);
}

// --- Whose view the lights fill

void GameMenager::SetKamera2dCustom(Ref<Camera> Kam) {
    Ref<LightingManager> lighting = LightingManager::Instance();
    // Changes the first lighting camera alone; any others keep theirs. Without a lighting manager
    // or cameras nothing happens.
    if (lighting && !lighting->cameras.empty()) lighting->cameras.front().camera = Kam;
}

void GameMenager::SetKamera2dFixTo3d() { SetKamera2dCustom(Camera2dFix); }

// --- For developers

void GameMenager::ChangeStage(int by) {
    // A reference into the saved data, so the assignment below changes the stage itself and not a
    // copy. At stage 0 a step of -1 gives -1, which the clamp brings back to 0.
    int& stage = DataCr::instance->InstDataKlas->Stage;
    stage = std::clamp(stage + by, 0, 99999999);
    Actions::UpdateTextLevel.Raise();
    DataCr::instance->SaveZmienne(true);
}

void GameMenager::AddRudeToShip() { MagazynStatkuOB->Dodanie(Zasoby::Ruda, 1); }
void GameMenager::ResetAllData() { DataCr::instance->Delete(); }
void GameMenager::TextGameOverTEst() { Actions::TextGameOver.Raise(); }
void GameMenager::TestInfoText() { OpenShowInfoOpisTop("This is a test info text for the middle section.", true); }
