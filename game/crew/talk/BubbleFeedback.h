#pragma once

#include "engine/animation/Feedback.h"

class Iko_Potrzebuje;
class Sprite;

// Shows a picture in a bubble for as long as the step lasts.
class BubbleFeedback : public FeedbackStep {
public:
    Ref<Iko_Potrzebuje> bubble;
    Ref<Sprite> picture;
    Color color = Color::White;   // of the bubble: needs stand out from chatter

    void Play(Vector3 position, float intensity) override;
    void Stop() override;

private:
    Tween hiding;
};
