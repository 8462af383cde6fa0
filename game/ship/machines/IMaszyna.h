#pragma once

#include "engine/object/Ref.h"
#include "game/common/goods/Zasoby.h"

class Pulki;

// A machine with shelves, as others see it.
class IMaszyna {
public:
    virtual ~IMaszyna() = default;
    virtual Ref<Pulki> InpuShelf() const = 0;    // none: it needs nothing
    virtual Ref<Pulki> OutputShel() const = 0;   // where its products lie
};

// Something that lacks items.
class I_IlePotrzebuje {
public:
    virtual int IlePotrzebujeT() const = 0;               // so many
    virtual Zasoby::ItemType ZasobyInfo() const = 0;      // of this type

protected:
    ~I_IlePotrzebuje() = default;
};
