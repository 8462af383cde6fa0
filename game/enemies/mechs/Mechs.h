#pragma once

#include "game/creatures2d/Creatures2D.h"

// Mechs: gunners on the bodies of game/creatures2d. All of their parts sit on the mech's object and know each other; what is
// missing is done without.
//
//   body/    CreatureQztEnemyBridge      an enemy of the game: life, hits, its way from and to the pool
//            CreatureQztSupportMonitor2D notices that the ground below its feet is gone
//   gun/     CreatureQztPlayerSensor2D   its eyes
//            CreatureQztAttackWarning2D  locks a point and announces the shot: ring, line, hum
//            CreatureQztWeaponPort2D     fires at that point and nowhere else
//   ways/    CreatureQztWalkPath2D       safe ways on foot
//            CreatureQztTransit2D        leaps and short flights where there are none
//   posts/   CreatureQztCombatPosition2D where to stand next
//   mind/    CreatureQztTactics2D        weak point, kneeling, blind volleys
//            CreatureQztGroundAi2D       decides, before the library's brain does
//   show/    what players see and hear of it
//   finale/  the battle on the last planet of some areas
class CreatureQztEnemyBridge;
class CreatureQztPlayerSensor2D;
class CreatureQztAttackWarning2D;
class CreatureQztWalkPath2D;
class CreatureQztTransit2D;
class CreatureQztCombatPosition2D;
class CreatureQztTactics2D;
class CreatureQztGroundAi2D;
class CreatureQztDamagePresentation2D;
class CreatureQztMechFeedback2D;

// Between the orders of the library.
namespace MechOrder {
inline constexpr int GroundAi = CreatureOrder::Brain - 10;        // or its orders come a step late
inline constexpr int Support = CreatureOrder::Motor + 50;         // before the body stands on what is gone
inline constexpr int Warning = CreatureOrder::Aim + 20;           // the barrels point where they do, nobody has fired yet
inline constexpr int Show = CreatureOrder::Rig + 20;              // the drawn parts lie where they are seen
}
