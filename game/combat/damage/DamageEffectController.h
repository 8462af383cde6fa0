#pragma once

#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"

class Pool;

// Marks of damage on an actor: the more life it has lost, the more of them show.
class DamageEffectController : public Component {
public:
    std::vector<Ref<Object>> containersWithItems;   // their children are the marks
    std::vector<Ref<Object>> item2DList;            // all of them
    std::vector<int> itemIndexList;                 // those that show

    // New ones appear nearest to the point.
    void ProcessLifeChanges(float currentLife, float maxLife, Vector3 position);
    void InitializeScene();                         // none shows

    void OnCreate();
    void Start();
    void OnTaken(Pool&) { InitializeScene(); }

private:
    void Hide(int count);
    void ShowNearest(Vector3 position);
    int lastItemCount = -100;                       // wanted; -100: not yet asked
};
