/*
 * Keeps the goods a character holds as one list, `items`, with a picture for each piece stacked
 * under Kontener. TakeZasoby turns a piece in flight into a held one and lays out the stack again;
 * shelves, the lander, the bin and exploding fuel take pieces away through RemoveCarriedItem,
 * which keeps list, pictures, CoNiose and the carrying state in step. What is still in flight
 * counts against the limits, so no more is sent than fits. Timers bring him back to carrying and
 * look for fire near his fuel.
 */
#include "game/captain/carrying/ToCoNiose.h"

#include <algorithm>
#include <utility>

#include "engine/data/Log.h"
#include "engine/object/Describe.h"
#include "engine/render/SpriteRenderer.h"
#include "game/captain/PlayerStateMenager.h"
#include "game/captain/carrying/MenagerMagazynuStatku.h"
#include "game/captain/carrying/ParametryPlayera.h"
#include "game/captain/carrying/ZbieraZMagazynu.h"
#include "game/captain/needs/CaptainHungerController.h"
#include "game/common/Actions.h"
#include "game/common/goods/Bibl_AllZasoby.h"
#include "game/common/MyFunction.h"
#include "game/common/OfCaptain.h"
#include "game/items/loot/ZasobyEmiter.h"
#include "game/progress/PlayerFuelDelivery.h"
#include "game/ship/hazards/RoomHazards.h"
#include "game/ship/hazards/ShipHazardView.h"
#include "game/ship/stores/Kosz.h"
#include "game/ship/stores/ShelfHooks.h"
#include "game/ship/stores/ZasobyNaStatku.h"

DESCRIBE(ToCoNiose, ParametryPlayera, Kontener, PrefabSprajt, offset, JakSzybkoDodaje, MnoznikSkaliIkonek, NieSprawdzajCzyCosNiose, SprawdzCzyCosNiose, SprawdzPaliwoPrzyOgniu)

void ToCoNiose::OnCreate() {
    playerStateMenager = object->Get<PlayerStateMenager>();
    ParametryPlayera->Load();
}

void ToCoNiose::OnEnable() {
    Actions::BeforeSaveZmienne.Add(this, &ToCoNiose::Save);
    CallLater("SprawdzCzyCosNiose", 1, 1);
    constexpr float FuelHeatCheckSeconds = 0.15f;
    CallLater("SprawdzPaliwoPrzyOgniu", FuelHeatCheckSeconds, FuelHeatCheckSeconds);
}

// ShelfDoKtorejWysylam also tells that the sending routine runs. If it stayed set,
// ZacznijWyslacZasoby would start no new routine for that shelf later.
void ToCoNiose::OnDisable() {
    Actions::BeforeSaveZmienne.Remove(this, &ToCoNiose::Save);
    CancelCalls();
    ShelfDoKtorejWysylam = nullptr;
}

// With bearerIsSaved his record already has the load, and storing it as well would double it. The
// list is emptied before the first piece is stored, so nothing called from there finds the goods
// still in his hands.
void ToCoNiose::OnDestroy() {
    if (bearerIsSaved) return;
    for (const itemsData& item : std::exchange(items, {})) ZasobyNaStatku::Przechowaj(item.typ, 1);
}

void ToCoNiose::Save() { ParametryPlayera->Save(); }

// Whatever he did meanwhile, he goes on carrying.
void ToCoNiose::SprawdzCzyCosNiose() {
    if (!items.empty() && !NieSprawdzajCzyCosNiose) Carry();
}

// Whoever digs or repairs finishes that first: his tool would be taken from him each second.
void ToCoNiose::Carry() {
    const Ref<PlayerStateMenager>& hands = playerStateMenager;
    if (hands && !hands->IsRepairing() && hands->CurrentState() != hands->KopanieState.get()) hands->TransitionToState(hands->NiesieState.get());
}

// ObiektKtoryNapawiam is followed only after IsRepairing has said yes, so keep this order. Empty
// hands don't matter here: `items` isn't asked.
bool ToCoNiose::CzyObslugujeAwarieStatku() const {
    return playerStateMenager && playerStateMenager->IsRepairing() && playerStateMenager->ObiektKtoryNapawiam->Get<ShipHazardView>();
}

// --- Taking

int ToCoNiose::PobierzLimitDlaOwocowLubDomyslny(Zasoby::ItemType typ) const { return ParametryPlayera->LimitDlaOwocowLubDomyslny(typ); }

// The limit is that of CoNiose, the kind he took last. With a limit of 3, two held and one in
// flight already make him full.
bool ToCoNiose::CzyJestemPelny() const { return static_cast<int>(items.size()) + ZasobyWLocie >= PobierzLimitDlaOwocowLubDomyslny(CoNiose); }

bool ToCoNiose::IsCaptainFood(Zasoby::ItemType typ) const { return typ == Zasoby::Zupa && object->Get<CaptainHungerController>(); }

// A bowl in his hands, or soup on its way, shuts out every kind of goods, not only more soup.
// Otherwise the whole stack, other kinds included, is measured against the limit for `typ`.
bool ToCoNiose::CzyMogePrzyjacObiekt(Zasoby::ItemType typ) const {
    if (Ref<CaptainHungerController> hunger = object->Get<CaptainHungerController>()) {
        Ref<ZbieraZMagazynu> fetches = object->Get<ZbieraZMagazynu>();
        if (hunger->HasBowl() || (fetches && fetches->IsFoodPickupPending()) || (typ == Zasoby::Zupa && !hunger->CanTakeFood())) return false;
    }
    return ParametryPlayera->CzyMogeJeNosic(typ) && static_cast<int>(items.size()) + ZasobyWLocie < ParametryPlayera->Limit(typ);
}

int ToCoNiose::IleMamZasobu(Zasoby::ItemType typ) const {
    return static_cast<int>(std::count_if(items.begin(), items.end(), [typ](const itemsData& item) { return item.typ == typ; }));
}

bool ToCoNiose::CaptainCarries() {
    const Ref<ToCoNiose> hands = OfCaptain<ToCoNiose>();
    return hands && !hands->items.empty();
}

// Adds a single piece whatever `ilosc` is; that number only lowers the count in flight, which
// stops at 0 if more arrives than was announced. The event comes last, so listeners find the piece
// in `items` and in its place.
void ToCoNiose::TakeZasoby(int ilosc, Zasoby::ItemType typ) {
    CoNiose = typ;
    ZasobyWLocie = std::max(0, ZasobyWLocie - ilosc);
    Carry();
    Ref<Object> icon = Copy(PrefabSprajt, Kontener);
    icon->Get<SpriteRenderer>()->sprite = Assets::Find<Bibl_AllZasoby>("AllZasoby")->GetCurrencyIcon(typ);
    items.push_back({typ, icon});
    Stack();
    PrzyjalNowaRzecz.Raise(typ);
}

// Rows hold 3, 2, then 1, and from the seventh piece on each stands alone on the one below. Five
// pieces at scale 1 and offset 0.5: the lower three at x -0.36, 0 and 0.36, the upper two at x
// -0.18 and 0.18, y 0.31.
void ToCoNiose::Stack() {
    Ref<Bibl_AllZasoby> library = Assets::Find<Bibl_AllZasoby>("AllZasoby");
    constexpr int Lowest = 3;   // pieces side by side; one fewer in each row above
    constexpr float Beside = 0.72f, Above = 0.62f;   // times the offset
    const float size = std::ssize(items) > Lowest ? 1 : MnoznikSkaliIkonek;   // a heap leaves his face free
    int row = 0, place = 0, inRow = std::min(Lowest, static_cast<int>(items.size()));
    for (const itemsData& item : items) {
        Shared<ZasobData> data = library->GetZasobyData(item.typ);
        const float scale = (data ? data->SkalaIkonki : 1) * size;
        if (item.ZespamowanaIkonka) {
            item.ZespamowanaIkonka->SetLocalScale({scale, scale, 1});
            const float fromMiddle = static_cast<float>(place) - static_cast<float>(inRow - 1) / 2;
            item.ZespamowanaIkonka->SetLocalPosition({fromMiddle * Beside * scale * offset, static_cast<float>(row) * Above * scale * offset});
        }
        // A piece without a picture still uses up its place, so the others don't shift.
        if (++place < inRow) continue;
        place = 0;
        ++row;
        inRow = std::max(inRow - 1, 1);
    }
}

// The flag keeps SprawdzCzyCosNiose from putting him back into the carrying state within a second,
// while the load is elsewhere.
void ToCoNiose::HoldAt(const Ref<Object>& place) {
    NieSprawdzajCzyCosNiose = true;
    if (playerStateMenager) playerStateMenager->TransitionToState(playerStateMenager->IdleState.get());
    // Remembered only on the first call: a second HoldAt before HoldAbove would otherwise take the
    // borrowed place for the proper one.
    if (!aboveParent) {
        aboveParent = Kontener->Parent();
        abovePlace = Kontener->LocalPosition();
    }
    Kontener->SetParent(place);
    Kontener->SetLocalPosition({});
}

// Without a HoldAt before it, this only clears the flag. The state isn't changed here; the next
// SprawdzCzyCosNiose makes him carry again if he holds anything.
void ToCoNiose::HoldAbove() {
    NieSprawdzajCzyCosNiose = false;
    if (!aboveParent) return;
    Kontener->SetParent(std::exchange(aboveParent, nullptr));
    Kontener->SetLocalPosition(abovePlace);
}

// --- Letting go

void ToCoNiose::RemoveCarriedItem(Zasoby::ItemType typ, Ref<Object> icon, bool stopCarryingWhenEmpty) {
    // Kind and picture must both match, so the very piece that was meant goes, not another of its
    // kind. If it isn't there, nothing changes and no event is raised.
    auto place = std::find(items.begin(), items.end(), itemsData{typ, icon});
    if (place == items.end()) return;
    items.erase(place);
    // `icon` has to be a copy: callers pass the field of an element in `items`, which the erase
    // has just taken away.
    Destroy(icon);
    Stack();
    UsunalRzecz.Raise(typ);
    if (!items.empty()) return;
    CoNiose = Zasoby::None;
    if (stopCarryingWhenEmpty && playerStateMenager) playerStateMenager->TransitionToState(playerStateMenager->IdleState.get());
}

void ToCoNiose::UsuwamWszsytkoCoMam() {
    while (!items.empty()) UsuwamItem(items.back().typ, items.back().ZespamowanaIkonka);
}

Vector3 ToCoNiose::Top() const { return (Kontener ? Kontener : Ref<Object>(object))->Position(); }

Vector3 ToCoNiose::PlaceOf(const itemsData& item) const { return item.ZespamowanaIkonka ? item.ZespamowanaIkonka->Position() : Top(); }

// Searches from the top down. The pointer leads into `items` and is good only until the list
// changes.
const ToCoNiose::itemsData* ToCoNiose::TopmostFor(const IShelf& shelf) const {
    auto found = std::find_if(items.rbegin(), items.rend(), [&](const itemsData& item) { return !IsCaptainFood(item.typ) && shelf.CzyMogePrzyjacZasob(item.typ); });
    return found == items.rend() ? nullptr : &*found;
}

// `item` comes by value because UsuwamItem erases the original. Its place is read first, since the
// picture from which it flies is destroyed with it.
void ToCoNiose::SendToShelf(const Ref<IShelf>& shelf, itemsData item) {
    Vector3 from = PlaceOf(item);
    UsuwamItem(item.typ, item.ZespamowanaIkonka);
    shelf->WyslamPrzedmiotDoCiebie();
    ZasobyEmiter::instance->SpamujZasony(from, item.typ, shelf->GetTransform(), SposobPrzenoszenia::Niewidoczny, 1, 0.06f, true, {0, 1}, {},
                                         PlayerFuelDelivery::Observe(object, shelf->GetTransform()));
}

// One routine serves all shelves: if it already runs, a new shelf in reach only redirects it.
void ToCoNiose::ZacznijWyslacZasoby() {
    if (!ShelfWZasiegu || ShelfDoKtorejWysylam == ShelfWZasiegu) return;
    bool running = static_cast<bool>(ShelfDoKtorejWysylam);
    ShelfDoKtorejWysylam = ShelfWZasiegu;
    if (!running) StartRoutine(WysylanieNaPulke());
}

// Waits before each piece. At 0.1 s, three pieces that the shelf takes leave after 0.1, 0.2 and
// 0.3 s, and the fourth pass finds nothing and ends it.
Routine ToCoNiose::WysylanieNaPulke() {
    while (ShelfDoKtorejWysylam) {
        co_await Seconds(JakSzybkoDodaje);
        // OnDisable may have cleared the shelf during the wait.
        if (!ShelfDoKtorejWysylam) co_return;
        Ref<IShelf> shelf = ShelfDoKtorejWysylam->MyIShelf;
        const itemsData* item = shelf ? TopmostFor(*shelf) : nullptr;
        if (item) SendToShelf(shelf, *item);
        else ShelfDoKtorejWysylam = nullptr;
    }
}

bool ToCoNiose::WyslijZasobNaPolke(const Ref<IShelf>& polka, Zasoby::ItemType typ) {
    if (!polka || IsCaptainFood(typ) || !polka->GetTransform()->Active() || !polka->CzyMogePrzyjacZasob(typ)) return false;
    auto found = std::find_if(items.rbegin(), items.rend(), [typ](const itemsData& item) { return item.typ == typ; });
    if (found == items.rend()) return false;
    SendToShelf(polka, *found);
    return true;
}

// Looks at the top piece alone: if that is the captain's own soup, nothing below it goes either.
// When the hold has no room, he is told so and keeps the piece.
void ToCoNiose::WysylajNaStatekZasob() {
    Ref<MenagerMagazynuStatku> hold = MenagerMagazynuStatku::instance;
    if (items.empty() || !hold || IsCaptainFood(items.back().typ)) return;
    itemsData item = items.back();
    if (!hold->CzyMogePrzyjacRzeczyNaStatek(item.typ)) return hold->KomunikatBrakMiejsca();
    Vector3 from = PlaceOf(item);
    UsuwamItem(item.typ, item.ZespamowanaIkonka);
    ZasobyEmiter::instance->SpamujZasony(from, item.typ, hold->object, SposobPrzenoszenia::Niewidoczny, 1, 0.05f, true, {0, 1});
}

void ToCoNiose::WyslijDoKosza(const Ref<Kosz>& kosz) {
    if (items.empty() || !kosz) return;
    itemsData item = items.back();
    Vector3 from = PlaceOf(item);
    UsuwamItem(item.typ, item.ZespamowanaIkonka);
    // The bin gets the goods through this callback, which keeps its own copy of the kind, as the
    // piece has left `items` by then.
    ZasobyEmiter::instance->SpamujZasony(from, item.typ, kosz->object, SposobPrzenoszenia::Niewidoczny, 1, 0.1f, true, {0, 1},
                                         [kosz, type = item.typ](int) { kosz->Przyjmij(type); });
}

// --- Fuel near a fire

void ToCoNiose::SprawdzPaliwoPrzyOgniu() { RoomHazards::TryExplodeCarriedFuelNearFireOnShip(this); }

// `center` is set even when the answer is false: it is then the top of the stack, not fuel.
bool ToCoNiose::TryGetFuelExplosionCenter(Vector3& center) const {
    center = Top();
    if (consumingFuelForExplosion) return false;
    auto found = std::find_if(items.rbegin(), items.rend(), [](const itemsData& item) { return item.typ == Zasoby::Fuel; });
    if (found == items.rend()) return false;
    center = PlaceOf(*found);
    return true;
}

// Each hit narrows the circle to its own distance, so the nearest fuel remains. With a limit of 4
// and pieces at squared distances 3, 1 and 2, the second sets the limit to 1 and the third is
// passed over. At equal distance the higher piece wins.
bool ToCoNiose::TryGetFuelExplosionCenterNear(Vector3 firePosition, float maxDistanceSquared, Vector3& center) const {
    center = Top();
    if (consumingFuelForExplosion) return false;
    bool found = false;
    for (const itemsData& item : items) {
        if (item.typ != Zasoby::Fuel) continue;
        Vector2 way = (PlaceOf(item) - firePosition).XY();
        float distance = way.x * way.x + way.y * way.y;
        if (distance > maxDistanceSquared) continue;
        maxDistanceSquared = distance;
        center = PlaceOf(item);
        found = true;
    }
    return found;
}

bool ToCoNiose::TryConsumeFuelForExplosion(Vector3& center) {
    if (!TryGetFuelExplosionCenter(center)) return false;
    // Removing fuel raises UsunalRzecz; whoever asks for fuel from there gets false, so the same
    // load can't explode twice.
    consumingFuelForExplosion = true;
    // Only someone in the carrying state goes idle when his hands become empty; another activity
    // goes on undisturbed.
    bool carrying = !playerStateMenager || playerStateMenager->CurrentState() == playerStateMenager->NiesieState.get();
    // Walks over a copy, since RemoveCarriedItem erases from `items`.
    for (const itemsData& item : std::vector(items.rbegin(), items.rend())) {
        if (item.typ == Zasoby::Fuel) RemoveCarriedItem(item.typ, item.ZespamowanaIkonka, carrying);
    }
    // RemoveCarriedItem leaves CoNiose as it was while anything remains, so it could still say
    // Fuel.
    if (!items.empty()) CoNiose = items.back().typ;
    consumingFuelForExplosion = false;
    return true;
}
