/*
 * Each frame the icons that can be chosen in the selected area get a button laid over them.
 * Buttons are made when one is lacking and reused from then on. A button knows its index alone,
 * and the icon behind that index is renewed each frame, so a press acts on what lies there now.
 * Last, something is selected if keys are in use and nothing is.
 */
#include "game/map/MapStops.h"

#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "engine/ui/EventSystem.h"
#include "game/map/Gen_Mapy_Swiata.h"
#include "game/map/Iko_NaMapie.h"
#include "game/map/UI_Space.h"
#include "game/map/route/MapRouteChoiceController.h"
#include "game/places/Dane_O_Miejscu.h"

DESCRIBE(MapStops, map, stop, entrances)

void MapStops::LateUpdate() {
    const Ref<Camera> camera = Camera::Main();
    const Gen_Mapy_Swiata::ObszarComp* area = map->Area(map->WybranyObszar);
    if (!camera || !area) return;
    size_t used = 0;
    for (const Shared<Dane_O_Miejscu>& place : area->AllPlaces()) {
        const Ref<Iko_NaMapie>& icon = place->ZespIkonkaNaMapie;
        if (!icon || !icon->object->Active() || !icon->Sprite || !icon->SelectableVisual() || UI_Space::instance->ActsByItself()) continue;
        if (used == stops.size()) {
            Ref<Object> made = Copy(stop, object);
            // The index is caught, not the icon: the button keeps its place in the list while the
            // icons behind it change.
            made->Get<Button>()->clicked.Add(this, [this, used] { Pressed(used); });
            stops.push_back({made->Get<RectTransform>(), nullptr});
        }
        Stop& one = stops[used++];
        one.icon = icon;
        const Bounds area = icon->PictureAndNumber();
        const Vector2 low = camera->WorldToScreen(area.Min()).XY(), high = camera->WorldToScreen(area.Max()).XY();
        // Pixels divided by the canvas's scale give its own units: 200 pixels at a scale of 2 are
        // 100. The floor of 0.01 keeps a scale of zero from dividing.
        one.button->SetSize((high - low) / std::max(object->GetAbove<Canvas>(true)->ScaleFactor(), 0.01f));
        one.button->object->SetPosition((low + high) * 0.5f);
        one.button->object->SetActive(true);
    }
    for (; used < stops.size(); ++used) stops[used].button->object->SetActive(false);
    KeepSomethingSelected();
}

void MapStops::KeepSomethingSelected() const {
    const Ref<EventSystem> events = EventSystem::Current();
    if (!events || !EventSystem::KeysInUse() || events->Selected() || UI_Space::instance->ActsByItself()) return;
    for (const Ref<Control>& one : entrances) {
        if (EventSystem::Reachable(*one)) return events->Select(one->object);
    }
    for (const Stop& one : stops) {
        if (one.button->object->Active()) return events->Select(one.button->object);
    }
}

void MapStops::Pressed(size_t index) {
    const Ref<Iko_NaMapie>& icon = stops[index].icon;
    if (!icon) return;
    if (icon->SelectionEnlarged()) return UI_Space::instance->BtnGoToPlanet();
    // Whether the choice took shows in the icon's growth, which is why that is asked again below.
    map->SelectDestinationFromInput(icon->object);
    const Ref<Control>& fly = entrances.front();
    if (icon->SelectionEnlarged() && EventSystem::Reachable(*fly)) fly->Select();   // that is what the next press does
}
