#pragma once

#include <string>

#include "engine/object/Component.h"

class FeedbackPlayer;

// What is heard of somebody who repairs: a sigh before he begins, joy when it is done. Added to him when he first does;
// the feedbacks are templates in CrewWorkFeedbacks.
class RepairWorkFeedback : public Component {
public:
    static Ref<RepairWorkFeedback> GetOrCreate(Object& actor);

    void BeginPreparation();
    void CancelPreparation();
    void WorkCompleted();
    void OnDisable();

private:
    Ref<FeedbackPlayer> Resolve(const std::string& feedback) const;
    void PlayInstead(Ref<FeedbackPlayer>& one, const char* feedback, const Ref<FeedbackPlayer>& other);
    Ref<FeedbackPlayer> sorrow, happy;
};
