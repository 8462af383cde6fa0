/*
 * Turns touches on the map into a chosen destination. A touch is offered first to the mining
 * planet, then to an open route choice. If neither takes it, the crosshair's picture comes on and
 * the map icon under the finger goes to Gen_Mapy_Swiata as the selection. The handlers are
 * registered between OnEnable and OnDisable.
 */
#include "game/map/Celownik_Input.h"

#include <array>

#include "engine/input/Gestures.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/time/Time.h"
#include "game/common/MyFunction.h"
#include "game/map/Gen_Mapy_Swiata.h"
#include "game/map/Iko_NaMapie.h"
#include "game/map/UI_Space.h"
#include "game/map/route/MapRouteChoiceController.h"
#include "game/planet/visit/MiningPlanet.h"

DESCRIBE(Celownik_Input, GenMapySwiata, Seed, GrafikaKont)

void Celownik_Input::OnEnable() {
    Gestures::touchStarted.Add(this, &Celownik_Input::TouchStarted);
    Gestures::touchHeld.Add(this, &Celownik_Input::TouchHeld);
    Gestures::touchEnded.Add(this, &Celownik_Input::TouchEnded);
}

void Celownik_Input::OnDisable() {
    Gestures::touchStarted.Remove(this, &Celownik_Input::TouchStarted);
    Gestures::touchHeld.Remove(this, &Celownik_Input::TouchHeld);
    Gestures::touchEnded.Remove(this, &Celownik_Input::TouchEnded);
    // A touch that ends after this is no longer reported here, so the picture would stay on
    // without this call.
    Hide();
}

void Celownik_Input::TouchStarted(const Gesture& touch) {
    const Ref<Camera> camera = Camera::Main();
    if (touch.overInterface || !camera || UI_Space::instance->ActsByItself()) return;
    if (MiningPlanet::TrySelectAtScreenPosition(*GenMapySwiata, *camera, touch.position)) return;
    if (GenMapySwiata->RouteChoice->IsChoosing()) {
        GenMapySwiata->RouteChoice->TryPreviewAtScreenPosition(*camera, touch.position);
        return;
    }
    if (GrafikaKont) GrafikaKont->SetActive(true);
    ChooseAt(camera->ScreenToPlane(touch.position).XY(), true);
}

// Developers drag it over the map.
void Celownik_Input::TouchHeld(const Gesture& touch) {
    if (!MyFunction::Shared()->DebugMode || GenMapySwiata->RouteChoice->IsChoosing() || touch.overInterface) return;
    constexpr float Farthest = 10;   // world units
    // The swipe is scaled by Seed and the frame's time, then held within 10 units: from 9.9, a
    // step of 0.3 ends at 10.
    const Vector3 at = object->LocalPosition() + Vector3(touch.swipe * (Seed * Time::Delta()));
    object->SetLocalPosition({Clamp(at.x, -Farthest, Farthest), Clamp(at.y, -Farthest, Farthest), at.z});
    ChooseAt(object->Position().XY(), false);
}

void Celownik_Input::ChooseAt(Vector2 world, bool goThere) {
    std::array<Ref<Collider>, 8> found;
    const int count = Physics::OverlapPoint(world, {}, found);
    // The first collider that carries an Iko_NaMapie wins. With none, crosshair and selection stay
    // as they were.
    for (int i = 0; i < count; ++i) {
        const Ref<Object> icon = found[static_cast<size_t>(i)]->object;
        if (!icon->Get<Iko_NaMapie>()) continue;
        // Skipped while dragging, or the crosshair would snap to each icon it crossed.
        if (goThere) object->SetPosition(icon->Position());
        GenMapySwiata->SelectDestinationFromInput(icon);
        return;
    }
}

void Celownik_Input::Hide() {
    if (GrafikaKont) GrafikaKont->SetActive(false);
}
