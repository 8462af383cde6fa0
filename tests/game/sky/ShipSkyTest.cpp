/*
 * Goes aboard and looks at the space behind and before the ship: the row of background pieces with
 * their clouds, the rocks in front, and a planet in a tall, narrow view. The zone is changed while
 * the ship is in flight, after which row and clouds must be whole again.
 */
#include <gtest/gtest.h>

#include <algorithm>

#include "engine/render/Camera.h"
#include "engine/render/MeshRenderer.h"
#include "engine/render/SpriteRenderer.h"
#include "game/ship/hub/MyShipPage.h"
#include "game/sky/space/BacgroundScroller.h"
#include "game/sky/space/MyShipSpaceBackdrop.h"
#include "tests/support/Way.h"

// Clouds glow behind the ship in every zone, and rocks that pass before it cover none of its rooms.
TEST(ShipSky, FliesPastTheShip) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    const Ref<MyShipSpaceBackdrop> sky = play.FindA<MyShipSpaceBackdrop>();
    ASSERT_TRUE(sky);
    const Ref<BacgroundScroller> row = sky->object->Get<BacgroundScroller>();
    auto cloudsGlow = [&] {
        return std::all_of(row->activeObjects.begin(), row->activeObjects.end(), [](const Ref<Objekt_Bg>& piece) {
            const Ref<Object> flat = piece->object->FindChild("plazma");
            // The flat picture stays in the piece with its renderer off, and the nebula below it
            // glows in its place.
            return flat && !flat->Get<SpriteRenderer>()->Enabled() && flat->FindChild("MyShip Nebula") && flat->FindChild("MyShip Nebula")->Active();
        });
    };
    auto shown = [&](const char* name) {
        const Ref<Object> rock = sky->object->FindChild(name);
        return rock && rock->Get<MeshRenderer>()->Enabled();
    };
    EXPECT_TRUE(cloudsGlow());
    ASSERT_TRUE(play.RunUntil([&] { return shown("Foreground Asteroid 3"); }, 12));
    play.Run(2);
    play.Picture("ship-flight");

    EXPECT_TRUE(sky->PlayerInsideShip());
    const Vector3 captain = MyFunction::Shared()->Player->Position();
    // At the captain's place in the ship a rock is wholly see-through (0), and 80 units above him
    // wholly drawn (1).
    EXPECT_EQ(sky->ShipClearanceAlpha(captain, 2, 40, 22), 0);
    EXPECT_EQ(sky->ShipClearanceAlpha(captain + Vector3(0, 80, 0), 2, 40, 22), 1);

    play.FindA<MyShipPage>()->UstawTloNaStart(2);   // another zone: another piece of the sky
    play.Run(0.3f);
    EXPECT_FALSE(shown("Foreground Asteroid 3")) << "a leap leaves the rocks behind";
    const Camera& view = *Camera::Main();
    // In the viewport the screen runs from 0 to 1, so the row must reach past both edges.
    EXPECT_LT(view.WorldToViewport(row->activeObjects.front()->PozycjaXStart()).x, 0);
    EXPECT_GT(view.WorldToViewport(row->activeObjects.back()->PozycjaXKoncowa()).x, 1);
    EXPECT_TRUE(cloudsGlow());
}

TEST(ShipSky, HasItsPlanetInViewUpright) {
    Play play("", {.width = 720, .height = 1560});
    ASSERT_TRUE(BeginAboard(play));
    const Ref<Object> planet = play.Find("Ringed planet");
    ASSERT_TRUE(planet);
    // Measured as a share of the screen's width: the planet's middle must keep a fifth away from
    // either edge.
    const float across = Camera::Main()->WorldToViewport(planet->Position()).x;
    EXPECT_GT(across, 0.2f);
    EXPECT_LT(across, 0.8f);
}
