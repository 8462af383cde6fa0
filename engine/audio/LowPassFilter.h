#pragma once

#include "engine/object/Component.h"

// Muffles the sound source or, beside a listener, everything heard.
class LowPassFilter : public Component {
public:
    float cutoff = 5000;   // Hz; 22000 is open
};
