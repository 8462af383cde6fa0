#pragma once

#include <vector>

#include "game/combat/waves/EnemyGroup.h"
#include "game/combat/waves/PortalSpawner.h"

class CreatorStatkuPir;

// Opens a visit to a planet: the first wave, those who fly in from outside, and the enemies with meat that hunters look
// for. What it brought goes when it is switched off. The object that has it wakes when the captain has left the lander.
class SpamowanieWrogowNaPlanecie : public PortalSpawner {
public:
    using CompWrogowDoSpamowanie = EnemyGroup;
    std::vector<CompWrogowDoSpamowanie> Enemys_WPlanecie;      // with meat
    std::vector<CompWrogowDoSpamowanie> Enemys_Przylatujace;   // from outside
    Ref<CreatorStatkuPir> PirateShips;                         // who brings one into the sky; may be none
    int IleWrogowZMieskiemNATaPlanete = 0;                     // still to come
    std::vector<Ref<Object>> ZespamowaniWrogowie, ZespamowaniWrogowieNaPlanecie;   // from outside; with meat

    void WczytujeIleWrogowZMiesem();                 // as many as the planet still has
    void SpamowanieWrogowWPlanecie();                // the next ones with meat, unless some are about
    void UsunWszystkiZespamowanychWrogow();

    void Start();
    void OnEnable();
    void OnDisable();

private:
    void StartSpamowanie();
    void SpamujTychNaPlanecie();
    void SpamujTePrzylatujace();
};
