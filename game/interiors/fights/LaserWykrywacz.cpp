/*
 * Casts a ray along the object's x axis and raises Widze when something on the mask is in it.
 * WlaczLaser lets that happen once per shining: Update sets it, and WlaczLaserF clears it when the
 * beam comes back.
 */
#include "game/interiors/fights/LaserWykrywacz.h"

#include <algorithm>
#include <cmath>

#include "engine/object/Describe.h"
#include "engine/render/ParticleSystem.h"
#include "engine/physics/Physics.h"
#include "engine/render/LineRenderer.h"

DESCRIBE(LaserWykrywacz, Aktywacja, Widze, Maska, Dystans, Line, PoWykryciuZrobPrzerwe, PartStart, PartEnd, WlaczLaserF, WylaczLaser)

void LaserWykrywacz::WlaczLaserF() {
    Aktywacja.Raise();
    WlaczLaser = false;
    if (Line) Line->SetEnabled(true);
    for (const Ref<ParticleSystem>& end : {PartStart, PartEnd}) {
        if (end) end->Play();
    }
}

void LaserWykrywacz::WylaczLaser() {
    if (Line) Line->SetEnabled(false);
    for (const Ref<ParticleSystem>& end : {PartStart, PartEnd}) {
        if (end) end->Stop(true, true);
    }
}

void LaserWykrywacz::OnEnable() {
    Listed::OnEnable();
    WlaczLaserF();
}

void LaserWykrywacz::OnDisable() {
    Listed::OnDisable();
    // A queued WlaczLaserF would light the beam again on a disabled sensor.
    CancelCalls();
    WylaczLaser();
}

bool LaserWykrywacz::Watches(Vector2 place) {
    constexpr float Body = 1;   // world units
    return std::ranges::any_of(Present, [place](const Ref<LaserWykrywacz>& one) {
        // In the beam's own space this is a box: with Dystans 10, x runs from -1 to 11 and y from
        // -1 to 1.
        const Vector2 at = one->object->PointToLocal(place).XY();
        return at.x > -Body && at.x < one->Dystans + Body && std::fabs(at.y) < Body;
    });
}

void LaserWykrywacz::Update() {
    if (!Line || !Line->Enabled()) return;
    constexpr float Blink = 0.05f;
    Vector3 start = object->Position(), end = start + object->Right() * Dystans;
    if (RayHit hit = Physics::Ray(start.XY(), object->Right().XY(), Dystans, ContactFilter(Maska, false))) {
        end = Vector3(hit.point);
        // The exchange comes last, so the flag is set only if somebody listens. Both calls count
        // from now: dark after 0.05 s, back after PoWykryciuZrobPrzerwe.
        if ((!Widze.authored.empty() || !Widze.listeners.Empty()) && !std::exchange(WlaczLaser, true)) {
            Widze.Raise();
            CallLater("WylaczLaser", Blink);
            CallLater("WlaczLaserF", PoWykryciuZrobPrzerwe);
        }
    }
    Line->points = {start, end};
    if (PartStart) PartStart->object->SetPosition(start);
    if (PartEnd) PartEnd->object->SetPosition(end);
}
