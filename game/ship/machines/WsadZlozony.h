#pragma once

#include <vector>

#include "engine/object/AuthoredEvent.h"
#include "engine/object/Component.h"
#include "game/common/goods/Zasoby.h"
#include "game/common/IUsun.h"

class Pulki;

// An intake of several shelves that take one piece each. What they take is drawn anew for each load; a shelf that waits shows
// it. The marks of a shelf lie on its starting point: a ShelfIconSpawner, and below it whatever else is seen while it waits.
class WsadZlozony : public Component, public IUsun {
public:
    std::vector<Ref<Pulki>> ListaPulkiInput;
    std::vector<Zasoby::ItemType> ListaDoLosowania;
    AuthoredEvent<> NaPelnyWsadEvent;                 // each shelf has its piece

    void UstawCoPotrzebujeDoPRodukcji();              // opens the empty ones, each with a wish of its own
    void UsunWszystokCoWeWsadzie();                   // all is used up, and nothing taken
    bool CzyPelnyWsad() const;
    void PokazCzegoPotrzebujesz();                    // also after the shelves were loaded

    void UsunTenObiektGdyWPrieview() override;
    void UsunZmienneTegoObiektu() override {}

    void OnCreate();

private:
    void OnTakeFromInputEventFunction();
    bool waits = false;                               // for pieces
};
