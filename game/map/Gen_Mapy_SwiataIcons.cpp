#include <algorithm>

#include "engine/data/Log.h"
#include "engine/math/Random.h"
#include "engine/physics/Collider.h"
#include "game/map/Gen_Mapy_Swiata.h"
#include "game/map/Iko_NaMapie.h"
#include "game/places/Bibl_SetPlanet.h"
#include "game/places/Dane_O_Miejscu.h"
#include "game/planet/PlanetaData.h"
#include "game/planet/SO_SetPlanety.h"
#include "game/planet/visit/MiningPlanet.h"
#include "game/save/DataCr.h"
#include "game/scenery/Parallaxa.h"

void Gen_Mapy_Swiata::MakePlace(ObszarComp& area, size_t index, std::vector<Ref<Parallaxa>>& layers) {
    const Shared<SetMiejsca>& setup = area.AreaSetup.SetyMiejsc[index];
    const bool side = static_cast<int>(index) >= area.StageCount;
    const PlayerData& data = *DataCr::instance->InstDataKlas;
    auto place = Shared<Dane_O_Miejscu>::New();
    place->setMiejsca = setup;
    place->Seed = setup->SeedMiejsca;
    place->Rodzaj = setup->rodzajMiejsca;
    place->RouteOrder = side ? area.Branch->Order : static_cast<int>(index);
    place->RouteNodeId = MapRouteNames::Place(area.ID, place->RouteOrder, side);
    const bool planet = place->Rodzaj == RodzajMiejsca::Rodzaj::Asteroida;
    place->NamePlanety = (planet ? "Asteroida" : "StatekPiratow") + std::to_string(place->Seed);

    Ref<Object> icon = planet ? SpamujAsteroide(area, *setup, place->Seed, layers) : SpamujIkonkeStatku(area, place->Seed, layers);
    icon->name = place->NamePlanety;
    place->ZespIkonkaNaMapie = icon->Get<Iko_NaMapie>();
    Iko_NaMapie& look = *place->ZespIkonkaNaMapie;
    look.DaneOMiejscu = place;
    if (area.ID == data.Level) look.SetAsUnlocked();
    else look.SetAsLocked();

    if (Shared<PlanetaData> known = DataCr::instance->LoadPlanetData(place->NamePlanety)) {
        place->Zbadana = true;
        place->ListaResourcow = known->ResourceMineraly;
        place->DoZespamowania = known->ZasobyDoZespamowania;
        place->IleWrogowZMiesem = known->IleWrogowZMieskiem;
    }
    area.ListaObiektow.push_back(place);
    const bool* shown = data.MiejsceZdobyte->Find(place->NamePlanety);
    place->PokazEfektZdobycia = shown && !*shown;
    if (shown && *shown) ZaznaczJakoZdobyta(place, false, nullptr);
}

void Gen_Mapy_Swiata::AddMiningPlanet(ObszarComp& area, std::vector<Ref<Parallaxa>>& layers) {
    PlayerData& data = *DataCr::instance->InstDataKlas;
    Shared<Dane_O_Miejscu> place = MiningPlanet::CreatePlace(*Bibl_SetPlanet, area.ID, data);
    if (!place) return;
    Ref<Object> icon = SpamujAsteroide(area, *place->setMiejsca, place->Seed, layers);
    icon->name = place->NamePlanety;
    place->ZespIkonkaNaMapie = icon->Get<Iko_NaMapie>();
    place->ZespIkonkaNaMapie->DaneOMiejscu = place;
    if (area.ID == data.Level) place->ZespIkonkaNaMapie->SetAsUnlocked();
    else place->ZespIkonkaNaMapie->SetAsLocked();
    MiningPlanet::RefreshIcon(*place);
    area.MiningPlanet = place;
}

// Its size is that of the planet.
Ref<Object> Gen_Mapy_Swiata::SpamujAsteroide(const ObszarComp& area, const SetMiejsca& setup, int seed, std::vector<Ref<Parallaxa>>& layers) {
    constexpr float UsualRadius = 50;
    SeededRandom random(seed);
    const Ref<SO_SetPlanety>& preset = setup.WybranySetPlanety;
    if (!preset) Log::Error("Brak Setu Planety " + std::to_string(area.ID) + "  seed " + std::to_string(seed));
    layers.push_back(Plany.at(static_cast<size_t>(random.Range(0, static_cast<int>(Plany.size())))));
    Ref<Object> icon = Copy(preset->IkonkaNaMapie);
    HangUp(icon, area, layers.back(), planetIconScaleMultiplier * static_cast<float>(preset->GetSizePlanety(seed)) / UsualRadius);

    auto holds = [&setup](Zasoby::ItemType type) { return std::ranges::any_of(setup.ZasobyDoZespamowania, [type](const IleResourcow& one) { return one.Typ == type; }); };
    std::vector<Ref<Object>> marks;
    if (holds(Zasoby::BuildingTokens)) marks.push_back(IkoToken);
    if (holds(Zasoby::KomoraHiber)) marks.push_back(Iko_KomoraHiber);
    AddMarks(icon, marks);
    return icon;
}

Ref<Object> Gen_Mapy_Swiata::SpamujIkonkeStatku(const ObszarComp& area, int seed, std::vector<Ref<Parallaxa>>& layers) {
    SeededRandom random(seed);
    layers.push_back(Plany.at(static_cast<size_t>(random.Range(0, static_cast<int>(Plany.size())))));
    Ref<Object> icon = Copy(Bibl_SetPlanet->IkoStatkuKosmicznego);
    HangUp(icon, area, layers.back(), shipIconScaleMultiplier * (static_cast<float>(random.Sample()) * 1.5f + 0.5f));
    AddMarks(icon, {Iko_KomoraHiber});
    return icon;
}

void Gen_Mapy_Swiata::HangUp(const Ref<Object>& icon, const ObszarComp& area, const Ref<Parallaxa>& layer, float scale) {
    icon->SetParent(layer->object, false);
    icon->SetLocalPosition(layer->GetAdjustedPosition(area.CenterPoz));
    icon->SetLocalScale(scale);
    if (Ref<CircleCollider> touched = icon->Get<CircleCollider>()) touched->SetTrigger(true);
}

void Gen_Mapy_Swiata::AddMarks(const Ref<Object>& icon, const std::vector<Ref<Object>>& templates) {
    constexpr float Between = 4.5f;   // world units, before the icon's scale
    std::vector<Ref<Object>> marks;
    for (const Ref<Object>& one : templates) {
        marks.push_back(Copy(one, icon));
        marks.back()->name = "IkoToken";
        marks.back()->SetLocalPosition({0, 1, 0});
    }
    if (!marks.empty()) CenterAndSpaceObjects(marks, Between);
}

void Gen_Mapy_Swiata::CenterAndSpaceObjects(const std::vector<Ref<Object>>& objects, float space) {
    if (objects.empty()) return Log::Warning("The object list is null or empty.");
    const float first = -static_cast<float>(objects.size() - 1) * space * 0.5f;
    for (size_t i = 0; i < objects.size(); ++i) {
        if (!objects[i]) {
            Log::Warning("Object at index " + std::to_string(i) + " is null. Skipping.");
            continue;
        }
        Vector3 place = objects[i]->LocalPosition();
        place.x = first + static_cast<float>(i) * space;
        objects[i]->SetLocalPosition(place);
    }
}
