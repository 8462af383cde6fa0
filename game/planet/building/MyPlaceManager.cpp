/*
 * Lets the player choose a cell for a building and puts it there for good. StartPlacment hides the
 * background and begins a MyPlacmentState, which passes each new cell to the preview;
 * PlaceStructure has that state check the cell and build through MyObjectPlacer, then ends the
 * placement. The preview and the placed building use the same cell centre, so it stands where it
 * was shown. A placement in progress has to be stopped before another begins, which StartPlacment
 * does itself.
 */
#include "game/planet/building/MyPlaceManager.h"

#include <algorithm>
#include <stdexcept>

#include "engine/animation/Tween.h"
#include "engine/object/Describe.h"
#include "engine/tiles/Grid.h"
#include "game/common/Actions.h"
#include "game/common/AudioEvent_.h"
#include "game/common/Values.h"
#include "game/planet/grid/GridManager.h"
#include "game/planet/building/I_OnOsadzony.h"
#include "game/planet/building/PreviewSystem.h"
#include "game/planet/building/SO_BazaPrefabow.h"
#include "game/planet/terrain/SpamPozNaPlanecie.h"
#include "game/save/Dane_Miejsca_Manager.h"
#include "game/save/OB_ObiektyZespamowane.h"

DESCRIBE(MyObjectPlacer)
DESCRIBE_FROM(MyPlaceManager, PlacingOnGrid, So_BazaPrefabow, previewSystem, objectPlacer, PlaceSound, Pointer, ObiektyWizualneDoWylaczeniaTakieJakTlo,
              StartPlacment, PlaceStructure, CancelPlacement)

Ref<Object> MyObjectPlacer::PlaceObject(const Ref<Object>& prefab, const std::string& name, Vector3 position, const Ref<OB_ObiektyZespamowane>& registry) {
    Ref<Object> placed = registry->Place(prefab, name, position, {}, object);
    if (!placed) return nullptr;
    placedObjects.push_back(placed);
    // The parts are told before Grow shrinks the object, so they still see it at full size.
    for (const Ref<I_OnOsadzony>& part : placed->GetAll<I_OnOsadzony>()) part->OnOsadzony();
    StartRoutine(Grow(placed));
    return placed;
}

Routine MyObjectPlacer::Grow(Ref<Object> placed) {
    constexpr float GrowingTime = 1.7f;   // s
    co_await NextFrame();   // its parts begin at full size: a tree sprouts there, a bed notes its place
    if (!placed) co_return;
    const Vector3 size = placed->LocalScale();
    placed->SetLocalScale(0);
    Tweens::Scale(placed, size, GrowingTime).SetEase(Ease::OutElastic);
}

// The entry is emptied, not erased, so that the indices of the others stay valid. An index past
// the end is ignored.
void MyObjectPlacer::RemoveObjectAt(size_t index) {
    if (index >= placedObjects.size()) return;
    if (placedObjects[index]) Destroy(placedObjects[index]);
    placedObjects[index] = nullptr;
}

namespace {

class MyPlacmentState : public IBuildingState {
public:
    MyPlacmentState(const MyPlaceManager& manager, const std::string& name, Ref<OB_ObiektyZespamowane> registry)
        : grid(manager.grid), preview(manager.previewSystem), placer(manager.objectPlacer), registry(registry), SelectedPrefab(manager.So_BazaPrefabow->GetPrefabName(name)) {
        // An unknown name throws before the preview is touched.
        if (SelectedPrefab.empty()) throw std::runtime_error("nie ma takiego PrefabName " + name + " w bazie danych " + manager.So_BazaPrefabow->name);
        prefab = manager.So_BazaPrefabow->GetPrefab(SelectedPrefab);
        preview->so_Zespamowane = registry;
        preview->StartShowingPlacmentPreview(prefab);
    }

    void EndState() override { preview->StopShowingPreview(); }
    void UpdateState(Cell cell) override { preview->UpdatePostion(PlaceIn(cell), SelectedPrefab); }
    bool CheckCanIPlaceStructure(Cell cell) override { return preview->CanIPlace(PlaceIn(cell), SelectedPrefab); }

    Ref<Object> OnAction(Cell cell, bool CheckCanIPlace) override {
        if (CheckCanIPlace && !CheckCanIPlaceStructure(cell)) return nullptr;
        Ref<Object> built = placer->PlaceObject(prefab, SelectedPrefab, PlaceIn(cell), registry);
        // Raised only once the building stands, and with the prefab's name from the database;
        // ManagerRozbudowy compares that name with its site's item.
        if (built) Actions::NowaBudowalaPostawiona.Raise(SelectedPrefab);
        return built;
    }

private:
    // The middle of the cell, like that of plants. Saved names tell this place.
    Vector3 PlaceIn(Cell cell) const { return grid->grid->CellCenter(cell); }

    Ref<GridManager> grid;
    Ref<MyPreviewSystem> preview;
    Ref<MyObjectPlacer> placer;
    Ref<OB_ObiektyZespamowane> registry;
    std::string SelectedPrefab;
    Ref<Object> prefab;
};

}

void MyPlaceManager::StartPlacment(const std::string& PrefabName) {
    StopPlacement();
    PrzygotujWizual();
    Begin(std::make_unique<MyPlacmentState>(*this, PrefabName, Dane_Miejsca_Manager::instance->OB_ObiektyZaspamowanyScrOBj));
    Actions::KameraPostProcessing.Raise(true);
}

void MyPlaceManager::PrzygotujWizual() {
    for (const Ref<Object>& one : ObiektyWizualneDoWylaczeniaTakieJakTlo) one->SetActive(false);
}

void MyPlaceManager::WylaczWizual() {
    for (const Ref<Object>& one : ObiektyWizualneDoWylaczeniaTakieJakTlo) one->SetActive(true);
}

void MyPlaceManager::StopPlacement() {
    // Runs even if nothing is being placed, so the background comes back in either case; the
    // camera effect is only switched off if a placement was running.
    WylaczWizual();
    if (!Placing()) return;
    End();
    Actions::KameraPostProcessing.Raise(false);
}

// The placement ends whether or not the building could be put down, so after a refusal
// StartPlacment is needed again.
Ref<Object> MyPlaceManager::PlaceStructure(bool CheckCanIPlace) {
    Ref<Object> built = Placing() ? _buildingState->OnAction(PointedCell(), CheckCanIPlace) : nullptr;
    if (built && PlaceSound) PlaceSound->Play(4, 1);
    StopPlacement();
    return built;
}

// Tries the free spots from near to far, measured from where the pointer was at first. The pointer
// object and PozPointer move together, because PointedCell reads only the latter, and Update
// brings the preview to the new cell before it is asked whether it fits.
void MyPlaceManager::StepAside() {
    const Vector3 here = Pointer->Position();
    std::vector<Vector3> spots = *SpamPozNaPlanecie::instance->DostepnePozycje_NAD_Powierzchnia();
    std::ranges::sort(spots, {}, [here](Vector3 spot) { return Distance(spot, here); });
    spots.push_back(here);   // if it fits nowhere
    for (const Vector3 spot : spots) {
        Pointer->SetPosition(spot);
        PozPointer->position = spot;
        Update();
        if (CanIPlaceStructure()) return;
    }
}
