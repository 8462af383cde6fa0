#pragma once

#include "engine/math/Color.h"
#include "engine/object/Asset.h"
#include "engine/object/Component.h"

// What can be done to a finished picture of the world.
struct PictureLook {
    float saturation = 1, contrast = 1, brightness = 1;
    Color tint;                     // times
    float vignette = 0;             // 0 to 1: how far the edges go over into `vignetteColor`
    Color vignetteColor{0.07f, 0.04f, 0.16f, 1};
    float glow = 0;                 // light that bright places spread
    float blur = 0;                 // 0 to 1
    float colorShift = 0;           // colours part towards the edges, in hundredths of the height
    float blackness = 0;            // 0 to 1: how far all of it goes over into black

    bool Changes() const;
    void Blend(const PictureLook& other, float weight);
};

class PostProfile : public Asset {
public:
    PictureLook look;
};

// Changes how the main camera's picture looks, as far as its weight says. Several add up; interfaces stay as they are.
class PostVolume : public Component {
public:
    Ref<PostProfile> profile;
    float weight = 1;               // 0 to 1

    static PictureLook Together();  // of all that are on
    void OnEnable();
    void OnDisable();
};
