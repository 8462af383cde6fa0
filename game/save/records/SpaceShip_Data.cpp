/*
 * Names the ship layout's saved fields; the default constructor passes a new list to the other, so
 * neither container starts as null.
 */
#include "game/save/records/SpaceShip_Data.h"

#include "engine/object/Describe.h"
#include "game/save/records/ComposeObiekt.h"

DESCRIBE_ENUM(ConnectionDirection, Up, Down, Left, Right)
DESCRIBE(SpaceShip_Data, obiektyZespamowane, exitDirections)

SpaceShip_Data::SpaceShip_Data() : SpaceShip_Data(New) {}
SpaceShip_Data::SpaceShip_Data(List<Shared<ComposeObiekt>> rooms) : obiektyZespamowane(std::move(rooms)), exitDirections(New) {}
