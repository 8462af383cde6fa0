#include "game/captain/work/Digging.h"

#include <cmath>

#include "engine/animation/Animator.h"
#include "engine/input/Controllers.h"
#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/tiles/Tilemap.h"
#include "engine/time/Time.h"
#include "game/captain/CharacterAnimationController.h"
#include "game/captain/CzyWylaczycGrawitacje.h"
#include "game/captain/UfoControll.h"
#include "game/combat/guns/PlayerWeapon.h"
#include "game/controls/ControlSystemManager.h"
#include "game/flow/values/Values.h"
#include "game/planet/terrain/TilemapControl.h"

DESCRIBE(New_Triger_Mine, playerStateMenager, MaskiZasobow, checkInterval, reach, Check)

namespace {

constexpr int GunLayer = 1, WorkLayer = 3;   // of his animator
constexpr float Nothing = 0.02f;             // no way worth a step, in world units
constexpr Color Waiting{0.75f, 0.75f, 0.8f, 0.7f}, Swinging{0.5f, 1, 0.4f, 1};   // the mark on the cell

Animator* AnimatorOf(PlayerStateMenager& character) { return character.object->GetBelow<Animator>().get(); }

// With a thumb on the joystick he digs by himself; others press the trigger.
bool WantsToDig() {
    const Ref<ControlSystemManager>& controls = ControlSystemManager::Instance;
    bool touch = controls && !ControlSystemManager::UsesKeyboardMouse(controls->ActiveControlType) && !ControlSystemManager::UsesPhysicalJoystick(controls->ActiveControlType);
    return touch || ControlSystemManager::GetFireButton(Controllers::Player(0));
}

}

void Kopanie_State::EnterState(PlayerStateMenager& character) {
    Kop = stepping = false;
    character.KiedyByloKopanie = Time::Now();
    if (character.PlayerWeaponSkr) character.PlayerWeaponSkr->HideGun();
    if (character.CzyWylaczycGrawitacjeSkr) character.CzyWylaczycGrawitacjeSkr->WylaczGrawitacje(true);
    if (character.CharacterAnimationControllerSkr) character.CharacterAnimationControllerSkr->UpdateDirectionB = false;
    if (Animator* animator = AnimatorOf(character)) animator->Play("SetMlotek", GunLayer);
}

void Kopanie_State::OnColision(PlayerStateMenager& character, Vector3 position, Ref<Collider> other) {
    PozObiektu = position;
    Kolider = other;
    if (!character.DigIkon) return;
    character.DigIkon->object->SetActive(true);
    character.DigIkon->object->SetPosition(position);
    character.DigIkon->color = Kop ? Swinging : Waiting;
}

void Kopanie_State::UpdateState(PlayerStateMenager& character) {
    character.OdwrocWKierunkucelu(PozObiektu.x, PozObiektu.y);
    if (!stepping && character.Rig) character.Rig->SetVelocity({});
    if (character.DigIkon) character.DigIkon->object->SetPosition(PozObiektu);   // it hangs on him, but marks the ground
    if (Kop || !WantsToDig()) return;
    Kop = true;
    if (character.DigIkon) character.DigIkon->color = Swinging;
    if (Animator* animator = AnimatorOf(character)) animator->CrossFadeSeconds("Mining", 0.1f, WorkLayer);
}

void Kopanie_State::OnHitFromAnim(PlayerStateMenager& character) {
    Ref<TilemapControl> terrain = Kolider ? Kolider->object->Get<TilemapControl>() : nullptr;
    if (!Kop || stepping || !terrain) return;
    DamageInfo blow(character.object, 1, 0, (PozObiektu - character.object->Position()).XY().Normalized(), 0, DamageType::Pocisk);
    bool destroyed = false;
    if (!terrain->TryMineCellAt(PozObiektu, blow, PozObiektu, destroyed) || !destroyed) return;
    Ref<Collider> body = character.object->Get<Collider>();
    Vector2 size = terrain->tilemap->Pitch().XY();
    float aboveTheFloor = body ? body->GetBounds().extents.y + 0.01f : size.y / 2;   // so that he stands in it
    BeginStep(character, PozObiektu.XY() + Vector2(0, aboveTheFloor - size.y / 2), 1.75f * std::min(size.x, size.y));
}

void Kopanie_State::OnExitState(PlayerStateMenager& character) {
    CancelStep();
    if (character.DigIkon) character.DigIkon->object->SetActive(false);
    if (character.CzyWylaczycGrawitacjeSkr) character.CzyWylaczycGrawitacjeSkr->WylaczGrawitacje(false);
    if (character.CharacterAnimationControllerSkr) character.CharacterAnimationControllerSkr->UpdateDirectionB = true;
    if (Animator* animator = AnimatorOf(character)) {
        animator->CrossFadeSeconds("Idle", 0.04f, WorkLayer);
        animator->Play("NoGuns", GunLayer);
    }
    Kop = false;
    Kolider = nullptr;
}

// --- The step

void Kopanie_State::BeginStep(PlayerStateMenager& character, Vector2 target, float maxDistance) {
    constexpr float Duration = 0.2f;   // s
    if (!character.Rig) return;
    float distance = Distance(character.Rig->Position(), target);
    if (distance <= Nothing || distance > maxDistance) return;
    stepTarget = target;
    stepFrom = {Infinity, Infinity};
    stepSpeed = distance / Duration;
    character.Rig->SetVelocity({});
    stepping = true;
}

// The body is stopped by what is in its way; that ends the step too.
bool Kopanie_State::TryApplyStep(PlayerStateMenager& character) {
    if (!stepping) return false;
    Vector2 here = character.Rig->Position();
    float remaining = Distance(here, stepTarget);
    if (remaining <= Nothing || Distance(here, stepFrom) < Nothing) {
        CancelStep();
        return true;
    }
    stepFrom = here;
    character.Rig->SetVelocity({});
    character.Rig->MoveTo(here + (stepTarget - here) * std::min(1.0f, stepSpeed * Time::Delta() / remaining));
    return true;
}

// --- What begins and ends it

void New_Triger_Mine::Check() {
    PlayerStateMenager& state = *playerStateMenager;
    bool digs = state.CurrentState() == state.KopanieState.get();
    if (!digs && state.CurrentState() != state.IdleState.get()) return;
    Ref<UfoControll> steering = object->Get<UfoControll>();
    Vector2 push = steering ? steering->Push() : Vector2();
    if (push.Length() > 0.5f) {
        Vector2 way = std::fabs(push.x) >= std::fabs(push.y) ? Vector2(push.x < 0 ? -1.0f : 1.0f, 0) : Vector2(0, push.y < 0 ? -1.0f : 1.0f);
        RayHit hit = Physics::Ray(object->Position().XY(), way, reach, ContactFilter(MaskiZasobow, false));
        Ref<TilemapControl> terrain = hit ? hit.collider->object->Get<TilemapControl>() : nullptr;
        Vector3 inside = hit.point + way * 0.3f;
        if (terrain && terrain->MogeKopac(inside)) {
            state.TransitionToState(state.KopanieState.get());
            state.OnColision(terrain->GetPozOfCell(inside), hit.collider);
            return;
        }
    }
    if (digs) state.TransitionToState(state.IdleState.get());
}
