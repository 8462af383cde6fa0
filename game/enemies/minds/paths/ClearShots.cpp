#include <algorithm>
#include <cmath>

#include "engine/object/Describe.h"
#include "game/common/MyFunction.h"
#include "game/enemies/minds/paths/PathTask.h"
#include "game/enemies/steering/KeepsApart.h"

// Who shoots hard does it from where he sees that coming: some way off, with no ground between them.

static bool IsClear(Vector2 from, Vector2 him, LayerMask ground) { return !Physics::Line(from, him, ContactFilter(ground, false)); }

class HasAClearShot : public TreeCondition {
public:
    Shared_Vector3Var PlayerPoz;
    TreeValue<float> Least = 4.5f;             // units from him
    Shared_LayerMask Ground;
    Shared_Object Muzzle;                      // that aims at him; none: not yet
    TaskStatus OnUpdate() override {
        const Vector2 him = PlayerPoz->position.XY(), here = Position().XY();
        const Ref<Object> muzzle = Muzzle.Get();
        const bool clear = muzzle ? !Minds::Look(*muzzle, Distance(muzzle->Position().XY(), him), Ground) : IsClear(here, him, Ground);
        return clear && Distance(here, him) >= Least ? TaskStatus::Success : TaskStatus::Failure;
    }
};

// Backs off to such a place, where no other flier is. It runs until it is there.
class FindsAClearShot : public PathTask {
public:
    Shared_Vector3Var PlayerPoz;
    TreeValue<float> Least = 4.5f;
    Shared_LayerMask Ground;

    TaskStatus OnUpdate() override {
        constexpr float Reserve = 0.4f, Often = 0.4f;   // units: he may come nearer meanwhile; s
        const Vector2 him = PlayerPoz->position.XY(), here = Position().XY();
        if (Distance(here, him) >= Least + Reserve && Room(here) >= Apart && IsClear(here, him, Ground)) return TaskStatus::Success;
        if (Due(Often)) GoTo(Vector3(Best(here, him)));
        return TaskStatus::Running;
    }

private:
    static constexpr float Apart = 1.8f;       // units from the next flier

    float Room(Vector2 place) const {
        float least = 2 * Apart;
        for (const Ref<Object>& one : MyFunction::Shared()->EnemyList) {
            const Ref<KeepsApart> other = one && one != object && one->Active() ? one->Get<KeepsApart>() : nullptr;
            if (other && other->flies) least = std::min(least, Distance(one->Position().XY(), place));
        }
        return least;
    }
    // Rather straight back than round him.
    Vector2 Best(Vector2 here, Vector2 him) const {
        constexpr float Body = 0.9f;
        const float angle = AngleOf(here - him);
        float most = -Infinity;
        Vector2 best = here;
        for (int turn = -165; turn <= 180; turn += 15) {
            const Vector2 place = him + Direction(angle + static_cast<float>(turn)) * (Least + 1);
            const float worth = Room(place) - std::fabs(static_cast<float>(turn)) / 40;
            if (worth <= most || !MyFunction::Shared()->CzyWKamerze(Vector3(place)) || Physics::OverlapCircle(place, Body, ContactFilter(Ground, false))) continue;
            if (IsClear(place, him, Ground)) most = worth, best = place;
        }
        return best;
    }
};

DESCRIBE_FROM(HasAClearShot, TreeTask, PlayerPoz, Least, Ground, Muzzle)
DESCRIBE_FROM(FindsAClearShot, TreeTask, PlayerPoz, Least, Ground)
