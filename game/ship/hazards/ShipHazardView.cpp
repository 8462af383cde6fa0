/*
 * Shows one fire or torn cable, lets the captain work on it and hurts whoever touches a fire. The
 * room owns the progress: this view reports work through Repair() and Extinguish() and reads
 * Progress() back for its display. OnFocused() takes the captain on, and Update() checks each
 * frame that he may go on, then welds or aims the spray, whose foam comes back through
 * HitByFoam(). Extinguished() and Repaired() set `finished`, which blocks further work and harm,
 * and Finish() lets the object fade out. Initialize() must precede all this.
 */
#include "game/ship/hazards/ShipHazardView.h"

#include <algorithm>
#include <array>

#include "engine/audio/SoundSource.h"
#include "engine/object/Describe.h"
#include "engine/object/Object.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Contact.h"
#include "engine/render/Lighting.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/time/Time.h"
#include "game/captain/CharacterAnimationController.h"
#include "game/captain/PlayerStateMenager.h"
#include "game/captain/carrying/Odkurzacz.h"
#include "game/captain/carrying/ToCoNiose.h"
#include "game/combat/damage/DamageStates.h"
#include "game/combat/damage/DeathEffectManager.h"
#include "game/combat/damage/Life.h"
#include "game/common/AudioEvent_.h"
#include "game/common/GameplayMilestones.h"
#include "game/common/MyFunction.h"
#include "game/effects/EfektRozw.h"
#include "game/interaction/InteractionController.h"
#include "game/interaction/OnEnableAddToObiektyInteractable.h"
#include "game/ship/events/ShipEventGameplayBridge.h"
#include "game/ship/hazards/CeilingCableRopes.h"
#include "game/ship/hazards/RoomHazards.h"
#include "game/ship/hazards/ShipExtinguisherSpray.h"
#include "game/ship/hazards/ShipHazardScheduler.h"
#include "game/ship/hazards/ShipHazardSettings.h"

DESCRIBE(ShipHazardView, Flames, Smoke, Sparks, WeldingParticles, Clouds, Glow, Shine, Indicator, RepairProgressScale, SparkSound, WeldingSound, AmbientSound, SpawnEffect, RepairEffect,
         CableContactEffect, StopSmoke)

void ShipHazardView::Initialize(Ref<RoomHazards> room, int itsCell, bool isFire) {
    // First, because InteractionRange() and the settings below are read through the owner.
    owner = room;
    cell = itsCell;
    fire = isFire;
    nextSpark = ShipHazardSettings::Roll(owner->Settings().SparkInterval);
    interaction = object->GetOrAdd<OnEnableAddToObiektyInteractable>();
    interaction->Dystans = InteractionRange();
    // ShareGlow() always scales from these first values, so repeated calls don't make the light
    // ever weaker.
    if (Glow) initialGlow = Glow->color.a;
    if (Shine) initialShine = Shine->color.a;
    if (RepairProgressScale) initialBar = RepairProgressScale->LocalScale().y;
    ropes = object->Get<CeilingCableRopes>();
    if (!fire && ropes) ropes->SetRepairProgress(owner->Progress(cell, false));
    // An OnEnable() that ran before the owner was set has reported nothing, so it is made up for
    // here.
    OnEnable();
}

bool ShipHazardView::IsSimulating() const { return owner && owner->IsSimulating(); }

void ShipHazardView::PlaySpawnEffect() {
    if (!finished && SpawnEffect) SpawnEffect->Rozwal();
}

void ShipHazardView::PlayCableContactEffect(Vector3 place) {
    if (!finished && CableContactEffect) CableContactEffect->RozwalTo(place);
}

void ShipHazardView::OnEnable() {
    if (!owner || finished) return;
    if (fire) ShipEventGameplayBridge::StartFire(object);
    else ShipEventGameplayBridge::StartCableDamage(object);
}

void ShipHazardView::OnDisable() {
    OnUnfocused();
    LeaveEvent();
}

// OnDisable() and Finish() both come here, so it can run twice for one object. Finish() doesn't
// wait for the object's end: the event is over while the last smoke still hangs.
void ShipHazardView::LeaveEvent() {
    if (fire) ShipEventGameplayBridge::RemoveFire(object);
    else ShipEventGameplayBridge::RemoveCableDamage(object);
}

void ShipHazardView::StandIn(const Bounds& room) {
    constexpr float NearFloor = 1.2f, Tall = 1.85f;   // world units; times its size
    constexpr float Wall = 0.7f, Ceiling = 0.85f, Cloud = 2;   // world units: what of the room is wall, beside and above; half a cloud
    constexpr float FromWalls = 0.25f;               // times the clouds of one on the floor
    constexpr int BehindFigures = -5;
    constexpr std::array<float, 5> Grown = {1.1f, 0.7f, 1.36f, 0.76f, 0.95f};   // times its size, from one cell to the next
    // To be called once after Initialize(): it scales rates, lifetimes and sizes in place, and a
    // second call would scale them again.
    Vector3 place = object->Position(), low = room.Min(), high = room.Max();
    const bool standing = place.y - low.y < NearFloor;
    if (Clouds) {
        const float half = Clouds->shape.size.x / 2 + Cloud, middle = (low.x + high.x) / 2;
        // In a room narrower than the cloud both limits fall on the middle: from 0 to 10 with a
        // half of 6 they would be 6 and 4, but become 5 and 5.
        Clouds->object->SetPosition({Clamp(place.x, std::min(low.x + half, middle), std::max(high.x - half, middle)), high.y - Ceiling, place.z});
        if (!standing) Clouds->emission.rate *= FromWalls;
    }
    if (!Flames) return;
    // Cell 2 on the floor gets 1.36 * 1.85, about 2.5 times the template's size; cell 1 on a wall
    // gets 0.7.
    const float grown = Grown[static_cast<size_t>(cell) % Grown.size()] * (standing ? Tall : 1);
    tall = Flames->startSize.low * grown;
    Flames->startLifetime.low = Flames->startLifetime.high *= std::sqrt(grown);   // each flickers at its own pace
    // The lifetime grew by the same root, so about as many particles are alive as before.
    Flames->emission.rate /= std::sqrt(grown);
    if (Shine) {   // it lights no hull
        Shine->SetEnabled(standing);
        Shine->size = {std::min(Shine->size.x, high.x - low.x - Wall), std::min(Shine->size.y, high.y - low.y - Wall)};
        const Vector2 half = Shine->size / 2 + Vector2(Wall / 2, Wall / 2);
        // `half` includes a margin of 0.35. It keeps the light off the side walls, but is taken
        // away again in height, so that the lower edge lies on the floor.
        Shine->object->SetPosition({Clamp(place.x, low.x + half.x, high.x - half.x), low.y + half.y - Wall / 2, place.z});
    }
    if (!standing) Flames->order = BehindFigures;    // or nobody finds himself in a burning room
    const float beside = standing ? Wall + grown * 0.4f : Wall;
    // Off the floor the flame is first pushed below the ceiling: with the ceiling at 10, a size of
    // 2 and a place at 9.5, its middle comes to 8.3 and its foot to 7.42.
    foot = standing ? low.y : std::min(place.y, high.y - Wall - tall / 2) - tall * Foot;
    constexpr float AboveTheFloor = 1;   // its puffs
    const float x = Clamp(place.x, low.x + beside, high.x - beside);
    Flames->object->SetPosition({x, foot, place.z});
    // After the position is set, since it keeps x and z and lifts the flame from its foot. A fire
    // already partly put out starts smaller.
    SetFireStrength(1 - owner->Progress(cell, true));
    if (Smoke) Smoke->object->SetPosition({x, std::max(place.y, low.y + AboveTheFloor), place.z});
}

void ShipHazardView::ShareGlow(int neighbours) {
    constexpr float Each = 0.35f;   // that much of a neighbour's light falls on this place, too
    // Two neighbours leave 1 / 1.7, about 59 percent, of the light.
    const float share = 1 / (1 + Each * static_cast<float>(neighbours));
    if (Glow) Glow->color.a = initialGlow * share;
    if (Shine) Shine->color.a = initialShine * share;
}

void ShipHazardView::SetFireStrength(float strength) {
    constexpr float Least = 0.4f;   // of its size
    if (!Flames || tall <= 0) return;
    // Strength 0.5 gives 0.7 of the full size, and 0 still leaves 0.4. Until StandIn() has set
    // `tall`, nothing happens.
    const float size = tall * (Least + (1 - Least) * Clamp(strength, 0, 1));
    Flames->startSize = size;
    const Vector3 place = Flames->object->Position();
    // The particle system sits at the flame's middle, so it sinks with the size while the foot
    // stays in place.
    Flames->object->SetPosition({place.x, foot + size * Foot, place.z});
}

// --- The captain's work ------------------------------------------------------------------------------------------------

float ShipHazardView::InteractionRange() const {
    const ShipHazardSettings& settings = owner->Settings();
    return fire ? settings.ExtinguisherDistance : settings.InteractionDistance;
}

bool ShipHazardView::CanInteractFrom(Vector3 position) const {
    if (finished || !owner || !owner->IsSimulating()) return false;
    // Depth doesn't count in the distance, and the room has its own say for this kind of hazard.
    // The foam's cone asks this too, not only the captain.
    return (object->Position() - position).XY().Length() <= InteractionRange() && owner->CanInteractFrom(position, fire);
}

bool ShipHazardView::CanInteract(float Dyst) {
    if (finished || !owner || Dyst > InteractionRange()) return false;
    const Ref<Object>& captain = MyFunction::Shared()->Player;
    Ref<PlayerStateMenager> hands = captain ? captain->Get<PlayerStateMenager>() : nullptr;
    return hands && hands->CanUseShipHazard(this) && CanInteractFrom(captain->Position());
}

// A set `player` isn't enough: he may have left the repair state or been given another target in
// the meantime.
bool ShipHazardView::OwnsTool() const { return player && player->IsRepairing() && player->ObiektKtoryNapawiam == object; }

bool ShipHazardView::IsExtinguishing() const { return fire && !finished && OwnsTool() && player->IsRepairToolWorking(); }

Vector3 ShipHazardView::ToolAimPosition() const { return fire && !finished && spray ? spray->AimPosition() : object->Position(); }

void ShipHazardView::OnFocused(Ref<Object> ObiektPlayer) {
    if (finished || !owner || !owner->IsSimulating() || OwnsTool()) return;
    // Clears what is left of an earlier turn, such as a spray, before he begins anew. If he
    // already works on this, the line above has returned and his work isn't interrupted.
    OnUnfocused();
    Ref<PlayerStateMenager> captain = ObiektPlayer->Get<PlayerStateMenager>();
    if (!captain || !captain->CanUseShipHazard(this) || !captain->ZaczynamSpawanie(object)) return;
    player = captain;
    GameplayMilestones::Report(MilestoneKind::PlayerDefense);
}

void ShipHazardView::Weld(bool on) {
    // Nothing happens if it already is as wanted, so Update() may call this every frame without
    // restarting the sound.
    if (!WeldingParticles || WeldingParticles->IsPlaying() == on) return;
    on ? WeldingParticles->Play() : WeldingParticles->Stop();
    if (WeldingSound) on ? WeldingSound->Play() : WeldingSound->Stop();
}

void ShipHazardView::ShowProgress() {
    static const ShaderName FillAmount("_FillAmount"), FillTint("_FillTint"), EmptyTint("_EmptyTint");
    // A cable shows its indicator until it is repaired, a fire only while the tool works on it.
    const bool shown = !finished && (!fire || IsExtinguishing());
    const float left = 1 - Clamp01(owner->Progress(cell, fire));
    if (RepairProgressScale) {
        const Vector3 scale = RepairProgressScale->LocalScale();
        RepairProgressScale->SetLocalScale({scale.x, initialBar * left, scale.z});
    }
    if (!Indicator) return;
    if (Indicator->object->ActiveSelf() != shown) Indicator->object->SetActive(shown);
    if (!shown) return;
    ShaderValues values = Indicator->Values();
    values.Set(FillAmount, left);
    values.Set(FillTint, fire ? Color(1, 0.3f, 0.05f) : Color(0.3f, 0.95f, 1));
    // The empty part pulses between 0.4 and 1 in alpha.
    values.Set(EmptyTint, Color(0.12f, 0.28f, 0.32f, 0.7f + 0.3f * std::sin(4 * Time::Now())));
    Indicator->SetValues(values);
}

void ShipHazardView::OnUnfocused() {
    Weld(false);
    // Asked while `player` is still set. If he is busy with something else by now, his state is
    // left alone.
    if (OwnsTool()) player->TransitionToState(player->IdleState.get());
    player = nullptr;
    if (spray) spray->End();
    // The spray removes itself after End(); letting go of it here makes a second call do nothing.
    spray = nullptr;
}

void ShipHazardView::Update() {
    if (!owner || finished) return;
    constexpr float FoamSmokeHoldSeconds = 0.15f;
    // Foam comes in steps of at least 0.05 s, so the smoke has to outlast the short gaps between
    // two hits.
    if (Smoke && Smoke->IsPlaying() && Time::Now() - lastFoamHitTime > FoamSmokeHoldSeconds) Smoke->Stop();
    const bool live = owner->IsSimulating();
    if (AmbientSound && AmbientSound->Playing() != live) live ? AmbientSound->Resume() : AmbientSound->Pause();
    if (!live) return OnUnfocused();
    ShowProgress();
    // Only a cable counts down, since for a fire the test ends at `!fire`.
    if (!fire && (nextSpark -= Time::Delta()) <= 0) {
        nextSpark = ShipHazardSettings::Roll(owner->Settings().SparkInterval);
        if (Sparks) Sparks->Play();
        if (SparkSound) SparkSound->PlayInPoz(object->Position(), 2, 0.5f);
    }
    if (!player) return;
    // Asked anew each frame: he may have walked out of range or changed his state since he began.
    if (!OwnsTool() || !CanInteractFrom(player->object->Position())) return OnUnfocused();
    if (!player->IsRepairToolWorking()) return;
    if (!fire) {
        Weld(true);
        owner->Repair(cell, Time::Delta());
        // `finished` is asked again because it may have changed during Repair(); Repaired() has
        // then told the ropes to retract.
        if (ropes && !finished) ropes->SetRepairProgress(owner->Progress(cell, false));
        return;
    }
    constexpr float Horn = 0.95f;   // from his hand to where the foam leaves the extinguisher
    const Vector3 hand = player->odkurzacz->object->Position();
    // With the hand at (0, 0) and the fire at (3, 4) the foam starts at (0.57, 0.76).
    const Vector3 nozzle = hand + Vector3((object->Position() - hand).XY().Normalized() * Horn);
    // Made only once the tool really works, and kept until he stops or hands it on to the next
    // fire.
    if (!spray) {
        spray = Copy(owner->Settings().ExtinguisherPrefab, nozzle)->Get<ShipExtinguisherSpray>();
        spray->Initialize(owner);
    }
    spray->AimAt(nozzle, object->Position(), Time::Delta());
}

// --- Its end -----------------------------------------------------------------------------------------------------------

void ShipHazardView::HitByFoam(float amount) {
    // No captain is needed here: any fire in the cone takes foam, not just the one he aims at.
    if (finished || !fire || amount <= 0) return;
    lastFoamHitTime = Time::Now();
    if (Smoke && !Smoke->IsPlaying()) Smoke->Play();
    owner->Extinguish(cell, amount, true);
}

// On to the next fire within reach, without letting go of the extinguisher.
void ShipHazardView::ContinueExtinguishing() {
    if (!OwnsTool()) return;
    Ref<ShipHazardView> next = ShipHazardScheduler::instance->FindNearestFire(player->object->Position());
    // Without a free fire the tool stays here, and Extinguished() ends the work instead.
    if (!next || next->player) return;
    player->ObiektKtoryNapawiam = next->object;
    // Both are moved, not copied. Otherwise OnUnfocused(), called by Finish() on this view, would
    // end the spray and send the captain to idle.
    next->player = std::exchange(player, nullptr);
    next->spray = std::exchange(spray, nullptr);
    if (InteractionController::instance) InteractionController::instance->RetargetShipHazard(this, next);
    // The next fire may burn in another room, and the foam takes its settings from there.
    if (next->spray) next->spray->Initialize(next->owner);
}

void ShipHazardView::Extinguished() {
    // Set first, so this fire no longer counts as one that can be worked on when the next is
    // sought.
    finished = true;
    ContinueExtinguishing();
    if (OwnsTool()) player->CompleteRepairWork();
    if (Flames) Flames->Stop();
    if (Clouds) Clouds->Stop();
    if (Glow) Glow->SetEnabled(false);
    if (Shine) Shine->SetEnabled(false);
    if (Smoke) Smoke->Play();
    Finish(owner->Settings().ExtinguishedSmokeSeconds);
}

void ShipHazardView::Repaired() {
    finished = true;
    // Before Finish(), whose OnUnfocused() would otherwise send him to idle as if he had broken
    // off.
    if (OwnsTool()) player->CompleteRepairWork();
    if (Sparks) Sparks->Play();
    if (AmbientSound) AmbientSound->Stop();
    if (RepairEffect) RepairEffect->Rozwal();
    const ShipHazardSettings& settings = owner->Settings();
    if (settings.RepairSound) settings.RepairSound->PlayInPoz(object->Position(), 2, 1);
    if (settings.CableRepairRewardPrefab) Copy(settings.CableRepairRewardPrefab, object->Position() + Vector3(settings.CableRepairRewardOffset.x, settings.CableRepairRewardOffset.y, 0));
    // The object stays as long as the ropes need to retract; without ropes the end begins at once.
    Finish(ropes ? ropes->RetractOnRepair() : 0);
}

void ShipHazardView::Finish(float secondsLeft) {
    OnUnfocused();
    LeaveEvent();
    if (Indicator) Indicator->object->SetActive(false);
    interaction->SetEnabled(false);
    // The object lives on for a while, but from here on nobody can touch it or get burnt by it.
    for (const Ref<Collider>& touch : object->GetAllBelow<Collider>()) touch->SetEnabled(false);
    // Called by its name, so whoever renames the method must change this string and the DESCRIBE
    // list too.
    CallLater("StopSmoke", secondsLeft);
    // With 1.2 s of smoke the object goes after 2.7 s, which leaves the last puffs 1.5 s to drift
    // away.
    Destroy(object, secondsLeft + 1.5f);
}

void ShipHazardView::StopSmoke() {
    if (Smoke) Smoke->Stop();
}

// --- Who touches it ----------------------------------------------------------------------------------------------------

void ShipHazardView::ApplyFireContact(const Contact& contact) {
    if (!fire || finished || !owner || !owner->IsSimulating()) return;
    // Before the tests on life, so carried fuel is reported even if its bearer can't be hurt.
    if (Ref<ToCoNiose> carried = contact.object->GetAbove<ToCoNiose>()) owner->TryExplodeCarriedFuelOnContact(carried);
    Ref<Life> life = contact.object->GetAbove<Life>();
    if (!life || life->LifeT < 1 || !owner->ContainsWorldPosition(life->object->Position())) return;   // it reaches through floors and walls
    Ref<DeathEffectManager> body = life->object->Get<DeathEffectManager>();
    Ref<DamageTypeEfectManager> states = body ? body->DamageTypeEfectManagerSkr : life->object->GetBelow<DamageTypeEfectManager>();
    // Contact is reported again and again, so somebody already in the burning state isn't given a
    // new one each time.
    if (states && states->ActiveAndEnabled() && !dynamic_cast<Przypalenie*>(states->_currentState.get())) {
        constexpr float BurnSeconds = 10;
        states->ApplyDamage(std::make_unique<Przypalenie>(states->object, BurnSeconds));
    }
    const ShipHazardSettings& settings = owner->Settings();
    // The list is shared by all fires, so standing in several hurts no more than standing in one.
    // What is left after this clean-up still waits: hurt at 20 s with an interval of 3, somebody
    // is spared until 23.
    std::erase_if(nextBurn, [](const auto& entry) { return !entry.first || entry.second <= Time::Now(); });
    if (std::any_of(nextBurn.begin(), nextBurn.end(), [&](const auto& entry) { return entry.first == life; })) return;
    nextBurn.emplace_back(life, Time::Now() + settings.CrewDamageInterval);
    // Without a DeathEffectManager the life is lowered directly, and not below 0.
    if (!body) return life->SetLife_(std::max(life->LifeT - settings.CrewDamagePerSecond, 0));
    DamageInfo burn(object, settings.CrewDamagePerSecond, 0, {}, 0, DamageType::Przypieczka);
    body->TakeDamage(burn, false);
}
