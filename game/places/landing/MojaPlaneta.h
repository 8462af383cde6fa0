#pragma once

#include <functional>
#include <vector>

#include "engine/physics/Layers.h"
#include "game/places/Generowanie_Miejsca.h"

class EnterExitFromPlanet;
class GridManager;
class MyFunction;
struct Bounds;

// The place of every planet. `Place_Manager` makes its ground; this one frames the camera, brings the captain down in his
// lander through a gate in the sky, and takes him away again.
//   MojaPlaneta.cpp            start, arrival, stepping out
//   MojaPlanetaDeparture.cpp   the ways off the planet
class MojaPlaneta : public Generowanie_Miejsca {
public:
    static inline Ref<MojaPlaneta> instance;

    Ref<MyFunction> MyFunctionSkr;
    LayerMask MaskaZiemiIPlanety = LayerMask(0);       // what the arrival keeps clear of
    Ref<EnterExitFromPlanet> EnterExitFromPlanetSkr;   // the gate
    Ref<Object> ZespamowanyStatek, ZespamowanyPlayer;  // the lander of this visit, and who came in it
    Ref<GridManager> GlownyGrid;                       // of the terrain
    Ref<Object> StartSpamPlayer;                       // marks the captain's start
    bool SamaPostac = false;                           // he arrives without a visible lander
    bool WyszedlPierwszyRazZEStatku = false;           // he has left the lander in this visit
    bool JuzOdlecialem = false;                        // the departure has begun
    int Level = 0;

    void StartGenerowanieMiejsca(int seed, int LewelT) override;
    void UsuwanieMiejsca() override;

    // --- Arrival
    void StartSwiat();                                 // half a second after the start
    void SetPzycjeTeleprtuu(Ref<Object> LotniskoObj);  // the gate goes above an airfield
    bool UstawTeleportNaStartJesliNieMaLotniska();     // or above the ground; false: there is no room
    static bool TryFindPlanetArrivalPosition(const Bounds& bounds, float highestY, LayerMask mask, Vector3& position);
    void UpdateNumericBoundsOnCamera();                // camera, walls and ways follow the size of the terrain
    static bool IsNewcomer();                          // in the first zones he is shown more
    void Popchniecie();                                // the lander drops
    void WysiadlZeStatku();
    void WsiadlDoStatku();
    void PointAtLander(bool inSight);                  // an arrow leads to it; inSight: also while he sees it
    void SpamujPomocnika();                            // his companions step out too
    void WlaczBronNajlepszaJesliMam();                 // he draws a better gun than the first, if he has bullets for one

    // --- Departure, once a visit
    void OnShipIsFullEvent();                          // the lander comes and collects him
    void WszystkieMisjeWykonane();
    void LecDoTeleportu();
    void NaWejscieDoTeleportExit();                    // into the gate
    void ZamknijTeleportIBajBaj();

    // --- From a mining planet, when he likes: he stands by the lander, or little is left to dig
    float miningDepartureRange = 6, miningDepartureDelay = 1;             // world units, s that he has to stay
    int miningDepartureLowResourceThreshold = 10;                         // no more than that in the ground is little
    bool attractPlayerToMiningShip = true;
    float miningShipAttractionRange = 2.25f, miningShipAttractionSpeed = 5, miningShipAttractionStopDistance = 0.15f,
          miningShipAttractionInputThreshold = 0.1f;
    bool CanOfferMiningDeparture() const;
    void DepartMiningPlanet();

    void OnCreate();
    void OnEnable();
    void OnDisable();
    void Update();

private:
    void StartMissions();
    void ShowWholePlanet();
    void PutGate(Vector3 place);
    void MakeLander(Vector3 place);
    void ArriveByLander();
    void CloseTheGateSoon();
    void ArriveAlone();
    Routine FirstStep();

    void LedzPoPlayeraiZabierzGoZTad(std::function<void()> whenItComes);
    void WciagajPlayera4();
    Routine LecDoTeleportu2();
    void Wyjscie();

    void UpdateMiningDeparture(float deltaTime);
    void HideMiningDeparture();
    void RequestMiningShipAttraction();
    void UpdateMiningDeparturePulse(float deltaTime);
    bool miningResourcesLow = false, offered = false, gone = false;
    double nextMiningResourceCheck = 0;                // real time
    float miningNearShipTime = 0, miningPulseTime = 0;
    Ref<Object> miningPulseTarget;
    Vector3 miningPulseBaseScale;
};
