#pragma once

#include <memory>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "game/creatures2d/look/InkMesh2D.h"

class GroundWalker2D;
class SurfaceWalker3602D;

// Shows what a walker is about, while it is switched on with G: its legs (green: planted, yellow: stepping, cyan: free),
// where a step goes, where it looks for something to climb, and what a crawler holds on to.
class WalkerGizmos : public Component {
public:
    Ref<Object> walker;   // its body
    bool drawGizmos = false;

    void LateUpdate();

private:
    void Draw(const GroundWalker2D& ground);
    void Draw(const SurfaceWalker3602D& crawler);
    void Circle(Vector2 center, float radius, Color32 color);

    std::unique_ptr<InkMesh2D> ink;
};
