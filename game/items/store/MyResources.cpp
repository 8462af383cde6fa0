/*
 * Keeps an amount for each resource in the library, raises events when some is added or taken, and
 * carries the amounts to and from the save. The list and the dictionary share their entries, so a
 * change through one shows in the other. Inicjalizacja must build them first, because setting and
 * loading only touch entries that exist. Gains can also gather in a separate tally, which a
 * delayed routine empties.
 */
#include "game/items/store/MyResources.h"

#include <algorithm>

#include "engine/object/Describe.h"
#include "game/common/Actions.h"
#include "game/common/goods/Bibl_AllZasoby.h"
#include "game/effects/MyPartikle.h"
#include "game/save/DataCr.h"

DESCRIBE(ZasobyInfo, Type, ilosc)
DESCRIBE(MyResources, biblAllZasoby)
DESCRIBE(MojeZasoby, myResources)

void MyResources::Inicjalizacja() {
    Log::Message("Inicjalizacja " + name, this);
    ZasobyInfoList.clear();
    ZasobyInfoDict = {};
    GetItemsAmmountList = {};
    for (const Shared<ZasobData>& record : biblAllZasoby->AllItemsTypeList) {
        Shared<ZasobyInfo> entry = Shared<ZasobyInfo>::New(record->ItemTyp, 0);
        ZasobyInfoList.push_back(entry);
        if (ZasobyInfoDict.Find(record->ItemTyp)) Log::Error("Juz jest taki zasob w slowniku", this);
        else ZasobyInfoDict[record->ItemTyp] = entry;
    }
}

int MyResources::GetItemsAmmount(Zasoby::ItemType type) const {
    const Shared<ZasobyInfo>* entry = ZasobyInfoDict.Find(type);
    return entry ? (*entry)->ilosc : 0;
}

int MyResources::GetCenaItemsu(Zasoby::ItemType type) const {
    Shared<ZasobData> record = biblAllZasoby->GetZasobyData(type);
    return record ? record->Cena : 0;
}

void MyResources::SetItems(Zasoby::ItemType type, int ile) {
    if (Shared<ZasobyInfo>* entry = ZasobyInfoDict.Find(type)) (*entry)->ilosc = ile;
}

void MyResources::AddItems(Zasoby::ItemType type, int ile, bool PokazKomunikat) {
    // Added up in 64 bits, since 1000000000 + 2000000000 would overflow an int; the sum is then
    // cut back to Most. A negative amount stops at 0.
    SetItems(type, static_cast<int>(std::clamp<int64_t>(int64_t{GetItemsAmmount(type)} + ile, 0, Most)));
    Actions::ChangedItemsIlosc.Raise(this, type);
    if (PokazKomunikat) KomunikatODodaniu(type, ile);
}

void MyResources::ZabierzZasoby(Zasoby::ItemType type, int ile) {
    // A negative amount counts as 0, so taking never adds. Taking 5 from 3 leaves 0.
    SetItems(type, std::max(0, GetItemsAmmount(type) - std::max(0, ile)));
    Actions::ChangedItemsIlosc.Raise(this, type);
}

void MyResources::KomunikatODodaniu(Zasoby::ItemType type, int ile) {
    Log::Message("Dodano zasoby: " + Zasoby::NameOf(type) + "  " + std::to_string(ile), this);
    GetItemsAmmountList[type] += ile;
    if (!MyPartikle::instance) return;
    // Each gain starts the wait again: 2 and then 3 more 0.4 s later are announced as 5, 0.6 s
    // after the second. Without a MyPartikle the tally simply waits for a later announcement.
    announcement.Stop();
    announcement = MyPartikle::instance->StartRoutine(Announce());
}

Routine MyResources::Announce() {
    co_await Seconds(0.6f);
    std::vector<Zasoby::ItemType> pending;
    // The types are copied out first, because a listener may add resources and so change the map
    // while it is being walked.
    for (const auto& [type, gained] : GetItemsAmmountList) pending.push_back(type);
    for (Zasoby::ItemType type : pending) {
        if (int gained = GetItemsAmmountList[type]; gained >= 1) {
            // Cleared before the event is raised, so that a gain made by a listener is kept for
            // the next announcement.
            GetItemsAmmountList[type] = 0;
            Actions::ZebranoTakieZasoby.Raise(type, gained);
        }
    }
}

void MyResources::UsunWszystkieZasobyKtoreMam() {
    for (const Shared<ZasobData>& record : biblAllZasoby->AllItemsTypeList) {
        SetItems(record->ItemTyp, 0);
        Actions::ChangedItemsIlosc.Raise(this, record->ItemTyp);
    }
    biblAllZasoby->Inicialize();
}

void MyResources::Save(const std::string& ending) const {
    for (const Shared<ZasobyInfo>& entry : ZasobyInfoList) DataCr::instance->SaveInt(Zasoby::NameOf(entry->Type) + ending, entry->ilosc);
}

void MyResources::Load(const std::string& ending) {
    if (!DataCr::instance) return;   // a scene on its own: nothing is saved
    // Saved amounts are brought back into the range from 0 to Most.
    for (const auto& [type, entry] : ZasobyInfoDict) entry->ilosc = Clamp(DataCr::instance->LoadInt(Zasoby::NameOf(type) + ending), 0, Most);
}

// --- The captain's

void MojeZasoby::Start() {
    // The entries must exist before Inicialize loads into them. The instance is set after that, so
    // whoever finds it finds loaded amounts.
    myResources->Inicjalizacja();
    Inicialize();
    if (!instance) instance = this;
    Actions::BeforeSaveZmienne.Add(this, &MojeZasoby::SaveZasoby);
}

void MojeZasoby::OnDestroy() { Actions::BeforeSaveZmienne.Remove(this, &MojeZasoby::SaveZasoby); }

void MojeZasoby::Inicialize() {
    myResources->biblAllZasoby->Inicialize();
    myResources->Load("");
}

void MojeZasoby::WyczyscZasoby() {
    // Raises no event, unlike UsunWszystkieZasobyKtoreMam.
    for (const Shared<ZasobyInfo>& entry : myResources->ZasobyInfoList) entry->ilosc = 0;
}
