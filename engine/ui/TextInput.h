#pragma once

#include <functional>

#include "engine/time/Time.h"
#include "engine/ui/Control.h"

class Label;
class Picture;
class ScreenKeyboard;
struct KeyStroke;

// One line of text to type. A tap or the submit key begins it, Enter, Escape or another selection ends it.
class TextInput : public Control {
public:
    AuthoredEvent<const std::string&> changed;
    AuthoredEvent<const std::string&, bool> ended;   // true: cancelled; the text is what it was before
    AuthoredEvent<const std::string&> submitted;     // ended by Enter or a keyboard's "done"

    const std::string& Text() const { return text; }
    void Set(const std::string& value);   // within the limit; tells listeners when it changes
    void SetQuietly(const std::string& value);
    int limit = 0;   // characters as a person counts them; 0: none
    // Asked for each character, pasted ones too: answers the one to take, or 0.
    std::function<char32_t(const std::string& text, size_t at, char32_t typed)> check;

    // The label shows the text; its parent is the window behind which it moves. The placeholder shows while it is
    // empty.
    void SetParts(Ref<Label> label, Ref<Label> placeholder);
    Ref<Object> letters;   // shown while a mouse could want them: a press on it opens the keyboard on the screen
    float caretWidth = 3;
    Color caretColor, selectionColor{1, 1, 1, 0.3f};

    bool Editing() const { return editing; }
    void Begin();
    void End(bool cancelled = false);
    void Submit();
    void Take(const KeyStroke& stroke);   // as if it had been typed
    void SelectAll();
    static bool CancelledThisFrame() { return cancelledIn == Time::Frame(); }   // Escape was meant for a field

    void OnEnable();
    void OnDisable();
    void OnPointerDown(PointerEvent& event);
    void OnPointerClick(PointerEvent& event);
    void OnDragBegin(PointerEvent& event);
    void OnDrag(PointerEvent& event);
    void OnMove(SelectEvent& event);
    void OnSubmit(SelectEvent& event);
    void OnCancel(SelectEvent& event);
    void OnDeselect(SelectEvent& event);
    void Update();

private:
    size_t Low() const { return std::min(caret, anchor); }
    size_t High() const { return std::max(caret, anchor); }
    size_t Step(size_t from, bool forward, bool word) const;
    size_t PlaceAt(Vector2 screen) const;
    void Insert(std::string_view typed);
    void Erase();   // what is selected
    void MoveCaret(size_t to, bool select);
    void Show();

    std::string text, before;
    Ref<class Label> label, placeholder;
    Ref<Picture> caretPicture, selectionPicture;
    Ref<ScreenKeyboard> keyboard;
    size_t caret = 0, anchor = 0;   // bytes; what lies between them is selected
    bool editing = false;
    double blinkStart = 0;
    static inline int cancelledIn = -1;   // frame
};
