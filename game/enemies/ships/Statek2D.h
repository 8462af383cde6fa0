#pragma once

#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/AuthoredEvent.h"
#include "engine/object/Component.h"
#include "engine/object/Object.h"

class EfektRozw;
class Life;
class StatekZbiorczyKontroler;
class Tile;
class Tilemap;

// The body of a pirate ship that is made of blocks, each of which owns some of its cells. When a block is shot, the body
// stays with its largest part; the others become bodies of their own and drift away. A body without core blocks (layer
// 15) blows itself up.
class Statek2D : public Component {
public:
    Ref<Tile> RuleTile_FoTest;                          // marks a cell, and draws the hull
    Ref<Tilemap> Tilemap_;                              // the marks
    struct Block {
        Ref<Object> object;
        std::vector<Cell> cells;
    };
    std::vector<Block> ZajetePozycje;                   // the blocks and their cells
    Ref<EfektRozw> EfektBefforLongDeath;                // plays all over it before it falls apart
    bool RozoczeteRozwalanie = false;                   // it is blowing up
    bool JestePierwszy = false;                         // the ship itself, not a piece of it
    AuthoredEvent<> OnStatekZniszczony;                 // this body is gone

    void AddFragment(const std::vector<Cell>& PozLista, const Ref<Object>& ObjZesp);   // a block that owns these cells
    void UsunObiektOrazJegoDane(const Ref<Object>& obj);                               // a block has died
    void UsunFragment(Cell pozycja);                                                   // a cell goes, with its block if it was the last one
    void UsunPozycje(Cell pozycja, bool przenoszenieDoNowegoStatku);                   // the same; when it only moves to another body, the block stays
    void UsunWszystko();
    void KeepWhatHoldsTogether();                       // only its largest part stays; nothing drifts away
    void SprawdzIntegralnosc();                                                        // divides it where it no longer holds together
    void RozpocznijRozwalanie();
    void SetKontroler(Ref<StatekZbiorczyKontroler> nowyKontroler) { kontroler = nowyKontroler; }

    void Start();

private:
    using Group = std::vector<Cell>;
    std::vector<Group> Groups() const;
    std::vector<Ref<Object>> Blocks() const;            // that exist
    static bool SprawdzajCzyRozwalicCalyStatek(const std::vector<Ref<Object>>& blocks);   // no core is left
    void UtworzNowyStatek(const Group& group);
    Routine Begin();
    Routine LongDethStart();
    Routine RozwalanieE();
    void RozwalObiekt();
    Ref<StatekZbiorczyKontroler> kontroler;
};

// On every block: its death is its body's affair.
class StatekBoxData : public Component {
public:
    Ref<Statek2D> Statek2D_;
    Ref<Tile> mark;                                     // for its cells; none: the hull's own
    void OnDeath();
    void OnCreate();
    void OnEnable();
    void OnDisable();

private:
    Ref<::Life> Life;
};
