#pragma once

#include <vector>

#include "engine/math/Vector.h"
#include "engine/object/Component.h"
#include "engine/object/Object.h"
#include "engine/physics/Layers.h"
#include "game/common/fights/Contracts.h"
#include "game/common/OnLayer.h"

class Collider;
class EfektRozw;
class SpriteRenderer;

// A plate of a back wall: whatever hits it, it bursts, and space shows behind it.
class TloForDestr : public Component, public ITakeDamage {
public:
    Ref<Collider> Kol;
    Ref<Object> SkrawekToWlacz;                            // what is left of it; may be none
    Ref<Object> ObjDoWylaczenia;
    std::vector<Ref<EfektRozw>> EfektyDoRozw;
    std::vector<Ref<SpriteRenderer>> SprajtyDoWylaczenia;
    std::vector<Ref<Object>> GameObjDoWylaczenia;
    Vector3 Dir{0, 1, 0};                                  // where its pieces fly

    int ID() const override { return 0; }
    int HitPoints() const override { return 0; }
    void TakeDamage(DamageInfo& damageInfo) override;
    void Rozwal(const Ref<Object>& o);                     // bursts, away from this
    void Rozwal();
    void WylaczPoCichu();                                  // is gone, without a sound
};

// Takes away the plate behind something that is put there.
class UsunTloPodSpodem : public Component {
public:
    Ref<SpriteRenderer> boundry;                           // its area
    LayerMask maska = LayerMask::Of({OnLayer::BackWalls});
    void CheckCollisionWithLayer();
};
