#include <algorithm>
#include <map>

#include "engine/Engine.h"
#include "engine/object/Describe.h"
#include "engine/time/Time.h"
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

DESCRIBE_FROM(TakesTurn, TreeTask, For, atOnce, lasts)
