/*
 * Carries resources as particles and turns each particle that is gone into one delivered unit.
 * Spawn emits them and announces the units to the receiver, two delayed calls then switch on the
 * pull and the last collision mask, and Update compares the living particles with Ile and calls
 * HandOver for the difference. When nothing is left, Finish gives the object back. OnDisable
 * delivers the rest at once while the game is playing. Calls to the outside may end or restart the
 * flight, so spawnVersion tells a running loop that its flight is over.
 */
#include "game/items/loot/PartLotSpawner.h"

#include <utility>

#include "engine/Engine.h"
#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "engine/render/ParticleSystem.h"
#include "engine/time/Time.h"
#include "game/ship/stores/ZasobyNaStatku.h"

DESCRIBE(PartLotSpawner, PokazujIkone, WlaczaTrialsy, Part, MaskaKolizjiNaStart, MaskaKolizjiOnEnd, _AudioOnStart, _AudioOnColision, OnCollect, PoChwili, PoChwili2)

static void Sound(const AudioEvent_::AudioEventComposet& sound, Vector3 place) {
    if (sound.AudioEvent) sound.AudioEvent->PlayInPoz(place, sound.Source, sound.Vel);
}

// --- Setting off

void PartLotSpawner::OnTaken(Pool&) {
    ++spawnVersion;
    MoznaZbierac = false;
    Part->Clear();
}

void PartLotSpawner::OnEnable() { flying.emplace_back(this); }

// Target and Type must be set before this call, because the receiver is told here what is on its
// way. Each unit is announced singly, just as HandOver later delivers it.
void PartLotSpawner::Spawn(int ile, float Deley1, ZasobyEmiter::Arrived OnComplete, ZasobyEmiter::Observer observeDelivery) {
    OnCompleT = std::move(OnComplete);
    observe = std::move(observeDelivery);
    Sound(_AudioOnStart, object->Position());
    MoznaZbierac = false;
    Part->forces = {};
    Part->collision.mask = MaskaKolizjiNaStart;
    Part->trails.on = false;
    Ile = ile;
    Part->Emit(ile);
    if (Ref<ITakeZasoby> receiver = Target ? Target->Get<ITakeZasoby>() : nullptr) {
        for (int i = 0; i < ile; ++i) receiver->WysylamZasoby(1, Type);
    }
    CallLater("PoChwili", Deley1);
    // With Deley1 at 0.5 the pull starts at 0.5 and the mask changes at 1.3.
    CallLater("PoChwili2", Deley1 + 0.8f);
}

void PartLotSpawner::PoChwili() {
    MoznaZbierac = true;
    Part->forces.on = true;
    Part->forces.fields = {ForceField};
    Part->trails.on = WlaczaTrialsy;
}

void PartLotSpawner::PoChwili2() { Part->collision.mask = MaskaKolizjiOnEnd; }

// --- Arriving

void PartLotSpawner::Update() {
    // While HandOver is calling others, a nested Update must not count the same particles again.
    if (Ile < 1 || collecting) return;
    constexpr float Reached = 1;   // world units
    int version = spawnVersion, alive = 0;
    for (Particle& particle : Part->Particles()) {
        if (particle.remaining <= 0) continue;
        Vector3 place = Part->SpaceToWorld().Point(particle.position);
        // Without a Target every particle arrives at once. Otherwise it must be pulled already and
        // be near in X and Y; depth does not count.
        bool arrives = !Target || (MoznaZbierac && Distance(place.XY(), Target->Position().XY()) < Reached);
        // An arrived particle is ended here and left out of the count. With Ile at 5 and 3 still
        // alive, HandOver runs twice.
        if (arrives) particle.remaining = 0;
        else ++alive;
    }
    while (Ile > alive && version == spawnVersion) HandOver();   // those that died on the way, too
    if (version == spawnVersion && Ile < 1) Finish();
}

// Whoever is called here may send others, switch this flight off, or let it be used again.
void PartLotSpawner::HandOver() {
    // Counted down before any call to the outside, so that if the receiver switches this flight
    // off, OnDisable does not deliver the same unit again.
    --Ile;
    // The guard below lowers the flag on each way out, the early return included.
    collecting = true;
    struct Guard {
        bool& flag;
        ~Guard() { flag = false; }
    } guard{collecting};
    if (!Target) {
        if (!NaPokaz) ZasobyNaStatku::Przechowaj(Type, 1);
        return;
    }
    // A copy, since the receiver may start this flight again and Spawn would then replace
    // OnCompleT.
    ZasobyEmiter::Arrived booked = OnCompleT;
    if (Ref<ITakeZasoby> receiver = Target->Get<ITakeZasoby>()) {
        // The observer is asked before the delivery, and what it returned runs right after it, so
        // it can compare both states.
        std::function<void()> after = observe ? observe() : nullptr;
        receiver->TakeZasoby(1, Type, SposobPrzenoszeniaT);
        if (after) after();
    }
    if (booked) booked(1);
    // Bounces set the same clock, so a unit that arrives within 0.1 of one makes no sound.
    if (Time::Now() - TimeAudioColision <= 0.1f) return;
    TimeAudioColision = Time::Now();
    Sound(OnCollect, object->Position());
}

void PartLotSpawner::Finish() {
    MoznaZbierac = false;
    // A flight that was switched off meanwhile is not given back here.
    if (object->Active()) GiveBackOrDestroy(object);
}

// Cut short: all that is left arrives now.
void PartLotSpawner::OnDisable() {
    ++spawnVersion;
    MoznaZbierac = false;
    // Otherwise a waiting PoChwili could open the next flight too early.
    CancelCalls();
    std::erase(flying, Ref<PartLotSpawner>(this));
    while (Ile > 0 && Engine::Playing()) HandOver();   // when the game ends they are saved already
}

void PartLotSpawner::OnParticleHit(const ParticleHit&) {
    if (Time::Now() - TimeAudioColision >= 0.05f) Sound(_AudioOnColision, object->Position());
    // Renewed by silent hits as well: of hits at 1.00, 1.03 and 1.06 only the first can sound.
    TimeAudioColision = Time::Now();
}
