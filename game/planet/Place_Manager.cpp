/*
 * Runs a visit to a planet through two game events: the start of a level sets the air countdown
 * going, and a full ship has the captain fetched. StartPlanety points the store of place data at
 * the planet; of its arguments it uses the name alone.
 */
#include "game/planet/Place_Manager.h"

#include "engine/object/Describe.h"
#include "game/flow/GameMenager.h"
#include "game/hud/UI_Tlen_Pasek.h"
#include "game/places/PlaceGate.h"
#include "game/places/Places.h"
#include "game/save/Actions.h"
#include "game/save/Dane_Miejsca_Manager.h"
#include "game/save/MyFunction.h"

DESCRIBE(Place_Manager, airLasts)

void Place_Manager::OnEnable() {
    Actions::NowyLewelRozpoczety.Add(this, &Place_Manager::NowyLewelRozpoczety);
    Actions::OnShipIsFullEvent.Add(this, &Place_Manager::OnShipIsFullEvent);
}

void Place_Manager::OnDisable() {
    Actions::NowyLewelRozpoczety.Remove(this, &Place_Manager::NowyLewelRozpoczety);
    Actions::OnShipIsFullEvent.Remove(this, &Place_Manager::OnShipIsFullEvent);
}

void Place_Manager::NowyLewelRozpoczety(int) {
    const Ref<UI_Tlen_Pasek>& air = UI_Tlen_Pasek::Instance;
    // Without a limit, or without an air bar, no countdown starts.
    if (airLasts <= 0 || !air) return;
    air->MaxCzas = airLasts;
    air->WlaczOdliczanie();
}

void Place_Manager::OnShipIsFullEvent() {
    if (!GameMenager::instance->DebugPlaceMode) PlaceGate::FetchCaptain(MyFunction::Shared()->StatekPlayer);
}

void Place_Manager::StartPlanety(int, bool, const std::string& PlanetNameT, int, Ref<SetMiejsca>) {
    Ref<Dane_Miejsca_Manager> store = Dane_Miejsca_Manager::instance;
    if (!store) return;
    // LoadDane is handed no name, so the store must hold it first.
    store->NameMiejsca = PlanetNameT;
    store->LoadDane();
}
