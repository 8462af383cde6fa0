/*
 * Puts fear of fire on a crew member's face. When the first room aboard catches fire he gets one
 * longer fright, and a poll in Update renews a short one as long as flames are near him. OnEnable
 * looks at the rooms at once, so a fire that already burns frightens him too.
 */
#include "game/crew/mind/CrewFireExpression.h"

#include <algorithm>

#include "engine/animation/Animator.h"
#include "engine/object/Describe.h"
#include "engine/time/Time.h"
#include "game/captain/CharacterFaceController.h"
#include "game/ship/hazards/RoomHazards.h"

DESCRIBE(CrewFireExpression)

void CrewFireExpression::OnEnable() {
    RoomHazards::FirePresenceChanged.Add(this, &CrewFireExpression::OnFireChanged);
    OnFireChanged();
}

void CrewFireExpression::OnDisable() {
    RoomHazards::FirePresenceChanged.Remove(this, &CrewFireExpression::OnFireChanged);
    shipBurns = nearFire = false;
}

Ref<CharacterFaceController> CrewFireExpression::Face() const { return CharacterFaceController::GetOrCreate(object->GetBelow<Animator>()); }

void CrewFireExpression::OnFireChanged() {
    constexpr float OutbreakSeconds = 2.5f;
    const std::vector<Ref<RoomHazards>>& rooms = RoomHazards::ActiveRooms();
    // exchange gives back the old value, so a second burning room changes nothing; only the first
    // flame and the end of the last one get past the test below.
    bool burnt = std::exchange(shipBurns, std::any_of(rooms.begin(), rooms.end(), [](const Ref<RoomHazards>& room) { return room && room->HasFire(); }));
    Ref<CharacterFaceController> face = Face();
    if (!face || burnt == shipBurns) return;
    if (shipBurns) return face->ShowFireFear(OutbreakSeconds);
    nearFire = false;
    face->ClearFireFear();
}

void CrewFireExpression::Update() {
    constexpr float PollSeconds = 0.25f, EnterRadius = 3.5f, LeaveRadius = 4.25f, FearSeconds = 0.5f;
    if (Time::Now() < nextPoll) return;
    nextPoll = Time::Now() + PollSeconds;
    // At a distance of 4 he stays afraid if he was, but does not begin to be, so he does not
    // flicker at the edge.
    nearFire = RoomHazards::IsPositionNearFlames(object->Position(), nearFire ? LeaveRadius : EnterRadius);
    Ref<CharacterFaceController> face = nearFire ? Face() : nullptr;
    if (face) face->ShowFireFear(FearSeconds);
}
