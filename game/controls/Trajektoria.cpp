/*
 * Aims and previews a throw. SterowanieTrajektoria follows one finger and writes its speed and
 * angle to a Trajektoria, whose Update recomputes the arc and shows it as markers or a line.
 * Lifting the finger hides the arc and raises LaunchEvent with the last angle and speed.
 */
#include "game/controls/Trajektoria.h"

#include "engine/input/Gestures.h"
#include "engine/object/Describe.h"
#include "engine/physics/Physics.h"
#include "engine/render/LineRenderer.h"

DESCRIBE(LaunchParametr, Angle, Velocity)
DESCRIBE(Trajektoria, velocity, timeBetweenPoints, maxNumberOfPoints, textureObject, zDepth, layersToHit, MnoznikGrawitacji)
DESCRIBE(SterowanieTrajektoria, trajektoria, PozSkala, AimObiektDoObserwacji, ObjNaKoncu, LaunchEvent)

void Trajektoria::Start() {
    // Read once, so a later change of MnoznikGrawitacji has no effect on the arc.
    gravity = {0, Physics::Gravity().y * MnoznikGrawitacji};
    lineRenderer = object->Get<LineRenderer>();
    InitializeTextureObjects();
}

void Trajektoria::InitializeTextureObjects() {
    if (!textureObject) return;
    // The markers are made once and reused. Raising maxNumberOfPoints afterwards adds none.
    for (int i = 0; i < maxNumberOfPoints; ++i) {
        objectPoints.push_back(Copy(textureObject, object));
        objectPoints.back()->SetActive(false);
    }
}

void Trajektoria::DrawTrajectory() {
    angle = Repeat(object->Angle(), 360);
    Vector2 start = object->Position(), speed = Direction(angle) * velocity;
    std::vector<Vector3> points;
    for (int i = 0; i < maxNumberOfPoints; ++i) {
        float t = timeBetweenPoints * static_cast<float>(i);
        LastPoz = Vector3(PointOfArc(start, speed, gravity, t), zDepth);
        points.push_back(LastPoz);
        // Tested after the point is stored, so the arc includes the point that hit, and LastPoz is
        // that point.
        if (Physics::OverlapPoint(LastPoz, layersToHit)) break;
    }
    for (size_t i = 0; i < objectPoints.size(); ++i) {
        // Markers beyond the end of a shortened arc are hidden, or they would stay from the frame
        // before.
        objectPoints[i]->SetActive(i < points.size());
        if (i < points.size()) objectPoints[i]->SetPosition(points[i]);
    }
    if (objectPoints.empty() && lineRenderer) lineRenderer->points = std::move(points);
}

void SterowanieTrajektoria::OnEnable() {
    Gestures::touchStarted.Add(this, &SterowanieTrajektoria::OnTouchStarted);
    Gestures::touchHeld.Add(this, &SterowanieTrajektoria::OnTouchHeld);
    Gestures::touchEnded.Add(this, &SterowanieTrajektoria::OnTouchEnded);
}

void SterowanieTrajektoria::OnDisable() {
    Gestures::touchStarted.Remove(this, &SterowanieTrajektoria::OnTouchStarted);
    Gestures::touchHeld.Remove(this, &SterowanieTrajektoria::OnTouchHeld);
    Gestures::touchEnded.Remove(this, &SterowanieTrajektoria::OnTouchEnded);
}

void SterowanieTrajektoria::OnTouchStarted(const Gesture& gesture) {
    // Switching off stops new touches; an aim already begun runs to its end. A second finger is
    // ignored while one holds.
    if (WylaczSterowanie || Holds()) return;
    finger = gesture.finger;
    Velocity = 0;
    trajektoria->object->SetActive(true);
    StartPoz = gesture.position;
    inWorld = !gesture.overInterface;
}

void SterowanieTrajektoria::OnTouchHeld(const Gesture& gesture) {
    if (gesture.finger != finger) return;
    Vector2 drawn = gesture.position - StartPoz;
    // Five pixels make one unit of speed: 100 pixels give 20, and from 200 on it stays at 40.
    Velocity = std::min(drawn.Length() / 5, 40.0f);
    trajektoria->velocity = Velocity;
    if (ObjNaKoncu) ObjNaKoncu->SetPosition(trajektoria->LastPoz);
    Vector3 angles = trajektoria->object->EulerAngles();
    // Just the z angle follows the finger. DrawTrajectory reads it from the object.
    trajektoria->object->SetEulerAngles({angles.x, angles.y, AngleOf(drawn)});
}

void SterowanieTrajektoria::OnTouchEnded(const Gesture& gesture) {
    if (gesture.finger != finger) return;
    finger = -1;
    trajektoria->object->SetActive(false);
    // A cancelled touch ends the aim without a throw.
    if (!gesture.cancelled) LaunchEvent.Raise({trajektoria->object->Angle(), Velocity});
}
