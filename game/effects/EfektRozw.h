#pragma once

#include <string>
#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Vector.h"
#include "engine/object/AuthoredEvent.h"
#include "engine/object/Component.h"

class Animator;
class AudioEvent_;
class FeedbackPlayer;
class MyFunction;
class PartikleTrailowe;
class Pool;
class ShakePresetAsset;
class SpriteRenderer;
class VFXEffectAsset;
enum class DamageType : int;

// What happens when something is hit, breaks, dies, explodes, lands or is picked up. Its owner fires it; it does whatever
// is switched on, in a fixed order. It destroys nothing: what it removes it switches off or gives back to a pool.
class EfektRozw : public Component {
public:
    enum class TrigerEvent { FromScript = 0, WhenEnabled = 1, WhenDisabled = 2 };
    enum class VFXTrybEfektu { PlaySimple = 0, PlayWithColor = 1, PlayWithColorAndDirection = 2, PlayInDirection = 3 };
    struct VFXEffectConfig {
        Ref<VFXEffectAsset> Asset;
        VFXTrybEfektu Tryb = VFXTrybEfektu::PlaySimple;
        Color Kolor;
    };

    int MyId = 0;                              // whose effect it is

    // --- What fires it
    TrigerEvent TrigerEvent_ = TrigerEvent::FromScript;
    bool OnDisableOffWhenRemainActive = true;  // fires at its end only when its own object was switched off
    float DeleyTime = 0;                       // s before
    bool WylaczPoDeleyTime = false;            // fired by being switched on: switches its object off afterwards
    float DeleyTimeToWyl = 0;                  // s until then

    // --- Particles from templates
    bool SpaParWTymMiejscu = false;
    std::vector<Ref<Object>> PartikleSpamWTymMiejscu;          // at the point
    bool SpaPartWTymMiej_Kolor = false;
    std::vector<Ref<Object>> PartikleSpamWTymMiejscuKolor_;    // in colour
    bool OdbijKierunekPartikli = false;                        // the other way round
    bool SpamujPartikleKierunek = false;
    std::vector<Ref<Object>> PartikleSpamKierunek;             // in a direction
    bool SpamParKierunekKlor = false;
    std::vector<Ref<Object>> PartikleSpamKierunekKolor_;       // both

    // --- A trail that follows the effect's object
    bool SpamPartikleTrail_ = false;
    Ref<Object> Pref_PartZSkrypPartikleTrailowe;
    float JakDlugoPartikleTrail_ = 0, PoJakimCzasDespawen = 0.5f;   // s it emits, s until it goes back
    bool DodatkowyKololorWPartiklach = false;                       // colours vary
    float SkalaPArtikli = 1;

    // --- Sprites that fade, a light, an animation
    bool AnimSpriteAlpha = false;
    float AnimTime = 0, From = 0, To = 0;
    std::vector<Ref<SpriteRenderer>> SpriteForAlpha;
    bool Light2dExplosion = false;
    float Light2dExplosionSize = 20, Duration = 0.5f;
    bool PlayAnim = false;
    Ref<Animator> Anim;
    std::string AnimName;
    int AnimLayer = 0;
    float CorssTime = 0;                       // of the state's length

    // --- Sets of the particle spawner
    bool Plama_Kolor = false, Plama_Kolor_OnWall = false;      // stains
    bool Blood_Small_Circle = false, Blood_Heavy_Circle = false, Blood_Haavy_Direction = false, Blood_Small_Direction = false;
    bool SmokeRingLong = false, MaleSkrawkiRound = false, NewSkrawki = false, NewSkrawkiSmall = false;
    bool SmallExplosion = false, ExplosionPart = false;
    float ExplosionSize = 1;
    bool BlueIskry = false;

    // --- Camera
    bool ShakeCam = false;
    Ref<ShakePresetAsset> WybrShakePreset;
    bool ZoomCam = false;
    float IleZoom = 5, CzasPrzejscia = 1;
    bool ShakePion = false;                    // the spawner's vertical shake

    // --- The library of visual effects
    bool UzyjVFXManagera = false;
    std::vector<VFXEffectConfig> ListaEfektowVFX;

    // --- Bombs and coins
    bool BombaPlayer = false, BombaWaveEfekt = false, BombaEnemy = false;
    float SizeBomba = 5, TimeBomba = 0.5f;
    bool SpamujMonetke = false;

    Color Kolor;                               // the effect's tint

    // --- Objects
    bool SpamObiektAndSetVel = false;
    Ref<Object> ObiektToSpamWithSet;           // gets a velocity
    bool ObiektDoWyl = false;
    std::vector<Ref<Object>> ObiekytDoWyl;     // switched off
    bool ObiektyDoWlacz = false;
    std::vector<Ref<Object>> ObietkyDoWlaczenia;   // switched on
    bool SpamObiekt = false;
    bool KolorujSprajtyWSpamowanym = false, KolorujPartikle = false;
    std::string SpamPoolName = "P";
    float SkalaObiektuSpamowanego = 1;
    Ref<Object> Kierunek_;                     // its x axis is the way the object is thrown
    bool ToCoSpamujeMaRigidbody = true;
    Ref<Object> ObiektToSpam;
    float ForceOdrzut = 10;                    // impulse
    Vector2 RotRandVelocity{0.5f, 1.5f};
    bool RandomDirection = false;
    Vector2 RandAngle{180, 0};
    bool AddPlayerVelocity = false;
    float MnoznikPlayerVel = 1.1f;
    Ref<MyFunction> MyFunctionSkr;
    bool DespawnObject = false;
    Ref<Object> ObietkToDespawn;
    std::string Poola = "P";
    std::vector<Ref<EfektRozw>> EfektOnObiektDespawn;   // fired before it goes back

    // --- Damage, feedback, notices, sound
    bool ZadajDamage = false;
    int Damage = 1000;
    Ref<Object> ObjektZITakeDamage;
    DamageType DamageType_{};
    bool PlayFeedbackB = false;
    Ref<::FeedbackPlayer> FeedbackPlayer;
    bool NaRozwalEventB = false;
    AuthoredEvent<> NaRozwalEvent;
    bool SoundPlay = false;
    Ref<AudioEvent_> SoundToPlay;
    bool Sound2D = false;
    int SourceSound = 1;
    float VolumeSound = 1;

    // --- More effects
    bool DodatkowyEfektDoRozw = false;
    bool DodatEfektWPetli = false;             // several times
    Vector2 IleRaztPetliRand{1, 2};
    Vector2 RandTimeBetween, RandOffsetX, RandOffsetY;   // s after each, and how far away
    std::vector<Ref<EfektRozw>> EfektDoRozw;
    bool SpamujNaMojejPozycji = false;
    bool UzyjPrzekazanejPozycjiDodatkowychEfektow = false;

    // --- Firing. Only the first one waits for DeleyTime.
    void RozwalTo(Vector3 Poz);
    void RozwalTo(Vector3 Poz, Vector3 Dir);
    void RozwalTo(Vector3 Poz, Color Kolor);
    void RozwalTo(Vector3 Poz, Vector3 Dir, Vector3 VelForRig, float AngularVel);
    void RozwalToF(Vector3 Poz);
    void Rozwal();
    void Reset();                              // objects that were switched off and on go back
    bool MaintainSoundLoop(Ref<Entity> emitter, float volumeScale, float pitch);   // call it each frame while it shall sound
    void SetupID(int ID) { MyId = ID; }
    void StopFollowingParticles();

    // --- The steps, each with its own switch
    void PlayFeefbackF();
    void NaRozwalEventF();
    void SundToPlayF(Vector3 Poz);
    void AnimSpriteAlphaF();
    void PlayAnimF();
    void BombaPlayetF(Vector3 Poz);
    void BombaEnemyF(Vector3 Poz);
    void BombaWaveEfektF(Vector3 Poz, Color c);
    void OnShakePion();
    void OnCameraZoomF();
    void OnShakeKamF();
    void ObiektyDoWylF();
    void ObiektyDoWlaczF();
    void SpamCoinF(Vector3 Poz);
    void PartikleTrailoweObsluga();
    void SpamPartikleWTymMiejscu(Vector3 Poz);
    void SpamPartikleWTymMiejscuKolor(Vector3 Poz, Color c);
    void SpamPartDirect(Vector3 Poz, Vector3 d);
    void SpamPartDirectKolor(Vector3 Poz, Vector3 d, Color c);
    void LightExplo2dF(Vector3 Poz);
    void IfDespawnObject();
    void MaleSkrawkiRoundF(Vector3 Poz, Color c);
    void NewSkrawkiSmallF(Vector3 Poz, Color c);
    void NewSkrawkiF(Vector3 Poz, Color c);
    void ExplosioF(Vector3 Poz);
    void SmalExplosionF(Vector3 Poz);
    void BlueIskryF(Vector3 Poz);
    void Plama_KolorF(Vector3 Poz, Color c);
    void Plama_Kolor_OnWallF(Vector3 Poz, Color c);
    void SmokeRingLongF(Vector3 Poz, Color c);
    void Blood_Small_DirectionF(Vector3 Poz, Vector3 d, Color c);
    void Blood_Haavy_DirectionF(Vector3 Poz, Vector3 d, Color c);
    void Blood_Heavy_CircleF(Vector3 Poz, Color c);
    void Blood_Small_CircleF(Vector3 Poz, Color c);
    void OdpalVFXManagerEfekt(Vector3 Poz, Vector3 d);
    void SpamObiektF();
    void SpamObiekAndSetVeltF(Vector3 velocity, float angular);
    void DodatkowyEfektDoRozwF(Vector3 Poz);
    void ZadajDamageF();

    void OnEnable();
    void OnDisable();
    void OnGivenBack(Pool&) { StopFollowingParticles(); }

private:
    enum class Step : uint8_t;
    struct Call {                              // one firing
        Vector3 Poz, d;
        Color c;
        bool ownFacing;                        // d is where the object looks when it is asked
        Vector3 velocity;
        float angular;
        bool ownAngular;                       // drawn when it is asked
    };
    static const std::vector<Step> OrderA, OrderBC, OrderD;
    void Fire(const std::vector<Step>& order, Call call);
    void Do(Step step, const Call& call);
    Vector3 Facing() const;
    Vector3 PozycjaDodatkowegoEfektu(const EfektRozw& effect, Vector3 Poz) const;
    Routine FireLater(Vector3 Poz);
    Routine OpoznienieOnEnable();
    Routine DodatkowEfektE(int rounds, Vector3 Poz);

    Ref<PartikleTrailowe> ZespawmowanePartikleTrail;   // the trail that follows now
    bool firing = false;
};
