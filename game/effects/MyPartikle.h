#pragma once

#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Vector.h"
#include "engine/object/Component.h"

class Camera;
class CameraShake;
class MyFunction;
class ParticleEffectManager;
class ParticleSystem;
class PartikleTrailowe;
class ShakePresetAsset;

// The scene's particle spawner: sets of debris, blood and blasts that one object each serves, templates from the pool
// "Part", trails, flashes of light, and the camera's shakes. It also hosts routines that must outlive whoever asked.
class MyPartikle : public Component {
public:
    static inline Ref<MyPartikle> instance;   // the first one; later ones remove themselves

    Ref<MyFunction> MyFunctionSkr;
    bool cullDistantVisualEmissions = true;
    float visualEmissionViewportMargin = 0.5f;   // in views
    float visualEmissionWorldMargin = 40;        // world units, times the effect's scale

    // --- Sets, one for each kind
    Ref<ParticleEffectManager> SmokeRingLong, MaleSkrawkiRound, NewSkrawki, NewSkrawkiSmall, BloodSmallKolor, BloodHeavyKolor, BloodHeavyDir,
        BloodSmallDir, Plama_Kolor, Plama_Kolor_Wall, Small_Explosion, Explosion, BlueIskry;
    Ref<ParticleSystem> Start_Short;
    Ref<ShakePresetAsset> PionShake;             // the vertical shake of effects
    Ref<CameraShake> CameraRigShake;
    Ref<Object> LightPrefab, FireSmokePart;      // templates

    // What the fire smoke that was asked for last must follow.
    Ref<Object> TargetNasmoke;
    Vector3 PozLokalSmoke;
    float JakDlugoFire = 0;

    void Shake(Ref<ShakePresetAsset> preset);
    bool ShakeScaled(Ref<ShakePresetAsset> preset, float strength);   // whether a shake began
    bool ShouldEmitVisualEffect(Vector3 position, float effectScale = 1);
    static bool IsInsideVisualEmissionViewport(float x, float y, float halfHeight, float aspect, float viewportMargin, float worldMargin, float effectScale);

    // --- Sets. Far outside an orthographic view nothing is played.
    void PlayIn(Ref<ParticleEffectManager> set, Vector3 position);
    void PlayInKolor(Ref<ParticleEffectManager> set, Vector3 position, Color color);
    void PlayAndChangeSize(Ref<ParticleEffectManager> set, Vector3 position, float Size);
    void PlayInKolorAndKier(Ref<ParticleEffectManager> set, Vector3 position, Color color, Vector3 direction);

    // --- Templates from the pool "Part"; they go back when they have played
    Ref<ParticleSystem> SpamujWTymMiejscuBezZmainyKoloru(Ref<Object> source, Vector3 position);
    void SpamPartikleWTymMiejscuKolor(Ref<Object> source, Vector3 position, Color color);
    void SpamPartikleWKierunkuF(Ref<Object> source, Vector3 position, Vector3 direction);
    void SpamPartikleWKierunkuKolorF(Ref<Object> source, Vector3 position, Vector3 direction, Color color);
    void SpawnToPoolInKolorAndKier(Ref<Object> source, Vector3 position, Color color, Vector3 direction);   // the caller gives it back
    Ref<PartikleTrailowe> SpamPartikleTrail(Ref<Object> Target, Ref<Object> PrefPArtikle, float JakDLugo, float DespawnPoCzasie, Color color, bool TwoColors,
                                            float SkalaPartikli);

    // --- One system of the scene, played again and again, never twice in a frame
    void PlayIn(Ref<ParticleSystem> system, Vector3 position);
    void PlayInDirect(Ref<ParticleSystem> system, Vector3 position, Vector2 direction);
    Routine PlayInE(Ref<ParticleSystem> system, Vector3 position);
    Routine PlayInKolorE(Ref<ParticleSystem> system, Vector3 position, Color color);
    Routine PlayInDirectE(Ref<ParticleSystem> system, Vector3 position, Vector2 direction);
    Routine PlayInKolorAndKierE(Ref<ParticleSystem> system, Vector3 position, Color color, Vector2 direction);

    Routine SpawnLightExplosion(Vector2 Poz, Color color, float explosionRadius, float animationDuration);   // start it here
    void SpamFireSmoke(Vector3 position, Ref<Object> Obiekt, float JakDlugo);

    // --- The end of a run
    void UsunMyPartiklePoole();          // the pool "Part" goes
    void UsunPoolePIUtworzNaNowo();      // the pool "P" goes and comes back with the next frame
    void UtworzPooleP();

    void OnCreate();
    void Start();
    void OnDestroy();

private:
    Ref<ParticleSystem> Spawn(Ref<Object> source, Vector3 position, bool timedReturn = true);
    Routine UtworzPoolPZOpoznieniem();
    int KlatkiOpoznienie = 0, KlatkiOpoznienieKolor = 0, KlatkiOpoznienieDirect = 0, OpozKierKolor2 = 0;   // plays that wait
};

// Particle systems placed together on one object.
class PartikleZest : public Component {
public:
    std::vector<Ref<ParticleSystem>> PartikleZesaw;
};
