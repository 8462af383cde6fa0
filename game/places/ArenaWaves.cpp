/*
 * Runs an arena fight from the first wave to the reward. Fight is the thread through it: for each
 * wave it shows the timer, waits for `called`, lets SendWave bring the enemies in through the
 * doors, and waits until Alive finds none left. Between waves the player may choose a perk; after
 * the last one Reward drops the treasure and raises `won`. `wave` and `alive` are shared by these
 * steps, so one Fight at a time may run.
 */
#include "game/places/ArenaWaves.h"

#include "engine/animation/Tween.h"
#include "engine/language/Language.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "game/combat/waves/Bibl_Wrogow.h"
#include "game/flow/GameMenager.h"
#include "game/hud/PointerManager.h"
#include "game/items/perks/Perks_Window.h"
#include "game/save/Actions.h"
#include "game/save/DataCr.h"
#include "game/save/MyFunction.h"
#include "game/scenery/doors/Doors.h"
#include "game/scenery/doors/EnemyDoor.h"
#include "game/sound/AudioEvent_.h"
#include "game/sound/AudioManager.h"

DESCRIBE(ArenaWaves, doors, enemies, waves, timer, treasure, treasurePlace, won)

static void Announce(const std::string& text) {
    if (GameMenager::instance) GameMenager::instance->OpenShowInfoOpisTop(text, false);
}

void ArenaWaves::OnEnable() {
    Actions::WrogZabity.Add(this, &ArenaWaves::OnKilled);
    Actions::StartSpamingWave.Add(this, &ArenaWaves::StartSpamingWave);
}

void ArenaWaves::OnDisable() {
    Actions::WrogZabity.Remove(this, &ArenaWaves::OnKilled);
    Actions::StartSpamingWave.Remove(this, &ArenaWaves::StartSpamingWave);
}

int ArenaWaves::Alive() {
    // An enemy that is switched off counts as dead and is forgotten for good, even if it is
    // switched on again.
    std::erase_if(alive, [](const Ref<Object>& enemy) { return !enemy || !enemy->Active(); });
    return static_cast<int>(alive.size());
}

Routine ArenaWaves::Fight() {
    co_await Seconds(2);   // the captain looks around
    if (GameMenager::instance) GameMenager::instance->WlaczMuzeWalka();
    for (wave = 1; wave <= waves; ++wave) {
        // Reset before the wait, so that a call made during the last wave doesn't start this one.
        called = false;
        timer->SetActive(true);
        while (!called) co_await NextFrame();
        timer->SetActive(false);
        Announce(Language::Text("arena_wave") + " " + std::to_string(wave) + " / " + std::to_string(waves));
        co_await SendWave();
        // Starts only after the whole wave is sent; otherwise killing the first enemy before the
        // second arrives would end it.
        while (Alive() > 0) {
            PointAtTheLast();
            co_await Seconds(0.5f);
        }
        co_await Seconds(1.5f);
        if (wave == waves || !PerkiTriger::instance) continue;
        PerkiTriger::instance->Uruchom();
        while (PerkiTriger::instance && PerkiTriger::instance->Choosing()) co_await NextFrame();
    }
    Reward();
    co_await Seconds(6);   // the jingle is over
    if (AudioManager::instance && GameMenager::instance) AudioManager::instance->LoadMusic(GameMenager::instance->MuzkaPlaneta, 2);
}

// Nobody has to look for them.
void ArenaWaves::PointAtTheLast() {
    constexpr size_t Few = 3;
    const Ref<PointerManager>& pointers = PointerManager::instance;
    const std::vector<Ref<Object>>& enemies = MyFunction::Shared()->EnemyList;
    if (!pointers || enemies.size() > Few) return;
    for (const Ref<Object>& enemy : enemies) {
        // Fight comes here every half second, so an enemy that already has a pointer is passed
        // over.
        if (enemy && !pointers->IsThisTargetOnTheList(enemy)) pointers->AddPointer(enemy, pointers->EnemyArrow, true, true, false, 0.06f, false, true);
    }
}

// One door after the other, so that the captain has to turn round.
Routine ArenaWaves::SendWave() {
    int level = DataCr::instance ? DataCr::instance->InstDataKlas->Level : 1;
    std::vector<WrogDoFali> list;
    for (int group = 0; group < wave; ++group) {   // each wave is a group larger
        // Wave 3 makes three groups, with 30, 31 and 32 as the third argument. Each result is
        // copied out before the next call.
        enemies->GenerujFale(level, wave, 10 * wave + group, enemies->MaxWrogowWFali);
        list.insert(list.end(), enemies->FalaDoSpamowania.begin(), enemies->FalaDoSpamowania.end());
    }
    size_t next = static_cast<size_t>(Random::Range(0, static_cast<int>(doors.size())));
    for (const WrogDoFali& one : list) {
        // From a random start round all doors: of three, starting at 2, come 2, 0, 1, 2. `doors`
        // must not be empty, as its size is the divisor.
        Ref<DorrSpamujaceWrogow> door = doors[next++ % doors.size()];
        door->DorrsSkr->SetOpen();
        co_await Seconds(0.5f);
        alive.push_back(door->SpamEnemy(one.Szablon));
        // The door stays open for this enemy's own delay, which also holds back the next one.
        co_await Seconds(one.OpoznienieSpamowania);
        door->DorrsSkr->SetClose();
    }
}

void ArenaWaves::Reward() {
    Announce(Language::Text("arena_won"));
    if (AudioManager::instance) AudioManager::instance->PlayJingleNaKoniecWalki();
    if (treasure && treasurePlace) {
        Ref<Object> chest = Copy(treasure, treasurePlace->Position());
        chest->SetParent(object);   // goes with the place
        chest->SetLocalScale(0.2f);
        Tweens::Scale(chest, 1, 0.5f).SetEase(Ease::OutBack);
    }
    // Raised even without a treasure, and after the chest is placed, so listeners find it there.
    won.Raise();
}
