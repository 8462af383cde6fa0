/*
 * Plays two situations and reports them as printed numbers and pictures; the assertions only guard
 * the way there. The first flies to a wet planet, raises the water, takes the ground from under
 * the lander and prints how far lander and ore have moved. The second steers the captain to the
 * left in up to three rooms of a pirate ship and prints where he ends up. Both change the running
 * world directly and then let time pass before they measure.
 */
#include <gtest/gtest.h>
#include <cmath>
#include <cstdio>
#include "engine/physics/Body.h"
#include "engine/render/Camera.h"
#include "engine/scene/ObjectFile.h"
#include "engine/object/Pool.h"
#include "game/captain/lander/Statek.h"
#include "game/items/loot/Loot.h"
#include "game/captain/carrying/MagazynStatku.h"
#include "game/flow/GameMenager.h"
#include "game/items/loot/PickUps.h"
#include "game/planet/SO_SetPlanety.h"
#include "game/planet/PlanetaData.h"
#include "game/planet/making/GeneratorPlanety.h"
#include "game/planet/terrain/TilemapControl.h"
#include "game/planet/visit/Place_Manager.h"
#include "game/planet/water/PlanetWater.h"
#include "tests/support/Device.h"
#include "tests/support/Way.h"

TEST(ZzCleo, Flooded) {
    for (int seed = 1; seed < 40; ++seed) {
        Play play;
        ASSERT_TRUE(BeginAboard(play));
        auto place = Shared<Dane_O_Miejscu>::New();
        place->NamePlanety = "Wet";
        place->setMiejsca = New;
        place->setMiejsca->WybranySetPlanety = Assets::Find<SO_SetPlanety>("Planets/Gardens");
        place->setMiejsca->ZasobyDoZespamowania = New;
        place->setMiejsca->ZasobyDoZespamowania->push_back({Zasoby::BuildingTokens, 1});
        place->Seed = seed;
        DataCr::instance->InstDataKlas->Level = 3;
        DataCr::instance->InstDataKlas->SeedSwiata = 1;
        // Just 3, 6 and 8 are flown to. The first of them that has water runs to the end and
        // returns, so later seeds are not tried.
        if (seed != 6 && seed != 3 && seed != 8 ) continue;
        if (!Launch(play, place)) continue;
        play.Run(1); for (auto& one : Place_Manager::instance->LoadedPlanetData->ZasobyDoZespamowania) std::printf("type %d x%d\n", (int)one.Typ, one.Ilosc); const Ref<Object> token = play.Find("P/Token(Clone)") ? play.Find("P/Token(Clone)") : play.Find("Token(Clone)"); for (auto& p : FindAll<PickUp_Zasob>()) if (p->JakiItem == Zasoby::BuildingTokens) std::printf("%s %.1f %.1f vs %.1f\n", p->object->name.c_str(), p->object->Position().x, p->object->Position().y, MyFunction::Shared()->StatekPlayer->Position().x);
        std::printf("due %d token %d\n", Place_Manager::instance->LoadedPlanetData->ZasobyDoZespamowania ? (int)Place_Manager::instance->LoadedPlanetData->ZasobyDoZespamowania->size() : -1, !!token);
        if (token) std::printf("token at %.1f from lander\n", token->Position().x - MyFunction::Shared()->StatekPlayer->Position().x);
        if (!StepOut(play)) continue;
        play.Run(1);
        std::printf("aboard or held: %d\n", GameMenager::instance->MagazynStatkuOB->JakieZasobyMam().Get(Zasoby::BuildingTokens));
        const Ref<PlanetWater> water = play.FindA<PlanetWater>();
        const Ref<Object> lander = MyFunction::Shared()->StatekPlayer;
        std::printf("seed %d water %d under %d\n", seed, !!water, water && PlanetWater::Covers(lander->Position().XY() - Vector2(0, 3)));
        play.Picture("token" + std::to_string(seed));
        if (!water) continue;
        water->object->SetPosition({water->object->Position().x, lander->Position().y + 0.5f, 0});
        // Nine units aside he stands clear of the strip dug below, which reaches 4.6 units to
        // either side of the lander.
        Captain()->SetPosition(lander->Position() + Vector3(9, 3));
        play.Run(2);
        play.Picture("wet-before");
        const float before = lander->Position().y;
        auto& earth = *Place_Manager::instance->generatorPlanety->TmapContrZiemia;
        // The cells are gathered first and removed afterwards, since taking them out during the
        // walk could change the very map it walks over.
        std::vector<Cell> gone;
        for (const auto& [at, cell] : earth.GridCellsDict) {
            const Vector3 m = earth.tilemap->CellCenter(at);
            // With the lander at x 20 and y 5 this takes the cells whose centres lie between x
            // 15.4 and 24.6 and above y -6.
            if (std::fabs(m.x - lander->Position().x) < 4.6f && m.y > before - 11) gone.push_back(at);
        }
        for (Cell one : gone) earth.UsunKomorke(one, false);
        play.Run(3);
        // Three units aside and three below the lander is inside the dug strip, so the ore starts
        // in the gap.
        const Ref<Object> coin = Pools::Get("P").Take(Templates::Find("Props/Ore"), lander->Position() + Vector3(3, -3));
        play.Run(3);
        std::printf("lander %.2f -> %.2f, ore %.2f\n", before, lander->Position().y, coin->Position().y);
        play.Picture("wet-after");
        return;
    }
}
#include "game/interiors/Room.h"
#include "game/places/stages/Kosmos_ObcyStatekPiracki.h"
#include "game/interiors/chain/DungeonCrator.h"
TEST(ZzCleo, Wall) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    auto chosen = Shared<Dane_O_Miejscu>::New();
    chosen->NamePlanety = "Pirates"; chosen->Seed = 3; chosen->setMiejsca = New;
    chosen->setMiejsca->rodzajMiejsca = RodzajMiejsca::Rodzaj::StatekPirackiAreny;
    // The place is loaded from the callback of UnloadUI. The lambda holds its own handle to it, so
    // the place lives on however late it is called.
    GameMenager::instance->MyShipScenLoader->UnloadUI([chosen] { GameMenager::instance->LoadPlaneta(chosen); });
    ASSERT_TRUE(play.RunUntil([] { return Scenes::IsLoaded("Kosmos_ObcyStatek"); }, 5));
    // The loaded scene alone is not enough: the captain has to be there and active before he can
    // be moved.
    ASSERT_TRUE(play.RunUntil([&] { return MyFunction::Shared()->Player && MyFunction::Shared()->Player->Active(); }, 8));
    play.Run(3);
    auto rooms = play.FindA<Kosmos_ObcyStatekPiracki>()->CreateDungeonSkr->spawnedRooms;
    Device device(With::Gamepad);
    // Starts with the second room and takes three at most, fewer if the ship has fewer.
    for (size_t i = 1; i < 4 && i < rooms.size(); ++i) {
        Captain()->SetPosition(rooms[i]->object->Position() + Vector3(2.5f, 5.5f));
        device.Steer({-1, 0.35f}); play.Run(0.8f);
        // He was set down at x 2.5 from the room's position, so a smaller number tells how far he
        // got to the left.
        std::printf("room %zu %s: x %.2f\n", i, rooms[i]->object->name.c_str(), Captain()->Position().x - rooms[i]->object->Position().x);
        play.Picture("wall" + std::to_string(i));
        // Lets go of the stick, or he would still be pushed when he is set into the next room.
        device.Steer({});
    }
}
