/*
 * Makes the cell under its object undiggable and indestructible, and gives it back when the object
 * moves to another cell or is disabled. Hold repeats, so the protection follows the object.
 */
#include "game/planet/building/FirmGround.h"

#include "engine/object/Describe.h"
#include "engine/tiles/Grid.h"
#include "game/planet/making/GeneratorPlanety.h"
#include "game/planet/visit/Place_Manager.h"

DESCRIBE(FirmGround, Hold)

void FirmGround::Hold() {
    const Ref<GeneratorPlanety> ground = Place_Manager::instance ? Place_Manager::instance->generatorPlanety : nullptr;
    if (!ground || !ground->Grid) return;
    const Shared<PlanetCell> now = ground->GridCellsDictionary.Get(ground->Grid->WorldToCell(object->Position()) + Cell(0, -1));
    if (now == below) return;
    Release();
    // A cell that is already firm isn't taken over, so Release can't strip a protection that was
    // set elsewhere.
    if (!now || now->NieRozwalalny) return;   // firm without it
    below = now;
    isRock = below->NieMoznaKopac;
    below->NieRozwalalny = below->NieMoznaKopac = true;
}

void FirmGround::Release() {
    if (below) {
        below->NieRozwalalny = false;
        below->NieMoznaKopac = isRock;
    }
    below = nullptr;
}

void FirmGround::OnDisable() {
    CancelCalls();
    Release();
}
