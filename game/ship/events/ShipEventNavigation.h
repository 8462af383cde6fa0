#pragma once

#include <memory>
#include <vector>

#include "engine/object/Component.h"

class ShipEvent;

// Takes the camera to what is going on aboard, and back to the captain.
class ShipEventNavigation : public Component {
public:
    static Ref<ShipEventNavigation> GetOrCreate();

    bool Navigate(const std::shared_ptr<ShipEvent>& event);                 // to its next source; false: there is none
    bool FocusCameraOnTarget(const Ref<Object>& target, float focusDuration);   // s, real time
    static bool IsMapViewActive();
    static bool IsIntroActive();                                            // the opening runs without an interface

    void OnCreate() { instance = this; }

private:
    void ShowTemporaryPointers(const ShipEvent& event);
    Routine RemoveTemporaryPointers(std::vector<Ref<Object>> targets);
    Routine ReturnCameraToPlayer(float focusDuration);

    static inline Ref<ShipEventNavigation> instance;
    RoutineHandle returnToPlayerRoutine;
};
