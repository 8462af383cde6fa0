#pragma once

#include <memory>

#include "engine/data/Shared.h"
#include "engine/math/Vector.h"
#include "engine/object/Component.h"

class AudioEvent_;
class CharacterAnimationController;
class FeedbackPlayer;
class ObslugaZachowania;
class PlayerStateMenager;
class StanRozmowa;
struct ZalogantData;

enum class CrewConversationTopic : int { None, Hungry, Tired, NoBed, LowMorale, Content };

// A crew member tells the captain, who stands or lingers near him, what is on his mind, and the captain answers. Nobody
// says a word: it is icons, faces and voices. One talk at a time, and some time between two.
class CrewConversation : public Component {
public:
    float conversationRange = 2.5f;
    float crewCooldown = 60, captainCooldown = 15;   // s
    float stationarySeconds = 0.7f;                  // the captain stands so long before
    CrewConversationTopic Topic = CrewConversationTopic::None;   // of this talk or the last one
    Ref<AudioEvent_> voiceHappy, voiceSad, voiceCaptain;

    static inline Ref<CrewConversation> activeConversation;
    static inline float nextCaptainConversation = 0;
    static void ResetStatics();

    static CrewConversationTopic Select(const ZalogantData& data, const Ref<Object>& crew);
    bool IsConversing() const { return state != nullptr; }
    bool TryBegin(Ref<PlayerStateMenager> player, bool fromPresence);
    void Cancel();

    // For the state.
    void EnterPresentation();
    void Tick();
    void Release();

    void OnEnable();
    void Update();
    void OnDisable();

private:
    bool ShipIsQuiet() const;
    bool CaptainCanTalk(bool stationary) const;
    bool WithinRange(float range, float height) const;
    bool Nearby() const;
    bool CanContinue() const;
    bool ObservePresence();
    Ref<FeedbackPlayer> SelectIcon() const;

    Ref<ObslugaZachowania> crew;
    Ref<PlayerStateMenager> captain;
    Ref<CharacterAnimationController> crewAnimation, captainAnimation;
    std::shared_ptr<StanRozmowa> state;
    Vector3 lastCaptainPosition, startCaptainPosition;
    float nextAttempt = 0, nextCrewConversation = 0;
    float nearbySince = 0, presentSince = -1, lastSeen = 0;   // presentSince below 0: he doesn't linger here
    bool wasNearby = false, presenceConversation = false;
    int phase = 0;
    float phaseUntil = 0;
};
