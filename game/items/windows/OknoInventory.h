#pragma once

#include <vector>

#include "engine/object/Component.h"

class RectTransform;

// What the captain has in his own purse: a page of the inventory.
class OknoInventory : public Component {
public:
    Ref<Object> PrefabIkon;         // template of one resource
    Ref<RectTransform> Grid;
    Ref<Object> empty;              // shown when there is nothing
    void SpamujToCoMam();
    void OnEnable() { SpamujToCoMam(); }

private:
    std::vector<Ref<Object>> icons;
};
