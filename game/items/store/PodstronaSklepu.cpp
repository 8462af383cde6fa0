/*
 * Describes shop pages, their categories, the library of pages and the sets of items by area to
 * the engine.
 */
#include "game/items/store/PodstronaSklepu.h"

#include "engine/object/Describe.h"
#include "engine/render/Sprite.h"
#include "game/items/store/SO_StoreItem.h"

DESCRIBE_ENUM(PodstronaSklepu::Kategorie, Budynki, Ogrod, Guns, Handel)
DESCRIBE(PodstronaSklepu, Ikonka, kategoria, StoreItems)
DESCRIBE(Bibl_PodstronSklepu, PodstronySklepu)
DESCRIBE(KompZestawStoreI, StoreItem, OdKtoregoLewelu)
DESCRIBE(ZestawStoreItemsow, Zestaw)
