#pragma once

#include "engine/object/Component.h"

class KolorystykaPlanet;
class Mesh;
class MeshRenderer;
class MyFunction;

// A planet as it is seen from space: air glows along its edge, one side has day, the other one night. Whoever comes near
// finds it gone.
class PlanetAir : public Component {
public:
    Ref<MyFunction> MyFunctionSkr;
    Ref<Object> Clouds;            // drawn for a planet whose half width is 1
    float gone = 45, whole = 95;   // world units from the view

    void Build(const KolorystykaPlanet& scheme);

    void LateUpdate();
    void OnDestroy();

private:
    Ref<MeshRenderer> shown;
    Ref<Mesh> drawn;
    float shownAway = -1;
};
