#include "game/progress/tutorials/TutorialHelp.h"

#include "game/save/MyFunction.h"
#include "game/ship/stores/Pulki.h"
#include "game/ship/stores/ShelfHooks.h"

bool UnlockShelf(Zasoby::ItemType type) {
    for (const Ref<OnEnablAddMagazineShelf>& storage : MyFunction::Shared()->ObiektyMagazynShelfs) {
        const Ref<Pulki> shelf = storage ? storage->PulkaSkrypt : nullptr;
        if (!shelf || !shelf->MagazynNaStatku || !shelf->CzyAkceptujeZasob(type)) continue;
        shelf->RoletIsUnlockedEvent.Raise(true);
        shelf->Zablokowany = false;
        return true;
    }
    return false;
}
