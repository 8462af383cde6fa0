/*
 * Turns a source string into characters without tags, each with an index into a list of distinct
 * styles and the byte it came from. The RichText constructor walks the source once and hands what
 * stands between '<' and '>' to Tags, which keeps the open tags and the style they add up to. A
 * bracket that Tags refuses stays in the text. Link ids gather in Tags during the walk and move to
 * the result at the end, so link numbers in the styles index that list.
 */
#include "engine/text/RichText.h"

#include <algorithm>
#include <charconv>
#include <cstdlib>

#include "engine/data/Text.h"

namespace {

// Changes ASCII letters alone; the bytes of longer UTF-8 sequences are all above 127 and pass
// unchanged.
std::string Lower(std::string_view text) {
    std::string lower(text);
    for (char& c : lower) {
        if (c >= 'A' && c <= 'Z') c = static_cast<char>(c + 32);
    }
    return lower;
}

std::string_view Unquoted(std::string_view text) {
    text = Trim(text);
    if (text.size() >= 2 && (text.front() == '"' || text.front() == '\'') && text.back() == text.front()) {
        text = text.substr(1, text.size() - 2);
    }
    return text;
}

// "60%" gives 60 and the unit "%", "24" gives 24 and an empty unit. False when the text doesn't
// start with a number.
bool Number(std::string_view text, float& value, std::string_view& unit) {
    // strtof needs a closing zero byte, which a view doesn't promise.
    std::string copy(text);
    char* end = nullptr;
    value = std::strtof(copy.c_str(), &end);
    size_t used = static_cast<size_t>(end - copy.c_str());
    unit = text.substr(used);
    return used > 0;
}

// The tags that are open at the moment. They may be closed in any order.
class Tags {
public:
    std::vector<std::string> links;

    explicit Tags(bool bold) {
        base.bold = bold;
        now = base;
    }
    const TextStyle& Now() const { return now; }

    // `inside` is what stands between the brackets. False: not a tag.
    bool Read(std::string_view inside, std::string& picture) {
        bool closing = !inside.empty() && inside.front() == '/';
        if (closing) inside.remove_prefix(1);
        size_t end = std::min(inside.find_first_of("= "), inside.size());
        std::string name = Lower(inside.substr(0, end));
        std::string_view value = Trim(inside.substr(end));
        if (closing) return Close(name);
        if (name == "sprite") {
            // "sprite name=coins" is cut down to "=coins" here, the same form that "sprite=coins"
            // has.
            if (Lower(value.substr(0, 4)) == "name") value = Trim(value.substr(4));
            if (value.empty() || value.front() != '=') return false;
            picture = Unquoted(value.substr(1));
            return !picture.empty();
        }
        bool takesValue = name == "size" || name == "color" || name == "voffset" || name == "link";
        // A value where none belongs, or a missing one, makes it no tag: "b=1" and "size" both
        // show as typed.
        if (takesValue != (!value.empty() && value.front() == '=')) return false;
        if (takesValue) value = Unquoted(value.substr(1));
        // Apply works on a copy, so a refused value leaves the current style as it was.
        TextStyle with = now;
        if (!Apply(name, value, with)) return false;
        open.push_back({std::move(name), std::string(value)});
        now = with;
        return true;
    }

private:
    struct Opened {
        std::string name, value;
    };

    bool Apply(std::string_view name, std::string_view value, TextStyle& style) {
        float number = 0;
        std::string_view unit;
        if (name == "b") return style.bold = true;
        if (name == "u") return style.underline = true;
        if (name == "s") return style.strike = true;
        if (name == "nobr") return style.together = true;
        if (name == "incr") return style.swelling = true;
        if (name == "size") {
            if (!Number(value, number, unit)) return false;
            bool relative = unit == "%" || unit == "em";
            // "60%" gives percent 0.6 and "1.5em" gives 1.5. A bare "24" sets points and puts
            // percent back to 1. Sizes replace an outer size and don't multiply with it.
            style.percent = unit == "%" ? number / 100 : relative ? number : 1;
            style.points = relative ? 0 : number;
            return true;
        }
        if (name == "color") {
            std::optional<Color> color = ColorByName(value);
            if (color) style.color = color;
            return color.has_value();
        }
        if (name == "voffset") {
            if (!Number(value, number, unit)) return false;
            style.rise = number;
            return true;
        }
        if (name == "link") {
            auto known = std::find(links.begin(), links.end(), value);
            // Taken before the id is added: this is the index a new id will get. A known id keeps
            // its number, also when Close applies the tag again.
            style.link = static_cast<int>(known - links.begin());
            if (known == links.end()) links.emplace_back(value);
            return true;
        }
        return false;
    }

    // Removes the latest open tag of that name, then builds the style from the base again with
    // those left. After <b><size=60%></b> the text keeps 60% and loses bold.
    bool Close(std::string_view name) {
        static constexpr std::string_view Known[] = {"b", "u", "s", "nobr", "incr", "size", "color", "voffset", "link"};
        if (std::find(std::begin(Known), std::end(Known), name) == std::end(Known)) return false;
        auto last = std::find_if(open.rbegin(), open.rend(), [&](const Opened& one) { return one.name == name; });
        if (last == open.rend()) return true;   // closes nothing, and is still no text
        // The base of a reverse iterator lies one element further on, hence the step back to the
        // tag itself.
        open.erase(std::next(last).base());
        now = base;
        for (const Opened& one : open) Apply(one.name, one.value, now);
        return true;
    }

    TextStyle base, now;
    std::vector<Opened> open;
};

}

std::optional<Color> ColorByName(std::string_view text) {
    if (!text.empty() && text.front() == '#') {
        text.remove_prefix(1);
        uint32_t bits = 0;
        auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), bits, 16);
        // The whole rest must be hex digits: "#12G" stops at G and gives no color.
        if (error != std::errc() || end != text.data() + text.size()) return std::nullopt;
        // Each digit is doubled: #4AF gives 0x440000 + 0xAA00 + 0xFF = 0x44AAFF.
        if (text.size() == 3) return Color::Hex((bits & 0xf00) * 0x1100 | (bits & 0xf0) * 0x110 | (bits & 0xf) * 0x11);
        if (text.size() == 6) return Color::Hex(bits);
        if (text.size() == 8) return Color::Hex(bits >> 8, static_cast<float>(bits & 255) / 255);
        return std::nullopt;
    }
    static const struct {
        const char* name;
        uint32_t rgb;
    } Names[] = {{"white", 0xffffff}, {"black", 0x000000},  {"red", 0xff3b30},    {"green", 0x49d94f},
                 {"blue", 0x4f8dff},  {"yellow", 0xffd23e}, {"orange", 0xff9f2e}, {"purple", 0xa46cf5},
                 {"grey", 0x808080},  {"gray", 0x808080}};
    std::string wanted = Lower(text);
    for (const auto& color : Names) {
        if (wanted == color.name) return Color::Hex(color.rgb);
    }
    return std::nullopt;
}

RichText::RichText(std::string_view source, bool withTags, bool bold, bool upperCase) {
    Tags tags(bold);
    // Style 0 is the look without tags. It exists for an empty text too, and the layout uses it
    // for its dots.
    styles.push_back(tags.Now());
    std::string_view rest = source;
    auto add = [&](char32_t character, size_t at, const TextStyle& style) {
        // A changed style is looked up among all earlier ones, so equal styles have equal indices,
        // which the layout compares to find its runs.
        if (styleOf.empty() || !(styles[styleOf.back()] == style)) {
            auto known = std::find(styles.begin(), styles.end(), style);
            styleOf.push_back(static_cast<uint16_t>(known - styles.begin()));
            if (known == styles.end()) styles.push_back(style);
        } else {
            styleOf.push_back(styleOf.back());
        }
        characters.push_back(character);
        origin.push_back(static_cast<uint32_t>(at));
    };
    while (!rest.empty()) {
        // `rest` is a tail of the source, so the two lengths give the byte position.
        size_t at = source.size() - rest.size();
        if (withTags && rest.front() == '<') {
            size_t end = rest.find('>');
            std::string picture;
            // The nearest '>' ends the tag. In "<x <b>" the inside "x <b" is refused, '<' becomes
            // text, and the walk still finds <b> later.
            if (end != std::string_view::npos && tags.Read(rest.substr(1, end - 1), picture)) {
                if (!picture.empty()) {
                    TextStyle style = tags.Now();
                    style.picture = picture;
                    add(Picture, at, style);
                }
                rest.remove_prefix(end + 1);
                continue;
            }
        }
        char32_t character = NextCode(rest);
        if (character == '\r') continue;
        add(upperCase ? UpperCase(character) : character, at, tags.Now());
    }
    // With this entry a range that ends at the last character can be turned into bytes too.
    origin.push_back(static_cast<uint32_t>(source.size()));
    links = std::move(tags.links);
}
