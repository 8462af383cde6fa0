/*
 * Moves a body to the goal set by GoTo, a piece on each physics step, until it is within 0.02
 * units.
 */
#include "game/crew/CrewWalk.h"

#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/time/Time.h"

DESCRIBE(CrewWalk, speed, ladder)

void CrewWalk::OnEnable() { body = object->Get<Body>(); }

void CrewWalk::GoTo(Vector2 ground) {
    goal = ground + Vector2(0, FeetBelow);
    going = true;
}

void CrewWalk::PhysicsStep() {
    if (!going) return;
    Vector2 at = body->Position(), next = goal;
    if (ladder) {
        constexpr float Exactly = 0.05f, Deck = 1;
        float way = ladder->Position().x;
        bool onLadder = std::fabs(at.x - way) < Exactly;
        // To another deck he first walks to the ladder's x, then climbs, then walks off. Away from
        // the ladder, heights up to 1 apart count as the same deck.
        if (std::fabs(at.y - goal.y) > (onLadder ? Exactly : Deck)) next = onLadder ? Vector2(way, goal.y) : Vector2(way, at.y);
    }
    body->MoveTo(MoveTowards(at, next, speed * Time::Delta()));
    going = Distance(at, goal) > 0.02f;
}
