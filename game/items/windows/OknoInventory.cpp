#include "game/items/windows/OknoInventory.h"

#include "engine/object/Describe.h"
#include "engine/ui/RectTransform.h"
#include "game/hud/counters/IleTextAndIcon.h"
#include "game/items/store/Bibl_AllZasoby.h"
#include "game/items/store/MyResources.h"

DESCRIBE(OknoInventory, PrefabIkon, Grid, empty)

void OknoInventory::SpamujToCoMam() {
    for (const Ref<Object>& icon : icons) Destroy(icon);
    icons.clear();
    const Bibl_AllZasoby& all = *Assets::Find<Bibl_AllZasoby>("AllZasoby");
    if (MojeZasoby::instance) {
        for (const auto* kinds : {&all.CurrencyItems, &all.ItemsDict, &all.PopulationDict}) {
            for (const auto& [type, record] : *kinds) {
                int count = MojeZasoby::instance->myResources->GetItemsAmmount(type);
                if (count < 1) continue;
                icons.push_back(Copy(PrefabIkon, Grid->object));
                icons.back()->SetActive(true);
                icons.back()->Get<IleTextAndIcon>()->UpdateText(type, std::to_string(count));
            }
        }
    }
    empty->SetActive(icons.empty());
}
