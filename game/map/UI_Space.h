#pragma once

#include "engine/data/Shared.h"
#include "game/flow/GameMenager.h"
#include "game/places/Generowanie_Miejsca.h"

class AudioEvent_;
class BacgroundScroller;
class Celownik_Input;
class CustomButton;
class EfektPrzejsciaDoNastArea;
class Gen_Mapy_Swiata;
class MapNodePreviewHud;
class MyFunction;
class OknoZOpisem;
struct Dane_O_Miejscu;
struct PlayerData;
enum class Style;

// The screen of the space map, from which every flight begins. It has a main page, the map, and two ways in which the map
// acts by itself: it flies on, or it first shows what was won.
//   UI_Space.cpp           pages, camera, what the player presses
//   UI_SpaceProgress.cpp   what was taken is marked, the bar fills, the next area opens
class UI_Space : public Generowanie_Miejsca {
public:
    using GameState = GameMenager::GameState;
    static inline Ref<UI_Space> instance;   // while it is open

    // --- Authored with the scene
    Ref<Gen_Mapy_Swiata> GenMapySwiata;
    Ref<Object> ObszarPoruszaniaToMove;     // stands in the shown area; the camera's two targets hang on it
    Ref<Object> KontAnim;                   // the first of them
    Ref<Celownik_Input> Celownik;           // the second: the crosshair, which turns taps into choices
    Ref<MyFunction> MyFunctionSkr;
    Ref<BacgroundScroller> Sky;             // each area begins with its own piece of it
    // The main page
    Ref<Object> StronaGlownaPoz, LogoGry, LogoGryWorldPosytion, DolneButtonyStrGlowna, BtnSetings;
    // The map page; all but the last few slide in and out
    Ref<Object> KtoryLevelObj;              // which area, which stage
    Ref<CustomButton> BtnBackToMyPlanet, BtnGotOPlanet;
    Ref<Object> backKey;                    // on the former: which button of a gamepad leads back
    Ref<Object> noFuel;                     // on the latter: why it is grey
    Ref<Object> BtnRight, BtnLeft;          // to the next area, to the one before
    Ref<Object> BtnStronaGlowna;            // to the main page
    Ref<OknoZOpisem> OknoBoczne;            // tells of the mining planet
    Ref<MapNodePreviewHud> RoutePreviewPrefab;
    Ref<EfektPrzejsciaDoNastArea> EfektPrzejsciaDoNastAreaSkr;   // the bar
    Ref<Object> Napis_NewAreaOnlock, IskryOdblkowane;            // when an area opens: what is said, sparks
    Ref<Object> DebugSetings, MapBtnPage;   // for developers, in debug mode: settings, what the map can be made to do
    Ref<AudioEvent_> SoundWhip, SoundUnlockMiejsce, SoundUnlockArea, SoundUnlockArea2, SoundSelectPlanet;
    GameState GameStateToTest = GameState::MapaLeveli;           // the page to open without a game around it
    float halfHeight = 8.15f;               // world units that the camera shows above the middle

    int KtoryLevel = 1;                     // the area that is shown
    GameState CurrentGameState() const { return CurrentGameStateT; }
    void SetCurrentGameState(GameState page);   // StronaGlowna, Setings, and the three of the map

    // The next map shows the mining planet of this game's current area.
    static void RequestMiningPlanetSelection();

    // --- What the player presses
    bool HasFuel() const;                   // for a flight
    void BtnGoToPlanet();                   // flies to the chosen place
    void Btn_WlaczSwojaPlanete();           // back to where the map was opened
    void BtnGoToMyShip();                   // home, also when the ship isn't there any more
    void BtnMojaPlaneta();                  // to his own planet
    void BtnArena();
    void BtnMapa() { SetCurrentGameState(GameState::MapaLeveli); }
    void BtnGoToStronaGlowna() { SetCurrentGameState(GameState::StronaGlowna); }
    void Btn_WlaczSetings() { SetCurrentGameState(GameState::Setings); }

    void HideAllButonosOnMapSide();
    void ShowAllButonosOnMapSide();
    bool ActsByItself() const { return actsByItself || launchPending; }   // nothing can be pressed meanwhile

    // --- What was won
    bool JesliCosJestZdobyte() const;       // the map has something to show
    int IleZdobytychMiejsc(int Level) const;
    float OkreslenieSkaliWykonaniaTegoArea() const;         // 0 to 1
    bool CzyDanyAreaZostalUkonczony(int Level) const;       // its last stage was survived, the next area may open

    // --- For developers
    void Testing();                         // all areas are closed again
    void TestingDwa();                      // four places of this one were just taken
    void ZaznaczPierwszyStage();
    void ZacznijOdNowa();                   // wipes the saved game

    void StartGenerowanieMiejsca(int stage, int Lewel) override;
    void UsuwanieMiejsca() override;
    void OnCreate();
    void Update();

private:
    void LeavePage();
    void StronaGlowna();
    void FitLogo();
    float logoScale = 0;                    // as it was authored
    void StronaMapaLeveli();
    void SetKamOnStart(Vector3 position);
    void ShowHeight();
    bool upright = false;                   // the screen, when it was last shown
    void ServeMiningPlanetRequest();
    Style LaunchStyle() const;              // of the button that flies
    bool BeginToLeave();                    // false: something else has begun
    int StartingStage(int area) const;
    Routine FlyAtOnce();

    void SprawdzamCzyCosJestZdobyte();
    Routine ShowWhatWasTaken();
    Routine OdpalAnimacjeZdobywaniaMiejsca(Shared<Dane_O_Miejscu> place);
    void NaKoniecNiabiciaMiejsca();
    Routine GoOnToNextStage();
    void ZaznaczStageJakosKonczony();
    void GiveBackControls();
    Routine OdblokujNowaAreaEfekt();
    Routine EfektNabijaniaPrelPrzejsciaDoNextArea();

    static inline Shared<PlayerData> miningSelectionData;   // of the request; absent: none waits
    static inline int miningSelectionArea = 0;
    GameState CurrentGameStateT = GameState::Menu;
    bool launchPending = false;             // something leads away from here
    bool actsByItself = false;
};
