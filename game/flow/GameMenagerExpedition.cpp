/*
 * Keeps the progress of a trip: where it starts, what a won place writes, and how a death or an
 * abort takes it back. PlaceWon saves through SavePlaceWon and then asks TripGoesOn for the next
 * step, while SettleDeath may lead to ResetExpeditionAfterDeathOrAbort, which puts the area back
 * to stage 0. Both ways work on WybraneMiejsceNaMapie and the PlayerData held by DataCr. The names
 * gathered by TrackExpeditionPlaces tell the reset which places to take back.
 */
#include <algorithm>

#include "game/captain/carrying/MagazynStatku.h"
#include "game/flow/GameMenager.h"
#include "game/hud/counters/TextResources_Manager.h"
#include "game/interface/InGameUILoader.h"
#include "game/items/perks/PerkData.h"
#include "game/places/Bibl_SetPlanet.h"
#include "game/planet/visit/MiningPlanet.h"
#include "game/planet/visit/Place_Manager.h"
#include "game/save/Dane_Miejsca_Manager.h"
#include "game/save/DataCr.h"
#include "game/save/SavedKeys.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/ship/stores/ZasobyNaStatku.h"

// The saved stage counts only for the same area and inside its range. With matching areas and
// lastStage 3, a stageCount of 5 gives 3, but a stageCount of 3 gives 0, as 3 < 3 fails. A
// negative lastStage also gives 0.
int GameMenager::ResolveStartingStage(bool resume, int area, int lastArea, int lastStage, int stageCount) {
    return resume && lastStage >= 0 && lastArea == area && lastStage < stageCount ? lastStage : 0;
}

int GameMenager::GetStartingStageForArea(int area, int stageCount) const {
    const DataCr& store = *DataCr::instance;
    // LastSector already names the stage to go to: SavePlaceWon stores RouteOrder + 1, so nothing
    // is added here.
    return ResolveStartingStage(continueFromLastStage, area, store.LoadInt(SavedKeys::LastZone), store.LoadInt(SavedKeys::LastSector), stageCount);
}

void GameMenager::TrackExpeditionPlaces(int area, const std::vector<Shared<Dane_O_Miejscu>>& places) {
    // Another area drops the names of the old one; within one area they add up from call to call.
    if (area != trackedExpeditionArea) trackedExpeditionPlaceNames.clear();
    trackedExpeditionArea = area;
    for (const Shared<Dane_O_Miejscu>& place : places) {
        // Mining planets stay out of the set, so a reset leaves their entries in MiejsceZdobyte
        // alone.
        if (!place->IsMiningPlanet() && !place->NamePlanety.empty()) trackedExpeditionPlaceNames.insert(place->NamePlanety);
    }
}

// OstaniWArea marks the place that closes the area, the same mark by which SavePlaceWon saves
// AreaWon. The code counts on a place on the route having a setMiejsca.
bool GameMenager::TripGoesOn() const { return WybraneMiejsceNaMapie && WybraneMiejsceNaMapie->IsOnRoute() && !WybraneMiejsceNaMapie->setMiejsca->OstaniWArea; }

bool GameMenager::PlanetsAhead() const {
    if (!TripGoesOn()) return true;
    const std::vector<Shared<SetMiejsca>> places = Assets::Find<Bibl_SetPlanet>("Planets/All")->GetAreaSetup(DataCr::instance->InstDataKlas->Level).SetyMiejsc;
    // Looks only behind the present place, and min keeps the start within the list: with 5 places,
    // RouteOrder 2 starts at index 3, while RouteOrder 7 is held to 5, the end, and gives false.
    // The comparison takes each kind up to Planeta, so it depends on the order of the enum.
    return std::any_of(places.begin() + std::min(WybraneMiejsceNaMapie->RouteOrder + 1, static_cast<int>(places.size())), places.end(),
                       [](const Shared<SetMiejsca>& place) { return place->rodzajMiejsca <= RodzajMiejsca::Rodzaj::Planeta; });
}

void GameMenager::SavePlaceWon() {
    if (DebugPlaceMode || !WybraneMiejsceNaMapie || !WybraneMiejsceNaMapie->IsOnRoute()) return;
    const Dane_O_Miejscu& place = *WybraneMiejsceNaMapie;
    DataCr& store = *DataCr::instance;
    PlayerData& data = *store.InstDataKlas;
    data.Stage = place.RouteOrder;
    data.MiejsceZdobyte[place.NamePlanety];   // taken; the map has yet to show it, unless it has before
    store.SaveInt(SavedKeys::LastZone, data.Level);    // whoever leaves now goes on behind this place
    store.SaveInt(SavedKeys::LastSector, place.RouteOrder + 1);
    if (place.setMiejsca->OstaniWArea) {
        // With EndExpedition lowering RunUnfinished, the next StartGry counts as a fresh run.
        store.SaveBool(AreaWon, true);
        EndExpedition();
    }
    store.SaveBool(MidwayInRun, false);   // what he found here is his, and the perk that he chose behind it
    PerkDataSO->SavePerkList();
    store.SaveZmienne(true);
}

void GameMenager::PlaceWon() {
    if (!WybraneMiejsceNaMapie || !WybraneMiejsceNaMapie->IsOnRoute()) return BtnKoniecGryPoSukcesie();
    // Saved first, because NextPlanetOrStage closes the place.
    SavePlaceWon();
    if (TripGoesOn()) NextPlanetOrStage();
    else GameOverUI->LoadUI();   // it sends him home
}

bool GameMenager::TakesFoundShots() {
    const Ref<Place_Manager>& planet = Place_Manager::instance;
    return !MiningPlanet::IsActive() && !(planet && planet->CzyJestemSwojaPlaneta);
}

void GameMenager::ResetExpeditionAfterDeathOrAbort() {
    if (!DataCr::instance) return;
    Shared<PlayerData> data = DataCr::instance->InstDataKlas;
    // A negative tracked area means that nothing was tracked; the saved Level stands in for it.
    int area = trackedExpeditionArea >= 0 ? trackedExpeditionArea : data->Level;
    // Passing the area already tracked keeps the names gathered so far, where another value would
    // clear them. The present place joins them, so that it is taken back too.
    if (WybraneMiejsceNaMapie) TrackExpeditionPlaces(trackedExpeditionArea, {WybraneMiejsceNaMapie});
    ResetExpeditionProgress(data.get(), area, trackedExpeditionPlaceNames);
    trackedExpeditionArea = -1;
    trackedExpeditionPlaceNames.clear();
    DataCr::instance->SaveZmienne(true);   // with what he carries: nobody resumes this trip
}

bool GameMenager::TripBeginsAnew() const { return JestemNaInnejPlnecie && !MiningPlanet::IsActive() && DataCr::instance->InstDataKlas->Stage > 0; }

void GameMenager::SettleDeath() {
    if (!DataCr::instance) return;
    // Asked before the reset, which puts Stage to 0 and would turn the answer to false.
    if (TripBeginsAnew()) DataCr::instance->SaveBool(SavedKeys::FellOnTheWay, true);
    DataCr::instance->SaveBool(MidwayInRun, false);
    if (JestemNaInnejPlnecie && !MiningPlanet::IsActive()) ResetExpeditionAfterDeathOrAbort();
    else DataCr::instance->SaveZmienne(true);
}

// Changes only the data it is given; saving is left to the caller. Null data has no effect.
void GameMenager::ResetExpeditionProgress(PlayerData* data, int area, const std::set<std::string>& placeNames) {
    if (!data) return;
    data->Stage = 0;
    // Makes a missing dictionary on the spot, so the lines below can write and remove without a
    // test each.
    auto present = [](auto& dictionary) -> auto& {
        if (!dictionary) dictionary = std::remove_reference_t<decltype(dictionary)>::New();
        return *dictionary;
    };
    present(data->IntDict)[SavedKeys::LastZone] = area;
    present(data->IntDict)[SavedKeys::LastSector] = 0;
    present(data->BoolDict)[SavedKeys::RunUnfinished] = false;
    for (const std::string& name : placeNames) present(data->MiejsceZdobyte).Remove(name);
    present(data->PoziomZdobyciaArea).Remove(area);

    // The text behind the number keeps areas apart: "area-1-stage-" doesn't match a key that
    // begins with "area-12-stage-".
    std::string prefix = "area-" + std::to_string(area) + "-stage-";
    // The keys are collected first, since removing them inside the loop would change the
    // dictionary while it is walked.
    std::vector<std::string> choices;
    for (const auto& [key, choice] : present(data->MapRouteChoices)) {
        if (key.starts_with(prefix)) choices.push_back(key);
    }
    for (const std::string& key : choices) data->MapRouteChoices->Remove(key);
}

void GameMenager::ResetujGreWymazWszystkieDane() {
    Log::Message("ResetujGreWymazWszystkieDane");
    MyShipScenLoader->UnloadUI();
    // What lives in memory is emptied along with the save; otherwise the next save, such as the
    // one in StartGry, could write the old stores back.
    SO_ShipRooms->ClearAll();
    MagazynStatkuOB->CoNaStatku.clear();
    MagazynStatkuOB->SentAhead.clear();
    if (Dane_Miejsca_Manager::instance) Dane_Miejsca_Manager::instance->KasujDane();
    if (ZasobyNaStatku::instance) ZasobyNaStatku::instance->KasujDane();
    for (const Ref<TextResources_Manager>& row : {TextResources_Manager_MyShip, TextResources_Manager_InMiniShip}) {
        if (row) row->Restuj();
    }
    DataCr& store = *DataCr::instance;
    store.UsunWszystkieDaneMiejsc();
    store.UsunWszystkieDaneOStatku();
    store.Delete();
    store.SaveZmienne(false);
    Log::Message("DicttIleZalogantow" + std::to_string(store.InstDataKlas->DictMyZaloganci ? store.InstDataKlas->DictMyZaloganci->Size() : 0));
}
