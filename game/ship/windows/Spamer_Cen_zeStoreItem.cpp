#include "game/ship/windows/Spamer_Cen_zeStoreItem.h"

#include "engine/object/Describe.h"
#include "game/hud/counters/IleTextAndIcon.h"
#include "game/items/store/SO_StoreItem.h"
#include "game/ui/pieces/Rows.h"

DESCRIBE(Spamer_Cen_zeStoreItem, PrefabIleTextAndIcon, horizontalLayGroupCustom, SpamCene)

void Spamer_Cen_zeStoreItem::SpamCene(Ref<SO_StoreItem> item) {
    So = item;
    const std::vector<ZasobyInfo>& price = item->priceData.ItemsList;
    while (ListaZespamowanych.size() > price.size()) {
        Destroy(Ref<Object>(ListaZespamowanych.back()->object));
        ListaZespamowanych.back()->object->SetActive(false);
        ListaZespamowanych.pop_back();
    }
    for (size_t i = 0; i < price.size(); ++i) {
        if (i == ListaZespamowanych.size()) ListaZespamowanych.push_back(Copy(PrefabIleTextAndIcon, horizontalLayGroupCustom->object)->Get<IleTextAndIcon>());
        std::string have = i < item->ToCoMam.size() ? std::to_string(item->ToCoMam[i].ilosc) : "0";
        ListaZespamowanych[i]->UpdateText(price[i].Type, std::to_string(price[i].ilosc) + " <color=#8571C8><size=60%><voffset=0.2em>(" + have + ")");
    }
    horizontalLayGroupCustom->LayoutElements();
}

void Spamer_Cen_zeStoreItem::DeleteCene() {
    for (const Ref<IleTextAndIcon>& one : ListaZespamowanych) Destroy(Ref<Object>(one->object));
    ListaZespamowanych.clear();
}
