#pragma once

#include <string>
#include <vector>

#include "game/interaction/IInteractable.h"
#include "game/places/Generowanie_Miejsca.h"

class DorrSpawner;
class Doors;
class DungeonCrator;
class Lotnisko;
class MyFunction;
class RoomListContener;
class Teleport;
struct Gesture;

// A pirate ship from inside: a chain of rooms for each stage. The captain comes in through its last room, by lander into a
// garage or by teleport; where the chain begins he finds his way out.
//   Kosmos_ObcyStatekPiracki.cpp            the ship, and how he comes in
//   Kosmos_ObcyStatekPirackiDeparture.cpp   the ways out, of which he takes one
class Kosmos_ObcyStatekPiracki : public Generowanie_Miejsca, public IInteractable {
public:
    std::string NameMiejsca;                    // on the map
    Ref<Object> Ladowisko, Teleport, GarazPref; // templates of rooms: landing pad, teleport, garage
    Ref<::Teleport> TeleportStart, TeleportEnd; // the way in and the way out, where they are teleports
    std::vector<Ref<RoomListContener>> SetesOfLabs, SetOfShipsDetonator, SetsOfArena;   // plans of labyrinths, of ships to blow up, of arenas
    Ref<DungeonCrator> CreateDungeonSkr;
    Ref<MyFunction> MyFunctionSkr;
    Ref<Object> ZespamowanyStatek, ZespamowanyPlayer;   // the lander of this visit, and who came in it
    Ref<Doors> DorrsGarazu;                     // the garage's gate
    bool Testuj = false;                        // begins by itself, with the values below
    int StageTesting = 0, LewelTesting = 1;
    RodzajPrzejscia EnterTesting = RodzajPrzejscia::Statek, ExitTesting = RodzajPrzejscia::Statek;
    GameStageType GameStageTypeTesting = GameStageType::PirackiStatek_Areny;

    void StartGenerowanieMiejsca(int stage, int LewelT) override;
    void UsuwanieMiejsca() override;
    void SetSpamPoz(Vector3 Pozycja, Vector2 Kierunek, Ref<DorrSpawner> DorrSpawnerSkT);   // where he comes in

    // --- Ways out. The visit ends once, and waits for a captain who has just fallen.
    void StatekLecNaLotnisko(Ref<Lotnisko> pad);
    void NiechStatekPodleciPodPlayera();
    void StatekOdlatuje();
    void ShipZabieraPlayera();
    void LecDoTeleportu();
    void LevelSkonczony();

    // --- The ring that shows when the lander takes off. It only shows it.
    std::optional<ButtonSets> ButtonSetsT() override { return std::nullopt; }
    bool CanInteract(float) override;
    void OnClick(int) override {}
    void OnFocused(Ref<Object>) override {}
    void OnUnfocused() override;

    void OnEnable();
    void OnDisable();
    void Start();

private:
    const std::vector<Ref<RoomListContener>>* Plans() const;
    void Build(int32_t seed);
    void DungeonIsCreared();
    void UstalamWielkoscSceny();
    std::vector<Ref<Object>> UstalamPozycjeWrogow();
    void Apply(Vector3 low, Vector3 high);      // edges of the view and of the place
    Routine SpamowaniePlayeraF();
    void MakeLander();
    void AnimacjaStatkuNaStart();
    void TellTheGoal() const;
    Routine StepOut();
    Routine WyjscieZTeleortu();
    Routine BeginVisit(Vector3 entrance);
    void LeaveByTeleport();
    void StopControls();
    void StopCameraHere();
    bool Leave();                               // false: he is leaving already
    void AfterPickUp();
    void SaveAsWon() const;
    bool ChoosesAPerk() const;                  // another place follows
    void StandOnThePad();
    void BoardedOnThePad();
    void ShowTakeOff(float seconds);
    void LeftOnThePad();
    void TakeOff();
    void WatchSteering();
    void OnSwiped(const Gesture& gesture);

    Ref<DorrSpawner> DorrSpawnerSkr;
    Vector2 KierunekT;                          // from where the lander comes
    std::vector<Ref<Object>> ListaPozOutside;   // where enemies may stand on the hull
    RoutineHandle SpamowaniePlayeraCor;
    bool StatekOdlecial = false;                // the visit is ending
    float steersUpFor = 0;                      // s that he has, in the lander on the pad
    double drawnOutside = 0;                    // real time that a finger last did
    bool drawnUp = false;                       // by one that came down since, where there is no stick
    bool onThePad = false;                      // the lander stands there for him
    bool sentBack = false;                       // he was told what still lies here
    bool ended = false;
};
