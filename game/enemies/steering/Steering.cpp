/*
 * Carries a flier from what it detects to how its body moves. EnemyAI has its detectors fill
 * AIData on a timer, takes a target from it in Update and runs one chase routine, which either
 * attacks or asks the ContextSolver for a direction. That direction goes out in each frame by
 * OnMovementInput. EnemyMover keeps the last direction it was given and bends the body's velocity
 * towards it in the physics step.
 */
#include "game/enemies/steering/Steering.h"

#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/time/Time.h"

DESCRIBE(AIData)
DESCRIBE(SteeringBehaviour)
DESCRIBE(Detector)
DESCRIBE(ContextSolver)
DESCRIBE(EnemyMover, Speed, MaxSpeed, Acceleration, Deceleration, ZmianakKierunkuNaX, MovmentInpit)
DESCRIBE(EnemyAI, steeringBehaviours, detectors, detectionDelay, aiUpdateDelay, attackDelay, attackDistance, OnMovementInput, OnPointerInput,
         OnAttackPressed, Tick, PerformDetection, SetEnabled)
DESCRIBE(Input_Transfer, OnMovementInput)

const std::array<Vector2, 8>& EightDirections() {
    // Gives the slanted directions length 1 too, so that dot products with all eight can be
    // compared.
    constexpr float Slant = 0.70710677f;
    static const std::array<Vector2, 8> directions{Vector2{0, 1}, {Slant, Slant}, {1, 0}, {Slant, -Slant}, {0, -1}, {-Slant, -Slant}, {-1, 0}, {-Slant, Slant}};
    return directions;
}

Vector2 ContextSolver::GetDirectionToMove(const std::vector<Ref<SteeringBehaviour>>& behaviours, AIData& aiData) {
    Votes danger{}, interest{};
    for (const Ref<SteeringBehaviour>& behaviour : behaviours) {
        if (behaviour) behaviour->GetSteering(danger, interest, aiData);
    }
    Vector2 sum;
    // Danger only cancels interest in its own direction and never pushes the other way: 0.8
    // against 0.3 leaves 0.5, 0.3 against 0.8 leaves 0.
    for (size_t i = 0; i < interest.size(); ++i) sum += EightDirections()[i] * Clamp01(interest[i] - danger[i]);
    // Opposite interests may cancel out; what rounding leaves of them is no direction.
    return sum.Length() > 1e-5f ? sum.Normalized() : Vector2();
}

// --- The mover

void EnemyMover::OnEnable() {
    body = object->Get<Body>();
    InputT = {};
}

void EnemyMover::MovmentInpit(Vector2 input) {
    InputT = input.Length() > 1e-5f ? input.Normalized() : Vector2();
}

void EnemyMover::PhysicsStep() {
    bool goes = InputT != Vector2();
    // The change per step is limited: at 10 units/s² it takes half a second from rest to speed 5.
    Vector2 velocity = MoveTowards(body->Velocity(), InputT * Speed, (goes ? Acceleration : Deceleration) * Time::FixedStep());
    // Only while it is steered; without input a faster body just slows down by Deceleration.
    if (goes && velocity.Length() > MaxSpeed) velocity = velocity.Normalized() * MaxSpeed;
    body->SetVelocity(velocity);
    constexpr float Still = 0.01f;
    // Without input, or when it flies straight up or down, it keeps the side it had, so the event
    // comes only with a real turn.
    int side = !goes || std::fabs(velocity.x) <= Still ? Kierunek : velocity.x > 0 ? 1 : -1;
    if (side == Kierunek) return;
    Kierunek = side;
    ZmianakKierunkuNaX.Raise(side);
}

// --- The driver

void EnemyAI::OnEnable() {
    if (Ref<AIData> data = object->Get<AIData>()) data->currentTarget = nullptr;
    following = false;
    movementInput = {};
    // Drawn anew at each enabling, so that enemies with equal settings differ in reach and rhythm.
    RandAddattackDistance = Random::Range(0.0f, 0.9f);
    RandAddAtackDeley = Random::Range(0.0f, 0.9f);
    CallLater("PerformDetection", 0.001f, detectionDelay);
}

void EnemyAI::OnDisable() {
    CancelCalls();
    StopRoutines();
    following = false;
}

void EnemyAI::PerformDetection() {
    Ref<AIData> data = object->Get<AIData>();
    for (const Ref<Detector>& detector : detectors) {
        if (detector) detector->Detect(*data);
    }
    Tick.Raise();
}

void EnemyAI::Update() {
    AIData& data = *object->Get<AIData>();
    if (data.currentTarget) {
        OnPointerInput.Raise(data.currentTarget->Position().XY());
        // The flag lets only one routine run at a time; the routine clears it when the target is
        // gone, and the next target starts a new one.
        if (!std::exchange(following, true)) StartRoutine(ChaseAndAttack());
    } else if (!data.targets.empty()) {
        data.currentTarget = data.targets[0];
    }
    OnMovementInput.Raise(movementInput);
}

Routine EnemyAI::ChaseAndAttack() {
    Ref<AIData> data = object->Get<AIData>();
    Ref<ContextSolver> solver = object->Get<ContextSolver>();
    // Checked after each wait, because a behaviour may drop the target while it votes, as
    // SeekBehaviour does on arrival.
    while (data->currentTarget) {
        if (Distance(data->currentTarget->Position().XY(), object->Position().XY()) < attackDistance + RandAddattackDistance) {
            movementInput = {};
            OnAttackPressed.Raise();
            // It gets no direction during the whole wait, even if the target moves out of reach.
            co_await Seconds(attackDelay + RandAddAtackDeley);
        } else {
            movementInput = solver->GetDirectionToMove(steeringBehaviours, *data);
            co_await Seconds(aiUpdateDelay);
        }
    }
    movementInput = {};
    following = false;
}
