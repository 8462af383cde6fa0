#pragma once

#include <array>
#include <string>

#include "engine/math/Vector.h"
#include "engine/object/AuthoredEvent.h"
#include "engine/object/Component.h"
#include "game/common/fights/Contracts.h"

class AudioEvent_;
class BehaviourTree;
class DamageEffectController;
class DamageTypeEfectManager;
class EfektRozw;
class FeedbackPlayer;
class Life;
class MyFunction;
class MySetColor;
class Pool;
class Skeleton;
class ZwlokiAnim;

// Takes the hits of an actor: lowers its life, shows that it hurts, and lets it die once.
class DeathEffectManager : public Component, public ITakeDamage {
public:
    AuthoredEvent<DamageInfo&> OnHitWithReference;   // after a hit it survived
    AuthoredEvent<> OnDeath, OnHurt;
    Ref<FeedbackPlayer> FedbackNaDeath, FedbackNaHurt, FedbackNaLongDeath;
    bool JestemPlayerem = false;                     // the captain
    bool JestemPomocnikiemPlayera = false;           // one of the crew
    bool IsEnemy = true;                             // off for things such as a ship's hull: nobody counts them as killed
    bool Zaibty = false;                             // dead
    std::string achievementLifeId;                   // new for every life
    std::string LeaderboardKillReceipt;              // a kill counts once under it
    int MyId = 0;                                    // its side
    Ref<AudioEvent_> SoundOnDeath, SoundOnHurting, SoundOnImpaktForce;
    Ref<EfektRozw> EfektNaHurt, EfektNaZabicie, LongDethExplo;
    Ref<EfektRozw> SpareHeart;                       // the captain's, when it saves him
    Ref<BehaviourTree> BT;                           // hears "GetHurt"
    Ref<Life> EnemyLifeSkr;                          // required
    Ref<MySetColor> MySetColorSkr;
    bool Niesmiertelny = false;                      // immortal
    bool notSteered = false;                         // the same while the captain's controls are off
    bool behindWindow = false;                       // and while a window holds the game
    bool LongDeath = false;                          // bursts for a while before it goes
    int lastHit = 0;                                 // what it took
    double hitAt = -Infinity;                        // s: when that was
    float TimeToDeath = 1;                           // s of that
    Vector2 RandFireRateDelleay{0.1f, 0.4f};         // s between two bursts
    float RadiousCirckleExpl = 4;                    // how far off they are, on each axis

    Ref<DamageTypeEfectManager> DamageTypeEfectManagerSkr;   // burns and freezes it
    Ref<DamageEffectController> DamageEffectControllerSkr;   // shows how damaged it is

    // --- The corpse it leaves
    bool SpamujZwloki = false;
    Ref<Object> Zwloki, SpamPozZwloki;               // template, and where it appears
    Ref<Skeleton> SkeletonSkr;                       // whose look it takes over
    float SkalaZwlok = 1;
    Ref<AudioEvent_> DziekNaSpamZwloki;
    std::array<int, 2> PrawdopodobienistwoWystapieniaDZiwku{1, 1};   // of that sound: so many times out of so many
    Ref<ZwlokiAnim> SetZwloki(Ref<Object> ZwlokiOZesp);   // dresses a corpse like this actor
    float GetSkaleZwlok() const;

    DeathEffectManager();
    int ID() const override { return MyId; }
    int HitPoints() const override;
    void TakeDamage(DamageInfo& damageInfo) override { TakeDamage(damageInfo, true); }
    void TakeDamage(DamageInfo& damageInfo, bool applyDamageEffect);
    void TestDeath() { TestHit(1000); }
    void TestHurt() { TestHit(1); }
    void Usun();                                     // back to its pool, or gone

    void Start();
    void OnEnable();
    void OnTaken(Pool& pool);

private:
    void TestHit(int damage);
    void Hurt(DamageInfo& damageInfo, Vector2 direction);
    void Die(DamageInfo& damageInfo, Vector2 direction);
    Routine DieSlowly();
    void Move(bool on);               // its mind and its legs
    Ref<Object> LeaveCorpse(const DamageInfo& damageInfo);   // none without one
    void BeginLife();

    bool PlayLongDeath = false;       // the long death is over
    bool LongDeathIsPlaying = false;
    RoutineHandle dying;
};

// Hands the hits of a child's collider on to the actor.
class PodajDamage : public Component, public ITakeDamage {
public:
    Ref<Object> ObiektMatka;   // who takes them
    Ref<Life> LifeSkr;
    int ID() const override { return 0; }
    int HitPoints() const override;
    void TakeDamage(DamageInfo& damageInfo) override;
};

// Keeps an enemy in the list of live ones, and tells when it is gone.
class OnEnableAddEnemyToList : public Component {
public:
    Ref<MyFunction> myFunction;
    void OnEnable();
    void OnDisable();
};
