#include "engine/animation/Animator.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/time/Time.h"
#include "game/enemies/minds/Conventions.h"

// Round ones that crawl over floors, walls and ceilings. They are pressed onto the surface and pushed along it; their up
// axis follows it. Forces belong to the physics step, as strong as they are tuned for at sixty frames a second.

class WallCrawling : public TreeAction {
public:
    TreeValue<int> Kierunek = 1;               // 1: to the right on a floor
    Shared_LayerMask Obstacles;
    Shared_Object Konterner, ObjWithAnimator;
    Shared_Objects Wektors;                    // directions in which lost ground is searched, along their x axes

protected:
    void Begin(const Ref<Object>& withBody) {
        body = withBody->Get<Body>();
        Ref<CircleCollider> shape = withBody->Get<CircleCollider>();
        radius = shape ? shape->Radius() : 0.5f;
        animator = ObjWithAnimator.Get() ? ObjWithAnimator->Get<Animator>() : object->GetBelow<Animator>(true);
    }
    // Tuned as pushes of each frame, sixty a second.
    void Push(Vector2 force) { body->AddForce(force * (60 * Time::FixedStep())); }
    void Damp(float factor) { body->SetVelocity(body->Velocity() * std::pow(factor, 60 * Time::FixedStep())); }
    void ShowSide() {
        if (shown == Kierunek.Get()) return;
        shown = Kierunek;
        if (Konterner.Get()) Konterner->SetLocalEulerAngles({0, shown == -1 ? 0.0f : 180.0f, 0});
    }
    Vector2 Along(Vector2 normal) const { return Rotate(normal, -90 * static_cast<float>(Kierunek.Get())); }
    void TurnTo(Vector2 normal, float speed) { object->SetAngle(LerpAngle(object->Angle(), AngleOf(normal) - 90, speed * Time::FixedStep())); }
    RayHit Feel(Vector2 way, float distance) const { return Physics::Ray(Position().XY(), way, distance, ContactFilter(Obstacles.Get(), false)); }
    RayHit Search(float distance) const {
        RayHit nearest;
        for (const Ref<Object>& way : Wektors.Get()) {
            RayHit hit = way ? Feel(way->Right().XY(), distance) : RayHit();
            if (hit && (!nearest || hit.distance < nearest.distance)) nearest = hit;
        }
        return nearest;
    }

    Ref<Body> body;
    Ref<Animator> animator;
    float radius = 0.5f;
    int shown = 0;
    float inTheAir = 0;                        // s
};

// --- The steady ones

class PatrolSciany2dkopia : public WallCrawling {
public:
    Shared_Rigidbody2D Rig;                    // none: the tree's own
    TreeValue<float> Predkosc = 4.0f;

    void OnAwake() override { Begin(Rig.Get() ? Ref<Object>(Rig->object) : Ref<Object>(object)); }
    void OnEnd() override {
        if (animator) animator->SetFloat("SpeedWalk", 0);
        if (Konterner.Get()) Konterner->SetLocalPosition({});
        lift = 0;
    }
    TaskStatus OnUpdate() override {
        ShowSide();
        StepOut();
        if (animator) {
            animator->SetBool("Spadam", inTheAir > 0.1f);
            animator->SetFloat("SpeedWalk", body->Velocity().Length());
        }
        return TaskStatus::Running;
    }
    void OnPhysicsStep() override {
        Vector2 up = object->Up().XY();
        tilt = 0;
        if (RayHit ground = Feel(-up, 3 * radius)) {
            tilt = AngleBetween(up, ground.normal);
            Go(ground.normal);
            if (RayHit wall = Feel(Along(ground.normal), 3 * radius)) TurnTo(wall.normal, 2);
            else TurnTo(ground.normal, 3);
        } else if (!FindGround()) {
            return Fall();
        }
        inTheAir = 0;
        Damp(damping);
    }

protected:
    virtual bool FindGround() {
        float side = static_cast<float>(Kierunek.Get());
        struct Probe {
            Vector2 way;
            float speed;
        };
        // Round the edge it has just left, ahead, back and up, up.
        for (const Probe& probe : {Probe{{-0.7f * side, -1}, 2}, Probe{{side, 0}, 2}, Probe{{-side, 0.5f}, 3}, Probe{{0, 1}, 3}}) {
            RayHit hit = Feel(object->DirectionToWorld(Vector3(probe.way)).XY(), 6 * radius);
            if (!hit) continue;
            TurnTo(hit.normal, probe.speed);
            Go(hit.normal);
            return true;
        }
        return false;
    }
    void Go(Vector2 normal) {
        constexpr float Press = 20;
        Push(normal * (own - Press));
        Push(Along(normal) * (Predkosc + own));
    }
    void Fall() {
        inTheAir += Time::FixedStep();
        bool deep = inTheAir >= 1;
        Push({0, deep ? -10.0f : -1.0f});
        object->SetAngle(LerpAngle(object->Angle(), AngleOf(body->Velocity()) - (deep ? 90.0f : 0), 3 * Time::FixedStep()));
    }
    float own = 0;                             // what sets it apart from others of its kind
    float damping = 0.99f;

private:
    // Across a corner its feet stand on both sides, not in them.
    void StepOut() {
        constexpr float Feet = 1.6f, Settles = 8;   // radii from its middle; 1/s
        if (!Konterner.Get()) return;
        const float wanted = Feet * radius * std::tan(std::min(tilt, 45.0f) * DegToRad);
        lift += (wanted - lift) * std::min(Settles * Time::Delta(), 1.0f);
        Konterner->SetLocalPosition({0, lift});
    }
    float tilt = 0;                            // degrees against the ground below it
    float lift = 0;
};

// No two of these are alike, and they look for lost ground far away.
class PatrolSciany2d : public PatrolSciany2dkopia {
public:
    void OnAwake() override {
        PatrolSciany2dkopia::OnAwake();
        own = static_cast<float>(Random::Range(-5, 6));
        damping = 0.98f;
    }

protected:
    bool FindGround() override {
        RayHit hit = Search(86 * radius);
        if (!hit) return false;
        TurnTo(hit.normal, 3);
        Go(hit.normal);
        return true;
    }
};

// --- The fast ones, with a small hop each second

class PatrolSciany_2D_new : public WallCrawling {
public:
    Shared_Object RigObj;                      // none: the tree's own
    TreeValue<float> Akceleracja = 40.0f;
    float MaxSpeed = 15;
    float DystSearchRay = 86;                  // radii
    float GravityForceWhenNotGrounded = 50;
    Shared_Object DziwekTupania;               // the sound of its steps; may be none

    void OnAwake() override {
        Begin(RigObj.Get() ? RigObj.Get() : Ref<Object>(object));
        RandMoc = static_cast<float>(Random::Range(-1, 1));
    }
    void OnStart() override {
        if (animator) animator->SetBool("Run", Akceleracja > 0.2f);
        stands = 0;
    }
    TaskStatus OnUpdate() override {
        if (DziwekTupania.Get()) DziwekTupania->SetActive(MaxSpeed > 0 && Grouded);
        ShowSide();
        return TaskStatus::Running;
    }
    void OnPhysicsStep() override {
        constexpr float Hop = 200, EachSecond = 1;
        if (MaxSpeed > 0 && (stands += Time::FixedStep()) >= EachSecond) {
            stands = 0;
            return body->AddForce(object->Up().XY() * Hop);
        }
        if (RayHit ground = Feel(-object->Up().XY(), 3 * radius)) {
            Push(ground.normal * (RandMoc - 5));
            Drive(ground.normal);
            if (RayHit wall = Feel(Along(ground.normal), 3 * radius)) TurnTo(wall.normal, 8);
            Grouded = Grouded || ground.distance < 1;
            Hold(2);
            if (body->Velocity().Length() > MaxSpeed) Damp(0.9f);
            if (MaxSpeed <= 0) body->SetVelocity({});
        } else {
            Grouded = false;
            Hold(DystSearchRay);
        }
        if (Grouded) {
            inTheAir = 0;
            Damp(0.98f);
        } else {
            inTheAir += Time::FixedStep();
            Push({0, inTheAir < 1 ? -1.0f : -10.0f});
        }
    }

private:
    void Drive(Vector2 normal) { Push(Along(normal) * (Akceleracja + RandMoc)); }
    void Hold(float reach) {
        RayHit hit = Search(radius * reach);
        if (!hit) return;
        TurnTo(hit.normal, 8);
        Push(hit.normal * (RandMoc - GravityForceWhenNotGrounded));
        Drive(hit.normal);
        Grouded = Grouded || hit.distance < 1;
    }
    float RandMoc = 0, stands = 0;
    bool Grouded = false;
};

DESCRIBE_FROM(WallCrawling, TreeTask, Kierunek, Obstacles, Konterner, ObjWithAnimator, Wektors)
DESCRIBE_FROM(PatrolSciany2dkopia, WallCrawling, Rig, Predkosc)
DESCRIBE_FROM(PatrolSciany2d, PatrolSciany2dkopia)
DESCRIBE_FROM(PatrolSciany_2D_new, WallCrawling, RigObj, Akceleracja, MaxSpeed, DystSearchRay, GravityForceWhenNotGrounded, DziwekTupania)
