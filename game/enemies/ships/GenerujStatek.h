#pragma once

#include <optional>
#include <vector>

#include "engine/math/Random.h"
#include "engine/math/Vector.h"
#include "engine/object/AuthoredEvent.h"
#include "engine/object/Component.h"
#include "engine/object/Object.h"

class GenerFront;
class GenerTyl;
class Statek2D;
class Tilemap;

// Builds a pirate ship out of blocks on cells of 3 x 3: two hulls, trails of explosives through the front one, and what
// is mounted on them. The same seed gives the same ship.
//   GenerujStatek.cpp      the order of it all, hulls and trails
//   ShipFittings.cpp       where masts, antennas, engines and guns find room
class GenerujStatek : public Component {
public:
    using Templates = std::vector<Ref<Object>>;
    Cell FrontGridSize{10, 10, 0}, BackGridSize{10, 10, 0};   // fields of the hulls, in cells
    int FrontBlobSize = 20, BackBlobSize = 20;                // their sizes
    Ref<GenerFront> GenerFrontSkr;
    Ref<GenerTyl> GenerBackSkr;
    Ref<Tilemap> TileZakazane;                                // cells that stay free
    Ref<Tilemap> TileStatku;                                  // cleared with each ship; may be none
    Ref<Statek2D> Statek2DSkr;
    Templates FrontSingleWybuchowy;                           // explosive
    Templates FrontTemplateSingle, BackTemplateSingle;        // one cell of hull
    Templates FrontTwoByTwo, BackTwoByTwo;                    // four cells
    Ref<Object> MasztTemplate, FrontAntenaTemplate, BackAntenaTemplate, EngineLeft, EngineDown;
    Templates CannonLeft, CannonRight;
    int SeedUzyty = 0;                                        // of the next ship
    AuthoredEvent<> NaKoniecGenEvent;                         // a frame after it was built
    bool EfektWhiteBlimNaStart = false;                       // then it flashes white

    void Prepare(int seed, Cell frontGrid, int frontSize, int backSize);   // for the next one
    void GenerujStatekF();
    void Clear();
    // A way over the tiles, from an edge inwards; none when there is no tile.
    std::vector<Cell> NarysujRandomSciezke(const Ref<Tilemap>& tilemap, int seed);
    void NaKoniecPoJednejKlatce();

    // --- Room for what is mounted: cells, in rows from the lowest one up
    using Cells = std::vector<Cell>;
    Cells ZnajdzWolneMiejscaObokKomorka1x3(const Tilemap& tilemap) const;                      // beside the hull
    Cells SzukamPotencjalnychMiejscNaKlocec2x2() const;                                        // on the front hull, four cells each
    Cells SzukamPotencjalnychMiejscNaKlocec2x2NadDwiemaKomorkami(const Tilemap& tilemap) const;   // above two cells
    Cells ListaDostepnychWolnychMiejscPoPrawejStronie(const Tilemap& tilemap) const { return FreeBeside(tilemap, 1); }
    Cells ListaDostepnychWolnychMiejscPoLewejStronie(const Tilemap& tilemap) const { return FreeBeside(tilemap, -1); }
    Cells ListaDostepnychWolnychMiejscNaDole(const Tilemap& tilemap) const;
    Cells ListaDostepnychWolnychMiejscNaGorze(const Tilemap& tilemap) const;

    // --- Mounting it, on cells of these lists
    void SpamuMaszNaFrontWarstwie(Cells ListaZnajdzWolneMiejscaNadKomorka);                    // a mast
    void SpamujAntene(Cells ListaPozNaAntene);
    void Spamuj2x2KlocekNaFrontowejWarstwie(Cells ListaPotencjalnychPozycji2x2);
    void Spamuje2x2KlocekNaTylniejWarstwie(Cells ListaPotencjalnychPozycji2x2);
    void NaKoniecGenerowania(int seed);                                                        // engines, guns, antennas on top

private:
    void ExplosiveTrail(int number);
    Ref<Object> Mount(const Ref<Object>& source, Cell anchor, int size = 1);   // 1 or 2 cells wide and high
    Cells FreeBeside(const Tilemap& tilemap, int side) const;
    bool Reserved(Cell cell) const;
    bool IsHull(const Tilemap& tilemap, Cell cell) const;
    bool Open(const Tilemap& tilemap, Cell cell) const;       // neither taken nor reserved
    void LeaveFront(const Cells& cells);                      // these cells get no hull block
    void LeaveBack(const Cells& cells);
    void PointAt(const Ref<Object>& block) const;
    template <class T>
    const T& Any(const std::vector<T>& items) {
        return items.at(static_cast<size_t>(random->Range(0, static_cast<int>(items.size()))));
    }
    Cell Draw(Cells& cells);                                  // takes one out
    std::optional<SeededRandom> random;
};
