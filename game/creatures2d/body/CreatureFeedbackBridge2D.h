#pragma once

#include <array>
#include <vector>

#include "engine/object/AuthoredEvent.h"
#include "engine/object/Component.h"
#include "game/creatures2d/body/CreatureSignal2D.h"

class Camera;

using CreatureIntEvent2D = AuthoredEvent<int>;
using CreatureFloatEvent2D = AuthoredEvent<float>;
using CreatureVectorEvent2D = AuthoredEvent<Vector3>;

// Derive from it to play a sound, dust or a shake for a creature's signals.
class CreatureFeedbackReceiver2D : public Component {
public:
    int onlyPartIndex = -1;   // answers this leg or weapon alone; -1: all

    void Receive(const CreatureSignal2D& signal);
    virtual void Play(const CreatureSignal2D& signal) = 0;
};

// Where the signals of one kind go.
struct CreatureFeedbackChannel2D {
    bool enabled = true;
    float minimumInterval = 0;   // s between two signals of the same part
    std::vector<Ref<CreatureFeedbackReceiver2D>> receivers;
    CreatureIntEvent2D onBodyPart, onPartIndex;
    CreatureVectorEvent2D onDirection;
    CreatureFloatEvent2D onIntensity;
    CreatureVectorEvent2D onPosition;
    AuthoredEvent<> onTrigger;

    void Dispatch(const CreatureSignal2D& signal) const;
};

// Collects what happens to a creature in physics steps and hands it out after each frame, so much that a screen full of
// creatures neither stutters nor roars: limited in number, age, rate and to what the camera sees.
class CreatureFeedbackBridge2D : public Component {
public:
    static constexpr int Order = CreatureOrder::Feedback;

    CreatureFeedbackChannel2D footPlanted{.minimumInterval = 0.06f}, landed{.minimumInterval = 0.12f},
        impact{.minimumInterval = 0.03f}, weaponFired;
    bool listenToDemoShots = true;
    AuthoredEvent<> onPresentationReset;
    int maximumEventsPerFrame = 16;
    float maximumEventAge = 0.15f;         // s
    bool cullOutsideCamera = false;
    Ref<Camera> feedbackCamera;
    float viewportMargin = 0.1f;           // parts of the view
    bool suppressFootEffectsOnLanding = true;

    Event<const CreatureSignal2D&> FeedbackDispatched;
    int DroppedEvents = 0, DispatchedEvents = 0;
    CreatureSignal2D LastSignal;

    void Enqueue(const CreatureSignal2D& signal);
    void NotifyWeaponFired(int weaponIndex, Vector3 worldMuzzle, Vector3 worldDirection, float intensity);
    void ClearPending();
    void ResetBridge();
    void OnDemoShot(const CreatureSignal2D& signal);

    void OnEnable();
    void Start();
    void LateUpdate();
    void OnDisable();

private:
    std::array<CreatureSignal2D, 64> queue;
    std::array<float, 128> lastDispatch{};
    int head = 0, count = 0, resetVersion = 0;
    Ref<ProceduralCreature2D> creature;
    Ref<CreatureAim2D> aim;

    const CreatureFeedbackChannel2D& ChannelOf(CreatureSignalKind2D kind) const;
    bool LandingPending() const;
    bool Seen(Vector3 position) const;
    void ListenToAim(Ref<CreatureAim2D> found);
};
