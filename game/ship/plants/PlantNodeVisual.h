#pragma once

#include <vector>

#include "engine/animation/Tween.h"
#include "engine/math/Color.h"
#include "engine/object/Component.h"

class EfektRozw;
class Sprite;
class SpriteRenderer;

// What grows on a cell of a plant: a template with these.

// Its leaves fly about when it is cut, or brushed.
class PlantNodeVisual : public Component {
public:
    Ref<EfektRozw> CutLeavesEffect, BrushLeavesEffect;
    float BrushEffectCooldown = 0.5f;          // s
    Ref<Sprite> HealthyLeafSprite, WitheredLeafSprite;
    float WitherTintStrength = 0.5f;           // 0 to 1

    bool PlayCutEffect(Vector3 worldPosition); // false: it has none
    void PlayBrushEffect();
    void OnEnable() { nextBrush = 0; }

private:
    float nextBrush = 0;
};

// Below the node: lets it sprout.
class PlantNodeGrowthAnimation : public Component {
public:
    float Duration = 3, StartScaleMultiplier = 0.05f;
    Ease GrowthEase = Ease::OutCubic, MoveEase = Ease::OutCubic;

    void PlayGrowth() { Play(nullptr); }
    void PlayGrowthFrom(Vector3 sourceWorldPosition) { Play(&sourceWorldPosition); }
    void OnCreate();
    void OnDisable();

private:
    void Play(const Vector3* source);
    Vector3 targetPosition, targetScale;
    Tween growth, move;
};

// On the node: browns it.
class PlantNodeWitherVisual : public Component {
public:
    void SetProgress(float progress, Color witherColor);   // 0 to 1

private:
    struct Part {
        Ref<SpriteRenderer> renderer;
        Color color;
        Ref<Sprite> sprite;
    };
    std::vector<Part> parts;
    Ref<Sprite> healthy, withered;
    float strength = 1, lastProgress = -1;
    Color lastColor;
};
