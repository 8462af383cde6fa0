/*
 * Chooses cells of a drawn planet for deposits of one kind and shows them on the tilemap layers.
 * Noise, shifted by the planet's own offset, marks the places where the kind may occur. Each layer
 * in turn then offers its free cells among them, Thin cuts these down to the amount still wanted,
 * and the next layer gets what is left over. The generator must have drawn the planet before,
 * because its cells and offset are read here.
 */
#include "game/planet/making/GenResourcWSkalach.h"

#include <algorithm>
#include <bit>
#include <unordered_set>

#include "engine/data/Log.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/object/Object.h"
#include "engine/tiles/Tilemap.h"
#include "game/planet/making/GeneratorPlanety.h"
#include "game/planet/making/SO_Resource_Planet.h"
#include "game/planet/making/SO_TilesNoise.h"
#include "game/planet/terrain/TilemapControl.h"

DESCRIBE(GenResourcWSkalach, AllResources, GeneratorPlanety, TilemapControls)

namespace {

using Cells = std::vector<Shared<PlanetCell>>;

bool HasRock(const PlanetCell& cell) {
    return std::ranges::any_of(cell.warstwy, [](PlanetCell::Rodzaj kind) { return kind == PlanetCell::Rodzaj::Kamien || kind == PlanetCell::Rodzaj::KamienNieRozwalalny; });
}

// Takes out those whose number the seed draws, until so many are left. The numbers count what is left at each draw; sums
// over powers of two find them without moving thousands of cells about.
Cells Thin(Cells cells, size_t left, int seed) {
    size_t count = cells.size();
    if (count <= left) return cells;
    std::vector<size_t> sums(count + 1);
    // Entry i counts the cells still present in a stretch that ends at cell number i and is as
    // long as the lowest set bit of i. All are present at first, so the count equals the length:
    // entry 6 holds 2, for the fifth and sixth cells.
    for (size_t i = 1; i <= count; ++i) sums[i] = i & (~i + 1);
    SeededRandom random(seed);
    for (size_t remaining = count; remaining > left; --remaining) {
        size_t wanted = static_cast<size_t>(random.Range(0, static_cast<int>(remaining))), at = 0;
        // Passes over whole stretches that end before the wanted cell. With 5 cells and 3 wanted,
        // the stretch of 4 is too long, the one of 2 is passed (1 wanted left), then the one of 1
        // (0 left), so `at` is 3: the fourth cell.
        for (size_t step = std::bit_floor(count); step > 0; step /= 2) {
            if (at + step > count || sums[at + step] > wanted) continue;
            at += step;
            wanted -= sums[at];
        }
        cells[at] = nullptr;
        // Takes the removed cell out of each stretch that covers it, so that later draws skip it.
        for (size_t i = at + 1; i <= count; i += i & (~i + 1)) --sums[i];
    }
    // The gaps are closed in one go, and the survivors keep their order.
    std::erase(cells, nullptr);
    return cells;
}

}

void GenResourcWSkalach::DodajResourcesDoPlanety(Zasoby::ItemType typ, int Ilosc, int GridX, int GridY, int SeedPlanety) {
    Ref<SO_Resource_Planet> resource = AllResources->GetResourceData(typ);
    if (!resource) return Log::Error("There is no deposit of " + Zasoby::NameOf(typ), AllResources.get());
    NoiseHaights heights(resource->NoiseResolution, GridX + 2, GridY + 2, resource->NoiseOffset + GeneratorPlanety->OffsetRandom);
    std::unordered_set<Cell> possible;
    for (const auto& [at, cell] : GeneratorPlanety->GridCellsDictionary) {
        // The noise is asked by the position counted from the planet's corner, while the set keeps
        // the position on the engine grid, under which the layers file their cells too.
        if (heights.At(cell->PozycjaNaGridzie2D()) >= resource->HeightTreashold) possible.insert(at);
    }
    // A negative amount becomes 0; cast directly it would turn into a huge one.
    size_t left = static_cast<size_t>(std::max(Ilosc, 0));
    for (const Ref<TilemapControl>& layer : TilemapControls) {
        if (left == 0) break;
        Cells candidates;
        for (const auto& [at, cell] : layer->GridCellsDict) {
            // A cell counts for the first layer that has it, chosen or not.
            if (possible.contains(at) && !cell->Resource && !HasRock(*cell)) {
                candidates.push_back(cell);
                possible.erase(at);
            }
        }
        // Thin returns at most `left` cells, so the countdown below cannot pass zero.
        for (const Shared<PlanetCell>& cell : Thin(std::move(candidates), left, SeedPlanety)) {
            // Amounts, like the pictures in SpamujZasoby, come from Random and not from
            // SeedPlanety, so the seed settles which cells are taken but not what they look like
            // or hold.
            int many = Random::Range(3, 6);
            bool single = typ == Zasoby::Ruda || typ == Zasoby::Uranium || typ == Zasoby::Gold;
            cell->Resource = Shared<IleResourcow>::New(typ, single ? 1 : many);
            --left;
            SpamujZasoby(resource, layer, *cell);
        }
    }
    Log::Message("Dodaje zasob " + Zasoby::NameOf(typ) + " w ilosci " + std::to_string(Ilosc));
}

void GenResourcWSkalach::SpamujZasoby(const Ref<SO_Resource_Planet>& resource, const Ref<TilemapControl>& layer, PlanetCell& cell) {
    // Random::Of needs at least one picture to pick from.
    if (resource->sprajty.empty()) return Log::Error("A deposit without a picture", resource.get());
    const Ref<Sprite>& sprite = Random::Of(resource->sprajty);
    layer->ZespamujSprajtaZResourcami(*resource, cell, sprite, resource->material, resource->RandObracajSpr, resource->KolorujSprajty, resource->KolorSprajtow);
    if (resource->Prefab) layer->ZespamujDodatkowyObjekt(cell, resource->Prefab, *resource);
    layer->OdslonEwentualneResourcy(cell);
}
