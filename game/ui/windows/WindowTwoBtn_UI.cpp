/*
 * Puts one message in the window and carries the answer back. Each of the four openers calls Show
 * first, which switches the needed texts and buttons on or off and applies the theme, then fills
 * in the words, then ties the visible buttons to their actions through Answer. Every way of
 * closing ends in UsunOkno, where isClosing lets just the first call through. The hold begun in
 * Start is ended there too.
 */
#include "game/ui/windows/WindowTwoBtn_UI.h"

#include "engine/language/Language.h"
#include "engine/object/Describe.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/dialogs/themes/DialogTheme.h"
#include "game/dialogs/views/DialogNavigationUtility.h"
#include "game/flow/GameMenager.h"
#include "game/interface/InGameUILoader.h"
#include "game/interface/Themes.h"
#include "game/ui/settings/SettingsDialogPresentation.h"

DESCRIBE(WindowTwoBtn_UI, MyLoader, Night, Tlo, TitleText, Text, TextUp, TextLeft, TextRight, BtnRight, BtnLeft, UsunOkno)

void WindowTwoBtn_UI::Start() {
    hold.Begin(0.001f);
    const Ref<GameMenager> flow = GameMenager::instance;
    Night->SetActive(flow && flow->CurrentGameState() == GameMenager::GameState::Menu);
}

// The fonts depend on the language, so a change of it has to dress the window again. OnDisable
// must take off the same handler that was added here.
void WindowTwoBtn_UI::OnEnable() { Language::changed.Add(this, &WindowTwoBtn_UI::ApplyPresentation); }
void WindowTwoBtn_UI::OnDisable() { Language::changed.Remove(this, &WindowTwoBtn_UI::ApplyPresentation); }

void WindowTwoBtn_UI::Update() {
    // Cancelling goes straight to UsunOkno, so no answer's action runs; OnClosed is still handed
    // over.
    if (DialogNavigationUtility::IsCancelPressedThisFrame() && MyLoader->CzyScenaJestNajwyzsza()) UsunOkno();
}

// A long text makes the panel higher than the screen: then all of it shrinks.
void WindowTwoBtn_UI::LateUpdate() {
    float margin = visualTheme ? visualTheme->ScreenMargin : 40;
    Vector2 room = Tlo->ParentRect()->Size() - Vector2(2 * margin, 2 * margin), size = Tlo->Size();
    // With a parent of 1920 x 1080 and a margin of 40 the room is 1840 x 1000; a panel of 800 x
    // 1250 then gets min(1, 2.3, 0.8) = 0.8. The 1 keeps small panels from growing, and the inner
    // max avoids dividing by a size of zero.
    float scale = std::min({1.0f, room.x / std::max(size.x, 1.0f), room.y / std::max(size.y, 1.0f)});
    // A parent smaller than its margins gives no usable scale, and then the last one stays.
    if (scale > 0 && !Approximately(Tlo->object->LocalScale().x, scale)) Tlo->object->SetLocalScale(scale);
}

void WindowTwoBtn_UI::UsunOkno() {
    if (isClosing) return;
    isClosing = true;
    hold.End();
    // The exchange leaves OnClosed empty, so the callback is handed to the loader just once.
    MyLoader->UnloadUI(std::exchange(OnClosed, nullptr));
}

void WindowTwoBtn_UI::Show(const std::string& title, bool cards, bool leftCard, bool leftButton) {
    TitleText->SetText(title);
    Text->object->SetActive(!cards);
    TextUp->object->SetActive(cards);
    TextRight->object->Parent()->Parent()->SetActive(cards);   // the row of cards
    TextLeft->object->Parent()->SetActive(leftCard);
    BtnLeft->object->SetActive(leftButton);
    // Has to come after the switches above: the panel's width depends on whether Text is active.
    ApplyPresentation();
}

// Its layout stands in the scene; fonts, sizes and pictures come from the theme of the dialogs.
void WindowTwoBtn_UI::ApplyPresentation() {
    Ref<SettingsDialogPresentation> dialogs = SettingsDialogPresentation::Current();
    visualTheme = dialogs ? dialogs->Template : nullptr;
    if (!visualTheme) return;
    const DialogTheme& theme = *visualTheme;
    Ref<Font> display = Language::FindFont("Lilita_One_UI");
    if (!display) display = theme.Font;
    auto dress = [](const Ref<Label>& label, const Ref<Font>& font, float size, Color color) {
        label->SetFont(font);
        label->SetFontSize(size);
        label->SetColor(color);
    };
    dress(TitleText, display, theme.TitleFontSize, theme.TitleColor);
    TitleText->SetUpperCase(theme.TitleUpperCase);
    // The theme's body font goes only with the theme's own title font. When the language brings a
    // different one, all texts use that.
    Ref<Font> body = display == theme.Font && theme.BodyFont ? theme.BodyFont : display;
    for (const Ref<Label>& label : {Text, TextUp, TextLeft, TextRight}) dress(label, body, theme.BodyFontSize, theme.BodyColor);
    for (const Ref<Label>& label : {TextLeft, TextRight}) {
        if (Ref<Picture> card = label->object->Parent()->Get<Picture>()) card->SetSprite(theme.SettingsRowSprite);
    }
    for (const Ref<CustomButton>& button : {BtnLeft, BtnRight}) button->buttonTextDown->SetFontSize(theme.ButtonFontSize);

    Ref<Canvas> canvas = object->Get<Canvas>();
    canvas->referenceSize = theme.ReferenceResolution;
    canvas->match = theme.MatchWidthOrHeight;
    if (Ref<Picture> panel = Tlo->object->Get<Picture>()) panel->SetSprite(theme.PanelSprite);
    bool cards = !Text->object->ActiveSelf();
    Tlo->SetSize(Axis::X, cards ? theme.FitContentMaxWidth : theme.DialogWidth);
}

void WindowTwoBtn_UI::Answer(const Ref<CustomButton>& button, const std::string& text, bool closesFirst, Action action) {
    button->SetOneLineText(text);
    // When closesFirst is set, OnClosed has already been handed over by the time the action runs,
    // and the second UsunOkno returns at once. Otherwise the action still finds the window open,
    // and may close it itself without harm.
    button->_button->clicked.Add(this, [this, closesFirst, action] {
        if (isClosing) return;
        if (closesFirst) UsunOkno();
        if (action) action();
        UsunOkno();
    });
}

void WindowTwoBtn_UI::JakieOkno(const std::string& Title, const std::string& Text_, const std::string& BtnRightText,
                                const std::string& BtnLeftText, Action OnYes, Action OnNo) {
    Show(Title, false, false, true);
    Text->SetText(Text_);
    Answer(BtnRight, BtnRightText, true, OnYes);
    Answer(BtnLeft, BtnLeftText, true, OnNo);
}

void WindowTwoBtn_UI::JedenTextJedenButton(const std::string& Title, const std::string& Text_, const std::string& BtnRightText, Action OnYes) {
    Show(Title, false, false, false);
    Text->SetText(Text_);
    Answer(BtnRight, BtnRightText, false, OnYes);
}

void WindowTwoBtn_UI::OknoTwoTextAndTwoButtons(const std::string& Title, const std::string& TextUp_, const std::string& TextLeft_,
                                               const std::string& TextRight_, const std::string& BtnLeftText_,
                                               const std::string& BtnRightText_, Action OnLeft, Action OnRight) {
    Show(Title, true, true, true);
    TextUp->SetText(TextUp_);
    TextLeft->SetText(TextLeft_);
    TextRight->SetText(TextRight_);
    Answer(BtnRight, BtnRightText_, true, OnRight);
    Answer(BtnLeft, BtnLeftText_, true, OnLeft);
}

void WindowTwoBtn_UI::OknoThreTextAndOnaButtons(const std::string& Title, const std::string& TextUp_, const std::string& TextLeft_,
                                                const std::string& TextRight_, const std::string& BtnLeftText_, Action OnRight) {
    Show(Title, true, false, false);
    TextUp->SetText(TextUp_);
    TextLeft->SetText(TextLeft_);
    TextRight->SetText(TextRight_);
    // The caption named for the left button goes on the right one, the only button that Show
    // leaves visible here.
    Answer(BtnRight, BtnLeftText_, false, OnRight);
}
