#include "game/ui/windows/WindowTwoBtn_UI.h"

#include "engine/object/Describe.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "game/dialogs/views/DialogNavigationUtility.h"
#include "game/interface/InGameUILoader.h"
#include "game/interface/Themes.h"

DESCRIBE(WindowTwoBtn_UI, MyLoader, Tlo, TitleText, Text, TextUp, TextLeft, TextRight, BtnRight, BtnLeft, UsunOkno)

void WindowTwoBtn_UI::Start() { hold.Begin(0.001f); }

void WindowTwoBtn_UI::Update() {
    if (DialogNavigationUtility::IsCancelPressedThisFrame() && MyLoader->CzyScenaJestNajwyzsza()) UsunOkno();
}

// A long text makes the panel higher than the screen: then all of it shrinks.
void WindowTwoBtn_UI::LateUpdate() {
    constexpr float Margin = 40;
    Vector2 room = Tlo->ParentRect()->Size() - Vector2(2 * Margin, 2 * Margin), size = Tlo->Size();
    float scale = std::min({1.0f, room.x / std::max(size.x, 1.0f), room.y / std::max(size.y, 1.0f)});
    if (scale > 0 && !Approximately(Tlo->object->LocalScale().x, scale)) Tlo->object->SetLocalScale(scale);
}

void WindowTwoBtn_UI::UsunOkno() {
    if (isClosing) return;
    isClosing = true;
    hold.End();
    MyLoader->UnloadUI(std::exchange(OnClosed, nullptr));
}

void WindowTwoBtn_UI::Show(const std::string& title, bool cards, bool leftCard, bool leftButton, float width) {
    TitleText->SetText(title);
    Text->object->SetActive(!cards);
    TextUp->object->SetActive(cards);
    TextRight->object->Parent()->Parent()->SetActive(cards);   // the row of cards
    TextLeft->object->Parent()->SetActive(leftCard);
    BtnLeft->object->SetActive(leftButton);
    Tlo->SetSize(Axis::X, width);
}

void WindowTwoBtn_UI::Answer(const Ref<CustomButton>& button, const std::string& text, bool closesFirst, Action action) {
    button->SetOneLineText(text);
    button->_button->clicked.Add(this, [this, closesFirst, action] {
        if (isClosing) return;
        if (closesFirst) UsunOkno();
        if (action) action();
        UsunOkno();
    });
}

void WindowTwoBtn_UI::JakieOkno(const std::string& Title, const std::string& Text_, const std::string& BtnRightText,
                                const std::string& BtnLeftText, Action OnYes, Action OnNo) {
    Show(Title, false, false, true, 820);
    Text->SetText(Text_);
    Answer(BtnRight, BtnRightText, true, OnYes);
    Answer(BtnLeft, BtnLeftText, true, OnNo);
}

void WindowTwoBtn_UI::JedenTextJedenButton(const std::string& Title, const std::string& Text_, const std::string& BtnRightText, Action OnYes) {
    Show(Title, false, false, false, 820);
    Text->SetText(Text_);
    Answer(BtnRight, BtnRightText, false, OnYes);
}

void WindowTwoBtn_UI::OknoTwoTextAndTwoButtons(const std::string& Title, const std::string& TextUp_, const std::string& TextLeft_,
                                               const std::string& TextRight_, const std::string& BtnLeftText_,
                                               const std::string& BtnRightText_, Action OnLeft, Action OnRight) {
    Show(Title, true, true, true, 1100);
    TextUp->SetText(TextUp_);
    TextLeft->SetText(TextLeft_);
    TextRight->SetText(TextRight_);
    Answer(BtnRight, BtnRightText_, true, OnRight);
    Answer(BtnLeft, BtnLeftText_, true, OnLeft);
}

void WindowTwoBtn_UI::OknoThreTextAndOnaButtons(const std::string& Title, const std::string& TextUp_, const std::string& TextLeft_,
                                                const std::string& TextRight_, const std::string& BtnLeftText_, Action OnRight) {
    Show(Title, true, false, false, 900);
    TextUp->SetText(TextUp_);
    TextLeft->SetText(TextLeft_);
    TextRight->SetText(TextRight_);
    Answer(BtnRight, BtnLeftText_, false, OnRight);
}
