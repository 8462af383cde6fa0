#include <gtest/gtest.h>

#include "engine/data/Files.h"
#include "engine/object/Record.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "game/flow/startup/MyGooglePlayServices.h"
#include "game/progress/AchievementState.h"
#include "game/save/PlayerData.h"
#include "game/ui/title/MainMenuParallaxView.h"
#include "game/save/SaveSlotService.h"
#include "game/ui/title/SaveSlotCard.h"
#include "tests/support/Play.h"

namespace {

Shared<PlayerData> Game(int level) {
    Shared<PlayerData> data = New;
    data->SprawdzamCzyCosNowegoNieZostaloDodaneDoKlasy();
    data->Level = level;
    return data;
}

void Save(int slot, int level) {
    Text error;
    ASSERT_TRUE(SaveSlotService::TryCreateLocalSlotFromCloud(slot, Game(level), error));
}

struct Title : Play {
    explicit Title(const std::function<void()>& before = [] {}) : Play("") {
        before();
        Scenes::Load("MainMenu_Parallax");
        Run(0.3f);
    }
    Ref<MainMenuParallaxView> View() { return FindA<MainMenuParallaxView>(); }
    SaveSlotCard& Card(int slot) { return *View()->Cards[static_cast<size_t>(slot)]; }
    void PressOn(const Ref<Object>& button) { Click(RectTransform::Of(*button)->WorldCenter().XY()); }
    // To the dialog's button by keys alone.
    void Choose(Key direction) {
        Run(0.8f);
        Press(direction);
        Press(Key::Enter);
        Run(0.8f);
    }
};

}

TEST(TitleScreen, KeysAloneStartAGameInAnEmptySlot) {
    Title play;
    play.Press(Key::Down);   // shows what is selected
    play.Press(Key::Up);
    play.Press(Key::Enter);
    play.Run(1);
    ASSERT_TRUE(play.View()->SaveSlots->object->Active());
    play.Press(Key::Escape);
    play.Run(1);
    ASSERT_TRUE(play.View()->Menu->object->Active());
    play.Press(Key::Enter);
    play.Run(1);
    play.Press(Key::Down);
    play.Press(Key::Enter);
    EXPECT_TRUE(play.RunUntil([&] { return play.IsOpen("GamePlay"); }, 3));
    EXPECT_EQ(SaveSlotService::ActiveSlotIndex(), 1);
    EXPECT_TRUE(play.RunUntil([&] { return play.IsOpen("MyShip"); }, 5));
    EXPECT_TRUE(play.log.empty());
}

TEST(TitleScreen, ASlotIsRenamedAndDeletedByMouse) {
    Title play([] { Save(1, 3); });
    play.PressOn(play.View()->FirstSelected);
    play.Run(1);
    play.PressOn(play.Card(1).More->object);
    play.Run(0.5f);
    play.PressOn(play.Card(1).Rename->object);
    play.Run(1);
    play.Type(" <b>Zoe");
    play.Press(Key::Enter);
    play.Run(1);
    EXPECT_EQ(SaveSlotService::GetSlotDisplayName(1).find('<'), std::string::npos);
    EXPECT_NE(play.Card(1).Title->Text().find("Zoe"), std::string::npos) << play.Card(1).Title->Text();

    play.PressOn(play.Card(1).More->object);
    play.Run(0.5f);
    play.PressOn(play.Card(1).Delete->object);
    play.Choose(Key::Right);
    EXPECT_FALSE(SaveSlotService::InspectSlot(1).Exists);
    EXPECT_FALSE(play.IsOpen("GamePlay"));
    EXPECT_TRUE(play.log.empty());
}

TEST(TitleScreen, DamagedGamesStayAndGamesInTheCloudComeBack) {
    Title play([] {
        Files::Write(SaveSlotService::GetSavePath(1), "{ broken");
        Object::Create("Services")->Add<MyGooglePlayServices>()->SignInOnce();
    });
    play.Run(1);
    MyGooglePlayServices::instance->saveSnapshot(SaveSlotService::GetGooglePlaySnapshotName(2), ToJson(*Game(6)), "");
    play.Run(0.5f);
    Scenes::Load("MainMenu_Parallax");
    play.Run(1);
    play.View()->ShowSaveSlots();
    play.Run(1);
    play.Card(1).chosen.Raise();
    play.Run(1);
    play.Press(Key::Enter);   // the message
    play.Run(1);
    EXPECT_FALSE(play.IsOpen("GamePlay"));
    EXPECT_TRUE(Files::Exists(SaveSlotService::GetSavePath(1)));
    play.Card(2).chosen.Raise();
    EXPECT_TRUE(play.RunUntil([&] { return play.IsOpen("GamePlay"); }, 3));
    EXPECT_EQ(SaveSlotService::InspectSlot(2).Level, 6);
}

TEST(TitleScreen, ShowsWhatThePlayerHasAchieved) {
    Title play([] {
        Shared<PlayerData> data = Game(3);
        data->Achievements = New;
        data->Achievements->Unlocked->Add(AchievementId::FirstContact);
        data->Achievements->ShipEventsCompleted = 4;
        Text error;
        ASSERT_TRUE(SaveSlotService::TryCreateLocalSlotFromCloud(0, data, error));
    });
    play.View()->ShowAchievements();
    play.Run(1);
    play.Picture("achievements");
    play.Press(Key::Escape);
    play.Run(1);
    play.View()->ShowLeaderboards();
    play.Run(1);
    play.Picture("bests");
    EXPECT_TRUE(play.log.empty()) << play.log[0];
}
