/*
 * Carries the captain between StartPoz and the teleport's own position. On the way out a contact
 * starts a one-second pull to the teleport, and its end raises WszedlDoTeleportuE. On the way in
 * EfektNaWyjscie hides him and starts the bursts, and SetDown later shows him and slides him to
 * StartPoz; playerTemp holds him in between.
 */
#include "game/places/stages/Teleport.h"

#include "engine/object/Describe.h"
#include "engine/physics/Contact.h"
#include "game/captain/CharacterAnimationController.h"
#include "game/combat/guns/PlayerWeapon.h"
#include "game/common/MyFunction.h"
#include "game/effects/EfektRozw.h"
#include "game/effects/MySetColor.h"

DESCRIBE(Teleport, StartPoz, WszedlDoTeleportuE, WarstwaGracza, TeleportDoWychodzenia, EfektWielokrotny, EfektNaWejscie, EfektNaWejscie2, EfektNaWyjscieZTeleportu,
         SetDown)

static void Play(const Ref<EfektRozw>& effect, Vector3 place) {
    if (effect) effect->RozwalTo(place);
}

void Teleport::Flash(const Ref<Object>& captain) {
    if (Ref<MySetColor> colors = captain->GetBelow<MySetColor>()) colors->ChangeKolorOverlayTween_Zopoznieniem(0.001f, Color::White, 0.001f, 0.5f, 1);
    if (Ref<CharacterAnimationController> figure = captain->Get<CharacterAnimationController>()) figure->PlayAnimation("Inkubator", true);
}

// --- Out

void Teleport::OnTriggerBegin(const Contact& contact) {
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    if (!TeleportDoWychodzenia || jump || !captain || contact.object != captain || !WarstwaGracza.Has(contact.Layer())) return;   // his companions come and go
    playerTemp = captain;
    Flash(playerTemp);
    Play(EfektWielokrotny, StartPoz->Position());
    jump = Tweens::Move(playerTemp, object->Position(), 1).OnComplete([this] {
        Play(EfektNaWyjscieZTeleportu, object->Position());
        WszedlDoTeleportuE.Raise();
    });
}

// --- In

void Teleport::EfektNaWyjscie(Ref<Object> player) {
    Play(EfektNaWejscie, object->Position());
    playerTemp = player;
    player->SetActive(false);
    StartRoutine(Bursts());
    // The method is given by name, so a rename has to reach this string too.
    CallLater("SetDown", 0.55f);
}

Routine Teleport::Bursts() {
    // Twenty bursts would take 4 s, but SetDown stops them after 0.55 s, so about three are seen:
    // at 0, 0.2 and 0.4 s.
    for (int i = 0; i < 20; ++i) {
        Play(EfektWielokrotny, StartPoz->Position());
        co_await Seconds(0.2f);
    }
}

void Teleport::SetDown() {
    StopRoutines();
    if (!playerTemp) return;
    const Vector3 place = StartPoz->Position();
    playerTemp->SetActive(true);
    Play(EfektNaWejscie2, place);
    Flash(playerTemp);
    // The callback keeps its own reference to him, so it doesn't depend on playerTemp half a
    // second later. It ends the animation that Flash began.
    Tweens::Move(playerTemp, place, 0.5f).OnComplete([captain = playerTemp] {
        if (Ref<CharacterAnimationController> figure = captain->Get<CharacterAnimationController>()) figure->StopPlayedAnimAndPlayIdle(true);
        if (Ref<PlayerWeapon> gun = captain->Get<PlayerWeapon>(); gun && !gun->Chose()) gun->NextWeapon();
    });
}
