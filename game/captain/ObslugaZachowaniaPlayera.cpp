/*
 * Passes control of the captain between the player and a behaviour tree, and holds two tasks for
 * such trees. WlaczAutoSterowanie and TurnOfAutoSterowanie make the switch, while Run only picks a
 * tree by name and starts it. The tasks set a destination on his PathAgent and look again at each
 * update whether he has arrived or must go elsewhere.
 */
#include "game/captain/ObslugaZachowaniaPlayera.h"

#include "engine/ai/PathAgent.h"
#include "engine/ai/behaviour/BehaviourTree.h"
#include "engine/object/Describe.h"
#include "engine/time/Time.h"
#include "game/captain/CharacterAnimationController.h"
#include "game/captain/CzyWylaczycGrawitacje.h"
#include "game/crew/mind/ManagerZadan.h"
#include "game/interiors/Room.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/ship/rooms/Kokpit.h"

DESCRIBE(ObslugaZachowaniaPlayera, BehaviorTreeSkr, ManagerZadanSO)
DESCRIBE_FROM(IdzDoKokpitu, TreeTask, CoIleGenerujPOozycje)
DESCRIBE_FROM(GuardsRoom, TreeTask)

void ObslugaZachowaniaPlayera::OnCreate() {
    instance = this;
    agent = object->Get<PathAgent>();
    animation = object->Get<CharacterAnimationController>();
    BehaviorTreeSkr->SetEnabled(false);
    agent->SetEnabled(false);
}

// These four change together, or the player and the agent would both move him. He hovers while the
// tree steers, so that gravity doesn't pull him off his path.
void ObslugaZachowaniaPlayera::LetTreeSteer(bool on) {
    BehaviorTreeSkr->SetEnabled(on);
    agent->SetEnabled(on);
    animation->SterowanieUfoControlem = !on;
    object->Get<CzyWylaczycGrawitacje>()->WylaczGrawitacje(on);
}

void ObslugaZachowaniaPlayera::WlaczAutoSterowanie() {
    Log::Message("WlaczAutoSterowanie", this);
    LetTreeSteer(true);
}

void ObslugaZachowaniaPlayera::TurnOfAutoSterowanie() {
    // Going on would also call WylaczGrawitacje(false) and end a hover that something else, such
    // as digging, had asked for.
    if (animation->SterowanieUfoControlem) return;   // he does
    Log::Message("TurnOfAutoSterowanie", this);
    LetTreeSteer(false);
}

void ObslugaZachowaniaPlayera::Run(const std::string& tree) {
    Ref<TreeAsset> asset = ManagerZadanSO->GetByName(tree);
    if (!asset) Log::Error("Nie ma takiego zachowania " + tree, this);
    BehaviorTreeSkr->SetTree(asset);
    if (asset) BehaviorTreeSkr->StartTree();
}

void ObslugaZachowaniaPlayera::IdzDoKompitu() { Run("IdzDoKompitu"); }

void ObslugaZachowaniaPlayera::FormacjaObronna() {
    // He leaves the seat before the new tree starts.
    if (Kokpit::instance && Kokpit::instance->SiedzeWKokpicie) Kokpit::instance->WstanZKokpitu();
    Run("ObronaStatku_");
}

// --- To the seat

void IdzDoKokpitu::Search() {
    if (!Kokpit::instance) return;
    Ref<PathAgent> agent = Get<PathAgent>();
    // Stamped at each search, the one in OnStart included, so the interval counts from the latest.
    CzasOstatniegoGenerowania = Time::Now();
    agent->destination = Kokpit::instance->object->Position();
    agent->Search();
}

static bool Sits() { return Kokpit::instance && Kokpit::instance->SiedzeWKokpicie; }

void IdzDoKokpitu::OnStart() {
    if (!Sits()) Search();
}

TaskStatus IdzDoKokpitu::OnUpdate() {
    // While he is seated the task keeps running; Success comes only from the update that seats
    // him.
    if (Sits()) return TaskStatus::Running;
    if (Time::Now() > CzasOstatniegoGenerowania + CoIleGenerujPOozycje) Search();
    constexpr float Near = 1;   // world units: a way that is blocked ends elsewhere
    if (!Kokpit::instance || !Get<PathAgent>()->ReachedEndOfPath()) return TaskStatus::Running;
    // He waits here for the next periodic search, which may find a way that has opened meanwhile.
    if (Distance(object->Position().XY(), Kokpit::instance->object->Position().XY()) > Near) return TaskStatus::Running;
    Kokpit::instance->SetPlayerWKokpicie();
    Get<PathAgent>()->StayAt(Kokpit::instance->object->Position().XY());
    return TaskStatus::Success;
}

// --- On guard

TaskStatus GuardsRoom::OnUpdate() {
    const ShipRooms& ship = *Assets::Find<ShipRooms>("Ship/Rooms");
    Ref<Room> wanted = ship.RoomAt(ship.PozKliknitegoPokoju.XY());
    if (!wanted) wanted = ship.Kokpit;   // it was removed
    // A new path is searched only when the room changes; OnStart clears it, so a restarted task
    // always sets out again.
    if (!wanted || wanted == room) return TaskStatus::Running;
    room = wanted;
    const Bounds area = room->GetBounds();
    Ref<PathAgent> agent = Get<PathAgent>();
    // The middle of the room, raised from its lower edge by FeetBelow so that his feet, not his
    // centre, come to the floor.
    agent->destination = {area.center.x, area.Min().y + CharacterAnimationController::FeetBelow, 0};
    agent->Search();
    return TaskStatus::Running;
}
