/*
 * Picks the one topic a crew member has, from the alarms aboard and his own condition. Fire
 * outranks everything, then exhaustion, hunger and morale.
 */
#include "game/crew/talk/CrewConversationNeeds.h"

#include <algorithm>

#include "game/crew/roster/ZalogaManager.h"
#include "game/save/records/ZalogantData.h"
#include "game/ship/events/ShipEventGameplayBridge.h"
#include "game/ship/events/ShipEventManager.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/ship/rooms/Sypialnia.h"

bool CrewConversationNeeds::HasUrgentEvent() {
    const Ref<ShipEventManager>& events = ShipEventManager::Instance;
    return events && std::ranges::any_of(events->ActiveEvents(), [](const ShipEventManager::Held& one) { return one->IsUrgent; });
}

bool CrewConversationNeeds::HasFireAlarm() {
    const Ref<ShipEventManager>& events = ShipEventManager::Instance;
    return events && events->TryGetEvent(ShipEventGameplayBridge::FireEventId);
}

CrewConversationTopic CrewConversationNeeds::Select(const ZalogantData& data, const Ref<Object>& crew) {
    using enum CrewConversationTopic;
    constexpr float Tires = 15, Hungers = 80, Sad = 30, Glad = 60;
    if (HasFireAlarm()) return Fire;
    // Morale from 30 up to 60 gives no topic. Hunger goes before morale: energy 50, hunger 85 and
    // morale 20 make Hungry.
    if (data.Energia > Tires) return data.Glod >= Hungers ? Hungry : data.Morale < Sad ? LowMorale : data.Morale >= Glad ? Content : None;
    const Ref<ZalogaManager>& manager = ZalogaManager::instance;
    if (!manager || !manager->SO_ShipRooms) return Tired;
    // A bed he sleeps in himself counts as usable; without a manager or rooms to search, he is
    // simply Tired.
    auto usable = [&crew](const Ref<Sypialnia>& bed) { return bed && bed->ActiveAndEnabled() && bed->PozycjaLozka && (!bed->KtoTutajSpi || bed->KtoTutajSpi == crew); };
    return std::ranges::any_of(manager->SO_ShipRooms->ListaSypialni, usable) ? Tired : NoBed;
}
