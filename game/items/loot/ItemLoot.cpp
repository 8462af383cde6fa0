/*
 * Hands a piece of loot to whoever collects it: into his hands through the resource emitter, or
 * onto a tow line as the object itself. Once collectionCommitted is set, further calls of Collect
 * do nothing until OnEnable or a fall from the line clears it. After either way the piece leaves
 * the list of things to collect and OnZebranyT is raised.
 */
#include "game/items/loot/ItemLoot.h"

#include <algorithm>

#include "engine/data/Guid.h"
#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "game/common/AudioEvent_.h"
#include "game/common/MyFunction.h"
#include "game/hints/PointerManager.h"
#include "game/items/loot/ZasobyEmiter.h"
#include "game/planet/visit/Place_Manager.h"
#include "game/progress/PlanetResourceAchievements.h"

DESCRIBE(ItemLoot, CoDajeSet, MyFunctionSet, SposobPrzenoszeniaSet, GdySwojaPlanetaNioseWRekach, CzyPrzyciagalnye, CzyMogaGoZbieracPomocincyT, OnCollectSound,
         OnZebranyT)
DESCRIBE_ENUM(SposobPrzenoszenia, Niewidoczny, Lina, Reka)

void ItemLoot::OnEnable() {
    collectionCommitted = false;
    // Loot from the pool comes back to life here, so each appearance gets a new id and can count
    // anew.
    achievementCollectionId = Guid::New();
}

static bool OnOwnPlanet() { return Place_Manager::instance && Place_Manager::instance->CzyJestemSwojaPlaneta; }

::SposobPrzenoszenia ItemLoot::SposobPrzenoszenia() const {
    return GdySwojaPlanetaNioseWRekach && OnOwnPlanet() ? ::SposobPrzenoszenia::Reka : SposobPrzenoszeniaSet;
}

bool ItemLoot::Przyciagalny() const { return CzyPrzyciagalnye && !(GdySwojaPlanetaNioseWRekach && OnOwnPlanet()); }

void ItemLoot::Collect(Ref<Object> collector) {
    if (collectionCommitted || !collector) return;
    // Made before the branches, because Usun may give the object back to the pool. The emitter
    // receives it in one case; the line case calls it here with 1.
    const std::function<void(int)> counts = PlanetResourceAchievements::CaptureCollection(*object, CoDajeSet, achievementCollectionId);
    if (SposobPrzenoszenia() == ::SposobPrzenoszenia::Reka) {
        collectionCommitted = true;
        ZasobyEmiter::instance->SpamujZasony(object->Position(), CoDajeSet, collector, ::SposobPrzenoszenia::Reka, 1, 0.1f, true, {0, 1}, counts);
        Usun();
    } else if (SposobPrzenoszenia() == ::SposobPrzenoszenia::Lina) {
        Ref<ITakeZasobyNaLinie> line = collector->Get<ITakeZasobyNaLinie>();
        // Returns before the flag is set: a collector without a line leaves the piece for others.
        if (!line) return;
        collectionCommitted = true;
        if (PointerManager::instance) PointerManager::instance->RemovePointer(object);
        OnZlapanyNaLine.Raise();
        line->Take(object, CoDajeSet);
        counts(1);
    }
    if (OnCollectSound) OnCollectSound->Play(3, 1);
    std::erase(MyFunctionSet->ObiektyDoZebrania, Ref<Object>(object));
    OnZebranyT.Raise();
}

void ItemLoot::Usun() {
    if (Pools::Of(object)) GiveBackOrDestroy(object);
    else object->SetActive(false);
}
