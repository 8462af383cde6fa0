/*
 * Two components that notice ground to dig and switch the character's state machine over to
 * KopanieState. Triger_Mine waits for trigger contacts and blinks its collider between them;
 * MineWitnhAim queries a small circle in each Update. Both hand a place and a collider to
 * OnColision, and only once the digging state has been asked for. Triger_Mine goes back to
 * IdleState when the contact ends, MineWitnhAim to ComatState when its circle is empty.
 */
#include "game/captain/work/MineDetectors.h"

#include <array>

#include "engine/data/Log.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Contact.h"
#include "engine/physics/Physics.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/time/Time.h"
#include "game/captain/PlayerStateMenager.h"
#include "game/planet/terrain/TilemapControl.h"

DESCRIBE(Triger_Mine, playerStateMenager, TagToCheck, MaskiZasobow)
DESCRIBE(MineWitnhAim, playerStateMenager, MaskiZasobow, Kol, WykrylSprite)

// --- By touch

void Triger_Mine::OnEnable() {
    col = object->Get<Collider>();
    col->SetEnabled(true);
    StartRoutine(Blink());
}

// One round lasts 1.1 s, 0.1 s off and 1 s on, and goes on until StopRoutines.
Routine Triger_Mine::Blink() {
    while (true) {
        col->SetEnabled(false);
        co_await Seconds(0.1f);
        col->SetEnabled(true);
        co_await Seconds(1);
    }
}

// Twenty flips of 0.1 s make 2 s of quick blinking. The flips are even in number, so a collider
// that began switched on ends so.
Routine Triger_Mine::BlinkAfterwards() {
    for (int i = 0; i < 20; ++i) {
        col->SetEnabled(!col->Enabled());
        co_await Seconds(0.1f);
    }
    col->SetEnabled(true);
}

bool Triger_Mine::Minds(const Contact& contact) const { return MaskiZasobow.Has(contact.Layer()) && contact.Tag() == TagToCheck; }

void Triger_Mine::OnTriggerBegin(const Contact& contact) {
    if (!Minds(contact)) return;
    PlayerStateMenager& state = *playerStateMenager;
    Vector3 place = contact.object->Position();
    // Terrain is asked for the cell under this detector, not for the contact object's own
    // position. A refusal returns before StopRoutines, so the blinking goes on.
    if (Ref<ITakeDamageGetPozOnGrid> terrain = contact.object->Get<ITakeDamageGetPozOnGrid>()) {
        if (!terrain->MogeKopac(object->Position())) return;
        place = terrain->GetPozOfCell(object->Position());
    }
    StopRoutines();
    col->SetEnabled(true);
    state.TransitionToState(state.KopanieState.get());
    state.OnColision(place, contact.collider);
}

void Triger_Mine::OnTriggerEnd(const Contact& contact) {
    if (!Minds(contact)) return;
    playerStateMenager->TransitionToState(playerStateMenager->IdleState.get());
    // A routine may be halted while the collider is off, so it is switched on again by hand.
    StopRoutines();
    col->SetEnabled(true);
    if (object->Active()) StartRoutine(BlinkAfterwards());
}

// --- By looking

static constexpr float Near = 0.1f;   // world units

template <class Call>
static void EachResource(Vector3 place, LayerMask layers, Call call) {
    // Room for eight colliders; what lies beyond that is not looked at.
    std::array<Ref<Collider>, 8> found;
    const int count = Physics::OverlapCircle(place.XY(), Near, ContactFilter(layers), found);
    for (int i = 0; i < count; ++i) {
        if (found[static_cast<size_t>(i)]->object->tag == "Resources") call(found[static_cast<size_t>(i)]);
    }
}

void MineWitnhAim::TellWhatLiesThere() {
    EachResource(object->Position(), MaskiZasobow, [this](const Ref<Collider>& one) { playerStateMenager->OnColision(object->Position(), one); });
    JakDlugoWKopaniu = 0;
}

void MineWitnhAim::Update() {
    constexpr float LookAgain = 2;    // s
    PlayerStateMenager& state = *playerStateMenager;
    const bool digs = state.CurrentState() == state.KopanieState.get();
    bool detected = false;
    // Kol only has to be set: the circle is drawn around this object. Without Kol nothing is
    // detected, and digging ends.
    if (Kol) EachResource(object->Position(), MaskiZasobow, [&](const Ref<Collider>&) { detected = true; });
    if (WykrylSprite) WykrylSprite->SetEnabled(detected);
    if (digs && (JakDlugoWKopaniu += Time::Delta()) > LookAgain) TellWhatLiesThere();
    if (detected && !digs) {
        state.TransitionToState(state.KopanieState.get());
        TellWhatLiesThere();
    } else if (!detected && digs) {
        state.TransitionToState(state.ComatState.get());
        JakDlugoWKopaniu = 0;
    }
}
