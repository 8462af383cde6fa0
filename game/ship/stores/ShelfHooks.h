#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "game/common/goods/Zasoby.h"
#include "game/ship/stores/IShelf.h"

class AsortymentStatkuSO;
class MyFunction;
class Pulki;

// The captain puts down what he carries on this shelf once he stands near it. Not for storages: goods would run in circles.
class OnEnableAddIshelf : public Component {
public:
    Ref<Object> Shelf;              // holds the shelf
    float Dystans = 2;              // world units
    bool WholeRoom = false;         // from anywhere in its room instead
    Ref<Object> Beside;             // then only from `Dystans` to the left and right of it; may be none
    bool InPassing = false;         // from who only runs past, too
    Ref<IShelf> MyIShelf;           // found on it
    Ref<MyFunction> myFunction;

    bool Reaches(Vector3 place) const;

    void OnCreate();
    void OnEnable();
    void OnDisable();
};

// A storage: the captain takes from it when he stands still near it, the lander unloads into it, and the ship pays from it.
class OnEnablAddMagazineShelf : public Component {
public:
    float Dystans = 2;              // world units
    Ref<Object> Pulka;              // holds the shelf
    Ref<Pulki> PulkaSkrypt;         // found on it
    Ref<IShelf> MyIShelf;           // the same
    Ref<MyFunction> myFunction;
    bool OnlyForTheCaptain = false; // the crew fetches nothing here

    void OnCreate();
    void OnEnable();
    void OnDisable();
};

// A storage that bins fill and the crew eats from.
class OnEnableAddMagazynToShipAsortyment : public Component {
public:
    Ref<AsortymentStatkuSO> asortymentStatkuSo;
    Ref<IShelf> MyIShelf;           // beside it

    void OnCreate();
    void OnEnable();
    void OnDisable();
};

// A shelf that the ship wants to be full: the crew brings what it takes, and arrows lead the captain there.
class DodajPolkeDoAsortymentuStatku : public Component {
public:
    Ref<Pulki> Polka;               // beside it
    Ref<AsortymentStatkuSO> AsortymentStatkuSo;

    void OnCreate();
    void OnEnable();
    void OnDisable();
};

// Sets the main type of a shelf that stands in another template.
class SetPolkaCoPrzyjmuje : public Component {
public:
    Ref<Pulki> PulkaTarget;
    Zasoby::ItemType itemType = Zasoby::Empty;
    void OnEnable();
};

// Marks a storage that is built into a wall.
class MagazynWScianie : public Component {};
