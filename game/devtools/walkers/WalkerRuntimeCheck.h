#pragma once

#include <string>
#include <vector>

#include "engine/object/Component.h"

class FacingFlip2D;
class GroundWalker2D;
class SurfaceWalker3602D;

// Drives a walker through one scenario, checks how it moves, and leaves the verdict in the log and in the file
// "WalkerLab_<scenario>.json" of the program's folder.
class WalkerRuntimeCheck : public Component {
public:
    enum class Scenario { SupportTilt, MechFlip, Outside360, Inside360 };
    struct Result {
        std::string check;
        bool passed = false;
    };
    struct Report {
        std::string scenario, engineVersion;
        std::string utc;   // when it ended
        bool passed = false;
        std::vector<Result> results;
    };

    Scenario scenario = Scenario::SupportTilt;
    Ref<GroundWalker2D> ground;
    Ref<FacingFlip2D> facing;
    Ref<SurfaceWalker3602D> crawler;
    std::vector<Result> results;
    std::string Status = "Waiting for Play Mode";   // then "RUNNING", at last "PASS" or "FAIL"

    void OnEnable();
    void OnDisable();
    void Start() { StartRoutine(Run()); }

private:
    Routine Run();
    Routine Tilt();
    Routine Mech();
    Routine Crawl();
    void Check(bool condition, const std::string& name);
    void Steer(float intent) const;
    void Conclude();
    void Draw();
};
