#include "game/combat/waves/Bibl_Wrogow.h"

#include <algorithm>

#include "engine/data/Log.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "game/common/MyFunction.h"
#include "game/flow/GameMenager.h"

DESCRIBE(CompWroga, Szablon, MaxIlosc, FromLevel, Trudnosc, OpoznienieSpamowania, isGiant)
DESCRIBE(WrogDoFali, Szablon, OpoznienieSpamowania, isGiant)
DESCRIBE(Bibl_Wrogow, WrogowieChodzacyNaStatku, BardzoLatwiChodzacyNaStatku, LScigajacychNaPlanecie, ListaNaPlaneecieLatajace, ListaNaPlanecieChodzaca,
         ListaAllBosowNaPlanete, ListaWrogowAtakujacychStatek, MaxWrogowWFali, WrogowieDoIntro, WrogowieLatDoIntro)

namespace {

constexpr const char* NobodyYet = "Brak dostępnych wrogów na tym poziomie.";
constexpr const char* NobodyFits = "Nie wygenerowano żadnych wrogów dla tej fali.";

void AddEligible(const std::vector<CompWroga>& kinds, int level, std::vector<CompWroga>& eligible) {
    for (const CompWroga& kind : kinds) {
        if (level >= kind.FromLevel) eligible.push_back(kind);
    }
}

int Folded(uint64_t value) { return static_cast<int>(static_cast<uint32_t>(value) ^ static_cast<uint32_t>(value >> 32)); }

void Tell(size_t count, const std::string& wave, int spent) {
    Log::Message("Wygenerowano " + std::to_string(count) + " wrogów " + wave + "o trudności " + std::to_string(spent) + ".");
}

}

// --- Room aboard

int Bibl_Wrogow::PobierzLimitPoczatkowychWrogowNaStatku(int level) { return std::min(25 + 3 * std::clamp(level, 0, 100), 60); }
int Bibl_Wrogow::PobierzLimitAktywnychWrogowNaStatku(int level) { return std::min(35 + 3 * std::clamp(level, 0, 100), 80); }

int Bibl_Wrogow::PobierzLiczbeAktywnychWrogow() {
    if (!GameMenager::instance) return 0;
    const std::vector<Ref<Object>>& enemies = MyFunction::Shared()->EnemyList;
    return static_cast<int>(std::count_if(enemies.begin(), enemies.end(), [](const Ref<Object>& one) { return one && one->Active(); }));
}

// --- Out of doors

std::vector<CompWroga> Bibl_Wrogow::WrogowieWyskZDrzwi(int Seed, int Level, int Trudnosc) const {
    SeededRandom random(Seed);
    std::vector<CompWroga> eligible, result;
    AddEligible(WrogowieChodzacyNaStatku, Level, eligible);
    if (eligible.empty()) {
        Log::Warning(NobodyYet);
        return result;
    }
    int spent = 0;
    while (spent < Trudnosc && !eligible.empty()) {
        auto picked = eligible.begin() + random.Range(0, static_cast<int>(eligible.size()));
        int left = random.Range(1, std::max(picked->MaxIlosc, 1) + 1);
        for (; left > 0 && spent + picked->Trudnosc <= Trudnosc; --left) {
            result.push_back(*picked);
            spent += picked->Trudnosc;
        }
        eligible.erase(picked);
    }
    if (result.empty()) Log::Warning("Nie wygenerowano żadnych wrogów do fali.");
    else Tell(result.size(), "", spent);
    return result;
}

// --- Kinds picked one after the other, each at most once

int Bibl_Wrogow::PickKinds(const Wave& wave, int level, const std::vector<CompWroga>& kinds, std::vector<WrogDoFali>& result) const {
    result.clear();
    SeededRandom random(wave.seed);
    std::vector<CompWroga> eligible;
    AddEligible(kinds, level, eligible);
    if (eligible.empty()) {
        Log::Warning(NobodyYet);
        return -1;
    }
    int budget = wave.budget, spent = 0;
    auto full = [&] { return static_cast<int>(result.size()) >= MaxWrogowWFali; };
    while (budget >= 1 && !eligible.empty() && !full()) {
        auto picked = eligible.begin() + random.Range(0, static_cast<int>(eligible.size()));
        int most = std::max(picked->MaxIlosc, 1);
        int count = std::clamp(random.Range(1, most + 1) + wave.bonus, 1, most);
        for (; count > 0 && budget >= picked->Trudnosc && !full(); --count) {
            result.push_back({picked->Szablon, picked->OpoznienieSpamowania, picked->isGiant});
            budget -= picked->Trudnosc;
            spent += picked->Trudnosc;
        }
        eligible.erase(picked);
    }
    if (result.empty()) Log::Warning(NobodyFits);
    return spent;
}

void Bibl_Wrogow::GenerujFaleAtakujacaStatek(int KtoreFala) {
    Log::Message("TrudnoscFali " + std::to_string(KtoreFala + 10));
    int spent = PickKinds({KtoreFala, KtoreFala + 10, KtoreFala / 5, KtoreFala}, KtoreFala, ListaWrogowAtakujacychStatek, FalaDoSpamowania);
    if (!FalaDoSpamowania.empty()) Tell(FalaDoSpamowania.size(), "dla fali " + std::to_string(KtoreFala) + " ", spent);
}

void Bibl_Wrogow::GenerujBossa(int Level) {
    int spent = PickKinds({Level, 10 * Level, Level / 5, Level}, Level, ListaAllBosowNaPlanete, FalaBossow);
    if (!FalaBossow.empty()) Tell(FalaBossow.size(), "dla fali bossa ", spent);
}

// --- Kinds in shuffled order

void Bibl_Wrogow::WalkKinds(const Wave& wave, std::vector<CompWroga> kinds, int limit, float delayFactor, std::vector<WrogDoFali>& result) const {
    result.clear();
    if (limit <= 0 || limit > MaxWrogowWFali) limit = MaxWrogowWFali;
    if (kinds.empty()) return Log::Warning(NobodyYet);
    SeededRandom random(wave.seed);
    for (size_t n = kinds.size(); n > 1; --n) std::swap(kinds[static_cast<size_t>(random.Range(0, static_cast<int>(n)))], kinds[n - 1]);

    int left = wave.budget, spent = 0;
    for (const CompWroga& kind : kinds) {
        int room = limit - static_cast<int>(result.size());
        if (room <= 0 || kind.Trudnosc < 1 || left < kind.Trudnosc) continue;
        int affordable = std::min(kind.MaxIlosc, (left - spent) / kind.Trudnosc);
        if (affordable < 1) continue;
        int count = std::min(std::clamp(random.Range(1, affordable + 1) + wave.bonus, 1, kind.MaxIlosc), room);
        for (; count > 0 && left >= kind.Trudnosc; --count) {
            result.push_back({kind.Szablon, kind.OpoznienieSpamowania * delayFactor, kind.isGiant});
            left -= kind.Trudnosc;
            spent += kind.Trudnosc;
        }
    }
    if (result.empty()) Log::Warning(NobodyFits);
    else Tell(result.size(), "dla fali " + std::to_string(wave.number) + " ", spent);
}

void Bibl_Wrogow::GenerujFale(int level, int sstage, int FalaSeed, int limitWrogow) {
    uint64_t seed = static_cast<uint64_t>(static_cast<uint32_t>(level)) << 40 | static_cast<uint64_t>(static_cast<int64_t>(sstage)) << 16 |
                    static_cast<uint32_t>(FalaSeed);
    std::vector<CompWroga> eligible;
    AddEligible(ListaNaPlaneecieLatajace, level, eligible);
    AddEligible(ListaNaPlanecieChodzaca, level, eligible);
    WalkKinds({Folded(seed), 5 * sstage + 10 * level + 50, sstage / 5 + level / 5, sstage}, std::move(eligible), limitWrogow,
              std::max(1.0f, 1 - 0.05f * static_cast<float>(sstage)), FalaDoSpamowania);
}

void Bibl_Wrogow::GenerujFaleScigajaca(int level, int KroraFala, int TrudnoscExtra, int limitWrogow) {
    int budget = TrudnoscExtra + 5 * KroraFala + 2 * level + 10;
    Log::Message("TrudnoscFali " + std::to_string(budget));
    std::vector<CompWroga> eligible;
    AddEligible(LScigajacychNaPlanecie, level, eligible);
    WalkKinds({KroraFala ^ level, budget, KroraFala / 5 + level / 5, KroraFala}, std::move(eligible), limitWrogow,
              std::max(1.0f, 1 - 0.05f * static_cast<float>(KroraFala)), FalaScigajacychDoSpamwania);
}
