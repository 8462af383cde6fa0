#pragma once

#include <optional>
#include <string>
#include <string_view>

// A text that can be absent, which is not the same as empty.
using Text = std::optional<std::string>;

// Texts are UTF-8 everywhere; these see them as people and old saved games do.

bool IsBlank(std::string_view text);             // empty, or white space only
std::string_view Trim(std::string_view text);    // without white space at both ends
std::string WithoutControls(std::string_view text);   // without control characters

// Takes the next code point off the text; U+FFFD for a broken byte.
char32_t NextCode(std::string_view& text);
void AppendCode(std::string& text, char32_t code);

// Latin, Greek and Cyrillic letters; the same on every device, whatever its language.
char32_t UpperCase(char32_t code);
std::string UpperCase(std::string_view text);

// Saved lengths and hashes count units of UTF-16. A broken byte counts as one.
std::u16string ToUtf16(std::string_view text);
size_t Utf16Length(std::string_view text);

// What a person sees as one character: a letter with its marks, an emoji with all its parts.
size_t CountCharacters(std::string_view text);
std::string_view FirstCharacters(std::string_view text, size_t most);
