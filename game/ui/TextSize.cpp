/*
 * Fits a box to its label, within limits, and again when the text's length changes.
 */
#include "game/ui/TextSize.h"

#include "engine/data/Text.h"
#include "engine/object/Describe.h"
#include "engine/ui/Label.h"

DESCRIBE(TextSize, _rectTransform, Text, MinWidth, MaxWidth, MinHeight, MaxHeight, ExtraWidth, ExtraHeight, OffsetXLeft, OffsetXRight,
         UpdateOnStart, SetSizeOfImageToText)
DESCRIBE(TextContener, text)

void TextSize::Start() {
    if (UpdateOnStart) SetSizeOfImageToText();
}

void TextSize::SetSizeOfImageToText() {
    // A text 100 wide with offsets 10 and 4 gives 119, and the label moves by 6.
    float width = Clamp(Text->PreferredWidth() + 5 + ExtraWidth + OffsetXLeft + OffsetXRight, MinWidth, MaxWidth);
    // Measured at the clamped width, since a narrower box wraps into more lines.
    float height = Clamp(Text->PreferredHeight(width) + 5 + ExtraHeight, MinHeight, MaxHeight);
    _rectTransform->SetSize({width, height});
    RectTransform& place = Text->Rectangle();
    place.SetAnchoredPosition({OffsetXLeft - OffsetXRight, place.AnchoredPosition().y});
    stringLength = static_cast<int>(Utf16Length(Text->Text()));
}

// True only when the size was worked out anew; an empty text keeps the old one.
bool TextSize::CzyBedeUpdatowalWielkosx() {
    if (!Text || Text->Text().empty() || static_cast<int>(Utf16Length(Text->Text())) == stringLength) return false;
    SetSizeOfImageToText();
    return true;
}
