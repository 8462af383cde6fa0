#pragma once

#include <vector>

#include "engine/object/AuthoredEvent.h"
#include "engine/object/Component.h"
#include "engine/physics/Layers.h"
#include "game/flow/IStopSterowanie.h"

class Collider;
class MyFunction;
class Vector3Var;
struct Contact;

// Shows one of its children, chosen by chance or by a seed.
class RandomChildActivator : public Component {
public:
    std::vector<Ref<Object>> children;
    int randomizationId = 0;              // added to seeds
    bool useSeed = false;                 // waits for one
    bool DestroyNiePotrzebne = false;     // the others go for good after a seeded choice
    int Index = 0;                        // the child shown by stepping

    void InitializeChildrenList();
    void ActivateRandomChild();
    void ActivateRandomChildWithSeed(int seed);
    void AktivateNextChild();
    void ActivateChildAtIndex(int index);   // none for one that isn't there
    void DeactivateAllChildren();
    void UsunNiePotrzenme();

    void OnCreate() { InitializeChildrenList(); }
    void OnEnable();
};

// Switches an object off while none of some others is in view. Looks once a second.
class WhenObjectsOffScreenTurnOff : public Component {
public:
    Ref<MyFunction> MyFunctionSkr;
    std::vector<Ref<Object>> ObjKtoreMajaBycWidoczne;
    float OffestZaEkranem = 0.2f;         // margin, in views
    Ref<Object> ObjDoWylaczenia;
    void Sprawdzaj();
    void OnEnable() { CallLater("Sprawdzaj", 1, 1); }
    void OnDisable() { CancelCalls("Sprawdzaj"); }
};

// The one object that gameplay things hang below while a place is loaded.
class UsunNaWczytanie : public Component {
public:
    static inline Ref<UsunNaWczytanie> instance;
    void OnCreate();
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

// Takes another object along.
class TargetSetToMyPozAndRot : public Component {
public:
    Ref<Object> Target;
    void Update();
};

// Objects that are on while this one is off.
class OnDisableWlaczObj : public Component {
public:
    std::vector<Ref<Object>> ObjDoWlaczenia;
    void OnEnable();
    void OnDisable();
};

// Tells that something of the right layer came in.
class OnTrigger2dEvent : public Component {
public:
    AuthoredEvent<> OnEnter;
    LayerMask Warstwa = LayerMask(0);
    void OnTriggerBegin(const Contact& contact);
};

// A collider that is off while the player's controls are.
class WylaczKolider : public Component, public IStopSterowanie {
public:
    Ref<Collider> Kolider;
    void iSterowanie(bool Stop) override;
};

// Turns a figure left or right.
class ZmienKierunek : public Component {
public:
    Ref<Object> Kontener;
    int KierunekB = 1;                    // -1: left
    void ZmienKierunekF(int Kierunek);    // -1 or 1
};

// What a tap on something nearby does.
class InteractiveObject : public Component {
public:
    int Piorytet = 0;
    float DystOdPlayeraZebyAktywowac = 4;
    Ref<MyFunction> MyFunctionSkr;
    AuthoredEvent<> OnSimpleTap;
};
