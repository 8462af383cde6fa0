/*
 * Finishes the walls of a built chain of rooms, with three components that are each handed the
 * list of rooms. Windows are switched on at once. Cables are hooked by a later call, so their
 * component keeps the list. Signs are hung at once and from then on shown or hidden by a repeated
 * check of where the captain is.
 */
#include "game/interiors/dressing/WallDressing.h"

#include <algorithm>

#include "engine/animation/Tween.h"
#include "engine/object/Describe.h"
#include "engine/physics/Physics.h"
#include "game/common/MyFunction.h"
#include "game/interiors/Room.h"
#include "game/interiors/fights/Arena.h"
#include "game/interiors/chain/DorrSpawner.h"
#include "game/interiors/chain/DungeonCrator.h"
#include "game/scenery/hanging/Ropes.h"

DESCRIBE(WlaczanieOkien, EnableFeature, MaskiPlatform, OnDungeonCreated)
DESCRIBE(WlaczenieLin, MaskiPlatform, DungeonCratorSkr, MyFunctionSkr, OnDungeonCreated, WlaczLinyTeraz)
DESCRIBE(WayOutSigns, sign, OnDungeonCreated, LookRound)

void WlaczanieOkien::OnDungeonCreated(std::vector<Ref<Room>>& rooms) {
    if (!EnableFeature) return;
    for (const Ref<Room>& room : rooms) {
        for (const Ref<ConnectionPoint>& point : room->ConnectionPoints) {
            const bool door = point->ConnectedRoom || point->WejscieDoDungeonu || !point->object->Active();
            if (door || !point->Okno || !DorrSpawner::SeesOpenSpace(*point, MaskiPlatform)) continue;
            point->Okno->SetActive(true);
            if (point->Sciana) point->Sciana->SetActive(false);
        }
    }
}

// --- Cables

void WlaczenieLin::OnDungeonCreated(std::vector<Ref<Room>>& rooms) {
    // A copy, because the delayed call takes no argument and runs after this one has returned.
    ZespamowanePokoje = rooms;
    CallLater("WlaczLinyTeraz", 0.001f);
}

void WlaczenieLin::WlaczLinyTeraz() {
    constexpr float Nearest = 1, Below = 4;
    std::vector<Ref<Object>>& holders = MyFunctionSkr->LinaUchwyty;
    auto hook = [&](const Ref<LineRef>& cable) {
        const Vector3 end = cable->object->Position();
        for (const Ref<Object>& holder : holders) {
            if (!holder) continue;
            const Vector3 place = holder->Position();
            // With a cable's end at y = 10, a holder at 6 is low enough and one at 7 isn't. The
            // first in the list that fits is taken, not the nearest.
            if (place.y > end.y - Below || Distance(place, end) < Nearest || Physics::Line(place.XY(), end.XY(), ContactFilter(MaskiPlatform, false))) continue;
            cable->ZaczepDo(holder);
            // The value is copied first: holder refers into the very list that shifts while it is
            // erased from. The loop must end here, as its iterators are no longer valid.
            std::erase(holders, Ref<Object>(holder));
            return;
        }
        cable->Wylacz();
    };
    for (const auto* rooms : {&std::as_const(ZespamowanePokoje), &std::as_const(DungeonCratorSkr->spawnedDodatkoweRoomy)}) {
        for (const Ref<Room>& room : *rooms) {
            if (!room) continue;
            for (const Ref<LineRef>& cable : room->object->GetAllBelow<LineRef>()) hook(cable);
        }
    }
}

// --- Signs

void WayOutSigns::OnDungeonCreated(std::vector<Ref<Room>>& rooms) {
    hung.clear();
    for (const Ref<Room>& room : rooms) {
        // A later room without an entrance is signed at its exit. The first room without one gets
        // no sign.
        const bool before = !room->EnterConnectionPoints && room != rooms.front();   // the room that he comes in by
        const Ref<ConnectionPoint>& door = before ? room->ExitConnectionPoints : room->EnterConnectionPoints;
        if (!door) continue;
        const Vector3 way = door->GetDirectionVector();
        // For a vertical door with the way (0, 1) the sign hangs at (2.6, -1.3) from it: aside,
        // and a little back.
        const Vector3 beside = door->Vertical() ? Vector3(2.6f, 0, 0) - way * 1.3f : Vector3(0, 2.6f, 0) - way * 1.3f;
        hung.push_back({room, Copy(sign, door->object->Position() + beside, Quaternion::AroundZ(AngleOf(way.XY())), room->object)});
    }
    CancelCalls("LookRound");
    CallLater("LookRound", 1, 0.5f);
}

// He is there and can leave, and nobody faces him.
static bool Leads(const Room& room) {
    const MyFunction& board = *MyFunction::Shared();
    if (!board.Player || !board.Player->Active() || ArenaManager::LocksHimIn()) return false;
    const Vector2 him = board.Player->Position().XY();
    return room.Contains(him) && std::ranges::none_of(board.EnemyList, [&](const Ref<Object>& one) {
        return one && room.Contains(one->Position().XY()) && !Physics::Line(him, one->Position().XY(), ContactFilter(LayerMask::Of({OnLayer::Platforms}), false));
    });
}

void WayOutSigns::LookRound() {
    constexpr float Time = 0.25f;   // s
    for (Hung& one : hung) {
        // Acts on a change alone, so a tween isn't started anew with each check. As shown begins
        // as true, the first check hides the arrows of the other rooms.
        if (!one.room || !one.arrow || one.shown == Leads(*one.room)) continue;
        one.shown = !one.shown;
        Tweens::Scale(one.arrow, one.shown ? 1.0f : 0.0f, Time);
    }
}
