#pragma once

#include <string>

#include "engine/text/TextLayout.h"

// A text with its look: what labels on canvases and texts in the world have in common. It is laid out when somebody
// asks for its size or draws it, so that sizes are right in the call that set the text, on inactive objects too.
class TextBody {
public:
    const std::string& Text() const { return text; }
    void SetText(std::string newText);

    Ref<Font> GetFont() const { return font; }   // none: the standard one
    void SetFont(Ref<Font> value) { Set(font, value); }
    float FontSize() const { return fontSize; }
    void SetFontSize(float size);                      // ends automatic sizes
    void SetAutoSize(float smallest, float largest);   // the largest between these that fits
    bool SizesItself() const { return smallestSize > 0; }
    void SetAlignment(Alignment value) { Set(alignment, value); }
    bool Bold() const { return bold; }
    void SetBold(bool on) { Set(bold, on); }
    void SetUpperCase(bool on) { Set(upperCase, on); }
    void SetRichText(bool on) { Set(richText, on); }   // off: tags show as typed
    void SetWrap(bool on) { Set(wrap, on); }
    void SetEllipsis(bool on) { Set(ellipsis, on); }   // what doesn't fit ends in "…"
    void SetCharacterSpacing(float hundredths) { Set(characterSpacing, hundredths); }   // of the font size
    void SetMargins(Vector4 leftTopRightBottom) { Set(margins, leftTopRightBottom); }

    // Letters shown, in order of reading; -1: all. Sizes stay those of the whole text.
    int VisibleCharacters() const { return visibleCharacters; }
    void SetVisibleCharacters(int count);
    int CharacterCount() { return Shaped().CharacterCount(); }   // without tags

    float PreferredWidth() { return PreferredSize().x; }   // without wrapping
    float PreferredHeight(float width) { return PreferredSize(width).y; }
    Vector2 PreferredSize(float width = Infinity);

protected:
    ~TextBody() = default;
    virtual void TextChanged(bool sizeToo) = 0;
    TextLayout& Shaped();
    TextLayout& Arranged(Rect area);   // `area` with the margins still in it

    std::string text;
    Ref<Font> font;
    Ref<TextPictures> pictures;
    float fontSize = 31, smallestSize = 0;   // smallestSize: 0 without automatic size
    Alignment alignment = Alignment::Center;
    bool bold = false, upperCase = false, richText = true, wrap = true, ellipsis = false;
    float characterSpacing = 0, lineSpacing = 0;
    Vector4 margins;   // left, top, right, bottom

private:
    template <class T>
    void Set(T& field, const T& value) {
        if (field == value) return;
        field = value;
        shaped = false;
        TextChanged(true);
    }

    int visibleCharacters = -1;
    TextLayout layout;
    bool shaped = false, measured = false;
    float measuredWidth = 0;
    Vector2 measuredSize, naturalSize{-1, -1};
    Rect arrangedArea{0, 0, -1, -1};
};
