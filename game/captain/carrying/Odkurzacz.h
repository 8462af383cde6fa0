#pragma once

#include <vector>

#include "engine/object/Component.h"

// The hoses of the captain's repair tool: their ends stay on what he works on.
class Odkurzacz : public Component {
public:
    std::vector<Ref<Object>> LinaRenders;   // the hoses
    std::vector<Ref<Object>> Tartgets;      // their ends
    Ref<Object> Target;
    bool Pracuj = false;

    void StartOdkurzanie(Ref<Object> targ);
    void StopOdkurzanie();
    void Update();

private:
    void Show(bool on);
};
