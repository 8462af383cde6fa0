#pragma once

#include <string>

#include "engine/data/Shared.h"
#include "game/creatures2d/body/SurfaceAnchor2D.h"
#include "game/creatures2d/mind/CreatureNavigationProvider2D.h"
#include "game/creatures2d/motion/CreatureWorldQueries2D.h"
#include "game/enemies/mechs/Mechs.h"

struct CreatureLandingSite2D;

// Brings a mech from one shelf to another where it can't walk: by a leap on its legs, or by a short flight that begins with a
// crouch and a leap. It also tells what could be reached, without starting anything.
class CreatureQztTransit2D : public Component {
public:
    float maximumHopDistance = 9, maximumFlightDistance = 13;   // world units, across
    float hopCooldown = 2.8f;                    // s
    float preparationSeconds = 0.28f;            // of the crouch
    float preparationHeight = 0.9f;              // of the height it stands at

    std::string Reason = "chód";
    bool PreparingFlight = false;               // it crouches, before a leap too
    int Hops = 0, Flights = 0;

    bool Active() const { return active; }
    bool IsHop() const { return active && !flight; }
    bool Leaping() const { return active && jumpIssued && !flightRequested; }   // has left the ground, and not lit its engines
    Vector2 Destination() const { return pad.Point() + padOffset; }   // of the body's middle; moves with its ground
    int QueryCount() const { return queries.Queries; }
    float JumpHeight() const;

    // --- Where it shall go next, and how
    void SetPreferredDestination(Vector2 point, bool allowSingleSupport, bool requireFlight, bool flyAtGap);
    void ClearPreferredDestination();
    bool HasPreferredDestination() const { return havePreferredDestination; }
    Vector2 PreferredDestination() const { return preferredDestination; }
    bool SingleSupportDeparture() const { return havePreferredDestination && singleSupportDeparture; }
    bool DirectFlightRequested() const { return havePreferredDestination && directFlight; }
    bool PreferFlightAtGap() const { return havePreferredDestination && preferFlightAtGap; }

    // --- What can be reached: points of the body's middle
    bool CanReach(Vector2 end, bool allowFlight, bool flyAtGap);
    bool CanFlyTo(Vector2 end);

    // --- On the way
    bool TryBegin(const CreatureNavigationRequest2D& request);
    CreatureSteering2D Steer(const CreatureNavigationRequest2D& request);
    void ResetTransit();
    void RestorePreparation();

    void OnCreate();
    void OnDisable();

private:
    float Gravity() const;
    Vector2 CruisePoint(Vector2 end) const;
    bool WalkClear(Vector2 end);
    bool HopClear(Vector2 end);
    bool FlightClear(Vector2 end);
    bool MayDepart() const;
    bool TryPreferred(float across, float farthest, bool allowFlight);
    bool Activate(const CreatureLandingSite2D& site, bool allowFlight);
    void Crouch();
    bool StillGood();
    CreatureSteering2D Stop(CreatureNavStatus2D status);
    CreatureSteering2D Going(CreatureMoveIntent2D intent) const;
    bool Jumps();
    CreatureSteering2D SteerHop();
    CreatureSteering2D SteerTakeoff();
    CreatureSteering2D SteerFlight();

    Ref<CreatureQztTactics2D> tactics;
    Ref<CreatureAgentLife2D> life;
    Ref<ProceduralCreature2D> creature;
    Ref<CreatureAgentMotor2D> motor;
    Ref<CreatureCombatDriver2D> combat;
    Ref<CreatureLandingPlanner2D> landing;
    CreatureWorldQueries2D queries;

    Shared<CreatureTuning> crouchedTuning;       // whose height is lowered just now; none: nobody's
    float standingHeight = 0;
    SurfaceAnchor2D pad;
    Vector2 padOffset, cruise, preferredDestination;
    bool havePreferredDestination = false, singleSupportDeparture = false, directFlight = false, preferFlightAtGap = false;
    float preparationUntil = 0, startedAt = 0, nextPlanAt = 0, nextGuardAt = 0;   // game time
    bool active = false, flight = false, jumpIssued = false, observedAirborne = false, flightRequested = false, savedLedgeGuard = false;
    static inline int plannedFrame = -1;         // one of all mechs plans in a frame
};
