/*
 * Builds a ship from a seed: two hull shapes are generated, then filled with blocks in a fixed
 * order. Special pieces come before the plain singles, which take whatever cells are left in
 * usedCells, and the front is filled before the rear. A moment after the build a delayed call
 * raises the finished event and may flash the blocks white. Explosive trails are random walks over
 * the front hull.
 */
#include "game/enemies/ships/GenerujStatek.h"

#include <algorithm>
#include <cmath>
#include <iterator>

#include "engine/data/Log.h"
#include "engine/object/Describe.h"
#include "engine/tiles/Tilemap.h"
#include "game/effects/MySetColor.h"
#include "game/enemies/ships/HullPatch.h"
#include "game/enemies/ships/Statek2D.h"
#include "game/hints/PointerManager.h"
#include "game/save/DataCr.h"

DESCRIBE(GenerujStatek, FrontGridSize, BackGridSize, FrontBlobSize, BackBlobSize, GenerFrontSkr, GenerBackSkr, TileZakazane, TileStatku, Statek2DSkr,
         FrontSingleWybuchowy, FrontTemplateSingle, BackTemplateSingle, FrontTwoByTwo, BackTwoByTwo, MasztTemplate, FrontAntenaTemplate, BackAntenaTemplate,
         EngineLeft, EngineDown, CannonLeft, CannonRight, SeedUzyty, NaKoniecGenEvent, EfektWhiteBlimNaStart, GenerujStatekF, NaKoniecPoJednejKlatce)

void GenerujStatek::Prepare(int seed, Cell frontGrid, int frontSize, int backSize) {
    // Stores the plan and builds nothing yet. The rear grid is 10 by 10 whatever the front is.
    SeedUzyty = seed;
    FrontGridSize = frontGrid;
    BackGridSize = {10, 10};
    FrontBlobSize = frontSize;
    BackBlobSize = backSize;
}

void GenerujStatek::GenerujStatekF() {
    // The old ship goes first, so the same generator can be run again.
    Clear();
    GenerFrontSkr->gridWidth = FrontGridSize.x;
    GenerFrontSkr->gridHeight = FrontGridSize.y;
    GenerFrontSkr->blobSize = FrontBlobSize;
    GenerBackSkr->gridWidth = BackGridSize.x;
    GenerBackSkr->gridHeight = BackGridSize.y;
    GenerBackSkr->blobSize = BackBlobSize;
    GenerFrontSkr->Create(SeedUzyty);
    GenerBackSkr->Create(SeedUzyty);
    const Tilemap &front = *GenerFrontSkr->tilemap, &body = *Statek2DSkr->Tilemap_;

    // Explosives go before all other pieces, while the front hull is still as it was generated.
    for (int trail : {0, 1, 2}) ExplosiveTrail(trail);
    SpamuMaszNaFrontWarstwie(ZnajdzWolneMiejscaObokKomorka1x3(front));
    SpamujAntene(ZnajdzWolneMiejscaObokKomorka1x3(front));   // the mast keeps its room
    Spamuj2x2KlocekNaFrontowejWarstwie(SzukamPotencjalnychMiejscNaKlocec2x2());
    for (Cell cell : GenerFrontSkr->usedCells) Mount(Any(FrontTemplateSingle), cell);
    Spamuje2x2KlocekNaTylniejWarstwie(SzukamPotencjalnychMiejscNaKlocec2x2NadDwiemaKomorkami(body));
    // The cells still listed for the front are taken through LeaveBack before the rear singles are
    // mounted, so this has to stay between the two loops.
    LeaveBack(GenerFrontSkr->usedCells);
    for (Cell cell : GenerBackSkr->usedCells) Mount(Any(BackTemplateSingle), cell);
    Statek2DSkr->KeepWhatHoldsTogether();   // antennas may have cut off a piece of the rear hull
    NaKoniecGenerowania(SeedUzyty);

    CallLater("NaKoniecPoJednejKlatce", 0.001f);
    // Raised after NaKoniecGenerowania got the seed of this ship. The delayed call runs later and
    // already sees the next seed.
    ++SeedUzyty;   // the next one is another ship
}

void GenerujStatek::Clear() {
    Statek2DSkr->UsunWszystko();
    GenerFrontSkr->Clean();
    GenerBackSkr->Clean();
    for (const Ref<Tilemap>& map : {TileZakazane, TileStatku}) {
        if (map) map->ClearAll();
    }
}

void GenerujStatek::NaKoniecPoJednejKlatce() {
    // The event is raised with or without the flash. Blocks that have lost their object or have no
    // MySetColor are passed over below.
    NaKoniecGenEvent.Raise();
    if (!EfektWhiteBlimNaStart) return;
    for (const Statek2D::Block& block : Statek2DSkr->ZajetePozycje) {
        Ref<MySetColor> color = block.object ? block.object->Get<MySetColor>() : nullptr;
        if (color) color->ChangeKolorOverlayTween(Color::White, 0.01f, 0.1f, 0.5f);
    }
}

// --- Explosives

void GenerujStatek::ExplosiveTrail(int number) {
    constexpr int LastHelpedLevel = 14;   // all trails are pointed out until then
    // Trails 0 and 1 are pointed out at every level; trail 2 is not when there is no DataCr to ask
    // for the level.
    const bool pointed = number < 2 || (DataCr::instance && DataCr::instance->InstDataKlas->Level <= LastHelpedLevel);
    // Each trail has its own seed: 7 gives 7, 1007 and 2007. The sum is unsigned because a large
    // seed then wraps round, where a signed sum would be undefined.
    for (Cell cell : NarysujRandomSciezke(GenerFrontSkr->tilemap, static_cast<int32_t>(static_cast<uint32_t>(SeedUzyty) + 1000u * static_cast<uint32_t>(number)))) {
        Ref<Object> block = Mount(Any(FrontSingleWybuchowy), cell);
        LeaveFront({cell});
        LeaveBack({cell});
        TileZakazane->SetTile(cell, Statek2DSkr->RuleTile_FoTest);
        if (pointed) PointAt(block);
    }
}

void GenerujStatek::PointAt(const Ref<Object>& block) const {
    if (const Ref<PointerManager>& pointers = PointerManager::instance) pointers->AddPointer(block, pointers->Celowniczek, false, true, true, 0.04f, false, false);
}

std::vector<Cell> GenerujStatek::NarysujRandomSciezke(const Ref<Tilemap>& tilemap, int seed) {
    random.emplace(seed);
    if (!tilemap) {
        Log::Error("Tilemap nie jest ustawiona!", this);
        return {};
    }
    // Neighbours with a tile, on the four sides and not diagonally.
    auto around = [&](Cell cell) {
        Cells found;
        for (Cell way : {Cell(0, 1), Cell(0, -1), Cell(-1, 0), Cell(1, 0)}) {
            if (tilemap->HasTile(cell + way)) found.push_back(cell + way);
        }
        return found;
    };
    Cells hull, edge;
    tilemap->Bounds().Each([&](Cell cell) {
        if (tilemap->HasTile(cell)) hull.push_back(cell);
    });
    std::ranges::stable_sort(hull, {}, &Cell::x);   // by columns
    // A cell with a free side is on the edge. A hull with any cell has one, its outermost, so
    // after the check for an empty hull there is a start to pick. In a solid 3 by 3 hull the edge
    // is all but the middle.
    std::ranges::copy_if(hull, std::back_inserter(edge), [&](Cell cell) { return around(cell).size() < 4; });
    if (hull.empty()) {
        Log::Warning("Tilemap nie zawiera żadnych kafelków.", this);
        return {};
    }
    // A tenth of the hull, rounded up: 95 cells ask for 10 steps, and the smallest hull for 1.
    const auto length = static_cast<size_t>(std::ceil(0.1f * static_cast<float>(hull.size())));
    for (int attempt = 0; attempt < 10; ++attempt) {
        Cells trail{Any(edge)};
        while (trail.size() < length) {
            Cells next = around(trail.back());
            // The walk may step back where it came from, so it gets stuck only on a cell with no
            // neighbours at all. Such a start is given up, and another attempt picks anew.
            if (next.empty()) break;
            trail.push_back(Any(next));
        }
        if (trail.size() < length) continue;
        // Length was counted in steps, so the result can be shorter: a walk A, B, A, C returns A,
        // B, C. Without this a cell would get two explosive blocks.
        Cells once;   // it may have crossed itself
        for (Cell cell : trail) {
            if (std::ranges::find(once, cell) == once.end()) once.push_back(cell);
        }
        return once;
    }
    Log::Warning("Nie udało się narysować wystarczająco długiej ścieżki.", this);
    return {};
}
