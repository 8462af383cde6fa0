#pragma once

#include "engine/object/Object.h"

struct ZalogantData;

enum class CrewConversationTopic : int { None, Hungry, Tired, NoBed, LowMorale, Content, Fire };

// What somebody of the crew has to say.
class CrewConversationNeeds {
public:
    static bool HasUrgentEvent();   // aboard; nobody chats then
    static bool HasFireAlarm();     // everybody tells of it
    static CrewConversationTopic Select(const ZalogantData& data, const Ref<Object>& crew);
};
