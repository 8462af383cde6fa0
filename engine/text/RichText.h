#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/math/Color.h"

// How a stretch of text differs from the rest, as its tags say.
struct TextStyle {
    float percent = 1;   // of the text's own size
    float points = 0;    // a size of its own; 0: by percent
    float rise = 0;      // above the baseline, in parts of the font size
    std::optional<Color> color;
    bool bold = false, underline = false, strike = false, together = false, swelling = false;
    int link = -1;         // in RichText::links
    std::string picture;   // name or number of an inline picture; its one character stands for it

    bool operator==(const TextStyle&) const = default;
};

// A text without its tags. Known tags, in any case, closing ones with or without a value:
//   <b> <u> <s> <size=60%> <size=24> <color=#49FF00> <color=orange> <voffset=0.2em> <nobr> <link="terms">
//   <sprite=0> <sprite name=coins> <incr> (letters that swell and shrink)
// Everything else shows as typed. Tags may stay open to the end.
struct RichText {
    std::u32string characters;
    std::vector<uint16_t> styleOf;   // for each character, in `styles`
    std::vector<uint32_t> origin;    // byte in the source where each character begins; one more for its end
    std::vector<TextStyle> styles;
    std::vector<std::string> links;   // their ids

    RichText(std::string_view source, bool withTags, bool bold, bool upperCase);
    static constexpr char32_t Picture = 0xFFFC;   // the character that an inline picture takes
};

std::optional<Color> ColorByName(std::string_view text);   // #RGB, #RRGGBB, #RRGGBBAA or a name
