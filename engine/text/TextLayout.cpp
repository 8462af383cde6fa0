/*
 * Turns styled text into glyph pieces, breaks them into lines, places them in an area and makes
 * quads for drawing. Shape comes first and stores advances as parts of the font size, so Measure
 * and Arrange can try widths and sizes without shaping again. Both overwrite `lines`, but the
 * places that Draw, LinkAt, CaretAt, CharacterAt and AreasOf read come from Arrange, which
 * therefore has to follow the last Measure. `pieces` stays in reading order, while `placed` runs
 * from left to right within each line. y grows upwards.
 */
#include "engine/text/TextLayout.h"

#include <fribidi.h>
#include <harfbuzz/hb.h>

#include <algorithm>

#include "engine/render/Sprite.h"
#include "engine/text/Font.h"
#include "engine/text/GlyphAtlas.h"
#include "engine/text/TextPictures.h"

namespace {

constexpr char32_t Dots = 0x2026;
constexpr float PictureHeight = 1.15f;   // parts of the font size

// A line may break after these, and at its end they don't count in its width. The no-break space
// is not among them, so it holds words together.
bool IsSpace(char32_t c) { return c == ' ' || c == '\t' || c == 0x3000 || c == 0x200b; }

// Scripts that break between any two characters.
bool BreaksAnywhere(char32_t c) {
    // Covers Chinese characters and kana. Korean syllables, from 0xac00, lie outside and break at
    // spaces. 0x3000 is left out because it counts as a space.
    return (c >= 0x2e80 && c <= 0x9fff && c != 0x3000) || (c >= 0xf900 && c <= 0xfaff) || c >= 0x20000;
}
bool StartsNoLine(char32_t c) {
    // Closing marks and small kana: AllowBreaks refuses a break between two characters if one of
    // these would come first on the new line.
    return std::u32string_view(U"、。，．・：；？！ー）」』】〕〉》ぁぃぅぇぉっゃゅょァィゥェォッャュョ!),.:;?]}%")
               .find(c) != std::u32string_view::npos;
}
bool EndsNoLine(char32_t c) { return std::u32string_view(U"（「『【〔〈《([{").find(c) != std::u32string_view::npos; }

bool IsHyphen(char32_t c) { return c == '-' || c == 0x2010 || c == 0x2013 || c == 0x2014; }

// A quick test for Hebrew, Arabic, their neighbours and direction marks. A text without them needs
// no FriBidi.
bool MayRunLeft(char32_t c) {
    return (c >= 0x590 && c <= 0x8ff) || (c >= 0x200e && c <= 0x202e) || (c >= 0xfb1d && c <= 0xfdff) ||
           (c >= 0xfe70 && c <= 0xfeff);
}

// Gives one level for each character: even ones run to the right, odd ones to the left, and higher
// ones are nested in lower ones.
std::vector<FriBidiLevel> Levels(const std::u32string& text) {
    std::vector<FriBidiLevel> levels(text.size(), 0);
    if (std::none_of(text.begin(), text.end(), MayRunLeft)) return levels;
    auto length = static_cast<FriBidiStrIndex>(text.size());
    const auto* characters = reinterpret_cast<const FriBidiChar*>(text.data());
    std::vector<FriBidiCharType> kinds(text.size());
    std::vector<FriBidiBracketType> brackets(text.size());
    fribidi_get_bidi_types(characters, length, kinds.data());
    fribidi_get_bracket_types(characters, length, kinds.data(), brackets.data());
    // Neutral, so the first character with a clear direction decides for the text.
    FriBidiParType direction = FRIBIDI_PAR_ON;
    std::ignore = fribidi_get_par_embedding_levels_ex(kinds.data(), brackets.data(), length, &direction, levels.data());
    return levels;
}

}

void TextLayout::Shape(const std::string& text, const TextLook& newLook) {
    look = newLook;
    font = look.font ? look.font : Font::Standard();
    rich = RichText(text, look.richText, look.bold, look.upperCase);
    pieces.clear();
    lines.clear();
    placed.clear();
    spriteOf.clear();
    moves = false;
    for (const TextStyle& style : rich.styles) {
        Ref<Sprite> picture = style.picture.empty() ? nullptr : TextPictures::Find(look.pictures, style.picture);
        if (!picture && !style.picture.empty()) picture = Sprite::Load("<sprite=" + style.picture + ">");   // shows what is missing
        // Styles without a picture get a null entry too, so that a piece's style can index
        // `spriteOf` directly.
        spriteOf.push_back(picture);
        moves = moves || style.swelling;
    }
    // `pieces` stays empty here, without even the dots. Measure and Arrange check `font` before
    // they count on that last piece.
    if (!font) return;

    const std::u32string& characters = rich.characters;
    std::vector<FriBidiLevel> levels = Levels(characters);
    bothWays = std::any_of(levels.begin(), levels.end(), [](FriBidiLevel level) { return level > 0; });

    // Runs of one face, direction and style.
    pieces.reserve(characters.size() + 1);
    const Typeface* face = nullptr;
    size_t start = 0;
    auto finish = [&](size_t end) {
        if (face && end > start) ShapeRun(start, end, *face, levels[start]);
        start = end;
    };
    for (size_t i = 0; i < characters.size(); ++i) {
        char32_t c = characters[i];
        // Line ends and pictures have no glyph. Each ends the current run and becomes a piece
        // without a face.
        if (c == '\n' || c == RichText::Picture) {
            finish(i);
            face = nullptr;
            start = i + 1;
            Piece piece{nullptr,
                        0,
                        0,
                        0,
                        0,
                        static_cast<uint32_t>(i),
                        rich.styleOf[i],
                        static_cast<uint8_t>(levels[i]),
                        false,
                        c == '\n',
                        false};
            if (const Ref<Sprite>& sprite = spriteOf[piece.style]; c != '\n' && sprite) {
                Vector2 natural = sprite->Size();
                // The height is fixed and the width follows the picture's shape: 64 by 32 gives
                // 1.15 * 64 / 32 = 2.3 font sizes.
                piece.advance = natural.y > 0 ? PictureHeight * natural.x / natural.y : PictureHeight;
            }
            pieces.push_back(piece);
            continue;
        }
        // Spaces and marks stay with the face before them.
        const Typeface* wanted = face && (IsSpace(c) || (c >= 0x300 && c < 0x370)) ? face : &font->FaceFor(c);
        // `face` is null at the start and after a line end or picture, so i - 1 is read only
        // within a run.
        if (face && (wanted != face || rich.styleOf[i] != rich.styleOf[i - 1] || levels[i] != levels[i - 1])) finish(i);
        face = wanted;
    }
    finish(characters.size());
    AllowBreaks();

    // The dots take the position behind the last character and style 0. They come after
    // AllowBreaks, so they get no break, and BreakLines leaves them out; Shorten and Place use
    // them as the last piece.
    const Typeface& dotsFace = font->FaceFor(Dots);
    hb_codepoint_t glyph = 0;
    hb_font_get_nominal_glyph(dotsFace.shaper, Dots, &glyph);
    float advance = static_cast<float>(hb_font_get_glyph_h_advance(dotsFace.shaper, glyph)) / dotsFace.unit;
    pieces.push_back(
        {&dotsFace, glyph, advance, 0, 0, static_cast<uint32_t>(characters.size()), 0, 0, false, false, false});
}

void TextLayout::ShapeRun(size_t from, size_t to, const Typeface& face, int level) {
    // One buffer serves all calls, so two threads must not shape at the same time.
    static hb_buffer_t* const buffer = hb_buffer_create();
    hb_buffer_clear_contents(buffer);
    const auto* all = reinterpret_cast<const uint32_t*>(rich.characters.data());
    // HarfBuzz gets the whole text and the range in it. Letters at the edges can then take their
    // joined forms from neighbours in other runs, and clusters are indices into the whole text.
    hb_buffer_add_utf32(buffer, all, static_cast<int>(rich.characters.size()), static_cast<unsigned>(from),
                        static_cast<int>(to - from));
    hb_buffer_set_direction(buffer, level % 2 ? HB_DIRECTION_RTL : HB_DIRECTION_LTR);
    // Fills in script and language; the direction set above stays.
    hb_buffer_guess_segment_properties(buffer);
    hb_shape(face.shaper, buffer, nullptr, 0);

    unsigned count = 0;
    const hb_glyph_info_t* glyphs = hb_buffer_get_glyph_infos(buffer, &count);
    const hb_glyph_position_t* positions = hb_buffer_get_glyph_positions(buffer, &count);
    for (unsigned n = 0; n < count; ++n) {
        // HarfBuzz returns a right-to-left run in order from left to right. Reading it backwards
        // keeps `pieces` in reading order, which line breaking relies on; Place turns it round
        // again.
        unsigned i = level % 2 ? count - 1 - n : n;
        uint32_t character = glyphs[i].cluster;
        char32_t c = rich.characters[character];
        auto part = [&](hb_position_t length) { return static_cast<float>(length) / face.unit; };
        // A tab takes one font size and a zero width space nothing, whatever the face says.
        float advance = c == '\t' ? 1 : c == 0x200b ? 0 : part(positions[i].x_advance);
        // Glyphs without an advance, such as marks set on a letter, get no spacing, or it would
        // count twice for one letter. A spacing of 5 adds 0.05: 2 units at size 40.
        if (advance != 0) advance += look.characterSpacing / 100;
        pieces.push_back({&face, glyphs[i].codepoint, advance, part(positions[i].x_offset), part(positions[i].y_offset),
                          character, rich.styleOf[character], static_cast<uint8_t>(level), IsSpace(c), false, false});
    }
}

void TextLayout::AllowBreaks() {
    for (size_t i = 1; i < pieces.size(); ++i) {
        uint32_t at = pieces[i].character;
        // Glyphs of one character stay together. Spaces and line ends stay on the line before
        // them, so no line starts with a space that follows a word.
        if (at == pieces[i - 1].character || pieces[i].space || pieces[i].lineEnd) continue;
        char32_t before = rich.characters[at - 1], here = rich.characters[at];
        // Both sides must be in <nobr>; at its edges a line may still break.
        if (rich.styles[pieces[i].style].together && rich.styles[pieces[i - 1].style].together) continue;
        // "well-known" may break after the hyphen. In " -5" a space stands before it, so sign and
        // number stay together, as they do at the start of the text.
        bool afterHyphen = IsHyphen(before) && at >= 2 && !IsSpace(rich.characters[at - 2]);
        bool between = (BreaksAnywhere(before) || BreaksAnywhere(here)) && !StartsNoLine(here) && !EndsNoLine(before);
        pieces[i].breakBefore = pieces[i - 1].space || afterHyphen || between;
    }
}

// A size in points ignores `textSize`: <size=24> stays 24 while automatic sizing shrinks the text
// around it.
float TextLayout::SizeOf(const Piece& piece, float textSize) const {
    const TextStyle& style = rich.styles[piece.style];
    return style.points > 0 ? style.points : textSize * style.percent;
}

float TextLayout::Advance(const Piece& piece, float textSize) const { return piece.advance * SizeOf(piece, textSize); }

// The width reaches to the end of the last piece that is no space, so spaces inside count and
// those at the end don't. A line without such a piece keeps the width it came with. The largest
// size on the line sets its height.
void TextLayout::Finish(Line& line, float textSize) const {
    float x = 0, largest = 0;
    for (size_t i = line.first; i < line.end; ++i) {
        x += Advance(pieces[i], textSize);
        if (!pieces[i].space) line.width = x;
        largest = std::max(largest, SizeOf(pieces[i], textSize));
    }
    // An empty line still takes the height of the text's own size.
    if (line.first == line.end) largest = textSize;
    line.ascent = font->Ascent() * largest;
    line.descent = font->Descent() * largest;
}

// Fills `lines` greedily and returns false if a word had to be split. With letters 10 wide, a
// space of 5 and a width of 40, "aaa bbb" reaches 45 at the first b, goes back to the break before
// it, and the first line gets width 30.
bool TextLayout::BreakLines(float width, float textSize) {
    lines.clear();
    bool whole = true;
    // The last piece, the dots, is not part of the text.
    size_t count = pieces.size() - 1, first = 0, lastBreak = 0;
    // A width of 1000 gives room for 1000.02.
    float room = width + 0.01f + width * 1e-5f, x = 0;   // a width that was measured must hold the same text
    auto add = [&](size_t end) {
        Line line{first, end};
        Finish(line, textSize);
        lines.push_back(line);
    };
    for (size_t i = 0; i < count; ++i) {
        const Piece& piece = pieces[i];
        if (piece.lineEnd) {
            add(i);
            first = lastBreak = i + 1;
            x = 0;
            continue;
        }
        if (piece.breakBefore) lastBreak = i;
        x += Advance(piece, textSize);
        // Spaces may hang over the edge. The first piece of a line is taken even if it is too
        // wide, or the loop would not move on.
        if (x <= room || piece.space || i == first) continue;
        // Without a break since the line began, the word is split before this piece.
        size_t next = lastBreak > first ? lastBreak : i;
        if (next == i && !piece.breakBefore) {
            // The split moves back to where a character begins, so that its glyphs don't land on
            // two lines, but at least one piece stays on the line.
            whole = false;
            while (next > first + 1 && pieces[next].character == pieces[next - 1].character) --next;
        }
        add(next);
        first = lastBreak = next;
        x = 0;
        // The loop's ++i leads back to `next`, and the pieces behind the break are measured again
        // for the new line.
        i = next - 1;
    }
    // Adds a line even if nothing is left: "a\n" has two lines, the second one empty.
    add(count);
    return whole;
}

// Needs at least one line, since the gaps number one less; BreakLines and Shorten both leave one.
Vector2 TextLayout::SizeOfLines(float textSize) const {
    Vector2 total(0, Gap(textSize) * static_cast<float>(lines.size() - 1));
    for (const Line& line : lines) {
        total.x = std::max(total.x, line.width);
        total.y += line.ascent + line.descent;
    }
    return total;
}

// Measures at the full size, also with automatic sizes. The new `lines` have no places until
// Arrange runs.
Vector2 TextLayout::Measure(float width) {
    if (!font || rich.characters.empty()) return {};
    BreakLines(look.wrap ? width : Infinity, look.size);
    return SizeOfLines(look.size);
}

bool TextLayout::Fits(Vector2 room, float textSize) {
    bool whole = BreakLines(look.wrap ? room.x : Infinity, textSize);
    Vector2 needed = SizeOfLines(textSize);
    return whole && needed.x <= room.x + 0.05f && needed.y <= room.y + 0.05f;
}

// Picks the size, breaks the lines, shortens them if asked, and places them from the top down.
void TextLayout::Arrange(Rect newArea) {
    area = newArea;
    size = look.size;
    placed.clear();
    lines.clear();
    if (!font || rich.characters.empty()) return;

    Vector2 room = area.Size();
    if (look.smallest > 0 && look.smallest < look.size && !Fits(room, size)) {
        // The largest step that fits: half units, finer ones for texts in the world, whose sizes are small.
        float step = look.size > 12 ? 0.5f : 0.0625f;
        // Sizes are counted in whole steps: 10 to 31 becomes 20 to 62 halves, and the first try is
        // (20 + 62 + 1) / 2 = 41, size 20.5. The lowest one is used even if it doesn't fit.
        int low = CeilToInt(look.smallest / step), high = FloorToInt(look.size / step);
        while (low < high) {
            // Rounded up: with 20 and 21 left it tries 21. Rounded down it would try 20 again and
            // again.
            int middle = (low + high + 1) / 2;
            if (Fits(room, static_cast<float>(middle) * step))
                low = middle;
            else
                high = middle - 1;
        }
        size = static_cast<float>(low) * step;
    }
    // Needed after the search too, because the last size tried need not be the one chosen.
    BreakLines(look.wrap ? room.x : Infinity, size);
    if (look.ellipsis) Shorten(room);

    Vector2 total = SizeOfLines(size), place = Fraction(look.alignment);
    // The free height is shared out by the alignment: with 100 of room, 40 of text and a fraction
    // of 0.5, the top lies 40 + 30 = 70 above the lower edge.
    float top = area.y + total.y + (room.y - total.y) * place.y;
    for (size_t i = 0; i < lines.size(); ++i) {
        Line& line = lines[i];
        line.left = area.x + (room.x - line.width) * place.x;
        line.baseline = top - line.ascent;
        top -= line.ascent + line.descent + Gap(size);
        Place(line, i);
    }
}

// Drops lines that are too low for the area and puts dots on the last one left, and on lines that
// are too wide. The first line stays even if it is too high.
void TextLayout::Shorten(Vector2 room) {
    float height = 0;
    size_t shown = 0;
    for (; shown < lines.size(); ++shown) {
        height += lines[shown].ascent + lines[shown].descent + (shown ? Gap(size) : 0);
        if (height > room.y + 0.05f && shown > 0) break;
    }
    bool cut = shown < lines.size();
    lines.resize(shown);
    float dots = Advance(pieces.back(), size);
    for (size_t i = 0; i < lines.size(); ++i) {
        Line& line = lines[i];
        bool last = cut && i + 1 == lines.size();
        if (!last && line.width <= room.x + 0.05f) continue;
        // Takes pieces away until the dots fit and no space stands before them: with 100 of room
        // and dots of 12, down to a width of 88 or less.
        while (line.end > line.first && (line.width + dots > room.x || pieces[line.end - 1].space)) {
            --line.end;
            // Finish doesn't reset the width, so a line with nothing but spaces left would keep
            // the old one.
            line.width = 0;
            Finish(line, size);
        }
        line.width += dots;
        line.shortened = true;
    }
}

// Puts the pieces of a line in order from left to right and gives each its x. Pieces with the
// levels 1 1 2 2 1 start as 0 1 2 3 4, become 0 1 3 2 4 at level 2 and 4 2 3 1 0 at level 1, so
// the nested part still runs to the right.
void TextLayout::Place(Line& line, size_t number) {
    std::vector<uint32_t> order;
    for (size_t i = line.first; i < line.end; ++i) order.push_back(static_cast<uint32_t>(i));
    if (bothWays && !order.empty()) {
        // Each stretch of a level or above it is turned round, from the highest level down.
        int highest = 0;
        for (uint32_t i : order) highest = std::max<int>(highest, pieces[i].level);
        for (int level = highest; level > 0; --level) {
            for (size_t i = 0; i < order.size(); ++i) {
                size_t end = i;
                while (end < order.size() && pieces[order[end]].level >= level) ++end;
                std::reverse(order.begin() + static_cast<std::ptrdiff_t>(i),
                             order.begin() + static_cast<std::ptrdiff_t>(end));
                i = std::max(i, end);
            }
        }
    }
    // Added after the turning, so the dots stand at the right end in either direction.
    if (line.shortened) order.push_back(static_cast<uint32_t>(pieces.size() - 1));

    line.firstPlaced = placed.size();
    float x = line.left;
    for (uint32_t i : order) {
        float width = Advance(pieces[i], size);
        placed.push_back({x, width, SizeOf(pieces[i], size), i});
        x += width;
    }
    line.endPlaced = placed.size();
}

// Adds quads for the placed pieces whose character index is below `visible`, or for all if it is
// negative. Hidden ones keep their room, so text that appears letter by letter doesn't move.
void TextLayout::Draw(std::vector<TextQuad>& quads, Color color, int visible, float time) const {
    for (const Line& line : lines) {
        for (size_t i = line.firstPlaced; i < line.endPlaced; ++i) {
            const Placed& at = placed[i];
            const Piece& piece = pieces[at.piece];
            if (visible >= 0 && static_cast<int>(piece.character) >= visible) continue;
            const TextStyle& style = rich.styles[piece.style];
            // A color from a tag replaces the text's own but is still multiplied by its alpha, so
            // the whole text fades together.
            Color tint = style.color ? style.color->WithAlpha(style.color->a * color.a) : color;
            float baseline = line.baseline + style.rise * at.size;

            // Each piece draws its own stretch, as wide as its advance, and neighbours join into
            // one line. At size 100 the underline reaches from 17 to 10 below the baseline.
            auto bar = [&](float low, float thickness) {
                const AtlasGlyph& solid = GlyphAtlas::Solid();
                quads.push_back({{at.x, baseline + low * at.size, at.width, thickness * at.size},
                                 solid.u0,
                                 solid.v0,
                                 solid.u1,
                                 solid.v1,
                                 tint,
                                 solid.page,
                                 nullptr,
                                 1,
                                 1});
            };
            if (style.underline) bar(-0.17f, 0.07f);
            if (style.strike) bar(0.27f, 0.08f);

            TextQuad quad{};
            if (!piece.face) {
                const Ref<Sprite>& sprite = spriteOf[piece.style];
                if (!sprite) continue;
                // Centers the picture on half the height of capitals. With a capHeight of 0.7 and
                // size 40 it reaches from 9 below the baseline to 37 above it.
                float middle = font->faces.front()->capHeight / 2;
                quad.area = {at.x, baseline + (middle - PictureHeight / 2) * at.size, at.width,
                             PictureHeight * at.size};
                quad.u1 = quad.v1 = 1;
                // A picture keeps its own colors and takes just the alpha.
                quad.color = Color32(Color::White.WithAlpha(color.a));
                quad.page = -1;
                quad.picture = sprite;
            } else {
                const AtlasGlyph& glyph = GlyphAtlas::Get(*piece.face, piece.glyph, style.bold);
                // Glyphs with nothing to draw, such as spaces, end here, after the bars, so
                // underlines run on between words.
                if (glyph.width == 0) continue;
                quad = {{at.x + (piece.x + glyph.left) * at.size, baseline + (piece.y + glyph.bottom) * at.size,
                         glyph.width * at.size, glyph.height * at.size},
                        glyph.u0,
                        glyph.v0,
                        glyph.u1,
                        glyph.v1,
                        tint,
                        glyph.page,
                        nullptr,
                        glyph.bottom / piece.face->capHeight,
                        (glyph.bottom + glyph.height) / piece.face->capHeight};
            }
            if (style.swelling) {
                // The factor runs between 0.9 and 1.1. Each character lags 0.6 behind the one
                // before, so a wave moves through the text. The quad grows about its middle, and
                // the neighbours don't move.
                float factor = 1 + 0.1f * std::sin(time * 7 - static_cast<float>(piece.character) * 0.6f);
                Vector2 middle = quad.area.Center(), half = quad.area.Size() * (factor / 2);
                quad.area = Rect::FromCorners(middle - half, middle + half);
            }
            quads.push_back(quad);
        }
    }
}

Rect TextLayout::AreaOf(const Line& line, float from, float to) const {
    return {from, line.baseline - line.descent, to - from, line.ascent + line.descent};
}

// Tests the full height of the line, not the drawn shape, so small letters are easy to hit. -1 if
// no link lies there.
int TextLayout::LinkAt(Vector2 point) const {
    for (const Line& line : lines) {
        for (size_t i = line.firstPlaced; i < line.endPlaced; ++i) {
            int link = rich.styles[pieces[placed[i].piece].style].link;
            if (link >= 0 && AreaOf(line, placed[i].x, placed[i].x + placed[i].width).Contains(point)) return link;
        }
    }
    return -1;
}

// Gives an area without width, as high as the line. `character` may equal the character count,
// which means the end of the text.
Rect TextLayout::CaretAt(int character) const {
    if (lines.empty()) {
        // An empty text has no lines, so the caret stands where the alignment would put one line.
        float height = Font::LineHeight * look.size;
        Vector2 place = Fraction(look.alignment);
        return {area.x + area.width * place.x, area.y + (area.height - height) * place.y, 0, height};
    }
    for (const Line& line : lines) {
        bool last = &line == &lines.back();
        // Where a line wraps, the position of the next line's first character still belongs to
        // this line. If "aaa bbb" wraps before the b, position 4 is at the end of the first line
        // and 5 is on the second.
        if (!last && line.end < pieces.size() && static_cast<int>(pieces[line.end].character) < character) continue;
        float x = line.left;
        for (size_t i = line.firstPlaced; i < line.endPlaced; ++i) {
            const Piece& piece = pieces[placed[i].piece];
            bool leftwards = piece.level % 2;
            if (static_cast<int>(piece.character) >= character) {
                x = placed[i].x + (leftwards ? placed[i].width : 0);
                return AreaOf(line, x, x);
            }
            x = placed[i].x + (leftwards ? 0 : placed[i].width);
        }
        return AreaOf(line, x, x);
    }
    return {};
}

int TextLayout::CharacterAt(Vector2 point) const {
    if (lines.empty()) return 0;
    const Line* line = &lines.front();
    for (const Line& one : lines) {
        // Lines run downwards, so the last match is the lowest line whose top lies above the
        // point. Points above the text get the first line, points below it the last.
        if (point.y < one.baseline + one.ascent) line = &one;
    }
    for (size_t i = line->firstPlaced; i < line->endPlaced; ++i) {
        // The middle of a piece divides it: a point in its left half gives this character, one
        // further right goes on to the next piece.
        if (point.x < placed[i].x + placed[i].width / 2) return static_cast<int>(pieces[placed[i].piece].character);
    }
    // Beyond the end of a line this is the position of its line end, or of the first character
    // that wrapped.
    return line->end + 1 < pieces.size() ? static_cast<int>(pieces[line->end].character) : CharacterCount();
}

// Covers the characters from `from` up to, but not including, `to`. Neighbours on a line share one
// area; where directions mix, one range can give several areas on a line.
std::vector<Rect> TextLayout::AreasOf(int from, int to) const {
    std::vector<Rect> areas;
    for (const Line& line : lines) {
        // Starts anew on each line, so that no area is stretched across two lines.
        bool any = false;
        for (size_t i = line.firstPlaced; i < line.endPlaced; ++i) {
            int character = static_cast<int>(pieces[placed[i].piece].character);
            if (character < from || character >= to) {
                any = false;
                continue;
            }
            if (any)
                areas.back().width = placed[i].x + placed[i].width - areas.back().x;
            else
                areas.push_back(AreaOf(line, placed[i].x, placed[i].x + placed[i].width));
            any = true;
        }
    }
    return areas;
}
