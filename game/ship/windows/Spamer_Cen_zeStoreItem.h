#pragma once

#include <string>
#include <vector>

#include "engine/object/Component.h"

class CustomHorizontalLayoutGroup;
class IleTextAndIcon;
class SO_StoreItem;

// A row of what something costs: of each resource how much, and how much of it there is, "20 (27)".
class Spamer_Cen_zeStoreItem : public Component {
public:
    Ref<Object> PrefabIleTextAndIcon;                        // template of one price
    Ref<CustomHorizontalLayoutGroup> horizontalLayGroupCustom;
    std::vector<Ref<IleTextAndIcon>> ListaZespamowanych;     // the prices, in their order
    Ref<SO_StoreItem> So;
    std::string enough = "#8571C8", tooLittle = "#8571C8";   // the colour of what there is

    void SpamCene(Ref<SO_StoreItem> item);
    void DeleteCene();
};
