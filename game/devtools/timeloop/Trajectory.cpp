/*
 * Computes the arc of an aimed jump point by point, draws it, and writes what it found back to the
 * hero. Update runs Follow, which fills points and enemySeen, then Show, Tell and ShowEnemy, which
 * use the result. Angle and velocity come from Sterowanie; in return Tell sets NieBedzieSkoku, by
 * which Sterowanie chooses between jump and wall move, and also the hero's walking direction and
 * ceiling grab.
 */
#include "game/devtools/timeloop/Trajectory.h"

#include <stdexcept>

#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/LineRenderer.h"
#include "game/controls/Trajektoria.h"
#include "game/devtools/timeloop/Player.h"
#include "game/devtools/timeloop/PlayerPhysics.h"

DESCRIBE(PlayerSkrypt::Trajectory, PlayerSkr, PlayerPhysSkr, ExtraVelocity, timeBetweenPoints, maxNumberOfPoints, Mnoznik, zDepth, layersToHit,
         LayerOneSidePlat, LayerEnemy, MetalLayers, textureObject, textureObjectDivisor, crosshair, CelGui, lineRendererEnemy)

namespace PlayerSkrypt {

void Trajectory::Start() {
    lineRenderer = object->Get<LineRenderer>();
    if (!textureObject) return;
    if (maxNumberOfPoints < 0) {
        throw std::overflow_error("Cannot use a negative number in the 'Max Number Of Points' parameter of the trajectory preview!");
    }
    // A step of 0 would keep the loop below at k = 0 forever.
    if (textureObjectDivisor == 0) {
        throw std::invalid_argument("The 'Texture Object Divisor' parameter cannot be 0 in the 'Trajectory Predictor' script");
    }
    const Ref<Object> holder = Object::Create("TextureObjectsHolder(Trajectory)", object);
    // With 100 points and a divisor of 10, the markers stand for points 0, 10 and so on to 90, and
    // shrink from 1 to 0.1.
    for (int k = 0; k < maxNumberOfPoints; k += textureObjectDivisor) {   // they grow smaller along the way
        const Ref<Object> marker = Copy(textureObject, holder);
        marker->SetLocalScale(static_cast<float>(maxNumberOfPoints - k) / static_cast<float>(maxNumberOfPoints));
        marker->SetActive(false);
        objectPoints.push_back(marker);
    }
}

void Trajectory::OnDisable() {
    for (const Ref<Object>& mark : {crosshair, CelGui}) {
        if (mark) mark->SetActive(false);
    }
    ShowEnemy(false);
}

void Trajectory::Update() {
    if (timeBetweenPoints == 0) return;
    const End end = Follow();
    Show();
    Tell(end);
    ShowEnemy(enemySeen);
}

// Up to the first thing in its way.
Trajectory::End Trajectory::Follow() {
    const Vector2 start = object->Position().XY(), speed = Direction(object->Angle()) * (velocity + ExtraVelocity);
    // With Mnoznik at 0.5 the factor is 1, plain gravity; at 1 it doubles.
    const Vector2 gravity = Physics::Gravity() * (2 * Mnoznik);
    End end{start};
    points.clear();
    enemySeen = false;
    for (int k = 0; k < maxNumberOfPoints; ++k) {
        const float t = timeBetweenPoints * static_cast<float>(k);
        const Vector2 before = end.point;
        end.point = PointOfArc(start, speed, gravity, t);
        points.emplace_back(end.point, zDepth);
        // An enemy doesn't end the arc, and of several points inside one the last is kept.
        if (Physics::OverlapPoint(end.point, ContactFilter(LayerEnemy))) {
            enemySeen = true;
            EnemyDotWektor = end.point;
        }
        // A one-way floor stops him only on his way down: at 10 up and gravity -20 it counts after
        // 0.5 s.
        const bool falls = speed.y + gravity.y * t < 0;
        LayerMask solid = layersToHit;
        if (falls) solid.bits |= LayerOneSidePlat.bits;
        const Ref<Collider> hit = Physics::OverlapPoint(end.point, ContactFilter(solid, false));
        if (!hit || hit->object->tag == "TrajPrzenik") continue;
        end.stopped = true;
        end.metal = MetalLayers.Has(hit->object->layer);
        // The overlap gives only the collider, so a line from the point before finds the normal of
        // its surface.
        end.normal = Physics::Line(before, end.point, ContactFilter(solid, false)).normal;
        break;
    }
    return end;
}

void Trajectory::Show() {
    for (size_t i = 0; i < objectPoints.size(); ++i) {
        const size_t k = i * static_cast<size_t>(textureObjectDivisor);
        objectPoints[i]->SetActive(k < points.size());
        if (k < points.size()) objectPoints[i]->SetPosition(points[k]);
    }
    if (!textureObject && lineRenderer) lineRenderer->points = points;
}

void Trajectory::Tell(const End& end) {
    constexpr float Near = 1, Far = 3, Overhead = 5;
    const Vector2 hero = PlayerSkr->object->Position().XY();
    const float away = Distance(hero, end.point);
    // Only on a wall that he can climb; from metal even a short aim remains a jump.
    NieBedzieSkoku = away < Near && PlayerPhysSkr->mOnWall && !end.metal;
    NaZiemi = end.stopped && end.point.y > hero.y && std::fabs(end.point.x - hero.x) < Overhead;
    PlayerSkr->BedeChwytSufit = NaZiemi;
    // An aim that ends nearer than 1 stops him; else the finger's side sets his way, and at Drawn
    // 0 it stays.
    if (away < Near) PlayerSkr->WalkStop();
    else if (Drawn != 0) PlayerSkr->KierunekWalk = Drawn < 0 ? -1 : 1;
    if (lineRenderer) lineRenderer->forceOff = NieBedzieSkoku;
    if (crosshair) {
        crosshair->SetActive(end.stopped);
        crosshair->SetPosition(end.point);
        // On a floor the normal points up, 90 - 90 = 0, so the crosshair isn't turned.
        crosshair->SetAngle(AngleOf(end.normal) - 90);
    }
    if (!CelGui) return;
    CelGui->SetActive(end.stopped && away > Far);
    CelGui->SetPosition(end.point);
}

void Trajectory::RenderLine(const Ref<LineRenderer>& line, Vector3 StartPoz, Vector3 EndPoz) { line->points = {StartPoz, EndPoz}; }

void Trajectory::ShowEnemy(bool seen) {
    if (!lineRendererEnemy) return;
    lineRendererEnemy->SetEnabled(seen);
    if (seen) RenderLine(lineRendererEnemy, object->Position(), Vector3(EnemyDotWektor, zDepth));
}

}
