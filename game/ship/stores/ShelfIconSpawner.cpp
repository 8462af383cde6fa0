/*
 * Lays out a grid of icons for one resource and remembers them, so that the next call can replace
 * them.
 */
#include "game/ship/stores/ShelfIconSpawner.h"

#include <algorithm>
#include <utility>

#include "engine/object/Describe.h"
#include "engine/render/SpriteRenderer.h"
#include "game/common/goods/Bibl_AllZasoby.h"

DESCRIBE(ShelfIconSpawner, maxPrzedmiotowWRzedzie, odlegloscPozioma, odlegloscPionowa, PrefabSprajt, StartingPoint, MnoznikSkaliIkonek, SpawnIcons, ClearShelf)

void ShelfIconSpawner::SpawnIcons(int liczbaIkon, Zasoby::ItemType typ) {
    // The old icons go first, so a resource without data leaves nothing on show.
    ClearShelf();
    Shared<ZasobData> data = Assets::Find<Bibl_AllZasoby>("AllZasoby")->GetZasobyData(typ);
    if (!data) return;
    Vector3 start = object->PointToLocal(StartingPoint->Position());
    // At least one, because the row length divides below.
    int inRow = std::max(1, maxPrzedmiotowWRzedzie);
    for (int i = 0; i < liczbaIkon; ++i) {
        Ref<Object> icon = Copy(PrefabSprajt, Ref<Object>(object));
        // With five in a row, icon 7 lands in column 2 of row 1, both counted from 0.
        icon->SetLocalPosition(start + Vector3(odlegloscPozioma * static_cast<float>(i % inRow), odlegloscPionowa * static_cast<float>(i / inRow)));
        icon->SetLocalScale({data->SkalaIkonki * MnoznikSkaliIkonek, data->SkalaIkonki * MnoznikSkaliIkonek, 1});
        icon->Get<SpriteRenderer>()->sprite = data->icon;
        spawnedIcons.push_back(icon);
    }
}

void ShelfIconSpawner::ClearShelf() {
    for (const Ref<Object>& icon : std::exchange(spawnedIcons, {})) DestroyNow(icon);
}
