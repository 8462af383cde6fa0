/*
 * Four components that follow the list of living enemies on the shared board. One drops a weapon
 * when the captain is out of shots, one announces the end of a stage when the list is empty, one
 * damages enemies that strayed too far, and one praises a quick fall in their number. The first
 * and the third restart their 5 s check at each new level; the second acts on each kill, and the
 * last runs on an interval of its own.
 */
#include "game/combat/waves/RunWatchers.h"

#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "game/captain/PlayerVoiceManager.h"
#include "game/combat/guns/PickUp_Weapon.h"
#include "game/combat/guns/WeaponObject.h"
#include "game/common/Actions.h"
#include "game/common/fights/Contracts.h"
#include "game/common/MyFunction.h"

DESCRIBE(SpamujNaboje, MyFunctionsSkr, BronBibl, PickUpSzablon, SpamujCo5Sek)
DESCRIBE(StageFinishValidator, MyFunctionsSkr, AwaitRevival)
DESCRIBE(UsunWrogowJesliSaZaDalekoODPlayera, MyFunction, UsunWrogow)
DESCRIBE(EnemyLossMonitor, myFunction, interwalSprawdzania, progZmniejszenia, SprawdzajStraty)

static constexpr float Every = 5;   // s

// --- Shots

void SpamujNaboje::OnEnable() { Actions::NowyLewelRozpoczety.Add(this, &SpamujNaboje::NowyLewelRozpoczety); }
void SpamujNaboje::OnDisable() { Actions::NowyLewelRozpoczety.Remove(this, &SpamujNaboje::NowyLewelRozpoczety); }

void SpamujNaboje::NowyLewelRozpoczety() {
    // Cancelling first leaves one repetition, however many levels begin.
    CancelCalls("SpamujCo5Sek");
    CallLater("SpamujCo5Sek", Every, Every);
}

void SpamujNaboje::SpamujCo5Sek() {
    constexpr size_t Enough = 2;
    // A dropped weapon counts as taken once its object is gone or switched off, which makes room
    // for another.
    std::erase_if(Zespamowane, [](const Ref<Object>& one) { return !one || !one->ActiveSelf(); });
    const auto& enemies = MyFunctionsSkr->EnemyList;
    // The limit is tested before the drop: with two lying about a third may still come, with three
    // none does.
    if (Zespamowane.size() > Enough || enemies.empty()) return;
    int shots = 0;
    std::vector<Ref<WeaponObject>> useful;   // those that need shots
    for (const WeaponClass& weapon : BronBibl->WeaponsInf) {
        // Weapons with endless shots are neither counted nor offered. A captain who has such a
        // weapon still gets a drop once the others are all at 0, while a single shot left in one
        // of those prevents it.
        if (weapon.JakaBron->InfonityAmmo) continue;
        shots += weapon.Ile;
        useful.push_back(weapon.JakaBron);
    }
    const Ref<Object>& enemy = Random::Of(enemies);
    if (shots > 0 || !enemy || useful.empty()) return;
    Vector3 place = enemy->Position();
    Ref<Object> dropped = Pools::Get("P").Take(PickUpSzablon, Vector3(place.x, place.y, 0));
    Ref<PickUp_Weapon> pickUp = dropped->Get<PickUp_Weapon>();
    pickUp->WeponObj = Random::Of(useful);
    pickUp->SetImage(pickUp->WeponObj);
    Zespamowane.push_back(dropped);
}

// --- The end of a stage

void StageFinishValidator::OnEnable() { Actions::WrogZabity.Add(this, &StageFinishValidator::WrogZabity); }
void StageFinishValidator::OnDisable() { Actions::WrogZabity.Remove(this, &StageFinishValidator::WrogZabity); }

void StageFinishValidator::WrogZabity(Ref<Object> Wrog) {
    MyFunction& board = *MyFunctionsSkr;
    Log::Message("WrogZabity " + std::to_string(board.EnemyList.size()), this);
    ++board.Kills;
    // The fallen enemy must have left the list before the event is raised, or the last kill would
    // still find one enemy and the stage would go on.
    if (!board.EnemyList.empty() || board.CurrentGameState != MyFunction::GameState::GamePlay) return;
    if (!board.Player) return AwaitRevival();
    Actions::TriggerLevelComplete.Raise(Wrog ? Wrog->Position() : board.Player->Position());
}

void StageFinishValidator::AwaitRevival() {
    constexpr float GetsUp = 4;   // s
    const MyFunction& board = *MyFunctionsSkr;
    CancelCalls("AwaitRevival");
    // Asks again every 4 s until there is a captain. The cancel above keeps it to one waiting
    // call, even when several enemies die meanwhile.
    if (!board.Player) return CallLater("AwaitRevival", GetsUp);
    // Both conditions are tested anew, since enemies may have come or the game may have changed
    // state during the wait.
    if (board.EnemyList.empty() && board.CurrentGameState == MyFunction::GameState::GamePlay) Actions::TriggerLevelComplete.Raise(board.Player->Position());
}

// --- Lost enemies

void UsunWrogowJesliSaZaDalekoODPlayera::OnEnable() { Actions::NowyLewelRozpoczety.Add(this, &UsunWrogowJesliSaZaDalekoODPlayera::NowyLewelRozpoczety); }
void UsunWrogowJesliSaZaDalekoODPlayera::OnDisable() {
    Actions::NowyLewelRozpoczety.Remove(this, &UsunWrogowJesliSaZaDalekoODPlayera::NowyLewelRozpoczety);
    CancelCalls();
}

void UsunWrogowJesliSaZaDalekoODPlayera::NowyLewelRozpoczety() {
    CancelCalls("UsunWrogow");
    CallLater("UsunWrogow", Every, Every);
}

void UsunWrogowJesliSaZaDalekoODPlayera::UsunWrogow() {
    constexpr float Lost = 1250;
    if (!MyFunction->Player) return;
    // Walks over a copy, because a death caused by the damage below can take the enemy off the
    // list in the middle of the loop.
    for (const Ref<Object>& enemy : std::vector(MyFunction->EnemyList)) {
        if (!enemy || (enemy->Position() - MyFunction->Player->Position()).Length() <= Lost) continue;
        DamageInfo end;
        end.Damage = 1000;
        end.Obiekt = object;
        // The loss goes through the enemy's own damage handling; one without ITakeDamage is left
        // alone.
        if (Ref<ITakeDamage> intake = enemy->Get<ITakeDamage>()) intake->TakeDamage(end);
    }
}

// --- Praise

void EnemyLossMonitor::Start() {
    poprzedniaLiczbaWrogow = static_cast<int>(myFunction->EnemyList.size());
    CallLater("SprawdzajStraty", interwalSprawdzania, interwalSprawdzania);
}

void EnemyLossMonitor::SprawdzajStraty() {
    int now = static_cast<int>(myFunction->EnemyList.size());
    // Compares the net change between two checks: from 10 to 7 earns praise, but five beaten while
    // three arrive gives 8 and earns none.
    if (poprzedniaLiczbaWrogow - now >= progZmniejszenia) PochwalGracza();
    // Renewed at each check, so slow losses don't add up: 10, 8 and 6 bring no praise.
    poprzedniaLiczbaWrogow = now;
}

void EnemyLossMonitor::PochwalGracza() {
    if (PlayerVoiceManager::instance) PlayerVoiceManager::instance->PlayExcelentOnce(0);
}
