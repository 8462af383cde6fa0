#pragma once

#include "engine/object/Component.h"
#include "engine/physics/Layers.h"
#include "game/planet/building/ICanIPlaceThis.h"
#include "game/planet/building/I_OnOsadzony.h"

class Collider;
class SpriteRenderer;

// On a building that may stand wherever it touches nothing, or only on the ground.
class SprawdzjCzyNieNachodzeNaColiider : public Component, public ICanIPlaceThis, public I_OnOsadzony {
public:
    LayerMask MaskaZKtorymiNieMozeKolidowac = LayerMask(0);   // what it may not touch
    LayerMask Podloze = LayerMask(0);                         // this has to be below all of it; none: it may hang in the air
    Ref<SpriteRenderer> Boundry;                              // its picture is as large as the room it needs
    Ref<Collider> KolideryDoIgnorowania;                      // this one is no hindrance

    bool CanIPlaceThis() override;
    void OnOsadzony() override;   // nothing low grows behind it
};
