// What a press means. Whoever he points at is shot. Ground is dug: where he is steered against it, or points at it standing still, also if he
// has to go there first. All else is for his gun.
//   By mouse the pointer points. While it rests the camera leads it elsewhere, and he keeps to the way that he chose.
//   By gamepad the aiming stick points. While it rests, ground against which he is steered comes first; standing still he digs what he faces.
//   On a phone nothing points: the button is for whom he sees, or else for the ground against which his thumb steers him.
#include <algorithm>

#include "engine/input/Controllers.h"
#include "engine/input/Input.h"
#include "engine/physics/Physics.h"
#include "engine/render/Camera.h"
#include "engine/window/Screen.h"
#include "game/captain/CharacterAnimationController.h"
#include "game/captain/TapToMoveController.h"
#include "game/captain/UfoControll.h"
#include "game/captain/work/Digging.h"
#include "game/combat/guns/CzyWidzeWroga_Ufo.h"
#include "game/combat/guns/PlayerWeapon.h"
#include "game/controls/ControlSystemManager.h"

void New_Triger_Mine::Check() {
    if (!playerStateMenager->PlayerWeaponSkr->FiresByHand()) TakesTrigger();   // else his gun asks in each frame
}

bool New_Triger_Mine::TakesTrigger() {
    PlayerStateMenager& state = *playerStateMenager;
    const Kopanie_State& digging = static_cast<Kopanie_State&>(*state.KopanieState);
    const Ref<TapToMoveController> route = object->Get<TapToMoveController>();
    if (route && route->IsMining()) return false;   // it knows which cell
    if (state.CurrentState() == state.Hakowanie_State.get()) return false;   // he opens a lock
    WatchHand();
    if (Shoots()) {
        if (Digs()) state.TransitionToState(state.ComatState.get());
        return !ControlSystemManager::UsesTouch() && SparesShots();
    }
    const bool steps = digging.IsStepping();   // into the gap
    if (steps && Steered() == Vector2()) return true;
    if (steps || Dig() || (!ControlSystemManager::UsesTouch() && digging.IsAboutToStrike())) return dugAt = Time::Now(), true;
    if (Digs()) state.TransitionToState(state.IdleState.get());
    return SparesShots();
}

// Whoever digs keeps to the way that he chose, until he moves his pointer or a stick.
void New_Triger_Mine::WatchHand() {
    constexpr float Still = 0.02f;   // of the screen's height: no hand is steady
    const bool pad = ControlSystemManager::UsesPhysicalJoystick();
    const bool rests = pad ? !Aims() && Steered() == Vector2() : Distance(Input::Pointer(), restsAt) <= Still * Screen::Size().y;
    if (!rests || !Digs()) restsAt = Input::Pointer(), movedAt = Time::Now(), chosen = {};
}

bool New_Triger_Mine::Shoots() {
    constexpr float Passes = 0.15f;   // s
    const PlayerWeapon& gun = *playerStateMenager->PlayerWeaponSkr;
    const InputPlayer* player = Controllers::Player(0);
    const bool pulls = gun.FiresByHand();
    if (!pulls || (player && player->WentDown("Fire"))) fought = 0, hasFought = false, pressedAt = Time::Now();
    if (ControlSystemManager::UsesTouch()) return gun.WasTouched() && FindsSomebody();
    if (!pulls && Digs()) return false;
    if (ControlSystemManager::UsesPhysicalJoystick()) return !OnlySteers() && MeansSomebody(Passes);
    return MeansSomebody(IsPointerLed() ? Follows : Passes);
}

// After one is dead his gun finds the next at once.
bool New_Triger_Mine::FindsSomebody() {
    PlayerStateMenager& state = *playerStateMenager;
    if (!state.HasAttackTargetInRange()) state.CzyWidzeWrogaSkr->SzukajWroga();
    state.TargetDoKtoregoCeluje = state.CzyWidzeWrogaSkr->WybranyWrogTenDoKtoregoCeluje;
    return state.HasAttackTargetInRange();
}

bool New_Triger_Mine::Aims() {
    constexpr float LetGo = 0.1f;   // of its way
    const InputPlayer* player = Controllers::Player(0);
    return player && Vector2(player->Axis("Look Horizontal"), player->Axis("Look Vertical")).Length() > LetGo;
}

// Straight, with the aiming stick at rest, and not towards where his gun points.
bool New_Triger_Mine::OnlySteers() const {
    constexpr float Aside = 45;   // degrees
    const Vector2 steered = Steered(), aim = playerStateMenager->AimObjLookAt->Right().XY();
    return !Aims() && steered != Vector2() && !Slants(steered) && AngleBetween(steered, aim) > Aside;
}

// He points at somebody, or still towards one at whom this press was, or did so a moment ago: no hand is steady in a fight, and there is a next
// one. A press that digs isn't stopped by somebody who only passes, or lies on him.
bool New_Triger_Mine::MeansSomebody(float passes) {
    constexpr float Moment = 0.4f, Towards = 35, OnHim = 0.9f;   // s; degrees to each side; world units
    const CzyWidzeWroga_Ufo& sight = *playerStateMenager->CzyWidzeWrogaSkr;
    const bool goesOn = Digs() && HasDug();
    if (sight.PointsAtSomebody(goesOn ? OnHim : 0) || (fought > 0 && !Digs() && sight.IsSomebodyNear(true, Towards))) fought += Time::Delta();
    else fought = sight.IsSomebodyNear(true) ? std::max(std::min(fought, Moment) - Time::Delta(), 0.0f) : 0;
    hasFought = hasFought || fought > 0;
    return fought > (goesOn ? passes : 0);
}

// With nobody ahead no shots that run out go into ground that he could dig, or to which he is on his way, nor any by the press that dug, or right
// after it. Who has just fought spares them for the next one. Else he may try his gun at a far wall.
bool New_Triger_Mine::SparesShots() const {
    constexpr float LetsGo = 0.4f, OnTheScreen = 18, Towards = 45;   // s; world units; degrees to each side
    const PlayerStateMenager& state = *playerStateMenager;
    const CzyWidzeWroga_Ufo& sight = *state.CzyWidzeWrogaSkr;
    if (!state.PlayerWeaponSkr->ShotsRunOut() || sight.Ahead() || sight.PointsAtSomebody()) return false;
    if (HasDug() || ControlSystemManager::UsesTouch()) return HasDug();   // on a phone the button shows the gun
    const Vector2 ahead = state.AimObjLookAt->Right().XY(), push = object->Get<UfoControll>()->Push(), down(0, -1);
    const auto alike = [](Vector2 one, Vector2 other) { return AngleBetween(one, other) <= Towards; };
    const bool points = Aims() || Input::Held(MouseButton::Left);
    const bool comesToDig = alike(ahead, down) || (push != Vector2() && (!points || alike(push, ahead) || alike(push, down)));
    const bool tries = !hasFought && !comesToDig;
    return Time::Now() < dugAt + LetsGo || TerrainAt(Look(ahead, tries ? Farthest() : OnTheScreen));
}

// (0, 0) unless he means it. On the stick on the screen a quarter of the thumb's way is enough, but to begin with an enemy in sight: whoever
// only dodges needs his gun.
Vector2 New_Triger_Mine::Steered() const {
    constexpr float Thumb = 0.09f, Meant = 0.5f;   // of a full push
    const Ref<UfoControll> steering = object->Get<UfoControll>();
    const Vector2 push = steering ? steering->Push() : Vector2();
    const bool dodges = playerStateMenager->HasAttackTargetInRange() && !Digs();
    return push.Length() > (ControlSystemManager::UsesVirtualJoystick() && !dodges ? Thumb : Meant) ? push : Vector2();
}

Vector2 New_Triger_Mine::Pointed() {
    if (ControlSystemManager::UsesTouch() || !Camera::Main()) return {};
    return ControlSystemManager::UsesPhysicalJoystick() ? PointedByGamepad() : PointedByMouse();
}

// The trigger alone digs what he faces. Once he has let go of the stick that chose the way, only the cell that he has begun.
Vector2 New_Triger_Mine::PointedByGamepad() const {
    const bool triggerAlone = movedAt <= pressedAt, hasBegun = Digs() && Distance(object->Position().XY(), dugFrom) < 1;
    if (Aims()) return playerStateMenager->AimObjLookAt->Right().XY();
    if (triggerAlone) return {static_cast<float>(playerStateMenager->CharacterAnimationControllerSkr->Kierunek()), 0};
    return hasBegun ? dug : Vector2();
}

// Shots that never run out may go into the ground: those of who only holds a key, or points at somebody behind it. Whoever points at himself
// points nowhere: as the camera comes after him, he would go to and fro.
Vector2 New_Triger_Mine::PointedByMouse() {
    constexpr float OnIt = 1.2f, Himself = 0.3f;   // world units
    const PlayerStateMenager& state = *playerStateMenager;
    const Vector3 here = object->Position();
    const Vector2 pointer = Camera::Main()->ScreenToPlane(Input::Pointer(), here.z).XY(), way = pointer - here.XY();
    const bool atSomebody = Physics::OverlapCircle(pointer, OnIt, state.CzyWidzeWrogaSkr->MaskaWrogow).Alive();
    if (!state.PlayerWeaponSkr->ShotsRunOut() && (atSomebody || !Input::Held(MouseButton::Left))) return {};
    if (!IsPointerLed() && way.Length() > Himself) chosen = WayTo(pointer);
    return chosen;
}
