/*
 * Walks through the interface from the ship view to the fly-by and back, once with mouse and
 * keyboard and once with a gamepad. After each way out the interface state must still be that of
 * the ship view.
 */
#include <gtest/gtest.h>

#include "engine/input/Controllers.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "engine/ui/RectTransform.h"
#include "game/ship/events/ShipEventHUD.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/look/ShipIntroPreview.h"
#include "game/ship/look/ShipIntroStage.h"
#include "game/ship/rooms/Kokpit.h"
#include "game/ui/settings/SettingsDialogController.h"
#include "tests/support/Way.h"

// From the view of the whole ship a button shows it in flight; back leads to that view again, and no further.
TEST(ShipIntroButton, LeadsThereAndBack) {
    Play play;
    ASSERT_TRUE(BeginAboard(play));
    Ref<Object> button = play.FindA<ShipIntroButton>()->button;
    // The button must stay hidden until the view of the whole ship is open.
    EXPECT_FALSE(button->Active());
    MyShip_Manager::instance->Click_Btn_SterujStatkiem();
    play.Run(1.5f);
    ASSERT_TRUE(button->Active());
    play.Picture("ship-view");
    play.Click(button->Get<RectTransform>()->WorldRect().Center());
    play.Run(1);
    Ref<ShipIntroPreview> preview = play.FindA<ShipIntroPreview>();
    ASSERT_TRUE(preview->IsVisible());
    play.Picture("fly-by");
    play.Press(Key::Escape);
    play.Run(0.3f);
    EXPECT_FALSE(preview->IsVisible());
    // The same key press must not reach further than the preview: neither may the settings open
    // nor the ship view close.
    EXPECT_FALSE(SettingsDialogController::IsOpen);
    EXPECT_EQ(MyShip_Manager::StanInterfacu::SterujStatkiem, MyShip_Manager::instance->ObecnyStanInterfacu());
    Controller& pad = Controllers::Connect("pad", "Pad");
    play.Press(pad, PadButton::Y);
    play.Run(0.3f);
    ASSERT_TRUE(preview->IsVisible());
    EXPECT_FALSE(play.FindA<ShipEventHUD>()->object->Get<Canvas>()->Enabled()) << "its cards would open the map over the film";
    // This time the way out is the button within the flight's own object, not a key.
    play.Click(preview->Flight()->object->GetBelow<Button>()->object->Get<RectTransform>()->WorldRect().Center());
    play.Run(1);
    EXPECT_FALSE(preview->IsVisible());
    // Shows that the pad works for the ship view again once the preview is gone.
    play.Press(pad, PadButton::LeftShoulder);
    EXPECT_TRUE(play.RunUntil([] { return Kokpit::instance->CzySiedzeWKokpicie(); }, 4)) << "he is sent to his seat";
    EXPECT_EQ(MyShip_Manager::StanInterfacu::SterujStatkiem, MyShip_Manager::instance->ObecnyStanInterfacu());
}
