/*
 * Holds a text with its look and lays it out when a size or an arrangement is asked for. Setters
 * that can change glyphs or sizes clear `shaped` and call TextChanged; Shaped, PreferredSize and
 * Arranged then rebuild what is outdated. Measuring and arranging share one TextLayout, so a new
 * measurement makes the arrangement outdated.
 */
#include "engine/text/TextBody.h"

#include "engine/text/Font.h"
#include "engine/text/TextPictures.h"

void TextBody::SetText(std::string newText) {
    if (text == newText) return;
    text = std::move(newText);
    shaped = false;
    TextChanged(true);
}

void TextBody::SetFontSize(float size) {
    // An equal size still has work to do while automatic sizes are on: it ends them.
    if (fontSize == size && smallestSize == 0) return;
    smallestSize = 0;
    fontSize = size;
    shaped = false;
    TextChanged(true);
}

void TextBody::SetAutoSize(float smallest, float largest) {
    if (smallestSize == smallest && fontSize == largest) return;
    smallestSize = smallest;
    fontSize = largest;
    shaped = false;
    TextChanged(true);
}

void TextBody::SetVisibleCharacters(int count) {
    if (visibleCharacters == count) return;
    visibleCharacters = count;
    // Shaping and sizes stay valid, since hidden characters keep their places.
    TextChanged(false);
}

TextLayout& TextBody::Shaped() {
    if (!shaped) {
        TextLook look;
        look.font = font;
        look.pictures = pictures;
        look.size = fontSize;
        look.smallest = smallestSize;
        look.alignment = alignment;
        look.bold = bold;
        look.upperCase = upperCase;
        look.richText = richText;
        look.wrap = wrap;
        look.ellipsis = ellipsis;
        look.characterSpacing = characterSpacing;
        look.lineSpacing = lineSpacing;
        layout.Shape(text, look);
        shaped = true;
        measured = false;
        // Negative sizes mark results as missing; an inner area, whose sides are at least 0, can't
        // equal this one.
        naturalSize = {-1, -1};
        arrangedArea = {0, 0, -1, -1};
    }
    return layout;
}

Vector2 TextBody::PreferredSize(float width) {
    Vector2 around(margins.x + margins.z, margins.y + margins.w);
    TextLayout& ready = Shaped();
    if (naturalSize.x < 0) {
        naturalSize = ready.Measure();
        arrangedArea.width = -1;
    }
    float room = width - around.x;
    // With enough room no line wraps, so the natural size holds without another measurement.
    if (!wrap || room >= naturalSize.x) return naturalSize + around;
    if (!measured || measuredWidth != room) {
        measuredSize = ready.Measure(std::max(room, 1.0f));
        measuredWidth = room;
        measured = true;
        arrangedArea.width = -1;
    }
    return measuredSize + around;
}

TextLayout& TextBody::Arranged(Rect area) {
    TextLayout& ready = Shaped();
    // y grows upwards, so the bottom margin moves the origin.
    Rect inner{area.x + margins.x, area.y + margins.w, std::max(area.width - margins.x - margins.z, 0.0f),
               std::max(area.height - margins.y - margins.w, 0.0f)};
    if (!(arrangedArea == inner)) {
        ready.Arrange(inner);
        arrangedArea = inner;
    }
    return ready;
}
