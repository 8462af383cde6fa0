#pragma once

#include <vector>

#include "engine/object/Component.h"

class WalkerCamera2D;
class WalkerDemo2D;
class WalkerGizmos;

// Hands the keys from one walker in the scene to the next.
class WalkerChoice : public Component {
public:
    std::vector<Ref<Object>> walkers;   // their bodies; the first one begins
    Ref<WalkerCamera2D> camera;
    Ref<WalkerDemo2D> panel;
    Ref<WalkerGizmos> gizmos;

    void Drive(int number);

    void OnEnable();
    void OnDisable();
    void Start() { Drive(0); }
    void Update();

private:
    void Draw();
    int driven = 0;
};
