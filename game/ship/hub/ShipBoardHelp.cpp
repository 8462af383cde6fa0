/*
 * Compares the ship's fires and holes with what it can pay for, and sets the picture on the board
 * and on its arrow to match. Start has to keep the board's own picture before Look first replaces
 * it. When the trouble grows large, Look also starts a hint that leads to the board.
 */
#include "game/ship/hub/ShipBoardHelp.h"

#include <utility>

#include "engine/object/Describe.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "game/hints/ArrowSign.h"
#include "game/hints/Hints.h"
#include "game/ship/hazards/RoomHazards.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/stores/ZasobyNaStatku.h"

DESCRIBE(ShipBoardHelp, Board, Icon, Fire, Holes, Look)

void ShipBoardHelp::Start() {
    usual = Icon->sprite;
    CallLater("Look", 1, 1);
}

void ShipBoardHelp::Look() {
    constexpr size_t ManyFlames = 12;   // about a room's floor
    constexpr int ManyHoles = 3;
    const Ref<MyShip_Manager>& ship = MyShip_Manager::instance;
    if (!ship || !ZasobyNaStatku::instance) return;
    size_t flames = 0;
    for (const Ref<RoomHazards>& room : ship->BurningShipRooms()) flames += room->State.Fires.size();
    const int holes = ship->KosztNaprawyCalegoStatku();
    const bool burns = flames > 0 && MyShip_Manager::HasWaterForAllFires();
    const bool leaks = ship->CzyMnieStacNaNapraweCalegoStatku(holes);
    Icon->sprite = burns ? Fire : leaks ? Holes : usual;
    Board->Get<ArrowSign>()->picture = Icon->sprite;   // he looks for what the arrow shows

    // Flames go first here too, but only from twelve on. With 5 flames and a repair cost of 4,
    // both affordable, the board shows Fire while the trouble is Leaks.
    const auto before = std::exchange(trouble, burns && flames >= ManyFlames ? Flames : leaks && holes >= ManyHoles ? Leaks : Nothing);
    if (burns || trouble == Leaks) Board->SetActive(true);   // also before he has learnt what else it is for
    // Only a change starts a hint; otherwise a lasting trouble would be told at each look.
    if (trouble == before || trouble == Nothing) return;
    Hints::Lead(trouble == Flames ? "Board/Fires" : "Board/Holes", {Board}, [self = Ref<ShipBoardHelp>(this), now = trouble] { return self && self->trouble == now; });
}
