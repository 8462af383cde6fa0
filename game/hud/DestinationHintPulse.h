#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Component.h"

class OpacityGroup;
class RectTransform;

// A mark that breathes, also while the game stands still.
class DestinationHintPulse : public Component {
public:
    Ref<RectTransform> pulsujacyElement;   // none: the first child
    Ref<OpacityGroup> canvasGroup;         // none: its own
    float pulsePeriod = 0.9f;              // s
    float scaleAmount = 0.09f, minimumAlpha = 0.72f, maximumAlpha = 0.96f;

    void OnEnable();
    void Update();
    void OnDisable();

private:
    void Apply(float pulse);
    Vector3 baseScale{1, 1, 1};
};
