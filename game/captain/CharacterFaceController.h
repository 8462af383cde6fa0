#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "engine/object/Ref.h"

class Animator;
class CaptainHungerController;
class CaptainSleepController;
class PlayerStateMenager;
class Skeleton;

// The face of a figure: one of thirteen expressions on the animator's layer "Miny". Several things may want one at the
// same time; repair work goes before a conversation, then come fear, a reaction and the mood. Animations that bring a
// face of their own (sleeping, the end) have it while they play.
class CharacterFaceController : public Component {
public:
    enum class Expression { Neutral, Sad, Happy, VeryHappy, Angry, Surprised, Focused, Talking, HappyAnimated, TalkingSad, TalkingHappy, Scared, TalkingScared };
    static constexpr const char* LayerName = "Miny";

    static Ref<CharacterFaceController> GetOrCreate(const Ref<Animator>& target);   // none without a skeleton

    void SetMood(Expression value);
    void PlayReaction(Expression value, float seconds);
    void BeSurprised() { PlayReaction(Expression::Surprised, 0.7f); }
    void BeHappy() { PlayReaction(Expression::HappyAnimated, 1.5f); }
    void ShowFireFear(float seconds);       // at least so long
    void ClearFireFear();
    void SetShipAttackActive(bool active);  // now and then he is afraid
    bool HasSadOrScaredExpression() const;

    // Held by whoever began it, until the same one ends it. He looks at the partner.
    bool CanConverse();
    bool BeginConversation(Ref<Entity> owner, Ref<CharacterFaceController> partner, Expression expression);
    void SetConversationExpression(const Ref<Entity>& owner, Expression expression);
    void EndConversation(const Ref<Entity>& owner);
    Vector3 HeadWorldPosition() const;

    // Repair work: a shock at the sight of it, then care, then joy. He looks at what he repairs.
    void BeginWorkReaction(Ref<PlayerStateMenager> actor);
    void FocusWorkReaction() { surpriseUntil = 0; }
    void CompleteWorkReaction();
    void EndWorkReaction() { workActor = nullptr; }

    void OnEnable();
    void Update();
    void OnDisable();

private:
    Expression ResolveExpression() const;
    bool BodyHasTheFace();
    bool SomethingToLookAt(Vector3& place) const;
    void Refresh();
    void TurnHeadBack(Skeleton& skeleton);
    void TurnHead(Skeleton& skeleton);

    float NextAttackInterval(float least, float most);

    Ref<Animator> animator;
    Ref<CaptainSleepController> sleep;              // the captain's needs; none for the crew
    Ref<CaptainHungerController> hunger;
    uint32_t attackRandomState = 0;
    Ref<Skeleton> skeleton;
    int layer = -1;
    Expression mood = Expression::Neutral, reaction = Expression::Neutral;
    float reactionUntil = 0, fireFearUntil = 0;     // s of game time
    bool shipAttackActive = false;
    float attackFearUntil = 0, nextAttackFearAt = 0;
    Ref<Entity> conversationOwner;
    Ref<CharacterFaceController> conversationPartner;
    Expression conversationExpression = Expression::Neutral;
    Ref<PlayerStateMenager> workActor;
    Expression workPreparation = Expression::Surprised;
    float surpriseUntil = 0;
    float headLookAngle = 0, appliedHeadOffset = 0; // degrees
};
