#include "engine/object/Describe.h"
#include "game/combat/damage/Life.h"
#include "game/common/MyFunction.h"
#include "game/effects/EfektRozw.h"
#include "game/enemies/minds/Conventions.h"

// Gives those about it some of their life back.
class HealFriends : public TreeAction {
public:
    Shared_Object Care;        // its effect shows on whoever is healed
    float Reach = 14;          // world units
    int Amount = 4;            // hit points
    TaskStatus OnUpdate() override {
        const Ref<EfektRozw> effect = Care->Get<EfektRozw>();
        for (const Ref<Object>& friendly : MyFunction::Shared()->EnemyList) {
            const Ref<Life> life = friendly && friendly != Ref<Object>(object) ? friendly->Get<Life>() : nullptr;
            if (!life || life->LifeT >= life->Full() || Distance(friendly->Position(), Position()) > Reach) continue;
            life->SetLife_(std::min(life->LifeT + Amount, life->Full()));
            effect->RozwalTo(friendly->Position());
        }
        return TaskStatus::Success;
    }
};

DESCRIBE_FROM(HealFriends, TreeTask, Care, Reach, Amount)
