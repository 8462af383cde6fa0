/*
 * Measures a label's text and sets the box around it to the preferred width and height plus
 * padding, held within the configured bounds and the room on the screen. SetSizeOfImageToText does
 * the fitting; the start, a turned screen, FitEvenly and the length check lead into it. It notes
 * the fitted length in stringLength, whose initial -1 means no fit yet and keeps LateUpdate from
 * acting.
 */
#include "game/interface/texts/TextSize.h"

#include <limits>
#include <utility>

#include "engine/data/Text.h"
#include "engine/object/Describe.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Label.h"
#include "engine/ui/UprightPlace.h"
#include "engine/window/Screen.h"

DESCRIBE(TextSize, _rectTransform, Text, MinWidth, MaxWidth, MinHeight, MaxHeight, ExtraWidth, ExtraHeight, OffsetXLeft, OffsetXRight,
         UpdateOnStart, SetSizeOfImageToText)
DESCRIBE(TextContener, text)

void TextSize::Start() {
    if (UpdateOnStart) SetSizeOfImageToText();
}

// Its other place brings a size of its own.
void TextSize::LateUpdate() {
    if (std::exchange(upright, Screen::Upright()) == Screen::Upright() || stringLength < 0) return;
    if (_rectTransform->object->Get<UprightPlace>()) SetSizeOfImageToText();
}

// Canvas units that a box can take without touching the edges of the screen.
static float RoomOnScreen(const Object& object) {
    Ref<Canvas> canvas = object.GetAbove<Canvas>(true);
    if (canvas && canvas->Outer()) canvas = canvas->Outer();
    bool isScreen = canvas && canvas->kind == Canvas::Kind::Overlay && canvas->referenceSize.x > 0;
    return isScreen ? RectTransform::Of(*canvas->object)->Size().x - 44 : std::numeric_limits<float>::max();
}

void TextSize::SetSizeOfImageToText() {
    float most = std::min(MaxWidth, RoomOnScreen(*object));
    // The lower bound gives way on a narrow screen: a canvas 400 wide leaves 356, so a MinWidth of
    // 500 counts as 356.
    float width = Clamp(Text->PreferredWidth() + 5 + ExtraWidth + OffsetXLeft + OffsetXRight, std::min(MinWidth, most), most);
    float height = Clamp(Text->PreferredHeight(width - ExtraWidth) + 5 + ExtraHeight, MinHeight, MaxHeight);
    _rectTransform->SetSize({width, height});
    RectTransform& place = Text->Rectangle();
    place.SetAnchoredPosition({OffsetXLeft - OffsetXRight, place.AnchoredPosition().y});
    stringLength = static_cast<int>(Utf16Length(Text->Text()));
}

void TextSize::FitEvenly(float widest) {
    constexpr float Step = 20;   // canvas units
    const auto height = [this](float width) { return Text->PreferredHeight(width - ExtraWidth); };
    // Narrows in steps of 20 while the text gets no higher; from 600 it ends at 300 at the latest.
    // MaxWidth keeps the result for later fits.
    MaxWidth = widest;
    while (MaxWidth > widest / 2 && height(MaxWidth - Step) <= height(widest)) MaxWidth -= Step;
    SetSizeOfImageToText();
}

bool TextSize::CzyBedeUpdatowalWielkosx() {
    // An empty text leaves the box and stringLength as they are.
    if (!Text || Text->Text().empty() || static_cast<int>(Utf16Length(Text->Text())) == stringLength) return false;
    SetSizeOfImageToText();
    return true;
}
