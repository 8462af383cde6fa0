#pragma once

#include "engine/object/Value.h"

// What a hit takes. Authored as one number, or as two: on a computer, where the captain has three times as many hearts, and on a phone.
class DeviceDamage {
public:
    DeviceDamage(int damage) : computer(damage), phone(damage) {}   // NOLINT: meant to convert
    operator int() const;                                           // NOLINT: on this device
    int OnComputer() const { return computer; }

    static const ValueType& OwnValue();

private:
    friend class DeviceDamageValue;
    int computer, phone;
};
