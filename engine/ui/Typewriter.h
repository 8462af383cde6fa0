#pragma once

#include <functional>
#include <string>

#include "engine/object/Component.h"

// Reveals the text of the label beside it letter by letter, in real time. The whole text is in the label at once, so
// that whoever measures or compares sees all of it.
class Typewriter : public Component {
public:
    float lettersPerSecond = 45;

    // A new text takes the place of one that still runs; that one's `shown` is not called.
    void Type(const std::string& text, std::function<void()> shown = {});
    void Restart(std::function<void()> shown = {});   // with the label's text
    void Finish();                                    // all of it, now
    bool Typing() const { return typing; }

    void OnDisable();
    void Update();

private:
    bool typing = false;
    float letters = 0;
    std::function<void()> whenShown;
};
