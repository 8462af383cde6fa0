#pragma once

#include <string>
#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"

class Animator;
class FeedbackPlayer;
class Skeleton;

// Named animations for timelines and authored events: three of an animator, three of a skeleton.
class AnimFromTimeline : public Component {
public:
    Ref<Skeleton> skeleton;
    Ref<Animator> Anim;
    std::string AnimName1, AnimName2, AnimName3, AnimName4, AnimName5, AnimName6;
    Ref<FeedbackPlayer> fedback1;
    void PlayAnim1();
    void PlayAnim2();
    void PlayAnim3();
    void PlayAnim4();
    void PlayAnim5();
    void PlayAnim6();
    void PlayFeedback1();
};

class SetAnimationOnEnable : public Component {
public:
    Ref<Animator> Anim;
    std::string NameAnimation;
    int LayerAnimation = 0;
    void OnEnable();
};

// Breaks a figure's idling with other movements now and then.
class SkeletalAnimationController : public Component {
public:
    Ref<Skeleton> skeleton;
    std::string defaultAnimation = "Idle";
    std::vector<std::string> randomAnimations;
    Vector2 randomStartDelayRange{1, 5};         // s, from and to
    float randomAnimationDuration = 3, timeBetweenRandomAnimations = 5;   // s
    void OnEnable();

private:
    Routine Idle();
};

// Shows or hides one attachment of a figure.
class SkeletalAttachmentController : public Component {
public:
    Ref<Skeleton> skeleton;
    std::string slotName, attachmentName;
    void EnableAttachment() { Show(attachmentName); }
    void DisableAttachment() { Show(""); }

private:
    void Show(const std::string& attachment);
};
