#include <algorithm>
#include <array>

#include "engine/animation/Animator.h"
#include "engine/animation/Skeleton.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/render/LineRenderer.h"
#include "engine/time/Time.h"
#include "game/common/MyFunction.h"
#include "game/common/OnLayer.h"
#include "game/enemies/minds/Conventions.h"
#include "game/planet/terrain/Hollow.h"
#include "game/planet/terrain/TilemapControl.h"

// A drilling machine goes through rock as through air. It settles near him, shows the way that it will take, shoots along it, and then
// lies there, too hot to move.

class Drilling : public TreeAction {
public:
    Shared_Object Side;                    // turned to where the drill points; "Look" below it is the figure
    void OnAwake() override {
        body = Get<Body>();
        animator = object->GetBelow<Animator>(true);
    }

protected:
    static constexpr float Half = 0.65f;   // of how wide it drills

    // Turns its drill there, and keeps its head up.
    void Point(Vector2 way) {
        constexpr float Fast = 480, Upright = 0.2f;   // degrees/s
        if (way.Length() < 0.1f) return;
        const Vector2 now = -Side->Right().XY();
        const float angle = MoveTowardsAngle(AngleOf(now), AngleOf(way), Fast * Time::Delta());
        const float ahead = Direction(angle).x;
        const bool right = std::fabs(ahead) > Upright ? ahead > 0 : Side->LocalEulerAngles().y > 90;
        Side->SetLocalEulerAngles({0, right ? 180.0f : 0.0f, right ? -angle : angle - 180});
    }
    // In rock it is hardly seen.
    void Dim(bool on) {
        const Ref<Skeleton> figure = Side->FindChild("Look")->Get<Skeleton>();
        const Color wanted = on ? Color(0.55f, 0.45f, 0.7f, 0.55f) : Color(1, 1, 1, 1);
        figure->color = Lerp(figure->color, wanted, std::min(8 * Time::Delta(), 1.0f));
    }
    // How far he must go at least to be beside its way. He can't: he is shut in.
    static float StepAside(Vector2 him, Vector2 way) {
        constexpr Vector2 Body{0.5f, 1.15f};   // half of him
        const Vector2 across(-way.y, way.x);
        float least = Infinity;
        for (const Vector2 aside : {Vector2(-1, 0), Vector2(1, 0), Vector2(0, 1), Vector2(0, -1)}) {
            const float part = std::fabs(Dot(aside, across));
            if (part < 0.3f) continue;
            const float far = (Half + std::fabs(across.x) * Body.x + std::fabs(across.y) * Body.y) / part;
            const float own = std::fabs(Dot(aside, Body));
            if (far < least && !Physics::Ray(him, aside, far + own, ContactFilter(OnLayer::Walls, false))) least = far;
        }
        return least;
    }
    bool InRock() const { return Physics::OverlapPoint(Position().XY(), ContactFilter(OnLayer::Walls, false)).Alive(); }

    Ref<Body> body;
    Ref<Animator> animator;
};

// To a place from which its way crosses his tunnel, so that he can step aside, and stays there: `Ready`. It ends only when he is high in
// the air, away or dead.
class ComesThroughRock : public Drilling {
public:
    Shared_Vector3Var PlayerPoz;
    Shared_Object Dust;                    // crumbs that show where it is
    TreeValue<bool> Ready;
    TreeValue<float> Speed = 9.0f;

    void OnStart() override {
        way = {};
        choose = 0;
        reached = Time::Now() - Patience;
        outside = came = Time::Now();
        animator->SetBool("Run", true);
    }
    TaskStatus OnUpdate() override {
        constexpr float Seen = 0.3f, Again = 1;   // s
        if (!OutOfReach()) reached = Time::Now();
        const RayHit hull = Physics::Line(Position().XY(), PlayerPoz->position.XY(), ContactFilter(Layers::Mask({"ShipWalls", "RoundHull"})));
        if (hull || Time::Now() > reached + Patience) return TaskStatus::Success;   // no drill gets through a ship
        if (Time::Now() >= choose) {
            choose = Time::Now() + Again;
            Choose();
        }
        const Vector2 here = Position().XY(), him = PlayerPoz->position.XY();
        const bool rock = InRock();
        const bool seen = Minds::View(-0.8f).Contains(here);
        if (!seen) came = Time::Now();
        const float near = std::min(1 + 0.45f * (Time::Now() - came), Nearest);   // he may never stand still: it gets impatient
        if (!seen || way == Vector2() || Distance(here, him + way) > near || StepAside(him, (here - him).Normalized()) > TooFar) outside = Time::Now();
        Ready = Time::Now() > outside + Seen;
        Point(Distance(here, him + way) < 2 ? him - here : body->Velocity());
        Dim(rock);
        Dust->SetActive(rock && body->Velocity().Length() > 1);
        return TaskStatus::Running;
    }
    void OnPhysicsStep() override {
        constexpr float Berth = 5, Brakes = 4;   // it goes round him
        const Vector2 here = body->Position(), him = PlayerPoz->position.XY(), from = here - him;
        const Vector2 to = him + (way == Vector2() ? from.Normalized() * Farthest : way) - here;
        Vector2 wanted = to.Normalized() * (Speed * std::min(to.Length() / Brakes + 0.05f, 1.0f));
        if (from.Length() < Berth && from.Length() < way.Length() - 0.5f) wanted += from.Normalized() * Speed;
        const Ref<Object>& captain = MyFunction::Shared()->Player;
        if (captain && captain->Active()) wanted += ClampLength(captain->Get<Body>()->Velocity(), Speed / 2);   // it keeps up with him
        body->SetVelocity(MoveTowards(body->Velocity(), wanted, 40 * Time::FixedStep()));
    }
    void OnEnd() override {
        if (Dust.Get()) Dust->SetActive(false);
        if (animator) animator->SetBool("Run", false);
    }

private:
    static constexpr float Nearest = 4.5f, Farthest = 8;   // from him
    static constexpr float TooFar = 4;                     // to step aside in time
    static constexpr float Patience = 1.5f;                // s, while he is out of its reach

    bool OutOfReach() const {
        constexpr float High = 6;
        const Ref<Object>& him = MyFunction::Shared()->Player;
        if (!him || !him->Active() || MyFunction::Shared()->PlayerIsDead) return true;
        return !Physics::OverlapCircle(him->Position().XY(), High, ContactFilter(OnLayer::Walls, false));
    }
    void Choose() {
        constexpr int Ways = 16;
        const Vector2 him = PlayerPoz->position.XY(), now = (Position().XY() - him).Normalized(), before = way.Normalized();
        const Rect view = Minds::View(-2.4f);
        float most = -Infinity;
        way = {};
        for (int i = 0; i < Ways; ++i) {
            const Vector2 one = Direction(360.0f / Ways * static_cast<float>(i));
            float far = Farthest;
            while (far >= Nearest && !view.Contains(him + one * far)) far -= 0.5f;
            const float aside = far < Nearest ? Infinity : StepAside(him, one);
            if (aside > TooFar) continue;
            const float rock = Physics::OverlapPoint(him + one * far, ContactFilter(OnLayer::Walls, false)) ? 0.8f : 0;   // out of which it comes best
            const float worth = Dot(one, now) + 0.5f * Dot(one, before) - aside + 0.1f * far + rock;
            if (worth <= most) continue;
            most = worth;
            way = one * far;
        }
    }

    Vector2 way;                           // from him to its place
    float choose = 0, reached = 0;         // when it chooses again; when he was last in its reach
    float came = 0, outside = 0;           // into the picture; when it was last somewhere else than at its place
};

// Cracks along the way that it is about to take, through him and a little farther. It doesn't change any more.
class ShowsItsWay : public Drilling {
public:
    Shared_Vector3Var PlayerPoz;
    Shared_Objects Lines;
    Shared_Object Dust;
    TreeValue<Vector3> End;
    TreeValue<float> Warns;                // s

    void OnStart() override {
        constexpr float Far = 2;
        const Vector2 him = PlayerPoz->position.XY(), way = (him - Position().XY()).Normalized();
        began = Time::Now();
        End = Vector3(him + way * Beyond(him, way));
        Warns = StepAside(him, way) > Far ? 1.5f : 1.0f;   // along a tunnel he must run
        Show(true);
    }
    TaskStatus OnUpdate() override {
        constexpr float Opens = 0.15f;     // s
        const Vector2 here = Position().XY(), end = End.Get().XY();
        for (const Ref<Object>& one : Lines.Get()) {
            const Ref<LineRenderer> line = one->Get<LineRenderer>();
            line->points = {End.Get(), Position()};
            line->look.widthMultiplier = std::min((Time::Now() - began) / Opens, 1.0f);
        }
        Dust->SetPosition(Vector3(here + (end - here) * Random::Range(0.0f, 1.0f)));
        Point(end - here);
        Dim(false);
        return TaskStatus::Running;
    }
    void OnEnd() override { Show(false); }

private:
    void Show(bool on) {
        for (const Ref<Object>& one : Lines.Get()) {
            if (one) one->Get<LineRenderer>()->SetEnabled(on);
        }
        if (!Dust.Get()) return;
        Dust->SetLocalPosition({});
        Dust->SetActive(on);
    }
    // As far as it can break free there: whoever it missed wants to shoot at it.
    static float Beyond(Vector2 him, Vector2 way) {
        constexpr float Farthest = 4.5f, Step = 0.5f;
        float far = 0;
        while (far < Farthest && Opens(him + way * (far + Step))) far += Step;
        return far;
    }
    static bool Opens(Vector2 place) {
        std::array<Ref<Collider>, 8> walls;
        const int count = Physics::OverlapCircle(place, Half, ContactFilter(OnLayer::Walls, false), walls);
        const auto isGround = [](const Ref<Collider>& one) { return one->object->GetAbove<TilemapControl>().Alive(); };
        return std::all_of(walls.begin(), walls.begin() + count, isGround) && Hollow::CanOpen(Vector3(place), Half);
    }
    float began = 0;
};

// Through whatever is in its way. The last part of it stays open.
class ShootsAlong : public Drilling {
public:
    TreeValue<Vector3> End;
    TreeValue<float> Speed = 18.0f;

    void OnStart() override {
        from = body->Position();
        went = 0;
    }
    TaskStatus OnUpdate() override { return went >= Distance(from, End.Get().XY()) ? TaskStatus::Success : TaskStatus::Running; }
    void OnPhysicsStep() override {
        constexpr float Open = 6;
        const Vector2 end = End.Get().XY();
        const float far = Distance(from, end);
        went = std::min(went + Speed * Time::FixedStep(), far);
        const Vector2 next = from + (end - from).Normalized() * went;
        body->MoveTo(next);
        if (far - went < Open) Hollow::OpenAround(Vector3(next), Half);
    }

private:
    Vector2 from;
    float went = 0;
};

// It drops, beside him rather than on his head, and lies on the ground.
class LiesThere : public Drilling {
public:
    Shared_Vector3Var PlayerPoz;
    void OnStart() override {
        constexpr Vector2 Hop{5, 2};       // units/s
        Drop(true);
        body->SetVelocity({Position().x > PlayerPoz->position.x ? Hop.x : -Hop.x, Hop.y});
    }
    void OnEnd() override { Drop(false); }
    TaskStatus OnUpdate() override {
        Point({Side->LocalEulerAngles().y > 90 ? 1.0f : -1.0f, -0.1f});
        return TaskStatus::Running;
    }

private:
    void Drop(bool on) {
        if (!body) return;
        const Ref<Collider> shape = Get<Collider>();
        shape->SetMeets(on ? shape->Meets().bits | OnLayer::Walls.bits : shape->Meets().bits & ~OnLayer::Walls.bits);
        body->gravityScale = on ? 2.0f : 0.0f;
        body->SetVelocity({});
    }
};

// Out of the picture, the shortest way, and it stays there for a while.
class DrillsAway : public Drilling {
public:
    TreeValue<float> seconds = 6.0f;
    void OnStart() override {
        away = 0;
        animator->SetBool("Run", true);
    }
    void OnEnd() override {
        if (animator) animator->SetBool("Run", false);
    }
    TaskStatus OnUpdate() override {
        if (!Minds::View(1).Contains(Position().XY())) away += Time::Delta();
        Point(body->Velocity());
        Dim(InRock());
        return away < seconds ? TaskStatus::Running : TaskStatus::Success;
    }
    void OnPhysicsStep() override {
        constexpr float Beyond = 3, Speed = 9;
        const Rect view = Minds::View(Beyond);
        const Vector2 here = body->Position(), low = here - view.Min(), high = view.Max() - here;
        const float nearest = std::min({low.x, low.y, high.x, high.y});
        const Vector2 out = nearest == low.x ? Vector2(-1, 0) : nearest == high.x ? Vector2(1, 0) : nearest == low.y ? Vector2(0, -1) : Vector2(0, 1);
        body->SetVelocity(MoveTowards(body->Velocity(), nearest > 0 ? out * Speed : Vector2(), 40 * Time::FixedStep()));
    }

private:
    float away = 0;                        // s out of sight
};

DESCRIBE_FROM(Drilling, TreeTask, Side)
DESCRIBE_FROM(ComesThroughRock, Drilling, PlayerPoz, Dust, Ready, Speed)
DESCRIBE_FROM(ShowsItsWay, Drilling, PlayerPoz, Lines, Dust, End, Warns)
DESCRIBE_FROM(ShootsAlong, Drilling, End, Speed)
DESCRIBE_FROM(LiesThere, Drilling, PlayerPoz)
DESCRIBE_FROM(DrillsAway, Drilling, seconds)
