/*
 * Puts rooms on the grid of the ship and decides where another one may go. Tilemap_Mapa tells
 * which cells are taken and ListaZespRooms which rooms stand; nearly all questions here are
 * answered from these two. A place is judged by CzyDaSieZespamowacWtymMiejscu,
 * ZnajdzNajlepiejDopasowanyPunkt picks the door by it, and MakeButton shows the offer. A click
 * comes back to NaClickButton, which judges once more, builds with SpamujPokoj, settles the whole
 * ship and has EdytorMyShip save it.
 */
#include "game/ship/layout/MyShip_Spamer.h"

#include <algorithm>
#include <cmath>

#include "engine/animation/Feedback.h"
#include "engine/data/Guid.h"
#include "engine/object/Describe.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/tiles/Grid.h"
#include "engine/tiles/Tilemap.h"
#include "game/captain/PlayerVoiceManager.h"
#include "game/common/Actions.h"
#include "game/common/GameplayMilestones.h"
#include "game/effects/EfektRozw.h"
#include "game/flow/GameMenager.h"
#include "game/interiors/Room.h"
#include "game/planet/building/SO_BazaPrefabow.h"
#include "game/save/ObiektZapisywalny.h"
#include "game/ship/guns/Dzialko.h"
#include "game/ship/hazards/RoomHazards.h"
#include "game/ship/hazards/ShipHazardScheduler.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/layout/BuildableShipExit.h"
#include "game/ship/layout/EdytorMyShip.h"
#include "game/ship/layout/Iko_Plus_PartStatek.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/ship/plants/RoomPlantGrowth.h"
#include "game/ship/plants/ShipPlantGrowthScheduler.h"
#include "game/ship/walls/BoxLife.h"
#include "game/ship/walls/RoomInfo.h"

DESCRIBE(MyShip_Spamer, ExitRoomPrefab, Grid_Mapa, Tilemap_Mapa, TestDoZamalowania, ButtonDoklejania, EdytorMyShipSkr, PartNaNewBud, PartBigCenter, NaNowyBud, EfektRozPokoju, EfektRozwSciany,
         SprawdzamCzyNieTrzebaZasklepicGdziesOtworuPoDrzwiach, UpdatInfoS, SpamujExitRoom)

void MyShip_Spamer::OnCreate() { connectivityChecker = {Tilemap_Mapa, Grid_Mapa}; }

// --- Rooms and their cells -------------------------------------------------------------------------------------------------

Ref<Room> MyShip_Spamer::SpamujPokoj(Vector3 Poz, const Ref<Object>& Prefab, const std::string& persistentId) {
    // It gets its name before anything in it wakes: fires, plants and broken walls look for theirs under it.
    Ref<Object> made = CopyInactive(Prefab, Grid_Mapa->object);
    made->name = Prefab->name;
    made->SetPose(Poz, {});
    Ref<ObiektZapisywalny> saved = made->GetOrAdd<ObiektZapisywalny>();
    // A template may bring its own NazwaPrefabu, which then stays. The templates are looked up by
    // this name later, so it must not be empty.
    if (saved->NazwaPrefabu.empty()) saved->NazwaPrefabu = Prefab->name;
    // A room from a saved ship keeps its id; a new one gets the prefab's name and a Guid, so that
    // two rooms of one kind stay apart.
    saved->UstawTrwalyId(persistentId.empty() ? saved->NazwaPrefabu + "_" + Guid::New() : persistentId);
    Ref<RoomHazards> hazards = made->GetOrAdd<RoomHazards>();
    made->SetActive(true);
    Ref<Room> room = made->Get<Room>();
    ListaZespRooms.push_back(room);
    if (room->PlantGrowth.CanBeInfected || room->PlantGrowth.StartsWithSeed) {
        // The last argument is true for a room without an id from before, that is, a newly built
        // one. The scheduler sits on this object and is shared by the rooms.
        made->GetOrAdd<RoomPlantGrowth>()->Initialize(room, saved, object->GetOrAdd<ShipPlantGrowthScheduler>(), Grid_Mapa, persistentId.empty());
    }
    hazards->Initialize(room, saved, Grid_Mapa, ShipHazardScheduler::instance);
    EdytorMyShipSkr->ShipRoomsSO->Register(room);
    return room;
}

void MyShip_Spamer::Mark(const Room& room, bool taken) {
    // IsFree reads these same cells, so a room that was unmarked no longer stands in the way of
    // another or of itself.
    Tilemap_Mapa->SetTiles(connectivityChecker.PobierzKafelkiPokoju(room), taken ? TestDoZamalowania : nullptr);
}

void MyShip_Spamer::Clean() { Tilemap_Mapa->ClearAll(); }

void MyShip_Spamer::ZapiszToCoJestObecnieNaScenie() {
    ListaZespRooms.clear();
    // Takes direct children that are active and have a Room; whatever is switched off is left out
    // of the list.
    for (Object* child : Grid_Mapa->object->Children()) {
        if (Ref<Room> room = child->Active() ? child->Get<Room>() : nullptr) ListaZespRooms.push_back(room);
    }
}

// The order matters. Guns look for the roof in the tilemap, so they wait until each room is
// settled. ExitRoomZesp leaves the tilemap only after the event, and from then on its cells count
// as free for new rooms.
void MyShip_Spamer::OsadzWszsytkieZespamowanePokoje() {
    ZnajdzKoniecStatkuIOsadzTamPokojExit();
    for (const Ref<Room>& room : ListaZespRooms) OsadzRoom(*room);
    StandGunsOnTheRoof();
    Actions::NaZbudowanieStatku.Raise();
    if (ExitRoomZesp) UsunRoomZTileMapStatku(*ExitRoomZesp);   // it is in nobody's way
    FixTheOnlyOnes();
}

// What every ship needs may be moved or taken away while there is a second one: a storeroom too many.
void MyShip_Spamer::FixTheOnlyOnes() {
    auto kind = [](const Ref<Room>& room) { return room->object->Get<ObiektZapisywalny>()->NazwaPrefabu; };
    for (const Ref<Room>& room : ListaZespRooms) {
        const Ref<Object> prefab = EdytorMyShipSkr->BazaPrefabowCzesciStatku->GetPrefab(kind(room));
        // Asks the template and not the room, whose own flag is overwritten below. With two
        // storerooms both flags become false; when one is gone, the next pass counts 1 and sets
        // the other back to true. From the room's own flag that could never be found out again.
        if (!prefab || !prefab->Get<Room>()->NieMoznaUsuwacZeStatku) continue;
        room->NieMoznaUsuwacZeStatku = std::ranges::count(ListaZespRooms, kind(room), kind) == 1;
    }
}

// Above the rooms that were built over theirs, and beside one that only reaches a little over the roof.
void MyShip_Spamer::StandGunsOnTheRoof() {
    constexpr float HalfWidth = 1.2f, Above = 0.2f, Step = 0.1f;   // world units
    for (const Ref<Room>& room : ListaZespRooms) {
        const Ref<ShipGuns::Dzialko> gun = room->object->GetBelow<ShipGuns::Dzialko>();
        if (!gun) continue;
        const Ref<Object> prefab = EdytorMyShipSkr->BazaPrefabowCzesciStatku->GetPrefab(room->object->Get<ObiektZapisywalny>()->NazwaPrefabu);
        // Starts from the gun's place in the template, not from where the gun is now, so that
        // repeated passes don't carry it further and further.
        Vector3 place = room->object->PointToWorld(prefab->GetBelow<ShipGuns::Dzialko>(true)->object->LocalPosition());
        place.y = room->GetBounds().Max().y;
        // Half a cell up or down from the roof line is the middle of the row above or below it.
        const float halfCell = Grid_Mapa->cellSize.y / 2;
        auto isRoom = [&](float x, float up) { return Tilemap_Mapa->HasTile(Grid_Mapa->WorldToCell(place + Vector3(x, up))); };
        // An end of the gun stands if there is a room right below it and none above.
        auto stands = [&](float x) { return !isRoom(x, halfCell) && isRoom(x, -halfCell); };
        // A gun is covered by a room over its middle, or by rooms over both ends.
        auto isUnder = [&] { return isRoom(0, halfCell) || (isRoom(-HalfWidth, halfCell) && isRoom(HalfWidth, halfCell)); };
        // Goes up a cell while it is covered, else sideways towards the end that stands, until
        // both ends are alike. If a long roof begins at x = 5 and the gun is at 5.5, its ends are
        // at 4.3 and 6.7; only the right one stands, so it moves in steps of 0.1 to about 6.2.
        while (isUnder() || stands(-HalfWidth) != stands(HalfWidth)) {
            if (isUnder()) place.y += Grid_Mapa->cellSize.y;
            else place.x += stands(HalfWidth) ? Step : -Step;
        }
        gun->object->SetPosition(place + Vector3(0, Above, 0));
    }
}

// --- Where a room fits -----------------------------------------------------------------------------------------------------

namespace {

// The squared distance is compared, so two doors count as one up to 0.1 world units apart.
bool Together(Vector3 a, Vector3 b) { return (a - b).LengthSquared() <= 0.01f; }

Vector3 Within(const ConnectionPoint& point) { return point.object->LocalPosition(); }   // its room's own place left out

}

MyShip_Spamer::Fit MyShip_Spamer::FitAt(const Room& room, Vector3 origin) const {
    Vector2 size = room.GetBoundry();
    // Both corners belong to the room, hence the cell taken off. With cells one unit wide, a room
    // of 3 x 2 at (4, 2) ends at (7, 4), which is already the next cell, so it covers (4, 2) to
    // (6, 3).
    return {Grid_Mapa->WorldToCell(origin), Grid_Mapa->WorldToCell(origin + Vector3(size.x, size.y, 0)) - Cell(1, 1, 0), origin};
}

// Knows only the tilemap: a room whose own tiles are still on it blocks itself, so they have to be
// off before it is asked about a new place.
bool MyShip_Spamer::IsFree(const Room& room, Vector3 place) const {
    Fit fit = FitAt(room, place);
    for (int x = fit.low.x; x <= fit.high.x; ++x) {
        for (int y = fit.low.y; y <= fit.high.y; ++y) {
            if (Tilemap_Mapa->HasTile({x, y, 0})) return false;
        }
    }
    return true;
}

float MyShip_Spamer::PobierzWzglednaPozycjeNaScianie(const Room& room, const ConnectionPoint& point) const {
    Bounds bounds = room.GetBounds();
    // Where along its wall the door is, from 0 to 1: a door at 13 in a wall from 10 to 16 gives
    // 0.5. A wall without length gives 0.5 too, which avoids dividing by zero. Being a share and
    // not a distance, it can be compared between rooms of different size.
    auto part = [](float at, float low, float high) { return high > low ? std::clamp((at - low) / (high - low), 0.0f, 1.0f) : 0.5f; };
    Vector3 at = point.object->Position();
    return point.Vertical() ? part(at.x, bounds.Min().x, bounds.Max().x) : part(at.y, bounds.Min().y, bounds.Max().y);
}

Cell MyShip_Spamer::PobierzKomorkeZaWyjsciem(Vector3 connectionWorldPosition, Direction direction) const {
    // A door lies on the border between two cells, where rounding could give either. Half a cell
    // further is the middle of the outer one: from a door on the right at x = 6 it looks at 6.5,
    // with cells one unit wide.
    Vector3 half = Grid_Mapa->cellSize * 0.5f;
    switch (direction) {
        case Direction::Up: return Grid_Mapa->WorldToCell(connectionWorldPosition + Vector3(0, half.y, 0));
        case Direction::Down: return Grid_Mapa->WorldToCell(connectionWorldPosition - Vector3(0, half.y, 0));
        case Direction::Left: return Grid_Mapa->WorldToCell(connectionWorldPosition - Vector3(half.x, 0, 0));
        default: return Grid_Mapa->WorldToCell(connectionWorldPosition + Vector3(half.x, 0, 0));
    }
}

// Would it stand where one steps out of the ship?
bool MyShip_Spamer::CzyPokojZajmieStrefeWyjscia(const Fit& fit) const {
    return std::ranges::any_of(ListaZespRooms, [&](const Ref<Room>& room) {
        Ref<BuildableShipExit> exit = BuildableShipExit::Of(room);
        const Point outer = exit ? exit->ExternalConnectionPoint() : nullptr;
        return outer && fit.Covers(PobierzKomorkeZaWyjsciem(outer->object->Position(), outer->connectionDirection));
    });
}

// Would one of its doors lie on a door to the outside?
bool MyShip_Spamer::CzyPokojPolaczySieZWyjsciem(const Room& room, Vector3 origin) const {
    for (const Ref<Room>& other : ListaZespRooms) {
        // The room itself is left out, as it may already be in the list when it is moved and would
        // meet its own door.
        Ref<BuildableShipExit> exit = other.get() == &room ? nullptr : BuildableShipExit::Of(other);
        const Point outer = exit ? exit->ExternalConnectionPoint() : nullptr;
        if (!outer) continue;
        for (const Point& point : room.ConnectionPoints) {
            if (point && Together(origin + Within(*point), outer->object->Position())) return true;
        }
    }
    return false;
}

bool MyShip_Spamer::MeetsAt(const Room& room, Vector3 origin, const Room& other) {
    // The first room is only imagined at origin, so its doors are counted from there; the other
    // one is taken where it stands.
    return std::ranges::any_of(room.ConnectionPoints, [&](const Point& point) {
        return point && std::ranges::any_of(other.ConnectionPoints, [&](const Point& its) { return its && Together(origin + Within(*point), its->object->Position()); });
    });
}

// A way out joins the ship with one door, and the opposite one opens into space.
bool MyShip_Spamer::CzyWyjscieMaJednoPolaczenie(const Room& room, Vector3 origin) const {
    Point joined;
    for (const Point& point : room.ConnectionPoints) {
        for (const Ref<Room>& other : ListaZespRooms) {
            if (!point || other.get() == &room) continue;
            for (const Point& its : other->ConnectionPoints) {
                if (!its || !Together(origin + Within(*point), its->object->Position())) continue;
                // A second meeting of doors is refused, even if it is at the same door as the
                // first.
                if (joined) return false;
                joined = point;
            }
        }
    }
    if (!joined) return false;
    Direction outside = ConnectionPoint::PobierzPrzeciwnyKierunek(joined->connectionDirection);
    for (const Point& point : room.ConnectionPoints) {
        // Joined by its left door, the room opens to the right, and the cell behind the right door
        // must hold no room. The first door on that side decides; without one the place is
        // refused.
        if (point && point->connectionDirection == outside) return !Tilemap_Mapa->HasTile(PobierzKomorkeZaWyjsciem(origin + Within(*point), outside));
    }
    return false;
}

bool MyShip_Spamer::CzyDaSieZespamowacWtymMiejscu(const Point& Drzwi, const Point& PotencjalneDrzwiPrefaba, const Ref<Room>& WybranyRoomPref) const {
    if (!Drzwi || !PotencjalneDrzwiPrefaba || !WybranyRoomPref) return false;
    const Room& room = *WybranyRoomPref;
    bool isExit = BuildableShipExit::Of(WybranyRoomPref).Alive();
    Ref<BuildableShipExit> ontoExit = BuildableShipExit::Of(Drzwi->RoomSkr);
    // Onto the outer door of a way out only another way out may be put.
    if (ontoExit && ontoExit->CzyToWyjscieZewnetrzne(Drzwi) && !isExit) return false;
    // The corner at which both doors coincide: a door of the ship at (10, 4) and one at (0, 1)
    // within the room give (10, 3).
    Vector3 origin = Drzwi->object->Position() - Within(*PotencjalneDrzwiPrefaba);
    Fit fit = FitAt(room, origin);
    if (!isExit && CzyPokojZajmieStrefeWyjscia(fit)) return false;
    // Nothing stands before the cockpit.
    const Ref<Room>& cockpit = EdytorMyShipSkr->ShipRoomsSO->Kokpit;
    // Compares the left edge of the room's last column. With cells one unit wide and the cockpit
    // at x = 12, a room whose last column is 12 passes this line and one that reaches 13 doesn't.
    // The cockpit itself is exempt, so that it can be moved.
    if (cockpit && cockpit != WybranyRoomPref && Grid_Mapa->CellToWorld(fit.high).x > cockpit->object->Position().x) return false;
    if (!IsFree(room, origin)) return false;
    // A way out must have just one joint and a free far side; any other room must keep its doors
    // off the outer doors.
    return isExit ? CzyWyjscieMaJednoPolaczenie(room, origin) : !CzyPokojPolaczySieZWyjsciem(room, origin);
}

MyShip_Spamer::Point MyShip_Spamer::ZnajdzNajlepiejDopasowanyPunkt(const Ref<Room>& roomNaScenie, const Point& punktNaScenie, const Ref<Room>& roomDoDostawienia) const {
    float wanted = PobierzWzglednaPozycjeNaScianie(*roomNaScenie, *punktNaScenie), nearest = Infinity;
    Point best;
    for (const Point& point : roomDoDostawienia->ConnectionPoints) {
        if (!point || point->connectionDirection != ConnectionPoint::PobierzPrzeciwnyKierunek(punktNaScenie->connectionDirection)) continue;
        if (!CzyDaSieZespamowacWtymMiejscu(punktNaScenie, point, roomDoDostawienia)) continue;
        float away = std::fabs(PobierzWzglednaPozycjeNaScianie(*roomDoDostawienia, *point) - wanted);
        // Of the doors that fit, the one nearest to the same share of its wall wins: for 0.5
        // wanted, a door at 0.6 beats one at 0.25. Between equals the first stays. If none fits,
        // the result is null.
        if (away >= nearest) continue;
        nearest = away;
        best = point;
    }
    return best;
}

Vector3 MyShip_Spamer::PlaceFor(const Point& onShip, const Point& ofRoom) const {
    // Only snaps the corner to the grid; whether the room may stand there must have been asked
    // before.
    return Grid_Mapa->CellToWorld(Grid_Mapa->WorldToCell(onShip->object->Position() - Within(*ofRoom)));
}

// --- Building --------------------------------------------------------------------------------------------------------------

static Vector3 ButtonPlace(const MyShip_Spamer::Point& at) { return at->object->Position() + at->GetDirectionVector() * 3; }

Ref<Iko_Plus_PartStatek> MyShip_Spamer::MakeButton(const Point& at) {
    constexpr float Wide = 2.5f;
    const Vector3 place = ButtonPlace(at);
    bool taken = std::ranges::any_of(ButoonyZespamowane, [&](const Ref<Object>& other) {
        Vector3 apart = other->Position() - place;
        // A square around each button: one 2 units to the side and 1 up is too near, one 2.5 to
        // the side is not. The first button keeps the place, and the later door gets none.
        return std::fabs(apart.x) < Wide && std::fabs(apart.y) < Wide;
    });
    if (taken) return nullptr;
    Ref<Object> button = Copy(ButtonDoklejania, place);
    if (GameMenager::instance && GameMenager::instance->CanvasWorldSpace) button->SetParent(GameMenager::instance->CanvasWorldSpace);
    ButoonyZespamowane.push_back(button);
    return button->Get<Iko_Plus_PartStatek>();
}

void MyShip_Spamer::SprawdzCzyMogeZespamowac(const Ref<Room>& WybranyPrefab, const Ref<Room>& RoomZeSceny) {
    for (const Point& point : RoomZeSceny->ConnectionPoints) {
        Point best = point ? ZnajdzNajlepiejDopasowanyPunkt(RoomZeSceny, point, WybranyPrefab) : nullptr;
        Ref<Iko_Plus_PartStatek> button = best ? MakeButton(point) : nullptr;
        if (button) button->Ustaw(RoomZeSceny, point, WybranyPrefab, best, this);
    }
}

void MyShip_Spamer::SpreadButtons(float width) {
    constexpr float Gap = 1.06f;   // times
    const float farthest = std::max(1.5f, 0.4f * width);   // world units: it still covers the place where it belongs
    std::vector<Vector2> places, own;
    // Counted from the doors and not from where the buttons are now, so that calling this again
    // doesn't let them wander off.
    for (const Ref<Object>& button : ButoonyZespamowane) own.push_back(ButtonPlace(button->Get<Iko_Plus_PartStatek>()->WybranyDorrNaScenie).XY());
    places = own;
    // Pushing one pair apart can push one of them onto a third, hence several rounds. Ten is the
    // limit, even if some still touch.
    for (int round = 0; round < 10; ++round) {
        for (size_t i = 0; i < places.size(); ++i) {
            for (size_t j = 0; j < i; ++j) {
                const Vector2 between = places[i] - places[j];
                // For a width of 3 the middles should be 3.18 apart. If they are 2 apart, 1.18 is
                // missing and each moves by 0.59, but never further than farthest from its own
                // place, here 1.5.
                const float missing = width * Gap - between.Length();
                if (missing <= 0) continue;
                const Vector2 push = between.Normalized() * (missing / 2);
                places[i] = own[i] + ClampLength(places[i] + push - own[i], farthest);
                places[j] = own[j] + ClampLength(places[j] - push - own[j], farthest);
            }
        }
    }
    for (size_t i = 0; i < places.size(); ++i) ButoonyZespamowane[i]->SetPosition(Vector3(places[i]));
}

void MyShip_Spamer::UsunButtonyBudowania() {
    for (const Ref<Object>& button : ButoonyZespamowane) {
        // Switched off first, so that it can't be seen or pressed any more, whenever Destroy takes
        // effect.
        if (button) button->SetActive(false);
        Destroy(button);
    }
    ButoonyZespamowane.clear();
}

void MyShip_Spamer::NaClickButton(const Ref<Room>&, const Point& wybranyDorrNaScenie, const Ref<Room>& roomPrefab, const Point& wybranyDorrWprefabie) {
    // Asked again, because the ship may have changed since the button was offered.
    if (!CzyDaSieZespamowacWtymMiejscu(wybranyDorrNaScenie, wybranyDorrWprefabie, roomPrefab)) return;
    Ref<Room> room = SpamujPokoj(PlaceFor(wybranyDorrNaScenie, wybranyDorrWprefabie), roomPrefab->object, "");
    // This removes the button that called. The parameters are references, but they lead to the
    // copies that OnKlikniety made, so they can still be used below.
    UsunButtonyBudowania();
    OsadzWszsytkieZespamowanePokoje();
    ZespamujDrzwiJesliPotrzeba();
    UpdatePAthfinding();
    GameplayMilestones::Report(MilestoneKind::ModuleBuilt, room);
    Actions::NowaCzescStatkuPostawiona.Raise(room);   // the shop takes its price: it is saved together with the room
    EdytorMyShipSkr->ZapiszToCoJestNaScenie();

    Vector3 middle = room->RoomBoundry->object->Position();
    if (NaNowyBud) {
        NaNowyBud->object->SetPosition(middle);
        NaNowyBud->Play();
    }
    // The routine runs on over later frames, so middle is captured by value; a reference to it
    // would dangle as soon as this method returns.
    StartRoutine(EfektOsadzenia(room, 0.02f, [this, middle] {
        if (!PartBigCenter) return;
        PartBigCenter->object->SetPosition(middle);
        PartBigCenter->RozwalTo(middle);
    }));
    if (MyShip_Manager::instance) MyShip_Manager::instance->WylaczBtnRezygnujZBudowania(room);
    Actions::UpdateInfoSciany.Raise();
    OdswiezKolizjeWspolnejPodlogi();
    ZaplanujOdswiezenieKolizjiWspolnejPodlogi();
    Ref<PlayerVoiceManager> voice = PlayerVoiceManager::instance;
    if (voice && !voice->IsPlaying()) voice->PlayZOpoznieniem(voice->newBuildingList, 1);
}

// Takes the room by value, because a coroutine goes on after its caller has returned. If the room
// is gone by the next frame it ends without NaKoniec; a room without RoomInfo has no walls to go
// through and gets it at once.
Routine MyShip_Spamer::EfektOsadzenia(Ref<Room> room, float Delley, std::function<void()> NaKoniec) {
    co_await NextFrame();
    if (!room) co_return;
    Ref<RoomInfo> info = room->object->Get<RoomInfo>();
    // A copy of the list, so that it can change during the waits without harm to the loop.
    std::vector<Ref<BoxLife>> walls = info ? info->Sciany : std::vector<Ref<BoxLife>>();
    for (const Ref<BoxLife>& wall : walls) {
        co_await Seconds(Delley);
        // A wall may vanish while the others have their turn. Its wait is spent all the same, so
        // 50 walls take about a second at 0.02 each.
        if (!wall || !PartNaNewBud) continue;
        PartNaNewBud->object->SetPosition(wall->object->Position());
        PartNaNewBud->RozwalTo(wall->object->Position());
    }
    NaKoniec();
}
