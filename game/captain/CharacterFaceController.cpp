/*
 * Picks one expression for a figure out of several competing wishes and plays it on the animator's
 * own face layer. Callers only leave wishes with an end time or an owner; Refresh resolves them
 * anew each frame, so nothing has to be restored when one runs out. Turning the head goes another
 * way, through two skeleton events: the offset of the last frame is taken off before the animation
 * and a new one is added after the local pose.
 */
#include "game/captain/CharacterFaceController.h"

#include <algorithm>
#include <span>
#include <string_view>

#include "engine/animation/Animator.h"
#include "engine/animation/Skeleton.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/time/Time.h"
#include "game/captain/FigureLayer.h"
#include "game/captain/PlayerStateMenager.h"
#include "game/captain/needs/CaptainHungerController.h"
#include "game/captain/needs/CaptainSleepController.h"

DESCRIBE(CharacterFaceController, BeSurprised, BeHappy, ClearFireFear)

using Expression = CharacterFaceController::Expression;

// In the order of Expression, whose value is the index: Surprised is 5 and finds
// "Mina_Zaskoczona". A new expression needs its state at the same place.
static constexpr const char* States[] = {"Mina_Neutralna", "Mina_Smutna",   "Mina_Happy", "Mina_VeryHappy",   "Mina_VeryAngry",   "Mina_Zaskoczona",  "Mina_Skupiona",
                                         "Mina_Gada",      "Mina_HappyAnim", "Mina_GadaSmutny", "Mina_GadaWesoly", "Mina_Przerazony", "Mina_GadaPrzerazony"};
static const char* StateOf(Expression expression) { return States[static_cast<size_t>(expression)]; }

// Null without a target, or if the Skeleton isn't on the same object as the animator.
Ref<CharacterFaceController> CharacterFaceController::GetOrCreate(const Ref<Animator>& target) {
    return target && target->object->Get<Skeleton>() ? target->object->GetOrAdd<CharacterFaceController>() : nullptr;
}

void CharacterFaceController::OnEnable() {
    animator = object->Get<Animator>();
    skeleton = object->Get<Skeleton>();
    sleep = object->GetAbove<CaptainSleepController>();
    hunger = object->GetAbove<CaptainHungerController>();
    if (!skeleton) return;
    skeleton->beforeAnimation.Add(this, &CharacterFaceController::TurnHeadBack);
    skeleton->afterLocalPose.Add(this, &CharacterFaceController::TurnHead);
}

// The head is turned back before the handlers go, or the last offset would stay in the bone. The
// layer's weight must be cleared while its index is still known; it is looked up again after
// enabling. The mood survives.
void CharacterFaceController::OnDisable() {
    if (skeleton) {
        TurnHeadBack(*skeleton);
        skeleton->beforeAnimation.Remove(this, &CharacterFaceController::TurnHeadBack);
        skeleton->afterLocalPose.Remove(this, &CharacterFaceController::TurnHead);
    }
    if (animator && layer >= 0) animator->SetLayerWeight(layer, 0);
    conversationOwner = nullptr;
    conversationPartner = nullptr;
    workActor = nullptr;
    reactionUntil = fireFearUntil = attackFearUntil = headLookAngle = 0;
    shipAttackActive = false;
    layer = -1;
}

// --- Who wants what

void CharacterFaceController::SetMood(Expression value) { mood = value; }

// A new reaction replaces a running one, even with a shorter time; a negative time counts as zero.
void CharacterFaceController::PlayReaction(Expression value, float seconds) {
    reaction = value;
    reactionUntil = Time::Now() + std::max(seconds, 0.0f);
}

// Only ever prolongs: asking for 3 s while 5 are left leaves 5.
void CharacterFaceController::ShowFireFear(float seconds) { fireFearUntil = std::max(fireFearUntil, Time::Now() + std::max(seconds, 0.0f)); }
void CharacterFaceController::ClearFireFear() { fireFearUntil = 0; }

void CharacterFaceController::SetShipAttackActive(bool active) {
    // Repeating the same state must not put off the next fright, which is rolled anew below.
    if (shipAttackActive == active) return;
    shipAttackActive = active;
    attackFearUntil = 0;
    nextAttackFearAt = Time::Now() + NextAttackInterval(0.6f, 2.2f);
}

// From numbers of his own: no two are afraid at the same moments, and nothing else in the game rolls otherwise because of it.
float CharacterFaceController::NextAttackInterval(float least, float most) {
    // Zero means not seeded yet; the Id gives each figure a sequence of its own.
    if (attackRandomState == 0) attackRandomState = static_cast<uint32_t>(Id()) * 747796405u + 2891336453u;
    attackRandomState = attackRandomState * 1664525u + 1013904223u;
    // The low 24 bits divided by their largest value give 0 to 1, both ends included. The unsigned
    // product above may wrap round.
    return least + (most - least) * static_cast<float>(attackRandomState & 0xFFFFFF) / 16777215.0f;
}

// Judges the expression that wins now, so a sad mood beneath a happy reaction doesn't count.
bool CharacterFaceController::HasSadOrScaredExpression() const {
    Expression now = ResolveExpression();
    return now == Expression::Sad || now == Expression::Angry || now == Expression::TalkingSad || now == Expression::Scared || now == Expression::TalkingScared;
}

// BodyHasTheFace uses the animator unchecked, so it has to come after the test for it.
bool CharacterFaceController::CanConverse() { return ActiveAndEnabled() && animator && skeleton && !workActor && !BodyHasTheFace(); }

bool CharacterFaceController::BeginConversation(Ref<Entity> owner, Ref<CharacterFaceController> partner, Expression expression) {
    // The same owner may begin again and so change partner and expression; another is refused
    // until the first one ends it. Only this face is bound, not the partner's.
    if (!owner || !partner || !CanConverse() || (conversationOwner && conversationOwner != owner)) return false;
    conversationOwner = owner;
    conversationPartner = partner;
    conversationExpression = expression;
    return true;
}

void CharacterFaceController::SetConversationExpression(const Ref<Entity>& owner, Expression expression) {
    if (owner && owner == conversationOwner) conversationExpression = expression;
}

void CharacterFaceController::EndConversation(const Ref<Entity>& owner) {
    if (!owner || owner != conversationOwner) return;
    conversationOwner = nullptr;
    conversationPartner = nullptr;
}

void CharacterFaceController::BeginWorkReaction(Ref<PlayerStateMenager> actor) {
    // The same actor again is ignored, so the shock doesn't start over.
    if (!actor || actor == workActor) return;
    constexpr float WorkSurpriseSeconds = 0.7f;
    workActor = actor;
    // A player is scared in about 70 of 100 cases, anybody else is surprised without a roll.
    workPreparation = actor->isPlayer && Random::Value() < 0.7f ? Expression::Scared : Expression::Surprised;
    surpriseUntil = Time::Now() + WorkSurpriseSeconds;
    // Else an older reaction could come back once the work ends.
    reactionUntil = 0;
}

// The joy is an ordinary reaction, so it stays hidden if a conversation, fear or an attack on the
// ship outranks it.
void CharacterFaceController::CompleteWorkReaction() {
    EndWorkReaction();
    BeHappy();
}

Expression CharacterFaceController::ResolveExpression() const {
    float now = Time::Now();
    if (workActor) return now < surpriseUntil ? workPreparation : Expression::Focused;
    if (conversationOwner && conversationPartner) return conversationExpression;
    if (now < fireFearUntil || (shipAttackActive && now < attackFearUntil)) return Expression::Scared;
    // During an attack on the ship reactions are left out, and between two frights a merry mood
    // shows as Neutral.
    if (!shipAttackActive) return now < reactionUntil ? reaction : mood;
    bool merry = mood == Expression::Happy || mood == Expression::VeryHappy || mood == Expression::HappyAnimated;
    return merry ? Expression::Neutral : mood;
}

// --- Showing it

bool CharacterFaceController::BodyHasTheFace() {
    static constexpr std::string_view WithFace[] = {"Spi", "SpiWLozku", "JedzNaSiedzaco", "Ziewa", "Deth", "DethGround", "DethGround2", "Inkubator", "Inkubator-Shake"};
    static constexpr std::string_view HandsWithFace[] = {"JedzNaStojaco", "Fuj2", "Ziewa", "IdleAngry"};
    if ((sleep && sleep->IsSleeping()) || (hunger && hunger->IsEating())) return true;
    auto plays = [this](int on, std::span<const std::string_view> states) {
        // The next state counts too, so the face layer already gives way while the body fades into
        // such an animation.
        return std::ranges::any_of(states, [&](std::string_view state) { return animator->Current(on).name == state || animator->Next(on).name == state; });
    };
    // The layer count is tested first, as a figure may lack the work layer.
    return plays(0, WithFace) || (animator->LayerCount() > FigureLayer::Work && plays(FigureLayer::Work, HandsWithFace));
}

void CharacterFaceController::Update() {
    if (shipAttackActive && Time::Now() >= nextAttackFearAt) {
        // Fright and pause alternate: begun at 10 s and lasting 2, it ends at 12, and with a pause
        // of 5 the next one starts at 17.
        attackFearUntil = Time::Now() + NextAttackInterval(1.4f, 2.2f);
        nextAttackFearAt = attackFearUntil + NextAttackInterval(4, 8);
    }
    Refresh();
}

void CharacterFaceController::Refresh() {
    if (!animator || !skeleton) return;
    // Work that stops without being completed ends here, so no caller has to report it.
    if (workActor && !(workActor->ActiveAndEnabled() && workActor->IsRepairing())) EndWorkReaction();
    // Looked up until it is found, then kept.
    if (layer < 0 && (layer = animator->LayerIndex(LayerName)) < 0) return;
    bool shown = !BodyHasTheFace();
    animator->SetLayerWeight(layer, shown ? 1 : 0);
    if (!shown) return;
    Expression wanted = ResolveExpression();
    // Animators without a state for scared talking show plain fear.
    if (wanted == Expression::TalkingScared && !animator->HasState(layer, StateOf(wanted))) wanted = Expression::Scared;
    const char* state = StateOf(wanted);
    // Played only on a change; otherwise the clip would start again from 0 in each frame.
    if (animator->HasState(layer, state) && !animator->Current(layer).Is(state)) animator->Play(state, layer, 0);
}

Vector3 CharacterFaceController::HeadWorldPosition() const {
    const Bone* head = skeleton ? skeleton->FindBone("head") : nullptr;
    return head ? skeleton->WorldPosition(*head) : object->Position();
}

void CharacterFaceController::TurnHeadBack(Skeleton& from) {
    // The exchange leaves 0 behind, so a second call, as from OnDisable, takes nothing off twice.
    if (Bone* head = from.FindBone("head")) head->local.rotation -= std::exchange(appliedHeadOffset, 0);
}

bool CharacterFaceController::SomethingToLookAt(Vector3& place) const {
    // What he repairs goes before a partner, as work does in ResolveExpression.
    if (workActor && workActor->ObiektKtoryNapawiam) {
        place = workActor->ObiektKtoryNapawiam->Position();
    } else if (conversationPartner) {
        place = conversationPartner->HeadWorldPosition();
    } else {
        return false;
    }
    return true;
}

void CharacterFaceController::TurnHead(Skeleton& from) {
    Bone* head = from.FindBone("head");
    if (!head || !animator) return;
    float wanted = 0;
    if (Vector3 place; !BodyHasTheFace() && SomethingToLookAt(place)) {
        Vector3 way = object->ToLocal().Vector(place - HeadWorldPosition());
        // Only the size of the sideways part counts, so behind him gives the same tilt as in
        // front. A way of (-2, 0.5) gives about 14 degrees, (2, 1) gives 26.6 and is cut to 25.
        wanted = Clamp(AngleOf({std::fabs(way.x), way.y}), -25.0f, 25.0f);
    }
    // At 150 degrees a second the full 25 take a sixth of a second, and so does the way back to 0
    // when there is nothing to look at.
    headLookAngle = MoveTowards(headLookAngle, wanted, 150 * Time::Delta());
    head->local.rotation += headLookAngle;
    appliedHeadOffset = headLookAngle;
}
