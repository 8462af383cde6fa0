#include "engine/data/Text.h"

#include <harfbuzz/hb.h>

#include <algorithm>

namespace {

// Takes the next code point off the text; U+FFFD for a broken byte.
char32_t Next(std::string_view& text) {
    auto byte = [&](size_t i) { return static_cast<unsigned char>(text[i]); };
    unsigned char first = byte(0);
    size_t length = first < 0x80 ? 1 : first >= 0xc2 && first < 0xe0 ? 2 : (first & 0xf0) == 0xe0 ? 3 : first >= 0xf0 && first < 0xf5 ? 4 : 0;
    bool good = length > 0 && length <= text.size();
    char32_t code = length == 1 ? first : first & (0x7f >> length);
    for (size_t i = 1; good && i < length; ++i) {
        good = (byte(i) & 0xc0) == 0x80;
        code = code << 6 | (byte(i) & 0x3f);
    }
    good = good && !(length == 3 && (code < 0x800 || (code >= 0xd800 && code < 0xe000))) &&
           !(length == 4 && (code < 0x10000 || code > 0x10ffff));
    text.remove_prefix(good ? length : 1);
    return good ? code : 0xfffd;
}

bool IsSpace(char32_t code) {
    return (code >= 9 && code <= 13) || code == ' ' || code == 0x85 || code == 0xa0 || code == 0x1680 ||
           (code >= 0x2000 && code <= 0x200a) || code == 0x2028 || code == 0x2029 || code == 0x202f || code == 0x205f || code == 0x3000;
}

// Belongs to the character before it.
bool Continues(char32_t code) {
    constexpr char32_t Joiner = 0x200d;
    if (code == Joiner || (code >= 0x1f3fb && code <= 0x1f3ff)) return true;   // and skin tones
    auto kind = hb_unicode_general_category(hb_unicode_funcs_get_default(), code);
    return kind == HB_UNICODE_GENERAL_CATEGORY_NON_SPACING_MARK || kind == HB_UNICODE_GENERAL_CATEGORY_SPACING_MARK ||
           kind == HB_UNICODE_GENERAL_CATEGORY_ENCLOSING_MARK;
}

bool IsFlagLetter(char32_t code) { return code >= 0x1f1e6 && code <= 0x1f1ff; }

void DropCharacter(std::string_view& text) {
    char32_t last = Next(text);
    bool flag = IsFlagLetter(last);
    while (!text.empty()) {
        std::string_view rest = text;
        char32_t code = Next(rest);
        if (!Continues(code) && last != 0x200d && !(flag && IsFlagLetter(code))) return;
        flag = false;
        last = code;
        text = rest;
    }
}

}

std::string_view Trim(std::string_view text) {
    size_t first = std::string_view::npos, end = 0;
    for (std::string_view rest = text; !rest.empty();) {
        size_t at = text.size() - rest.size();
        if (IsSpace(Next(rest))) continue;
        first = std::min(first, at);
        end = text.size() - rest.size();
    }
    return first == std::string_view::npos ? std::string_view() : text.substr(first, end - first);
}

bool IsBlank(std::string_view text) { return Trim(text).empty(); }

std::string WithoutControls(std::string_view text) {
    std::string kept;
    while (!text.empty()) {
        const char* start = text.data();
        char32_t code = Next(text);
        if (code >= 0x20 && !(code >= 0x7f && code < 0xa0)) kept.append(start, text.data());
    }
    return kept;
}

std::u16string ToUtf16(std::string_view text) {
    std::u16string units;
    units.reserve(text.size());
    while (!text.empty()) {
        char32_t code = Next(text);
        if (code >= 0x10000) {
            units += static_cast<char16_t>(0xd800 + ((code - 0x10000) >> 10));
            units += static_cast<char16_t>(0xdc00 + ((code - 0x10000) & 0x3ff));
        } else {
            units += static_cast<char16_t>(code);
        }
    }
    return units;
}

size_t Utf16Length(std::string_view text) {
    size_t count = 0;
    while (!text.empty()) {
        // Plain letters, which most saved texts are made of, one after the other.
        if (static_cast<signed char>(text.front()) >= 0) {
            auto end = std::find_if(text.begin(), text.end(), [](signed char c) { return c < 0; });
            count += static_cast<size_t>(end - text.begin());
            text.remove_prefix(static_cast<size_t>(end - text.begin()));
        } else {
            count += Next(text) >= 0x10000 ? 2 : 1;
        }
    }
    return count;
}

size_t CountCharacters(std::string_view text) {
    size_t count = 0;
    for (; !text.empty(); ++count) DropCharacter(text);
    return count;
}

std::string_view FirstCharacters(std::string_view text, size_t most) {
    std::string_view rest = text;
    while (most-- > 0 && !rest.empty()) DropCharacter(rest);
    return text.substr(0, text.size() - rest.size());
}
