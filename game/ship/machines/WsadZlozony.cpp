/*
 * Draws a wish for each empty shelf, opens these shelves and raises NaPelnyWsadEvent once all of
 * them hold a piece. A shelf is open while waits is set and nothing lies on it.
 * PokazCzegoPotrzebujesz works this out afresh, so the other methods change the state first and
 * call it afterwards.
 */
#include "game/ship/machines/WsadZlozony.h"

#include <algorithm>

#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/object/Object.h"
#include "game/ship/stores/Pulki.h"
#include "game/ship/stores/ShelfIconSpawner.h"

DESCRIBE(WsadZlozony, ListaPulkiInput, ListaDoLosowania, NaPelnyWsadEvent, PokazCzegoPotrzebujesz)

void WsadZlozony::OnCreate() {
    for (const Ref<Pulki>& shelf : ListaPulkiInput) shelf->NaPrzyjecieEvent.Add(this, &WsadZlozony::OnTakeFromInputEventFunction);
    CallLater("PokazCzegoPotrzebujesz", 0.1f);   // by then the shelves know what they took when the game was saved
}

void WsadZlozony::UstawCoPotrzebujeDoPRodukcji() {
    waits = true;
    for (const Ref<Pulki>& shelf : ListaPulkiInput) {
        // A filled shelf keeps its piece and its wish; with nothing to draw from, the former wish
        // stays.
        if (shelf->CzyMamTowar() || ListaDoLosowania.empty()) continue;
        shelf->CoPrzyjmujeNaPulke = Random::Of(ListaDoLosowania);
    }
    PokazCzegoPotrzebujesz();
}

void WsadZlozony::UsunWszystokCoWeWsadzie() {
    waits = false;
    for (const Ref<Pulki>& shelf : ListaPulkiInput) {
        while (shelf->CzyMamTowar()) shelf->UsunPierwszyObiekt();
    }
    PokazCzegoPotrzebujesz();
}

// With no shelves at all this is true, as all_of is for an empty range.
bool WsadZlozony::CzyPelnyWsad() const { return std::ranges::all_of(ListaPulkiInput, &Pulki::CzyMamTowar); }

void WsadZlozony::PokazCzegoPotrzebujesz() {
    for (const Ref<Pulki>& shelf : ListaPulkiInput) {
        const bool open = waits && !shelf->CzyMamTowar();
        shelf->Zablokowany = !open;
        const Ref<Object> marks = shelf->StartingPoint;
        marks->SetActive(open);
        if (Ref<ShelfIconSpawner> wish = marks->Get<ShelfIconSpawner>(); wish && open) wish->SpawnIcons(1, shelf->CoPrzyjmujeNaPulke);
    }
}

void WsadZlozony::OnTakeFromInputEventFunction() {
    // The shelf is locked before the event goes out, as listeners may empty or reopen the shelves
    // in turn.
    PokazCzegoPotrzebujesz();
    if (CzyPelnyWsad()) NaPelnyWsadEvent.Raise();
}

void WsadZlozony::UsunTenObiektGdyWPrieview() { Destroy(Ref<Component>(this)); }
