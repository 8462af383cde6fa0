/*
 * Runs a list of effect steps against one clock. Playing resets the clock and starts the active
 * steps that have no delay; Update then starts the waiting ones, ends those whose duration is over
 * and raises `finished` after the longest active step. Initialise comes before the first play, so
 * that steps can record the values that Restore puts back.
 */
#include "engine/animation/Feedback.h"

#include <utility>

#include "engine/data/Log.h"
#include "engine/object/Describe.h"
#include "engine/time/Time.h"
#include "engine/time/TimeScale.h"

DESCRIBE(FeedbackStep, active, delay, duration)
DESCRIBE(FeedbackPlayer, realTime, playOnEnable, Initialise, Play, Stop, Restart, Restore)
DESCRIBE_FROM(SetActiveFeedback, FeedbackStep, target, on)
DESCRIBE_FROM(CallFeedback, FeedbackStep, called)
DESCRIBE_ENUM(PoseFeedback::Kind, PunchPosition, PunchRotation, PunchScale, ShakePosition, ShakeRotation, MoveTo, ScaleTo)
DESCRIBE_FROM(PoseFeedback, FeedbackStep, target, kind, amount, ease, vibrations, realTime)
DESCRIBE_FROM(TimeScaleFeedback, FeedbackStep, scale)

// A step that fails leaves the others undisturbed.
template <class Call>
static void Guarded(FeedbackStep& step, Call&& call) {
    try {
        call(step);
    } catch (const std::exception& error) {
        Log::Exception(error, &step);
    }
}

void FeedbackPlayer::Initialise() {
    initialised = true;
    for (const Ref<FeedbackStep>& step : Steps()) Guarded(*step, [](FeedbackStep& one) { one.Initialise(); });
}

void FeedbackPlayer::PlayStep(FeedbackStep& step) {
    // Listed before it plays, so a step whose Play throws still gets its End.
    if (step.duration > 0) lasting.emplace_back(&step);
    Guarded(step, [this](FeedbackStep& one) { one.Play(place, strength); });
}

void FeedbackPlayer::PlayAt(Vector3 position, float intensity) {
    if (!object->Active()) return;
    if (!initialised) Initialise();
    place = position;
    strength = intensity;
    time = 0;
    playing = true;
    waiting.clear();
    lasting.clear();
    for (const Ref<FeedbackStep>& step : Steps()) {
        if (!step->active) continue;
        if (step->delay > 0) waiting.push_back(step);
        else PlayStep(*step);
    }
}

void FeedbackPlayer::Update() {
    if (!playing) return;
    time += realTime ? Time::RealDelta() : Time::Delta();
    // Goes through a copy, because PlayStep and the erasing change the lists meanwhile. A long
    // frame can start a step here and end it in the loop below.
    for (const Ref<FeedbackStep>& step : std::vector(waiting)) {
        if (!step || time < step->delay) continue;
        std::erase(waiting, step);
        PlayStep(*step);
    }
    for (const Ref<FeedbackStep>& step : std::vector(lasting)) {
        // With a delay of 0.5 and a duration of 1, End comes once the clock reaches 1.5. A step
        // that is gone is just dropped.
        if (step && time < step->delay + step->duration) continue;
        std::erase(lasting, step);
        if (step) Guarded(*step, [](FeedbackStep& one) { one.End(); });
    }
    // A step may have stopped the player in the loops above; then `finished` stays silent.
    if (time < Duration() || !playing) return;
    // Cleared first, so a listener can play the sequence again and it stays playing.
    playing = false;
    finished.RaiseGuarded();
}

void FeedbackPlayer::Stop() {
    // A second Stop, or one from inside a step's own Stop, does nothing.
    if (!std::exchange(playing, false)) return;
    waiting.clear();
    lasting.clear();
    for (const Ref<FeedbackStep>& step : Steps()) Guarded(*step, [](FeedbackStep& one) { one.Stop(); });
}

void FeedbackPlayer::Restart() {
    Stop();
    // A place of zero counts as none given.
    PlayAt(place == Vector3() ? object->Position() : place, strength);
}

void FeedbackPlayer::Restore() {
    Stop();
    if (!initialised) return;
    for (const Ref<FeedbackStep>& step : Steps()) Guarded(*step, [](FeedbackStep& one) { one.Restore(); });
}

float FeedbackPlayer::Duration() const {
    float longest = 0;
    for (const Ref<FeedbackStep>& step : Steps()) {
        // Steps run side by side, so 0.2 + 0.5 and 0.6 + 0 give 0.7.
        if (step->active) longest = std::max(longest, step->delay + step->duration);
    }
    return longest;
}

void FeedbackPlayer::OnEnable() {
    if (playOnEnable) Play();
}

void PoseFeedback::Initialise() {
    position = Moved().LocalPosition();
    scale = Moved().LocalScale();
}

void PoseFeedback::Play(Vector3, float intensity) {
    tween.Kill();
    Ref<Object> moved = &Moved();
    // Intensity scales punches and shakes; MoveTo and ScaleTo go to the amount as authored.
    Vector3 by = amount * intensity;
    switch (kind) {
        case Kind::PunchPosition: tween = Tweens::PunchPosition(moved, by, duration, vibrations); break;
        case Kind::PunchRotation: tween = Tweens::PunchRotation(moved, by, duration, vibrations); break;
        case Kind::PunchScale: tween = Tweens::PunchScale(moved, by, duration, vibrations); break;
        case Kind::ShakePosition: tween = Tweens::ShakePosition(moved, by, duration, vibrations); break;
        case Kind::ShakeRotation: tween = Tweens::ShakeRotation(moved, by, duration, vibrations); break;
        case Kind::MoveTo: tween = Tweens::MoveLocal(moved, amount, duration).SetEase(ease); break;
        case Kind::ScaleTo: tween = Tweens::Scale(moved, amount, duration).SetEase(ease); break;
    }
    tween.SetRealTime(realTime);
}

void PoseFeedback::Restore() {
    tween.Kill();
    Moved().SetLocalPosition(position);
    Moved().SetLocalScale(scale);
}

void TimeScaleFeedback::Play(Vector3, float) {
    // Without a duration no wait is set up, and the scale holds until something resets it.
    TimeScale::MoveTo(scale);
    // The slowed game's own clock would make it last too long.
    if (duration > 0) Tweens::Wait(duration, [] { TimeScale::Reset(); }).SetRealTime().SetTarget(this);
}

void TimeScaleFeedback::Stop() { TimeScale::Reset(); }
