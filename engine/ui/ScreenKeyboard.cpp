/*
 * Types into a TextInput from keys laid out on a panel. OpenFor() copies the template, builds a
 * key for each sign, stands the panel at an edge of the screen and shows the marker only to a
 * gamepad. Directions arrive through Move() and presses through Press(); a pointer on a key does
 * both marking and pressing. Press() hands the outcome to the field as a KeyStroke or a submit.
 * What ties them together is marked, an index into keys, which Build() fills.
 */
#include "engine/ui/ScreenKeyboard.h"

#include "engine/data/Text.h"
#include "engine/input/Controllers.h"
#include "engine/input/Input.h"
#include "engine/input/SdlInput.h"
#include "engine/language/Language.h"
#include "engine/object/Describe.h"
#include "engine/scene/ObjectFile.h"
#include "engine/ui/EventSystem.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "engine/ui/TextInput.h"
#include "engine/window/Screen.h"

DESCRIBE(ScreenKeyboard, rows, key, panel, marker)

static bool GamepadInUse() {
    const InputPlayer* player = Controllers::Player(0);
    const Controller* inUse = player ? player->LastActive() : nullptr;
    return inUse && inUse->kind == ControllerKind::Joystick;
}

bool ScreenKeyboard::Useful() { return !SdlInput::HasScreenKeyboard(); }
bool ScreenKeyboard::Expected() { return Useful() && (GamepadInUse() || EventSystem::FingersInUse()); }

Ref<ScreenKeyboard> ScreenKeyboard::OpenFor(TextInput& field) {
    Ref<Object> look = Templates::Find("Interface/Keyboard");
    Ref<ScreenKeyboard> keyboard = look ? Copy(look, nullptr)->Get<ScreenKeyboard>() : nullptr;
    if (!keyboard) return nullptr;
    keyboard->field = &field;
    // The keys have to exist before Stand() measures the panel, and Build() also puts the marker
    // on its first key.
    keyboard->Build();
    keyboard->Stand(RectTransform::Of(*field.object)->WorldRect());
    keyboard->marker->object->SetActive(GamepadInUse());
    return keyboard;
}

void ScreenKeyboard::Close() {
    Input::SetScreenKeyboard({});
    Destroy(object);
}

void ScreenKeyboard::Build() {
    std::vector<std::string> all = rows;
    std::string own = Language::Text("Keyboard letters");
    // The language's own letters go in just above the last row, so rows must hold at least one
    // entry here.
    if (!own.empty()) all.insert(all.end() - 1, own);
    for (size_t row = 0; row < all.size(); ++row) {
        Ref<Object> line = Object::Create("Row", panel->object);
        Ref<RowLayout> layout = line->Add<RowLayout>();
        layout->SetSpacing(6);
        layout->SetChildAlignment(Alignment::Center);
        for (std::string_view rest = all[row]; !rest.empty();) {
            char32_t sign = NextCode(rest);
            Ref<Object> one = Copy(key, line);
            one->SetActive(true);
            if (sign == U'␣') one->Get<LayoutElement>()->SetPreferred(Axis::X, 5 * one->Get<LayoutElement>()->Preferred().x);
            keys.push_back({one->Get<RectTransform>(), sign, row});
        }
    }
    SetCapital(false);
    // The marker starts on the eleventh key, counted on through the rows, so there must be at
    // least eleven.
    Mark(10);
}

// At the lower edge, or at the upper one when it would hide the field.
void ScreenKeyboard::Stand(Rect typed) {
    panel->Pin({0.5f, 0}, {0, 20});
    // Laid out at once, because the overlap can only be tested against the panel's real rectangle.
    Layout::Rebuild(panel);
    if (panel->WorldRect().Overlaps(typed))
        panel->Pin({0.5f, 1}, {0, -20});
    else
        Input::SetScreenKeyboard(panel->WorldRect());   // windows may make room
}

void ScreenKeyboard::SetCapital(bool on) {
    capital = on;
    for (const Key& one : keys) {
        std::string text;
        AppendCode(text, one.sign);
        // Only the faces change. The sign stays as it was, and Press() raises the letter again
        // when it types.
        one.place->object->GetBelow<Label>()->SetText(on ? UpperCase(text) : text);
    }
}

void ScreenKeyboard::Mark(size_t number) {
    marked = number;
    marker->object->SetParent(keys[marked].place->object, false);
    marker->Stretch(-8, -8, -8, -8);
}

void ScreenKeyboard::Move(MoveDirection direction) {
    marker->object->SetActive(true);
    const Key& from = keys[marked];
    bool across = direction == MoveDirection::Left || direction == MoveDirection::Right;
    size_t lines = keys.back().row + 1;
    // Rows wrap around: with five of them, up from row 0 gives (0 + 4) % 5 = 4, and down from row
    // 4 gives 0.
    size_t row = across ? from.row : (from.row + (direction == MoveDirection::Down ? 1 : lines - 1)) % lines;
    Vector3 here = from.place->WorldCenter();
    float side = direction == MoveDirection::Left ? -1.0f : 1.0f, nearest = Infinity;
    size_t best = marked;
    for (size_t i = 0; i < keys.size(); ++i) {
        if (keys[i].row != row || i == marked) continue;
        // With keys at 0, 50 and 100 and Left pressed on the first, the distances are 1e6 - 50 and
        // 1e6 - 100, so the far right key wins. Up and down take the key nearest in x.
        float way = keys[i].place->WorldCenter().x - here.x;
        // Beyond the end of a row comes its other end.
        float distance = !across ? std::fabs(way) : way * side > 0 ? way * side : 1e6f + way * side;
        if (distance < nearest) nearest = distance, best = i;
    }
    Mark(best);
}

void ScreenKeyboard::Press() {
    const Key pressed = keys[marked];
    Ref<Graphic> face = pressed.place->object->Get<Graphic>();
    face->SetTint({0.7f, 0.65f, 0.75f});
    face->FadeTint(Color::White, 0.2f);
    switch (pressed.sign) {
        case U'⇧': return SetCapital(!capital);
        // The nested struct Key hides the enum of the same name, hence the leading colons.
        case U'⌫': return field->Take({.key = ::Key::Backspace});
        case U'✓': return field->Submit();
    }
    std::string text;
    AppendCode(text, pressed.sign == U'␣' ? U' ' : pressed.sign);
    field->Take({.text = capital ? UpperCase(text) : text});
    // ⇧ lasts for one typed sign, a space included. Erasing returns earlier and leaves it on.
    SetCapital(false);
}

void ScreenKeyboard::OnPointerDown(PointerEvent& event) {
    for (size_t i = 0; i < keys.size(); ++i) {
        if (!event.under || keys[i].place->object != event.under) continue;
        Mark(i);
        // Whoever points needs no marker; the next Move() shows it again, starting from this key.
        marker->object->SetActive(false);
        return Press();
    }
}
