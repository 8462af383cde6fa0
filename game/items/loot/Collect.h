#pragma once

#include "engine/object/AuthoredEvent.h"
#include "engine/object/Object.h"
#include "game/items/store/Zasoby.h"

// How something that was collected travels: not seen at all, on a tow line, or in the hands.
enum class SposobPrzenoszenia : int { Niewidoczny = 0, Lina = 1, Reka = 2 };

// Whatever can be collected.
class ICollect {
public:
    virtual ~ICollect() = default;
    virtual AuthoredEvent<>& OnZebrany() = 0;
    virtual ::SposobPrzenoszenia SposobPrzenoszenia() const { return ::SposobPrzenoszenia::Niewidoczny; }
    virtual bool Przyciagalny() const { return true; }                  // is pulled to the collector first
    virtual void Collect(Ref<Object> ObjKtoryChceToZebrac) = 0;
    virtual Zasoby::ItemType CoDaje() const { return Zasoby::None; }    // None: it is no resource
    virtual float OdKiedyPrzyciagam() const { return 10; }              // world units
    virtual bool CzyMoogaGoZbieracPomocnicy() const { return false; }   // the crew may take it too
};
