#include "game/combat/damage/ZwlokiAnim.h"

#include "engine/animation/Animator.h"
#include "engine/animation/Skeleton.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/time/Time.h"
#include "game/effects/MySetColor.h"
#include "game/sound/AudioEvent_.h"

DESCRIBE(ZwlokiAnim, SoundHitGr, Kont, rb, Anim, AnimToStart, AnimHitGround, SkelAnim, MySetKolorSkr, GroundLayer, MyKol, RayDyst)

void ZwlokiAnim::ChangeSkin(const std::string& skin) {
    if (SkelAnim && !skin.empty()) SkelAnim->SetSkin(skin);
}

void ZwlokiAnim::OnEnable() {
    Ground = false;
    StartRoutine(Fall());
}

bool ZwlokiAnim::OverGround() const {
    Vector2 here = object->Position(), half = MyKol->GetBounds().extents;
    for (Vector2 from : {here - Vector2(half.x, 0), here + Vector2(half.x, 0), here - Vector2(0, half.y)}) {
        if (Physics::Ray(from, {0, -1}, RayDyst, GroundLayer)) return true;
    }
    return false;
}

Routine ZwlokiAnim::Fall() {
    Anim->Play(AnimToStart);
    Anim->SetBool("Death", true);
    JakDlugoNaZiemi = 0;
    constexpr float LiesStill = 6;   // s
    while (JakDlugoNaZiemi <= LiesStill) {
        co_await NextFrame();
        bool lands = OverGround();
        JakDlugoNaZiemi = lands ? JakDlugoNaZiemi + Time::Delta() : 0;
        if (lands == Ground) continue;
        Ground = lands;
        const std::string& pose = lands ? AnimHitGround.at(static_cast<size_t>(Random::Range(0, static_cast<int>(AnimHitGround.size())))) : AnimToStart;
        Anim->CrossFadeSeconds(pose, 0.03f);
        if (lands && SoundHitGr) SoundHitGr->PlayInPoz(object->Position(), 1, 1);
    }
}
