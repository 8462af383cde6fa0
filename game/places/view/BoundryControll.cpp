/*
 * Puts wall objects on the edges of a rectangle, switches them on and off, and reads from the top
 * one how high the captain may go. They stay off from OnCreate until SetBoundry.
 */
#include "game/places/view/BoundryControll.h"

#include "engine/data/Log.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"

DESCRIBE(BoundryControll, BoundrysControll, WylaczBoundry)

void BoundryControll::OnCreate() {
    instance = this;
    WylaczBoundry();
}

void BoundryControll::SetBoundry(Vector3 Center, float Top, float Bottom, float Left, float Right) {
    // Same order as BoundrysControll, as walls and places are paired by index; a shorter list gets
    // just the first places.
    const Vector3 places[] = {{Center.x, Top, Center.z}, {Center.x, Bottom, Center.z}, {Left, Center.y, Center.z}, {Right, Center.y, Center.z}};
    for (size_t i = 0; i < std::min(BoundrysControll.size(), std::size(places)); ++i) {
        BoundrysControll[i]->SetPosition(places[i]);
        BoundrysControll[i]->SetActive(true);
    }
    Log::Message("SetBoundry");
}

void BoundryControll::WylaczBoundry() {
    for (const Ref<Object>& wall : BoundrysControll) {
        if (wall) wall->SetActive(false);
    }
}

float BoundryControll::Sky() {
    const Ref<Object> top = instance && !instance->BoundrysControll.empty() ? instance->BoundrysControll[0] : nullptr;
    return top && top->Active() ? top->Get<Collider>()->GetBounds().Min().y : Infinity;
}
