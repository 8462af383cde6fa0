#pragma once

#include "engine/object/AuthoredEvent.h"
#include "engine/object/Object.h"
#include "game/common/goods/Zasoby.h"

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

// Beside ICollect: tells whether the captain takes it in passing, or has to do so himself.
class IPlayerAutoCollectPolicy {
public:
    virtual ~IPlayerAutoCollectPolicy() = default;
    virtual bool CzyGraczMozeZbieracAutomatycznie() const = 0;
};

// Whoever resources can fly to (ZasobyEmiter). Each unit is announced when it sets off, and arrives once.
class ITakeZasoby {
public:
    virtual ~ITakeZasoby() = default;
    virtual void WysylamZasoby(int ilosc, Zasoby::ItemType typ) = 0;   // so many are on their way
    virtual void TakeZasoby(int ilosc, Zasoby::ItemType typ, ::SposobPrzenoszenia sposobPrzenoszenia) = 0;   // and here they are
};

// Whoever tows things behind him.
class ITakeZasobyNaLinie {
public:
    virtual ~ITakeZasobyNaLinie() = default;
    virtual void Take(Ref<Object> ObiektDoCiagniecia, Zasoby::ItemType typ) = 0;
};
