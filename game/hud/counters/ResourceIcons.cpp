/*
 * Sizes and places an icon and a text as a pair, from the parent's height and the label's font.
 */
#include "game/hud/counters/ResourceIcons.h"

#include "engine/object/Describe.h"
#include "engine/ui/Label.h"
#include "engine/ui/Picture.h"
#include "engine/ui/RectTransform.h"
#include "game/interface/Themes.h"

DESCRIBE(IkonZasoby, Ikonka, customText, Parent, KontenerIkonka, KontenerText, SetSize)
DESCRIBE(IkonkaGola, Kontener)
DESCRIBE(Ikonka_Nagrody, text, textDown, Ikonka)

void IkonZasoby::SetSize() {
    Label& label = *customText->_textLabel;
    // The text's width is an estimate that ignores the shapes of letters: 3 characters at font
    // size 20 count as 60. The icon is a square as high as the parent.
    float icon = Parent->Size().y, text = label.FontSize() * static_cast<float>(label.CharacterCount());
    KontenerIkonka->SetSize({icon, icon});
    KontenerText->SetSize({text, KontenerText->Size().y});
    float shift = (icon + text) / 4;
    KontenerIkonka->SetAnchoredPosition({icon / 2 - shift, 0});
    KontenerText->SetAnchoredPosition({shift - text / 2, 0});
}
