/*
 * Bursts leaves from a plant's node, lets it sprout with tweens and tints it as it withers. The
 * withering part takes the leaf sprites and tint strength from the PlantNodeVisual on its own
 * object, once, at its first SetProgress. The sprouting part keeps the pose found in OnCreate as
 * its goal and returns to it whenever it is disabled.
 */
#include "game/ship/plants/PlantNodeVisual.h"

#include <algorithm>
#include <cmath>

#include "engine/object/Describe.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/time/Time.h"
#include "game/effects/EfektRozw.h"

DESCRIBE(PlantNodeVisual, CutLeavesEffect, BrushLeavesEffect, BrushEffectCooldown, HealthyLeafSprite, WitheredLeafSprite, WitherTintStrength, PlayBrushEffect)
DESCRIBE(PlantNodeGrowthAnimation, Duration, StartScaleMultiplier, GrowthEase, MoveEase, PlayGrowth)
DESCRIBE(PlantNodeWitherVisual)

bool PlantNodeVisual::PlayCutEffect(Vector3 worldPosition) {
    if (!CutLeavesEffect) return false;
    CutLeavesEffect->RozwalTo(worldPosition);
    return true;
}

void PlantNodeVisual::PlayBrushEffect() {
    if (!ActiveAndEnabled() || !BrushLeavesEffect || Time::Now() < nextBrush) return;
    // With a cooldown of 0.5 a brush at 10.0 blocks others until 10.5. OnEnable clears the wait.
    nextBrush = Time::Now() + BrushEffectCooldown;
    BrushLeavesEffect->RozwalTo(object->Position());
}

// --- Growing

void PlantNodeGrowthAnimation::OnCreate() {
    targetPosition = object->LocalPosition();
    targetScale = object->LocalScale();
}

void PlantNodeGrowthAnimation::OnDisable() {
    growth.Kill();
    move.Kill();
    // A killed tween would leave the node half grown, so it is put straight into its final pose.
    object->SetLocalPosition(targetPosition);
    object->SetLocalScale(targetScale);
}

void PlantNodeGrowthAnimation::Play(const Vector3* source) {
    growth.Kill();
    move.Kill();
    const Ref<Object> parent = object->Parent();
    object->SetLocalScale(targetScale * StartScaleMultiplier);
    // The source is in world space but the tween runs in the parent's. Without a source or a
    // parent the node only scales up in place.
    object->SetLocalPosition(source && parent ? parent->PointToLocal(*source) : targetPosition);
    growth = Tweens::Scale(object, targetScale, Duration).SetEase(GrowthEase);
    move = Tweens::MoveLocal(object, targetPosition, Duration).SetEase(MoveEase);
}

// --- Withering

void PlantNodeWitherVisual::SetProgress(float progress, Color witherColor) {
    // Colours and sprites are taken before the first tint, so later calls blend from the originals
    // and tints don't pile up.
    if (parts.empty()) {
        for (const Ref<SpriteRenderer>& one : object->GetAllBelow<SpriteRenderer>(true)) parts.push_back({one, one->color, one->sprite});
        if (const Ref<PlantNodeVisual> look = object->Get<PlantNodeVisual>()) {
            healthy = look->HealthyLeafSprite;
            withered = look->WitheredLeafSprite;
            strength = std::clamp(look->WitherTintStrength, 0.0f, 1.0f);
        }
    }
    progress = std::clamp(progress, 0.0f, 1.0f);
    auto near = [](float a, float b) { return std::fabs(a - b) < 0.001f; };
    const bool sameColor = near(witherColor.r, lastColor.r) && near(witherColor.g, lastColor.g) && near(witherColor.b, lastColor.b) && near(witherColor.a, lastColor.a);
    // At progress 0 the tint is 0, so a new colour alone changes nothing. The initial lastProgress
    // of -1 lets the first call through.
    if (near(progress, lastProgress) && (sameColor || progress == 0)) return;
    lastProgress = progress;
    lastColor = witherColor;
    const bool swaps = healthy && withered;   // half way it is at its darkest, and changes its leaf
    // With both sprites and strength 0.5, progress 0.25 gives 0.25, 0.5 gives 0.5 and 1 gives 0
    // again. Without them the tint is the progress itself.
    const float tint = std::clamp(swaps ? (1 - std::fabs(2 * progress - 1)) * strength : progress, 0.0f, 1.0f);
    for (const Part& part : parts) {
        if (!part.renderer) continue;
        part.renderer->sprite = swaps && part.sprite == healthy && progress >= 0.5f ? withered : part.sprite;
        part.renderer->color = Lerp(part.color, witherColor, tint);
    }
}
