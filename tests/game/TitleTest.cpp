/*
 * Drives the title screen by keys and mouse and checks what becomes of the saved games. Title
 * starts a Play, lets the test prepare saves, and only then loads the scene; its helpers find
 * parts of the interface by path and press them. Outcomes are read from the screen, from
 * SaveSlotService and from the log, which most of the tests expect to stay empty. Slots count from
 * 0 in the service but from 1 on the cards, so Card(2) shows slot 1.
 */
#include <gtest/gtest.h>

#include "engine/data/Files.h"
#include "engine/object/Record.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "engine/window/Screen.h"
#include "game/flow/startup/MyGooglePlayServices.h"
#include "game/progress/AchievementState.h"
#include "game/save/PlayerData.h"
#include "game/save/SaveSlotService.h"
#include "game/ui/title/MainMenuParallaxView.h"
#include "tests/support/Play.h"

namespace {

// Exists in memory only; it becomes a saved game when a caller hands it to SaveSlotService, or a
// snapshot once turned into JSON.
Shared<PlayerData> Game(int level) {
    Shared<PlayerData> data = New;
    data->SprawdzamCzyCosNowegoNieZostaloDodaneDoKlasy();
    data->Level = level;
    return data;
}

// Returns void because ASSERT_TRUE needs that. A failure leaves this helper only; the test that
// called it goes on.
void Save(int slot, int level) {
    Text error;
    ASSERT_TRUE(SaveSlotService::TryCreateLocalSlotFromCloud(slot, Game(level), error));
}

// The callback runs after the engine has started but before the scene is loaded: saves need the
// engine's data folder, and the cards must find them when they are built.
struct Title : Play {
    explicit Title(const std::function<void()>& before = [] {}, const Engine::Options& options = {}) : Play("", options) {
        before();
        Scenes::Load("MainMenu_Parallax");
        Run(0.3f);
    }
    // Looks the part up anew on each call, so it still works after a test has loaded the scene a
    // second time.
    Ref<Object> Part(const std::string& path) { return Find("Title")->FindChild(std::string(MainMenuParallaxView::PreviewRootName) + "/" + path); }
    Ref<Object> MenuButton(const std::string& name) { return Part("Interface/Menu/Button_" + name); }
    // Card(2) finds Slot_02; the fixed zero in the path fits one-digit numbers only. The default
    // part "." stands for the card itself.
    Ref<Object> Card(int number, const std::string& part = ".") {
        Ref<Object> card = Part("Interface/SaveSlots/SlotList/Slot_0" + std::to_string(number));
        return part == "." ? card : card->FindChild(part);
    }
    std::string Shown(const Ref<Object>& label) { return label->GetBelow<Label>(true)->Text(); }
    // Exactly 1, so a panel that is still fading in or out doesn't count; let time run before
    // asking.
    bool Visible(const std::string& path) { return Part(path)->Get<OpacityGroup>()->Alpha() == 1; }
    void PressOn(const Ref<Object>& button) { Click(RectTransform::Of(*button)->WorldCenter().XY()); }
    // To the dialog's button by keys alone.
    void Choose(Key direction) {
        // Gives the dialog time to open before the keys come, and time to act on the answer after
        // them.
        Run(0.8f);
        Press(direction);
        Press(Key::Enter);
        Run(0.8f);
    }
};

}

TEST(TitleScreen, KeysAloneStartAGameInAnEmptySlot) {
    Title play;
    play.Press(Key::Down);   // enters the menu
    play.Press(Key::Enter);
    play.Run(1);
    ASSERT_TRUE(play.Visible("Interface/SaveSlots"));
    play.Press(Key::Escape);
    play.Run(1);
    ASSERT_TRUE(play.Visible("Interface/Menu"));
    // Enter is enough here: after Escape the menu still has its button chosen, so no second Down
    // is needed.
    play.Press(Key::Enter);
    play.Run(1);
    play.Press(Key::Down);
    play.Press(Key::Enter);
    EXPECT_TRUE(play.RunUntil([&] { return play.IsOpen("GamePlay"); }, 3));
    // One Down ends on the second card, which is index 1 counted from 0.
    EXPECT_EQ(SaveSlotService::ActiveSlotIndex(), 1);
    EXPECT_TRUE(play.RunUntil([&] { return play.IsOpen("MyShip"); }, 5));
    // The text after << is evaluated only when the check fails, so log[0] is never read from an
    // empty log.
    EXPECT_TRUE(play.log.empty()) << play.log[0];
}

TEST(TitleScreen, ASlotIsRenamedAndDeletedByMouse) {
    Title play([] { Save(1, 3); });
    EXPECT_EQ(play.Shown(play.MenuButton("NEW_GAME")), "") << "the small line above";
    play.PressOn(play.MenuButton("NEW_GAME"));
    play.Run(1);
    play.PressOn(play.Card(2, "IconFrame"));
    play.Run(0.5f);
    // One press only selects the card; the second one leads to the name entry that the typing
    // below fills.
    play.PressOn(play.Card(2, "IconFrame"));
    play.Run(1);
    play.Type(" <b>Zoe");
    play.Press(Key::Enter);
    play.Run(1);
    // The typed name starts with a space and a tag. No angle bracket may reach the stored name,
    // yet Zoe must still be readable on the card.
    EXPECT_EQ(SaveSlotService::GetSlotDisplayName(1).find('<'), std::string::npos);
    EXPECT_NE(play.Shown(play.Card(2, "Title")).find("Zoe"), std::string::npos);

    play.PressOn(play.Card(2, "IconFrame"));
    play.Run(0.5f);
    play.PressOn(play.Card(2, "DeleteButton"));
    // Right moves to the button that confirms; Enter alone would not be the answer this test
    // wants.
    play.Choose(Key::Right);
    EXPECT_FALSE(SaveSlotService::InspectSlot(1).Exists);
    // The presses on a selected card must end in the deletion and not start its game.
    EXPECT_FALSE(play.IsOpen("GamePlay"));
    EXPECT_TRUE(play.log.empty()) << play.log[0];
}

TEST(TitleScreen, DamagedGamesStayAndGamesInTheCloudComeBack) {
    Title play([] {
        // Text that isn't valid JSON, put where slot 1 keeps its game, plays the damaged save.
        Files::Write(SaveSlotService::GetSavePath(1), "{ broken");
        Object::Create("Services")->Add<MyGooglePlayServices>()->SignInOnce();
    });
    play.Run(1);
    // Stored after a second in which the sign-in can finish. Slot 2 has no local file, so its game
    // can come from this snapshot only.
    MyGooglePlayServices::instance->saveSnapshot(SaveSlotService::GetGooglePlaySnapshotName(2), ToJson(*Game(6)), "");
    play.Run(0.5f);
    // The title was first loaded before the snapshot existed; loading it again lets it find the
    // game.
    Scenes::Load("MainMenu_Parallax");
    play.Run(1);
    play.PressOn(play.MenuButton("NEW_GAME"));
    play.Run(1);
    play.PressOn(play.Card(2));
    play.Run(1);
    play.Press(Key::Enter);   // the message
    play.Run(1);
    EXPECT_FALSE(play.IsOpen("GamePlay"));
    // Choosing the damaged slot gives a message and no game, and must not delete or replace the
    // file either.
    EXPECT_TRUE(Files::Exists(SaveSlotService::GetSavePath(1)));
    play.PressOn(play.Card(3));
    EXPECT_TRUE(play.RunUntil([&] { return play.IsOpen("GamePlay"); }, 3));
    // Level 6 was set only in the snapshot, so it proves where the game came from.
    EXPECT_EQ(SaveSlotService::InspectSlot(2).Level, 6);
}

TEST(TitleScreen, ShowsWhatThePlayerHasAchieved) {
    Title play([] {
        Shared<PlayerData> data = Game(3);
        data->Achievements = New;
        data->Achievements->Unlocked->Add(AchievementId::FirstContact);
        data->Achievements->ShipEventsCompleted = 4;
        Text error;
        // Save can set only a level, so this test hands its own data, with achievements, to the
        // service.
        ASSERT_TRUE(SaveSlotService::TryCreateLocalSlotFromCloud(0, data, error));
    });
    play.PressOn(play.Part("Interface/Menu/PlatformButtons/Button_GameCenter_Achievements"));
    play.Run(1);
    play.Picture("achievements");
    play.Press(Key::Escape);
    play.Run(1);
    play.PressOn(play.Part("Interface/Menu/PlatformButtons/Button_GameCenter_Leaderboards"));
    play.Run(1);
    play.Picture("bests");
    EXPECT_TRUE(play.log.empty()) << play.log[0];
}

// On every shape of screen, wherever the pointer is, no layer shows an edge.
TEST(TitleScreen, ThePictureCoversEveryScreen) {
    struct Shape {
        const char* name;
        int width, height;
    };
    // Each shape gets a Title of its own, since the size is fixed by the options the engine starts
    // with.
    for (Shape shape : {Shape{"title-desktop", 1600, 900}, Shape{"title-upright", 720, 1560}, Shape{"title-sideways", 1560, 720}, Shape{"title-tablet", 1200, 900}, Shape{"title-tablet-upright", 900, 1200}}) {
        Engine::Options options;
        options.width = shape.width;
        options.height = shape.height;
        Title play([] { Save(0, 3); }, options);
        auto width = static_cast<float>(shape.width), height = static_cast<float>(shape.height);
        for (Vector2 corner : {Vector2(0, 0), Vector2(width, height), Vector2(width, 0), Vector2(width / 2, height / 2)}) {
            Input::PointerMovedTo(corner);
            // The layers drift with the pointer; two seconds let them reach their furthest place
            // before they are measured.
            play.Run(2);
            for (Object* layer : play.Part("ParallaxLayers")->Children()) {
                // The area must contain the whole screen. On 720 pixels of width, a layer from x =
                // -20 that is 740 wide ends at 720 and just passes; one pixel less would show an
                // edge.
                Rect area = RectTransform::Of(*layer)->WorldRect();
                EXPECT_LE(area.x, 0) << shape.name << " " << layer->name;
                EXPECT_LE(area.y, 0) << shape.name << " " << layer->name;
                EXPECT_GE(area.x + area.width, width) << shape.name << " " << layer->name;
                EXPECT_GE(area.y + area.height, height) << shape.name << " " << layer->name;
            }
        }
        play.Picture(shape.name);
        play.PressOn(play.MenuButton("NEW_GAME"));
        play.Run(1.5f);
        play.PressOn(play.Card(1, "IconFrame"));
        play.Run(1);
        play.Picture(std::string(shape.name) + "-slots");
        EXPECT_TRUE(play.log.empty()) << play.log[0];
    }
}
