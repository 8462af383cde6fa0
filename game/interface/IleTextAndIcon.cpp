/*
 * Shows an amount next to its resource's icon and explains the resource on demand. UpdateText
 * loads an icon only when the resource changes, writes the amount and, if textS asks for it, lays
 * the row out again. ShowMissed decides which explanation TellWhatFor gives.
 */
#include "game/interface/IleTextAndIcon.h"

#include "engine/Engine.h"
#include "engine/language/Language.h"
#include "engine/object/Describe.h"
#include "engine/render/Sprite.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/common/Actions.h"
#include "game/common/goods/Bibl_AllZasoby.h"
#include "game/interface/Rows.h"
#include "game/interface/texts/TextSize.h"

DESCRIBE(IleTextAndIcon, icon, coins, plate, plateWhenMissed, textS, horizontalLayGroupCustom, TellWhatFor)

void IleTextAndIcon::ShowMissed(bool on) {
    missed = on;
    if (plateWhenMissed) object->Get<Picture>()->SetSprite(on ? plateWhenMissed : plate);
}

std::string IleTextAndIcon::HereOrOnAPhone(const std::string& term) { return Engine::IsPhone() && Language::Has(term + "/Phone") ? term + "/Phone" : term; }

void IleTextAndIcon::TellWhatFor() {
    const std::string use = (missed ? "Missed/" : "UseOf/") + std::string(Zasoby::NameOf(WczytanaIkona));
    // The plain term has to exist; a phone text alone is not enough.
    if (Language::Has(use)) Actions::Warn.Raise(Language::Text(HereOrOnAPhone(use)));
}

void IleTextAndIcon::UpdateText(Zasoby::ItemType Jaki, const std::string& Ile) {
    // Taken once, before the first SetNativeSize replaces the authored size.
    if (!FirstTime) SizeOdIcon = icon->Rectangle().Size();
    FirstTime = true;
    Ref<Bibl_AllZasoby> library = Assets::Find<Bibl_AllZasoby>("AllZasoby");
    // Without the library WczytanaIkona stays as it was, so a later update tries again.
    if (Jaki != WczytanaIkona && library) {
        icon->SetSprite(coins && Jaki == Zasoby::Coins ? coins : library->GetCurrencyIcon(Jaki));
        icon->SetNativeSize();
        Vector2 size = icon->Rectangle().Size();
        // A 200 by 100 sprite with an authored width of 50 becomes 50 by 25.
        if (size.x > 0) icon->Rectangle().SetSize(size * (SizeOdIcon.x / size.x));
        WczytanaIkona = Jaki;
    }
    textS->Text->SetText(Ile);
    if (!textS->CzyBedeUpdatowalWielkosx()) return;
    if (horizontalLayGroupCustom) {
        if (horizontalLayGroupCustom->children.empty()) horizontalLayGroupCustom->LayoutElements();
        else horizontalLayGroupCustom->UpdateChilds();
    }
    BylaZmiana = true;
}
