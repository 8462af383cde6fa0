/*
 * Lets a chain of objects trail behind its head. On enabling, the segments are hung under a pool
 * object or none, so they don't ride along with their owner, and Update then draws each towards a
 * point beside the one before it. The smoothing time SmothTemp is shared by the whole chain.
 * OnDisable has to hide the segments one by one, as they don't hang under the owner.
 */
#include "game/scenery/hanging/Ogon.h"

#include <algorithm>

#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "engine/time/Time.h"

DESCRIBE_ENUM(Ogon::Direction, Right, Up, Down, Left)
DESCRIBE(Ogon, segmentsPoses, targetDir, selectedDirection, targetDist, SmothSpeed, maxDistance, smoothSpeedDecreaseRate, RotateToTarget, OffsetRotationZ,
         ResetOnEnable)

void Ogon::Start() {
    segmentV.assign(segmentsPoses.size(), {});
    SmothTemp = SmothSpeed;
}

// One that was shot off leaves the others joined.
static void ForgetLost(std::vector<Ref<Object>>& segments) {
    std::erase_if(segments, [](const Ref<Object>& one) { return !one; });
}

void Ogon::OnEnable() {
    ForgetLost(segmentsPoses);
    Pool* pool = Pools::Find("P");
    for (size_t i = 1; i < segmentsPoses.size(); ++i) {
        segmentsPoses[i]->SetParent(pool ? pool->Self() : nullptr);
        segmentsPoses[i]->SetActive(true);
    }
    // Front to back, each takes the place its forerunner has just got, so all end up in the head.
    for (size_t i = 1; ResetOnEnable && i < segmentsPoses.size(); ++i) segmentsPoses[i]->SetPosition(segmentsPoses[i - 1]->Position());
}

void Ogon::OnDisable() {
    for (size_t i = 1; i < segmentsPoses.size(); ++i) {
        if (segmentsPoses[i]) segmentsPoses[i]->SetActive(false);
    }
}

void Ogon::Update() {
    ForgetLost(segmentsPoses);
    if (!targetDir || segmentsPoses.empty()) return;
    // Segments from AddSegment come in with no speed.
    segmentV.resize(segmentsPoses.size());
    Vector3 axis = targetDir->Right();
    switch (selectedDirection) {
        case Direction::Right: axis = object->Right(); break;
        case Direction::Up: axis = object->Up(); break;
        case Direction::Down: axis = -object->Up(); break;
        case Direction::Left: axis = -object->Right(); break;
    }
    if (segmentsPoses[0]->WorldScale().x > 0) axis = -axis;
    float seconds = Time::Delta();
    for (size_t i = 0; i + 1 < segmentsPoses.size(); ++i) {
        Object &before = *segmentsPoses[i], &segment = *segmentsPoses[i + 1];
        float change = smoothSpeedDecreaseRate * seconds;
        // Each stretched pair takes its part: with a rate of 0.1 and a frame of 0.02 s, four such
        // pairs lower SmothTemp by 0.008. A shorter time makes the whole tail catch up faster.
        if (Distance(before.Position(), segment.Position()) > maxDistance) SmothTemp = Clamp(SmothTemp - change, 0.01f, 1);
        else if (SmothTemp < SmothSpeed) SmothTemp = std::max(SmothTemp + change, 0.01f);
        segment.SetPosition(SmoothDamp(segment.Position(), before.Position() + axis * targetDist, segmentV[i + 1], SmothTemp, seconds));
        if (RotateToTarget) segment.SetAngle(AngleOf(segment.Position() - before.Position()) - 90 + OffsetRotationZ);
    }
}
