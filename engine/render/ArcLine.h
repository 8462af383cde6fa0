#pragma once

#include "engine/object/Component.h"
#include "engine/render/LineRenderer.h"

// Draws a sector of a circle around its object with the LineRenderer beside it: how far and how wide something sees.
class ArcLine : public Component {
public:
    using Needs = Types<LineRenderer>;

    float Radius() const { return radius; }
    void SetRadius(float worldUnits);
    float Angle() const { return angle; }
    void SetAngle(float degrees);   // half to each side of the object's x axis; 360 is a whole circle
    void SetVisible(bool on);

    void OnCreate();

private:
    void Draw();
    float radius = 5, angle = 90;
    bool visible = true;
};
