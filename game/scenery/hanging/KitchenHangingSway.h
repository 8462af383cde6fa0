#pragma once

#include "engine/math/Matrix.h"
#include "engine/math/Vector.h"
#include "engine/object/Component.h"

class EfektRozw;
class MyFunction;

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
