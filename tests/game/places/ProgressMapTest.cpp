/*
 * Drives the progress map in a scene of its own and measures the icons it leaves behind.
 * UpdateProgressUI lays out the level first; the tests then read orbit, screen place and player
 * mark from the icons. The flight between stages is checked by its callback, and the bar without
 * the scene.
 */
#include <gtest/gtest.h>

#include "engine/object/Object.h"
#include "engine/render/Camera.h"
#include "engine/ui/RectTransform.h"
#include "game/interface/ButtonBehaviours.h"
#include "game/map/ProgressUIManager.h"
#include "tests/support/Play.h"

namespace {

// Distance from an icon to the sun, so the checks hold wherever the map itself lies.
float Orbit(const ProgressUIManager& map, size_t icon) {
    return (map.ZespamowaneIkonki[icon]->object->Position() - map.Slonce->Position()).Length();
}

}

TEST(ProgressMap, HomeIsFarOutAndTheLastStageNextToTheSun) {
    Play play("UI_Progress");
    ProgressUIManager& map = *ProgressUIManager::instance;
    map.UpdateProgressUI(2, 3);   // a level of four stages
    // Four stages give five icons, because icon 0 is home. The second argument counts the same
    // way: 3 marks icon 3, not icon 4.
    ASSERT_EQ(map.ZespamowaneIkonki.size(), 5u);
    EXPECT_NEAR(Orbit(map, 0), 5.2f, 0.01f);
    EXPECT_NEAR(Orbit(map, 4), 2, 0.01f);
    EXPECT_TRUE(map.ZespamowaneIkonki[3]->IkoPlayer->ActiveSelf());
    EXPECT_FALSE(map.ZespamowaneIkonki[4]->IkoPlayer->ActiveSelf());
    Vector3 start = map.ZespamowaneIkonki[2]->object->Position();
    map.UpdateProgressUI(2, 0);   // the same level begins with the same picture
    EXPECT_NEAR((map.ZespamowaneIkonki[2]->object->Position() - start).Length(), 0, 0.001f);
    EXPECT_TRUE(map.ZespamowaneIkonki[0]->IkoPlayer->ActiveSelf());
    play.Frame();
    EXPECT_EQ(map.Pozycje.size(), 4u);   // home is not joined
}

TEST(ProgressMap, FitsAnUprightScreen) {
    Play play("UI_Progress", UprightPhone());
    ProgressUIManager& map = *ProgressUIManager::instance;
    map.UpdateProgressUI(2, 0);
    // Looked at once a second for twenty seconds, so an icon that drifts off the side later is
    // caught too.
    for (int i = 0; i < 20; ++i) {
        play.Run(1);
        for (const Ref<Progress_Ikon>& icon : map.ZespamowaneIkonki) {
            const float x = map.view->WorldToScreen(icon->object->Position()).x;
            EXPECT_GT(x, 30);
            EXPECT_LT(x, 690);
        }
    }
    play.Picture("progress-upright");
}

TEST(ProgressMap, TheSparkFliesToTheNextStageThenTheGameGoesOn) {
    Play play("UI_Progress");
    ProgressUIManager& map = *ProgressUIManager::instance;
    map.UpdateProgressUI(2, 1);
    play.Run(0.1f);
    int done = 0;
    // The callback counts its calls, so a second one would fail the test as well.
    map.AnimPrzejsciaDoNowegoStagu(2, 1, 2, [&done] { ++done; });
    play.Run(0.3f);
    play.Picture("progress");
    EXPECT_EQ(done, 0);
    play.Run(1);
    EXPECT_EQ(done, 1);
    EXPECT_TRUE(map.ZespamowaneIkonki[2]->IkoPlayer->ActiveSelf());
    EXPECT_TRUE(play.log.empty());
}

TEST(ProgressMap, BarsFillFromTheLeft) {
    Play play;
    Ref<RectTransform> bar = RectTransform::Create("bar", nullptr), filled = RectTransform::Create("filled", bar->object);
    bar->SetSizeDelta({200, 20});
    filled->Stretch();
    Ref<UI_prelRect> progress = bar->object->Add<UI_prelRect>();
    progress->MatkaRec = bar;
    progress->PrelRect = filled;
    progress->SetPrelProc(0.5f);
    // At one half the right edge lies 105 inside the bar, which fills 95 of its 200.
    EXPECT_NEAR(filled->OffsetMax().x, -105, 0.001f);
}
