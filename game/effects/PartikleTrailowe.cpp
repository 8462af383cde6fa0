/*
 * Runs one trail from its start to its return. SpamF stores the settings and starts Emituj, which
 * clears leftovers, waits a frame, emits for jakDlugo seconds and calls Stop. Update keeps the
 * object on its target and stops early when that is gone or inactive. Stop starts DespawnPoCzasie,
 * which waits, cleans up and gives the object back.
 */
#include "game/effects/PartikleTrailowe.h"

#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/ParticleSystem.h"

DESCRIBE(PartikleTrailowe, Target, PartikleStartowy, PartikleWhite, PartikleGlow, Smoke_Trail, Trail, jakDlugo, DespawnPoCzasieT, zatrzymanie, Stop)

void PartikleTrailowe::SpamF(Ref<Object> target, float howLong, float returnAfter) {
    // A countdown left from an earlier run would otherwise give the object back in the middle of
    // this one.
    StopRoutines();
    zatrzymanie = false;
    DespawnPoCzasieT = returnAfter;
    Target = target;
    jakDlugo = howLong;
    StartRoutine(Emituj());
}

void PartikleTrailowe::Switch(bool emitting) {
    if (Smoke_Trail) Smoke_Trail->emission.on = emitting;
    if (Trail) Trail->emitting = emitting;
}

Routine PartikleTrailowe::Emituj() {
    Switch(false);
    if (Trail) Trail->Clear();
    CleanPartikle();
    co_await NextFrame();
    if (zatrzymanie || !Target || !Target->Active()) co_return;
    PartikleStartowy->Play();
    Switch(true);
    co_await Seconds(jakDlugo);
    Stop();
}

void PartikleTrailowe::Update() {
    if (Target) object->SetPosition(Target->Position());
    if (!zatrzymanie && (!Target || !Target->Active())) Stop();
}

void PartikleTrailowe::Stop() {
    // Both the time limit and Update may get here; the flag lets just the first of them start the
    // countdown.
    if (zatrzymanie) return;
    Target = nullptr;
    zatrzymanie = true;
    if (PartikleStartowy) PartikleStartowy->Stop();
    for (const auto* group : {&PartikleGlow, &PartikleWhite}) {
        for (const Ref<ParticleSystem>& system : *group) system->Stop();
    }
    Switch(false);
    if (object->Active()) StartRoutine(DespawnPoCzasie());
}

Routine PartikleTrailowe::DespawnPoCzasie() {
    co_await Seconds(DespawnPoCzasieT);
    CleanPartikle();
    if (Pool* pool = Pools::Find("Part")) pool->GiveBack(object);
}

void PartikleTrailowe::CleanPartikle() {
    if (PartikleStartowy) PartikleStartowy->Stop(true, true);
    for (const auto* group : {&PartikleGlow, &PartikleWhite}) {
        for (const Ref<ParticleSystem>& system : *group) system->Stop(true, true);
    }
}

void PartikleTrailowe::OnDisable() {
    StopRoutines();
    Target = nullptr;
    // Marked as stopped, so that a later Stop starts no countdown.
    zatrzymanie = true;
    CleanPartikle();
    Switch(false);
    if (Trail) Trail->Clear();
}
