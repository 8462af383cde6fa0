/*
 * Keeps the ship's goods in two wallets, one for what lies on storage shelves and one for the
 * chest, and brings the visible shelves in line with them. Payments drain the shelves first and
 * then the chest. Income lands in the chest, from where a delayed routine sends it piece by piece
 * to shelves with room. The sum of both wallets is what counters and listeners hear about.
 * ResetZasobyNaStatku loads the wallets once, and only then may the kitchen's gift be given.
 */
#include "game/ship/stores/ZasobyNaStatku.h"

#include <algorithm>

#include "engine/object/Describe.h"
#include "game/captain/carrying/MagazynStatku.h"
#include "game/captain/carrying/MenagerMagazynuStatku.h"
#include "game/captain/carrying/ToCoNiose.h"
#include "game/common/Actions.h"
#include "game/common/AudioEvent_.h"
#include "game/common/MyFunction.h"
#include "game/flow/GameMenager.h"
#include "game/hints/Hints.h"
#include "game/hud/counters/TextResources_Manager.h"
#include "game/items/loot/ZasobyEmiter.h"
#include "game/planet/shop/customers/KoszykKlienta.h"
#include "game/save/DataCr.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/stores/AsortymentStatkuSO.h"
#include "game/ship/stores/Pulki.h"
#include "game/ship/stores/ShelfHooks.h"

DESCRIBE(ZasobyNaStatku, MyResoOnShip, ResWSkrzyni, UpdateCoMam, SprawdzNaCoMnieStac, OdpalZrzucanie, Uzgodnij)

void ZasobyNaStatku::OnCreate() {
    if (!instance) instance = this;
    Actions::BeforeSaveZmienne.Add(this, &ZasobyNaStatku::SaveZasoby);
}

void ZasobyNaStatku::OnDestroy() {
    Actions::BeforeSaveZmienne.Remove(this, &ZasobyNaStatku::SaveZasoby);
}

// False without a GameMenager too, so false alone doesn't mean a trip; Przechowaj asks for the
// manager again before it uses the lander.
static bool Aboard() { return GameMenager::instance && !GameMenager::instance->JestemNaInnejPlnecie; }

int ZasobyNaStatku::IleTegoMamWZasobach(Zasoby::ItemType type) const {
    // A piece on its way from chest to shelf is already booked in MyResoOnShip, so the sum doesn't
    // dip while it flies.
    return MyResoOnShip->GetItemsAmmount(type) + ResWSkrzyni->GetItemsAmmount(type);
}

std::vector<Shared<ZasobyInfo>> ZasobyNaStatku::ZwrocCaleZasobyJakieMamWSkrzyniINaStatku() const {
    std::vector<Shared<ZasobyInfo>> all = MyResoOnShip->ZasobyInfoList;
    all.insert(all.end(), ResWSkrzyni->ZasobyInfoList.begin(), ResWSkrzyni->ZasobyInfoList.end());
    return all;
}

// --- Paying and receiving

void ZasobyNaStatku::PobierzZasoby(Zasoby::ItemType type, int ile) {
    Log::Message("Pobieram zasoby: " + Zasoby::NameOf(type) + "  " + std::to_string(ile), this);
    // The book is read once, before the loop, since taking from a shelf books nothing. The loop
    // stops at that number even if the shelves show more, so no more is booked off than was there.
    int stored = MyResoOnShip->GetItemsAmmount(type), fromShelves = 0;
    while (fromShelves < std::min(ile, stored) && PobieranieZasobowZMagazynow(type)) ++fromShelves;
    // What no shelf gives, since it is away or shows less than is booked, comes from the chest, and then off the book.
    int fromChest = Clamp(ile - fromShelves, 0, ResWSkrzyni->GetItemsAmmount(type));
    // Paying 5 with 4 booked, 2 of them on shelves, and 2 in the chest: 2 come from the shelves, 2
    // from the chest, and 1 only off the book, so the shelf wallet loses 3. With all shelves away,
    // everything beyond the chest's stock goes off the book this way.
    int offBook = Clamp(ile - fromShelves - fromChest, 0, stored - fromShelves);
    if (fromShelves + offBook > 0) MyResoOnShip->ZabierzZasoby(type, fromShelves + offBook);
    if (fromChest > 0) ResWSkrzyni->ZabierzZasoby(type, fromChest);
    UpdateZasobText(type);
    // The payment may have made room on a shelf that the chest can fill.
    FillShelvesSoon(type);
}

static void PlayIfAny(const Ref<AudioEvent_>& sound) {
    if (sound) sound->Play(1, 1);
}

void ZasobyNaStatku::PlayPaid() { PlayIfAny(MyFunction::Shared()->PurchaseSound); }
void ZasobyNaStatku::PlayRefused() { PlayIfAny(MyFunction::Shared()->ErrorSound); }

void ZasobyNaStatku::DodajZasobDoSkrzyni(Zasoby::ItemType type, int ilosc) {
    ResWSkrzyni->AddItems(type, ilosc, false);
    UpdateZasobText(type);
    FillShelvesSoon(type);
}

void ZasobyNaStatku::DodajeZasobyDoMagazynow(Zasoby::ItemType type, int ilosc) {
    // Only the book changes here, as the pieces lie on their shelf already. The chest gained
    // nothing, so no flight is asked for.
    MyResoOnShip->AddItems(type, ilosc, false);
    UpdateZasobText(type);
}

void ZasobyNaStatku::Przechowaj(Zasoby::ItemType type, int ile) {
    if (!Aboard() && GameMenager::instance) GameMenager::instance->MagazynStatkuOB->Dodanie(type, ile);
    else if (instance) instance->DodajZasobDoSkrzyni(type, ile);
}

// --- Storage shelves

static const std::vector<Ref<OnEnablAddMagazineShelf>>& Shelves() { return MyFunction::Shared()->ObiektyMagazynShelfs; }

// Shelves that aren't storage, such as the kitchen's tray, fail this test and stay out of the
// book.
static bool IsStorage(const Ref<OnEnablAddMagazineShelf>& shelf) { return shelf && shelf->PulkaSkrypt && shelf->PulkaSkrypt->MagazynNaStatku; }

bool ZasobyNaStatku::CzyJestTakiMagazynNaStatkuDoResourcow(Zasoby::ItemType) const { return std::any_of(Shelves().begin(), Shelves().end(), IsStorage); }

bool ZasobyNaStatku::CzyMamToWMagazynachNaStatku(Zasoby::ItemType JakiTyp, int Ile) const {
    return std::any_of(Shelves().begin(), Shelves().end(), [&](const auto& shelf) {
        // Each shelf is asked alone: two shelves with 3 pieces each don't answer for 5.
        return IsStorage(shelf) && shelf->PulkaSkrypt->CoPrzyjmujeNaPulke == JakiTyp && shelf->PulkaSkrypt->obecnaLiczbaPrzedmiotow >= Ile;
    });
}

Ref<OnEnablAddMagazineShelf> ZasobyNaStatku::MagazynKtoryMaTenItem(Zasoby::ItemType item) const {
    for (const auto& shelf : Shelves()) {
        if (IsStorage(shelf) && shelf->PulkaSkrypt->CoPrzyjmujeNaPulke == item && shelf->PulkaSkrypt->CzyMamTowar()) return shelf;
    }
    return nullptr;
}

bool ZasobyNaStatku::PobieranieZasobowZMagazynow(Zasoby::ItemType itemType) {
    Ref<OnEnablAddMagazineShelf> shelf = MagazynKtoryMaTenItem(itemType);
    if (shelf) shelf->PulkaSkrypt->UsunPierwszyObiekt();
    return static_cast<bool>(shelf);
}

void ZasobyNaStatku::OproznijCalyMagazynMagazynJesliKasowany(const Ref<OnEnablAddMagazineShelf>& Magazn) {
    if (!IsStorage(Magazn)) return;
    const Pulki& shelf = *Magazn->PulkaSkrypt;
    // Moves the same number from one wallet to the other, so the ship's total stays. The shelf
    // must still hold its goods when this is called, because the number is read from it.
    MyResoOnShip->ZabierzZasoby(shelf.CoPrzyjmujeNaPulke, shelf.IleMamTowaru());
    DodajZasobDoSkrzyni(shelf.CoPrzyjmujeNaPulke, shelf.IleMamTowaru());
}

// Storages show no more than `count` of it. Answers how many of these lie on none.
static int ShowAtMost(Zasoby::ItemType type, int count) {
    for (const auto& shelf : Shelves()) {
        if (!IsStorage(shelf) || shelf->PulkaSkrypt->CoPrzyjmujeNaPulke != type) continue;
        while (shelf->PulkaSkrypt->IleMamTowaru() > count) shelf->PulkaSkrypt->UsunZPulkiJedenObiekt();
        // What is left of `count` for the shelves after this one. With 5 booked and shelves
        // showing 4 and 3, the first keeps 4, the second is cut to 1, and 0 is answered; with 9
        // booked nothing is cut and 2 is answered. It can't fall below zero here, as the shelf was
        // cut to `count` just before.
        count -= shelf->PulkaSkrypt->IleMamTowaru();
    }
    return count;
}

// The rest that ShowAtMost answers is ignored: pieces still flying to a shelf are booked but not
// shown, and they mustn't go back into the chest.
void ZasobyNaStatku::ZdejmijNadmiar(Zasoby::ItemType type) { ShowAtMost(type, MyResoOnShip->GetItemsAmmount(type)); }

// Payments on trips, and games of earlier days, leave the shelves and the book apart.
void ZasobyNaStatku::Uzgodnij() {
    // With the shelves away or no storage built, every booked piece would look missing and be
    // moved to the chest.
    if (!Aboard() || !std::any_of(Shelves().begin(), Shelves().end(), IsStorage)) return;
    for (const Shared<ZasobyInfo>& booked : MyResoOnShip->ZasobyInfoList) {
        // Citizens are counted from the crew in UpdateCoMam and lie on no shelf, so they would all
        // count as missing.
        if (booked->Type == Zasoby::Citizens) continue;
        const int rest = ShowAtMost(booked->Type, booked->ilosc);
        if (rest <= 0) continue;
        // With 9 booked and 7 shown, the book goes to 7 and the chest gains 2. The total is the
        // same, so no counter needs telling. The entry is changed in place, which leaves the list
        // alone while the loop walks it.
        booked->ilosc -= rest;
        ResWSkrzyni->AddItems(booked->Type, rest, false);
    }
}

void ZasobyNaStatku::NowyMagazyn() {
    if (CallPending("OdpalZrzucanie")) return;
    // Uzgodnij has to run before the flight: pieces in the air are booked but not shown yet, and
    // it would move them back to the chest.
    CallLater("Uzgodnij", 0.3f);
    CallLater("OdpalZrzucanie", 0.5f);
}

// Else what he has would lie in the chest beside empty shelves.
void ZasobyNaStatku::FillShelvesSoon(Zasoby::ItemType type) {
    // Nothing is planned on trips, with an empty chest or without a shelf that has room. Changes
    // within the same second share one pending flight.
    if (!Aboard() || CallPending("OdpalZrzucanie") || ResWSkrzyni->GetItemsAmmount(type) < 1 || !MenagerMagazynuStatku::MagazynKtoryMozetoPrzyjac(type)) return;
    CallLater("OdpalZrzucanie", 1);
}

void ZasobyNaStatku::OdpalZrzucanie() { StartRoutine(ZrzucanieToCoMamE()); }

Routine ZasobyNaStatku::ZrzucanieToCoMamE() {
    co_await Seconds(0.1f);
    Log::Message("Zaczynam Zrzucanie", this);
    bool moved = false;
    for (const Ref<IShelf>& one : Assets::Find<AsortymentStatkuSO>("Ship/Assortment")->Magazyny) {   // the kitchen's tray: nobody eats out of the chest
        const Ref<Pulki> tray = one ? one->GetTransform()->Get<Pulki>() : nullptr;
        // Fills the tray until it is full or the chest has no more. These pieces leave the wallets
        // altogether, as a tray isn't storage.
        while (tray && !tray->MagazynNaStatku && tray->CzyMogePrzyjacZasob(tray->CoPrzyjmujeNaPulke) && ResWSkrzyni->CzyMamToWZasobach(tray->CoPrzyjmujeNaPulke, 1)) {
            ResWSkrzyni->ZabierzZasoby(tray->CoPrzyjmujeNaPulke, 1);
            tray->AddPrzedmiotOdrazu(1);
        }
    }
    // From the end, so that an entry that drops out at this place doesn't shift those still to
    // come.
    for (size_t i = ResWSkrzyni->ZasobyInfoList.size(); i-- > 0;) {
        Zasoby::ItemType type = ResWSkrzyni->ZasobyInfoList[i]->Type;
        // `left` limits the work to the stock at the start, while the chest is asked anew after
        // each wait, because a payment in between may have emptied it.
        for (int left = ResWSkrzyni->GetItemsAmmount(type); left > 0 && ResWSkrzyni->GetItemsAmmount(type) > 0; --left) {
            Ref<Object> chest = type == Zasoby::KomoraHiber ? nullptr : MyFunction::Shared()->SkrzyniaInventory;   // sleepers are seen to wait beside the pod
            Ref<OnEnablAddMagazineShelf> shelf = MenagerMagazynuStatku::MagazynKtoryMozetoPrzyjac(type);
            // Ends this type only; its remaining pieces stay in the chest and the next type gets
            // its turn.
            if (!shelf || !ZasobyEmiter::instance) break;
            moved = true;
            ResWSkrzyni->ZabierzZasoby(type, 1);
            MyResoOnShip->AddItems(type, 1, false);   // at once: it can be paid with all the time
            // Without a chest object, or for KomoraHiber, the piece starts at the shelf itself.
            MenagerMagazynuStatku::WyslijNaPolke(shelf, type, (chest ? chest : Ref<Object>(shelf->object))->Position(), true);
            co_await Seconds(0.1f);
        }
    }
    if (!moved) co_return;
    co_await Seconds(1);
    SprawdzNaCoMnieStac();
    DataCr::instance->SaveZmienneWithDelley(true);
}

void ZasobyNaStatku::SprawdzNaCoMnieStac() { Actions::SprawdzNaCoMnieStac.Raise(); }

// --- The kitchen's gift

bool ZasobyNaStatku::CanGrantKitchenStarterMeat(const PlayerData& data) {
    constexpr int FromLevel = 3;
    // A saved game without a BoolDict gets nothing.
    return data.OdblokowanyLevel >= FromLevel && data.BoolDict && data.BoolDict->Get("Odbl_Kuchnia") && !data.BoolDict->Get(KitchenStarterMeatKey);
}

void ZasobyNaStatku::TryGrantKitchenStarterMeat() {
    // The wallets must be loaded first, or the gift would go into wallets that are still to be
    // filled from the saved game.
    if (!resourcesInitialized || !DataCr::instance || !CanGrantKitchenStarterMeat(*DataCr::instance->InstDataKlas)) return;
    // Marked before the meat is added, since adding it raises an event, and a call that came back
    // here from a listener would give it twice.
    DataCr::instance->SaveBool(KitchenStarterMeatKey, true);
    constexpr int Gift = 6;
    DodajZasobDoSkrzyni(Zasoby::Mieso, Gift);
    Hints::Tell("KitchenMeat", {}, {Gift});
    DataCr::instance->SaveZmienne(true);
    // Started directly, without the delay and the conditions of FillShelvesSoon, since the routine
    // also fills trays that aren't storage.
    OdpalZrzucanie();
}

// --- On the screen

Ref<TextResources_Manager> ZasobyNaStatku::Row() {
    return GameMenager::instance ? GameMenager::instance->TextResources_Manager_MyShip : nullptr;
}

void ZasobyNaStatku::UpdateZasobText(Zasoby::ItemType type) {
    int amount = IleTegoMamWZasobach(type);
    if (Ref<TextResources_Manager> row = Row()) row->OnChange(type, amount);
    Actions::ZmianaResousowNaStatku.Raise(type, amount);
}

void ZasobyNaStatku::UpdateCoMam() {
    Ref<TextResources_Manager> row = Row();
    if (!row || !row->object->Active()) return;
    // Set before the loop below, so that the counter shows the present crew.
    MyResoOnShip->SetItems(Zasoby::Citizens, static_cast<int>(DataCr::instance->InstDataKlas->DictMyZaloganci.size()));
    for (Zasoby::ItemType type : row->Shown()) UpdateZasobText(type);
    if (!GameMenager::instance->EfektPrzejsciaDoNowegoZone && !CallPending("SprawdzNaCoMnieStac")) CallLater("SprawdzNaCoMnieStac", 1);
}

// --- The saved game

void ZasobyNaStatku::KasujDane() {
    // resourcesInitialized stays as it is, so once the wallets were loaded, a later
    // ResetZasobyNaStatku doesn't bring the saved amounts back.
    MyResoOnShip->UsunWszystkieZasobyKtoreMam();
    ResWSkrzyni->UsunWszystkieZasobyKtoreMam();
}

void ZasobyNaStatku::ResetZasobyNaStatku() {
    Log::Message("Resetuje zasoby na statku", this);
    if (Ref<TextResources_Manager> row = Row()) row->Restuj();
    if (!resourcesInitialized) {   // later the wallets know more than the saved game
        MyResoOnShip->Inicjalizacja();
        ResWSkrzyni->Inicjalizacja();
        MyResoOnShip->Load("MyShip");
        ResWSkrzyni->Load("Skrzynia");
        resourcesInitialized = true;
    }
    TryGrantKitchenStarterMeat();
    UpdateCoMam();
}

// In the air, in the captain's hands, in the lander that stands in the hangar, with customers who haven't paid yet.
int ZasobyNaStatku::Underway(Zasoby::ItemType type) {
    const std::vector<Zasoby::ItemType>& hold = GameMenager::instance->MagazynStatkuOB->CoNaStatku;
    Ref<Object> captain = MyFunction::Shared()->Player;
    Ref<ToCoNiose> hands = captain ? captain->GetBelow<ToCoNiose>(true) : nullptr;
    // With 2 in the air, 1 in his hands, 3 in the hold and none unpaid, this gives 6.
    return ZasobyEmiter::WLocie(type) + (hands ? hands->IleMamZasobu(type) : 0) + static_cast<int>(std::count(hold.begin(), hold.end(), type)) + KoszykKlienta::Unpaid(type);
}

void ZasobyNaStatku::SaveZasoby() {
    MyResoOnShip->Save("MyShip");
    ResWSkrzyni->Save("Skrzynia");
    const bool atHome = Aboard() && MyShip_Manager::instance;
    auto onHisTrip = List<std::string>::New();
    for (const Shared<ZasobyInfo>& kept : ResWSkrzyni->ZasobyInfoList) {
        const int underway = Underway(kept->Type);
        // Comes after the chest's own Save, so that the higher number is the one that stays: 4 in
        // the chest and 3 underway are saved as 7. The wallet itself isn't raised, because those
        // pieces are still to arrive.
        if (underway && atHome) DataCr::instance->SaveInt(Zasoby::NameOf(kept->Type) + "Skrzynia", kept->ilosc + underway);
        else onHisTrip->insert(onHisTrip->end(), static_cast<size_t>(underway), Zasoby::NameOf(kept->Type));
    }
    // Away from home it has one name for each piece, so 2 pieces give the same name twice. At home
    // it is empty, which clears what the last trip left.
    DataCr::instance->SaveListString(MagazynStatku::Now, onHisTrip);
    if (atHome) DataCr::instance->SaveListString(MagazynStatku::AtStart, List<std::string>::New());
    if (!Aboard()) GameMenager::instance->MagazynStatkuOB->SaveSent();
}
