/*
 * Lets objects in the ground react to digging, by listening to the cell events in Actions while
 * they are enabled. One kind compares the cell of each event with its own and may react many
 * times. The other looks at all its cells whenever any cell breaks, and reacts a single time.
 */
#include "game/planet/terrain/CellReactions.h"

#include "engine/data/Log.h"
#include "engine/object/Describe.h"
#include "engine/tiles/Grid.h"
#include "game/common/Actions.h"
#include "game/planet/grid/GridManager.h"
#include "game/planet/making/GeneratorPlanety.h"
#include "game/planet/terrain/TilemapControl.h"

DESCRIBE(NaCeilIsOdsloniety, OnOdsloniecie)
DESCRIBE(NaCeliDestrukcja, SetOnEnableSwojaPozycjeNaGridzie, PozKtoraZajmuje, MyPozNaGridziePivot, CzyAktywowany, On_Gotowy, SprawdzCzyCalkiemOdsloniety)

void NaCeilIsOdsloniety::OnEnable() {
    Actions::CellIsDestroy.Add(this, &NaCeilIsOdsloniety::CellIsOdslonieta);
    Actions::CellIsOdslonieta.Add(this, &NaCeilIsOdsloniety::CellIsOdslonieta);
}
void NaCeilIsOdsloniety::OnDisable() {
    Actions::CellIsDestroy.Remove(this, &NaCeilIsOdsloniety::CellIsOdslonieta);
    Actions::CellIsOdslonieta.Remove(this, &NaCeilIsOdsloniety::CellIsOdslonieta);
}

void NaCeilIsOdsloniety::CellIsOdslonieta(Cell cell) {
    // The events tell of any cell on the planet. Its own is worked out anew each time, so it stays
    // right when the object moves.
    if (MyGlobalGrid::Instance && MyGlobalGrid::Instance->grid->WorldToCell(object->Position()) == cell) OnOdsloniecie.Raise();
}

void NaCeliDestrukcja::OnEnable() {
    Actions::CellIsDestroy.Add(this, &NaCeliDestrukcja::SprawdzCzyCalkiemOdsloniety);
    if (SetOnEnableSwojaPozycjeNaGridzie) {
        if (!MyGlobalGrid::Instance) return Log::Message("Brak GlobalGrid", object);
        Cell own = MyGlobalGrid::Instance->grid->WorldToCell(object->Position());
        MyPozNaGridziePivot = {own};
        // The authored cells are offsets: with its own cell at (4, 2), an offset of (1, 0) gives
        // (5, 2).
        for (Cell beside : PozKtoraZajmuje) MyPozNaGridziePivot.push_back(own + beside);
    }
    // Its cells may be free from the start, and then no event would tell of it.
    CallLater("SprawdzCzyCalkiemOdsloniety", 0.1f);
}
void NaCeliDestrukcja::OnDisable() { Actions::CellIsDestroy.Remove(this, &NaCeliDestrukcja::SprawdzCzyCalkiemOdsloniety); }

void NaCeliDestrukcja::SprawdzCzyCalkiemOdsloniety() {
    Ref<GeneratorPlanety> ground = GeneratorPlanety::instance;
    if (CzyAktywowany || !ground) return;
    for (Cell cell : MyPozNaGridziePivot) {
        // A single cell with earth left is enough to wait on; stone isn't looked at.
        if (ground->TmapContrZiemia->GridCellsDict.Contains(cell)) return;
    }
    // Set before the event, so that digging done in answer to it can't raise it a second time.
    CzyAktywowany = true;
    On_Gotowy.Raise();
}
