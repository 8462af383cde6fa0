#pragma once

#include <memory>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "game/crew/talk/CrewConversationNeeds.h"

class CharacterAnimationController;
class CrewConversationVoice;
class FeedbackPlayer;
class ObslugaZachowania;
class PlayerStateMenager;
class SimpleAudioEvent;
class StanNaWierzchu;

// How long the captain has been lingering near somebody.
class CrewConversationPresence {
public:
    static constexpr float RequiredSeconds = 3, GapSeconds = 0.6f;
    bool Observe(bool nearby, float now);   // true: long enough
    void Reset() { tracking = false; }

private:
    bool tracking = false;
    float since = 0, lastSeen = 0;
};

// A crew member tells the captain, who stands or lingers near him, what is on his mind, and the captain answers. Nobody
// says much: it is icons, faces and voices. One talk at a time, and some time between two; only a fire is told at once.
class CrewConversation : public Component {
public:
    float conversationRange = 2.5f;
    float crewCooldown = 60, captainCooldown = 15;   // s
    float stationarySeconds = 0.7f;                  // the captain stands so long before
    CrewConversationTopic Topic = CrewConversationTopic::None;   // of this talk or the last one
    Ref<SimpleAudioEvent> voiceHappy, voiceSad, voiceCaptain;
    Ref<FeedbackPlayer> fireIcon;

    static inline Ref<CrewConversation> activeConversation;
    static inline float nextCaptainConversation = 0;
    static void ResetStatics();

    bool IsConversing() const { return state != nullptr; }
    bool CanAttemptApproach() const;                 // it is time for another talk
    bool ShipIsQuiet() const;                        // nobody attacks, builds or runs from flames
    // `fromPresence`: the captain lingers and may move on. `allowPositioning`: he may step aside first when they stand too close.
    bool TryBeginInternal(Ref<PlayerStateMenager> player, bool fromPresence, bool allowPositioning);
    void Cancel();

    // For the state.
    void EnterPresentation();
    void Tick();
    void Release();

    void OnEnable();
    void Update();
    void OnDisable();

private:
    bool CaptainCanTalk(bool stationary) const;
    bool WithinRange(float range, float height) const;
    bool Nearby() const;
    bool NearFlames() const;
    bool CanContinue() const;
    bool ObservePresence();
    Ref<FeedbackPlayer> SelectIcon() const;

    Ref<ObslugaZachowania> crew;
    Ref<PlayerStateMenager> actor, captain;
    Ref<CharacterAnimationController> crewAnimation, captainAnimation;
    Ref<CrewConversationVoice> crewVoice, captainVoice;
    std::shared_ptr<StanNaWierzchu> state;
    CrewConversationPresence presence;
    Vector3 lastCaptainPosition, startCaptainPosition;
    float nextAttempt = 0, nextCrewConversation = 0, nearbySince = 0, nextFacing = 0;   // game time
    bool wasNearby = false, presenceConversation = false;
    int phase = 0;
    float phaseUntil = 0;
};
