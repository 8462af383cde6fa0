#pragma once

#include <vector>

#include "engine/animation/Tween.h"
#include "engine/object/Component.h"
#include "engine/physics/Layers.h"
#include "game/common/fights/Contracts.h"

class EdgeCollider;
class EfektRozw;
class FeedbackPlayer;
class LineRenderer;
class MyFunction;
struct Contact;

// A beam that leaps from enemy to enemy, the nearest first, until a wall stops it. It starts at the captain's gun, opens,
// hurts what it touches five times a second, and closes.
class LaserPocisk : public Component, public ISetDamage {
public:
    Ref<MyFunction> myFunction;
    LayerMask wallMask;
    float oscillationFrequency = 1;           // radians/s by which its bends turn
    float oscillationAmplitude = 0.5f;        // units
    Ref<LineRenderer> LineRend;
    float LineRendWidth = 0.5f;
    float PoJakimCzasieDespawn = 2;           // s it lives
    Ref<EfektRozw> EfektNaTrigerze, EfektNaPoczatku, EfektNaKoncu;   // where it hits, starts and ends
    Ref<FeedbackPlayer> NaStartFedback, NaKoniecFedback;
    Ref<Object> Lufa, AimPoint;               // the muzzle it follows, and where it goes first
    int Damage = 1;
    bool Aktywny = false;                     // open: it hurts

    void SetupDamage(int DemageT) override { Damage = DemageT; }
    void AnimNaStart();                       // opens it
    void Usun();                              // closes it, and it is gone

    void OnCreate();
    void OnEnable();
    void OnDisable();
    void LateUpdate();
    void OnTriggerBegin(const Contact& contact);

private:
    void FindMuzzle();
    void KoliderWlaczWylacz();                // by turns: it touches everything anew each time
    void FindCorners();
    void StopAtWall();
    void Draw();
    Vector2 DirectionAt(Vector2 point) const; // of the nearest piece

    Ref<EdgeCollider> edgeCollider;
    std::vector<Ref<Object>> targets;         // of this frame
    std::vector<Vector3> corners;             // in the world, the muzzle first
    std::vector<float> bends;                 // radians, of each piece
    std::vector<Vector3> drawn;
    Tween openingStart, openingEnd;
};
