#include <gtest/gtest.h>

#include <algorithm>

#include "engine/camera/CameraRig.h"
#include "engine/render/Camera.h"
#include "engine/scene/ObjectFile.h"
#include "game/enemies/ships/GenerujStatek.h"
#include "game/enemies/ships/Statek2D.h"
#include "engine/tiles/Tilemap.h"
#include "game/combat/damage/Contracts.h"
#include "game/save/Actions.h"
#include "game/save/MyFunction.h"
#include "tests/support/Play.h"

struct SkyShip : testing::Test {
    Play play{"Battle"};
    Ref<GenerujStatek> Make(int seed) {
        Ref<GenerujStatek> ship = Copy(Templates::Find("Pirates/SkyShip"), Vector3())->GetBelow<GenerujStatek>();
        ship->FrontGridSize = {20, 20};
        ship->FrontBlobSize = 25;
        ship->BackBlobSize = 15;
        ship->SeedUzyty = seed;
        ship->GenerujStatekF();
        return ship;
    }
};

// Shot in two, its smaller half drifts off; when the last core is gone, all of it bursts.
TEST_F(SkyShip, BreaksAndEndsTheBattle) {
    int ended = 0;
    Event<>::Token token = Actions::OnShipIsFullEvent.Add([&] { ++ended; });
    Statek2D& body = *Make(4)->Statek2DSkr;
    Camera::Main()->object->Get<CameraRig>()->MoveTo({0, 10});
    Camera::Main()->object->Get<CameraRig>()->SetHalfHeight(26);
    play.Run(0.3f);
    auto hit = [](const Ref<Object>& block) {
        DamageInfo shot(nullptr, 1000, 1, {1, 0}, 1, DamageType::Pocisk);
        if (block) block->Get<ITakeDamage>()->TakeDamage(shot);
    };
    // A row across the middle.
    std::vector<Ref<Object>> row;
    for (const Statek2D::Block& block : body.ZajetePozycje) {
        if (std::ranges::any_of(block.cells, [](Cell cell) { return cell.y == 0; })) row.push_back(block.object);
    }
    for (const Ref<Object>& block : row) hit(block);
    play.Run(1);
    play.Picture("sky-broken");
    std::vector<Ref<Statek2D>> parts = FindAll<Statek2D>();
    EXPECT_GT(parts.size(), 1u);
    for (const Ref<Statek2D>& part : parts) {   // every block knows whose it is, and every cell has one
        size_t cells = 0;
        for (const Statek2D::Block& block : part->ZajetePozycje) {
            cells += block.cells.size();
            if (block.object) EXPECT_EQ(block.object->Get<StatekBoxData>()->Statek2D_.get(), part.get());
        }
        EXPECT_EQ(cells, static_cast<size_t>(part->Tilemap_->Count()));
    }
    for (int seconds = 0; seconds < 60 && ended == 0; ++seconds) {
        for (const Ref<Object>& core : std::vector(MyFunction::Shared()->EnemyList)) hit(core);
        play.Run(1);
        if (seconds == 1) play.Picture("sky-bursts");
    }
    play.Run(3);
    EXPECT_EQ(ended, 1);
    EXPECT_TRUE(FindAll<Statek2D>().empty());
    Actions::OnShipIsFullEvent.Remove(token);
}
