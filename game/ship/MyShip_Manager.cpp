/*
 * Puts the captain aboard when the scene starts and turns the camera to him. Start copies the
 * flow's first player to PunktStartu and publishes the copy as the board's Player; OnDestroy
 * removes that copy again. Without a flow, a player or a start place nothing is made.
 */
#include "game/ship/MyShip_Manager.h"

#include "engine/camera/CameraRig.h"
#include "engine/object/Describe.h"
#include "game/captain/Player_Data.h"
#include "game/flow/GameMenager.h"
#include "game/flow/input/CameraDrag.h"
#include "game/save/MyFunction.h"
#include "game/ship/ShipRooms.h"

DESCRIBE_ENUM(MyShip_Manager::StanInterfacu, SterujLudkiem, SterujStatkiem, WtrakcieBudowania, TylkoResourcyNaGorze, None)
DESCRIBE(MyShip_Manager, ObecnyStanInterfacuT, KamDrag, SO_ShipRooms, PunktStartu)

void MyShip_Manager::Start() {
    Ref<GameMenager> flow = GameMenager::instance;
    if (!flow || flow->Players.empty() || !PunktStartu) return;
    MyFunction& board = *flow->MyFunctionSkr;
    if (flow->PlayerIsDeadB) {   // brought home by the crew
        // Done before the copy is made; a PlayerIsDeadB left set would refill the life at the next
        // Start too.
        flow->Player_DataSO->ResetLife();
        flow->PlayerIsDeadB = board.PlayerIsDead = false;
    }
    captain = Copy(flow->Players[0], PunktStartu->Position());
    board.Player = captain;
    Ref<::CameraRig> rig = board.CameraRig();
    if (!rig) return;
    rig->RemoveAllTargets();
    rig->AddTarget(captain, 1, 0.4f);
    rig->SetHalfHeight(rig->StartScreenSize().y / 2);
    rig->CentreOnTargets();
}

void MyShip_Manager::OnDestroy() { Destroy(captain); }
