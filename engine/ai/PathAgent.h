#pragma once

#include <memory>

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
    bool keepsRight = false;             // on upright ways, so that who goes up and who goes down pass each other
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
    void KeepRight(const GridGraph& graph, uint32_t tags);
    void Advance(float seconds);
    bool Passes(Vector2 corner, Vector2 at) const;
    void Move(Vector2 step);
    Vector2 AimFrom(Vector2 at) const;

    Ref<Body> body;
    std::shared_ptr<Path> path;
    std::vector<Vector2> corners;        // the path without its needless bends
    size_t next = 0;                     // corner
    float nextSearch = 0;
    Vector3 searchedFor;
    Vector2 velocity, wanted;
    bool pending = false, reachedEnd = false;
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
