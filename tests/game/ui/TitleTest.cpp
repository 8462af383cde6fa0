/*
 * Plays the title screen from its menu to the start of a game, and checks the save slots, the
 * moving picture behind them and the texts on the slot cards. Title prepares the saves and devices
 * of a test first and loads the scene afterwards, so that the screen finds them there; its helpers
 * then look parts up by path and press them. Slots are counted from 0 in the saves and from 1 on
 * the cards, so Card(2) shows slot 1. The last tests call the calculations behind the screen
 * directly, apart from the one on waiting for the cloud, which plays the title again.
 */
#include <gtest/gtest.h>

#include "engine/data/Files.h"
#include "engine/language/Language.h"
#include "engine/object/Record.h"
#include "engine/render/Sprite.h"
#include "engine/render/Texture.h"
#include "engine/services/GamesServices.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Label.h"
#include "engine/window/Screen.h"
#include "game/dialogs/core/Dialogs.h"
#include "game/save/cloud/MyGooglePlayServices.h"
#include "game/save/records/AchievementState.h"
#include "game/save/records/PlayerData.h"
#include "game/save/SaveSlotService.h"
#include "game/ui/settings/SettingsDialogPresentation.h"
#include "game/ui/title/MainMenuParallaxView.h"
#include "game/ui/title/SaveSlotMenuPresenter.h"
#include "tests/support/Play.h"

namespace {

Shared<PlayerData> Game(int level) {
    Shared<PlayerData> data = New;
    // Runs before the level is set, so it cannot change the level that a test asks for.
    data->SprawdzamCzyCosNowegoNieZostaloDodaneDoKlasy();
    data->Level = level;
    return data;
}

// Writes a real save through the path that also takes over games from the cloud. The slot counts
// from 0.
void Save(int slot, int level) {
    Text error;
    ASSERT_TRUE(SaveSlotService::TryCreateLocalSlotFromCloud(slot, Game(level), error));
}

struct Title : Play {
    // Play is set up first, then before() runs, and only then is the scene loaded. Saves, gamepads
    // or sensor readings made in before() are therefore already there when the title starts.
    explicit Title(const std::function<void()>& before = [] {}, const Engine::Options& options = {}) : Play("", options) {
        before();
        Scenes::Load("MainMenu_Parallax");
        Run(0.3f);
    }
    Ref<Object> Part(const std::string& path) { return Find("Title")->FindChild(std::string(MainMenuParallaxView::PreviewRootName) + "/" + path); }
    Ref<Object> MenuButton(const std::string& name) { return Part("Interface/Menu/Button_" + name); }
    // The number counts from 1 and must have a single digit, since the name is put together with a
    // fixed 0. A dot stands for the card itself.
    Ref<Object> Card(int number, const std::string& part = ".") {
        Ref<Object> card = Part("Interface/SaveSlots/SlotList/Slot_0" + std::to_string(number));
        return part == "." ? card : card->FindChild(part);
    }
    std::string Shown(const Ref<Object>& label) { return label->GetBelow<Label>(true)->Text(); }
    // Only full opacity counts, so a screen that is still fading is not visible yet. Let it run
    // before asking.
    bool Visible(const std::string& path) { return Part(path)->Get<OpacityGroup>()->Alpha() == 1; }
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
    Save(0, 3);
    play.Press(Key::Down);   // enters the menu
    play.Press(Key::Enter);
    play.Run(1);
    ASSERT_TRUE(play.Visible("Interface/SaveSlots"));
    play.Press(Key::Escape);
    play.Run(1);
    ASSERT_TRUE(play.Visible("Interface/Menu"));
    // No arrow key is needed this time: the selection is still on the button that opened the
    // slots.
    play.Press(Key::Enter);
    play.Run(1);
    // The slots were opened by key, so the first card is already selected and this goes on to the
    // second, which is empty.
    play.Press(Key::Down);
    play.Press(Key::Enter);
    EXPECT_TRUE(play.RunUntil([&] { return play.IsOpen("GamePlay"); }, 3));
    // The second card is slot 1; the game in slot 0 was not touched.
    EXPECT_EQ(SaveSlotService::ActiveSlotIndex(), 1);
    EXPECT_TRUE(play.RunUntil([&] { return play.IsOpen("MyShip"); }, 5));
    EXPECT_TRUE(play.log.empty()) << play.log[0];
}

TEST(TitleScreen, AGamepadSeesWhereItIsFromTheStart) {
    // The gamepad has to be there before the scene loads, as the title is to select a button for
    // it without any press.
    Title play([] { Controllers::Connect("pad", "Pad"); });
    ASSERT_TRUE(EventSystem::Current()->Selected());
    EXPECT_TRUE(EventSystem::Current()->Selected()->IsBelow(*play.MenuButton("NEW_GAME")));
    EXPECT_TRUE(EventSystem::KeysInUse());
}

TEST(TitleScreen, ArrowKeysEnterTheScreenThatTheMouseHasOpened) {
    Title play([] { Save(0, 3); });
    play.PressOn(play.MenuButton("NEW_GAME"));
    play.Run(1);
    play.Press(Key::Down);
    // Opened by mouse, the screen has nothing selected, so the first arrow key enters at the first
    // card instead of moving on to the second.
    EXPECT_EQ(EventSystem::Current()->Selected(), play.Card(1));
    play.PressOn(play.Part("Interface/SaveSlots/BackButton"));
    play.Run(1);
    play.Press(Key::Down);
    ASSERT_TRUE(EventSystem::Current()->Selected());
    EXPECT_TRUE(EventSystem::Current()->Selected()->IsBelow(*play.MenuButton("NEW_GAME")));
}

TEST(TitleScreen, EscapeAsksWhetherToQuitTheProgram) {
    Title play;
    int asked = 0;
    auto token = Dialogs::DialogOpened.Add([&](const std::string&) { ++asked; });
    play.Press(Key::Escape);
    play.Run(1);
    EXPECT_EQ(asked, 1);
    play.Picture("quit");
    // The second press closes the question. A count that stays at 1 shows that no other dialog was
    // opened in its place.
    play.Press(Key::Escape);
    play.Run(1);
    EXPECT_EQ(asked, 1);
    play.PressOn(play.MenuButton("NEW_GAME"));   // the menu is in front again
    play.Run(1);
    EXPECT_TRUE(play.Visible("Interface/SaveSlots"));
    // The handler holds a reference to the local counter and must not outlive it.
    Dialogs::DialogOpened.Remove(token);
}

// With the settings' look, and in plain dialogs where that has no pages for them.
class RenamingSlots : public testing::TestWithParam<bool> {};

TEST_P(RenamingSlots, ASlotIsRenamedAndDeletedByMouse) {
    Title play([] { Save(1, 3); });
    if (!GetParam()) {
        // Without these two entries the dialogs fall back to their plain look, while what they do
        // must stay the same.
        std::erase_if(SettingsDialogPresentation::Current()->Pages, [](const auto& page) { return page.Id == "rename-save-slot" || page.Id == "delete_save_slot"; });
    }
    EXPECT_EQ(play.Shown(play.MenuButton("NEW_GAME")), "") << "the small line above";
    play.PressOn(play.MenuButton("NEW_GAME"));
    play.Run(1);
    play.PressOn(play.Card(2, "IconFrame"));
    play.Run(0.5f);
    // The first click opens the card for editing, which the deletion below needs as well; the
    // second leads to the name.
    play.PressOn(play.Card(2, "IconFrame"));
    // A single frame of 0.6 seconds: an opening that is skipped in one step must still leave the
    // field ready for typing.
    play.Frame(0.6f);   // of a slow machine
    play.Run(1);
    // The name starts with a blank and a tag. The stored name may not hold the bracket, but the
    // letters after it must come through.
    play.Type(" <b>Zoe");
    play.Press(Key::Enter);
    play.Run(1);
    EXPECT_EQ(SaveSlotService::GetSlotDisplayName(1).find('<'), std::string::npos);
    EXPECT_NE(play.Shown(play.Card(2, "Title")).find("Zoe"), std::string::npos);

    play.PressOn(play.Card(2, "IconFrame"));
    play.Run(0.5f);
    play.PressOn(play.Card(2, "DeleteButton"));
    // The button that deletes lies to the right in the settings' look and to the left in a plain
    // dialog.
    play.Choose(GetParam() ? Key::Right : Key::Left);
    EXPECT_FALSE(SaveSlotService::InspectSlot(1).Exists);
    // Neither the clicks on the card nor the Enter keys may have started the slot's game.
    EXPECT_FALSE(play.IsOpen("GamePlay"));
    EXPECT_TRUE(play.log.empty()) << play.log[0];
}

INSTANTIATE_TEST_SUITE_P(Looks, RenamingSlots, testing::Bool());

TEST(TitleScreen, DamagedGamesStayAndGamesInTheCloudComeBack) {
    Title play([] {
        // A file that exists but cannot be read as a game. The slot must neither start nor be
        // overwritten.
        Files::Write(SaveSlotService::GetSavePath(1), "{ broken");
        Object::Create("Services")->Add<MyGooglePlayServices>()->SignInOnce();
    });
    play.Run(1);
    MyGooglePlayServices::instance->saveSnapshot(SaveSlotService::GetGooglePlaySnapshotName(2), ToJson(*Game(6)), "");
    play.Run(0.5f);
    // Loaded again so that the title looks into the cloud now that a game lies there for slot 2.
    Scenes::Load("MainMenu_Parallax");
    play.Run(1);
    play.PressOn(play.MenuButton("NEW_GAME"));
    play.Run(1);
    play.PressOn(play.Card(2));
    play.Run(1);
    play.Press(Key::Enter);   // the message
    play.Run(1);
    EXPECT_FALSE(play.IsOpen("GamePlay"));
    EXPECT_TRUE(Files::Exists(SaveSlotService::GetSavePath(1)));
    play.PressOn(play.Card(3));
    EXPECT_TRUE(play.RunUntil([&] { return play.IsOpen("GamePlay"); }, 3));
    // Starting the cloud's game has also made it a local save, with the level it had there.
    EXPECT_EQ(SaveSlotService::InspectSlot(2).Level, 6);
}

TEST(TitleScreen, ShowsWhatThePlayerHasAchieved) {
    Title play([] {
        Shared<PlayerData> data = Game(3);
        data->Achievements = New;
        data->Achievements->Unlocked->Add(AchievementId::FirstContact);
        // Some progress next to one unlocked achievement, so that the pictures show more than
        // empty lists. Apart from the pictures only the log is checked.
        data->Achievements->ShipEventsCompleted = 4;
        Text error;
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
    for (Shape shape : {Shape{"title-desktop", 1600, 900}, Shape{"title-upright", 720, 1560}, Shape{"title-sideways", 1560, 720}, Shape{"title-tablet", 1200, 900}, Shape{"title-tablet-upright", 900, 1200}}) {
        Engine::Options options;
        options.width = shape.width;
        options.height = shape.height;
        Title play([] { Save(0, 3); }, options);
        auto width = static_cast<float>(shape.width), height = static_cast<float>(shape.height);
        // The corners push the layers furthest to each side, and the middle is where they rest.
        for (Vector2 corner : {Vector2(0, 0), Vector2(width, height), Vector2(width, 0), Vector2(width / 2, height / 2)}) {
            Input::PointerMovedTo(corner);
            play.Run(2);
            for (Object* layer : play.Part("ParallaxLayers")->Children()) {
                // The layer must reach over all four edges: on the desktop from 0 or less to at
                // least 1600 across and 900 up.
                Rect area = RectTransform::Of(*layer)->WorldRect();
                EXPECT_LE(area.x, 0) << shape.name << " " << layer->name;
                EXPECT_LE(area.y, 0) << shape.name << " " << layer->name;
                EXPECT_GE(area.x + area.width, width) << shape.name << " " << layer->name;
                EXPECT_GE(area.y + area.height, height) << shape.name << " " << layer->name;
            }
        }
        play.Picture(shape.name);
        // Matches both tablet shapes. For them only the picture is checked, not the slots.
        if (std::string(shape.name).starts_with("title-tablet")) continue;
        play.PressOn(play.MenuButton("NEW_GAME"));
        play.Run(1.5f);
        EXPECT_NEAR(RectTransform::Of(*play.Card(1))->WorldCenter().x, width / 2, 1);
        play.PressOn(play.Card(1, "IconFrame"));
        play.Run(1);
        // Editing brings in the delete button, and its left edge must not lie beyond the screen.
        EXPECT_GT(RectTransform::Of(*play.Card(1, "DeleteButton"))->WorldRect().x, 0);
        play.Picture(std::string(shape.name) + "-slots");
        EXPECT_TRUE(play.log.empty()) << play.log[0];
    }
}

// The first reading is how the player holds the phone; from there the picture follows, near layers more than far ones.
TEST(TitleScreen, ThePictureFollowsTheTiltOfAPhone) {
    // Read before the scene loads, so this slanted hold becomes the level from which the later
    // tilts are measured.
    Title play([] { Input::DeviceTilted(Vector3(0.1f, -0.6f, -0.8f)); }, FlatPhone());
    // Child 0 is the farthest layer and the last child the nearest.
    auto place = [&](int layer) { return RectTransform::Of(*play.Part("ParallaxLayers")->Child(layer))->AnchoredPosition(); };
    int last = play.Part("ParallaxLayers")->ChildCount() - 1;
    play.Run(1);
    Vector2 far = place(0), near = place(last);
    Input::DeviceTilted(Vector3(0.5f, -0.6f, -0.6f));   // its right side down
    play.Run(1);
    // Only x has changed, from 0.1 to 0.5. The near layer moves left by more than 15, the far one
    // by less than 2, and the height stays as it was.
    EXPECT_LT(place(last).x, near.x - 15);
    EXPECT_LT(place(0).x, far.x);
    EXPECT_GT(place(0).x, far.x - 2);
    EXPECT_NEAR(place(last).y, near.y, 0.1f);

    Engine::focusChanged.Raise(true);   // back from another program: this is level now
    play.Run(1);
    // The phone is still tilted, yet the picture is back at its start: the present hold has become
    // the new level.
    EXPECT_EQ(place(last), near);
    // With no acceleration the rotation is used. The unturned one comes first, so that the 12
    // degrees after it are a change.
    Input::DeviceTilted({}, Quaternion::Euler(0, 0, 0));
    play.Run(1);
    Input::DeviceTilted({}, Quaternion::AngleAxis(12, {1, 0, 0}));   // no accelerometer, but a gyroscope
    play.Run(1);
    EXPECT_GT(Distance(place(last), near), 15);
}

TEST(TitleScreen, SensorAxesFollowTheScreen) {
    using Title = MainMenuParallaxView;
    struct Case {
        ScreenOrientation orientation;
        Vector2 axes, rotation;
    };
    // Different numbers show each swap and sign. For (1, 2) LandscapeLeft gives (-y, x) = (-2, 1)
    // and LandscapeRight (y, -x) = (2, -1). Of the rotation (1, 2, 3) upright gives (y, -x) = (2,
    // -1), and z is not used.
    for (const Case& one : {Case{ScreenOrientation::Portrait, {1, 2}, {2, -1}}, Case{ScreenOrientation::PortraitUpsideDown, {-1, -2}, {-2, 1}},
                            Case{ScreenOrientation::LandscapeLeft, {-2, 1}, {-1, -2}}, Case{ScreenOrientation::LandscapeRight, {2, -1}, {1, 2}}}) {
        Screen::orientation = one.orientation;
        EXPECT_EQ(Title::RemapSensorAxesToScreen({1, 2}), one.axes);
        EXPECT_EQ(Title::RemapRotationToScreen({1, 2, 3}), one.rotation);
    }
    // The orientation is static and would otherwise stay sideways for later tests.
    Screen::orientation = ScreenOrientation::Portrait;
    EXPECT_EQ(Title::ApplyDeadZone(0.02f, 0.025f), 0);
    EXPECT_EQ(Title::ApplyDeadZone(-3, 0.025f), -1);
    // What lies beyond the dead zone is stretched to the full range: (0.5125 - 0.025) / (1 -
    // 0.025) = 0.5. Smaller values give 0, and larger ones stop at 1 or -1.
    EXPECT_NEAR(Title::ApplyDeadZone(0.5125f, 0.025f), 0.5f, 0.0001f);
}

TEST(SlotPictures, AreFramedAndKeepTheirCorners) {
    Play play;
    SlotPictures pictures;
    Ref<Sprite> frame = pictures.GetSlotFrameSprite(false), icon = pictures.GetSlotFrameSprite(true);
    // Asking twice gives the same sprite, so the picture is not drawn again.
    EXPECT_EQ(frame, pictures.GetSlotFrameSprite(false));
    EXPECT_EQ(frame->borders.left, 38);
    EXPECT_EQ(icon->borders.left, 22);
    EXPECT_EQ(frame->texture->Pixel(0, 0).a, 0);                       // a round corner
    EXPECT_EQ(frame->texture->Pixel(40, 40), Color32(59, 47, 114));
    EXPECT_EQ(frame->texture->Pixel(40, 1), Color32(36, 26, 61));      // its line
    EXPECT_EQ(pictures.GetSlotRenameSprite()->texture->Pixel(76, 76), Color32(36, 26, 61));   // the pencil's groove
    EXPECT_EQ(pictures.GetSlotDeleteSprite()->texture->Pixel(66, 60), Color32(255, 255, 255));    // the bin, between its slots
    // The point lies on the right edge of a box that reaches 10 to each side and 5 up and down, so
    // its distance is 0. Rounding by 2 only touches the corners.
    EXPECT_EQ(SlotPictures::RoundedBoxDistance({10, 0}, {10, 5}, 2), 0);
}

TEST(SaveSlotCards, SayWhatIsInASlot) {
    Play play;
    // The expected texts are English, whatever language was set before.
    Language::Set("en");
    auto local = [](bool exists, bool valid, int revision = 0, bool backup = false) {
        SaveSlotInfo info;
        info.SlotIndex = 1;
        info.Exists = exists;
        info.IsValid = valid;
        info.Level = 2;
        info.ProgressRevision = revision;
        info.LoadedFromBackup = backup;
        return info;
    };
    Shared<PlayerData> copy = Game(7), none = nullptr;
    // This number is compared with the local ProgressRevision: against 12 the cloud is newer and
    // its level 7 is shown, against 15 both are equal and the local level 2 stays.
    copy->Kroki = 15;
    struct Case {
        const char* about;
        SaveSlotInfo local;
        Shared<PlayerData> cloud;
        bool hasCloud, checking;
        const char *title, *subtitle;
        bool interactable;
    };
    const Case cases[] = {
        {"here alone", local(true, true), none, false, false, "Slot 2  \xE2\x80\xA2  LOCAL", "ZONE\u00A02", true},
        {"the cloud is newer", local(true, true, 12), copy, true, false, "SYNCED", "ZONE\u00A07", true},
        {"both are as new", local(true, true, 15), copy, true, false, "SYNCED", "ZONE\u00A02", true},
        {"from its backup", local(true, true, 1, true), none, false, false, "Slot 2", "BACKUP", true},
        {"damaged here", local(true, false), none, false, false, "LOCAL SAVE DAMAGED", "PRESERVED", true},
        {"damaged in the cloud", local(false, false), none, true, false, "CLOUD SAVE DAMAGED", "PRESERVED", false},
        {"being looked for", local(false, false), none, false, true, "CLOUD", "CHECKING", true},
        {"empty", local(false, false), none, false, false, "NEW", "TAP", true},
    };
    for (const Case& one : cases) {
        SaveSlotPresentation card = SaveSlotMenuPresenter::Create(1, one.local, one.cloud, one.hasCloud, one.checking, false, "NEW", "TAP");
        // Looks for a part of the text, so a card may say more than the table asks for.
        EXPECT_NE(card.Title.find(one.title), std::string::npos) << one.about << ": " << card.Title;
        EXPECT_NE(card.Subtitle.find(one.subtitle), std::string::npos) << one.about << ": " << card.Subtitle;
        EXPECT_EQ(card.Interactable, one.interactable) << one.about;
    }

    EXPECT_TRUE(SaveSlotConflictPolicy::RequiresChoice(local(true, true, 12), copy));
    EXPECT_FALSE(SaveSlotConflictPolicy::RequiresChoice(local(true, true, 15), copy));
    Shared<PlayerData> later = Game(7);
    later->Kroki = 30;
    // The two differ only in this number, 30 against 15, and count as the same game. A different
    // level does not.
    EXPECT_TRUE(SaveSlotConflictPolicy::PayloadMatchesIgnoringRevision(later, copy));
    EXPECT_FALSE(SaveSlotConflictPolicy::PayloadMatchesIgnoringRevision(Game(8), copy));
}

// Where players have a store's service, the first slot may hide a game that only signing in shows.
TEST(SaveSlots, OnAPhoneTheFirstSlotWaitsForTheCloud) {
    for (bool phone : {true, false}) {
        Engine::Options options;
        options.phone = phone;
        Title play([] { GamesServices::standIn = StandIn::Refuses; }, options);
        play.Run(0.5f);
        play.PressOn(play.MenuButton("NEW_GAME"));
        play.Run(1);
        play.PressOn(play.Card(1));
        play.Run(1);
        // With signing in refused, the phone must not start a new game in the first slot, while
        // the desktop starts at once.
        EXPECT_EQ(play.IsOpen("GamePlay"), !phone);
        // Static, so it is put back for the tests that follow. The checks above are EXPECTs, which
        // do not leave the loop early.
        GamesServices::standIn = StandIn::Works;
    }
}
