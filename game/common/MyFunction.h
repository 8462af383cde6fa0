#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/animation/Tween.h"
#include "engine/math/Color.h"
#include "engine/math/Vector.h"
#include "engine/object/Asset.h"
#include "engine/physics/Layers.h"

class AddTuTurnOffWhenOffScreen;
class AudioEvent_;
class Body;
class Camera;
class CameraRig;
class CameraShake;
class CameraSpeedZoom;
class CameraZoomToFit;
class DestrukcjaOzdoby;
class GeneratorPradu;
class Kosz;
class Material;
class OnEnablAddMagazineShelf;
class OnEnableAddIshelf;
class OnEnableAddToObiektyInteractable;
class RectTransform;
class Sprite;
class Vector3Var;

enum class KategorieSklepu : int;

// The blackboard: one asset that everybody reaches. It outlives scenes; what it found in one that is gone is looked up anew.
// What it spawns, and things as icons, are written in effects/MyFunctionSpawns.cpp, its arrows in hints/PointerManager.cpp.
class MyFunction : public Asset {
public:
    enum class GameState { Menu, GamePlay, WynikGry };

    static Ref<MyFunction> Shared() { return Assets::Find<MyFunction>("MyFunction"); }

    // --- Run flags and counters
    bool DebugMode = false;                  // developer mode
    bool SzybkiStart = false;                // quick start of the pirate ship
    bool PlayerIsDead = false;
    bool VirtualJoystickControolOn = false;  // the on-screen joystick steers
    bool Pauza = false;                      // slow motion is refused
    GameState CurrentGameState = GameState::Menu;
    int Kills = 0, CoinCollected = 0;        // of this run
    int SeedDungeona = 0;                    // of the current chain of rooms
    int IndexSafeAreaRandomSelector = 0;
    KategorieSklepu KategoriaSklepu{};       // where the store opens
    void Reset();                            // the counters

    // --- Who is about. Components add themselves while they are active.
    std::vector<Ref<Object>> EnemyList, EnemyListOutside;             // live enemies; those outside the ship
    std::vector<Ref<AddTuTurnOffWhenOffScreen>> ObjToTurnOffWhenOffScreen;
    std::vector<Ref<Object>> RzeczyDoWylaczniaGdyEfektPrzejscia;      // hidden during the transition effect
    std::vector<Ref<Object>> RzeczyToHideKiedyWTrakcieBudowania;      // hidden while the player builds
    std::vector<Ref<OnEnableAddToObiektyInteractable>> ObiektyInteractable;   // what the player can use
    std::vector<Ref<Object>> ListaPokojow;                            // rooms
    std::vector<Ref<Object>> ZasobyPrzewozone;                        // resources pulled to the ship
    std::vector<Ref<Object>> ObiektyDoZebrania;                       // what can be collected
    std::vector<Ref<Object>> ObiektyZasobyDoZebrania;                 // capsules to bring home from this place
    std::vector<Ref<OnEnableAddIshelf>> ObiektyShelf;                 // shelves that the captain brings things to
    std::vector<Ref<OnEnablAddMagazineShelf>> ObiektyMagazynShelfs;   // storages
    std::vector<Ref<Kosz>> ObiektyKosz;                               // bins
    std::vector<Ref<DestrukcjaOzdoby>> ListaOzdobDoZniszczenia;       // what breaks when a room is torn apart
    std::vector<Ref<GeneratorPradu>> ListaGeneratorwPradu;            // power for the shop
    void Inicjalize();                       // new lists, when the gameplay scene starts
    void ResetNaKazdymLewelu() { ZasobyPrzewozone.clear(); }

    // --- Heroes and shared values
    Ref<Object> Player, StatekPlayer;        // the hero, the lander
    Ref<Object> ZwlokiPlayera;               // his corpse
    Ref<Object> PlayerPrefab;                // template of the hero
    Ref<Object> StatekPrefab;                // template of the lander
    Ref<Object> SkrzyniaInventory;           // the ship's chest
    Ref<Vector3Var> JoysticInput, PlayerSpeed, PlayerPoz;

    // --- Materials of figures: as usual, while they flash, and for shadows
    Ref<Material> MatDefault, MatSkeletonUnlit, MAtSF;
    Ref<Sprite> SprajtKreksow;               // a crack in the ground

    std::vector<Ref<Object>> LinaUchwyty;    // what ropes may be hooked to
    Ref<Object> UchwytSklepu;                // the shop's one

    // --- Sounds that many need
    Ref<AudioEvent_> ErrorSound, PriceSound, PurchaseSound, SoundWykrzyknik, RozwaloneDiamenty, RozwaloneZloto, TakeTowearSound, FlyOutSound,
        CollectBrulump, SmallWhip, BigWhip, HitMaterialGround;
    static void PlayAudio2dZOpoznieniem(Ref<AudioEvent_> audioEvent, float Deley, int Source, float Volume);   // after real seconds

    // --- Bombs. What was spawned last reads its size and time (s) here.
    Ref<Object> BombaSkrawki, BombaEnemy, BombaPlayer, BombaWaveEfektPref, CoinUIFlyPref;   // templates
    float SizeBomb = 4, TimeBomb = 1;
    void SpamBombSkrawki(Vector3 StartPoz, float SizeB, float TBomby) { SpawnBomb(BombaSkrawki, StartPoz, SizeB, TBomby); }
    void EnemyBombaSpam(Vector3 StartPoz, float SizeB, float TBomby) { SpawnBomb(BombaEnemy, StartPoz, SizeB, TBomby); }
    void SpamBombaPlayer(Vector3 Poz, float Size, float TimeB) { SpawnBomb(BombaPlayer, Poz, Size, TimeB); }
    void SpamujBombaWaveEfekt(Vector3 StartPoz, float SizeB, float TBomby, Color Kolor);   // the wave alone
    void SpamUiFlyCoin(Vector3 WorldPoz);    // a coin flies over the interface from there

    // --- Debris. Pieces are turned by quarters at random.
    Ref<Object> SkrawekSciany, SkrawekSVG, PrefabSkrawekSVG;   // templates: a piece of wall, a scaled one, one left in a hole
    LayerMask MaskaRoz = LayerMask(0);       // what lies in the background and can be destroyed
    Vector2 RandSkalaSkrawkow{1, 2.5f};      // scales from, to
    void RozwalTlo(Ref<Object> StartPozBomb, Vector3 Poz, bool SpamujSkrawki);   // destroys the background at a point
    Ref<Object> SpamujSkrawekSciany(Ref<Object> Prefab, Vector3 Poz);
    Ref<Object> SpamujSkrawekSVG(Ref<Object> Prefab, Vector3 Poz, Vector3 LokalSkalaT);
    Ref<Object> SpamujSkrawek(Ref<Object> Parent, Vector3 Poz, float SkalaToAdd, Vector2 scaleRange);

    // --- The number of lost hit points. The popup reads these when it is switched on.
    Ref<Object> PrefabHitPoints_Red, TargetForHitPoints;
    Vector3 StartPozHitPoint;
    int HitPointsTemp = 0;
    void SpamHitPoints(int Ile, Vector3 Poz, Ref<Object> target);

    // --- A key that jumps out of something, or flies to the hero
    Ref<Object> PrefabKey;
    float TKamZoom = 3, TKamZoomTime = 1;    // the view widens meanwhile
    float TDuration = 0.6f;                  // s
    Ease TEasyType = Ease::Linear;
    void SpamKey(Vector3 Poz, bool AnimujDoPlayera);

    // --- Pictures of things in windows
    static Ref<Object> CzyWObiekcieJestTagZIkonka(Ref<Object> Obiekt);   // a copy of what is tagged "Ikonka"; may be none
    static Ref<Object> PrzygotujIkonke(Ref<Object> IkonkaObj);           // makes it inert
    static void FitIcon(const Ref<Object>& icon, const RectTransform& place);   // between its points "PivDol" and "PivTop"
    static void UstawPrefObjJakoIkonke(Ref<Object> prefab, Ref<RectTransform> KontenerIkonki);   // needs "PivDol", "PivTop", "PivCenter"
    static void UpdateIconSizeAndPoz(Ref<RectTransform> icon);           // as large as its parent allows

    // --- Templates asked for by name, in sets that are forgotten together
    struct ObiektyWczytane {
        std::map<std::string, Ref<Object>> Dict_Obiekty;
    };
    std::map<std::string, ObiektyWczytane> ZbiorWczytanych;
    Ref<Object> CzyJestJuzWczytRef(const std::string& Zbior, const std::string& asset) const;
    void WczytajRefAction(const std::string& Zbior, const std::string& asset, std::function<void(Ref<Object>)> OnLoad);   // next frame
    void UsunWczytanyZbior(const std::string& Zbior) { ZbiorWczytanych.erase(Zbior); }

    // --- Time. Physics steps follow the scale.
    float _time() const { return time; }
    void Set_time(float scale);              // 0 to 100
    void SlowMooo(float TimeToSlow, float Duration);
    void EndSlowMotion();                    // at once, for whoever sets another scale

    // --- Cameras. Zoom amounts are half heights in world units, times seconds.
    Ref<Camera> WorldCamera();
    Ref<::CameraRig> CameraRig();
    Ref<CameraShake> CameraRigShake();
    Ref<Camera> CameraUI();                                  // of the object tagged "UICamera"
    Ref<RectTransform> UIPool();                             // tagged so; what floats over the game lies in it

    void KamZoom(float Ile, float CzasPrzejscia);            // by so much
    void KamNewZoom(float IleZoom, float CzasPrzejscia);     // to the start size and so much more
    void KamZoomReset(float CzasPrzejscia) { KamNewZoom(0, CzasPrzejscia); }
    Vector2 StartScreenSize;                                 // world units, as SetKamZoom found it
    float Skala = 1;                                         // 0: half of it, 1: one and a half times
    void SetKamZoom();
    void KamZoom();                                          // makes that the rig's start size
    void WylaczZoomToFitTarget();                            // off, and on
    void WlaczZoomToFitTarget();
    void WylaczZoomBasedSpeed();
    void WlaczZoomBasedSpeed();
    void ZoomToTarget(Ref<Object> target, float ZoomAmount, float CzasPrzejscia);
    void KameraBackToPlayer(float Duration);
    void ZoomOutAndZoomIn(float ileZoomOut, float JakSZybko, float KiedyPowrto);   // and zoom-to-fit on again after s
    bool CzyJestWCameraTargets(Ref<Object> target);
    bool CzyTenObiektJestJuzWKamerze(Ref<Object> Obiekt) { return CzyJestWCameraTargets(Obiekt); }

    // --- Arrows to things that are out of sight, one for each
    Ref<Object> PointerPref;                                 // template
    std::vector<Ref<Object>> Pointers;                       // what has one
    void PokazObiektStrzalka(Ref<Object> obiekt, bool WylaczGdyNaEkranie);   // hidden while the thing is on the screen?
    void UsunStrzalke(Ref<Object> obiekt);
    void UsunWszystkieStrzalki();

    bool CzyWKamerze(Vector3 Poz);                           // strictly inside the view
    Vector2 PozWKamerze(Vector3 WorldPozOdObj);              // 0 to 1 across the view
    Vector2 PozNaEkranieX(Vector3 Poz) { return PozWKamerze(Poz); }
    bool PlaceOverWorld(RectTransform& element, Vector3 world);   // in the UIPool; false: there is none, or no camera
    Vector3 PozUI(Vector3 UIPoz);                            // a point of an overlay, within the UIPool
    static Vector2 SwitchToRectTransform(Ref<RectTransform> from, Ref<RectTransform> to);   // the anchored position that puts `to` over `from`

    // --- Prices of upgrades
    static int PrzelicznikCenyUpgraduPostaci(int LevelUp) { return 10 * LevelUp + 40; }   // of a crew member
    static int PrzelicznikCenyUpgraduPlayera(int LevelUp);

    // Its activation handlers run at the new place.
    static void MoveCarTo(Ref<Object> obiekt, Vector3 Poz);
    static void ChangeParent(std::vector<Ref<Object>>& Obiekt, Ref<Object> Matka);   // pooled ones go back instead
    static void SpamZwlokiAndSetForce(int Kierunek, Vector2 ForceToApplay, Ref<Body> RigObiekt);   // -1 or 1: left, right

private:
    bool FindCameras();
    void SpawnBomb(Ref<Object> source, Vector3 position, float size, float seconds);

    float time = 1;
    Tween slowMotion;
    Ref<Camera> worldCamera;
    Ref<::CameraRig> cameraRig;
    Ref<CameraShake> cameraShake;
    Ref<Camera> interfaceCamera;
    Ref<RectTransform> interfacePool;
};
