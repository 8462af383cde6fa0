#include "game/ship/hub/ShipBoardHelp.h"

#include <limits>
#include <utility>

#include "engine/object/Describe.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "game/hud/PointerManager.h"
#include "game/interface/BeginnersHint.h"
#include "game/progress/tutorials/ShipTutorials.h"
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
    const bool burns = flames > 0 && ZasobyNaStatku::instance->CzyMamToWZasobach(Zasoby::Water, MyShip_Manager::ExtinguishAllWaterCost);
    const bool leaks = ship->CzyMnieStacNaNapraweCalegoStatku(holes);
    Icon->sprite = burns ? Fire : leaks ? Holes : usual;
    Board->Get<ArrowSign>()->picture = Icon->sprite;   // he looks for what the arrow shows

    const bool walks = ship->StanStatkuT() == MyShip_Manager::StanStatku::None && ship->ObecnyStanInterfacu() == MyShip_Manager::StanInterfacu::SterujLudkiem;
    const bool blazes = burns && flames >= ManyFlames;
    const bool needed = walks && (blazes || (leaks && holes >= ManyHoles && !ShipTutorial::AnyRuns() && (leads || !PointerManager::HasErrand())));   // fire can't wait
    const auto stillNeeded = [self = Ref<ShipBoardHelp>(this)] { return self && self->called; };
    constexpr int EachTime = std::numeric_limits<int>::max();
    if (!std::exchange(called, needed) && needed) blazes ? TellABeginner("ToldOfFires", "Board/Fires", EachTime, 6, stillNeeded) : TellABeginner("ToldOfHoles", "Board/Holes", 2, 6, stillNeeded);
    Lead(needed);
}

void ShipBoardHelp::Lead(bool on) {
    const Ref<PointerManager>& pointers = PointerManager::instance;
    if (on == leads || !pointers || (on && pointers->IsThisTargetOnTheList(Board))) return;   // a lesson leads there
    leads = on;
    if (!on) return pointers->RemovePointer(Board);
    Board->SetActive(true);   // also before he has learnt what else it is for
    pointers->AddPointer(Board, pointers->RegularArrow, true, true, true, 0.04f, false, false);
}
