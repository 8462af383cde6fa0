#pragma once

#include <vector>

#include "engine/object/Component.h"

// Shows one of its children, chosen by chance or by a seed.
class RandomChildActivator : public Component {
public:
    std::vector<Ref<Object>> children;
    int randomizationId = 0;              // added to seeds
    bool useSeed = false;                 // waits for one
    bool DestroyNiePotrzebne = false;     // the others go for good after a seeded choice
    int Index = 0;                        // the child shown by stepping

    void InitializeChildrenList();
    void ActivateRandomChild();
    void ActivateRandomChildWithSeed(int seed);
    void AktivateNextChild();
    void ActivateChildAtIndex(int index);   // none for one that isn't there
    void DeactivateAllChildren();
    void UsunNiePotrzenme();

    void OnCreate() { InitializeChildrenList(); }
    void OnEnable();
};
