#pragma once

#include <string>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "engine/physics/Layers.h"

class AudioEvent_;
class Body;
class DamageTypeEfectManager;
struct DamageInfo;
class Skeleton;

// The mind of the small ones: wasps sting, bugs bite, cactuses shoot. Each strolls about its place until it sees the
// captain, comes near, draws back so that he is warned, and strikes. A hit makes it start over.
class SmallFoe : public Component {
public:
    Ref<Skeleton> look;                    // drawn to look right; clips "Rest", "Move", "WindUp", "Strike"
    LayerMask walls = LayerMask(0);
    bool flies = false;
    float speed = 2.4f;                    // world units a second
    float sight = 11, reach = 1.5f;        // world units; it strikes from there
    float stroll = 3;                      // so far from its place while it sees nobody
    float windUp = 0.45f, rest = 0.9f;     // s before and after a strike
    int damage = 2;
    float push = 5;
    Ref<AudioEvent_> strikeSound;

    // Who shoots
    Ref<Object> projectile;                // none: it strikes by itself
    float projectileSpeed = 9;
    std::string arm = "arm_near", gun = "gun";   // bones: the arm turns to where it aims
    float barrel = 1.2f;                   // length of the gun

    void Stagger(DamageInfo& hit);         // it was hit
    void Hunt();                           // it knows where the captain is, however far

    void OnEnable();
    void OnDisable();
    void PhysicsStep();

private:
    enum class Does { Strolls, Comes, WindsUp, Strikes, Rests };
    void Begin(Does next, const char* clip);
    void Stroll();
    void Come(Vector2 way);
    void WindUp(Vector2 way);
    void Strike(Vector2 way);
    void Shoot();
    void Go(Vector2 velocity);             // as fast as it can get there
    bool CanWalk(float side, float deepest = 2) const;   // no wall ahead, and ground no deeper than that
    Vector2 Apart() const;                 // from the others who crowd it, 0 to about 1
    void Face(float x);
    void TurnArm(Skeleton& skeleton);
    bool Sees(Vector2 way) const;

    Does now = Does::Strolls;
    float since = 0;                       // s in this state
    int side = 1;
    Vector2 home, aim{1, 0};
    float armAngle = 0;                    // degrees, as drawn
    Ref<Body> body;
    Ref<DamageTypeEfectManager> states;
};
