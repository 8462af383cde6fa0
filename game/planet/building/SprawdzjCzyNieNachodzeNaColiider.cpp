#include "game/planet/building/SprawdzjCzyNieNachodzeNaColiider.h"

#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/physics/Physics.h"
#include "engine/render/SpriteRenderer.h"

DESCRIBE(SprawdzjCzyNieNachodzeNaColiider, MaskaZKtorymiNieMozeKolidowac, Boundry, KolideryDoIgnorowania)

bool SprawdzjCzyNieNachodzeNaColiider::CanIPlaceThis() {
    Bounds room = Boundry->WorldBounds();
    Ref<Collider> found[2];
    int count = Physics::OverlapBox(room.center.XY(), room.Size().XY(), 0, ContactFilter(MaskaZKtorymiNieMozeKolidowac), found);
    return count == 0 || (count == 1 && found[0] == KolideryDoIgnorowania);
}
