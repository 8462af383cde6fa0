/*
 * Shows a copy of what is to be placed, with a coloured mark on the cells beneath. Starting a
 * preview clears the last one, makes the copy, gathers its renderers and sizes the mark; each
 * UpdatePostion then moves both and tints them. In PreviewSystem the caller says whether the place
 * is valid, while MyPreviewSystem asks the saved objects and the building itself, and tells the
 * interface through Actions. StopShowingPreview ends either kind.
 */
#include "game/planet/building/PreviewSystem.h"

#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/render/Material.h"
#include "engine/render/SpriteRenderer.h"
#include "game/common/Actions.h"
#include "game/common/IUsun.h"
#include "game/common/OnLayer.h"
#include "game/planet/building/ICanIPlaceThis.h"
#include "game/save/OB_ObiektyZespamowane.h"
#include "game/save/ObiektZapisywalny.h"

DESCRIBE(PreviewSystem, previewOffset, cellSize, callIndicator, PrevieMaterial, PrevieMaterialRed)
DESCRIBE_FROM(MyPreviewSystem, PreviewSystem)

void PreviewSystem::Start() { callIndicator->object->SetActive(false); }

void PreviewSystem::PreapreCursor(Cell size) {
    callIndicator->object->SetActive(true);
    // Cells become world units: a size of 2 by 1 with cells of 3 gives a mark of 6 by 3.
    callIndicator->size = Vector2(static_cast<float>(size.x), static_cast<float>(size.y)) * cellSize;
}

// The mark is placed by its middle, hence half its size is added: one of 6 by 3 at corner (9, 0)
// goes to (12, 1.5). PreapreCursor has to set the size first.
void PreviewSystem::MoveCursor(Vector3 corner) { callIndicator->object->SetPosition(corner + Vector3(callIndicator->size / 2)); }

void PreviewSystem::StartShowingPlacmentPreview(const Ref<Object>& prefab, Cell size) {
    StopShowingPreview();
    previewObject = Copy(prefab, Ref<Object>(object));
    previewObject->name = "PREV_" + prefab->name;
    renderersOfPreviewObject = previewObject->GetAllBelow<Renderer>(true);
    PreapreCursor(size);
}

void PreviewSystem::StartShowingRemovingPreview() {
    PreapreCursor({1, 1});
    Tint(false);
}

// May be called with nothing shown, as both starts of a placement do to get rid of an earlier
// copy.
void PreviewSystem::StopShowingPreview() {
    callIndicator->object->SetActive(false);
    if (previewObject) Destroy(previewObject);
    previewObject = nullptr;
    // The renderers belong to the copy that goes, so Tint must not reach them any more.
    renderersOfPreviewObject.clear();
}

void PreviewSystem::UpdatePostion(Vector3 position, bool validity) {
    if (previewObject) previewObject->SetPosition(position + Vector3(0, 0, previewOffset));
    MoveCursor(position);
    Tint(validity);
}

// Replaces the material of the whole copy, so its templates are told apart by shape alone; the
// mark changes only its colour.
void PreviewSystem::Tint(bool validity) {
    for (const Ref<Renderer>& renderer : renderersOfPreviewObject) {
        if (renderer) renderer->material = validity ? PrevieMaterial : PrevieMaterialRed;
    }
    callIndicator->color = validity ? Color(0.49f, 0.85f, 0.34f) : Color(1, 0.35f, 0.18f);
}

// --- Buildings that know where they may stand

Ref<Object> MyPreviewSystem::Look(const Ref<Object>& prefab, const Ref<Object>& parent) {
    // The copy stays inactive while it is stripped, so that its parts don't start work as a real
    // building would before they are told that they are in a preview.
    Ref<Object> copy = CopyInactive(prefab, parent);
    copy->name = "PREV_" + prefab->name;
    for (const Ref<Renderer>& renderer : copy->GetAllBelow<Renderer>(true)) renderer->object->layer = OnLayer::Drawing;
    for (const Ref<Collider>& collider : copy->GetAllBelow<Collider>(true)) collider->SetEnabled(false);
    // Each part decides what to give up: a Gardener or Sprinkler destroys itself, a cable only
    // stops hooking itself up.
    for (const Ref<IUsun>& busy : copy->GetAllBelow<IUsun>(true)) busy->UsunTenObiektGdyWPrieview();
    return copy;
}

void MyPreviewSystem::StartShowingPlacmentPreview(const Ref<Object>& prefab) {
    StopShowingPreview();
    previewObject = Look(prefab, object->Root());   // it wakes when it has a place
    renderersOfPreviewObject = previewObject->GetAllBelow<Renderer>(true);
    PreapreCursor({1, 1});
}

// Needs all three: no object registered under this name at this place, a part that can judge the
// ground, and its consent. The building is asked last and only if the first two hold. The answer
// is raised on every call, changed or not.
bool MyPreviewSystem::CanIPlace(Vector3 place, const std::string& name) {
    Ref<ICanIPlaceThis> building = previewObject ? previewObject->Get<ICanIPlaceThis>() : nullptr;
    bool free = !so_Zespamowane->SprawdzCZyJuzTakiJest(ObiektZapisywalny::NameDoZapisu(name, place));
    bool can = free && building && building->CanIPlaceThis();
    Actions::CzyMogePostawicObieckt.Raise(can);
    return can;
}

void MyPreviewSystem::UpdatePostion(Vector3 place, const std::string& name) {
    constexpr float Below = 4;   // world units from the preview to its buttons
    if (!previewObject) return;
    previewObject->SetPosition(place + Vector3(0, 0, previewOffset));
    // Here the place is the middle of a cell, but MoveCursor wants the corner: with cells of 3,
    // place (4.5, 4.5) gives corner (3, 3), and the one-cell mark ends up around (4.5, 4.5) again.
    MoveCursor(place - Vector3(cellSize / 2, cellSize / 2));
    Actions::PoruszamObiektemPriev.Raise(previewObject->Position() - Vector3(0, Below));
    // Only after it was moved, since parts such as PrzyczepiaczDoCells look for ground around
    // their position as soon as they are enabled.
    previewObject->SetActive(true);
    Tint(CanIPlace(place, name));
}
