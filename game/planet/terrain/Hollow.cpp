/*
 * Finds and digs hollows in the planet's ground. Beside rates the places around somebody and
 * returns one of the cheapest together with the filled cells to be removed; nothing changes until
 * Open is called on it. CanOpen and OpenAround do the like for a given place, testing its middle
 * and four points around it. All of them read the layers of GeneratorPlanety::instance, and cells
 * that can't be broken are never put into a hollow's ground.
 */
#include "game/planet/terrain/Hollow.h"

#include <algorithm>
#include <unordered_set>

#include "engine/math/Random.h"
#include "engine/tiles/Tilemap.h"
#include "game/places/DaneWygMiejsca.h"
#include "game/planet/making/GeneratorPlanety.h"
#include "game/planet/terrain/TilemapControl.h"

namespace {

bool Filled(const GeneratorPlanety& planet, Cell at) {
    return std::ranges::any_of(std::initializer_list{planet.TmapContrZiemia, planet.TmapContrKamien, planet.TmapContrKamienNieRozw},
                               [at](const Ref<TilemapControl>& layer) { return layer->tilemap->HasTile(at); });
}

// A cell that the planet's dictionary doesn't know counts as unbreakable.
bool CanBreak(const GeneratorPlanety& planet, Cell at) {
    const Shared<PlanetCell>* cell = planet.GridCellsDictionary.Find(at);
    return cell && !(*cell)->NieRozwalalny && !planet.TmapContrKamienNieRozw->tilemap->HasTile(at);
}

std::vector<Cell> FilledAround(Vector3 place, float radius) {
    const Ref<GeneratorPlanety>& planet = GeneratorPlanety::instance;
    std::vector<Cell> cells;
    if (!planet) return cells;
    for (const Vector3 side : {Vector3(), Vector3(radius, 0), Vector3(-radius, 0), Vector3(0, radius), Vector3(0, -radius)}) {
        const Cell at = planet->TmapContrZiemia->tilemap->WorldToCell(place + side);
        // With a small radius several of the five points fall into the same cell, which is listed
        // once.
        if (Filled(*planet, at) && std::ranges::find(cells, at) == cells.end()) cells.push_back(at);
    }
    return cells;
}

// Five by three cells, in which a fight can be seen, and those through which he is seen.
std::unordered_set<Cell> Wanted(Cell him, Cell stand) {
    // A set, because the box and the line of sight overlap and each cell should cost only once.
    std::unordered_set<Cell> cells;
    for (int x = -2; x <= 2; ++x) {
        for (int y = 0; y <= 2; ++y) cells.insert(stand + Cell(x, y));
    }
    constexpr int Steps = 20;
    constexpr float Half = 0.3f;   // cells, of how wide the view is
    const Cell way = stand - him;
    for (int step = 0; step <= Steps; ++step) {
        const float part = static_cast<float>(step) / Steps, x = part * static_cast<float>(way.x), y = part * static_cast<float>(way.y);
        // Two lines, 0.3 above and below the middle, make the view wider. For a way of (4, 2),
        // step 5 is at (1, 0.5): the sides 0.2 and 0.8 round to 0 and 1, so both cells are wanted.
        for (float side : {-Half, Half}) cells.insert(him + Cell(RoundToInt(x), RoundToInt(y + side)));
    }
    return cells;
}

}

std::optional<Hollow> Hollow::Beside(Vector3 somebody) {
    constexpr int Nearest = 3, Farthest = 5, Higher = 3;   // cells
    const Ref<GeneratorPlanety>& planet = GeneratorPlanety::instance;
    if (!planet) return {};
    const Tilemap& earth = *planet->TmapContrZiemia->tilemap;
    const Cell him = earth.WorldToCell(somebody);
    constexpr size_t NoFloor = 3;   // cells that are rather broken
    constexpr float Shown = 6;      // world units from the edges of what he ever sees
    const DaneWygMiejsca::Edges& edges = DaneWygMiejsca::Shared()->Bounds;
    std::vector<Hollow> best;
    size_t least = SIZE_MAX;
    for (int x = -Farthest; x <= Farthest; ++x) {
        for (int y = -Higher; y <= Higher; ++y) {
            const Cell stand = him + Cell(x, y);
            Hollow one{earth.CellCenter(stand), {}};
            // Leaves the columns 3 to 5 cells away on either side, as far as they are well inside
            // the edges.
            if (std::abs(x) < Nearest || one.place.x < edges.left + Shown || one.place.x > edges.right - Shown) continue;
            std::ranges::copy_if(Wanted(him, stand), std::back_inserter(one.ground), [&](Cell at) { return Filled(*planet, at); });
            // One unbreakable cell in the box or in the view rules the whole place out.
            if (!std::ranges::all_of(one.ground, [&](Cell at) { return CanBreak(*planet, at); })) continue;
            size_t cost = one.ground.size() + static_cast<size_t>(2 * std::abs(y));   // from much higher up they may not find him
            // Four cells to dig, one cell higher and one gap in the three cells of floor cost 4 +
            // 2 + 3 = 9.
            for (int side = -1; side <= 1; ++side) cost += Filled(*planet, stand + Cell(side, -1)) ? 0 : NoFloor;
            // A cheaper place drops all those before it; equal ones gather, and chance decides
            // among them at the end.
            if (cost < least) best.clear();
            if (cost > least) continue;
            least = cost;
            best.push_back(std::move(one));
        }
    }
    if (best.empty()) return {};
    return Random::Of(best);
}

void Hollow::Open() const {
    const GeneratorPlanety& planet = *GeneratorPlanety::instance;
    // The third layer is left out, since CanBreak has refused its cells already.
    for (const Ref<TilemapControl>& layer : {planet.TmapContrZiemia, planet.TmapContrKamien}) {
        for (Cell at : ground) layer->UsunKomorke(at, true);
    }
}

bool Hollow::CanOpen(Vector3 place, float radius) {
    const std::vector<Cell> filled = FilledAround(place, radius);
    // True as well when nothing is filled or there is no planet: the list is then empty, and the
    // instance isn't touched.
    return std::ranges::all_of(filled, [](Cell at) { return CanBreak(*GeneratorPlanety::instance, at); });
}

void Hollow::OpenAround(Vector3 place, float radius) {
    Hollow one{place, FilledAround(place, radius)};
    // Unlike CanOpen, this doesn't give up over an unbreakable cell but digs the others.
    std::erase_if(one.ground, [](Cell at) { return !CanBreak(*GeneratorPlanety::instance, at); });
    // Without a planet the list is empty, and Open, which needs the instance, mustn't be called.
    if (!one.ground.empty()) one.Open();
}
