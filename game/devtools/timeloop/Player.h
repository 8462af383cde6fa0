#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "engine/object/Event.h"

class AnimSkrypt;
class Animator;
class Body;
class HingeJoint;
class Skeleton;
class Vector3Var;

namespace PlayerSkrypt {

class PlayerPhysics;

// The hero of an older prototype, seen from the side: where he faces and walks, and his jump. PlayerPhysics knows what he
// touches, Sterowanie steers him by finger.
class Player : public Component {
public:
    Ref<Vector3Var> PlayerPoz;         // follows him; clones have none
    Ref<AnimSkrypt> AnimSkryptSkr;
    Ref<PlayerPhysics> PlayerPhysicsSkr;
    Ref<Body> Rig;
    Ref<Skeleton> SkelAnim;
    float SpeedWalk = 6;               // above 0 he turns back at walls
    int KierunekWalk = 0;              // -1 to the left, 1 to the right, 0: he stands
    bool bylSkok = false;              // he has only just jumped
    bool BlokujSterowanie = false;     // fingers don't steer him
    bool BedeChwytSufit = false;       // he will grab the ceiling that he touches
    Event<Vector3> JestSkokD;          // each jump, with its speed

    int Kierunek() const { return KierunekT; }   // where he faces: -1 or 1
    void SetKierunek(int value);
    void WalkStop();
    void SkokF(Vector2 Vel);
    Animator& Anim() const;

    // --- On a rope. Whoever hangs him there fills these in.
    bool NaLinie = false, bylNaLinie = false;    // he hangs; he has only just let go
    Ref<HingeJoint> HingJointT;
    Ref<Body> UchwytRig;                         // the handle
    void Odczepienie();

    void Start() { SetKierunek(KierunekT); }
    void Update();

private:
    Routine PoSkoku();
    Routine PoLinie();

    int KierunekT = 1;
    int skoki = 0;                               // so that an earlier jump doesn't end a later one
};

}
