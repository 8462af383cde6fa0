/*
 * Fills a card with a perk's translated name and its icon.
 */
#include "game/ui/Perks_Ikon.h"

#include "engine/language/Language.h"
#include "engine/object/Describe.h"
#include "engine/ui/Control.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "game/save/MyFunction.h"

DESCRIBE(Perks_Ikon, perk, button, icon, nameText)

void Perks_Ikon::Show(Ref<Perk> shown) {
    perk = shown;
    nameText->SetText(Language::Text(perk->GetTytulNameForTransl()));
    icon->SetSprite(perk->icon);
    // Takes the sprite's own size before the helper adjusts the rectangle, so the perk shown
    // before leaves no trace.
    icon->SetNativeSize();
    MyFunction::UpdateIconSizeAndPoz(&icon->Rectangle());
}
