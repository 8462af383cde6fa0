/*
 * Schedules dances for the enemies in range: the first after a delay that grows with the number of
 * balls already there, the next after each Pause. A turn with no enemy near passes without lights
 * or music.
 */
#include "game/items/perks/DiscoBall.h"

#include "engine/object/Describe.h"
#include "engine/object/Object.h"
#include "game/combat/damage/DamageStates.h"
#include "game/common/MyFunction.h"
#include "game/items/perks/Follower.h"

DESCRIBE(DiscoBall, MyFunction, Party, Range, First, Pause, Lasts, Play, Stop)

void DiscoBall::OnEnable() {
    constexpr float Beside = 1.8f;   // world units
    // Counted before this one joins the list. With two there already and the default times, it
    // hangs 2 * 1.8 = 3.6 units aside and first plays after 3 + 2 * 3 = 9 s.
    const auto others = static_cast<float>(Present.size());
    Listed::OnEnable();
    if (const Ref<Follower> flies = object->Get<Follower>()) flies->Place.x = others * Beside;
    Stop();
    CallLater("Play", First + others * Lasts, Pause);
}

void DiscoBall::OnDisable() {
    Listed::OnDisable();
    CancelCalls();
}

void DiscoBall::Stop() { Party->SetActive(false); }

void DiscoBall::Play() {
    bool anybody = false;
    // A copy keeps the loop valid if applying the effect changes EnemyList.
    for (const Ref<Object>& enemy : std::vector(MyFunction->EnemyList)) {
        const Ref<DamageTypeEfectManager> body = enemy && enemy->Active() ? enemy->Get<DamageTypeEfectManager>() : nullptr;
        if (!body || Distance(enemy->Position(), object->Position()) > Range) continue;
        body->ApplyDamage(std::make_unique<Dancing>(enemy, Lasts));
        anybody = true;
    }
    if (!anybody) return;
    Party->SetActive(true);
    CallLater("Stop", Lasts);
}
