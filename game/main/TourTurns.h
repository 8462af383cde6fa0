#pragma once

#include <cstddef>
#include <functional>
#include <string>
#include <vector>

#include "engine/object/Object.h"
#include "engine/math/Vector.h"

class DungeonCrator;
class ObslugaZachowania;
class RoomHazards;

// The moments of play that a picture of the tour may name: "-fight", "-fire", "-home" and others.
namespace TourTurns {

inline size_t land = 0;   // the number of this picture's land: others live on each
inline bool composed = false;   // the land is level there, for a composed view

void Play(int seconds);
bool Take(const std::string& word);   // false: there is none of that name

Vector3 OnTheGround(float x, float about);   // where somebody stands there, in the middle of his body
void StrikeOre(Vector3 ore, Vector2 way, const std::function<void()>& stay);   // he hammers until a moment after the first blow; `stay` is called each frame
void Shoot(const std::vector<Ref<Object>>& at, const std::function<void()>& stay, float arrives = 4.5f);   // until a shot of his is in the air, nearer than that; the same
void StandBeside(const Ref<Object>& companion, Vector2 place);   // he stays there, and shoots at what he sees
void LoadTheLander();   // with what he has found so far
void WorkInTheMine();
void HoldTheGround();
void HoldOffAShip();
void MeetTheBoss();
void SeeALeap();
RoomHazards& RoomAboard(const char* name);   // by its template
Ref<ObslugaZachowania> Hire(const char* hair, const char* room, const char* does, Vector3 place);   // one of the crew, who talks to nobody
void TakeDownSigns();   // aboard: what belongs to the interface, but hangs in rooms
void DefendTheShip();
void RaidTheDen(const DungeonCrator& ship);
void StormTheRuin();

}
