#pragma once

#include <deque>

#include "engine/math/Color.h"
#include "engine/math/Vector.h"
#include "engine/object/Component.h"

class ParticleSystem;
class Pool;
struct Quaternion;

// Named particle effects, one call each: blasts, blood, splinters, sparks, smoke, splashes. They come from the pool "Part"
// and go back by themselves; frequent ones share one instance or a small ring.
class myPart : public Component {
public:
    static inline Ref<myPart> instance;   // the first one

    // --- Templates
    Ref<ParticleSystem> WodaPlusk, Krew, KrewKolor, KrewSmallKolor, KrewKolorBig, KrewYellow, KrewPlama, Explo1, ExploFast, SmalExpl, SmokeRing, IskryPart,
        IskryPartY, Glow, Flash, Hit_FlashMedium, FlashBlue, MaleIskry, Smoke, SmokeWbok, SmokePink, Stone, StoneSkrawki, Miesko, Metal, Glass, MaleSkrawki,
        DuzeSkrawki, MaleOkruchy, DuzeOkruchy, DuzeSkrawkiMetal, DuzeSkrawkiMetal2, GoldSmoke, PinkExplo, Wood, WoodDrzazgi, PickUpEdektPart,
        PickUpYellowPart;
    Ref<Object> LightExplo, SmokePref;
    Color KolorGlow;                      // of SmallExplo

    // Handed over to what was spawned last: trailing smoke, a light explosion.
    Ref<Object> TargetSmoke;
    Vector3 PozLokalSmoke;
    float JakDlugoSmoke = 0;              // s
    Color ColorLightExplo;

    // --- Blasts and smoke
    void SmalExploSpam(Vector3 Poz);
    void PinkExploSpam(Vector3 Poz);
    void Explo1Spam(Vector3 Poz);
    void ExploFastSpam(Vector3 Poz);
    void SpamSmokeRing(Vector3 Poz, Color Kolor);
    void SpamCloudPink(Vector3 Poz);
    void SmokeWbokSpamP(Vector3 Poz, const Quaternion& Rot, Color Kolor);
    void SpamGoldSmoke(Vector3 PozSpam);
    void SmokeSpam(Vector3 PozSpam, Color Kolor);
    void LightExploSpam(Vector3 Poz, Color Kolor);
    void SpamSmokeOgon(Ref<Object> ParentTrans, Vector3 LokPoz, float JakDlugo);   // smoke that follows it so long
    void SmallExplo(Vector3 Poz);

    // --- Sparks and light
    void FlashSpam(Vector3 PozSpam);
    void GlowSpam(Vector3 PozSpam, Color Kolor);
    void HitFlashMedSpam(Vector3 PozSpam);
    void FlashBlueSpam(Vector3 PozSpam);
    void MaleIskrySpam(Vector3 PozSpam);
    void IskrySpam(Vector3 PozSpam, Vector3 PozStart, Vector3 PozMiddle);
    void IskrySpamYelow(Vector3 PozSpam, Vector3 PozStart, Vector3 PozMiddle);

    // --- Fluids. Directions lead from PozStart to PozMiddle.
    void WodaPluskP(Vector3 Poz, Color Kolor);
    void KrewSpamP(Vector3 PozStart, Vector3 PozMiddle);
    void KrewSpamPinkP(Vector3 PozStart, Vector3 PozMiddle);
    void KrewSpamYellow(Vector3 PozStart, Vector3 PozMiddle);
    void MieskoSpamP(Vector3 PozStart, Vector3 PozMiddle);
    void KrewKolorSpamP(Vector3 PozStart, Vector3 PozMiddle, Color Kolor);
    void KrewKolorBigSpamP(Vector3 PozStart, Vector3 PozMiddle, Color Kolor);
    void KrewSmallKolorSpamP(Vector3 PozStart, Color Kolor);
    void KrewPlamaSpamP(Vector3 Poz, Color Kolor);

    // --- Pieces; `ile` is how many
    void WoodPartSpamP(Vector3 Poz, Vector3 PozStart, Vector3 PozMiddle, int ile);
    void WoodDrzazgSpamP(Vector3 Poz, int ile);
    void WoodHitSpamP(Vector3 Poz, Vector3 PozStart, Vector3 PozMiddle);
    void StoneSpamP(Vector3 Poz, Vector3 PozStart, Vector3 PozMiddle, int ile);
    void StoneSpamSkrP(Vector3 Poz, Vector3 PozSrodek, Vector3 PozKierunek, int ile);
    void MetalSpamP(Vector3 Poz, Vector3 PozStart, Vector3 PozMiddle, int ile);
    void GlassSpam(Vector3 PozSpam, Color Kolor);
    void MaleSkrawkiSpam(Vector3 PozSpam, Color Kolor);
    void DuzeSkrawkiSpam(Vector3 PozSpam, Color Kolor);
    void MaleOkruchyiSpam(Vector3 PozSpam, Color Kolor);
    void DuzeOkruchySpam(Vector3 PozSpam, Color Kolor);
    void DuzeSkrawkiMetalSpam(Vector3 PozSpam, Color Kolor);
    void DuzeSkrawkiMetal2Spam(Vector3 PozSpam, Color Kolor);

    // --- Something was picked up
    void PickUpEfektSpam(Vector3 Poz);
    void PickUpYellowtSpam(Vector3 Poz);

    // At most so many live at once; surplus ones that rest are destroyed little by little.
    void SetPrefabForPoolCoolDespawn(Ref<ParticleSystem> PrefabT, int limitAmountT, int cullAboveT, float cullDelayT, int cullMaxPerPassT);
    void SetPrefabForPool(Ref<ParticleSystem> PrefabT, int limitAmountT, bool UseFifo);

    void OnCreate();

private:
    struct PoolLimits {
        int live, kept;
        float cullEvery;
        int cullAtMost;
    };
    using Ring = std::deque<Ref<ParticleSystem>>;
    Ref<ParticleSystem> Spawn(Ref<ParticleSystem> source, Vector3 Poz, float backAfter);
    Ref<ParticleSystem> Spawn(Ref<ParticleSystem> source, Vector3 Poz, float backAfter, PoolLimits limits);
    Ref<ParticleSystem> Only(Ref<ParticleSystem>& one, Ref<ParticleSystem> source, Vector3 Poz);
    Ref<ParticleSystem> Next(Ring& ring, size_t count, Ref<ParticleSystem> source, Vector3 Poz);

    Ref<ParticleSystem> ZespKrewKolor, ZespKrewKolorc, ZespPlamyKrwi, ZespStoneSkrawki, ZestMetal, ZestIskryPart, ZespamIskryPartY, ZestGlow, ZestMaleSkrawki,
        ZestDuzeSkrawki, FlasZesp, ZespHitFlashMedSpam, MaleIskryZesp;
    Ring ListaKrewSmallKolor, ZestMaleOkruchyLista, DuzeSkrawkiMetalLista;
};

// Smoke that sticks to something that moves, for a while.
class DymFallow : public Component {
public:
    Ref<Object> Target;
    Vector3 LokalPos;                     // from it
    Ref<ParticleSystem> Parti;
    float jakDlugo = 0;                   // s

    void OnTaken(Pool&);
    void Update();

private:
    Routine Dym();
};
