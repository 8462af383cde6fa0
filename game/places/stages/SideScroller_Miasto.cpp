/*
 * Sets up a horizontal flight and keeps it going. The stage copies the lander, and the captain if
 * there is a prefab of him, to its own position, then hands the lander's body to the manager
 * through RigSamolotu. From then on the manager's physics step drives two bodies: the one the view
 * follows and the lander's.
 */
#include "game/places/stages/SideScroller_Miasto.h"

#include <algorithm>

#include "engine/animation/Tween.h"
#include "engine/camera/CameraRig.h"
#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "game/captain/lander/Statek.h"
#include "game/captain/lander/StatekSteering.h"
#include "game/common/MyFunction.h"

DESCRIBE_FROM(SideScroller_Miasto, Generowanie_Miejsca, MyFunctionSkr, SideScrollerManagerSkr)
DESCRIBE(SideScrollerManager, MyFunctionSkr, Speed, Rig)

void SideScroller_Miasto::StartGenerowanieMiejsca(int, int) {
    CameraStartPozystion = PlayerSpamPoz = object->Position();
    ZespamowanyStatek = MyFunctionSkr->StatekPlayer = Copy(MyFunctionSkr->StatekPrefab, PlayerSpamPoz);
    if (Ref<UseTargetJointToMove> steering = ZespamowanyStatek->Get<UseTargetJointToMove>()) {
        steering->IsTouchIsWylaczamSterowanie.Add(SideScrollerManagerSkr, &SideScrollerManager::isTouchingIsWylaczamSterowanie);
    }
    SideScrollerManagerSkr->RigSamolotu = ZespamowanyStatek->Get<Body>();
    SideScrollerManagerSkr->RigSamolotu->gravityScale = 0;   // there is no ground to land on
    if (MyFunctionSkr->PlayerPrefab) {   // he sits in it
        ZespamowanyPlayer = MyFunctionSkr->Player = Copy(MyFunctionSkr->PlayerPrefab, PlayerSpamPoz);
        Ref<Statek> lander = ZespamowanyStatek->Get<Statek>();
        lander->NieDodawajDoKamery = lander->NiePokazujBtnWysiadaniaiWsiadania = true;
        lander->AnimujNogiGdyZblizamSieDoZiemi = false;
        lander->SchowajNogiImidiatly();
        lander->WsiadlDoStatku(false);
    }
    Ref<CameraRig> rig = MyFunctionSkr->CameraRig();
    if (rig) Tweens::To(rig, rig->offsetX, 0.5f, 1);
}

void SideScroller_Miasto::UsuwanieMiejsca() {
    Destroy(ZespamowanyStatek);
    Destroy(ZespamowanyPlayer);
}

void SideScrollerManager::OnEnable() {
    if (Ref<CameraRig> rig = MyFunctionSkr->CameraRig()) rig->AddTarget(Rig->object);
}

void SideScrollerManager::PhysicsStep() {
    constexpr float Step = 1;
    // Vertical speed is set to 0 as well, so the followed body stays level while the lander may
    // climb or sink.
    if (Rig) Rig->SetVelocity({Speed, 0});
    if (!RigSamolotu) return;
    Vector2 now = RigSamolotu->Velocity();
    // Brings the lander back to Speed by at most 1 a step, without passing it: with Speed 6, 3.5
    // becomes 4.5, 5.5, then 6, and 8 becomes 7, then 6.
    now.x = now.x < Speed ? std::min(now.x + Step, Speed) : std::max(now.x - Step, Speed);
    RigSamolotu->SetVelocity(now);
}
