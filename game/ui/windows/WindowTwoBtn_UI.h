#pragma once

#include <functional>
#include <string>

#include "engine/object/Component.h"
#include "engine/time/TimeScale.h"

class CustomButton;
class DialogTheme;
class InGameUILoader;
class Label;
class RectTransform;

// The game's message window: a title, a text or two texts side by side, one or two buttons. The game stands still behind
// it. Each message is a window of its own; actions may be empty.
class WindowTwoBtn_UI : public Component {
public:
    using Action = std::function<void()>;
    static inline Ref<WindowTwoBtn_UI> instance;

    Ref<InGameUILoader> MyLoader;
    Action OnClosed;                  // once the window is gone
    Ref<Object> Night;                // behind it as long as there is neither ship nor place
    Ref<RectTransform> Tlo;           // the panel
    Ref<Label> TitleText, Text, TextUp, TextLeft, TextRight;
    Ref<CustomButton> BtnRight, BtnLeft;

    // A title and one text. The window is closing already when an answer's action runs.
    void JakieOkno(const std::string& Title, const std::string& Text_, const std::string& BtnRightText, const std::string& BtnLeftText,
                   Action OnYes, Action OnNo);
    // The same with one button, whose action runs before the window closes.
    void JedenTextJedenButton(const std::string& Title, const std::string& Text_, const std::string& BtnRightText, Action OnYes);
    // A text above two others, each with its button.
    void OknoTwoTextAndTwoButtons(const std::string& Title, const std::string& TextUp_, const std::string& TextLeft_,
                                  const std::string& TextRight_, const std::string& BtnLeftText_, const std::string& BtnRightText_,
                                  Action OnLeft, Action OnRight);
    // A text above one other, and one button.
    void OknoThreTextAndOnaButtons(const std::string& Title, const std::string& TextUp_, const std::string& TextLeft_,
                                   const std::string& TextRight_, const std::string& BtnLeftText_, Action OnRight);
    void UsunOkno();
    void ApplyPresentation();         // looks as the game's dialogs do

    void OnCreate() { instance = this; }
    void Start();
    void OnEnable();
    void OnDisable();
    void Update();
    void LateUpdate();

private:
    void Show(const std::string& title, bool cards, bool leftCard, bool leftButton);
    void Answer(const Ref<CustomButton>& button, const std::string& text, bool closesFirst, Action action);
    Ref<DialogTheme> visualTheme;
    bool isClosing = false;
    TimeHold hold;
};
