#pragma once

#include "engine/data/Shared.h"
#include "engine/math/Rect.h"
#include "engine/object/Component.h"

class SO_SetPlanety;
struct Dane_O_Miejscu;
enum class ControlType;

// What developers do to a running game: goods, areas, controls. The sample scene "Cheats" has a button for each.
class UI_Setings : public Component {
public:
    void Btn_ResetujGreWymazWszystkieDane();         // the whole game starts over
    void BtnAddRuda();                               // into the lander: ore,
    void BtnAddBaterie();                            // fuel,
    void BtnAddKomora();                             // sleepers' capsules
    void AddLevel();                                 // the area; nothing is saved
    void MinusLevel();
    void SetVirtualJoystick(bool isOn);
    static void SetControlType(ControlType type);
};

// A button that changes area or stage and saves at once.
class BtnAddLevOrStage : public Component {
public:
    enum class Rodzaj { Stage = 0, Level = 1 };
    Rodzaj JakiRodzaj = Rodzaj::Stage;

    void Add() { Change(1); }
    void Minus() { Change(-1); }

private:
    void Change(int by);
};

class Btn_LoadPlanetNr : public Component {
public:
    int PlanetNr = 0;
    void OnCreate();
};

class Btn_ResetDanePlanety : public Component {
public:
    void Start();
};

// Goes to one place of the map as soon as its scene has started, and always finds it fresh.
class WlaczSceneTestowa : public Component {
public:
    Shared<Dane_O_Miejscu> DaneOMiejscu;             // none: a planet of this kind
    Ref<SO_SetPlanety> planet;
    int seed = 100;

    Routine Start();
    void StartTest();
};

// Begins an ordinary game, with a saved game of its own, and keeps a panel with all of this over it.
class CheatsShow : public Component {
public:
    void GoToTheTestPlanet();
    void SendTheParty();                             // in a place only; whoever is there goes

    void OnCreate();
    void Start();
    void OnEnable();
    void Update();
    void OnDisable();
    void OnDestroy();

private:
    void Draw();
    static void EndTrailerCamera();

    bool shown = true, trailerCamera = false, joystick = false;
    Rect window{20, 90, 250, 590};
};
