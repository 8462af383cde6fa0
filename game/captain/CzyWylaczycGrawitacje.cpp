/*
 * Takes a body's gravity away while the ground is further below than RaycastDistance and gives it
 * back when it is near. Update decides this with one ray a frame; the jets change only when the
 * state does, and after each switch-off the velocity is braked for TimeToReesetVel seconds.
 * WylaczGrawitacje(true) overrides the ray until it is called with false.
 */
#include "game/captain/CzyWylaczycGrawitacje.h"

#include "engine/input/Gestures.h"
#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/render/ParticleSystem.h"
#include "engine/time/Time.h"
#include "game/captain/UfoControll.h"
#include "game/effects/EfektRozw.h"

DESCRIBE(CzyWylaczycGrawitacje, WarstawZiemi, RaycastDistance, Rig, EfektNaWlaczenie, PartToPlay, EfektNaZiemi, CzestotliwoscEfektu,
         IleNadZiemiaWlaczajSilnikiNaTouch, TimeToReesetVel, StopStpawdzanie)

void CzyWylaczycGrawitacje::OnCreate() {
    if (!Rig) Rig = object->Get<Body>();
    hero = object->Get<UfoControll>();
    // The scale at creation is what is given back later.
    if (Rig) GrawitacjaNaSTracie = Rig->gravityScale;
}

void CzyWylaczycGrawitacje::OnEnable() {
    Gestures::touchStarted.Add(this, &CzyWylaczycGrawitacje::OnTouchStarted);
    Gestures::touchEnded.Add(this, &CzyWylaczycGrawitacje::OnTouchEnded);
}

void CzyWylaczycGrawitacje::OnDisable() {
    Gestures::touchStarted.Remove(this, &CzyWylaczycGrawitacje::OnTouchStarted);
    Gestures::touchEnded.Remove(this, &CzyWylaczycGrawitacje::OnTouchEnded);
    // A finger lifted while this is disabled would go unheard and seem to touch for ever.
    CzyIsTouching = false;
}

void CzyWylaczycGrawitacje::OnTouchStarted(const Gesture& gesture) {
    if (gesture.touchCount == 1) CzyIsTouching = true;
}

void CzyWylaczycGrawitacje::OnTouchEnded(const Gesture& gesture) {
    if (gesture.touchCount == 1) CzyIsTouching = false;
}

void CzyWylaczycGrawitacje::WylaczGrawitacje(bool Wlacz) {
    // Set first, as Update would otherwise give gravity back near the ground.
    StopStpawdzanie = Wlacz;
    if (Wlacz) return WylaczamGrawitacje();
    if (Rig) Rig->gravityScale = GrawitacjaNaSTracie;
    WylazcamGrawitacje = false;
    SetJets(false);
}

void CzyWylaczycGrawitacje::WylaczamGrawitacje() {
    if (Rig) Rig->gravityScale = 0;
    WylazcamGrawitacje = true;
    TimeToReesetVelLeft = TimeToReesetVel;
    const bool takesOff = !Physics::Ray(object->Position().XY(), {0, -1}, RaycastDistance, WarstawZiemi);   // no flames round who works on the ground
    if (takesOff && EfektNaWlaczenie) EfektNaWlaczenie->RozwalTo(object->Position(), Vector3(0, -1));
    SetJets(true);
}

void CzyWylaczycGrawitacje::SetJets(bool on) {
    for (const Ref<ParticleSystem>& jet : PartToPlay) {
        if (!jet) continue;
        if (on) jet->Play();
        else jet->Stop();
    }
}

void CzyWylaczycGrawitacje::GroundPuff(const RayHit& ground) {
    // Runs down only in frames that ask for a puff, so the interval doesn't pass in between.
    CzestotliwoscEfektuLeft -= Time::Delta();
    if (CzestotliwoscEfektuLeft >= 0) return;
    CzestotliwoscEfektuLeft = CzestotliwoscEfektu;
    if (EfektNaZiemi) EfektNaZiemi->RozwalTo(ground.point, Vector3(ground.normal));
}

void CzyWylaczycGrawitacje::Update() {
    if (StopStpawdzanie || !Rig) return;
    // Looks 3 units further, for the puffs: with a RaycastDistance of 2, ground at 4 leaves him
    // weightless but still gets them, ground at 6 doesn't.
    RayHit ground = Physics::Ray(object->Position().XY(), {0, -1}, RaycastDistance + 3, WarstawZiemi);
    if (!ground || ground.distance > RaycastDistance) {
        if (!WylazcamGrawitacje) WylaczamGrawitacje();
        if (ground) GroundPuff(ground);
    } else {
        Rig->gravityScale = GrawitacjaNaSTracie;
        bool flies = CzyIsTouching || (hero && hero->Push().LengthSquared() > 0.01f);
        if (flies && ground.distance > IleNadZiemiaWlaczajSilnikiNaTouch) GroundPuff(ground);
        // The exchange stops the jets once, on the return to the ground.
        if (std::exchange(WylazcamGrawitacje, false)) SetJets(false);
    }
    if (!WylazcamGrawitacje || TimeToReesetVelLeft < 0) return;
    TimeToReesetVelLeft -= Time::Delta();
    // The exponent makes braking independent of the frame rate: one frame of 1/30 s gives 0.95
    // squared, 0.9025, the same as two of 1/60 s.
    Rig->SetVelocity(Rig->Velocity() * std::pow(0.95f, Time::Delta() * 60));
}
