/*
 * Sends attackers at a ship under many seeds and prints how they move around its walls; it holds
 * no assertions, so the printed lines are the result. For each seed a new game starts and each
 * kind of attacker has to follow the captain through three rooms in turn. The condition that waits
 * for the attacker to arrive also does the measuring at each step: time inside walls, walls
 * crossed, and time stuck on one spot. A summary line per attacker ends in BAD when a limit is
 * exceeded.
 */
#include <ranges>
#include <algorithm>
#include <gtest/gtest.h>
#include "engine/ai/PathAgent.h"
#include "engine/object/Pool.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/scene/ObjectFile.h"
#include "game/combat/damage/DeathEffectManager.h"
#include "game/combat/damage/Life.h"
#include "game/crew/mind/ObslugaZachowania.h"
#include "game/crew/roster/ZalogaManager.h"
#include "game/interiors/Room.h"
#include "game/save/MyFunction.h"
#include "game/ship/attacks/StaysBetweenWalls.h"
#include "game/ship/layout/MyShip_Spamer.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/ship/walls/Room_DestrManager.h"
#include "tests/support/Way.h"

// env ZA..ZB seeds; reports how long an attacker hangs within walls in one stretch, and passes.
TEST(ZzGun, Many) {
        std::vector<std::string> kinds = {"Enemies/Kanonierka"};
    // It is enough that ZALL is set, whatever its value, to run all three kinds.
    if (getenv("ZALL")) kinds = {"Enemies/Abordazysta", "Enemies/CiezkiAbordazysta", "Enemies/Kanonierka"};
    // ZB itself is left out: ZA=3 and ZB=5 run seeds 3 and 4.
    for (int seed = atoi(getenv("ZA")); seed < atoi(getenv("ZB")); ++seed) {
        Play play("", {.seed = (uint32_t)seed});
        if (!BeginAboard(play)) { std::printf("ZZ no start %d\n", seed); continue; }
        ShipRooms& rooms = *MyShip_Manager::instance->SO_ShipRooms;
        for (const Ref<ObslugaZachowania>& one : ZalogaManager::instance->Zespamowani) one->object->SetActive(false);
        rooms.WybranyZalogantDoAtaku = Captain();
        Captain()->Get<DeathEffectManager>()->Niesmiertelny = true;
        const ContactFilter walls(Layers::Mask({"ShipWalls"}), false);
        for (const std::string& kind : kinds) {
            // Odd seeds start from one fixed offset to the middle of the ship, even ones 40 units
            // away at an angle drawn from the seed: seed 4 gives 148, seed 10 gives 370 % 360 =
            // 10. The same seed therefore repeats the same approach.
            const Vector3 from = seed % 2 ? Vector3(-6, 22) : Vector3(Direction(static_cast<float>(seed * 37 % 360)) * 40);
            const Ref<Object> enemy = Pools::Get("P").Take(Templates::Find(kind), MyShip_Manager::instance->MyShipSpamer->GetTilemapBoundsWithMargin(0).center + from);
            const Ref<StaysBetweenWalls> hold = enemy->Get<StaysBetweenWalls>();
            Vector2 before = enemy->Position().XY();
            std::vector<std::string> lines; Vector2 anchor; float wedged = 0, worstWedge = 0; float hung = 0, worst = 0, t = 0, comingIn = 0, slow = 0; int passed = 0, frame = 0; Vector2 where;
            bool held = false;
            for (const char* name : {"Kuchnia", "Hangar", "Sypialnia"}) {
                const Ref<Room> room = play.Find(name)->Get<Room>();
                const float began = t;
                // The condition has side effects and adds Time::Delta() at each call, so the times
                // are right only if it is called once per step. It also puts the captain back in
                // the room each time, so that he stays the goal there.
                const bool there = play.RunUntil([&] {
                    Captain()->Get<Body>()->SetPosition(room->GetBounds().center.XY() - Vector2(0, 1.5f));
                    // At each 240th step an attacker that holds gets a shove, in a direction that
                    // changes with the step count, to test whether it can be pushed through a
                    // wall.
                    if (++frame % 240 == 0 && hold->Holds()) enemy->Get<Body>()->AddImpulse(Direction(static_cast<float>(frame)) * 40);
                    const Vector2 now = enemy->Position().XY();
                    t += Time::Delta();
                    const bool inWall = rooms.IsAboard(now) && Physics::OverlapCircle(now, 0.3f, walls);
                    // Counts one unbroken stretch: a single step outside the walls sets it back to
                    // 0, and worst keeps the longest stretch with its place.
                    hung = inWall ? hung + Time::Delta() : 0;
                    if (hung > worst) worst = hung, where = now;
                    // The ray along the last step finds a wall that was jumped over even when both
                    // ends are clear of it. Only steps that hold at both ends count, so held and
                    // before must be updated after this line.
                    if (held && hold->Holds() && Physics::Ray(before, now - before, Distance(now, before), walls)) ++passed;
                    held = hold->Holds();
                    // Stuck means that the agent reports a speed above 1 yet stays within 0.4 of
                    // the anchor. Moving 0.4 away or letting go clears the time and sets a new
                    // anchor; standing still on purpose merely pauses the count.
                    if (held && enemy->Get<PathAgent>()->Velocity().Length() > 1 && Distance(now, anchor) < 0.4f) wedged += Time::Delta(); else if (Distance(now, anchor) >= 0.4f || !held) wedged = 0, anchor = now;
                    worstWedge = std::max(worstWedge, wedged);
                    if (frame % 6 == 0) { char l[400]; std::snprintf(l, sizeof l, "  %6.2f at %6.2f %6.2f room %-16s held %d wall %d mask %u dest %.1f %.1f end %d rest %.1f v %.1f\n", t, now.x, now.y, rooms.RoomAt(now) ? rooms.RoomAt(now)->object->name.c_str() : "-", hold->Holds(), inWall, enemy->Get<PathSeeker>()->graphMask, enemy->Get<PathAgent>()->destination.x, enemy->Get<PathAgent>()->destination.y, enemy->Get<PathAgent>()->ReachedEndOfPath(), enemy->Get<PathAgent>()->RemainingDistance(), enemy->Get<PathAgent>()->Velocity().Length()); lines.push_back(l); }
                    before = now;
                    return hold->Holds() && room->Contains(now);
                }, 200);
                // The trace, one line for each sixth step, is printed only for a room that was not
                // reached, and at most its first 700 lines.
                if (!there) for (size_t i = 0; i < std::min<size_t>(lines.size(), 700); ++i) std::printf("%s", lines[i].c_str());
                lines.clear();
                if (!there) std::printf("ZZ seed %d %s NEVER in %s, at %.1f %.1f\n", seed, kind.c_str(), name, before.x, before.y);
                // Rooms that were never reached count here too, with the whole time spent trying.
                slow = std::max(slow, t - began);
            }
            std::printf("ZZ seed %d %s hung %.2f at %.1f,%.1f passed %d wedged %.1f slowest %.0f%s\n", seed, kind.c_str(), worst, where.x, where.y, passed, worstWedge, slow, worst > 2.5f || passed || worstWedge > 2.5f || slow > 100 ? " BAD" : "");
            // Hands each result over at once, so that a crash in a later seed does not take it
            // along.
            std::fflush(stdout);
            enemy->Get<DeathEffectManager>()->TestDeath();
            play.Run(1);
        }
    }
}
