/*
 * Two small scene behaviours: one sets its rotation anew after the updates of each frame, the
 * other waits a frame and then plays a feedback sequence.
 */
#include "game/flow/components/SceneHelpers.h"

#include "engine/animation/Feedback.h"
#include "engine/object/Describe.h"

DESCRIBE(noRot, RotOffsetZ)
DESCRIBE(OnEnableWlaczFeedbackPlayer, Target)

void noRot::LateUpdate() { object->SetEulerAngles({0, 0, RotOffsetZ}); }

static Routine PlayNext(Ref<FeedbackPlayer> player, std::string name) {
    co_await NextFrame();
    // The player may be gone after the wait.
    if (player) player->Play();
    Log::Message("OnEnableWlaczFeedbackPlayer " + name);
}

void OnEnableWlaczFeedbackPlayer::Start() {
    if (Target) StartRoutine(PlayNext(Target->Get<FeedbackPlayer>(), object->name));
}
