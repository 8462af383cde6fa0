#pragma once

#include <cstddef>
#include <functional>
#include <string>

#include "engine/object/Ref.h"
#include "engine/math/Vector.h"

// The moments of play that a picture of the tour may name: "-fight", "-fire", "-home" and others.
namespace TourTurns {

inline size_t land = 0;   // the number of this picture's land: others live on each

void Play(int seconds);
bool Take(const std::string& word);   // false: there is none of that name

Vector3 OnTheGround(float x, float about);   // where somebody stands there, in the middle of his body
void StrikeOre(Vector3 ore, Vector2 way, const std::function<void()>& stay);   // he hammers until a moment after the first blow; `stay` is called each frame
void LoadTheLander();   // with what he has found so far
void WorkInTheMine();

}
