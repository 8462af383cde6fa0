#pragma once

#include <vector>

#include "engine/math/Spline.h"
#include "engine/object/AuthoredEvent.h"
#include "engine/object/Component.h"

class LineRenderer;
class MyFunction;

// A smooth way that components share.
class SplineContainer : public Component {
public:
    Spline spline;              // in the object's space
    std::vector<Vector3> points;   // authored; the spline starts with them
    void OnCreate();
};

// A rope between two points: the more of it there is to spare, the lower it hangs.
class LinaSkrypt : public Component {
public:
    Ref<Object> PunktPoczatkowy, PunktKoncowy;   // start and end
    Ref<SplineContainer> splineContainer;        // none: the one on this object
    Ref<Object> SrodekObj;                       // where the middle hangs
    Ref<Object> SrodekForRender;                 // where it is drawn: the same, or something that swings after it
    float IleProcentZaDluga = 0;                 // longer than the distance by this share
    float DlugoscLiny = 0;                       // world units

    void Inicjalizacja();                        // its length from the distance now
    void RysujLine();

    void OnCreate();
    void LateUpdate() { RysujLine(); }
};

// Hooks a rope's end to a holder, and goes when the holder does.
class LineRef : public Component {
public:
    Ref<LinaSkrypt> LinaSkryptSkr;
    Ref<Object> ZaczepionyDo;
    std::vector<Ref<Object>> UchwytyDoKtorychNiePrzyczepiaj;

    void ZaczepDo(Ref<Object> Obj);
    void OnUchwytDisable();
    void Wylacz();
    void UpdateCoPolSek();
    void OnDisable() { CancelCalls("UpdateCoPolSek"); }
};

// Something that ropes may be hooked to, listed while it is on.
class OnEnableAddToLinaUchwyt : public Component {
public:
    Ref<MyFunction> MyFunctionSkr;
    bool UchwytSklepu = false;                   // the shop's holder
    AuthoredEvent<> OnDisableEvent;
    void OnEnable();
    void OnDisable();
};

// Draws a spline as a line.
class SplineToLineRenderer : public Component {
public:
    static constexpr int Order = 100;            // after the rope has moved its knots
    Ref<SplineContainer> splineContainer;
    int resolution = 100;                        // points, both ends included
    Ref<LineRenderer> lineRenderer;

    void DrawSpline();
    void Start();
    void LateUpdate() { DrawSpline(); }
};

// Draws something behind it on a short line, turned away from it.
class ObjectPullerLina : public Component {
public:
    Ref<Object> Target;
    float PullSpeed = 5;                         // s that it lags behind
    float MinDistance = 1;
    Ref<LineRenderer> _LineRenderer;
    void Update();

private:
    Vector3 _kierunekDoTargetu;                  // its velocity
};
