/*
 * Builds sky ships from fixed seeds, shoots them apart, and checks that blocks, cells and tilemaps
 * agree while a hull splits. The fixture keeps one running scene; two tests get a finished ship
 * from Make, while the hull test drives the front and rear generators directly and lets no time
 * pass. Damage goes straight in through ITakeDamage or arrives with pooled bullets, and the scene
 * has to run before its results can be read.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "engine/camera/CameraRig.h"
#include "engine/object/Pool.h"
#include "engine/render/Camera.h"
#include "engine/scene/ObjectFile.h"
#include "game/enemies/ships/GenerujStatek.h"
#include "game/enemies/ships/HullPatch.h"
#include "game/enemies/ships/Statek2D.h"
#include "engine/tiles/Tilemap.h"
#include "game/common/Actions.h"
#include "game/common/fights/Contracts.h"
#include "game/common/MyFunction.h"
#include "tests/support/Play.h"

struct SkyShip : testing::Test {
    Play play{"Battle"};
    // Prepare hands over the seed and sizes before GenerujStatekF builds from them, so a seed
    // gives the same ship each time.
    Ref<GenerujStatek> Make(int seed) {
        Ref<GenerujStatek> ship = Copy(Templates::Find("Pirates/SkyShip"), Vector3())->GetBelow<GenerujStatek>();
        ship->Prepare(seed, {20, 20}, 25, 15);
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
    // One blow may take other blocks with it, so a later Ref can be empty by its turn.
    auto hit = [](const Ref<Object>& block) {
        DamageInfo shot(nullptr, 1000, 1, {1, 0}, 1, DamageType::Pocisk);
        if (block) block->Get<ITakeDamage>()->TakeDamage(shot);
    };
    // A row across the middle.
    std::vector<Ref<Object>> row;
    // Collected first and hit afterwards, because damage takes entries out of ZajetePozycje, which
    // must not change under this loop.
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
        // Works on a copy of EnemyList, since a core that dies may leave the list during the loop.
        for (const Ref<Object>& core : std::vector(MyFunction::Shared()->EnemyList)) hit(core);
        play.Run(1);
        if (seconds == 1) play.Picture("sky-bursts");
    }
    // Three more seconds, so that an event raised twice would show as 2.
    play.Run(3);
    EXPECT_EQ(ended, 1);
    EXPECT_TRUE(FindAll<Statek2D>().empty());
    // The listener refers to the local counter and must not outlive it.
    Actions::OnShipIsFullEvent.Remove(token);
}

// The cells of a hull: as many as asked for, in one piece, and the same ones for a seed.
TEST_F(SkyShip, HullsGrowFromTheirSeed) {
    Ref<Object> maker = Copy(Templates::Find("Pirates/SkyShip"), Vector3());
    GenerFront& front = *maker->GetBelow<GenerFront>();
    GenerTyl& rear = *maker->GetBelow<GenerTyl>();
    front.gridWidth = front.gridHeight = 20;
    front.blobSize = 25;
    rear.blobSize = 15;
    for (int seed = 1; seed < 40; ++seed) {
        front.Create(seed);
        rear.Create(seed);
        // A copy, not a reference: the second Create refills usedCells, which would then be
        // compared with itself.
        const std::vector<Cell> cells = front.usedCells;
        EXPECT_EQ(cells.size(), 25u);
        EXPECT_EQ(front.tilemap->Count(), 25);
        EXPECT_EQ(static_cast<size_t>(rear.tilemap->Count()), rear.usedCells.size() + 1);   // all but its middle
        EXPECT_TRUE(front.tilemap->HasTile({0, 0}) && rear.tilemap->HasTile({0, 0}));
        front.Create(seed);
        EXPECT_EQ(front.usedCells, cells);
    }
    // The smallest hull: the front lists its middle cell, the rear leaves it out and so lists
    // nothing.
    front.blobSize = rear.blobSize = 1;
    front.Create(1);
    rear.Create(1);
    EXPECT_EQ(front.usedCells, std::vector<Cell>{Cell()});
    EXPECT_TRUE(rear.usedCells.empty());
}

// Five shots of a pistol for a piece of hull, three magazines for a core; its neighbours go with it.
TEST_F(SkyShip, TakesRealShots) {
    Statek2D& body = *Make(4)->Statek2DSkr;
    auto find = [&](int layer) {
        auto block = std::ranges::find_if(body.ZajetePozycje, [&](const Statek2D::Block& one) { return one.object->layer == layer && one.cells.size() == 1 && one.object->name.starts_with(layer == 15 ? "Ship core" : "Hull"); });
        return block->object;
    };
    auto breaks = [&](const Ref<Object>& block) {
        // At most 60 shots, 0.1 s apart, each started half a unit to the left of where the block
        // is by then.
        for (int shot = 0; block && shot < 60; ++shot) {
            Pools::Get("P").Take(Templates::Find("Shots/Bullet"), block->Position() - Vector3(0.5f, 0, 0))->Get<ISpeed>()->SetupSpeed(24);
            play.Run(0.1f);
        }
        return !block;
    };
    EXPECT_TRUE(breaks(find(9)));
    const size_t before = body.ZajetePozycje.size();
    EXPECT_TRUE(breaks(find(15)));
    // At least two entries must be gone, the core and a neighbour: of 30, 28 may be left but not
    // 29.
    EXPECT_LT(body.ZajetePozycje.size() + 1, before);
}
