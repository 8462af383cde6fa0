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
    if (row) row->OnChange(type, JakieZasobyMam().Get(type));
}

float MagazynStatku::WagaOf(Zasoby::ItemType type) {
    Shared<ZasobData> data = Assets::Find<Bibl_AllZasoby>("AllZasoby")->GetZasobyData(type);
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

void MagazynStatku::SaveToCoMam() {
    SaveNames(AtStart, CoNaStatku);
    sentBefore = SentAhead.size();
    SaveSentFromHere();
}

static constexpr const char* SentFromHere = "WyslaneStad";

void MagazynStatku::SaveSentFromHere() const { SaveNames(SentFromHere, std::span(SentAhead).subspan(std::min(sentBefore, SentAhead.size()))); }

void MagazynStatku::TakeBackSentFromHere() {
    for (const std::string& name : DataCr::instance->LoadListString(SentFromHere)) {
        Zasoby::ItemType type;
        if (!Zasoby::TryParse(name, type) || type == Zasoby::BuildingTokens || type == Zasoby::LifeShot) continue;   // these lie there only once
        ZasobyNaStatku::instance->PobierzZasoby(type, 1);
    }
    SaveNames(SentFromHere, {});
}

void MagazynStatku::LoadToCoMialemNaStatku(const char* list) {
    CoNaStatku.clear();
    JestemPelny = false;
    for (const std::string& name : DataCr::instance->LoadListString(list)) {
        Zasoby::ItemType type;
        if (Zasoby::TryParse(name, type)) CoNaStatku.push_back(type);
    }
}
