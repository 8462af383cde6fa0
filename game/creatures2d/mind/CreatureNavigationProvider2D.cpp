/*
 * Puts a path question to the game through an event, then steers along the points that come back.
 * GetSteering notices a new goal, asks when the interval allows, and stops the creature while it
 * waits or after a failure. CompletePath and FailPath accept an answer only while one is pending
 * and its ticket is the latest.
 */
#include "game/creatures2d/mind/CreatureNavigationProvider2D.h"

#include "engine/object/Describe.h"
#include "game/creatures2d/body/CreatureMath2D.h"
#include "game/creatures2d/body/ProceduralCreature2D.h"

using Status = CreatureNavStatus2D;

DESCRIBE(CreatureNavigationProvider2D)
DESCRIBE_FROM(CreatureExternalPath2D, CreatureNavigationProvider2D, replanInterval, destinationThreshold, responseTimeout)

bool CreatureExternalPath2D::IsNewGoal(const CreatureNavigationRequest2D& request) const {
    // Measured from the goal last taken, not from the last call, so slow drift adds up: at 0.1 a
    // call and a threshold of 0.65, the seventh call makes a new goal.
    return !haveGoal || Distance(request.destination, goal) > destinationThreshold || request.allowFlight != lastCanFly ||
           request.preferGround != LastRequest.preferGround;
}

CreatureSteering2D CreatureExternalPath2D::GetSteering(const CreatureNavigationRequest2D& request, float deltaTime) {
    if (!creature || !creature->Ready) return CreatureSteering2D::Stop(Status::Pending);
    nextRequest -= deltaTime;
    elapsed += deltaTime;
    const bool newGoal = IsNewGoal(request);
    // Stored only after IsNewGoal, which compares preferGround with the previous request.
    LastRequest = request;
    if (newGoal) {
        // A new goal makes the old ticket stale but leaves nextRequest alone, so a goal that keeps
        // moving cannot raise a question on every call.
        ++ticket;
        haveGoal = needsRequest = true;
        goal = request.destination;
        lastCanFly = request.allowFlight;
        pending = failed = false;
        count = cursor = 0;
        elapsed = 0;
    } else if (pending && elapsed > responseTimeout) {
        Fail();
        ++ticket;
        nextRequest = replanInterval;
        return CreatureSteering2D::Stop(Status::Unreachable);
    }
    // A failed path is asked for again here once the interval has passed, even if the goal stays
    // put.
    if (nextRequest <= 0 && (needsRequest || failed)) Ask(request.allowFlight);
    if (pending || needsRequest) return CreatureSteering2D::Stop(Status::Pending);
    if (failed) return CreatureSteering2D::Stop(Status::Unreachable);

    for (; cursor < count; ++cursor) {
        const auto steering = CreatureSteeringMath2D::Toward(*creature, path[static_cast<size_t>(cursor)], request.arrivalRadius);
        if (steering.status != Status::Arrived) return steering;
    }
    return CreatureSteering2D::Stop(Status::Arrived);
}

void CreatureExternalPath2D::Ask(bool allowFlight) {
    needsRequest = failed = false;
    pending = true;
    count = cursor = 0;
    ++ticket;
    elapsed = 0;
    nextRequest = std::max(replanInterval, 0.1f);
    // Raised last, because a listener may answer at once: CompletePath needs pending and the new
    // ticket in place, and GetSteering can then follow the path in the same call.
    PathRequested.Raise(*this, ticket, creature->Position(), goal, allowFlight);
}

void CreatureExternalPath2D::Fail() {
    count = cursor = 0;
    pending = false;
    failed = true;
}

bool CreatureExternalPath2D::CompletePath(uint32_t requestTicket, std::span<const CreatureRoutePoint2D> points) {
    if (!ActiveAndEnabled() || !pending || requestTicket != ticket) return false;
    // One bad point spoils the whole path. A refused path counts as a failure, not as an open
    // question, so it is asked for again later.
    const bool sound = !points.empty() && points.size() <= path.size() &&
                       std::all_of(points.begin(), points.end(), [&](const CreatureRoutePoint2D& point) {
                           return CreatureMath2D::Finite(point.position) && (lastCanFly || point.mode == CreatureTravelMode2D::Walk);
                       });
    if (!sound) {
        Fail();
        return false;
    }
    std::copy(points.begin(), points.end(), path.begin());
    count = static_cast<int>(points.size());
    cursor = 0;
    pending = failed = false;
    return true;
}

bool CreatureExternalPath2D::FailPath(uint32_t requestTicket) {
    if (!pending || requestTicket != ticket) return false;
    Fail();
    return true;
}

void CreatureExternalPath2D::ResetNavigation() {
    // With haveGoal cleared and nextRequest at zero, the next GetSteering sees a new goal and asks
    // at once.
    ++ticket;
    needsRequest = pending = failed = haveGoal = false;
    count = cursor = 0;
    elapsed = nextRequest = 0;
}
