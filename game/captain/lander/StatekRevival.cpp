// The captain who died comes to life again aboard his ship.
#include <utility>

#include "engine/animation/Animator.h"
#include "engine/camera/CameraRig.h"
#include "engine/object/Pool.h"
#include "engine/physics/Body.h"
#include "game/captain/Player_Data.h"
#include "game/captain/lander/Statek.h"
#include "game/combat/damage/DeathEffectManager.h"
#include "game/combat/damage/ZwlokiAnim.h"
#include "game/common/MyFunction.h"
#include "game/flow/GameMenager.h"
#include "game/ship/hub/CameraDrag.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/rooms/Hangar.h"

// The tween and the waiting SetMozeWchodzic call are stopped first, so neither can run on after
// the flags are cleared. With MozeAutoWchodzic false, TakesHimIn answers false too, and touching
// the lander doesn't board him.
void Statek::CancelBoardingForHangarReturn() {
    AnimMovePlayer.Kill();
    CancelCalls("SetMozeWchodzic");
    PlayerIsOnShip = MozeAutoWchodzic = Wsiadam = AutoWsiadanie = WhenLevelIsFinishedCzekajNaPlayera = false;
}

// The lander throws it out; the crew does the rest.
void Statek::BringOutCorpse() {
    constexpr float ThrownUp = 18, LiesFor = 4;   // units/s, s
    EndHandoff();
    Ref<DeathEffectManager> remains = PlayerTransform->Get<DeathEffectManager>();
    ZespamowaneZwloki = Copy(remains->Zwloki, object->Position());
    ZespamowaneZwloki->SetParent(MyShip_Manager::instance->ScenKontener);
    if (Ref<ZwlokiAnim> corpse = remains->SetZwloki(ZespamowaneZwloki); corpse && corpse->rb) corpse->rb->SetVelocity({0, ThrownUp});
    PlayerIsOnShip = false;
    OnlyTarget(ZespamowaneZwloki, 0.2f);
    MyFunctionSkr->KamZoomReset(0);
    MyFunctionSkr->WlaczZoomToFitTarget();
    if (Hangar::instance) Hangar::instance->OczekujeOdrodzenia = true;
    // This is the latest moment he gets up. OdradzajZeZwlok cancels the call when it runs earlier,
    // so he isn't revived twice.
    CallLater("OdradzajZeZwlok", LiesFor);
}

void Statek::OdradzajZeZwlok() {
    constexpr float AboveCorpse = 1, Impulse = 50;
    // An inactive lander, or one without a captain, leaves everything as it was: the corpse stays
    // and the waiting call isn't cancelled.
    if (!object->Active() || !PlayerTransform) return;
    CancelCalls("OdradzajZeZwlok");
    // The field is emptied as the corpse is taken, so a later run can't use a destroyed one.
    // Without a corpse he appears one unit above the lander itself.
    Ref<Object> corpse = std::exchange(ZespamowaneZwloki, nullptr);
    PlayerTransform->SetPosition((corpse ? corpse : Ref<Object>(object))->Position() + Vector3(0, AboveCorpse));
    if (corpse) Destroy(corpse);
    Revive();
    if (Ref<Body> body = PlayerTransform->Get<Body>()) body->AddImpulse({0, Impulse});
}

void Statek::OdradzajNaStatku(Vector3 Poz) {
    if (Ref<Object> corpse = std::exchange(MyFunctionSkr->ZwlokiPlayera, nullptr)) GiveBackOrDestroy(corpse);   // there is only one of him
    PlayerTransform->SetPosition(Poz);
    GameMenager::instance->Player_DataSO->ResetLife();
    Revive();
    if (Ref<PlayerHealthManager> life = PlayerTransform->Get<PlayerHealthManager>()) life->ResetLifeToMax();
    if (Ref<DeathEffectManager> intake = PlayerTransform->Get<DeathEffectManager>()) intake->Zaibty = false;
}

// Both ways back to life end here. The caller has already put him in his place; this clears the
// marks of death, makes him the current player again and gets his figure up.
void Statek::Revive() {
    constexpr float LiesStill = 0.1f, GetsUp = 0.2f;   // s
    if (Hangar::instance) Hangar::instance->OczekujeOdrodzenia = false;
    MyFunctionSkr->PlayerIsDead = GameMenager::instance->PlayerIsDeadB = false;
    MyFunctionSkr->Player = PlayerTransform;
    SetPlayerIsOut();
    if (Ref<Animator> figure = PlayerTransform->GetBelow<Animator>()) {
        figure->Play("DethGround", 0, 0);
        // He lies for 0.1 s, then blends into standing over 0.2 s. The figure may be gone by then,
        // hence the second test.
        Tweens::Wait(LiesStill, [figure] {
            if (figure) figure->CrossFadeSeconds("Idle", GetsUp, 0);
        }).SetTarget(this);
    }
    // He gets up close to the lander, so boarding by touch has to wait a second or it could take
    // him straight back in.
    CallLater("SetMozeWchodzic", 1);
    MyShip_Manager& ship = *MyShip_Manager::instance;
    const bool looksAtShip = ship.KamDrag->ActiveAndEnabled();   // he had stopped before its board
    // Control goes back to him only when the ship is in no special state and he isn't looking at
    // its board; otherwise the interface stays as it is.
    if (ship.StanStatkuT() == MyShip_Manager::StanStatku::None && !looksAtShip) ship.SetObecnyStanInterfacu(MyShip_Manager::StanInterfacu::SterujLudkiem);
}
