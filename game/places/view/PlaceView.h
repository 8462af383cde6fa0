#pragma once

#include "engine/object/Component.h"

class CameraRig;

// The edges of a place: the camera's view stays within them, and so does the captain.
class PlaceView : public Component {
public:
    float left = 0, right = 0, bottom = 0, top = 0;   // world units from its object; equal ones: no limit on that axis
    float height = 0;          // world units that the view shows from top to bottom; 0: as before
    bool clearOfControls = false;   // who digs below his lander sees it under the counters (a wide screen), and nobody at the edge is under thumbs or weapons
    // An upright screen is so narrow that it shows this much more from top to bottom, to let the player see what comes.
    static float UprightScale();
    static void Show(float height);   // so many world units from top to bottom, and that much more

    void OnEnable();
    void Update();             // a turned phone shows more or less
    void OnDisable();

private:
    void CloseField();
    void ShowHeight();
    void Rise();
    static float ClearOfThumbs(const CameraRig& rig);
    float ClearOfBars(const CameraRig& rig) const;
    static void ShowBeyondEdges();
    float raised = 0, rising = 0;   // world units that the view is higher because of these; per second
    bool upright = false;
};
