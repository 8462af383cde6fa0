/*
 * Shows the price of a store item as a row of entries, one per resource, and keeps entries from
 * the item shown before where it can. SpamCene first brings the list to the price's length, then
 * writes the texts and only after that measures and scales the row, as the widths depend on the
 * texts. DeleteCene empties the row, so that the next SpamCene copies its entries afresh from the
 * template.
 */
#include "game/ship/windows/Spamer_Cen_zeStoreItem.h"

#include <algorithm>

#include "engine/object/Describe.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "engine/ui/RectTransform.h"
#include "game/interface/IleTextAndIcon.h"
#include "game/interface/Rows.h"
#include "game/interface/texts/TextSize.h"
#include "game/items/store/SO_StoreItem.h"

DESCRIBE(Spamer_Cen_zeStoreItem, PrefabIleTextAndIcon, horizontalLayGroupCustom, enough, tooLittle, SpamCene)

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
        // ToCoMam is matched to the price by index; where it is shorter, the amount counts as 0.
        const int have = i < item->ToCoMam.size() ? item->ToCoMam[i].ilosc : 0;
        const std::string& color = have >= price[i].ilosc ? enough : tooLittle;
        const std::string there = "<color=" + color + "><size=60%><voffset=0.2em>(" + std::to_string(have) + ")";
        ListaZespamowanych[i]->UpdateText(price[i].Type, std::to_string(price[i].ilosc) + " " + there);
    }
    // Side by side as wide as they are, and smaller where that is too wide.
    float width = 1;
    for (const Ref<IleTextAndIcon>& one : ListaZespamowanych) {
        RectTransform& place = *RectTransform::Of(*one->object);
        place.SetSizeDelta({one->icon->Rectangle().Size().x + one->textS->Text->Rectangle().Size().x, place.SizeDelta().y});
        width += place.SizeDelta().x + horizontalLayGroupCustom->spacing;
    }
    horizontalLayGroupCustom->LayoutElements();
    Object& row = *horizontalLayGroupCustom->object;
    // Only ever shrinks: a row 300 wide whose entries bring width to 400 is scaled to 0.75. As
    // width starts at 1, an empty price doesn't divide by zero.
    row.SetLocalScale(std::min(1.0f, RectTransform::Of(row)->Size().x / width));
}

void Spamer_Cen_zeStoreItem::DeleteCene() {
    for (const Ref<IleTextAndIcon>& one : ListaZespamowanych) Destroy(Ref<Object>(one->object));
    ListaZespamowanych.clear();
}
