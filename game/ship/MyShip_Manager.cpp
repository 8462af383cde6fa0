#include "game/ship/MyShip_Manager.h"

#include "engine/object/Describe.h"
#include "game/flow/input/CameraDrag.h"
#include "game/ship/ShipRooms.h"

DESCRIBE_ENUM(MyShip_Manager::StanInterfacu, SterujLudkiem, SterujStatkiem, WtrakcieBudowania, TylkoResourcyNaGorze, None)
DESCRIBE(MyShip_Manager, ObecnyStanInterfacuT, KamDrag, SO_ShipRooms)
