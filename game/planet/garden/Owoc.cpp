/*
 * Picking a fruit sends its yield to the collector, raises both events, hides the fruit and tells
 * the plant.
 */
#include "game/planet/garden/Owoc.h"

#include "engine/object/Describe.h"
#include "game/common/AudioEvent_.h"
#include "game/items/loot/ZasobyEmiter.h"

DESCRIBE(Owoc, CoDajeT, IleDaje, Roslina, ZebranySound, WymagaRecznegoZebraniaPrzezGracza, OnZebranyT)

void Owoc::Collect(const Ref<Object>& collector, const std::function<void(int)>& onComplete) {
    const Vector3 at = object->Position();
    if (ZebranySound) ZebranySound->PlayInPoz(at, 1, 1);
    if (IleDaje > 0 && ZasobyEmiter::instance) ZasobyEmiter::instance->SpamujZasony(at, CoDajeT, collector, ::SposobPrzenoszenia::Reka, IleDaje, 0.1f, true, {0, 1}, onComplete);
    OnZebranyT.Raise();
    CollectedRuntime.Raise(this);
    // Hidden before the plant hears of it: the last pick may make the plant ripe again at once and
    // show this fruit, which a later hiding would undo.
    object->SetActive(false);
    if (const Ref<OwocZebrany> plant = Roslina ? Roslina->Get<OwocZebrany>() : nullptr) plant->Zebrany();
}
