/*
 * Checks the pieces that arrange interface objects: rows that centre their children, icons fitted
 * into a card or slot, and the language screen with its generated buttons. Rows are built from
 * plain rectangles of known width, so the expected places can be worked out by hand. The icon
 * tests reuse one place several times, since what the former icon leaves behind matters as much as
 * the new one. The language test follows one choice through the current language, the saved
 * setting and the text shown.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <span>

#include "engine/language/Language.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/scene/ObjectFile.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/common/Actions.h"
#include "game/interface/IconFitting.h"
#include "game/interface/Rows.h"
#include "game/interface/Themes.h"
#include "game/save/GameSettingsService.h"
#include "game/ui/settings/UI_Language.h"
#include "tests/support/Play.h"

namespace {

// The pieces exist before the row component is added, so it finds them all when it first arranges;
// the tests rely on this when they read places without calling an update.
template <class Row>
Ref<Row> MakeRow(const std::vector<float>& widths) {
    Ref<RectTransform> top = RectTransform::Create("Row", nullptr);
    for (float width : widths) RectTransform::Create("Piece", top->object)->SetSizeDelta({width, 20});
    return top->object->Add<Row>();
}

std::vector<float> Places(const Component& row) {
    std::vector<float> result;
    // Goes through inactive children too, so an index in the result is always the index of the
    // child.
    for (Object* child : row.object->Children()) result.push_back(RectTransform::Of(*child)->AnchoredPosition().x);
    return result;
}

}

TEST(Rows, StandAroundTheirOrigin) {
    Play play;
    Ref<CustomHorizontalLayoutGroup> row = MakeRow<CustomHorizontalLayoutGroup>({100, 50, 100});
    // Between neighbours lies a gap of 5, so the whole is 100 + 5 + 50 + 5 + 100 = 260 wide. The
    // first centre is at -130 + 50 = -80.
    EXPECT_EQ(Places(*row), (std::vector<float>{-80, 0, 80}));
    row->MyRectTransform = row->object->Get<RectTransform>();
    row->offsetX = 8;
    row->object->Child(0)->SetActive(false);
    row->ReverseChildOrder = true;
    row->UpdateChilds();
    // The hidden child keeps its old place and takes no room. The others need 155, and in reverse
    // order the wide one begins: -77.5 + 50 = -27.5, then 77.5 - 25 = 52.5. The rectangle gets
    // offsetX on top, 155 + 8 = 163.
    EXPECT_EQ(Places(*row), (std::vector<float>{-80, 52.5f, -27.5f}));
    EXPECT_EQ(row->MyRectTransform->Size().x, 163);
}

TEST(Rows, TextsTakeTheRoomTheyNeed) {
    Play play;
    Ref<CustomHorizontalLayoutWithText> row = MakeRow<CustomHorizontalLayoutWithText>({100, 50, 100});
    Ref<Label> text = row->object->Child(0)->Add<Label>();
    text->SetText("A long name for a small ship");
    // The tag takes this child out of the arrangement, so it neither moves nor counts towards the
    // width.
    row->object->Child(1)->tag = "ignore";
    float before = Places(*row)[1];
    row->UpdateChilds();
    // The text counts with the width it wants instead of its 100. If it wanted 200, the row would
    // be 305 wide, with the text's centre at -52.5 and the last piece at 102.5.
    float width = text->PreferredWidth() + 5 + 100;
    EXPECT_NEAR(Places(*row)[0], (text->PreferredWidth() - width) / 2, 0.01f);
    EXPECT_EQ(Places(*row)[1], before);
    EXPECT_NEAR(Places(*row)[2], width / 2 - 50, 0.01f);
}

// Not where a second line begins, either.
TEST(Rows, ANewCounterMovesNoOther) {
    Play play;
    const Ref<RectTransform> room = RectTransform::Create("Room", nullptr), top = RectTransform::Create("Row", room->object);
    // Three counters of 120 fit into 400 and a fourth does not, so the loop to six fills two
    // lines.
    room->SetSizeDelta({400, 60});
    const Ref<HorizontalLayGroupCustom> row = top->object->Add<HorizontalLayGroupCustom>();
    row->lines = 2;
    std::vector<Vector2> before;
    for (int count = 1; count <= 6; ++count) {
        RectTransform::Create("Counter", top->object)->SetSizeDelta({120, 60});
        row->ArrangeChildren();
        std::vector<Vector2> places;
        for (Object* child : top->object->Children()) places.push_back(RectTransform::Of(*child)->AnchoredPosition());
        // There is one more place than in the round before; all the former ones must come first
        // and unchanged.
        EXPECT_TRUE(std::ranges::equal(before, std::span(places).first(before.size()))) << count;
        before = places;
    }
    // The sixth stands right under the third, one height of 60 lower.
    EXPECT_EQ(before[5].x, before[2].x);
    EXPECT_EQ(before[5].y, -60);
}

// One place shows pictures and things in turn, each alone.
TEST(IconFitting, EachIconTakesTheFormerOnesPlace) {
    Play play;
    Copy(Templates::Find("Services/Particles"));
    play.Run(0.1f);
    Ref<RectTransform> card = RectTransform::Create("Card", nullptr);
    card->SetSizeDelta({100, 60});
    const Ref<Picture> place = RectTransform::Create("Icon", card->object)->object->Add<Picture>();
    const Ref<Sprite> sprite = Assets::Find<Sprite>("icons/shop");
    const Ref<Object> thing = Templates::Find("Props/WeaponPickUp");
    // The order covers a thing after a thing, a picture after a thing and a thing after a picture,
    // so each kind of leftover would be noticed.
    for (bool asThing : {true, true, false, true, false}) {
        // The thing is passed each time; it may appear only when there is no sprite.
        ShowIcon(place, asThing ? nullptr : sprite, thing);
        play.Run(0.1f);
        const std::vector<Ref<SpriteRenderer>> things = card->object->GetAllBelow<SpriteRenderer>();
        // Two would mean that the former thing still lies under the new one.
        ASSERT_EQ(things.size(), asThing ? 1u : 0u);
        EXPECT_EQ(place->GetColor().a, asThing ? 0 : 1);
        // Extents are half sizes, so 50 stands for the full card width of 100.
        if (asThing) EXPECT_NEAR(things[0]->WorldBounds().extents.x, 50, 0.1f) << "as wide as the card";
    }
}

TEST(IconFitting, TheMiddleOfABlockComesToTheCentre) {
    Play play;
    Ref<Object> parent = Object::Create("Slot"), center = Object::Create("Centre", parent), block = Object::Create("Block", parent);
    block->SetLocalPosition({3, 3});
    // The middle of these two is (3, 1), which has to end up at the centre whatever local position
    // the block had before.
    for (Vector2 at : {Vector2(1, 0), Vector2(5, 2)}) Object::Create("Piece", block)->SetLocalPosition(at);
    // A child with PivotDol must not count. At -40 it would pull the middle far to the left.
    Object::Create("Low", block)->Add<PivotDol>()->object->SetLocalPosition({-40, 0});
    Ref<CenterGameObjectInUI> fitting = parent->Add<CenterGameObjectInUI>();
    fitting->ZespKlocekIkonka = block;
    fitting->centerObject = center;
    fitting->Center();
    EXPECT_EQ(block->Parent(), center);
    EXPECT_EQ(block->PointToWorld({3, 1}), Vector3(parent->Position()));
}

TEST(LanguageScreen, AButtonForEachLanguageChoosesIt) {
    Play play;
    Ref<Object> top = Object::Create("Languages");
    // Inactive while it is being set up, so the screen comes to life only with its button template
    // and label in place.
    top->SetActive(false);
    Ref<UI_Language> screen = top->Add<UI_Language>();
    screen->ButtonPref = Templates::Find("Interface/ThemedButton")->Get<CustomButton>();
    screen->WybranyJezykTekst = RectTransform::Create("Now", nullptr)->object->Add<Label>();
    top->SetActive(true);
    play.Run(0.1f);
    ASSERT_EQ(screen->BtnZespamowane.size(), Language::Enabled().size());
    int changes = 0;
    Actions::ZmianaJezyka.Add(top, [&changes] { ++changes; });
    for (size_t i = 0; i < screen->ListaJezykow.size(); ++i) {
        // Raises the click directly, without a pointer, so the place of the buttons does not
        // matter here.
        screen->BtnZespamowane[i]->GetBelow<Button>()->clicked.Raise();
        EXPECT_EQ(Language::Current().code, screen->ListaJezykow[i]);
        EXPECT_EQ(GameSettingsService::LanguageCode(), screen->ListaJezykow[i]);
        EXPECT_EQ(screen->WybranyJezykTekst->Text(), Language::Current().name);
    }
    // One change for each button pressed: no choice is announced twice or left out.
    EXPECT_EQ(changes, static_cast<int>(Language::Enabled().size()));
}
