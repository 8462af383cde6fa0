/*
 * Keeps track of a room's broken wall blocks, puts a repair point on each and carries both through
 * saved games. RoomInfo's event brings a destroyed block to OnScianaRozwalona; Napraw and Forget
 * take it off the list again, and the alarm stops when the list is empty. Blocks are listed by
 * their place in RoomInfo::Sciany, so the list has to be rebuilt whenever that vector loses
 * entries. Start loads the state, and BeforeSaveZmienne writes it under keys made from the saved
 * object's name.
 */
#include "game/ship/walls/Room_DestrManager.h"

#include <algorithm>

#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "game/common/Actions.h"
#include "game/effects/EfektRozw.h"
#include "game/interiors/Room.h"
#include "game/save/Dane_Miejsca_Manager.h"
#include "game/save/ObiektZapisywalny.h"
#include "game/ship/layout/MyShip_Spamer.h"
#include "game/ship/walls/BoxLife.h"
#include "game/ship/walls/ForFix.h"
#include "game/ship/walls/RoomInfo.h"

DESCRIBE(Room_DestrManager, PrefabForix, RozwalRandomSciany)

void Room_DestrManager::OnCreate() {
    room = object->Get<Room>();
    roomInfo = object->Get<RoomInfo>();
    obiektZapisywalny = object->Get<ObiektZapisywalny>();
    if (roomInfo) roomInfo->OnScianaRzozwEvent.Add(this, &Room_DestrManager::OnScianaRozwalona);
}

void Room_DestrManager::OnEnable() { Actions::BeforeSaveZmienne.Add(this, &Room_DestrManager::BeforeSaveZmienne); }
void Room_DestrManager::OnDisable() { Actions::BeforeSaveZmienne.Remove(this, &Room_DestrManager::BeforeSaveZmienne); }

void Room_DestrManager::Start() {
    LoadDane();
    if (Ref<MyShip_Spamer> builder = Builder()) builder->ZaplanujOdswiezenieKolizjiWspolnejPodlogi();
}

Ref<MyShip_Spamer> Room_DestrManager::Builder() const { return object->GetAbove<MyShip_Spamer>(true); }
// A Nazwa of "Room7" gives "Room7Rozw" and "Room7Life". Callers check obiektZapisywalny first, as
// it is used here unchecked.
std::string Room_DestrManager::Key(const char* what) const { return obiektZapisywalny->Nazwa + what; }

int Room_DestrManager::NumberOf(const Ref<BoxLife>& block) const {
    // A block that isn't in Sciany yields the size of the list, say 12 for twelve walls, which is
    // no wall's number.
    return static_cast<int>(std::ranges::find(roomInfo->Sciany, block) - roomInfo->Sciany.begin());
}

// --- Breaking and mending ----------------------------------------------------------------------------------------------------

bool Room_DestrManager::CzySaJakiesRozwaloneSciany() const { return !ScianyKtoreSaRozwaloneID->empty(); }

// Pairs whose block or point has been destroyed are left out, so callers needn't check for them.
std::vector<Ref<ForFix>> Room_DestrManager::RepairPoints() const {
    std::vector<Ref<ForFix>> points;
    for (const auto& [block, point] : Forix) {
        if (block && point) points.push_back(point->Get<ForFix>());
    }
    return points;
}

void Room_DestrManager::OnScianaRozwalona(Ref<BoxLife> block) {
    Log::Message("Room_DestrManager.OnScianaRozwalona", this);
    int number = NumberOf(block);
    // A block reported again is still listed once, so a single erase by its number mends it.
    if (std::ranges::find(*ScianyKtoreSaRozwaloneID, number) == ScianyKtoreSaRozwaloneID.end()) ScianyKtoreSaRozwaloneID->push_back(number);
    Actions::OnScianaStatkuRozwalona.Raise(block);
    SpamujObiektForFix(block);
    Ref<MyShip_Spamer> builder = Builder();
    if (!builder) return;
    builder->OdswiezKolizjeWspolnejPodlogi(block);
    // Walls without an effect of their own share one.
    const Ref<EfektRozw>& effect = builder->EfektRozwSciany;
    // A block with its own effect doesn't get the shared one as well, and damage of type
    // WylaczBezEfektu, as RozwalRandomSciany deals it, breaks walls without any blast from here.
    if (!effect || block->EfektRozw_ || block->LastDamageInfo.DamageTypeT == DamageType::WylaczBezEfektu) return;
    effect->object->SetPosition(block->Middle());
    effect->RozwalTo(block->Middle());
}

void Room_DestrManager::SpamujObiektForFix(const Ref<BoxLife>& block) {
    // Napraw leaves the point in Forix, so a wall that breaks a second time gets its old one back
    // instead of a copy.
    if (Ref<Object> known = Forix.Get(block)) return known->SetActive(true);
    if (!PrefabForix) return;
    Ref<Object> point = Copy(PrefabForix, block->Middle(), {}, block->object);
    Forix[block] = point;
    point->Get<ForFix>()->Inicjalizacja(NumberOf(block), obiektZapisywalny, this, block, roomInfo);
}

void Room_DestrManager::Napraw(const Ref<BoxLife>& block) {
    block->Napraw();
    Log::Message("Naprawiono sciane " + std::to_string(block->LifeT) + "  |  ", this);
    // Erased before the check below, or the last repair would still find a broken wall and leave
    // the alarm on.
    std::erase(*ScianyKtoreSaRozwaloneID, NumberOf(block));
    if (!CzySaJakiesRozwaloneSciany()) roomInfo->WylaczAlram();
    if (Ref<MyShip_Spamer> builder = Builder()) builder->OdswiezKolizjeWspolnejPodlogi(block);
}

void Room_DestrManager::OpenFor(const std::function<void()>& makeWay) {
    // Collected first, because Forget removes entries from Forix and would disturb a loop over it.
    std::vector<Ref<BoxLife>> broken;
    for (const auto& [block, point] : Forix) {
        if (block && block->IsDestroyed()) broken.push_back(block);
    }
    // WallBlocks::Follow keeps a destroyed block active even without a tile. Mended for the
    // moment, a block whose tile makeWay removes does step aside, and its inactive object shows
    // that below. This mends the blocks alone, so the list of broken numbers stays as it is.
    for (const Ref<BoxLife>& block : broken) block->Napraw();
    makeWay();
    for (const Ref<BoxLife>& block : broken) {
        // With holes in blocks 3 and 7 and a way made through 3, block 7 is broken again and keeps
        // its number and repair point, while 3 is forgotten.
        if (block->object->ActiveSelf()) block->WylaczTakJakbyBylZabity();   // it lies elsewhere
        else Forget(block);
    }
}

// It stepped aside for a way through. Mended, it would close that.
void Room_DestrManager::Forget(const Ref<BoxLife>& block) {
    block->LifeT = roomInfo->MaxLife;
    std::erase(*ScianyKtoreSaRozwaloneID, NumberOf(block));
    if (!CzySaJakiesRozwaloneSciany()) roomInfo->WylaczAlram();
    // Held here because the entry is removed next, while the point itself is still needed for
    // deleting its saved values and destroying it.
    const Ref<Object> point = Forix.Get(block);
    Forix.Remove(block);
    if (!point) return;
    point->Get<ForFix>()->DeleteZmienne();
    Destroy(point);
}

void Room_DestrManager::AktualizujRozwaloneScianyPoUpdate() {
    // Built anew rather than corrected, since the numbers may have shifted. LifeT decides:
    // anything below 1 is broken.
    ScianyKtoreSaRozwaloneID->clear();
    for (size_t i = 0; i < roomInfo->Sciany.size(); ++i) {
        const Ref<BoxLife>& block = roomInfo->Sciany[i];
        if (!block || block->LifeT >= 1) continue;
        ScianyKtoreSaRozwaloneID->push_back(static_cast<int>(i));
        // A block with a point is already set up as a hole and needs only its new number. The
        // others, such as those hit by the blasts of a room that held, are switched off and get a
        // point here.
        if (Forix.Get(block)) continue;
        block->WylaczTakJakbyBylZabity();
        SpamujObiektForFix(block);
    }
}

void Room_DestrManager::AktualizajciaForFix() {
    // The keys are gathered first, so that Forix isn't changed while it is being walked through.
    std::vector<Ref<BoxLife>> gone;
    for (const auto& [block, point] : Forix) {
        if (!block || !point) gone.push_back(block);
    }
    for (const Ref<BoxLife>& block : gone) Forix.Remove(block);
}

void Room_DestrManager::AktualizujLifeAllScian() {
    LifeAllScian->clear();
    for (const Ref<BoxLife>& block : roomInfo->Sciany) {
        // Lives are stored without their numbers, so they match the walls by position only while
        // Sciany has no empty entries; UpdateScianaInfo erases those before it calls this.
        if (block) LifeAllScian->push_back(block->LifeT);
    }
}

void Room_DestrManager::RozwalRandomSciany(int Ile) {
    std::vector<Ref<BoxLife>> standing;
    const float middle = room->GetBounds().center.y;
    // Only active blocks above the room's middle count, which spares the floor: with the middle at
    // 10, a block at 12 may break and one at 8 may not.
    std::ranges::copy_if(roomInfo->Sciany, std::back_inserter(standing), [&](const Ref<BoxLife>& block) { return block && block->object->Active() && block->Middle().y > middle; });
    for (int i = 0; i < Ile && !standing.empty(); ++i) {
        const Ref<BoxLife>& block = Random::Of(standing);
        // 1000 is far above the default life of 4, so a single hit is meant to be enough.
        DamageInfo damage(block->object, 1000, 0, DamageType::WylaczBezEfektu);
        block->TakeDamage(damage);
    }
}

// --- What the saved game keeps -------------------------------------------------------------------------------------------------

void Room_DestrManager::BeforeSaveZmienne() {
    Ref<Dane_Miejsca_Manager> place = Dane_Miejsca_Manager::instance;
    if (!obiektZapisywalny || !place || !Builder()) return;
    if (!CzySaJakiesRozwaloneSciany()) roomInfo->WylaczAlram();
    // Breaking and mending don't touch LifeAllScian, so it is read afresh just before it is
    // written.
    AktualizujLifeAllScian();
    place->SaveListInt(Key("Rozw"), ScianyKtoreSaRozwaloneID);
    place->SaveListInt(Key("Life"), LifeAllScian);
}

void Room_DestrManager::LoadDane() {
    Ref<Dane_Miejsca_Manager> place = Dane_Miejsca_Manager::instance;
    if (!obiektZapisywalny || !place || !Builder()) return;
    const std::vector<Ref<BoxLife>>& walls = roomInfo->Sciany;
    List<int> broken = place->LoadListInt(Key("Rozw")), lives = place->LoadListInt(Key("Life"));
    // Dead blocks that aren't listed as broken: the room was just blowing up when he left, and has held.
    for (size_t i = 0; i < std::min(lives.size(), walls.size()); ++i) walls[i]->LifeT = lives[i] > 0 ? lives[i] : roomInfo->MaxLife;
    for (int number : broken) {
        bool known = number >= 0 && number < static_cast<int>(walls.size());
        // Numbers beyond the walls are dropped, and those already listed are skipped, so no block
        // is listed twice.
        if (!known || std::ranges::find(*ScianyKtoreSaRozwaloneID, number) != ScianyKtoreSaRozwaloneID.end()) continue;
        const Ref<BoxLife>& block = walls[static_cast<size_t>(number)];
        if (!block->object->ActiveSelf()) {   // a way leads through there
            block->LifeT = roomInfo->MaxLife;
            continue;
        }
        ScianyKtoreSaRozwaloneID->push_back(number);
        block->LifeT = 0;
        block->WylaczTakJakbyBylZabity();
        SpamujObiektForFix(block);
    }
    // The saved lists say nothing of the alarm; it follows from whether a wall is broken.
    if (CzySaJakiesRozwaloneSciany()) roomInfo->WlaczAlarm();
}

void Room_DestrManager::DeleteZmienne() {
    Ref<Dane_Miejsca_Manager> place = Dane_Miejsca_Manager::instance;
    // Without a name the keys would be plain "Rozw" and "Life", which point to no particular room.
    // Unlike loading and saving, this needs no builder.
    if (!obiektZapisywalny || obiektZapisywalny->Nazwa.empty() || !place) return;
    for (const Ref<ForFix>& point : RepairPoints()) point->DeleteZmienne();
    place->DeleteListInt(Key("Rozw"));
    place->DeleteListInt(Key("Life"));
    Log::Message("Usunieto zmienne z Room_DestrManager", this);
}

void Room_DestrManager::UsunTenObiektGdyWPrieview() {
    SetEnabled(false);
    // Only this component is destroyed, not the room it sits on.
    Destroy(Ref<Component>(this));
}

void Room_DestrManager::UsunZmienneTegoObiektu() { DeleteZmienne(); }
