#pragma once

#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/AuthoredEvent.h"
#include "engine/object/Component.h"
#include "engine/physics/Layers.h"
#include "game/planet/building/ICanIPlaceThis.h"

class ObiektZapisywalny;
class Object;
class Sprite;
class SpriteRenderer;

// What a plant on a planet consists of, or anything else that stands on ground which may be dug away.

// Goes with the cells that it depends on, and won't come back.
class UsuwajNaDestrukcjieCeli : public Component {
public:
    bool SetOnEnableSwojaPozycjeNaGridzie = false;   // depends on its own cell, from when it is switched on
    Cell KierunekGrid;                               // from its own cell to the one it depends on
    AuthoredEvent<> BeforDestroy;
    std::vector<Cell> PozCeliNaGridzie;              // these

    void SetPozCeliNaGridzie(std::vector<Cell> pozycja) { PozCeliNaGridzie = std::move(pozycja); }
    void SetPozCellPozWorldToWorldGrid(Vector3 PozWSwiecie);   // the cell there, moved by KierunekGrid
    void Usun();
    void UsunCeli(Cell cell);

    void OnEnable();
    void OnDisable();
};

// Drops to the ground below it a moment after it was made. Without any it goes.
class PrzesuwamDoZiemiNaStart : public Component {
public:
    using Needs = Types<UsuwajNaDestrukcjieCeli>;
    void Start() { CallLater("Przesun", 0.1f); }
    void Przesun();
};

// Stands on the nearest ground: below it, beside it or above it, turned away from it, and goes with that cell.
class PrzyczepiaczDoCells : public Component, public ICanIPlaceThis {
public:
    Ref<Object> RotObjekt;                               // what is turned
    LayerMask MaskaPlanety = LayerMask(0);               // ground
    LayerMask MaskNaCoMaSieNieNakladac = LayerMask(0);   // what it may not touch
    Ref<SpriteRenderer> Boundry;                         // how much room it needs; none: it always fits
    Vector2 Kierunek;                                    // to the ground it found
    Cell PozOnGrid;                                      // its cell

    bool CzyMogeGoPosadzic();
    bool CanIPlaceThis() override;                       // nobody plants into solid ground
    void Dopasuj();

    void OnEnable();
};

// A size and a turn of its own, the same at every visit.
class SkalaRoslin : public Component {
public:
    Ref<ObiektZapisywalny> obiektZapisywalny;
    Ref<Object> ObiektDoSkaloania;                       // none: its object
    Vector2 MinMaxSkala{0.5f, 1.5f};
    bool RotujRandomowo = false;
    Vector2 RotZMinMax;                                  // degrees
    bool Wycztuj = true;                                 // when it is switched on
    float MojaSkala = 0, RotZ = 0;

    void LoadData();
    void OnEnable();
};

// On a picture: the spot where it stands chooses one of several, the same at every visit. What he plants on his own planet
// looks as it did in the shop.
class PictureBySpot : public Component {
public:
    std::vector<Ref<Sprite>> pictures;
    void Start();                                        // it has its place by now
};
