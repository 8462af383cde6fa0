/*
 * Pours water from the ship's stock onto a plant, drop by drop. Wolaj sets the demand, OnFocused
 * starts a timer, and each Podlewanie takes one unit from the stock and sends it off; on arrival
 * TakeZasoby hands it to the plant. Two counters keep apart what is still to be poured and what is
 * in the air. A Sprinkler uses the same path by focusing thirsty plants itself.
 */
#include "game/planet/garden/ChceWodyWzywacz.h"

#include <algorithm>

#include "engine/object/Describe.h"
#include "engine/object/Object.h"
#include "game/items/loot/ZasobyEmiter.h"
#include "game/planet/garden/Roslina.h"
#include "game/ship/stores/ZasobyNaStatku.h"

DESCRIBE(ChceWodyWzywacz, RoslinaZesp, WlaczGdyNieMaWody, Podlewanie)
DESCRIBE(Sprinkler, Reach, Water)

static bool HasWater() { return ZasobyNaStatku::instance && ZasobyNaStatku::instance->CzyMamToWZasobach(Zasoby::Water, 1); }

void ChceWodyWzywacz::Wolaj(int water) {
    // Drops in the air are taken off, or the plant would get them twice: a wish for 5 with 2 on
    // their way leaves 3 to pour.
    IleWodyPotrzebuje = std::max(water - KropleKtoreLecaDoMnie, 0);
    object->SetActive(true);
}

bool ChceWodyWzywacz::CanInteract(float Dyst) {
    if (IleWodyPotrzebuje + KropleKtoreLecaDoMnie < 1) return false;
    const bool can = Dyst < Reach && HasWater();
    // The hint shows between 5 and 25 units, and goes out beyond that or once he can pour. Within
    // reach but without water it stays as it was: at 12 it lights up, and at 3 with an empty stock
    // it is still lit.
    if (WlaczGdyNieMaWody && (can || Dyst > Reach)) WlaczGdyNieMaWody->SetActive(!can && Dyst < Hint);
    return can;
}

void ChceWodyWzywacz::OnFocused(Ref<Object> ObiektPlayer) {
    constexpr float Step = 0.1f;   // s from drop to drop
    ObiektPlayerT = ObiektPlayer;
    // A Sprinkler focuses the same plant again every second; without this, timers would pile up
    // and the water would flow ever faster.
    CancelCalls();
    CallLater("Podlewanie", Step, Step);
}

void ChceWodyWzywacz::OnUnfocused() {
    ObiektPlayerT = nullptr;
    CancelCalls();
}

void ChceWodyWzywacz::Podlewanie() {
    // The timer repeats until it is cancelled, so it ends itself here when the source, the demand
    // or the stock is gone.
    if (!ObiektPlayerT || IleWodyPotrzebuje < 1 || !HasWater()) return CancelCalls();
    --IleWodyPotrzebuje;
    ZasobyNaStatku::instance->PobierzZasoby(Zasoby::Water, 1);
    const Vector2 way = (object->Position() - ObiektPlayerT->Position()).XY().Normalized();
    ZasobyEmiter::instance->SpamujZasony(ObiektPlayerT->Position(), Zasoby::Water, object, SposobPrzenoszenia::Niewidoczny, 1, 0.2f, true, way, {}, {}, true);
}

void ChceWodyWzywacz::TakeZasoby(int ilosc, Zasoby::ItemType, ::SposobPrzenoszenia) {
    KropleKtoreLecaDoMnie = std::max(KropleKtoreLecaDoMnie - ilosc, 0);
    RoslinaZesp->Podlewam(ilosc);
}

void Sprinkler::Water() {
    for (const Ref<ChceWodyWzywacz>& thirsty : FindAll<ChceWodyWzywacz>()) {
        // Passing itself as the one who focuses makes the drops start from the sprinkler. Plants
        // with nothing left to pour are passed over.
        if (thirsty->IleWodyPotrzebuje > 0 && HasWater() && Distance(thirsty->object->Position(), object->Position()) < Reach) thirsty->OnFocused(object);
    }
}

void Sprinkler::UsunTenObiektGdyWPrieview() { Destroy(Ref<Component>(this)); }
