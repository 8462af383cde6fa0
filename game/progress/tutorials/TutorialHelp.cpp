/*
 * Helps tutorials along: opens a storage shutter, switches on a board and drives the banner.
 * Banner calls do nothing while no MagaerKomunikatow exists.
 */
#include "game/progress/tutorials/TutorialHelp.h"

#include "game/common/MyFunction.h"
#include "game/hints/MagaerKomunikatow.h"
#include "game/ship/attacks/ManagerEventowyNaStatku.h"
#include "game/ship/stores/Pulki.h"
#include "game/ship/stores/ShelfHooks.h"

bool UnlockShelf(Zasoby::ItemType type) {
    for (const Ref<OnEnablAddMagazineShelf>& storage : MyFunction::Shared()->ObiektyMagazynShelfs) {
        // A null entry yields a null shelf, which the next line skips along with shelves not on
        // the ship.
        const Ref<Pulki> shelf = storage ? storage->PulkaSkrypt : nullptr;
        if (!shelf || !shelf->MagazynNaStatku || !shelf->CzyAkceptujeZasob(type)) continue;
        // Only the first match is opened. An already open shelf is raised again and still returns
        // true.
        shelf->RoletIsUnlockedEvent.Raise(true);
        shelf->Zablokowany = false;
        return true;
    }
    return false;
}

void UnlockBoard(const Ref<Object>& board) {
    constexpr int Quiet = 60;   // s
    // An active board returns here, so repeated calls don't postpone the attack again.
    if (board->ActiveSelf()) return;
    board->SetActive(true);
    if (const Ref<ManagerEventowyNaStatku>& attacks = ManagerEventowyNaStatku::instance) attacks->OpoznijAtakPoOdblokowaniuPrzycisku(Quiet);
}

void Say(const char* term) {
    if (MagaerKomunikatow::instance) MagaerKomunikatow::instance->WyswietlTermin(term);
}

void SayNow(const char* term) {
    if (MagaerKomunikatow::instance) MagaerKomunikatow::instance->Schowaj();
    Say(term);
}

void SayNothing() {
    if (MagaerKomunikatow::instance) MagaerKomunikatow::instance->Served();
}
