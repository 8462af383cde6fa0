#pragma once

#include "engine/animation/Tween.h"
#include "engine/object/Component.h"

class Generowanie_Miejsca;

// Applies a place's edges to the camera and to two walls that nobody sees, and lifts them again, as the game's moments
// `SetBoundry`, `WylaczAllCameraBoundry` and `WylaczBoundryImidiatly` ask for it.
class CameraSetBoundry : public Component {
public:
    Ref<Generowanie_Miejsca> Generowanie_MiejscaSkr;      // whose edges; none: the place on its object
    Ref<Object> BoundryBoxRight, BoundryBoxLeft;          // the walls; may be none

    void SetBoundry();
    void WylaczAllBoundry();          // gently: the view gets room for a second, then the limits go
    void WylaczBoundryImidiatly();

    void OnEnable();
    void OnDisable();

private:
    void ShowWalls(bool on);
    Tween widening;
};
