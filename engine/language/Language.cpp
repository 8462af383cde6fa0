/*
 * Chooses the game's language, looks texts up by term and fills values into patterns. The list of
 * languages is read once and then stays fixed, because both the current choice and the texts of a
 * term are held by index into it. The choice is made and the terms are loaded on first use, so no
 * call has to prepare them. The formatting functions at the end know nothing of languages and
 * write a dot for the decimal point; Language::Number puts the current language's own in its
 * place.
 */
#include "engine/language/Language.h"

#include <SDL2/SDL_locale.h>
#include <SDL2/SDL_stdinc.h>

#include <algorithm>
#include <charconv>
#include <cmath>
#include <unordered_map>
#include <unordered_set>

#include "engine/Engine.h"
#include "engine/data/Content.h"
#include "engine/data/Json.h"
#include "engine/data/Log.h"
#include "engine/object/Describe.h"
#include "engine/text/Font.h"

DESCRIBE(LanguageInfo, code, name, ownName, point)
DESCRIBE(LanguageList, enabled)

namespace {

constexpr size_t NotChosen = ~size_t{0};
size_t current = NotChosen;

// For each term its texts, in the order of the languages.
std::unordered_map<std::string, std::vector<Text>> terms;
std::unordered_set<std::string> complained;
bool loaded = false;

// The loaded terms stay, as they come from content; the choice is made anew from the system's
// wishes at the next Current.
const EngineHook forget(Engine::Moment::ClearState, [] {
    current = NotChosen;
    complained.clear();
    Language::changed.Clear();
});

void LoadTerms() {
    // Set before reading, so that a failure isn't tried again at each lookup.
    loaded = true;
    for (const std::string& path : Content::List("terms", ".json")) {
        std::string source;
        if (!Content::Read(path, source)) continue;
        // A broken file costs just itself: the error is logged, terms entered before it stay and
        // the next file is read.
        try {
            JsonText file = JsonText::Parse(std::move(source), path);
            for (auto [term, texts] : file.Top().Members()) {
                std::vector<Text>& entry = terms[std::string(term)];
                if (!entry.empty())
                    Log::Warning("The term \"" + std::string(term) + "\" is told a second time in " + path);
                // Wipes what an earlier file told, so the later one wins whole. A language the
                // term lacks stays without a value, for Find to make up for.
                entry.assign(Language::Enabled().size(), std::nullopt);
                for (size_t i = 0; i < entry.size(); ++i) {
                    Json text = texts[Language::Enabled()[i].code];
                    if (!text.IsMissing()) entry[i] = std::string(text.AsString());
                }
            }
        } catch (const std::exception& error) {
            Log::Exception(error);
        }
    }
}

const std::vector<Text>* FindEntry(const std::string& term) {
    if (!loaded) LoadTerms();
    auto found = terms.find(term);
    return found == terms.end() ? nullptr : &found->second;
}

// The first of the player's languages that the game speaks.
size_t OfTheSystem() {
    if (Engine::GivenOptions().hidden) return 0;
    const std::vector<LanguageInfo>& languages = Language::Enabled();
    SDL_Locale* wishes = SDL_GetPreferredLocales();
    size_t chosen = 0;
    // SDL orders the wishes by preference and ends them with a null language; the list itself may
    // be null, which leaves 0. The country is not compared, so a wish for en with GB matches "en".
    for (SDL_Locale* wish = wishes; wish && wish->language; ++wish) {
        auto known = std::find_if(languages.begin(), languages.end(),
                                  [&](const LanguageInfo& one) { return one.code == wish->language; });
        if (known == languages.end()) continue;
        chosen = static_cast<size_t>(known - languages.begin());
        break;
    }
    SDL_free(wishes);
    return chosen;
}

}

const std::vector<LanguageInfo>& Language::Enabled() {
    static const std::vector<LanguageInfo> enabled = [] {
        Ref<LanguageList> list = Assets::Find<LanguageList>("Languages");
        if (list && !list->enabled.empty()) return list->enabled;
        Log::Error("content/data/Languages.json names no language");
        return std::vector<LanguageInfo>{{"en", "English", "English"}};
    }();
    return enabled;
}

const LanguageInfo& Language::Current() {
    if (current == NotChosen) current = OfTheSystem();
    return Enabled()[current];
}

bool Language::Set(std::string_view wanted) {
    const std::vector<LanguageInfo>& languages = Enabled();
    auto known = std::find_if(languages.begin(), languages.end(),
                              [&](const LanguageInfo& one) { return one.code == wanted || one.name == wanted; });
    if (known == languages.end()) return false;
    // Current settles the choice first if there was none. Addresses can be compared since both
    // come from the same static list. Setting the same language again raises no event.
    if (&*known == &Current()) return true;
    current = static_cast<size_t>(known - languages.begin());
    changed.RaiseGuarded();
    return true;
}

bool Language::Has(const std::string& term) { return FindEntry(term) != nullptr; }

Text Language::Find(const std::string& term) {
    const std::vector<::Text>* entry = FindEntry(term);
    if (!entry) {
        if (complained.insert(term).second) Log::Warning("There is no text for the term \"" + term + "\"");
        return std::nullopt;
    }
    // Called for its effect: it replaces NotChosen with a real index before `current` is used
    // below.
    Current();
    if ((*entry)[current]) return (*entry)[current];
    // Better in another language than not at all.
    auto any = std::find_if(entry->begin(), entry->end(), [](const ::Text& text) { return text.has_value(); });
    return any == entry->end() ? std::nullopt : *any;
}

Ref<Font> Language::FindFont(const std::string& term) {
    ::Text name = Find(term);
    return name && !name->empty() ? Font::Load(*name) : nullptr;
}

std::string Language::Number(double value, std::string_view pattern) {
    std::string text = FormatNumber(value, pattern);
    if (const size_t at = text.find('.'); at != std::string::npos) text.replace(at, 1, Current().point);
    return text;
}

// --- Formats

FormatValue::FormatValue(float value) : isNumber(true) {
    // As a person would write it: 0.1f is 0.1.
    char shortest[32];
    // The shortest digits that still mean this float are read back as a double; a plain conversion
    // would give about 0.10000000149 for 0.1f.
    auto end = std::to_chars(shortest, shortest + sizeof shortest, value).ptr;
    std::from_chars(shortest, end, number);
    if (!std::isfinite(value)) number = value;
}

std::string FormatValue::Show(std::string_view pattern) const {
    return isNumber ? FormatNumber(number, pattern) : text;
}

std::string FormatNumber(double value, std::string_view pattern) {
    // The largest double has 309 digits before its point, which leaves room for the point and 42
    // decimals.
    char digits[352];
    auto fixed = [&](int decimals) {
        auto end =
            std::to_chars(digits, digits + sizeof digits, std::fabs(value), std::chars_format::fixed, decimals).ptr;
        return std::string(digits, end);
    };
    // Asked after rounding, to decide on the sign: -0.004 as "F2" is 0.00, without a minus.
    auto isZero = [](const std::string& text) { return text.find_first_not_of("0.") == std::string::npos; };
    if (!std::isfinite(value)) return std::isnan(value) ? "NaN" : value > 0 ? "∞" : "-∞";
    if (pattern.empty()) return std::string(digits, std::to_chars(digits, digits + sizeof digits, value).ptr);

    if (pattern.front() == 'F' || pattern.front() == 'f') {
        int decimals = 2;
        std::from_chars(pattern.data() + 1, pattern.data() + pattern.size(), decimals);
        std::string text = fixed(decimals);
        return value < 0 && !isZero(text) ? "-" + text : text;
    }

    // Texts before and after the digits, and how many digits there are at least and at most.
    std::string before, after;
    int whole = 0, least = 0, most = 0;
    bool afterPoint = false, quoted = false, any = false;
    // "0.0#" gives whole 1, least 1 and most 2. Characters that aren't digit places go before or
    // after the number, depending on whether a place was seen yet; quotes let 0, # and the dot
    // through as text.
    for (char c : pattern) {
        if (c == '\'')
            quoted = !quoted;
        else if (quoted || (c != '0' && c != '#' && c != '.'))
            (any ? after : before) += c;
        else if (c == '.')
            afterPoint = any = true;
        else if (!afterPoint)
            whole += c == '0', any = true;
        else
            ++most, least = c == '0' ? most : least;
    }
    if (pattern.find('%') != std::string_view::npos) value *= 100;
    std::string text = fixed(most);
    // The number is rounded to `most` decimals, then loses zeros down to `least`: 2.5 as "0.0#" is
    // 2.50, then 2.5; 3 as "0.##" loses its point too.
    if (most > 0) {
        size_t keep = text.find('.') + 1 + static_cast<size_t>(least);
        while (text.size() > keep && text.back() == '0') text.pop_back();
        if (text.back() == '.') text.pop_back();
    }
    size_t length = std::min(text.find('.'), text.size());
    if (length < static_cast<size_t>(whole)) text.insert(0, static_cast<size_t>(whole) - length, '0');
    // Without a 0 before the point, 0.5 as "#.#" shows as .5, and zero as "#" shows no digit.
    if (whole == 0 && text.starts_with('0')) text.erase(0, 1);
    return (value < 0 && !isZero(text) ? "-" : "") + before + text + after;
}

std::string Format(std::string_view pattern, std::initializer_list<FormatValue> values) {
    std::string result;
    for (size_t i = 0; i < pattern.size(); ++i) {
        char c = pattern[i];
        if ((c == '{' || c == '}') && i + 1 < pattern.size() && pattern[i + 1] == c) {
            result += c;
            ++i;
            continue;
        }
        size_t end = c == '{' ? pattern.find('}', i) : std::string_view::npos;
        size_t number = 0;
        auto [rest, error] = c == '{' ? std::from_chars(pattern.data() + i + 1, pattern.data() + pattern.size(), number)
                                      : std::from_chars_result{};
        // A brace that starts no valid field, for lack of an end, a number or a value at that
        // number, is copied as text, and reading goes on right behind it.
        if (end == std::string_view::npos || error != std::errc() || rest == pattern.data() + i + 1 ||
            number >= values.size()) {
            result += c;
            continue;
        }
        // For "{0:F1}" this is ":F1", and Show gets "F1".
        std::string_view inner(rest, static_cast<size_t>(pattern.data() + end - rest));
        if (inner.starts_with(':')) inner.remove_prefix(1);
        result += (values.begin() + number)->Show(inner);
        i = end;
    }
    return result;
}
