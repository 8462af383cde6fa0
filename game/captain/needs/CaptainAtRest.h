#pragma once

#include <cstdint>

#include "engine/math/Vector.h"
#include "engine/object/Object.h"
#include "engine/render/SortingLayer.h"

class Animator;
class Body;
class CharacterAnimationController;
class CzyWylaczycGrawitacje;
class PlayerStateMenager;
class SkeletonRenderer;
class ToCoNiose;
class UfoControll;

// The captain's body for his needs: whether he is free to follow them, how he gets to a place, and how he stays there while
// nothing else moves or turns him.
class CaptainAtRest {
public:
    Ref<PlayerStateMenager> playerState;
    Ref<UfoControll> movement;
    Ref<CharacterAnimationController> animation;
    Ref<ToCoNiose> carried;
    Ref<Animator> animator;

    void Find(const Ref<Object>& captain);
    bool IsOnShip() const;
    bool AtLeisure() const;                          // aboard, nothing happens, and the player could steer him
    bool Steered();                                  // the player steers, or did for a moment since the last frame; once a frame
    void ForgetSteering();

    // The nearest one wins: true, and `nearest` shrinks to its distance, when he sees it from there.
    bool Reaches(const Ref<Object>& place, float& nearest) const;
    float DistanceTo(const Ref<Object>& place) const;

    bool Hold();                                     // he stays where he is; false: the player steers
    void HoldAt(const Ref<Object>& place, int facing, SortingLayer layer, int order);   // after Hold
    void StayAt(const Ref<Object>& place);           // in each physics step
    void Release();                                  // all is as it was before Hold
    const char* IdlePose() const;                    // he stands, hovers, or sits in the pilot's seat
    void ShowIdle();

private:
    Ref<Object> captain;
    Ref<CzyWylaczycGrawitacje> gravity;
    Ref<Body> body;
    Ref<SkeletonRenderer> renderer;
    bool held = false, hadManualInput = false;
    uint32_t observedInputVersion = 0;
    struct Before {
        bool stop = false, updateDirection = true, stopGravityTests = false, freezeX = false, freezeY = false, freezeRotation = true, gunHidden = false;
        float gravityScale = 1;
        SortingLayer layer;
        int order = 0;
    } before;
};
