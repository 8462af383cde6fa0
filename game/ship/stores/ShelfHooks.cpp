/*
 * Small components that enter a shelf in shared lists while they are enabled, and take it out when
 * disabled. They look up their shelf in OnCreate, which has to run before OnEnable. The lists of
 * MyFunction hold the components themselves, since their settings are needed along with the shelf;
 * those of the assortment hold the shelves. SetPolkaCoPrzyjmuje enters nothing and sets a shelf's
 * main type instead.
 */
#include "game/ship/stores/ShelfHooks.h"

#include <algorithm>
#include <cmath>

#include "engine/object/Describe.h"
#include "game/common/MyFunction.h"
#include "game/interiors/Room.h"
#include "game/ship/stores/AsortymentStatkuSO.h"
#include "game/ship/stores/Pulki.h"
#include "game/ship/stores/ZasobyNaStatku.h"

DESCRIBE(OnEnableAddIshelf, Shelf, Dystans, WholeRoom, Beside, InPassing, myFunction)
DESCRIBE(OnEnablAddMagazineShelf, Dystans, Pulka, myFunction)
DESCRIBE(OnEnableAddMagazynToShipAsortyment, asortymentStatkuSo)
DESCRIBE(DodajPolkeDoAsortymentuStatku, AsortymentStatkuSo)
DESCRIBE(SetPolkaCoPrzyjmuje, PulkaTarget, itemType)
DESCRIBE(MagazynWScianie)

template <class T>
static void AddOnce(std::vector<Ref<T>>& list, const Ref<T>& one) {
    // An object without a shelf leaves no empty entry, and enabling again makes no second one.
    if (one && std::find(list.begin(), list.end(), one) == list.end()) list.push_back(one);
}

void OnEnableAddIshelf::OnCreate() { MyIShelf = (Shelf ? Shelf : Ref<Object>(object))->Get<IShelf>(); }
void OnEnableAddIshelf::OnEnable() { AddOnce(myFunction->ObiektyShelf, Ref<OnEnableAddIshelf>(this)); }
void OnEnableAddIshelf::OnDisable() { std::erase(myFunction->ObiektyShelf, Ref<OnEnableAddIshelf>(this)); }

bool OnEnableAddIshelf::Reaches(Vector3 place) const {
    const Ref<Room> room = WholeRoom ? object->GetAbove<Room>() : nullptr;
    // Plain distance decides without WholeRoom, and also when no Room is found above.
    if (!room) return Distance(object->Position(), place) < Dystans;
    // Height doesn't count beside something: with Dystans 2 and Beside at x 5, a place at x 6.5 is
    // reached anywhere in the room, one at x 7.5 isn't.
    return room->Contains(place.XY()) && (!Beside || std::fabs(Beside->Position().x - place.x) < Dystans);
}

void OnEnablAddMagazineShelf::OnCreate() {
    PulkaSkrypt = (Pulka ? Pulka : Ref<Object>(object))->Get<Pulki>();
    MyIShelf = PulkaSkrypt;
}
void OnEnablAddMagazineShelf::OnEnable() {
    AddOnce(myFunction->ObiektyMagazynShelfs, Ref<OnEnablAddMagazineShelf>(this));
    // Told only after the entry above, so that the list already contains this storage during the
    // call.
    if (ZasobyNaStatku::instance) ZasobyNaStatku::instance->NowyMagazyn();
}
void OnEnablAddMagazineShelf::OnDisable() { std::erase(myFunction->ObiektyMagazynShelfs, Ref<OnEnablAddMagazineShelf>(this)); }

void OnEnableAddMagazynToShipAsortyment::OnCreate() { MyIShelf = object->Get<IShelf>(); }
void OnEnableAddMagazynToShipAsortyment::OnEnable() { AddOnce(asortymentStatkuSo->Magazyny, MyIShelf); }
void OnEnableAddMagazynToShipAsortyment::OnDisable() { std::erase(asortymentStatkuSo->Magazyny, MyIShelf); }

void DodajPolkeDoAsortymentuStatku::OnCreate() { Polka = object->Get<Pulki>(); }
void DodajPolkeDoAsortymentuStatku::OnEnable() { AddOnce(AsortymentStatkuSo->PolkiDoUzupelniania, Ref<IShelf>(Polka)); }
void DodajPolkeDoAsortymentuStatku::OnDisable() { std::erase(AsortymentStatkuSo->PolkiDoUzupelniania, Ref<IShelf>(Polka)); }

// Changes what the shelf takes from now on; goods already lying there keep their look.
void SetPolkaCoPrzyjmuje::OnEnable() { PulkaTarget->CoPrzyjmujeNaPulke = itemType; }
