/*
 * Tasks that work out an aiming angle, turn things to an angle and show where a weapon points. The
 * AimingAngle family smooths the angle to somebody, publishes it in AngleAimBone and turns the
 * enemy when he gets behind it; UpdAimBone and AimRigToAngle take an angle from a tree variable
 * and put it on an object. Most of these tasks keep answering Running, so the tree has to end
 * them. Smoothing speeds live in the tasks, so each one follows its own course.
 */
#include "engine/data/Log.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/render/LineRenderer.h"
#include "engine/time/Time.h"
#include "game/enemies/minds/Conventions.h"

// They point weapons; none of them fires. Figures look left, so their angles count from there: what aims at "AimBone" turns
// an object, and a BoneTurner on it turns the arm.

// --- The angle to somebody, and the turn when it gets behind the enemy

class AimingAngle : public TreeAction {
public:
    TreeValue<int> Kierunek = 1;
    Shared_Object Konterner, AimBone;
    TreeValue<float> AngleAimBone;            // degrees, the result
    float SpeedAim = 0.2f;                    // s

protected:
    struct Limits {
        float behindFrom, behindTo;           // the angle at which he is behind it
        float low, high;                      // and its own aim must have got out of these
    };
    // The limits themselves count as inside.
    static bool Outside(float angle, float low, float high) { return angle < low || angle > high; }
    TaskStatus Follow(float wanted) {
        AngleSmoth = SmoothDampAngle(AngleSmoth, wanted, VSmoth, SpeedAim, Time::Delta());
        AngleAimBone = AngleSmoth;
        return TaskStatus::Running;
    }
    // Variable and container change together, so that other tasks bound to the same variable agree
    // with what is seen.
    void Turn(int side) {
        Kierunek = side;
        Minds::TurnLocal(Konterner, side);
    }
    // Not reset here when the task starts again, so the aim goes on from where it was left.
    float AngleSmoth = 0, VSmoth = 0;
};

class AimAngleToPlayer : public AimingAngle {
public:
    Shared_Vector3Var PozPlayera;
    TaskStatus OnUpdate() override { return AimAt(PozPlayera->position, 250, {-90, 90, -80, 90}); }

protected:
    TaskStatus AimAt(Vector3 place, float farBehind, Limits other) {
        // Measured from him to the bone, so somebody straight to the left gives 0 and to the right
        // 180. Looking right mirrors this: 180 becomes 0, again straight ahead.
        float angle = Minds::AngleTo(place, AimBone->Position()), wanted = Kierunek == -1 ? angle : 180 - angle;
        if (Kierunek == -1) {
            // He must be behind and the smoothed aim must have followed him past its limits, so a
            // quick jump over the enemy doesn't turn it at once. For the captain, angles from 250
            // to 270 turn neither side, which keeps it from flipping when he is almost overhead.
            if (angle > 90 && angle < farBehind && Outside(AngleSmoth, -80, 90)) Turn(1);
        } else if (Outside(wanted, other.behindFrom, other.behindTo) && Outside(AngleSmoth, other.low, other.high)) {
            Turn(-1);
        }
        // The wanted angle still belongs to the side before a turn; the new side counts from the
        // next update.
        return Follow(wanted);
    }
};

class AimAngleToTarget : public AimAngleToPlayer {
public:
    Shared_Object Target;
    TaskStatus OnUpdate() override {
        // Tested before anything is aimed, so the last angle stays when the target is gone.
        if (!Target.Get() || !Target->Active()) return TaskStatus::Failure;
        return AimAt(Target->Position(), 260, {-90, 100, -90, 100});
    }
};

// For those who follow paths.
class AimAngleToPlayerPoz : public AimAngleToPlayer {
public:
    Shared_Vector3Var PlayerPoz;
    // Reads PlayerPoz and not the inherited PozPlayera.
    TaskStatus OnUpdate() override { return AimAt(PlayerPoz->position, 260, {-90, 100, -90, 100}); }
};

// For figures that are drawn to look right.
class AimAngleToPlayer1Kier2 : public AimingAngle {
public:
    Shared_Vector3Var PozPlayera;
    TaskStatus OnUpdate() override {
        // Measured from the bone to him, the other way round than above: to the right is 0. If he
        // is at 150 and the aim has passed 110, it turns left and then wants 30.
        float angle = Minds::AngleTo(AimBone->Position(), PozPlayera->position), wanted = Kierunek == 1 ? angle : 180 - angle;
        if (Kierunek == 1) {
            if (angle > 0 && angle < 250 && Outside(AngleSmoth, -90, 110)) Turn(-1);
        } else if (std::fabs(wanted) > 90 && std::fabs(wanted) < 180 && Outside(AngleSmoth, -120, 90)) {
            Turn(1);
        }
        return Follow(wanted);
    }
};

// --- Turning things to an angle

class AimRigToAngle : public TreeAction {
public:
    Shared_Object ObiektToRot;
    TreeValue<float> AimToAngle;
    float SpeedAim = 0.2f;
    TaskStatus OnUpdate() override {
        Vector3 angles = ObiektToRot->LocalEulerAngles();
        // Starts from the object's present angle each time, so turns made by others are taken into
        // account; BoneAiming keeps an angle of its own instead.
        ObiektToRot->SetLocalEulerAngles({angles.x, angles.y, SmoothDampAngle(angles.z, AimToAngle, speed, SpeedAim, Time::Delta())});
        return TaskStatus::Running;
    }

private:
    float speed = 0;
};

class BoneAiming : public TreeAction {
public:
    Shared_Object AimBone;
    // Takes over the bone's present angle at rest, so the movement begins without a jump.
    void OnStart() override {
        AngleSmoth = AimBone->LocalEulerAngles().z;
        speed = 0;
    }

protected:
    void Follow(float wanted, float seconds, float fastest = Infinity) {
        AngleSmoth = SmoothDampAngle(AngleSmoth, wanted, speed, seconds, Time::Delta(), fastest);
        Vector3 angles = AimBone->LocalEulerAngles();
        AimBone->SetLocalEulerAngles({angles.x, angles.y, AngleSmoth});
    }
    float AngleSmoth = 0, speed = 0;
};

class myAimSetTo : public BoneAiming {
public:
    float Speed = 0.1f, SetTo = 0;            // s, degrees
    TaskStatus OnUpdate() override {
        Follow(SetTo, Speed);
        return TaskStatus::Running;
    }
};

class UpdAimBone : public BoneAiming {
public:
    TreeValue<float> AngleAimBone;
    float SpeedAim = 0.2f;
    TaskStatus OnUpdate() override {
        constexpr float Fastest = 1000;       // degrees/s
        // An angle that isn't finite is skipped, since it would stay in AngleSmoth and spoil all
        // later updates. At the top speed half a turn takes at least 0.18 s.
        if (std::isfinite(AngleAimBone.Get())) Follow(AngleAimBone, SpeedAim, Fastest);
        return TaskStatus::Running;
    }
};

class myAim : public TreeAction {
public:
    TreeValue<int> Kierunek = 1;
    Shared_Object AimBone;
    Shared_Vector3Var PozPlayera;
    float SpeedObracanie = 4;
    TaskStatus OnUpdate() override {
        float angle = AngleOf((PozPlayera->position - AimBone->Position()).XY());
        // To the left, 150 degrees becomes a z of -30. To the right the bone is turned half round
        // about y, so z runs the other way: 30 becomes 330.
        Quaternion wanted = Quaternion::Euler(Kierunek == -1 ? Vector3(0, 0, angle - 180) : Vector3(0, 180, 360 - angle));
        // Covers a share of what remains: at speed 4 and 0.02 s it is 8 percent, so it slows down
        // towards the end.
        AimBone->SetRotation(Slerp(AimBone->Rotation(), wanted, SpeedObracanie * Time::Delta()));
        return TaskStatus::Running;
    }
};

// --- What it shows

// Thin lines ahead of a shot, with a light where they end on somebody.
class GunLaser : public TreeAction {
public:
    Shared_Objects ObjeltZLineREnder;         // where they start; they go along their x axes
    float JakDalekoWidzi = 30;
    Shared_LayerMask CoWidzi, LayerWrog;
    Shared_Object PointLight;                 // may be none

    void OnStart() override { Show(true); }
    void OnEnd() override {
        Show(false);
        if (PointLight.Get()) PointLight->SetActive(false);
    }
    TaskStatus OnUpdate() override {
        for (const Ref<Object>& origin : ObjeltZLineREnder.Get()) {
            if (!origin) continue;
            RayHit hit = Minds::Look(*origin, JakDalekoWidzi, CoWidzi);
            Vector3 end = hit ? Vector3(hit.point) : origin->Position() + origin->Right() * JakDalekoWidzi;
            if (PointLight.Get()) {
                // The light is shared by all the origins, so the last one in the list decides
                // where it stands and whether it shines. The collider is read only after a hit.
                PointLight->SetActive(hit && LayerWrog.Get().Has(hit.collider->object->layer));
                PointLight->SetPosition(end);
            }
            if (Ref<LineRenderer> line = origin->Get<LineRenderer>()) line->points = {origin->Position(), end};
        }
        return TaskStatus::Running;
    }

private:
    void Show(bool on) {
        for (const Ref<Object>& origin : ObjeltZLineREnder.Get()) {
            if (Ref<LineRenderer> line = origin ? origin->Get<LineRenderer>() : nullptr) line->SetEnabled(on);
        }
    }
};

// A point behind the captain, for a dash through him.
class PozAtakDirPlayer : public TreeAction {
public:
    Shared_Vector3Var PozPlayer;
    TreeValue<Vector3> PozAtaku;
    float Dystans = 10;
    // Fixed once at the start, so it doesn't follow him. From 0, with him at 4 and a distance of
    // 10, the point is at 10, which is 6 beyond him; if he is farther than 10 it falls short of
    // him.
    void OnStart() override { PozAtaku = Position() + Minds::Towards(Position(), PozPlayer->position) * Dystans; }
};

DESCRIBE_FROM(AimingAngle, TreeTask, Kierunek, Konterner, AimBone, AngleAimBone, SpeedAim)
DESCRIBE_FROM(AimAngleToPlayer, AimingAngle, PozPlayera)
DESCRIBE_FROM(AimAngleToTarget, AimingAngle, Target)
DESCRIBE_FROM(AimAngleToPlayerPoz, AimAngleToPlayer, PlayerPoz)
DESCRIBE_FROM(AimAngleToPlayer1Kier2, AimingAngle, PozPlayera)
DESCRIBE_FROM(AimRigToAngle, TreeTask, ObiektToRot, AimToAngle, SpeedAim)
DESCRIBE_FROM(BoneAiming, TreeTask, AimBone)
DESCRIBE_FROM(myAimSetTo, BoneAiming, Speed, SetTo)
DESCRIBE_FROM(UpdAimBone, BoneAiming, AngleAimBone, SpeedAim)
DESCRIBE_FROM(myAim, TreeTask, Kierunek, AimBone, PozPlayera, SpeedObracanie)
DESCRIBE_FROM(GunLaser, TreeTask, ObjeltZLineREnder, JakDalekoWidzi, CoWidzi, LayerWrog, PointLight)
DESCRIBE_FROM(PozAtakDirPlayer, TreeTask, PozPlayer, PozAtaku, Dystans)
