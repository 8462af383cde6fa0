/*
 * Sets out a preset's plants on the surface, its objects in the ground and, if wanted, a fountain
 * in a cave dug for it. Two routines on the place manager do this, the plants after one frame and
 * the rest after two. Each has its own generator, so the draws of one don't shift those of the
 * other. What is to be saved goes through Register, under a name that GetSavedObjectPrefab can
 * turn back into a prefab.
 */
#include <algorithm>
#include <unordered_set>

#include "engine/data/Log.h"
#include "engine/math/Random.h"
#include "engine/object/Object.h"
#include "engine/tiles/Grid.h"
#include "game/planet/making/GeneratorPlanety.h"
#include "game/planet/grid/GridManager.h"
#include "game/planet/making/PlanetGenerationDebugOverrides.h"
#include "game/planet/SO_SetPlanety.h"
#include "game/planet/terrain/SpamPozNaPlanecie.h"
#include "game/planet/terrain/TilemapControl.h"
#include "game/planet/visit/Place_Manager.h"
#include "game/save/DataCr.h"
#include "game/save/OB_ObiektyZespamowane.h"
#include "game/save/ObiektZapisywalny.h"
#include "game/save/records/PlanetCell.h"

// What a preset puts on and into a new planet. The place's seed makes every choice, in the order of the preset's lists.

static std::string SavedName(const Ref<Object>& prefab) {
    // Registering and looking up both use this name, so a change here would leave objects in older
    // saves without their prefab.
    Ref<ObiektZapisywalny> identity = prefab->Get<ObiektZapisywalny>();
    return identity && !identity->NazwaPrefabu.empty() ? identity->NazwaPrefabu : prefab->name;
}

Ref<Object> SO_SetPlanety::GetSavedObjectPrefab(const std::string& savedName) const {
    auto known = [&](const Ref<Object>& prefab) { return prefab && (prefab->name == savedName || SavedName(prefab) == savedName); };
    // The first match wins: plants, then objects in the ground, then the fountain. An unknown name
    // gives null.
    for (const auto* list : {&Rosliny, &ObiektyWPlanecie}) {
        for (const ComposePref& one : *list) {
            if (known(one.Prefab)) return one.Prefab;
        }
    }
    return known(FontannaPrefab) ? FontannaPrefab : nullptr;
}

// What is registered already was brought back.
static Ref<Object> Register(Place_Manager& visit, OB_ObiektyZespamowane& registry, const Ref<Object>& prefab, Vector3 position) {
    const std::string name = SavedName(prefab);
    // The key is made of name and position, so the same prefab may stand at many places but only
    // once at each. Callers draw the place before asking, so a skipped object still uses up its
    // draw and the later ones fall where they would have.
    if (registry.SprawdzCZyJuzTakiJest(ObiektZapisywalny::NameDoZapisu(name, position))) return nullptr;
    return registry.Place(prefab, name, position, {}, visit.generatorPlanety->object);
}

template <class T>
static T Take(std::vector<T>& from, SeededRandom& random) {
    auto at = from.begin() + random.Range(0, static_cast<int>(from.size()));
    T taken = *at;
    from.erase(at);
    return taken;
}

// --- Plants

static Routine GenerujRoslinyNaPlanecie(Ref<SO_SetPlanety> preset, Ref<Place_Manager> visit, int seed, Ref<OB_ObiektyZespamowane> registry) {
    co_await NextFrame();
    // A copy, since Take removes each place it gives out.
    std::vector<Vector3> places = *SpamPozNaPlanecie::instance->DostepnePozycje_NAD_Powierzchnia();
    SeededRandom random(seed);
    for (const SO_SetPlanety::ComposePref& plant : preset->Rosliny) {
        // The amount is drawn once, as the loop begins. When the places run out, the remaining
        // plants are left out.
        for (int left = random.Range(plant.IleNaPlanecieMinMa.x, plant.IleNaPlanecieMinMa.y); left > 0 && !places.empty(); --left) {
            Register(*visit, *registry, plant.Prefab, Take(places, random));
        }
    }
}

void SO_SetPlanety::GenerujRoslinyNaPlanecieF(Ref<Place_Manager> placeManager, int Seed, Ref<OB_ObiektyZespamowane> obiektyZapisywalne) {
    placeManager->StartRoutine(GenerujRoslinyNaPlanecie(this, placeManager, Seed, obiektyZapisywalne));
}

// --- In the ground

static std::vector<Cell> FreeCells(const GeneratorPlanety& ground) {
    std::vector<Cell> cells;
    for (const auto& [position, cell] : ground.TmapContrZiemia->GridCellsDict) {
        bool solid = cell->warstwy && std::ranges::count(*cell->warstwy, PlanetCell::Rodzaj::KamienNieRozwalalny) > 0;
        if (!solid && !cell->Resource && !ground.TmapContrKamien->GridCellsDict.Contains(position)) cells.push_back(position);
    }
    return cells;
}

// The spots come by value because Take changes them, and there must be at least one. A corner of
// (4, 7) clears (4, 7), (5, 7), (4, 8) and (5, 8).
static void SpamujFontane(const Ref<Object>& prefab, Place_Manager& visit, int seed, OB_ObiektyZespamowane& registry, std::vector<Cell> spots) {
    SeededRandom random(seed);
    const Cell corner = Take(spots, random);
    for (Cell offset : {Cell(0, 0), Cell(1, 0), Cell(0, 1), Cell(1, 1)}) visit.generatorPlanety->TmapContrZiemia->UsunKomorke(corner + offset, false);
    Register(visit, registry, prefab, MyGlobalGrid::Instance->grid->CellToWorld(corner));
}

// It stands in a cave of two by two free cells, with some ground about them.
static void GenerujFontanne(const Ref<Object>& prefab, Place_Manager& visit, int seed, OB_ObiektyZespamowane& registry, const std::vector<Cell>& cells) {
    const std::unordered_set<Cell> free(cells.begin(), cells.end());
    auto all = [&](Cell at, std::initializer_list<Cell> offsets) {
        return std::ranges::all_of(offsets, [&](Cell offset) { return free.contains(at + offset); });
    };
    std::vector<Cell> spots;
    for (Cell cell : cells) {
        // The cell itself is free already, being from the list. The first group completes the two
        // by two cave; the second asks for free cells around it, the four diagonal ones included.
        if (all(cell, {{1, 0}, {0, 1}, {1, 1}}) && all(cell, {{2, 0}, {2, 1}, {0, -1}, {-1, -1}, {2, -1}, {-1, 2}, {2, 2}})) spots.push_back(cell);
    }
    // Without a fitting spot the planet simply gets no fountain.
    if (!spots.empty()) SpamujFontane(prefab, visit, seed, registry, std::move(spots));
}

static Routine GenerujObiektyWPlanecie(Ref<SO_SetPlanety> preset, Ref<Place_Manager> visit, int seed, Ref<OB_ObiektyZespamowane> registry) {
    co_await NextFrame();
    co_await NextFrame();
    // Taken before the fountain digs, so the cells of its cave are still in this list.
    std::vector<Cell> free = FreeCells(*visit->generatorPlanety);
    SeededRandom random(seed);
    // The fountain makes its own generator from the same seed, so having one or not leaves the
    // draws below unchanged.
    if ((preset->WygenFontanne && DataCr::instance->InstDataKlas->Level > 1) || PlanetGenerationDebugOverrides::ForceFountain) {
        if (preset->FontannaPrefab) GenerujFontanne(preset->FontannaPrefab, *visit, seed, *registry, free);
        else Log::Warning("Nie można wygenerować fontanny: preset " + preset->name + " nie ma przypisanego prefabu.");
    }
    const bool kept = visit->SetMiejscaSkr && visit->SetMiejscaSkr->IsMiningPlanet;
    for (const SO_SetPlanety::ComposePref& one : preset->ObiektyWPlanecie) {
        for (int left = random.Range(one.IleNaPlanecieMinMa.x, one.IleNaPlanecieMinMa.y); left > 0 && !free.empty(); --left) {
            const Cell cell = Take(free, random);
            // The live ground is asked, as the list is older than the cave. The draw is spent and
            // not repeated: of 5 objects with one drawn in the cave, 4 are placed.
            if (!visit->generatorPlanety->TmapContrZiemia->GridCellsDict.Contains(cell)) continue;   // the fountain's cave
            Vector3 place = MyGlobalGrid::Instance->grid->CellToWorld(cell);
            // On a mining planet the object is registered, so that it is saved and can be brought
            // back; elsewhere it is a plain copy that the registry doesn't know.
            Ref<Object> made = kept ? Register(*visit, *registry, one.Prefab, place) : Copy(one.Prefab, place, {}, visit->generatorPlanety->object);
            // Register gives null for what is there already, so only objects made in this run are
            // added.
            if (made) visit->ZespObiektyWPlanecie.push_back(made);
        }
    }
}

void SO_SetPlanety::GenerujObiektyWPlanecieF(Ref<Place_Manager> placeManager, int Seed, Ref<OB_ObiektyZespamowane> obiektyZapisywalne) {
    placeManager->StartRoutine(GenerujObiektyWPlanecie(this, placeManager, Seed, obiektyZapisywalne));
}
