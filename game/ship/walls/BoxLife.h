#pragma once

#include "engine/math/Vector.h"
#include "engine/object/AuthoredEvent.h"
#include "engine/object/Component.h"
#include "game/common/fights/Contracts.h"

class Collider;
class EfektRozw;
class MyFunction;
class Tile;
class Tilemap;

// One block of a ship's wall. Shot to pieces, it lets everybody through until it is repaired.
class BoxLife : public Component, public ITakeDamage {
public:
    bool JestemTailsem = false;             // it is a tile of the map above it
    Ref<Tilemap> TileMapParent;
    Ref<Object> MaskaDoWylaczenia;          // its look while it is whole
    int ID_ = 0;
    int LifeT = 1;
    DamageInfo LastDamageInfo;
    Ref<MyFunction> MyFunctionSkr;
    Ref<Object> SkrawkiDoZespamowania;      // template: what hangs in the hole
    Ref<Object> ZespamowaneSkrawki;         // it, while the block is destroyed
    Ref<Collider> Col;
    Ref<Object> WlaczGdyZabity;
    Ref<EfektRozw> EfektRozw_;              // plays when it breaks
    float SkalaToAddToSkrawek = 1;
    Vector2 SkrawekScaleRange{1, 1};
    AuthoredEvent<Ref<BoxLife>> OnZabity;   // it was destroyed

    int ID() const override { return ID_; }
    int HitPoints() const override { return LifeT; }
    void TakeDamage(DamageInfo& damageInfo) override;
    void Zabij(DamageInfo& damageInfo);
    void WylaczTakJakbyBylZabity();         // destroyed, without effect and without telling
    void Napraw();                          // whole again; its life stays as it is
    bool IsDestroyed() const { return isDestroyed; }
    Vector3 Middle() const;                 // of what is solid; it fills only a part of its cell

    void Start();

private:
    void SetSolid(bool solid);
    bool isDestroyed = false;
    Ref<Tile> UzyteTilemap;                 // its tile, taken out while it is destroyed
};
