#pragma once

#include "engine/object/Ref.h"

class Pulki;

// A machine with shelves, as others see it.
class IMaszyna {
public:
    virtual ~IMaszyna() = default;
    virtual Ref<Pulki> InpuShelf() const = 0;    // none: it needs nothing
    virtual Ref<Pulki> OutputShel() const = 0;   // where its products lie
};
