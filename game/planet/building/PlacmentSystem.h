#pragma once

#include <string>
#include <vector>

#include "engine/object/Asset.h"
#include "game/planet/building/PlacingOnGrid.h"

class GridData;
class PreviewSystem;

// Something that takes so many cells.
struct ObjectData {
    std::string Name;
    int ID = 0;
    Cell Size{1, 1};      // cells to the right and up
    Ref<Object> Prefab;   // template
};

class ObjectsDatabaseSO : public Asset {
public:
    std::vector<ObjectData> objectsData;
};

class ObjectPlacer : public Component {
public:
    std::vector<Ref<Object>> placedObjects;   // one that was removed leaves a gap
    int PlaceObject(const Ref<Object>& prefab, Vector3 position);   // its index
    void RemoveObjectAt(int index);
};

// Puts things down by their number so that none lies on another, and takes them away. Buttons of a scene call it; nothing
// here is saved.
class PlacmentSystem : public PlacingOnGrid {
public:
    static inline Ref<PlacmentSystem> Instance;

    Ref<ObjectsDatabaseSO> objectsDatabase;
    Ref<GridData> gridData;                   // what was put down
    Ref<PreviewSystem> previewSystem;
    Ref<ObjectPlacer> objectPlacer;

    void StartPlacment(int ID);
    void StartRemoving();
    void PlaceStructure();                    // or takes away, where the pointer is
    void CancelPlacement() { End(); }

    void OnCreate() { Instance = this; }
};
