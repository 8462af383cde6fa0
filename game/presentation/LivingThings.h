#pragma once

#include <string>
#include <vector>

#include "engine/math/Matrix.h"
#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "engine/object/Describe.h"

class Animator;
class EfektRozw;
class MyFunction;
class Skeleton;
class SpriteRenderer;
class Typewriter;

// A tail whose segments trail behind its head.
class Ogon : public Component {
public:
    enum class Direction { Right = 0, Up = 1, Down = 2, Left = 3 };

    std::vector<Ref<Object>> segmentsPoses;      // the head, moved by its owner, then the segments
    Ref<Object> targetDir;                       // without it nothing moves
    Direction selectedDirection = Direction::Right;
    float targetDist = 0.06f;                    // between two segments
    float SmothSpeed = 0.5f;                     // s that they lag behind at rest
    float maxDistance = 0.5f;                    // from here on they hurry
    float smoothSpeedDecreaseRate = 0.1f;        // 1/s
    bool RotateToTarget = false;
    float OffsetRotationZ = 0;                   // degrees
    bool ResetOnEnable = false;                  // begins rolled up in its head

    void AddSegment(Ref<Object> segment) { segmentsPoses.push_back(segment); }

    void Start();
    void OnEnable();
    void OnDisable();
    void Update();

private:
    std::vector<Vector3> segmentV;
    float SmothTemp = 0.5f;
};

// Breaks a figure's idling with other movements now and then.
class SkeletalAnimationController : public Component {
public:
    Ref<Skeleton> skeleton;
    std::string defaultAnimation = "Idle";
    std::vector<std::string> randomAnimations;
    Vector2 randomStartDelayRange{1, 5};         // s, from and to
    float randomAnimationDuration = 3, timeBetweenRandomAnimations = 5;   // s
    void Start();

private:
    Routine Idle();
};

// Something that hangs from the ceiling and swings when the captain runs past under it.
class KitchenHangingSway : public Component {
public:
    static constexpr bool OnlyOne = true;
    Ref<MyFunction> playerRegistry;              // has the captain
    Ref<EfektRozw> passEffect;                   // at every push
    float maxAngle = 30, passAngle = 16;         // degrees; what one push adds
    float frequency = 0.85f, damping = 1.15f;    // 1/s
    Vector2 passAreaCenter{0, -1}, passAreaSize{1.5f, 6};   // from where it hangs
    float cooldown = 0.65f;                      // s between pushes

    void OnCreate();
    void OnDisable();
    void Update();

private:
    void DetectPass();
    void Push(float direction);
    void Swing(float seconds);
    Quaternion restRotation;
    Vector3 anchorPosition;
    Ref<Object> trackedPlayer;
    Vector2 previousPosition;
    bool hasPreviousPosition = false, wasInside = false;
    float angle = 0, velocity = 0;               // degrees, degrees/s
    double nextPassTime = 0;
};

// Lays its active sprites out in one centred row.
class SpriteGridArranger : public Component {
public:
    std::vector<Ref<SpriteRenderer>> sprites;
    float spacing = 1;
    void ArrangeSprites();
    void Start() { ArrangeSprites(); }
};

// Types its text anew whenever it is switched on.
class OnEnableTextAppearance : public Component {
public:
    Ref<Typewriter> textToAppear;
    void OnEnable();
};

class SetAnimationOnEnable : public Component {
public:
    Ref<Animator> Anim;
    std::string NameAnimation;
    int LayerAnimation = 0;
    void OnEnable();
};

// Shows or hides one attachment of a figure.
class SkeletalAttachmentController : public Component {
public:
    Ref<Skeleton> skeleton;
    std::string slotName, attachmentName;
    void EnableAttachment() { Show(attachmentName); }
    void DisableAttachment() { Show(""); }

private:
    void Show(const std::string& attachment);
};

// Two objects that take turns.
class WlaczWylaczAnim : public Component {
public:
    Ref<Object> objectA, objectB;
    float switchInterval = 2;                    // s
    void Toggle();
    void OnEnable();
    void OnDisable() { CancelCalls("Toggle"); }
};
