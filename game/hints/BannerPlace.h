#pragma once

#include "engine/math/Rect.h"
#include "engine/object/Component.h"

class RectTransform;
class TextSize;

// Where the banner stands: at the top of the screen, beside whatever else is read or seen there, and aside once something comes
// up below it.
class BannerPlace : public Component {
public:
    Ref<RectTransform> row;   // it stands in this one
    Ref<TextSize> box;

    void Begin();             // with the text that it has now
    void Update();

private:
    Vector2 Size() const;                      // pixels
    Vector2 InRow(Vector2 pixels) const;       // canvas units from the middle of the top
    void Find(bool anew);                      // else as near as it can be to where it is
    bool HidesSomething() const;
    Rect screen;                               // on which it began
    Vector2 place, speed;                      // pixels, of its middle; canvas units per s
    float hidesFor = 0;                        // s
};
