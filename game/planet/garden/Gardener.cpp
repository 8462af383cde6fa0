/*
 * Does one round of garden work at each timed call: it collects a single ripe fruit in reach or,
 * if there is none, focuses every bed in reach. What is delivered to it goes straight into the
 * ship's stock.
 */
#include "game/planet/garden/Gardener.h"

#include "engine/object/Describe.h"
#include "engine/object/Object.h"
#include "game/planet/garden/Grzadka.h"
#include "game/planet/garden/Owoc.h"
#include "game/ship/stores/ZasobyNaStatku.h"

DESCRIBE(Gardener, Reach, Work)

void Gardener::Work() {
    auto inReach = [this](const Component& one) { return Distance(one.object->Position(), object->Position()) < Reach; };
    for (const Ref<Owoc>& fruit : FindAll<Owoc>()) {
        // Returning here limits a call to one fruit and puts sowing off until no fruit with a
        // Roslina is left in reach.
        if (fruit->Roslina && inReach(*fruit)) return fruit->Collect(object, {});
    }
    for (const Ref<Grzadka>& bed : FindAll<Grzadka>()) {
        if (inReach(*bed)) bed->OnFocused(object);
    }
}

void Gardener::TakeZasoby(int ilosc, Zasoby::ItemType typ, ::SposobPrzenoszenia) { ZasobyNaStatku::Przechowaj(typ, ilosc); }
void Gardener::UsunTenObiektGdyWPrieview() { Destroy(Ref<Component>(this)); }
