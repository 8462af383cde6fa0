#pragma once

#include <string>

#include "engine/object/Component.h"

class Label;
class Picture;
class SpriteRenderer;
class WorldText;

// Shows where a value stands in a range, on a canvas or in the world.
class ProgressBar : public Component {
public:
    Ref<Picture> picture;         // on a canvas: how far it is filled, or, sliced, how much of its parent's width it has
    Ref<SpriteRenderer> sprite;   // in the world, sliced or tiled, its pivot on the left: its width; full as authored
    Ref<Label> label;             // its own text
    Ref<WorldText> sign;          // the same in the world
    Ref<Object> seenUntilFull;    // may be none
    float low = 0, high = 1;      // empty and full; the low end may be the greater one
    float seconds = 0.2f;         // of real time that MoveTo takes

    void Set(float value);        // at once
    void MoveTo(float value);
    void SetRange(float empty, float full);
    void SetText(const std::string& text);
    void Show();
    void Hide();

    float Value() const { return value; }
    float Shown() const { return part; }   // 0 to 1, at this moment

    void OnCreate();
    void OnDisable();
    void Update();

private:
    float Part() const;
    void Draw(float now);
    float value = 0, part = 0, from = 0, passed = 0, fullWidth = 1;
    bool moving = false;
};
