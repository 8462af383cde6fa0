#pragma once

#include <vector>

#include "engine/object/Component.h"

class Object;
class SpriteRenderer;

// A planet's: whoever stands on the ground has a soft shadow at his feet, paler the higher he rises.
class ContactShadows : public Component {
public:
    static constexpr int Order = 105;   // after figures have moved

    void LateUpdate();

private:
    void Lay(const Ref<Object>& figure);
    std::vector<Ref<SpriteRenderer>> shadows;
    size_t laid = 0;
};
