/*
 * Puts a watch for fire over whatever a crew member does. OnStart lets the derived task pick its
 * goal through GoTo or StayAt, then WaitForFire tests that goal; as long as it burns, the shelter
 * logic has him and OnCrewUpdate isn't called. OnCrewStart runs again after a pause, so it has to
 * cope with several calls for one start. Goals are places of the feet while agent and object
 * positions are of the middle of the body, hence the steady adding and taking off of Middle. The
 * rest finds uncrowded places and remembers poses for EndPose.
 */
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
#include "game/captain/FigureLayer.h"
#include "game/common/MyFunction.h"
#include "game/crew/mind/ObslugaZachowania.h"
#include "game/crew/roster/ZalogaManager.h"
#include "game/interiors/Room.h"
#include "game/save/records/ZalogantData.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/ship/rooms/Jadalnia.h"
#include "game/ship/rooms/WorkSpot.h"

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
    StopWaiting();
    nextCry = 0;
    OnCrewEnd();
}

static constexpr Vector2 Middle{0, CharacterAnimationController::FeetBelow};   // of his body, above his feet

Vector2 FireAwareCrewAction::Feet() const { return Position().XY() - Middle; }

// Leaves goal alone, so that he can run to a shelter while the task's own goal is kept.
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

static Vector2 FloorBelow(const Ref<Object>& thing) {
    const Vector2 there = thing->Position().XY();
    const Ref<Room> room = ZalogaManager::instance->SO_ShipRooms->RoomAt(there);
    return {there.x, room ? room->GetBounds().Min().y : there.y - Middle.y};
}

void FireAwareCrewAction::WalkTo(const Ref<Object>& thing) { GoTo(FloorBelow(thing)); }

float FireAwareCrewAction::WayTo(const Ref<Object>& thing) const {
    const Vector2 here = Feet(), there = FloorBelow(thing);
    const float climbs = std::fabs(there.y - here.y);
    // On another floor: to the nearest ladder here, the climb, and from the nearest ladder there,
    // say 3 + 4 + 2 = 9. The way between two different ladders isn't counted, and a floor without
    // one makes the result infinite.
    return climbs < 1 ? std::fabs(there.x - here.x) : FromLadders(here) + climbs + FromLadders(there);
}

// Tries evenly spread places on the floor and takes the one with the most space, with some chance
// mixed in. The result is the plain distance to the nearest person or ladder, without cap, chance
// or furniture, so that GoSomewhereNear can tell a full room by it.
float FireAwareCrewAction::PlaceIn(const Room& room, float fromTheWalls, Vector2& ground) const {
    const Bounds bounds = room.GetBounds();
    const float half = std::max(bounds.extents.x - fromTheWalls, 0.0f), floor = bounds.Min().y;
    std::vector<float> people, furniture;   // those who stand there, or will, and seats at a table; where one works
    for (const Ref<WorkSpot>& spot : room.object->GetAllBelow<WorkSpot>()) furniture.push_back(spot->object->Position().x);
    if (Ref<Jadalnia> table = room.object->Get<Jadalnia>()) people.insert(people.end(), {table->Siedzisko1->Position().x, table->Siedzisko2->Position().x});
    std::vector<Vector2> others = Others();
    if (const Ref<Object>& captain = MyFunction::Shared()->Player) others.push_back(captain->Position().XY() - Middle);
    for (const Vector2 feet : others) {
        if (std::fabs(feet.y - floor) < 1) people.push_back(feet.x);
    }
    constexpr float Body = 2.6f;   // at least so far apart lie the places, so that all can be taken
    // With half = 4 this is 8 / 2.6, so 3 gaps and 4 places, 2.67 apart from -4 to 4. A room too
    // narrow for two has one, its middle.
    const int places = static_cast<int>(2 * half / Body) + 1;
    float best = bounds.center.x, most = -1, apart = 0;
    for (int i = 0; i < places; ++i) {
        const float x = bounds.center.x + (places > 1 ? half * (2 * static_cast<float>(i) / static_cast<float>(places - 1) - 1) : 0);
        float space = std::min(2 * Body, FromLadders({x, floor}));   // others want to get by
        for (float other : people) space = std::min(space, std::fabs(other - x));
        for (float other : furniture) space = std::min(space, std::fabs(other - x) + Body);   // rather before a machine than in somebody
        // Space counts only up to 5.2, so among roomy places this draw of up to 1.3 decides, and
        // not everybody picks the same one.
        space += Random::Range(0.0f, Body / 2);
        if (space <= most) continue;
        most = space;
        best = x;
        apart = Infinity;
        for (float other : people) apart = std::min(apart, std::fabs(other - x));
        apart = std::min(apart, FromLadders({x, floor}));
    }
    ground = {best, floor};
    return apart;
}

void FireAwareCrewAction::GoSomewhereIn(const Room& room, float fromTheWalls) {
    Vector2 place;
    PlaceIn(room, fromTheWalls, place);
    GoTo(place);
}

void FireAwareCrewAction::GoSomewhereNear(const Room& room, float fromTheWalls) {
    constexpr float Body = 2, PerDeck = 3;   // world units; a deck up or down is a long way
    const Vector3 here = room.GetBounds().center;
    std::vector<Ref<Room>> rooms = RoomsToStayIn();
    std::ranges::sort(rooms, {}, [&](const Ref<Room>& one) {
        const Vector3 there = one->GetBounds().center;
        return std::fabs(there.x - here.x) + PerDeck * std::fabs(there.y - here.y);
    });
    // The room asked for comes first, at distance 0, if one can stay in it. PreferSafe keeps the
    // order, so the first with more than 2 units free is the nearest such room.
    for (const Ref<Room>& one : PreferSafe(rooms)) {
        Vector2 place;
        if (PlaceIn(*one, fromTheWalls, place) > Body) return GoTo(place);
    }
    GoSomewhereIn(room, fromTheWalls);
}

std::vector<Ref<Room>> FireAwareCrewAction::RoomsToStayIn() {
    std::vector<Ref<Room>> rooms = ZalogaManager::instance->SO_ShipRooms->AllRoomsStatku;
    std::erase_if(rooms, [](const Ref<Room>& one) {
        using enum ShipRooms::RodzajCzesciStatku;
        // An empty entry counts as a shaft, and so is dropped too.
        const ShipRooms::RodzajCzesciStatku kind = one ? one->object->Get<JakaCzesciaJestem>()->JakiRodzajCZesci : KorytarzPionowy;
        return kind == KorytarzPionowy || kind == ShipExit;
    });
    return rooms;
}

// The exact comparison works because Send forms the destination from the same sum. A run to a
// shelter changes the destination but not the goal.
bool FireAwareCrewAction::IsOnHisWay() const { return agent->HasDestination() && agent->destination.XY() == goal + Middle && !Crowded(goal); }

std::vector<Vector2> FireAwareCrewAction::Others() const {
    std::vector<Vector2> places;
    for (const Ref<ObslugaZachowania>& one : ZalogaManager::instance->Zespamowani) {
        if (!one || one == host) continue;
        const Ref<PathAgent> his = one->object->Get<PathAgent>();
        // A walker counts only where he is bound for. One who has arrived counts at both places,
        // since he may have stopped short of his goal.
        if (his->HasDestination()) places.push_back(his->destination.XY() - Middle);
        if (!his->HasDestination() || his->ReachedEndOfPath()) places.push_back(one->object->Position().XY() - Middle);   // who only comes by isn't in the way
    }
    return places;
}

bool FireAwareCrewAction::CaptainWithin(float reach) const {
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    return captain && captain->Active() && Distance(captain->Position().XY(), Position().XY()) < reach;
}

bool FireAwareCrewAction::Crowded(Vector2 ground, float body) const {
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    if (captain && Distance(captain->Position().XY(), ground + Middle) < body) return true;
    return std::ranges::any_of(Others(), [&](Vector2 other) { return Distance(other, ground) < body; });
}

float FireAwareCrewAction::FromLadders(Vector2 ground) {
    float nearest = Infinity;
    for (const Ref<Ladder>& ladder : Ladder::Present) {
        for (const Vector2 end : {ladder->Foot(), ladder->Head()}) {
            if (std::fabs(end.y - Middle.y - ground.y) < 1) nearest = std::min(nearest, std::fabs(end.x - ground.x));
        }
    }
    return nearest;
}

// Steps of 0.618, wrapped at 1, spread neighbouring numbers widely: index 1 gives 0.236, 2 gives
// -0.528, 3 gives 0.708. The same index gives the same side each time.
float FireAwareCrewAction::Aside() const { return 2 * std::fmod(std::fabs(static_cast<float>(host->ZalogantDataLoaded->Index)) * 0.618f, 1.0f) - 1; }

// --- Poses

void FireAwareCrewAction::ShowPose(const char* state) {
    figure->StopAnimaEnumF();   // he was cheering, say
    posing = figure->Stop = true;
    figure->animator->CrossFadeSeconds(state, 0.2f, 0);
}

void FireAwareCrewAction::ShowHands(const char* state) {
    handsPosing = true;
    figure->animator->CrossFadeSeconds(state, 0.1f, FigureLayer::Work);
}

bool FireAwareCrewAction::HandsRest() const {
    // A state that is still fading in shows up as the next one, so hands that have just begun
    // don't count as resting.
    return figure->animator->Current(FigureLayer::Work).name == "Idle" && figure->animator->Next(FigureLayer::Work).name.empty();
}

void FireAwareCrewAction::ShowTool(const char* state) {
    holdsTool = true;
    figure->animator->Play(state, FigureLayer::Gun, 0);
}

void FireAwareCrewAction::DrawAmongFurniture(int order) {
    Ref<SkeletonRenderer> body = object->GetBelow<SkeletonRenderer>();
    // Saved on the first call only; a second one would otherwise take the furniture's layer for
    // his own.
    if (!std::exchange(amongFurniture, true)) drawnBefore = {body->sortingLayer, body->order};
    body->sortingLayer = "Props_MyShip";
    body->order = order;
}

// Each flag is cleared as it is read, so only what was really shown is undone and a second call
// does nothing.
void FireAwareCrewAction::EndPose() {
    if (std::exchange(posing, false)) figure->StopPlayedAnimAndPlayIdle(false);
    if (std::exchange(handsPosing, false)) figure->animator->CrossFadeSeconds("Idle", 0.2f, FigureLayer::Work);
    if (std::exchange(holdsTool, false)) figure->animator->Play("NoGuns", FigureLayer::Gun, 0);
    if (!std::exchange(amongFurniture, false)) return;
    Ref<SkeletonRenderer> body = object->GetBelow<SkeletonRenderer>();
    body->sortingLayer = drawnBefore.first;
    body->order = drawnBefore.second;
}

// One timer for the whole task: a second caller within the same 0.2 s gets false, whatever it
// wants to do.
bool FireAwareCrewAction::TimeToTick() {
    if (Time::Now() < nextTick) return false;
    nextTick = Time::Now() + 0.2f;
    return true;
}

// --- Fire

// It burns where he wants to be. What burns on his way there he runs through.
bool FireAwareCrewAction::BlockedByFire() {
    if (host->IsShipAttackActive()) return false;
    // While he waits the place stays fixed, even if the task changes goal as it lets go.
    if (!waiting) blockedAt = goal;
    return RoomHazards::IsPositionOnFire(Vector3(blockedAt + Middle));
}

bool FireAwareCrewAction::WaitForFire() {
    bool blocked = BlockedByFire();
    float now = Time::Now();
    // Begins anew at once when the fire is out, and every 2 s while it burns, since OnCrewStart
    // may by then choose a place that doesn't.
    if (waiting && (!blocked || now >= nextGoalRetry)) {
        StopWaiting();
        // A start that sends him nowhere must not be judged by the old goal.
        goal = {Infinity, Infinity};
        OnCrewStart();   // perhaps elsewhere
        // The new goal is tested here only if the old place still burned; otherwise the next
        // update does it.
        blocked = blocked && BlockedByFire();
    }
    if (!blocked) {
        shelter = nullptr;
        return false;
    }
    if (!waiting) {
        // The task lets go first: a faster pace of its own is taken back before StartWaiting
        // doubles it, so he runs at twice his pace and not at four times.
        OnFireBlocked();
        StartWaiting();
        nextGoalRetry = now + 2;
        // Set only when OnEnd has cleared it, so that trying again every 2 s doesn't keep putting
        // the cry off.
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

static constexpr float Runs = 2;   // times as fast

void FireAwareCrewAction::StartWaiting() {
    waiting = host->WaitingForFireSafety = true;
    agent->pace *= Runs;
    host->SetOdpowiedniaMina();
}

void FireAwareCrewAction::StopWaiting() {
    // Without this guard a second call would halve his pace once more.
    if (!std::exchange(waiting, false)) return;
    agent->pace /= Runs;
    host->WaitingForFireSafety = false;
    host->SetOdpowiedniaMina();
}

void FireAwareCrewAction::RunToShelter() {
    // A shelter that doesn't burn is kept together with its place, so that new tries don't send
    // him back and forth. If he can reach none he stays where he is.
    if ((!shelter || shelter->HasFire()) && !TryFindShelter(Feet(), shelter, refuge)) refuge = Feet();
    Send(refuge);
}

bool FireAwareCrewAction::TryFindShelter(Vector2 from, Ref<RoomHazards>& room, Vector2& place) const {
    constexpr float FromTheDoors = 1.8f, PerDeck = 2;   // a deck up or down is a long way
    constexpr float Body = 2, Crowded = 12;             // world units; so much farther he runs before he stands in somebody
    const std::vector<Vector2> others = Others();
    auto space = [&](Vector2 at) {
        float nearest = Infinity;
        for (const Vector2 other : others) {
            if (std::fabs(other.y - at.y) < 1) nearest = std::min(nearest, std::fabs(other.x - at.x));
        }
        return nearest;
    };
    const Ref<Paths> ways = Paths::Active();
    const PathSeeker& seeker = *Get<PathSeeker>();
    auto nodeAt = [&](Vector2 ground) { return ways ? ways->Nearest(ground + Middle, seeker.graphMask, seeker.tags) : PathNode(); };
    const PathNode start = nodeAt(from);
    float least = Infinity;
    room = nullptr;
    for (const Ref<RoomHazards>& one : RoomHazards::ActiveRooms()) {
        const Ref<Room> safe = one && !one->HasFire() ? one->object->Get<Room>() : nullptr;
        if (!safe) continue;
        const Bounds bounds = safe->GetBounds();
        const float half = std::max(bounds.extents.x - FromTheDoors, 0.0f);
        Vector2 there(bounds.center.x + half * Aside(), bounds.Min().y);
        for (float aside : {-1.0f, 0.0f, 1.0f}) {
            const Vector2 other(bounds.center.x + half * aside, there.y);
            // He keeps his own side unless somebody is within 2 units of it. Then he takes the
            // first of left, middle and right with room enough, or else the freest.
            if (space(there) < Body && space(other) > space(there)) there = other;
        }
        // A crowded place 5 units away costs 17 and loses to a free one at 16.
        const float way = std::fabs(there.x - from.x) + PerDeck * std::fabs(there.y - from.y) + (space(there) < Body ? Crowded : 0);
        // Connections are looked up only for a room that would win. Without active Paths each room
        // counts as reachable.
        if (way >= least || (ways && !ways->Connected(start, nodeAt(there)))) continue;
        least = way;
        place = there;
        room = one;
    }
    return room.Alive();
}
