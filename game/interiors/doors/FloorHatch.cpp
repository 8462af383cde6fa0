/*
 * Decides anew in each frame whether a hatch between two decks stands open. All places are taken
 * in the hatch's own space, where y above 0 is the upper deck. A lock overrules everything; then
 * enemies, if allowed, and the crew may open it, and last the captain and his companions. From
 * below a push upwards is enough, while from above the captain has to steer down for longer than
 * Meant, which pressed adds up.
 */
#include "game/interiors/doors/FloorHatch.h"

#include <algorithm>
#include <cmath>

#include "engine/ai/PathAgent.h"
#include "engine/object/Describe.h"
#include "engine/time/Time.h"
#include "game/captain/UfoControll.h"
#include "game/captain/lander/MiniStatek_Obsluga.h"
#include "game/common/MyFunction.h"
#include "game/controls/ControlSystemManager.h"
#include "game/crew/mind/ObslugaZachowania.h"
#include "game/crew/roster/ZalogaManager.h"
#include "game/interiors/doors/Doors.h"

DESCRIBE(FloorHatch, doors, width, forEnemies, step)

bool FloorHatch::ComesThrough(const Ref<Object>& member) const {
    if (!member) return false;
    Vector3 at = object->PointToLocal(member->Position());
    if (std::fabs(at.x) > width / 2 || std::fabs(at.y) > 3.2f) return false;
    Ref<PathAgent> agent = member->Get<PathAgent>();
    if (!agent || std::fabs(agent->DesiredVelocity().y) < 0.5f) return false;
    // The destination must lie on the other side: from y = 2 a way to y = -5 counts, one to y = 3
    // does not.
    return !agent->HasDestination() || (object->PointToLocal(agent->destination).y > 0) != (at.y > 0);   // not who only flies about there
}

bool FloorHatch::FloatsInIt(const Ref<Object>& companion) const {
    // Nobody there gives an infinite height, which fails the test below.
    const Vector3 at = companion && companion->Active() ? object->PointToLocal(companion->Position()) : Vector3(0, Infinity);
    return std::fabs(at.x) < width / 2 && at.y > -2.1f && at.y < 0.95f;
}

static constexpr float Down = -0.4f;

// Sideways may be up to 1.2 times the downward part: (0.5, -0.5) leads down, (0.7, -0.5) does not.
bool FloorHatch::LeadsDown(Vector2 push) { return push.y < Down && std::fabs(push.x) < -1.2f * push.y; }

void FloorHatch::Update() {
    if (doors->Locked()) return doors->SetClose();
    const Ref<Object> captain = MyFunction::Shared()->Player;
    // Of his middle; his feet are 1.15 below it, his hat as far above.
    const Vector3 at = captain ? object->PointToLocal(captain->Position()) : Vector3(Infinity, 0);
    constexpr float OnABody = 2.6f;   // who fell on the hatch lies below his feet
    const bool walksHere = std::fabs(at.x) < width / 2 + 2 && at.y > 1 && at.y < OnABody;
    const Ref<UfoControll> hero = captain ? captain->Get<UfoControll>() : nullptr;
    const Ref<PathAgent> agent = captain ? captain->Get<PathAgent>() : nullptr;
    const bool walksByHimself = agent && agent->ActiveAndEnabled();
    const Vector2 push = walksByHimself ? agent->DesiredVelocity() : hero ? hero->Push() : Vector2();
    const float near = at.y > 1 ? 3 : 1;   // who stands above may have run past it
    // With a width of 4.5 he is beside it from 5.25 off the middle when above, and from 3.25 when
    // lower.
    const bool beside = std::fabs(at.x) > width / 2 + near || at.y < -3.2f || at.y > OnABody;
    const bool within = !beside && at.y > -2 && at.y < 1.1f;
    const bool down = !beside && at.y > 0 && LeadsDown(push);
    constexpr float Most = Meant + 0.05f;   // s
    const bool isDrawn = ControlSystemManager::ActiveType() == ControlType::ScreenRelativeDrag;
    // Between strokes a quarter of the time is lost: 0.2 s down and 0.2 s lifted leave 0.15 s.
    // With other controls, letting go starts again from 0.
    const float kept = isDrawn ? pressed - Time::Delta() / 4 : 0;   // a finger never draws down for long: its strokes add up
    pressed = Clamp(down ? pressed + Time::Delta() : kept, 0, Most);   // also while others come through: he need not wait for them
    // Gone as soon as he isn't walking above, so it never stops him on his way up.
    if (step) step->SetActive(walksHere && (walksByHimself ? push.y > Down : pressed <= Meant));
    const auto comes = [this](const Ref<Object>& one) { return ComesThrough(one); };
    if (forEnemies && std::ranges::any_of(MyFunction::Shared()->EnemyList, comes)) return doors->SetOpen();
    const Ref<ZalogaManager>& crew = ZalogaManager::instance;
    if (crew && std::ranges::any_of(crew->Zespamowani, [this](const Ref<ObslugaZachowania>& one) { return one && ComesThrough(one->object); })) return doors->SetOpen();
    if (!captain) return;
    const Ref<MiniStatek_Obsluga>& trip = MiniStatek_Obsluga::instance;
    const bool companions = trip && std::ranges::any_of(trip->PomocnicyZesp, [this](const Ref<Object>& one) { return FloatsInIt(one) || ComesThrough(one); });
    // Opening and closing leave a gap on purpose: while he is within the opening and doesn't steer
    // through, the hatch stays as it is and doesn't shut on him.
    if (companions || (at.y > 0 ? down && (walksByHimself || pressed > Meant) : !beside && push.y > 0.3f)) doors->SetOpen();
    else if (!within) doors->SetClose();
    // Who lets go halfway up doesn't fall back.
    constexpr float Halfway = -0.9f, Out = 1.3f, Speed = 6;
    if (within && at.y > Halfway && push == Vector2() && hero && hero->Rises())
        hero->RequestInteractionAttraction(object->PointToWorld({at.x, Out, 0}).XY(), 2 * Out, Speed, 0.05f, 0.1f);
}
