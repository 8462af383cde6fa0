/*
 * Checks loot from the moment it is dealt to enemies, dropped or dug up until it hangs on the
 * captain's line, is taken or reaches the ship. The first tests need no scene: they take objects
 * from the pool named "P" and watch them alone. The later ones begin aboard or on a calm planet,
 * place things at measured distances from the captain or his shuttle, and wait until a layer, a
 * target or a list changes. Objects from the pool are used again, so some tests hand them back and
 * take them anew to see that no trace of earlier use remains.
 */
#include <gtest/gtest.h>

#include "engine/language/Language.h"
#include "engine/object/Pool.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/ObjectFile.h"
#include "game/captain/carrying/MagazynStatku.h"
#include "game/captain/carrying/MenagerMagazynuStatku.h"
#include "game/captain/carrying/ToCoCiagnieNaLinie.h"
#include "game/captain/lander/MiniStatek_Obsluga.h"
#include "game/combat/damage/Life.h"
#include "game/combat/guns/PickUp_Weapon.h"
#include "game/combat/guns/WeaponObject.h"
#include "game/common/OnLayer.h"
#include "game/hints/Hints.h"
#include "game/hud/counters/FlyingCoin.h"
#include "game/hud/MenagerPowiadomien.h"
#include "game/items/loot/ItemLoot.h"
#include "game/items/loot/Loot.h"
#include "game/items/loot/LootGenerator.h"
#include "game/items/loot/PickUps.h"
#include "game/items/loot/SpamujWeaponsInGame.h"
#include "game/items/loot/ZbieraczLootow.h"
#include "game/progress/missions/MissionsManager.h"
#include "game/progress/missions/PlaceMissions.h"
#include "game/save/records/AchievementState.h"
#include "game/scenery/hanging/Ropes.h"
#include "tests/support/Way.h"

// What a crew of enemies carries is dealt out among them; a pool hands each one out again with loot of its own.
TEST(Loot, IsDealtOutOnceAmongEnemies) {
    Play play;
    Ref<LootGenerator> dealer = Object::Create("Dealer")->Add<LootGenerator>();
    dealer->Moneta1 = Templates::Find("Props/Coin");
    dealer->Moneta5 = Templates::Find("Props/FiveCoins");
    dealer->LifePickUp = Templates::Find("Props/Heart");
    Ref<Object> kind = Templates::Find("Enemies/Latwy");
    std::vector<Ref<Object>> enemies;
    for (int i = 0; i < 3; ++i) enemies.push_back(Pools::Get("P").Take(kind, Vector3(static_cast<float>(i) * 3, 0)));
    // What the template itself gives an enemy, noted before dealing; after the return to the pool
    // the size must be this again.
    const size_t own = enemies[0]->Get<LootSpawner>()->lootItems.size();
    dealer->LootsGeneratorInEnemys(enemies);
    int coins = 0, hearts = 0;
    for (const Ref<Object>& enemy : enemies) {
        for (const LootItem& item : enemy->Get<LootSpawner>()->lootItems) {
            // Adds up value, not pieces: one five and four single coins make 9, which lies within
            // the 8 to 12 allowed for the whole group.
            coins += item.ItemPrefab == dealer->Moneta1 ? 1 : item.ItemPrefab == dealer->Moneta5 ? 5 : 0;
            hearts += item.ItemPrefab == dealer->LifePickUp;
        }
    }
    EXPECT_GE(coins, 8);
    EXPECT_LE(coins, 12);
    EXPECT_EQ(hearts, 1);
    Pools::Get("P").ReturnAll();
    for (int i = 0; i < 3; ++i) EXPECT_EQ(Pools::Get("P").Take(kind, Vector3())->Get<LootSpawner>()->lootItems.size(), own);
}

// One that he left behind in the opening gave a later find two shots, and a house of pirates another weapon than its own.
TEST(Loot, AWeaponFromThePoolIsWhatItsTemplateSays) {
    Play play;
    const Ref<Object> kind = Templates::Find("Props/WeaponPickUp");
    // Keep the order here: note the template's weapon and shots, spoil both, return the object,
    // take it again.
    const Ref<PickUp_Weapon> left = Pools::Get("P").Take(kind, Vector3())->Get<PickUp_Weapon>();
    const Ref<WeaponObject> own = left->WeponObj;
    const int shots = left->Shots();
    left->WeponObj = Assets::Find<WeaponObject>("Weapons/Launcher");
    left->ExtraAmmo = -6;
    Pools::Get("P").ReturnAll();
    const Ref<PickUp_Weapon> found = Pools::Get("P").Take(kind, Vector3())->Get<PickUp_Weapon>();
    // The pool has to hand out the very same object. A new one would pass the checks below without
    // showing that anything was reset.
    ASSERT_EQ(found, left);
    EXPECT_EQ(found->WeponObj, own);
    EXPECT_EQ(found->Shots(), shots);
    // The picture has to go back with the weapon, or he would see one gun and pick up another.
    EXPECT_EQ(found->SpriteRenderer->sprite, own->IconGun);
}

// What has settled floats: a push would carry it away for ever.
TEST(Loot, EnemiesLeaveItWhereItLies) {
    Play play;
    Ref<Object> coin = Pools::Get("P").Take(Templates::Find("Props/Coin"), Vector3());
    // Time to settle, as the place is noted afterwards; a coin still falling would seem to have
    // been pushed.
    play.Run(2);
    const Vector3 place = coin->Position();
    for (const char* kind : {"Enemies/Latwy", "Enemies/Robal", "Enemies/Wasp"}) {
        Ref<Object> enemy = Pools::Get("P").Take(Templates::Find(kind), place + Vector3(-2, 0));
        for (int i = 0; i < 60; ++i) {
            // Set again in each of the 60 frames, so that friction or a bump can't stop the enemy
            // before he has gone through the coin.
            enemy->Get<Body>()->SetVelocity({6, 0});
            play.Frame();
        }
        // Without this an enemy who never reached the coin would pass as one who left it alone.
        EXPECT_GT(enemy->Position().x, place.x + 1) << kind;
        EXPECT_LT(Distance(coin->Position(), place), 0.01f) << kind;
        GiveBackOrDestroy(enemy);
    }
}

// Within his reach, also if somebody digs below it.
TEST(Loot, HangsWhereItHasSettled) {
    Play play;
    // With a floor 1.5 below, the coin may come to rest on it. With one 60 below, it has to stop
    // by itself less than 7 under its start.
    for (const float below : {1.5f, 60.0f}) {
        const Ref<Object> floor = Object::Create("Floor");
        floor->layer = OnLayer::Earth;
        floor->Add<BoxCollider>()->SetSize({20, 1});
        floor->SetPosition({0, -below, 0});
        const Ref<Object> coin = Pools::Get("P").Take(Templates::Find("Props/Coin"), Vector3());
        play.Run(1.5f);
        const Vector3 there = coin->Position();
        EXPECT_LT(there.y, -0.5f) << "it fell";
        EXPECT_GT(there.y, -7) << below;
        // Takes the support away, as digging would; the coin must not start to fall again.
        Destroy(floor);
        play.Run(2);
        EXPECT_LT(Distance(coin->Position(), there), 0.01f) << below;
        GiveBackOrDestroy(coin);
    }
}

// Those that he leaves behind are put away with the place, and would be seen over his ship.
TEST(Loot, OnlyCoinsThatHeTakesFlyToTheCounter) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    const auto coin = [] { return Pools::Get("P").Take(Templates::Find("Props/Coin"), Captain()->Position() + Vector3(3, 3)); };
    // Given back without being collected, which must not start a flight to the counter.
    GiveBackOrDestroy(coin());
    EXPECT_FALSE(FindAny<FlyingCoin>());
    coin()->Get<CoinLoot>()->Collect({});
    EXPECT_TRUE(FindAny<FlyingCoin>());
}

// Neither up on the surface nor far aside.
TEST(Loot, OreDugAtHisFeetComesToHim) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    constexpr int Digs = 12;
    const Ref<ToCoCiagnieNaLinie> ropes = Captain()->GetBelow<ToCoCiagnieNaLinie>();
    const Vector3 shuttle = MyFunction::Shared()->StatekPlayer->Position();
    TilemapControl& earth = *Place_Manager::instance->generatorPlanety->TmapContrZiemia;
    // A copy, because digging removes entries from GridCellsDict while the loop runs.
    const Map<Cell, Shared<PlanetCell>> cells = earth.GridCellsDict;
    int dug = 0;
    for (const auto& [at, cell] : cells) {
        const Vector3 center = earth.tilemap->CellCenter(at);
        // Passes over cells that an earlier round has dug away, those less than 6 below the
        // shuttle's height and those nearer to it than 20.
        if (!earth.GridCellsDict.Contains(at) || center.y > shuttle.y - 6 || Distance(center, shuttle) < 20) continue;
        // Takes away the cell above first, so that there is an opening between him and the ore.
        earth.UsunKomorke({at.x, at.y + 1}, false);
        Captain()->SetPosition(center + Vector3(0, 3));
        play.Run(0.5f);
        // One piece of ore is put in by hand, so the result doesn't depend on what the planet
        // holds there.
        cell->Resource = Shared<IleResourcow>::New(Zasoby::Ruda, 1);
        earth.UsunKomorke(at, true);
        EXPECT_TRUE(play.RunUntil([&] { return !ropes->ListaObiektowKtoreNiose.empty(); }, 2)) << dug;
        // Empties the line for the next round; with something left on it the wait above would
        // succeed at once.
        ropes->WyslijWszystkoDoStatku();
        if (++dug == Digs) break;
    }
    // Fails if too few cells passed the filter, since the loop would then have tested less than
    // intended.
    EXPECT_EQ(dug, Digs);
}

// He stays on the ledge from which he has dug it slantwise: it lies a tile lower, close to the wall or farther off.
TEST(Loot, OreBelowHisLedgeComesToHim) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    for (const Ref<Object>& one : MiniStatek_Obsluga::instance->PomocnicyZesp) one->SetActive(false);   // they would take it
    const Ref<ToCoCiagnieNaLinie> ropes = Captain()->GetBelow<ToCoCiagnieNaLinie>();
    // A spot 30 to the side of and above the shuttle, so that the ground made below stands apart
    // from the planet's own.
    const Vector2 edge = MyFunction::Shared()->StatekPlayer->Position().XY() + Vector2(30, 30);
    // Two blocks of 10 by 6 that meet at the edge. The left one spans -6 to 0 in height, the right
    // one -9 to -3, so the step between their tops is three units.
    for (Vector2 middle : {edge + Vector2(-5, -3), edge + Vector2(5, -6)}) {
        const Ref<Object> ground = Object::Create("Ground");
        ground->layer = OnLayer::Earth;
        ground->Add<BoxCollider>()->SetSize({10, 6});
        ground->SetPosition(Vector3(middle));
    }
    // Puts ore at one spot and holds him at another, both measured from the edge. True once the
    // ore changes to the tow line's layer within two seconds.
    const auto comes = [&](Vector2 lies, Vector2 stands) {
        const Ref<Object> ore = Pools::Get("P").Take(Templates::Find("Props/Ore"), Vector3(edge + lies));
        return play.RunUntil([&] {
            // Set again at each step, or he could fall or be drawn away and change the distance
            // under test.
            Captain()->Get<Body>()->SetPosition(edge + stands);
            return ore->layer == OnLayer::TowLine;
        }, 2);
    };
    // The ore lies at -2.6, just above the lower block, first close to the wall and then 3.5 away
    // from it. He stands on the upper block, one unit back from the edge.
    for (float aside : {0.5f, 3.5f}) {
        EXPECT_TRUE(comes({aside, -2.6f}, {-1, 1.2f})) << aside;
        ropes->WyslijWszystkoDoStatku();
        play.Frame();   // the rope is gone
    }
    EXPECT_FALSE(comes({-1.5f, 0.4f}, {7.5f, -0.3f})) << "what lies above him waits until he is near: a sleeper's pod would come through a hatch that opens for a moment";
}

// He would read of a new weapon without having seen one.
TEST(Loot, WeaponsAppearOutOfHisReach) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    SpamujWeaponsInGame& drops = *SpamujWeaponsInGame::instance;
    int seen = 0;
    // Many rounds, as one call needn't drop a weapon; the count at the end makes sure that enough
    // were seen for the distance check to mean something.
    for (int i = 0; i < 400; ++i) {
        drops.SapmujCoJakisCzas();
        for (const Ref<PickUp_Weapon>& one : FindAll<PickUp_Weapon>()) {
            // Twice the distance at which the weapon starts to be drawn to him, so a fresh drop
            // can't come to him right away.
            EXPECT_GT(Distance(one->object->Position().XY(), Captain()->Position().XY()), 2 * one->OdKiedyPrzyciagam());
            one->object->SetActive(false);
            ++seen;
        }
    }
    EXPECT_GT(seen, 50);
}

// Follows two sleepers from the line to the ship's hold. The mission has to start with the first
// on the line, outlast its delivery and end after the second.
TEST(Loot, ACastawayIsTowedToTheLander) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    Ref<Object> captain = MyFunction::Shared()->Player, lander = MyFunction::Shared()->StatekPlayer;
    captain->SetPosition(lander->Position() + Vector3(14, 3));
    Ref<Object> first = Copy(Templates::Find("Planets/Castaway")), second = Copy(Templates::Find("Planets/Castaway"));
    first->SetPosition(captain->Position() + Vector3(2, 0));
    // About 2.55 away against 2 for the first, so the line has a clear nearest to choose.
    second->SetPosition(captain->Position() + Vector3(2.5f, 0.5f));
    Ref<ObjectPullerLina> line = captain->GetBelow<ObjectPullerLina>();
    ASSERT_TRUE(play.RunUntil([&] { return static_cast<bool>(line->Target); }, 2));
    EXPECT_TRUE(MissionsManager::instance->RescueMission->isMissionActive);
    EXPECT_EQ(line->Target, first) << "the nearest";
    play.Run(0.3f);
    play.Picture("castaway");
    EXPECT_TRUE(play.RunUntil([&] {
        // Brought back beside him at each step, so that the second stays within reach while the
        // line is taken, until the hint explains why it is left.
        second->SetPosition(captain->Position() + Vector3(2, 0));   // he comes down from up there
        return Hints::Tells("OneSleeperAtATime");
    }, 20)) << "why the other one stays";
    captain->SetPosition(lander->Position() + Vector3(3, 2));
    // A sleeper that is no longer active has been taken in by the lander.
    ASSERT_TRUE(play.RunUntil([&] { return !first->Active(); }, 4));
    const Ref<Object> notes = play.FindA<MenagerPowiadomien>()->object;
    ASSERT_GT(notes->ChildCount(), 0);
    EXPECT_EQ(notes->Child(0)->GetBelow<Label>()->Text(), Language::Text("SleeperInShuttle"));
    EXPECT_TRUE(second->Active()) << "one at a time";
    second->SetPosition(captain->Position() + Vector3(1, 0));
    ASSERT_TRUE(play.RunUntil([&] { return !second->Active(); }, 4));
    EXPECT_TRUE(play.RunUntil([] { return !MissionsManager::instance->RescueMission->isMissionActive; }, 3));
    // Nothing may remain listed as in transit once both have been handed over.
    EXPECT_TRUE(MyFunction::Shared()->ZasobyPrzewozone.empty());
    EXPECT_GE(std::ranges::count(GameMenager::instance->MagazynStatkuOB->CoNaStatku, Zasoby::KomoraHiber), 2) << "they come home";
    EXPECT_TRUE(play.log.empty()) << play.log[0];
}

// On his line it counts at once, and only once, whatever becomes of it; coins are no catch.
TEST(Loot, CountsForTheVisitOnceItHangsOnHisLine) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    const AchievementState& state = *DataCr::instance->InstDataKlas->Achievements;
    const Ref<Object> captain = MyFunction::Shared()->Player;
    const Ref<ZbieraczLootow> hands = captain->GetBelow<ZbieraczLootow>();
    // Starts 30 above him, out of reach, so that the explicit Collect below is what takes it.
    const Ref<ItemLoot> ore = Pools::Get("P").Take(Templates::Find("Props/Ore"), captain->Position() + Vector3(0, 30))->Get<ItemLoot>();
    const int before = state.VisitIron;
    ore->Collect(hands->object);
    EXPECT_EQ(state.VisitIron, before + 1);
    // Makes the ore collectable again, as after a drop. The second Collect must leave the count as
    // it is.
    ore->PrzywrocMozliwoscZebraniaPoUpuszczeniu();
    ore->Collect(hands->object);
    EXPECT_EQ(state.VisitIron, before + 1);
    const size_t receipts = state.VisitReceipts.size();
    // Puts coins into the hold directly; the number of receipts must not grow.
    MenagerMagazynuStatku::instance->Dodanie(Zasoby::Coins);
    EXPECT_EQ(state.VisitReceipts.size(), receipts);
}

// A heart disappears even if he has full health, but then the healing effect must not show.
TEST(Loot, AHeartIsTakenInPassing) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    const Ref<Object> heart = Pools::Get("P").Take(Templates::Find("Props/Heart"), Captain()->Position() + Vector3(1, 0.3f));
    EXPECT_TRUE(play.RunUntil([&] { return !heart->Active(); }, 2)) << "nothing hurts him";
    EXPECT_FALSE(play.Find("Healed(Clone)"));
}

// Pirates fall in walls, too.
TEST(Loot, ComesOutOfWalls) {
    for (bool pirates : {false, true}) {
        // Names the round in failure messages, as both places run through the same checks.
        SCOPED_TRACE(pirates);
        // Made inside the loop, so the second round gets a game of its own and nothing from the
        // first.
        Play play;
        ASSERT_TRUE(BeginAboard(play));
        if (pirates) {
            ASSERT_TRUE(GoToPirates(play));
            play.Run(8);   // he steps out
        }
        play.Run(1);
        const Vector3 inTheFloor = Captain()->Position() - Vector3(0, pirates ? 4.3f : 1.4f);   // there he stands on a table
        std::vector<Ref<Object>> things;
        for (const char* kind : {"Props/Coin", "Props/Token"}) things.push_back(Pools::Get("P").Take(Templates::Find(kind), inTheFloor));
        const Ref<Object> chest = Copy(Templates::Find("Props/Chest"), inTheFloor)->FindChild("Closed");
        // The first test of one covers things that no longer exist; both those and inactive ones
        // count as taken.
        EXPECT_TRUE(play.RunUntil([&] { return std::ranges::none_of(things, [](const Ref<Object>& one) { return one && one->Active(); }); }, 6));
        EXPECT_TRUE(chest->Active()) << "he hasn't come to it yet";
    }
}

// What breaks while he is already on his way leaves nothing that would float over the map.
TEST(Loot, StaysBehindWithItsPlace) {
    Play play;
    ASSERT_TRUE(BeginOnACalmPlanet(play));
    const Ref<Object> bones = Copy(Templates::Find("Planets/Bones"), Captain()->Position() + Vector3(6, 0));
    // Must come before the way back begins, or the bones would go with the scene and there would
    // be nothing left to break.
    Scenes::Keep(bones);   // it breaks a moment later than the rest
    GameMenager::instance->BackToMapaLeveli();
    play.Run(0.1f);
    // Drops the loot a tenth of a second after leaving began and before the map is up, the moment
    // in which it could end up in neither place.
    bones->GetBelow<LootSpawner>()->SpawnLoot();
    ASSERT_TRUE(play.RunUntil([] { return UI_Space::instance.Alive(); }, 5));
    // Loot dropped that late must not stay listed as waiting to be gathered.
    EXPECT_TRUE(MyFunction::Shared()->ObiektyDoZebrania.empty());
}
