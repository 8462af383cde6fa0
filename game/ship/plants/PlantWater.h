#pragma once

#include <string>

#include "engine/animation/Tween.h"
#include "engine/object/Component.h"
#include "engine/object/Listed.h"

class EfektRozw;
class PlantGrowthPrefabSettings;
class RoomPlantGrowth;
class SpriteRenderer;

// Shows how much water a plant has, and blinks while it has none. Then the captain is led there, if there is water aboard.
class PlantWaterIndicator : public Component, public Listed<PlantWaterIndicator> {
public:
    void Initialize(const Ref<PlantGrowthPrefabSettings>& profile, const std::string& sortingLayer, int sortingOrder);
    void SetFill(float normalizedFill);   // 0 to 1
    void PlayReceiveFeedback();           // a unit has arrived

    void Update();
    void OnDisable();

private:
    bool Dry() const { return fill <= 0.001f; }
    static std::vector<Ref<Object>> DryOnes();
    void ApplyVisual(float pulse);
    void PlayPunch();
    Ref<EfektRozw> Effect(const Ref<EfektRozw>& source, const char* name);
    Ref<PlantGrowthPrefabSettings> profile;
    Ref<SpriteRenderer> renderer;
    Ref<EfektRozw> receiveEffect, warningEffect;
    Tween punch;
    Vector3 baseScale;
    float fill = 1, nextWarning = 0;
};

// Waters its plant while the captain stands near, unit by unit, out of the ship's stock.
class PlantWaterInteractable : public Component {
public:
    void Initialize(const Ref<RoomPlantGrowth>& ofRoom) { growth = ofRoom; }
    void Update();

private:
    Ref<RoomPlantGrowth> growth;
    float next = 0;                       // game time
};
