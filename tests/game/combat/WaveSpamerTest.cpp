/*
 * Starts waves of enemies and bosses in a test world and checks when and where they step out, how
 * many there may be and when a wave counts as beaten. Planet gives a bare world with a catalogue
 * made by hand, while the tests of real play begin a game on a planet and use DigHimIn and
 * SeesHim. Where a test writes catalogue entries, it does so before it starts the wave, then lets
 * game time pass and reads the spawner's lists. Deaths go through the shared events of Actions, so
 * they reach whoever listens, not one spawner alone.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <cmath>

#include "engine/ai/Paths.h"
#include "engine/object/Pool.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/scene/ObjectFile.h"
#include "game/captain/lander/MiniStatek_Obsluga.h"
#include "game/combat/damage/DeathEffectManager.h"
#include "game/combat/damage/Life.h"
#include "game/combat/guns/PlayerWeapon.h"
#include "game/combat/waves/EnemyWaveControler.h"
#include "game/combat/waves/MeatCarriers.h"
#include "game/combat/waves/WaveBossSpamer.h"
#include "game/combat/waves/WaveSpamer.h"
#include "game/common/Actions.h"
#include "game/common/fights/EnemyAimPoints.h"
#include "game/common/MyFunction.h"
#include "game/common/OnLayer.h"
#include "game/common/Values.h"
#include "game/creatures2d/body/ProceduralCreature2D.h"
#include "game/enemies/steering/KeepsApart.h"
#include "game/flow/GameMenager.h"
#include "game/hints/PointerManager.h"
#include "game/items/perks/PerkData.h"
#include "game/save/DataCr.h"
#include "game/save/SavedKeys.h"
#include "tests/support/Way.h"

namespace {

// A flat place with two points for portals, one of them too near to the captain.
struct Planet : Play {
    // The test and its spawner hold the same catalogue, so entries that are assigned after Spawner
    // still reach the spawner.
    Ref<Bibl_Wrogow> catalogue = new Bibl_Wrogow;
    Ref<Object> kind = Object::Create("Kind"), portal = Object::Create("Portal"), near = Object::Create("Near"), far = Object::Create("Far");

    // The two models lie switched off, and what the tests count are copies of them. With the
    // captain at the origin, near is 5 away from him and far is 20; the tests for places rely on 5
    // being too little.
    Planet() {
        kind->SetActive(false);
        portal->SetActive(false);
        near->SetPosition({5, 0});
        far->SetPosition({20, 0});
        MyFunction::Shared()->PlayerPoz->position = {};
    }
    template <class T>
    Ref<T> Spawner() {
        Ref<T> spawner = Object::Create("Waves")->Add<T>();
        spawner->bibl_Wrogow = catalogue;
        spawner->PortalPartikle = portal;
        spawner->places = {near, far};
        return spawner;
    }
    // Counts the copies of the portal's model that are out of the pool. One that was given back
    // doesn't count any more, so the number falls to 0 again after an enemy has stepped out.
    int Portals() const { return Pools::Get("P").Count(portal); }
    // The list is taken by value, because the callers hand over the spawner's own list, and
    // whoever hears of a death may take the dead one out of it. A loop over the original could
    // then lose its place.
    static void Kill(std::vector<Ref<Object>> enemies) {
        for (const Ref<Object>& enemy : enemies) Actions::WrogZabity.Raise(enemy);
    }
};

}

TEST(PlanetWaves, StepOutOfPortalsAndAreBeatenOnce) {
    Planet play;
    Ref<WaveSpamer> waves = play.Spawner<WaveSpamer>();
    // One enemy with a last number of 1: no portal at 0.9 s, one at 1.2 s, and at 2.2 s the portal
    // is gone and he is there. The steps of Run leave some room on both sides of each change.
    play.catalogue->ListaNaPlanecieChodzaca = {{play.kind, 1, 0, 50, 1}};
    int beaten = 0;
    waves->NaPokonanieFali.Add([&] { ++beaten; });
    waves->StartSpamingWaveLevel(0, 0);
    play.Run(0.9f);
    EXPECT_EQ(play.Portals(), 0);
    play.Run(0.3f);
    EXPECT_EQ(play.Portals(), 1);
    EXPECT_TRUE(waves->ZespamowaniWrogowie.empty()) << "it hums first";
    play.Run(1);
    EXPECT_EQ(play.Portals(), 0);
    ASSERT_EQ(waves->ZespamowaniWrogowie.size(), 1u);
    EXPECT_EQ(waves->ZespamowaniWrogowie[0]->Position().x, 20) << "not beside the captain";
    Planet::Kill(waves->ZespamowaniWrogowie);
    // The object far was never sent by this wave. Its death comes after the wave is beaten and
    // must not report the victory a second time.
    Planet::Kill({play.far});
    EXPECT_EQ(beaten, 1);
}

TEST(PlanetWaves, GiantsStayAwayFromTheBossOfTheMechs) {
    for (const bool mechs : {false, true}) {
        Planet play;
        const Ref<Place_Manager> visit = Object::Create("Visit")->Add<Place_Manager>();
        visit->SetMiejscaSkr = Shared<SetMiejsca>::New();
        visit->SetMiejscaSkr->IsMechFinale = mechs;
        const Ref<WaveSpamer> waves = play.Spawner<WaveSpamer>();
        // The entry with true at its end is the giant. Without the mechs' finale both entries get
        // into the wave, which makes 2; with it the giant is left out and 1 remains. The visit has
        // to exist before the wave is put together.
        play.catalogue->ListaNaPlanecieChodzaca = {{play.kind, 1, 0, 5, 1}, {play.far, 1, 0, 5, 1, true}};
        waves->StartSpamingWaveLevel(0, 0);
        EXPECT_EQ(waves->ListaFalaWrogow.size(), mechs ? 1u : 2u);
    }
}

// Each is seen whole, however near the picture's edge its place is, and none covers another.
TEST(PlanetWaves, OpenTheirPortalsInTheView) {
    Planet play;
    const Ref<Camera> camera = Object::Create("Camera")->Add<Camera>();
    camera->object->tag = "MainCamera";
    camera->object->SetPosition({0, 0, -10});
    camera->ShowHalfHeight(12);
    const Rect view = camera->ShownRect();
    // Half a unit inside the right edge but half a unit above the upper one, at 12.5 where the
    // view ends at 12. A portal right on this place would be cut off, so the spawner has to move
    // it inwards.
    play.far->SetPosition({view.Max().x - 0.5f, view.Max().y + 0.5f});
    Ref<WaveSpamer> waves = play.Spawner<WaveSpamer>();
    play.catalogue->ListaNaPlanecieChodzaca = {{play.kind, 50, 0, 1, 0}};
    // The entry offers 50 enemies, and the limit leaves 3 of them. They have to share the
    // surroundings of one place, as the other is too near, and so they must be spread out.
    waves->BazowyLimitAktywnychWrogow = 3;
    waves->StartSpamingWaveLevel(0, 0);
    ASSERT_TRUE(play.RunUntil([&] { return waves->ZespamowaniWrogowie.size() == 3; }, 4));
    for (const Ref<Object>& one : waves->ZespamowaniWrogowie) {
        const Vector2 at = one->Position().XY();
        EXPECT_TRUE(at.x + 2 < view.Max().x && at.y + 1.5f < view.Max().y) << at.x << ", " << at.y;
        for (const Ref<Object>& other : waves->ZespamowaniWrogowie) EXPECT_TRUE(other == one || Distance(at, other->Position().XY()) > 3.5f);
    }
}

// Nobody who walks steps out into the empty sky, however near the picture's edge the ground ends.
TEST(PlanetWaves, WalkersStepOutAboveGround) {
    Planet play;
    const Ref<Camera> camera = Object::Create("Camera")->Add<Camera>();
    camera->object->tag = "MainCamera";
    camera->object->SetPosition({0, 0, -10});
    camera->ShowHalfHeight(12);
    const float edge = camera->ShownRect().Max().x;
    play.far->SetPosition({edge + 1, 0});
    const Ref<Object> ground = Object::Create("Ground");
    ground->layer = OnLayer::Platforms;
    // The box is 12 wide around edge + 5, so the ground begins at edge - 1 and its top lies at
    // -1.5. The check below allows half a unit beyond that end. Moving a portal inwards to show it
    // whole, as in the test before, could bring a walker out over nothing.
    ground->SetPosition({edge + 5, -2.5f});
    ground->Add<BoxCollider>()->SetSize({12, 2});
    play.kind->Add<KeepsApart>();
    Ref<WaveSpamer> waves = play.Spawner<WaveSpamer>();
    play.catalogue->ListaNaPlanecieChodzaca = {{play.kind, 50, 0, 1, 0}};
    waves->BazowyLimitAktywnychWrogow = 3;
    waves->StartSpamingWaveLevel(0, 0);
    ASSERT_TRUE(play.RunUntil([&] { return waves->ZespamowaniWrogowie.size() == 3; }, 4));
    for (const Ref<Object>& one : waves->ZespamowaniWrogowie) EXPECT_GT(one->Position().x, edge - 1.5f);
}

TEST(PlanetWaves, NobodyIsWalledIn) {
    Planet play;
    const Ref<Camera> camera = Object::Create("Camera")->Add<Camera>();
    camera->object->tag = "MainCamera";
    const Ref<Object> cave = play.near;
    // Here near is 20 away from the captain, as far as the other place. Distance can't rule it
    // out, so it takes the walls to do so.
    cave->SetPosition({-20, 0});
    for (Vector2 side : {Vector2(1, 0), Vector2(-1, 0), Vector2(0, 1), Vector2(0, -1)}) {
        const Ref<Object> wall = Object::Create("Wall");
        wall->SetPosition(cave->Position() + Vector3(side * 3));
        // A wall at the side gets 2 by 8, one above or below gets 8 by 2. With their middles 3
        // from the centre they leave a room of 4 by 4, and they overlap at the corners, so there
        // is no gap to slip through.
        wall->Add<BoxCollider>()->SetSize({8 - 6 * std::fabs(side.x), 8 - 6 * std::fabs(side.y)});
    }
    const Ref<Paths> paths = Object::Create("Paths")->Add<Paths>();
    paths->graphs.resize(1);
    paths->graphs[0].SetDimensions(60, 20, 1);
    paths->graphs[0].obstacles = LayerMask::Of({0});
    // The walls must stand before the scan, or the graph would take the cave for open ground that
    // leads to the captain.
    paths->ScanNow();
    const Ref<WaveSpamer> waves = play.Spawner<WaveSpamer>();
    play.catalogue->ListaNaPlanecieChodzaca = {{play.kind, 50, 0, 1, 0}};
    waves->StartSpamingWaveLevel(0, 0);
    // Of the 50 offered, 12 come, which is the limit for one wave at level 0. The cave lies at x =
    // -20 and the open place at 20, so the sign of x tells where somebody came out.
    ASSERT_TRUE(play.RunUntil([&] { return waves->ZespamowaniWrogowie.size() == 12; }, 4));
    for (const Ref<Object>& one : waves->ZespamowaniWrogowie) EXPECT_GT(one->Position().x, 0);
}

TEST(PlanetWaves, LeaveNothingBehind) {
    Planet play;
    Ref<WaveSpamer> waves = play.Spawner<WaveSpamer>();
    waves->WaveTimer = Object::Create("Timer");
    play.catalogue->ListaNaPlanecieChodzaca = {{play.kind, 8, 0, 1, 0.5f}};
    waves->StartSpamingWaveLevel(0, 0);
    waves->NextFalata();
    // Level 0 has 27 places. The 8 enemies of this wave take theirs as soon as it starts, though
    // nobody has stepped out yet; otherwise a second wave could be promised the same places.
    EXPECT_LT(waves->PobierzLiczbeDostepnychMiejsc(0), 27) << "places are kept for those on their way";
    play.Run(0.7f);
    EXPECT_EQ(play.Portals(), 1);
    // Leaving the game has to undo the open portal, the countdown and the reserved places at once.
    // The 6 s afterwards are long enough for the enemies who were still due, and show that their
    // start was called off, too.
    Actions::WyjscieZGamePlajuGry.Raise();
    EXPECT_EQ(play.Portals(), 0);
    EXPECT_FALSE(waves->WaveTimer->ActiveSelf());
    EXPECT_EQ(waves->PobierzLiczbeDostepnychMiejsc(0), 27);
    play.Run(6);
    EXPECT_TRUE(waves->ZespamowaniWrogowie.empty());
}

TEST(PlanetWaves, NeverMoreThanTheLevelBears) {
    Planet play;
    Ref<WaveSpamer> waves = play.Spawner<WaveSpamer>();
    struct Case {
        int level, alive, inWave;
    };
    // The numbers fit 3 more alive and 2 more in a wave for each level: level 10 gives 27 + 30 =
    // 57 and 12 + 20 = 32. Level 25 would give 102 and 62 but is held at 70 and 40, and a level
    // below 0 counts as 0.
    for (Case c : {Case{-2, 27, 12}, Case{0, 27, 12}, Case{10, 57, 32}, Case{25, 70, 40}}) {
        EXPECT_EQ(waves->PobierzLimitAktywnychWrogow(c.level), c.alive);
        EXPECT_EQ(waves->PobierzLimitWrogowWFali(c.level), c.inWave);
    }
    play.catalogue->ListaNaPlanecieChodzaca = {{play.kind, 50, 0, 1, 0}};
    waves->BazowyLimitAktywnychWrogow = 2;
    waves->StartSpamingWaveLevel(0, 0);
    EXPECT_EQ(waves->ListaFalaWrogow.size(), 2u);
    // Nobody of the first wave has stepped out yet, but its two have filled the limit of 2. The
    // second call must therefore add nobody, and must not replace those who wait either.
    waves->StartSpamingWaveLevel(0, 0);
    EXPECT_EQ(waves->ListaFalaWrogow.size(), 2u) << "there is no room for another wave";
}

TEST(PlanetWaves, TheCountdownGoesAlsoWhenThereIsNoRoomForAnybody) {
    Planet play;
    const Ref<WaveSpamer> waves = play.Spawner<WaveSpamer>();
    waves->WaveTimer = Object::Create("Timer");
    waves->BazowyLimitAktywnychWrogow = 1;
    play.catalogue->ListaNaPlanecieChodzaca = {{play.kind, 1, 0, 1, 0}};
    // This wave takes the single place, so the next one can bring nobody. The countdown to it must
    // be put away all the same when its time comes.
    Actions::StartSpamingWave.Raise();
    ASSERT_EQ(waves->PobierzLiczbeDostepnychMiejsc(0), 0);
    waves->NextFalata();
    Actions::StartSpamingWave.Raise();
    EXPECT_FALSE(waves->WaveTimer->ActiveSelf()) << "it would stay at 0";
}

// Or more enemies would be there before it is over.
TEST(PlanetWaves, AreCountedDownToOnceNoneComesAtItsOwnTime) {
    Planet play;
    const Ref<WaveSpamer> waves = play.Spawner<WaveSpamer>();
    waves->WaveTimer = Object::Create("Timer");
    waves->WaveTimer->SetActive(false);
    Object::Create("Clock")->Add<EnemyWaveControler>();
    // Asks for the countdown and tells whether it was shown. A refused call leaves the timer
    // hidden, so asking again is harmless: refused after 0.5 s and 3.5 s, granted after 4.5 s.
    const auto counts = [&] { return waves->NextFalata(), waves->WaveTimer->ActiveSelf(); };
    play.Run(0.5f);
    EXPECT_FALSE(counts());
    play.Run(3);
    EXPECT_FALSE(counts());
    play.Run(1);
    EXPECT_TRUE(counts());
}

TEST(BossWaves, AreBeatenWhenAllHaveComeAndFallen) {
    Planet play;
    Ref<WaveBossSpamer> bosses = play.Spawner<WaveBossSpamer>();
    int beaten = 0;
    bosses->NaPokonanieBossa.Add([&] { ++beaten; });
    play.catalogue->ListaAllBosowNaPlanete = {{play.kind, 1, 0, 1, 0}, {play.kind, 1, 0, 1, 2}};
    bosses->Aktywuj();   // without a saved game: of the first area
    // The first boss is due at once but has nowhere to come out for a second. He has to wait for a
    // place instead of being dropped, or the fight could be won without him.
    bosses->places.clear();
    play.Run(1);
    bosses->places = {play.far};   // nowhere to stand until now
    EXPECT_TRUE(play.RunUntil([&] { return bosses->ListaZesp.size() == 1; }, 5));
    Planet::Kill(bosses->ListaZesp);
    EXPECT_EQ(beaten, 0) << "one is still to come";
    // This wait relies on the first boss having left ListaZesp when he fell. If he stayed in it,
    // the size would be 1 at once and the second boss would not be waited for.
    EXPECT_TRUE(play.RunUntil([&] { return bosses->ListaZesp.size() == 1; }, 5));
    Planet::Kill(bosses->ListaZesp);
    Planet::Kill({play.near});
    EXPECT_EQ(beaten, 1);

    play.catalogue->ListaAllBosowNaPlanete.clear();
    // The same spawner is started again with an empty catalogue. Nobody's death can end such a
    // fight, so the victory has to come by itself, and the count goes from 1 to 2.
    bosses->Aktywuj();
    play.Run(0.1f);
    EXPECT_EQ(beaten, 2) << "nobody came: won";
}

namespace {

// He stands at the bottom of a shaft that he dug where he landed.
void DigHimIn() {
    constexpr int Deep = 5;   // cells
    TilemapControl& earth = *Place_Manager::instance->generatorPlanety->TmapContrZiemia;
    const Cell above = earth.tilemap->WorldToCell(Captain()->Position());
    // Opens the five cells below the one he is in and then puts him into the lowest. From row 10
    // it clears rows 9 to 5 and he ends in row 5. It needs a planet that has begun, for the ground
    // and the captain. He can't die afterwards, so a test may wait for enemies as long as it
    // likes.
    for (int depth = 1; depth <= Deep; ++depth) earth.UsunKomorke(above - Cell(0, depth), false);
    Captain()->Get<Body>()->SetPosition(earth.tilemap->CellCenter(above - Cell(0, Deep)).XY());
    Captain()->Get<DeathEffectManager>()->Niesmiertelny = true;
}

bool SeesHim(const Ref<Object>& enemy, float range) {
    const Vector2 eye = Captain()->Position().XY(), way = EnemyAimPoints::PlaceOf(enemy).XY() - eye;
    // The ray ends at the enemy, so a wall behind him doesn't matter and one in between does.
    // Range is compared first, which spares the ray for those who are too far off.
    return way.Length() < range && !Physics::Ray(eye, way, way.Length(), ContactFilter(OnLayer::Walls, false));
}

}

TEST(PlanetWaves, FollowHimIntoAHoleUnderTheLander) {
    Play play("", {.seed = 8});   // in every fourth game none comes so near by then
    ASSERT_TRUE(BeginOnAPlanet(play));
    MiniStatek_Obsluga::instance->Reset();   // his crew would shoot them on their way
    DigHimIn();
    // The list can hold empty entries and enemies that lie in the pool, so both are sorted out
    // before a position is asked for. One who is within 6 with a clear view down the shaft is
    // enough.
    EXPECT_TRUE(play.RunUntil([] { return std::ranges::any_of(MyFunction::Shared()->EnemyList, [](const Ref<Object>& one) { return one && one->Active() && SeesHim(one, 6); }); }, 40));
}

TEST(BossWaves, ReachHimInTheGround) {
    for (const char* kind : {"Enemies/Scout", "Worm/Medium"}) {
        Play play;
        ASSERT_TRUE(BeginOnACalmPlanet(play));
        MiniStatek_Obsluga::instance->Reset();   // his crew would shoot them on their way
        DigHimIn();
        play.Run(0.5f);
        const Ref<WaveBossSpamer> bosses = Copy(Templates::Find("Planets/Fountain"), Vector3(500, 0))->Get<WaveBossSpamer>();
        // A catalogue of its own replaces the one that came with the copy, so the single boss
        // written here doesn't end up in a catalogue that others may share.
        bosses->bibl_Wrogow = new Bibl_Wrogow;
        bosses->bibl_Wrogow->ListaAllBosowNaPlanete = {{Templates::Find(kind), 1, 0, 1, 0}};
        bosses->Aktywuj();
        EXPECT_TRUE(play.RunUntil([&] { return !bosses->ListaZesp.empty() && SeesHim(bosses->ListaZesp[0], 16); }, 15)) << kind;   // as far as a scout sees
    }
}

// A scout falls into a shaft that he digs: the arrow leads there, not to where it came out.
TEST(BossWaves, AreFoundWhereverTheyFell) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    MiniStatek_Obsluga::instance->Reset();   // his crew would shoot them
    const Ref<WaveBossSpamer> bosses = Copy(Templates::Find("Planets/Fountain"), Vector3(500, 0))->Get<WaveBossSpamer>();
    bosses->bibl_Wrogow = new Bibl_Wrogow;
    bosses->bibl_Wrogow->ListaAllBosowNaPlanete = {{Templates::Find("Enemies/Scout"), 1, 0, 1, 0}};
    bosses->Aktywuj();
    ASSERT_TRUE(play.RunUntil([&] { return bosses->AreInPicture(); }, 5));
    const ProceduralCreature2D& scout = *bosses->ListaZesp.at(0)->Get<ProceduralCreature2D>();
    // Both ends of the body are moved by the same 60 units, so it keeps its shape and leaves the
    // picture. The object that carries the scout isn't moved, and an arrow that followed that
    // object would point to the wrong place.
    for (const Ref<Body>& part : {scout.Rear, scout.Front}) part->SetPosition(part->Position() + Vector2(0, 60));
    play.Run(0.1f);
    EXPECT_FALSE(bosses->AreInPicture());
    int arrows = 0;
    for (const auto& [target, arrow] : PointerManager::instance->pointers) arrows += target && Distance(target->Position().XY(), scout.Position()) < 2;
    EXPECT_EQ(arrows, 1);
}

// In a heap nobody could tell whom to beat.
TEST(BossWaves, HaveHimToThemselves) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    MiniStatek_Obsluga::instance->Reset();   // his crew would shoot them
    Captain()->Get<PlayerWeapon>()->SetEnabled(false);
    const auto call = [](const char* kind, Vector2 away) { return Pools::Get("P").Take(Templates::Find(kind), Captain()->Position() + Vector3(away)); };
    const Ref<WaveBossSpamer> bosses = Copy(Templates::Find("Planets/Fountain"), Vector3(500, 0))->Get<WaveBossSpamer>();
    bosses->bibl_Wrogow = new Bibl_Wrogow;
    bosses->Aktywuj();
    // With an empty catalogue Aktywuj sends nobody, so this target is put into the list by hand
    // and stands for a boss who lives. Clearing the list further down is what ends his fight.
    bosses->ListaZesp.push_back(call("Enemies/Target", {9, 4}));
    std::vector<Ref<Object>> others;
    for (const char* kind : {"Enemies/WaspHunter", "Enemies/Lowca", "Enemies/Tropiciel", "Worm/Gnawer"}) others.push_back(call(kind, {-16, 8}));
    // Fills up the captain's life on each call before it counts. RunUntil asks again and again, so
    // he survives both waits. The others start about 18 away: nobody may come within 9 during the
    // fight, and three of the four must be within 5 after it.
    const auto comeNear = [&](float within) {
        Captain()->Get<Life>()->LifeT = Captain()->Get<Life>()->Full();
        return std::ranges::count_if(others, [&](const Ref<Object>& one) { return Distance(EnemyAimPoints::PlaceOf(one).XY(), Captain()->Position().XY()) < within; });
    };
    EXPECT_FALSE(play.RunUntil([&] { return comeNear(9) > 0; }, 20));
    bosses->ListaZesp.clear();
    EXPECT_TRUE(play.RunUntil([&] { return comeNear(5) >= 3; }, 20));
}

// The first place of an area: one wave, and 66 s of air.
TEST(PlanetWaves, KeepTheClockOfTheVisit) {
    Planet play;
    // The handler is not taken off the event again, so it must not hold on to anything that ends
    // with the test. A static counter can still be raised later on.
    static int waves = 0;   // the event outlives this test
    Actions::StartSpamingWave.Add([] { ++waves; });
    Ref<EnemyWaveControler> clock = Object::Create("Clock")->Add<EnemyWaveControler>();
    play.Run(1.5f);
    EXPECT_EQ(clock->TimeNaStage, 66);
    EXPECT_EQ(waves, 0);
    play.Run(30);
    EXPECT_EQ(waves, 1);
}

// Also where it lasts no longer than the least there is.
TEST(PlanetWaves, LeaveMoreAirToWhoFoundIt) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    DataCr::instance->SaveInt(SavedKeys::PlacesInThisArea, 4);
    for (int found : {0, 1}) {
        GameMenager::instance->PerkDataSO->MoreTime = found;
        // The clock is made after MoreTime is set, a new one for each pass. At the fourth place of
        // an area it must show 60 s without the perk and 80 s with it.
        const Ref<EnemyWaveControler> clock = Object::Create("Clock")->Add<EnemyWaveControler>();
        play.Run(1.1f);
        EXPECT_EQ(clock->TimeNaStage, 60 + 20 * found);
    }
}

// They come from the pool again, and each group must fall before the next one shows itself.
TEST(MeatCarriers, KeepComingUntilHeHasHuntedThemAll) {
    Play play;
    ASSERT_TRUE(BeginOnAPlanet(play));
    Captain()->Get<DeathEffectManager>()->Niesmiertelny = true;
    // A reference, so that it follows the planet's own counter while the hunt goes on. A copy
    // would keep its first value and the wait below could not end.
    const int& left = Place_Manager::instance->LoadedPlanetData->IleWrogowZMieskiem;
    EXPECT_GT(left, 5);
    EXPECT_TRUE(play.RunUntil([&] {
        // Each time it is asked, the wait fells the carriers who are there. New ones have to come
        // out of the pool for the counter to reach 0, and one who came back still marked as dead
        // would hold it up.
        for (const Ref<WrogZMieskiem>& one : FindAll<WrogZMieskiem>()) one->object->Get<DeathEffectManager>()->TestDeath();
        return left == 0;
    }, 40)) << left << " stay away";
}
