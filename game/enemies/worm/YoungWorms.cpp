#include <algorithm>
#include <cmath>
#include <utility>
#include <vector>

#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/time/Time.h"
#include "game/combat/waves/WaveBossSpamer.h"
#include "game/enemies/minds/Conventions.h"
#include "game/enemies/worm/SegmentedWorm2D.h"
#include "game/planet/terrain/TilemapControl.h"

// A worm doesn't swim at him for a while, but in circles round a place of its own, away from those of the others. On its way
// there it goes round him: nobody could see himself, or whose maw glows, under several worms.
class SwimsInCircles : public TreeAction {
public:
    Shared_Object Lure;   // it follows this meanwhile

    void OnStart() override {
        worm = object->GetAbove<SegmentedWorm2D>(true);
        prey = FindObjectWithTag("Player");
        if (!prey) return;
        began = Time::Now();
        middle = worm->object->Position().XY();
        Settle();
        all.push_back(this);
        Lure->SetActive(true);
        worm->SetTarget(Lure);
    }
    void OnPhysicsStep() override {
        constexpr float Nearest = 5.5f, Ahead = 3;   // farther than it bites: it would snap at it, and then have to wait
        if (!prey) return;
        const Vector2 here = worm->object->Position().XY(), him = prey->Position().XY(), from = middle - him;
        const Vector2 inwards = him + from.Normalized() * std::max(from.Length(), Nearest) - here;   // he may have come near
        const float aside = std::asin(Wide / std::max(Wide, inwards.Length())) * RadToDeg;
        Lure->SetPosition(here + Direction(RoundRocks(RoundHim(AngleOf(inwards) + aside))) * Ahead);
    }
    void OnEnd() override {
        std::erase(all, this);
        if (Lure.Get()) Lure->SetActive(false);
    }

protected:
    struct Place {
        Vector2 at;
        float worth = 0;
    };

    virtual void Settle() = 0;   // chooses its place

    // 1: no other worm is in the way there, 0: one has it.
    float Room(Vector2 place) const {
        constexpr float TwoCoils = 5.5f;
        float room = TwoCoils;
        for (const SwimsInCircles* other : all) {
            if (other != this) room = std::min(room, Distance(place, other->middle));
        }
        return room / TwoCoils;
    }
    // The best of those that lie in all directions, if there is a good one.
    template <class Judge>
    Vector2 Best(Judge judge) const {
        constexpr int Ways = 12;
        Place best{middle};
        for (int i = 0; i < Ways; ++i) {
            Place one = judge(Direction(360.0f / Ways * static_cast<float>(i)));
            one.worth *= std::pow(Room(one.at), 2.0f);
            if (one.worth > best.worth) best = one;
        }
        return best.at;
    }

    Ref<SegmentedWorm2D> worm;
    Ref<Object> prey;
    Vector2 middle;
    float began = 0;

private:
    // The shorter way round, unless the ground is there and not on the other side. It keeps to one until it is past him.
    float RoundHim(float way) {
        constexpr float Outwards = 125, Feels = 1.5f;
        const Vector2 here = worm->object->Position().XY(), him = prey->Position().XY() - here;
        const float away = him.Length(), straight = AngleOf(him), off = DeltaAngle(straight, way);
        const float least = away > Berth ? std::asin(Berth / away) * RadToDeg : Outwards;
        if (std::fabs(off) >= least) {
            turn = 0;
            return way;
        }
        if (turn == 0) turn = std::copysign(1.0f, off);
        const ContactFilter ground(worm->obstacleMask, false);
        const auto barred = [&](float one) { return Physics::OverlapCircle(here + Direction(straight + one * least) * Feels, worm->headRadius / 2, ground); };
        if (barred(turn) && !barred(-turn)) turn = -turn;
        return straight + turn * least;
    }

    // The nearest way that nothing bars but earth: it can't gnaw through the rest, and would stop there for good.
    float RoundRocks(float way) const {
        constexpr float Feels = 0.8f;
        const ContactFilter ground(worm->obstacleMask, false);
        for (float aside : {0.0f, 30.0f, -30.0f, 60.0f, -60.0f, 90.0f, -90.0f, 120.0f, -120.0f}) {
            const RayHit rock = Physics::CircleCast(worm->object->Position().XY(), worm->headRadius, Direction(way + aside), Feels, ground);
            const bool leaves = rock && rock.distance <= 0 && Dot(Direction(way + aside), rock.normal) > -0.05f;   // it touches it already
            if (!rock || leaves || rock.collider->object->GetAbove<TilemapControl>()) return way + aside;
        }
        return way;
    }

    static constexpr float Wide = 1.3f, Berth = 3.8f;   // of its circles; between him and them
    float turn = 0;                                  // 1: to the left round him, -1: to the right
    static inline std::vector<const SwimsInCircles*> all;
};

// Each comes for him from another side, and circles there. `Ready`: it is near enough to strike, yet so far that he sees it coming.
class ComesFromASide : public SwimsInCircles {
public:
    TreeValue<float> Near = 6.5f;
    TreeValue<bool> Ready = false;

    TaskStatus OnUpdate() override {
        constexpr float Pause = 2;   // s
        Ready = false;
        if (!prey) OnStart();        // he was away
        if (!prey) return TaskStatus::Running;
        if (Time::Now() > began + Pause) Settle();   // he has moved on, or something bars its way
        middle = prey->Position().XY() + side;
        const float away = Distance(prey->Position(), Position()), nearest = Near - 1.5f;
        Ready = away < Near && away > nearest;
        return TaskStatus::Running;
    }
    void OnEnd() override {
        SwimsInCircles::OnEnd();
        if (worm) worm->SetTarget(prey);
    }

private:
    void Settle() override {
        const ContactFilter ground(worm->obstacleMask, false);
        const Vector2 him = prey->Position().XY(), straight = (worm->object->Position().XY() - him).Normalized();
        const float beside = Near - 1;
        began = Time::Now();
        middle = him;
        side = Best([&](Vector2 way) {
            const RayHit wall = Physics::CircleCast(him, worm->headRadius, way, beside, ground);
            const float open = !wall ? 1 : wall.collider->object->GetAbove<TilemapControl>() ? 0.5f : 0;   // it gnaws through earth alone
            return Place{him + way * beside, open * (2 + Dot(way, straight))};
        }) - him;
    }
    Vector2 side;
};

// Only so many are about him at once; the others wait until one of them is dead, or far behind him. A fountain's boss has him to itself.
class IsLetNear : public TreeCondition {
public:
    TreeValue<int> Most = 2;

    TaskStatus OnUpdate() override {
        constexpr float Behind = 25;
        const Ref<Object> prey = FindObjectWithTag("Player"), self(object);
        if (!prey) return TaskStatus::Failure;
        const bool boss = WaveBossSpamer::OneFights(prey->Position().XY());
        const auto away = [&](const Ref<Object>& one) { return boss || !one || !one->Active() || Distance(one->Position(), prey->Position()) > Behind; };
        std::erase_if(near, away);
        if (std::ranges::find(near, self) != near.end()) return TaskStatus::Success;
        if (away(self) || static_cast<int>(near.size()) >= Most) return TaskStatus::Failure;
        near.push_back(self);
        return TaskStatus::Success;
    }

private:
    static inline std::vector<Ref<Object>> near;
};

// It keeps its jaws shut unless it is after him, and until then its head may be in the dusk (`OthersStepBack`): so he sees whose bite
// may come.
class OpensItsJaws : public TreeAction {
public:
    TreeValue<Ref<Sprite>> open;

    void OnStart() override {
        head = object->GetAbove<SegmentedWorm2D>(true)->headRenderer;
        shut = std::exchange(head->sprite, open);
        Show(1);
    }
    TaskStatus OnUpdate() override { return TaskStatus::Running; }
    void OnEnd() override {
        if (!head) return;
        head->sprite = shut;
        Show(0);
    }

private:
    void Show(float shown) {
        ShaderValues values = head->Values();
        values.Set("_Shown", shown);
        head->SetValues(values);
    }

    Ref<SpriteRenderer> head;
    Ref<Sprite> shut;
};

// Runs until its head has taken so much since then.
class HadEnough : public TreeCondition {
public:
    TreeValue<int> damage = 4;

    void OnStart() override {
        worm = object->GetAbove<SegmentedWorm2D>(true);
        before = worm->HeadHealth;
    }
    TaskStatus OnUpdate() override { return worm && before - worm->HeadHealth >= damage ? TaskStatus::Success : TaskStatus::Running; }

private:
    Ref<SegmentedWorm2D> worm;
    int before = 0;
};

// Away from him, and it shakes its head.
class Flinches : public TreeAction {
public:
    Shared_Object Lure;   // behind it, now on its left, now on its right
    TreeValue<float> seconds = 0.6f;

    void OnStart() override {
        worm = object->GetAbove<SegmentedWorm2D>(true);
        prey = FindObjectWithTag("Player");
        ends = Time::Now() + seconds;
        Lure->SetActive(true);
        worm->SetTarget(Lure);
    }
    void OnPhysicsStep() override {
        constexpr float Aside = 65, Ahead = 3, Quick = 40;
        if (!prey) return;
        const Vector2 here = worm->object->Position().XY();
        const float side = std::copysign(Aside, std::sin(Time::Now() * Quick));
        Lure->SetPosition(here + Direction(AngleOf(here - prey->Position().XY()) + side) * Ahead);
    }
    TaskStatus OnUpdate() override { return Time::Now() < ends ? TaskStatus::Running : TaskStatus::Success; }

private:
    Ref<SegmentedWorm2D> worm;
    Ref<Object> prey;
    float ends = 0;
};

// Straight at him. At the last moment it no longer follows: who steps aside then, in a tunnel, too, sees it shoot past.
class SnapsAt : public TreeAction {
public:
    Shared_Object Lure;                // straight ahead, for it to follow
    TreeValue<float> seconds = 2.0f;

    void OnStart() override {
        worm = object->GetAbove<SegmentedWorm2D>(true);
        prey = FindObjectWithTag("Player");
        ends = Time::Now() + seconds;
        ahead = {};
    }
    void OnPhysicsStep() override {
        constexpr float Last = 4, Beyond = 4;
        if (!prey) return;
        const Vector2 here = worm->object->Position().XY(), way = prey->Position().XY() - here;
        if (ahead == Vector2() && way.Length() < Last) ahead = way.Normalized();
        const bool passes = ahead != Vector2() && way.Length() > worm->biteRange;
        Lure->SetActive(passes);
        Lure->SetPosition(here + ahead * Beyond);
        worm->SetTarget(passes ? Lure.Get() : prey);
    }
    TaskStatus OnUpdate() override { return prey && Time::Now() < ends ? TaskStatus::Running : TaskStatus::Success; }
    void OnEnd() override {
        if (Lure.Get()) Lure->SetActive(false);
        if (worm) worm->SetTarget(prey);
    }

private:
    Ref<SegmentedWorm2D> worm;
    Ref<Object> prey;
    Vector2 ahead;
    float ends = 0;
};

// After a bite: a little way off, to where there is room. When its time is over, or when he gets away, it comes for him again. To a boss
// it leaves him at once.
class CoilsUp : public SwimsInCircles {
public:
    TreeValue<float> seconds = 3.0f;

    TaskStatus OnUpdate() override {
        constexpr float TooFar = 9;
        const bool stays = prey && Time::Now() < began + seconds && Distance(prey->Position(), Position()) < TooFar && !WaveBossSpamer::OneFights(prey->Position().XY());
        return stays ? TaskStatus::Running : TaskStatus::Success;
    }

private:
    // As far from him as he still sees it, and rather in the open than in the ground.
    void Settle() override {
        constexpr float Far = 4, Least = 3, Coiled = 1.8f;
        const ContactFilter ground(worm->obstacleMask, false);
        const Vector2 here = middle, him = (prey->Position().XY() - here).Normalized();
        middle = Best([&](Vector2 way) {
            const RayHit wall = Physics::CircleCast(here, worm->headRadius, way, Far, ground);
            const float free = wall ? wall.distance : Far, tight = Physics::OverlapCircle(here + way * free, Coiled, ground) ? 0.5f : 1;
            return Place{here + way * std::max(free, Least), (0.5f + free) * (1 - Dot(way, him)) * tight};
        });
    }
};

// Whether he flies so high above all ground that a young worm can't reach him.
class FliesHigh : public TreeCondition {
public:
    Shared_LayerMask Ground;
    TaskStatus OnUpdate() override {
        constexpr float High = 4.5f;
        const Ref<Object> prey = FindObjectWithTag("Player");
        return prey && !Physics::OverlapCircle(prey->Position().XY(), High, ContactFilter(Ground, false)) ? TaskStatus::Success : TaskStatus::Failure;
    }
};

// It waits in the ground below him until he comes down. Its pit stays where it is until he flies on: always a little deeper, it
// would bore through the whole planet.
class LurksBelow : public SwimsInCircles {
public:
    TaskStatus OnUpdate() override {
        constexpr float FliesOn = 4;
        if (!prey) return TaskStatus::Success;
        if (std::fabs(prey->Position().x - above) > FliesOn) Settle();
        return TaskStatus::Running;
    }

private:
    void Settle() override {
        constexpr float Lowest = 250, Deep = 2.5f;   // from the highest sky to the planet's bottom
        const Vector2 him = prey->Position().XY();
        above = him.x;
        float most = 0;
        for (float aside : {0.0f, -6.0f, 6.0f, -12.0f, 12.0f}) {
            const RayHit ground = Physics::Ray(him + Vector2(aside, 0), {0, -1}, Lowest, ContactFilter(worm->obstacleMask, false));
            const Vector2 pit = ground.point - Vector2(0, Deep);
            const float room = ground ? Room(pit) : 0;
            if (room <= most) continue;
            most = room;
            middle = pit;
        }
    }
    float above = 0;   // where he was then
};

DESCRIBE_FROM(ComesFromASide, TreeTask, Lure, Near, Ready)
DESCRIBE_FROM(IsLetNear, TreeTask, Most)
DESCRIBE_FROM(OpensItsJaws, TreeTask, open)
DESCRIBE_FROM(HadEnough, TreeTask, damage)
DESCRIBE_FROM(Flinches, TreeTask, Lure, seconds)
DESCRIBE_FROM(SnapsAt, TreeTask, Lure, seconds)
DESCRIBE_FROM(CoilsUp, TreeTask, Lure, seconds)
DESCRIBE_FROM(FliesHigh, TreeTask, Ground)
DESCRIBE_FROM(LurksBelow, TreeTask, Lure)
