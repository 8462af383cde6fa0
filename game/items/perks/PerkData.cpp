/*
 * Keeps the perks of a trip, the totals they add up to, and the saved lists of names from which
 * both can be built again. Begin clears the totals and lets each perk add its share, so a save
 * needs only names. Perks gained between trips gather in one list; a new trip reads it, adds what
 * the captain wears and empties it. SavePerkList writes those in force to a second list and copies
 * the gathered ones to a third, for going on, breaking off or repeating a place.
 */
#include "game/items/perks/PerkData.h"

#include <algorithm>
#include <ranges>

#include "engine/language/Language.h"
#include "engine/object/Describe.h"
#include "game/common/Actions.h"
#include "game/hud/MenagerPowiadomien.h"
#include "game/items/perks/Perk.h"
#include "game/items/windows/SO_CharacterEquipment.h"
#include "game/items/windows/SO_Equipment_Item.h"
#include "game/save/DataCr.h"

DESCRIBE(PerkData, AllPerks, Tarcza, DamageInc, MaxHealthIncrease, FireRateIncrease, ReloadSpeedIncrease, TrippleShot, BugSpray1, BugSpray2, Rocket, MoreTime, Popcorn, SpareHeart)
DESCRIBE(OnEnableResetPerkData, perkData)

static constexpr const char *UsedInRun = "PerkiWGrze", *FoundBefore = "MyPerks_NaStarcie";
static constexpr const char* WonBefore = "PerkiSprzedWyprawy";   // so many of those in force, the first ones; the others were worn

std::vector<Ref<Perk>> PerkData::Found() const {
    std::vector<Ref<Perk>> found = AllPerks;
    const int zone = DataCr::instance ? DataCr::instance->InstDataKlas->Level : 1;
    // Without a save, or with a level below 1, the zone counts as 1, so the perks of the first
    // zone are still there.
    std::erase_if(found, [&](const Ref<Perk>& perk) { return perk->FromLevel > std::max(zone, 1); });
    return found;
}

Ref<Perk> PerkData::GetPerkByName(const std::string& name) const {
    for (const Ref<Perk>& perk : AllPerks) {
        if (perk && perk->name == name) return perk;
    }
    for (const Ref<SO_Equipment_Item>& item : Assets::Find<SO_CharacterEquipment>("Captain/Equipment")->Items) {   // some are only for sale
        // The cast gives null for equipment that isn't a power-up, and such items are passed over.
        auto* helps = dynamic_cast<SO_PowerUp*>(item.get());
        if (helps && helps->perk && helps->perk->name == name) return helps->perk;
    }
    return nullptr;
}

std::vector<Ref<Perk>> PerkData::Saved(const char* key) const {
    std::vector<Ref<Perk>> perks;
    if (!DataCr::instance) return perks;
    for (const std::string& name : DataCr::instance->LoadListString(key)) {
        // A name that fits no perk is dropped without a word, so the result can be shorter than
        // the saved list.
        if (Ref<Perk> perk = GetPerkByName(name)) perks.push_back(perk);
    }
    return perks;
}

std::vector<Ref<Perk>> PerkData::GetPerkiNaStart() const { return Saved(KeyForPerkData); }

void PerkData::DodajPerkiZdobytePozaGra(const std::string& name) {
    List<std::string> names = DataCr::instance->LoadListString(KeyForPerkData);
    names->push_back(name);
    DataCr::instance->SaveListString(KeyForPerkData, names);
    Log::Message("Dodano perk: " + name + " do listy perków poza grą.");
    DataCr::instance->SaveZmienneWithDelley(true);
}

void PerkData::KasujeUzbieranePerkiNaMyShip() { DataCr::instance->SaveListString(KeyForPerkData, List<std::string>::New()); }

void PerkData::Begin(std::vector<Ref<Perk>> perks) {
    // All totals must be back at nothing before the perks are activated, since most of them add to
    // what is there. A new total in PerkData belongs here, too.
    Tarcza = DamageInc = MaxHealthIncrease = BugSpray1 = BugSpray2 = Rocket = MoreTime = Popcorn = SpareHeart = 0;
    FireRateIncrease = ReloadSpeedIncrease = 0;
    TrippleShot = false;
    ListaObjDoZespawnowania.clear();
    BroughtHere = 0;
    Used_perks_List = std::move(perks);
    // No captain is passed: this may run where there is none, and he gets his extra life when his
    // own component is enabled.
    for (const Ref<Perk>& perk : Used_perks_List) perk->Activate(*this, nullptr);
}

bool PerkData::UseSpareHeart() {
    if (SpareHeart < 1) return false;
    --SpareHeart;
    // One card goes with the heart, or a trip that is saved and loaded would count it again.
    const auto card = std::ranges::find(Used_perks_List, "SpareHeart", &Perk::ParkName);
    if (card != Used_perks_List.end()) Used_perks_List.erase(card);
    return true;
}

void PerkData::ResetOnNewGame() {
    Log::Message("Reset Perk Data");
    std::vector<Ref<Perk>> perks = GetPerkiNaStart();
    // Counted before the worn ones are added: three won and two worn make five, and 3 is saved.
    // TellOfFound and TakeBack rely on the won ones standing first.
    DataCr::instance->SaveInt(WonBefore, static_cast<int>(perks.size()));
    for (const Ref<Perk>& perk : Assets::Find<SO_CharacterEquipment>("Captain/Equipment")->ZabierzNaWyprawe()) perks.push_back(perk);
    // Must come after the list was read above, or the trip would begin without them.
    KasujeUzbieranePerkiNaMyShip();   // what is gained from now on is for the trip after this one
    Begin(std::move(perks));
}

void PerkData::TellOfFound() const {
    const Ref<MenagerPowiadomien> notes = FindAny<MenagerPowiadomien>();
    std::vector<Ref<Perk>> perks;   // each kind once
    for (const Ref<Perk>& one : std::views::take(Used_perks_List, DataCr::instance->LoadInt(WonBefore))) {
        if (std::ranges::count(perks, one) == 0) perks.push_back(one);
    }
    if (!notes || perks.empty()) return;
    constexpr size_t Explained = 2, InALine = 2;   // of more he would read too much at once
    if (perks.size() <= Explained) {
        for (const Ref<Perk>& perk : perks) {
            // The text is given as a function with its own hold on the perk, so it can still be
            // made after this method has returned.
            notes->Add(perk->icon, [perk] { return Language::Text("PerkHelps") + " " + Language::Text(perk->GetTytulNameForTransl()) + "\n" + Language::Text(perk->GetOpisNameForTransl()); });
        }
        return;
    }
    notes->Add(perks.front()->icon, [perks] {
        std::string text = Language::Text("PerkHelps");
        // Two titles to a line: three of them read "A, B,", then "C" on the next.
        for (size_t i = 0; i < perks.size(); ++i) text += (i == 0 ? " " : i % InALine == 0 ? ",\n" : ", ") + Language::Text(perks[i]->GetTytulNameForTransl());
        return text;
    });
}

static void CopyList(const char* from, const char* to) {
    // A list that was never saved leaves the other one as it is, instead of emptying it.
    if (!DataCr::instance->InstDataKlas->StringListDict->Contains(from)) return;
    // The names go into a list of their own, so that adding to one later doesn't change the other.
    auto names = List<std::string>::New();
    *names = *DataCr::instance->LoadListString(from);
    DataCr::instance->SaveListString(to, names);
}

void PerkData::SavePerkList() {
    auto names = List<std::string>::New();
    for (const Ref<Perk>& perk : Used_perks_List) names->push_back(perk->name);
    DataCr::instance->SaveListString(UsedInRun, names);
    CopyList(KeyForPerkData, FoundBefore);
}

// Undoes what was gained since the last SavePerkList: with A at that time and A and B now, only A
// stays.
void PerkData::ForgetFoundHere() { CopyList(FoundBefore, KeyForPerkData); }

void PerkData::LoadPerki() { Begin(Saved(UsedInRun)); }

void PerkData::TakeBack() {
    int won = DataCr::instance->LoadInt(WonBefore);
    for (const Ref<Perk>& perk : Saved(UsedInRun)) {
        // Goes by the order kept since the trip began: with 3 won, the first three return to the
        // gathered perks and the rest to the equipment.
        if (won-- > 0) DodajPerkiZdobytePozaGra(perk->name);
        else Assets::Find<SO_CharacterEquipment>("Captain/Equipment")->TakeBack(*perk);
    }
    // Emptied at the end, so that a second call has nothing to give back twice.
    DataCr::instance->SaveListString(UsedInRun, List<std::string>::New());
}

// Listens only while enabled; each Add needs the Remove below with the same method.
void OnEnableResetPerkData::OnEnable() { Actions::OnNewGamePlayIsStart.Add(this, &OnEnableResetPerkData::ResetP); }
void OnEnableResetPerkData::OnDisable() { Actions::OnNewGamePlayIsStart.Remove(this, &OnEnableResetPerkData::ResetP); }
