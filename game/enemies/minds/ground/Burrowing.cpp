#include <algorithm>
#include <array>
#include <optional>

#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/render/SkeletonRenderer.h"
#include "engine/time/Time.h"
#include "game/captain/lander/MiniStatek_Obsluga.h"
#include "game/common/MyFunction.h"
#include "game/common/OnLayer.h"
#include "game/enemies/minds/Conventions.h"
#include "game/planet/terrain/SpamPozNaPlanecie.h"
#include "game/planet/terrain/TilemapControl.h"

// On planets, who sees no way to him goes into the ground and comes up in his tunnel.

namespace {

struct WayOut {
    Vector2 ground, up;   // on the surface, and away from it
};

RayHit Ground(Vector2 from, Vector2 way, float distance) {
    const RayHit hit = Physics::Ray(from, way, distance, ContactFilter(OnLayer::Walls, false));
    return hit && hit.collider->object->GetAbove<TilemapControl>() ? hit : RayHit();
}

// In the hollow in which he is: seen by him, but not too near, rather from above, and where none of his companions stands.
std::optional<WayOut> FindWayOut(const Object& own, Vector2 him, float room) {
    constexpr int Ways = 36;
    constexpr float Nearest = 3, Farthest = 6, Apart = 1.6f, Rim = 1;   // units
    const Rect seen = Minds::View(-Rim);
    std::optional<WayOut> best;
    float most = -Infinity;
    for (int i = 0; i < Ways; ++i) {
        const Vector2 way = Direction(360.0f / Ways * static_cast<float>(i));
        const RayHit wall = Ground(him, way, Farthest);
        const Vector2 place = wall.point + wall.normal * room;
        if (!wall || wall.distance < Nearest || Distance(place, him) < Nearest || !seen.Contains(place)) continue;
        if (Physics::OverlapCircle(place, 0.8f * room, ContactFilter(OnLayer::Walls, false))) continue;
        const auto isThere = [&](const Ref<Object>& one) { return one && one->Active() && one.get() != &own && Distance(one->Position().XY(), place) < Apart; };
        if (std::ranges::any_of(MyFunction::Shared()->EnemyList, isThere)) continue;
        float worth = Random::Range(0.0f, 0.8f) - 0.6f * wall.normal.y;
        if (MiniStatek_Obsluga::instance) {
            for (const Ref<Object>& friendly : MiniStatek_Obsluga::instance->PomocnicyZesp) {
                if (friendly && friendly->Active() && Dot(friendly->Position().XY() - him, way) > 0) worth -= isThere(friendly) ? 3.0f : 1.0f;
            }
        }
        if (worth > most) most = worth, best = WayOut{wall.point, wall.normal};
    }
    return best;
}

float RoomFor(const Object& one) {
    const Vector3 half = one.Get<Collider>()->GetBounds().extents;
    return std::max(half.x, half.y) + 0.05f;
}

}

// For so long it has been near him with rock between them, and there is a way out to him.
class HasLostHim : public TreeCondition {
public:
    Shared_Vector3Var PlayerPoz;
    TreeValue<float> seconds = 5.0f;
    TreeValue<float> Beyond = 0.0f;        // units from the picture's edge, as far as it still notices him

    TaskStatus OnUpdate() override {
        constexpr float Every = 0.2f, Again = 2, Otherwise = 1;   // s
        const float passed = Time::Now() - asked;
        if (passed >= Every) {
            asked = Time::Now();
            const bool near = IsNear();
            if (ready) lost = seconds - Again;                   // it wasn't its turn
            if (passed > Otherwise || !HeIsHidden()) lost = 0;   // or it did something else meanwhile
            else if (near) lost += passed;
            ready = near && lost >= seconds && !HeHasEnough() && CanGo();
        }
        return ready ? TaskStatus::Success : TaskStatus::Failure;
    }

private:
    bool IsNear() const { return Minds::View(Beyond).Contains(Position().XY()); }
    bool HeIsHidden() const {
        const Ref<Object>& captain = MyFunction::Shared()->Player;
        if (!SpamPozNaPlanecie::instance || !captain || !captain->Active() || MyFunction::Shared()->PlayerIsDead) return false;
        const Vector2 way = PlayerPoz->position.XY() - Position().XY();
        return Ground(Position().XY(), way, way.Length()).collider.Alive();
    }
    // It comes when it's quiet around him, and not on top of a fight.
    bool HeHasEnough() const {
        constexpr float Around = 7;                              // units
        constexpr int Enough = 3;
        const Vector3 him = PlayerPoz->position;
        const auto isAround = [&](const Ref<Object>& one) { return one && one->Active() && Distance(one->Position(), him) < Around; };
        return std::ranges::count_if(MyFunction::Shared()->EnemyList, isAround) >= Enough;
    }
    // In the middle of a hop it can't.
    bool CanGo() const {
        constexpr float Still = 0.5f;                            // units/s
        const float room = RoomFor(*object);
        const Ref<Body> body = Get<Body>();
        const bool stands = body->gravityScale > 0 ? std::fabs(body->Velocity().y) < Still : Ground(Position().XY(), -object->Up().XY(), 1.3f * room).collider.Alive();
        return stands && FindWayOut(*object, PlayerPoz->position.XY(), room);
    }
    float asked = -10, lost = 0;           // s
    bool ready = false;
};

class Burrowing : public TreeAction {
public:
    Shared_Object Earth;                   // dust, crumbs and drops fly from there

    void OnAwake() override { body = Get<Body>(); }
    void OnStart() override { began = Time::Now(); }

protected:
    void PutEarth(Vector3 place, Vector2 up) {
        Earth->SetPosition(place);
        Earth->SetEulerAngles({0, 0, AngleOf(up)});
    }
    float Since() const { return Time::Now() - began; }
    Ref<Body> body;

private:
    float began = 0;
};

class Sinking : public Burrowing {
public:
    Shared_Object Look;                    // its figure, which shrinks towards its feet
    TreeValue<float> Spreads = 0.0f;       // how much wider it gets: jellies do

    void OnStart() override {
        Burrowing::OnStart();
        size = Look->LocalScale();
    }
    void OnEnd() override {
        if (Look.Get()) Look->SetLocalScale(size);
    }

protected:
    // 0: all of it is in the ground.
    void Rise(float part) {
        const float out = Clamp(part, 0.02f, 1.0f);
        Look->SetLocalScale({size.x * (1 + Spreads * (1 - out)), size.y * out, size.z});
    }

private:
    Vector3 size;
};

// Nobody sees or hits it there. It stays until this is broken off.
class IsInTheGround : public Sinking {
public:
    TreeValue<float> Sinks = 0.5f;         // s
    void OnStart() override {
        Sinking::OnStart();
        PutEarth(Look->Position(), object->Up().XY());
        body->SetVelocity({});
    }
    TaskStatus OnUpdate() override {
        Rise(1 - Since() / Sinks);
        if (Since() >= Sinks) Hide(true);
        return TaskStatus::Running;
    }
    void OnEnd() override {
        Sinking::OnEnd();
        Hide(false);
    }

private:
    void Hide(bool on) {
        if (!body || body->Simulated() != on) return;
        body->SetSimulated(!on);
        body->SetVelocity({});
        Look->Get<SkeletonRenderer>()->SetEnabled(!on);
    }
};

// To where it will come out, as soon as he stays somewhere for a moment. If he is out of its reach by now, it comes out where it went in.
class FollowsUnderground : public Burrowing {
public:
    Shared_Vector3Var PlayerPoz;
    TreeValue<int> Kierunek = 1;
    TreeValue<Vector3> Up;                 // away from the surface there

    void OnStart() override {
        Burrowing::OnStart();
        Up = object->Up();
        stays = Time::Now();
    }
    TaskStatus OnUpdate() override {
        constexpr float Patience = 4, Moment = 0.7f, Near = 1.5f;   // s, s, units
        const Vector2 him = PlayerPoz->position.XY();
        if (Distance(him, there) > Near) there = him, stays = Time::Now();
        if (Time::Now() < stays + Moment && Since() < Patience) return TaskStatus::Running;
        const float room = RoomFor(*object);
        const std::optional<WayOut> way = FindWayOut(*object, him, room);
        if (!way) return Since() < Patience ? TaskStatus::Running : TaskStatus::Success;
        const Vector2 place = way->ground + way->up * room;
        body->SetPosition(place);
        if (body->gravityScale == 0) body->SetAngle(AngleOf(way->up) - 90);   // it crawls on walls, too
        Kierunek = Dot(Rotate(way->up, -90), him - place) > 0 ? 1 : -1;
        PutEarth(Vector3(way->ground), way->up);
        Up = Vector3(way->up);
        return TaskStatus::Success;
    }

private:
    Vector2 there;                         // where he is, and since when
    float stays = 0;
};

// With a small hop. It bites nobody yet.
class BurstsOut : public Sinking {
public:
    TreeValue<Vector3> Up;
    TreeValue<float> Hop = 2.2f, seconds = 0.5f;   // units/s, so that a crawler gets back to its own wall

    void OnStart() override {
        Sinking::OnStart();
        Rise(0);
        body->SetVelocity(Up.Get().XY() * Hop);
    }
    TaskStatus OnUpdate() override {
        constexpr float Fast = 0.15f;      // s
        Rise(Since() / Fast);
        return Since() < seconds ? TaskStatus::Running : TaskStatus::Success;
    }
};

DESCRIBE_FROM(HasLostHim, TreeTask, PlayerPoz, seconds, Beyond)
DESCRIBE_FROM(Burrowing, TreeTask, Earth)
DESCRIBE_FROM(Sinking, Burrowing, Look, Spreads)
DESCRIBE_FROM(IsInTheGround, Sinking, Sinks)
DESCRIBE_FROM(FollowsUnderground, Burrowing, PlayerPoz, Kierunek, Up)
DESCRIBE_FROM(BurstsOut, Sinking, Up, Hop, seconds)
