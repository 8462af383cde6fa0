/*
 * Moves flying enemies by steering a velocity towards a wished direction. In a physics step a
 * subclass first sets desiredDirection, by random drift or towards the captain, then may let
 * MindWalls overrule it, and calls Steer last, which turns the wish into the body's velocity and
 * angle. OnUpdate keeps answering Running, so these tasks do not end by themselves.
 */
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/time/Time.h"
#include "game/enemies/minds/Conventions.h"

// They fly as they please, and turn off before walls. What they feel belongs to the physics step; their numbers were tuned
// for sixty frames a second.

class WanderingTask : public TreeAction {
public:
    float maxDistanceFromStart = 50;
    float Speed = 2, steerStrength = 1;
    float wanderStrength = 1;                  // how sharply it turns; with this much it trembles on the spot
    float RaydDistance = 5;
    Shared_LayerMask MaskaSciany;

    void OnAwake() override { body = Get<Body>(); }
    void OnStart() override {
        startPosition = Position().XY();
        velocity = object->Right().XY() * Speed;
    }
    TaskStatus OnUpdate() override { return TaskStatus::Running; }

protected:
    // The first wall ahead turns the wish round.
    bool MindWalls(std::initializer_list<std::pair<Vector2, Vector2>> feelers) {
        // Order matters: the first feeler that hits decides, and the rest are not cast. A wish of
        // (1, 0) against a wall with normal (-1, 0) becomes (-1, 0).
        for (const auto& [from, way] : feelers) {
            RayHit wall = Physics::Ray(from, way, RaydDistance, ContactFilter(MaskaSciany.Get(), false));
            if (!wall) continue;
            desiredDirection = Reflect(way, wall.normal).Normalized();
            return true;
        }
        return false;
    }
    void Wander() { desiredDirection = (desiredDirection + Random::InUnitCircle() * wanderStrength).Normalized(); }
    void Steer() {
        Vector2 here = Position().XY();
        // Steer runs after the walls were minded, so beyond this distance the way home replaces
        // even a wish that a wall has turned.
        if (Distance(here, startPosition) > maxDistanceFromStart) desiredDirection = (startPosition - here).Normalized();
        float frames = 60 * Time::FixedStep();
        Vector2 steer = (desiredDirection * Speed - velocity) * steerStrength;
        if (steer.Length() > steerStrength) steer = steer.Normalized() * steerStrength;
        // The change is at most steerStrength for each sixtieth of a second. A step of 0.02 s
        // counts as 1.2 of them, and a longer step counts no more than that.
        velocity += steer * std::min(frames, 1.2f);
        if (velocity.Length() > Speed) velocity = velocity.Normalized() * Speed;
        body->SetAngle(AngleOf(velocity));
        body->SetVelocity(velocity);
    }
    Ref<Body> body;
    Vector2 startPosition, velocity, desiredDirection;
};

class Robal_Move : public WanderingTask {
public:
    void OnPhysicsStep() override {
        Wander();
        MindWalls({{(Position() + object->Right() * 0.38f).XY(), desiredDirection}});
        Steer();
    }
};

// After the captain; a wall sends it astray for a moment.
class MoveToTarget : public WanderingTask {
public:
    Shared_Vector3Var PlayerPoz;
    float WhenSeeWallsTimeToChangeDirection = 1;   // s
    void OnPhysicsStep() override {
        // Until this runs out neither the captain nor the walls are looked at; 1 s is about fifty
        // steps of 0.02 s.
        if (TimeToChangeDirection > 0) {
            TimeToChangeDirection -= Time::FixedStep();
            Wander();
        } else {
            // The offset is added at full length, so a distant captain outweighs the old wish:
            // with wanderStrength 1, a wish of (0, 1) and a captain 10 units to the right give
            // about (0.995, 0.1).
            desiredDirection = (desiredDirection + (PlayerPoz->position - Position()).XY() * wanderStrength).Normalized();
            Vector2 nose = (Position() + object->Right() * 0.2f).XY(), up = object->Up().XY();
            float angle = object->Angle();
            if (MindWalls({{nose, desiredDirection}, {nose + up, desiredDirection + Direction(angle + 30)}, {nose - up, desiredDirection + Direction(angle - 30)}})) {
                TimeToChangeDirection = WhenSeeWallsTimeToChangeDirection;
            }
        }
        Steer();
    }

private:
    float TimeToChangeDirection = 0;
};

DESCRIBE_FROM(WanderingTask, TreeTask, maxDistanceFromStart, Speed, steerStrength, wanderStrength, RaydDistance, MaskaSciany)
DESCRIBE_FROM(Robal_Move, WanderingTask)
DESCRIBE_FROM(MoveToTarget, WanderingTask, PlayerPoz, WhenSeeWallsTimeToChangeDirection)
