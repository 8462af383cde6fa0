#pragma once

#include <string>

#include "engine/object/Component.h"

class FacingFlip2D;
class GroundWalker2D;
class SurfaceWalker3602D;

// The lab's panel: its name, its keys, and how the walkers in the scene are doing.
class WalkerDemo2D : public Component {
public:
    std::string title = "WALKER LAB";
    std::string instruction = "A/D lub strzalki: ruch. SPACJA: skok. R: reset.";
    Ref<GroundWalker2D> ground;
    Ref<SurfaceWalker3602D> crawler;
    Ref<FacingFlip2D> facing;
    bool showPanel = true;

    const std::string& Diagnostics() const { return diagnostics; }

    void OnEnable();
    void OnDisable();
    void Update();

private:
    void Draw();
    std::string WalkerLine() const;

    double nextRefresh = 0;   // real time
    std::string walkerLine, diagnostics;
};
