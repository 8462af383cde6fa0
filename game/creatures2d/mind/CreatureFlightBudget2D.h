#pragma once

// How readily a creature flies. Times in seconds.
struct CreatureEconomicalFlightSettings2D {
    bool preferWalking = true;
    float blockedBeforeFlight = 0.9f;       // the way on foot must be blocked this long
    float minimumGroundedSeconds = 3.5f;    // rest between flights
    float maximumContinuousFlight = 12;
    float airbornePathWait = 1.2f;          // without a route it lands after that
    float launchAttemptTimeout = 4;
    float retryUnavailableRoute = 2.5f;
    float flightCostMultiplier = 3, takeoffCost = 4;   // for whoever plans routes

    static float Safe(float x, float fallback, float min, float max);
    void Sanitize();
};

// A brain's account of its flights. Flying is the last resort: it needs rest before, and a blocked way on foot.
class CreatureFlightBudget2D {
public:
    using Settings = CreatureEconomicalFlightSettings2D;
    bool Permitted = false;
    float AirSeconds = 0, GroundSeconds = 0, BlockedSeconds = 0;
    int Starts = 0;

    void Reset(const Settings& settings);
    void Tick(float dt, bool airborne, bool stowedAndSupported, const Settings& settings);
    void ObserveGroundBlock(float dt, bool blocked, bool paused);
    bool TryPermit(bool capable, bool stowedAndSupported, const Settings& settings);
    void Renew() { permitAge = 0; }   // an unused permission lasts from now on
    void Revoke();
    bool RestRequested(const Settings& settings) const { return AirSeconds >= settings.maximumContinuousFlight; }

private:
    bool wasAirborne = false;
    float permitAge = 0;
};
