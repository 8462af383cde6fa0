/*
 * Runs the ropes of a damaged spot in the ceiling: frame by frame it passes them the view's
 * simulating state and the sway settings, and lets the loose end spark. Start gathers the ropes,
 * listens to their contacts and picks the loose one. The first repair progress above zero sets
 * `retracting`; from then on Update and the contact effects do nothing and SetRepairProgress alone
 * moves the ropes.
 */
#include "game/ship/hazards/CeilingCableRopes.h"

#include <cmath>
#include <numbers>
#include <utility>

#include "engine/object/Describe.h"
#include "engine/object/Object.h"
#include "engine/physics/Collider.h"
#include "engine/time/Time.h"
#include "game/common/MyFunction.h"
#include "game/effects/EfektRozw.h"
#include "game/scenery/hanging/Rope2D.h"
#include "game/ship/hazards/ShipHazardSettings.h"
#include "game/ship/hazards/ShipHazardView.h"

DESCRIBE(CeilingCableRopes, RepairRetractionSeconds, ContactEffectCooldown, SwayStrength, SwayFrequency, SwayPlayerStopDistance, CableEndSparkEffect,
         CableEndSparkInterval, LooseEnd)

void CeilingCableRopes::FindRopes() {
    // Keeps a list that is already filled, so Start and SetRepairProgress may call it in either
    // order.
    if (ropes.empty()) ropes = object->GetAllBelow<Rope2D>();
}

void CeilingCableRopes::Start() {
    view = object->Get<ShipHazardView>();
    FindRopes();
    nextCableEndSpark = ShipHazardSettings::Roll(CableEndSparkInterval);
    Vector3 place = object->Position();
    for (size_t i = 0; i < ropes.size(); ++i) {
        ropes[i]->Contacted.Add(this, &CeilingCableRopes::OnCableContact);
        // The first rope without a pinned end is the loose one. If there is none, Update neither
        // moves LooseEnd nor sparks.
        if (!hangingRope && !ropes[i]->PinEnd) hangingRope = ropes[i];
        constexpr float Round = 2 * std::numbers::pi_v<float>;
        float phase = 1.7f * static_cast<float>(i) + 0.37f * place.x + 0.19f * place.y;   // no two sway in step
        // Brings the phase into the range from 0 to a full turn, negative ones too: -1 becomes
        // about 5.28.
        ropes[i]->SwayPhase = phase - std::floor(phase / Round) * Round;
    }
}

void CeilingCableRopes::OnDestroy() {
    for (const Ref<Rope2D>& rope : ropes) {
        if (rope) rope->Contacted.Remove(this, &CeilingCableRopes::OnCableContact);
    }
}

void CeilingCableRopes::Update() {
    if (ropes.empty() || retracting) return;
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    // His colliders are gathered again only when the captain's object changes. When he is gone the
    // ropes get an empty list.
    if (std::exchange(actor, captain) != captain) {
        for (const Ref<Rope2D>& rope : ropes) rope->SetInteractors(captain ? captain->GetAllBelow<Collider>() : std::vector<Ref<Collider>>());
    }
    bool simulating = view && view->IsSimulating();
    // A stop distance of 0 or less turns this off, and they sway however near he is.
    bool near = captain && SwayPlayerStopDistance > 0 && Distance(captain->Position(), object->Position()) <= SwayPlayerStopDistance;
    for (const Ref<Rope2D>& rope : ropes) {
        rope->SimulationEnabled = simulating;
        rope->SwayAcceleration = near ? 0 : std::max(SwayStrength, 0.0f);
        rope->SwayFrequency = std::max(SwayFrequency, 0.0f);
    }
    if (!hangingRope) return;
    Vector3 end = hangingRope->CurrentEndWorldPosition();
    if (LooseEnd) LooseEnd->SetPosition(end);
    // The countdown stands last in the condition, so it pauses while nothing simulates or no
    // effect is set.
    if (!simulating || !CableEndSparkEffect || (nextCableEndSpark -= Time::Delta()) > 0) return;
    nextCableEndSpark = ShipHazardSettings::Roll(CableEndSparkInterval);
    CableEndSparkEffect->RozwalTo(end);
}

void CeilingCableRopes::OnCableContact(Vector3 place) {
    if (retracting || !view || Time::Now() < nextContactEffect) return;
    // All the ropes share this one cooldown: at 0.35 s, a touch at 10 s mutes further ones until
    // 10.35 s.
    nextContactEffect = Time::Now() + ContactEffectCooldown;
    view->PlayCableContactEffect(place);
}

void CeilingCableRopes::SetRepairProgress(float repairProgress) {
    // Doubled, so a repair of 0.25 draws them up by half and 0.5 already finishes it.
    progress = Clamp(2 * repairProgress, 0, 1);
    if (progress <= 0) return;
    FindRopes();
    // BeginRetraction must reach the ropes once, before their first progress; later calls only
    // pass the progress on.
    bool begins = !std::exchange(retracting, true);
    for (const Ref<Rope2D>& rope : ropes) {
        if (begins) rope->BeginRetraction();
        rope->SetRetractionProgress(progress);
    }
}

float CeilingCableRopes::RetractOnRepair() {
    SetRepairProgress(1);
    return std::max(RepairRetractionSeconds, 0.01f);
}
