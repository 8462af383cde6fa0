/*
 * Edits one line of text. Begin() opens an edit and End() closes it; between them Update() feeds
 * the key strokes to Take(), and a ScreenKeyboard calls Take() directly, so both edit by the same
 * rules. The selection lies between caret and anchor, which are byte offsets into the UTF-8 text,
 * while the label counts codes; CodesIn() and BytesOf() translate. Editing only changes this
 * state, and Show(), called each frame of an edit, brings label, caret and selection into line
 * with it.
 */
#include "engine/ui/TextInput.h"

#include <SDL2/SDL_clipboard.h>

#include "engine/data/Text.h"
#include "engine/input/Input.h"
#include "engine/object/Describe.h"
#include "engine/time/Time.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "engine/ui/ScreenKeyboard.h"

DESCRIBE_FROM(TextInput, Control, changed, ended, submitted, text, limit, label, placeholder, letters, caretWidth, caretColor,
              selectionColor)

namespace {

int CodesIn(std::string_view text) {
    int count = 0;
    for (; !text.empty(); ++count) NextCode(text);
    return count;
}

size_t BytesOf(std::string_view text, int codes) {
    std::string_view rest = text;
    while (codes-- > 0 && !rest.empty()) NextCode(rest);
    return text.size() - rest.size();
}

Ref<Picture> MakeMark(const char* name, const Ref<Label>& over, Color color) {
    Ref<RectTransform> rect = RectTransform::Create(name, over->object->Parent());
    // The mark takes the label's place among its siblings and so comes before it. It ignores the
    // layout because Show() places it by hand.
    rect->object->SetSiblingIndex(over->object->SiblingIndex());
    Ref<Picture> picture = rect->object->Add<Picture>();
    picture->pointerTarget = false;
    picture->SetColor(color);
    rect->object->GetOrAdd<LayoutElement>()->SetIgnoresLayout(true);
    return picture;
}

}

void TextInput::SetParts(Ref<class Label> newLabel, Ref<class Label> newPlaceholder) {
    label = newLabel;
    placeholder = newPlaceholder;
    // Tags that are typed must stay plain characters, or the label's places would no longer match
    // those in the text.
    label->SetRichText(false);
    label->SetWrap(false);
    Show();
}

void TextInput::SetQuietly(const std::string& value) {
    // A limit of 0 or less means none.
    text = limit > 0 ? std::string(FirstCharacters(value, static_cast<size_t>(limit))) : value;
    caret = anchor = text.size();
    Show();
}

void TextInput::Set(const std::string& value) {
    std::string former = text;
    SetQuietly(value);
    // Compared after cutting: with a limit of 3 and "abc" in the field, setting "abcd" raises
    // nothing.
    if (text != former) changed.Raise(text);
}

void TextInput::OnEnable() {
    Control::OnEnable();
    Show();
}

void TextInput::OnDisable() {
    End();
    Control::OnDisable();
}

void TextInput::Begin() {
    if (editing || !Usable() || !label) return;
    editing = true;
    // Kept for a cancelled End(), which puts it back.
    before = text;
    blinkStart = Time::RealNow();
    if (!IsSelected()) Select();
    Input::StartTyping(RectTransform::Of(*object)->WorldRect());
    // Opened before Show(), which offers the letters button only while no keyboard is open.
    if (ScreenKeyboard::Expected()) keyboard = ScreenKeyboard::OpenFor(*this);
    Show();
}

void TextInput::Submit() {
    if (!editing) return;
    // The edit is closed first, so ended is raised before submitted, and a listener may begin a
    // new edit.
    End();
    submitted.Raise(text);
}

void TextInput::End(bool cancelled) {
    if (!editing) return;
    // Cleared before anything else is called, so an End() that comes from a listener on the way
    // returns at once.
    editing = false;
    Input::StopTyping();
    if (keyboard) keyboard->Close();
    if (cancelled && text != before) Set(before);
    anchor = caret;
    Show();
    ended.Raise(text, cancelled);
}

void TextInput::SelectAll() {
    anchor = 0;
    caret = text.size();
    Show();
}

// --- Editing

size_t TextInput::Step(size_t from, bool forward, bool word) const {
    std::string_view all = text;
    auto next = [&](size_t at) { return at + FirstCharacters(all.substr(at), 1).size(); };
    if (forward) {
        // By words it stops behind the next space: in "ab cd", from 0 it goes to 3.
        size_t at = next(from);
        while (word && at < all.size() && all[at - 1] != ' ') at = next(at);
        return at;
    }
    // Characters differ in length, so the way back is found by walking from the start and keeping
    // the last stop before from. In "ab cd", by words, 5 goes back to 3.
    size_t at = 0, last = 0;
    while (at < from) {
        if (!word || at == 0 || all[at - 1] == ' ') last = at;
        at = next(at);
    }
    return last;
}

// Without a selection this removes nothing. It raises no event; the callers compare and do that.
void TextInput::Erase() {
    size_t low = Low(), high = High();
    text.erase(low, high - low);
    caret = anchor = low;
}

void TextInput::Insert(std::string_view typed) {
    std::string former = text;
    Erase();
    while (!typed.empty()) {
        char32_t code = NextCode(typed);
        if (code < 32 || code == 127) continue;   // one line, no control characters
        // The check sees the text without the old selection. It may swap the code for another, or
        // return 0 to refuse it.
        if (check) code = check(text, caret, code);
        if (code == 0) continue;
        std::string longer = text, one;
        AppendCode(one, code);
        longer.insert(caret, one);
        // The loop goes on after a refusal, since a later code that doesn't add to the count can
        // still fit.
        if (limit > 0 && CountCharacters(longer) > static_cast<size_t>(limit)) continue;
        text = std::move(longer);
        caret = anchor = caret + one.size();
    }
    // One event for the whole insertion, however long, and none when the selection was replaced by
    // the same text.
    if (text != former) changed.Raise(text);
}

void TextInput::MoveCaret(size_t to, bool select) {
    caret = to;
    if (!select) anchor = caret;
}

void TextInput::Take(const KeyStroke& stroke) {
    if (!stroke.text.empty()) return Insert(stroke.text);
    switch (stroke.key) {
        case Key::Left:
            // With a selection, an arrow without shift only drops it and goes to its near end.
            if (caret != anchor && !stroke.shift) return MoveCaret(Low(), false);
            return MoveCaret(Step(caret, false, stroke.ctrl), stroke.shift);
        case Key::Right:
            if (caret != anchor && !stroke.shift) return MoveCaret(High(), false);
            return MoveCaret(Step(caret, true, stroke.ctrl), stroke.shift);
        case Key::Home:
            return MoveCaret(0, stroke.shift);
        case Key::End:
            return MoveCaret(text.size(), stroke.shift);
        case Key::Backspace:
        case Key::Delete: {
            std::string former = text;
            // Without a selection, one step is selected first, so that Erase() does the rest. At
            // the start or end of the text that step is empty and nothing is raised.
            if (caret == anchor) anchor = Step(caret, stroke.key == Key::Delete, stroke.ctrl);
            Erase();
            if (text != former) changed.Raise(text);
            return;
        }
        default:
            break;
    }
    if (!stroke.ctrl) return;
    if (stroke.key == Key::A) return SelectAll();
    if (stroke.key == Key::C || stroke.key == Key::X) {
        if (caret != anchor) SDL_SetClipboardText(text.substr(Low(), High() - Low()).c_str());
        // Inserting nothing removes the selection and raises changed.
        if (stroke.key == Key::X && caret != anchor) Insert("");
    }
    if (stroke.key == Key::V) {
        char* pasted = SDL_GetClipboardText();
        if (pasted) Insert(pasted);
        // SDL hands over a copy that the caller has to free; SDL_free takes null as well.
        SDL_free(pasted);
    }
}

void TextInput::Update() {
    if (!editing) return;
    if (!Usable()) return End();
    std::vector<KeyStroke> strokes = Input::KeyStrokes();
    // Presses on the screen keyboard go straight to Take() and don't appear among these strokes,
    // so they don't close it.
    if (keyboard && !strokes.empty()) std::exchange(keyboard, nullptr)->Close();   // there is a real one after all
    for (const KeyStroke& stroke : strokes) {
        if (!editing) return;   // a listener ended it
        Take(stroke);
        // The blinking starts anew, so the caret stays visible while someone types.
        blinkStart = Time::RealNow();
    }
    Show();
}

// --- Pointer and selection

size_t TextInput::PlaceAt(Vector2 screen) const {
    Vector2 local;
    // Without a usable place the caret goes to the end.
    if (!label || !label->Rectangle().ScreenToLocal(screen, local)) return text.size();
    return BytesOf(text, label->CharacterAt(local));
}

void TextInput::OnPointerDown(PointerEvent& event) {
    Control::OnPointerDown(event);
    if (!editing || !event.Left()) return;
    if (letters && event.under == letters) {
        keyboard = ScreenKeyboard::OpenFor(*this);
        // The caret stays where it was, as this press was meant for the button.
        return;
    }
    MoveCaret(PlaceAt(event.position), false);
}

void TextInput::OnPointerClick(PointerEvent& event) {
    // During an edit the press has already set the caret; setting it again here would drop a
    // selection made by dragging.
    if (!event.Left() || editing) return;
    Begin();
    MoveCaret(PlaceAt(event.position), false);
}

void TextInput::OnDragBegin(PointerEvent&) {}
void TextInput::OnDrag(PointerEvent& event) {
    if (editing && event.Left()) MoveCaret(PlaceAt(event.position), true);
}

void TextInput::OnMove(SelectEvent& event) {
    // Without a screen keyboard the event is left unused.
    if (!editing || !keyboard) return;
    keyboard->Move(event.direction);
    event.used = true;
}

void TextInput::OnSubmit(SelectEvent&) {
    if (!editing) return Begin();
    bool enter = Input::WentDown(Key::Enter) || Input::WentDown(Key::PadEnter);
    // A real Enter ends the edit even with the screen keyboard open; any other submit, such as a
    // gamepad's, presses the marked key.
    keyboard && !enter ? keyboard->Press() : Submit();
}
// Letters on the screen go first, and what they wrote stays.
void TextInput::OnCancel(SelectEvent&) {
    // Noted before End() clears editing, so a cancel outside an edit leaves no trace here.
    if (editing) cancelledIn = Time::Frame();
    End(!keyboard);
}
void TextInput::OnDeselect(SelectEvent& event) {
    // Losing the selection ends the edit but keeps what was typed.
    End();
    Control::OnDeselect(event);
}

void TextInput::Show() {
    if (!label) return;
    label->SetText(text);
    if (placeholder) placeholder->object->SetActive(text.empty());
    if (letters) letters->SetActive(editing && !keyboard && ScreenKeyboard::Useful());
    if (!editing) {
        if (caretPicture) caretPicture->object->SetActive(false);
        if (selectionPicture) selectionPicture->object->SetActive(false);
        return;
    }
    if (!caretPicture) {
        selectionPicture = MakeMark("Selection", label, selectionColor);
        caretPicture = MakeMark("Caret", label, caretColor);
    }
    RectTransform& shown = label->Rectangle();
    auto placeOf = [&](size_t bytes) { return label->CaretAt(CodesIn(std::string_view(text).substr(0, bytes))); };
    Rect at = placeOf(caret);

    // A long text moves so that the caret can be seen.
    if (RectTransform* window = shown.ParentRect()) {
        float left = window->GetRect().x, right = left + window->GetRect().width - caretWidth;
        // In a window from 0 to 200 with a caret 2 wide, the right bound is 198; a caret at 230
        // shifts the text by -32.
        float x = shown.LocalPosition().x + at.x, shift = x > right ? right - x : x < left ? left - x : 0;
        // A text that fits goes back to its resting place, even if it was shifted while it was
        // longer.
        if (label->PreferredWidth() <= window->Size().x - caretWidth) shift = -shown.AnchoredPosition().x;
        if (shift != 0) shown.SetAnchoredPosition(shown.AnchoredPosition() + Vector2(shift, 0));
    }
    auto put = [&](const Ref<Picture>& mark, Rect area, bool visible) {
        RectTransform& rect = mark->Rectangle();
        rect.SetPivot({0, 0});
        rect.SetSize(area.Size());
        rect.object->SetLocalPosition(shown.LocalPosition() + area.Min());
        mark->object->SetActive(visible);
    };
    float height = at.height * 0.84f;
    // Placed only after the shift above, since the marks follow the label's position. The caret
    // shows for 0.6 of each second.
    put(caretPicture, {at.x, at.y + (at.height - height) / 2, caretWidth, height},
        std::fmod(Time::RealNow() - blinkStart, 1.0) < 0.6);
    Rect low = placeOf(Low()), high = placeOf(High());
    put(selectionPicture, {low.x, low.y, high.x - low.x, low.height}, caret != anchor);
}
