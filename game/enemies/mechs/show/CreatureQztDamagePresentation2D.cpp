/*
 * Turns damage reports into dents and sparks, and a death into a staged show. NotifyDamage only
 * notes what is due, and LateUpdate pays it out at a limited pace. Once onDied has armed the show,
 * TickDeath picks the stage each frame: bursts until enough have played, a wait for the kicks to
 * land, the glow, then Finale. The counters are working state too: they choose the stage and bar a
 * second death, so ResetForSpawn must zero them. An effect may end this life while it plays, so
 * SameDeadLife is asked again after each one in the death stages.
 */
#include "game/enemies/mechs/show/CreatureQztDamagePresentation2D.h"

#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/time/Time.h"
#include "game/creatures2d/body/CreatureImpactReceiver2D.h"
#include "game/creatures2d/body/ProceduralCreature2D.h"
#include "game/creatures2d/mind/CreatureAgentLife2D.h"
#include "game/effects/EfektRozw.h"
#include "game/effects/MySetColor.h"
#include "game/enemies/mechs/body/CreatureQztEnemyBridge.h"
#include "game/flow/GameMenager.h"
#include "game/sound/AudioManager.h"

DESCRIBE(CreatureQztDamagePresentation2D, damageMarks, everyHurtEffect, hurtEffect, hitInterval, deathEffect, longDeathEffect, explosionSurfaces,
         longDeathExplosions, longDeathInterval, longDeathKickDeltaSpeed, longDeathKickSpeedLimit, finalChargeColor, finalChargeDuration,
         finalChargeTint, finalChargeSound, finalChargePitch, finalExplosionEffect, finalDebrisEffect, finalDustEffect, finalCoinEffect,
         finalDebrisPoints, finalDustPoints, finalPhysicalDebrisEffects, finalCoinCount, PulseLongDeathKnockback)

namespace {

constexpr Vector2 Up{0, 1};

// A point within about 0.03 units of the centre has no usable direction, so it goes up instead of
// normalising a vector near zero.
Vector2 Outward(Vector2 point, Vector2 centre) { return (point - centre).LengthSquared() > 0.001f ? (point - centre).Normalized() : Up; }
Vector2 Back(Vector2 direction) { return direction.LengthSquared() > 0.0001f ? -direction.Normalized() : Up; }
// Asks the parent and not the part itself: a dent that is still hidden counts as shown as long as
// the body that carries it is active.
bool Shown(const Ref<Object>& part) { return part && (!part->Parent() || part->Parent()->Active()); }

}

void CreatureQztDamagePresentation2D::OnCreate() {
    creature = object->Get<ProceduralCreature2D>();
    life = object->Get<CreatureAgentLife2D>();
    enemy = object->Get<CreatureQztEnemyBridge>();
    life->onSpawned.Add(this, &CreatureQztDamagePresentation2D::ResetForSpawn);
    life->onDied.Add(this, &CreatureQztDamagePresentation2D::BeginDeath);
    life->onDespawned.Add(this, &CreatureQztDamagePresentation2D::ClearPending);
    ResetForSpawn();
}

bool CreatureQztDamagePresentation2D::Paused() { return Time::Delta() <= 0 || (GameMenager::instance && GameMenager::instance->Pauza); }

// The version matters as well as Alive: a mech that was respawned and died again is dead too, but
// it is not the death this show belongs to.
bool CreatureQztDamagePresentation2D::SameDeadLife() const { return !life->Alive && life->LifeVersion == deathVersion && ActiveAndEnabled(); }

// False when there is no effect or it is switched off. Finale callers add the result straight to
// their counters, as 1 or 0.
bool CreatureQztDamagePresentation2D::Play(const Ref<EfektRozw>& effect, Vector2 at, Vector2 way) {
    if (!effect || !effect->ActiveAndEnabled()) return false;
    effect->object->SetPose(at, Quaternion::AroundZ(AngleOf(way)));
    effect->RozwalTo(at, way);
    return true;
}

void CreatureQztDamagePresentation2D::HideMarks() {
    for (const Ref<Object>& mark : damageMarks) {
        if (mark) mark->SetActive(false);
    }
}

// Breaks off the show at whatever stage it is, but leaves the counters and dents alone.
// DeathEffects therefore still bars a second BeginDeath until ResetForSpawn.
void CreatureQztDamagePresentation2D::ClearPending() {
    StopChargeSound();
    // Has to come before the next line, which clears the flag that tells whether a flash is
    // running.
    if (finalCharging && finalChargeColor) finalChargeColor->ClearSharedSpriteFlash();
    finalCharging = emittingLongDeathPulse = dying = hitPending = deathPending = false;
    finalChargeElapsed = hitDelay = pulseDelay = 0;
}

void CreatureQztDamagePresentation2D::ResetForSpawn() {
    ClearPending();
    VisibleMarks = HitEffects = EveryHurtEffects = DeathEffects = LongDeathEffects = LongDeathKnockbacks = 0;
    FinaleEffects = FinalDebrisEffects = FinalExplosionEffects = FinalCoinEffects = FinalDustEffects = FinalPhysicalDebrisEffects = 0;
    LastLongDeathImpulse = LastFinalExplosionPoint = LastExplosionPoint = {};
    // Pulses are numbered from 0, so -1 lets the first one kick.
    lastKnockbackPulse = -1;
    desiredMarks = 0;
    finalePlayed = false;
    HideMarks();
}

void CreatureQztDamagePresentation2D::OnDisable() {
    ClearPending();
    HideMarks();
}

void CreatureQztDamagePresentation2D::LateUpdate() {
    // Hits and death stand still during a pause, but a sound loop would go on by itself. Stopping
    // it also zeroes its delay, so the glow takes it up again on its first frame afterwards.
    if (Paused() || !creature->Ready) StopChargeSound();
    else if (DeathPlaying()) TickDeath();
    else TickHits();
}

// --- Hits -------------------------------------------------------------------------------------------------------------

void CreatureQztDamagePresentation2D::NotifyDamage(int remaining, int maximum, Vector2 point, Vector2 direction) {
    // A deadly hit is left to BeginDeath and adds no dent.
    if (!ActiveAndEnabled() || remaining <= 0 || !life->Alive) return;
    const int marks = static_cast<int>(damageMarks.size());
    // Rounded up, so the first loss already earns a dent: with 5 marks and 70 of 100 left, 0.3 * 5
    // = 1.5 gives 2. The floor of 1 avoids a division by zero.
    const float lost = 1 - static_cast<float>(remaining) / static_cast<float>(std::max(maximum, 1));
    desiredMarks = Clamp(CeilToInt(lost * static_cast<float>(marks)), 0, marks);
    hitPoint = point;
    hitDirection = Back(direction);
    // Hits that come between two ticks merge into one, and the last point and direction win.
    hitPending = true;
}

void CreatureQztDamagePresentation2D::NotifyEveryHurt(Vector2 point, Vector2 direction) {
    if (ActiveAndEnabled() && Play(everyHurtEffect, point, Back(direction))) ++EveryHurtEffects;
}

void CreatureQztDamagePresentation2D::TickHits() {
    hitDelay = std::max(hitDelay - Time::Delta(), 0.0f);
    if (!life->Alive || hitDelay > 0) return;
    // Dents owed go first, one for each interval; the spark plays only when none is due. If health
    // rises again desiredMarks falls, but dents already revealed stay.
    if (VisibleMarks < desiredMarks) {
        // With no mark left to reveal, the count and delay stay as they are and the next frame
        // tries again.
        if (!RevealMark()) return;
        ++VisibleMarks;
    } else if (hitPending) {
        Play(hurtEffect, hitPoint, hitDirection);
    } else {
        return;
    }
    hitPending = false;
    ++HitEffects;
    hitDelay = std::max(hitInterval, 0.05f);
}

// The one nearest to the hit.
bool CreatureQztDamagePresentation2D::RevealMark() {
    Ref<Object> nearest;
    float least = Infinity;
    for (const Ref<Object>& mark : damageMarks) {
        if (!Shown(mark) || mark->ActiveSelf()) continue;
        const float distance = (mark->Position().XY() - hitPoint).LengthSquared();
        if (distance >= least) continue;
        least = distance;
        nearest = mark;
    }
    if (nearest) nearest->SetActive(true);
    return static_cast<bool>(nearest);
}

// --- Death: bursts ----------------------------------------------------------------------------------------------------

void CreatureQztDamagePresentation2D::BeginDeath() {
    // Only arms the show; the first burst comes from the next LateUpdate that reaches TickDeath.
    // DeathEffects keeps one life from dying twice on screen.
    if (!ActiveAndEnabled() || DeathPlaying() || DeathEffects > 0) return;
    hitPending = false;
    deathPending = true;
    deathVersion = life->LifeVersion;
}

void CreatureQztDamagePresentation2D::TickDeath() {
    if (life->Alive || life->LifeVersion != deathVersion) return ClearPending();
    // Counts only the bursts after the first, so a setting of 10 gives eleven in all.
    if (LongDeathEffects < Clamp(longDeathExplosions, 1, 20)) return Burst();
    // Lets the kicks already queued reach the body before the glow begins. Without a successful
    // kick there is nothing to wait for.
    if (LongDeathKnockbacks > 0 && creature->Impacts && creature->Impacts->PendingCount() > 0) return;
    // Charge is also false when the glow isn't set up, and the finale then follows at once.
    if (!Charge()) Finale();
}

void CreatureQztDamagePresentation2D::Burst() {
    if (deathPending) {
        // The flags change hands before the effect plays, so DeathPlaying stays true throughout.
        deathPending = false;
        dying = true;
        LastExplosionPoint = creature->VisualPosition();
        Play(deathEffect, LastExplosionPoint, Up);
        // By now the state may belong to a new life, so nothing more is counted or scheduled.
        if (!SameDeadLife()) return;
        ++DeathEffects;
    } else {
        pulseDelay -= Time::Delta();
        if (pulseDelay > 0) return;
        LastExplosionPoint = BurstPoint();
        // Opens PulseLongDeathKnockback for the length of this one call. The first burst never
        // sets it and so never kicks.
        emittingLongDeathPulse = true;
        // An exception must not leave the gate open, or a later call from outside a burst could
        // kick the wreck.
        try {
            Play(longDeathEffect, LastExplosionPoint, Up);
        } catch (...) {
            emittingLongDeathPulse = false;
            throw;
        }
        emittingLongDeathPulse = false;
        if (!SameDeadLife()) return;
        // Raised after the effect, so that during it the counter is still the number of the
        // current pulse, which the knockback compares.
        ++LongDeathEffects;
    }
    // The upper bound takes in the lower one, so the range can't turn round: 0.22 to 0.1 becomes
    // 0.22 to 0.22.
    pulseDelay = Random::Range(std::max(longDeathInterval.x, 0.05f), std::max({longDeathInterval.x, longDeathInterval.y, 0.05f}));
}

// Tries dents first, then body surfaces, then the middle of the creature. Each list is walked once
// from a random start and wraps round: with 4 marks and a start at 3 the order is 3, 0, 1, 2.
Vector2 CreatureQztDamagePresentation2D::BurstPoint() const {
    const int marks = static_cast<int>(damageMarks.size()), surfaces = static_cast<int>(explosionSurfaces.size());
    auto within = [](float most) {
        // Drawn in a statement of its own, because C++ doesn't fix the order in which arguments
        // are evaluated.
        const float u = Random::Range(-most, most);
        return Vector2(u, Random::Range(-most, most));
    };
    for (int i = 0, first = Random::Range(0, marks); i < marks; ++i) {
        const Ref<Object>& mark = damageMarks[static_cast<size_t>((first + i) % marks)];
        if (!Shown(mark)) continue;
        Ref<SpriteRenderer> picture = mark->Get<SpriteRenderer>();
        return picture && picture->sprite ? mark->PointToWorld(picture->LocalBounds().extents.XY() * within(0.18f)).XY() : mark->Position().XY();
    }
    for (int i = 0, first = Random::Range(0, surfaces); i < surfaces; ++i) {
        const Ref<SpriteRenderer>& surface = explosionSurfaces[static_cast<size_t>((first + i) % surfaces)];
        if (!surface || !surface->sprite || !surface->ActiveAndEnabled()) continue;
        const Bounds area = surface->LocalBounds();
        return surface->object->PointToWorld(area.center.XY() + area.extents.XY() * within(0.55f));
    }
    return creature->VisualPosition();
}

// The burst that plays just now throws the wreck about, once.
void CreatureQztDamagePresentation2D::PulseLongDeathKnockback() {
    if (Paused() || !emittingLongDeathPulse || !SameDeadLife() || !dying || finalePlayed || !creature->Ready || !creature->Impacts) return;
    // One burst may call this several times, but only the first call counts, even if its kick
    // comes to nothing.
    if (lastKnockbackPulse == LongDeathEffects) return;
    lastKnockbackPulse = LongDeathEffects;
    const float across = Random::Range(-1.0f, 1.0f), s = std::sqrt(creature->SizeScale());
    // The upward part is never below 0.35, so the flattest kick still rises at about 19 degrees.
    const Vector2 way = Vector2(across, Random::Range(0.35f, 1.0f)).Normalized();
    const float least = std::max(longDeathKickDeltaSpeed.x, 0.0f);
    // Never pushes the speed along this direction past the limit. At size 4, s is 2 and the limit
    // 7; a wreck already moving at 6 that way gets 1 at most, though the draw gives 2.2 to 3.8.
    const float speed = std::min(s * Random::Range(least, std::max(longDeathKickDeltaSpeed.y, least)), s * longDeathKickSpeedLimit - Dot(way, creature->Velocity()));
    if (speed <= 0.0001f) return;
    // Mass times the wanted change of speed, with both halves of the body counted.
    const Vector2 impulse = way * speed * (creature->Rear->Mass() + creature->Front->Mass());
    if (!creature->Impacts->ApplyImpact(CreaturePartKind2D::Body, 0, LastExplosionPoint, impulse, 0)) return;
    LastLongDeathImpulse = impulse;
    ++LongDeathKnockbacks;
}

// --- Death: the glow --------------------------------------------------------------------------------------------------

bool CreatureQztDamagePresentation2D::Charge() {
    if (!finalExplosionEffect || !finalDebrisEffect || !finalChargeColor || !finalChargeColor->SharedSpriteFlash || finalChargeDuration <= 0) return false;
    // True from the second call on, so the tween starts once and the first frame counts as time 0.
    if (!std::exchange(finalCharging, true)) {
        finalChargeElapsed = 0;
        finalChargeColor->ChangeKolorOverlayTween(finalChargeTint, finalChargeDuration, 2, 0.1f);
    } else {
        finalChargeElapsed += Time::Delta();
    }
    // The flash is advanced by hand from here, so it stops with the show during a pause.
    finalChargeColor->TickSharedSpriteFlash(Time::Delta());
    UpdateChargeSound();
    return finalChargeElapsed < finalChargeDuration;
}

// Refreshes the loop every 0.05 s, not each frame. Halfway through the glow charge is 0.5, which
// gives a strength of 0.56 and, from 0.6 to 1.65, a pitch of 1.125.
void CreatureQztDamagePresentation2D::UpdateChargeSound() {
    if (!finalChargeSound) return;
    chargeAudioDelay -= Time::Delta();
    if (chargeAudioDelay > 0) return;
    finalChargeSound->object->SetPosition(creature->VisualPosition());
    const float charge = SmoothStep(0, 1, finalChargeElapsed / std::max(finalChargeDuration, 0.001f));
    ChargeLoopPlaying = finalChargeSound->MaintainSoundLoop(this, 0.12f + 0.88f * charge, Lerp(finalChargePitch.x, finalChargePitch.y, charge));
    chargeAudioDelay = 0.05f;
}

void CreatureQztDamagePresentation2D::StopChargeSound() {
    if (std::exchange(ChargeLoopPlaying, false) && AudioManager::instance) AudioManager::instance->StopEventsFromEmitter(this);
    chargeAudioDelay = 0;
}

// --- Death: the end ---------------------------------------------------------------------------------------------------

void CreatureQztDamagePresentation2D::Finale() {
    // Once for each life; ResetForSpawn opens it again.
    if (std::exchange(finalePlayed, true)) return;
    StopChargeSound();
    // Without both main effects the show simply ends here, and this component sends nothing back
    // to the pool.
    if (!finalExplosionEffect || !finalDebrisEffect) {
        dying = false;
        return;
    }
    ++FinaleEffects;
    // On false the state may already be that of another life, so neither the flags nor the pool
    // may be touched.
    if (!PlayFinale(creature->VisualPosition())) return;
    dying = false;
    if (enemy) enemy->ReturnToPool();
    else life->Despawn();
}

// False: one of its effects ended this life.
bool CreatureQztDamagePresentation2D::PlayFinale(Vector2 centre) {
    // A negative coin count is raised to 0 before the cast, which would otherwise make it huge.
    const size_t debris = std::min<size_t>(finalDebrisPoints.size(), 36), coins = std::min<size_t>(static_cast<size_t>(std::max(finalCoinCount, 0)), 32);
    for (size_t i = 0; i < debris; ++i) {
        if (!Shown(finalDebrisPoints[i])) continue;
        const Vector2 at = finalDebrisPoints[i]->Position();
        FinalDebrisEffects += Play(finalDebrisEffect, at, Outward(at, centre));
        if (!SameDeadLife()) return false;
    }
    LastFinalExplosionPoint = centre;
    FinalExplosionEffects += Play(finalExplosionEffect, centre, Up);
    if (!SameDeadLife()) return false;
    for (size_t i = 0; debris > 0 && i < coins; ++i) {
        // Spreads the coins evenly from the first point to the last: with 24 coins and 10 points,
        // coin 0 takes point 0, coin 12 point 4 and coin 23 point 9. A single coin would divide by
        // zero, so it takes point 0.
        const Ref<Object>& point = finalDebrisPoints[coins > 1 ? i * (debris - 1) / (coins - 1) : 0];
        // A coin whose point is missing or hidden starts from the centre instead of being dropped,
        // unlike debris and dust.
        const Vector2 at = point && point->Active() ? point->Position().XY() : centre;
        FinalCoinEffects += Play(finalCoinEffect, at, Outward(at, centre));
        if (!SameDeadLife()) return false;
    }
    for (size_t i = 0; i < std::min<size_t>(finalDustPoints.size(), 12); ++i) {
        if (!finalDustPoints[i] || !finalDustPoints[i]->Active()) continue;
        const Vector2 at = finalDustPoints[i]->Position();
        FinalDustEffects += Play(finalDustEffect, at, Outward(at, centre));
        if (!SameDeadLife()) return false;
    }
    for (size_t i = 0; i < std::min<size_t>(finalPhysicalDebrisEffects.size(), 3); ++i) {
        const Ref<EfektRozw>& effect = finalPhysicalDebrisEffects[i];
        // These play where they already stand; they aren't moved to the centre.
        if (effect) FinalPhysicalDebrisEffects += Play(effect, effect->object->Position(), Up);
        if (!SameDeadLife()) return false;
    }
    return true;
}
