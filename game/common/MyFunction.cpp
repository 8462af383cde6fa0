/*
 * Holds the blackboard's own work: clearing a run, announcing bombs, scaling time, steering the
 * camera and turning world points into view or interface places. Cameras, rig and interface pool
 * are looked up when first asked for and again once their reference is empty, so the methods go
 * through the getters instead of the fields. Time changes, slow motion included, pass through
 * Set_time, which keeps the physics steps in line with the scale.
 */
#include "game/common/MyFunction.h"

#include "engine/Engine.h"
#include "engine/camera/CameraRig.h"
#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "engine/render/Camera.h"
#include "engine/render/Material.h"
#include "engine/render/Sprite.h"
#include "engine/time/Time.h"
#include "engine/time/TimeScale.h"
#include "engine/ui/RectTransform.h"
#include "game/common/Actions.h"
#include "game/common/AudioEvent_.h"
#include "game/common/Moment.h"
#include "game/common/Values.h"

DESCRIBE(MyFunction, DebugMode, SzybkiStart, JoysticInput, PlayerSpeed, PlayerPoz, MatDefault, MatSkeletonUnlit, MAtSF, SprajtKreksow, BombaSkrawki, BombaEnemy,
         BombaPlayer, BombaWaveEfektPref, CoinUIFlyPref, PlayerPrefab, StatekPrefab, PointerPref, SizeBomb, TimeBomb, ErrorSound, PriceSound, PurchaseSound, SoundWykrzyknik, RozwaloneDiamenty,
         RozwaloneZloto, TakeTowearSound, FlyOutSound, CollectBrulump, SmallWhip, BigWhip, HitMaterialGround, SkrawekSciany, SkrawekSVG,
         PrefabSkrawekSVG, MaskaRoz, RandSkalaSkrawkow, PrefabHitPoints_Red, PrefabKey, TKamZoom, TKamZoomTime, TDuration, TEasyType, Skala)

// A program may play several games without the players' way between them: tests and labs do.
static const EngineHook forget(Engine::Moment::ClearState, [] {
    const Ref<MyFunction> board = MyFunction::Shared();
    if (!board) return;   // there is no content: the program says so later
    board->Reset();
    board->Inicjalize();
    // Neither Reset nor Inicjalize touches this list or the flags below, so they are cleared here.
    board->EnemyListOutside = {};
    board->PlayerIsDead = board->VirtualJoystickControolOn = board->Pauza = false;
});

void MyFunction::Reset() { Kills = CoinCollected = SeedDungeona = IndexSafeAreaRandomSelector = 0; }

void MyFunction::Inicjalize() {
    RzeczyDoWylaczniaGdyEfektPrzejscia = {};
    RzeczyToHideKiedyWTrakcieBudowania = {};
    ObiektyInteractable = {};
    ObjToTurnOffWhenOffScreen = {};
    EnemyList = {};
    ObiektyShelf = {};
    ObiektyMagazynShelfs = {};
    ObiektyKosz = {};
}

// The crew member's price times a factor, rounded: level 1 gives 50 * 3.0588 = 152.94, so 153.
int MyFunction::PrzelicznikCenyUpgraduPlayera(int LevelUp) { return RoundToInt(static_cast<float>(10 * LevelUp + 40) * 3.0588f); }

void MyFunction::MoveCarTo(Ref<Object> obiekt, Vector3 Poz) {
    // Switched off before the move, so that activation comes only at the new place. A thing that
    // was inactive ends up active too.
    obiekt->SetActive(false);
    obiekt->SetPosition(Poz);
    obiekt->SetActive(true);
}

// --- Bombs

void MyFunction::SpawnBomb(Ref<Object> source, Vector3 position, float size, float seconds) {
    // Size and time must be set before Take, since the new bomb reads them from here. They change
    // even when there is no template.
    SizeBomb = size;
    TimeBomb = seconds;
    if (source) Pools::Get("P").Take(source, position);
}

void MyFunction::SpamUiFlyCoin(Vector3 WorldPoz) { Actions::CoinFlies.Raise(WorldPoz); }

void MyFunction::PlayAudio2dZOpoznieniem(Ref<AudioEvent_> audioEvent, float Deley, int Source, float Volume) {
    // Real time, so a standstill or slow motion doesn't delay the sound. The asset is checked when
    // the wait ends, as it may be gone by then.
    Tweens::Wait(Deley, [=] {
        if (audioEvent) audioEvent->Play(Source, Volume);
    }).SetRealTime();
}

// --- Time

void MyFunction::Set_time(float scale) {
    time = Clamp(scale, 0, 100);
    TimeScale::SetNow(time);
    // At a standstill the steps keep their last values instead of shrinking to zero. Otherwise
    // they shrink with the scale, so that slow motion stays smooth: a base step of 0.02 at scale
    // 0.5 becomes 0.01.
    if (time <= 0) return;
    Time::SetFixedStep(Time::BaseFixedStep * time);
    Time::SetLargestDelta(Time::BaseLargestDelta * time);
}

void MyFunction::SlowMooo(float TimeToSlow, float Duration) {
    if (Pauza) return;
    // Two tweens would fight over the scale. The new one starts from the present `time`, so a
    // half-finished slowdown goes on from where it is.
    slowMotion.Kill();
    slowMotion = Tweens::To(this, [this] { return time; }, [this](float now) { Set_time(now); }, TimeToSlow, Duration);
    slowMotion.SetEase(Ease::Linear).SetRealTime();   // it must also lead out of a standstill
}

void MyFunction::EndSlowMotion() {
    // Killed first, or the tween would overwrite the scale again on its next step.
    slowMotion.Kill();
    if (time != 1) Set_time(1);
}

// Fills only what is empty, and seeks rig and shake on the remembered world camera, not on the
// current main one. The answer tells whether there is a rig; a missing shake is no failure.
bool MyFunction::FindCameras() {
    Ref<Camera> main = Camera::Main();
    if (!main) {
        if (Engine::Playing()) Log::Error("Brak głównej kamery w scenie.");   // else the game closes
        return false;
    }
    if (!worldCamera) worldCamera = main;
    if (!cameraRig) cameraRig = worldCamera->object->Get<::CameraRig>();
    if (!cameraRig) Log::Error("The main camera has no CameraRig", main->object);
    if (!cameraShake) cameraShake = worldCamera->object->Get<CameraShake>();
    return cameraRig != nullptr;
}

Ref<Camera> MyFunction::WorldCamera() {
    if (!worldCamera) FindCameras();
    return worldCamera;
}

Ref<::CameraRig> MyFunction::CameraRig() {
    if (!cameraRig) FindCameras();
    return cameraRig;
}

Ref<CameraShake> MyFunction::CameraRigShake() {
    if (!cameraShake) FindCameras();
    return cameraShake;
}

Ref<Camera> MyFunction::CameraUI() {
    // Found by its tag, apart from FindCameras. A failed search isn't remembered, so the next call
    // looks again.
    if (!interfaceCamera) {
        Ref<Object> tagged = FindObjectWithTag("UICamera");
        interfaceCamera = tagged ? tagged->Get<Camera>() : nullptr;
    }
    return interfaceCamera;
}

Ref<RectTransform> MyFunction::UIPool() {
    if (!interfacePool) {
        Ref<Object> tagged = FindObjectWithTag("UIPool");
        interfacePool = tagged ? tagged->Get<RectTransform>() : nullptr;
    }
    return interfacePool;
}

void MyFunction::SetKamZoom() {
    if (Ref<::CameraRig> rig = CameraRig()) StartScreenSize = rig->StartScreenSize();
}

void MyFunction::KamZoom() {
    // The factor runs from 0.5 to 1.5, and Skala 0.5 leaves the size alone. It multiplies the size
    // that SetKamZoom stored, so SetKamZoom has to run first, and repeated calls don't pile up.
    if (Ref<::CameraRig> rig = CameraRig()) rig->ResetStartScreenSize(StartScreenSize * (0.5f + Clamp(Skala, 0, 1)));
}

void MyFunction::KamZoom(float Ile, float CzasPrzejscia) {
    if (Ref<::CameraRig> rig = CameraRig()) rig->Zoom(Ile, CzasPrzejscia);
}

void MyFunction::KamNewZoom(float IleZoom, float CzasPrzejscia) {
    // Counted from the start size, not from the present zoom: a start height of 20 and IleZoom 3
    // give a half height of 13.
    if (Ref<::CameraRig> rig = CameraRig()) rig->ZoomTo(rig->StartScreenSize().y / 2 + IleZoom, CzasPrzejscia);
}

// The extension sits on the rig's own object; without a rig or extension nothing happens.
template <class T>
static void SwitchExtension(const Ref<CameraRig>& rig, bool on) {
    Ref<T> extension = rig ? rig->object->template Get<T>() : nullptr;
    if (extension) extension->SetEnabled(on);
}
void MyFunction::WylaczZoomToFitTarget() { SwitchExtension<CameraZoomToFit>(CameraRig(), false); }
void MyFunction::WlaczZoomToFitTarget() { SwitchExtension<CameraZoomToFit>(CameraRig(), true); }
void MyFunction::WylaczZoomBasedSpeed() { SwitchExtension<CameraSpeedZoom>(CameraRig(), false); }
void MyFunction::WlaczZoomBasedSpeed() { SwitchExtension<CameraSpeedZoom>(CameraRig(), true); }

void MyFunction::ZoomToTarget(Ref<Object> target, float ZoomAmount, float CzasPrzejscia) {
    // Raised before the targets change, and also when there turns out to be no rig.
    Actions::WylaczSledzenieKamery.Raise();
    Ref<::CameraRig> rig = CameraRig();
    if (!rig) return;
    rig->RemoveAllTargets(CzasPrzejscia);
    rig->AddTarget(target, 1, 1, CzasPrzejscia);
    // Zoom-to-fit goes off before the fixed zoom is asked for, so that the two don't both set the
    // size.
    WylaczZoomToFitTarget();
    KamNewZoom(ZoomAmount, CzasPrzejscia);
}

void MyFunction::KameraBackToPlayer(float Duration) {
    Ref<::CameraRig> rig = CameraRig();
    // While the map is shown, or without hero or rig, nothing changes and CameraIsBack isn't
    // raised either.
    if (Moment::MapIsShown() || !Player || !rig) return;
    KamNewZoom(0, Duration);
    WylaczZoomToFitTarget();
    rig->RemoveAllTargets(Duration);
    rig->AddTarget(Player, 1, 1, Duration);
    Actions::CameraIsBack.Raise();
}

void MyFunction::ZoomOutAndZoomIn(float ileZoomOut, float JakSZybko, float KiedyPowrto) {
    WylaczZoomToFitTarget();
    KamNewZoom(ileZoomOut, JakSZybko);
    if (!Moment::IsAboard()) return;
    Tweens::Wait(KiedyPowrto, [this] {
        // Asked anew, because he may have left the ship or opened the map during the wait. Away
        // from the ship zoom-to-fit simply stays off.
        if (Moment::IsAboard() && !Moment::MapIsShown()) WlaczZoomToFitTarget();
    }).SetTarget(CameraRig());
}

// --- What the camera sees

bool MyFunction::CzyJestWCameraTargets(Ref<Object> target) {
    Ref<::CameraRig> rig = CameraRig();
    return rig && rig->HasTarget(target);
}

Vector2 MyFunction::PozWKamerze(Vector3 WorldPozOdObj) {
    Ref<Camera> camera = WorldCamera();
    return camera ? camera->WorldToViewport(WorldPozOdObj).XY() : Vector2();
}

// Without a camera PozWKamerze gives a zero vector, which the strict comparison rejects, so
// nothing counts as visible.
bool MyFunction::CzyWKamerze(Vector3 Poz) {
    Vector2 place = PozWKamerze(Poz);
    return place.x > 0 && place.x < 1 && place.y > 0 && place.y < 1;
}

// Goes from world to screen pixels, then into the pool's own coordinates. On false the element
// hasn't been moved.
bool MyFunction::PlaceOverWorld(RectTransform& element, Vector3 world) {
    Vector2 local;
    if (!WorldCamera() || !UIPool() || !UIPool()->ScreenToLocal(WorldCamera()->WorldToScreen(world).XY(), local)) return false;
    element.SetAnchoredPosition(local);
    return true;
}

Vector3 MyFunction::PozUI(Vector3 UIPoz) {
    Vector2 local;
    // The null stands for the camera: a point of an overlay is in screen pixels already.
    if (UIPool()) UIPool()->ScreenToLocal(UIPoz.XY(), nullptr, local);
    return {local.x, local.y, 0};
}

// Measures how far the centre of `from` lies from that of `to`, in the coordinates of `to`, and
// adds this to its present anchored position. With `to` at (100, 50), its centre at (0, 20) and
// `from` at (30, -10), the result is (130, 20). Taking off the centre allows for a pivot that
// isn't in the middle.
Vector2 MyFunction::SwitchToRectTransform(Ref<RectTransform> from, Ref<RectTransform> to) {
    Vector2 local, centre = to->GetRect().Center();
    to->ScreenToLocal(from->WorldCenter().XY(), nullptr, local);
    return to->AnchoredPosition() + local - centre;
}
