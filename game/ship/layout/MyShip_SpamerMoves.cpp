/*
 * Decides whether a room may go or move, and carries it out. The tests walk the links between
 * connection points: built exits must still lead to a room, and neighbours must still reach each
 * other. Removing leads people out, cuts the links, takes the room off and rebuilds what depends
 * on it. Moving first offers places as buttons and remembers the room in _roomBeingMoved; a press
 * checks the place again, cuts the room loose, shifts it with the people in it and rebuilds cells,
 * doors and paths in that order. People are dealt with while the room still stands at its old
 * place.
 */
#include <algorithm>
#include <unordered_set>

#include "engine/ai/PathAgent.h"
#include "engine/object/Describe.h"
#include "engine/tiles/Grid.h"
#include "engine/ui/Control.h"
#include "game/captain/needs/CaptainHungerController.h"
#include "game/captain/needs/CaptainSleepController.h"
#include "game/common/Actions.h"
#include "game/common/GameplayMilestones.h"
#include "game/common/IUsun.h"
#include "game/common/MyFunction.h"
#include "game/crew/mind/ObslugaZachowania.h"
#include "game/crew/roster/ZalogaManager.h"
#include "game/interiors/doors/Doors.h"
#include "game/interiors/Room.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/layout/BuildableShipExit.h"
#include "game/ship/layout/EdytorMyShip.h"
#include "game/ship/layout/Iko_Plus_PartStatek.h"
#include "game/ship/layout/MyShip_Spamer.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/ship/plants/RoomPlantGrowth.h"
#include "game/ship/look/JoinWalls.h"

using Point = MyShip_Spamer::Point;

namespace {

Ref<Room> Beyond(const ConnectionPoint& point) { return point.ConnectedConnectionPoint ? point.ConnectedConnectionPoint->RoomSkr : nullptr; }

// The captain and the crew, those in the room.
std::vector<Ref<Object>> PeopleIn(const Room& room) {
    // Missing people enter the list as empty entries and are swept out below, together with those
    // who are elsewhere.
    std::vector<Ref<Object>> people{MyFunction::Shared()->Player};
    if (ZalogaManager::instance) {
        for (const Ref<ObslugaZachowania>& member : ZalogaManager::instance->Zespamowani) people.push_back(member ? member->object : nullptr);
    }
    std::erase_if(people, [&](const Ref<Object>& one) { return !one || !room.Contains(one->Position().XY()); });
    return people;
}

// Beds, tables and places to work are about to be elsewhere, or nowhere.
void Disturb(const Room& room) {
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    if (captain && room.Contains(captain->Position().XY())) {
        if (const Ref<CaptainHungerController> meal = captain->Get<CaptainHungerController>()) meal->CancelEatingForAction();
        if (const Ref<CaptainSleepController> sleep = captain->Get<CaptainSleepController>()) sleep->CancelSleepingForAction();
    }
    if (!ZalogaManager::instance) return;
    for (const Ref<ObslugaZachowania>& member : ZalogaManager::instance->Zespamowani) {
        if (!member) continue;
        const PathAgent& agent = *member->object->Get<PathAgent>();
        // Someone outside may be on the way to a place in this room, so the destination counts as
        // much as the position.
        const bool bound = agent.HasDestination() && room.Contains(agent.destination.XY());
        if (bound || room.Contains(member->object->Position().XY())) member->BeginAnew();
    }
}

// Whoever is in a room that goes steps into the next one.
void LeadOut(const Room& room, const std::vector<Ref<Room>>& rooms) {
    // Comes before the early return, because crew outside may be heading here even when nobody is
    // inside.
    Disturb(room);
    std::vector<Ref<Object>> people = PeopleIn(room);
    if (people.empty()) return;
    Ref<Room> next;
    // The first room behind a door is preferred, then the first other room on the list. If there
    // is neither, people stay where they are.
    for (const Point& point : room.ConnectionPoints) {
        if (point && !next) next = Beyond(*point);
    }
    for (const Ref<Room>& other : rooms) {
        if (!next && other.get() != &room) next = other;
    }
    if (!next) return;
    Bounds from = room.GetBounds(), to = next->GetBounds();
    for (const Ref<Object>& one : people) {
        Vector3 at = one->Position();
        constexpr float FromWall = 1.5f;
        // Keeps them off the side walls: in a room from x 10 to 20, someone at 8 lands at 11.5.
        // The next room must be at least 3 wide, or the limits would cross.
        at.x = std::clamp(at.x, to.Min().x + FromWall, to.Max().x - FromWall);
        // Keeps the height above the room's lower edge: from a room that starts at y 0 into one at
        // 6, someone at 1 comes to 7.
        at.y += to.Min().y - from.Min().y;
        one->SetPosition(at);
    }
}

}

// --- May it go? --------------------------------------------------------------------------------------------------------------

bool MyShip_Spamer::CzyChronionaOstatniaKomoraHibernacyjna(const Ref<Room>& room) const {
    return EdytorMyShipSkr->ShipRoomsSO->CzyChronionaOstatniaKomoraHibernacyjna(room);
}

// Would every way out that was built still lead to a room?
bool MyShip_Spamer::CzyWszystkieWyjsciaPozostanaPolaczoneZeStatkiem(const Ref<Room>& roomToRemove) const {
    // Searches from each built exit that stays, until a room that is no exit turns up. Exits may
    // be chained: with A joined to B and B to a room, A passes through B; without that room, A
    // finds B alone and the answer is no.
    for (const Ref<Room>& start : ListaZespRooms) {
        if (start == roomToRemove || !BuildableShipExit::Of(start)) continue;
        std::vector<Ref<Room>> queue{start};
        // The room in question counts as visited from the start, so no path leads through it.
        std::unordered_set<Ref<Room>> visited{start, roomToRemove};
        bool leadsIn = false;
        for (size_t next = 0; next < queue.size() && !leadsIn; ++next) {
            Ref<Room> room = queue[next];
            leadsIn = !BuildableShipExit::Of(room);
            for (const Point& point : room->ConnectionPoints) {
                Ref<Room> other = point ? Beyond(*point) : nullptr;
                if (other && visited.insert(other).second) queue.push_back(other);
            }
        }
        if (!leadsIn) return false;
    }
    return true;
}

// Rooms can touch and yet have no door between them. Would its neighbours still reach each other: without it, or through it
// once it stands between other ones?
static bool NeighboursStayJoined(const Ref<Room>& roomToRemove, const std::vector<Ref<Room>>& joinedByIt = {}) {
    std::vector<Ref<Room>> neighbours;
    for (const Point& point : roomToRemove->ConnectionPoints) {
        Ref<Room> other = point ? Beyond(*point) : nullptr;
        // Exits are left out here; CzyWszystkieWyjsciaPozostanaPolaczoneZeStatkiem looks after
        // them.
        if (other && !BuildableShipExit::Of(other)) neighbours.push_back(other);
    }
    // With no such neighbour there is nobody to cut off.
    if (neighbours.empty()) return true;
    // One start is enough: links go both ways, so if the first neighbour reaches the others, they
    // reach each other.
    std::vector<Ref<Room>> queue{neighbours.front()};
    std::unordered_set<Ref<Room>> visited{neighbours.front(), roomToRemove};
    auto enter = [&](const Ref<Room>& other) {
        if (other && visited.insert(other).second) queue.push_back(other);
    };
    for (size_t next = 0; next < queue.size(); ++next) {
        Ref<Room> room = queue[next];
        for (const Point& point : room->ConnectionPoints) enter(point ? Beyond(*point) : nullptr);
        // Reaching one room of joinedByIt opens the way to the others, as if through the room at
        // its new place. This stands in for the room itself, which the search may not enter.
        if (std::ranges::find(joinedByIt, room) != joinedByIt.end()) std::ranges::for_each(joinedByIt, enter);
    }
    return std::ranges::all_of(neighbours, [&](const Ref<Room>& one) { return visited.contains(one); });
}

bool MyShip_Spamer::CzyMoznaUsunacPokoj(const Ref<Room>& roomToRemove) {
    if (CzyChronionaOstatniaKomoraHibernacyjna(roomToRemove) || roomToRemove == ExitRoomZesp) return false;
    if (std::ranges::find(ListaZespRooms, roomToRemove) == ListaZespRooms.end()) {
        Log::Warning("Pokój nie istnieje w statku!");
        return false;
    }
    // Each test can refuse by itself: neighbours by their doors, built exits by their way in, and
    // then the connectivity checker.
    return NeighboursStayJoined(roomToRemove) && CzyWszystkieWyjsciaPozostanaPolaczoneZeStatkiem(roomToRemove) &&
           connectivityChecker.CzyMoznaUsunacPokoj(roomToRemove);
}

// Whether neighbours stay joined isn't asked here, because that depends on the new place;
// RozpocznijPrzesuwanie asks StaysJoinedWith for each one.
bool MyShip_Spamer::CzyMoznaPrzesunacPokoj(const Ref<Room>& roomToMove) {
    return roomToMove && !roomToMove->NieMoznaUsuwacZeStatku && std::ranges::find(ListaZespRooms, roomToMove) != ListaZespRooms.end() &&
           CzyWszystkieWyjsciaPozostanaPolaczoneZeStatkiem(roomToMove) && connectivityChecker.CzyMoznaUsunacPokoj(roomToMove);
}

// --- Removing ----------------------------------------------------------------------------------------------------------------

// Closes it off from its neighbours, and them from it.
void MyShip_Spamer::OdlaczPokojPrzedPrzesunieciem(const Ref<Room>& roomToMove) {
    // Outline tiles taken out earlier must be back before the walls change. Whoever calls this has
    // to take out the left-over ones again afterwards.
    PrzywrocUsunieteKafleObrysu();
    Ref<BuildableShipExit> exit = BuildableShipExit::Of(roomToMove);
    std::vector<Point> neighbours;
    std::vector<Ref<Doors>> doors;
    auto cut = [&](ConnectionPoint& point) {
        // Collected from both sides, so a shared door is listed twice. The last loop switches it
        // off at the first entry and thereby knows to skip the second.
        if (point.Door) doors.push_back(point.Door);
        point.Door = nullptr;
        point.ConnectedConnectionPoint = nullptr;
        point.ConnectedRoom = nullptr;
    };
    for (const Point& point : roomToMove->ConnectionPoints) {
        if (!point) continue;
        if (Point other = point->ConnectedConnectionPoint) {
            neighbours.push_back(other);
            cut(*other);
        }
        cut(*point);
    }
    // Walls are closed after the links are gone, so closing them finds points without partners.
    for (const Point& point : roomToMove->ConnectionPoints) {
        if (exit) roomToMove->ZamknijCalaSciane(point);
        else roomToMove->WlaczSciane(point);
    }
    if (exit) exit->ResetujKonfiguracjePoOdlaczeniu();
    for (const Point& point : neighbours) {
        if (!point->RoomSkr) continue;
        // Between two exits the neighbour closes its whole wall too; any other neighbour gets the
        // ordinary one.
        if (exit && BuildableShipExit::Of(point->RoomSkr)) point->RoomSkr->ZamknijCalaSciane(point);
        else point->RoomSkr->WlaczSciane(point);
    }
    for (const Ref<Doors>& door : doors) {
        if (!door || !door->object->ActiveSelf()) continue;   // it stood at both points
        door->object->SetActive(false);
        Destroy(door->object);
    }
}

// Out of all lists, the saved game and the scene.
void MyShip_Spamer::TakeOff(const Ref<Room>& room) {
    // Off the list first, so that JoinWalls at the end works with the rooms that remain.
    std::erase(ListaZespRooms, room);
    EdytorMyShipSkr->ShipRoomsSO->Forget(room);
    UsunRoomZTileMapStatku(*room);
    // What the parts have stored has to be cleared while they still exist.
    for (const Ref<IUsun>& part : room->object->GetAllBelow<IUsun>()) {
        part->UsunZmienneTegoObiektu();
        part->UsunTenObiektGdyWPrieview();
    }
    // Raised before the room is switched off and destroyed, so listeners can still look at it.
    Actions::UsuwamTenPokoj.Raise(room);
    room->object->SetActive(false);   // its walls are in nobody's way from now on
    Destroy(room->object);
    JoinWalls(ListaZespRooms);
    OdswiezKolizjeWspolnejPodlogi();
}

bool MyShip_Spamer::UsunPokoj(const Ref<Room>& roomDoUsuniecia, bool zapiszPoUsunieciu) {
    if (!roomDoUsuniecia || std::ranges::find(ListaZespRooms, roomDoUsuniecia) == ListaZespRooms.end()) {
        Log::Warning("Nie mozna usunac pokoju, ktory nie istnieje na statku.");
        return false;
    }
    if (!CzyMoznaUsunacPokoj(roomDoUsuniecia)) return false;
    // Has to come before the links are cut: the next room is found through them.
    LeadOut(*roomDoUsuniecia, ListaZespRooms);
    OdlaczPokojPrzedPrzesunieciem(roomDoUsuniecia);
    TakeOff(roomDoUsuniecia);
    OsadzWszsytkieZespamowanePokoje();
    // ZespamujDrzwiJesliPotrzeba isn't run here, so the tiles that the cutting put back need this
    // call of their own.
    UsunIzolowaneKafleNaLaczeniachPokoi();
    UpdatePAthfinding();
    // The method is given by name as text, so renaming it means changing this string as well.
    CallLater("SprawdzamCzyNieTrzebaZasklepicGdziesOtworuPoDrzwiach", 0.1f);
    // With false, saving is left to the caller.
    if (zapiszPoUsunieciu) EdytorMyShipSkr->ZapiszToCoJestNaScenie();
    CallLater("UpdatInfoS", 1);
    Actions::SprawdzNaCoMnieStac.Raise();
    return true;
}

void MyShip_Spamer::UsunPoChamkuBezSprawdzaniaCzyTrzebaZespamowacDrzwi(const Ref<Room>& roomDoUsuniecia) {
    // Refuses only an empty room and the protected last chamber. Whether the rest still holds
    // together isn't asked, and doors, paths and the saved game aren't touched from here.
    if (!roomDoUsuniecia || CzyChronionaOstatniaKomoraHibernacyjna(roomDoUsuniecia)) return;
    LeadOut(*roomDoUsuniecia, ListaZespRooms);
    TakeOff(roomDoUsuniecia);
    CallLater("UpdatInfoS", 1);
}

// --- Moving ------------------------------------------------------------------------------------------------------------------

bool MyShip_Spamer::StaysJoinedWith(const Ref<Room>& room, Vector3 place) const {
    // Tests a place by today's links without the room, plus the rooms it would meet there. If it
    // joins A and B now and would touch A and C, B must have another way to A, or the place is
    // refused.
    std::vector<Ref<Room>> around;
    for (const Ref<Room>& other : ListaZespRooms) {
        if (other != room && MeetsAt(*room, place, *other)) around.push_back(other);
    }
    return NeighboursStayJoined(room, around);
}

void MyShip_Spamer::PausePlants(const Ref<Room>& room, bool paused) const {
    // Does nothing for an empty room or one without plants, so AnulujPrzesuwanie can call it when
    // no move is under way.
    if (Ref<RoomPlantGrowth> plants = room ? room->object->Get<RoomPlantGrowth>() : nullptr) plants->SetPlacementPreviewPaused(paused);
}

bool MyShip_Spamer::RozpocznijPrzesuwanie(const Ref<Room>& roomToMove) {
    if (!CzyMoznaPrzesunacPokoj(roomToMove)) return false;
    // Clears earlier offers, and _roomBeingMoved with them, so it must come before the new room is
    // remembered.
    AnulujPrzesuwanie();
    _roomBeingMoved = roomToMove;
    PausePlants(roomToMove, true);
    Vector3 from = roomToMove->GetBounds().center;
    Ref<Object> nearest;
    for (const Ref<Room>& room : ListaZespRooms) {
        if (room == roomToMove) continue;
        for (const Point& point : room->ConnectionPoints) {
            Point best = point ? ZnajdzNajlepiejDopasowanyPunkt(room, point, roomToMove) : nullptr;
            // Asked before MakeButton, so that a refused place leaves no button behind.
            if (!best || !StaysJoinedWith(roomToMove, PlaceFor(point, best))) continue;
            Ref<Iko_Plus_PartStatek> button = MakeButton(point);
            if (!button) continue;
            button->UstawMove(roomToMove, room, point, best, this);
            // Squared lengths are enough to compare: an offer 3 across and 4 up gives 25 and beats
            // one 6 across with 36.
            if (!nearest || (button->object->Position() - from).LengthSquared() < (nearest->Position() - from).LengthSquared()) nearest = button->object;
        }
    }
    // Without an offer the move is undone at once, which also lets the plants go on.
    if (!nearest) {
        AnulujPrzesuwanie();
        return false;
    }
    StartRoutine(ZaznaczPrzyciskPrzesuwaniaWNastepnejKlatce(nearest));
    return true;
}

// For those who steer by keys or a gamepad.
Routine MyShip_Spamer::ZaznaczPrzyciskPrzesuwaniaWNastepnejKlatce(Ref<Object> przycisk) {
    // A frame later the move may be over or the button gone, so both are checked again. The button
    // is passed by value because the routine outlives its caller's variables.
    co_await NextFrame();
    Ref<Button> button = przycisk ? przycisk->GetBelow<Button>() : nullptr;
    if (_roomBeingMoved && button) button->Select();
}

void MyShip_Spamer::AnulujPrzesuwanie() {
    // Needs _roomBeingMoved, so it comes before that is emptied.
    PausePlants(_roomBeingMoved, false);
    _roomBeingMoved = nullptr;
    UsunButtonyBudowania();
}

void MyShip_Spamer::NaClickMoveButton(const Ref<Room>& roomToMove, const Ref<Room>& roomNaScenie, const Point& wybranyDorrNaScenie,
                                      const Point& wybranyDorrWPrzesuwanymPokoju) {
    // A button from a move that has ended, or for another room, does nothing.
    if (!roomToMove || roomToMove != _roomBeingMoved || !roomNaScenie) return;
    // Asked again, since the ship may have changed after the offers were made.
    if (!CzyDaSieZespamowacWtymMiejscu(wybranyDorrNaScenie, wybranyDorrWPrzesuwanymPokoju, roomToMove)) return;
    // Both are taken while the room still stands at its old place; their difference is the step
    // that people make below.
    Vector3 target = PlaceFor(wybranyDorrNaScenie, wybranyDorrWPrzesuwanymPokoju), before = roomToMove->object->Position();
    UsunButtonyBudowania();
    OdlaczPokojPrzedPrzesunieciem(roomToMove);
    // Mark is given the room and no place, so the old cells must be freed before the room is
    // shifted.
    UsunRoomZTileMapStatku(*roomToMove);
    Disturb(*roomToMove);
    // PeopleIn goes by position, so it must be asked before the room leaves them behind.
    std::vector<Ref<Object>> people = PeopleIn(*roomToMove);
    roomToMove->object->SetPosition(target);
    // They keep their place in the room: if it goes from (0, 0) to (12, 6), someone at (1, 2)
    // comes to (13, 8).
    for (const Ref<Object>& one : people) one->SetPosition(one->Position() + target - before);
    OsadzWszsytkieZespamowanePokoje();
    ZespamujDrzwiJesliPotrzeba();
    UpdatePAthfinding();
    PausePlants(roomToMove, false);
    // Putting the room back where it stood is no move worth reporting.
    if (target != before) GameplayMilestones::Report(MilestoneKind::ModuleMoved, roomToMove);
    EdytorMyShipSkr->ZapiszToCoJestNaScenie();
    Actions::UpdateInfoSciany.Raise();
    OdswiezKolizjeWspolnejPodlogi();
    ZaplanujOdswiezenieKolizjiWspolnejPodlogi();
    // Until here Moves() still says yes, also to whatever listens to the events above.
    _roomBeingMoved = nullptr;
    if (MyShip_Manager::instance) MyShip_Manager::instance->WylaczBtnRezygnujZBudowania(roomToMove);
}
