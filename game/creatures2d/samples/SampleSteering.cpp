/*
 * Three controllers steer creatures anew on each physics step. The herd and the pilot fill a
 * CreatureMoveIntent2D and submit it to the creature's CreatureAgentMotor2D, while the flutter
 * gives its command to the creature itself. Each Start notes the positions that the later steps
 * measure from, so it has to run first. Herd and pilot obey the player and fall back to a course
 * of their own once he is idle, after 6 s without pointer movement or 8 s without keys.
 */
#include "game/creatures2d/samples/SampleSteering.h"

#include "engine/input/Input.h"
#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/render/Camera.h"
#include "engine/time/Time.h"
#include "game/creatures2d/body/ProceduralCreature2D.h"
#include "game/creatures2d/look/CreatureAim2D.h"
#include "game/creatures2d/motion/CreatureAgentMotor2D.h"
#include "game/creatures2d/motion/CreatureJetpack2D.h"

using Mode = CreatureTravelMode2D;

DESCRIBE(SampleHerd, left, right, spacing, pace)
DESCRIBE(SamplePilot, ledge)
DESCRIBE(SampleFlutter, size, seconds)

// --- The herd ---------------------------------------------------------------------------------------------------------

void SampleHerd::Start() {
    herd = FindAll<ProceduralCreature2D>();
    // Sorted once, so that an index is a place in the row and nobody has to cross the others to
    // reach his own.
    std::sort(herd.begin(), herd.end(), [](auto& a, auto& b) { return a->Position().x < b->Position().x; });
    lastPointer = Input::Pointer();
    for (const Ref<ProceduralCreature2D>& creature : herd) {
        // The shares add up to the mean: creatures at -2, 0 and 5 give a middle of 1.
        middle += creature->Position().x / static_cast<float>(herd.size());
        for (const Ref<Body>& chunk : {creature->Rear, creature->Front}) {   // they pass each other
            chunk->object->Get<Collider>()->SetMeets(LayerMask::All().Without(creature->object->layer));
        }
    }
}

Vector2 SampleHerd::Goal() {
    if (Input::Pointer() != lastPointer) led = Time::Now();
    lastPointer = Input::Pointer();
    // As led starts at -999, the course begins at once unless the pointer moves. Between the two
    // ends turned keeps its value, and that makes the herd go all the way before it comes back.
    if (Time::Now() - led < 6) return Camera::Main()->ScreenToPlane(lastPointer);
    if (middle >= right) turned = true;
    if (middle <= left) turned = false;
    return {turned ? left : right, 2};
}

void SampleHerd::PhysicsStep() {
    const Vector2 goal = Goal();
    // The places move at the herd's pace and the creatures chase them, not the goal, so the row
    // stays together. Only the goal's x counts here; its y serves the look.
    middle = MoveTowards(middle, goal.x, pace * Time::FixedStep());
    const float half = static_cast<float>(herd.size() - 1) / 2;
    for (size_t i = 0; i < herd.size(); ++i) {
        // Four creatures with a spacing of 2.4 have a half of 1.5 and stand at -3.6, -1.2, 1.2 and
        // 3.6 from the middle.
        const float place = middle + (static_cast<float>(i) - half) * spacing, aside = place - herd[i]->Position().x;
        CreatureMoveIntent2D move;
        // Within 0.2 of his place he rests instead of trembling about it; up to 1 unit away the
        // input shrinks with the distance.
        if (std::fabs(aside) > 0.2f) move.input.x = Clamp(aside, -1, 1);
        herd[i]->object->Get<CreatureAgentMotor2D>()->Submit(move);
        herd[i]->Aim->SetLookPoint(goal);
    }
}

// --- The pilot --------------------------------------------------------------------------------------------------------

void SamplePilot::Start() { home = object->Get<ProceduralCreature2D>()->Position(); }

void SamplePilot::PhysicsStep() {
    CreatureMoveIntent2D move;
    if (ReadKeys(move)) keyTime = Time::Now();
    // Any key that counts sends showTime back to 0, so the next show starts from its beginning.
    if (Time::Now() - keyTime > 8 || keyTime < 0) move = Show();
    else showTime = 0;
    object->Get<CreatureAgentMotor2D>()->Submit(move);
}

bool SamplePilot::ReadKeys(CreatureMoveIntent2D& move) {
    auto held = [](Key a, Key b) { return static_cast<float>(Input::Held(a) || Input::Held(b)); };
    const float up = held(Key::Up, Key::W), down = held(Key::Down, Key::S);
    // Opposite keys cancel out, and held together they don't count as a touch.
    move.input = {held(Key::Right, Key::D) - held(Key::Left, Key::A), up - down};
    move.jump = Input::Held(Key::Space);
    // In the air it stays there until it is sent down.
    const bool flying = object->Get<CreatureJetpack2D>()->State == CreatureJetpackState2D::Flying;
    if (up > 0 || (flying && down == 0)) move.mode = Mode::Fly;
    else if (down > 0) move.mode = Mode::Land;
    return move.input != Vector2() || move.jump;
}

CreatureMoveIntent2D SamplePilot::Show() {
    const Vector2 at = object->Get<ProceduralCreature2D>()->Position(), above = ledge + Vector2(0, 1.6f);
    const float t = showTime += Time::FixedStep();
    // Full speed until 1.2 units from the goal, then slower: 0.6 away gives an input of length
    // 0.5.
    auto fly = [&](Vector2 goal) { return CreatureMoveIntent2D{.input = ClampLength((goal - at) / 1.2f, 1), .mode = Mode::Fly, .keepAirborne = true}; };
    auto walk = [&](float x) { return CreatureMoveIntent2D{.input = {Clamp((x - at.x) / 0.8f, -1, 1), 0}}; };
    // The stages follow the clock alone and don't ask whether a goal was reached, so each limit
    // must leave enough time for its way. Up to 5.2 s he rises and crosses to the ledge, until 9.5
    // he lands there, from 11 he flies home, and until 21 he lands again.
    if (t < 1) return {};
    if (t < 3) return fly({home.x, above.y});
    if (t < 5.2f) return fly(above);
    if (t < 9.5f) return {.mode = Mode::Land, .hasLandingPoint = true, .landingPoint = ledge};
    if (t < 11) return {};
    if (t < 14) return fly(above + Vector2(0, 0.5f));
    if (t < 17) return fly(home + Vector2(0, 2.5f));
    if (t < 21) return {.mode = Mode::Land, .hasLandingPoint = true, .landingPoint = home};
    // The last second corrects what the landing missed sideways.
    if (t < 22) return walk(home.x);
    showTime = 0;
    return {};
}

// --- Wings ------------------------------------------------------------------------------------------------------------

void SampleFlutter::Start() { middle = object->Get<ProceduralCreature2D>()->Position(); }

void SampleFlutter::PhysicsStep() {
    ProceduralCreature2D& creature = *object->Get<ProceduralCreature2D>();
    if (!creature.Flying) creature.SetFlight(true, true);
    const float turn = Time::Now() / seconds * 2 * Pi;
    // The height swings twice a round. After an eighth of it the goal is at 2.83, 1.2 from the
    // middle, after a quarter at 4, 0, and at the half it crosses the middle again.
    const Vector2 goal = middle + Vector2(std::sin(turn) * size.x, std::sin(2 * turn) * size.y);
    creature.SetCommand(ClampLength((goal - creature.Position()) / 0.8f, 1), false, false);
}
