/*
 * Small components that tie placed objects to the shop. Some feed it: shelves enlist in the till's
 * assortment, supply shelves draw on the ship's stock, and Famous raises the shared tip. Others
 * listen to the till's events and switch objects on or off. What a component adds or subscribes
 * to, it takes back when it is disabled or destroyed.
 */
#include "game/planet/shop/ShopParts.h"

#include "engine/data/Log.h"
#include "engine/object/Describe.h"
#include "engine/object/Object.h"
#include "game/common/Actions.h"
#include "game/common/MyFunction.h"
#include "game/interaction/Boards.h"
#include "game/items/loot/ZasobyEmiter.h"
#include "game/planet/shop/AsortymentSklepu.h"
#include "game/planet/shop/KasaSklepu.h"
#include "game/ship/stores/Pulki.h"
#include "game/ship/stores/ShelfHooks.h"
#include "game/ship/stores/ZasobyNaStatku.h"

DESCRIBE(PulkaSklepowa, pulki)
DESCRIBE(PolkaZeStatku, pulki, Bring)
DESCRIBE(Famous, AsortymentSklepu, Tip)
DESCRIBE(JesliSklepCzynny, JesliCzynnyWlacz, WylaczJesliCzynny)
DESCRIBE(IfNoPower, ObjToEnable)

// --- A shelf

void PulkaSklepowa::Register() {
    if (!pulki) return;
    // Not final: when a till starts, it calls Register on the shelves it finds.
    if (!KasaSklepu::instance) return Log::Message("Nie ma KasaSklepu.instance", this);
    KasaSklepu::instance->asortymentSklepu->AddPulkeSklepowoa(pulki, pulki->object);
}

void PulkaSklepowa::UsunTenObiektGdyWPrieview() { Destroy(Ref<Component>(this)); }

void PulkaSklepowa::OnDestroy() {
    // Uses the same object as Register did, since UsunPulke finds the pair by it. The till may
    // have gone first.
    if (KasaSklepu::instance && pulki) KasaSklepu::instance->asortymentSklepu->UsunPulke(pulki->object);
}

// --- Supplies

void PolkaZeStatku::OnEnable() {
    constexpr float Step = 0.4f;   // s from one to the next
    CallLater("Bring", Step, Step);
}

void PolkaZeStatku::Bring() {
    constexpr float Reach = 2.4f;   // world units
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    const Ref<ZasobyNaStatku>& stock = ZasobyNaStatku::instance;
    const Zasoby::ItemType type = pulki->CoPrzyjmujeNaPulke;
    // Distance is measured in the XY plane, so depth doesn't count. A captain who runs past
    // triggers nothing.
    if (!captain || !captain->Active() || Distance(captain->Position().XY(), object->Position().XY()) > Reach || UsedByStaying::CaptainRuns()) return;
    // Room and stock are both checked before anything is taken, so no piece leaves the stock for a
    // full shelf.
    if (!pulki->CzyMogePrzyjacZasob(type) || !stock || !stock->CzyMamToWZasobach(type, 1)) return;
    stock->PobierzZasoby(type, 1);
    pulki->WyslamPrzedmiotDoCiebie();
    ZasobyEmiter::instance->SpamujZasony(captain->Position(), type, pulki->object, SposobPrzenoszenia::Niewidoczny, 1, 0.06f, true, {0, 1});
}

// --- Fame

void Famous::OnEnable() { AsortymentSklepu->Tip += Tip; }
// Takes off what OnEnable added, so several add up: two with 3 coins make 6, and 3 remain when one
// goes. Tip must therefore not change while it is enabled.
void Famous::OnDisable() { AsortymentSklepu->Tip -= Tip; }
void Famous::UsunTenObiektGdyWPrieview() { Destroy(Ref<Component>(this)); }

// --- Open or closed

void JesliSklepCzynny::OnEnable() {
    Actions::CzySklepJestCzynny.Add(this, &JesliSklepCzynny::CzySklepJestCzynny);
    // The event tells only of later announcements, so the present state is fetched here. Without a
    // till the shop counts as closed.
    CzySklepJestCzynny(KasaSklepu::instance && KasaSklepu::instance->SklepCzynny());
}
void JesliSklepCzynny::OnDisable() { Actions::CzySklepJestCzynny.Remove(this, &JesliSklepCzynny::CzySklepJestCzynny); }

void JesliSklepCzynny::CzySklepJestCzynny(bool czyCzynny) {
    for (const Ref<Object>& thing : JesliCzynnyWlacz) thing->SetActive(czyCzynny);
    for (const Ref<Object>& thing : WylaczJesliCzynny) thing->SetActive(!czyCzynny);
}

// --- No power

void IfNoPower::OnEnable() { Actions::ShowNoPower.Add(this, &IfNoPower::ShowNoPower); }
void IfNoPower::OnDisable() { Actions::ShowNoPower.Remove(this, &IfNoPower::ShowNoPower); }
// Only switches it on; returning power doesn't hide it from here.
void IfNoPower::ShowNoPower() { ObjToEnable->SetActive(true); }
