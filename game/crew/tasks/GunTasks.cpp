/*
 * Two tasks share the defence of the ship: one takes a member to a free gun and sits him down, the
 * other keeps him on guard with his weapon drawn. GunWaits switches between them: when it turns
 * false the gunner gives up with Failure, and when it is true and a seat is free the guard ends
 * with Success. Both run at double pace from OnCrewStart to OnCrewEnd, and the fire handling of
 * their base may end and restart them in between.
 */
#include "game/crew/tasks/GunTasks.h"

#include <algorithm>
#include <cmath>
#include <utility>
#include <vector>

#include "engine/ai/PathAgent.h"
#include "engine/object/Describe.h"
#include "engine/physics/Physics.h"
#include "engine/time/Time.h"
#include "game/combat/guns/CzyWidzeWroga_Ufo.h"
#include "game/combat/guns/PlayerWeapon.h"
#include "game/common/MyFunction.h"
#include "game/common/OnLayer.h"
#include "game/crew/mind/ObslugaZachowania.h"
#include "game/crew/roster/ZalogaManager.h"
#include "game/interiors/Room.h"
#include "game/ship/guns/GunnerSeat.h"
#include "game/ship/guns/ObslugaDzialek.h"
#include "game/ship/layout/ShipRooms.h"

DESCRIBE_FROM(DefenceAction, CarryingCrewAction)
DESCRIBE_FROM(BiegiemDoDzialek, DefenceAction)
DESCRIBE_FROM(FromacjaObronna, DefenceAction)

static const ShipRooms& Ship() { return *ZalogaManager::instance->SO_ShipRooms; }

void DefenceAction::Run(bool on) {
    constexpr float Runs = 2;   // times as fast as he walks
    // Touches the pace only on a real change, so repeated starts don't pile up and a second end
    // doesn't slow him.
    if (std::exchange(running, on) != on) agent->pace *= on ? Runs : 1 / Runs;
}

bool DefenceAction::EmptiesHands() {
    // Asks ThrowsAway five times a second; in between the last answer holds.
    if (TimeToTick()) throwing = ThrowsAway();
    return throwing;
}

static float Way(Vector2 from, Vector2 to) {
    constexpr float PerDeck = 2;   // a deck up or down is a long way
    return std::fabs(to.x - from.x) + PerDeck * std::fabs(to.y - from.y);
}

Ref<Object> DefenceAction::NearestIntruder() const {
    Ref<Object> nearest;
    const Vector2 here = Position().XY();
    for (const Ref<Object>& one : MyFunction::Shared()->EnemyList) {
        if (!one || !Ship().IsAboard(one->Position().XY())) continue;
        if (!nearest || Way(here, one->Position().XY()) < Way(here, nearest->Position().XY())) nearest = one;
    }
    return nearest;
}

bool DefenceAction::GunWaits() const {
    constexpr float Near = 7;   // world units
    const Ref<Object> intruder = NearestIntruder();
    if (!intruder) return true;
    const Vector2 here = Position().XY(), there = intruder->Position().XY();
    // With an intruder aboard the gun waits only while AllInside is false, he is more than 7 away
    // and in another room. By Way, 3 across and 2 up make exactly 7, which is still too near.
    return !ObslugaDzialek::instance->AllInside() && Way(here, there) > Near && Ship().RoomAt(here) != Ship().RoomAt(there);
}

std::vector<Ref<GunnerSeat>> DefenceAction::FreeSeats() {
    std::vector<Ref<GunnerSeat>> free = Ship().ListaGunnerSeats;
    std::erase_if(free, [](const Ref<GunnerSeat>& seat) { return !seat || seat->CzyJestPomocnik(); });
    return free;
}

// --- At the guns

bool BiegiemDoDzialek::HoldsSeat() const { return WybranyGunnerSeat && WybranyGunnerSeat->Pomocnik == object; }

void BiegiemDoDzialek::OnCrewStart() {
    MyState = WJakimStanieJestem::None;
    Run(true);
}

TaskStatus BiegiemDoDzialek::OnCrewUpdate() {
    using enum WJakimStanieJestem;
    if (!GunWaits()) return TaskStatus::Failure;
    if (MyState != None && !HoldsSeat()) {   // somebody else sat down there
        EndPose();
        // Lets him choose another seat in this same update, if his hands are empty.
        MyState = None;
    }
    // Comes before the choice, so that he doesn't reserve a seat while he still has something to
    // get rid of.
    if (MyState == None && EmptiesHands()) return TaskStatus::Running;
    if (MyState == None) {
        WybranyGunnerSeat = Nearest(FreeSeats(), [](const Ref<GunnerSeat>& seat) { return seat->object; });
        if (!WybranyGunnerSeat) return TaskStatus::Failure;
        // Reserved before he sets out, since HoldsSeat is checked on the following updates while
        // he is still walking.
        WybranyGunnerSeat->RezerwujPomocnika(object);
        GoTo(WybranyGunnerSeat->object->Position().XY());
        MyState = IdeDoWolnegoDzialka;
    }
    if (MyState == IdeDoWolnegoDzialka && Arrived()) {
        MyState = Strzelam;
        ShowPose("Siedzi");
        WybranyGunnerSeat->DotarlNaMiejsce();
    }
    return TaskStatus::Running;
}

void BiegiemDoDzialek::OnCrewEnd() {
    Run(false);
    EndPose();
    // Somebody else may have it by now, and must not lose it through this.
    if (HoldsSeat()) WybranyGunnerSeat->ZwolnijPomocnika();
    WybranyGunnerSeat = nullptr;
    MyState = WJakimStanieJestem::None;
}

// --- On guard

static constexpr float FromTheWalls = 1.8f;   // world units

void FromacjaObronna::DrawWeapon(bool on) {
    const Ref<PlayerWeapon> weapon = Get<PlayerWeapon>();
    const Ref<CzyWidzeWroga_Ufo> sight = Get<CzyWidzeWroga_Ufo>();
    if (!weapon || !sight) return;   // he is dying
    weapon->Strzelec = host->ZalogantDataLoaded;
    // Calls the weapon only when hidden or shown has to change.
    if (weapon->HideGunB == on) on ? weapon->HideGunOff() : weapon->HideGun();
    sight->SetEnabled(on);
}

void FromacjaObronna::OnCrewStart() {
    MyState = WJakimStanieJestem::None;
    Run(true);
    DrawWeapon(true);
}

// To where he sees him and nobody else stands, beside him or anywhere in his room. Then he shoots from there.
void FromacjaObronna::GoFor(Object& intruder) {
    constexpr float Looks = 1;             // s
    MyState = WJakimStanieJestem::None;    // back on guard afterwards
    const Vector2 there = intruder.Position().XY();
    const Ref<Room> room = Ship().RoomAt(there);
    if (!room || Time::Now() < looksUntil) return;
    looksUntil = Time::Now() + Looks;
    constexpr float GetBy = 1.4f;          // world units: others want to, by ladder
    // His place is good already: he sees the intruder, crowds nobody and leaves the ladder free.
    // If he is still walking he stops here, but on a ladder he goes on until he is off it.
    if (Get<CzyWidzeWroga_Ufo>()->CzyWidze && !Crowded(Feet()) && FromLadders(Feet()) > GetBy) {
        const Ref<Room> his = Ship().RoomAt(Position().XY());
        const bool stands = his && std::fabs(Feet().y - his->GetBounds().Min().y) < 0.2f;   // else he is on a ladder
        if (stands && !Arrived()) GoTo(Feet());
        return;
    }
    const float side = std::copysign(1.0f, Position().x - there.x), middle = room->GetBounds().center.x, floor = room->GetBounds().Min().y;
    // His own side at 4 units first, then beyond the intruder, then both farther off, at last
    // around the middle of the room. With the intruder at 10 and himself at 2 that is 6, 14, 3.5
    // and 16.5.
    for (float x : {there.x + 4 * side, there.x - 4 * side, there.x + 6.5f * side, there.x - 6.5f * side, middle + 3 * side, middle - 3 * side}) {
        const Ref<Room> from = Ship().RoomAt({x, there.y});
        if (!from) continue;
        const Bounds bounds = from->GetBounds();
        const float half = std::max(bounds.extents.x - FromTheWalls, 0.0f);
        // Kept off the walls, so the place may differ from x; that is why crowd, ladder and sight
        // are tested for the place.
        const Vector2 place(std::clamp(x, bounds.center.x - half, bounds.center.x + half), floor), eyes = place + Vector2(0, 1.5f);
        if (Crowded(place) || FromLadders(place) <= GetBy) continue;
        const bool sees = !Physics::Line(eyes, there, ContactFilter(LayerMask::Of({OnLayer::ShipWalls}), false));
        if (sees) return GoTo(place);
    }
    constexpr float Near = 12;
    // A goal that is still free and near enough is kept, since GoSomewhereNear draws by chance and
    // could change his mind each second.
    if (!IsOnHisWay() || Way(Goal(), there) > Near) GoSomewhereNear(*room, FromTheWalls);   // others stand at all of these
}

TaskStatus FromacjaObronna::OnCrewUpdate() {
    using enum WJakimStanieJestem;
    if (!FreeSeats().empty() && GunWaits()) return TaskStatus::Success;
    // An intruder comes before emptying his hands and before the selected room.
    if (const Ref<Object> intruder = NearestIntruder()) {
        GoFor(*intruder);
        return TaskStatus::Running;
    }
    if (EmptiesHands()) return TaskStatus::Running;
    const Vector3 selected = Ship().PozKliknitegoPokoju;
    // GoFor leaves None behind, so after a fight he returns to the selected room even though the
    // selection is the same.
    if (MyState == None || PozycjaDoKtorejPodazam != selected) {
        PozycjaDoKtorejPodazam = selected;
        Ref<Room> room = Ship().RoomAt(selected.XY());
        if (!room) room = Ship().Kokpit;   // it was removed
        if (room && (!Arrived() || !room->Contains(Position().XY()))) GoSomewhereIn(*room, FromTheWalls);   // he may be on his way out
        MyState = IdeDoNowegoMiejsca;
    }
    if (MyState == IdeDoNowegoMiejsca && Arrived()) MyState = Bronie;
    return TaskStatus::Running;
}

void FromacjaObronna::OnCrewEnd() {
    Run(false);
    DrawWeapon(false);
}
