#include "game/crew/tasks/FireAwareCrewAction.h"

#include <algorithm>
#include <utility>

#include "engine/ai/PathAgent.h"
#include "engine/animation/Animator.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/render/SkeletonRenderer.h"
#include "engine/time/Time.h"
#include "game/captain/CharacterAnimationController.h"
#include "game/crew/mind/ObslugaZachowania.h"
#include "game/crew/roster/ZalogaManager.h"
#include "game/interiors/Room.h"
#include "game/ship/hazards/RoomHazards.h"
#include "game/ship/layout/ShipRooms.h"

DESCRIBE_FROM(FireAwareCrewAction, TreeTask)

void FireAwareCrewAction::OnAwake() {
    host = Get<ObslugaZachowania>();
    agent = Get<PathAgent>();
    figure = Get<CharacterAnimationController>();
}

void FireAwareCrewAction::OnStart() {
    OnCrewStart();
    WaitForFire();
}

TaskStatus FireAwareCrewAction::OnUpdate() { return WaitForFire() ? TaskStatus::Running : OnCrewUpdate(); }

void FireAwareCrewAction::OnEnd() {
    if (!agent || !figure) return;   // he is being taken apart, and holds nothing any more
    Wait(false);
    nextCry = 0;
    OnCrewEnd();
}

static constexpr Vector2 Middle{0, CharacterAnimationController::FeetBelow};   // of his body, above his feet

Vector2 FireAwareCrewAction::Feet() const { return Position().XY() - Middle; }

void FireAwareCrewAction::Send(Vector2 ground) {
    agent->destination = Vector3(ground + Middle);
    agent->Search();
}

void FireAwareCrewAction::GoTo(Vector2 ground) { Send(goal = ground); }
bool FireAwareCrewAction::Arrived() const { return agent->ReachedEndOfPath(); }

void FireAwareCrewAction::StayAt(Vector2 place) {
    goal = place - Middle;
    agent->StayAt(place);
}

void FireAwareCrewAction::WalkTo(const Ref<Object>& thing) {
    const Vector2 there = thing->Position().XY();
    Ref<ShipRooms> ship = ZalogaManager::instance->SO_ShipRooms;
    Ref<Room> room = ship->RoomAt(there);
    GoTo({there.x, room ? room->GetBounds().Min().y : there.y - Middle.y});
}

void FireAwareCrewAction::GoSomewhereIn(const Room& room, float fromTheWalls) {
    const Bounds bounds = room.GetBounds();
    const float half = std::max(bounds.extents.x - fromTheWalls, 0.0f);
    GoTo({bounds.center.x + Random::Range(-half, half), bounds.Min().y});
}

// --- Poses

void FireAwareCrewAction::ShowPose(const char* state) {
    posing = figure->Stop = true;
    figure->animator->CrossFadeSeconds(state, 0.2f, 0);
}

void FireAwareCrewAction::ShowHands(const char* state) {
    handsPosing = true;
    figure->animator->CrossFadeSeconds(state, 0.1f, HandsLayer);
}

void FireAwareCrewAction::ShowTool(const char* state) {
    holdsTool = true;
    figure->animator->Play(state, ToolLayer, 0);
}

void FireAwareCrewAction::DrawAmongFurniture(int order) {
    Ref<SkeletonRenderer> body = object->GetBelow<SkeletonRenderer>();
    if (!std::exchange(amongFurniture, true)) drawnBefore = {body->sortingLayer, body->order};
    body->sortingLayer = "Props_MyShip";
    body->order = order;
}

void FireAwareCrewAction::EndPose() {
    if (std::exchange(posing, false)) figure->StopPlayedAnimAndPlayIdle(false);
    if (std::exchange(handsPosing, false)) figure->animator->CrossFadeSeconds("Idle", 0.2f, HandsLayer);
    if (std::exchange(holdsTool, false)) figure->animator->Play("NoGuns", ToolLayer, 0);
    if (!std::exchange(amongFurniture, false)) return;
    Ref<SkeletonRenderer> body = object->GetBelow<SkeletonRenderer>();
    body->sortingLayer = drawnBefore.first;
    body->order = drawnBefore.second;
}

bool FireAwareCrewAction::TimeToTick() {
    if (Time::Now() < nextTick) return false;
    nextTick = Time::Now() + 0.2f;
    return true;
}

// --- Fire

bool FireAwareCrewAction::Burns(Vector2 ground) {
    return std::ranges::any_of(RoomHazards::ActiveRooms(), [&](const Ref<RoomHazards>& room) {
        return room && room->HasFire() && room->ContainsWorldPosition(Vector3(ground + Middle));
    });
}

// Where he wants to be burns, or he is about to walk into a fire on his way there.
bool FireAwareCrewAction::BlockedByFire() {
    constexpr float LooksAhead = 2.5f;
    if (host->IsShipAttackActive()) return false;
    if (waiting) return Burns(blockedAt);
    const Vector2 here = Feet(), ahead = agent->Ahead(LooksAhead) - Middle;
    blockedAt = Burns(goal) ? goal : ahead;
    return Burns(goal) || (Burns(ahead) && !Burns(here));
}

bool FireAwareCrewAction::WaitForFire() {
    bool blocked = BlockedByFire();
    float now = Time::Now();
    if (waiting && (!blocked || now >= nextGoalRetry)) {
        Wait(false);
        OnCrewStart();   // perhaps elsewhere
        blocked = blocked && BlockedByFire();
    }
    if (!blocked) return false;
    if (!waiting) {
        OnCrewEnd();
        Wait(true);
        nextGoalRetry = now + 2;
        if (nextCry <= 0) nextCry = now + Random::Range(1.0f, 3.0f);
        RunToShelter();
    } else if (!shelter || shelter->HasFire()) {
        RunToShelter();
    }
    if (now >= nextCry) {
        nextCry = now + Random::Range(6.0f, 11.0f);
        host->WlaczKomunikat(host->KomunikatSmutek);
        host->VoiceSomethingWrong();
    }
    return true;
}

void FireAwareCrewAction::Wait(bool on) {
    constexpr float Runs = 2;   // times as fast
    if (std::exchange(waiting, on) == on) return;
    agent->pace *= on ? Runs : 1 / Runs;
    host->WaitingForFireSafety = on;
    host->SetOdpowiedniaMina();
}

void FireAwareCrewAction::RunToShelter() {
    constexpr float FromTheDoors = 1.8f, PerDeck = 2;   // a deck up or down is a long way
    const Vector2 at = Feet();
    Vector2 best = at;
    float least = Infinity;
    shelter = nullptr;
    const Ref<Paths> ways = Paths::Active();
    const PathSeeker& seeker = *Get<PathSeeker>();
    auto nodeAt = [&](Vector2 ground) { return ways ? ways->Nearest(ground + Middle, seeker.graphMask, seeker.tags) : PathNode(); };
    const PathNode from = nodeAt(at);
    for (const Ref<RoomHazards>& one : RoomHazards::ActiveRooms()) {
        Ref<Room> room = one && !one->HasFire() ? one->object->Get<Room>() : nullptr;
        if (!room) continue;
        Bounds bounds = room->GetBounds();
        float half = std::max(bounds.extents.x - FromTheDoors, 0.0f);
        const float near = Clamp(at.x, bounds.center.x - half, bounds.center.x + half);   // not all on one spot
        const Vector2 place(Lerp(near, bounds.center.x, Random::Value()), bounds.Min().y);
        float way = std::fabs(place.x - at.x) + PerDeck * std::fabs(place.y - at.y);
        if (way >= least || (ways && !ways->Connected(from, nodeAt(place)))) continue;
        least = way;
        best = place;
        shelter = one;
    }
    Send(best);
}
