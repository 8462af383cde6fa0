/*
 * Small components that set an object's place or angle from another object or a given value.
 * AttractPoint is the one that keeps a motion going: Start has to run before Update, which uses
 * the follower and the home made there.
 */
#include "game/scenery/Followers.h"

#include "engine/object/Describe.h"
#include "engine/time/Time.h"

DESCRIBE(TargetSetToMyPozAndRot, Target)
DESCRIBE(AimToTarget, target, Offset)
DESCRIBE(AttractPoint, target, attractStartDistance, maxAttractDistance, frequency, damping, attractStrength)
DESCRIBE(ZmienKierunek, Kontener, KierunekB, ZmienKierunekF)
DESCRIBE(noRot, RotOffsetZ)

void TargetSetToMyPozAndRot::Update() { Target->SetPose(object->Position(), object->Rotation()); }

void AimToTarget::Update() {
    Vector3 angles = object->EulerAngles();
    // The up axis stands at 90 degrees, hence the subtraction: a target straight to the right has
    // angle 0 and gives a turn of -90.
    object->SetEulerAngles({angles.x, angles.y, AngleOf(target->Position() - object->Position()) + Offset - 90});
}

void AttractPoint::Start() {
    home = object->Position();
    follower.emplace(frequency, damping, attractStrength, home);
}

void AttractPoint::Update() {
    Vector3 position = object->Position();
    Vector2 now = position, wanted = target->Position();
    float distance = Distance(now, wanted);
    // Within the limit it jumps, without spring, to maxAttractDistance from home on the target's
    // side. The length test avoids dividing by zero.
    if (distance <= maxAttractDistance) {
        Vector2 way = wanted - home;
        float length = way.Length();
        Vector2 edge = home + (length > 1e-5f ? way * (maxAttractDistance / length) : Vector2());
        object->SetPosition({edge.x, edge.y, 0});
        follower.emplace(frequency, damping, attractStrength, edge);   // from here it swings home
        return;
    }
    // Aims maxAttractDistance short of the target: with a limit of 3 and the target 4 away, the
    // goal is 1 unit ahead.
    Vector2 goal = distance >= attractStartDistance ? home : wanted - (wanted - now) * (maxAttractDistance / distance);
    float seconds = Time::Delta();
    if (seconds <= 0) return;
    Vector2 next = follower->Update(seconds, goal, Vector2());
    object->SetPosition({next.x, next.y, position.z});
}

void ZmienKierunek::ZmienKierunekF(int Kierunek) {
    if (Kierunek != 1 && Kierunek != -1) return;
    KierunekB = Kierunek;
    Vector3 angles = Kontener->LocalEulerAngles();
    Kontener->SetLocalEulerAngles({angles.x, Kierunek < 0 ? 180.0f : 0.0f, angles.z});
}

void noRot::LateUpdate() { object->SetEulerAngles({0, 0, RotOffsetZ}); }
