/*
 * Plays particle effects, light flashes and camera shakes for the scene through one shared
 * instance. Sets are asked first whether the place is near enough to the view, then coloured,
 * sized or turned, then played. Templates are taken from the pool "Part", and most of them are
 * given back by a timer started at the spawn. A single system used again and again goes through
 * routines that queue its plays over several frames. At the end of a run the pools are emptied and
 * removed, and "P" is made anew a frame later.
 */
#include "game/effects/MyPartikle.h"

#include "engine/animation/Tween.h"
#include "engine/camera/CameraRig.h"
#include "engine/data/Log.h"
#include "engine/input/Haptics.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "engine/render/Camera.h"
#include "engine/render/Lighting.h"
#include "engine/render/ParticleSystem.h"
#include "game/common/MyFunction.h"
#include "game/effects/ParticleEffects.h"
#include "game/effects/PartikleTrailowe.h"
#include "game/save/GameSettingsService.h"

DESCRIBE(MyPartikle, MyFunctionSkr, cullDistantVisualEmissions, visualEmissionViewportMargin, visualEmissionWorldMargin, SmokeRingLong, MaleSkrawkiRound,
         NewSkrawki, NewSkrawkiSmall, BloodSmallKolor, BloodHeavyKolor, BloodHeavyDir, BloodSmallDir, Plama_Kolor, Plama_Kolor_Wall, Small_Explosion,
         Explosion, BlueIskry, Start_Short, PionShake, CameraRigShake, LightPrefab, FireSmokePart, TargetNasmoke, PozLokalSmoke, JakDlugoFire)
DESCRIBE(PartikleZest, PartikleZesaw)

static void Turn(Object& object, Vector2 direction) {
    // Only the z angle follows the direction; a tilt in x or y is kept.
    Vector3 angles = object.EulerAngles();
    object.SetEulerAngles({angles.x, angles.y, AngleOf(direction)});
}

void MyPartikle::OnCreate() {
    // A second one removes its whole object and leaves `instance` to the first.
    if (instance) {
        Destroy(object);
        return;
    }
    instance = this;
}

// Cameras of the same scene are found from here on.
void MyPartikle::Start() {
    // A shake set beforehand is kept. Otherwise the world camera is tried, then the main one; if
    // neither has a CameraShake, the reference stays empty and shakes do nothing.
    if (CameraRigShake) return;
    Ref<Camera> camera = MyFunctionSkr ? MyFunctionSkr->WorldCamera() : nullptr;
    if (!camera) camera = Camera::Main();
    if (camera) CameraRigShake = camera->object->Get<CameraShake>();
}

void MyPartikle::OnDestroy() {
    // A duplicate that removes itself also comes through here, and must not clear the reference to
    // the first one.
    if (instance == this) instance = nullptr;
}

// --- Shakes

void MyPartikle::Shake(Ref<ShakePresetAsset> preset) {
    if (!CameraRigShake || !preset) return;
    CameraRigShake->SetEnabled(true);
    Haptics::Pulse(0.6f, 0.15f);   // what shakes the view is felt
    // The setting governs just the picture: the pulse above is sent with camera shake turned off
    // as well.
    if (GameSettingsService::CameraShakeEnabled()) CameraRigShake->Shake(preset->shake);
}

bool MyPartikle::ShakeScaled(Ref<ShakePresetAsset> preset, float strength) {
    // False covers a missing rig or preset, a strength of zero or less, and shakes turned off.
    // Unlike Shake, this one sends no pulse.
    if (!CameraRigShake || !preset || strength <= 0 || !GameSettingsService::CameraShakeEnabled()) return false;
    CameraRigShake->SetEnabled(true);
    CameraRigShake->Shake(preset->shake, strength);
    return true;
}

// --- What is worth an effect

bool MyPartikle::IsInsideVisualEmissionViewport(float x, float y, float halfHeight, float aspect, float viewportMargin, float worldMargin, float effectScale) {
    // The leading :: reaches the free function of the same name. Without it the method would call
    // itself without end.
    return ::IsInsideVisualEmissionViewport(x, y, halfHeight, aspect, viewportMargin, worldMargin, effectScale);
}

bool MyPartikle::ShouldEmitVisualEffect(Vector3 position, float effectScale) {
    if (!cullDistantVisualEmissions) return true;
    Ref<Camera> camera = MyFunctionSkr ? MyFunctionSkr->WorldCamera() : nullptr;
    if (!camera || !camera->ActiveAndEnabled()) camera = Camera::Main();
    // The test reckons with half the height of an orthographic view. With another kind of camera,
    // or none, the effect is played rather than wrongly left out.
    if (!camera || camera->kind != Camera::Kind::Orthographic) return true;
    Vector3 at = camera->WorldToViewport(position);
    return IsInsideVisualEmissionViewport(at.x, at.y, camera->halfHeight, camera->Aspect(), visualEmissionViewportMargin, visualEmissionWorldMargin, effectScale);
}

// --- Sets

void MyPartikle::PlayIn(Ref<ParticleEffectManager> set, Vector3 position) {
    if (set && ShouldEmitVisualEffect(position)) set->PlayEffect(position);
}

void MyPartikle::PlayInKolor(Ref<ParticleEffectManager> set, Vector3 position, Color color) {
    if (!set || !ShouldEmitVisualEffect(position)) return;
    // The colour is set before the play, so that this burst already has it.
    set->SetColorParticles(color);
    set->PlayEffect(position);
}

void MyPartikle::PlayAndChangeSize(Ref<ParticleEffectManager> set, Vector3 position, float Size) {
    // The size also counts in the distance test: with a world margin of 40, an effect of size 2 is
    // given 80, since a large one reaches the view from farther away.
    if (!set || !ShouldEmitVisualEffect(position, Size)) return;
    set->SetSizeOfParticles(Size);
    set->PlayEffect(position);
}

void MyPartikle::PlayInKolorAndKier(Ref<ParticleEffectManager> set, Vector3 position, Color color, Vector3 direction) {
    if (!set || !ShouldEmitVisualEffect(position)) return;
    Vector3 angles = set->object->EulerAngles();
    // The emitter gets the set's own x and y angles and a new z, before the play so that this
    // burst is aimed.
    set->SetRotEulerAnglesfEmiter({angles.x, angles.y, AngleOf(direction)});
    set->SetColorParticles(color);
    set->PlayEffect(position);
}

// --- Templates

Ref<ParticleSystem> MyPartikle::Spawn(Ref<Object> source, Vector3 position, bool timedReturn) {
    if (!source) return nullptr;
    Pool& pool = Pools::Get("Part");
    Ref<Object> taken = pool.Take(source, position);
    Ref<ParticleSystem> system = taken->Get<ParticleSystem>();
    if (!timedReturn) return system;
    // At least a second when the object itself carries no system, so that what lies below it has
    // some time.
    float lasts = system ? 0 : 1;
    for (const Ref<ParticleSystem>& one : taken->GetAllBelow<ParticleSystem>()) {   // until the last particle has gone out; what goes on for ever ends at once
        // The longest system decides: a duration of 2 with particles living up to 1.5 gives 3.5,
        // and a looping one of 5 gives 5.
        lasts = std::max(lasts, one->duration + (one->loop ? 0 : one->startLifetime.high));
    }
    // The timer starts here, before the caller plays the system, so callers set it up and play it
    // at once. After that time the object belongs to the pool again.
    pool.GiveBack(taken, lasts);
    return system;
}

Ref<ParticleSystem> MyPartikle::SpamujWTymMiejscuBezZmainyKoloru(Ref<Object> source, Vector3 position) {
    Ref<ParticleSystem> system = Spawn(source, position);
    if (system) system->Play();
    return system;
}

void MyPartikle::SpamPartikleWTymMiejscuKolor(Ref<Object> source, Vector3 position, Color color) {
    Ref<ParticleSystem> system = Spawn(source, position);
    if (!system) return;
    // Colour and direction go on before Play throughout these methods, or the first particles
    // would come out with the old ones.
    system->startColor = color;
    system->Play();
}

void MyPartikle::SpamPartikleWKierunkuF(Ref<Object> source, Vector3 position, Vector3 direction) {
    Ref<ParticleSystem> system = Spawn(source, position);
    if (!system) return;
    Turn(*system->object, direction);
    system->Play();
}

void MyPartikle::SpamPartikleWKierunkuKolorF(Ref<Object> source, Vector3 position, Vector3 direction, Color color) {
    Ref<ParticleSystem> system = Spawn(source, position);
    if (!system) return;
    system->startColor = color;
    Turn(*system->object, direction);
    system->Play();
}

void MyPartikle::SpawnToPoolInKolorAndKier(Ref<Object> source, Vector3 position, Color color, Vector3 direction) {
    // No timer and no Play here: the system is only coloured and turned.
    Ref<ParticleSystem> system = Spawn(source, position, false);
    if (!system) return;
    system->startColor = color;
    // The tilt is read from the template, so a pooled object's earlier turn has no part in it.
    Vector3 angles = source->EulerAngles();
    system->object->SetEulerAngles({angles.x, angles.y, AngleOf(direction)});
}

Ref<PartikleTrailowe> MyPartikle::SpamPartikleTrail(Ref<Object> Target, Ref<Object> PrefPArtikle, float JakDLugo, float DespawnPoCzasie, Color color,
                                                    bool TwoColors, float SkalaPartikli) {
    if (!PrefPArtikle) return nullptr;
    Ref<Object> taken = Pools::Get("Part").Take(PrefPArtikle, PrefPArtikle->LocalPosition());
    taken->SetLocalScale(SkalaPartikli);
    Ref<PartikleTrailowe> trail = taken->Get<PartikleTrailowe>();
    if (!trail) return nullptr;
    // Three quarters as bright, roughly, at the same alpha: (1, 0.5, 0) becomes (0.74, 0.37, 0).
    // With TwoColors the white systems range between the two; otherwise both ends are the same
    // colour.
    Color darker(color.r * 0.74f, color.g * 0.74f, color.b * 0.74f, color.a);
    for (const Ref<ParticleSystem>& white : trail->PartikleWhite) white->startColor = {color, TwoColors ? darker : color};
    // The glow takes the hue but keeps its own alpha, so its strength stays as set in the
    // template.
    for (const Ref<ParticleSystem>& glow : trail->PartikleGlow) glow->startColor = color.WithAlpha(glow->startColor.low.a);
    trail->SpamF(Target, JakDLugo, DespawnPoCzasie);
    return trail;
}

// --- One system again and again

static void PlayAt(ParticleSystem& system, Vector3 position) {
    // Moved before it is switched on, and stopped before it plays, so that a system still running
    // starts over at the new place.
    system.object->SetPosition(position);
    system.object->SetActive(true);
    system.Stop();
    system.Play();
}

void MyPartikle::PlayIn(Ref<ParticleSystem> system, Vector3 position) { StartRoutine(PlayInE(system, position)); }
void MyPartikle::PlayInDirect(Ref<ParticleSystem> system, Vector3 position, Vector2 direction) { StartRoutine(PlayInDirectE(system, position, direction)); }

Routine MyPartikle::PlayInE(Ref<ParticleSystem> system, Vector3 position) {
    // The counter holds the plays still waiting. Three calls in one frame wait 1, 2 and 3 frames,
    // so they do not cut each other off.
    co_await Frames(++KlatkiOpoznienie);
    if (system) PlayAt(*system, position);
    // Counted down even if the system has gone, or later plays would wait longer for good.
    --KlatkiOpoznienie;
}

Routine MyPartikle::PlayInKolorE(Ref<ParticleSystem> system, Vector3 position, Color color) {
    // Each of the four kinds of play has its own counter, so coloured plays do not hold up plain
    // ones.
    co_await Frames(++KlatkiOpoznienieKolor);
    if (system) {
        system->startColor = color;
        PlayAt(*system, position);
    }
    --KlatkiOpoznienieKolor;
}

Routine MyPartikle::PlayInDirectE(Ref<ParticleSystem> system, Vector3 position, Vector2 direction) {
    // Directed plays stand two frames apart: 2, 4, 6.
    co_await Frames(2 * ++KlatkiOpoznienieDirect);
    if (system) {
        Turn(*system->object, direction);
        PlayAt(*system, position);
    }
    --KlatkiOpoznienieDirect;
}

Routine MyPartikle::PlayInKolorAndKierE(Ref<ParticleSystem> system, Vector3 position, Color color, Vector2 direction) {
    co_await Frames(2 * ++OpozKierKolor2);
    if (system) {
        system->startColor = color;
        Turn(*system->object, direction);
        PlayAt(*system, position);
    }
    --OpozKierKolor2;
}

// --- Light and smoke

Routine MyPartikle::SpawnLightExplosion(Vector2 Poz, Color color, float explosionRadius, float animationDuration) {
    if (!LightPrefab) co_return;
    // The light lies at depth 0, whatever depth the blast had.
    Ref<Object> taken = Pools::Get("Part").Take(LightPrefab, Vector3(Poz.x, Poz.y, 0));
    Ref<LightSprite> light = taken->Get<LightSprite>();
    if (light) {
        light->color = color;
        light->size = {explosionRadius, explosionRadius};
        // Only the alpha fades, over the same time as the wait below, so the light is dark when it
        // goes back.
        Tweens::To(light, light->color, color.WithAlpha(0), animationDuration);
    }
    co_await Seconds(animationDuration);
    // Find rather than Get: UsunMyPartiklePoole may have removed the pool during the wait, and it
    // must not come back just for this.
    Pool* pool = Pools::Find("Part");
    if (pool && taken) pool->GiveBack(taken);
}

void MyPartikle::SpamFireSmoke(Vector3 position, Ref<Object> Obiekt, float JakDlugo) {
    if (!Obiekt || !FireSmokePart) return;
    // These fields are filled before the smoke is taken, so it can read them as soon as it starts.
    // The place is kept in the object's own space, so it still fits once the object has moved or
    // turned.
    TargetNasmoke = Obiekt;
    JakDlugoFire = JakDlugo;
    PozLokalSmoke = Obiekt->PointToLocal(position);
    Pools::Get("P").Take(FireSmokePart, position);
}

// --- The end of a run

void MyPartikle::UsunMyPartiklePoole() {
    if (Pool* pool = Pools::Find("Part")) {
        // What is still out is called back first, while the pool that owns it exists.
        pool->ReturnAll();
        Pools::Destroy("Part");
    }
}

void MyPartikle::UsunPoolePIUtworzNaNowo() {
    Log::Message("UsunPoolePIUtworzNaNowo");
    if (Pool* pool = Pools::Find("P")) {
        pool->ReturnAll();
        Pools::Destroy("P");
    }
    UtworzPooleP();
    Pool* registered = Pools::Find("P");
    Log::Message("Utworzono nowa POOL P " + (registered ? registered->name : std::string()));
}

void MyPartikle::UtworzPooleP() { StartRoutine(UtworzPoolPZOpoznieniem()); }

Routine MyPartikle::UtworzPoolPZOpoznieniem() {
    // A frame passes between the removal of the old pool and the making of one under the same
    // name.
    co_await NextFrame();
    Pools::Get("P");
}
