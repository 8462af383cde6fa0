/*
 * Drops a dead body until it lies still, and lets a member of the crew be revived from it.
 * Enabling it starts the routine Fall, which looks for ground on each frame, shifts the drawn
 * figure out of floor and walls, and changes the pose on landing or falling again. The figure is
 * moved apart from the body that falls: `lift` and `aside` remember how far. Reviving needs
 * BindCrewRevive first; a click then goes through sight, distance and the register of the ship
 * page before ZalogaManager is asked.
 */
#include "game/combat/damage/ZwlokiAnim.h"

#include <algorithm>
#include <utility>

#include "engine/animation/Animator.h"
#include "engine/animation/Skeleton.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/physics/Body.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/SkeletonRenderer.h"
#include "engine/time/Time.h"
#include "game/common/AudioEvent_.h"
#include "game/common/Values.h"
#include "game/crew/roster/ZalogaManager.h"
#include "game/effects/MySetColor.h"
#include "game/interaction/InteractionController.h"
#include "game/interaction/OnEnableAddToObiektyInteractable.h"
#include "game/ship/hub/MyShipPage.h"

DESCRIBE(ZwlokiAnim, SoundHitGr, Kont, rb, Anim, AnimToStart, AnimHitGround, SkelAnim, MySetKolorSkr, GroundLayer, MyKol, RayDyst)

void ZwlokiAnim::ChangeSkin(const std::string& skin) {
    if (SkelAnim && !skin.empty()) SkelAnim->SetSkin(skin);
}

void ZwlokiAnim::OnEnable() {
    Ground = false;
    Lift(0);
    StartRoutine(Fall());
}

// Three rays go down: from both sides at the height of the object, and from the lower edge of the
// collider. One hit is enough, so a body that hangs half over a ledge counts as lying. With a half
// height of 0.5 and RayDyst 2, the middle ray reaches 2.5 below the object, the outer ones 2.
bool ZwlokiAnim::OverGround() const {
    Vector2 here = object->Position(), half = MyKol->GetBounds().extents;
    for (Vector2 from : {here - Vector2(half.x, 0), here + Vector2(half.x, 0), here - Vector2(0, half.y)}) {
        if (Physics::Ray(from, {0, -1}, RayDyst, GroundLayer)) return true;
    }
    return false;
}

void ZwlokiAnim::Lift(float height) {
    if (!Kont) return;
    // `lift` holds what was added before, so just the difference is moved: from 0.3 to 0.5 it goes
    // up 0.2, and Lift(0) takes everything back.
    Kont->SetLocalPosition(Kont->LocalPosition() + Vector3(0, height - std::exchange(lift, height), 0));
}

// Hats, horns and tails reach farther than what falls. However it lies, none of it is below the ground.
void ZwlokiAnim::LieOnTop() {
    constexpr float Outline = 0.06f;
    const Ref<SkeletonRenderer> figure = SkelAnim ? SkelAnim->object->Get<SkeletonRenderer>() : nullptr;
    // The measured figure is already lifted, hence the present lift is added back. With lift 0.2,
    // the collider's bottom at 1.0 and the figure's at 0.9, the new lift is 0.2 + 1.0 - 0.9 - 0.06
    // = 0.24. It never goes below zero, so the figure isn't pulled down.
    if (figure) Lift(std::max(lift + MyKol->GetBounds().Min().y - figure->WorldBounds().Min().y - Outline, 0.0f));
}

// Nor is it inside a wall beside which it tumbles or drifts in the water; in a narrow shaft as little as can be.
void ZwlokiAnim::KeepOffWalls() {
    constexpr float Reach = 3;   // world units
    const Ref<SkeletonRenderer> figure = SkelAnim ? SkelAnim->object->Get<SkeletonRenderer>() : nullptr;
    if (!figure || !Kont) return;
    const Vector2 here = MyKol->GetBounds().center.XY();
    const RayHit left = Physics::Ray(here, {-1, 0}, Reach, GroundLayer), right = Physics::Ray(here, {1, 0}, Reach, GroundLayer);
    const Bounds seen = figure->WorldBounds();
    // How deep the figure would be in each wall without the present push; negative means free
    // space. A side without a wall within reach gives -Infinity, which the next step turns into no
    // push.
    const float inLeft = left ? left.point.x - (seen.Min().x - aside) : -Infinity, inRight = right ? seen.Max().x - aside - right.point.x : -Infinity;
    // A sum above zero means that the figure is wider than the gap, so the overlap is shared: 0.5
    // in the left wall and 0.1 in the right one give a push of 0.2, which leaves 0.3 in both.
    // Otherwise it moves just out of the wall that it is in.
    const float wanted = inLeft + inRight > 0 ? (inLeft - inRight) / 2 : std::max(inLeft, 0.0f) - std::max(inRight, 0.0f);
    Kont->SetPosition(Kont->Position() + Vector3(wanted - std::exchange(aside, wanted), 0));
}

// Floors are as smooth as ice, for who walks there: a blow would send it through the next door.
void ZwlokiAnim::Brake() {
    constexpr float Grip = 8;   // 1/s
    // At 0.02 s a frame it keeps 84 % of its sideways speed. The floor of zero stops frames longer
    // than 0.125 s from turning it round. The fall itself isn't slowed.
    if (rb) rb->SetVelocity({rb->Velocity().x * std::max(0.0f, 1 - Grip * Time::Delta()), rb->Velocity().y});
}

Routine ZwlokiAnim::Fall() {
    Anim->Play(AnimToStart);
    Anim->SetBool("Death", true);
    JakDlugoNaZiemi = 0;
    constexpr float LiesStill = 6;   // s
    // One frame without ground sets the count back to zero, so the routine ends after more than 6
    // s of unbroken rest. From then on pose and shift stay as they are until the next OnEnable.
    while (JakDlugoNaZiemi <= LiesStill) {
        co_await NextFrame();
        bool lands = OverGround();
        JakDlugoNaZiemi = lands ? JakDlugoNaZiemi + Time::Delta() : 0;
        lands ? LieOnTop() : Lift(0);
        if (lands) Brake();
        KeepOffWalls();
        // Pose and sound belong to the change between air and ground, not to the frames between.
        // OnEnable sets Ground to false, so the first landing counts as a change.
        if (lands == Ground) continue;
        Ground = lands;
        const std::string& pose = lands ? AnimHitGround.at(static_cast<size_t>(Random::Range(0, static_cast<int>(AnimHitGround.size())))) : AnimToStart;
        Anim->CrossFadeSeconds(pose, 0.03f);
        if (lands && SoundHitGr) SoundHitGr->PlayInPoz(object->Position(), 1, 1);
    }
}

// --- Reviving

static constexpr float Reach = 2.5f;

void ZwlokiAnim::BindCrewRevive(const std::string& name) {
    crewName = name;
    constexpr float AboveWhoHelps = 2.6f;
    reviveButton = ButtonSets().JedenPrzycisk(true, AboveWhoHelps, true, "Cure", "<sprite name=LifeShot> 1");
    Ref<OnEnableAddToObiektyInteractable> registration = object->GetOrAdd<OnEnableAddToObiektyInteractable>();
    registration->Dystans = Reach;
    registration->SetEnabled(true);
}

Vector3 ZwlokiAnim::InteractionPosition() const { return MyKol ? MyKol->GetBounds().center : object->Position(); }

bool ZwlokiAnim::IsRegistered() const {
    const Ref<MyShipPage>& page = MyShipPage::instance;
    if (!page || !page->ActiveAndEnabled() || crewName.empty()) return false;
    auto found = page->ZwlokiZabitychPomocnikow.find(crewName);
    // Name and object must both match: if another corpse now stands under the name, this one can't
    // be used.
    return found != page->ZwlokiZabitychPomocnikow.end() && found->second == Ref<Object>(object);
}

bool ZwlokiAnim::CanInteract(float distance) { return distance <= Reach && ActiveAndEnabled() && IsRegistered() && ZalogaManager::instance && ZalogaManager::CanReviveCrew(crewName); }

bool ZwlokiAnim::IsVisibleForRevive(Vector3 playerPosition, LayerMask obstacles) {
    constexpr float Level = 1.5f;
    Vector3 here = InteractionPosition();
    // Nearness is measured to the object, but height and free line to the middle of the collider.
    return CanInteract((playerPosition - object->Position()).Length()) && std::fabs(playerPosition.y - here.y) <= Level &&
           !Physics::Line(playerPosition.XY(), here.XY(), obstacles);
}

void ZwlokiAnim::OnClick(int) {
    const Ref<InteractionController>& hands = InteractionController::instance;
    if (!hands || !hands->PlayerPoz) return;
    // Layers that can be picked don't block the view, as the corpse itself may be on one: 0b111
    // without 0b010 leaves 0b101.
    LayerMask obstacles(hands->MaskaCoWidzi.bits & ~hands->MaskaTegoCoMaWybrac.bits);
    // The name goes as a copy, because OnDisable clears crewName, and that may happen while the
    // call still runs.
    if (IsVisibleForRevive(hands->PlayerPoz->position, obstacles)) ZalogaManager::instance->TryReviveCrew(std::string(crewName), true);
}

// Back in the pool it is nobody's; hidden with the ship it still is.
void ZwlokiAnim::OnDisable() {
    const Ref<InteractionController>& hands = InteractionController::instance;
    if (hands && hands->WybranyObiekt == Ref<Object>(object)) hands->WylaczCurrentInteractable();
    if (object->ActiveSelf()) return;
    // IsRegistered reads crewName, as does the next step, so the name is cleared after both.
    if (IsRegistered()) MyShipPage::instance->ZwlokiZabitychPomocnikow.erase(crewName);
    if (Ref<OnEnableAddToObiektyInteractable> registration = crewName.empty() ? nullptr : object->Get<OnEnableAddToObiektyInteractable>()) registration->SetEnabled(false);
    crewName.clear();
    reviveButton.reset();
}
