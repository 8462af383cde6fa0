#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "game/captain/needs/CaptainAtRest.h"
#include "game/captain/needs/CaptainStatusFeedbackQueue.h"

class AudioEvent_;
class CaptainSleepController;
class Jadalnia;
class Sprite;

// The captain gets hungry aboard, from the third area on. He fetches a bowl of soup and eats it when he stands still: at a
// table that is near, or where he is. Who gets up early from the table holds an empty bowl, to be thrown away.
class CaptainHungerController : public Component {
public:
    static constexpr const char* HungerSaveKey = "CaptainHunger";
    float hungerPerSecond = 0.5f, hungryAt = 80;      // of 100
    float hungerReminderInterval = 20;                // s
    float idleBeforeEating = 1, eatingDuration = 5;   // s
    float seatAttractionRange = 4.5f, seatAttractionSpeed = 6;   // world units, and a second
    Ref<FeedbackPlayer> hungerFeedback, satisfiedFeedback;
    Ref<AudioEvent_> satisfiedSound;
    Ref<Sprite> emptyBowlSprite, emptyBowlRimSprite;  // the rim lies in front
    float emptyBowlScale = 1;                         // of one that nothing was in
    Vector2 bowlCarryOffset;                          // from where he carries other things

    float Hunger() const { return hunger; }           // from 0 to 100
    bool HungerUnlocked() const;
    bool IsHungry() const { return HungerUnlocked() && hunger >= hungryAt; }
    bool IsEating() const { return eating; }
    bool IsSeated() const { return seated; }
    bool HasFood() const;                             // soup
    bool HasBowl() const { return emptyBowl || HasFood(); }   // nothing else fits into his hands
    bool CanTakeFood() const;
    bool CanActOnShip() const;
    CaptainStatusFeedbackQueue& StatusFeedback() { return statusFeedback; }

    void CancelEatingForAction();                     // he begins something else
    void DropBowl();                                  // and what is in it
    void MakeHungryForTest() { hunger = 100; }

    void OnCreate();
    void OnEnable();
    void Update();
    void PhysicsStep();
    void LateUpdate();
    void OnDisable();

private:
    void Load();
    void Save();
    void OfferToThrowAway();
    void Remind();
    bool ApproachSeat();                              // false: none is near
    bool OwnsSeat() const;
    void FreeSeat();
    void StartEating(bool atTable);
    void StopEating(bool eaten, bool completed);
    Ref<Object> FullBowl() const;                     // in his hands; may be none
    void LeaveEmptyBowl();
    void RemoveSoup();
    void LiftBowl();
    void Satisfied();

    CaptainAtRest captain;
    CaptainStatusFeedbackQueue statusFeedback;
    Ref<CaptainSleepController> sleep;
    const void* loadedSaveData = nullptr;             // the record that `hunger` comes from
    float hunger = 0, idleTime = 0, eatingTime = 0, nextHungerReminder = 0;
    bool eating = false, seated = false, dropRequested = false;
    Ref<Jadalnia> diningRoom;
    Ref<Object> seat, emptyBowl;
    Ref<Object> offsetBowl;                           // the one that he carries, full or empty
    Vector3 bowlPositionBeforeOffset;
};
