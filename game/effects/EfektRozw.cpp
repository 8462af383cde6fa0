/*
 * Fires a configurable bundle of sounds, particles, camera moves, pooled objects, damage and
 * further effects. Each way of firing packs its arguments into a Call and hands it to Fire with
 * one of three step orders; Fire walks the order and Do sends each step to its method. Those
 * methods check their own switch first, so the settings decide what a firing really does. Delays,
 * spaced chains and lights run as routines that go on after Fire has returned.
 */
#include "game/effects/EfektRozw.h"

#include "engine/animation/Animator.h"
#include "engine/animation/Feedback.h"
#include "engine/animation/Tween.h"
#include "engine/camera/CameraRig.h"
#include "engine/data/Log.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "engine/physics/Body.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/SpriteRenderer.h"
#include "game/common/fights/Contracts.h"
#include "game/common/MyFunction.h"
#include "game/common/Values.h"
#include "game/effects/BombCascade.h"
#include "game/effects/MyPartikle.h"
#include "game/effects/MySetColor.h"
#include "game/effects/ParticleEffects.h"
#include "game/effects/PartikleTrailowe.h"
#include "game/sound/AudioManager.h"
#include "game/sound/SimpleAudioEvent.h"

DESCRIBE_ENUM(EfektRozw::TrigerEvent, FromScript, WhenEnabled, WhenDisabled)
DESCRIBE_ENUM(EfektRozw::VFXTrybEfektu, PlaySimple, PlayWithColor, PlayWithColorAndDirection, PlayInDirection)
DESCRIBE(EfektRozw::VFXEffectConfig, Asset, Tryb, Kolor)
DESCRIBE(EfektRozw, MyId, TrigerEvent_, OnDisableOffWhenRemainActive, DeleyTime, WylaczPoDeleyTime, DeleyTimeToWyl, SpaParWTymMiejscu,
         PartikleSpamWTymMiejscu, SpaPartWTymMiej_Kolor, PartikleSpamWTymMiejscuKolor_, OdbijKierunekPartikli, SpamujPartikleKierunek,
         PartikleSpamKierunek, SpamParKierunekKlor, PartikleSpamKierunekKolor_, SpamPartikleTrail_, Pref_PartZSkrypPartikleTrailowe,
         JakDlugoPartikleTrail_, PoJakimCzasDespawen, DodatkowyKololorWPartiklach, SkalaPArtikli, AnimSpriteAlpha, AnimTime, From, To, SpriteForAlpha,
         Light2dExplosion, Light2dExplosionSize, Duration, PlayAnim, Anim, AnimName, AnimLayer, CorssTime, Plama_Kolor, Plama_Kolor_OnWall,
         Blood_Small_Circle, Blood_Heavy_Circle, Blood_Haavy_Direction, Blood_Small_Direction, SmokeRingLong, MaleSkrawkiRound, NewSkrawki,
         NewSkrawkiSmall, SmallExplosion, ExplosionPart, ExplosionSize, BlueIskry, ShakeCam, WybrShakePreset, ZoomCam, IleZoom, CzasPrzejscia, ShakePion,
         UzyjVFXManagera, ListaEfektowVFX, BombaPlayer, BombaWaveEfekt, BombaEnemy, SizeBomba, TimeBomba, SpamujMonetke, Kolor, SpamObiektAndSetVel,
         ObiektToSpamWithSet, ObiektDoWyl, ObiekytDoWyl, ObiektyDoWlacz, ObietkyDoWlaczenia, SpamObiekt, KolorujSprajtyWSpamowanym, KolorujPartikle,
         SpamPoolName, SkalaObiektuSpamowanego, Kierunek_, ToCoSpamujeMaRigidbody, ObiektToSpam, ForceOdrzut, RotRandVelocity, RandomDirection, RandAngle,
         AddPlayerVelocity, MnoznikPlayerVel, MyFunctionSkr, DespawnObject, ObietkToDespawn, Poola, EfektOnObiektDespawn, ZadajDamage, Damage,
         ObjektZITakeDamage, DamageType_, PlayFeedbackB, FeedbackPlayer, NaRozwalEventB, NaRozwalEvent, SoundPlay, SoundToPlay, Sound2D, SourceSound,
         VolumeSound, DodatkowyEfektDoRozw, DodatEfektWPetli, IleRaztPetliRand, RandTimeBetween, RandOffsetX, RandOffsetY, EfektDoRozw,
         SpamujNaMojejPozycji, UzyjPrzekazanejPozycjiDodatkowychEfektow, Rozwal, Reset, StopFollowingParticles)

enum class EfektRozw::Step : uint8_t {
    // A step runs only if the order in use lists it. A new one needs a case in Do and a place in
    // each order that should have it.
    Feedback, Notice, Sound, Fade, Animation, BombPlayer, BombEnemy, Wave, ShakeVertical, Zoom, Shake, SwitchOff, SwitchOn, Coin, Trail, Particles,
    ColorParticles, Directed, ColorDirected, Light, GiveBack, SmallScraps, ScrapsSmall, Scraps, Explosion, SmallExplosion, BlueSparks, Stain, WallStain,
    SmokeRing, SmallBloodWay, HeavyBloodWay, HeavyBlood, SmallBlood, Library, Throw, ThrowWithSpeed, Chain, Hurt
};
using enum EfektRozw::TrigerEvent;

// The order differs a little with the way the effect is fired: at a place, with the caller's direction or colour, with a
// speed for what it throws.
const std::vector<EfektRozw::Step> EfektRozw::OrderA = [] {
    using enum Step;
    // For firings with a place only. WallStain isn't listed, so Plama_Kolor_OnWall does nothing
    // here. GiveBack comes before the throws, the chain and the damage, which therefore run after
    // ObietkToDespawn went back.
    return std::vector<Step>{Feedback, Notice, Sound, Fade, Animation, BombPlayer, BombEnemy, Wave, ShakeVertical, Zoom, Shake, SwitchOff, SwitchOn, Coin,
                             Trail, Particles, ColorParticles, Directed, ColorDirected, Light, GiveBack, SmallScraps, ScrapsSmall, Scraps, Explosion,
                             SmallExplosion, BlueSparks, Stain, SmokeRing, SmallBloodWay, HeavyBloodWay, HeavyBlood, SmallBlood, Library, Throw,
                             ThrowWithSpeed, Chain, Hurt};
}();
const std::vector<EfektRozw::Step> EfektRozw::OrderBC = [] {
    using enum Step;
    // For a caller's direction or colour. Unlike in OrderA, Sound and Fade come before Feedback
    // and Notice, and Stain comes before the scraps. WallStain is missing here too.
    return std::vector<Step>{Sound, Fade, Feedback, Notice, Animation, BombPlayer, BombEnemy, Wave, ShakeVertical, Zoom, Shake, SwitchOff, SwitchOn, Coin,
                             Trail, Particles, ColorParticles, Directed, ColorDirected, Light, GiveBack, Stain, SmallScraps, ScrapsSmall, Scraps, Explosion,
                             SmallExplosion, BlueSparks, SmokeRing, SmallBloodWay, HeavyBloodWay, HeavyBlood, SmallBlood, Library, Throw, ThrowWithSpeed,
                             Chain, Hurt};
}();
const std::vector<EfektRozw::Step> EfektRozw::OrderD = [] {
    using enum Step;
    // For a caller's speed. This is the only order with WallStain and the only one without
    // SwitchOn, so ObietkyDoWlaczenia stay as they are. Library comes after Throw here, not before
    // it.
    return std::vector<Step>{Sound, Fade, Feedback, Notice, Animation, BombPlayer, BombEnemy, Wave, SwitchOff, ShakeVertical, Zoom, Shake, Coin, Trail,
                             Particles, ColorParticles, Directed, ColorDirected, Light, GiveBack, Stain, Scraps, Explosion, SmallExplosion, BlueSparks,
                             SmokeRing, WallStain, SmallScraps, ScrapsSmall, SmallBloodWay, HeavyBloodWay, HeavyBlood, SmallBlood, Throw, Library,
                             ThrowWithSpeed, Chain, Hurt};
}();

// --- What fires it

void EfektRozw::RozwalTo(Vector3 Poz) {
    // Only FromScript waits here. WhenEnabled does its waiting in OpoznienieOnEnable, so a second
    // wait at this point would double the delay. The overloads with a direction, colour or speed
    // fire at once in each mode.
    if (TrigerEvent_ == FromScript && DeleyTime > 0) StartRoutine(FireLater(Poz));
    else RozwalToF(Poz);
}

Routine EfektRozw::FireLater(Vector3 Poz) {
    co_await Seconds(DeleyTime);
    // Calls RozwalToF because RozwalTo would start the wait again. The place is the one given at
    // the call, even if the object has moved since.
    RozwalToF(Poz);
}

// The first true makes directed steps use Facing instead of a given direction; the last one lets
// ThrowWithSpeed draw its turn speed from RotRandVelocity.
void EfektRozw::RozwalToF(Vector3 Poz) { Fire(OrderA, {Poz, {}, Kolor, true, {}, 0, true}); }
void EfektRozw::RozwalTo(Vector3 Poz, Vector3 Dir) { Fire(OrderBC, {Poz, Dir, Kolor, false, {}, 0, true}); }
void EfektRozw::RozwalTo(Vector3 Poz, Color color) { Fire(OrderBC, {Poz, {}, color, true, {}, 0, true}); }
void EfektRozw::RozwalTo(Vector3 Poz, Vector3 Dir, Vector3 VelForRig, float AngularVel) {
    // The given velocity and turn speed reach only ThrowWithSpeed. Throw still works with its own
    // impulses.
    Fire(OrderD, {Poz, Dir, Kolor, false, VelForRig, AngularVel, false});
}
void EfektRozw::Rozwal() { RozwalTo(object->Position()); }

void EfektRozw::OnEnable() {
    if (TrigerEvent_ != WhenEnabled) return;
    if (DeleyTime == 0) Rozwal();
    // With DeleyTime 2 and DeleyTimeToWyl 3 the effect fires after 2 s and, if WylaczPoDeleyTime
    // is set, the object goes off after 5 s. With both at 0 no routine starts, so nothing is
    // switched off.
    if (DeleyTime > 0 || DeleyTimeToWyl > 0) StartRoutine(OpoznienieOnEnable());
}

Routine EfektRozw::OpoznienieOnEnable() {
    co_await Seconds(DeleyTime);
    if (!WylaczPoDeleyTime || DeleyTime > 0) Rozwal();
    co_await Seconds(DeleyTimeToWyl);
    if (WylaczPoDeleyTime) object->SetActive(false);
}

void EfektRozw::OnDisable() {
    StopFollowingParticles();
    // The trail is stopped in each mode, but only WhenDisabled fires, and only while the particle
    // spawner exists. With OnDisableOffWhenRemainActive set, nothing fires if the object's own
    // switch is still on, as when just this component was disabled.
    if (TrigerEvent_ == WhenDisabled && MyPartikle::instance && (!OnDisableOffWhenRemainActive || !object->ActiveSelf())) Rozwal();
}

// Reverses the SwitchOff and SwitchOn steps under the same two settings. It doesn't remember
// earlier states: whatever is listed ends up on or off, even if it was different before the
// firing.
void EfektRozw::Reset() {
    if (ObiektDoWyl) {
        for (const Ref<Object>& one : ObiekytDoWyl) one->SetActive(true);
    }
    if (ObiektyDoWlacz) {
        for (const Ref<Object>& one : ObietkyDoWlaczenia) one->SetActive(false);
    }
}

bool EfektRozw::MaintainSoundLoop(Ref<Entity> emitter, float volumeScale, float pitch) {
    auto* sound = dynamic_cast<SimpleAudioEvent*>(SoundToPlay.get());
    // False means that no loop was asked for. Only a SimpleAudioEvent can be looped, so another
    // kind of sound ends here as well.
    if (!ActiveAndEnabled() || !SoundPlay || !sound || !AudioManager::instance || volumeScale <= 0) return false;
    // The scale is limited before VolumeSound is applied: a scale of 1.5 with a VolumeSound of 0.5
    // gives 0.5.
    return AudioManager::instance->MaintainEventLoop(sound, SourceSound, object->Position(), Clamp01(volumeScale) * VolumeSound, emitter, pitch);
}

void EfektRozw::StopFollowingParticles() {
    // The member is emptied first, so a second call finds nothing left to stop.
    Ref<PartikleTrailowe> trail = std::exchange(ZespawmowanePartikleTrail, nullptr);
    // By now the trail may have ended or be following another object, so it is stopped only while
    // its target is still this one.
    if (trail && trail->object->Active() && trail->Target == object && !trail->zatrzymanie) trail->Stop();
}

// --- One firing

Vector3 EfektRozw::Facing() const {
    Vector3 way = object->ToWorld().right;
    float length = way.Length();
    // Dividing by the length takes out the scale: an axis of length 2 comes out as 1. An axis of
    // almost no length gives the zero vector instead of a division by zero.
    return length <= 0.00001f ? Vector3() : way / length;
}

void EfektRozw::Fire(const std::vector<Step>& order, Call call) {
    if (firing) return;   // a chain that leads back to itself ends here
    // The flag covers only the steps run within this call. A routine started by Chain goes on
    // after it is cleared, so a chain spread over time can reach this effect again.
    firing = true;
    Ref<EfektRozw> self(this);
    for (Step step : order) {
        // Catching inside the loop also makes sure that a std::exception can't skip the reset of
        // the flag below. Left set, it would silence this effect for good.
        try {
            Do(step, call);
        } catch (const std::exception& failure) {
            Log::Exception(failure, this);   // one thing forgotten in a template, or a listener that fails, must not silence the rest
        }
    }
    firing = false;
}

void EfektRozw::Do(Step step, const Call& call) {
    const Vector3& Poz = call.Poz;
    // Worked out only when a directed step asks, so Facing shows how the object is turned at that
    // step, after whatever earlier steps did to it.
    auto d = [&] { return call.ownFacing ? Facing() : call.d; };
    switch (step) {
        case Step::Feedback: return PlayFeefbackF();
        case Step::Notice: return NaRozwalEventF();
        case Step::Sound: return SundToPlayF(Poz);
        case Step::Fade: return AnimSpriteAlphaF();
        case Step::Animation: return PlayAnimF();
        case Step::BombPlayer: return BombaPlayetF(Poz);
        case Step::BombEnemy: return BombaEnemyF(Poz);
        case Step::Wave: return BombaWaveEfektF(Poz, call.c);
        case Step::ShakeVertical: return OnShakePion();
        case Step::Zoom: return OnCameraZoomF();
        case Step::Shake: return OnShakeKamF();
        case Step::SwitchOff: return ObiektyDoWylF();
        case Step::SwitchOn: return ObiektyDoWlaczF();
        case Step::Coin: return SpamCoinF(Poz);
        case Step::Trail: return PartikleTrailoweObsluga();
        case Step::Particles: return SpamPartikleWTymMiejscu(Poz);
        case Step::ColorParticles: return SpamPartikleWTymMiejscuKolor(Poz, call.c);
        case Step::Directed: return SpamPartDirect(Poz, d());
        case Step::ColorDirected: return SpamPartDirectKolor(Poz, d(), call.c);
        case Step::Light: return LightExplo2dF(Poz);
        case Step::GiveBack: return IfDespawnObject();
        case Step::SmallScraps: return MaleSkrawkiRoundF(Poz, call.c);
        case Step::ScrapsSmall: return NewSkrawkiSmallF(Poz, call.c);
        case Step::Scraps: return NewSkrawkiF(Poz, call.c);
        case Step::Explosion: return ExplosioF(Poz);
        case Step::SmallExplosion: return SmalExplosionF(Poz);
        case Step::BlueSparks: return BlueIskryF(Poz);
        case Step::Stain: return Plama_KolorF(Poz, call.c);
        case Step::WallStain: return Plama_Kolor_OnWallF(Poz, call.c);
        case Step::SmokeRing: return SmokeRingLongF(Poz, call.c);
        case Step::SmallBloodWay: return Blood_Small_DirectionF(Poz, d(), call.c);
        case Step::HeavyBloodWay: return Blood_Haavy_DirectionF(Poz, d(), call.c);
        case Step::HeavyBlood: return Blood_Heavy_CircleF(Poz, call.c);
        case Step::SmallBlood: return Blood_Small_CircleF(Poz, call.c);
        case Step::Library: return OdpalVFXManagerEfekt(Poz, d());
        // Neither throw takes the place of the firing: thrown things start at the object's own
        // position.
        case Step::Throw: return SpamObiektF();
        case Step::ThrowWithSpeed:
            // Checked here as well as in the method, so that no random number is drawn for a throw
            // that won't happen.
            if (!SpamObiektAndSetVel || !ObiektToSpamWithSet) return;
            return SpamObiekAndSetVeltF(call.velocity, call.ownAngular ? Random::Range(RotRandVelocity.x, RotRandVelocity.y) : call.angular);
        case Step::Chain: return DodatkowyEfektDoRozwF(Poz);
        case Step::Hurt: return ZadajDamageF();
    }
}

// --- Notices, sound, animation

void EfektRozw::PlayFeefbackF() {
    // Feedback that is still playing is left to finish, so quick firings don't restart it.
    if (PlayFeedbackB && !FeedbackPlayer->IsPlaying()) FeedbackPlayer->Play();
}
void EfektRozw::NaRozwalEventF() {
    if (NaRozwalEventB) NaRozwalEvent.Raise();
}
void EfektRozw::SundToPlayF(Vector3 Poz) {
    if (!SoundPlay) return;
    if (Sound2D) SoundToPlay->Play(SourceSound, VolumeSound);
    else SoundToPlay->PlayInPoz(Poz, SourceSound, VolumeSound);
}
void EfektRozw::AnimSpriteAlphaF() {
    if (!AnimSpriteAlpha) return;
    // Alpha starts from From at each firing, wherever an earlier fade left it. The tween's target
    // is made from the sprite's own colour, so only the alpha changes.
    for (const Ref<SpriteRenderer>& sprite : SpriteForAlpha) sprite->color.a = From;
    for (const Ref<SpriteRenderer>& sprite : SpriteForAlpha) Tweens::To(sprite, sprite->color, sprite->color.WithAlpha(To), AnimTime);
}
void EfektRozw::PlayAnimF() {
    if (PlayAnim) Anim->CrossFade(AnimName, CorssTime, AnimLayer);
}

// --- Bombs, coins, camera

void EfektRozw::BombaPlayetF(Vector3 Poz) {
    if (!BombaPlayer) return;
    // The scope needs a name to last until the end of the method. As a temporary it would end
    // before the next call, and bombs set off by the blast would not find this chain.
    BombCascade::Scope chain = BombCascade::Blast(*object);
    MyFunctionSkr->SpamBombSkrawki(Poz, SizeBomba, TimeBomba);
}
void EfektRozw::BombaEnemyF(Vector3 Poz) {
    if (BombaEnemy) MyFunctionSkr->EnemyBombaSpam(Poz, SizeBomba, TimeBomba);
}
void EfektRozw::BombaWaveEfektF(Vector3 Poz, Color c) {
    // The ring shares size and time with both kinds of bomb, so changing them for one changes the
    // others too.
    if (BombaWaveEfekt) MyFunctionSkr->SpamujBombaWaveEfekt(Poz, SizeBomba, TimeBomba, c);
}
void EfektRozw::SpamCoinF(Vector3 Poz) {
    if (SpamujMonetke) MyFunctionSkr->SpamUiFlyCoin(Poz);
}
void EfektRozw::OnShakePion() {
    // The vertical shake uses the spawner's common preset, while OnShakeKamF uses the one chosen
    // on this effect.
    if (ShakePion) MyPartikle::instance->Shake(MyPartikle::instance->PionShake);
}
void EfektRozw::OnCameraZoomF() {
    if (ZoomCam) MyFunctionSkr->KamNewZoom(IleZoom, CzasPrzejscia);
}
void EfektRozw::OnShakeKamF() {
    if (ShakeCam) MyPartikle::instance->Shake(WybrShakePreset);
}

// --- Objects switched on, off and given back

void EfektRozw::ObiektyDoWylF() {
    if (!ObiektDoWyl) return;
    for (const Ref<Object>& one : ObiekytDoWyl) one->SetActive(false);
}
void EfektRozw::ObiektyDoWlaczF() {
    if (!ObiektyDoWlacz) return;
    for (const Ref<Object>& one : ObietkyDoWlaczenia) one->SetActive(true);
}
void EfektRozw::IfDespawnObject() {
    if (!DespawnObject) return;
    // These fire before the object goes back, at the place of this effect rather than that of
    // ObietkToDespawn.
    for (const Ref<EfektRozw>& effect : EfektOnObiektDespawn) effect->RozwalTo(object->Position());
    Pool* pool = Pools::Find(Poola);
    // If the pool is missing or didn't hand the object out, the object stays as it is.
    if (pool && pool->Gave(ObietkToDespawn)) pool->GiveBack(ObietkToDespawn);
}

// --- Particles

void EfektRozw::PartikleTrailoweObsluga() {
    if (!SpamPartikleTrail_ || !MyPartikle::instance || !Pref_PartZSkrypPartikleTrailowe) return;
    // Must come before the assignment. Once the member is overwritten, the old trail could no
    // longer be stopped from here.
    StopFollowingParticles();
    ZespawmowanePartikleTrail = MyPartikle::instance->SpamPartikleTrail(object, Pref_PartZSkrypPartikleTrailowe, JakDlugoPartikleTrail_, PoJakimCzasDespawen,
                                                                        Kolor, DodatkowyKololorWPartiklach, SkalaPArtikli);
}
void EfektRozw::SpamPartikleWTymMiejscu(Vector3 Poz) {
    if (!SpaParWTymMiejscu || !MyPartikle::instance) return;
    for (const Ref<Object>& source : PartikleSpamWTymMiejscu) MyPartikle::instance->SpamujWTymMiejscuBezZmainyKoloru(source, Poz);
}
void EfektRozw::SpamPartikleWTymMiejscuKolor(Vector3 Poz, Color c) {
    if (!SpaPartWTymMiej_Kolor || !MyPartikle::instance) return;
    for (const Ref<Object>& source : PartikleSpamWTymMiejscuKolor_) MyPartikle::instance->SpamPartikleWTymMiejscuKolor(source, Poz, c);
}
void EfektRozw::SpamPartDirect(Vector3 Poz, Vector3 d) {
    if (!SpamujPartikleKierunek || !MyPartikle::instance) return;
    // OdbijKierunekPartikli turns (1, 0, 0) into (-1, 0, 0) for these particles only; the coloured
    // ones below get the direction unchanged.
    for (const Ref<Object>& source : PartikleSpamKierunek) MyPartikle::instance->SpamPartikleWKierunkuF(source, Poz, OdbijKierunekPartikli ? -d : d);
}
void EfektRozw::SpamPartDirectKolor(Vector3 Poz, Vector3 d, Color c) {
    if (!SpamParKierunekKlor || !MyPartikle::instance) return;
    for (const Ref<Object>& source : PartikleSpamKierunekKolor_) MyPartikle::instance->SpamPartikleWKierunkuKolorF(source, Poz, d, c);
}
void EfektRozw::LightExplo2dF(Vector3 Poz) {
    if (!Light2dExplosion) return;
    MyPartikle& spawner = *MyPartikle::instance;   // hosts it: the light outlives this effect
    // The light takes Kolor from the settings, so a colour given to RozwalTo doesn't reach it.
    spawner.StartRoutine(spawner.SpawnLightExplosion(Poz, Kolor, Light2dExplosionSize, Duration));
}
// From here down to Blood_Small_CircleF the methods follow one pattern: a switch on this effect,
// then a particle system kept by the spawner. Both may have the same name, as MaleSkrawkiRound
// does here, so mind which one is meant.
void EfektRozw::MaleSkrawkiRoundF(Vector3 Poz, Color c) {
    if (MaleSkrawkiRound) MyPartikle::instance->PlayInKolor(MyPartikle::instance->MaleSkrawkiRound, Poz, c);
}
void EfektRozw::NewSkrawkiSmallF(Vector3 Poz, Color c) {
    if (NewSkrawkiSmall) MyPartikle::instance->PlayInKolor(MyPartikle::instance->NewSkrawkiSmall, Poz, c);
}
void EfektRozw::NewSkrawkiF(Vector3 Poz, Color c) {
    if (NewSkrawki) MyPartikle::instance->PlayInKolor(MyPartikle::instance->NewSkrawki, Poz, c);
}
void EfektRozw::ExplosioF(Vector3 Poz) {
    // ExplosionSize applies only to this explosion; the small one plays without a size.
    if (ExplosionPart) MyPartikle::instance->PlayAndChangeSize(MyPartikle::instance->Explosion, Poz, ExplosionSize);
}
void EfektRozw::SmalExplosionF(Vector3 Poz) {
    if (SmallExplosion) MyPartikle::instance->PlayIn(MyPartikle::instance->Small_Explosion, Poz);
}
void EfektRozw::BlueIskryF(Vector3 Poz) {
    if (BlueIskry) MyPartikle::instance->PlayIn(MyPartikle::instance->BlueIskry, Poz);
}
void EfektRozw::Plama_KolorF(Vector3 Poz, Color c) {
    if (!Plama_Kolor) return;
    Log::Message("Plama_Kolor", this);
    MyPartikle::instance->PlayInKolor(MyPartikle::instance->Plama_Kolor, Poz, c);
}
void EfektRozw::Plama_Kolor_OnWallF(Vector3 Poz, Color c) {
    if (Plama_Kolor_OnWall) MyPartikle::instance->PlayInKolor(MyPartikle::instance->Plama_Kolor_Wall, Poz, c);
}
void EfektRozw::SmokeRingLongF(Vector3 Poz, Color c) {
    if (SmokeRingLong) MyPartikle::instance->PlayInKolor(MyPartikle::instance->SmokeRingLong, Poz, c);
}
void EfektRozw::Blood_Small_DirectionF(Vector3 Poz, Vector3 d, Color c) {
    // The spawner takes the colour before the direction, the reverse of this method's own
    // parameters.
    if (Blood_Small_Direction) MyPartikle::instance->PlayInKolorAndKier(MyPartikle::instance->BloodSmallDir, Poz, c, d);
}
void EfektRozw::Blood_Haavy_DirectionF(Vector3 Poz, Vector3 d, Color c) {
    if (Blood_Haavy_Direction) MyPartikle::instance->PlayInKolorAndKier(MyPartikle::instance->BloodHeavyDir, Poz, c, d);
}
void EfektRozw::Blood_Heavy_CircleF(Vector3 Poz, Color c) {
    if (Blood_Heavy_Circle) MyPartikle::instance->PlayInKolor(MyPartikle::instance->BloodHeavyKolor, Poz, c);
}
void EfektRozw::Blood_Small_CircleF(Vector3 Poz, Color c) {
    if (Blood_Small_Circle) MyPartikle::instance->PlayInKolor(MyPartikle::instance->BloodSmallKolor, Poz, c);
}

void EfektRozw::OdpalVFXManagerEfekt(Vector3 Poz, Vector3 d) {
    if (!UzyjVFXManagera || !VFXManager::Instance) return;
    VFXManager& library = *VFXManager::Instance;
    for (const VFXEffectConfig& effect : ListaEfektowVFX) {
        // An entry without an asset is skipped and the rest of the list still plays.
        if (!effect.Asset) continue;
        switch (effect.Tryb) {
            case VFXTrybEfektu::PlaySimple: library.PlayAtPosition(effect.Asset, Poz); break;
            // The colour comes from the entry, not from the caller. The direction is the firing's
            // own, without the flip of OdbijKierunekPartikli.
            case VFXTrybEfektu::PlayWithColor: library.PlayAndChangeColor(effect.Asset, Poz, effect.Kolor); break;
            case VFXTrybEfektu::PlayWithColorAndDirection: library.PlayInDirectionAndChangeColor(effect.Asset, Poz, effect.Kolor, d); break;
            case VFXTrybEfektu::PlayInDirection: library.PlayInDirection(effect.Asset, Poz, d); break;
        }
    }
}

// --- Thrown things

void EfektRozw::SpamObiektF() {
    if (!SpamObiekt || !ObiektToSpam) return;
    if (RandomDirection) {
        Vector3 angles = Kierunek_->EulerAngles();
        // Turns Kierunek_ itself, so it must happen before its right axis is read below. It stays
        // turned afterwards; only the z angle is replaced, and each throw draws a new one.
        Kierunek_->SetEulerAngles({angles.x, angles.y, Random::Range(RandAngle.x, RandAngle.y)});
    }
    Vector3 way = Kierunek_ ? Kierunek_->Right() : Facing();
    Log::Message("Spamuje1", this);
    BombCascade::Scope chain(BombCascade::From(*object));   // a bomb among what it throws belongs to it
    Ref<Object> thrown = Pools::Get(SpamPoolName).Take(ObiektToSpam, object->Position());
    // A scale of 1 leaves the object as it came from the pool. Any other value replaces its scale
    // and doesn't multiply it.
    if (SkalaObiektuSpamowanego != 1) thrown->SetLocalScale(SkalaObiektuSpamowanego);
    if (Ref<ISetKolor> receiver = thrown->Get<ISetKolor>()) receiver->SetKolor(Kolor);
    if (KolorujSprajtyWSpamowanym) {
        if (Ref<KolorujSprajty> sprites = thrown->Get<KolorujSprajty>()) sprites->SetKolor(Kolor);
    }
    Vector3 angles = thrown->EulerAngles();
    // Points the object along the throw and brings the angle into one turn: -90 becomes 270. The x
    // and y angles are kept.
    thrown->SetEulerAngles({angles.x, angles.y, Repeat(AngleOf(way), 360)});
    if (KolorujPartikle) {
        if (Ref<ParticleSystem> particles = thrown->Get<ParticleSystem>()) particles->startColor = Kolor;
    }
    Ref<Body> body = ToCoSpamujeMaRigidbody ? thrown->Get<Body>() : nullptr;
    // Without a body the object has still been placed, coloured and turned; it just gets no push.
    if (!body) return;
    body->AddImpulse(Vector2(way) * ForceOdrzut);
    // The whole-number draw picks the sign, so a range of 10 to 20 turns the object by 10 to 20
    // one way or the other.
    body->AddTurnImpulse(Random::Range(RotRandVelocity.x, RotRandVelocity.y) * (Random::Range(0, 2) ? 1.0f : -1.0f));
    // Added to the body's speed, not put in its place: a player value of (4, 0) with a factor of
    // 0.5 adds (2, 0).
    if (AddPlayerVelocity) body->SetVelocity(body->Velocity() + Vector2(MyFunctionSkr->PlayerSpeed->position) * MnoznikPlayerVel);
}

void EfektRozw::SpamObiekAndSetVeltF(Vector3 velocity, float angular) {
    if (!SpamObiektAndSetVel || !ObiektToSpamWithSet) return;
    // Has to be open before Take, because a bomb copies the current chain in its OnEnable.
    BombCascade::Scope chain(BombCascade::From(*object));
    // This throw uses the fixed pool "P", not SpamPoolName, and keeps the object's rotation.
    Ref<Object> thrown = Pools::Get("P").Take(ObiektToSpamWithSet, object->Position(), object->Rotation());
    Ref<Body> body = thrown->Get<Body>();
    if (!body) return;
    // Both speeds are set outright, so nothing is left of what the body had before. SpamObiektF
    // adds impulses instead.
    body->SetVelocity(velocity);
    body->SetAngularVelocity(angular);
}

// --- More effects

Vector3 EfektRozw::PozycjaDodatkowegoEfektu(const EfektRozw& effect, Vector3 Poz) const {
    // Take this object at (10, 0), the effect at (12, 1) and a Poz of (50, 5). Without the passed
    // place the result is (10, 0) with SpamujNaMojejPozycji and (12, 1) without it. With the
    // passed place it is (50, 5) or, keeping the distance between the two objects, (52, 6).
    if (!UzyjPrzekazanejPozycjiDodatkowychEfektow) return SpamujNaMojejPozycji ? object->Position() : effect.object->Position();
    return SpamujNaMojejPozycji ? Poz : Poz + (effect.object->Position() - object->Position());
}

void EfektRozw::DodatkowyEfektDoRozwF(Vector3 Poz) {
    if (!DodatkowyEfektDoRozw) return;
    // Both bounds are rounded up before the draw: 1.2 and 3.5 become 2 and 4. A result of 0 or
    // less fires nothing.
    int rounds = DodatEfektWPetli ? Random::Range(CeilToInt(IleRaztPetliRand.x), CeilToInt(IleRaztPetliRand.y)) : 1;
    // A RandTimeBetween of zero means that all rounds fire within this call, and then RandOffsetX
    // and RandOffsetY are not used. Any other value moves the work to a routine.
    if (!(RandTimeBetween == Vector2())) {
        StartRoutine(DodatkowEfektE(rounds, Poz));
        return;
    }
    for (int round = 0; round < rounds; ++round) {
        for (const Ref<EfektRozw>& effect : EfektDoRozw) effect->RozwalTo(PozycjaDodatkowegoEfektu(*effect, Poz));
    }
}

Routine EfektRozw::DodatkowEfektE(int rounds, Vector3 Poz) {
    // The routine works on its own copy, since the member list may change while it waits and the
    // loop over it would break.
    std::vector<Ref<EfektRozw>> effects = EfektDoRozw;
    for (int round = 0; round < rounds; ++round) {
        for (const Ref<EfektRozw>& effect : effects) {
            float x = Random::Range(RandOffsetX.x, RandOffsetX.y), y = Random::Range(RandOffsetY.x, RandOffsetY.y);
            // Checked at each turn, since an effect may be gone after a wait. Every effect in
            // every round gets a new offset.
            if (effect) effect->RozwalTo(PozycjaDodatkowegoEfektu(*effect, Poz) + Vector3(x, y, 0));
            // The wait follows each effect, not each round: 2 rounds of 3 effects at 0.5 s take 3
            // s. An empty entry waits as well.
            co_await Seconds(Random::Range(RandTimeBetween.x, RandTimeBetween.y));
        }
    }
}

void EfektRozw::ZadajDamageF() {
    if (!ZadajDamage) return;
    DamageInfo hit(object, Damage, 0, {0, 1}, 0, DamageType_);
    // Hits the one object set in ObjektZITakeDamage, wherever the effect was fired; distance plays
    // no part. That object needs a component that implements ITakeDamage.
    ObjektZITakeDamage->Get<ITakeDamage>()->TakeDamage(hit);
}
