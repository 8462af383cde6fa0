#pragma once

#include "engine/object/Component.h"

class Vector3Var;

// The one object that gameplay things hang below while a place is loaded.
class UsunNaWczytanie : public Component {
public:
    static inline Ref<UsunNaWczytanie> instance;
    void OnCreate();
    void Usun();   // with its object
};

// The place the camera may be tied to.
class KamPoz : public Component {
public:
    static inline Ref<KamPoz> instance;
    Ref<Object> CelWKamerze;
    void OnCreate();
};

// Tells everybody where the player is.
class UpdatePlayerPoz : public Component {
public:
    Ref<Vector3Var> PlayerPoz;
    bool Stop = false;
    void Update();
};
