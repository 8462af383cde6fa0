/*
 * Resolves an inline picture by number or name: a set's own entries come first, then its fallbacks
 * depth first, and the default set is asked only when the given one yields nothing.
 */
#include "engine/text/TextPictures.h"

#include <charconv>

#include "engine/object/Describe.h"
#include "engine/render/Sprite.h"

DESCRIBE(TextPictures::Entry, name, sprite)
DESCRIBE(TextPictures, pictures, fallbacks)

namespace {

std::string Key(std::string_view name) {
    std::string key;
    for (char c : name) key += c >= 'A' && c <= 'Z' ? static_cast<char>(c + 32) : c;
    // The length check keeps a lone "s" from shrinking to an empty key.
    if (key.size() > 1 && key.back() == 's') key.pop_back();
    return key;
}

}

Ref<TextPictures> TextPictures::Default() { return Assets::Find<TextPictures>("text/Pictures"); }

Ref<Sprite> TextPictures::FindHere(std::string_view nameOrNumber, int depth) const {
    size_t number = 0;
    const char* end = nameOrNumber.data() + nameOrNumber.size();
    // Digits to the very end make it an index into this set. Past the last entry the answer is
    // none, and this set's fallbacks are not asked.
    if (std::from_chars(nameOrNumber.data(), end, number).ptr == end && !nameOrNumber.empty()) {
        return number < pictures.size() ? pictures[number].sprite : nullptr;
    }
    std::string key = Key(nameOrNumber);
    for (const Entry& one : pictures) {
        if (Key(one.name) == key) return one.sprite;
    }
    for (const Ref<TextPictures>& next : fallbacks) {
        if (!next || depth > 8) continue;   // sets may name each other
        if (Ref<Sprite> found = next->FindHere(nameOrNumber, depth + 1)) return found;
    }
    return nullptr;
}

Ref<Sprite> TextPictures::Find(Ref<TextPictures> set, std::string_view nameOrNumber) {
    if (set) {
        if (Ref<Sprite> found = set->FindHere(nameOrNumber, 0)) return found;
    }
    Ref<TextPictures> standard = Default();
    return standard && standard != set ? standard->FindHere(nameOrNumber, 0) : nullptr;
}
