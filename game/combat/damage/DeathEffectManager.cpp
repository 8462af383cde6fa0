/*
 * Runs a hit through to its end: TakeDamage filters it, lowers the life and hands it to Hurt while
 * at least 1 point is left, otherwise to Die. Zaibty lets the end happen once a life; with
 * LongDeath the first pass through Die only starts DieSlowly, which comes back through TestHit for
 * the real end. That end leaves a corpse, tells the listeners and gives the object up in Usun. A
 * pooled actor needs BeginLife before its next life, or the old flags would keep it from dying
 * again.
 */
#include "game/combat/damage/DeathEffectManager.h"

#include <algorithm>

#include "engine/ai/PathAgent.h"
#include "engine/ai/behaviour/BehaviourTree.h"
#include "engine/animation/Feedback.h"
#include "engine/animation/Skeleton.h"
#include "engine/data/Guid.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "engine/physics/Body.h"
#include "engine/physics/Physics.h"
#include "engine/time/Time.h"
#include "game/combat/damage/DamageEffectController.h"
#include "game/combat/damage/DamageStates.h"
#include "game/combat/damage/Life.h"
#include "game/combat/damage/ZwlokiAnim.h"
#include "game/common/Actions.h"
#include "game/common/AudioEvent_.h"
#include "game/common/GameplayMilestones.h"
#include "game/common/MyFunction.h"
#include "game/common/OnLayer.h"
#include "game/crew/mind/ObslugaZachowania.h"
#include "game/effects/EfektRozw.h"
#include "game/effects/MySetColor.h"
#include "game/flow/GameMenager.h"
#include "game/hints/Hints.h"
#include "game/hints/UI_ShortInfo.h"
#include "game/items/perks/PerkData.h"
#include "game/progress/LeaderboardManager.h"
#include "game/save/records/ZalogantData.h"
#include "game/ship/hub/MyShip_Manager.h"

DESCRIBE(DeathEffectManager, OnHitWithReference, OnDeath, OnHurt, FedbackNaDeath, FedbackNaHurt, FedbackNaLongDeath, JestemPlayerem,
         JestemPomocnikiemPlayera, IsEnemy, MyId, SoundOnDeath, SoundOnHurting, SoundOnImpaktForce, EfektNaHurt, EfektNaZabicie, LongDethExplo,
         BT, EnemyLifeSkr, MySetColorSkr, Niesmiertelny, LongDeath, TimeToDeath, RandFireRateDelleay, RadiousCirckleExpl, DamageTypeEfectManagerSkr, DamageEffectControllerSkr,
         SpamujZwloki, Zwloki, SpamPozZwloki, SkeletonSkr, SkalaZwlok, DziekNaSpamZwloki, SpareHeart,
         PrawdopodobienistwoWystapieniaDZiwku, TestDeath, TestHurt, Usun)
DESCRIBE(PodajDamage, ObiektMatka, LifeSkr)
DESCRIBE(OnEnableAddEnemyToList, myFunction)

DeathEffectManager::DeathEffectManager() : achievementLifeId(Guid::New()) {}

int DeathEffectManager::HitPoints() const { return EnemyLifeSkr->LifeT; }

void DeathEffectManager::TakeDamage(DamageInfo& damageInfo, bool applyDamageEffect) {
    Ref<GameMenager> flow = GameMenager::instance;
    if (JestemPlayerem && flow && flow->DebugPlaceMode) return;
    // Comes before the immortality test, so an actor that loses no life still gets the effect of
    // the damage type.
    if (applyDamageEffect && DamageTypeEfectManagerSkr) DamageTypeEfectManagerSkr->ZapodajDamageEfekt(damageInfo.DamageTypeT);
    if (Niesmiertelny || notSteered || behindWindow) return;
    if (JestemPomocnikiemPlayera && !MyShip_Manager::instance) {   // companions come through a hail of shots
        constexpr float GetsClear = 0.5f;   // s
        // Only hits that got through move hitAt, so the pause doesn't stretch: of hits at 0, 0.3
        // and 0.6 s the second is dropped and the third lands. The initial -Infinity lets the
        // first one in.
        if (Time::Now() < hitAt + GetsClear) return;
    }
    int shield = JestemPlayerem && flow && flow->PerkDataSO ? flow->PerkDataSO->Tarcza : 0;
    // The shield takes its points off but leaves at least 1: with a shield of 2, a hit of 5
    // becomes 3 and a hit of 2 becomes 1. It is written back into the caller's damageInfo, so
    // listeners see the reduced number too.
    if (shield >= 1) damageInfo.Damage = std::max(damageInfo.Damage - shield, 1);

    lastHit = damageInfo.Damage;
    hitAt = Time::Now();
    const int left = EnemyLifeSkr->LifeT - damageInfo.Damage;
    // UseSpareHeart stands last, so it is asked only when the captain would really die of this
    // hit.
    const bool saved = left < 1 && JestemPlayerem && flow && flow->PerkDataSO && flow->PerkDataSO->UseSpareHeart();
    // A saved captain gets half of his full life, rounded up: 3 of 5, and still 1 of 1, so he goes
    // on to Hurt. SetLife_ has to run before the lines below, which read the new LifeT. When the
    // life runs out, Life raises its own Zabity in here, ahead of Die.
    EnemyLifeSkr->SetLife_(saved ? (EnemyLifeSkr->Full() + 1) / 2 : left);
    if (saved && SpareHeart) SpareHeart->Rozwal();
    if (DamageEffectControllerSkr) {
        DamageEffectControllerSkr->ProcessLifeChanges(static_cast<float>(EnemyLifeSkr->LifeT), static_cast<float>(EnemyLifeSkr->Full()), object->Position());
    }
    if (BT) BT->SetValue("GetHurt", true);
    if (MySetColorSkr) MySetColorSkr->ChangeKolorOverlayTween(Color::White, 0.1f, 0, 0.1f);
    Vector2 direction = damageInfo.Direction.Normalized();
    // An actor that is already dying or dead can still be hit and gets to Die again; the guards
    // there stop it.
    if (EnemyLifeSkr->LifeT >= 1) Hurt(damageInfo, direction);
    else Die(damageInfo, direction);
}

// Answers a hit that was survived. OnHitWithReference goes last because a listener may deal damage
// in turn, as Melts does: that nested TakeDamage can kill the actor, and no sign of hurting should
// follow its death.
void DeathEffectManager::Hurt(DamageInfo& damageInfo, Vector2 direction) {
    OnHurt.Raise();
    Vector3 place = object->Position();
    if (JestemPlayerem) {
        Actions::PlayerGetHurth.Raise();
        MyFunction::Shared()->SpamHitPoints(-damageInfo.Damage, place, object);
    }
    if (SoundOnHurting) SoundOnHurting->PlayInPoz(place, 1, 0.5f);
    if (EfektNaHurt) {
        constexpr float Near = 5;   // a source farther off didn't touch it
        // Distance is measured in the plane, without z. A source 3 units away bursts at its own
        // place, one 8 units away at the actor; either way the effect faces against the hit.
        bool atSource = damageInfo.Obiekt && Distance(damageInfo.Obiekt->Position().XY(), place.XY()) <= Near;
        EfektNaHurt->RozwalTo(atSource ? damageInfo.Obiekt->Position() : place, -direction);
    }
    if (FedbackNaHurt) FedbackNaHurt->Play();
    OnHitWithReference.Raise(damageInfo);
}

// Passes through here twice in a long death: first to start the routine, then, with PlayLongDeath
// set, to carry out the death itself. Hits between the two end at the first guard.
void DeathEffectManager::Die(DamageInfo& damageInfo, Vector2 direction) {
    if (Zaibty || LongDeathIsPlaying) return;
    if (LongDeath && !PlayLongDeath) {
        dying = StartRoutine(DieSlowly());
        return;
    }
    // Set before anything is raised, so that a listener that hits the actor again can't start a
    // second death.
    Zaibty = true;
    if (IsEnemy) GameplayMilestones::Report(MilestoneKind::EnemyDied, this, achievementLifeId, 0, 0, 0);
    Vector3 place = object->Position();
    // Crew members leave one whatever it was, or nobody could revive them.
    bool leavesCorpse = JestemPomocnikiemPlayera || damageInfo.DamageTypeT == DamageType::Pocisk || damageInfo.DamageTypeT == DamageType::Przypieczka;
    // Must come before the events below, which hand the corpse on to their listeners.
    Ref<Object> corpse = leavesCorpse ? LeaveCorpse(damageInfo) : nullptr;
    if (SoundOnDeath) SoundOnDeath->PlayInPoz(place, 2, 1);
    if (FedbackNaDeath) FedbackNaDeath->Play();
    if (SoundOnImpaktForce && damageInfo.KnockbackStrenght > 0) SoundOnImpaktForce->PlayInPoz(place, 2, 1);
    if (EfektNaZabicie) EfektNaZabicie->RozwalTo(place, direction);
    // Listeners get the actor itself when there is no corpse, so they have an object in both
    // cases.
    Ref<Object> remains = corpse ? corpse : Ref<Object>(object);
    if (JestemPlayerem) Actions::PlayerIsDead.Raise(remains);
    // A companion without loaded data falls without a hint and without PomocnikIsDead.
    if (Ref<ObslugaZachowania> member = JestemPomocnikiemPlayera ? object->Get<ObslugaZachowania>() : nullptr; member && member->ZalogantDataLoaded) {
        if (UI_ShortInfo::instance) UI_ShortInfo::instance->Usun();   // what he reads there can wait less than this
        Hints::Tell(MyShip_Manager::instance ? "CrewFell" : "CrewFellOutside");
        Actions::PomocnikIsDead.Raise(remains, member->ZalogantDataLoaded->Name.value_or(""));
    }
    OnDeath.Raise();
    // Last, since it switches off, gives back or destroys the object that the lines above still
    // use.
    Usun();
}

// --- The corpse

float DeathEffectManager::GetSkaleZwlok() const { return SkeletonSkr->object->WorldScale().x; }

// Takes a corpse out of the pool, dresses it and throws it. Gives null when corpses are off or
// have no template; a corpse without ZwlokiAnim is still returned, only not thrown.
Ref<Object> DeathEffectManager::LeaveCorpse(const DamageInfo& damageInfo) {
    if (!SpamujZwloki || !Zwloki) return nullptr;
    Vector3 place = (SpamPozZwloki ? SpamPozZwloki.get() : object)->Position();
    Ref<Object> corpse = Pools::Get("P").Take(Zwloki, place);
    if (Ref<ZwlokiAnim> falling = SetZwloki(corpse)) {
        // After SetZwloki, which sets a tint of its own and would cover the charred one.
        if (damageInfo.DamageTypeT == DamageType::Przypieczka && falling->MySetKolorSkr) falling->MySetKolorSkr->ChangeKolorTint(Charred);
        float push = damageInfo.KnockbackStrenght;
        // Only the side of the hit counts, not its angle: a push of 8 from a hit going right gives
        // (8, 4), and one with no x at all goes left, (-8, 4).
        Vector2 thrown(damageInfo.Direction.x > 0 ? push : -push, push / 2);
        // The captain's body ignores the hit and flies up to a random side.
        if (JestemPlayerem) thrown = {static_cast<float>(Random::Range(-10, 10)), static_cast<float>(Random::Range(10, 15))};
        if (falling->rb) falling->rb->SetVelocity(thrown);
    }
    const auto& [often, outOf] = PrawdopodobienistwoWystapieniaDZiwku;
    // With {1, 4} only a roll of 0 plays the sound; a first number of 0 silences it.
    if (DziekNaSpamZwloki && Random::Range(0, outOf) < often) DziekNaSpamZwloki->PlayInPoz(object->Position(), 3, 1);
    return corpse;
}

Ref<ZwlokiAnim> DeathEffectManager::SetZwloki(Ref<Object> ZwlokiOZesp) {
    ZwlokiOZesp->SetLocalScale(SkalaZwlok);
    Ref<ZwlokiAnim> corpse = ZwlokiOZesp->Get<ZwlokiAnim>();
    if (!corpse) return nullptr;
    // Takes over only the turn about y, so the corpse faces the same way but isn't tilted like the
    // actor.
    if (corpse->Kont) corpse->Kont->SetEulerAngles({0, (SkeletonSkr ? SkeletonSkr->object : object)->EulerAngles().y, 0});
    if (SkeletonSkr && corpse->SkelAnim) {
        corpse->SkelAnim->flipX = SkeletonSkr->flipX;
        corpse->ChangeSkin(SkeletonSkr->skin);
        corpse->SkelAnim->WearLike(*SkeletonSkr);   // his own suit and hat
    }
    if (JestemPlayerem) MyFunction::Shared()->ZwlokiPlayera = ZwlokiOZesp;
    Ref<MySetColor> colors = corpse->MySetKolorSkr;
    if (!MySetColorSkr || !colors) return corpse;
    Color dark = MySetColorSkr->NewKolT, ice = MySetColorSkr->ColorClear;
    colors->ChangeKolorTint(dark);
    // A fully clear ColorClear means no ice, and the corpse just takes the actor's dark colour;
    // any other value is laid over it as ice.
    if (ice == Color(0, 0, 0, 0)) {
        colors->ChangeKolorOverlayTween(dark, 0.1f, 0, 0.1f);
    } else {   // it died frozen
        if (!colors->Inicjalized) colors->Inicjalizacja();
        colors->ChangeKolorOverlayTween(ice, 0.01f, 3, 1);
    }
    return corpse;
}

// Explosions all over the actor; hits on the way do it no more harm than it has.
Routine DeathEffectManager::DieSlowly() {
    LongDeathIsPlaying = true;
    Move(false);
    float started = Time::Now();
    // Time is checked before each wait, not during it, so the end can come late by one wait: with
    // 1 s and waits of up to 0.4 s, at about 1.4 s.
    while (Time::Now() - started < TimeToDeath) {
        co_await Seconds(Random::Range(RandFireRateDelleay.x, RandFireRateDelleay.y));
        Vector3 place = object->Position() + Vector2(Random::Range(-1.0f, 1.0f), Random::Range(-1.0f, 1.0f)) * RadiousCirckleExpl;
        // The point is picked in a square around the actor, which its body doesn't fill. One that
        // meets nothing on the Enemies layer gives no burst, but its wait has been spent.
        if (!Physics::OverlapPoint(place, LayerMask::Of({OnLayer::Enemies}))) continue;
        if (LongDethExplo) LongDethExplo->RozwalTo(place);
        if (FedbackNaLongDeath) FedbackNaLongDeath->Play();
    }
    // Both flags must change before TestHit: with LongDeathIsPlaying still on, Die would return at
    // once, and without PlayLongDeath it would start the long death again.
    PlayLongDeath = true;
    LongDeathIsPlaying = false;
    TestHit(1);
}

void DeathEffectManager::Move(bool on) {
    if (BT) BT->SetEnabled(on);
    if (Ref<PathAgent> agent = object->Get<PathAgent>()) agent->SetEnabled(on);
}

// Goes the whole way of a real hit, with the actor as its own source, so immortality and the
// captain's shield count here as well.
void DeathEffectManager::TestHit(int damage) {
    DamageInfo hit(object, damage, 0, {}, 1, DamageType::Pocisk);
    TakeDamage(hit, true);
}

// Gives back what the pool "P" handed out. Without that pool the object is only switched off, as
// is a captain aboard the ship who didn't come from it; anything else is destroyed.
void DeathEffectManager::Usun() {
    Pool* pool = Pools::Find("P");
    if (!pool) object->SetActive(false);
    else if (pool->Gave(object)) pool->GiveBack(object);
    else if (JestemPlayerem && MyShip_Manager::instance) object->SetActive(false);
    else Destroy(Ref<Object>(object));
}

// Resets what belongs to one life, but not the hit points: Life refills those in its own OnTaken.
void DeathEffectManager::BeginLife() {
    achievementLifeId = Guid::New();
    LeaderboardKillReceipt = LeaderboardManager::Instance ? LeaderboardManager::Instance->RegisterEnemySpawn(this) : "";
    Zaibty = PlayLongDeath = LongDeathIsPlaying = false;
    // A routine left from the last life would otherwise end the new one.
    dying.Stop();
    if (LongDeath) Move(true);
}

// Who was switched off in a long death goes on dying.
void DeathEffectManager::OnEnable() {
    // Begins anew with the full TimeToDeath, as the time already spent was kept in the routine.
    if (LongDeathIsPlaying) dying = StartRoutine(DieSlowly());
}

void DeathEffectManager::Start() {
    // The measured scale replaces the authored SkalaZwlok, which stays only without a skeleton or
    // without corpses.
    if (SpamujZwloki && SkeletonSkr) SkalaZwlok = GetSkaleZwlok();
    if (JestemPlayerem) BeginLife();   // no pool does it for him
}

void DeathEffectManager::OnTaken(Pool&) { BeginLife(); }

int PodajDamage::HitPoints() const { return LifeSkr->LifeT; }

// ObiektMatka must be set and carry an ITakeDamage. The same damageInfo goes on, so changes made
// to it there reach the caller.
void PodajDamage::TakeDamage(DamageInfo& damageInfo) { ObiektMatka->Get<ITakeDamage>()->TakeDamage(damageInfo); }

void OnEnableAddEnemyToList::OnEnable() {
    auto& enemies = myFunction->EnemyList;
    // The search keeps an enemy from standing in the list twice.
    if (std::find(enemies.begin(), enemies.end(), Ref<Object>(object)) == enemies.end()) enemies.emplace_back(object);
}

void OnEnableAddEnemyToList::OnDisable() {
    Ref<Object> enemy = object;
    // Raised on any switching off, not just on a death, and only if the enemy was listed.
    if (std::erase(myFunction->EnemyList, enemy) > 0) Actions::WrogZabity.Raise(enemy);
    auto& outside = myFunction->EnemyListOutside;
    // This list is only read here; the entry stays in it.
    if (std::find(outside.begin(), outside.end(), enemy) != outside.end()) Actions::WrogZabity.Raise(enemy);
}
