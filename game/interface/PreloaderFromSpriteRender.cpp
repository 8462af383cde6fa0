/*
 * Moves a bar's width to a share of its full width over a short time; a new value stops the former
 * movement and goes on from the width reached.
 */
#include "game/interface/PreloaderFromSpriteRender.h"

#include "engine/object/Describe.h"
#include "engine/render/SpriteRenderer.h"
#include "engine/time/Time.h"
#include "engine/ui/WorldText.h"

DESCRIBE(PreloaderFromSpriteRender, spriteRenderer, changeDuration, originalWidth, Text, CurrentWidth, Set)

void PreloaderFromSpriteRender::Set(float pct) {
    running.Stop();
    if (object->Active()) running = StartRoutine(Change(pct));
}

Routine PreloaderFromSpriteRender::Change(float pct) {
    float wanted = originalWidth * pct;
    for (float elapsed = 0; elapsed < changeDuration; elapsed += Time::Delta()) {
        // Closes a growing share of the gap that is left: none at first, half at 0.05 of 0.1 s.
        CurrentWidth += Clamp01(elapsed / changeDuration) * (wanted - CurrentWidth);
        spriteRenderer->size.x = CurrentWidth;
        co_await NextFrame();
    }
    if (Text) Text->SetText(std::to_string(RoundToInt(pct * 100)) + "%");
    CurrentWidth = spriteRenderer->size.x = wanted;
}
