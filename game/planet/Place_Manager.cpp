#include "game/planet/Place_Manager.h"

#include "engine/object/Describe.h"
#include "game/places/Places.h"
#include "game/save/Dane_Miejsca_Manager.h"

DESCRIBE(Place_Manager)

void Place_Manager::StartPlanety(int, bool, const std::string& PlanetNameT, int, Ref<SetMiejsca>) {
    Ref<Dane_Miejsca_Manager> store = Dane_Miejsca_Manager::instance;
    if (!store) return;
    store->NameMiejsca = PlanetNameT;
    store->LoadDane();
}
