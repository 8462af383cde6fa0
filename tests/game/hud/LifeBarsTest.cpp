#include <gtest/gtest.h>

#include "engine/render/Camera.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/ObjectFile.h"
#include "engine/ui/RectTransform.h"
#include "game/combat/damage/Life.h"
#include "tests/support/Way.h"

// He opens a lock or welds, and sees how far he is, whatever his own life bar does.
TEST(LifeBars, LeaveTheBarsOfWorkInSight) {
    for (const char* work : {"Props/HackedDoor", "Ship/RepairPoint"}) {
        SCOPED_TRACE(work);
        Play play;
        ASSERT_TRUE(BeginOnACalmPlanet(play));
        const Life& life = *Captain()->Get<Life>();
        Captain()->Get<Life>()->ShowHealthBar();
        play.Run(0.2f);
        const Ref<Object> progress = Copy(Templates::Find(work))->FindChild("Progress");
        progress->SetActive(true);
        for (float height : {-0.4f, 0.0f, 0.4f}) {
            progress->SetPosition(Captain()->Position() + Vector3(0.5f, life.OfsetBar + height, 0));
            play.Run(1);
            const Bounds bar = progress->FindChild("Bar")->Get<SpriteRenderer>()->WorldBounds();
            const Camera& camera = *Camera::Main();
            const Rect seen = Rect::FromCorners(camera.WorldToScreen(bar.Min()).XY(), camera.WorldToScreen(bar.Max()).XY());
            EXPECT_FALSE(life.HealthBarSkr->ZespamowanyHealthBar()->Get<RectTransform>()->WorldRect().Overlaps(seen)) << height;
        }
        play.Picture("life-bar-" + std::string(work).substr(work[0] == 'P' ? 6 : 5));
    }
}
