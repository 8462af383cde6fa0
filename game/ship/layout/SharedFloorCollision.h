#pragma once

#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/Ref.h"

class BoxLife;
class Collider;
class Room;

// Where two rooms meet, both have a floor or a wall. A hole shot into the one opens the other one's there as well, and
// closes again with it. A hole that nobody fits through looks closed.
namespace SharedFloorCollision {

void Rebuild(const std::vector<Ref<Room>>& rooms, const Ref<Room>& extra);                                      // extra: may be none
void RefreshAround(const std::vector<Ref<Room>>& rooms, const Ref<Room>& extra, const std::vector<Ref<BoxLife>>& changed);
bool CanCloseAt(const Ref<BoxLife>& block);   // false: the captain stands in the hole
Vector2 WayOut(const Ref<BoxLife>& block, const Collider& whose, const std::vector<Ref<Room>>& rooms);   // the shortest step after which it can close, into space only where no other is

}
