/*
 * Opens, shuts and locks doors, and works a zone that decides when. A contact puts the object on
 * triggeringObjects; depending on JakOtwierac the zone then opens the door and starts
 * CloseWhenAlone, or starts Hack, which unlocks and opens the door at its end. Nobody is taken off
 * by a contact that ends: both routines drop whoever is farther away than triggerDistance. The
 * animator's flag "Open" holds whether a door is open, while lockedOnes, shared by all doors, lets
 * Bars answer for a place without being given a door.
 */
#include "game/interiors/doors/Doors.h"

#include <algorithm>
#include <cmath>

#include "engine/ai/Paths.h"
#include "engine/animation/Animator.h"
#include "engine/audio/SoundSource.h"
#include "engine/data/Log.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Contact.h"
#include "engine/render/Camera.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/window/Screen.h"
#include "game/captain/PlayerStateMenager.h"
#include "game/common/AudioEvent_.h"
#include "game/effects/HakowanieEfekt.h"
#include "game/hints/ArrowsKeepOff.h"
#include "game/hud/bars/HealthBar.h"
#include "game/interface/PreloaderFromSpriteRender.h"

// CallLater names its methods as strings, which no compiler checks: who renames PulsujKolider or
// WlaczKolider must change those calls, too.
DESCRIBE(Doors, Anim, AnimOpen, OnOpen, OnLockChange, OpenSound, CloseSound, AutoOpenTriger, LightsSprite, UnlockedColor, LockedColor, SetOpen, SetClose,
         SetLock, SetUnlock)
DESCRIBE(ChangesWays)
DESCRIBE_ENUM(Dorr_AutoOpenTriger::Rodzaj, AllwaysOpen, AutoOpen, CountToOpen, KeyOpen, WylaczOtwieranie)
DESCRIBE(Dorr_AutoOpenTriger, doorsScript, objectsThatTriggerLayer, triggerDistance, triggeringObjects, JakOtwierac, UnlockingTime, UnlockingTimeLeft,
         AudioHackingSound, EventHakowanie, Prel, WylaczMolzliwoscOtwierania, checkInterval, Player, PulsujKolider, WlaczKolider)

// --- The door

void Doors::Set(bool open) {
    // The flag is compared first, so repeated calls raise no event and play no sound. It is set
    // before OnOpen is raised, so a listener that asks for the same state again ends here.
    if (Anim->GetBool("Open") == open) return;
    Anim->SetBool("Open", open);
    OnOpen.Raise(open);
    if (Ref<AudioEvent_> sound = open ? OpenSound : CloseSound) sound->PlayInPoz(object->Position(), 3, 1);
}

void Doors::SetOpen() { Set(true); }
void Doors::SetClose() { Set(false); }

void Doors::Lock(bool on) {
    locked = on;
    // Takes out this door as well as dead ones, so locking twice leaves one entry, and unlocking
    // needs no branch of its own.
    std::erase_if(lockedOnes, [this](const Ref<Doors>& one) { return !one || one == this; });
    if (locked) lockedOnes.push_back(this);
    OnLockChange.Raise(locked);
    for (const Ref<SpriteRenderer>& lamp : LightsSprite) lamp->color = locked ? LockedColor : UnlockedColor;
}

void Doors::SetLock() { Lock(true); }
void Doors::SetUnlock() { Lock(false); }

Ref<Dorr_AutoOpenTriger> Doors::Opener() const { return AutoOpenTriger ? AutoOpenTriger->Get<Dorr_AutoOpenTriger>() : nullptr; }

bool Doors::Bars(Vector2 place) {
    constexpr float Thick = 0.5f, Low = -1, High = 4;   // world units from its threshold
    return std::ranges::any_of(lockedOnes, [&](const Ref<Doors>& one) {
        const Ref<Dorr_AutoOpenTriger> zone = one && one->object->Active() ? one->Opener() : nullptr;
        if (!zone || zone->JakOtwierac != Dorr_AutoOpenTriger::Rodzaj::CountToOpen) return false;
        // A door at (10, 2) bars (10.4, 5), which is (0.4, 3) from it, but not (10.6, 5), which is
        // 0.6 aside.
        const Vector2 from = place - one->object->Position().XY();
        return std::fabs(from.x) <= Thick && from.y > Low && from.y < High;
    });
}

void ChangesWays::OnEnable() {
    Bounds box = object->Get<Collider>()->GetBounds();
    Paths::Refresh(Rect::FromCorners(box.Min().XY(), box.Max().XY()));
}

// --- The zone before it

void Dorr_AutoOpenTriger::OnCreate() {
    _collider = object->Get<Collider>();
    // Kept before LateUpdate first moves the bar, which starts from this place in each frame.
    if (Prel) overTheDoor = Prel->object->LocalPosition();
}

void Dorr_AutoOpenTriger::OnEnable() {
    // Outside a hack OnDisable leaves the list as it is, so a zone switched on again may still
    // hold somebody. The routine then sorts out who has gone.
    if (JakOtwierac == Rodzaj::AutoOpen && !triggeringObjects.empty()) {
        doorsScript->SetOpen();
        rangeCheck = StartRoutine(CloseWhenAlone());
    }
    CallLater("PulsujKolider", 1, 2);
}

void Dorr_AutoOpenTriger::OnDisable() {
    CancelCalls();
    // EndHacking clears the flag hacking; while it is set, OnTriggerBegin starts no new Hack.
    // UnlockingTimeLeft stays, so the next attempt goes on from there.
    if (!hacking) return;
    EndHacking();
    triggeringObjects.clear();   // nobody watches any more who leaves: they enter anew
}

// Who stands inside when the door has closed enters anew.
void Dorr_AutoOpenTriger::PulsujKolider() {
    if (JakOtwierac != Rodzaj::AutoOpen) return;
    _collider->SetEnabled(false);
    // Not bound to the mode: if that changes within the 0.1 s, the collider still comes back on.
    CallLater("WlaczKolider", 0.1f);
}

void Dorr_AutoOpenTriger::WlaczKolider() { _collider->SetEnabled(true); }

void Dorr_AutoOpenTriger::SetRodzaj(Rodzaj rodzaj) {
    JakOtwierac = rodzaj;
    if (rodzaj == Rodzaj::AutoOpen || rodzaj == Rodzaj::CountToOpen) triggerDistance = 5;
    if (rodzaj == Rodzaj::CountToOpen) UnlockingTimeLeft = UnlockingTime;
    if (rodzaj != Rodzaj::WylaczOtwieranie) return;
    WylaczMolzliwoscOtwierania = true;
    // CloseWhenAlone would have shut the door, so whoever sets this mode on an open door has to
    // shut it himself, as ZatrzasnijDrzwi does.
    rangeCheck.Stop();   // nor does it close behind who stands there now
}

bool Dorr_AutoOpenTriger::InRange(const Ref<Object>& one) const {
    return one && Distance(one->Position(), object->Position()) <= triggerDistance;
}

void Dorr_AutoOpenTriger::OnTriggerBegin(const Contact& contact) {
    if (!objectsThatTriggerLayer.Has(contact.Layer()) || WylaczMolzliwoscOtwierania) return;
    // PulsujKolider makes the same object enter again and again; without this check it would be
    // listed many times.
    if (std::find(triggeringObjects.begin(), triggeringObjects.end(), contact.object) != triggeringObjects.end()) return;
    triggeringObjects.push_back(contact.object);
    if (JakOtwierac == Rodzaj::AutoOpen) {
        doorsScript->SetOpen();
        // One routine serves everybody on the list, so later arrivals merely keep it going.
        if (!rangeCheck.Running()) rangeCheck = StartRoutine(CloseWhenAlone());
    } else if (JakOtwierac == Rodzaj::CountToOpen && !hacking && !hacked) {
        StartRoutine(Hack());
    }
}

// Waits before it looks, so the door stays open for at least one checkInterval. The list is empty
// when it ends, and whoever comes back counts as new.
Routine Dorr_AutoOpenTriger::CloseWhenAlone() {
    while (!triggeringObjects.empty()) {
        co_await Seconds(checkInterval);
        std::erase_if(triggeringObjects, [this](const Ref<Object>& one) { return !InRange(one); });
    }
    doorsScript->SetClose();
}

// --- Hacking

static void ShowHacking(const Ref<Object>& one, bool on) {
    Ref<HakowanieEfekt> effect = one ? one->Get<HakowanieEfekt>() : nullptr;
    if (effect) effect->WlaczHakoanieEfekt(on);
}

void Dorr_AutoOpenTriger::BeginHacking() {
    hacking = true;
    // Needs somebody on the list, which OnTriggerBegin sees to before it starts Hack. The first
    // one alone is taken for the hacker.
    Ref<PlayerStateMenager> hands = triggeringObjects[0] ? triggeringObjects[0]->Get<PlayerStateMenager>() : nullptr;
    if (hands) {
        hands->TransitionToState(hands->Hakowanie_State.get());
        Player = triggeringObjects[0];
    }
    if (AudioHackingSound) AudioHackingSound->Play();
    EventHakowanie.Raise(true);
    if (Prel) {
        Prel->object->SetActive(true);
        // A resumed hack shows what was done before: with 4 s left of 10 the bar starts at 0.6 of
        // its full width.
        Prel->CurrentWidth = Prel->spriteRenderer->size.x = Prel->originalWidth * (1 - UnlockingTimeLeft / UnlockingTime);
    }
    for (const Ref<Object>& one : triggeringObjects) ShowHacking(one, true);
}

void Dorr_AutoOpenTriger::EndHacking() {
    hacking = false;
    if (AudioHackingSound) AudioHackingSound->Stop();
    EventHakowanie.Raise(false);
    if (Prel) Prel->object->SetActive(false);
    Log::Message("WylaczHakowanieWPlayerState", this);
    // Goes by Player and not by the list, which is already empty when Hack ends because everybody
    // left.
    Ref<PlayerStateMenager> hands = Player ? Player->Get<PlayerStateMenager>() : nullptr;
    if (hands) hands->TransitionToState(hands->IdleState.get());
}

// Over the door, or as near to it as its words are read: a narrow picture would cut them off, and counters would hide them.
void Dorr_AutoOpenTriger::LateUpdate() {
    constexpr float Around = 0.6f;   // world units, on both sides together
    const Ref<Camera> camera = Camera::Main();
    if (!hacking || !Prel || !camera) return;
    Object& sign = *Prel->object;
    // Back to its own place first, or the shift of the last frame would be added to that of this
    // one.
    sign.SetLocalPosition(overTheDoor);
    if (!camera->ShownRect().Contains(sign.Parent()->Position().XY())) return;   // another one's door
    Bounds parts(sign.Position(), {});
    for (const Ref<WorkBar>& part : sign.GetAllBelow<WorkBar>()) parts.Include(part->object->Get<SpriteRenderer>()->WorldBounds());
    parts.Grow(Around);
    const Rect area = Rect::FromCorners(camera->WorldToScreen(parts.Min()).XY(), camera->WorldToScreen(parts.Max()).XY()), &screen = Screen::safeArea;
    const Vector2 half = area.Size() / 2, low = screen.Min() + half, high = screen.Max() - half;
    // If the bar is larger than the safe area, high falls below low: 800 wide on a screen from 0
    // to 600 gives low 400 and high 200. The max makes that a range of one point instead of a
    // reversed one.
    const Vector2 inSight(Clamp(area.Center().x, low.x, std::max(low.x, high.x)), Clamp(area.Center().y, low.y, std::max(low.y, high.y)));
    const Vector2 place = ArrowsKeepOff::FreePlace(area.Size(), inSight, sign, {}).value_or(inSight);
    // Moves by the difference of two points on the plane, since the sign's own position need not
    // be the middle of its parts.
    sign.SetPosition(sign.Position() + camera->ScreenToPlane(place) - camera->ScreenToPlane(area.Center()));
}

Routine Dorr_AutoOpenTriger::Hack() {
    BeginHacking();
    while (true) {
        co_await Seconds(0.1f);
        // Also takes the effect from each one it drops; after this nobody here knows them any
        // more.
        std::erase_if(triggeringObjects, [this](const Ref<Object>& one) {
            if (InRange(one)) return false;
            ShowHacking(one, false);
            return true;
        });
        if (triggeringObjects.empty()) {   // what was done stays done
            EndHacking();
            co_return;
        }
        UnlockingTimeLeft -= 0.1f;
        if (Prel) Prel->Set(1 - UnlockingTimeLeft / UnlockingTime);
        // Steps of 0.1f don't add up exactly, so a tiny rest counts as nothing; otherwise it could
        // cost one more step. 10 s take about 100 steps.
        if (UnlockingTimeLeft <= 0.0001f) break;
    }
    // EndHacking clears hacking, so this flag is what keeps the next contact from starting over.
    // SetUnlock also takes the door off lockedOnes, and Bars no longer counts it.
    hacked = true;
    doorsScript->SetUnlock();
    doorsScript->SetOpen();
    EndHacking();
    for (const Ref<Object>& one : triggeringObjects) ShowHacking(one, false);
}
