#pragma once

#include <vector>

#include "engine/object/Component.h"
#include "engine/render/Gradient.h"

class Camera;
class Material;
class Mesh;

// A sky as one large plane, coloured from bottom to top.
class GradientCreator : public Component {
public:
    Ref<Object> PrefNiebo;                 // a ready sky: then no plane is made
    Gradient gradient;
    Ref<Material> mat;
    int gradientLayer = 0;                 // of the plane
    float wysokosc = 100, width = 500;     // of the plane, before its scale of 20 by 1.01
    Ref<Mesh> mesh;
    std::vector<Color> colors;             // of its corners

    void TworzenieMesha();
    void CreateGradientMesh();
    Ref<Camera> TworzenieKamery();         // draws the plane's layer alone, behind all that the main camera shows

    void OnCreate();
    void OnDestroy();
};
