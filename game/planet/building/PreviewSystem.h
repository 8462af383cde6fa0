#pragma once

#include <vector>

#include "engine/object/Component.h"
#include "engine/object/Object.h"

class Material;
class OB_ObiektyZespamowane;
class Renderer;
class SpriteRenderer;

// Shows what would be put down where: a see-through copy, green where it may stand and red where not, and a mark on the
// cells below it.
class PreviewSystem : public Component {
public:
    float previewOffset = 0.1f;              // world units behind the rest
    float cellSize = 3;                      // world units
    Ref<SpriteRenderer> callIndicator;       // the mark
    Ref<Material> PrevieMaterial, PrevieMaterialRed;

    void StartShowingPlacmentPreview(const Ref<Object>& prefab, Cell size);
    void StartShowingRemovingPreview();      // the mark alone
    void StopShowingPreview();
    void UpdatePostion(Vector3 position, bool validity);   // a cell's corner

    void Start();

protected:
    void PreapreCursor(Cell size);
    void MoveCursor(Vector3 corner);
    void Tint(bool validity);
    Ref<Object> previewObject;
    std::vector<Ref<Renderer>> renderersOfPreviewObject;
};

// The same for buildings that know themselves where they may stand.
class MyPreviewSystem : public PreviewSystem {
public:
    // A copy that is only looked at, not yet switched on.
    static Ref<Object> Look(const Ref<Object>& prefab, const Ref<Object>& parent);
    Ref<OB_ObiektyZespamowane> so_Zespamowane;   // where the building will be registered

    void StartShowingPlacmentPreview(const Ref<Object>& prefab);
    void UpdatePostion(Vector3 place, const std::string& name);   // place: where the building will stand
    bool CanIPlace(Vector3 place, const std::string& name);
};
