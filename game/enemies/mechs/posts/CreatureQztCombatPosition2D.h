#pragma once

#include <array>
#include <string>

#include "engine/data/Shared.h"
#include "game/creatures2d/motion/CreatureLandingPlanner2D.h"
#include "engine/object/Component.h"
#include "game/creatures2d/motion/CreatureWorldQueries2D.h"
#include "game/enemies/mechs/Mechs.h"

// Chooses where a mech stands next. Somebody asks for one of six things; over the next frames the planet's standing places
// are ranked, and the best few are looked at closely, one a frame for all mechs together. Then the goal can be taken.
//   CreatureQztCombatPosition2D.cpp          requests, and what becomes of them
//   CreatureQztCombatPositionScoring.cpp     which place is better
class CreatureQztCombatPosition2D : public Component {
public:
    int burstsBeforeMove = 2;
    float flankPreference = 0;                   // how much it likes his other side
    float failedAimSeconds = 3;                  // of seeing him without a shot
    float moveCooldown = 5;                      // s
    float minimumMoveAtSizeOne = 1.2f, minimumCombatMoveAtSizeOne = 2.2f;
    float maximumDistance = 13;                  // world units

    std::string Reason = "czeka na zmianę stanowiska";
    bool NoSafePosition = false;                 // the last search found nothing
    int PatrolRequests = 0, LandingRequests = 0, RetreatRequests = 0, SearchRequests = 0, RecoveryRequests = 0;
    int Selections = 0, Moves = 0, Arrivals = 0, RejectedCandidates = 0, LastEvaluationFrame = -1;
    Vector2 LastMarker;

    // --- What is looked for now
    enum class Wish : uint8_t {
        Combat,      // a place to shoot from
        Recovery,    // ground to stand on again
        Search,      // where to look for him next
        Retreat,     // away from the shots
        Landing,     // instead of a place where it can't land
        Patrol       // the next shelf
    };
    bool recoverySelection() const { return wish == Wish::Recovery; }
    bool searchSelection() const { return wish == Wish::Search; }
    bool retreatSelection() const { return wish == Wish::Retreat; }
    bool landingSelection() const { return wish == Wish::Landing; }
    bool patrolSelection() const { return wish == Wish::Patrol; }
    bool Pending() const { return selecting || ready; }
    bool Ready() const { return ready && best.Valid() && SearchMarkersCurrent(); }
    Vector2 Goal() const;                        // of the body's middle
    Vector2 ThreatPoint() const { return threat; }
    float Reach() const;
    int QueryCount() const { return queries.Queries; }

    // --- Asking. False: not now.
    bool RequestRecovery(Vector2 clue);
    bool RequestRetreat(Vector2 clue);
    bool RequestSearch(Vector2 clue, float minimumRange, float maximumRange);
    bool RequestPatrol(float minimumRange, float maximumRange, float direction);
    bool RequestLanding(Vector2 failedGoal);

    void Tick(bool contact, Vector2 observedPoint, bool busy);   // each physics step
    void NotifyBurst(Vector2 observedPoint);
    bool TakeGoal(Vector2& goal, Vector2& observedPoint);
    void NotifyMoveFinished(bool arrived);
    void DelaySelection(float seconds);
    void Cancel();
    void CancelSelection();
    void ResetForSpawn();

    void OnCreate();
    void OnEnable();
    void OnDisable();

private:
    static constexpr int MostCandidates = 6, MostLandingCandidates = 3, MarkersAFrame = 24, MostMarkers = 1024, MostLandingMarkers = 144;

    bool Idle() const { return !selecting && !ready; }
    bool Is(Wish what) const { return wish == what; }
    float MoveMinimum() const;                   // at size 1
    int CandidateLimit() const { return Is(Wish::Landing) ? MostLandingCandidates : MostCandidates; }
    bool SearchMarkersCurrent() const;
    bool Request(Wish what, Vector2 point);
    void RememberPlayer();
    void SeedAround();
    void AutoRequest(Vector2 observedPoint, bool busy);
    void Scan();
    void Finish();
    void CellDestroyed(Cell);

    // --- Scoring. Points lie on the ground, body points at standing height above it.
    void Rank(Vector2 point);
    bool Allowed(Vector2 point) const;
    float ScoreOf(Vector2 point) const;
    void Evaluate(Vector2 point, float rankScore);
    bool Examine(Vector2 point, Vector2& hint, CreatureLandingSite2D& site);
    bool FarEnough(Vector2 at) const;
    bool CanGetTo(Vector2 at);
    bool Stable(CreatureLandingSite2D site);
    void Reject(Vector2 point);
    bool InSearchRange(Vector2 at) const;
    bool InPatrolRange(Vector2 at) const;

    std::array<Vector2, MostCandidates> candidates;
    std::array<float, MostCandidates> scores{};  // ascending
    std::array<Vector2, 24> rejectedRecovery;    // skipped by the next searches from here
    int rejectedCount = 0, rejectedCursor = 0;
    Vector2 rejectedOrigin;
    CreatureWorldQueries2D queries;
    Ref<ProceduralCreature2D> core;
    Ref<CreatureAgent2D> brain;
    Ref<CreatureAgentMotor2D> motor;
    Ref<CreatureCombatDriver2D> combat;
    Ref<CreatureLandingPlanner2D> landing;
    Ref<CreatureQztTransit2D> transit;
    Ref<CreatureQztPlayerSensor2D> sensor;

    Wish wish = Wish::Combat;
    bool haveRetreatPlayer = false;
    Vector2 retreatPlayerPoint;
    List<Vector3> markers;                       // the planet's list; none: there is none
    CreatureLandingSite2D best;
    Vector2 origin, previousOrigin, threat, bestMarker, bestLandingHint;
    float nextRequest = 0, stalledFor = 0, deadline = 0, bestScore = 0, lastBurstAt = 0;   // game times, and s
    int bursts = 0, scanned = 0, scanCount = 0, startIndex = 0, rotation = 0, count = 0, checkedCount = 0, scanFrame = -1;
    bool selecting = false, ready = false, havePrevious = false;
    float patrolMinimumRange = 0, patrolMaximumRange = 0, patrolPreferredRange = 0, patrolDirection = 1;
    float searchMinimumRange = 0, searchMaximumRange = 0;

    static inline int evaluationFrame = -1;      // one of all mechs looks closely in a frame
};
