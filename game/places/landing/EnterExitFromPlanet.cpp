#include "game/places/landing/EnterExitFromPlanet.h"

#include "engine/animation/Tween.h"
#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Contact.h"
#include "engine/time/Time.h"
#include "game/captain/lander/Statek.h"
#include "game/common/MyFunction.h"
#include "game/controls/ControlSystemManager.h"
#include "game/effects/EfektRozw.h"
#include "game/places/landing/MojaPlaneta.h"

DESCRIBE(EnterExitFromPlanet, Koniec, LayerKtoryWykrywa, Kol, EfektOnEnter, EfektExit, WlaczOnExit, Ring, AktywukExit, OnEnterEfekt, Arm)

void EnterExitFromPlanet::OnCreate() {
    if (Ring) fullSize = Ring->LocalScale();
}

void EnterExitFromPlanet::OnEnable() {
    Listed::OnEnable();
    if (Kol) Kol->SetEnabled(true);
}

void EnterExitFromPlanet::WlaczWyjsciePo(float poIlu, std::function<void()> OnExitAction) {
    Wyszedl = JestemWyjsciem = false;
    OnExit = std::move(OnExitAction);
    Tweens::Wait(poIlu, [this] { Arm(); }).SetTarget(this);   // also while it is hidden
}

void EnterExitFromPlanet::Arm() {
    JestemWyjsciem = true;
    if (Kol) StartRoutine(MiganieKolCo());
}

void EnterExitFromPlanet::OnEnterEfekt() {
    if (EfektOnEnter) EfektOnEnter->RozwalTo(object->Position());
}

void EnterExitFromPlanet::AktywukExit() {
    if (WlaczOnExit) WlaczOnExit->SetActive(true);
}

void EnterExitFromPlanet::Open() {
    object->SetActive(true);
    if (WlaczOnExit) WlaczOnExit->SetActive(false);
    if (!Ring) return;
    Tweens::Kill(Ring);
    Ring->SetLocalScale(0);
    Tweens::Scale(Ring, fullSize, 0.5f).SetEase(Ease::OutBack);
}

void EnterExitFromPlanet::Close(std::function<void()> then) {
    auto end = [this, then = std::move(then)] {
        object->SetActive(false);
        if (then) then();
    };
    if (!Ring || !object->Active()) return end();
    Tweens::Kill(Ring);
    Tweens::Scale(Ring, 0, 0.4f).SetEase(Ease::InBack).OnComplete(end);
}

// Whoever rests in it is noticed again once.
Routine EnterExitFromPlanet::MiganieKolCo() {
    Kol->SetEnabled(false);
    co_await Seconds(0.5f);
    Kol->SetEnabled(true);
}

void EnterExitFromPlanet::OnTriggerBegin(const Contact& contact) {
    const MyFunction& board = *MyFunction::Shared();
    auto his = [&](const Ref<Object>& whole) { return whole && contact.object && contact.object->IsBelow(*whole); };
    if (!LayerKtoryWykrywa.Has(contact.Layer()) || (!his(board.Player) && !his(board.StatekPlayer))) return;   // companions fly past
    if (!std::exchange(blinked, true) && Kol) StartRoutine(MiganieKolCo());
    if (!JestemWyjsciem || Wyszedl || drawing) return;
    const Ref<Object>& lander = board.StatekPlayer;
    const bool cameAlone = MojaPlaneta::instance && MojaPlaneta::instance->SamaPostac;   // and goes alone, also once a lander stands there
    if (lander && lander->Active() && !(cameAlone && his(board.Player))) drawing = StartRoutine(DrawIn(lander));
    else Leave();
}

// It holds whoever comes, also at full speed. But it hangs right above him, and there is no way back: whoever only flies up to get away
// from the ground steers on, and is out of it at once. The lander doesn't leave without him, nor while he climbs out.
Routine EnterExitFromPlanet::DrawIn(Ref<Object> lander) {
    constexpr float Holds = 0.5f, Leaves = 1.5f, Strong = 6;   // s, s, units/s for each unit that he is away
    const bool isDrawn = ControlSystemManager::ActiveType() == ControlType::ScreenRelativeDrag;
    bool goes = false;
    for (float since = 0; since < Leaves; since += Time::Delta()) {
        co_await NextFrame();
        const bool isIn = lander && lander->Get<Statek>()->SitsInside() && Kol->Touches(*lander->Get<Collider>());
        if (Ring) Ring->SetLocalScale(isIn ? fullSize * (1 - since / Leaves / 3) : fullSize);
        if (!isIn) co_return;
        goes = lander->Get<Statek>()->SteersAway() || (isDrawn && goes && !lander->Get<Statek>()->SteersUp());   // also between two strokes of a finger
        if (since < Holds || !goes) lander->Get<Body>()->SetVelocity((Koniec->Position() - lander->Position()).XY() * Strong);
    }
    Leave();
}

void EnterExitFromPlanet::Leave() {
    Wyszedl = true;
    if (WlaczOnExit) WlaczOnExit->SetActive(false);
    if (OnExit) OnExit();
}
