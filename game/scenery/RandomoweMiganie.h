#pragma once

#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"

// A loose contact: these objects go out and on again, all at once.
class RandomoweMiganie : public Component {
public:
    std::vector<Ref<Object>> ObiektyKtoreWylaczeRandomowo;
    Vector2 JakDlugoNieSwieci{0.01f, 0.1f}, JakDlugoSwieci{0.3f, 3};   // s off and on, from x to y

    void OnEnable();
    void OnDisable();

private:
    Routine MiganieElementow();
    void Switch(bool on) const;
};
