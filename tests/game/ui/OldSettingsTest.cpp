/*
 * Works the controls of the old settings window and checks that each change arrives in
 * GameSettingsService.
 */
#include <gtest/gtest.h>

#include "engine/ui/Control.h"
#include "engine/ui/Slider.h"
#include "game/save/GameSettingsService.h"
#include "game/ui/settings/Setings_UI.h"
#include "tests/support/Play.h"

TEST(OldSettings, ChangeWhatTheNewOnesChange) {
    Play play("OldSettings");
    play.Run(0.5f);
    play.Picture("old-settings");
    Setings_UI& window = *Setings_UI::instance;
    window.MusicSlider->Set(0);
    window.SfxSlider->Set(0.5f);
    window.CameraShakeToggle->Set(false);
    // Music turned down to 0 is kept as 0.001, while 0.5 for the other slider comes through
    // unchanged.
    EXPECT_FLOAT_EQ(GameSettingsService::MusicVolume(), 0.001f);
    EXPECT_FLOAT_EQ(GameSettingsService::SfxVolume(), 0.5f);
    EXPECT_FALSE(GameSettingsService::CameraShakeEnabled());
    window.LanguageBtn();
    play.Run(0.2f);
    play.Picture("old-settings-languages");
    EXPECT_EQ(Setings_UI::GetNextControlType(ControlType::KeyboardMouseV2), ControlType::Drag);
    // The message is built only on failure, so log[0] is read only when there is one.
    EXPECT_TRUE(play.log.empty()) << play.log[0];
}
