/*
 * Fills a page with one icon for each resource that the purse holds at least one of, in three
 * sections. SpamujToCoMam destroys the icons of the last run and builds all sections anew, and
 * OnEnable calls it each time, so the counts are those of the moment the page was enabled.
 */
#include "game/items/windows/OknoInventory.h"

#include "engine/object/Describe.h"
#include "engine/ui/RectTransform.h"
#include "game/common/goods/Bibl_AllZasoby.h"
#include "game/interface/IleTextAndIcon.h"
#include "game/items/store/MyResources.h"

DESCRIBE(OknoInventory, PrefabIkon, CurrencyTitle, ItemsTitle, PopulationTitle, GridCurrency, GridItems, GridPopulation, empty)

void OknoInventory::SpamujToCoMam() {
    for (const Ref<Object>& icon : icons) Destroy(icon);
    icons.clear();
    const Bibl_AllZasoby& all = *Assets::Find<Bibl_AllZasoby>("AllZasoby");
    auto show = [this](const Ref<Object>& title, const Ref<RectTransform>& grid, const Map<Zasoby::ItemType, Shared<ZasobData>>& kinds) {
        const size_t before = icons.size();
        for (const auto& [type, record] : kinds) {
            // Without a purse all counts are 0, and only the empty note is left.
            const int count = MojeZasoby::instance ? MojeZasoby::instance->myResources->GetItemsAmmount(type) : 0;
            if (count < 1) continue;
            icons.push_back(Copy(PrefabIkon, grid->object));
            icons.back()->SetActive(true);
            icons.back()->Get<IleTextAndIcon>()->UpdateText(type, std::to_string(count));
        }
        // 4 icons before and 4 after mean that this section added none, so it hides.
        title->SetActive(icons.size() > before);
        grid->object->SetActive(icons.size() > before);
    };
    show(CurrencyTitle, GridCurrency, all.CurrencyItems);
    show(ItemsTitle, GridItems, all.ItemsDict);
    show(PopulationTitle, GridPopulation, all.PopulationDict);
    empty->SetActive(icons.empty());
}
