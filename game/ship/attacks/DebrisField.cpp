/*
 * Moves a wreckage field through Offered, Active and Departing, never backwards, with one clock
 * that restarts at each change. The trigger or a caught find makes it Active, and every delivered
 * find counts down the rewards until the field leaves. A field holds the event card from Start
 * until it departs or is destroyed, whichever comes first. The finds report to their field, which
 * they look up while they still hang below it.
 */
#include "game/ship/attacks/DebrisField.h"

#include <cmath>
#include <utility>

#include "engine/data/Guid.h"
#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/physics/Contact.h"
#include "engine/render/Camera.h"
#include "engine/time/Time.h"
#include "game/common/GameplayMilestones.h"
#include "game/hints/Hints.h"
#include "game/hints/PointerManager.h"
#include "game/items/loot/ItemLoot.h"
#include "game/ship/attacks/DebrisFieldScheduler.h"
#include "game/ship/events/ShipEventGameplayBridge.h"
#include "game/ship/events/ShipEventManager.h"

DESCRIBE(DebrisFieldController, offeredDuration, inactivityDuration, removalGracePeriod, viewportMargin, driftVelocity, BeginDeparting)
DESCRIBE(DebrisFieldLootItem)
DESCRIBE(DebrisFieldSpinner, degreesPerSecond)

static constexpr const char* Card = ShipEventGameplayBridge::DebrisFieldEventId;

// --- The field

void DebrisFieldController::OnCreate() {
    ActiveInstance = this;
    // A fresh id for each field, so that the milestone of one isn't taken for that of another.
    achievementEventId = Guid::New();
}

void DebrisFieldController::Start() {
    registered = ShipEventGameplayBridge::TryStartDebrisField(object);
    // Without the card the field has no business here. registered stays false, so OnDestroy won't
    // resolve a card that belongs to something else.
    if (!registered) return Destroy(Ref<Object>(object));
    PublishCountdown();
    // The hint holds a reference and tests it first, as the field may be gone while the hint still
    // asks.
    Hints::Lead("ShipEvents/DebrisField/How", {object}, [field = Ref<DebrisFieldController>(this)] { return field && field->state == DebrisFieldState::Offered; });
}

void DebrisFieldController::PublishCountdown() {
    // Rounded up, so the card shows 1 until the time is really over: after 29.2 of 30 s the
    // remaining 0.8 s reads 1. It doesn't go below 0.
    if (ShipEventManager::Instance) ShipEventManager::Instance->TrySetRemainingSeconds(Card, std::max(static_cast<int>(std::ceil(offeredDuration - stateElapsed)), 0));
}

void DebrisFieldController::Update() {
    object->SetPosition(object->Position() + Vector3(driftVelocity * Time::Delta()));
    stateElapsed += Time::Delta();
    if (state == DebrisFieldState::Offered) {
        PublishCountdown();
        if (stateElapsed >= offeredDuration) BeginDeparting();
    } else if (state == DebrisFieldState::Active) {
        if (stateElapsed >= inactivityDuration) BeginDeparting();
    } else {
        Bounds place(object->Position() + localFootprint.center, localFootprint.Size());
        // Counts only unbroken time out of view; a single frame in view sets it back to 0.
        outsideElapsed = DebrisFieldPlacement::IsOutsideViewport(place, Camera::Main(), viewportMargin) ? outsideElapsed + Time::Delta() : 0;
        if (outsideElapsed >= removalGracePeriod) Destroy(Ref<Object>(object));
    }
}

void DebrisFieldController::OnTriggerBegin(const Contact& contact) {
    if (contact.Tag() == "Player") Activate();
}

static void TakeArrowAway(const Ref<Object>& field) {
    if (PointerManager::instance) PointerManager::instance->RemovePointer(field);
}

void DebrisFieldController::Activate() {
    // Only an offered field can be woken. One that is departing goes on leaving, even if the
    // captain touches it.
    if (state != DebrisFieldState::Offered) return;
    TakeArrowAway(object);
    state = DebrisFieldState::Active;
    stateElapsed = 0;
    if (!ShipEventManager::Instance) return;
    // The countdown belongs to the offer, so the card gets an empty value for it and shows the
    // rewards instead.
    ShipEventManager::Instance->TrySetRemainingSeconds(Card, {});
    ShipEventManager::Instance->TrySetRemainingRewards(Card, remainingRewards);
}

void DebrisFieldController::RegisterActivity() {
    Activate();
    // Every sign of activity restarts the wait, so an active field leaves only after a full
    // inactivityDuration without one.
    if (state == DebrisFieldState::Active) stateElapsed = 0;
}

void DebrisFieldController::ConfirmRewardDelivered() {
    // Still counts while the field is departing, so a find towed home late isn't lost for the
    // milestone.
    if (remainingRewards <= 0) return;
    if (--remainingRewards == 0) GameplayMilestones::Report(MilestoneKind::ShipOpportunityCompleted, this, "debris:" + achievementEventId);
    RegisterActivity();
    if (remainingRewards == 0) BeginDeparting();
    else if (ShipEventManager::Instance) ShipEventManager::Instance->TrySetRemainingRewards(Card, remainingRewards);
}

void DebrisFieldController::BeginDeparting() {
    // The state is set and tested in one step, so a second call does nothing and the clock isn't
    // restarted.
    if (std::exchange(state, DebrisFieldState::Departing) == DebrisFieldState::Departing) return;
    TakeArrowAway(object);
    stateElapsed = 0;
    // Clearing the flag here keeps OnDestroy from resolving the card a second time.
    if (std::exchange(registered, false)) ShipEventGameplayBridge::TryResolveDebrisField();
}

void DebrisFieldController::OnDestroy() {
    // Another field may have taken the place already, and its entry must stay.
    if (ActiveInstance == this) ActiveInstance = nullptr;
    if (std::exchange(registered, false)) ShipEventGameplayBridge::TryResolveDebrisField();
}

// --- A find

void DebrisFieldLootItem::OnEnable() {
    // Must happen before the find is caught, because OnCaught takes it out of the field's
    // hierarchy. When enabled again later it keeps the owner it has.
    if (!owner) owner = object->GetAbove<DebrisFieldController>(true);
    object->Get<ItemLoot>()->OnZlapanyNaLine.Add(this, &DebrisFieldLootItem::OnCaught);
}

void DebrisFieldLootItem::OnDisable() { object->Get<ItemLoot>()->OnZlapanyNaLine.Remove(this, &DebrisFieldLootItem::OnCaught); }

void DebrisFieldLootItem::OnCaught() {
    // Stands before the check below, so each new catch of the same find counts as activity, while
    // the release happens once.
    if (owner) owner->RegisterActivity();
    if (std::exchange(claimed, true)) return;
    object->SetParent(nullptr, true);
    // From now on forces move it, and no longer the drifting field.
    if (Ref<Body> body = object->Get<Body>()) body->SetKind(BodyKind::Dynamic);
}

void DebrisFieldLootItem::ConfirmDelivered() {
    // The flag is set even if the field is gone. A find counts once, however often its delivery is
    // confirmed.
    if (!std::exchange(delivered, true) && owner) owner->ConfirmRewardDelivered();
}

void DebrisFieldSpinner::Update() { object->SetLocalEulerAngles(object->LocalEulerAngles() + Vector3(0, 0, degreesPerSecond * Time::Delta())); }
