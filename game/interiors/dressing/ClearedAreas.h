#pragma once

#include <array>

#include "engine/object/Component.h"
#include "engine/object/Object.h"
#include "engine/physics/Layers.h"

class BoxCollider;
class Collider;
class SpriteRenderer;

// Goes when something else stands where it does, once the interior is built.
class CheckCollisionAndDisable : public Component {
public:
    Ref<BoxCollider> MyKollider;
    LayerMask MaskaDoSprawdzenia = LayerMask(0);
    float offset = 0.1f;                       // smaller by this, so that neighbours don't count
    void CheckCollision();
    void OnEnable();
    void OnDisable();
};

// Takes away what stands in an area, four things at most, once the interior is built.
class WylaczKolderyNaTymObszarze : public Component {
public:
    Ref<SpriteRenderer> KolideObszar;          // the area
    float SizeOffset = 0.9f;                   // this part of it
    LayerMask MaskaDoSprawdzenia = LayerMask(0);
    std::array<Ref<Collider>, 4> KolidujaceObiekty;
    void OnEnable();
    void OnDisable();

private:
    void OnBuilt() { StartRoutine(Clear()); }
    Routine Clear();
};
