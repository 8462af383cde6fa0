/*
 * Turns a seed into pictures; a set derives a seed for each decoration from its own and the
 * decoration's place in the list.
 */
#include "game/interiors/dressing/Ozdoba.h"

#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/render/Sprite.h"
#include "engine/render/SpriteRenderer.h"

DESCRIBE(Ozdoba, RandSpritesToLoad, SpriteRendKontener, Losuj)
DESCRIBE(ZestawOzdob, FindAllOzdoby)

void Ozdoba::Losuj(int Seed) {
    if (RandSpritesToLoad.empty()) return;
    SpriteRendKontener->sprite = RandSpritesToLoad[static_cast<size_t>(SeededRandom(Seed).Range(0, static_cast<int>(RandSpritesToLoad.size())))];
}

void ZestawOzdob::Losuj(int Seed) {
    constexpr uint32_t Apart = 2654435761u;   // first draws of neighbouring seeds are alike
    FindAllOzdoby();
    auto seed = static_cast<uint32_t>(Seed);
    // Unsigned sums wrap around and the shift makes them fit a positive int: seed 0 gives
    // 1327217880, then 506952113.
    for (const Ref<Ozdoba>& one : Ozdoby) one->Losuj(static_cast<int32_t>((seed += Apart) >> 1));
}
