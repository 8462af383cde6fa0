/*
 * Trigger contacts of the hero switch `inside`, and `Update` turns that into a time that fills or
 * drains and scales the light. When the time is full, the hero leaves, once per enabling.
 */
#include "game/places/PlaceGate.h"

#include "engine/object/Describe.h"
#include "engine/physics/Contact.h"
#include "engine/time/Time.h"
#include "game/captain/carrying/ToCoCiagnieNaLinie.h"
#include "game/common/MyFunction.h"
#include "game/flow/GameMenager.h"
#include "game/hints/PointerManager.h"

DESCRIBE(PlaceGate, seconds, light, entered, left)

static bool IsHero(const Contact& contact) {
    Ref<Object> hero = MyFunction::Shared()->Player;
    return hero && contact.object && contact.object->IsBelow(*hero);
}

void PlaceGate::OnEnable() {
    // Taken just once, because `Update` shrinks the light and a later enabling would read the
    // shrunken size.
    if (light && fullSize == Vector3()) fullSize = light->LocalScale();
    stayed = 0;
    inside = gone = false;
}

void PlaceGate::Start() {
    const Ref<PointerManager>& pointers = PointerManager::instance;
    if (pointers) pointers->AddPointer(object, pointers->ShipArrow, true, true, false, 0.06f, false, true);
}

void PlaceGate::OnTriggerBegin(const Contact& contact) {
    if (!IsHero(contact) || inside) return;
    inside = true;
    entered.Raise();
}

void PlaceGate::OnTriggerEnd(const Contact& contact) {
    if (!IsHero(contact) || !inside) return;
    inside = false;
    left.Raise();
}

void PlaceGate::Update() {
    // It drains twice as fast as it fills: 0.6 seconds of standing are gone after 0.3 outside.
    stayed = Clamp(stayed + (inside ? Time::Delta() : -2 * Time::Delta()), 0, seconds);
    if (light) light->SetLocalScale(fullSize * (stayed / seconds));
    if (stayed >= seconds && !gone) Leave();
}

void PlaceGate::Leave() {
    gone = true;
    ToCoCiagnieNaLinie::WszyscyOddaja();
    GameMenager::instance->BtnKoniecGryPoSukcesie();
}
