/*
 * Lets a hit change an actor for a while. DamageTypeEfectManager holds one DamageState at a time;
 * ApplyDamage ends the present one before it enters the next. A state runs its timeline as a
 * routine on the manager and undoes its changes in ExitState, whether the time has run out or the
 * manager cuts it short. ExitState finishes with KoniecEfektu, which takes the state out of its
 * place.
 */
#include "game/combat/damage/DamageStates.h"

#include <cmath>

#include "engine/ai/PathAgent.h"
#include "engine/ai/behaviour/BehaviourTree.h"
#include "engine/animation/Animator.h"
#include "engine/data/Log.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "engine/physics/Body.h"
#include "engine/time/Time.h"
#include "game/combat/damage/Life.h"
#include "game/effects/EfektRozw.h"
#include "game/effects/MySetColor.h"
#include "game/enemies/minds/aim/Turret.h"
#include "game/enemies/steering/Steering.h"

DESCRIBE(DamageEffectAssets, EfektPrzypieczkaPref, EfektLoop, EfektPzypieczkiEnd, EfektFrozen, EfektFrozenLoop, EfektFrozenEnd)
DESCRIBE(DamageTypeEfectManager, MySetColor, WylaczEfekt)

static void Fire(const Ref<EfektRozw>& effect, Vector3 place) {
    if (effect) effect->RozwalTo(place);
}

void DamageEffectAssets::OnCreate() {
    // The first one stays the Instance; a second one removes its own object.
    if (Instance) Destroy(Ref<Object>(object));
    else Instance = this;
}

// --- The actor's side

void DamageTypeEfectManager::OnCreate() {
    if (!MySetColor) MySetColor = object->Get<::MySetColor>();
}

void DamageTypeEfectManager::ZapodajDamageEfekt(DamageType Rodzaj) {
    if (Rodzaj == DamageType::Frozen) ApplyDamage(std::make_unique<Frozen>(object, 10.5f));
    // A flamer hits often: what has just caught fire isn't lit again.
    constexpr float JustLit = 0.5f;   // s
    bool burns = dynamic_cast<Przypalenie*>(_currentState.get()) && Time::Now() - since < JustLit;
    // Lit at 10 s, a hit at 10.3 s is ignored, and one at 10.6 s starts a fresh burn of 1.5 s.
    // Fire on a frozen actor always replaces the frost, as the cast above finds no burning state.
    if (Rodzaj == DamageType::Przypieczka && !burns) ApplyDamage(std::make_unique<Przypalenie>(object, 1.5f));
}

void DamageTypeEfectManager::ApplyDamage(std::unique_ptr<DamageState> NewState) {
    // The old state must let go before the new one enters. Otherwise a second frost would find the
    // movers still switched off, note none of them, and read the raised damping as the normal one.
    WylaczEfekt();
    _currentState = std::move(NewState);
    since = Time::Now();
    if (_currentState) _currentState->EnterState(*this);
}

void DamageTypeEfectManager::WylaczEfekt() {
    if (_currentState) _currentState->ExitState(*this);
}

// The state is still inside its own ExitState when it calls this, so it is moved aside rather than
// destroyed. It is freed when the next one ends, or with the manager.
void DamageTypeEfectManager::KoniecEfektu() { over = std::move(_currentState); }

// --- Burning

Przypalenie::Przypalenie(Ref<Object> target, float duration) : DamageState(std::move(target), duration) {
    if (!this->target) {
        Log::Error("Przypalenie: target is null");
        return;
    }
    Ref<DamageEffectAssets> looks = DamageEffectAssets::Instance;
    // Without a template there are no flames, but the actor still darkens and the state still runs
    // its time.
    if (!looks || !looks->EfektPrzypieczkaPref) return;
    Ref<Object> flames = Pools::Get("P").Take(looks->EfektPrzypieczkaPref, this->target->Position());
    // As a child of the actor the flames move with it; ReturnFlames has to take them off again.
    flames->SetParent(this->target);
    EfektPrzypieczka = flames->Get<EfektRozw>();
}

void Przypalenie::EnterState(DamageTypeEfectManager& holder) {
    timeline = holder.StartRoutine(Burn(&holder));
    repeats = holder.StartRoutine(Flicker());
}

// The whole burn lasts duration plus twice 0.15 s, so 1.8 s for 1.5 s. The holder is passed by
// value, because the routine needs it after its waits.
Routine Przypalenie::Burn(Ref<DamageTypeEfectManager> holder) {
    if (EfektPrzypieczka) Fire(EfektPrzypieczka, EfektPrzypieczka->object->Position());
    co_await NextFrame();
    Ref<::MySetColor> colors = holder->MySetColor;
    auto tintTo = [&](Color from, Color to) {
        if (!colors) return;
        // The earlier fade is finished first, so that two never write the tint at once.
        tint.Complete();
        tint = Tweens::To(
            holder, [from] { return from; }, [colors](Color now) { colors->ChangeKolorTint(now); }, to, 0.3f);
    };
    tintTo(Color::White, Charred);
    co_await Seconds(duration);
    repeats.Stop();
    // This fade takes 0.3 s, just as long as the two waits below, and the closing effect falls in
    // its middle.
    tintTo(Charred, Color::White);
    co_await Seconds(0.15f);
    if (EfektPrzypieczka && DamageEffectAssets::Instance) {
        Fire(DamageEffectAssets::Instance->EfektPzypieczkiEnd, EfektPrzypieczka->object->Position());
    }
    co_await Seconds(0.15f);
    ExitState(*holder);
}

Routine Przypalenie::Flicker() {
    while (EfektPrzypieczka) {
        co_await Seconds(Random::Range(0.3f, 0.6f));
        // Asked again after the wait, since the flames may have been returned meanwhile.
        if (EfektPrzypieczka && DamageEffectAssets::Instance) Fire(DamageEffectAssets::Instance->EfektLoop, EfektPrzypieczka->object->Position());
    }
}

void Przypalenie::ExitState(DamageTypeEfectManager& holder) {
    // The state stays in _currentState until KoniecEfektu below, so a WylaczEfekt that comes in
    // between would enter here again; it returns at once.
    if (std::exchange(exited, true)) return;
    timeline.Stop();
    repeats.Stop();
    tint.Kill();
    // The fade may have been killed halfway, so the tint is set outright.
    if (holder.MySetColor) holder.MySetColor->ChangeKolorTint(Color::White);
    ReturnFlames();
    holder.KoniecEfektu();
}

void Przypalenie::ReturnFlames() {
    if (!EfektPrzypieczka) return;
    Ref<Object> flames = EfektPrzypieczka->object;
    // Cleared before the flames are handed over, so no later call here or in Flicker touches
    // flames that may already serve another actor.
    EfektPrzypieczka = nullptr;
    Pool* pool = Pools::Find("P");
    if (!pool) return Destroy(flames);
    // Taken off the actor first, or they would remain its child while they lie in the pool.
    if (pool->Self()) flames->SetParent(pool->Self());
    pool->GiveBack(flames);
}

// --- Standing still

Stopped::Stopped(Ref<Object> target, float duration) : DamageState(std::move(target), duration) { Rig = this->target->Get<Body>(); }

// Called from EnterState rather than from the constructor, because the new state is built while
// the old one still holds the actor.
void Stopped::Stop() {
    const Object& it = *target;
    const Ref<Component> movers[] = {it.Get<BehaviourTree>(), it.Get<PathAgent>(), it.GetBelow<Animator>(true), it.Get<EnemyAI>(), it.Get<EnemyMover>(), it.GetBelow<Dzialko::CzyWidzeTarget>()};
    for (const Ref<Component>& one : movers) {
        // Only what was running is noted, so Release doesn't wake a part that had been off for
        // another reason.
        if (!one || !one->Enabled()) continue;
        stopped.push_back(one);
        one->SetEnabled(false);
    }
    if (!Rig) return;
    RigDraging = Rig->linearDamping;   // only now has an earlier frost let go of it
    // The strong damping soon brings it to rest again if something pushes it during the stop.
    Rig->linearDamping = 10;
    Rig->SetVelocity({});
}

void Stopped::Release() {
    // The list is emptied as it is read, so a second Release switches nothing on.
    for (const Ref<Component>& one : std::exchange(stopped, {})) {
        if (one) one->SetEnabled(true);
    }
    if (Rig) Rig->linearDamping = RigDraging;
}

// --- Freezing

Frozen::Frozen(Ref<Object> target, float duration) : Stopped(std::move(target), duration) {}

void Frozen::EnterState(DamageTypeEfectManager& holder) {
    timeline = holder.StartRoutine(Freeze(&holder));
    repeats = holder.StartRoutine(Crackle());
    // One point is left, so the next hit kills. ExitState doesn't give the lost life back when the
    // ice melts.
    if (Ref<Life> life = holder.object->Get<Life>()) life->LifeT = 1;
    Stop();
}

Routine Frozen::Freeze(Ref<DamageTypeEfectManager> holder) {
    Ref<DamageEffectAssets> looks = DamageEffectAssets::Instance;
    if (looks) Fire(looks->EfektFrozen, holder->object->Position());
    co_await NextFrame();
    Ref<::MySetColor> colors = holder->MySetColor;
    Color ice(0.2f, 0.9f, 1, 0.7f);
    if (colors) {
        // Stays set until ExitState clears it, together with the ice colors, so the frost must not
        // end by any other way.
        colors->BlokujZmianeMaterialu = true;
        colors->ColorClear = ice;
        colors->ChangeKolorOverlayTweenOneWay(ice, 0.2f);
    }
    co_await Seconds(duration);
    repeats.Stop();
    if (colors) {
        // Melts from ice to white within the two waits below, 0.3 s in all; with 10.5 s of frost
        // the state ends after 10.8 s.
        tint = Tweens::To(
            holder, [ice] { return ice; }, [colors](Color now) { colors->ChangeKolorTint(now); }, Color::White, 0.3f);
    }
    co_await Seconds(0.15f);
    if (looks) Fire(looks->EfektFrozenEnd, holder->object->Position());
    co_await Seconds(0.15f);
    ExitState(*holder);
}

Routine Frozen::Crackle() {
    while (target) {
        co_await Seconds(Random::Range(0.3f, 0.6f));
        // The actor may be gone after the wait, so target is tested again before its place is
        // read.
        if (target && DamageEffectAssets::Instance) Fire(DamageEffectAssets::Instance->EfektFrozenLoop, target->Position());
    }
}

void Frozen::ExitState(DamageTypeEfectManager& holder) {
    Release();
    timeline.Stop();
    repeats.Stop();
    tint.Kill();
    if (Ref<::MySetColor> colors = holder.MySetColor) {
        Color none(0, 0, 0, 0);
        // Resets the stored colors as well as the visible ones, since a frost cut short may leave
        // the overlay halfway.
        colors->ColorClear = colors->ColorToAnim = colors->ColorToAnim2 = none;
        colors->BlokujZmianeMaterialu = false;
        colors->ChangeKolorTint(Color::White);
        colors->ChangeKolorOverlayTween(none, 0, 0, 0);
    }
    holder.KoniecEfektu();
}

// --- Dancing

void Dancing::EnterState(DamageTypeEfectManager& holder) {
    side = target->FindChild("Side");
    // Kept so that ExitState can set it straight. Without a child named "Side" the actor stands
    // still for the time but doesn't sway.
    if (side) upright = side->EulerAngles();
    Stop();
    timeline = holder.StartRoutine(Dance(&holder));
}

Routine Dancing::Dance(Ref<DamageTypeEfectManager> holder) {
    constexpr float Beat = 0.5f, Sway = 17;   // s, degrees
    for (float time = 0; time < duration; time += Time::Delta()) {
        // One full sway takes two beats: 17 degrees at 0.25 s, 0 at 0.5 s, -17 at 0.75 s and 0
        // again at 1 s.
        if (side) side->SetEulerAngles({upright.x, upright.y, Sway * std::sin(time * Pi / Beat)});
        co_await NextFrame();
    }
    ExitState(*holder);
}

void Dancing::ExitState(DamageTypeEfectManager& holder) {
    Release();
    timeline.Stop();
    // The dance can end at any angle, so the old one is put back rather than left to the sine.
    if (side) side->SetEulerAngles(upright);
    holder.KoniecEfektu();
}
