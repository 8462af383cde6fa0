#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Rect.h"
#include "engine/object/Event.h"

// Windows for developers, drawn over everything. Whoever has one listens to `drawing` and describes it anew in every
// frame; what a click does happens inside that description, and the panel may go there.
//
//     Panel::Window("Lamp (F1)", place, [&] {
//         Panel::Slider("Stiffness", lamp->stiffness, 0, 40);
//         if (Panel::Button("Push")) lamp->Push(90);
//     });
//
// While the pointer is over one, clicks and the wheel don't reach the game; while a field is edited, keys don't.
class Panels {
public:
    static inline Event<> drawing;   // once a frame, whatever the time scale
    static void StopEditing();       // a field gives the keys back to the game

    // The engine's side.
    static void BeginFrame();   // after input was read
    static void Describe();     // after the game's frame
};

// Places are in pixels from the upper left corner; y points down. Controls stand below each other and fill the width.
namespace Panel {

using Content = std::function<void()>;

void Window(std::string_view title, Rect& place, const Content& content);   // can be moved; ends at the screen's edge, its content scrolls
void Area(Rect place, const Content& content);                              // a fixed box
void Scroll(float height, const Content& content);
void Row(const Content& content);                                           // beside each other
void Box(const Content& content);                                           // in a row as wide as it needs
void Enabled(bool on, const Content& content);
void Space(float pixels);

void Label(std::string_view text, float width = 0);   // breaks into lines; width 0: as it needs
void Header(std::string_view text);
void Banner(std::string_view text, Rect place, float fontSize, Color color);   // centred, in a box

// These answer whether the player just used them.
bool Button(std::string_view text, float width = 0, float height = 0);
bool Toggle(std::string_view text, bool& on);
bool Toolbar(int& chosen, const std::vector<std::string>& texts);
bool Grid(int& chosen, const std::vector<std::string>& texts, int columns);
bool Slider(std::string_view text, float& value, float low, float high);
bool Slider(std::string_view text, int& value, int low, int high);
bool Field(std::string_view text, std::string& value);
bool Field(std::string_view text, int& value, int least = -2147483647);   // what is no number changes nothing

}
