#pragma once

#include "engine/object/Component.h"

// Beside the skeleton of one of the crew: he is darker while the captain or an enemy is drawn over him, so that these stand out.
class BehindOthers : public Component {
public:
    void LateUpdate();
    void OnDisable();

private:
    bool Covered() const;
    void Show(float part);
    float dark = 0;   // 0 to 1
};
