#pragma once

#include <string>
#include <vector>

#include "engine/object/Component.h"
#include "engine/physics/Layers.h"

class Animator;
class AudioEvent_;
class Body;
class Collider;
class MySetColor;
class Skeleton;

// A corpse: it tumbles through the air and comes to lie on the ground.
class ZwlokiAnim : public Component {
public:
    Ref<AudioEvent_> SoundHitGr;
    Ref<Object> Kont;                                  // turned as the dead one was
    Ref<Body> rb;
    Ref<Animator> Anim;
    std::string AnimToStart = "FlyRot";
    std::vector<std::string> AnimHitGround{"HitGround"};   // one of them, when it lands
    Ref<Skeleton> SkelAnim;
    Ref<MySetColor> MySetKolorSkr;
    LayerMask GroundLayer = LayerMask(0);
    Ref<Collider> MyKol;
    float RayDyst = 2;                                 // how far below it the ground counts, world units
    bool Ground = false;
    float JakDlugoNaZiemi = 0;                         // s without a break

    void ChangeSkin(const std::string& skin);
    void OnEnable();

private:
    Routine Fall();
    bool OverGround() const;
};
