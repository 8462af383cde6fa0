#pragma once

#include "engine/object/Component.h"
#include "game/captain/needs/CaptainAtRest.h"

class AudioEvent_;
class CaptainHungerController;
class CaptainSleepSeat;
class CaptainStatusFeedbackQueue;
class FeedbackPlayer;
class Skeleton;
class Sypialnia;

// The captain gets tired aboard. When he is and nobody steers him, he goes to a free bed that is near, or to his seat in
// the cockpit, and sleeps; whoever steers him wakes him.
class CaptainSleepController : public Component {
public:
    static constexpr const char* FatigueSaveKey = "CaptainFatigue";
    float fatiguePerSecond = 0.25f, sleepyAt = 80;   // of 100
    float reminderInterval = 20;                     // s
    float idleBeforeSleeping = 0, sleepingDuration = 10;   // s
    float attractionRange = 4.5f, attractionSpeed = 6;     // world units, and a second
    Ref<FeedbackPlayer> sleepyFeedback, sleepingFeedback, satisfiedFeedback;
    Ref<AudioEvent_> satisfiedSound;

    float Fatigue() const { return fatigue; }        // from 0 to 100
    bool IsSleepy() const { return fatigue >= sleepyAt; }
    bool IsSleeping() const { return sleeping; }
    bool IsSleepingInChair() const { return sleeping && chair; }
    bool IsOnShip() const { return captain.IsOnShip(); }
    bool CanRest() const;                            // he has nothing else to do
    void CancelSleepingForAction();                  // he begins something
    void MakeSleepyForTest();

    void OnCreate();
    void OnEnable();
    void Update();
    void PhysicsStep();
    void OnDisable();

private:
    CaptainStatusFeedbackQueue& Notices() const;
    void Load();
    void Save();
    void Remind();
    void Approach();
    void FindPlace();
    bool OwnsPlace() const;
    void LeavePlace();
    void FallAsleep();
    void Wake(bool rested);
    void CloseEyes(Skeleton& figure);

    CaptainAtRest captain;
    Ref<Skeleton> skeleton;                          // while he sleeps
    Ref<CaptainHungerController> hunger;             // all notices of his body wait in one row, which it keeps
    const void* loadedSaveData = nullptr;            // the record that `fatigue` comes from
    float fatigue = 0, idleTime = 0, sleepingTime = 0, nextReminder = 0;
    bool sleeping = false;
    Ref<Sypialnia> bedroom;
    Ref<CaptainSleepSeat> chair;
    Ref<Object> anchor;                              // where he lies or sits
};
