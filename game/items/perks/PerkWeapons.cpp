/*
 * Works the weapons that perks give the captain: a spray that pushes bugs away, rockets in salvos
 * and blasts where enemies fall. PlayerPerkAktywator reads the counters and hands each one above
 * zero to its weapon, which switches its own object on. Spray and rockets then repeat by timed
 * calls, while popcorn waits for word of a killed enemy. The number of cards sets how often the
 * spray comes, how many rockets fly and how many blasts follow a death.
 */
#include "game/items/perks/PerkWeapons.h"

#include "engine/animation/Feedback.h"
#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "engine/physics/Body.h"
#include "game/captain/PlayerStateMenager.h"
#include "game/combat/damage/DeathEffectManager.h"
#include "game/combat/guns/CzyWidzeWroga_Ufo.h"
#include "game/combat/shots/Projectiles.h"
#include "game/common/Actions.h"
#include "game/common/fights/Contracts.h"
#include "game/common/MyFunction.h"
#include "game/items/perks/PerkData.h"
#include "game/planet/visit/MiningPlanet.h"
#include "game/ship/hub/MyShip_Manager.h"

DESCRIBE(BugSpray, Red, Feedback, MyFunction, Radious, Delley, Puff)
DESCRIBE(RocketLauncher, PrefabRocket, IleRakiet, Salwa)
DESCRIBE(Popcorn, Pop, Delley)
DESCRIBE(PlayerPerkAktywator, perkData, BugSpray, BugSpray2, Rocket, Popcorn)

void PlayerPerkAktywator::OnEnable() {
    if (!MyShip_Manager::instance) Aktywuj();
}

void PlayerPerkAktywator::Aktywuj() {
    if (MiningPlanet::IsActive()) return;
    if (perkData->BugSpray1 > 0) BugSpray->Aktywuj(perkData->BugSpray1);
    if (perkData->BugSpray2 > 0) BugSpray2->Aktywuj(perkData->BugSpray2);
    if (perkData->Rocket > 0) Rocket->Aktywuj(perkData->Rocket);
    if (perkData->Popcorn > 0) Popcorn->Aktywuj(perkData->Popcorn);
}

// --- Bug spray

float BugSpray::Interval(int IleKart) { return Clamp(16 / static_cast<float>(IleKart), 3, 10); }

void BugSpray::Aktywuj(int IleKart) {
    object->SetActive(true);
    // A second activation takes the place of the first timer; otherwise both would run.
    CancelCalls("Puff");
    // More cards shorten the pause, from 10 s down to 3 at least: one card gives 10, two give 8,
    // four give 4, six give 3. There must be at least one, as the number divides.
    CallLater("Puff", Delley, Interval(IleKart));
}

void BugSpray::Puff() {
    if (Feedback) Feedback->Play();
    Vector3 here = object->Position();
    // Goes through a copy, because damage may take an enemy off the list during the loop.
    for (const Ref<Object>& enemy : std::vector(MyFunction->EnemyList)) {
        if (!enemy || Distance(enemy->Position(), here) > Radious) continue;
        Vector2 away = (enemy->Position() - here).XY();
        float length = away.Length();
        Ref<Body> body = enemy->Get<Body>();
        // Multiplied by mass, so that light and heavy bodies are thrown back at the same speed.
        // One standing right at the middle has no direction and isn't pushed, but the red spray
        // still hurts it.
        if (body && length > 0.001f) body->AddImpulse(away / length * ((Red ? 10.0f : 30.0f) * body->Mass()));
        Ref<ITakeDamage> intake = Red ? enemy->Get<ITakeDamage>() : nullptr;
        if (!intake) continue;
        DamageInfo damage(object, 1, 0, DamageType::Pocisk);
        intake->TakeDamage(damage);
    }
}

// --- Rockets

void RocketLauncher::Aktywuj(int IleKart) {
    object->SetActive(true);
    IleRakiet = IleKart;
    CancelCalls("Salwa");
    CallLater("Salwa", 5, 10);
}

void RocketLauncher::Salwa() {
    // Ends a salvo that is still under way, so two never overlap.
    StopRoutines();
    StartRoutine(Salvo());
}

// Towards whom he fights, or in a tunnel they would hit its wall.
Routine RocketLauncher::Salvo() {
    const Ref<PlayerStateMenager> captain = object->GetAbove<PlayerStateMenager>();
    for (int i = 0; i < IleRakiet; ++i) {
        // Asked anew for each rocket, since he may have another target, or none, a second later.
        // Without one it flies at angle 0 and is given no target.
        const Ref<Object> enemy = captain && captain->HasAttackTargetInRange() ? captain->CzyWidzeWrogaSkr->WybranyWrogTenDoKtoregoCeluje : nullptr;
        const float way = enemy ? AngleOf((enemy->Position() - object->Position()).XY()) : 0;
        const Ref<HomingProjectile> rocket = Pools::Get("P").Take(PrefabRocket, object->Position(), Quaternion::AngleAxis(way, {0, 0, 1}))->Get<HomingProjectile>();
        if (enemy && rocket) rocket->target = enemy;   // not one behind a wall
        co_await Seconds(1);
    }
}

// --- Popcorn

void Popcorn::Aktywuj(int IleKart) {
    // Set before the object is switched on, as that is when it begins to listen for deaths.
    pops = IleKart;
    object->SetActive(true);
}

void Popcorn::OnEnable() { Actions::WrogZabity.Add(this, &Popcorn::Fell); }
void Popcorn::OnDisable() { Actions::WrogZabity.Remove(this, &Popcorn::Fell); }

// Who only leaves with his place didn't fall.
void Popcorn::Fell(Ref<Object> enemy) {
    const Ref<DeathEffectManager> body = enemy->Get<DeathEffectManager>();
    // The place is read now and passed by value: the blasts come later, when the enemy may be
    // gone.
    if (body && body->Zaibty) StartRoutine(Burst(enemy->Position()));
}

Routine Popcorn::Burst(Vector3 place) {
    for (int i = 0; i < pops; ++i) {
        // Waits before the first blast, too: three of them come after one, two and three delays.
        co_await Seconds(Delley);
        Pools::Get("P").Take(Pop, place);
    }
}
