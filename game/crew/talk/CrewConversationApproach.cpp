/*
 * Walks a crew member over to the captain and then hands the meeting to CrewConversation. Update
 * makes an attempt when the personal and the shared timer have both run out. Begin asks
 * GetBlockReason for any obstacle, then gives the crew member a state through
 * TryStartConversation. That state drives Enter, Tick and Release, and ends through Cancel. The
 * static `active` keeps the approaches down to one at a time. With `positioning` he walks to a
 * meeting point and talks at once; otherwise he waits until the captain stands still.
 */
#include "game/crew/talk/CrewConversationApproach.h"

#include <algorithm>
#include <array>

#include "engine/ai/PathAgent.h"
#include "engine/ai/behaviour/BehaviourTree.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/physics/Physics.h"
#include "engine/time/Time.h"
#include "game/captain/CharacterAnimationController.h"
#include "game/captain/PlayerStateMenager.h"
#include "game/captain/carrying/ToCoNiose.h"
#include "game/common/MyFunction.h"
#include "game/common/OnLayer.h"
#include "game/crew/mind/ObslugaZachowania.h"
#include "game/crew/roster/ZalogaManager.h"
#include "game/crew/talk/CrewConversation.h"
#include "game/interiors/Room.h"
#include "game/save/records/ZalogantData.h"
#include "game/ship/hazards/RoomHazards.h"
#include "game/ship/layout/ShipRooms.h"

DESCRIBE(CrewConversationApproach, LastAttemptReason, DebugTryApproach)

using Needs = CrewConversationNeeds;
using Meeting = CrewConversationMeetingPoint;

// --- Where

static constexpr float Shoulders = 0.6f;   // above the middle of a body

// The ray runs at shoulder height, parallel to the line between the two bodies. Places closer than
// 0.01 have no wall between them, and testing that first keeps the division from a zero length.
bool Meeting::WallBetween(Vector3 from, Vector3 to, bool throughDoors) {
    const Vector2 start = from.XY() + Vector2(0, Shoulders), way = to.XY() - from.XY();
    const float distance = way.Length();
    const LayerMask walls = throughDoors ? LayerMask::Of({OnLayer::ShipWalls}) : LayerMask::Of({OnLayer::ShipWalls, OnLayer::ShipDoors});
    return distance >= 0.01f && Physics::Ray(start, way / distance, distance, walls);
}

bool Meeting::NearFlames(Vector3 place) {
    constexpr float Hot = 1.25f;
    return RoomHazards::IsPositionNearFlames(place, Hot);
}

// Both legs have to be open, his way to the point and the line from there to the captain, and
// closed doors block either. Without a manager there is no crew list to test, so only the walls
// count.
bool Meeting::Clear(const Ref<Object>& crew, const Ref<Object>& captain, Vector3 point) {
    if (WallBetween(crew->Position(), point) || WallBetween(point, captain->Position())) return false;
    const Ref<ZalogaManager>& manager = ZalogaManager::instance;
    constexpr float Wide = 0.9f;
    return !manager || std::ranges::none_of(manager->Zespamowani, [&](const Ref<ObslugaZachowania>& other) {
        return other && other->object != crew.get() && Distance(other->object->Position(), point) < Wide;
    });
}

bool Meeting::TryFind(const Ref<Object>& crew, const Ref<Object>& captain, Vector3& point) {
    const Ref<ZalogaManager>& manager = ZalogaManager::instance;
    const Vector3 here = crew->Position(), there = captain->Position();
    // His own side comes first, so that he needn't pass the captain. With the captain at x 10 and
    // him at 9, he tries 8.1, then 11.9; in a room that ends at 12 the second fails, being past
    // 11.2.
    const float side = here.x <= there.x ? -1 : 1;
    constexpr float Aside = MinimumSeparation + 0.2f, FromTheWall = 0.8f;
    for (float x : {there.x + side * Aside, there.x - side * Aside}) {
        const Ref<Room> room = manager ? manager->SO_ShipRooms->RoomAt({x, here.y}) : nullptr;
        if (!room || x < room->GetBounds().Min().x + FromTheWall || x > room->GetBounds().Max().x - FromTheWall) continue;
        // The height is that of the middle of a body whose feet are on the room's floor. `point`
        // is overwritten by each candidate inside a room, so it means something only when the
        // result is true.
        point = {x, room->GetBounds().Min().y + CharacterAnimationController::FeetBelow, here.z};
        if (!NearFlames(point) && Clear(crew, captain, point)) return true;
    }
    return false;
}

// --- Whether

void CrewConversationApproach::ResetStatics() {
    active = nullptr;
    nextGlobalAttempt = 0;
}

void CrewConversationApproach::OnEnable() {
    crew = object->Get<ObslugaZachowania>();
    conversation = object->Get<CrewConversation>();
    agent = object->Get<PathAgent>();
    actor = object->Get<PlayerStateMenager>();
    Schedule();
}

// Drawn at random, so that the crew don't all try in the same moment.
void CrewConversationApproach::Schedule() { nextAttempt = Time::Now() + (Needs::HasFireAlarm() ? Random::Range(0.5f, 1.5f) : Random::Range(8.0f, 16.0f)); }

void CrewConversationApproach::Update() {
    const float now = Time::Now();
    if (state || now < nextAttempt || now < nextGlobalAttempt || active) return;
    // Moved on before the attempt, so that a refused one waits a few seconds instead of being
    // repeated every frame. A successful Begin replaces it through Schedule.
    nextAttempt = now + (Needs::HasFireAlarm() ? Random::Range(0.3f, 0.7f) : Random::Range(3.0f, 5.0f));
    if (const Ref<Object>& player = MyFunction::Shared()->Player) Begin(player->Get<PlayerStateMenager>(), false, false);
}

bool CrewConversationApproach::Quiet() const {
    return crew && crew->ActiveAndEnabled() && crew->ZalogantDataLoaded && crew->ZalogantDataLoaded->Zdrowie > 0 && conversation->ShipIsQuiet();
}

// Only the idle state itself will do: whoever is in another state, or whose figure is stopped, is
// busy.
bool CrewConversationApproach::Available(const Ref<PlayerStateMenager>& one) {
    if (!one || !one->ActiveAndEnabled() || one->CurrentState() != one->IdleState.get()) return false;
    const Ref<CharacterAnimationController> figure = one->object->Get<CharacterAnimationController>();
    return figure && !figure->Stop;
}

// An empty answer means he may go. The order matters: `conversation` is tested before Quiet uses
// it, Quiet vouches for `crew` and its data, and Available turns down a missing target before its
// position is read.
std::string CrewConversationApproach::GetBlockReason(const Ref<PlayerStateMenager>& target, bool positioning, bool fromPresence) const {
    if (active) return "inny zalogant juz podchodzi";
    if (Meeting::NearFlames(object->Position()) || (target && Meeting::NearFlames(target->object->Position()))) return "postac znajduje sie w ogniu";
    if (!conversation || !conversation->CanAttemptApproach()) return "trwa rozmowa lub jej cooldown";
    if (!Quiet()) return "alarm, budowanie lub zalogant poza spokojnym statkiem";
    if (!crew->CanStartConversation()) return "zalogant zajety albo reaguje na ogien";
    if (!Available(actor)) return "zalogant wykonuje inna czynnosc";
    if (!Available(target) || !target->isPlayer) return "kapitan niedostepny";
    if (!agent->ActiveAndEnabled() || agent->stopped || !object->Get<CharacterAnimationController>()->IsCurrentlyGrounded()) return "nawigacja zaloganta zatrzymana";
    if (!object->Get<ToCoNiose>()->items.empty()) return "zalogant niesie przedmiot";
    constexpr float Far = 16, Beside = 2.5f;
    const Vector3 here = object->Position(), there = target->object->Position();
    const float distance = Distance(here.XY(), there.XY());
    if (distance > Far) return "kapitan dalej niz 16 jednostek";
    // A captain who lingers may be up to 2.5 higher or lower, otherwise 1.5.
    if (std::fabs(here.y - there.y) > (fromPresence ? 2.5f : 1.5f)) return "kapitan na innym pokladzie";
    if (distance < Beside && !positioning) return "kapitan juz obok — czekanie na zwykla rozmowe";
    // Doors don't count here, as he can walk through them; Meeting::Clear is stricter, because
    // there the two have to talk.
    if (Meeting::WallBetween(here, there, true)) return "sciana miedzy postaciami";
    // The topic is looked for last, and not at all when the captain's lingering brought this
    // about.
    if (!fromPresence && Needs::Select(*crew->ZalogantDataLoaded, object) == CrewConversationTopic::None) return "brak tematu rozmowy";
    return {};
}

bool CrewConversationApproach::Begin(Ref<PlayerStateMenager> target, bool positioning, bool fromPresence) {
    LastAttemptReason = GetBlockReason(target, positioning, fromPresence);
    if (!LastAttemptReason.empty()) return false;
    if (positioning && !Meeting::TryFind(object, target->object, meetingPoint)) {
        LastAttemptReason = "brak wolnego i osiagalnego miejsca obok kapitana";
        return false;
    }
    // Everything Enter reads is set before the state is handed over, so it is ready whenever the
    // state begins.
    positioningOnly = positioning;
    positioningFromPresence = fromPresence;
    captain = target;
    active = this;
    state = std::make_shared<StanPodejdzDoRozmowy>(this);
    if (!crew->TryStartConversation(state)) {
        state = nullptr;
        active = nullptr;
        return false;
    }
    Schedule();
    // Shared by the whole crew: after one has set off, nobody else tries for 15 s, or 1.5 s during
    // a fire.
    nextGlobalAttempt = Time::Now() + (Needs::HasFireAlarm() ? 1.5f : 15.0f);
    return true;
}

// Skips the timers of Update but not the checks of Begin. Begin turns down a captain nearer than
// 2.5, so at that distance the talk itself is tried instead.
void CrewConversationApproach::DebugTryApproach() {
    constexpr float Beside = 2.5f;
    const Ref<Object>& player = MyFunction::Shared()->Player;
    const Ref<PlayerStateMenager> whom = player ? player->Get<PlayerStateMenager>() : nullptr;
    bool begun = whom && Begin(whom, false, false);
    if (!begun && whom && Distance(object->Position(), player->Position()) < Beside) begun = conversation->TryBeginInternal(whom, false, true);
    Log::Message("[Rozmowa] " + object->name + ": " + (begun ? "rozpoczeto podejscie lub rozmowe" : LastAttemptReason), this);
}

// --- The way

void CrewConversationApproach::Enter() {
    constexpr float Patience = 6;   // s
    // While the tree is paused, its tasks don't steer him away from the captain.
    crew->BehaviorTreeSkr->PauseTree();
    crew->HandsDown();
    oldDestination = agent->destination;
    oldSpeed = agent->maxSpeed;
    // He hurries, but is never slowed down: 2 with a MaxSpeed of 4 becomes 4, and 5 stays 5.
    // `boostedSpeed` lets Release recognise its own value.
    agent->maxSpeed = boostedSpeed = std::max(oldSpeed, static_cast<float>(crew->ZalogantDataLoaded->MaxSpeed));
    captainOrigin = lastCaptainPosition = captain->object->Position();
    stationarySince = -1;
    deadline = Time::Now() + Patience;
    const float side = object->Position().x < captainOrigin.x ? -1 : 1;
    // He stops 1.8 short of the captain on the side he comes from, just over the separation a talk
    // needs: from x 4 to a captain at 10, he heads for 8.2.
    const Vector3 there = positioningOnly ? meetingPoint : captainOrigin + Vector3(side * (Meeting::MinimumSeparation + 0.1f), 0);
    agent->destination = {there.x, object->Position().y, 0};
    agent->Search();
}

// Gives up when either of them is in flames or busy, after 6 s, or once the captain is more than
// 1.5 from where he stood at the start. An urgent event ends it too, unless there is a fire alarm,
// which is itself something to tell.
void CrewConversationApproach::Tick() {
    constexpr float StaysPut = 1.5f;
    const bool flames = Meeting::NearFlames(object->Position()) || (captain && Meeting::NearFlames(captain->object->Position()));
    if (flames || !Quiet() || !Available(actor) || !Available(captain) || Time::Now() >= deadline || Distance(captain->object->Position(), captainOrigin) > StaysPut ||
        (Needs::HasUrgentEvent() && !Needs::HasFireAlarm())) {
        return Cancel();
    }
    if (!positioningOnly) return WaitBeside();
    if (!agent->ReachedEndOfPath() || !Meeting::Separated(object->Position(), captain->object->Position())) return;
    const Ref<PlayerStateMenager> whom = captain;
    // The approach ends before the talk begins, since both need the crew member's conversation
    // state. The talk may not ask for positioning again, or he could keep stepping aside.
    Cancel();
    conversation->TryBeginInternal(whom, positioningFromPresence, false);
}

// He doesn't interrupt a captain who is about to go on.
void CrewConversationApproach::WaitBeside() {
    constexpr float Reach = 2, Still = 0.05f, Slow = 0.2f, StandsFor = 0.7f;
    const Vector3 there = captain->object->Position();
    if (!agent->ReachedEndOfPath() && Distance(object->Position().XY(), there.XY()) > Reach) return;
    object->Get<CharacterAnimationController>()->SetKierunek(there.x < object->Position().x ? -1 : 1);
    const Ref<Body> body = captain->object->Get<Body>();
    // Two tests: how far the captain moved since the last tick, and how fast his body is. Any
    // movement sets `stationarySince` back to -1, so the 0.7 s must pass without a break: still
    // since 10.0, the talk begins at 10.7.
    const bool still = Distance(there, std::exchange(lastCaptainPosition, there)) < Still && (!body || body->Velocity().Length() < Slow);
    if (!still) stationarySince = -1;
    else if (stationarySince < 0) stationarySince = Time::Now();
    if (!still || Time::Now() - stationarySince < StandsFor) return;
    const Ref<PlayerStateMenager> whom = captain;
    Cancel();
    conversation->TryBeginInternal(whom, false, true);
}

// Without a state this does nothing, so OnDisable can call it at any time. The fields are put back
// in Release, not here.
void CrewConversationApproach::Cancel() {
    if (state && crew) crew->FinishConversation(state);
}

void CrewConversationApproach::Release() {
    // Taking the state out first makes a second call harmless; otherwise the old destination and
    // speed would be restored twice.
    if (!std::exchange(state, nullptr)) return;
    if (active == Ref<CrewConversationApproach>(this)) active = nullptr;
    Schedule();
    if (!agent) return;   // he is being taken apart
    // A speed that somebody else has set in the meantime is kept.
    if (agent->maxSpeed == boostedSpeed) agent->maxSpeed = oldSpeed;
    // His former errand is back in place before the tree goes on.
    agent->destination = oldDestination;
    agent->Search();
    crew->BehaviorTreeSkr->ResumeTree();
}
