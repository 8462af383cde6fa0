#pragma once

#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/AuthoredEvent.h"
#include "engine/object/Component.h"
#include "engine/physics/Layers.h"
#include "game/controls/IStopSterowanie.h"

class LineRenderer;
struct Gesture;

struct LaunchParametr {
    float Angle = 0;      // degrees; 0 is to the right, 90 up
    float Velocity = 0;   // world units/s
};

// Where something thrown is after t seconds.
inline Vector2 PointOfArc(Vector2 start, Vector2 speed, Vector2 gravity, float t) { return start + speed * t + gravity * (t * t / 2); }

// Draws the arc of a throw from where it stands, up to the first thing it meets: as a line, or as a row of markers.
class Trajektoria : public Component {
public:
    float velocity = 0;               // world units/s
    float timeBetweenPoints = 0.01f;  // s
    int maxNumberOfPoints = 100;
    Ref<Object> textureObject;        // template of the markers; none: a line
    float zDepth = 0;
    Vector2 gravity;
    LayerMask layersToHit;
    float angle = 0;                  // degrees, 0 to 360, as last drawn
    Ref<LineRenderer> lineRenderer;
    std::vector<Ref<Object>> objectPoints;
    float MnoznikGrawitacji = 0;      // as the thrown body's
    Vector3 LastPoz;                  // where the arc ends

    void DrawTrajectory();
    void InitializeTextureObjects();

    void Start();
    void Update() { DrawTrajectory(); }
};

// Aims it by a finger: the farther from where it went down, the faster, in the direction it was drawn.
class SterowanieTrajektoria : public Component, public IStopSterowanie {
public:
    bool WylaczSterowanie = false;
    Ref<Trajektoria> trajektoria;
    Ref<Object> PozSkala, AimObiektDoObserwacji;
    Ref<Object> ObjNaKoncu;           // stands where the arc ends
    Vector2 StartPoz;                 // pixels
    bool inWorld = false;             // it went down there, not on a button
    AuthoredEvent<const LaunchParametr&> LaunchEvent;   // the finger was lifted
    float Velocity = 0;

    bool Holds() const { return finger >= 0; }   // it is down
    void OnTouchStarted(const Gesture& gesture);

    void iSterowanie(bool off) override { WylaczSterowanie = off; }
    void OnEnable();
    void OnDisable();

private:
    void OnTouchHeld(const Gesture& gesture);
    void OnTouchEnded(const Gesture& gesture);
    int finger = -1;                  // the one that aims; others may rest on the joystick
};
