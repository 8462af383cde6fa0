#include <algorithm>
#include <utility>
#include <vector>

#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/time/Time.h"
#include "game/captain/lander/Statek.h"
#include "game/combat/waves/WaveBossSpamer.h"
#include "game/common/MyFunction.h"
#include "game/enemies/minds/paths/PathTask.h"
#include "game/planet/terrain/SpamPozNaPlanecie.h"

// Who can't hurt him just now doesn't hang about in the picture of a planet: nobody follows while he sees an enemy. Elsewhere these
// tasks fail.

// Where its ways lead. None: it has no paths, or isn't on a planet.
static const GridGraph* WaysOf(const Ref<PathAgent>& agent) {
    const Ref<Paths> paths = Paths::Active();
    return agent && paths && SpamPozNaPlanecie::instance && !paths->graphs.empty() && paths->graphs[0].Ready() ? &paths->graphs[0] : nullptr;
}

// Right to him, or as near as one gets in a narrow hole.
static bool LeadsTo(const GridGraph* ways, Vector2 from, Vector2 him) {
    const int start = ways ? ways->NearestWalkable(from) : -1;
    return start >= 0 && Distance(ways->PositionOf(ways->NearestWalkable(him, ~0u, ways->Region(start))), him) < 1.3f * ways->nodeSize;
}

class HasAWay : public TreeCondition {
public:
    Shared_Vector3Var PlayerPoz;
    TaskStatus OnUpdate() override { return LeadsTo(WaysOf(Get<PathAgent>()), Position().XY(), PlayerPoz->position.XY()) ? TaskStatus::Success : TaskStatus::Failure; }
};

class IsInThePicture : public TreeCondition {
public:
    TaskStatus OnUpdate() override { return Minds::OnScreen(*object) ? TaskStatus::Success : TaskStatus::Failure; }
};

// Goes behind the edge, each time behind another one, and waits there, longer while no way leads to him. It fails where there is
// nowhere to go.
class LeavesThePicture : public PathTask {
public:
    Shared_Vector3Var PlayerPoz;
    TreeValue<float> seconds = 5.0f;       // out of sight
    bool whenLost = false;                 // only if no way leads to him

    void OnStart() override {
        outside = 0;
        leaves = !(whenLost && Reaches()) && Leave();
        went = leaves;
        if (went) agent->SetEnabled(true);
    }
    TaskStatus OnUpdate() override {
        constexpr float Patience = 5;      // s on one way
        if (Minds::OnScreen(*object)) {
            outside = 0;
            const bool isStuck = Time::Now() > left + Patience;
            if (isStuck) lastEdge = edge;
            if (leaves && (Minds::View(Beyond / 2).Contains(agent->destination.XY()) || isStuck)) leaves = Leave();
        } else {
            outside += Time::Delta();
            lastEdge = edge;               // not before: who is shot at on its way sets out anew, and doesn't turn round
        }
        if (!leaves) return TaskStatus::Failure;
        return outside >= seconds && Reaches() ? TaskStatus::Success : TaskStatus::Running;
    }
    void OnEnd() override {
        if (went && agent) agent->SetEnabled(false);
    }

private:
    static constexpr float Beyond = 3;     // world units from the edge

    bool Reaches() const { return LeadsTo(WaysOf(agent), Position().XY(), PlayerPoz->position.XY()); }
    // To the nearest place out there.
    bool Leave() {
        constexpr float Detour = 12, Farthest = 8;
        const GridGraph* ways = WaysOf(agent);
        const int start = ways && MyFunction::Shared()->WorldCamera() ? ways->NearestWalkable(Position().XY()) : -1;
        if (start < 0) return false;
        const Rect view = Minds::View(Beyond), around = Minds::View(Beyond + Farthest);
        float least = Infinity;
        Vector2 best;
        edge = 0;
        for (int node = 0; node < ways->Count(); ++node) {
            const Vector2 place = ways->PositionOf(node);
            if (view.Contains(place) || !around.Contains(place) || ways->Region(node) != ways->Region(start)) continue;
            const int side = place.x < view.Min().x ? 1 : place.x > view.Max().x ? 2 : place.y < view.Min().y ? 3 : 4;
            const float far = Distance(place, Position().XY()) + (side == lastEdge ? Detour : 0);
            if (far < least) least = far, best = place, edge = side;
        }
        if (!edge) return false;
        left = Time::Now();
        GoTo(Vector3(best));
        return true;
    }

    bool leaves = false, went = false;
    int edge = 0, lastEdge = 0;            // 1 to 4: where it goes, and went before
    float outside = 0, left = 0;           // s; when it set out
};

// Only the nearest few come in on him. Each of the others has a place of its own over him, and so has everybody while the captain sits in
// his lander and, farther off, while he fights a fountain's boss. Then it fails.
class LetsOthersFirst : public PathTask {
public:
    Shared_Vector3Var PlayerPoz;
    int atOnce = 3;

    void OnStart() override {
        waits = WaysOf(agent) && !HasRoom();
        if (!waits) return;
        flew = agent->Enabled();
        agent->SetEnabled(true);
        TakePlace();
    }
    TaskStatus OnUpdate() override {
        constexpr float Pause = 0.5f;   // s
        if (!waits) return TaskStatus::Failure;
        if (!Due(Pause)) return TaskStatus::Running;
        Mine().waited += Pause;
        if (HasRoom()) return TaskStatus::Failure;
        TakePlace();
        return TaskStatus::Running;
    }
    void OnEnd() override {
        if (!std::exchange(waits, false) || !agent) return;
        Mine().place = None;
        agent->SetEnabled(flew);
    }

private:
    static constexpr int Places = 14, None = -1;
    struct Turn {
        Ref<Object> whose;
        float waited = 0;                  // s
        int place = None;
    };

    Turn& Mine() const {
        const auto mine = std::ranges::find(turns, Ref<Object>(object), &Turn::whose);
        return mine == turns.end() ? turns.emplace_back(object) : *mine;
    }
    // Who has waited for long counts as nearer: nobody is kept away for ever by some who can't get at him.
    float Away(const Ref<Object>& one) const {
        constexpr float Nearer = 0.25f;    // units/s
        const auto turn = std::ranges::find(turns, one, &Turn::whose);
        return Distance(one->Position().XY(), PlayerPoz->position.XY()) - (turn == turns.end() ? 0 : turn->waited * Nearer);
    }
    bool HasRoom() const {
        constexpr float There = 5;         // world units from him
        const Vector2 him = PlayerPoz->position.XY();
        std::erase_if(turns, [&](const Turn& one) {
            return !one.whose || !one.whose->Active() || (one.place == None && Distance(one.whose->Position().XY(), him) < There);
        });
        const float mine = Away(Ref<Object>(object));
        const auto isNearer = [&](const Ref<Object>& one) { return one && one->Active() && one->Get<PathAgent>() && Away(one) < mine; };
        return !Statek::HoldsCaptain() && !WaveBossSpamer::OneFights(him) && std::ranges::count_if(MyFunction::Shared()->EnemyList, isNearer) < atOnce;
    }
    // The nearest free one of two half rings, rather its own. Without one it stays where it is; beside him it shares one, rather.
    void TakePlace() {
        constexpr float Apart = 3, Rather = 3, Shared = 100;
        const Vector2 him = PlayerPoz->position.XY(), here = Position().XY();
        const float nearest = WaveBossSpamer::OneFights(him) ? 15 : 10;
        const int before = std::exchange(Mine().place, None);
        int taken = None;
        float least = Distance(here, him) < nearest ? Infinity : Shared;
        Vector2 best = here;
        for (int i = 0; i < Places; ++i) {
            const Vector2 place = him + Direction(180.0f * static_cast<float>(i) / (Places - 1)) * (nearest + (i % 2 ? Apart : 0));
            const bool free = std::ranges::find(turns, i, &Turn::place) == turns.end();
            const float way = Distance(here, place) - (i == before ? Rather : 0) + (free ? 0 : Shared);
            if (way >= least || !LeadsTo(WaysOf(agent), here, place)) continue;
            least = way, best = place, taken = i;
        }
        Mine().place = taken;
        GoTo(Vector3(best));
    }

    static inline std::vector<Turn> turns;   // of who waits, or has waited and isn't there yet
    bool waits = false, flew = false;
};

DESCRIBE_FROM(HasAWay, TreeTask, PlayerPoz)
DESCRIBE_FROM(IsInThePicture, TreeTask)
DESCRIBE_FROM(LeavesThePicture, PathTask, PlayerPoz, seconds, whenLost)
DESCRIBE_FROM(LetsOthersFirst, TreeTask, PlayerPoz, atOnce)
