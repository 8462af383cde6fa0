/*
 * Sets the air clock of a visit and raises the events that ask for waves and chasers, without
 * creating an enemy itself. OnEnable starts two chains. NaStart works out the stage, the waves and
 * the air after 1 s and leads to NaStart2, which books each wave as a delayed call of its own.
 * SprawdzajCoJakisCzas looks every 10 s, from the 7th second on, whether chasers may come.
 */
#include "game/combat/waves/EnemyWaveControler.h"

#include <algorithm>

#include "engine/object/Describe.h"
#include "game/common/Actions.h"
#include "game/common/MyFunction.h"
#include "game/flow/GameMenager.h"
#include "game/hud/bars/UI_Tlen_Pasek.h"
#include "game/items/perks/PerkData.h"
#include "game/planet/visit/MiningPlanet.h"
#include "game/planet/visit/Place_Manager.h"
#include "game/save/DataCr.h"
#include "game/save/SavedKeys.h"

DESCRIBE(EnemyWaveControler, NaStart, NaStart2, SpamujFale, SprawdzajCoJakisCzas)

static constexpr int BetweenWaves = 15;   // s
// How long the air of a planet lasts: a little, a wave's time for each wave, and what perks add.
static constexpr int AirBeside = 21, AirBesideForBeginners = 51, AirOfAPerk = 20, LeastAir = 60, MostAir = 260;   // s
static constexpr int PlacesOfABeginner = 4;

void EnemyWaveControler::OnEnable() {
    MaxFalScigajacych = 5;
    CallLater("NaStart", 1);
    CallLater("SprawdzajCoJakisCzas", 7, 10);
}

void EnemyWaveControler::NaStart() {
    if (MiningPlanet::IsActive()) {
        // OnEnable has already booked the chaser check, so that one has to go too.
        CancelCalls();
        return SetEnabled(false);
    }
    const Ref<Place_Manager>& visit = Place_Manager::instance;
    KtoryStage = visit && visit->SetMiejscaSkr ? visit->SetMiejscaSkr->IndexIDWArea : 0;
    IleFall = KtoryStage + 1;
    bool knowsTheGame = DataCr::instance && DataCr::instance->LoadInt(SavedKeys::PlacesInThisArea) >= PlacesOfABeginner;
    const Ref<GameMenager>& flow = GameMenager::instance;
    int perk = flow && flow->PerkDataSO ? flow->PerkDataSO->MoreTime : 0;
    const int air = std::max((knowsTheGame ? AirBeside : AirBesideForBeginners) + BetweenWaves * IleFall, LeastAir);   // what perks add comes on top, or the first places would have no more
    // At stage 0 a beginner gets 51 + 15 = 66 s. Whoever knows the game has 21 + 15 = 36, raised
    // to 60, and one perk makes that 80. The upper bound comes last, so perks can't pass 260.
    TimeNaStage = static_cast<float>(std::min(air + AirOfAPerk * perk, MostAir));
    if (const Ref<UI_Tlen_Pasek>& clock = UI_Tlen_Pasek::Instance) {
        clock->MaxCzas = TimeNaStage;
        clock->RozwalPlanete = false;
        clock->WlaczOdliczanie();
    }
    CallLater("NaStart2", 1);
}

void EnemyWaveControler::NaStart2() {
    // Three waves come 2, 17 and 32 s after this call.
    for (int i = 0; i < IleFall; ++i) CallLater("SpamujFale", static_cast<float>(BetweenWaves * i + 2));
}

// The two starting steps count as well: until NaStart2 has run no wave is booked, and the answer
// would be no before the first one.
bool EnemyWaveControler::BringsMore() const { return CallPending("NaStart") || CallPending("NaStart2") || CallPending("SpamujFale"); }

void EnemyWaveControler::SpamujFale() { Actions::StartSpamingWave.Raise(); }

// Beginners get fewer of them, and nobody gets any while he sees an enemy.
void EnemyWaveControler::SprawdzajCoJakisCzas() {
    if (MaxFalScigajacych < 1) return;
    bool beginner = !DataCr::instance || DataCr::instance->InstDataKlas->Level < 3;
    // A beginner's first two checks just lower the number from 5 to 3. His chasers can come from
    // the third check on, 27 s after OnEnable, and three times at most.
    if (MaxFalScigajacych >= 4 && beginner) {
        --MaxFalScigajacych;
        return;
    }
    MyFunction& board = *MyFunction::Shared();
    for (const Ref<Object>& enemy : board.EnemyList) {
        // Leaves before the number is lowered, so a check that finds an enemy in view costs
        // nothing and the next one tries again 10 s later.
        if (enemy && board.CzyWKamerze(enemy->Position())) return;
    }
    --MaxFalScigajacych;
    Actions::StartSpamingWrogowScigajacych.Raise();
}
