/*
 * Decides which place is the mining planet of an area, what may be dug there and which saved data
 * of it is kept. CreatePlace derives seed and preset from the area number and keeps them in the
 * player's data, so the same planet comes back at each call. Key ties the place to its saved
 * records, and PrunePreviousAreas finds outdated records by the prefix of that key.
 */
#include "game/planet/visit/MiningPlanet.h"

#include <algorithm>

#include "engine/language/Language.h"
#include "engine/math/Random.h"
#include "game/combat/guns/PickUp_Weapon.h"
#include "game/items/loot/PickUp_Perk.h"
#include "game/places/Bibl_SetPlanet.h"
#include "game/places/Dane_O_Miejscu.h"
#include "game/planet/SO_SetPlanety.h"
#include "game/planet/visit/Place_Manager.h"
#include "game/save/DataCr.h"
#include "game/save/records/MiningPlanetState.h"
#include "game/save/records/PlanetaData.h"
#include "game/save/records/PlanetCell.h"
#include "game/scenery/breaking/Szyba.h"

// Registered while the program starts, so that old areas are dropped without any caller having to
// ask for it.
static const auto prunes = DataCr::BeforeWriting.Add(MiningPlanet::PrunePreviousAreas);

bool MiningPlanet::IsDestroyed(const std::string& key) {
    if (!DataCr::instance) return false;
    Shared<PlanetaData> planet = DataCr::instance->LoadPlanetData(key);
    // A planet without a record was not visited and so isn't destroyed.
    return planet && planet->Destroyed;
}

bool MiningPlanet::CanMine(const PlanetCell* cell) {
    if (!cell || cell->NieRozwalalny || cell->NieMoznaKopac || !cell->warstwy) return false;
    auto has = [cell](PlanetCell::Rodzaj layer) { return std::ranges::count(*cell->warstwy, layer) > 0; };
    using enum PlanetCell::Rodzaj;
    // One unbreakable layer bars the whole cell, even with Ziemia beside it. A cell with nothing
    // but background layers has nothing to mine either. Place_Manager counts the remaining terrain
    // by this rule.
    return !has(KamienNieRozwalalny) && (has(Ziemia) || has(Kamien));
}

void MiningPlanet::PrunePreviousAreas(PlayerData& data) {
    auto prune = [current = Key(data.Level)](auto& places) {
        // The keys are collected first, because removing entries while walking through the
        // dictionary would disturb the walk.
        std::vector<std::string> old;
        for (const auto& [key, place] : places) {
            if (key.starts_with(KeyPrefix) && key != current) old.push_back(key);
        }
        for (const std::string& key : old) places->Remove(key);
    };
    prune(data.PlanetaDataDict);
    prune(data.DaneMiescDict);
    // The chosen preset and seed of another area go as well, and CreatePlace makes new ones at
    // need.
    if (data.MiningPlanet && data.MiningPlanet->Area != data.Level) data.MiningPlanet = nullptr;
}

bool MiningPlanet::IsActive() {
    const Ref<Place_Manager>& visit = Place_Manager::instance;
    return visit && visit->SetMiejscaSkr && visit->SetMiejscaSkr->IsMiningPlanet;
}

bool MiningPlanet::SuppressCombatPickup(const Ref<Object>& prefab) {
    if (!IsActive() || !prefab) return false;
    // The prefab counts as a combat pickup if any of the three components is found in it or below
    // it.
    return !prefab->GetAllBelow<PickUp_Weapon>(true).empty() || !prefab->GetAllBelow<PickUp_Perk>(true).empty() || !prefab->GetAllBelow<FlyPowerUp>(true).empty();
}

// --- Its place on the map

static std::vector<Ref<SO_SetPlanety>> Landable(const std::vector<Ref<SO_SetPlanety>>& presets) {
    // Presets without a map icon are left out and the order is kept, since the seeded choice in
    // CreatePlace picks by index.
    std::vector<Ref<SO_SetPlanety>> shown;
    for (const Ref<SO_SetPlanety>& one : presets) {
        if (one && one->IkonkaNaMapie) shown.push_back(one);
    }
    return shown;
}

Shared<Dane_O_Miejscu> MiningPlanet::CreatePlace(const Bibl_SetPlanet& library, int area, PlayerData& data) {
    if (area <= 1) return nullptr;
    const std::vector<Ref<SO_SetPlanety>> candidates = Landable(library.ZestawPlanetNiezamieszkanych);
    if (candidates.empty()) return nullptr;
    Shared<MiningPlanetState> state = data.MiningPlanet;
    // A state of another area is replaced by a new object and not overwritten, so
    // data.MiningPlanet stays as it was unless the area is the current one.
    if (!state || state->Area != area) {
        state = New;
        state->Area = area;
        // Unsigned numbers may wrap without harm, and the mask keeps the result from being
        // negative. Area 2 gives 2 * 486187739 + 32452843 = 1004828321.
        state->Seed = static_cast<int>((static_cast<uint32_t>(area) * 486187739u + 32452843u) & 0x7fffffffu);
        // The name is kept, not the index, so a saved choice survives a changed order of the
        // library.
        state->PresetName = candidates[static_cast<size_t>(SeededRandom(state->Seed).Range(0, static_cast<int>(candidates.size())))]->name;
        if (area == data.Level) data.MiningPlanet = state;
    }
    Ref<SO_SetPlanety> preset;
    // The uninhabited presets come first. The other set is a second chance for a saved name that
    // is no longer among them.
    for (const auto& presets : {candidates, Landable(library.ZestawPlanet)}) {
        auto found = std::ranges::find_if(presets, [&](const auto& one) { return one->name == state->PresetName; });
        if (!preset && found != presets.end()) preset = *found;
    }
    if (!preset) return nullptr;

    auto place = Shared<Dane_O_Miejscu>::New();
    // The same key serves as the planet's name, under which its record is saved and looked up.
    place->NamePlanety = place->RouteNodeId = Key(area);
    place->RouteOrder = -1;
    place->Seed = state->Seed;
    place->setMiejsca = New;
    SetMiejsca& setup = *place->setMiejsca;
    setup.IsMiningPlanet = true;
    setup.WybranySetPlanety = preset;
    setup.SeedMiejsca = state->Seed;
    setup.IndexIDWArea = -1;
    // Mends a range that is negative or upside down: 3 to 1 becomes 3 to 3, and -1 to 2 becomes 0
    // to 2. The amount is then drawn from the seed, so it doesn't change between calls.
    const int least = std::max(0, library.LiczbaZlozWodyNaPlanete.x), most = std::max(least, library.LiczbaZlozWodyNaPlanete.y);
    *setup.ZasobyDoZespamowania = {{Zasoby::Uranium, 10}, {Zasoby::Water, SeededRandom(state->Seed).Range(least, most + 1)}};
    return place;
}

std::string MiningPlanet::Text(const std::string& polish, const std::string& english) {
    // A translation wins. Without one, Polish players get the Polish text and all others the
    // English one.
    if (Language::Has(polish)) return Language::Text(polish);
    return Language::Current().name == "Polish" ? polish : english;
}

std::string MiningPlanet::DestroyedMessage() {
    return Text("Planeta została zniszczona. Nie można już na nią polecieć.", "The planet has been destroyed. It can no longer be visited.");
}
