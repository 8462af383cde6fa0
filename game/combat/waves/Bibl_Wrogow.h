#pragma once

#include <cstdint>
#include <vector>

#include "engine/object/Asset.h"
#include "engine/object/Object.h"

// One kind of enemy.
struct CompWroga {
    Ref<Object> Szablon;               // template
    int MaxIlosc = 1;                  // most at once
    int FromLevel = 0;                 // appears from here on
    int Trudnosc = 1;                  // what one costs of a wave's budget
    float OpoznienieSpamowania = 0;    // s until the next one
    bool isGiant = false;              // too much beside the boss of the mechs
};

struct WrogDoFali {
    Ref<Object> Szablon;
    float OpoznienieSpamowania = 0;    // s
    bool isGiant = false;
};

// The enemies of each setting, and the waves made of them. The same arguments give the same wave. Each composer replaces
// its list: copy it before the next call.
class Bibl_Wrogow : public Asset {
public:
    std::vector<CompWroga> WrogowieChodzacyNaStatku, BardzoLatwiChodzacyNaStatku, LScigajacychNaPlanecie, ListaNaPlaneecieLatajace,
        ListaNaPlanecieChodzaca, ListaAllBosowNaPlanete, ListaWrogowAtakujacychStatek;
    std::vector<WrogDoFali> FalaScigajacychDoSpamwania, FalaDoSpamowania, FalaBossow;
    int MaxWrogowWFali = 50;
    std::vector<Ref<Object>> WrogowieDoIntro, WrogowieLatDoIntro;

    // --- How many may be alive inside the ship
    static int PobierzLimitPoczatkowychWrogowNaStatku(int level);
    static int PobierzLimitAktywnychWrogowNaStatku(int level);
    static int PobierzLiczbeAktywnychWrogow();
    static bool JestMiejsceNaWrogaNaStatku(int level) { return PobierzLiczbeAktywnychWrogow() < PobierzLimitAktywnychWrogowNaStatku(level); }

    // --- Waves
    std::vector<CompWroga> WrogowieWyskZDrzwi(int Seed, int Level, int Trudnosc) const;   // out of a door, in runs of one kind
    void GenerujBossa(int Level);                                                         // into FalaBossow
    void GenerujFaleScigajaca(int level, int KroraFala, int TrudnoscExtra, int limitWrogow);   // into FalaScigajacychDoSpamwania
    void GenerujFale(int level, int sstage, int FalaSeed, int limitWrogow);               // into FalaDoSpamowania
    void GenerujFaleAtakujacaStatek(int KtoreFala);                                       // into FalaDoSpamowania

private:
    struct Wave {
        int seed, budget, bonus;
        int number;                    // in the log
    };
    int PickKinds(const Wave& wave, int level, const std::vector<CompWroga>& kinds, std::vector<WrogDoFali>& result) const;
    void WalkKinds(const Wave& wave, std::vector<CompWroga> kinds, int limit, float delayFactor, std::vector<WrogDoFali>& result) const;
};
