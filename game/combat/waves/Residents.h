#pragma once

#include <vector>

#include "engine/object/Component.h"
#include "game/combat/waves/EnemyGroup.h"

// Who lives on a planet, or what stands there: one kind on each, when the captain comes. The object that has it wakes when he
// has left the lander.
class Residents : public Component {
public:
    std::vector<EnemyGroup> kinds;   // each is sure to be met in the zone from which on it lives anywhere
    float farAway = 14;              // world units from the captain, at least

    void Start();
    void OnDisable();

private:
    const EnemyGroup* OfThisPlanet() const;
    std::vector<Ref<Object>> placed;
};
