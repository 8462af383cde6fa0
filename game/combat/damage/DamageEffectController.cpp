/*
 * Keeps the number of visible damage marks in step with lost life. ProcessLifeChanges works out
 * how many should show and hides or adds the difference, adding those nearest to the given point.
 * The indices in itemIndexList must match the marks that are switched on, as their number is taken
 * for the count now showing. InitializeScene brings both back to zero.
 */
#include "game/combat/damage/DamageEffectController.h"

#include <numeric>

#include "engine/object/Describe.h"
#include "engine/object/Pool.h"
#include "game/effects/EfektRozw.h"

DESCRIBE(DamageEffectController, containersWithItems, InitializeScene)

void DamageEffectController::OnCreate() {
    for (const Ref<Object>& container : containersWithItems) {
        for (Object* mark : container->Children()) item2DList.emplace_back(mark);
    }
}

void DamageEffectController::Start() {
    Pool* pool = Pools::Find("P");
    // One that came from the pool is reset by OnTaken instead.
    if (!pool || !pool->Gave(object)) InitializeScene();
}

void DamageEffectController::InitializeScene() {
    // No real count equals -100, so the call below isn't skipped as unchanged.
    lastItemCount = -100;
    itemIndexList.resize(item2DList.size());
    // Pretends that all marks show. With 5 marks and full life, 0 are wanted and 5 count as shown,
    // so Hide(5) goes through them all.
    std::iota(itemIndexList.begin(), itemIndexList.end(), 0);
    ProcessLifeChanges(1, 1, {});
    for (const Ref<Object>& container : containersWithItems) container->SetActive(true);
    // Hide passes over marks that were already off and leaves their indices behind, so the rest is
    // dropped here.
    itemIndexList.clear();
}

void DamageEffectController::ProcessLifeChanges(float currentLife, float maxLife, Vector3 position) {
    if (item2DList.empty()) return;
    // With 8 marks and 25 of 100 life left, 0.75 * 8 = 6 should show.
    int wanted = RoundToInt((1 - currentLife / maxLife) * static_cast<float>(item2DList.size()));
    if (wanted == lastItemCount) return;
    int shown = static_cast<int>(itemIndexList.size());
    if (shown > wanted) Hide(shown - wanted);
    for (; shown < wanted; ++shown) ShowNearest(position);
    lastItemCount = wanted;
}

// Takes marks in list order, not by distance, and skips those already off without counting them.
void DamageEffectController::Hide(int count) {
    for (size_t i = 0; i < item2DList.size() && count > 0; ++i) {
        if (!item2DList[i]->ActiveSelf()) continue;
        item2DList[i]->SetActive(false);
        std::erase(itemIndexList, static_cast<int>(i));
        --count;
    }
}

void DamageEffectController::ShowNearest(Vector3 position) {
    int nearest = -1;
    float best = Infinity;
    for (size_t i = 0; i < item2DList.size(); ++i) {
        float distance = (item2DList[i]->Position() - position).LengthSquared();
        if (item2DList[i]->ActiveSelf() || distance >= best) continue;
        best = distance;
        nearest = static_cast<int>(i);
    }
    // All show already. This happens when life falls below zero: at -10 of 100, 10 marks would
    // have to become 11.
    if (nearest < 0) return;
    Ref<Object> mark = item2DList[static_cast<size_t>(nearest)];
    mark->SetActive(true);
    itemIndexList.push_back(nearest);
    if (Ref<EfektRozw> effect = mark->Get<EfektRozw>()) effect->RozwalTo(mark->Position());
}
