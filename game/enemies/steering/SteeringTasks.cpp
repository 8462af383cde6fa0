/*
 * Tasks by which trees steer fliers, without EnemyAI. BehaviourAI detects, solves and hands the
 * direction to Input_Transfer. Beside it, other tasks write the point in AIData that FleeBehaviour
 * flees from, or wait for a distance to it. The rest turn an object or throw the flier to a new
 * place. Several of them never finish by themselves and run until the tree stops them.
 */
#include "engine/animation/Tween.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/time/Time.h"
#include "game/enemies/minds/Conventions.h"
#include "game/enemies/steering/Steering.h"

// Trees that fly by steering.

// Looks, solves and flies, as long as it runs.
class BehaviourAI : public TreeAction {
public:
    TreeValue<std::vector<Ref<SteeringBehaviour>>> steeringBehaviours;

    void OnAwake() override {
        output = Get<Input_Transfer>();
        solver = Get<ContextSolver>();
        data = Get<AIData>();
    }
    TaskStatus OnUpdate() override {
        constexpr float Every = 0.06f;   // s, as the other driver does: or whoever is slow would count as stuck
        // Starts at 0, so the first update votes at once.
        if (Time::Now() >= next) {
            next = Time::Now() + Every;
            // Detectors run right before the solver, so that the votes rest on what is there now.
            for (const Ref<Detector>& eye : object->GetAll<Detector>()) eye->Detect(*data);
            output->SetInput(solver->GetDirectionToMove(steeringBehaviours, *data));
        }
        return TaskStatus::Running;
    }
    void OnEnd() override {
        // EnemyMover keeps its last input until the next one; without this zero it would fly on
        // after the task has ended.
        if (output) output->SetInput({});
    }

private:
    Ref<Input_Transfer> output;
    Ref<ContextSolver> solver;
    Ref<AIData> data;
    float next = 0;
};

// --- The point that is fled from, and how far it is

class SteeringPoint : public TreeAction {
public:
    void OnAwake() override { data = Get<AIData>(); }

protected:
    float Away() const { return Distance(Position().XY(), data->PozycjaTargetu); }
    Ref<AIData> data;
};

class SetPlayerPozToAiDataTarget : public SteeringPoint {
public:
    Shared_Vector3Var playerPoz;
    TaskStatus OnUpdate() override {
        // Copied at each update, so the point follows the player for as long as the task runs.
        data->PozycjaTargetu = playerPoz->position.XY();
        return TaskStatus::Running;
    }
};

class SetPozToAiDataTarget : public SteeringPoint {
public:
    TreeValue<Vector3> playerPoz;
    TaskStatus OnUpdate() override {
        data->PozycjaTargetu = playerPoz.Get().XY();
        return TaskStatus::Running;
    }
};

class If_Dyst_MniejszyOdCelu_AiData : public SteeringPoint {
public:
    TreeValue<float> dystans = 5.0f;
    // Too far is Running and not Failure: the task waits until the point comes near enough.
    TaskStatus OnUpdate() override { return Away() < dystans ? TaskStatus::Success : TaskStatus::Running; }

protected:
    bool IsCondition() const override { return true; }
};

class If_Dyst_WiekszyOdCelu_AIData : public SteeringPoint {
public:
    TreeValue<float> dystans = 5.0f;
    // The counterpart of the task above; at exactly the set distance neither succeeds.
    TaskStatus OnUpdate() override { return Away() > dystans ? TaskStatus::Success : TaskStatus::Running; }

protected:
    bool IsCondition() const override { return true; }
};

// --- Turning and leaping

class RotateTowardsTargetSmoothly : public TreeAction {
public:
    TreeValue<Vector3> Poz;
    Shared_Object TargetToRot;
    float rotationSpeed = 5;
    TaskStatus OnUpdate() override {
        Vector2 way = (Poz.Get() - TargetToRot->Position()).XY();
        // Nearer than about 0.03 units the direction means nothing, and the angle stays. Otherwise
        // it turns by a share of what is left: with speed 5 and a frame of 0.02 s a tenth, so it
        // slows down towards the end.
        if (way.LengthSquared() >= 0.001f) TargetToRot->SetAngle(LerpAngle(TargetToRot->Angle(), AngleOf(way), rotationSpeed * Time::Delta()));
        return TaskStatus::Running;
    }
};

// Suddenly somewhere else on a circle round the captain.
class TeleportujDoPlayera : public TreeAction {
public:
    Shared_Vector3Var player;
    TreeValue<float> teleportRadius = 5.0f;
    float teleportCooldown = 3;   // units; s until it tries again when all was blocked
    Shared_LayerMask obstacleLayer;
    int maxTeleportAttempts = 10;
    TaskStatus OnUpdate() override {
        constexpr float Room = 1.5f;
        // Counts down only while the task is updated. It starts at 0, and success does not set it,
        // so only a failed round brings a wait.
        if ((teleportTimer -= Time::Delta()) > 0) return TaskStatus::Running;
        for (int i = 0; i < maxTeleportAttempts; ++i) {
            Vector2 place = player->position.XY() + Direction(Random::Range(0.0f, 360.0f)) * teleportRadius;
            // Only the place of arrival is checked, with 1.5 units of room round it, not the way
            // there.
            if (Physics::OverlapCircle(place, Room, ContactFilter(obstacleLayer, false))) continue;
            // The flight takes 0.1 s, but the task succeeds at once, so what follows in the tree
            // may start before it arrives.
            Tweens::Move(object, Vector3(place), 0.1f).SetEase(Ease::InOutQuad);
            return TaskStatus::Success;
        }
        // All attempts fall into one frame; when each was blocked, the next round comes after the
        // cooldown.
        teleportTimer = teleportCooldown;
        return TaskStatus::Running;
    }

private:
    float teleportTimer = 0;
};

DESCRIBE_FROM(BehaviourAI, TreeTask, steeringBehaviours)
DESCRIBE_FROM(SteeringPoint, TreeTask)
DESCRIBE_FROM(SetPlayerPozToAiDataTarget, SteeringPoint, playerPoz)
DESCRIBE_FROM(SetPozToAiDataTarget, SteeringPoint, playerPoz)
DESCRIBE_FROM(If_Dyst_MniejszyOdCelu_AiData, SteeringPoint, dystans)
DESCRIBE_FROM(If_Dyst_WiekszyOdCelu_AIData, SteeringPoint, dystans)
DESCRIBE_FROM(RotateTowardsTargetSmoothly, TreeTask, Poz, TargetToRot, rotationSpeed)
DESCRIBE_FROM(TeleportujDoPlayera, TreeTask, player, teleportRadius, teleportCooldown, obstacleLayer, maxTeleportAttempts)
