#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "engine/object/Object.h"
#include "engine/physics/Layers.h"

class MyFunction;
class PerkData;
class Vector3Var;
struct Contact;

// Brings what flies along with the captain to each place, and puts it down where there is room about him.
class SpamujFlyPowerupy : public Component {
public:
    static constexpr int MaxProby = 100;          // places that are tried
    static constexpr float SpawnRadius = 15;      // world units to each side
    Ref<PerkData> perkData;
    Ref<Vector3Var> PlayerPoz;

    void Spamuj() { CallLater("Zrzuc", 1); }
    void Zrzuc() { StartRoutine(Drop()); }
    void OnEnable() { Spamuj(); }
    void OnDisable() { CancelCalls(); }

private:
    Routine Drop();
    bool FreePlace(const Object& thing, Vector3& place) const;
};

// A shower of things from above the view.
class CameraSpawner : public Component {
public:
    Ref<MyFunction> myFunction;
    Ref<Object> prefabDoSpawnu;                   // template of one
    float wysokoscWSwiecie = 0;                   // depth at which they fall
    int liczbaObiektow = 20;
    void OnEnable();
};

// Grows, and freezes whom it touches.
class FrozenBomb : public Component {
public:
    float SkalaEnd = 6;
    float Trwa = 2;                               // s it is there
    LayerMask Wrogowie;
    void OnEnable();
    void Znika() { object->SetActive(false); }
    void OnTriggerBegin(const Contact& contact);
};

// Pulls light enemies to itself.
class Magnet : public Component {
public:
    float Range = 16;                             // world units
    Ref<::MyFunction> MyFunction;
    void Update();
};
