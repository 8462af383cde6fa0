/*
 * Shows blasts, smoke, blood, sparks and debris with particle systems from the pool "Part". A
 * system comes in one of three ways: Spawn takes one from the pool and can book its return, Only
 * keeps a single one and moves it, Next goes round a small fixed set. Turn and colour are set
 * next, and Play or Emit follows. Trailing smoke goes another way: SpamSmokeOgon leaves target,
 * offset and time in fields, and DymFallow copies them when it is taken from its pool.
 */
#include "game/effects/myPart.h"

#include "engine/data/Log.h"
#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "engine/render/ParticleSystem.h"
#include "game/effects/LightExplo.h"

DESCRIBE(myPart, WodaPlusk, Krew, KrewKolor, KrewSmallKolor, KrewKolorBig, KrewYellow, KrewPlama, Explo1, ExploFast, SmalExpl, SmokeRing, IskryPart,
         IskryPartY, Glow, Flash, Hit_FlashMedium, FlashBlue, MaleIskry, Smoke, SmokeWbok, SmokePink, Stone, StoneSkrawki, Miesko, Metal, Glass,
         MaleSkrawki, DuzeSkrawki, MaleOkruchy, DuzeOkruchy, DuzeSkrawkiMetal, DuzeSkrawkiMetal2, GoldSmoke, PinkExplo, Wood, WoodDrzazgi,
         PickUpEdektPart, PickUpYellowPart, LightExplo, SmokePref, KolorGlow, TargetSmoke, PozLokalSmoke, JakDlugoSmoke, ColorLightExplo)
DESCRIBE(DymFallow, Target, LokalPos, Parti, jakDlugo)

void myPart::OnCreate() {
    // The first one keeps the role; another created while it lives does not replace it.
    if (!instance) instance = this;
    Pools::Get("Part");
}

// --- Where instances come from

void myPart::SetPrefabForPoolCoolDespawn(Ref<ParticleSystem> PrefabT, int limitAmountT, int cullAboveT, float cullDelayT, int cullMaxPerPassT) {
    if (PrefabT) Pools::Get("Part").Limit(PrefabT->object, {limitAmountT, cullAboveT, cullDelayT, cullMaxPerPassT});
}

// Sets just the number of live ones and leaves the other limits at their defaults. The last
// argument has no effect.
void myPart::SetPrefabForPool(Ref<ParticleSystem> PrefabT, int limitAmountT, bool) {
    if (!PrefabT) return;
    Pools::Get("Part").Limit(PrefabT->object, {.live = limitAmountT});
    Log::Message("Pool limit for " + PrefabT->object->name, this);
}

// Gives null for a null source, which the helpers below accept. With backAfter at 0 no return is
// booked: Only and Next depend on that, because they hold on to their instances.
Ref<ParticleSystem> myPart::Spawn(Ref<ParticleSystem> source, Vector3 Poz, float backAfter) {
    if (!source) return nullptr;
    Pool& pool = Pools::Get("Part");
    Ref<Object> taken = pool.Take(source->object, Poz);
    if (backAfter > 0) pool.GiveBack(taken, backAfter);
    return taken->Get<ParticleSystem>();
}

// The limits are set before the taking, so they already hold for this instance. {30, 20, 10, 5}
// reads as 30 live, 20 kept, a cull every 10 and at most 5 in one go.
Ref<ParticleSystem> myPart::Spawn(Ref<ParticleSystem> source, Vector3 Poz, float backAfter, PoolLimits limits) {
    SetPrefabForPoolCoolDespawn(source, limits.live, limits.kept, limits.cullEvery, limits.cullAtMost);   // the pool may be a new one
    return Spawn(source, Poz, backAfter);
}

// One instance serves all calls: each begins it anew.
Ref<ParticleSystem> myPart::Only(Ref<ParticleSystem>& one, Ref<ParticleSystem> source, Vector3 Poz) {
    // The field is passed by reference, so the instance made here is found again by the next call.
    // A call during a running effect moves that same effect, so two cannot show in different
    // places.
    if (!one) one = Spawn(source, Poz, 0);
    if (!one) return nullptr;
    one->object->SetPosition(Poz);
    one->object->SetActive(true);
    return one;
}

// The oldest of a few.
Ref<ParticleSystem> myPart::Next(Ring& ring, size_t count, Ref<ParticleSystem> source, Vector3 Poz) {
    // Destroyed entries go first, then the ring is filled up again. With a count of 5 the first
    // call makes five and uses the first; the sixth call comes round to that one again.
    std::erase_if(ring, [](const Ref<ParticleSystem>& one) { return !one; });
    while (source && ring.size() < count) {
        ring.push_back(Spawn(source, Poz, 0));
        // Off until its turn: some systems play as soon as they are switched on, and the waiting
        // ones would show.
        ring.back()->object->SetActive(false);
    }
    if (ring.empty()) return nullptr;
    Ref<ParticleSystem> next = ring.front();
    // Moving it from the front to the back keeps the ring in order of last use.
    ring.pop_front();
    ring.push_back(next);
    next->object->SetPosition(Poz);
    next->object->SetActive(true);
    return next;
}

// --- How they look

static void Play(const Ref<ParticleSystem>& system) {
    if (!system) return;
    // A kept system may still be running from the last call; stopping it first makes it begin
    // again.
    system->Stop();
    system->Play();
}

static void Tint(const Ref<ParticleSystem>& system, Color Kolor) {
    if (system) system->startColor = Kolor;
}

// Every system of the effect's set: between the colour and a darker one.
static void TintSet(const Ref<ParticleSystem>& system, Color Kolor) {
    if (!system) return;
    // The darker end has 80% of red, green and blue and the same alpha: (1, 0.5, 0, 1) goes with
    // (0.8, 0.4, 0, 1).
    ColorBetween range(Kolor, {Kolor.r * 0.8f, Kolor.g * 0.8f, Kolor.b * 0.8f, Kolor.a});
    Ref<Partikle> set = system->object->Get<Partikle>();
    // With a set, the colour goes to the systems in its list; this system gets it too just when it
    // is listed there.
    if (!set) system->startColor = range;
    else for (const Ref<ParticleSystem>& one : set->PartikleZesaw) one->startColor = range;
}

// Points the system from one place towards the other by its z angle and sets x and y to 0, so an
// earlier tilt is lost.
static void Turn(const Ref<ParticleSystem>& system, Vector3 from, Vector3 to) {
    if (system) system->object->SetEulerAngles({0, 0, AngleOf(to - from)});
}

static void Emit(const Ref<ParticleSystem>& system, int ile) {
    if (system) system->Emit(ile);
}

// --- Blasts and smoke. Those that say nothing play by themselves when they are switched on.

void myPart::SmalExploSpam(Vector3 Poz) { Play(Spawn(SmalExpl, Poz, 3, {30, 20, 10, 5})); }
void myPart::PinkExploSpam(Vector3 Poz) { Spawn(PinkExplo, Poz, 2, {15, 5, 10, 5}); }
void myPart::Explo1Spam(Vector3 Poz) { Spawn(Explo1, Poz, 2, {30, 5, 10, 5}); }
void myPart::ExploFastSpam(Vector3 Poz) { Spawn(ExploFast, Poz, 2); }
void myPart::SpamCloudPink(Vector3 Poz) { Spawn(SmokePink, Poz, 3); }
void myPart::SpamGoldSmoke(Vector3 PozSpam) { Play(Spawn(GoldSmoke, PozSpam, 1.2f)); }

void myPart::SpamSmokeRing(Vector3 Poz, Color Kolor) {
    Ref<ParticleSystem> ring = Spawn(SmokeRing, Poz, 5, {20, 20, 10, 10});
    // Written straight to this one system, without looking for a set as TintSet does.
    if (ring) ring->startColor = {Kolor, {Kolor.r * 0.8f, Kolor.g * 0.8f, Kolor.b * 0.8f, Kolor.a}};
}

void myPart::SmokeWbokSpamP(Vector3 Poz, const Quaternion& Rot, Color Kolor) {
    Ref<ParticleSystem> smoke = Spawn(SmokeWbok, Poz, 3, {30, 5, 10, 5});
    if (smoke) smoke->object->SetRotation(Rot);
    TintSet(smoke, Kolor);
    Play(smoke);
}

void myPart::SmokeSpam(Vector3 PozSpam, Color Kolor) {
    Ref<ParticleSystem> smoke = Spawn(Smoke, PozSpam, 2, {40, 5, 10, 10});
    Tint(smoke, Kolor);
    Play(smoke);
}

void myPart::LightExploSpam(Vector3 Poz, Color Kolor) {
    // Stored before the taking, so that the colour is in place when the light comes out of the
    // pool.
    ColorLightExplo = Kolor;
    if (LightExplo) Pools::Get("P").Take(LightExplo, Poz);
}

void myPart::SpamSmokeOgon(Ref<Object> ParentTrans, Vector3 LokPoz, float JakDlugo) {
    if (!ParentTrans || !SmokePref) return;
    // These must be set before Take, because DymFallow copies them in OnTaken. It reads them from
    // myPart::instance, so this has to be called on that one. The next call overwrites them
    // without touching smoke that has already copied its own.
    TargetSmoke = ParentTrans;
    PozLokalSmoke = LokPoz;
    JakDlugoSmoke = JakDlugo;
    Pools::Get("P").Take(SmokePref, ParentTrans->Position() + LokPoz);
}

// All three parts are kept single instances, so a second small blast takes them away from the
// first.
void myPart::SmallExplo(Vector3 Poz) {
    FlashSpam(Poz);
    GlowSpam(Poz, KolorGlow);
    MaleIskrySpam(Poz);
}

// --- Sparks and light

void myPart::FlashSpam(Vector3 PozSpam) { Play(Only(FlasZesp, Flash, PozSpam)); }
void myPart::HitFlashMedSpam(Vector3 PozSpam) { Play(Only(ZespHitFlashMedSpam, Hit_FlashMedium, PozSpam)); }
// Comes from the pool, so several can show at once, unlike the two flashes above.
void myPart::FlashBlueSpam(Vector3 PozSpam) { Play(Spawn(FlashBlue, PozSpam, 0.6f, {30, 5, 10, 10})); }
void myPart::MaleIskrySpam(Vector3 PozSpam) { Play(Only(MaleIskryZesp, MaleIskry, PozSpam)); }

void myPart::GlowSpam(Vector3 PozSpam, Color Kolor) {
    Ref<ParticleSystem> glow = Only(ZestGlow, Glow, PozSpam);
    Tint(glow, Kolor);
    Play(glow);
}

void myPart::IskrySpam(Vector3 PozSpam, Vector3 PozStart, Vector3 PozMiddle) {
    Ref<ParticleSystem> sparks = Only(ZestIskryPart, IskryPart, ZestIskryPart ? PozStart : PozSpam);
    Turn(sparks, PozStart, PozMiddle);
    Play(sparks);
}

void myPart::IskrySpamYelow(Vector3 PozSpam, Vector3 PozStart, Vector3 PozMiddle) {
    Ref<ParticleSystem> sparks = Only(ZespamIskryPartY, IskryPartY, PozSpam);
    Turn(sparks, PozStart, PozMiddle);
    Play(sparks);
}

// --- Fluids

void myPart::WodaPluskP(Vector3 Poz, Color Kolor) {
    Ref<ParticleSystem> splash = Spawn(WodaPlusk, Poz, 1);
    TintSet(splash, Kolor);
    Play(splash);
}

void myPart::KrewSpamP(Vector3 PozStart, Vector3 PozMiddle) {
    Ref<ParticleSystem> blood = Spawn(Krew, PozMiddle, 2);
    Turn(blood, PozStart, PozMiddle);
    Play(blood);
}

// Uses the same source as KrewKolorSpamP, but takes an instance from the pool for 12 s and leaves
// its colour alone.
void myPart::KrewSpamPinkP(Vector3 PozStart, Vector3 PozMiddle) {
    Ref<ParticleSystem> blood = Spawn(KrewKolor, PozMiddle, 12);
    Turn(blood, PozStart, PozMiddle);
    Play(blood);
}

void myPart::KrewSpamYellow(Vector3 PozStart, Vector3 PozMiddle) {
    Ref<ParticleSystem> blood = Spawn(KrewYellow, PozMiddle, 2);
    Turn(blood, PozStart, PozMiddle);
    Play(blood);
}

void myPart::MieskoSpamP(Vector3 PozStart, Vector3 PozMiddle) {
    Ref<ParticleSystem> meat = Spawn(Miesko, PozMiddle, 2);
    Turn(meat, PozStart, PozMiddle);
    Play(meat);
}

void myPart::KrewKolorSpamP(Vector3 PozStart, Vector3 PozMiddle, Color Kolor) {
    Ref<ParticleSystem> blood = Only(ZespKrewKolor, KrewKolor, PozMiddle);
    Turn(blood, PozStart, PozMiddle);
    TintSet(blood, Kolor);
    Play(blood);
}

void myPart::KrewKolorBigSpamP(Vector3 PozStart, Vector3 PozMiddle, Color Kolor) {
    Ref<ParticleSystem> blood = Only(ZespKrewKolorc, KrewKolorBig, PozMiddle);
    Turn(blood, PozStart, PozMiddle);
    TintSet(blood, Kolor);
    Play(blood);
}

// Five splashes can show side by side; a sixth takes over the oldest.
void myPart::KrewSmallKolorSpamP(Vector3 PozStart, Color Kolor) {
    Ref<ParticleSystem> blood = Next(ListaKrewSmallKolor, 5, KrewSmallKolor, PozStart);
    TintSet(blood, Kolor);
    Play(blood);
}

void myPart::KrewPlamaSpamP(Vector3 Poz, Color Kolor) {
    // Has to be read before Only, which fills the field. It limits the change of parent to a newly
    // made instance.
    bool fresh = !ZespPlamyKrwi;
    Ref<ParticleSystem> stain = Only(ZespPlamyKrwi, KrewPlama, Poz);
    if (!stain) return;
    if (fresh) stain->object->SetParent(object);
    Tint(stain, Kolor);
    // Adds one particle per call. Play is not used, as its Stop and restart are not wanted for a
    // stain that joins earlier ones.
    stain->Emit(1);
}

// --- Pieces

void myPart::WoodPartSpamP(Vector3 Poz, Vector3 PozStart, Vector3 PozMiddle, int ile) {
    Ref<ParticleSystem> wood = Spawn(Wood, Poz, 1.5f, {20, 5, 10, 5});
    Turn(wood, PozStart, PozMiddle);
    Emit(wood, ile);
}

// The caller gives the number of splinters, so they are emitted directly instead of by Play.
void myPart::WoodDrzazgSpamP(Vector3 Poz, int ile) { Emit(Spawn(WoodDrzazgi, Poz, 1.5f, {20, 5, 10, 5}), ile); }

void myPart::WoodHitSpamP(Vector3 Poz, Vector3 PozStart, Vector3 PozMiddle) {
    FlashSpam(Poz);
    WoodPartSpamP(Poz, PozStart, PozMiddle, 15);
    WoodDrzazgSpamP(Poz, 15);
}

void myPart::StoneSpamP(Vector3 Poz, Vector3 PozStart, Vector3 PozMiddle, int ile) {
    Ref<ParticleSystem> stone = Spawn(Stone, Poz, 1.5f, {30, 5, 10, 5});
    Turn(stone, PozStart, PozMiddle);
    Emit(stone, ile);
}

void myPart::StoneSpamSkrP(Vector3 Poz, Vector3 PozSrodek, Vector3 PozKierunek, int ile) {
    Ref<ParticleSystem> stone = Only(ZespStoneSkrawki, StoneSkrawki, Poz);
    Turn(stone, PozSrodek, PozKierunek);
    Emit(stone, ile);
}

// The first position is not used: the pieces come from PozStart and fly towards PozMiddle.
void myPart::MetalSpamP(Vector3, Vector3 PozStart, Vector3 PozMiddle, int ile) {
    Ref<ParticleSystem> metal = Only(ZestMetal, Metal, PozStart);
    Turn(metal, PozStart, PozMiddle);
    Emit(metal, ile);
    Play(metal);
}

void myPart::GlassSpam(Vector3 PozSpam, Color Kolor) {
    Ref<ParticleSystem> glass = Spawn(Glass, PozSpam, 1.5f, {20, 10, 10, 10});
    Tint(glass, Kolor);
    Play(glass);
}

void myPart::MaleSkrawkiSpam(Vector3 PozSpam, Color Kolor) {
    Ref<ParticleSystem> scraps = Only(ZestMaleSkrawki, MaleSkrawki, PozSpam);
    Tint(scraps, Kolor);
    Play(scraps);
}

void myPart::DuzeSkrawkiSpam(Vector3 PozSpam, Color Kolor) {
    Ref<ParticleSystem> scraps = Only(ZestDuzeSkrawki, DuzeSkrawki, PozSpam);
    Tint(scraps, Kolor);
    Play(scraps);
}

void myPart::MaleOkruchyiSpam(Vector3 PozSpam, Color Kolor) {
    Ref<ParticleSystem> crumbs = Next(ZestMaleOkruchyLista, 5, MaleOkruchy, PozSpam);
    Tint(crumbs, Kolor);
    Play(crumbs);
}

void myPart::DuzeOkruchySpam(Vector3 PozSpam, Color Kolor) {
    Ref<ParticleSystem> clods = Spawn(DuzeOkruchy, PozSpam, 6, {30, 3, 10, 5});
    Tint(clods, Kolor);
    Play(clods);
}

void myPart::DuzeSkrawkiMetalSpam(Vector3 PozSpam, Color Kolor) {
    Ref<ParticleSystem> hull = Next(DuzeSkrawkiMetalLista, 3, DuzeSkrawkiMetal, PozSpam);
    // Next gives null without a source. The name needs this test, while Tint and Play make their
    // own.
    if (hull) Log::Message("Ile" + hull->object->name, this);
    Tint(hull, Kolor);
    Play(hull);
}

void myPart::DuzeSkrawkiMetal2Spam(Vector3 PozSpam, Color Kolor) {
    Ref<ParticleSystem> hull = Spawn(DuzeSkrawkiMetal2, PozSpam, 2, {30, 5, 5, 5});
    TintSet(hull, Kolor);
    Play(hull);
}

void myPart::PickUpEfektSpam(Vector3 Poz) { Play(Spawn(PickUpEdektPart, Poz, 1.5f)); }
void myPart::PickUpYellowtSpam(Vector3 Poz) { Play(Spawn(PickUpYellowPart, Poz, 1.5f)); }

// --- Trailing smoke

void DymFallow::OnTaken(Pool&) {
    if (!Parti) Parti = object->Get<ParticleSystem>();
    // Kept still until Dym has set the duration. Without a myPart it stays that way.
    Parti->Stop();
    if (!myPart::instance) return;
    Target = myPart::instance->TargetSmoke;
    LokalPos = myPart::instance->PozLokalSmoke;
    jakDlugo = myPart::instance->JakDlugoSmoke;
    StartRoutine(Dym());
}

Routine DymFallow::Dym() {
    // Taken before the wait, so the time until Stop is the one this run began with, even if
    // jakDlugo changes during that frame.
    float howLong = jakDlugo;
    co_await NextFrame();
    Parti->duration = jakDlugo;
    Parti->Play();
    co_await Seconds(howLong);
    Parti->Stop();
}

void DymFallow::Update() {
    if (Target) object->SetPosition(Target->Position() + LokalPos);
    // Stops the smoke early when its target is lost; IsPlaying keeps Stop from being repeated each
    // frame. A target that is inactive but still exists is followed all the same: at (10, 5) with
    // offset (0, 2) the smoke sits at (10, 7).
    if ((!Target || !Target->Active()) && Parti && Parti->IsPlaying()) Parti->Stop();
}
