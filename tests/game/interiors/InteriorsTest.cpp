#include <gtest/gtest.h>

#include <set>

#include "engine/render/Camera.h"
#include "game/interiors/Room.h"
#include "game/interiors/chain/DorrSpawner.h"
#include "game/interiors/chain/DungeonCrator.h"
#include "game/places/stages/Kosmos_ObcyStatekPiracki.h"
#include "tests/support/Play.h"

// A pirate ship alone, without a captain.
struct Interior : testing::Test {
    Play play{"Kosmos_ObcyStatek"};
    Kosmos_ObcyStatekPiracki& place = *play.FindA<Kosmos_ObcyStatekPiracki>();
    DungeonCrator& chain = *place.CreateDungeonSkr;

    void Build(GameStageType type, int seed, RodzajPrzejscia enter = RodzajPrzejscia::Statek, RodzajPrzejscia exit = RodzajPrzejscia::Statek) {
        place.Seed = seed;
        place.SetupStageData = {enter, type, exit};
        place.StartGenerowanieMiejsca(1, 1);
    }
    std::string Plan() const {
        std::string plan;
        for (const Ref<Room>& room : chain.spawnedRooms) plan += room->object->name + std::to_string(room->object->Position().x) + "," + std::to_string(room->object->Position().y) + " ";
        return plan;
    }
    void Look() {
        Ref<Camera> camera = Camera::Main() ? Camera::Main() : Object::Create("Camera")->Add<Camera>();
        camera->object->tag = "MainCamera";
        const Bounds all = chain.GetShipBoundaries(3);
        camera->object->SetPosition({all.center.x, all.center.y, -10});
        camera->ShowHalfHeight(std::max(all.extents.y, all.extents.x * 9 / 16));
    }
};

TEST_F(Interior, SheetOfTwelve) {
    for (int i = 0; i < 12; ++i) {
        Build(static_cast<GameStageType>(i % 3), i + 1);
        play.Run(0.3f);
        Look();
        play.Run(0.1f);
        play.Picture("interior-" + std::to_string(i));
    }
}
