#pragma once

#include "engine/data/Shared.h"
#include "game/common/goods/IleResourcow.h"
#include "game/save/records/SerializableVectors.h"

// One cell of a planet's terrain.
struct PlanetCell {
    enum class Rodzaj {   // kind
        None,
        Ziemia,                // earth
        Kamien,                // rock
        ZiemiaUprawna,         // farmland
        KamienNieRozwalalny,   // indestructible rock
        DrugiPlanZiemia,       // background earth
    };

    SerializableVector2Int PozycjaNaGridzie2D_serialized;   // column and row
    SerializableVector3Int PozycjaNaGridzie_serialized;     // in the planet's grid
    SerializableVector3 PozWSwiecie_serialized;             // in the world
    bool isUsed = false;
    bool NieRozwalalny = false;   // cannot be destroyed
    bool NieMoznaKopac = false;   // cannot be dug
    bool Ukryty = true;           // not yet seen by the player
    int Life = 0;
    Rodzaj Jakirodzaj = Rodzaj::None;
    Shared<IleResourcow> Resource;   // the deposit inside
    List<Rodzaj> warstwy;            // layers, the outermost last; a cell without any is no cell

    Cell PozycjaNaGridzie() const { return PozycjaNaGridzie_serialized.ToVector3Int(); }
    void SetPozycjaNaGridzie(Cell cell) { PozycjaNaGridzie_serialized = cell; }
    Cell PozycjaNaGridzie2D() const { return PozycjaNaGridzie2D_serialized.ToVector2Int(); }
    void SetPozycjaNaGridzie2D(Cell cell) { PozycjaNaGridzie2D_serialized = cell; }
    Vector3 PozWSwiecie() const { return PozWSwiecie_serialized.ToVector3(); }
    void SetPozWSwiecie(Vector3 position) { PozWSwiecie_serialized = position; }
};
