/*
 * Turns an authored damage into one number for the device at hand, and tells the value system how
 * to copy, write and read it. Write and Read mirror each other, with the computer's number first.
 */
#include "game/combat/damage/DeviceDamage.h"

#include <array>

#include "engine/Engine.h"

DeviceDamage::operator int() const { return Engine::IsPhone() ? phone : computer; }

class DeviceDamageValue : public ValueType {
public:
    DeviceDamageValue() : ValueType(typeid(DeviceDamage), sizeof(DeviceDamage), true) {}
    void Copy(void* to, const void* from) const override { *static_cast<DeviceDamage*>(to) = *static_cast<const DeviceDamage*>(from); }
    void Write(JsonWriter& to, const void* value) const override {
        const auto& damage = *static_cast<const DeviceDamage*>(value);
        // Equal numbers are written as one, so 2 and 2 give 2, while 3 and 1 give [3,1].
        if (damage.computer == damage.phone) return to.Value(damage.computer);
        to.StartArray();
        to.Value(damage.computer);
        to.Value(damage.phone);
        to.EndArray();
    }
    void Read(const Json& from, void* value, Reading& reading) const override {
        auto& damage = *static_cast<DeviceDamage*>(value);
        if (!from.IsArray()) {
            // Converts through the constructor, which sets both devices.
            damage = from.AsInt();
            return;
        }
        std::array<int, 2> both{};
        ValueTypeOf<std::array<int, 2>>().Read(from, &both, reading);
        damage.computer = both[0];
        damage.phone = both[1];
    }
};

const ValueType& DeviceDamage::OwnValue() {
    // Built on the first call and kept, so the reference stays valid.
    static const DeviceDamageValue type;
    return type;
}
