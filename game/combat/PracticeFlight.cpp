/*
 * Steers a hovering enemy through the velocity of its Body: a sine moves it up and down, and a
 * pull towards the player is added while he lives and is near.
 */
#include "game/combat/PracticeFlight.h"

#include <cmath>

#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/time/Time.h"
#include "game/save/MyFunction.h"

DESCRIBE(PracticeFlight, look, sight, speed, hover)

void PracticeFlight::OnEnable() {
    body = object->Get<Body>();
    // A random start in the wave, so that several of them don't bob in step.
    phase = Random::Range(0.0f, 2 * Pi);
}

void PracticeFlight::PhysicsStep() {
    const MyFunction& board = *MyFunction::Shared();
    Vector2 wanted(0, std::sin(Time::Now() * 2.4f + phase) * hover);
    if (board.Player && !board.PlayerIsDead) {
        Vector2 way = (board.Player->Position() - object->Position()).XY();
        float distance = way.Length();
        // Dividing by distance gives the pull the same speed from anywhere. The lower bound stops
        // it just short of him and also keeps that division away from zero.
        if (distance < sight && distance > 0.6f) wanted = wanted + way * (speed / distance);
        if (look) look->SetLocalEulerAngles({0, way.x < 0 ? 180.0f : 0, 0});
    }
    // Eases towards the wanted velocity: a step of 0.02 s takes 6 % of the difference, so turns
    // and knocks fade gradually.
    body->SetVelocity(Lerp(body->Velocity(), wanted, 3 * Time::Delta()));
}
