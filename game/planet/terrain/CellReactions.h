#pragma once

#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/AuthoredEvent.h"
#include "engine/object/Component.h"

// Things in the ground that notice when somebody digs.

// Each time that its own cell comes to light or breaks.
class NaCeilIsOdsloniety : public Component {
public:
    AuthoredEvent<> OnOdsloniecie;
    void CellIsOdslonieta(Cell cell);
    void OnEnable();
    void OnDisable();
};

// Once, when there is no earth left on any cell that it lies on.
class NaCeliDestrukcja : public Component {
public:
    bool SetOnEnableSwojaPozycjeNaGridzie = false;   // its own cell and those beside it; else the authored ones
    std::vector<Cell> PozKtoraZajmuje;               // those beside it, from its own
    std::vector<Cell> MyPozNaGridziePivot;           // the cells
    bool CzyAktywowany = false;                      // it is free
    AuthoredEvent<> On_Gotowy;

    void SprawdzCzyCalkiemOdsloniety();
    void OnEnable();
    void OnDisable();
};
