/*
 * Supplies a planet with an anchor, hooks cables to holders and switches groups of objects. Once
 * the planet is drawn, KotwicaNaPlanecie picks one of the rock's cells with a fixed seed and sets
 * the anchor there. Okablowanie searches LinaUchwyty, the list of holders that all cables with the
 * same MyFunctionSkr share, and takes used ones out of it. In a preview its hooking has to be
 * turned off before Start runs.
 */
#include "game/planet/building/Power.h"

#include <algorithm>

#include "engine/data/Log.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/tiles/Grid.h"
#include "game/common/MyFunction.h"
#include "game/planet/grid/GridManager.h"
#include "game/planet/terrain/TilemapControl.h"
#include "game/scenery/hanging/Ropes.h"

DESCRIBE(KotwicaNaPlanecie, TilemapKamieni, PrefabKotwicy, ZespamowanaKotwica, NaTworzeniePlanety)
DESCRIBE(Okablowanie, MyFunctionSkr, MojaLina, MojeWtyczki, AutoPrzyczepianie, PreferowanaWtyczka, PrzylaczDoSklepu, AutoPrzyczep)
DESCRIBE(Zasilanie, WlaczGdyWlaczone, ZasilanieOnOff)

// --- The anchor

void KotwicaNaPlanecie::NaTworzeniePlanety() {
    Log::Message("Tworze kotwice na planecie");
    // The planet can be drawn again with this component still there, and the former anchor would
    // stay beside the new one.
    if (ZespamowanaKotwica) DestroyNow(ZespamowanaKotwica);   // of the planet before
    std::vector<Cell> cells;
    // The draw gives an index into this list, so the same cell comes out again only while the same
    // cells come in the same order.
    for (const auto& [at, cell] : TilemapKamieni->GridCellsDict) cells.push_back(at);
    if (cells.empty()) return Log::Message("Brak kamieni na planecie 0");
    SpamujeKotwice(cells[static_cast<size_t>(SeededRandom(0).Range(0, static_cast<int>(cells.size())))]);
}

void KotwicaNaPlanecie::SpamujeKotwice(Cell pozycja) {
    ZespamowanaKotwica = Copy(PrefabKotwicy, MyGlobalGrid::Instance->grid->CellToWorld(pozycja), {}, object);
}

// --- Cables

void Okablowanie::Start() {
    if (AutoPrzyczepianie) AutoPrzyczep();
}

Ref<Object> Okablowanie::ZnajdzNajblizszyUchwyt() const {
    // Also the limit of the search: a holder 1000 units away or farther is never taken. Of two
    // equally near ones the first listed wins.
    float least = 1000;   // world units
    Ref<Object> nearest;
    for (const Ref<Object>& holder : MyFunctionSkr->LinaUchwyty) {
        // Its own plugs are left out, or the cable would most likely hook to the building it comes
        // from.
        if (!holder || std::ranges::find(MojeWtyczki, holder) != MojeWtyczki.end()) continue;
        const float distance = Distance(holder->Position().XY(), object->Position().XY());
        if (distance >= least) continue;
        least = distance;
        nearest = holder;
    }
    return nearest;
}

// Tries the shop's holder first, if PrzylaczDoSklepu asks for it, then PreferowanaWtyczka, then
// the nearest one. With none of them the cable stays as it is.
void Okablowanie::AutoPrzyczep() {
    // This way out leaves the shared list untouched.
    if (PrzylaczDoSklepu && MyFunctionSkr->UchwytSklepu) return MojaLina->ZaczepDo(MyFunctionSkr->UchwytSklepu);
    const Ref<Object> nearest = ZnajdzNajblizszyUchwyt();
    const Ref<Object> holder = PreferowanaWtyczka ? PreferowanaWtyczka : nearest;
    if (holder) MojaLina->ZaczepDo(holder);
    // Once out of the shared list, a holder is not found by later searches; one tagged "Planeta"
    // stays in for further cables.
    if (nearest && nearest->tag != "Planeta") std::erase(MyFunctionSkr->LinaUchwyty, nearest);
}

void Okablowanie::UsunTenObiektGdyWPrieview() {
    // Start asks for this flag, so a preview neither hooks its cable nor uses up a holder that
    // real buildings need.
    AutoPrzyczepianie = false;
    for (const Ref<Object>& plug : MojeWtyczki) plug->SetActive(false);
    if (MojaLina) MojaLina->object->SetActive(false);
}

// --- The switch

void Zasilanie::ZasilanieOnOff(bool OnOff) {
    for (const Ref<Object>& one : WlaczGdyWlaczone) {
        if (one) one->SetActive(OnOff);
    }
}
