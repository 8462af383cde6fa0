#pragma once

#include <set>
#include <tuple>
#include <unordered_set>
#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Random.h"
#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "engine/render/SortingLayer.h"

class Sprite;
class SpriteRenderer;
class TilemapControl;

// What lies in a planet's ground to look at: stones, roots, old bones. Each covers some cells and goes with any of them.
class Kratery : public Component {
public:
    Ref<TilemapControl> tilemapControl;            // the ground
    std::vector<Ref<Object>> Prefaby;              // templates with MyGridSize; earlier ones take their place first
    std::vector<Ref<Object>> Zespamowane;          // those that lie there; may be gone by now

    void SpamujKratery(int SeedT);                 // anew, wherever one fits; the seed picks their pictures
    void GiveWayToOre();                           // only pebbles, their first picture, lie behind ore
    void NaKasowanieWszystkiego();
    void ZmianaKoloruZiemi(Color newKolor);

    void OnEnable();
    void OnDisable();

private:
    using Cells = std::unordered_set<Cell>;
    bool CzyMozeZespamowac(Cell startPozycja, Cell rozmiar, const Cells& wolnePozycje) const;
    void ZaznaczJakoZajete(Cell startPozycja, Cell rozmiar);
    void Place(const Ref<Object>& source, Cell at, SeededRandom& random, SortingLayer layer, int order);
    Cells CzyZajete;                               // covered
    std::set<std::tuple<int, int, const Sprite*>> shown;   // which picture in which part of the ground
};

// --- What such a thing consists of

class MyGridSize : public Component {
public:
    Cell MySize{1, 1};                             // columns and rows that it covers, from its own cell
    void SetUsuwajNaDestrCeli();                   // goes with these from now on
};

class LosujSprajta : public Component {
public:
    std::vector<Ref<Sprite>> ListaSprajtow;
    Ref<SpriteRenderer> MySpriteRenderer;
    bool LosujNaOnEnable = false;                  // another one each time it appears
    void LosujSpraity(SeededRandom& random);
    void OnEnable();
};

class SetKolorSprajtu : public Component {
public:
    Ref<SpriteRenderer> MySpriteRenderer;
    void SetKolorSpratuF(Color kolor);
};

class SetSprajtDrawOrder : public Component {
public:
    Ref<SpriteRenderer> MySpriteRenderer;
    void SetSprajtDrawOrderF(int order, SortingLayer layer);
};
