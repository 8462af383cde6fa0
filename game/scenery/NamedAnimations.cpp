/*
 * Plays animations, feedback and attachment changes by authored names. AnimFromTimeline and
 * SetAnimationOnEnable pass their names straight on, while the idle controller runs a routine that
 * alternates a default animation with random ones. The attachment controller checks its skeleton
 * and slot before changing anything.
 */
#include "game/scenery/NamedAnimations.h"

#include "engine/animation/Animator.h"
#include "engine/animation/Feedback.h"
#include "engine/animation/Skeleton.h"
#include "engine/data/Log.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"

DESCRIBE(AnimFromTimeline, skeleton, Anim, AnimName1, AnimName2, AnimName3, AnimName4, AnimName5, AnimName6, fedback1, PlayAnim1, PlayAnim2, PlayAnim3,
         PlayAnim4, PlayAnim5, PlayAnim6, PlayFeedback1)
DESCRIBE(SetAnimationOnEnable, Anim, NameAnimation, LayerAnimation)
DESCRIBE(SkeletalAnimationController, skeleton, defaultAnimation, randomAnimations, randomStartDelayRange, randomAnimationDuration,
         timeBetweenRandomAnimations)
DESCRIBE(SkeletalAttachmentController, skeleton, slotName, attachmentName, EnableAttachment, DisableAttachment)

void AnimFromTimeline::PlayAnim1() { Anim->Play(AnimName1, 0); }
void AnimFromTimeline::PlayAnim2() { Anim->Play(AnimName2, 0); }
void AnimFromTimeline::PlayAnim3() { Anim->Play(AnimName3, 0); }
// Numbers 4 to 6 need the skeleton assigned, 1 to 3 the animator.
void AnimFromTimeline::PlayAnim4() { skeleton->Play(AnimName4); }
void AnimFromTimeline::PlayAnim5() { skeleton->Play(AnimName5); }
void AnimFromTimeline::PlayAnim6() { skeleton->Play(AnimName6); }
void AnimFromTimeline::PlayFeedback1() { fedback1->Play(); }

void SetAnimationOnEnable::OnEnable() { Anim->Play(NameAnimation, LayerAnimation); }

void SkeletalAnimationController::OnEnable() {
    if (!skeleton) return Log::Error("The skeleton component is not assigned", this);
    StartRoutine(Idle());
}

Routine SkeletalAnimationController::Idle() {
    // The default animation starts only after this delay, so figures enabled together fall out of
    // step.
    co_await Seconds(Random::Range(randomStartDelayRange.x, randomStartDelayRange.y));
    skeleton->Play(defaultAnimation);
    if (randomAnimations.empty()) {
        Log::Message("No random animations assigned!", this);
        co_return;
    }
    // With the default times a round takes 8 s: 5 of the default animation, then 3 for the random
    // one. The return comes after randomAnimationDuration, however long the chosen animation is.
    while (true) {
        co_await Seconds(timeBetweenRandomAnimations);
        skeleton->PlayOnce(Random::Of(randomAnimations));
        co_await Seconds(randomAnimationDuration);
        skeleton->Play(defaultAnimation);
    }
}

void SkeletalAttachmentController::Show(const std::string& attachment) {
    if (!skeleton) return Log::Error("The skeleton component is not set", this);
    // A slot name that doesn't exist ends in a log entry and leaves the figure as it was.
    if (!skeleton->FindSlot(slotName)) return Log::Error("Slot not found: " + slotName, this);
    skeleton->SetAttachment(slotName, attachment);
}
