#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/object/Asset.h"

class Sprite;

// Inline pictures by name. Case doesn't matter, nor does a final "s": "coins", "Coins", "coin".
class TextPictures : public Asset {
public:
    struct Entry {
        std::string name;
        Ref<Sprite> sprite;
    };
    std::vector<Entry> pictures;                // <sprite=0> is the first
    std::vector<Ref<TextPictures>> fallbacks;   // asked next

    static Ref<TextPictures> Default();   // content/data/text/Pictures.json; may be none
    // From the set (which may be none), then the default one, then their fallbacks.
    static Ref<Sprite> Find(Ref<TextPictures> set, std::string_view nameOrNumber);

private:
    Ref<Sprite> FindHere(std::string_view nameOrNumber, int depth) const;
};
