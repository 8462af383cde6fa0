/*
 * Switches a wall block between whole and destroyed. Damage that brings its life below 1 leads
 * through Zabij, which opens the block, plays the effect and raises OnZabity; Napraw closes it
 * again. Both ways go through SetSolid, which keeps collider, light, look and walking paths in
 * step.
 */
#include "game/ship/walls/BoxLife.h"

#include "engine/ai/Paths.h"
#include "engine/math/Random.h"
#include "engine/object/Describe.h"
#include "engine/physics/Collider.h"
#include "engine/render/Lighting.h"
#include "engine/tiles/Tilemap.h"
#include "game/common/MyFunction.h"
#include "game/effects/EfektRozw.h"

DESCRIBE(BoxLife, JestemTailsem, MaskaDoWylaczenia, ID_, LifeT, MyFunctionSkr, SkrawkiDoZespamowania, Col, WlaczGdyZabity, EfektRozw_, SkalaToAddToSkrawek,
         SkrawekScaleRange, OnZabity, Napraw)

void BoxLife::Start() {
    if (JestemTailsem && !TileMapParent) TileMapParent = object->GetAbove<Tilemap>(true);
}

Vector3 BoxLife::Middle() const { return Col ? object->PointToWorld(Vector3(Col->Offset())) : object->Position(); }

void BoxLife::TakeDamage(DamageInfo& damageInfo) {
    LastDamageInfo = damageInfo;
    LifeT -= damageInfo.Damage;
    if (LifeT < 1) Zabij(damageInfo);
}

void BoxLife::Zabij(DamageInfo& damageInfo) {
    if (isDestroyed) return;
    // Sets isDestroyed, so that further hits on the open block end at the test above and OnZabity
    // isn't raised again.
    WylaczTakJakbyBylZabity();
    if (damageInfo.DamageTypeT != DamageType::WylaczBezEfektu && EfektRozw_) {
        Vector3 away = damageInfo.Obiekt ? object->Position() - damageInfo.Obiekt->Position() : Vector3();
        away.z = 0;
        EfektRozw_->RozwalTo(EfektRozw_->object->Position(), away);
    }
    OnZabity(this);
}

void BoxLife::WylaczTakJakbyBylZabity() {
    if (isDestroyed || ZespamowaneSkrawki) return;
    isDestroyed = true;
    SetSolid(false);
    if (Ref<Tilemap> map = JestemTailsem ? TileMapParent : nullptr) {
        Cell cell = map->WorldToCell(object->Position());
        // Kept before the cell is emptied, since Napraw puts this very tile back.
        UzyteTilemap = map->GetTile(cell);
        map->SetTile(cell, nullptr);
    }
    if (EfektRozw_ && MyFunctionSkr) {
        float scale = SkalaToAddToSkrawek + Random::Range(-1.1f, 0.0f);
        ZespamowaneSkrawki = MyFunctionSkr->SpamujSkrawek(object, EfektRozw_->object->Position(), scale, SkrawekScaleRange);
    }
}

// Life isn't refilled, so whoever repairs sets LifeT as well, as ForFix::Naprawiony does.
void BoxLife::Napraw() {
    isDestroyed = false;
    SetSolid(true);
    if (JestemTailsem && TileMapParent && UzyteTilemap) TileMapParent->SetTile(TileMapParent->WorldToCell(object->Position()), UzyteTilemap);
    Destroy(ZespamowaneSkrawki);
    ZespamowaneSkrawki = nullptr;
}

void BoxLife::SetSolid(bool solid) {
    if (Col) Col->SetEnabled(solid);
    if (Ref<LightBlocker> shade = object->Get<LightBlocker>()) shade->SetEnabled(solid);
    if (MaskaDoWylaczenia) MaskaDoWylaczenia->SetActive(solid);
    constexpr float Side = 5;
    Vector2 at = object->Position().XY();
    // After the collider has changed, as paths depend on it. A block at (10, 4) refreshes the
    // square from (7.5, 1.5) to (12.5, 6.5).
    Paths::Refresh({at.x - Side / 2, at.y - Side / 2, Side, Side});
}
