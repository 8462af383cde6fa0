/*
 * Plays one wave with two tweens of equal length, one for scale and one for alpha; the end of the
 * scaling returns the object.
 */
#include "game/effects/BombaWaveEfekt.h"

#include "engine/animation/Tween.h"
#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "engine/render/ParticleSystem.h"
#include "engine/render/SpriteRenderer.h"

DESCRIBE(BombaWaveEfekt, StartSize, EndSize, StartColor, SpriteR, Kontener, time, PartToChangeSpeed)

void BombaWaveEfekt::StartEfekt(float startSize, float endSize, Color startColor, float seconds) {
    StartSize = startSize;
    EndSize = endSize;
    StartColor = startColor;
    time = seconds;
    // Tweens of an earlier run must go before the new start values are set, or they would work
    // against them.
    Tweens::Kill(SpriteR, true);
    Tweens::Kill(Kontener, true);
    Kontener->SetLocalScale(StartSize);
    Tweens::Scale(Kontener, EndSize, time).OnComplete([this] {
        Pool* pool = Pools::Find("P");
        if (pool && pool->Gave(object)) pool->GiveBack(object);
    });
    SpriteR->color = StartColor;
    Tweens::To(SpriteR, SpriteR->color, StartColor.WithAlpha(0), time).SetEase(Ease::OutQuad);
    // A wave of 0.5 s gives speed 2; the floor limits it to 100.
    for (const Ref<ParticleSystem>& system : PartToChangeSpeed) system->simulationSpeed = 1 / std::max(time, 0.01f);
}
