/*
 * Throws carried goods into a bin piece by piece, by itself when the character stops beside one,
 * or at the press of a button. The automatic half switches between two repeating calls: CoSekunde
 * searches and, with a bin found, cancels itself in favour of OddajeDoKoszaF, which sends pieces
 * until the hands are empty or the bin is out of reach and then starts the search again. The
 * button half follows the events of ToCoNiose to offer or withdraw its action.
 */
#include "game/captain/carrying/OddajeDoKosza.h"

#include <algorithm>

#include "engine/object/Describe.h"
#include "game/captain/carrying/ToCoNiose.h"
#include "game/captain/carrying/ZbieraZMagazynu.h"
#include "game/common/MyFunction.h"
#include "game/common/Values.h"
#include "game/hints/Hints.h"
#include "game/hud/buttons/DropButtonManager.h"
#include "game/ship/stores/Kosz.h"
#include "game/ship/stores/ShelfHooks.h"

DESCRIBE(OddajeDoKosza, ToCoNioseSkr, myFunction, ZAsieg, MyVelocity, CoSekunde, OddajeDoKoszaF)
DESCRIBE(DropButtonListener, toCoNiose)

Ref<Kosz> OddajeDoKosza::KoszKtoryJestNajblizej() const {
    Ref<Kosz> nearest;
    float best = ZAsieg;
    for (const Ref<Kosz>& bin : myFunction->ObiektyKosz) {
        // A missing bin gets the best distance so far and thus fails the next test. As the search
        // starts from ZAsieg, a bin at exactly 0.9 is out, while of two at 0.7 and 0.5 the second
        // wins.
        float distance = bin ? Distance(bin->object->Position(), object->Position()) : best;
        if (distance >= best) continue;
        nearest = bin;
        best = distance;
    }
    return nearest;
}

bool OddajeDoKosza::ShelfWaits() const {
    return std::ranges::any_of(myFunction->ObiektyShelf, [this](const Ref<OnEnableAddIshelf>& shelf) {
        return shelf && shelf->MyIShelf && shelf->Reaches(object->Position()) && shelf->MyIShelf->CzyMogePrzyjacZasob(ToCoNioseSkr->items.back().typ);
    });
}

void OddajeDoKosza::CoSekunde() {
    constexpr float Passes = 1, Thinks = 0.8f;   // units/s: he only passes; s that he has to stay
    // The order matters: ShelfWaits reads the last item, so empty hands must be ruled out before
    // it is asked.
    if (ToCoNioseSkr->items.empty() || (MyVelocity && MyVelocity->position.Length() > Passes) || ShelfWaits()) return;
    WybranyKosz = KoszKtoryJestNajblizej();
    if (!WybranyKosz) return;
    CancelCalls("CoSekunde");
    // The first piece goes 0.8 s after the bin was found and the next ones every 0.2 s, so three
    // pieces leave at about 0.8, 1.0 and 1.2 s.
    CallLater("OddajeDoKoszaF", Thinks, 0.2f);
}

void OddajeDoKosza::OddajeDoKoszaF() {
    if (!ToCoNioseSkr->items.empty() && WybranyKosz && Distance(WybranyKosz->object->Position(), object->Position()) < ZAsieg) {
        // This is asked before the send, so the hint comes along with the last piece.
        if (ToCoNioseSkr->items.size() == 1) Hints::Tell("ChuteStores");
        return ToCoNioseSkr->WyslijDoKosza(WybranyKosz);
    }
    CancelCalls("OddajeDoKoszaF");
    CallLater("CoSekunde", 1, 0.2f);
}

// --- The button

void DropButtonListener::OnEnable() {
    if (!toCoNiose) toCoNiose = object->GetAbove<ToCoNiose>();
    toCoNiose->PrzyjalNowaRzecz.Add(this, &DropButtonListener::Offer);
    toCoNiose->UsunalRzecz.Add(this, &DropButtonListener::Offer);
    // He may already carry something when the button is switched on, and no event would tell of
    // that.
    Offer();
}

void DropButtonListener::OnDisable() {
    if (toCoNiose) {
        toCoNiose->PrzyjalNowaRzecz.Remove(this, &DropButtonListener::Offer);
        toCoNiose->UsunalRzecz.Remove(this, &DropButtonListener::Offer);
    }
    if (DropButtonManager::instance) DropButtonManager::instance->ReleaseAction(this);
}

void DropButtonListener::Offer() {
    if (!DropButtonManager::instance) return;
    bool aboard = !MyFunction::Shared()->ObiektyKosz.empty();
    if (toCoNiose->items.empty() || !aboard) DropButtonManager::instance->ReleaseAction(this);
    else DropButtonManager::instance->RequestAction(this, DropButtonManager::ThrowAway, [self = Ref<DropButtonListener>(this)] { self->Drop(); }, DropButtonManager::DropsGoods);
}

void DropButtonListener::Drop() {
    const auto& bins = MyFunction::Shared()->ObiektyKosz;
    if (bins.empty() || toCoNiose->items.empty()) return;
    const Ref<ZbieraZMagazynu> takes = toCoNiose->object->Get<ZbieraZMagazynu>();
    if (takes) takes->LeaveThere(toCoNiose->items.back().typ);   // or he would have it back at once
    toCoNiose->WyslijDoKosza(bins.front());
}
