/*
 * Moves flyers through their physics body: in most tasks the frame update picks a direction or
 * tests arrival, and the physics step then acts on what it left in the members. One task follows
 * searched paths by force, two step the body straight along a direction, one sets its vertical
 * velocity, and one only tilts a figure by a body's velocity. The body is fetched on awaking,
 * before any of this runs. Only LecDoCelu ends by itself; the others keep running until the tree
 * stops them.
 */
#include "engine/ai/Paths.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/time/Time.h"
#include "game/enemies/minds/Conventions.h"

// Flying with the body alone.

class FlyingTask : public TreeAction {
public:
    Shared_Object ObiektZRig;                  // none: the tree's own
    void OnAwake() override { body = (ObiektZRig.Get() ? ObiektZRig.Get().get() : object)->Get<Body>(); }

protected:
    // Only the direction of `way` counts, not its length: the step is speed times the fixed step,
    // however far the goal is.
    void Move(Vector2 way, float speed) { body->MoveTo(body->Position() + way.Normalized() * (speed * Time::FixedStep())); }
    Ref<Body> body;
};

// To the captain, along paths that it looks for each second.
class Fly2d : public FlyingTask {
public:
    Shared_Vector3Var PlayerPoz;
    float nextWaypoint = 1;
    void OnStart() override { asked = 0; }
    TaskStatus OnUpdate() override {
        // The old path stays in use until a new one has come without error, so a failed search
        // doesn't stop the flight. A new path starts again from its first point.
        if (wanted && wanted->Done()) {
            if (!wanted->error) {
                path = wanted;
                at = 0;
            }
            wanted = nullptr;
        }
        // The countdown rests while a search is pending, so there is never more than one, and the
        // second runs from its answer.
        if (!wanted && (asked -= Time::Delta()) <= 0) {
            asked = 1;
            wanted = Paths::Find(body->Position(), PlayerPoz->position.XY(), {});
        }
        return TaskStatus::Running;
    }
    void OnPhysicsStep() override {
        constexpr float Force = 500;
        // Past the last point it gets no more force until another path arrives.
        if (!path || at >= path->points.size()) return;
        Vector2 way = path->points[at] - body->Position();
        body->AddForce(way.Normalized() * (Force * Time::FixedStep()));
        if (way.Length() < nextWaypoint) ++at;
    }

private:
    std::shared_ptr<Path> path, wanted;        // it follows; it has asked for
    size_t at = 0;
    float asked = 0;                           // s until it asks again
};

// Straight to a thing, dodging what its feelers touch.
class LecDo : public FlyingTask {
public:
    Shared_Object Cel;
    TreeValue<int> Kierunek = 1;
    Shared_LayerMask WarstawPrzeszkody;
    float Speed = 15;
    Shared_Objects FrontOko, BackOko, UpOko, DownOko;

    TaskStatus OnUpdate() override {
        bool front = Touches(FrontOko), back = Touches(BackOko), up = Touches(UpOko), down = Touches(DownOko);
        // `lift` is last update's choice; what is decided below counts from the next one. Front
        // and up touched with lift 1 give a y of 10 - 5 = 5, then with lift -1 it is -10 - 5 =
        // -15.
        float side = static_cast<float>(Kierunek.Get()), lift = LastDecCzyUpOrDown;
        bool free = !front && !back && !up && !down;
        Vector2 dodge;
        if (front) dodge += {-5 * side, 10 * lift};
        if (back) dodge += {5 * side, 10 * lift};
        if (up) dodge.y -= 5;
        // Between ceiling and floor the y parts cancel, so it slips out sideways.
        if (down) dodge += {up ? -5 * side : 0, 5};
        if (up) LastDecCzyUpOrDown = -1;
        if (down) LastDecCzyUpOrDown = 1;
        // Later lines win: up and down together leave 1, but with front or back touched as well it
        // becomes -1.
        if (up && front) LastDecCzyUpOrDown = -1;
        if (back && down) LastDecCzyUpOrDown = 1;
        if (back && up) LastDecCzyUpOrDown = -1;
        const Ref<Object>& goal = Cel.Get();   // none: it was killed
        way = !free ? dodge : goal ? goal->Position().XY() - body->Position() : Vector2();
        speed = free ? Speed : 2 * Speed;
        return TaskStatus::Running;
    }
    void OnPhysicsStep() override { Move(way, speed); }

private:
    bool Touches(const Shared_Objects& feelers) const {
        for (const Ref<Object>& one : feelers.Get()) {
            if (one && Minds::Look(*one, 1, WarstawPrzeszkody)) return true;
        }
        return false;
    }
    Vector2 way;
    float speed = 0, LastDecCzyUpOrDown = 1;
};

// Straight to a chosen point, at a speed drawn anew for each start: 5 to 10 with the defaults.
class LecDoCelu : public FlyingTask {
public:
    TreeValue<Vector3> WybranyCel;
    TreeValue<float> Speed = 5.0f;
    float RandSpeedAdd = 5;
    void OnStart() override { speed = Speed + Random::Range(0.0f, RandSpeedAdd); }
    TaskStatus OnUpdate() override { return Distance(WybranyCel.Get(), Vector3(body->Position())) < 1 ? TaskStatus::Success : TaskStatus::Running; }
    void OnPhysicsStep() override { Move(WybranyCel.Get().XY() - body->Position(), speed); }

private:
    float speed = 0;
};

class PatrolLatajacy : public FlyingTask {
public:
    float Speed = 3;
    int KierunekUp = 1;
    TaskStatus OnUpdate() override {
        body->SetVelocity({body->Velocity().x, Speed * static_cast<float>(KierunekUp)});
        return TaskStatus::Running;
    }
    // The velocity would outlast the task, so its vertical part is cleared; the horizontal part
    // isn't its own and stays.
    void OnEnd() override {
        if (body) body->SetVelocity({body->Velocity().x, 0});
    }
};

// Leans as it flies.
class UpdRotStatek : public TreeAction {
public:
    Shared_Object KontForRot;
    Shared_Rigidbody2D RigForReadVel;
    TaskStatus OnUpdate() override {
        Vector3 angles = KontForRot->LocalEulerAngles();
        Vector2 velocity = RigForReadVel->Velocity();
        // The tilt in degrees is y minus x velocity: (4, 1) gives -3.
        KontForRot->SetLocalEulerAngles({angles.x, angles.y, velocity.y - velocity.x});
        return TaskStatus::Running;
    }
};

DESCRIBE_FROM(FlyingTask, TreeTask, ObiektZRig)
DESCRIBE_FROM(Fly2d, FlyingTask, PlayerPoz, nextWaypoint)
DESCRIBE_FROM(LecDo, FlyingTask, Cel, Kierunek, WarstawPrzeszkody, Speed, FrontOko, BackOko, UpOko, DownOko)
DESCRIBE_FROM(LecDoCelu, FlyingTask, WybranyCel, Speed, RandSpeedAdd)
DESCRIBE_FROM(PatrolLatajacy, FlyingTask, Speed, KierunekUp)
DESCRIBE_FROM(UpdRotStatek, TreeTask, KontForRot, RigForReadVel)
