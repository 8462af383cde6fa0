#pragma once

#include <string>
#include <vector>

#include "engine/ui/RectTransform.h"

class TextInput;
enum class MoveDirection : uint8_t;
struct PointerEvent;

// Letters on the screen, for whoever holds nothing but a gamepad or has only a touch screen. The field that is typed into
// keeps the selection; it hands on directions and presses. Its look is the template Interface/Keyboard.
class ScreenKeyboard : public Component {
public:
    // Each sign is a key: ⇧ makes the next letter a capital, ⌫ erases, ␣ is a space, ✓ ends. The player's language adds a
    // row of its own letters.
    std::vector<std::string> rows;
    Ref<Object> key;                       // the template of all
    Ref<RectTransform> panel, marker;

    static bool Useful();     // the system has none of its own
    static bool Expected();   // and the player holds no other: it opens by itself
    static Ref<ScreenKeyboard> OpenFor(TextInput& field);
    void Close();
    void Move(MoveDirection direction);
    void Press();   // the marked key

    void OnPointerDown(PointerEvent& event);

private:
    struct Key {
        Ref<RectTransform> place;
        char32_t sign;
        size_t row;
    };
    void Build();
    void Stand(Rect field);
    void Mark(size_t number);
    void SetCapital(bool on);

    std::vector<Key> keys;
    Ref<TextInput> field;
    size_t marked = 0;
    bool capital = false;
};
