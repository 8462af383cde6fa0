#pragma once

#include <functional>
#include <set>
#include <string>
#include <vector>

#include "engine/data/Shared.h"
#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "engine/time/TimeScale.h"
#include "game/common/goods/Zasoby.h"
#include "game/places/Dane_O_Miejscu.h"
#include "game/places/stages/GameStageManager.h"

class AudioEvent_;
class Bool_Var;
class Camera;
class CharacterManager;
class FeedbackPlayer;
class Generowanie_Miejsca;
class InGameUILoader;
class InputPlayer;
class MagazynStatku;
class MyFunction;
class PerkData;
class Player_Data;
class PostProcesingVolumeOnOff;
class ScenLoader;
class ScenaMiejsceLoader;
class ShipRooms;
class TextResources_Manager;
struct Gesture;
struct PlayerData;

// The game's flow: which state it is in, which place is being played, and whether the hero listens to the player.
//   GameMenager.cpp            states, pause, input, the hero's controls
//   GameMenagerRun.cpp         places and the run from its start to its end
//   GameMenagerDeath.cpp       death and revive
//   GameMenagerExpedition.cpp  what an expedition keeps, and wiping a game
//   GameMenagerWindows.cpp     questions and messages
class GameMenager : public Component {
public:
    static constexpr int Order = -100;   // created before the start-up flow

    enum class GameState {
        StronaGlowna,   // the space map is being loaded
        Menu,
        GamePlay,       // a place is being played
        Setings,
        MapaLeveli,     // the space map, opened from the ship
        MapaLeveliStartRozgrywki,
        MapaLeveliPrzejscieDoNextStaga,   // the space map, between two stages
        ShowOnlyKasa    // aboard the player's ship
    };
    enum class Podstrona { HubStatek, MojaPlaneta };   // the ship, the captain's own planet
    enum class RodzajSterowania { JakWQuorvanel, LataJakUfo, CalaZaloga };   // which hero: the older one, the one that flies, the crew

    static inline Ref<GameMenager> instance;
    static inline bool DebugPlaceBootstrapMode = false;   // the developers' lab is being opened
    static void ResetDebugPlaceBootstrapMode() { DebugPlaceBootstrapMode = false; }

    // --- State
    GameState CurrentGameStateT = GameState::Menu;
    GameState StartFromState = GameState::Menu;
    GameState CurrentGameState() const { return CurrentGameStateT; }
    void SetCurrentGameState(GameState state);
    int Lewel = 1;                         // of this run
    RodzajSterowania WybraneSterowanie = RodzajSterowania::LataJakUfo;
    bool Pauza = false;
    bool StopSterowanieZajacaaB = false;   // the hero is frozen
    bool DebugPlaceMode = false;           // runs inside the developers' lab
    bool JestemNaInnejPlnecie = false;     // away from the ship
    bool ResetAmmo = false;                // the shots that the last trip left over are taken from him
    bool EfektPrzejsciaDoNowegoZone = false;   // a new zone was reached, which the ship has yet to celebrate
    bool PolecialDoNowejGalaktyki = false; // the ship jumps to the next area, which the map has yet to open
    bool BylEfektOdblNowejArea = false;    // the map has just opened one
    Podstrona GdzieWczesniejBylem = Podstrona::MojaPlaneta;   // where the player was before the space map
    bool continueFromLastStage = true;     // an unfinished run goes on at its stage
    bool ContinueFromLastStage() const { return continueFromLastStage; }
    bool IsPlayerInputStopped() const { return StopSterowanieZajacaaB; }

    // --- Authored with the scene
    Ref<MyFunction> MyFunctionSkr;
    Ref<Player_Data> Player_DataSO;
    Ref<MagazynStatku> MagazynStatkuOB;
    Ref<PerkData> PerkDataSO;
    Ref<ShipRooms> SO_ShipRooms;
    Ref<::GameStageManager> GameStageManager;
    Ref<Bool_Var> isTouching;              // a finger is on the screen
    Ref<Object> UI_Menu, Canvas_OnlyKasa, Canvas_Game, Canvas_UIPool_Raycast, OknoPauza;
    Ref<Object> CanvasWorldSpace;          // buttons that stand in the world
    Ref<Object> WskaznikJoystick;          // marks the middle of the screen, where a joystick selects
    Ref<Object> RekaTutorial;              // template: a hand on the interface that points at things
    Ref<Object> RekaTutorialWorldAnim;     // and one in the world
    Ref<Object> HowToMoveKontrols;         // shows how to move
    Ref<Object> KoncowkaNAIntro, WnetrzeKapsulDoIntro, KomorHiberIntro, WeaponPickUpIntro;   // templates of the opening: the torn end of the ship, wreckage, a pod that was thrown out, his weapon
    Ref<TextResources_Manager> TextResources_Manager_MyShip, TextResources_Manager_InMiniShip;   // counters aboard, in the lander
    Ref<CharacterManager> CharacterManagerSkr;   // for runs with the whole crew
    Ref<Object> CameraPosrPoc_Disable;     // the post-processing camera
    Ref<PostProcesingVolumeOnOff> PostProcessVolume, PostProcessVolume2, PostProcessVolume3;   // planning, jumps, slow motion
    Ref<Camera> Camera2dFix;               // whose view the lights fill
    std::vector<Ref<Object>> Players;      // hero templates: the one that flies, the older one
    Ref<FeedbackPlayer> FeedbackPlayerHurt, FeedbackPlayerDead, FeedbackNARevivePlayera;
    std::string MuzykaStatek, MuzykaMapa, MuzykaWalka, MuzykaWalka2, MuzykaWalkaSlow, MuzkaPlaneta, MuzkaStatekPiracki, MuzaIntro;
    float KamZoomNAStart = 10, KamZoomNAStart2 = 11, KamZoomNAStart2_Time = 1, PlayerAddToKameraDuration = 0.2f, ZoomResetTime = 0.1f;
    bool WlaczZoomToFitTarget = true;      // at the end of a run's start

    // Windows, each a scene of its own
    Ref<InGameUILoader> PauseUILoader, GameOverUI, Revive_UI, WindowTwoBtn_UI, UI_ShowInfoLoader, NeedMoney_UI, Reward_Page_UI,
        ComercialBreak_UI, Coins_Page, MyShipScenLoader, InventoryUI, UI_Team;
    bool OtwieramOknoBrakujeKasu = false;   // the shortage window is open or on its way
    bool ComercialBreakOpen = false;        // and so the ad break

    // --- Pause and controls
    void BtnPauza();
    void BtnPauzaOff();
    void StopSterowanieZajaca();            // freezes the hero; calls aren't counted
    void StartSterowanieZajaca();
    void StopSterowanieStatkiem();          // the lander's controls
    void StartSterowanieStatkiem();
    void KameraNaZajaca();                  // the camera goes to the hero
    void PokazPlayeraIAktywujGoPo(float sek);
    void WylaczZbedneGuiGdyBudouje();
    void WlaczZbedneGuiGdyKonczeBudowac();
    void WlaczMuzeWalka();
    void StopMuzeWalka();
    void PlaySundWithDeley(Ref<AudioEvent_> Clip, float Delley, int Source, float Vel);   // after s of game time
    void SetKamera2dFixTo3d();              // lights for the game's own view again
    void SetKamera2dCustom(Ref<Camera> Kam);   // or for another one

    // --- Places and runs
    Ref<ScenaMiejsceLoader> ScenaMiejsceLoaderSkr;
    Ref<ScenLoader> ScenLoaderSkr;
    Ref<Generowanie_Miejsca> GenerowanieMiejscaSkr;    // of the loaded place
    Shared<Dane_O_Miejscu> WybraneMiejsceNaMapie;      // the map place being visited
    Ref<Object> ZespPlayer;                            // the hero of this run
    Ref<Object> KamPoz;                                // where the camera stays when he dies
    void CloseLeftWindows();   // opened as the last place ended, they would lie over the next one and hold its time
    void LoadPlaneta(Shared<Dane_O_Miejscu> daneOMiejscu);
    void StartMojHub();
    void GoToMyPlanet();
    void StartPlanet(int Ktora);
    void StartGryLataJakUfo();              // the arena
    void LoadStatekPiracjki(SetupStage setupStage, int Seed, std::function<void()> OnComplete);
    void LoadGameStage(SetupStage setupStage);
    void LoadGameStateType(SetupStage setupStage, int Seed, std::function<void()> OnLoaded);
    void WczytajSceneZ_Generowanie_Miejsca(SetupStage setupStage, const std::string& NazwaSceny, int Seed, std::function<void()> OnLoaded);
    void StartAtakWKosmosie();
    void StartGry(RodzajSterowania JakieSterowanie);   // the run begins in the loaded place
    void StartGryJakWQuorvanelach() { StartGry(RodzajSterowania::JakWQuorvanel); }
    void StartGryZaloga() { StartGry(RodzajSterowania::CalaZaloga); }
    void SpamPlayer(RodzajSterowania kind);            // the hero appears, the camera comes to him
    Ref<Object> BringHero(RodzajSterowania kind, Vector3 place);   // makes him, or moves the one there is; he can't be seen yet
    void NowaGra();
    void TriggerLevelComplete(Vector3 Poz);
    void UnloadMapProgress();
    void NextLewel();
    void NewLewelOdblkowany();
    void NextPlanetOrStage();
    void GotToMyShipPoWalce();
    void BackToMapaLeveli();
    void BackToStronaGlowna();
    void ZamknijGamePlay();                            // the gameplay is closed; the caller sets the next state
    void FinishCurrentGameplay(bool resetExpedition);  // and home
    void BtnKoniecGry() { FinishCurrentGameplay(true); }
    void BtnKoniecGryPoSukcesie() { FinishCurrentGameplay(false); }
    void LoadMyShip();
    void UsunSceneMyShip();
    void WyjscieZUI_Space(std::function<void()> NaKoniec);   // away from the loaded place; NaKoniec when it is gone
    void Wczytaj_UI_Space();

    // Saved while a run lasts. Whoever leaves it midway begins its stage again with what he had then.
    static constexpr const char* MidwayInRun = "WTrakcieRozgrywki";
    static constexpr const char* AtStart = "_NaStarcieRozgrywki";   // ending of the names of his resources and gear
    static constexpr const char* OffTheRoute = "PozaTrasa";         // of a place that is on no route: nobody returns to it

    // --- Death and revive
    bool PlayerIsDeadB = false;
    int IleByloReviveWTymGamePlay = 0;      // revives in this run
    Ref<Object> ZespanowanyPlayerZRevive;
    void OknaGameOver();
    Ref<Object> SapmujPlayera();            // a new hero where the last one fell
    void RestoreCameraAfterRevive(float duration);
    void RevivePlayer();
    void RevivePlayerPartTwo();
    void RevivePlayerPartThree();

    // --- Expeditions: the places of one area in a row
    int GetStartingStageForArea(int area, int stageCount) const;
    static int ResolveStartingStage(bool resume, int area, int lastArea, int lastStage, int stageCount);
    void TrackExpeditionPlaces(int area, const std::vector<Shared<Dane_O_Miejscu>>& places);
    bool TripGoesOn() const;   // behind the place where he is
    bool PlanetsAhead() const;   // there, or nobody knows
    void SavePlaceWon();                     // whoever closes the game now has won it; nothing where it lies on no route
    void PlaceWon();                         // he leaves a place as its winner: on over the map, or home when it lies on no route
    static bool TakesFoundShots();           // the way home from this place: not from the mine or his own planet
    // Saved from the moment in which an area's last stage is survived until the map has opened the next area.
    static constexpr const char* AreaWon = "AreaWon";
    void ResetExpeditionAfterDeathOrAbort();
    bool TripBeginsAnew() const;            // if he fell now
    void SettleDeath();                     // its price is saved; closing the program doesn't undo it
    static void ResetExpeditionProgress(PlayerData* data, int area, const std::set<std::string>& placeNames);
    void ResetujGreWymazWszystkieDane();    // the whole game starts over

    // --- Questions and messages. Texts are shown as they come; actions may be empty. False: a message is open already,
    // this one isn't shown and none of its actions runs.
    using Action = std::function<void()>;
    bool Window2ButtonsInfo(const std::string& Title, const std::string& Text, const std::string& BtnYestText,
                            const std::string& BtnNoText, Action OnYes, Action OnNo, Action onClosed,
                            bool keysBeginAtNo = false);   // a double press loses nothing
    bool WindowWithTwoTextAndTwoButtons(const std::string& Title, const std::string& TextUp, const std::string& TextLeft,
                                        const std::string& TextRight, const std::string& BtnLeftText, const std::string& BtnRightText,
                                        Action OnLeft, Action OnRight);
    bool WindowThreTextAndOnaButtons(const std::string& Title, const std::string& TextUp, const std::string& TextLeft,
                                     const std::string& TextRight, const std::string& BtnLeftText, Action OnRight);
    bool WindowOneButtonOneText(const std::string& Title, const std::string& Text, const std::string& BtnRightText, Action OnYes);
    void OpenShowInfoOpisTop(const std::string& Text, bool Animuj);      // a short text at the top, with Animuj typed out
    void OpenShowInfoOpisMiddle(const std::string& Text, bool Animuj);
    void OpenShowInfoOpisDown(const std::string& Text, bool Animuj);
    void AskForRateApp() { AskForRateApp(nullptr); }
    void AskForRateApp(Action onFinished);   // when it is time for it; onFinished runs in every case
    void OknoExitGame();
    void RewardPage(Ref<Object> ObjToSpam, const std::string& Text);   // a copy of the object with a text
    void BrakujeKasu(Zasoby::ItemType Typ, int Ile);   // so much was asked for; no window for gems and coins
    void OpecCoinStoreOnOferty();                // the store, with its offers in front
    void TryOpenComercialBreak();            // when an interstitial is due

    // --- For developers, from panels and consoles
    void BtnAddLevel() { ChangeStage(1); }
    void BtnMinusLevel() { ChangeStage(-1); }
    void AddRudeToShip();                    // ore into the lander
    void ResetAllData();
    void TextGameOverTEst();
    void TestInfoText();

    void OnCreate();
    void OnEnable();
    void OnDisable();
    void Start();
    void Update();

private:
    TimeHold pauseHold;
    void OnTouchStarted(const Gesture& gesture);
    void OnTouchEnded(const Gesture& gesture);
    void ReadPauseInput();
    bool ReadHubInput();                     // false: nothing more in this frame
    void SwitchOffWhatIsFarAway();
    void SetHeroControls(bool off);
    Routine ShowHeroLater(float sek);
    void ChangeStage(int by);
    void OnGameIsBegin();
    void JesliTutorialNieZostalZrionyResetujePewneDane();

    void LoadPlace(const std::string& scene, std::function<void(Ref<Generowanie_Miejsca>)> begin);
    void LoadPlanetScene(const std::string& name, int Seed, bool own, Shared<SetMiejsca> setMiejsca);
    Routine ComeToTheHero();
    Routine CompleteLevel();
    void StartMapeProgressu();
    void Home();                             // the ship, whatever asked for it
    void EndExpedition();                    // there is nothing to return to

    void PlayerIsDead(Ref<Object> ZwlokiPlayera);
    Routine PlayerIsDeadE();
    void WyjscieZGamePlajuGry();
    void PlayerGetHurth();

    InputPlayer* inputPlayer = nullptr;
    bool Wczytuje_UI_Space = false;          // the space map is on its way
    float KiedySpradzalem = 0;               // s since the last off-screen pass
    RoutineHandle EfektyNaStartGryKontner;   // the camera of a run's start
    int trackedExpeditionArea = -1;          // -1: none
    std::set<std::string> trackedExpeditionPlaceNames;
};
