#pragma once

#include "engine/object/Value.h"

// What a hit takes. Authored as one number, or as two: in the first three zones, and later.
class ZoneDamage {
public:
    ZoneDamage(int damage) : first(damage), later(damage) {}   // NOLINT: meant to convert
    operator int() const;                                      // NOLINT: in the present zone

    static const ValueType& OwnValue();

private:
    friend class ZoneDamageValue;
    int first, later;
};
