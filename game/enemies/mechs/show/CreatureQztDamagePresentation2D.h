#pragma once

#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "game/enemies/mechs/Mechs.h"

class EfektRozw;
class MySetColor;
class SpriteRenderer;

// Shows how hurt a mech is, and how it ends. Dents appear one by one where it was hit. Its death is a show in stages: bursts
// that kick the wreck about, a glow that rises, then all of it goes at once, and the mech back to its pool. A new life may
// interrupt it at any moment.
class CreatureQztDamagePresentation2D : public Component {
public:
    static constexpr int Order = MechOrder::Show;

    // --- Hits
    std::vector<Ref<Object>> damageMarks;         // on the body, hidden at first
    Ref<EfektRozw> everyHurtEffect, hurtEffect;   // at once; instead of a dent
    float hitInterval = 0.1f;                     // s

    // --- Bursts
    Ref<EfektRozw> deathEffect, longDeathEffect;  // the first one; all that follow. These call PulseLongDeathKnockback
    std::vector<Ref<SpriteRenderer>> explosionSurfaces;   // where they play, without dents
    int longDeathExplosions = 10;                 // 1 to 20
    Vector2 longDeathInterval{0.22f, 0.36f};      // s from, to
    Vector2 longDeathKickDeltaSpeed{1.1f, 1.9f};  // world units/s from, to, at size 1
    float longDeathKickSpeedLimit = 3.5f;

    // --- The glow
    Ref<MySetColor> finalChargeColor;
    float finalChargeDuration = 1.5f;             // s
    Color finalChargeTint{1, 0.96f, 0.78f, 0.98f};
    Ref<EfektRozw> finalChargeSound;
    Vector2 finalChargePitch{0.6f, 1.65f};

    // --- The end
    Ref<EfektRozw> finalExplosionEffect, finalDebrisEffect, finalDustEffect, finalCoinEffect;
    std::vector<Ref<Object>> finalDebrisPoints, finalDustPoints;
    std::vector<Ref<EfektRozw>> finalPhysicalDebrisEffects;   // where they stand
    int finalCoinCount = 24;

    int VisibleMarks = 0, HitEffects = 0, EveryHurtEffects = 0, DeathEffects = 0, LongDeathEffects = 0, LongDeathKnockbacks = 0;
    int FinaleEffects = 0, FinalDebrisEffects = 0, FinalExplosionEffects = 0, FinalCoinEffects = 0, FinalDustEffects = 0, FinalPhysicalDebrisEffects = 0;
    bool ChargeLoopPlaying = false;
    Vector2 LastLongDeathImpulse, LastFinalExplosionPoint, LastExplosionPoint;

    bool DeathPlaying() const { return deathPending || dying; }
    void NotifyDamage(int remaining, int maximum, Vector2 point, Vector2 direction);
    void NotifyEveryHurt(Vector2 point, Vector2 direction);
    void PulseLongDeathKnockback();
    void ResetForSpawn();
    void BeginDeath();
    void ClearPending();

    void OnCreate();
    void LateUpdate();
    void OnDisable();

private:
    static bool Paused();
    bool SameDeadLife() const;
    bool Play(const Ref<EfektRozw>& effect, Vector2 at, Vector2 way);   // false: there is none
    void TickHits();
    bool RevealMark();
    void TickDeath();
    void Burst();
    Vector2 BurstPoint() const;
    bool Charge();                                // true while it still rises
    void UpdateChargeSound();
    void StopChargeSound();
    void Finale();
    bool PlayFinale(Vector2 centre);
    void HideMarks();

    Ref<ProceduralCreature2D> creature;
    Ref<CreatureAgentLife2D> life;
    Ref<CreatureQztEnemyBridge> enemy;
    uint32_t deathVersion = 0;
    Vector2 hitPoint, hitDirection;
    bool hitPending = false, deathPending = false, dying = false, finalePlayed = false, emittingLongDeathPulse = false, finalCharging = false;
    int desiredMarks = 0, lastKnockbackPulse = -1;
    float hitDelay = 0, pulseDelay = 0, chargeAudioDelay = 0, finalChargeElapsed = 0;   // s
};
