/*
 * Tells when the captain is free to rest aboard his ship, which place he can reach and whether the
 * player wants him back, and holds him still meanwhile. Find comes first, as the other methods
 * work on the components it collects. Hold saves the state of body, animation, gun and drawing
 * order before changing them; HoldAt then fixes him to a place, and Release puts the saved state
 * back.
 */
#include "game/captain/needs/CaptainAtRest.h"

#include <utility>

#include "engine/animation/Animator.h"
#include "engine/physics/Body.h"
#include "engine/physics/Physics.h"
#include "engine/render/SkeletonRenderer.h"
#include "game/captain/CharacterAnimationController.h"
#include "game/captain/CzyWylaczycGrawitacje.h"
#include "game/captain/FigureLayer.h"
#include "game/captain/PlayerStateMenager.h"
#include "game/captain/UfoControll.h"
#include "game/captain/carrying/ToCoNiose.h"
#include "game/combat/guns/PlayerWeapon.h"
#include "game/flow/GameMenager.h"
#include "game/ship/hub/MyShip_Manager.h"
#include "game/ship/layout/ShipRooms.h"
#include "game/ship/rooms/Kokpit.h"

void CaptainAtRest::Find(const Ref<Object>& whose) {
    captain = whose;
    playerState = captain->Get<PlayerStateMenager>();
    movement = captain->Get<UfoControll>();
    animation = captain->Get<CharacterAnimationController>();
    carried = captain->Get<ToCoNiose>();
    gravity = captain->Get<CzyWylaczycGrawitacje>();
    body = captain->Get<Body>();
    animator = captain->GetBelow<Animator>();
    renderer = captain->GetBelow<SkeletonRenderer>();
}

bool CaptainAtRest::IsOnShip() const {
    const Ref<GameMenager>& flow = GameMenager::instance;
    const Ref<MyShip_Manager>& ship = MyShip_Manager::instance;
    return flow && !flow->JestemNaInnejPlnecie && ship && ship->ActiveAndEnabled();
}

bool CaptainAtRest::AtLeisure() const {
    // IsOnShip has to be asked first: it makes sure that there is a ship, which the next lines use
    // without a test.
    if (!IsOnShip() || playerState->IsShipUnderAttack()) return false;
    const MyShip_Manager& ship = *MyShip_Manager::instance;
    return ship.ObecnyStanInterfacu() == MyShip_Manager::StanInterfacu::SterujLudkiem && !ship.SO_ShipRooms->PlayerSiedziWStatku() &&
           movement->ActiveAndEnabled() && !movement->WylaczSterowanie && animation->SterowanieUfoControlem;
}

// True while input is held, once more on the first call after it ends, and once when the input
// version has changed since the last call. Each call uses up what it reports, so one check should
// have one caller.
bool CaptainAtRest::Steered() {
    const bool holds = movement->HasManualMovementInput();
    // The exchange hands back the old version and stores the new one, so the next line compares
    // old with new: 5 against 6 is a tap.
    const uint32_t version = std::exchange(observedInputVersion, movement->MovementInputVersion());
    const bool tapped = version != observedInputVersion;
    // The exchange stands first because || would skip it while input is held, and the end of the
    // input would then go unnoticed.
    return std::exchange(hadManualInput, holds) || holds || tapped;
}

// Sets a new starting point, so that taps made before the rest don't end it. Input still held
// counts again at the next check.
void CaptainAtRest::ForgetSteering() {
    observedInputVersion = movement->MovementInputVersion();
    hadManualInput = false;
}

float CaptainAtRest::DistanceTo(const Ref<Object>& place) const { return Distance(captain->Position().XY(), place->Position().XY()); }

// Asked for one place after another with the same nearest, it leaves the closest one in reach. The
// starting value is the greatest distance allowed; on false it stays unchanged, and of two equally
// far places the first wins.
bool CaptainAtRest::Reaches(const Ref<Object>& place, float& nearest) const {
    if (!place) return false;
    const float distance = DistanceTo(place);
    if (distance >= nearest) return false;
    const Vector2 way = place->Position().XY() - captain->Position().XY();
    // At distance 0 there is no direction for a ray, and no wall can be between.
    if (distance > 0 && Physics::Ray(captain->Position().XY(), way, distance, ContactFilter(animation->GroundcontactFilter2D, false))) return false;   // a wall
    nearest = distance;
    return true;
}

// --- He stays

bool CaptainAtRest::Hold() {
    movement->SetRestMovementHold(true);
    // The movement may refuse, and then nothing else has been touched and there is nothing to
    // release.
    if (!movement->IsRestMovementHeld()) return false;
    Ref<PlayerWeapon> gun = captain->Get<PlayerWeapon>();
    // Saved before the first change. A second Hold without a Release between them would save the
    // held values as his normal ones.
    before = {animation->Stop, animation->UpdateDirectionB, gravity->StopStpawdzanie, body->freezeX, body->freezeY, body->freezeRotation, gun && gun->HideGunB, body->gravityScale, renderer->sortingLayer, renderer->order};
    held = true;
    animation->Stop = true;
    animation->UpdateDirectionB = false;
    gravity->StopStpawdzanie = true;
    body->gravityScale = 0;
    body->SetVelocity({});
    if (gun) gun->HideGun();
    return true;
}

// Needs a Hold before it, since the freezes and the drawing order changed here are put back from
// what Hold saved. A facing of 0 leaves him turned as he is.
void CaptainAtRest::HoldAt(const Ref<Object>& place, int facing, SortingLayer layer, int order) {
    if (facing != 0) animation->Turn(facing);
    StayAt(place);
    body->freezeX = body->freezeY = body->freezeRotation = true;
    renderer->sortingLayer = layer;
    renderer->order = order;
}

void CaptainAtRest::StayAt(const Ref<Object>& place) {
    body->SetVelocity({});
    // Only x and y are taken from the place; his own depth stays.
    if (DistanceTo(place) > 0.001f) captain->SetPosition({place->Position().x, place->Position().y, captain->Position().z});
}

void CaptainAtRest::Release() {
    // Without a Hold, or on a second call, nothing happens, so old values can't overwrite newer
    // ones.
    if (!std::exchange(held, false)) return;
    movement->SetRestMovementHold(false);
    animation->Stop = before.stop;
    animation->UpdateDirectionB = before.updateDirection;
    gravity->StopStpawdzanie = before.stopGravityTests;
    body->gravityScale = before.gravityScale;
    body->freezeX = before.freezeX;
    body->freezeY = before.freezeY;
    body->freezeRotation = before.freezeRotation;
    renderer->sortingLayer = before.layer;
    renderer->order = before.order;
    // A gun that was already hidden before the rest stays hidden.
    if (Ref<PlayerWeapon> gun = captain->Get<PlayerWeapon>(); gun && !before.gunHidden) gun->HideGunOff();
}

const char* CaptainAtRest::IdlePose() const {
    // The seat goes before the ground test, so in the cockpit he sits whether or not he counts as
    // grounded.
    if (Kokpit::instance && Kokpit::instance->CzySiedzeWKokpicie()) return "Siedzi";
    return animation->IsCurrentlyGrounded() ? "Idle" : "Spadanie";
}

void CaptainAtRest::ShowIdle() {
    animator->Play(IdlePose(), 0, 0);
    animator->Play("Idle", FigureLayer::Work, 0);
    // Advancing by zero seconds brings in both poses without moving either of them on.
    animator->Advance(0);
}
