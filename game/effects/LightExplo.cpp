/*
 * Holds two timed effects. LightExplo grows a light from zero to the size it had on creation, then
 * shrinks it and switches it off, each stage started by the end of the one before. UsunPoCzasie
 * waits, fires its closing effects and removes its object.
 */
#include "game/effects/LightExplo.h"

#include "engine/animation/Tween.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "engine/render/Lighting.h"
#include "engine/render/ParticleSystem.h"
#include "game/effects/EfektRozw.h"
#include "game/effects/myPart.h"

DESCRIBE(LightExplo, SfLightSkr, Intens, StartTime, ExitTime)
DESCRIBE(UsunPoCzasie, PoolName, TimeToDespawen, RandomTime, EfektRozwNaKoniec, Usun)
DESCRIBE(Partikle, PartikleZesaw)

void LightExplo::OnCreate() { StartIntensity = SfLightSkr->size.x; }

void LightExplo::OnEnable() {
    if (myPart::instance) SfLightSkr->color = myPart::instance->ColorLightExplo;
    Intens = 0;
    // Applies the zero size before the light is switched on, so it doesn't show at its old size.
    UpdateF();
    SfLightSkr->object->SetActive(true);
    Tweens::To(this, Intens, StartIntensity, StartTime).OnStep([this] { UpdateF(); }).OnComplete([this] { NaKoniec(); });
}

void LightExplo::UpdateF() { SfLightSkr->size = {Intens, Intens}; }

void LightExplo::NaKoniec() {
    Tweens::To(this, Intens, 0, ExitTime).OnStep([this] { UpdateF(); }).OnComplete([this] { NaKoniec2(); });
}

void LightExplo::NaKoniec2() { SfLightSkr->object->SetActive(false); }

void UsunPoCzasie::OnEnable() {
    // With 2 and 0.5 the wait lies between 2 and 2.5 s.
    TimeToDespaweTTn = Random::Range(TimeToDespawen, TimeToDespawen + RandomTime);
    StartRoutine(Poczkeaj());
}

Routine UsunPoCzasie::Poczkeaj() {
    co_await Seconds(TimeToDespaweTTn);
    Usun();
}

void UsunPoCzasie::Usun() {
    // An object already switched off fires nothing and isn't given back again.
    if (!object->Active()) return;
    for (const Ref<EfektRozw>& effect : EfektRozwNaKoniec) effect->RozwalTo(object->Position());
    Pool* pool = Pools::Find(PoolName);
    // Only an object this pool gave out goes back to it.
    if (pool && pool->Gave(object)) pool->GiveBack(object);
    else object->SetActive(false);
}
