#pragma once

#include <string>
#include <unordered_set>
#include <vector>

#include "engine/data/Shared.h"
#include "engine/object/Component.h"
#include "game/places/SetMiejsca.h"
#include "game/save/records/GridPlacement.h"
#include "game/save/records/PlanetaData.h"

class Dane_Miejsca_Manager;
class GeneratorPlanety;
class OB_ObiektyZespamowane;
class SO_BazaPrefabow;
struct PlayerData;

// A visit to a planet: makes it from its preset and seeds, or as it was left, and keeps it. What its objects save belongs
// to that planet from here on. Only mining planets, and the buildings on the captain's own, last from visit to visit.
//   Place_Manager.cpp         start, rebuilding, saving
//   Place_ManagerMining.cpp   what a visit offers; how much of a mining planet is left
class Place_Manager : public Component {
public:
    static inline Ref<Place_Manager> instance;          // while a planet is visited

    Ref<SO_SetPlanety> SetMojejPlanety, WybrSetPlanety; // presets: of the own planet, of this one
    Shared<SetMiejsca> SetMiejscaSkr;                   // how the place is set up; may be none
    Ref<GeneratorPlanety> generatorPlanety;             // its ground
    Ref<SO_BazaPrefabow> soBazaPrefabow;                // templates of saved objects
    Ref<Object> RzeczyZMojejPlanety, RzeczyNieMojaPlaneta;   // what only the own planet has, and only others
    Shared<PlanetaData> LoadedPlanetData = New;         // its record
    List<Shared<ComposeObiekt>> obiektyZespamowane;     // the record's objects: the same list
    List<GridPlacement> gridData;                       // the record's cells: the same list
    std::string PlanetaNanme = "MojaPlaneta";           // names it in the saved game
    bool CzyJestemSwojaPlaneta = false;                 // it is the captain's own
    int SeedPlanety = 0, SeedWygladuPlanety = 0;        // what draws its things, and its look
    std::vector<Ref<Object>> ZespObiektyWPlanecie;      // what lies in the ground

    // `CzyMojaPlaneta`: the captain's own. `setMiejsca` may be none.
    void StartPlanety(int AreaLevel, bool CzyMojaPlaneta, const std::string& PlanetNameT, int SeedTemp, Shared<SetMiejsca> setMiejsca);
    void SaveDane();                                    // into its record; each save of the game asks for it
    void UsunWszystkieDaneZTejPlanety();                // begins the game anew, on a bare planet

    // One entry a resource, with all that lies in the cells.
    static List<IleResourcow> JakieResSaWKomorkachPlanety(const List<GridPlacement>& gridPlacements);

    // --- What a visit offers
    static List<IleResourcow> PrepareSurfaceResources(const List<IleResourcow>& source, int area, bool campaignPlanet);
    // One planet of every two areas has a life shot. True: it is this one, and the list has it now.
    static bool TryAddRareLifeShot(const List<IleResourcow>& resources, const Shared<PlayerData>& data, int area, int stage, int stageCount,
                                   int shipStock, bool campaignPlanet);

    // --- A mining planet
    bool HasFewMiningResources(int threshold) const;    // no more than that is left in the ground
    void SaveAndReleaseMiningPlanet();                  // the captain leaves it

    void OnCreate();
    void OnEnable();
    void OnDisable();
    void LateUpdate();

private:
    bool IsMining() const { return SetMiejscaSkr && SetMiejscaSkr->IsMiningPlanet; }
    void NameThePlanet(bool own, const std::string& name);
    void GenerujPlanete();    // a new planet from its preset and seed
    void OpenPits();
    void PlaceDeposits();
    void SaveAktualnyStanDoPlanetaNaSTart();    // what the next visit starts from
    void PlanFinds();
    bool Unpack();
    void DropImpossible();
    void WczytajPlanete();    // as it was left
    void SapmujeObiektyZespNaTejPlanecie();    // what stood on it is put back
    void KeepOwnBuildings();
    void Pack();

    void StartMining();
    void StopMining();
    void CellIsDestroy(Cell cell);
    void WszystkieMisjeWykonane();
    void SaveAll();

    Ref<Dane_Miejsca_Manager> dane_miejsca_manager;
    Ref<OB_ObiektyZespamowane> registry;                // of what stands here and is saved
    uint64_t packedState = 0;                           // of the cells, when they were packed last
    std::unordered_set<Cell> mineableCells;
    bool miningReady = false, depletionPending = false;
    double nextMiningSave = 0;                          // real time
};
