/*
 * Plays one of two voice feedbacks for an actor, and silences the other before it does. Players
 * are looked up on first use and then kept in sorrow and happy.
 */
#include "game/captain/work/RepairWorkFeedback.h"

#include "engine/animation/Feedback.h"
#include "engine/object/Describe.h"
#include "engine/object/Object.h"
#include "engine/scene/ObjectFile.h"
#include "game/save/GameSettingsService.h"

DESCRIBE(RepairWorkFeedback)

Ref<RepairWorkFeedback> RepairWorkFeedback::GetOrCreate(Object& actor) { return actor.GetOrAdd<RepairWorkFeedback>(); }

Ref<FeedbackPlayer> RepairWorkFeedback::Resolve(const std::string& feedback) const {
    constexpr const char* Holder = "RepairWorkFeedbacks";
    Ref<Object> holder = object->FindChild(Holder);
    if (!holder) holder = Object::Create(Holder, object);
    // A child of that name under the holder goes before the template. With neither, the result is
    // null, nothing is heard, and the next call looks again.
    if (Ref<Object> own = holder->FindChild(feedback)) return own->Get<FeedbackPlayer>();
    Ref<Object> source = Templates::Find("CrewWorkFeedbacks/" + feedback);
    return source ? Copy(source, object->Position(), {}, holder)->Get<FeedbackPlayer>() : nullptr;
}

void RepairWorkFeedback::PlayInstead(Ref<FeedbackPlayer>& one, const char* feedback, const Ref<FeedbackPlayer>& other) {
    // Comes before the setting is asked, so the other voice stops even when voice reactions are
    // switched off.
    if (other) other->Stop();
    if (!GameSettingsService::VoiceReactionsEnabled()) return;
    if (!one) one = Resolve(feedback);
    if (one) one->PlayAt(object->Position());
}

void RepairWorkFeedback::BeginPreparation() { PlayInstead(sorrow, "FF_VoiceSorrow", happy); }
void RepairWorkFeedback::WorkCompleted() { PlayInstead(happy, "FF_VoiceHappy", sorrow); }

void RepairWorkFeedback::CancelPreparation() {
    if (sorrow) sorrow->Stop();
}

void RepairWorkFeedback::OnDisable() {
    CancelPreparation();
    if (happy) happy->Stop();
}
