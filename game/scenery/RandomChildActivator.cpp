/*
 * Keeps one child of an object active. The list is filled on creation; enabling then picks at
 * random, unless useSeed leaves the choice to a later call with a seed. Random, seeded and stepped
 * choices end in ActivateChildAtIndex, which first switches all off.
 */
#include "game/scenery/RandomChildActivator.h"

#include "engine/Engine.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"

DESCRIBE(RandomChildActivator, children, randomizationId, useSeed, DestroyNiePotrzebne, Index, ActivateRandomChild, AktivateNextChild, ActivateChildAtIndex)

void RandomChildActivator::InitializeChildrenList() { children.assign(object->Children().begin(), object->Children().end()); }

void RandomChildActivator::OnEnable() {
    if (!useSeed) ActivateRandomChild();
}

void RandomChildActivator::DeactivateAllChildren() {
    for (const Ref<Object>& child : children) {
        if (child) child->SetActive(false);
    }
}

void RandomChildActivator::ActivateChildAtIndex(int index) {
    DeactivateAllChildren();
    if (index >= 0 && index < static_cast<int>(children.size())) children[static_cast<size_t>(index)]->SetActive(true);
}

void RandomChildActivator::ActivateRandomChild() {
    if (!children.empty()) ActivateChildAtIndex(Random::Range(0, static_cast<int>(children.size())));
}

void RandomChildActivator::ActivateRandomChildWithSeed(int seed) {
    // The same seed, id and child count give the same child; different ids let activators share
    // one seed.
    if (!children.empty()) ActivateChildAtIndex(SeededRandom(seed + randomizationId).Range(0, static_cast<int>(children.size())));
    UsunNiePotrzenme();
}

void RandomChildActivator::UsunNiePotrzenme() {
    if (!Engine::Playing() || !DestroyNiePotrzebne) return;
    std::erase_if(children, [](const Ref<Object>& child) {
        // Tests the child's own state, so an inactive parent doesn't make the chosen one look
        // unwanted. Afterwards the list holds just the survivor.
        bool goes = !child || !child->ActiveSelf();
        if (goes) Destroy(child);
        return goes;
    });
}

void RandomChildActivator::AktivateNextChild() {
    InitializeChildrenList();
    if (children.empty()) return;
    // Three children go 1, 2, 0 from the initial Index of 0. Random choices don't move Index.
    Index = (Index + 1) % static_cast<int>(children.size());
    ActivateChildAtIndex(Index);
}
