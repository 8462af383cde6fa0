#pragma once

#include "engine/animation/Feedback.h"

// What a machine shows and sounds at a moment; nothing when none is given.
inline void Play(const Ref<FeedbackPlayer>& feedback) {
    if (feedback) feedback->Play();
}
