/*
 * Checks text from markup to pixels: which tags are read, how wide and high text becomes,
 * automatic sizes, outlines, the typewriter, languages and number formats. Labels are measured
 * right after their text is set, mostly without a frame in between, since callers rely on sizes
 * being current. One test paints a stage and counts pixels.
 */
#include <gtest/gtest.h>

#include "engine/language/Language.h"
#include "engine/render/Material.h"
#include "engine/text/Font.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/TermLabel.h"
#include "engine/ui/Typewriter.h"
#include "engine/ui/WorldText.h"
#include "tests/support/Stage.h"

namespace {

std::string Plain(const std::string& source) {
    std::string text;
    // Looping over a data member keeps the temporary RichText alive; a reference returned by a
    // method would not.
    for (char32_t c : RichText(source, true, false, false).characters)
        AppendCode(text, c == RichText::Picture ? U'@' : c);
    return text;
}

float WidthOf(const std::string& text) {
    TextLayout layout;
    // All widths are taken at size 40, which is why a size of 20 halves them below.
    layout.Shape(text, {.size = 40});
    return layout.Measure().x;
}

// Labels are sized by a RectTransform under a canvas, so both are made first.
Ref<Label> MakeLabel(Vector2 size) {
    Ref<Object> canvas = Object::Create("Canvas");
    canvas->Add<Canvas>();
    Ref<RectTransform> rect = RectTransform::Create("Label", canvas);
    rect->SetSizeDelta(size);
    return rect->object->Add<Label>();
}

}

TEST(RichTextTags, AreReadAndWhatIsNoneShowsAsTyped) {
    const std::pair<const char*, const char*> cases[] = {
        {"<b>a</b><i>b</i>", "a<i>b</i>"},
        {"12 <voffset=0.3em><size=60%><color=#49FF00>>> 14</color></size></voffset>", "12 >> 14"},
        {"<color=#ff0000>New</color=#ff0000>", "New"},
        {"<COLOR=orange>a", "a"},
        {"<color=nothing>a", "<color=nothing>a"},
        {"a < b > c <>", "a < b > c <>"},
        {"<sprite name=\"Ad\"> <sprite name=coins><sprite=0>", "@ @@"},
        {"<link=\"terms\">read</link> <nobr>a b</nobr>", "read a b"},
    };
    // Tags that are read vanish, a picture counts as one character, and an unknown tag or colour
    // stays visible. In the second case the first > closes the tag and the other two are text.
    for (auto [source, shown] : cases) EXPECT_EQ(Plain(source), shown) << source;
}

TEST(TextSizes, PercentsCountFromTheTextsOwnSize) {
    Play play;
    // The 100% means 40 again, not 100% of the halved size.
    EXPECT_FLOAT_EQ(WidthOf("<size=50%>a<size=100%>b"), WidthOf("a") / 2 + WidthOf("b"));
    EXPECT_FLOAT_EQ(WidthOf("<size=50%>a</size>b"), WidthOf("a") / 2 + WidthOf("b"));
    EXPECT_FLOAT_EQ(WidthOf("<size=20>a"), WidthOf("a") / 2);
}

TEST(TextSizes, AreRightInTheCallThatSetTheText) {
    Play play;
    Ref<Label> label = MakeLabel({300, 100});
    // Switched off and without a frame, no layout can have run, so the sizes must be worked out
    // when asked for.
    label->object->SetActive(false);
    label->SetText("The engine room is on fire and nobody is there to put it out");
    float oneLine = label->PreferredHeight(Infinity), whole = label->PreferredWidth();
    EXPECT_GT(whole, 600);
    EXPECT_FLOAT_EQ(label->PreferredHeight(whole), oneLine);
    // The exact width must still hold one line, and one unit less must break it; rounding in the
    // wrong place would show here.
    EXPECT_FLOAT_EQ(label->PreferredHeight(whole - 1), 2 * oneLine);
    EXPECT_FLOAT_EQ(label->PreferredHeight(300), 3 * oneLine);
    label->SetWrap(false);
    EXPECT_FLOAT_EQ(label->PreferredHeight(300), oneLine);
}

TEST(TextSizes, AutomaticSizeIsTheLargestThatFits) {
    Play play;
    Ref<Label> label = MakeLabel({200, 50});
    label->SetAutoSize(20, 34);
    auto used = [&](const char* text) {
        label->SetText(text);
        Rect caret = label->CaretAt(0);
        // The caret is as high as a line, so dividing by the line height per unit of size gives
        // the size in use.
        return caret.height / Font::LineHeight;
    };
    EXPECT_FLOAT_EQ(used("Fly"), 34);
    // A single word has nowhere to break, so it has to shrink to the width of 200. The longer text
    // below ends at the lower bound.
    float middle = used("Extinguishers");
    EXPECT_GT(middle, 20);
    EXPECT_LT(middle, 34);
    EXPECT_FLOAT_EQ(used("Extinguishers everywhere and even more of them"), 20);
}

// Whoever stands close to the next letter keeps all of his face.
TEST(LetterOutlines, LieBelowEveryLetterOfTheText) {
    Stage stage;
    Ref<WorldText> text = Object::Create("Name")->Add<WorldText>();
    text->SetBox({16, 9});
    text->SetFontSize(40);
    // Pushes the letters together, so that an outline reaches into its neighbour.
    text->SetCharacterSpacing(-6);
    text->SetText("HIHI");
    text->material = Material::Make(Shader::Load("Text"));
    auto faces = [&] {
        stage.Frame();
        Rendering::Paint();
        // Counts pure white, the inside of the letters; an outline painted over a neighbour would
        // lower the number.
        return std::ranges::count(Painter::Read(), Color32(255, 255, 255, 255));
    };
    const auto bare = faces();
    // Makes sure letters were drawn at all, or the comparison below would hold with nothing on the
    // screen.
    EXPECT_GT(bare, 500);
    text->material->values.Set("_Outline", 0.1f);
    EXPECT_EQ(faces(), bare);
}

TEST(TypewriterText, IsThereAtOnceAndARunningOneIsReplacedSilently) {
    Play play;
    Ref<Label> label = MakeLabel({300, 100});
    Ref<Typewriter> writer = label->object->Add<Typewriter>();
    Time::SetScale(0);   // windows stop the game
    int first = 0, second = 0;
    writer->Type("<b>Ten</b> more", [&] { ++first; });
    play.Run(0.1f);
    EXPECT_EQ(label->Text(), "<b>Ten</b> more");
    // The whole text with its tags is set at once and merely uncovered bit by bit; its 8 visible
    // characters are not all out yet.
    EXPECT_LT(label->VisibleCharacters(), 8);
    writer->Type("Done", [&] { ++second; });
    play.Run(1);
    // A replaced text does not report its end, so whoever waits for that callback waits in vain.
    EXPECT_EQ(first, 0);
    EXPECT_EQ(second, 1);
    // -1 stands for no limit: everything shows.
    EXPECT_EQ(label->VisibleCharacters(), -1);
    Time::SetScale(1);
}

TEST(Languages, TextsFollowTheChoiceAndMissingTermsAreLoggedOnce) {
    Play play;
    Ref<Label> label = MakeLabel({300, 100});
    Ref<TermLabel> term = label->object->Add<TermLabel>();
    term->SetTerm("controls_music");
    EXPECT_EQ(label->Text(), "Music");
    EXPECT_TRUE(Language::Set("Polish"));
    // The label follows at once, without a frame.
    EXPECT_EQ(label->Text(), "Muzyka");
    EXPECT_EQ(Language::Current().code, "pl");
    EXPECT_EQ(Language::Number(6.25, "F2"), "6,25");
    EXPECT_FALSE(Language::Set("Klingon"));

    EXPECT_FALSE(Language::Find("no such term").has_value());
    EXPECT_EQ(Language::Text("no such term"), "");
    // Two questions for the same term make one entry, and the unknown language makes none.
    EXPECT_EQ(play.log.size(), 1u);
}

TEST(Formats, LookTheSameOnEveryDevice) {
    // Doubled braces become single ones, and a place without a value stays as typed.
    EXPECT_EQ(Format("{0}/{1:00} {{x}} {2}", {3, 7}), "3/07 {x} {2}");
    const std::tuple<double, const char*, const char*> cases[] = {
        {1.5, "", "1.5"},     {2, "F1", "2.0"},      {0.125, "F2", "0.12"},  {-0.001, "F2", "0.00"},
        {7, "00", "07"},      {123, "00", "123"},    {1.25, "0.##", "1.25"}, {1.5, "0.##", "1.5"},
        {3, "0.##'×'", "3×"}, {-2.5, "0.#", "-2.5"}, {0.5, "#.##", ".5"},
    };
    // 0.125 lies exactly between two results and goes to the even digit, 0.12; a value rounded to
    // zero loses its minus. A 0 in a pattern forces a digit, a # shows one where needed.
    for (auto [value, pattern, shown] : cases)
        EXPECT_EQ(FormatNumber(value, pattern), shown) << value << " " << pattern;
    // As a double this is about 0.1000000015, but it has to show the digits a float needs.
    EXPECT_EQ(Format("{0}", {0.1f}), "0.1");
    // Letters beyond ASCII take several bytes, so they can't be raised byte by byte.
    EXPECT_EQ(UpperCase("Zażółć gęślą jaźń"), "ZAŻÓŁĆ GĘŚLĄ JAŹŃ");
}
