#pragma once

#include "engine/ui/RectTransform.h"

// Where its element stands on an upright screen. On a wide one it stands as its RectTransform says.
class UprightPlace : public Component {
public:
    using Needs = Types<RectTransform>;
    Vector2 anchorMin, anchorMax{1, 1}, pivot{0.5f, 0.5f}, anchoredPosition, sizeDelta;

    void OnEnable() { Update(); }
    void Update();

private:
    bool taken = false;   // the fields hold the place on a wide screen meanwhile
};
