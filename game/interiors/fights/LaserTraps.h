#pragma once

#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "engine/object/Object.h"
#include "engine/physics/Layers.h"
#include "game/combat/damage/DeviceDamage.h"
#include "game/common/OnLayer.h"
#include "game/interiors/fights/BurningWay.h"

class AudioEvent_;
class LaserWykrywacz;
class LineRenderer;
class ParticleSystem;
class Room;

// A beam that hurts, along its object's x axis: a thin line warns, then it shoots out, then it rests.
class MojLaserEfekt : public Component {
public:
    using Needs = Types<BurningWay>;

    LayerMask WarstwaWroga = LayerMask::Of({OnLayer::Hero});      // whom it hurts
    DeviceDamage Damage = 1;
    LayerMask MaskaScian = LayerMask::Of({OnLayer::Hero, OnLayer::Platforms});    // what stops it, those it hurts among them
    Ref<LineRenderer> LineLaser, LineOstrzezenie;      // beam, warning
    float Distance = 5;                                // its length
    float DeleyToStart = 1, DeleyToStartOstrzezenie = 1, DeleyToStopOstrzezenie = 1, DeleyToStop = 1, DeleyToStartLaser = 1;   // s: first rest, until the warning, warning, beam, rest
    float WidthLasera = 4, WidthOstrzezenia = 4;
    float SpeedLerp = 0.1f;                            // s that it takes to shoot out
    float DamageCoIle = 1;                             // s between two hits
    bool WylaczNaKoniec = false;                       // only once
    Ref<ParticleSystem> PartStart, PartStop;           // at both ends
    Ref<Object> PartStopWall;                          // where it hits something
    Ref<AudioEvent_> AudioAktywacji, AudioDezaktywacji;

    void OnEnable();
    void OnDisable();
    void Update();
    void StartDeley();
    void StartOstrzezenie();
    void WlaczamLaserPrawidziwy();
    void WylaczamLaser();

private:
    void Widen(const Ref<LineRenderer>& line, float from, float to, float seconds);
    void Hide(const Ref<LineRenderer>& line);
    void Hit(const Ref<Object>& target);
    bool WlaczOstrzeznie = false, WlaczLaser = false;  // the warning shows, the beam burns
    float DystansLerp = 0, VelD = 0;
    float CzasDoNastepnegoDamagu = 0;                  // game time
};

// Fills the middle of its room with beams, evenly.
class LaserPulapka : public Component {
public:
    Ref<Object> LaserReferecnyjny;                     // one of them, below the trap
    std::vector<Ref<MojLaserEfekt>> Lasery;
    Ref<::Room> Room;
    void SpamujPulapke();
    void Start() { SpamujPulapke(); }
};

// The same with sensors: who crosses one is shot at.
class GunPulapka : public Component {
public:
    Ref<Object> GunReferecnyjny;
    std::vector<Ref<LaserWykrywacz>> Lasery;
    Ref<::Room> Room;
    void SpamujPulapke();
    void Start() { SpamujPulapke(); }
};

// Hovers near its place in its ship and spins slowly.
class LatajacyLaser : public Component {
public:
    void StayHere();
    void CoJakisCzas();
    void OnEnable() { CallLater("StayHere", 0); }   // the ship that is being built still moves
    void OnDisable() { CancelCalls(); }

private:
    Vector3 StartPoz;
};
