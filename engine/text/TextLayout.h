#pragma once

#include <string>
#include <vector>

#include "engine/math/Color.h"
#include "engine/math/Rect.h"
#include "engine/object/Ref.h"
#include "engine/text/RichText.h"

class Font;
class Sprite;
class TextPictures;
class Typeface;

enum class Alignment : uint8_t { TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight };

// 0 for left or bottom, 0.5 for the middle, 1 for right or top.
inline Vector2 Fraction(Alignment alignment) {
    int place = static_cast<int>(alignment);
    return {static_cast<float>(place % 3) / 2, 1 - static_cast<float>(place / 3) / 2};
}

// What decides how a text looks, apart from its colour.
struct TextLook {
    Ref<Font> font;               // none: the standard one
    Ref<TextPictures> pictures;   // none: the default set
    float size = 31;              // of the font; with automatic size the largest one tried
    float smallest = 0;           // above 0: automatic size, the largest one down to this that fits
    Alignment alignment = Alignment::Center;
    bool bold = false, upperCase = false, richText = true;
    bool wrap = true;
    bool ellipsis = false;        // what doesn't fit ends in "…"
    float characterSpacing = 0;   // between letters, in hundredths of the font size
    float lineSpacing = 0;        // between lines, likewise
};

// A rectangle of a text to be drawn.
struct TextQuad {
    Rect area;
    float u0, v0, u1, v1;   // v0 is the lower edge
    Color32 color;
    int page;   // of the glyph atlas; -1: `picture`
    Ref<Sprite> picture;
    float low = 0, high = 0;   // its lower and upper edge over the baseline, in heights of a capital letter
};

// A text, measured and set in lines. Shaping it is the dear part and depends on no width, so that measuring and setting
// it anew for another rectangle is cheap.
class TextLayout {
public:
    void Shape(const std::string& text, const TextLook& look);

    // Size of the lines when they may be this wide.
    Vector2 Measure(float width = Infinity);

    // Sets the text into a rectangle that stands with its lower left corner at the given point.
    void Arrange(Rect area);

    // After Arrange. `visible` letters at most; -1: all. `time` moves swelling letters.
    void Draw(std::vector<TextQuad>& quads, Color color, int visible = -1, float time = 0) const;

    const Font* GetFont() const { return font.get(); }   // after Shape
    int CharacterCount() const { return static_cast<int>(rich.characters.size()); }   // tags don't count
    const std::vector<std::string>& Links() const { return rich.links; }
    bool Moves() const { return moves; }      // it has swelling letters

    // After Arrange.
    int LinkAt(Vector2 point) const;                     // -1: none
    Rect CaretAt(int character) const;                   // before this character; without width
    int CharacterAt(Vector2 point) const;                // nearest place for a caret
    std::vector<Rect> AreasOf(int from, int to) const;   // of a stretch of characters, line by line

private:
    // A glyph or an inline picture, in order of reading. Lengths are parts of the font size there.
    struct Piece {
        const Typeface* face;   // none: a picture
        uint32_t glyph;
        float advance, x, y;
        uint32_t character;
        uint16_t style;
        uint8_t level;   // odd: runs from right to left
        bool space, lineEnd, breakBefore;
    };
    struct Line {
        size_t first, end;   // pieces
        float width = 0;     // without the spaces at its end
        float ascent = 0, descent = 0;
        float left = 0, baseline = 0;
        size_t firstPlaced = 0, endPlaced = 0;
        bool shortened = false;   // ends in "…"
    };
    struct Placed {
        float x, width, size;
        uint32_t piece;
    };

    void ShapeRun(size_t from, size_t to, const Typeface& face, int level);
    void AllowBreaks();
    float SizeOf(const Piece& piece, float textSize) const;
    float Advance(const Piece& piece, float textSize) const;
    bool BreakLines(float width, float textSize);   // false: a word had to be torn apart
    void Finish(Line& line, float textSize) const;
    Vector2 SizeOfLines(float textSize) const;
    float Gap(float textSize) const { return textSize * look.lineSpacing / 100; }
    bool Fits(Vector2 room, float textSize);
    void Shorten(Vector2 room);
    void Place(Line& line, size_t number);
    Rect AreaOf(const Line& line, float from, float to) const;

    TextLook look;
    Ref<Font> font;
    RichText rich{"", false, false, false};
    std::vector<Ref<Sprite>> spriteOf;   // for each style
    std::vector<Piece> pieces;           // the last one is the "…" that a shortened line ends in
    bool moves = false, bothWays = false;

    std::vector<Line> lines;
    std::vector<Placed> placed;
    Rect area;
    float size = 0;
};
