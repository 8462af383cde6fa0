/*
 * Swings a hanging object when the player passes through an area below it. DetectPass compares the
 * player's place with that of the last frame and calls Push on entry; Swing then moves the angle
 * on and writes the rotation. Angle and velocity are the state they share.
 */
#include "game/scenery/hanging/KitchenHangingSway.h"

#include <algorithm>
#include <cmath>

#include "engine/object/Describe.h"
#include "engine/time/Time.h"
#include "game/common/MyFunction.h"
#include "game/effects/EfektRozw.h"

DESCRIBE(KitchenHangingSway, playerRegistry, passEffect, maxAngle, passAngle, frequency, damping, passAreaCenter, passAreaSize, cooldown)

void KitchenHangingSway::OnCreate() {
    restRotation = object->LocalRotation();
    anchorPosition = object->LocalPosition();
}

void KitchenHangingSway::OnDisable() {
    object->SetLocalRotation(restRotation);
    trackedPlayer = nullptr;
    velocity = angle = 0;
    nextPassTime = 0;
    hasPreviousPosition = wasInside = false;
}

void KitchenHangingSway::Update() {
    if (Time::Delta() <= 0) return;
    DetectPass();
    Swing(Time::Delta());
}

void KitchenHangingSway::DetectPass() {
    Ref<Object> player = playerRegistry ? playerRegistry->Player : nullptr;
    if (!player || !player->Active()) {
        trackedPlayer = nullptr;
        hasPreviousPosition = wasInside = false;
        return;
    }
    Ref<Object> parent = object->Parent();
    // Measured in the parent's space, like anchorPosition, so the object's own swing does not move
    // the area.
    Vector2 now = (parent ? parent->PointToLocal(player->Position()) : player->Position()) - anchorPosition;
    if (trackedPlayer != player || !hasPreviousPosition) {
        trackedPlayer = player;
        hasPreviousPosition = true;
        wasInside = false;
        previousPosition = now;
        // A first sighting only gives a starting point; there is no movement to judge yet.
        return;
    }
    Vector2 half = passAreaSize / 2, way = now - previousPosition, from = previousPosition - passAreaCenter, to = now - passAreaCenter;
    float moved = Dot(way, way);
    bool inside = std::fabs(to.x) <= half.x && std::fabs(to.y) <= half.y;
    bool crossed = false;
    if (to.x * from.x < 0) {
        // Finds where the path meets the area's middle line, so a fast runner who jumps over the
        // area in one frame still counts. From x -1 to 3 that is a quarter of the way.
        float middle = Clamp01(-from.x / (to.x - from.x));
        crossed = std::fabs(from.y + (to.y - from.y) * middle) <= half.y;
    }
    // Farther than 8 units in one frame is no walk.
    if (moved <= 64 && moved > 0.000001f && !wasInside && (inside || crossed) && Time::Now() >= nextPassTime) {
        Push(way.x > 0.001f ? -1.0f : way.x < -0.001f ? 1.0f : to.x >= 0 ? 1.0f : -1.0f);
    }
    // A player first seen standing inside is not marked yet, so his first step still pushes.
    wasInside = inside && (moved > 0.000001f || wasInside);
    previousPosition = now;
}

void KitchenHangingSway::Push(float direction) {
    float beat = 2 * Pi * frequency;
    // Angle times beat is the speed that swings that far without damping: 16 degrees at 0.85 a
    // second add about 85 degrees/s.
    velocity += direction * std::min(passAngle, maxAngle) * beat;
    float swing = std::hypot(angle, (velocity + damping * angle) / beat), most = Clamp(maxAngle, 0, 30);
    if (swing > most) {
        // Both shrink by the same factor, which lowers the swing but keeps its point in the beat.
        angle *= most / swing;
        velocity *= most / swing;
    }
    nextPassTime = Time::Now() + cooldown;
    if (passEffect) passEffect->RozwalTo(object->Position());
}

void KitchenHangingSway::Swing(float seconds) {
    // The exact solution of a damped swing, so long and short frames lead to the same motion. The
    // frequency must not be 0, as beat is a divisor.
    float beat = 2 * Pi * frequency, decay = std::exp(-damping * seconds), cosine = std::cos(beat * seconds), sine = std::sin(beat * seconds);
    float next = decay * (angle * cosine + (velocity + damping * angle) / beat * sine);
    velocity = decay * (velocity * cosine - ((damping * damping + beat * beat) * angle + damping * velocity) / beat * sine);
    angle = next;
    if (std::fabs(angle) < 0.01f && std::fabs(velocity) < 0.01f) angle = velocity = 0;
    float most = std::min(maxAngle, 30.0f);
    angle = Clamp(angle, -most, most);
    object->SetLocalRotation(restRotation * Quaternion::AroundZ(angle));
}
