#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Component.h"

class HorizontalLayoutGrupCusNew;
class ScrollView;

// Cards side by side that scroll behind a window. They are as large as that is high, and stand in its middle as long as
// all of them can be seen. A notch of the wheel takes the next one.
class CardRow : public Component {
public:
    Ref<HorizontalLayoutGrupCusNew> cards;   // holds them
    Ref<ScrollView> view;

    void Arrange();                          // after cards came or went
    void ScrollTo(int card, float seconds);  // into the middle, also while the game stands still
    int Middle() const { return middle; }    // the card that he looks at
    void Update();                           // a turned phone has another window, and the same card in its middle

private:
    Vector2 shown;                           // the window it was laid out for
    float margin = 0;                        // before the first card and after the last one
    int middle = 0;
};
