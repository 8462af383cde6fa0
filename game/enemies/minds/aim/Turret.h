#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Component.h"

class AIData;
class FeedbackPlayer;
class FireBullet;
class MyFunction;
class Vector3Var;

namespace Dzialko {

// The eye and the trigger of a turret: turns a barrel within an arc towards the captain, or towards the first of the
// targets that its AIData knows, and fires in bursts while it has one. (AIBehPathFinding::CzyWidzeTarget is a task.)
class CzyWidzeTarget : public Component {
public:
    bool UseOwnUpdate = false;        // looks by itself each frame; else whoever calls CheckCzyWidzeTarget does
    bool UsePlayerPoz = false;        // the captain, instead of the targets
    Ref<Vector3Var> PlayerPoz;
    float DystansDoWidzenia = 10;     // to him
    Ref<MyFunction> myFunction;
    Ref<AIData> AiDataSkr;
    Ref<::FireBullet> fireBullet;
    float FireRate = 0.1f;            // s before each shot
    int IleStrzlowWSeri = 10;         // shots in a burst
    float PrzrwaMiedzySeriami = 1;    // s after it
    Ref<Object> DzialkoDoObracania;   // the barrel
    float AngleSmothSpeed = 0.1f;     // s
    float MinAngle = -180, MaxAngle = 180;   // degrees against what holds the barrel
    Ref<FeedbackPlayer> febackNaFire;

    bool Strzelam = false;            // it has a target
    Vector2 LastPozPlayera;           // where that is

    void CheckCzyWidzeTarget();
    void FireBullet();                // one shot, if there is a target in the picture

    void OnEnable();
    void OnDisable() { StopRoutines(); }
    void Update();

private:
    Routine Bursts();
    float WithinArc(float angle) const;
    float AngleTempVelocity = 0;
};

}
