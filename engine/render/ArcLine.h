#pragma once

#include "engine/object/Component.h"
#include "engine/render/LineRenderer.h"
#include "engine/render/Mesh.h"

// Draws a sector of a circle around its object with the LineRenderer beside it: how far and how wide something sees. A
// MeshRenderer beside it fills the sector, from nothing in the middle and at its sides.
class ArcLine : public Component {
public:
    using Needs = Types<LineRenderer>;

    float Radius() const { return radius; }
    void SetRadius(float worldUnits);
    float Angle() const { return angle; }
    void SetAngle(float degrees);   // half to each side of the object's x axis; 360 is a whole circle
    void SetVisible(bool on);

    Color fill;                     // at the rim

    void OnCreate();
    void OnDestroy();

private:
    void Draw();
    Ref<Mesh> mesh;
    float radius = 5, angle = 90;
    bool visible = true;
};
