#pragma once

#include <string>
#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/Asset.h"
#include "engine/object/Object.h"

enum class RodzajPrzejscia : int { None = 0, Statek = 1, Teleport = 2 };   // how a stage is entered and left

enum class GameStageType : int {
    PirackiStatek_Detonacja = 0, PirackiStatek_Labirynt = 1, PirackiStatek_Areny = 2, PlanetaKopalnia = 3, UcieczkaWKosmosie = 4,
    PirackiStatek_BossFight = 5, KosmicznySklep = 6, MojaBaza = 7
};

struct SetupStage {
    RodzajPrzejscia Enter = RodzajPrzejscia::None;
    GameStageType StageType = GameStageType::PirackiStatek_Detonacja;
    RodzajPrzejscia Exit = RodzajPrzejscia::None;
};

struct RodzajMiejsca {
    enum class Rodzaj : int { Asteroida = 0, Planeta = 1, StatekPiratowDestroy = 2, StatekPirackiLabirynt = 3, StatekPirackiAreny = 4 };
};

// How a kind of place is set up.
class SetMiejsca : public Asset {
public:
    RodzajMiejsca::Rodzaj rodzajMiejsca = RodzajMiejsca::Rodzaj::Asteroida;
    bool JestKopalnia = false;   // the area's mining planet
};

// A place on the space map.
struct Dane_O_Miejscu {
    std::string NamePlanety;
    int Seed = 0;
    Ref<SetMiejsca> setMiejsca;
    bool IsMiningPlanet() const { return setMiejsca && setMiejsca->JestKopalnia; }
};

// Stands on the top object (tagged "Generowanie_Miejsca") of every place scene: builds the place and takes it away.
class Generowanie_Miejsca : public Component {
public:
    int Seed = 0;
    SetupStage SetupStageData;
    Ref<Object> PunktStartu;        // where the hero appears; none: the place's own position
    Ref<Object> PunktKamery;        // where the camera begins; none: at the hero

    bool ZalogaIdzieZNim = false;   // the crew comes along

    Vector3 PlayerSpamPoz() const { return (PunktStartu ? PunktStartu.get() : object)->Position(); }
    Vector3 CameraStartPozystion() const { return PunktKamery ? PunktKamery->Position() : PlayerSpamPoz(); }

    virtual void StartGenerowanieMiejsca(int stage, int Lewel);   // builds it and spawns the hero
    virtual void UsuwanieMiejsca();
};

// The stages of a level, rolled from its number.
class GameStageManager : public Asset {
public:
    std::vector<SetupStage> GameSetupStageList;
    const std::vector<SetupStage>& GetGameStageList(int level);
    void LosujGameStageLevelu(int level);
};
