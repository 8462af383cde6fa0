/*
 * Turns a foam jet after its target and puts foam on the fires in front of it. AimAt() moves the
 * object and changes `angle`; LateUpdate() gathers frame time and hands it in steps to
 * ApplyFoam(), which looks along the same `angle` and calls HitByFoam() on what it reaches.
 * Initialize() must come first, since the room supplies the settings and no foam is applied
 * without it.
 */
#include "game/ship/hazards/ShipExtinguisherSpray.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "engine/audio/SoundSource.h"
#include "engine/object/Describe.h"
#include "engine/object/Object.h"
#include "engine/render/ParticleSystem.h"
#include "engine/time/Time.h"
#include "game/ship/hazards/RoomHazards.h"
#include "game/ship/hazards/ShipHazardSettings.h"
#include "game/ship/hazards/ShipHazardView.h"

DESCRIBE(ShipExtinguisherSpray, system)

void ShipExtinguisherSpray::AimAt(Vector3 origin, Vector3 target, float delta) {
    object->SetPosition(origin);
    Vector2 way = (target - origin).XY();
    // So close to the target a direction means nothing: the old angle stays, though the position
    // has already moved.
    if (way.Length() < 0.03f) return;
    float wanted = AngleOf(way);
    float most = aimed ? room->Settings().ExtinguisherTurnSpeed * delta : 360;
    // The remainder takes the shorter way round: from 350 to 10 degrees it is +20, not -340, and
    // the angle may run past 360.
    angle += Clamp(std::remainder(wanted - angle, 360.0f), -most, most);
    object->SetLocalEulerAngles({0, 0, angle});
    aimed = true;
}

Vector3 ShipExtinguisherSpray::AimPosition() const { return object->Position() + Vector3(Direction(angle)) * 5; }

void ShipExtinguisherSpray::End() {
    constexpr float InTheAir = 0.7f;   // s
    SetEnabled(false);
    system->Stop();
    object->Get<SoundSource>()->Stop();
    Destroy(object, InTheAir);
}

void ShipExtinguisherSpray::LateUpdate() {
    constexpr float Step = 0.05f, Longest = 0.1f;
    if (!room || (elapsed += Time::Delta()) < Step) return;
    // After a long frame only 0.1 s of foam counts; the time above that is dropped.
    float delta = std::min(elapsed, Longest);
    elapsed = 0;
    ApplyFoam(delta);
}

void ShipExtinguisherSpray::ApplyFoam(float delta) {
    if (!room || !room->IsSimulating()) return;
    const ShipHazardSettings& settings = room->Settings();
    Vector3 here = object->Position();
    const Vector2 ahead = Direction(angle);
    float opening = std::tan(settings.FoamConeAngle * DegToRad);
    std::vector<Ref<ShipHazardView>> reached;   // first, since a fire that goes out leaves its room's list
    for (const Ref<RoomHazards>& one : RoomHazards::ActiveRooms()) {
        for (const auto& [cell, view] : one->Fires()) {
            if (!view || !view->CanInteractFrom(here)) continue;
            Vector2 way = (view->object->Position() - here).XY();
            float along = Dot(ahead, way), beside = std::fabs(ahead.x * way.y - ahead.y * way.x);
            // The cone's half width at that distance plus a margin: with 14 degrees and 0.6, a
            // fire 4 units ahead may lie about 1.6 to the side.
            if (along >= 0 && beside <= opening * along + settings.FoamWidth) reached.push_back(view);
        }
    }
    for (const Ref<ShipHazardView>& view : reached) view->HitByFoam(settings.FoamPower * delta);
}
