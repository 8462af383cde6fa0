/*
 * Keeps the hold as a flat list with one entry per unit, so counts and weight are worked out from
 * it anew at each request. Lists are saved as names of goods through DataCr. SaveToCoMam also
 * notes how many units had been sent ahead when the place was begun, and TakeBackSentFromHere
 * takes back what was added after that mark. LoadSent restores both list and mark, so it has to
 * come before such a taking back on a trip that goes on.
 */
#include "game/captain/carrying/MagazynStatku.h"

#include <algorithm>
#include <span>

#include "engine/object/Describe.h"
#include "engine/object/Object.h"
#include "game/common/goods/Bibl_AllZasoby.h"
#include "game/flow/GameMenager.h"
#include "game/hud/counters/TextResources_Manager.h"
#include "game/save/DataCr.h"
#include "game/ship/stores/ZasobyNaStatku.h"

DESCRIBE(MagazynStatku, CoNaStatku, MaxWaga)

void MagazynStatku::Dodanie(Zasoby::ItemType type, int amount) {
    if (amount <= 0) return;
    CoNaStatku.insert(CoNaStatku.end(), static_cast<size_t>(amount), type);
    ShowCount(type);
}

void MagazynStatku::ShowCounts() const {
    for (const auto& [type, count] : JakieZasobyMam()) ShowCount(type);
}

void MagazynStatku::ShowCount(Zasoby::ItemType type) const {
    Ref<TextResources_Manager> row = GameMenager::instance ? GameMenager::instance->TextResources_Manager_InMiniShip : nullptr;
    // The row gets the whole count of the type, not what was added.
    if (row) row->OnChange(type, JakieZasobyMam().Get(type));
}

float MagazynStatku::WagaOf(Zasoby::ItemType type) {
    Shared<ZasobData> data = Assets::Find<Bibl_AllZasoby>("AllZasoby")->GetZasobyData(type);
    // Goods without data weigh nothing, so they add nothing towards MaxWaga.
    return data ? data->Waga : 0;
}

float MagazynStatku::Waga() const {
    float all = 0;
    for (const auto& [type, count] : JakieZasobyMam()) all += WagaOf(type) * static_cast<float>(count);
    return all;
}

Map<Zasoby::ItemType, int> MagazynStatku::JakieZasobyMam() const {
    Map<Zasoby::ItemType, int> counts;
    for (Zasoby::ItemType type : CoNaStatku) ++counts[type];
    return counts;
}

static void SaveNames(const char* list, std::span<const Zasoby::ItemType> goods) {
    auto names = List<std::string>::New();
    for (Zasoby::ItemType type : goods) names->push_back(Zasoby::NameOf(type));
    DataCr::instance->SaveListString(list, names);
}

static std::vector<Zasoby::ItemType> LoadNames(const char* list) {
    std::vector<Zasoby::ItemType> goods;
    for (const std::string& name : DataCr::instance->LoadListString(list)) {
        Zasoby::ItemType type;
        // A saved name that no longer parses is dropped, so the list may come back shorter than it
        // was saved.
        if (Zasoby::TryParse(name, type)) goods.push_back(type);
    }
    return goods;
}

void MagazynStatku::SaveToCoMam() {
    SaveNames(AtStart, CoNaStatku);
    sentBefore = SentAhead.size();
    SaveSent();
}

void MagazynStatku::LoadToCoMialemNaStatku(const char* list) {
    CoNaStatku = LoadNames(list);
    JestemPelny = false;
}

static constexpr const char *Sent = "WyslaneStad", *SentBefore = "WyslaneWczesniej";   // games of earlier days have only what was sent from there

void MagazynStatku::SaveSent() const {
    SaveNames(Sent, SentAhead);
    DataCr::instance->SaveInt(SentBefore, static_cast<int>(sentBefore));
}

void MagazynStatku::LoadSent() {
    SentAhead = LoadNames(Sent);
    sentBefore = static_cast<size_t>(std::max(0, DataCr::instance->LoadInt(SentBefore)));
}

void MagazynStatku::TakeBackSentFromHere() {
    // Runs from the end, so that erasing doesn't shift the entries still to be looked at. With 5
    // sent and a mark of 3 it visits 4, then 3, and stops; a mark at or past the end visits
    // nothing.
    for (size_t i = SentAhead.size(); i-- > sentBefore;) {
        const Zasoby::ItemType type = SentAhead[i];
        if (type == Zasoby::BuildingTokens || type == Zasoby::LifeShot) continue;   // these lie there only once
        ZasobyNaStatku::instance->PobierzZasoby(type, 1);
        SentAhead.erase(SentAhead.begin() + static_cast<std::ptrdiff_t>(i));
    }
    SaveSent();
}
