#include <algorithm>
#include <map>

#include "engine/Engine.h"
#include "engine/object/Describe.h"
#include "engine/time/Time.h"
#include "game/combat/damage/DeathEffectManager.h"
#include "game/combat/damage/DeviceDamage.h"
#include "game/common/MyFunction.h"
#include "game/enemies/minds/Conventions.h"

// Until when each of those lasts that were taken, by what they are for.
static std::map<std::string, std::vector<float>> taken;
static const EngineHook clear(Engine::Moment::ClearState, [] { taken.clear(); });

// Enemies strike one after the other, so that he can dodge each of them. It fails while so many are at it.
class TakesTurn : public TreeCondition {
public:
    std::string For;
    int atOnce = 1;
    TreeValue<float> lasts = 1.0f;   // s; 0: it only asks
    TaskStatus OnUpdate() override {
        std::vector<float>& turns = taken[For];
        std::erase_if(turns, [](float end) { return end <= Time::Now(); });
        if (static_cast<int>(turns.size()) >= atOnce) return TaskStatus::Failure;
        turns.push_back(Time::Now() + lasts);
        return TaskStatus::Success;
    }
};

// Something is about to blow up beside him: whoever strikes hard waits until that is over, or two signs leave him no way out.
class TakesHeavyTurn : public Component {
public:
    float lasts = 1.2f;              // s
    void OnEnable() {
        constexpr float Near = 6;
        const Ref<Object>& him = MyFunction::Shared()->Player;
        if (!him || Distance(him->Position().XY(), object->Position().XY()) >= Near) return;
        for (const char* turns : {"HeavyBlows", "Blasts"}) taken[turns].push_back(Time::Now() + lasts);
    }
};

// Another one has just hit him hard: who is small lets him get away first.
class HeReels : public TreeCondition {
public:
    DeviceDamage heavy = 6;          // hearts
    TreeValue<float> lasts = 1.0f;   // s
    TaskStatus OnUpdate() override {
        const Ref<Object>& him = MyFunction::Shared()->Player;
        const Ref<DeathEffectManager> body = him ? him->Get<DeathEffectManager>() : nullptr;
        return body && body->lastHit >= heavy && Time::Now() < body->hitAt + lasts ? TaskStatus::Success : TaskStatus::Running;
    }
};

DESCRIBE(TakesHeavyTurn, lasts)
DESCRIBE_FROM(HeReels, TreeTask, heavy, lasts)
DESCRIBE_FROM(TakesTurn, TreeTask, For, atOnce, lasts)
