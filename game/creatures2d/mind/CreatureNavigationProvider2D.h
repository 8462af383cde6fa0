#pragma once

#include <array>
#include <span>

#include "engine/object/Event.h"
#include "game/creatures2d/motion/CreatureSteering2D.h"

struct CreatureNavigationRequest2D {
    Vector2 destination;               // of the body's middle
    bool allowFlight = false;
    float arrivalRadius = 0;
    bool preferGround = false;
    float flightCostMultiplier = 1, takeoffCost = 0;
};

// Where a creature's brain learns its way. Derive from it to bring the game's own path-finding. Answers lead through the
// air only when the request allows it.
class CreatureNavigationProvider2D : public Component {
public:
    virtual void Bind(Ref<ProceduralCreature2D> value) { creature = value; }
    virtual CreatureSteering2D GetSteering(const CreatureNavigationRequest2D& request, float deltaTime) = 0;
    virtual void ResetNavigation() {}                                              // forget the plan
    virtual void RequestReplan(Vector2 blockedAt, Vector2 destination) { ResetNavigation(); }   // it is stuck there
    virtual bool Leaping() const { return false; }                                 // it needs steering until it lands

protected:
    Ref<ProceduralCreature2D> creature;
};

// Asks the game for a path and follows the points it hands back. Each question has a ticket; late answers are ignored.
class CreatureExternalPath2D : public CreatureNavigationProvider2D {
public:
    static constexpr int MostPoints = 128;
    float replanInterval = 0.5f;         // s
    float destinationThreshold = 0.65f;  // a destination that moved farther is a new one
    float responseTimeout = 3;           // s

    // Source, ticket, from, to, whether flight is allowed. It may be answered within the call.
    Event<CreatureExternalPath2D&, uint32_t, Vector2, Vector2, bool> PathRequested;
    CreatureNavigationRequest2D LastRequest;

    uint32_t Ticket() const { return ticket; }
    bool Pending() const { return pending; }
    bool CompletePath(uint32_t requestTicket, std::span<const CreatureRoutePoint2D> points);   // false: not taken
    bool FailPath(uint32_t requestTicket);

    CreatureSteering2D GetSteering(const CreatureNavigationRequest2D& request, float deltaTime) override;
    void ResetNavigation() override;

    void OnDisable() { ResetNavigation(); }

private:
    std::array<CreatureRoutePoint2D, MostPoints> path;
    int count = 0, cursor = 0;
    uint32_t ticket = 0;
    float elapsed = 0, nextRequest = 0;
    bool pending = false, failed = false, haveGoal = false, lastCanFly = false, needsRequest = false;
    Vector2 goal;

    bool IsNewGoal(const CreatureNavigationRequest2D& request) const;
    void Ask(bool allowFlight);
    void Fail();
};
