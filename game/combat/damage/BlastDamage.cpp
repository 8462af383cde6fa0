#include "game/combat/damage/BlastDamage.h"

#include <array>

#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "game/common/fights/Contracts.h"

DESCRIBE(BlastDamage, Damage, radius, push, Wrog, DamageType, Hurt)

void BlastDamage::Hurt() {
    std::array<Ref<Collider>, 32> found;
    Vector2 middle = object->Position().XY();
    int count = Physics::OverlapCircle(middle, radius, Wrog, found);
    for (int i = 0; i < count; ++i) {
        const Ref<Collider>& one = found[static_cast<size_t>(i)];
        Ref<ITakeDamage> receiver = one ? one->object->Get<ITakeDamage>() : nullptr;   // it may have gone with the one before
        if (!receiver) continue;
        Vector2 point = one->ClosestPoint(middle);
        DamageInfo hit(object, Damage, 0, one->GetBounds().center.XY() - middle, push, DamageType, point);
        receiver->TakeDamage(hit);
    }
}
