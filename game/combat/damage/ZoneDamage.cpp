/*
 * Turns a damage authored as one number or two into the one that counts at the present level, and
 * reads and writes it in either form.
 */
#include "game/combat/damage/ZoneDamage.h"

#include <array>

#include "game/save/DataCr.h"

ZoneDamage::operator int() const {
    constexpr int LastOfTheFirst = 3;
    // Levels up to 3 take the first number, 4 and above the later one. Before there is saved data
    // the first one counts.
    return DataCr::instance && DataCr::instance->InstDataKlas->Level > LastOfTheFirst ? later : first;
}

class ZoneDamageValue : public ValueType {
public:
    ZoneDamageValue() : ValueType(typeid(ZoneDamage), sizeof(ZoneDamage), true) {}
    void Copy(void* to, const void* from) const override { *static_cast<ZoneDamage*>(to) = *static_cast<const ZoneDamage*>(from); }
    void Write(JsonWriter& to, const void* value) const override {
        const auto& damage = *static_cast<const ZoneDamage*>(value);
        // Equal numbers shrink to a single one, which Read spreads over both again: 5 and 5 become
        // 5.
        if (damage.first == damage.later) return to.Value(damage.first);
        to.StartArray();
        to.Value(damage.first);
        to.Value(damage.later);
        to.EndArray();
    }
    void Read(const Json& from, void* value, Reading& reading) const override {
        auto& damage = *static_cast<ZoneDamage*>(value);
        if (!from.IsArray()) {
            damage = from.AsInt();
            return;
        }
        std::array<int, 2> both{};
        ValueTypeOf<std::array<int, 2>>().Read(from, &both, reading);
        damage.first = both[0];
        damage.later = both[1];
    }
};

const ValueType& ZoneDamage::OwnValue() {
    static const ZoneDamageValue type;
    return type;
}
