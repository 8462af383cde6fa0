#pragma once

#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "game/creatures2d/Creatures2D.h"

class LineRenderer;

struct CreatureJetPod2D {
    Ref<Object> slide;              // moved between the two places, hidden while folded
    Vector2 stowedPosition, deployedPosition;
    Ref<Object> nozzle;             // its up axis points away from the flame
    Ref<LineRenderer> demoExhaust;
    float exhaustLength = 0.7f;     // at size 1
};

// Shows the jetpack's pods and their flames.
class CreatureJetpackView2D : public Component {
public:
    static constexpr int Order = CreatureOrder::Rig;

    Ref<CreatureJetpack2D> jetpack; // none: the one on its object
    std::vector<CreatureJetPod2D> pods;
    bool showDemoExhaust = true, hideWhenFullyStowed = true;

    void ApplyView(bool previewDeployed);
    void ResetView();

    void OnCreate();
    void LateUpdate() { ApplyView(false); }
    void OnDisable() { ResetView(); }

private:
    Ref<ProceduralCreature2D> creature;
    float previousDeployment = -1;
    void DrawExhaust(const CreatureJetPod2D& pod, int index, float thrust) const;
};
