/*
 * Small components that pass one happening on to other objects: being switched on or off, a
 * trigger contact, a touch, a controls stop or a timer. Each works by itself and acts directly on
 * the references assigned to it.
 */
#include "game/scenery/Switches.h"

#include "engine/animation/Animator.h"
#include "engine/animation/Feedback.h"
#include "engine/data/Log.h"
#include "engine/input/Input.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Contact.h"
#include "engine/render/SpriteRenderer.h"

DESCRIBE(OnDisableWlaczObj, ObjDoWlaczenia)
DESCRIBE(OnEnableDisable_Event, WlaczNaDisableToCoWlaczone, WylaczNaOnEnable, OnEnableEvent, OnDisableEvent)
DESCRIBE(OnTrigger2dEvent, OnEnter, Warstwa)
DESCRIBE(WylaczKolider, Kolider, iSterowanie)
DESCRIBE(ChangeLayerWhenTouching, MyDefaultLayer, MyNewLayer)
DESCRIBE(OnDisableTurnOnFFPlayer, player)
DESCRIBE(OnEnableWylaczSpriteRend, spriteRenderer)
DESCRIBE(OnEnableWlaczFeedbackPlayer, Target)
DESCRIBE(WlaczWylaczAnim, objectA, objectB, switchInterval, Toggle)

void OnDisableWlaczObj::OnEnable() {
    for (const Ref<Object>& one : ObjDoWlaczenia) one->SetActive(false);
}

void OnDisableWlaczObj::OnDisable() {
    for (const Ref<Object>& one : ObjDoWlaczenia) {
        // References that have become empty by now are skipped.
        if (one) one->SetActive(true);
    }
}

void OnEnableDisable_Event::OnEnable() {
    // Raised before the switching, so listeners still find the objects as they were.
    OnEnableEvent.Raise();
    for (const Ref<Object>& one : WylaczNaOnEnable) one->SetActive(false);
}

void OnEnableDisable_Event::OnDisable() {
    OnDisableEvent.Raise();
    if (!WlaczNaDisableToCoWlaczone) return;
    for (const Ref<Object>& one : WylaczNaOnEnable) {
        if (one) one->SetActive(true);
    }
}

void OnTrigger2dEvent::OnTriggerBegin(const Contact& contact) {
    if (Warstwa.Has(contact.Layer())) OnEnter.Raise();
}

void WylaczKolider::iSterowanie(bool Stop) { Kolider->SetEnabled(!Stop); }

void ChangeLayerWhenTouching::Update() {
    bool now = false;
    for (const Touch& touch : Input::Touches()) now |= touch.phase != TouchPhase::Ended && touch.phase != TouchPhase::Cancelled;
    // Acts only on a change, so a layer set elsewhere lasts until a touch next begins or ends.
    // Further fingers change nothing while one is down.
    if (now == touched) return;
    touched = now;
    object->layer = now ? MyNewLayer : MyDefaultLayer;
}

// Forgetting the touch makes a finger still down at the next enabling count as new.
void ChangeLayerWhenTouching::OnDisable() { touched = false; }

void OnDisableTurnOnFFPlayer::OnDisable() { player->Stop(); }

void OnEnableWylaczSpriteRend::OnEnable() { spriteRenderer->SetEnabled(false); }

// Both parameters are taken by value because the routine resumes after its caller has returned.
static Routine PlayNext(Ref<FeedbackPlayer> player, std::string name) {
    co_await NextFrame();
    // Checked after the wait, since the player may be missing or gone by then.
    if (player) player->Play();
    Log::Message("OnEnableWlaczFeedbackPlayer " + name);
}

void OnEnableWlaczFeedbackPlayer::Start() {
    if (Target) StartRoutine(PlayNext(Target->Get<FeedbackPlayer>(), object->name));
}

void WlaczWylaczAnim::OnEnable() {
    // The first swap comes at once, the next after switchInterval.
    Toggle();
    CallLater("Toggle", switchInterval, switchInterval);
}

void WlaczWylaczAnim::Toggle() {
    // B takes the state A had, so even if both begin active, exactly one is after the first swap.
    bool first = objectA->ActiveSelf();
    objectA->SetActive(!first);
    objectB->SetActive(first);
}
