/*
 * Shows a table of sample dialogs on a table of screens, saves a picture of each pair and measures
 * the labels. A test receives two indices, one into each table, sets up the screen and its safe
 * area, configures the theme, and only then shows the dialog. After a short run it checks that
 * each text fits its own box and, outside scroll views, that the box lies within the safe area.
 * The indices also give the tests and pictures their names.
 */
#include <gtest/gtest.h>

#include "engine/audio/SoundClip.h"
#include "engine/object/Describe.h"
#include "engine/render/Sprite.h"
#include "engine/ui/Label.h"
#include "engine/ui/ScrollView.h"
#include "engine/window/Screen.h"
#include "game/dialogs/core/Dialogs.h"
#include "game/dialogs/themes/DialogTheme.h"
#include "tests/support/Play.h"

namespace {

// Called from within the samples' functions, so an icon is loaded when its dialog is shown. The
// table itself is also read for the test names, before any test has started a Play.
Ref<Sprite> Icon(const char* name) { return Sprite::Load(std::string("icons/") + name); }

// The name becomes part of both the picture's file name and the test's name, so it has to be
// unique in the table.
struct Sample {
    const char* name;
    std::function<void()> show;
};

const std::vector<Sample>& Samples() {
    // Built at the first call and kept until the program ends, so references to its entries stay
    // valid. The number of entries is repeated in the range at the end of the file: a sample added
    // here is not run until that 12 grows too.
    static const std::vector<Sample> samples = {
        {"message",
         [] {
             Dialogs::Message("Engines are warm", "The ship can leave whenever you like. Next stop: the ice moon.",
                              "Good");
         }},
        {"danger",
         [] {
             Dialogs::Create("danger")
                 .Title("Leave the crew behind?")
                 .Text("Two of them are still on the planet. They will not be there when you come back.")
                 .Button("stay", "Wait for them")
                 .Button([](DialogButtonBuilder& b) {
                     b.Id("go").Label("Fly away").Style(DialogButtonStyle::Danger).Icon(Icon("launch"));
                 })
                 .DefaultButton("stay")
                 .CancelButton("stay")
                 .Show();
         }},
        {"long-text",
         [] {
             DialogBuilder dialog = Dialogs::Create("long").Title("Terms of flight").CloseButton();
             // Each paragraph is a text section of its own. Together they make a long content,
             // which is the case the exception for scroll views in the test is meant for.
             for (int i = 1; i <= 12; ++i) {
                 dialog.Text(std::to_string(i) +
                             ". Whoever steps aboard keeps the airlock shut, waters the plants and tells nobody where "
                             "the last burger went. "
                             "Repairs are made before supper.");
             }
             dialog.Button("accept", "Accept").Show();
         }},
        {"slider",
         [] {
             Dialogs::Create("sound")
                 .Title("Sound")
                 .Slider("music", "Music", 0.6f)
                 .RowDetails("Slow aboard, wild in fights", Icon("music"))
                 .Slider("effects", "Effects", 0.85f)
                 .RowDetails("", Icon("speaker"))
                 .Button("ok", "Done")
                 .Show();
         }},
        {"toggle",
         [] {
             Dialogs::Create("phone")
                 .Title("Settings")
                 .Toggle("vibration", "Vibration", true)
                 .RowDetails("Short pulses when you are hit", Icon("vibration"))
                 .Toggle("hints", "Hints", false)
                 .RowDetails("", Icon("info"))
                 .Button("ok", "Done")
                 .CloseButton()
                 .Show();
         }},
        {"selector",
         [] {
             Dialogs::Create("language")
                 .Title("Language")
                 .Selector("language", {"English", "Polski"}, 0, {}, false)
                 .Selector("pace", "Pace", {"Calm", "Normal", "Wild"}, 1)
                 .Button("ok", "Done")
                 .Show();
         }},
        {"text-input",
         [] {
             // The count "6 of 16" is fixed text that agrees with the six letters of the name and
             // the limit of 16. It has to be changed by hand along with either of them.
             Dialogs::Create("name")
                 .Title("Name your ship")
                 .TextInput("name", "Velmor", "A short name", 16, "6 of 16")
                 .Button("ok", "Save")
                 .Button("no", "Not now", {}, DialogButtonStyle::Cancel)
                 .Show();
         }},
        {"column",
         [] {
             Dialogs::Create("fire")
                 .Title("Fire in the kitchen")
                 .Text("What do we do?")
                 .Button([](DialogButtonBuilder& b) {
                     b.Id("spray").Label("Put it out").Icon(Icon("fire")).SecondaryLabel("takes 20 s");
                 })
                 .Button("air", "Let the air out", {}, DialogButtonStyle::Secondary)
                 .Button("wait", "Wait and see", {}, DialogButtonStyle::Cancel)
                 .Show();
         }},
        {"group",
         [] {
             // Returns the unfinished builder, so the group can take the card and set its own
             // rules for it. Only the card with main set gets the primary button; the other two
             // are secondary.
             auto card = [](const char* id, const char* title, const char* text, const char* icon, bool main) {
                 return Dialogs::Create(id)
                     .Title(title)
                     .Image(Icon(icon), "", 130)
                     .Text(text)
                     .FitContent()
                     .Button("pick", "Take", {}, main ? DialogButtonStyle::Primary : DialogButtonStyle::Secondary);
             };
             Dialogs::Group("perk")
                 .Add(card("shield", "Shield", "Takes the first hit of every fight.", "perk-shield", false))
                 .Add(card("health", "Heart", "One more life for the captain.", "perk-health", true))
                 .Add(card("rocket", "Rocket", "Every tenth shot explodes.", "perk-rocket", false))
                 .RequireChoice()
                 .Show();
         }},
        {"banner", [] { Dialogs::Create("saved").Text("Game saved").TopBanner().AutoClose(3).Show(); }},
        {"after-another",
         [] {
             Dialogs::Create("first")
                 .Title("Sell the old engine?")
                 .Text("It still runs.")
                 .OnClosed([](const DialogResult&) {
                     // The second dialog is made only when the first has closed, so this sample
                     // shows that opening one from a closing callback works on every screen.
                     Dialogs::Create("second")
                         .Title("Sold")
                         .Comparison("Before", "120 <sprite name=coins>", "Now", "<b>340</b> <sprite name=coins>",
                                     Icon("wrench"), Icon("coin"))
                         .Button("ok", "Lovely")
                         .Show();
                 })
                 .Show();
             // Closes the first dialog from code, because nobody clicks in this test. That runs
             // the callback above, and the picture and the measurements are then about the second
             // dialog.
             Dialogs::CloseCurrent();
         }},
        {"polish",
         [] {
             // Very long words and Polish letters put the width to the test: a line can't be
             // broken inside such a word as it can between short ones.
             Dialogs::Create("polish")
                 .Title("Niepowstrzymane rozhermetyzowanie")
                 .Subtitle("Najodpowiedzialniejszy członek załogi śpi")
                 .Text(
                     "Pięćdziesięciokilogramowa gaśnica przeciwpożarowa znajduje się w pomieszczeniu gospodarczym, tuż "
                     "obok źródła.")
                 .Button("ok", "Natychmiast gaszę")
                 .Button("no", "Zahibernuj wszystkich", {}, DialogButtonStyle::Cancel)
                 .Show();
         }},
    };
    return samples;
}

struct Device {
    const char* name;
    int width, height;
    // Taken off the height of an upright phone, but off both sides of one lying sideways. Zero
    // means that the whole screen may be used.
    int notch;   // pixels at the phone's upper end
};
constexpr Device Devices[] = {
    {"phone-upright", 1080, 2340, 100}, {"phone-sideways", 2340, 1080, 100}, {"desktop", 1600, 900, 0}};

// The first number picks the sample and the second the device, which makes 12 * 3 = 36 tests.
class DialogGallery : public testing::TestWithParam<std::tuple<size_t, size_t>> {};

}

// Twelve dialogs on three screens: build/pictures/dialog-*.png are there to be looked at. No text may reach beyond its
// box.
TEST_P(DialogGallery, TextsFit) {
    const Sample& sample = Samples()[std::get<0>(GetParam())];
    const Device& device = Devices[std::get<1>(GetParam())];
    Play play("", {.width = device.width, .height = device.height});
    // For the sideways phone the area starts at 100 and loses 200 of its width, so 2340 becomes
    // 2140 with equal margins. The upright one keeps its origin and loses 100 of its height,
    // leaving 2240. This comes before the dialog is shown, so that it is laid out within the
    // reduced area from the start.
    if (device.width > device.height) Screen::safeArea.x += static_cast<float>(device.notch);
    Screen::safeArea.width -= device.width > device.height ? 2 * static_cast<float>(device.notch) : 0;
    Screen::safeArea.height -= device.width > device.height ? 0 : static_cast<float>(device.notch);
    Dialogs::Configure(Assets::Find<DialogTheme>("dialogs/Theme"));
    sample.show();
    play.Run(0.8f);
    EXPECT_TRUE(play.Picture(std::string("dialog-") + sample.name + "-" + device.name));

    for (const Ref<Label>& label : FindAll<Label>()) {
        if (label->Text().empty()) continue;
        // The preferred size is asked for at the width the label really has, so the height
        // includes the lines that wrapping adds. Half a pixel is allowed for rounding.
        Vector2 room = label->Rectangle().Size(), needed = label->PreferredSize(room.x);
        EXPECT_LE(needed.x, room.x + 0.5f) << label->Text();
        EXPECT_LE(needed.y, room.y + 0.5f) << label->Text();
        // Scrolled content may reach beyond the screen, so its place is not checked. Its text has
        // still been measured against its own box above.
        if (label->object->GetAbove<ScrollView>()) continue;
        Rect place = label->Rectangle().WorldRect(), safe = Screen::safeArea;
        EXPECT_TRUE(place.x >= safe.x && place.y >= safe.y && place.x + place.width <= safe.x + safe.width &&
                    place.y + place.height <= safe.y + safe.height)
            << label->Text();
    }
    EXPECT_TRUE(play.log.empty()) << play.log.front();
}

INSTANTIATE_TEST_SUITE_P(All, DialogGallery,
                         testing::Combine(testing::Range<size_t>(0, 12), testing::Range<size_t>(0, 3)),
                         [](const auto& info) {
                             std::string name = std::string(Samples()[std::get<0>(info.param)].name) + "_" +
                                                Devices[std::get<1>(info.param)].name;
                             // GoogleTest takes only letters, digits and underscores in these
                             // names, so "text-input_phone-upright" becomes
                             // "text_input_phone_upright". The picture's name keeps its dashes.
                             std::replace(name.begin(), name.end(), '-', '_');
                             return name;
                         });
