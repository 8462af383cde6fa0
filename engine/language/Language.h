#pragma once

#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/Text.h"
#include "engine/object/Asset.h"
#include "engine/object/Event.h"

class Font;

struct LanguageInfo {
    std::string code;   // "pl"
    std::string name;   // "Polish"
    std::string ownName;   // "Polski": who speaks it finds it in any other language
    std::string point = ".";   // of its numbers
};

// content/data/Languages.json
class LanguageList : public Asset {
public:
    std::vector<LanguageInfo> enabled;
};

// The game's texts in the player's language, by term: content/terms/*.json, each { "term": { "en": "…", "pl": "…" } }.
// A term's text may also be the name of a font.
class Language {
public:
    static const std::vector<LanguageInfo>& Enabled();
    static const LanguageInfo& Current();
    static bool Set(std::string_view codeOrName);   // false when it isn't enabled
    static inline Event<> changed;

    // None when there is no such term, which is logged once; a text may be there and empty.
    static ::Text Find(const std::string& term);
    static std::string Text(const std::string& term) { return Find(term).value_or(""); }   // empty when it is missing
    static bool Has(const std::string& term);
    static Ref<Font> FindFont(const std::string& term);
    static std::string Number(double value, std::string_view pattern);   // FormatNumber as the player writes it: "6,2"
};

// What goes into the places of a pattern.
class FormatValue {
public:
    FormatValue(int value) : number(value), isNumber(true) {}                            // NOLINT: meant to convert
    FormatValue(int64_t value) : number(static_cast<double>(value)), isNumber(true) {}   // NOLINT
    FormatValue(float value);                                                            // NOLINT
    FormatValue(double value) : number(value), isNumber(true) {}                         // NOLINT
    FormatValue(std::string_view value) : text(value) {}                                 // NOLINT
    FormatValue(const std::string& value) : text(value) {}                               // NOLINT
    FormatValue(const char* value) : text(value) {}                                      // NOLINT

    std::string Show(std::string_view pattern = "") const;

private:
    double number = 0;
    bool isNumber = false;
    std::string text;
};

// Format("{0} of {1:00}", {3, 7}) is "3 of 07". "{{" is a brace. A place without a value shows as it stands.
std::string Format(std::string_view pattern, std::initializer_list<FormatValue> values);

// Numbers look the same on every device, with a point. Patterns: "F2" (two decimals), "00" (at least two digits),
// "0.##" (at most two decimals), with texts between quotes: "0.##'×'".
std::string FormatNumber(double value, std::string_view pattern = "");
