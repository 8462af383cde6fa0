/*
 * Shows a charge as tint, sound and light at a leech's head. Begin starts it, SetProgress feeds it
 * from outside, and LateUpdate turns the progress into all three; Complete ends it with a short
 * flash, Cancel without one. Initialize has to come first, since LateUpdate shows nothing without
 * a head. The flags for colour and sound remember what was started, so that Cancel undoes no more
 * than that.
 */
#include "game/enemies/leech/show/PirateLeechBreachCharge2D.h"

#include "engine/object/Describe.h"
#include "engine/object/Object.h"
#include "engine/render/Lighting.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/time/Time.h"
#include "game/common/MyFunction.h"
#include "game/effects/EfektRozw.h"
#include "game/effects/MySetColor.h"
#include "game/enemies/leech/body/PirateLeechPart2D.h"
#include "game/sound/AudioManager.h"

DESCRIBE(PirateLeechBreachCharge2D, chargeColor, chargeLight, glow, chargeSound, extraMetalBurst, heatTint, lightTint, glowTint,
         lightIntensity, chargePitch)

static constexpr float FlashLasts = 0.22f;

void PirateLeechBreachCharge2D::Initialize(Ref<PirateLeechPart2D> part) {
    head = part;
    // The sizes are kept as they were set up, because SetLight scales from them each time and not
    // from its own last result.
    if (glow) glowScale = glow->object->LocalScale();
    if (chargeLight) lightScale = chargeLight->size;
    if (chargeColor && head) {
        chargeColor->SpirtisSFShadow = head->OwnSprites();
        chargeColor->SharedSpriteFlash = true;
        chargeColor->MyFuctionSkr = MyFunction::Shared();
        chargeColor->InitializeSharedSpriteFlash();
    }
    Cancel();
}

void PirateLeechBreachCharge2D::Begin(float seconds) {
    Cancel();
    progress = nextAudioAt = 0;
    Charging = true;
    duration = std::max(seconds, 0.1f);
}

void PirateLeechBreachCharge2D::SetProgress(float value) { progress = Clamp01(value); }

// colorStarted is set only after Heat has found chargeColor, so no check is needed here. The next
// Heat starts the tint again for the time that is left.
void PirateLeechBreachCharge2D::SuspendColor() {
    if (std::exchange(colorStarted, false)) chargeColor->ClearSharedSpriteFlash();
}

void PirateLeechBreachCharge2D::Complete() {
    Cancel();
    // Must follow Cancel, which sets the flash to 0.
    flashRemaining = FlashLasts;
}

void PirateLeechBreachCharge2D::Cancel() {
    Charging = ChargeLoopPlaying = false;
    flashRemaining = 0;
    SuspendColor();
    if (std::exchange(audioRequested, false) && AudioManager::instance) AudioManager::instance->StopEventsFromEmitter(this);
    SetLight(0);
}

void PirateLeechBreachCharge2D::LateUpdate() {
    if (!head || head->Destroyed) {
        if (Charging || flashRemaining > 0) Cancel();
        return;
    }
    if (!Charging) {
        if (flashRemaining <= 0) return;
        flashRemaining = std::max(flashRemaining - Time::Delta(), 0.0f);
        // Fades evenly: with 0.055 of the 0.22 seconds gone, the weight is 0.75. The last step
        // passes 0 and so puts the light out.
        return SetLight(flashRemaining / FlashLasts);
    }
    Heat();
    Sound();
    SetLight(0.12f + 0.83f * SmoothStep(0, 1, progress));
}

void PirateLeechBreachCharge2D::Heat() {
    constexpr float Holds = 60, Cools = 0.1f;
    // While a hurt flash is active the tint is neither started nor ticked.
    if (!chargeColor || head->HurtFlashActive()) return;
    if (!std::exchange(colorStarted, true)) {
        // Lasts for what is left of the charge: 2 seconds at progress 0.75 give a tween of 0.5.
        chargeColor->ChangeKolorOverlayTween(heatTint, std::max(0.04f, duration * (1 - progress)), Holds, Cools);
    }
    chargeColor->TickSharedSpriteFlash(Time::Delta());
}

void PirateLeechBreachCharge2D::Sound() {
    constexpr float Every = 0.05f, HoldsItsBreath = 0.9f;
    // The last tenth of the charge is silent.
    if (progress > HoldsItsBreath && AudioManager::instance) AudioManager::instance->StopEventsFromEmitter(this);
    if (!chargeSound || Time::Now() < nextAudioAt || progress > HoldsItsBreath) return;
    // The loop is renewed at most 20 times a second. At progress 0.5 the share is 0.5 too, which
    // gives 0.6 and, with the default range, a pitch of 1.025.
    nextAudioAt = Time::Now() + Every;
    chargeSound->object->SetPosition(head->MouthPosition());
    const float share = SmoothStep(0, 1, progress);
    ChargeLoopPlaying = chargeSound->MaintainSoundLoop(this, 0.2f + 0.8f * share, Lerp(chargePitch.x, chargePitch.y, share));
    audioRequested = true;
}

void PirateLeechBreachCharge2D::SetLight(float weight) {
    LightWeight = weight;
    const Vector2 point = head ? head->MouthPosition() - head->MouthDirection() * 0.55f : object->Position().XY();
    const Vector2 seen = weight > 0 ? MyFunction::Shared()->PozWKamerze(point) : Vector2();
    // Up to 0.2 outside the range from 0 to 1 still counts as visible, as the light is wider than
    // its middle point. The weight is tested again because at weight 0 seen is 0, 0, which would
    // pass.
    const bool visible = weight > 0 && seen.x > -0.2f && seen.x < 1.2f && seen.y > -0.2f && seen.y < 1.2f;
    const float size = Clamp01(weight);
    if (glow) {
        glow->SetEnabled(visible);
        glow->color = Color(glowTint.r, glowTint.g, glowTint.b, glowTint.a * weight);
        glow->object->SetPosition(point);
        glow->object->SetLocalScale(glowScale * (0.85f + 0.23f * size));
    }
    if (!chargeLight) return;
    chargeLight->SetEnabled(visible);
    chargeLight->color = Color(lightTint.r * lightIntensity, lightTint.g * lightIntensity, lightTint.b * lightIntensity, lightTint.a * weight);
    chargeLight->object->SetPosition(point);
    chargeLight->size = lightScale * (0.65f + 0.35f * size);
    if (visible) chargeLight->Refresh();
}

void PirateLeechBreachCharge2D::PlayExtraMetal(const Ref<EfektRozw>& look, Vector2 point, Vector2 direction) {
    if (!extraMetalBurst) return;
    // Without a look, the burst keeps the settings it had from the one before.
    if (look) {
        extraMetalBurst->PartikleSpamKierunekKolor_ = look->PartikleSpamKierunekKolor_;
        extraMetalBurst->SpamParKierunekKlor = look->SpamParKierunekKlor;
        extraMetalBurst->PartikleSpamKierunek = look->PartikleSpamKierunek;
        extraMetalBurst->SpamujPartikleKierunek = look->SpamujPartikleKierunek;
        extraMetalBurst->ListaEfektowVFX = look->ListaEfektowVFX;
        extraMetalBurst->UzyjVFXManagera = look->UzyjVFXManagera;
        extraMetalBurst->Kolor = look->Kolor;
    }
    extraMetalBurst->object->SetPosition(point);
    extraMetalBurst->RozwalTo(point, direction);
    ++ExtraMetalBursts;
}
