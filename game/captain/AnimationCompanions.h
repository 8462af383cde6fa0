#pragma once

#include <array>
#include <utility>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "engine/physics/Layers.h"

class AudioEvent_;
class Body;
class Bone;
class CharacterAnimationController;
class Skeleton;
class UfoControll;
struct Gesture;

// Steps, landings and strokes, called by the animator's clips. Metal floors sound different.
class SoundFromCharacterAnimation : public Component {
public:
    enum class RodzajMaterialu : int { None = 0, Metal = 1 };
    Ref<AudioEvent_> AudioWhip, FootA, LandFoot, FootAMetal, LandFootMetal, KilofSoundA;
    LayerMask MaskaZiemi;                // floors
    RodzajMaterialu PoCzymChodze = RodzajMaterialu::None;

    void Fut() { Play(PoCzymChodze == RodzajMaterialu::Metal ? FootAMetal : FootA); }
    void Land() { Play(PoCzymChodze == RodzajMaterialu::Metal ? LandFootMetal : LandFoot); }
    void WhipSound() { Play(AudioWhip); }
    void KilofSound() { Play(KilofSoundA); }

    void OnEnable() { CallLater("SprawdzPodloge", 0.1f, 0.2f); }
    void OnDisable() { CancelCalls(); }
    void SprawdzPodloge();

private:
    void Play(const Ref<AudioEvent_>& sound);
};

// A swipe makes the hero walk on, unless the finger rests before it lifts. A tap stops him, and so does whatever holds him.
// Only where drags steer him.
class Walk : public Component {
public:
    Ref<::UfoControll> UfoControll;
    float SeedWalk = 10;                 // no push from this speed on
    bool WylaczChodzenie = false;
    bool StrtWalk = false;               // he walks

    void SetKierunek(int Kier) { Kierunek = Kier; }
    void IsGroudedCheck(bool isGrund);

    void OnCreate();
    void OnEnable();
    void PhysicsStep();
    void OnDisable();

private:
    void OnSwipe(const Gesture& gesture);
    void OnTouchUp(const Gesture& gesture);
    bool SwipesSteer() const;

    Ref<Body> _rigidbody2D;
    int Kierunek = 1;
    bool IsGrounded = false, BylSwipe = false;
    float held = 0;                      // s for which he has been getting nowhere
};

// Hangs behind what it follows.
class WeaponFollow : public Component {
public:
    Ref<Object> target;
    float smoothTime = 0.3f;             // s
    void LateUpdate();

private:
    Vector3 velocity;
};

// Gives a figure that hovers a bearing of its own, so that no two of a crew hang in the air alike. It sits beside the Skeleton
// and lies over the animation.
class OwnBearing : public Component {
public:
    Ref<CharacterAnimationController> walker;
    float tilt = 13, swing = 24;          // degrees, at most: of the body, of legs and free arm

    void OnCreate();
    void OnEnable();
    void OnDisable();

private:
    void Bend(Skeleton& figure);
    void Straighten(Skeleton& figure);
    void Forget(Skeleton&) { count = 0; }   // its bones are new
    void Turn(Skeleton& figure, const char* bone, float degrees);
    std::array<std::pair<Bone*, float>, 5> turned;   // in this frame
    size_t count = 0;
    float weight = 0;                    // 0: he stands
    float own = 0;                       // radians, where he is in his swing
};

// Shows an object while the character is fast.
class WlaczGdyJestWRuchu : public Component {
public:
    Ref<CharacterAnimationController> characterAnimationController;
    float MaxPredkosc = 3;
    Ref<Object> WylaczGdyPrzekraczaPredkosc;
    void Update();
};
