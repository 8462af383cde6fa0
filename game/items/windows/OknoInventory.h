#pragma once

#include <vector>

#include "engine/object/Component.h"

class RectTransform;

// What the captain has in his own purse: a page of the inventory.
class OknoInventory : public Component {
public:
    Ref<Object> PrefabIkon;         // template of one resource
    Ref<Object> CurrencyTitle, ItemsTitle, PopulationTitle;               // seen when there is something below them
    Ref<RectTransform> GridCurrency, GridItems, GridPopulation;
    Ref<Object> empty;              // seen when there is nothing at all
    void SpamujToCoMam();
    void OnEnable() { SpamujToCoMam(); }

private:
    std::vector<Ref<Object>> icons;
};
