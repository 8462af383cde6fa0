#pragma once

#include <deque>
#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"

class GameMenager;

// A line of figures: the first one leads, the others trail it as a soft chain.
class TeamMotionAnimator : public Component {
public:
    std::vector<Ref<Object>> segmentsPoses;   // the leader, then who follows
    Ref<Object> targetDir;                    // its right side orients the chain
    float targetDist = 0.06f;                 // world units between places in the chain
    float SmothSpeed = 0.5f;                  // s a follower lags behind, at rest
    float maxDistance = 0.5f;                 // a longer link tightens the chain
    float smoothSpeedDecreaseRate = 0.1f;     // so much a second
    Vector3 leaderWas;                        // where he was seen last

    void AddSegment(Ref<Object> t);
    void ClearSegments();
    void OczyszczamListe();                   // of those that are gone

    void Start() { SmothTemp = SmothSpeed; }
    void PhysicsStep();

private:
    std::vector<Vector3> segmentV;
    float SmothTemp = 0;                      // s, now
};

// Plays a place with a whole party instead of one hero: the player steers the leader, and when he is lost the next one.
class CharacterManager : public Component {
public:
    Ref<TeamMotionAnimator> TeamMotionAnimatorSkr;
    Ref<GameMenager> GameMenagerSkr;
    Ref<Object> piratePrefab;                 // template of one of them
    std::deque<Ref<Object>> pirateQueue;      // who waits, in order; not the leader
    Ref<Object> currentPlayer;                // the leader

    void Spamuj(Vector3 StartPoz);            // five of them, a step apart
    void SetNextPlayer();
    void RemovePirate();                      // somebody fell, and the party goes on
    bool GoesOn() const;                      // there is a party, and one of it lives
    void Reset();                             // those who wait go

    void OnEnable();
    void OnDisable();

private:
    void SpawnPirate(Vector3 place);
};
