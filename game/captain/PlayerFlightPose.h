#pragma once

#include "engine/math/Vector.h"
#include "engine/object/Ref.h"

class Bone;
class CharacterAnimationController;
class PlayerStateMenager;
class Skeleton;

// Bends the captain while he floats with free hands: he leans where he flies, looks a little ahead of that, and his legs
// swing after him. It lies over the animation, which it leaves as it is.
class PlayerFlightPose {
public:
    PlayerFlightPose(CharacterAnimationController& owner, Ref<PlayerStateMenager> playerState, Ref<Skeleton> renderer);
    ~PlayerFlightPose() { Disable(); }

    void Enable();
    void Disable();
    void Tick(Vector2 measuredVelocity, float minSpeed, float fullSpeed, float deltaTime);   // each frame
    bool IsActive() const;
    Vector2 Velocity() const { return velocity; }   // smoothed

private:
    struct BoneOffset {   // what was added to a bone in this frame
        Bone* bone = nullptr;
        float rotation = 0, stretch = 1;
        void Rotate(float value);
        void Stretch(float factor);
        void Remove();
    };
    void Reset();
    void CacheBones();
    void BeforeApply();
    void AfterLocalPose();
    void AfterWorldPose();

    CharacterAnimationController& owner;
    Ref<PlayerStateMenager> playerState;
    Ref<Skeleton> renderer;
    BoneOffset hips, head, torso, leftFoot, rightFoot;
    bool subscribed = false;
    bool sampled = false;                           // has a step behind it

    // Each with its smoothing state. Angles are degrees in the world, 90 is up.
    Vector2 velocity, velocityReference, previousPosition;
    float bodyAngle = 90, bodyAngleReference = 0, headAngle = 90, headAngleReference = 0;
    float weight = 0, weightReference = 0;
    float acceleration = 0, accelerationReference = 0;   // -1: brakes hard
    float turn = 0, turnReference = 0;              // how far he flies ahead of where he leans, -1 to 1
};
