/*
 * Treats two stores, shelves and chest, as one purse. Amounts are the sum of both, payments drain
 * the shelves before the chest, and new goods go into the chest. Each payment or addition ends in
 * UpdateZasobText, which refreshes the counter and tells the listeners. Both stores are loaded at
 * Start and written again just before a save.
 */
#include "game/ship/ZasobyNaStatku.h"

#include "engine/object/Describe.h"
#include "game/captain/carrying/MagazynStatku.h"
#include "game/flow/GameMenager.h"
#include "game/hud/TextResources_Manager.h"
#include "game/save/Actions.h"
#include "game/save/DataCr.h"
#include "game/save/MyFunction.h"
#include "game/sound/AudioEvent_.h"

DESCRIBE(ZasobyNaStatku, MyResoOnShip, ResWSkrzyni, UpdateCoMam)

void ZasobyNaStatku::OnCreate() {
    // The first one stays the instance; a later one still hooks its own stores to the save.
    if (!instance) instance = this;
    Actions::BeforeSaveZmienne.Add(this, &ZasobyNaStatku::SaveZasoby);
}

void ZasobyNaStatku::OnDestroy() { Actions::BeforeSaveZmienne.Remove(this, &ZasobyNaStatku::SaveZasoby); }

void ZasobyNaStatku::UnloadLander() {
    Ref<MagazynStatku> hold = GameMenager::instance ? GameMenager::instance->MagazynStatkuOB : nullptr;
    if (!hold || hold->CoNaStatku.empty()) return;
    // The hold's list is emptied before the chest is filled, so no item is in both lists. Each
    // entry counts as one piece: three equal entries add three.
    for (Zasoby::ItemType type : std::exchange(hold->CoNaStatku, {})) DodajZasobDoSkrzyni(type, 1);
    hold->SaveToCoMam();
    GameMenager::instance->TextResources_Manager_InMiniShip->UsunWszysktie();
    // Comes last, when the hold is already empty and the chest is full.
    DataCr::instance->SaveZmienne(true);
}

int ZasobyNaStatku::IleTegoMamWZasobach(Zasoby::ItemType type) const {
    return MyResoOnShip->GetItemsAmmount(type) + ResWSkrzyni->GetItemsAmmount(type);
}

std::vector<Shared<ZasobyInfo>> ZasobyNaStatku::ZwrocCaleZasobyJakieMamWSkrzyniINaStatku() const {
    std::vector<Shared<ZasobyInfo>> all = MyResoOnShip->ZasobyInfoList;
    all.insert(all.end(), ResWSkrzyni->ZasobyInfoList.begin(), ResWSkrzyni->ZasobyInfoList.end());
    return all;
}

void ZasobyNaStatku::PobierzZasoby(Zasoby::ItemType type, int ile) {
    Log::Message("Pobieram zasoby: " + Zasoby::NameOf(type) + "  " + std::to_string(ile), this);
    // With 3 on the shelves and 5 to pay, 3 come from here and 2 from the chest. A negative amount
    // is clamped to 0 and takes nothing from either store.
    int fromShelves = Clamp(ile, 0, MyResoOnShip->GetItemsAmmount(type));
    if (fromShelves > 0) MyResoOnShip->ZabierzZasoby(type, fromShelves);
    // The rest is not checked against the chest, which is why the caller has to ask beforehand.
    if (ile > fromShelves) ResWSkrzyni->ZabierzZasoby(type, ile - fromShelves);
    UpdateZasobText(type);
}

static void PlayIfAny(const Ref<AudioEvent_>& sound) {
    if (sound) sound->Play(1, 1);
}

void ZasobyNaStatku::PlayPaid() { PlayIfAny(MyFunction::Shared()->PurchaseSound); }
void ZasobyNaStatku::PlayRefused() { PlayIfAny(MyFunction::Shared()->ErrorSound); }

void ZasobyNaStatku::DodajZasobDoSkrzyni(Zasoby::ItemType type, int ilosc) {
    ResWSkrzyni->AddItems(type, ilosc, false);
    UpdateZasobText(type);
}

void ZasobyNaStatku::KasujDane() {
    MyResoOnShip->UsunWszystkieZasobyKtoreMam();
    ResWSkrzyni->UsunWszystkieZasobyKtoreMam();
}

Ref<TextResources_Manager> ZasobyNaStatku::Row() {
    return GameMenager::instance ? GameMenager::instance->TextResources_Manager_MyShip : nullptr;
}

void ZasobyNaStatku::UpdateZasobText(Zasoby::ItemType type) {
    // Counter and listeners get the new total of both stores, not the difference.
    int amount = IleTegoMamWZasobach(type);
    if (Ref<TextResources_Manager> row = Row()) row->OnChange(type, amount);
    Actions::ZmianaResousowNaStatku.Raise(type, amount);
}

void ZasobyNaStatku::UpdateCoMam() {
    Ref<TextResources_Manager> row = Row();
    // Without a visible row nothing happens, and the number of citizens isn't refreshed either.
    if (!row || !row->object->Active()) return;
    // Citizens are not collected but counted: the crew list is the source, and the shelves' figure
    // is overwritten by it before the counters read it.
    MyResoOnShip->SetItems(Zasoby::Citizens, static_cast<int>(DataCr::instance->InstDataKlas->DictMyZaloganci.size()));
    for (Zasoby::ItemType type : row->Shown()) UpdateZasobText(type);
}

void ZasobyNaStatku::ResetZasobyNaStatku() {
    Log::Message("Resetuje zasoby na statku", this);
    if (Ref<TextResources_Manager> row = Row()) row->Restuj();
    // Both stores are initialised before they are loaded, and the counters follow last, so that
    // they show the loaded amounts.
    MyResoOnShip->Inicjalizacja();
    ResWSkrzyni->Inicjalizacja();
    MyResoOnShip->Load("MyShip");
    ResWSkrzyni->Load("Skrzynia");
    UpdateCoMam();
}

void ZasobyNaStatku::SaveZasoby() {
    // These names have to match those in ResetZasobyNaStatku, or the amounts won't be found again.
    MyResoOnShip->Save("MyShip");
    ResWSkrzyni->Save("Skrzynia");
}
