/*
 * Works out what the captain is doing right now and answers related questions about the state of
 * the game. Update refreshes the values once per call: first how long time has stood still, then
 * the view, then the activity, which builds on both. Find tests from the most to the least
 * pressing case, so the first match wins. The functions at the end keep nothing and read the
 * managers' current state, with an answer ready for when a manager does not exist. WayTo turns a
 * target into the next point to walk to, by way of the ship's door if need be.
 */
#include "game/common/Moment.h"

#include "engine/object/Describe.h"
#include "engine/time/Time.h"
#include "engine/ui/Label.h"
#include "game/captain/lander/Statek.h"
#include "game/captain/PlayerStateMenager.h"
#include "game/combat/guns/CzyWidzeWroga_Ufo.h"
#include "game/common/MyFunction.h"
#include "game/common/OfCaptain.h"
#include "game/flow/GameMenager.h"
#include "game/flow/MyEventManager.h"
#include "game/hints/UI_ShortInfo.h"
#include "game/interiors/fights/Arena.h"
#include "game/map/UI_Space.h"
#include "game/places/landing/Fontanna.h"
#include "game/ship/attacks/ManagerEventowyNaStatku.h"
#include "game/ship/guns/ObslugaDzialek.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/layout/MyShip_Spamer.h"
#include "game/ship/layout/ShipRooms.h"

DESCRIBE(Moment)

void Moment::Update() {
    // Real time is added up because scaled time hardly moves here. With frames of 0.1 s the sum
    // goes 0.1, 0.2, 0.3, so Reads passes its limit of 0.25 on the third frame; one frame at
    // normal speed sets it back to 0.
    stillFor = Time::Scale() < 0.1f ? stillFor + Time::RealDelta() : 0;
    looks = FindView();
    does = Find();
}

bool Moment::IsAt(const Object& thing) {
    const Ref<PlayerStateMenager> hands = OfCaptain<PlayerStateMenager>();
    // Repairing is matched by identity, so a part of the repaired object does not count, whereas
    // for the lander anything below it does.
    if (hands && hands->IsRepairing() && hands->ObiektKtoryNapawiam == &thing) return true;
    return Statek::HoldsCaptain() && thing.IsBelow(*MyFunction::Shared()->StatekPlayer);
}

Moment::Does Moment::FindView() const {
    using Sees = MyShip_Manager::StanInterfacu;
    const Ref<MyShip_Manager>& ship = MyShip_Manager::instance;
    // The map comes first, so it wins whatever state the ship's interface is in.
    if (UI_Space::instance) return Does::LooksAtMap;
    if (ship && ship->ObecnyStanInterfacu() == Sees::SterujStatkiem) return Does::LooksAtShip;
    return ship && ship->ObecnyStanInterfacu() == Sees::WtrakcieBudowania ? Does::PlacesRoom : Does::Nothing;
}

Moment::Does Moment::Find() {
    const Ref<MyShip_Manager>& ship = MyShip_Manager::instance;
    const MyFunction& board = *MyFunction::Shared();
    if (Reads()) return Does::Reads;
    if (looks != Does::Nothing) return looks;
    if (ObslugaDzialek::HoldsCaptain()) return Does::MansGun;
    if (ship && ship->StanStatkuT() == MyShip_Manager::StanStatku::AtakNaStatek) return Does::Defends;
    // Death counts as fighting, and then SeesEnemies is not called. Its timestamps stay as they
    // are whenever an earlier case has matched.
    if (board.PlayerIsDead || SeesEnemies()) return Does::Fights;
    if (Statek::HoldsCaptain()) return Does::SitsInLander;
    return board.Player && board.Player->Active() ? Does::Walks : Does::Nothing;
}

// The game stands still behind a window, longer than after a hard hit.
bool Moment::Reads() const {
    constexpr float Hit = 0.25f;   // s
    const Ref<MyEventManager>& events = MyEventManager::instance;
    const bool title = events && events->TextInTheMiddle && events->TextInTheMiddle->object->Active();
    return stillFor > Hit || title || UI_ShortInfo::instance;
}

// His gun may point elsewhere, and the next one is already on his way.
bool Moment::SeesEnemies() {
    constexpr float Pause = 1.5f, Each = 0.2f;   // s
    const double now = Time::NowExact();
    if (MyShip_Manager::instance) return false;
    if (Fontanna::ShowsBosses()) foughtAt = now;
    // The search through the enemies runs at most every 0.2 s, while a sighting keeps its effect
    // for 1.5 s: an enemy last seen at 10.0 still counts at 11.4, but no longer at 11.5.
    if (now - lookedAt >= Each) {
        lookedAt = now;
        const Ref<PlayerStateMenager> hands = OfCaptain<PlayerStateMenager>();
        if (hands && hands->CzyWidzeWrogaSkr && hands->CzyWidzeWrogaSkr->FindFirstVisibleEnemy(MyFunction::Shared()->EnemyList)) foughtAt = now;
    }
    return now - foughtAt < Pause;
}

// --- Asked from below

bool Moment::IsAboard() { return MyShip_Manager::instance.Alive(); }
bool Moment::IsFrozen() { return GameMenager::instance && GameMenager::instance->IsPlayerInputStopped(); }
bool Moment::IsPlay() { return !GameMenager::instance || GameMenager::instance->CurrentGameState() == GameMenager::GameState::GamePlay; }
bool Moment::IsLab() { return GameMenager::DebugPlaceBootstrapMode || (GameMenager::instance && GameMenager::instance->DebugPlaceMode); }

bool Moment::MapIsShown() {
    using enum GameMenager::GameState;
    // Without a manager the state counts as Menu, which is none of the map states, so the answer
    // is false.
    const GameMenager::GameState state = GameMenager::instance ? GameMenager::instance->CurrentGameState() : Menu;
    return state == MapaLeveli || state == MapaLeveliStartRozgrywki || state == MapaLeveliPrzejscieDoNextStaga;
}

bool Moment::OpeningTells() { return IsAboard() && MyShip_Manager::instance->StanStatkuT() == MyShip_Manager::StanStatku::TutorialWylaczonyInterface; }

bool Moment::IsNeededAboard() { return IsAboard() && (MyShip_Manager::instance->StanStatkuT() != MyShip_Manager::StanStatku::None || ManagerEventowyNaStatku::IsNext()); }

std::optional<WayThere> Moment::WayTo(Vector3 thing) {
    if (ArenaManager::ShutsOut(thing.XY())) return std::nullopt;
    const Ref<MyShip_Manager>& ship = MyShip_Manager::instance;
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    // A door is only looked for when there is a ship and an active captain; otherwise the way
    // leads straight to the target.
    const auto hull = ship && captain && captain->Active() ? ship->MyShipSpamer->DoorOfTheHull(captain->Position().XY()) : std::nullopt;
    if (!hull) return WayThere{.next = thing, .isAboard = ship && captain && ship->SO_ShipRooms->IsAboard(captain->Position().XY())};
    // Captain and target are on the same side of the hull, both in or both out, so no door is
    // needed.
    if (hull->aboard == ship->SO_ShipRooms->RoomAt(thing.XY()).Alive()) return WayThere{.next = thing, .isAboard = hull->aboard};
    if (hull->aboard) return WayThere{hull->door, hull->out.XY(), true, true};
    constexpr float AtTheDoor = 3, Inside = 2.8f;   // world units: who is there already has to get in
    const bool near = Distance(hull->door.XY(), captain->Position().XY()) < AtTheDoor;
    // From outside, the door itself is the goal until the captain is within 3 units; then the goal
    // moves 2.8 units inward. With the door at x = 10 and out pointing to +x, a captain at x = 14
    // heads for 10, and at x = 12 for 7.2.
    return WayThere{near ? hull->door - hull->out * Inside : hull->door, hull->out.XY() * -1};
}
