#pragma once

#include "engine/physics/Layers.h"

// The layers of objects that code asks for by name; content/data/Layers.json tells which of them meet.
namespace OnLayer {

inline constexpr int Default = 0;
inline constexpr int Sensors = 1;   // notice who comes or taps
inline constexpr int Shots = 2;
inline constexpr int Drawing = 3;   // only seen
inline constexpr int Interface = 5;
inline constexpr int Rooms = 6;   // of the ship, to be tapped
inline constexpr int BackWalls = 8;
inline constexpr int Enemies = 9;
inline constexpr int Hero = 10;
inline constexpr int TowLine = 11;
inline constexpr int SightTarget = 12;
inline constexpr int Loot = 13;
inline constexpr int PirateCore = 15;
inline constexpr int Metal = 16;
inline constexpr int Platforms = 19;   // walls and floors of places
inline constexpr int ShipDoors = 20;
inline constexpr int Earth = 22;
inline constexpr int ShipWalls = 23;
inline constexpr int Furniture = 26;   // only the captain bumps into it
inline constexpr int EnemyBarrier = 27;

inline constexpr LayerMask Walls = LayerMask::Of({Platforms, Earth, ShipWalls});   // all that stops a body, a shot and a look

}
