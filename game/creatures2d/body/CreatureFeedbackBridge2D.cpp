/*
 * Buffers a creature's signals in a ring of 64 and hands them out in LateUpdate. Contacts, shots
 * of the aim and calls of NotifyWeaponFired all go through Enqueue. LateUpdate takes the oldest
 * first, drops what is stale, unseen, too frequent or over the budget, and passes the rest to the
 * channel of its kind and then to FeedbackDispatched. A reset empties the ring and raises
 * resetVersion, which stops a LateUpdate that is still running.
 */
#include "game/creatures2d/body/CreatureFeedbackBridge2D.h"

#include "engine/object/Describe.h"
#include "engine/render/Camera.h"
#include "engine/time/Time.h"
#include "game/creatures2d/body/ProceduralCreature2D.h"
#include "game/creatures2d/look/CreatureAim2D.h"

DESCRIBE(CreatureFeedbackReceiver2D, onlyPartIndex)
DESCRIBE(CreatureFeedbackChannel2D, enabled, minimumInterval, receivers, onBodyPart, onPartIndex, onDirection,
         onIntensity, onPosition, onTrigger)
DESCRIBE(CreatureFeedbackBridge2D, footPlanted, landed, impact, weaponFired, listenToDemoShots, onPresentationReset,
         maximumEventsPerFrame, maximumEventAge, cullOutsideCamera, feedbackCamera, viewportMargin,
         suppressFootEffectsOnLanding, ClearPending, ResetBridge)

void CreatureFeedbackReceiver2D::Receive(const CreatureSignal2D& signal) {
    if (ActiveAndEnabled() && (onlyPartIndex < 0 || onlyPartIndex == signal.partIndex)) Play(signal);
}

// Receivers come first, then one event for each value. The plain trigger is last, so whoever acts
// on it has already been given the values of the same signal.
void CreatureFeedbackChannel2D::Dispatch(const CreatureSignal2D& signal) const {
    for (const Ref<CreatureFeedbackReceiver2D>& receiver : receivers) {
        if (receiver) receiver->Receive(signal);
    }
    onBodyPart.Raise(static_cast<int>(signal.bodyPart));
    onPartIndex.Raise(signal.partIndex);
    onDirection.Raise(signal.direction);
    onIntensity.Raise(signal.intensity);
    onPosition.Raise(signal.position);
    onTrigger.Raise();
}

void CreatureFeedbackBridge2D::OnEnable() {
    creature = object->Get<ProceduralCreature2D>();
    ClearPending();
    // Done before the check for a creature, as an aim on the same object can send shots without
    // one.
    ListenToAim(object->Get<CreatureAim2D>());
    if (!creature) return;
    creature->ContactSignal.Add(this, &CreatureFeedbackBridge2D::Enqueue);
    creature->PresentationReset.Add(this, &CreatureFeedbackBridge2D::ResetBridge);
}

// Every handler must come off here, because OnEnable adds them again and a signal would otherwise
// arrive twice.
void CreatureFeedbackBridge2D::OnDisable() {
    if (creature) {
        creature->ContactSignal.Remove(this, &CreatureFeedbackBridge2D::Enqueue);
        creature->PresentationReset.Remove(this, &CreatureFeedbackBridge2D::ResetBridge);
    }
    if (aim) aim->VisualShotFired.Remove(this, &CreatureFeedbackBridge2D::OnDemoShot);
    ClearPending();
}

// The body makes its aim only when it is made itself.
void CreatureFeedbackBridge2D::Start() {
    if (!aim && creature) ListenToAim(creature->Aim);
}

// Does not leave a former aim, so it may be called only while none is connected, as in OnEnable
// and Start.
void CreatureFeedbackBridge2D::ListenToAim(Ref<CreatureAim2D> found) {
    aim = found;
    if (aim) aim->VisualShotFired.Add(this, &CreatureFeedbackBridge2D::OnDemoShot);
}

void CreatureFeedbackBridge2D::Enqueue(const CreatureSignal2D& signal) {
    if (!ActiveAndEnabled()) return;
    constexpr int Most = 64;
    // When the ring is full the new signal is lost and the waiting ones stay.
    if (count == Most) {
        ++DroppedEvents;
        return;
    }
    // Wraps around the end: with head 60 and 5 waiting, the new signal goes to slot 65 % 64 = 1.
    queue[static_cast<size_t>((head + count++) % Most)] = signal;
}

void CreatureFeedbackBridge2D::NotifyWeaponFired(int weaponIndex, Vector3 worldMuzzle, Vector3 worldDirection, float intensity) {
    Enqueue(CreatureSignal2D::Shot(creature, weaponIndex, worldMuzzle, worldDirection, intensity));
}

void CreatureFeedbackBridge2D::OnDemoShot(const CreatureSignal2D& signal) {
    if (listenToDemoShots) Enqueue(signal);
}

void CreatureFeedbackBridge2D::ClearPending() {
    queue.fill({});
    // Minus infinity lets the first signal of each slot through, whatever the channel's interval.
    lastDispatch.fill(-Infinity);
    head = count = 0;
    ++resetVersion;
}

// Listeners hear of the reset only after the queue is empty, so what they enqueue in response is
// kept.
void CreatureFeedbackBridge2D::ResetBridge() {
    ClearPending();
    onPresentationReset.Raise();
}

const CreatureFeedbackChannel2D& CreatureFeedbackBridge2D::ChannelOf(CreatureSignalKind2D kind) const {
    switch (kind) {
    case CreatureSignalKind2D::FootPlanted: return footPlanted;
    case CreatureSignalKind2D::Landed: return landed;
    case CreatureSignalKind2D::WeaponFired: return weaponFired;
    case CreatureSignalKind2D::Impact: break;
    }
    // Impact ends up here, and so would a kind without a case of its own.
    return impact;
}

bool CreatureFeedbackBridge2D::LandingPending() const {
    if (!suppressFootEffectsOnLanding || !landed.enabled) return false;
    // Looks through the whole queue, so a landing also silences foot signals that were queued
    // before it. A landing that is too old to be played silences nothing.
    for (int i = 0; i < count; ++i) {
        const CreatureSignal2D& signal = queue[static_cast<size_t>((head + i) % 64)];
        if (signal.kind == CreatureSignalKind2D::Landed && Time::Now() - signal.time <= maximumEventAge) return true;
    }
    return false;
}

bool CreatureFeedbackBridge2D::Seen(Vector3 position) const {
    if (!cullOutsideCamera || !feedbackCamera) return true;
    const Vector3 at = feedbackCamera->WorldToViewport(position);
    // The point must be in front of the camera; a margin of 0.1 accepts view coordinates from -0.1
    // to 1.1.
    return at.z > 0 && std::min(at.x, at.y) >= -viewportMargin && std::max(at.x, at.y) <= 1 + viewportMargin;
}

void CreatureFeedbackBridge2D::LateUpdate() {
    const bool landing = LandingPending();
    const int version = resetVersion;
    int budget = Clamp(maximumEventsPerFrame, 1, 64);
    // Handlers may enqueue or reset while this runs. The count taken at the start leaves new
    // signals for the next frame, and the other two conditions end the loop after a reset.
    for (int left = count; left > 0 && count > 0 && version == resetVersion; --left) {
        CreatureSignal2D signal = std::exchange(queue[static_cast<size_t>(head)], {});
        head = (head + 1) % 64;
        --count;

        const CreatureFeedbackChannel2D& channel = ChannelOf(signal.kind);
        if (!channel.enabled || (landing && signal.kind == CreatureSignalKind2D::FootPlanted)) continue;
        // Signals beyond the budget are dropped, not kept for the next frame, so feedback cannot
        // fall further and further behind.
        if (Time::Now() - signal.time > std::max(maximumEventAge, 0.01f) || budget == 0) {
            ++DroppedEvents;
            continue;
        }
        signal = signal.ForPresentation();
        if (!Seen(signal.position)) continue;

        // Every leg, weapon and body part has a rate of its own.
        const int slot = signal.kind == CreatureSignalKind2D::Impact
                             ? 36 + Clamp(signal.partIndex, 0, 8) + 9 * Clamp(static_cast<int>(signal.bodyPart), 0, 8)
                             : static_cast<int>(signal.kind) * 9 + Clamp(signal.partIndex + 1, 0, 8);
        float& last = lastDispatch[static_cast<size_t>(slot)];
        // Signals skipped here or outside the view use no budget and do not count as dropped.
        if (signal.time - last < channel.minimumInterval) continue;
        // All bookkeeping comes before the dispatch: a receiver may reset the bridge, and a later
        // write would put an old time back into the cleared table.
        last = signal.time;
        LastSignal = signal;
        ++DispatchedEvents;
        --budget;
        channel.Dispatch(signal);
        FeedbackDispatched.Raise(signal);
    }
}
