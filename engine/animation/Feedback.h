#pragma once

#include <vector>

#include "engine/animation/Tween.h"
#include "engine/object/AuthoredEvent.h"
#include "engine/object/Component.h"

// One step of a feedback sequence: a sound, a shake, a flash. Steps are components beside their player, in its order.
class FeedbackStep : public Component {
public:
    bool active = true;
    float delay = 0;       // s after the sequence began
    float duration = 0;    // s the step takes

    virtual void Initialise() {}
    virtual void Play(Vector3 position, float intensity) = 0;
    virtual void End() {}       // its duration is over
    virtual void Stop() {}
    virtual void Restore() {}   // the values from before the first play
};

// An authored list of effects that are played together: hurt, death, a button's pulse. Play it, at a place and with an
// intensity if need be.
class FeedbackPlayer : public Component {
public:
    bool realTime = false;
    bool playOnEnable = false;
    Event<> finished;

    void Initialise();
    void Play() { PlayAt(object->Position(), 1); }
    void PlayAt(Vector3 position, float intensity = 1);
    void Stop();
    void Restart();
    void Restore();
    bool IsPlaying() const { return playing; }
    float Duration() const;                       // s, of all active steps
    std::vector<Ref<FeedbackStep>> Steps() const { return object->GetAll<FeedbackStep>(); }

    void OnEnable();
    void OnDisable() { Stop(); }
    void Update();

private:
    void PlayStep(FeedbackStep& step);
    std::vector<Ref<FeedbackStep>> waiting, lasting;
    Vector3 place;
    float strength = 1, time = 0;
    bool playing = false, initialised = false;
};

// --- Steps that need nothing but the engine's core; sounds, particles and the camera bring their own.

// With a duration it switches back afterwards, or as soon as the sequence stops.
class SetActiveFeedback : public FeedbackStep {
public:
    Ref<Object> target;
    bool on = true;
    void Initialise() override { before = target && target->ActiveSelf(); }
    void Play(Vector3, float) override { target->SetActive(on); }
    void End() override { target->SetActive(!on); }
    void Stop() override { if (duration > 0) End(); }
    void Restore() override { target->SetActive(before); }

private:
    bool before = false;
};

class CallFeedback : public FeedbackStep {
public:
    AuthoredEvent<> called;
    void Play(Vector3, float) override { called.Raise(); }
};

// Swings or moves a target's position, rotation or scale.
class PoseFeedback : public FeedbackStep {
public:
    enum class Kind : uint8_t { PunchPosition, PunchRotation, PunchScale, ShakePosition, ShakeRotation, MoveTo, ScaleTo };
    Ref<Object> target;   // none: its own object
    Kind kind = Kind::PunchScale;
    Vector3 amount{0.2f, 0.2f, 0};
    Ease ease = Ease::Default;
    int vibrations = 6;
    bool realTime = false;

    void Initialise() override;
    void Play(Vector3 position, float intensity) override;
    void Stop() override { tween.Kill(); }
    void Restore() override;

private:
    Object& Moved() { return target ? *target : *object; }
    Tween tween;
    Vector3 position, scale;
};

class TimeScaleFeedback : public FeedbackStep {
public:
    float scale = 0.3f;
    void Play(Vector3, float) override;
    void Stop() override;
};
