/*
 * Works on UTF-8 text by code point and by visible character. NextCode takes one code off the
 * front of a view, and the other functions loop over it until the view is empty, so they agree on
 * how malformed bytes are read. DropCharacter builds on it to take off a whole visible character,
 * for counting and cutting.
 */
#include "engine/data/Text.h"

#include <harfbuzz/hb.h>

#include <algorithm>

// Needs a text that is not empty. A malformed sequence gives 0xfffd and takes off a single byte,
// so decoding resumes at the very next one and a loop over it always ends.
char32_t NextCode(std::string_view& text) {
    auto byte = [&](size_t i) { return static_cast<unsigned char>(text[i]); };
    unsigned char first = byte(0);
    // The first byte tells the length; 0 marks bytes that cannot start a sequence, among them 0xc0
    // and 0xc1, which could only begin overlong forms.
    size_t length = first < 0x80 ? 1 : first >= 0xc2 && first < 0xe0 ? 2 : (first & 0xf0) == 0xe0 ? 3 : first >= 0xf0 && first < 0xf5 ? 4 : 0;
    bool good = length > 0 && length <= text.size();
    // Keeps the payload bits of the first byte; each later byte adds six. The bytes e2 82 ac give
    // 2, then 0x82, then 0x20ac.
    char32_t code = length == 1 ? first : first & (0x7f >> length);
    for (size_t i = 1; good && i < length; ++i) {
        good = (byte(i) & 0xc0) == 0x80;
        code = code << 6 | (byte(i) & 0x3f);
    }
    // Refuses codes written longer than needed, surrogates and anything past 0x10ffff.
    good = good && !(length == 3 && (code < 0x800 || (code >= 0xd800 && code < 0xe000))) &&
           !(length == 4 && (code < 0x10000 || code > 0x10ffff));
    text.remove_prefix(good ? length : 1);
    return good ? code : 0xfffd;
}

void AppendCode(std::string& text, char32_t code) {
    auto add = [&](char32_t byte) { text += static_cast<char>(static_cast<unsigned char>(byte)); };
    if (code < 0x80) return add(code);
    if (code < 0x800) add(0xc0 | code >> 6);
    else if (code < 0x10000) add(0xe0 | code >> 12), add(0x80 | (code >> 6 & 0x3f));
    else add(0xf0 | code >> 18), add(0x80 | (code >> 12 & 0x3f)), add(0x80 | (code >> 6 & 0x3f));
    // The last six bits, shared by all the longer forms: 0x20ac ends in 0xac after e2 82.
    add(0x80 | (code & 0x3f));
}

// Maps one code to one code, so a letter whose capital form takes two, such as 0xdf, stays as it
// is.
char32_t UpperCase(char32_t code) {
    if (code < 0x80) return code >= 'a' && code <= 'z' ? code - 32 : code;
    if (code == 0xff) return 0x178;
    if (code >= 0xe0 && code <= 0xfe && code != 0xf7) return code - 32;
    // Must come before the pairs below, which would turn 0x131 into 0x130.
    if (code == 0x131) return 'I';
    if (code == 0x17f) return 'S';
    // Capital and small letters by turns: the small one is odd here, even there.
    if ((code >= 0x100 && code <= 0x137) || (code >= 0x14a && code <= 0x177) || (code >= 0x1e00 && code <= 0x1eff)) return code & ~1u;
    // Here the capital is the odd one: 0x13a becomes 0x139.
    if ((code >= 0x139 && code <= 0x148) || (code >= 0x179 && code <= 0x17e)) return code % 2 == 0 ? code - 1 : code;
    // The final sigma 0x3c2 shares its capital with 0x3c3; minus 32 would give 0x3a2, which is no
    // letter.
    if (code >= 0x3b1 && code <= 0x3c9) return code == 0x3c2 ? 0x3a3 : code - 32;
    if (code >= 0x430 && code <= 0x44f) return code - 32;
    if (code >= 0x450 && code <= 0x45f) return code - 80;
    if (code >= 0x460 && code <= 0x4ff && !(code >= 0x482 && code <= 0x48a) && !(code >= 0x4c0 && code <= 0x4cf)) return code & ~1u;
    return code;
}

std::string UpperCase(std::string_view text) {
    std::string upper;
    while (!text.empty()) AppendCode(upper, UpperCase(NextCode(text)));
    return upper;
}

namespace {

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

// Takes the first code whatever it is, then all that belongs to it: marks, skin tones, whatever
// follows a joiner, and the second letter of a flag. Needs a text that is not empty.
void DropCharacter(std::string_view& text) {
    char32_t last = NextCode(text);
    bool flag = IsFlagLetter(last);
    while (!text.empty()) {
        std::string_view rest = text;
        char32_t code = NextCode(rest);
        if (!Continues(code) && last != 0x200d && !(flag && IsFlagLetter(code))) return;
        // A flag has two letters, so a third one starts a new character: four in a row count as
        // two.
        flag = false;
        last = code;
        text = rest;
    }
}

}

// Walks the whole text forwards, as spaces may take several bytes. For " a b " `first` becomes 1
// and `end` moves from 2 to 4, which leaves "a b". The result points into the given text.
std::string_view Trim(std::string_view text) {
    size_t first = std::string_view::npos, end = 0;
    for (std::string_view rest = text; !rest.empty();) {
        size_t at = text.size() - rest.size();
        if (IsSpace(NextCode(rest))) continue;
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
        char32_t code = NextCode(text);
        // Copies the original bytes, not the decoded code, so malformed ones pass unchanged. Tabs
        // and line breaks go too.
        if (code >= 0x20 && !(code >= 0x7f && code < 0xa0)) kept.append(start, text.data());
    }
    return kept;
}

std::u16string ToUtf16(std::string_view text) {
    std::u16string units;
    // Enough room for any text: no sequence gives more units than it has bytes.
    units.reserve(text.size());
    while (!text.empty()) {
        char32_t code = NextCode(text);
        if (code >= 0x10000) {
            // Codes past 0xffff become a surrogate pair: 0x1f600 gives d83d and de00.
            units += static_cast<char16_t>(0xd800 + ((code - 0x10000) >> 10));
            units += static_cast<char16_t>(0xdc00 + ((code - 0x10000) & 0x3ff));
        } else {
            units += static_cast<char16_t>(code);
        }
    }
    return units;
}

// Equals ToUtf16(text).size() without building the string.
size_t Utf16Length(std::string_view text) {
    size_t count = 0;
    while (!text.empty()) {
        // Plain letters, which most saved texts are made of, one after the other.
        if (static_cast<signed char>(text.front()) >= 0) {
            auto end = std::find_if(text.begin(), text.end(), [](signed char c) { return c < 0; });
            count += static_cast<size_t>(end - text.begin());
            text.remove_prefix(static_cast<size_t>(end - text.begin()));
        } else {
            count += NextCode(text) >= 0x10000 ? 2 : 1;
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
    // What was not dropped is cut off, so the result is a view that never splits a character; a
    // text with fewer than `most` comes back whole.
    return text.substr(0, text.size() - rest.size());
}
