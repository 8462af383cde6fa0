#pragma once

#include <vector>

#include "engine/object/Component.h"
#include "game/common/goods/Zasoby.h"

// Shows so many pictures of a resource in rows: what a machine needs for its next piece.
class ShelfIconSpawner : public Component {
public:
    int maxPrzedmiotowWRzedzie = 5;                       // in a row
    float odlegloscPozioma = 1, odlegloscPionowa = 1;     // world units
    Ref<Object> PrefabSprajt;                             // template: a SpriteRenderer
    Ref<Object> StartingPoint;
    float MnoznikSkaliIkonek = 1;

    void SpawnIcons(int liczbaIkon, Zasoby::ItemType typ);
    void ClearShelf();

private:
    std::vector<Ref<Object>> spawnedIcons;
};
