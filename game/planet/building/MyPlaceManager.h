#pragma once

#include <string>
#include <vector>

#include "game/planet/building/PlacingOnGrid.h"

class AudioEvent_;
class MyPreviewSystem;
class OB_ObiektyZespamowane;
class SO_BazaPrefabow;

// Puts buildings down for good.
class MyObjectPlacer : public Component {
public:
    std::vector<Ref<Object>> placedObjects;   // one that was removed leaves a gap

    // Registered, told that it stands, and growing. None when one of its kind stands there.
    Ref<Object> PlaceObject(const Ref<Object>& prefab, const std::string& name, Vector3 position, const Ref<OB_ObiektyZespamowane>& registry);
    void RemoveObjectAt(size_t index);

private:
    Routine Grow(Ref<Object> placed);
};

// Lets the player put down a building of the place he is at: its picture follows the pointer from cell to cell.
class MyPlaceManager : public PlacingOnGrid {
public:
    static inline Ref<MyPlaceManager> Instance;

    Ref<SO_BazaPrefabow> So_BazaPrefabow;
    Ref<MyPreviewSystem> previewSystem;
    Ref<MyObjectPlacer> objectPlacer;
    Ref<AudioEvent_> PlaceSound;
    Ref<Object> Pointer;
    std::vector<Ref<Object>> ObiektyWizualneDoWylaczeniaTakieJakTlo;   // the background, hidden meanwhile

    void StartPlacment(const std::string& PrefabName);
    Ref<Object> PlaceStructure(bool CheckCanIPlace);   // where the pointer is; none: it may not stand there
    void CancelPlacement() { StopPlacement(); }
    void StepAside();                                  // the pointer goes to the nearest place where it fits

    void OnCreate() { Instance = this; }

private:
    void StopPlacement();
    void PrzygotujWizual();
    void WylaczWizual();
};
