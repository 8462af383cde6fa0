/*
 * Keeps an object on the branch nearest to the captain, offers him to trim it and gathers ripe
 * fruit around him. Update repeats this on real time: RefreshTarget runs the search, and
 * TryGetTarget moves the object and sets targetCell, by which CanInteract and RefreshFocusedAction
 * decide. Both BeginTrimming and TrimCurrentTarget search again within reach before they act. The
 * enabled instances share a static list, which serves the search and the release across rooms.
 */
#include "game/ship/plants/PlantRoomInteractable.h"

#include <algorithm>
#include <utility>

#include "engine/object/Describe.h"
#include "engine/time/Time.h"
#include "game/captain/PlayerStateMenager.h"
#include "game/captain/needs/CaptainSleepController.h"
#include "game/common/MyFunction.h"
#include "game/hud/buttons/DropButtonManager.h"
#include "game/interiors/Room.h"
#include "game/ship/plants/RoomPlantGrowth.h"

DESCRIBE(PlantRoomInteractable)

static float Now() { return static_cast<float>(Time::RealNow()); }

void PlantRoomInteractable::Initialize(const Ref<RoomPlantGrowth>& ofRoom) {
    growth = ofRoom;
    RefreshTarget(true);
}

void PlantRoomInteractable::OnEnable() {
    if (std::ranges::find(ActiveInstances, Ref<PlantRoomInteractable>(this)) == ActiveInstances.end()) ActiveInstances.emplace_back(this);
}

void PlantRoomInteractable::OnDisable() {
    // Gives the button back before the instance leaves the list, since ReleaseAllTrimActions
    // reaches only listed ones.
    OnUnfocused();
    std::erase(ActiveInstances, Ref<PlantRoomInteractable>(this));
    targetCell = -1;
}

void PlantRoomInteractable::Update() {
    const Ref<Object> captain = MyFunction::Shared()->Player;
    constexpr float Slow = 1;   // world units a second
    const Vector3 captainIs = captain ? captain->Position() : Vector3();
    // The limit is a speed: in a frame of 0.02 s a move of more than 0.02 units counts as a step.
    // HasTimeForIt measures from the last one.
    if (Distance(std::exchange(captainWas, captainIs), captainIs) > Slow * Time::Delta()) lastStep = Now();
    // Nothing is collected while game time stands still, though the interval itself is real time.
    // A round takes up to three fruits and ends at the first failure.
    if (Time::Delta() > 0 && Now() >= nextCollect) {
        nextCollect = Now() + RefreshInterval;
        for (int i = 0; i < FruitCollectBatchSize && growth && captain && captain->Active(); ++i) {
            if (!growth->TryCollectNearbyFruitToRoomStorageOrBin(captain->Position(), InteractionDistance)) break;
        }
    }
    if (Now() < nextRefresh) return;
    RefreshTarget(false);
    if (focused) RefreshFocusedAction();
}

// --- The nearest branch

void PlantRoomInteractable::RefreshTarget(bool force) {
    // CanInteract calls this as well, so unforced calls within 0.2 s keep the last target instead
    // of searching again.
    if (!force && Now() < nextRefresh) return;
    nextRefresh = Now() + RefreshInterval;
    const Ref<Object> captain = MyFunction::Shared()->Player;
    Vector3 at;
    targetCell = -1;
    // The search has no limit here, so the object may stand on a branch far away. CanInteract
    // checks the distance afterwards.
    if (captain) TryGetTarget(captain->Position(), RoomPlantGrowth::Unlimited, at);
}

bool PlantRoomInteractable::TryGetTarget(Vector3 playerPosition, float maxDistance, Vector3& worldPosition) {
    // On failure there is no target, the object stays where it was and worldPosition is its
    // present place.
    targetCell = -1;
    worldPosition = object->Position();
    int cell = -1;
    Vector3 at;
    if (!growth || !growth->TryGetNearestCuttableNode(playerPosition, maxDistance, cell, at)) return false;
    targetCell = cell;
    worldPosition = at;
    object->SetPosition(at);
    return true;
}

bool PlantRoomInteractable::TryGetNearestGlobalTarget(Vector3 playerPosition, float maxDistance, Ref<PlantRoomInteractable>& owner, int& cell, Vector3& worldPosition) {
    owner = nullptr;
    cell = -1;
    worldPosition = playerPosition;
    // Distances are compared squared, so a reach of 3.5 becomes 12.25. Unlimited is used as it is,
    // without squaring.
    float nearest = maxDistance >= RoomPlantGrowth::Unlimited ? RoomPlantGrowth::Unlimited : maxDistance * maxDistance;
    std::erase_if(ActiveInstances, [](const Ref<PlantRoomInteractable>& one) { return !one; });
    // Runs from the last entry to the first. An equal distance replaces the earlier find, so in a
    // tie the instance nearer the front of the list wins.
    for (size_t i = ActiveInstances.size(); i-- > 0;) {
        const Ref<PlantRoomInteractable>& one = ActiveInstances[i];
        int its = -1;
        Vector3 at;
        if (!one->growth || !one->growth->TryGetNearestCuttableNode(playerPosition, maxDistance, its, at)) continue;
        const float distance = (at - playerPosition).LengthSquared();
        if (distance > nearest) continue;
        nearest = distance;
        owner = one;
        cell = its;
        worldPosition = at;
    }
    if (!owner) return false;
    // Only the winner gets the target and is moved. The other instances keep theirs.
    owner->targetCell = cell;
    owner->object->SetPosition(worldPosition);
    return true;
}

// --- What he is offered

Ref<PlayerStateMenager> PlantRoomInteractable::Captain() {
    const Ref<Object> captain = MyFunction::Shared()->Player;
    // The state is looked up once and kept. OnFocused replaces it with that of whoever focuses.
    if (!playerState && captain) playerState = captain->Get<PlayerStateMenager>();
    return playerState;
}

bool PlantRoomInteractable::IsPlayerTrimming() { return Captain() && playerState->IsPlantTrimming(); }

// A grown vine is everywhere: who walks through the room or sleeps there isn't asked.
bool PlantRoomInteractable::HasTimeForIt() {
    constexpr float Stands = 0.5f;   // s
    const Ref<CaptainSleepController> sleep = Captain() ? playerState->object->Get<CaptainSleepController>() : nullptr;
    return Now() - lastStep > Stands && !(sleep && sleep->IsSleeping());
}

bool PlantRoomInteractable::CanInteract(float Dyst) {
    RefreshTarget(false);
    const bool handsFull = Captain() && playerState->CurrentState() == playerState->NiesieState.get();
    const Ref<Object> captain = MyFunction::Shared()->Player;
    const bool here = captain && object->GetAbove<Room>()->Contains(captain->Position().XY());   // leaves hang over into the next room
    return here && !handsFull && !IsPlayerTrimming() && HasTimeForIt() && targetCell >= 0 && Dyst <= InteractionDistance;
}

void PlantRoomInteractable::OnFocused(Ref<Object> ObiektPlayer) {
    focused = true;
    playerState = ObiektPlayer ? ObiektPlayer->Get<PlayerStateMenager>() : nullptr;
    RefreshTarget(true);
    RefreshFocusedAction();
}

void PlantRoomInteractable::OnUnfocused() {
    focused = false;
    ReleaseAction();
}

void PlantRoomInteractable::ReleaseAction() {
    // Cleared even without a button manager, so the next RefreshFocusedAction can make the offer
    // anew.
    offered = false;
    if (DropButtonManager::instance) DropButtonManager::instance->ReleaseAction(this);
}

void PlantRoomInteractable::ReleaseAllTrimActions() {
    // Walks a copy, so the list may change while actions are being released.
    for (const Ref<PlantRoomInteractable>& one : std::vector(ActiveInstances)) {
        if (one) one->ReleaseAction();
    }
}

void PlantRoomInteractable::RefreshFocusedAction() {
    if (!DropButtonManager::instance) return;
    if (targetCell < 0 || IsPlayerTrimming()) return ReleaseAction();
    // Update comes here at each refresh while focused. The flag keeps it from requesting the same
    // action again and again.
    if (offered) return;
    offered = true;
    DropButtonManager::instance->RequestAction(this, "Przytnij", [self = Ref<PlantRoomInteractable>(this)] { if (self) self->BeginTrimming(); }, TrimActionPriority);
}

void PlantRoomInteractable::BeginTrimming() {
    Vector3 at;
    // The known target may be up to 0.2 s old and out of reach, so it is sought again within 3.5
    // units from where he stands now.
    if (!Captain() || !TryGetTarget(playerState->object->Position(), InteractionDistance, at)) return;
    ReleaseAction();
    playerState->StartPlantTrimming(this);
}

int PlantRoomInteractable::TrimCurrentTarget(Vector3 playerPosition) {
    Vector3 at;
    if (!TryGetTarget(playerPosition, InteractionDistance, at)) return 0;
    // TryGetTarget has just set targetCell and has made sure that growth exists. The forced
    // refresh after the cut finds the next branch at once.
    const int removed = growth->RemoveSingleCell(targetCell, false);
    RefreshTarget(true);
    return removed;
}
