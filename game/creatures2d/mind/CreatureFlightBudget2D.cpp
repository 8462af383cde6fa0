/*
 * Rations a creature's flying by its rest on the ground and the time its way on foot has been
 * blocked. ObserveGroundBlock and Tick feed the timers step by step, TryPermit turns them into a
 * standing permission, and Tick withdraws one that isn't used in time. The settings are taken as
 * the caller passes them, so their limits hold only after Sanitize.
 */
#include "game/creatures2d/mind/CreatureFlightBudget2D.h"

#include "engine/object/Describe.h"

DESCRIBE(CreatureEconomicalFlightSettings2D, preferWalking, blockedBeforeFlight, minimumGroundedSeconds, maximumContinuousFlight,
         airbornePathWait, launchAttemptTimeout, retryUnavailableRoute, flightCostMultiplier, takeoffCost)

namespace {
// A long frame counts as a tenth of a second at most, a negative one as nothing.
float StepOf(float dt) { return Clamp(dt, 0, 0.1f); }
}

float CreatureEconomicalFlightSettings2D::Safe(float x, float fallback, float min, float max) {
    return std::isfinite(x) ? Clamp(x, min, max) : fallback;
}

void CreatureEconomicalFlightSettings2D::Sanitize() {
    blockedBeforeFlight = Safe(blockedBeforeFlight, 0.9f, 0.15f, 10);
    minimumGroundedSeconds = Safe(minimumGroundedSeconds, 3.5f, 0, 30);
    maximumContinuousFlight = Safe(maximumContinuousFlight, 12, 2, 120);
    airbornePathWait = Safe(airbornePathWait, 1.2f, 0.2f, 10);
    launchAttemptTimeout = Safe(launchAttemptTimeout, 4, 1, 30);
    retryUnavailableRoute = Safe(retryUnavailableRoute, 2.5f, 0.5f, 15);
    flightCostMultiplier = Safe(flightCostMultiplier, 3, 1, 10);
    takeoffCost = Safe(takeoffCost, 4, 0, 30);
}

void CreatureFlightBudget2D::Reset(const Settings& settings) {
    *this = {};
    GroundSeconds = settings.minimumGroundedSeconds;   // a fresh creature owes no rest
}

void CreatureFlightBudget2D::Revoke() {
    Permitted = false;
    BlockedSeconds = permitAge = 0;
}

void CreatureFlightBudget2D::Tick(float dt, bool airborne, bool stowedAndSupported, const Settings& settings) {
    const float step = StepOf(dt);
    if (airborne) {
        if (!wasAirborne) ++Starts;
        GroundSeconds = 0;
        AirSeconds += step;
    } else if (stowedAndSupported) {
        if (wasAirborne) {
            Revoke();
            GroundSeconds = 0;
        }
        // Between flight and a firm, stowed stand neither branch runs, so air time and rest both
        // keep their values.
        AirSeconds = 0;
        GroundSeconds += step;
    }
    wasAirborne = airborne;
    if (!Permitted || airborne) return;
    // A permission ages on the ground alone; a flight under way doesn't lose it to the launch
    // timeout.
    permitAge += step;
    if (permitAge > settings.launchAttemptTimeout) Revoke();
}

void CreatureFlightBudget2D::ObserveGroundBlock(float dt, bool blocked, bool paused) {
    // One clear or paused step wipes the sum: after 0.8 s blocked and one free step the count is
    // back at 0.
    BlockedSeconds = blocked && !paused ? BlockedSeconds + StepOf(dt) : 0;
}

bool CreatureFlightBudget2D::TryPermit(bool capable, bool stowedAndSupported, const Settings& settings) {
    if (Permitted) return true;
    if (!capable || !stowedAndSupported || GroundSeconds < settings.minimumGroundedSeconds) return false;
    if (settings.preferWalking && BlockedSeconds < settings.blockedBeforeFlight) return false;
    BlockedSeconds = permitAge = 0;
    Permitted = true;
    return true;
}
