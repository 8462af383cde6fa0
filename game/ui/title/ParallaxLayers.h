#pragma once

#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"

class RectTransform;

// One picture of the stack. They all show the same page, drawn around its middle.
struct ParallaxLayerSettings {
    Ref<RectTransform> layer;
    Vector2 parallaxStrength{10, 10};   // canvas units it moves against a pointer at the edge; near ones more
    bool hideInSaveSlots = false;
};

// A picture in layers that follow the pointer. It covers the screen whatever its shape: a wide one shows the page as it
// was drawn, a tall one comes nearer to the figures.
class ParallaxLayers : public Component {
public:
    std::vector<ParallaxLayerSettings> parallaxLayers;   // the back one first
    Vector2 page{1600, 900};         // what of the pictures a usual screen shows; more is drawn around it
    Vector2 drawn{2300, 2300};       // all of it
    Vector2 figures{1035, 560};      // their middle on the page, from its upper left corner
    float figuresWidth = 1000;       // always in view
    float movementMultiplier = 1;
    float smoothing = 7;             // 1/s

    void ApplyParallaxScreenVariant(bool showingSaveSlots);
    void Update();

private:
    Vector2 ReadParallaxInput() const;
    Vector2 _smoothedPointer;
};

// A figure that stands about: it breathes, and blinks if it has closed eyes.
class TitleActor : public Component {
public:
    float breath = 0.012f;           // part of its height that it grows, from its pivot up
    Vector2 sway;                    // canvas units
    float turn = 0;                  // degrees
    float seconds = 3;               // for once there and back
    float phase = 0;                 // 0 to 1
    Ref<Object> closedEyes;

    void OnCreate();
    void Update();

private:
    Vector2 place;
    float nextBlink = 1;             // s of real time
};
