#pragma once

#include <memory>
#include <string>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"

class CrewConversation;
class ObslugaZachowania;
class PathAgent;
class PlayerStateMenager;
class StanNaWierzchu;

// Where two can stand and talk.
class CrewConversationMeetingPoint {
public:
    static constexpr float MinimumSeparation = 1.7f;   // their heads are wide
    static bool Separated(Vector3 crew, Vector3 captain) { return std::fabs(crew.x - captain.x) >= MinimumSeparation; }
    static bool TryFind(const Ref<Object>& crew, const Ref<Object>& captain, Vector3& point);   // beside the captain
    static bool Clear(const Ref<Object>& crew, const Ref<Object>& captain, Vector3 point);      // no wall, and nobody else
    static bool WallBetween(Vector3 from, Vector3 to, bool throughDoors = false);   // closed ones are walls to talkers, not to walkers
    static bool NearFlames(Vector3 place);
};

// Now and then one of the crew walks up to the captain, to tell him something; during a fire they come running. When they
// stand too close to talk, he steps aside. One at a time aboard.
class CrewConversationApproach : public Component {
public:
    static inline Ref<CrewConversationApproach> active;
    static inline float nextGlobalAttempt = 0;   // game time
    static bool HasActiveApproach() { return static_cast<bool>(active); }
    static void ResetStatics();

    std::string LastAttemptReason;               // why he didn't set off; empty: he did

    bool IsApproaching() const { return state != nullptr; }
    bool Begin(Ref<PlayerStateMenager> target, bool positioning, bool fromPresence);   // `positioning`: he only steps aside
    void Cancel();
    void DebugTryApproach();                     // now, if he may; tells the log

    // For the state.
    void Enter();
    void Tick();
    void Release();

    void OnEnable();
    void Update();
    void OnDisable() { Cancel(); }

private:
    std::string GetBlockReason(const Ref<PlayerStateMenager>& target, bool positioning, bool fromPresence) const;
    bool Quiet() const;
    static bool Available(const Ref<PlayerStateMenager>& one);
    void Schedule();
    void WaitBeside();

    Ref<ObslugaZachowania> crew;
    Ref<CrewConversation> conversation;
    Ref<PathAgent> agent;
    Ref<PlayerStateMenager> actor, captain;
    std::shared_ptr<StanNaWierzchu> state;
    bool positioningOnly = false, positioningFromPresence = false;
    Vector3 meetingPoint, captainOrigin, lastCaptainPosition, oldDestination;
    float oldSpeed = 0, boostedSpeed = 0;
    float nextAttempt = 0, deadline = 0, stationarySince = -1;   // game time; stationarySince below 0: he moves
};
