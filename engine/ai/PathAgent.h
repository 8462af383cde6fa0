#pragma once

#include <memory>

#include "engine/ai/Ladder.h"
#include "engine/ai/Paths.h"

class Body;

// Walks or flies its object along paths to a destination. It moves the body, so that contacts still come.
class PathAgent : public Component {
public:
    using Needs = Types<PathSeeker>;

    bool canMove = true;
    bool canSearch = true;               // looks for a new path every now and then
    bool rotates = false;                // its object turns where it goes
    bool cutsBends = true;               // else it keeps to the line of its way
    bool climbs = false;                 // from floor to floor by ladders
    bool stopped = false;                // slows down and stays
    float maxSpeed = 5;
    float pace = 1;                      // the part of it that counts: less for who takes it easy, more for who runs
    float acceleration = 20;             // units/s²
    float turnSpeed = 360;               // degrees/s
    float slowdownDistance = 0.6f;       // from the end
    float endDistance = 0.2f;            // counts as reached
    float searchEvery = 0.5f;            // s
    Vector3 destination{Infinity, Infinity, Infinity};   // infinite: none
    Vector2 push;                        // units/s: added to its way while somebody presses it aside

    bool HasDestination() const { return std::isfinite(destination.x) && std::isfinite(destination.y); }
    void Search();                       // a new path now
    bool SearchPending() const { return pending; }
    // The end of the path, which may lie short of the destination, and the destination itself. Both are false while a
    // search is pending.
    bool ReachedEndOfPath() const { return !pending && reachedEnd; }
    bool ReachedDestination() const;
    float RemainingDistance() const;     // infinite without a path
    Vector2 Velocity() const { return velocity; }
    Vector2 DesiredVelocity() const { return wanted; }   // before others are avoided
    bool OnLadder() const;               // also who waits at its end for it to be free
    Ref<Ladder> Climbs(bool* up = nullptr) const;   // the one that he is on or about to step on; may be none
    Vector2 Position() const;
    void Teleport(Vector2 position);     // there at once, without a path
    void StayAt(Vector2 position);       // there at once, and bound for nowhere
    void Rest();                         // others move it now; it keeps its path
    void GoOn() { canMove = true; }

    void OnEnable();
    void OnDisable();
    void Update();
    void PhysicsStep();

private:
    void Ask();
    void TakePath(const std::shared_ptr<Path>& found);
    void Pull(const std::vector<Vector2>& points, const GridGraph& graph, uint32_t tags);
    struct Part {
        std::vector<Vector2> points;
        Ref<Ladder> by;                  // to its only point
    };
    std::vector<Part> ByLadders(const std::vector<Vector2>& points) const;
    bool WaitsAtLadder(float seconds);
    bool IsShut(Vector2 at) const;
    bool MindsWhatIsShut(Vector2 at, float rest);   // false: his way is open
    Vector2 StepsAside(Vector2 at);
    void ReturnToLadder(Vector2 at);
    void Advance(float seconds);
    bool Passes(Vector2 corner, Vector2 at) const;
    void Move(Vector2 step);
    Vector2 AimFrom(Vector2 at) const;

    Ref<Body> body;
    std::shared_ptr<Path> path;
    struct Corner : Vector2 {
        Ref<Ladder> by;                  // leads there; none: open space
    };
    std::vector<Corner> corners;         // the path without its needless bends
    size_t next = 0;                     // corner
    float nextSearch = 0, waited = 0;
    Vector3 searchedFor;
    Vector2 velocity, wanted;
    bool pending = false, reachedEnd = false, steppedAside = false;
    int search = 0;                      // number of the last one
};

// Keeps the agent's destination on an object.
class DestinationFollower : public Component {
public:
    static constexpr int Order = -10;
    using Needs = Types<PathAgent>;

    Ref<Object> target;

    void Update();
};
