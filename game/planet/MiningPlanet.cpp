/*
 * Answers questions about an area's mining planet and drops what is kept of earlier ones. It holds
 * no state: the functions read the save and the running game through their singletons, or work on
 * what they are handed.
 */
#include "game/planet/MiningPlanet.h"

#include <algorithm>

#include "engine/object/Describe.h"
#include "game/planet/PlanetCell.h"
#include "game/planet/PlanetaData.h"
#include "game/flow/GameMenager.h"
#include "game/save/DataCr.h"

DESCRIBE(MiningPlanetState, Area, Seed, PresetName)

bool MiningPlanet::IsDestroyed(const std::string& key) {
    if (!DataCr::instance) return false;
    Shared<PlanetaData> planet = DataCr::instance->LoadPlanetData(key);
    return planet && planet->Destroyed;
}

bool MiningPlanet::CanMine(const PlanetCell* cell) {
    if (!cell || cell->NieRozwalalny || cell->NieMoznaKopac || !cell->warstwy) return false;
    auto has = [cell](PlanetCell::Rodzaj layer) { return std::ranges::count(*cell->warstwy, layer) > 0; };
    using enum PlanetCell::Rodzaj;
    // One unbreakable layer vetoes the whole cell, even beside earth or stone; a cell with neither
    // can't be mined.
    return !has(KamienNieRozwalalny) && (has(Ziemia) || has(Kamien));
}

void MiningPlanet::PrunePreviousAreas(PlayerData& data) {
    auto prune = [current = Key(data.Level)](auto& places) {
        std::vector<std::string> old;
        for (const auto& [key, place] : places) {
            // With area 3 current, "MiningPlanet-area-2" goes; "MiningPlanet-area-3" and keys
            // without the prefix stay.
            if (key.starts_with(KeyPrefix) && key != current) old.push_back(key);
        }
        for (const std::string& key : old) places->Remove(key);
    };
    prune(data.PlanetaDataDict);
    prune(data.DaneMiescDict);
    if (data.MiningPlanet && data.MiningPlanet->Area != data.Level) data.MiningPlanet = nullptr;
}

bool MiningPlanet::IsActive() {
    Ref<GameMenager> flow = GameMenager::instance;
    return flow && flow->WybraneMiejsceNaMapie && flow->JestemNaInnejPlnecie && flow->WybraneMiejsceNaMapie->IsMiningPlanet();
}
