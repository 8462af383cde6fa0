#include <algorithm>
#include <utility>
#include <vector>

#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/time/Time.h"
#include "game/captain/lander/Statek.h"
#include "game/combat/waves/WaveBossSpamer.h"
#include "game/enemies/minds/paths/PathTask.h"
#include "game/enemies/steering/KeepsApart.h"
#include "game/planet/terrain/SpamPozNaPlanecie.h"
#include "game/save/MyFunction.h"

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

// Only so many are close to him at once. Who comes later circles farther off, on his own side, until there is room; so does everybody
// while the captain sits in his lander, and still farther off while he fights a fountain's boss. Then it fails.
class LetsOthersFirst : public PathTask {
public:
    Shared_Vector3Var PlayerPoz;
    int atOnce = 6;

    void OnStart() override {
        waits = WaysOf(agent) && !HasRoom();
        if (!waits) return;
        waiting.emplace_back(object);
        flew = agent->Enabled();
        agent->SetEnabled(true);
    }
    TaskStatus OnUpdate() override {
        if (!waits || HasRoom()) return TaskStatus::Failure;
        const float tooFar = Distance(Position().XY(), PlayerPoz->position.XY()) - Far();
        agent->pace = tooFar > 3 || tooFar < -6 ? 1 : 0.5f;   // a boss wants room soon
        if (Due(0.7f)) Circle();
        return TaskStatus::Running;
    }
    void OnEnd() override {
        std::erase(waiting, Ref<Object>(object));
        if (!std::exchange(waits, false) || !agent) return;
        agent->pace = 1;
        agent->SetEnabled(flew);
    }

private:
    static constexpr float Close = 5;      // world units from him
    float Far() const { return WaveBossSpamer::OneFights(PlayerPoz->position.XY()) ? 15 : 6.5f; }

    // Those who wait go in turn, the nearest first.
    bool HasRoom() const {
        std::erase_if(waiting, [](const Ref<Object>& one) { return !one || !one->Active(); });
        const Vector2 him = PlayerPoz->position.XY();
        const float mine = Distance(Position().XY(), him);
        const auto isBefore = [&](const Ref<Object>& one) {
            if (!one || one == object || !one->Active() || !one->Get<KeepsApart>()) return false;
            return Distance(one->Position().XY(), him) < (std::ranges::find(waiting, one) == waiting.end() ? Close : mine);
        };
        return !Statek::HoldsCaptain() && !WaveBossSpamer::OneFights(him) && std::ranges::count_if(MyFunction::Shared()->EnemyList, isBefore) < atOnce;
    }
    // To where the others leave most room, rather on than back. Many wait in several rings.
    void Circle() {
        constexpr int InRing = 8;
        const Vector2 him = PlayerPoz->position.XY(), here = Position().XY();
        const auto isNearer = [&](const Ref<Object>& one) { return Distance(one->Position().XY(), him) < Distance(here, him); };
        const float radius = Far() + 4 * static_cast<float>(std::ranges::count_if(waiting, isNearer) / InRing);
        const float angle = AngleOf(here - him);
        float most = -Infinity;
        Vector2 best = here;
        for (const float turn : {20.0f, 45.0f, 80.0f, -20.0f, -45.0f, -80.0f}) {
            const Vector2 place = him + Direction(angle + turn * side) * radius;
            if (!LeadsTo(WaysOf(agent), here, place)) continue;
            float room = 3 - std::fabs(turn) / 60 + (turn > 0 ? 0.5f : 0);
            for (const Ref<Object>& one : waiting) {
                if (one != object) room = std::min(room, Distance(one->Get<PathAgent>()->destination.XY(), place));
            }
            if (room > most) most = room, best = place;
        }
        if (Cross(here - him, best - him) * side < 0) side = -side;
        GoTo(Vector3(best));
    }

    static inline std::vector<Ref<Object>> waiting;
    bool waits = false, flew = false;
    float side = 1;                        // which way round
};

DESCRIBE_FROM(HasAWay, TreeTask, PlayerPoz)
DESCRIBE_FROM(IsInThePicture, TreeTask)
DESCRIBE_FROM(LeavesThePicture, PathTask, PlayerPoz, seconds, whenLost)
DESCRIBE_FROM(LetsOthersFirst, TreeTask, PlayerPoz, atOnce)
