/*
 * Measures the tank around a delivery: the observer notes the fuel level when it is called, and
 * the function it returns reports that level together with the new one.
 */
#include "game/progress/PlayerFuelDelivery.h"

#include "engine/object/Object.h"
#include "game/common/GameplayMilestones.h"
#include "game/common/MyFunction.h"
#include "game/ship/stores/StatekPaliwo.h"

ZasobyEmiter::Observer PlayerFuelDelivery::Observe(const Ref<Object>& carrier, const Ref<Object>& destination) {
    Ref<StatekPaliwo> tank = StatekPaliwo::instance;
    if (!tank || !tank->InputPulki || carrier != MyFunction::Shared()->Player || destination != tank->InputPulki->object) return {};
    return [tank]() -> std::function<void()> {
        // The tank may vanish before or during the flight, so it is tested at both moments.
        if (!tank) return {};
        return [tank, before = tank->ObecnyStanPaliwa] {
            if (tank) GameplayMilestones::Report(MilestoneKind::FuelAdded, tank, "", before, tank->ObecnyStanPaliwa, tank->PojemnoscBaku);
        };
    };
}
