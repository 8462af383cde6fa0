/*
 * Moves goods from a nearby shelf into the hands of a character who stands still, one piece at
 * each tick of CoSekunde. A tick first settles whether he may take anything, then picks the
 * nearest fitting shelf and sends a piece from it flying to his collector. ToCoNiose has the last
 * word on what fits, and asks back here whether soup is on its way. The same ticks measure how
 * long he has waited in vain, and give a hint.
 */
#include "game/captain/carrying/ZbieraZMagazynu.h"

#include <algorithm>

#include "engine/animation/Feedback.h"
#include "engine/object/Describe.h"
#include "engine/time/Time.h"
#include "game/captain/carrying/TakeZasobyCollector.h"
#include "game/captain/carrying/ToCoNiose.h"
#include "game/captain/needs/CaptainHungerController.h"
#include "game/common/MyFunction.h"
#include "game/common/Values.h"
#include "game/hints/Hints.h"
#include "game/hints/PointerManager.h"
#include "game/items/loot/ZasobyEmiter.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/stores/Pulki.h"
#include "game/ship/stores/ShelfHooks.h"
#include "game/ship/stores/StatekPaliwo.h"

DESCRIBE(ZbieraZMagazynu, ToCoNioseSkr, myFunction, TakeZasobyCollectorSkr, MyVelocity, FedbackNaPRzyjecie, ZbierajRozneRodzaje, CoSekunde)

bool ZbieraZMagazynu::StandsStill() const { return !MyVelocity || MyVelocity->position.Length() <= 2; }   // units/s

// Runs every 0.15 s, after a first wait of 1 s.
void ZbieraZMagazynu::CoSekunde() {
    // With nothing in flight no soup can be coming. This frees him if the flight's callback never
    // ran, or he could take nothing more.
    if (foodPickupPending && ToCoNioseSkr->ZasobyWLocie == 0) foodPickupPending = false;
    if (!StandsStill()) dropped = Zasoby::None;
    const Ref<MyShip_Manager>& ship = MyShip_Manager::instance;
    bool attack = ship && ship->StanStatkuT() == MyShip_Manager::StanStatku::AtakNaStatek;
    if (attack) return TellWhyNotNow();
    // Renewed on every tick without an attack, so the patience in TellWhyNotNow starts with the
    // attack.
    waitsSince = Time::Now();
    if (ToCoNioseSkr->CzyObslugujeAwarieStatku() || !StandsStill()) return void(fullSince = Time::Now());
    // Has to come before the check for full hands, which would otherwise end the tick just when
    // the hint is due.
    TellThatHandsAreFull();
    if (ToCoNioseSkr->CzyJestemPelny()) return;
    WybranyMagazyn = NajblizszyMagazyn();
    if (WybranyMagazyn && !RozpoczynamPobieranieZMagazynu()) WybranyMagazyn = nullptr;
}

// He waits beside goods while the ship is attacked.
void ZbieraZMagazynu::TellWhyNotNow() {
    constexpr float Patience = 1.5f;   // s
    const Ref<OnEnablAddMagazineShelf> shelf = StandsStill() ? NajblizszyMagazyn() : nullptr;
    // Walking, or having no fitting shelf in reach, starts the wait anew.
    if (!shelf) waitsSince = std::max(waitsSince, Time::Now());
    else if (Time::Now() - waitsSince > Patience) Hints::Tell("GoodsWait");
}

// The hungry captain waits beside the soup, or beside fuel that the lander lacks, but carries something else.
void ZbieraZMagazynu::TellThatHandsAreFull() {
    constexpr float Patience = 1;   // s
    const Ref<CaptainHungerController> hunger = object->Get<CaptainHungerController>();
    const Ref<StatekPaliwo>& tank = StatekPaliwo::instance;
    const bool wantsSoup = hunger && hunger->IsHungry() && !hunger->HasBowl();
    // `hunger` is asked for fuel too: a character without a CaptainHungerController has neither
    // wish, and so gets no hint.
    const bool wantsFuel = hunger && tank && !tank->CzyZatankowany() && !ToCoNioseSkr->CzyMamZasob(Zasoby::Fuel);
    const bool beside = !ToCoNioseSkr->items.empty() && std::ranges::any_of(myFunction->ObiektyMagazynShelfs, [&](const Ref<OnEnablAddMagazineShelf>& shelf) {
        if (!shelf || !shelf->PulkaSkrypt || !shelf->PulkaSkrypt->CzyMamTowar()) return false;
        const Zasoby::ItemType goods = shelf->PulkaSkrypt->CoPrzyjmujeNaPulke;
        const bool wanted = (wantsSoup && goods == Zasoby::Zupa) || (wantsFuel && goods == Zasoby::Fuel);
        return wanted && Distance(shelf->object->Position().XY(), object->Position().XY()) < shelf->Dystans;
    });
    // Any tick without a wanted shelf beside him, or with empty hands, sets the wait back to 0, so
    // only an unbroken second counts.
    if (!beside) fullSince = Time::Now();
    if (Time::Now() - fullSince >= Patience) Hints::Tell("HandsFull");
}

Ref<OnEnablAddMagazineShelf> ZbieraZMagazynu::NajblizszyMagazyn() const {
    constexpr float WhereSent = 2.6f;   // world units
    Ref<OnEnablAddMagazineShelf> nearest;
    float best = 0;
    for (const Ref<OnEnablAddMagazineShelf>& shelf : myFunction->ObiektyMagazynShelfs) {
        if (!shelf || !shelf->PulkaSkrypt || !shelf->PulkaSkrypt->CzyMamTowar()) continue;
        const Zasoby::ItemType goods = shelf->PulkaSkrypt->CoPrzyjmujeNaPulke;
        if (goods == Zasoby::Ruda || goods == dropped) continue;   // ore is for building: nobody needs it in his hands
        float distance = Distance(shelf->object->Position().XY(), object->Position().XY());
        // Unless mixed loads are allowed, only more of CoNiose fits; with None, anything does.
        bool same = ZbierajRozneRodzaje || ToCoNioseSkr->CoNiose == Zasoby::None || ToCoNioseSkr->CoNiose == goods;
        const bool sent = PointerManager::instance && PointerManager::instance->IsThisTargetOnTheList(shelf->object);   // he stops where the arrow is
        // An arrow widens the reach to at least 2.6: a shelf 2 away with Dystans 1.5 counts only
        // while the arrow points to it. Of two equally near, the first in the list stays.
        if (distance >= (sent ? std::max(shelf->Dystans, WhereSent) : shelf->Dystans) || !same || (nearest && distance >= best)) continue;
        nearest = shelf;
        best = distance;
    }
    return nearest;
}

// Needs a WybranyMagazyn with goods on it, as NajblizszyMagazyn returns. False means that nothing
// was taken from the shelf.
bool ZbieraZMagazynu::RozpoczynamPobieranieZMagazynu() {
    Pulki& shelf = *WybranyMagazyn->PulkaSkrypt;
    Zasoby::ItemType type = shelf.CoPrzyjmujeNaPulke;
    if (shelf.Zablokowany || !ToCoNioseSkr->CzyMogePrzyjacObiekt(type)) return false;
    // The piece flies from where the shelf's last child is, or from the shelf if it has none. Read
    // before PobieramZasobZPulki, which may change the children.
    int last = shelf.object->ChildCount() - 1;
    Vector3 from = last >= 0 ? shelf.object->Child(last)->Position() : shelf.object->Position();
    // Set only after CzyMogePrzyjacObiekt has agreed, since that refuses everything while soup is
    // pending.
    foodPickupPending = ToCoNioseSkr->IsCaptainFood(type);
    shelf.PobieramZasobZPulki(object, 1, true);
    // He may be gone before the callback runs, hence the checks of `self`.
    ZasobyEmiter::instance->SpamujZasony(from, type, TakeZasobyCollectorSkr->object, SposobPrzenoszenia::Reka, 1, 0.1f, true, {0, 1}, [self = Ref<ZbieraZMagazynu>(this)](int) {
        if (self) self->foodPickupPending = false;
        if (self && self->FedbackNaPRzyjecie) self->FedbackNaPRzyjecie->Play();
    });
    return true;
}
