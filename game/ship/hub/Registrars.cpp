/*
 * Keeps shared lists in step with the objects that belong in them. Objects to be hidden are
 * entered when enabled and leave only when destroyed, while a machine leaves its list whenever it
 * is disabled. The last component has no list and plays one effect when a device is taken and
 * another when it is left.
 */
#include "game/ship/hub/Registrars.h"

#include <algorithm>

#include "engine/animation/Feedback.h"
#include "engine/object/Describe.h"
#include "game/common/MyFunction.h"
#include "game/ship/machines/IMaszyna.h"
#include "game/ship/stores/AsortymentStatkuSO.h"

DESCRIBE(OnEnablAddToRzToHideWhenBudowanie, myFunction)
DESCRIBE(OnEnableAddToRzeczyDoWylGdyEfektPrzejscia, myFunction)
DESCRIBE(OnEnableAdddIMaszynaToList, jakaCzesciaJestem, asortyment)
DESCRIBE(OnTurnOnFeedback, OnWlaczony, OnWylaczony)

static void Enter(std::vector<Ref<Object>>& list, Object* object) {
    // Dead entries are swept out first. The check for duplicates is needed because an object
    // enabled again is still listed.
    std::erase_if(list, [](const Ref<Object>& one) { return !one; });
    if (std::ranges::count(list, Ref<Object>(object)) == 0) list.emplace_back(object);
}

void OnEnablAddToRzToHideWhenBudowanie::OnEnable() { Enter(myFunction->RzeczyToHideKiedyWTrakcieBudowania, object); }
// Not done on disabling, so an object that was switched off can still be found through the list.
void OnEnablAddToRzToHideWhenBudowanie::OnDestroy() { std::erase(myFunction->RzeczyToHideKiedyWTrakcieBudowania, Ref<Object>(object)); }

void OnEnableAddToRzeczyDoWylGdyEfektPrzejscia::OnEnable() { Enter(myFunction->RzeczyDoWylaczniaGdyEfektPrzejscia, object); }
void OnEnableAddToRzeczyDoWylGdyEfektPrzejscia::OnDestroy() { std::erase(myFunction->RzeczyDoWylaczniaGdyEfektPrzejscia, Ref<Object>(object)); }

// --- Machines

std::vector<Ref<IMaszyna>>* OnEnableAdddIMaszynaToList::Machines() const {
    using enum ShipRooms::RodzajCzesciStatku;
    if (jakaCzesciaJestem == PotatoGreenhouse) return &asortyment->GreenHousePotetoList;
    if (jakaCzesciaJestem == BoilRoom) return &asortyment->BoilRoomListPolki;
    return nullptr;
}

// Must run before OnEnable, which puts this reference into the list.
void OnEnableAdddIMaszynaToList::OnCreate() { MyIMaszyna = object->Get<IMaszyna>(); }

void OnEnableAdddIMaszynaToList::OnEnable() {
    if (std::vector<Ref<IMaszyna>>* machines = Machines()) machines->push_back(MyIMaszyna);
}

void OnEnableAdddIMaszynaToList::OnDisable() {
    std::vector<Ref<IMaszyna>>* machines = Machines();
    if (!machines) return;
    // Takes out one entry, matching the one that OnEnable added.
    auto mine = std::ranges::find(*machines, MyIMaszyna);
    if (mine != machines->end()) machines->erase(mine);
}

// --- Devices in use

void OnTurnOnFeedback::TurnOn() {
    if (OnWlaczony) OnWlaczony->Play();
}
void OnTurnOnFeedback::TurnOff() {
    if (OnWylaczony) OnWylaczony->Play();
}
