/*
 * Puts a thrown-in item on the first storage of its main type with room for one more, or hands it
 * to the chest. While active, the bin stands in two shared lists, one of components and one of
 * objects, and OnDisable takes it out of both.
 */
#include "game/ship/stores/Kosz.h"

#include <algorithm>

#include "engine/object/Describe.h"
#include "game/common/MyFunction.h"
#include "game/ship/stores/AsortymentStatkuSO.h"
#include "game/ship/stores/Pulki.h"
#include "game/ship/stores/ZasobyNaStatku.h"

DESCRIBE(Kosz, myFunction, asortymentStatkuSo)

void Kosz::OnEnable() {
    // Looks first, so that enabling a bin already listed does not enter it twice.
    if (std::find(myFunction->ObiektyKosz.begin(), myFunction->ObiektyKosz.end(), Ref<Kosz>(this)) == myFunction->ObiektyKosz.end()) myFunction->ObiektyKosz.push_back(this);
    auto& bins = asortymentStatkuSo->Kosze;
    if (std::find(bins.begin(), bins.end(), Ref<Object>(object)) == bins.end()) bins.emplace_back(object);
}

void Kosz::OnDisable() {
    std::erase(myFunction->ObiektyKosz, Ref<Kosz>(this));
    std::erase(asortymentStatkuSo->Kosze, Ref<Object>(object));
}

void Kosz::Przyjmij(Zasoby::ItemType itemT) {
    for (const Ref<IShelf>& shelf : asortymentStatkuSo->Magazyny) {
        if (!shelf || shelf->itemType() != itemT || !shelf->CzyMogePrzyjacZasob(itemT)) continue;
        // This call adds without asking, so the check for room above must come first.
        shelf->AddPrzedmiotOdrazu(1);
        Ref<Pulki> storage = shelf->GetTransform()->Get<Pulki>();   // a tray is filled, but is no stock
        if (storage && storage->MagazynNaStatku && ZasobyNaStatku::instance) ZasobyNaStatku::instance->DodajeZasobyDoMagazynow(itemT, 1);
        return;
    }
    // Reached only when no storage of this type has room.
    ZasobyNaStatku::Przechowaj(itemT, 1);
}
