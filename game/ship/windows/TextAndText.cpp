/*
 * Sets both texts, then lays the row out again for each one whose CzyBedeUpdatowalWielkosx answers
 * yes.
 */
#include "game/ship/windows/TextAndText.h"

#include "engine/object/Describe.h"
#include "engine/ui/Label.h"
#include "game/interface/Rows.h"
#include "game/interface/texts/TextSize.h"

DESCRIBE(TextAndText, text1, text2, horizontalLayGroupCustom)

void TextAndText::UpdateTexts(const std::string& name, const std::string& value) {
    text1->Text->SetText(name);
    text2->Text->SetText(value);
    for (const Ref<TextSize>& text : {text1, text2}) {
        if (!text->CzyBedeUpdatowalWielkosx()) continue;
        // A row that has no children yet needs a full LayoutElements before UpdateChilds can serve
        // it.
        if (horizontalLayGroupCustom->children.empty()) horizontalLayGroupCustom->LayoutElements();
        else horizontalLayGroupCustom->UpdateChilds();
    }
}
