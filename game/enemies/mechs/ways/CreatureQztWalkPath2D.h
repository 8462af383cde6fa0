#pragma once

#include <array>
#include <memory>
#include <string>

#include "game/creatures2d/mind/CreatureNavigationProvider2D.h"
#include "game/creatures2d/motion/CreatureWorldQueries2D.h"
#include "game/enemies/mechs/Mechs.h"

class Path;

// A mech's way on foot, made of points where it has been found to stand safely. Patrols and searches end where the safe
// ground does; other ways go on by a leap or a flight. Where the straight way fails at once, the place's path graph is asked.
class CreatureQztWalkPath2D : public CreatureNavigationProvider2D {
public:
    float replanInterval = 0.8f;         // s
    float destinationThreshold = 1;      // a destination that moved farther is a new one
    float safetyInterval = 0.16f;        // s between two looks at the point ahead
    float maximumRouteDistance = 24;     // longer ways are walked piece by piece

    std::string Reason = "oczekuje";
    bool StoppedAtSearchEdge = false;
    int Builds = 0, AstarRequests = 0, StaleCallbacks = 0;

    bool Searching() const;
    bool Patrolling() const;
    bool HemmedIn() const { return hemmedIn; }   // against a step or wall, with no safe way to either side
    int QueryCount() const { return queries.Queries; }
    uint32_t Generation() const { return generation; }
    int RoutePoints() const { return count; }

    CreatureSteering2D GetSteering(const CreatureNavigationRequest2D& request, float deltaTime) override;
    void ResetNavigation() override;
    bool Leaping() const override;
    bool TrySurface(float x, float referenceY, Vector2& centre);   // where its middle would be
    static bool ReserveSample();

    void OnCreate();
    void OnEnable();
    void OnDisable();

private:
    CreatureSteering2D Step(const CreatureNavigationRequest2D& request);
    CreatureSteering2D Walk(const CreatureNavigationRequest2D& request);
    CreatureSteering2D EndOfRoute(const CreatureNavigationRequest2D& request);
    CreatureSteering2D Fallback(const CreatureNavigationRequest2D& request);
    void TakeGoal(Vector2 destination);
    void Fail(const char* why);
    bool WaitsForPath() const { return outstanding && requestGeneration == generation; }
    bool Waits() const { return building || tryingAstar || WaitsForPath(); }

    void BeginBuild();
    void AdvanceBuild();
    bool AddSample(float targetX);
    bool NoRoomHere();
    void EndOfGround();
    void CompleteBuild(const char* why);
    void StartCandidatePath();
    void CandidateAnswered(const std::shared_ptr<Path>& answer, uint32_t askedBy, uint32_t life);
    void CellDestroyed(Cell) { ResetNavigation(); }
    bool StepClear(Vector2 from, Vector2 to);

    static constexpr int MostPoints = 64, SamplesAStep = 4, SamplesAFrame = 16;
    std::array<Vector2, MostPoints> points;
    CreatureWorldQueries2D queries;
    Ref<CreatureAgentLife2D> life;
    Ref<CreatureAgentMotor2D> motor;
    Ref<CreatureAgent2D> brain;
    Ref<CreatureQztTransit2D> transit;

    uint32_t generation = 0, requestGeneration = 0;   // an answer to an older one is stale
    int count = 0, cursor = 0, candidateIndex = 0;
    bool haveGoal = false, building = false, failed = false, outstanding = false, tryingAstar = false;
    float nextBuildAt = 0, nextGuardAt = 0, requestAt = 0, astarRetryAt = 0;   // game time
    Vector2 goal, segmentGoal, buildPosition;
    bool segmented = false, partialRoute = false, localWalkBlocked = false, truncatedPatrolPrefix = false;
    bool hemmedIn = false;
    bool endsWhereSafe = false;          // it was enough for looking about
    std::shared_ptr<Path> candidate;     // a way that may work

    static inline int sampleFrame = -1, samplesLeft = 0, astarFrame = -1;      // shared by all mechs
};
