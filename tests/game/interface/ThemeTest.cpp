/*
 * Puts themed buttons and a tweened bar into a running game, changes their state from outside and
 * reads back sprites, outlines and active flags. Each test creates its Play first and steps it
 * between a change and the checks that need time to pass. The button tests reach the theme through
 * a copied template and compare what is drawn with what the theme holds for a role.
 */
#include <gtest/gtest.h>

#include "engine/render/Sprite.h"
#include "engine/scene/ObjectFile.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/dialogs/views/RoundedButtonStroke.h"
#include "game/interface/Themes.h"
#include "game/interface/UITweener.h"
#include "tests/support/Play.h"

TEST(ThemedButtons, LookLikeTheirRoleInEveryState) {
    Play play;
    Ref<Object> canvas = Object::Create("Menu");
    canvas->Add<Canvas>();
    const char* names[] = {"Primary", "Secondary", "Tertiary", "Quaternary", "Disable", "Green", "Fiolet1", "Fiolet2", "Danger"};
    std::vector<Ref<CustomButton>> buttons;
    for (int i = 0; i < 18; ++i) {
        Ref<Object> object = Copy(Templates::Find("Interface/ThemedButton"), canvas);
        // Column is i / 9 and row is i % 9: button 0 sits at (-170, 169), button 17 at (170,
        // -371.8). Only the height is shrunk along with the buttons.
        object->Get<RectTransform>()->SetAnchoredPosition({static_cast<float>(i / 9 * 340 - 170), static_cast<float>(260 - i % 9 * 104) * 0.65f});
        object->SetLocalScale(0.65f);
        buttons.push_back(object->Get<CustomButton>());
        // The number itself becomes the Style, so the names above have to stand in the order of
        // the enum for a label to fit its look.
        buttons.back()->ChangeStyle(static_cast<Style>(i % 9));
        if (i < 9) buttons.back()->SetOneLineText(names[i]);
        else buttons.back()->SetTextUpAndDown("Upper line", names[i - 9]);
    }
    buttons[0]->SetLeadingIcon(buttons[0]->theme->ButtonBackIcon);
    play.Run(0.2f);
    EXPECT_TRUE(play.Picture("themed-buttons"));

    CustomButton& button = *buttons[0];
    Ref<Sprite> main = button.TloButton->GetSprite();
    button._button->SetInteractable(false);
    play.Run(0.2f);
    EXPECT_NE(button.TloButton->GetSprite(), main);
    button.ChangeStyle(Style::Danger);   // while it shows that it is off
    button._button->SetInteractable(true);
    play.Run(0.2f);
    // A style chosen while the button was off must not be lost: once it is on again, it shows the
    // surface of the new role, not the one kept in main.
    EXPECT_EQ(button.TloButton->GetSprite(), button.theme->TryGetButtonVisual(Style::Danger)->Surface);
}

// A theme may draw an outline instead of having it in its pictures.
TEST(ThemedButtons, OutlinesGoWithWhatCanBePressed) {
    Play play;
    Ref<Object> canvas = Object::Create("Menu");
    canvas->Add<Canvas>();
    Ref<CustomButton> button = Copy(Templates::Find("Interface/ThemedButton"), canvas)->Get<CustomButton>();
    // A reference into the theme, so the edits below change the theme itself; the copy in before
    // is what puts it back at the end.
    ButtonVisualDefinition& look = button->theme->ButtonVisuals.front();
    ButtonVisualDefinition before = look;
    look.StrokeColor = Color::White;
    look.StrokeWidth = 3;
    button->ChangeStyle(look.Role);
    Ref<RoundedButtonStroke> outline = button->object->GetBelow<RoundedButtonStroke>(true);
    ASSERT_TRUE(outline);
    EXPECT_TRUE(outline->Enabled());
    button->_button->SetInteractable(false);
    play.Frame();
    EXPECT_FALSE(outline->Enabled());
    look = before;
}

TEST(UITweener, ShowsAndHidesOnceWhileTheGameStandsStill) {
    Play play;
    Ref<Object> bar = Object::Create("Bar");
    Ref<UITweener> tweener = bar->Add<UITweener>();
    tweener->objectToAnimate = bar;
    tweener->animationType = UIAnimationTypes::Move;
    tweener->duration = tweener->BackWordDuration = 0.3f;
    tweener->From = {0, -100, 0};
    tweener->startPositionOffset = true;
    // At this scale 0.4 s would be only 0.004 s of game time, far short of the 0.3 s tween.
    // Reaching the end position shows that it does not go by scaled time.
    Time::SetScale(0.01f);
    tweener->Show();
    play.Run(0.4f);
    EXPECT_EQ(bar->LocalPosition(), Vector3());
    int hidden = 0;
    tweener->Disable([&] { ++hidden; });
    // Adds 10 instead of 1, so that the sum would tell which of the two callbacks had run.
    tweener->Disable([&] { hidden += 10; });
    play.Run(0.1f);
    tweener->Show();   // in the middle of it
    play.Run(0.4f);
    EXPECT_TRUE(bar->ActiveSelf());
    EXPECT_EQ(hidden, 0);
    tweener->Disable([&] { ++hidden; });
    play.Run(0.4f);
    EXPECT_FALSE(bar->ActiveSelf());
    EXPECT_EQ(hidden, 1);
    Time::SetScale(1);
}
