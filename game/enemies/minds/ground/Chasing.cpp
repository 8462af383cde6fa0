#include "engine/ai/behaviour/BehaviourTree.h"
#include "engine/animation/Animator.h"
#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/time/Time.h"
#include "game/enemies/minds/ground/Walking.h"

// Runs at the captain, jumps over chasms on the way, and holds on to walls for a moment before it leaps off them.
class Scigaj2d : public MovingTask {
public:
    Shared_Vector3Var PlayerPoz;
    Shared_Objects CheckWalls;                   // look along their x axis; the last one decides
    Shared_Object WyrkywaczPrzepasci, GroundChek;   // ahead of the feet, and below them
    Shared_LayerMask Sciany;
    TreeValue<Vector2> ForceJump = Vector2(20, 10);
    float Dystans = 1, GroundDyst = 0.5f, DystansCzyPrzep = 1;

    void OnAwake() override {
        MovingTask::OnAwake();
        if (body) body->SetKind(BodyKind::Dynamic);   // it may have hung on a wall when it went back to its pool
    }
    TaskStatus OnUpdate() override {
        if (Wskoku) return TaskStatus::Running;
        Walk(Speed * static_cast<float>(Kierunek.Get()));
        bool wall = false;
        for (const Ref<Object>& checker : CheckWalls.Get()) wall = checker && Meets(checker, checker->Right().XY(), Dystans, Sciany);
        if (wall) Turn(-Kierunek.Get());
        if (!Meets(WyrkywaczPrzepasci, {0, -1}, DystansCzyPrzep, Sciany) && OnGround()) {
            if (FacesHim(PlayerPoz)) StartRoutine(Jump());
            else Turn(-Kierunek.Get());
        }
        return TaskStatus::Running;
    }

private:
    bool OnGround() const { return Meets(GroundChek, {0, -1}, GroundDyst, Sciany); }
    bool AtWall() const {
        Vector2 here = Position().XY(), ahead(static_cast<float>(Kierunek.Get()), 0);
        ContactFilter walls(Sciany, false);
        return Physics::Ray(here + Vector2(0, 1), ahead, 1, walls) && Physics::Ray(here, ahead, 1, walls);
    }

    Routine Jump() {
        Wskoku = true;
        body->AddImpulse({ForceJump.Get().x * static_cast<float>(Kierunek.Get()), ForceJump.Get().y});
        co_await Seconds(0.1f);
        while (!OnGround()) {
            co_await NextFrame();
            if (!tree->Enabled() || !AtWall()) continue;   // frozen
            if (!NaScianie) StartRoutine(Cling());
            if (!TrzymamSciane) continue;
            body->SetVelocity({});
            body->SetKind(BodyKind::Kinematic);
        }
        if (!FacesHim(PlayerPoz)) Turn(-Kierunek.Get());
        Wskoku = NaScianie = TrzymamSciane = false;
    }

    Routine Cling() {
        NaScianie = TrzymamSciane = true;
        co_await Seconds(0.3f);
        TrzymamSciane = false;
        body->SetKind(BodyKind::Dynamic);
        NaScianie = tree->Enabled();
        if (!NaScianie) co_return;   // frozen
        float side = static_cast<float>(Kierunek.Get());
        bool higher = Position().y < PlayerPoz->position.y - 0.5f;
        if (FacesHim(PlayerPoz)) {
            body->SetVelocity(higher ? Vector2(-5 * side, 15) : Vector2(-10 * side, 0));
            co_await Seconds(0.2f);
            body->SetVelocity(higher ? Vector2(10 * side, 15) : Vector2(5 * side, -10));
        } else {
            body->SetVelocity({-5 * side, 10});
            co_await Seconds(0.2f);
        }
        NaScianie = false;
    }

    bool Wskoku = false, NaScianie = false, TrzymamSciane = false;   // in a jump, at a wall, holding on to it
};

// Shoots along a line that was shown before, and flies on a little.
class Wslizg : public MovingTask {
public:
    TreeValue<Vector3> PozAtak;
    Shared_Object Kwadrat;                       // marks the place; may be none

    void OnStart() override {
        constexpr float Lasts = 0.4f;
        Animate(true);
        if (animator) animator->Play("Dash", -1, 0);
        direction = Minds::Towards(Position(), PozAtak).XY();
        if (Kwadrat.Get()) Kwadrat->SetPosition(PozAtak);
        Turn(-1);
        Tilt(AngleOf(-direction));               // figures look to the left
        until = Time::Now() + Lasts;
    }
    TaskStatus OnUpdate() override { return Time::Now() < until ? TaskStatus::Running : TaskStatus::Success; }
    void OnPhysicsStep() override {
        constexpr float Fast = 30;               // units/s
        body->MoveTo(body->Position() + direction * (Fast * Time::FixedStep()));
    }
    void OnEnd() override {
        Tilt(0);
        if (animator) animator->Play("Spadam", -1, 0);
        if (body) body->SetVelocity(direction * 15);
        Turn(direction.x > 0 ? 1 : -1);
    }

private:
    void Tilt(float angle) {
        if (!Konterner.Get()) return;
        Vector3 angles = Konterner->LocalEulerAngles();
        Konterner->SetLocalEulerAngles({angles.x, angles.y, angle});
    }
    Vector2 direction;
    float until = 0;
};

DESCRIBE_FROM(Scigaj2d, MovingTask, PlayerPoz, CheckWalls, WyrkywaczPrzepasci, GroundChek, Sciany, ForceJump, Dystans, GroundDyst, DystansCzyPrzep)
DESCRIBE_FROM(Wslizg, MovingTask, PozAtak, Kwadrat)
