/*
 * Answers the death of enemies: when nobody is left on the inside list and there is a player, it
 * picks a door and starts a routine that lets a small group out. The start of a level sets how
 * many may still come, and the routine uses that number up one by one, so it carries over from
 * group to group. Both enemy lists are held by MyFunction, and the inside one is just read here.
 */
#include "game/interiors/fights/DoorInsideEnemySpawner.h"

#include <algorithm>
#include <iterator>

#include "engine/Engine.h"
#include "engine/data/Log.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "engine/physics/Body.h"
#include "engine/render/Camera.h"
#include "game/common/Actions.h"
#include "game/common/MyFunction.h"
#include "game/interiors/chain/DorrSpawner.h"
#include "game/interiors/doors/Doors.h"
#include "game/save/DataCr.h"

DESCRIBE(DoorInsideEnemySpawner, ListaWrogow, InsideDorrsList, MyFunctionsSkr, SpradzajPo1Sek)

void DoorInsideEnemySpawner::OnEnable() {
    Actions::WrogZabity.Add(this, &DoorInsideEnemySpawner::WrogZabity);
    Actions::NowyLewelRozpoczety.Add(this, &DoorInsideEnemySpawner::NowyLewelRozpoczety);
    Sprawdzaj = false;
    CallLater("SpradzajPo1Sek", 1);
}

void DoorInsideEnemySpawner::OnDisable() {
    Actions::WrogZabity.Remove(this, &DoorInsideEnemySpawner::WrogZabity);
    Actions::NowyLewelRozpoczety.Remove(this, &DoorInsideEnemySpawner::NowyLewelRozpoczety);
    // Otherwise the call from OnEnable could still switch the counting on after this was disabled.
    CancelCalls();
}

void DoorInsideEnemySpawner::NowyLewelRozpoczety(int Lewel) {
    LewelT = Lewel;
    // Stage 0, or no save, gives 1; stage 4 gives 5; from stage 9 on it stays at 10.
    iluWrogowZDrzwi = std::clamp((DataCr::instance ? DataCr::instance->InstDataKlas->Stage : 0) + 1, 1, 10);
}

void DoorInsideEnemySpawner::WrogZabity(Ref<Object> Wrog) {
    if (!Sprawdzaj || !Engine::Playing() || !Camera::Main()) return;   // the end of the game, or of its scene, takes them away as well
    MyFunction& board = *MyFunctionsSkr;
    ++board.Kills;
    if (board.EnemyList.empty() && board.Player) {
        if (iluWrogowZDrzwi < 1) return Log::Message("MisjaSkonczona GoToTheShip ", this);
        SpamujeWrogowZDrzwi();
    }
    std::erase(board.EnemyListOutside, Wrog);
}

// One in view, if there is one.
void DoorInsideEnemySpawner::SpamujeWrogowZDrzwi() {
    std::vector<Ref<Doors>>& doors = InsideDorrsList->WlaczoneInsideDorrsy;
    // This is the list of InsideDorrsList itself, not a copy: a door dropped here is gone for its
    // other users too.
    std::erase_if(doors, [](const Ref<Doors>& door) { return !door || !door->object->Active(); });
    std::vector<Ref<Doors>> seen;
    std::ranges::copy_if(doors, std::back_inserter(seen), [this](const Ref<Doors>& door) { return MyFunctionsSkr->CzyWKamerze(door->object->Position()); });
    const std::vector<Ref<Doors>>& choice = seen.empty() ? doors : seen;
    if (choice.empty()) return Log::Message("MisjaSkonczona ", this);
    StartRoutine(SpamujWDrzwiach(Random::Of(choice)));
}

Routine DoorInsideEnemySpawner::SpamujWDrzwiach(Ref<Doors> door) {
    door->SetOpen();
    co_await Seconds(0.2f);
    // Higher levels open up more of the list: level 4 with six templates gives 3, level 20 gives
    // all 6.
    const int kinds = std::clamp(LewelT - 1, 0, static_cast<int>(ListaWrogow.size()));
    // The door may be destroyed during a wait, so it is asked for again before each enemy and
    // before closing.
    for (int left = Random::Range(1, 5); left > 0 && door; --left) {
        const int kind = Random::Range(0, kinds);
        Ref<Object> enemy = Pools::Get("P").Take(ListaWrogow.at(static_cast<size_t>(kind)), door->object->Position() + Vector3(0, 2, 0));
        const float aside = Random::Range(-1.0f, 1.0f), up = Random::Range(0.0f, 1.0f);
        if (Ref<Body> body = enemy->Get<Body>()) body->AddImpulse({25 * aside, 5 * up});
        if (--iluWrogowZDrzwi < 1) break;
        co_await Seconds(0.1f);
    }
    co_await Seconds(0.5f);
    if (door) door->SetClose();
}
