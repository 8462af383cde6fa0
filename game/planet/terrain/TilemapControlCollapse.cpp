/*
 * Plays quakes and the planet's end as a routine that visits random cells near the captain, one
 * after another. The three starters differ in duration, reach, number of cells, effect and whether
 * cells break. RozwalPlanete also sets the flags that stop loot and refuse further hits, while
 * UsunKomorke heeds neither and goes on breaking.
 */
#include <utility>

#include "engine/Engine.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/tiles/Tilemap.h"
#include "engine/time/Time.h"
#include "game/common/MyFunction.h"
#include "game/common/Values.h"
#include "game/effects/EfektRozw.h"
#include "game/planet/terrain/TilemapControl.h"

// Each lasts so many seconds and reaches so far about the captain.

void TilemapControl::PrzedRozwalEfekt() { StartRoutine(EfektlLosoWszystkieCellse(1, 30, 25, EfeknNaRozwPlanetyPiach, false)); }
void TilemapControl::RozwalPlaneteEfektNaStart() { StartRoutine(EfektlLosoWszystkieCellse(1, 20, 30, EfeknNaRozwPlanety, false)); }

void TilemapControl::RozwalPlanete() {
    SpamujResource = false;
    collapsing = true;
    StartRoutine(EfektlLosoWszystkieCellse(3, 500, 1000, EfeknNaRozwPlanety, true));
}

bool TilemapControl::TryPlayCollapseEffects(Vector3 cellPosition, Vector3 playerPosition, float now) {
    constexpr float Near = 30, Pause = 0.1f;   // world units, s
    if ((cellPosition - playerPosition).Length() > Near || now < nextMobileCollapseEffectTime) return false;
    // Only a burst that is shown starts the pause: one at 5.0 s holds back the others until 5.1 s.
    nextMobileCollapseEffectTime = now + Pause;
    return true;
}

Routine TilemapControl::EfektlLosoWszystkieCellse(float jakDlugo, float distOdPlayera, size_t maxLiczba, Ref<EfektRozw> efektNaRz, bool RozwalKomorke) {
    auto captain = [] {
        Ref<MyFunction> board = MyFunction::Shared();
        return board->Player ? board->Player->Position() : board->PlayerPoz->position;
    };
    Vector3 start = captain();
    std::vector<Cell> chosen;
    for (const auto& [at, cell] : GridCellsDict) {
        if ((cell->PozWSwiecie() - start).Length() < distOdPlayera) chosen.push_back(at);
    }
    size_t count = std::min(chosen.size(), maxLiczba);
    for (size_t i = 0; i < count; ++i) {
        // Swaps in a cell from those not yet visited, so none comes up twice and only as many are
        // drawn as needed.
        std::swap(chosen[i], chosen[static_cast<size_t>(Random::Range(static_cast<int>(i), static_cast<int>(chosen.size())))]);
        // The cell may have been broken while the routine waited.
        if (!GridCellsDict.Contains(chosen[i])) continue;
        Vector3 center = tilemap->CellCenter(chosen[i]);
        bool burst = !RozwalKomorke || !Engine::IsPhone() || TryPlayCollapseEffects(center, captain(), Time::Now());
        if (burst && efektNaRz) efektNaRz->RozwalTo(center);
        // Breaks the cell even when its burst is held back.
        if (RozwalKomorke) UsunKomorke(chosen[i], burst);
        // A thousand cells in 3 s make 0.003 s each. With no cells the loop never runs, so nothing
        // is divided by zero.
        co_await Seconds(jakDlugo / static_cast<float>(count));
    }
}
