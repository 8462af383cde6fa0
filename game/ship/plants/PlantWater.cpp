/*
 * Draws a plant's water level through shader values, pulses and warns while it is dry, and asks
 * for water when the captain is near. SetFill sets the level and decides when warnings start,
 * while Update animates only a dry gauge. Initialize must supply the profile before anything is
 * drawn. The watering component only times its requests: the plant's growth object answers whether
 * water was taken.
 */
#include "game/ship/plants/PlantWater.h"

#include <algorithm>
#include <cmath>

#include "engine/object/Describe.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/time/Time.h"
#include "game/common/MyFunction.h"
#include "game/effects/EfektRozw.h"
#include "game/hints/Hints.h"
#include "game/ship/plants/PlantGrowthPrefabSettings.h"
#include "game/ship/plants/RoomPlantGrowth.h"
#include "game/ship/stores/ZasobyNaStatku.h"

DESCRIBE(PlantWaterIndicator)
DESCRIBE(PlantWaterInteractable)

// --- The gauge

void PlantWaterIndicator::Initialize(const Ref<PlantGrowthPrefabSettings>& settings, const std::string& sortingLayer, int sortingOrder) {
    profile = settings;
    // Taken before any punch, because PlayPunch scales from it and OnDisable returns to it.
    baseScale = object->LocalScale();
    renderer = object->GetOrAdd<SpriteRenderer>();
    renderer->sprite = Sprite::Load("ship/water-gauge");
    renderer->material = Assets::Find<Material>("Materials/Gauge");
    renderer->sortingLayer = SortingLayer(sortingLayer);
    renderer->order = sortingOrder;
    renderer->lit = false;
    receiveEffect = Effect(profile->WaterReceiveEffectPrefab, "WaterReceiveEffect");
    warningEffect = Effect(profile->EmptyWaterWarningEffectPrefab, "EmptyWaterWarningEffect");
    ApplyVisual(1);
}

Ref<EfektRozw> PlantWaterIndicator::Effect(const Ref<EfektRozw>& source, const char* name) {
    if (!source) return nullptr;
    Ref<Object> made = Copy(source->object, object);
    made->name = name;
    made->SetLocalPosition({});
    return made->Get<EfektRozw>();
}

void PlantWaterIndicator::ApplyVisual(float pulse) {
    static const ShaderName FillAmount("_FillAmount"), FillTint("_FillTint"), EmptyTint("_EmptyTint");
    // A level set before Initialize is kept in fill, and is drawn when Initialize applies the
    // visual.
    if (!renderer || !profile) return;
    Color empty = profile->WaterEmptyColor;
    if (Dry()) {
        // Pulse 0 gives 0.55 of the brightness and an alpha of 0.8, pulse 1 gives full brightness
        // and alpha 1. The profile's own alpha is replaced while dry.
        const float part = std::clamp(pulse, 0.0f, 1.0f), bright = 0.55f + 0.45f * part;
        empty = {empty.r * bright, empty.g * bright, empty.b * bright, 0.8f + 0.2f * part};
    }
    ShaderValues values = renderer->Values();
    values.Set(FillAmount, fill);
    values.Set(FillTint, profile->WaterFullColor);
    values.Set(EmptyTint, empty);
    renderer->SetValues(values);
}

void PlantWaterIndicator::SetFill(float normalizedFill) {
    const bool wasDry = Dry();
    fill = std::clamp(normalizedFill, 0.0f, 1.0f);
    // Only the change from wet to dry makes a warning due at once. Setting 0 again while dry
    // leaves the running interval alone.
    if (!Dry()) nextWarning = 0;
    else if (!wasDry) nextWarning = Time::Now();
    ApplyVisual(1);
}

void PlantWaterIndicator::Update() {
    if (!Dry() || !profile) return;
    // The wave runs from 0.1 to 1, so the brightness goes from 0.595 to 1. It follows real time,
    // the warnings below follow Time::Now.
    ApplyVisual(std::sin(static_cast<float>(Time::RealNow()) * std::max(0.1f, profile->EmptyWaterPulseSpeed)) * 0.45f + 0.55f);
    if (Time::Now() < nextWarning) return;
    nextWarning = Time::Now() + std::max(0.25f, profile->EmptyWaterWarningInterval);
    PlayPunch();
    if (warningEffect) warningEffect->RozwalTo(object->Position());
    // The condition asks for at least one unit of water aboard, a plant that is still dry and a
    // hint not yet known.
    Hints::Lead("VineDry", DryOnes(), [] {
        const Ref<ZasobyNaStatku>& stock = ZasobyNaStatku::instance;
        return stock && stock->CzyMamToWZasobach(Zasoby::Water, 1) && !DryOnes().empty() && !Hints::Knows("VineDry");
    });
}

std::vector<Ref<Object>> PlantWaterIndicator::DryOnes() {
    std::vector<Ref<Object>> dry;
    for (const Ref<PlantWaterIndicator>& one : Present) {
        if (one->Dry()) dry.push_back(one->object);
    }
    return dry;
}

void PlantWaterIndicator::PlayPunch() {
    // A punch cut short may leave the scale off, so it is reset first. Otherwise repeated punches
    // could shift the size.
    punch.Kill();
    object->SetLocalScale(baseScale);
    const float strength = std::max(0.0f, profile->WaterReceivePunchStrength);
    if (strength > 0) punch = Tweens::PunchScale(object, baseScale * strength, std::max(0.05f, profile->WaterReceivePunchDuration), std::max(profile->WaterReceivePunchVibrato, 1));
}

void PlantWaterIndicator::PlayReceiveFeedback() {
    if (!profile || !ActiveAndEnabled()) return;
    PlayPunch();
    if (receiveEffect) receiveEffect->RozwalTo(object->Position());
}

void PlantWaterIndicator::OnDisable() {
    // This OnDisable hides the one in Listed, so that has to be called by name.
    Listed::OnDisable();
    punch.Kill();
    // Without a profile Initialize hasn't run and baseScale holds no scale to return to.
    if (profile) object->SetLocalScale(baseScale);
}

// --- Watering

void PlantWaterInteractable::Update() {
    if (Time::Delta() <= 0 || Time::Now() < next) return;
    constexpr float Look = 0.2f;   // s between two looks for him
    next = Time::Now() + Look;
    const Ref<Object> captain = MyFunction::Shared()->Player;
    if (!growth || !captain || !captain->Active() || Distance(captain->Position().XY(), object->Position().XY()) > growth->AutoWaterDistance()) return;
    // Success sets the plant's own interval in place of the 0.2 s. After a failure he is looked
    // for again at the short pace.
    if (growth->TryWaterFromShip(captain)) next = Time::Now() + growth->AutoWaterInterval();
}
