/*
 * Sets up traps, cannons and whole pirate ships, then steps the game in short slices to see when
 * something is hurt, how long it was warned and how many enemies come out of doors. The trap tests
 * with a victim set its life to 100 and read it slice by slice, so a drop can be dated to within
 * 0.05 s. The tests of wheels and doors let a full stage build itself first and then look at what
 * it made.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>
#include <vector>

#include "engine/animation/Animator.h"
#include "engine/object/Pool.h"
#include "engine/physics/Collider.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/ObjectFile.h"
#include "game/combat/damage/DeathEffectManager.h"
#include "game/combat/damage/Life.h"
#include "game/common/Actions.h"
#include "game/common/OnLayer.h"
#include "game/interiors/doors/Doors.h"
#include "game/interiors/fights/LaserWykrywacz.h"
#include "game/interiors/Room.h"
#include "game/interiors/chain/DorrSpawner.h"
#include "game/interiors/chain/DungeonCrator.h"
#include "game/interiors/fights/DoorInsideEnemySpawner.h"
#include "game/interiors/fights/LaserTraps.h"
#include "game/interiors/fights/SpamPoz.h"
#include "game/interiors/fights/SpamujWrogow.h"
#include "game/places/stages/Kosmos_ObcyStatekPiracki.h"
#include "tests/support/Way.h"

// A room of its own, shown for one purpose.
static Ref<Room> Make(const std::string& name, CoBedzieWRoomie::Rodzaj purpose) {
    Ref<Room> room = Copy(Templates::Find("Pirates/" + name), Vector3(100, 0, 0))->Get<Room>();
    // The purpose has to be written before the call below, which makes the choice for the room.
    room->object->Get<CoBedzieWRoomie>()->CoWPokoju = purpose;
    room->object->Get<CoBedzieWRoomie>()->WybierzCoBedzie();
    return room;
}

TEST(Traps, BeamsWarnOneAfterTheOtherAndHurtOnceASecond) {
    Play play;
    Ref<Room> room = Make("LaserHall", CoBedzieWRoomie::Rodzaj::Pulapka);
    play.Run(0.1f);
    LaserPulapka& trap = *room->object->GetBelow<LaserPulapka>();
    const size_t count = trap.Lasery.size();
    ASSERT_TRUE(count == 2 || count == 3);
    std::vector<float> delays;
    // The beams divide the middle third of the room evenly. With a width of 30 and two beams, part
    // is 10 / 3 and they stand at about -1.67 and 1.67; with three, at -2.5, 0 and 2.5.
    const float part = room->GetBounds().Size().x / 3 / static_cast<float>(count + 1);
    for (size_t i = 0; i < count; ++i) {
        delays.push_back(trap.Lasery[i]->DeleyToStartOstrzezenie);
        EXPECT_NEAR(trap.Lasery[i]->object->LocalPosition().x, part * static_cast<float>(i + 1) - room->GetBounds().Size().x / 6, 0.001f);
    }
    // Any beam may be the first, so only the sorted delays are fixed: 0, 1 and, with a third beam,
    // 2.
    std::ranges::sort(delays);
    for (size_t i = 0; i < count; ++i) EXPECT_EQ(delays[i], static_cast<float>(i));

    // Somebody stands in the first beam.
    Ref<Object> victim = Copy(Templates::Find("Enemies/Zelek"), trap.Lasery[0]->object->Position() + Vector3(0, 2, 0));
    victim->layer = 10;
    victim->Get<DeathEffectManager>()->SetEnabled(true);
    Life& life = *victim->Get<Life>();
    life.LifeMax = life.LifeT = 100;
    int hits = 0;
    for (float passed = 0; passed < 8; passed += 0.05f) {
        // Put back before every slice, so that neither a fall nor a push takes it out of the beam
        // and spoils the count.
        victim->SetPosition(trap.Lasery[0]->object->Position() + Vector3(0, 2, 0));
        const int before = life.LifeT;
        play.Run(0.05f);
        // A slice counts once however much life it costs. Over 8 s there are about 160 slices, so
        // damage in every frame would go far beyond the four allowed.
        if (life.LifeT < before) ++hits;
    }
    EXPECT_GE(hits, 1);
    EXPECT_LE(hits, 4);   // not once a frame
}

// Who trips a cannon has a second to get off its deck, and nobody is hit who flies between both.
TEST(Traps, ACannonWarnsAndSweepsItsDeckAlone) {
    Play play;
    const Ref<Object> room = Copy(Templates::Find("Pirates/Gunroom"), Vector3(100, 0, 0));
    struct Place {
        const char* name;
        float height;
        bool hit;
    };
    for (const Place& place : {Place("between", 2.9f, false), Place("lower deck", 1.3f, true), Place("upper deck", 5.5f, true)}) {
        SCOPED_TRACE(place.name);
        const Vector3 at = room->Position() + Vector3(9, place.height, 0);
        const Ref<Object> victim = Copy(Templates::Find("Enemies/Target"), at);
        victim->layer = OnLayer::Hero;
        Life& life = *victim->Get<Life>();
        life.LifeMax = life.LifeT = 100;
        float unhurt = 0;
        // Ends with the first loss of life or after 4 s, so unhurt is the time the victim had to
        // get away. Between the decks it runs to the end, and the check for more than a second
        // then holds by itself.
        for (; unhurt < 4 && life.LifeT == 100; unhurt += 0.05f) {
            victim->SetPosition(at);
            play.Run(0.05f);
        }
        EXPECT_EQ(life.LifeT < 100, place.hit);
        EXPECT_GT(unhurt, 1);
        // Removed before the next height is tried, so that only one victim at a time can trip the
        // cannon or be hit.
        Destroy(victim);
    }
}

// Its cannon may lie beyond the picture: arrows run across his place for half a second and longer, until the ball is there.
TEST(Traps, WhereACannonHitsItsArrowsAreSeenBefore) {
    Play play;
    for (const char* name : {"Pirates/Parts/LoadedCannon", "Pirates/Sky/Gun"}) {
        int hits = 0;
        for (float away = 3; away < 30; away += 3) {
            SCOPED_TRACE(std::string(name) + ", " + std::to_string(away) + " units away");
            const Ref<Object> cannon = Copy(Templates::Find(name), Vector3(100, 0, 0));
            LaserWykrywacz& sight = *cannon->GetBelow<LaserWykrywacz>();
            const Ref<Object> arrows = sight.object->FindChild("Warning");
            const Ref<Object> victim = Copy(Templates::Find("Enemies/Target"), sight.object->PointToWorld({away, 0, 0}));
            victim->layer = OnLayer::Hero;
            Life& life = *victim->Get<Life>();
            life.LifeMax = life.LifeT = 100;
            sight.Widze.Raise();   // somebody nearer has crossed its line, and got away
            float warned = 0;
            for (float passed = 0; passed < 4 && life.LifeT == 100; passed += 0.05f) {
                // The arrows must be shown and be long enough to reach the victim, with half a
                // unit to spare: at 6 units away they need a width above 5.5. This is read before
                // the slice runs, so it describes what was seen ahead of a hit.
                const bool covers = arrows->Active() && away < arrows->Get<SpriteRenderer>()->size.x + 0.5f;
                // Any gap sets it back to 0. What remains at the hit is the unbroken warning just
                // before it, not the sum of several.
                warned = covers ? warned + 0.05f : 0;
                play.Run(0.05f);
            }
            // A distance the ball does not reach proves nothing about warnings and is passed over.
            // The check after the loop demands at least four hits among the nine distances.
            if (life.LifeT < 100) {
                ++hits;
                EXPECT_GT(warned, 0.5f);
            }
            Destroy(victim);
            Destroy(cannon);
        }
        EXPECT_GT(hits, 3) << name;
    }
}

// The ship moves once more after its halls were built; a wheel that flew back to where its own was would burn him elsewhere.
TEST(Traps, WheelsHoverInTheirHall) {
    Play play("Kosmos_ObcyStatek");
    Kosmos_ObcyStatekPiracki& place = *play.FindA<Kosmos_ObcyStatekPiracki>();
    // Seed and stage data are read when the place is generated, so both are set before each
    // StartGenerowanieMiejsca.
    place.SetupStageData = {RodzajPrzejscia::Statek, GameStageType::PirackiStatek_Labirynt, RodzajPrzejscia::Statek};
    int wheels = 0;
    for (int seed = 1; seed < 12; ++seed) {
        place.Seed = seed;
        place.StartGenerowanieMiejsca(1, 1);
        // Not every seed yields a hall with wheels. Those ships are skipped, and the count at the
        // end makes sure that some were looked at.
        if (!FindAny<LatajacyLaser>()) continue;
        play.Run(5);
        for (const Ref<LatajacyLaser>& wheel : FindAll<LatajacyLaser>()) {
            ++wheels;
            EXPECT_TRUE(wheel->object->GetAbove<Room>()->Contains(wheel->object->Position().XY())) << seed;
        }
    }
    EXPECT_GT(wheels, 0);
}

// The last one dies: a door opens and lets out as many as the stage allows.
TEST(InnerDoors, LetOutAsManyAsTheStageAllows) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    ASSERT_TRUE(GoToPirates(play));
    MyFunction& board = *MyFunction::Shared();
    ASSERT_TRUE(play.RunUntil([&] { return board.Player && board.Player->Active(); }, 8));
    play.Run(2);
    DoorInsideEnemySpawner& spawner = *play.FindA<DoorInsideEnemySpawner>();
    // One more than the stage number: stage 0 lets out one enemy, stage 3 four.
    const int quota = DataCr::instance->InstDataKlas->Stage + 1;
    EXPECT_EQ(spawner.iluWrogowZDrzwi, quota);
    ASSERT_FALSE(spawner.InsideDorrsList->WlaczoneInsideDorrsy.empty());
    int beaten = 0;
    auto beatAll = [&] {
        // Goes over a copy, because a death may change EnemyList during the loop. The copied
        // references can turn empty meanwhile, hence the test before each blow.
        for (const Ref<Object>& enemy : std::vector(board.EnemyList)) {
            DamageInfo end(nullptr, 1000, 1, {1, 0}, 1, DamageType::Pocisk);
            if (enemy) enemy->Get<ITakeDamage>()->TakeDamage(end), ++beaten;
        }
    };
    beatAll();
    // Those beaten so far were aboard from the start. From here on only what the doors let out is
    // counted.
    beaten = 0;
    for (int i = 0; i < 12; ++i) {
        play.Run(1.5f);
        beatAll();
    }
    // Twelve rounds of 1.5 s leave time for more than the quota, so this also shows that the doors
    // stop. An enemy that outlived its blow would be counted twice and break the equality.
    EXPECT_EQ(beaten, quota);
    EXPECT_EQ(spawner.iluWrogowZDrzwi, 0);
}
